import { expect, test } from 'vitest'
import { changeOf, isJoined, join } from './join'

/** What both devices have in the end when a value was changed here and there. */
const CASES: [key: string, before: unknown, here: unknown, there: unknown, both: unknown][] = [
  ['best.snake', 5, 9, 7, 9],
  ['shop.owned', ['slowmo'], ['slowmo', 'av.🐉'], ['slowmo', 'av.🚀'], ['slowmo', 'av.🚀', 'av.🐉']],
  [
    'save.pipe-flow.prog',
    { done: 1, stars: [2] },
    { done: 2, stars: [2, 1] },
    { done: 1, stars: [3] },
    { done: 2, stars: [3, 1] },
  ],
  [
    'save.dot-link.prog',
    null,
    { done: 1, best: [9, 0, 7] },
    { done: 2, best: [8, 5, 0] },
    { done: 2, best: [8, 5, 7] },
  ],
  ['save.fling-flock.progress', null, { best: [900, null] }, { best: [700, 500] }, { best: [900, 500] }],
  [
    'save.crate-pusher.progress',
    null,
    { 4: { stars: 3, moves: 60 } },
    { 4: { stars: 2, moves: 50 } },
    { 4: { stars: 3, moves: 50 } },
  ],
  ['save.slalom-ski.bests', { 1: 40 }, { 0: 31.5, 1: 40 }, { 1: 38 }, { 0: 31.5, 1: 38 }],
  ['save.echo-colors.bests', { solo: 4 }, { solo: 6 }, { solo: 5 }, { solo: 6 }],
  ['save.sudoku.bestTimes', [0, 90], [70, 90], [80, 60], [70, 60]],
  ['save.beat-tap.grades', { 0: 'C' }, { 0: 'S' }, { 0: 'A', 1: 'D' }, { 0: 'S', 1: 'D' }],
  ['save.hearts.stats', { d1: { w: 5, l: 2 } }, { d1: { w: 6, l: 2 } }, { d1: { w: 7, l: 3 } }, { d1: { w: 8, l: 3 } }],
  [
    'save.freecell.stats',
    { p: 3, streak: 2, bestStreak: 2, solved: [7, 9] },
    { p: 4, streak: 3, bestStreak: 3, solved: [7, 9, 4] },
    { p: 4, streak: 0, bestStreak: 2, solved: [7, 9] },
    { p: 5, streak: 3, bestStreak: 3, solved: [7, 9, 4] },
  ],
]

for (const [key, before, here, there, both] of CASES) {
  test(`${key}: nothing shrinks, and a second meeting adds nothing`, () => {
    expect(isJoined(key)).toBe(true)
    const change = changeOf(key, before, here)
    const meet = (theirs: unknown, mine: unknown) =>
      join(key, join(key, theirs, change, { adds: true, isLater: true }), mine, { adds: false, isLater: false })
    expect(meet(there, here)).toEqual(both)
    expect(meet(there, both), 'with the same copy again').toEqual(both)
  })
}

test('boards, settings and deals are no records', () => {
  const wholes = ['sudoku.game', 'slide-15.game4', 'chess.cfg', 'mine-sweep.level', 'sudoku.diff', 'freecell.deal']
  expect(wholes.filter(key => isJoined(`save.${key}`))).toEqual([])
})
