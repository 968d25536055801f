import { expect, it } from 'vitest'
import { dice } from '../../kit/basics/random'
import * as rules from './rules'

const { shuffle, randInt } = dice(5)
const { LEVELS, act, newGame } = rules
const lay = (game: rules.Game) => (safe: number) => rules.place(game, safe, shuffle, () => true)

/** An easy field with these rows at its top, "*" a mine, and nothing else on it. */
function field(...top: string[]): rules.Game {
  const game = newGame(0)
  game.mine = game.mine.map((_, cell) => top[Math.floor(cell / 9)]?.[cell % 9] === '*')
  game.mines = game.mine.filter(Boolean).length
  game.counts = game.near.map(around => around.filter(cell => game.mine[cell]).length)
  game.placed = true
  return game
}
const reveal = (game: rules.Game, cell: number) => act(game, cell, false, () => {})
const flag = (game: rules.Game, cell: number) => act(game, cell, true, () => {})

it.each(LEVELS.map(({ name, mines }, level) => ({ name, mines, level })))(
  'is clear around the first cell and needs no guess on $name',
  ({ mines, level }) => {
    const cells = newGame(level).mine.length
    for (const first of [0, cells - 1, randInt(0, cells - 1)]) {
      const game = newGame(level)
      act(game, first, false, lay(game))
      expect(game.counts[first]).toBe(0)
      expect(game.mine.filter(Boolean)).toHaveLength(mines)
      // Played on by what the player can see: no cell is ever opened that isn't proven.
      while (game.state === 'play') {
        const proven = rules.deduceSafe(game)
        expect(proven).not.toEqual([])
        for (const cell of proven) reveal(game, cell)
      }
      expect(game.state).toBe('won')
    }
  },
)

it('tells fields that need a guess', () => {
  // Nothing outside the wall tells what is behind it.
  const game = field('.*..*....', '*...*....', '*****....')
  expect(rules.solvable(game.near, game.mine, 80)).toBe(false)
  const easy = field('.....*...')
  expect(rules.solvable(easy.near, easy.mine, 80)).toBe(true)
})

it('opens ground up to the numbers, but no flags', () => {
  const game = field('....*....', '....*....', '....*....', '*****....')
  flag(game, 8)
  const [opened] = reveal(game, 80)
  expect(game.open[8]).toBe(false)
  expect(game.open[0]).toBe(false)
  expect(opened).toMatchObject({ kind: 'opened', bonus: 0 })
  expect(reveal(game, 8)).toEqual([])
  expect(game.open.filter(Boolean)).toHaveLength(game.opened)
})

it('reveals around a number with all its flags, and explodes at a wrong one', () => {
  const game = field('*..*.....')
  reveal(game, 1)
  expect(reveal(game, 1)).toEqual([{ kind: 'refused' }])
  flag(game, 0)
  reveal(game, 1)
  expect([2, 9, 10, 11].every(cell => game.open[cell])).toBe(true)

  const wrong = field('*..*.....')
  reveal(wrong, 1)
  flag(wrong, 2)
  expect(reveal(wrong, 1)).toEqual([{ kind: 'lost', cell: 0, chain: [3] }])
  expect([wrong.state, wrong.open[9]]).toEqual(['lost', false])
  expect(reveal(wrong, 80)).toEqual([])
})

it('pays for quick reveals from the fifth in a row on', () => {
  const game = field('*********', '.........', '*********')
  const bonus = (cell: number, wait: number) => {
    game.time += wait
    const [event] = reveal(game, cell)
    return event.kind === 'opened' && event.bonus
  }
  expect([9, 10, 11, 12, 13, 14].map(cell => bonus(cell, 1.4))).toEqual([0, 0, 0, 0, 1, 2])
  expect(bonus(15, 1.6)).toBe(0)
})

it('hints at what can be known, and only the first hint of a fresh field is free', () => {
  const game = newGame(1)
  expect(rules.hint(game, randInt)).toEqual([{ kind: 'hinted', cost: 0 }])
  act(game, game.hintCell, false, lay(game))
  while (game.state === 'play') {
    rules.hint(game, randInt)
    reveal(game, game.hintCell)
  }
  expect(game.state).toBe('won')
  expect(game.time).toBe(15 * game.hints)
})

it('weighs time and hints by the size', () => {
  const bonus = (level: number, time: number, hints: number) => rules.bonusOf({ ...newGame(level), time, hints })
  expect([bonus(0, 0.4, 0), bonus(3, 200.9, 2), bonus(0, 290, 1)]).toEqual([1495, 19800, 0])
})
