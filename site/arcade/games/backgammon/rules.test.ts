import { describe, expect, it } from 'vitest'
import { rng } from '../../kit/basics/random'
import { aiChoose } from './computer'
import {
  allSeqs,
  applyStep,
  BAR,
  CHECKERS,
  canMove,
  fromView,
  initial,
  legalSteps,
  maxPlayable,
  OFF,
  other,
  type Player,
  type Position,
  toView,
  type View,
  winProb,
  without,
} from './rules'

const random = rng(7)
const chance = { rand: (a: number, b: number) => a + random() * (b - a) }
const die = () => 1 + Math.floor(6 * random())
const roll = () => {
  const [a, b] = [die(), die()]
  return a === b ? [a, a, a, a] : [a, b]
}

/** Checkers by point; the opponent's are negative. */
const viewOf = (points: Record<number, number>, more: Partial<View> = {}): View => ({
  pts: Array.from({ length: 24 }, (_, i) => points[i] ?? 0),
  bar: 0,
  obar: 0,
  off: 0,
  ooff: 0,
  ...more,
})

const count = (position: Position, p: Player) =>
  position.bar[p] + position.off[p] + position.pts.reduce((sum, n) => sum + Math.max(0, p ? -n : n), 0)

/** Plays a game by the strengths of the two players; every step is held against the rules. */
function playGame(diffs: [number, number], first: Player): Player {
  let position = initial()
  for (let p = first; ; p = other(p)) {
    let dice = roll()
    const view = toView(position, p)
    let { maxLen, forceDie } = maxPlayable(view, dice)
    for (const step of aiChoose(view, dice, diffs[p], chance)) {
      expect(legalSteps(view, dice, maxLen--, forceDie)).toContainEqual(step)
      applyStep(view, step.from, step.to)
      dice = without(dice, step.die)
    }
    expect(maxLen).toBe(0)
    position = fromView(view, p)
    expect([count(position, 0), count(position, 1)]).toEqual([CHECKERS, CHECKERS])
    if (view.off === CHECKERS) return p
  }
}

describe('backgammon', () => {
  it.each([
    ['the exact die bears off', viewOf({ 2: 1, 5: 1 }), 2, 3, OFF],
    ['a larger one only the hindmost checker', viewOf({ 2: 1, 5: 1 }), 2, 4, undefined],
    ['a larger one the hindmost checker', viewOf({ 2: 1, 1: 4 }), 2, 6, OFF],
    ['not before all are home', viewOf({ 2: 1, 6: 1 }), 2, 3, undefined],
    ['the bar comes first', viewOf({ 9: 1 }, { bar: 1 }), 9, 3, undefined],
    ['it enters on a single checker', viewOf({ 20: -1 }, { bar: 1 }), BAR, 4, 20],
    ['but not on two', viewOf({ 20: -2 }, { bar: 1 }), BAR, 4, undefined],
  ])('%s', (_, view, from, d, to) => expect(canMove(view, from, d)).toBe(to))

  it('the larger die must be played where only one of the two can be', () => {
    const view = viewOf({ 10: 1, 3: -2 })
    expect(maxPlayable(view, [1, 6])).toEqual({ maxLen: 1, forceDie: 6 })
    expect(allSeqs(view, [1, 6]).map(play => play.steps)).toEqual([[{ from: 10, to: 4, die: 6 }]])
  })

  it('a closed board lets nobody in', () => {
    const view = viewOf({ 18: -2, 19: -2, 20: -2, 21: -2, 22: -2, 23: -2, 5: 3 }, { bar: 1 })
    expect(allSeqs(view, [6, 3])).toEqual([{ view, steps: [] }])
  })

  it('out of time, the plays found so far are whole ones', () => {
    const plays = allSeqs(toView(initial(), 1), [1, 1, 1, 1], () => true)
    expect(plays.map(play => play.steps.length)).toEqual([4])
  })

  it('knows the chance of who opens', () => expect(winProb(toView(initial(), 0))).toBeCloseTo(0.587, 3))

  it('the computer plays by the rules, and beats Easy with Normal and Hard', () => {
    for (const diff of [1, 2]) {
      let won = 0
      for (let game = 0; game < 40; game++) won += playGame([0, diff], (game % 2) as Player)
      expect(won).toBeGreaterThan(32)
    }
  })
})
