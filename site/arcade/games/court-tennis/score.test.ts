/*
 * Checks the scoring alone, without ball or court: points are handed to pointTo one by one, and
 * its outcome, the spoken score and the server are compared. Later cases start from a score close
 * to the decision.
 */
import { expect, it } from 'vitest'
import { callScore, deuceSide, type Match, newMatch, pointTo, type Side } from './sim/score'

const NAMES = ['You', 'CPU'] as const

const at = (fmt: string, games: [number, number], changes: Partial<Match> = {}) =>
  Object.assign(newMatch(fmt), { games, ...changes })

it('calls every point and wins a game by two', () => {
  const match = newMatch('short')
  const calls = [0, 0, 1, 1, 1, 0, 0, 1].map(w => {
    expect(pointTo(match, w as Side)).toBe('point')
    return callScore(match, NAMES)
  })
  expect(calls).toEqual(['15–0', '30–0', '30–15', '30–30', '30–40', 'Deuce', 'Advantage You', 'Deuce'])
  pointTo(match, 1)
  expect(callScore(match, NAMES)).toBe('Advantage CPU')
  expect(pointTo(match, 1)).toBe('game')
  expect(match).toMatchObject({ pts: [0, 0], games: [0, 1], server: 1 })
})

it.each([
  ['short', [2, 2], 'match'],
  ['short', [1, 2], 'game'],
  ['set', [5, 4], 'match'],
  ['set', [5, 5], 'game'],
  ['set', [6, 5], 'match'],
] as const)('%s: the player wins a game at %j and it is a %s', (fmt, games, outcome) => {
  // At 40–0 one more point takes the game. The games are copied because pointTo counts up in the
  // array it is given.
  const s = at(fmt, [...games], { pts: [3, 0] })
  expect(pointTo(s, 0)).toBe(outcome)
  expect(s.over).toBe(outcome === 'match')
  if (s.over) {
    const before = structuredClone(s)
    expect(pointTo(s, 1)).toBe('over')
    expect(s).toEqual(before)
  }
})

it('opens the tie-break at 6–6 with one serve of the player, then two each', () => {
  const s = at('set', [6, 5], { pts: [0, 3], server: 1 })
  expect(pointTo(s, 1)).toBe('game')
  const served: [Side, boolean][] = []
  // The points go to both sides in turn, so nobody leads by two and the tie-break is still open at
  // 5–4.
  for (let n = 0; n < 9; n++) {
    served.push([s.server, deuceSide(s)])
    expect(pointTo(s, (n % 2) as Side)).toBe('point')
  }
  expect(served.map(([side]) => side)).toEqual([0, 1, 1, 0, 0, 1, 1, 0, 0])
  expect(served.map(([, deuce]) => deuce)).toEqual([true, false, true, false, true, false, true, false, true])
  s.pts = [6, 6]
  // From 6–6 the count runs 7–6, 7–7, 7–8, 7–9: seven points are not enough without a lead of two.
  expect([0, 1, 1, 1].map(w => pointTo(s, w as Side))).toEqual(['point', 'point', 'point', 'match'])
  expect(s).toMatchObject({ games: [6, 7], winner: 1 })
})
