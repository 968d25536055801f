/**
 * The rules, written once for both players: whoever moves sees the board from their own side, in a `View`, and always
 * runs from point 23 down to point 0.
 */

/** 0 is the human with the light checkers, 1 the computer with the dark ones. */
export type Player = 0 | 1

/** The board as it lies on the table: +n checkers of player 0 or −n of player 1 on each point, seen by player 0. */
export type Position = { pts: number[]; bar: [number, number]; off: [number, number] }

/** The same for the player to move, whose checkers are positive; `obar` and `ooff` are the opponent's. */
export type View = { pts: number[]; bar: number; obar: number; off: number; ooff: number }

/** One checker moved by one die. */
export type Step = { from: number; to: number; die: number }

/** A whole turn: its steps, and the view after them. */
export type Play = { view: View; steps: readonly Step[] }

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
  return { pts: p ? turned(pts) : [...pts], bar: bar[p], obar: bar[o], off: off[p], ooff: off[o] }
}

export function fromView({ pts, bar, obar, off, ooff }: View, p: Player): Position {
  return { pts: p ? turned(pts) : [...pts], bar: p ? [obar, bar] : [bar, obar], off: p ? [ooff, off] : [off, ooff] }
}

/** Where a place of the player's view lies on the table. */
export const realIdx = (p: Player, x: number) => (p === 0 || x === BAR || x === OFF ? x : 23 - x)

const cloneV = (view: View): View => ({ ...view, pts: view.pts.slice() })
const uniq = (dice: readonly number[]) => dice.filter((die, i) => dice.indexOf(die) === i)

export function without(dice: readonly number[], die: number): number[] {
  const i = dice.indexOf(die)
  return dice.filter((_, k) => k !== i)
}

/** Are all checkers in the home board, so that they may be borne off? */
function allHome({ pts, bar }: View): boolean {
  if (bar > 0) return false
  for (let i = 6; i < 24; i++) if (pts[i] > 0) return false
  return true
}

/** Where a step with this die leads; nothing when it isn't allowed. */
export function canMove(view: View, from: number, die: number): number | undefined {
  const { pts, bar } = view
  if (bar > 0 ? from !== BAR : from === BAR || pts[from] <= 0) return
  const to = from - die
  if (to >= 0) return pts[to] >= -1 ? to : undefined
  if (!allHome(view)) return
  // A die that is too large bears off only the hindmost checker.
  if (to < -1) for (let i = from + 1; i < 6; i++) if (pts[i] > 0) return
  return OFF
}

/** Plays a step on the view itself; true when it hit. */
export function applyStep(view: View, from: number, to: number): boolean {
  if (from === BAR) view.bar--
  else view.pts[from]--
  if (to === OFF) {
    view.off++
    return false
  }
  const hit = view.pts[to] === -1
  if (hit) {
    view.pts[to] = 0
    view.obar++
  }
  view.pts[to]++
  return hit
}

function after(view: View, { from, to }: Step): View {
  const next = cloneV(view)
  applyStep(next, from, to)
  return next
}

/** Every single step with one of the dice, whatever remains playable after it: die by die, from the lowest point up. */
function steps(view: View, dice: readonly number[]): Step[] {
  const found: Step[] = []
  for (const die of uniq(dice)) {
    for (let from = view.bar > 0 ? BAR : 0; from <= BAR; from++) {
      const to = canMove(view, from, die)
      if (to !== undefined) found.push({ from, to, die })
    }
  }
  return found
}

function canComplete(view: View, rem: readonly number[], need: number): boolean {
  return need <= 0 || steps(view, rem).some(step => canComplete(after(view, step), without(rem, step.die), need - 1))
}

/**
 * How many of the dice must be played. When it is one of two different dice and the larger can be played, `forceDie` is
 * that larger die; otherwise 0.
 */
export function maxPlayable(view: View, rem: readonly number[]): { maxLen: number; forceDie: number } {
  let maxLen = rem.length
  while (maxLen > 0 && !canComplete(view, rem, maxLen)) maxLen--
  const larger = Math.max(...rem)
  const choice = maxLen === 1 && rem.length === 2 && rem[0] !== rem[1]
  return { maxLen, forceDie: choice && steps(view, [larger]).length ? larger : 0 }
}

/** The steps allowed now, given that `need` more must be played. */
export function legalSteps(view: View, rem: readonly number[], need: number, forceDie: number): Step[] {
  if (need <= 0) return []
  return steps(view, forceDie ? [forceDie] : rem).filter(step =>
    canComplete(after(view, step), without(rem, step.die), need - 1),
  )
}

const keyV = ({ pts, bar, obar, off }: View) => `${pts}|${bar}|${obar}|${off}`

/** All whole turns that end differently, each with the first way found to play it. Once `late`, those found must do. */
export function allSeqs(view: View, dice: readonly number[], late = () => false): Play[] {
  const { maxLen, forceDie } = maxPlayable(view, dice)
  const ends = new Map<string, Play>()
  const seen = new Set<string>()

  function visit(play: Play, key: string, rem: readonly number[]) {
    if (play.steps.length === maxLen) {
      if (!ends.has(key)) ends.set(key, play)
      return
    }
    for (const step of steps(play.view, forceDie ? [forceDie] : rem)) {
      if (ends.size && late()) return
      const next = after(play.view, step)
      const left = without(rem, step.die)
      const nextKey = keyV(next)
      const state = `${nextKey}#${left}`
      if (seen.has(state)) continue
      seen.add(state)
      visit({ view: next, steps: [...play.steps, step] }, nextKey, left)
    }
  }
  visit({ view: cloneV(view), steps: [] }, keyV(view), dice)
  return [...ends.values()]
}

export const pipsMine = ({ pts, bar }: View) => pts.reduce((sum, n, i) => sum + Math.max(0, n) * (i + 1), 25 * bar)
export const pipsOpp = ({ pts, obar }: View) => pts.reduce((sum, n, i) => sum + Math.max(0, -n) * (24 - i), 25 * obar)

/** Do the two sides still have to pass each other? */
export function contact({ pts, bar, obar }: View): boolean {
  const opposing = pts.findIndex(n => n < 0)
  const lowest = obar > 0 ? -1 : opposing < 0 ? 99 : opposing
  const highest = bar > 0 ? BAR : pts.reduce((top, n, i) => (n > 0 ? i : top), -1)
  return lowest < highest
}

/** The mover's chance to win, judged by the race alone. */
export function winProb(view: View): number {
  const mine = pipsMine(view)
  const theirs = pipsOpp(view)
  const lead = (theirs - mine + 6) / Math.max(6, (0.11 * (mine + theirs)) / 2 + 3)
  return 1 / (1 + Math.exp(-1.25 * (lead + 0.35 * (view.obar - view.bar))))
}
