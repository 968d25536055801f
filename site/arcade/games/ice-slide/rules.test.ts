import { expect, it } from 'vitest'
import { DOWN, LEFT, RIGHT, UP } from '../../kit/play/steer'
import { LEVELS } from './levels'
import { makePond, newGame, pointsFor, route, slide, slideEnd, starsFor, undo } from './rules'

const ponds = LEVELS.map(makePond)

it('has a way to every flag in exactly its par', () => {
  expect(ponds.length).toBe(18)
  for (const pond of ponds) {
    const game = newGame(pond)
    const way = route(pond, game.at)!
    expect(way.length).toBe(pond.par)
    for (const dir of way) expect(slide(game, dir)).toBe(true)
    expect(pond.cells[game.at]).toBe('G')
    expect(starsFor(game)).toBe(3)
  }
  expect(route(ponds[0], newGame(ponds[0]).at)).toEqual([LEFT, DOWN, RIGHT, UP])
})

it('slides until something stops it', () => {
  const pond = makePond({ par: 0, rows: ['..S.#', '*.G..', '.....'] })
  const ends = [
    [0, RIGHT, 3],
    [3, LEFT, 0],
    [3, RIGHT, 3],
    [8, LEFT, 7],
    [10, UP, 5],
    [10, RIGHT, 14],
    [5, UP, 0],
  ] as const
  for (const [from, dir, end] of ends) expect(slideEnd(pond, from, dir), `from ${from}`).toBe(end)
})

it('knows the places without a way out', () => {
  const dead = ponds.map(pond => {
    const seen = new Set([newGame(pond).at])
    for (const at of seen) for (const dir of [UP, DOWN, LEFT, RIGHT]) seen.add(slideEnd(pond, at, dir))
    return [...seen].filter(at => !route(pond, at)).length
  })
  expect([dead[1], dead[16], dead[17]]).toEqual([7, 4, 4])
})

it('rates by slides over par, which an undo gives back, and by hints', () => {
  const rate = (extra: number, hints = 0) => {
    const game = { ...newGame(ponds[0]), history: Array(ponds[0].par + extra).fill(0), hints }
    return [starsFor(game), pointsFor(game, 0)]
  }
  expect([rate(0), rate(2), rate(3), rate(0, 1), rate(9)]).toEqual([
    [3, 100],
    [2, 70],
    [1, 55],
    [1, 70],
    [1, 20],
  ])
  const game = newGame(ponds[0])
  expect(slide(game, LEFT) && undo(game)).toBe(true)
  expect(game).toEqual(newGame(ponds[0]))
  expect(undo(game)).toBe(false)
})
