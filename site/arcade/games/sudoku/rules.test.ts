import { expect, it } from 'vitest'
import { dice } from '../../kit/basics/random'
import * as rules from './rules'

const { shuffle } = dice(4)
const { DIFFS, put } = rules

/** A solved grid, and a puzzle that lacks one cell of each digit. */
function sample(): rules.Game {
  const game = rules.newGame(0, dice(1).shuffle)
  const holes = new Set(Array.from({ length: 9 }, (_, v) => game.sol.indexOf(v + 1)))
  return {
    ...game,
    given: game.sol.map((_, i) => !holes.has(i)),
    grid: game.sol.map((v, i) => (holes.has(i) ? 0 : v)),
    sel: game.sol.indexOf(1),
  }
}
const kinds = (events: rules.Event[]) => events.map(({ kind }) => kind)

it('counts solutions as far as asked', () => {
  const rows = ['534678912', '672195348', '198342567', '859761423', '426853791', '713924856']
  const grid = [...rows, '961537284', '287419635', '345286179'].flatMap(row => [...row].map(Number))
  const without = (...holes: number[]) =>
    rules.count(
      grid.map((v, i) => (holes.includes(i) ? 0 : v)),
      5,
    )
  expect(without()).toBe(1)
  // 6 and 7 stand crosswise in two rows: they can change places.
  expect(without(3, 4, 30, 31)).toBe(2)
  expect(without(3, 4, 30)).toBe(1)
  expect(rules.count(Array(81).fill(0), 5)).toBe(5)
})

it.each(DIFFS.map(({ name, holes }, d) => ({ name, holes, d })))(
  'digs $name puzzles with one answer',
  ({ holes, d }) => {
    for (let n = 0; n < 5; n++) {
      const { puzzle, sol } = rules.generate(d, shuffle)
      expect(rules.conflicts(sol).size).toBe(0)
      expect(rules.count(puzzle, 2)).toBe(1)
      expect(puzzle.every((v, i) => !v || v === sol[i])).toBe(true)
      const dug = puzzle.filter(v => !v).length
      expect(dug).toBeLessThanOrEqual(holes + 1)
      expect(dug).toBeGreaterThan(d < 2 ? holes - 5 : 48)
      if (d < 2) expect(puzzle.map(Boolean)).toEqual(puzzle.map(Boolean).reverse())
    }
  },
)

it('tells right digits, clashes and quiet errors apart', () => {
  const game = sample()
  const { sel, sol } = game
  // The other holes around leave this digit free for the cell, though it belongs elsewhere.
  const quiet = [2, 3, 4, 5, 6, 7, 8, 9].find(v => rules.ok(game.grid, sel, v))
  game.streak = 9
  if (quiet) {
    expect(kinds(put(game, quiet))).toEqual(['placed'])
    expect([game.mistakes, game.streak]).toEqual([0, 9])
  }
  expect(kinds(put(game, 1))).toEqual(expect.arrayContaining(['placed', 'streak', 'digit']))
  expect(kinds(put(game, 1))).toEqual(['emptied'])
  const taken = [...'23456789'].map(Number).find(v => !rules.ok(game.grid, sel, v))!
  expect(put(game, taken)).toEqual([{ kind: 'clash', lost: 10 }])
  expect([game.mistakes, game.streak, game.bestStreak]).toEqual([1, 0, 10])
  expect(game.grid[sel]).not.toBe(sol[sel])
})

it('takes a digit out of the notes around it, and undo brings both back', () => {
  const game = rules.newGame(3, shuffle)
  rules.autoNotes(game)
  const before = structuredClone([game.grid, game.notes])
  put(game, game.sol[game.sel])
  expect(rules.peers(game.sel).some(i => game.notes[i].includes(game.sol[game.sel]))).toBe(false)
  put(game, 0)
  rules.doUndo(game)
  rules.doUndo(game)
  expect([game.grid, game.notes]).toEqual(before)
})

it('solves any puzzle by hints alone, wrong digits included', () => {
  const game = rules.newGame(1, shuffle)
  const right = game.sol[game.sel]
  put(game, (right % 9) + 1)
  game.sel = game.given.indexOf(true)
  let hints = 0
  while (!game.done && hints < 81) {
    rules.hint(game)
    hints++
  }
  expect(game.grid).toEqual(game.sol)
  expect(game.hints).toBe(game.given.filter(flag => !flag).length)
  expect(game.time).toBe(30 * hints)
  expect(kinds(rules.doUndo(game))).toEqual(['refused'])
})

it('weighs time, hints and the longest streak', () => {
  const game = { ...sample(), diff: 1, time: 100.9, bestStreak: 12 }
  expect(rules.pointsOf(game)).toBe(4420)
  expect(rules.pointsOf({ ...game, time: 9000 })).toBe(220)
})

it('resumes what it has stored, and nothing that could not be solved', () => {
  const game = rules.newGame(2, shuffle)
  game.time = 12.7
  rules.autoNotes(game)
  put(game, game.sol[game.sel])
  const stored = JSON.parse(JSON.stringify(rules.pack(game)))
  expect(rules.pack(rules.resume(stored)!)).toEqual(rules.pack(game))
  for (const bad of [
    null,
    { ...stored, sol: stored.sol.slice(1) },
    { ...stored, sol: Array(81).fill(1) },
    { ...stored, grid: stored.sol },
    { ...stored, diff: 4 },
  ]) {
    expect(rules.resume(bad)).toBeUndefined()
  }
  // Without its clues it has many solutions, and can be played on all the same.
  const open = rules.resume({ ...stored, given: Array(81).fill(false), grid: stored.sol.with(80, 0) })!
  expect(kinds(put(open, open.sol[80]))).toContain('solved')
})
