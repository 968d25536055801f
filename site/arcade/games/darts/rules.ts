/** The board in millimetres from its middle, 501 with a double to finish, and the way there. */
import type { Point } from '../../kit/basics/geometry'
import { wrap } from '../../kit/basics/number'

/** The numbers clockwise from the top. */
export const ORDER = [20, 1, 18, 4, 13, 6, 10, 15, 2, 17, 3, 19, 7, 16, 8, 11, 14, 9, 12, 5]
/** Radii: the two bulls, the inner and outer edges of treble and double. */
export const RING = { bull: 6.35, outer: 15.9, tIn: 99, tOut: 107, dIn: 162, dOut: 170 }

/** What a dart scores: the bed's number, 25 for a bull, so many times. Also a bed to aim at. */
export type Hit = { number: number; times: number; value: number; label: string }

function hit(n: number, m: number): Hit {
  const label = n === 25 ? (m === 2 ? 'BULL' : '25') : `${'SDT'[m - 1]}${n}`
  return { number: n, times: m, value: n * m, label }
}

const MISS: Hit = { number: 0, times: 0, value: 0, label: 'MISS' }

const DOWN_FROM_20 = Array.from({ length: 20 }, (_, i) => 20 - i)
const each = (m: number) => DOWN_FROM_20.map(n => hit(n, m))
/** All beds. Of two that are equally good the earlier one is taken. */
export const OPTS: readonly Hit[] = [...each(3), hit(25, 2), ...each(1), hit(25, 1), ...each(2)]
/** The doubles by what they score: no two score alike. */
const DBLS = new Map(OPTS.filter(({ times }) => times === 2).map(double => [double.value, double]))
/** The doubles to finish on, the best first: those that leave another double after a single. */
const DPREF = [20, 16, 8, 18, 12, 10, 25, 14, 6, 4, 2, 19, 17, 15, 13, 11, 9, 7, 5, 3, 1]

/** Edges belong to the bulls and to the rings; those between numbers to the one clockwise of them. */
export function scoreAt(x: number, y: number): Hit {
  const r = Math.hypot(x, y)
  if (r <= RING.bull) return hit(25, 2)
  if (r <= RING.outer) return hit(25, 1)
  if (r > RING.dOut) return MISS
  const angle = (Math.atan2(x, -y) * 180) / Math.PI
  const n = ORDER[Math.floor(wrap(angle + 9, 360) / 18) % 20]
  return hit(n, r >= RING.tIn && r <= RING.tOut ? 3 : r >= RING.dIn ? 2 : 1)
}

/** The middle of a bed. */
export function optPoint({ number, times }: Hit): Point {
  if (number === 25) return { x: 0, y: times === 2 ? 0 : -11 }
  const r = [60, 166, 103][times - 1]
  const angle = (ORDER.indexOf(number) * Math.PI) / 10
  return { x: r * Math.sin(angle), y: -r * Math.cos(angle) }
}

/** One dart on a remainder, which a bust leaves as it was. */
export function applyDart(rem: number, { value, times }: Hit): { rem: number; bust: boolean; win: boolean } {
  const left = rem - value
  const bust = left < 0 || left === 1 || (left === 0 && times !== 2)
  return { rem: bust ? rem : left, bust, win: !bust && left === 0 }
}

const coCache = new Map<string, Hit[] | undefined>()

/** The best way to finish with at most so many darts: few of them, then a good double at the end. */
export function checkout(rem: number, darts: number): Hit[] | undefined {
  if (rem < 2 || rem > 170) return undefined
  const count = Math.max(1, Math.min(3, Math.trunc(darts)))
  const key = `${rem} ${count}`
  if (!coCache.has(key)) coCache.set(key, findRoute(rem, count))
  return coCache.get(key)
}

function findRoute(rem: number, darts: number): Hit[] | undefined {
  let best: Hit[] | undefined
  let lowest = Infinity
  const offer = (...route: Hit[]) => {
    const cost = costOf(route)
    if (cost >= lowest) return
    lowest = cost
    best = route
  }
  const finish = (left: number, ...before: Hit[]) => {
    const double = DBLS.get(left)
    if (double) offer(...before, double)
  }
  finish(rem)
  if (darts > 1) for (const a of OPTS) finish(rem - a.value, a)
  if (darts > 2 && !best) for (const a of OPTS) for (const b of OPTS) finish(rem - a.value - b.value, a, b)
  return best
}

/** The lower, the better. Equally good routes may differ by rounding alone, so the order of these additions decides: keep it. */
function costOf(route: Hit[]): number {
  const last = route[route.length - 1]
  let cost = 1000 * route.length + 10 * DPREF.indexOf(last.number)
  for (let i = 0; i < route.length - 1; i++) cost += setupCost(route[i]) - route[i].value / 100
  return cost
}

/** Narrow beds are a risk before the end. */
const setupCost = ({ number, times }: Hit) => (times === 2 ? 3 : number === 25 ? 4 : 0)

/** The bed that a sensible player aims at. */
export function plan(rem: number, dartsLeft: number): Hit {
  const route = checkout(rem, dartsLeft)
  if (route) return route[0]
  if (rem > 200) return OPTS[0]
  const next = dartsLeft > 1 ? dartsLeft - 1 : 3
  let best = hit(1, 1)
  let lowest = Infinity
  for (const bed of OPTS) {
    const left = rem - bed.value
    if (bed.times === 2 || bed.number === 25 || left < 2) continue
    const cost = leaveCost(left, next) - bed.value / 100
    if (cost >= lowest) continue
    lowest = cost
    best = bed
  }
  return best
}

function leaveCost(left: number, darts: number): number {
  if (left > 170) return 500
  const route = checkout(left, darts)
  if (route) return route.length === 1 ? DPREF.indexOf(route[0].number) : 40 + 20 * route.length
  return checkout(left, 3) ? 200 : Infinity
}
