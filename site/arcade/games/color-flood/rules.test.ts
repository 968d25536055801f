import { expect, it } from 'vitest'
import { apply, bestMove, done, gen, newGame, pick, starsFor, undo } from './rules'

const levels = Array.from({ length: 20 }, (_, i) => gen(i))

it('makes the same twenty boards everywhere, each of them floodable within its limit', () => {
  expect(levels[0].board.slice(0, 7)).toEqual([2, 1, 1, 1, 0, 1, 1])
  const limits = [10, 8, 13, 13, 13, 13, 17, 15, 18, 16, 23, 22, 26, 22, 27, 23, 23, 25, 26, 24]
  expect(levels.map(level => level.limit)).toEqual(limits)
  for (const { n, colors, board, limit } of levels) {
    let b = board
    for (let i = 0; i < limit && !done(b); i++) b = apply(b, n, bestMove(b, n, colors))
    expect(done(b)).toBe(true)
  }
})

it('counts no move for the colour the corner has, and gives back an undone one', () => {
  const game = newGame(levels[0])
  expect(pick(game, 2)).toBeUndefined()
  expect(pick(game, 3)).toBeUndefined()
  expect(game.moves).toBe(0)
  expect(pick(game, 1)?.gained).toContain(1)
  expect(undo(game) && undo(game)).toBe(false)
  expect(game).toMatchObject({ board: levels[0].board, moves: 0 })
})

it('rates by the moves to spare, and a hint caps the stars', () => {
  const rate = (moves: number, hints: number) => starsFor({ ...newGame(levels[0]), moves, hints })
  expect([rate(7, 0), rate(8, 0), rate(9, 0), rate(10, 0), rate(7, 1)]).toEqual([3, 3, 2, 1, 1])
})
