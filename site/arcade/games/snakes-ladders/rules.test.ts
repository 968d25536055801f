/*
 * Checks the race's rules and the lie of its squares. A helper turns readable names into the
 * indexes that Settings wants, and the tests feed them to the rule functions. The last test plays
 * whole races, where each round needs rolled, then apply, then passDie, since passDie judges the
 * die and the position that those two left.
 */
import { expect, it } from 'vitest'
import { dice } from '../../kit/basics/random'
import { cellXY, SNAKES } from './places'
import { apply, BOARDS, FINISH, movesOf, newRace, passDie, rolled, type Settings, winPoints } from './rules'

const rules = (finish: string, board = 'Classic', players = 2): Settings => ({
  players,
  board: BOARDS.findIndex(({ name }) => name === board),
  finish: FINISH.indexOf(finish),
})

it.each([
  ['Exact', 'Classic', 97, 5, []],
  ['Exact', 'Classic', 97, 3, [98, 99, 100]],
  ['Bounce', 'Classic', 97, 6, [98, 99, 100, 99, 98, 97]],
  ['Bounce', 'Gentle', 96, 5, [97, 98, 99, 100, 99, 80]],
  ['Any', 'Classic', 97, 5, [98, 99, 100]],
  ['Any', 'Classic', 0, 4, [1, 2, 3, 4, 25]],
  // Ladders and snakes on the way do nothing.
  ['Any', 'Classic', 26, 2, [27, 28]],
])('%s on %s: from %i with %i over %j', (finish, board, pos, roll, squares) => {
  expect(movesOf(pos, roll, rules(finish, board)).map(({ to }) => to)).toEqual(squares)
})

it('gives two more rolls for sixes in a row, moved or not, and then passes the die', () => {
  const race = newRace(2)
  // From 97 a six would lead to 103, which Exact refuses, so all three rolls move nobody.
  race.players[0].pos = 97
  const next = [1, 2, 3].map(() => {
    expect(rolled(race, 6, rules('Exact'))).toEqual([])
    return passDie(race)
  })
  expect(next).toEqual(['again', 'again', 'next'])
  expect(race).toMatchObject({ turn: 1, sixes: 0, turns: 3 })
})

it('pays for a fast win against many', () => {
  expect(winPoints(20, rules('Exact'))).toBe(250)
  // 300 - 5 * 60 is 0, so the floor of 50 counts, once for each of three rivals.
  expect(winPoints(60, rules('Bounce', 'Classic', 4))).toBe(150)
})

it('numbers the squares to and fro from the bottom left', () => {
  const corners = [1, 10, 11, 20, 91, 100].map(n => Object.values(cellXY(n)))
  expect(corners).toEqual([
    [82, 534],
    [550, 534],
    [550, 482],
    [82, 482],
    [550, 66],
    [82, 66],
  ])
  expect(SNAKES[1].get(99)![48]).toEqual(cellXY(41))
})

it('ends on every board under every rule', () => {
  const { randInt } = dice(5)
  for (let round = 0; round < 270; round++) {
    // The divisors step through all 27 mixes of players, board and finish, ten times each.
    const cfg = { players: 2 + (round % 3), board: Math.floor(round / 3) % 3, finish: Math.floor(round / 9) % 3 }
    const race = newRace(cfg.players)
    let rolls = 0
    do {
      for (const move of rolled(race, randInt(1, 6), cfg)) apply(race, move)
    } while (passDie(race) !== 'won' && ++rolls < 10000)
    expect(rolls).toBeLessThan(10000)
  }
})
