import type { Helpers } from '../../contract'
import { now } from '../../kit/basics/time'
import { allSeqs, BAR, contact, HITW, pipsMine, pipsOpp, type Step, type View } from './rules'

/** Milliseconds for listing the plays of a roll. */
const BUDGET = 180

type Strength = {
  /** Worth of a pip of lead, and of the most points held in a row, squared. */
  pip: number
  prime: number
  /** What a single checker that is hit costs, and what each pip costs that it loses. */
  risk: number
  loss: number
  /** Worth of a checker on the bar for each point closed to it. */
  closed: number
  /** Up to `noise` is added at random to the worth of a play; `whim` is the chance that a play is picked blindly. */
  noise: number
  whim: number
  /** Doubles with a chance to win from `double` up to `tooGood`, and takes one from `take` (plus up to `wavers`) on. */
  double: number
  tooGood: number
  take: number
  wavers: number
}

const NORMAL: Strength = {
  pip: 0.6,
  prime: 0.8,
  risk: 3,
  loss: 0.2,
  closed: 0,
  noise: 3,
  whim: 0,
  double: 0.72,
  tooGood: 0.93,
  take: 0.22,
  wavers: 0,
}
const EASY: Strength = { ...NORMAL, noise: 25, whim: 0.35, double: 0.8, tooGood: 0.98, take: 0.12, wavers: 0.25 }
const HARD: Strength = {
  ...NORMAL,
  pip: 0.45,
  prime: 1.4,
  risk: 4,
  loss: 0.45,
  closed: 2.2,
  noise: 0,
  double: 0.68,
  take: 0.25,
}
const STRENGTHS = [EASY, NORMAL, HARD]

/** Worth of a point held by two checkers or more: the home board and the point before it, then out, then the far side. */
const madePoint = (i: number) => (i <= 6 ? 3.5 : i <= 9 || i >= 18 ? 2 : 1)

/** The view's worth to its player, who has just moved. */
function evaluate(view: View, diff: number): number {
  const { pts, bar, obar, off } = view
  const lead = pipsOpp(view) - pipsMine(view)
  if (!contact(view)) return lead + 2 * off

  const { pip, prime, risk, loss, closed } = STRENGTHS[diff]
  let worth = pip * lead + 9 * (obar - bar) + 2 * off
  let run = 0
  let longest = 0
  for (let i = 0; i < 24; i++) {
    run = pts[i] >= 2 ? run + 1 : 0
    longest = Math.max(longest, run)
    if (pts[i] >= 2) {
      worth += madePoint(i) - 0.6 * Math.max(0, pts[i] - 3)
      if (i <= 5) worth += closed * obar
    } else if (pts[i] === 1) worth -= Math.min(1, shots(view, i) / 36) * (risk + loss * (BAR - i))
    else if (pts[i] <= -2 && i >= 18) worth -= closed * bar
  }
  return worth + prime * longest ** 2
}

/** Rolls that hit the single checker on point i. */
function shots({ pts, obar }: View, i: number): number {
  let rolls = obar > 0 ? HITW[i + 1] : 0
  for (let j = 0; j < i; j++) if (pts[j] < 0) rolls += HITW[i - j]
  return rolls
}

/** The steps with which the computer plays its dice; none when it can't move. */
export function aiChoose(view: View, dice: readonly number[], diff: number, { rand }: Pick<Helpers, 'rand'>) {
  const { noise, whim } = STRENGTHS[diff]
  const deadline = now() + BUDGET
  const plays = allSeqs(view, dice, () => now() > deadline)
  let choice: readonly Step[] = []
  let best = -Infinity
  for (const { view: end, steps } of plays) {
    const worth = evaluate(end, diff) + (noise && rand(0, noise))
    if (worth > best) {
      best = worth
      choice = steps
    }
  }
  return whim && rand(0, 1) < whim ? plays[Math.floor(rand(0, plays.length))].steps : choice
}

/** Does the computer double with this chance to win? */
export function aiWantsDouble(chance: number, diff: number): boolean {
  const { double, tooGood } = STRENGTHS[diff]
  return chance >= double && chance < tooGood
}

export function aiTakes(chance: number, diff: number, { rand }: Pick<Helpers, 'rand'>): boolean {
  const { take, wavers } = STRENGTHS[diff]
  return chance >= take + (wavers && rand(0, wavers))
}
