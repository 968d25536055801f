import { expect, it } from 'vitest'
import { dice } from '../../kit/basics/random'
import { CATS, fill, type Game, grandTotal, hold, isFinished, newGame, roll, undo, values, YACHT } from './rules'

const SIXES = 5
const CHANCE = 12
const row = (name: string) => CATS.findIndex(cat => cat.name === name)

/** A game with these dice on the table. */
const rolled = (faces: number[], card: Record<number, number> = {}): Game => ({
  ...newGame(),
  dice: faces,
  rollsLeft: 1,
  card: CATS.map((_, i) => card[i]),
})

it.each([
  [[3, 3, 3, 5, 5], { Threes: 9, 'Three of a kind': 19, 'Four of a kind': 0, 'Full house': 25, Chance: 19 }],
  [[1, 2, 3, 4, 6], { 'Small straight': 30, 'Large straight': 0, 'Full house': 0 }],
  [[6, 2, 4, 3, 5], { 'Small straight': 30, 'Large straight': 40 }],
  [[1, 2, 3, 4, 4], { 'Small straight': 30, Fours: 8 }],
  [[4, 4, 4, 4, 4], { 'Four of a kind': 20, 'Full house': 0, 'Large straight': 0, Yacht: 50 }],
])('%j is worth its points', (faces, expected) => {
  const worth = values(rolled(faces))
  for (const [name, points] of Object.entries(expected)) expect([name, worth[row(name)]]).toEqual([name, points])
})

it.each([
  ['filled', 50, 100],
  ['scratched', 0, 0],
])('with the Yacht row %s, a further one is a joker', (_, first, bonus) => {
  const game = rolled([6, 6, 6, 6, 6], { [YACHT]: first })
  expect(['Full house', 'Small straight', 'Large straight'].map(name => values(game)[row(name)])).toEqual([25, 30, 40])
  fill(game, SIXES)
  expect(grandTotal(game)).toBe(first + bonus + 30)
  undo(game)
  expect(game).toEqual({ ...rolled([6, 6, 6, 6, 6], { [YACHT]: first }), before: undefined })
})

it('the upper rows earn their bonus at 63', () => {
  const upper = { 0: 3, 1: 6, 2: 9, 3: 12, 4: 15 }
  expect(grandTotal(rolled([1, 1, 1, 1, 1], { ...upper, 5: 17 }))).toBe(62)
  expect(grandTotal(rolled([1, 1, 1, 1, 1], { ...upper, 5: 18 }))).toBe(63 + 35)
})

it('held dice stay, and only the last choice can be taken back', () => {
  const { randInt } = dice(3)
  const game = newGame()
  roll(game, randInt)
  hold(game, 1)
  const kept = game.dice[1]
  for (let n = 0; n < 2; n++) {
    roll(game, randInt)
    expect(game.dice[1]).toBe(kept)
  }
  fill(game, CHANCE)
  expect(game).toMatchObject({ rollsLeft: 3, held: Array(5).fill(false) })
  undo(game)
  expect(game).toMatchObject({ rollsLeft: 0, held: [false, true, false, false, false] })
  for (const i of CATS.keys()) {
    fill(game, i)
    expect(!!game.before).toBe(i < 12)
    if (i === 12) break
    roll(game, randInt)
    expect(game.before).toBeUndefined()
  }
  expect(isFinished(game)).toBe(true)
})
