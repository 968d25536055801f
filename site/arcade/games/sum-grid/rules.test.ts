import { expect, it } from 'vitest'
import { DOWN, RIGHT } from '../../kit/play/steer'
import * as rules from './rules'

const { COUNT, combosFor, makeGrid, newGame, runState, setValue } = rules

/** Counts the fillings that keep to the clues, up to two, always going on at the square with the fewest digits left. */
function fillings({ solution, runs, runsOf }: rules.Grid): number {
  const values = solution.map(() => 0)
  const combos = new Map(runs.map(run => [run, combosFor(run.cells.length, run.sum)]))
  const fits = (cell: number) =>
    [...'123456789'].filter(digit =>
      runsOf[cell].every(run => {
        const used = run.cells.flatMap(other => (values[other] ? [`${values[other]}`] : []))
        if (used.includes(digit)) return false
        return combos.get(run)!.some(combo => [digit, ...used].every(one => combo.includes(one)))
      }),
    )
  function count(): number {
    let at = -1
    let choices: string[] = []
    for (const [cell, digit] of solution.entries()) {
      if (!digit || values[cell]) continue
      const digits = fits(cell)
      if (at < 0 || digits.length < choices.length) [at, choices] = [cell, digits]
    }
    if (at < 0) return 1
    let found = 0
    for (const digit of choices) {
      values[at] = Number(digit)
      found += count()
      if (found > 1) break
    }
    values[at] = 0
    return found
  }
  return count()
}

it('has one answer to every puzzle', () => {
  for (let puzzle = 0; puzzle < COUNT; puzzle++) {
    const grid = makeGrid(puzzle)
    expect(grid.solution).toHaveLength(grid.n ** 2)
    for (const { cells } of grid.runs) {
      expect(cells.length).toBeGreaterThan(1)
      expect(new Set(cells.map(cell => grid.solution[cell])).size).toBe(cells.length)
    }
    expect(fillings(grid)).toBe(1)
  }
})

it('reads runs and clues off a grid', () => {
  const { runsOf, runs } = makeGrid(0)
  const clues = (list: rules.Run[]) => list.map(({ across, sum, cells }) => [across, sum, cells.length])
  expect(clues(runsOf[7])).toEqual([
    [true, 8, 2],
    [false, 4, 2],
  ])
  expect(clues(runs.filter(({ clue }) => clue === 9))).toEqual([
    [true, 14, 2],
    [false, 9, 3],
  ])
  expect([combosFor(2, 8), combosFor(2, 10)]).toEqual([
    ['35', '26', '17'],
    ['46', '37', '28', '19'],
  ])
})

it('shows a sum as right although a digit repeats, but does not take it for the answer', () => {
  const game = newGame(0)
  const [, down] = game.grid.runsOf[7]
  const [top, low] = down.cells
  setValue(game, top, 2)
  expect(runState(game, down)).toBe('open')
  setValue(game, low, 2)
  expect([runState(game, down), rules.isDouble(game, top), rules.solved(game)]).toEqual(['right', true, false])
  setValue(game, low, 0)
  setValue(game, top, 5)
  expect(runState(game, down)).toBe('wrong')
})

it('solves a puzzle by hints alone, and keeps counting those that are taken back', () => {
  const game = newGame(0)
  const first = game.sel
  setValue(game, first, game.grid.solution[first])
  rules.hint(game)
  expect(game.sel).not.toBe(first)
  rules.undo(game)
  expect([game.values[game.sel], game.hints]).toEqual([0, 1])
  while (!rules.solved(game)) rules.hint(game)
  expect(game.hints).toBe(1 + game.grid.solution.filter(Boolean).length - 1)
})

it('moves the selection over blocks, and not off the grid', () => {
  const game = newGame(0)
  const way = [RIGHT, RIGHT, RIGHT, RIGHT, DOWN, DOWN].map(dir => {
    rules.move(game, dir)
    return game.sel
  })
  expect(way).toEqual([8, 10, 11, 11, 17, 29])
})

it('rates by hints and time', () => {
  const game = (hints: number) => ({ ...newGame(0), hints })
  expect([0, 1, 2, 3].map(hints => rules.starsOf(game(hints)))).toEqual([3, 2, 2, 1])
  expect([rules.pointsOf(game(0), 0, 120), rules.pointsOf(game(3), 23, 400)]).toEqual([330, 345])
})
