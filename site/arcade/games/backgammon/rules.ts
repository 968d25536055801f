/**
 * The rules, written once for both players: whoever moves sees the board from their own side, in a `View`, and always
 * runs from point 23 down to point 0.
 */

/** 0 is the human with the light checkers, 1 the computer with the dark ones. */
export type Player = 0 | 1

/** The board as it lies on the table: +n checkers of player 0 or −n of player 1 on each point, seen by player 0. */
export type Position = { pts: number[]; bar: [number, number]; off: [number, number] }

/** The same for the player to move, whose checkers are positive; `obar` and `ooff` are the opponent's. */
export type View = { v: number[]; bar: number; obar: number; off: number; ooff: number }

/** One checker moved by one die. */
export type Step = { from: number; to: number; d: number }

/** A whole turn: its steps, and the view after them. */
export type Play = { V: View; steps: readonly Step[] }

export const BAR = 24
export const OFF = -1
export const CHECKERS = 15

/** Of the 36 rolls, how many hit a single checker so many points ahead; points in the way are ignored. */
export const HITW = [0, 11, 12, 14, 15, 15, 17, 6, 6, 5, 3, 2, 3, 0, 0, 1, 1, 0, 1, 0, 1, 0, 0, 0, 1]

export const other = (p: Player): Player => (p === 0 ? 1 : 0)

export function initial(): Position {
  const pts = Array<number>(24).fill(0)
  for (const [i, n] of [
    [23, 2],
    [12, 5],
    [7, 3],
    [5, 5],
  ]) {
    pts[i] = n
    pts[23 - i] = -n
  }
  return { pts, bar: [0, 0], off: [0, 0] }
}

const turned = (points: readonly number[]) => points.map(n => -n || 0).reverse()

export function toView({ pts, bar, off }: Position, p: Player): View {
  const o = other(p)
  return { v: p ? turned(pts) : [...pts], bar: bar[p], obar: bar[o], off: off[p], ooff: off[o] }
}

export function fromView({ v, bar, obar, off, ooff }: View, p: Player): Position {
  return { pts: p ? turned(v) : [...v], bar: p ? [obar, bar] : [bar, obar], off: p ? [ooff, off] : [off, ooff] }
}

/** Where a place of the player's view lies on the table. */
export const realIdx = (p: Player, x: number) => (p === 0 || x === BAR || x === OFF ? x : 23 - x)

const cloneV = (V: View): View => ({ ...V, v: V.v.slice() })
const uniq = (dice: readonly number[]) => dice.filter((d, i) => dice.indexOf(d) === i)

export function without(dice: readonly number[], d: number): number[] {
  const i = dice.indexOf(d)
  return dice.filter((_, k) => k !== i)
}

/** Are all checkers in the home board, so that they may be borne off? */
function allHome({ v, bar }: View): boolean {
  if (bar > 0) return false
  for (let i = 6; i < 24; i++) if (v[i] > 0) return false
  return true
}

/** Where a step with this die leads; nothing when it isn't allowed. */
export function canMove(V: View, from: number, d: number): number | undefined {
  const { v, bar } = V
  if (bar > 0 ? from !== BAR : from === BAR || v[from] <= 0) return
  const to = from - d
  if (to >= 0) return v[to] >= -1 ? to : undefined
  if (!allHome(V)) return
  // A die that is too large bears off only the hindmost checker.
  if (to < -1) for (let i = from + 1; i < 6; i++) if (v[i] > 0) return
  return OFF
}

/** Plays a step on the view itself; true when it hit. */
export function applyStep(V: View, from: number, to: number): boolean {
  if (from === BAR) V.bar--
  else V.v[from]--
  if (to === OFF) {
    V.off++
    return false
  }
  const hit = V.v[to] === -1
  if (hit) {
    V.v[to] = 0
    V.obar++
  }
  V.v[to]++
  return hit
}

