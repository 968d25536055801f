/** The ten lanes: what drives and drifts on them, and how it comes round again. */
import type { Helpers } from '../../contract'

export const W = 800

/** A car, a log or a raft of turtles; `x` is its left edge. A raft dives by its `phase`, in seconds. */
export type Thing = { x: number; w: number; phase: number }
export type LaneKind = 'log' | 'turtle' | 'car'
export type Lane = {
  row: number
  kind: LaneKind
  dir: 1 | -1
  /** Pixels a second. */
  speed: number
  /** Cars have a colour. */
  col?: string
  things: Thing[]
  /** Pixels after which the lane repeats. */
  per: number
}

/** Row, kind, direction, speed, length and gap on level 1, colour. */
const PLAN: [number, LaneKind, 1 | -1, number, number, number, string?][] = [
  [2, 'log', 1, 60, 160, 200],
  [3, 'turtle', -1, 75, 120, 170],
  [4, 'log', 1, 95, 200, 220],
  [5, 'turtle', -1, 55, 120, 160],
  [6, 'log', 1, 70, 120, 180],
  [8, 'car', -1, 110, 70, 260, '#ff6b6b'],
  [9, 'car', 1, 70, 130, 280, '#feca57'],
  [10, 'car', -1, 140, 50, 240, '#48dbfb'],
  [11, 'car', 1, 90, 60, 200, '#ff9ff3'],
  [12, 'car', -1, 60, 60, 220, '#1dd1a1'],
]

/** From this level on nothing gets faster: soon after, no feet would be quick enough to cross. */
const FASTEST_LEVEL = 20

/** Higher levels are faster, with denser traffic and, from the fifth on, shorter logs and rafts. */
export function buildLanes(level: number, chance: Pick<Helpers, 'rand'>): Lane[] {
  const haste = 1 + 0.16 * (Math.min(level, FASTEST_LEVEL) - 1)
  const room = 1 - 0.06 * Math.min(level - 1, 5)
  return PLAN.map(([row, kind, dir, speed, length, gap, col]) => {
    const car = kind === 'car'
    const spaced = spread(car || level < 5 ? length : 0.85 * length, car ? gap * room : gap, chance)
    return { row, kind, dir, speed: speed * haste, col, ...spaced }
  })
}

/** Evenly spaced things that fill a lane and the space out of sight in which they turn round. */
function spread(w: number, gap: number, { rand }: Pick<Helpers, 'rand'>): Pick<Lane, 'things' | 'per'> {
  const step = w + gap
  const count = Math.ceil((W + w + 100) / step)
  const offset = rand(0, step)
  const things = Array.from({ length: count }, (_, k) => ({ x: offset + k * step - w, w, phase: rand(0, 6) }))
  return { things, per: count * step }
}

export function moveLane({ things, dir, speed, per }: Lane, dt: number) {
  for (const thing of things) {
    thing.x += dir * speed * dt
    thing.phase += dt
    if (dir > 0 && thing.x > W) thing.x -= per
    if (dir < 0 && thing.x + thing.w < 0) thing.x += per
  }
}

/** A raft dives for 1.2 of every 7 seconds; `warned` is true half a second before and after, too. */
export const sunk = ({ phase }: Thing) => Math.sin(0.9 * phase) > 0.85
export const warned = ({ phase }: Thing) => Math.sin(0.9 * phase) > 0.55
