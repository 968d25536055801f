import { expect, it } from 'vitest'
import { dice } from '../../kit/basics/random'
import type { Clear, Game, Letter } from './rules'
import * as rules from './rules'

/** Pieces come in this order, again and again. */
const start = (order: string): Game =>
  rules.newGame({
    shuffle(list) {
      const letters = Array.from(order).reverse() as unknown as typeof list
      return letters
    },
  })

/** The lowest rows of the well: # is filled. */
function fill(game: Game, ...rows: string[]) {
  rows.forEach((row, i) => {
    game.grid[rules.ROWS - rows.length + i] = Array.from(row, c => (c === '#' ? 'Z' : undefined))
  })
}
const where = (game: Game) => rules.cellsOf(game.current).map(({ x, y }) => [x, y])
const clearOf = (events: rules.Event[]) => events.find((event): event is Clear => event.kind === 'clear')

it('deals every seven pieces once', () => {
  const game = rules.newGame(dice(3))
  const seen: Letter[] = []
  while (seen.length < 70) {
    seen.push(game.current.letter)
    game.grid = start('O').grid
    rules.hardDrop(game)
  }
  for (let i = 0; i < 70; i += 7)
    expect(
      seen
        .slice(i, i + 7)
        .sort()
        .join(''),
    ).toBe('IJLOSTZ')
})

it('turns pieces about their box and lets them step aside at a wall', () => {
  const game = start('IO')
  expect(where(game)).toEqual([3, 4, 5, 6].map(x => [x, 0]))
  rules.rotate(game, 1)
  expect(where(game)).toEqual([-1, 0, 1, 2].map(y => [5, y]))
  while (rules.shift(game, -1));
  expect(where(game)[0][0]).toBe(0)
  rules.rotate(game, -1)
  expect(where(game)).toEqual([0, 1, 2, 3].map(x => [x, 0]))

  const square = start('O')
  expect(rules.rotate(square, 1)).toBe(false)
  expect(square.resets).toBe(0)
})

it('pays for rows, combos, four rows twice running and an empty well', () => {
  const four = ['#########.', '#########.', '#########.', '#########.']
  const drop = (game: Game, ...rows: string[]) => {
    game.grid = start('O').grid
    fill(game, ...rows)
    if (rows.length > 3) {
      rules.rotate(game, 1)
      while (rules.shift(game, 1));
    }
    return clearOf(rules.hardDrop(game))?.points
  }
  const rest = '#.........'
  const game = start('I')
  expect(rules.hardDrop(game)[0]).toMatchObject({ kind: 'dropped', points: 38 })
  expect(drop(game, rest, ...four)).toBe(800)
  expect(drop(game, rest, ...four)).toBe(1275)
  expect(drop(game, rest, rest)).toBe(undefined)
  expect(drop(game, rest, ...four)).toBe(1200)
  // Twelve rows make level 2, from the next clear on.
  expect(game.level).toBe(2)
  expect(drop(game, rest, '###....###')).toBe((100 + 50) * 2)
  expect(drop(game, rest, ...four)).toBe((800 + 100) * 2)
  expect(drop(game, ...four)).toBe(1.5 * (800 + 150) * 2 + 4000)
})

it('locks half a second after the piece came to rest, and no more than 15 moves delay that', () => {
  const game = start('O')
  while (rules.fallRow(game));
  const wait = (seconds: number) => {
    const events: rules.Event[] = []
    for (let t = 0; t < seconds - 1e-9; t += 0.05) events.push(...rules.advance(game, 0.05, false))
    return events.map(({ kind }) => kind)
  }
  for (let n = 0; n < 15; n++) {
    expect(wait(0.45)).toEqual([])
    expect(rules.shift(game, n % 2 ? 1 : -1)).toBe(true)
  }
  expect(wait(0.45)).toEqual([])
  rules.shift(game, 1)
  expect(wait(0.1)).toEqual(['locked'])
})

it('starts soft drop with a single step, however long the piece has hung there', () => {
  const game = start('T')
  rules.advance(game, 0.79, false)
  expect(rules.advance(game, 0.01, true)).toEqual([{ kind: 'fell', points: 1 }])
  expect(game.current.y).toBe(1)
})

it('swaps with the hold once between two locks', () => {
  const game = start('TSZJLOI')
  expect(rules.hold(game)).toEqual([])
  expect([game.hold, game.current.letter, game.queue[0]]).toEqual(['T', 'S', 'Z'])
  expect(rules.hold(game)).toBe(undefined)
  rules.hardDrop(game)
  rules.hold(game)
  expect([game.hold, game.current.letter, game.queue[0]]).toEqual(['Z', 'T', 'J'])
})

it('ends when a piece locks above the well or finds no room', () => {
  const game = start('I')
  for (const row of game.grid.slice(3)) row[5] = 'Z'
  rules.rotate(game, 1)
  expect(rules.hardDrop(game).map(({ kind }) => kind)).toEqual(['dropped', 'over'])

  const crowded = start('O')
  crowded.grid[1][4] = 'Z'
  expect(rules.hold(crowded)?.map(({ kind }) => kind)).toEqual(['over'])
})