function after(V: View, { from, to }: Step): View {
  const next = cloneV(V)
  applyStep(next, from, to)
  return next
}

/** Every single step with one of the dice, whatever remains playable after it: die by die, from the lowest point up. */
function steps(V: View, dice: readonly number[]): Step[] {
  const found: Step[] = []
  for (const d of uniq(dice)) {
    for (let from = V.bar > 0 ? BAR : 0; from <= BAR; from++) {
      const to = canMove(V, from, d)
      if (to !== undefined) found.push({ from, to, d })
    }
  }
  return found
}

function canComplete(V: View, rem: readonly number[], need: number): boolean {
  return need <= 0 || steps(V, rem).some(step => canComplete(after(V, step), without(rem, step.d), need - 1))
}

/**
 * How many of the dice must be played. When it is one of two different dice and the larger can be played, `forceDie` is
 * that larger die; otherwise 0.
 */
export function maxPlayable(V: View, rem: readonly number[]): { maxLen: number; forceDie: number } {
  let maxLen = rem.length
  while (maxLen > 0 && !canComplete(V, rem, maxLen)) maxLen--
  const larger = Math.max(...rem)
  const choice = maxLen === 1 && rem.length === 2 && rem[0] !== rem[1]
  return { maxLen, forceDie: choice && steps(V, [larger]).length ? larger : 0 }
}

/** The steps allowed now, given that `need` more must be played. */
export function legalSteps(V: View, rem: readonly number[], need: number, forceDie: number): Step[] {
  if (need <= 0) return []
  return steps(V, forceDie ? [forceDie] : rem).filter(step =>
    canComplete(after(V, step), without(rem, step.d), need - 1),
  )
}

const keyV = ({ v, bar, obar, off }: View) => `${v}|${bar}|${obar}|${off}`

/** All whole turns that end differently, each with the first way found to play it. Once `late`, those found must do. */
export function allSeqs(V: View, dice: readonly number[], late = () => false): Play[] {
  const { maxLen, forceDie } = maxPlayable(V, dice)
  const ends = new Map<string, Play>()
  const seen = new Set<string>()

  function visit(play: Play, key: string, rem: readonly number[]) {
    if (play.steps.length === maxLen) {
      if (!ends.has(key)) ends.set(key, play)
      return
    }
    for (const step of steps(play.V, forceDie ? [forceDie] : rem)) {
      if (ends.size && late()) return
      const next = after(play.V, step)
      const left = without(rem, step.d)
      const nextKey = keyV(next)
      const state = `${nextKey}#${left}`
      if (seen.has(state)) continue
      seen.add(state)
      visit({ V: next, steps: [...play.steps, step] }, nextKey, left)
    }
  }
  visit({ V: cloneV(V), steps: [] }, keyV(V), dice)
  return [...ends.values()]
}

export const pipsMine = ({ v, bar }: View) => v.reduce((sum, n, i) => sum + Math.max(0, n) * (i + 1), 25 * bar)
export const pipsOpp = ({ v, obar }: View) => v.reduce((sum, n, i) => sum + Math.max(0, -n) * (24 - i), 25 * obar)

/** Do the two sides still have to pass each other? */
export function contact({ v, bar, obar }: View): boolean {
  const opposing = v.findIndex(n => n < 0)
  const lowest = obar > 0 ? -1 : opposing < 0 ? 99 : opposing
  const highest = bar > 0 ? BAR : v.reduce((top, n, i) => (n > 0 ? i : top), -1)
  return lowest < highest
}

/** The mover's chance to win, judged by the race alone. */
export function winProb(V: View): number {
  const mine = pipsMine(V)
  const theirs = pipsOpp(V)
  const lead = (theirs - mine + 6) / Math.max(6, (0.11 * (mine + theirs)) / 2 + 3)
  return 1 / (1 + Math.exp(-1.25 * (lead + 0.35 * (V.obar - V.bar))))
}
