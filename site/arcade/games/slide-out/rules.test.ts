import { expect, it } from 'vitest'
import { LEVELS } from './levels'
import { escaped, move, newGame, parse, pointsFor, range, solve, starsFor, undo } from './rules'

it('frees the red car of every level in exactly its par', () => {
  expect(LEVELS.length).toBe(20)
  for (const level of LEVELS) {
    const game = newGame(level)
    const way = solve(game.cars)
    expect(way.length, level.rows).toBe(level.par)
    for (const { car, to } of way) {
      const [low, high] = range(game, game.cars[car])
      expect(to >= low && to <= high && move(game, game.cars[car], to)).toBe(true)
    }
    expect([escaped(game), starsFor(game), solve(game.cars)]).toEqual([true, 3, []])
  }
})

it('reads cars and trucks, and lets them slide as far as the lane is free', () => {
  const game = newGame(LEVELS[0])
  const find = (id: string) => game.cars.find(car => car.id === id)!
  expect(game.cars.map(({ id }) => id).join('')).toBe('ABCDEFGHIJK')
  expect(find('H')).toEqual({ id: 'H', across: false, len: 3, lane: 5, at: 1 })
  expect(['A', 'H', 'B', 'J'].map(id => range(game, find(id)))).toEqual([
    [2, 2],
    [1, 3],
    [0, 2],
    [3, 4],
  ])
})

it('has no way out for a car that is locked in', () => {
  expect(solve(parse('...... .....B AA...B .....B .....C .....C'))).toEqual([])
})

it('counts an undo as a move, and rates by moves over par and by hints', () => {
  const game = newGame(LEVELS[0])
  const [red, b] = game.cars
  expect([move(game, red, 2), undo(game), move(game, b, 0), undo(game), undo(game)]).toEqual([
    false,
    false,
    true,
    true,
    false,
  ])
  expect([game.cars, game.moves]).toEqual([newGame(LEVELS[0]).cars, 2])
  const rate = (moves: number, hints = 0) => [
    starsFor({ ...game, moves, hints }),
    pointsFor({ ...game, moves, hints }, 0),
  ]
  expect([rate(3), rate(6), rate(7), rate(3, 1), rate(30)]).toEqual([
    [3, 100],
    [2, 70],
    [1, 60],
    [1, 70],
    [1, 20],
  ])
})
