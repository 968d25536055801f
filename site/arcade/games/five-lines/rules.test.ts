import { expect, it } from 'vitest'
import { dice } from '../../kit/basics/random'
import { depart, EMPTY, findLines, type Game, land, N, newGame, room, undo } from './rules'

const chance = dice(3)

/** Rows from the top; digits are colours, rows left out are empty. */
function lay(...rows: string[]): Game {
  const board = Array(N * N).fill(EMPTY)
  rows.forEach((row, y) => {
    ;[...row].forEach((ball, x) => {
      if (ball !== '.') board[y * N + x] = Number(ball)
    })
  })
  return { board, next: [1, 2, 3], score: 0, lines: 0, colors: 5 }
}

it('rolls a ball along a shortest free way, or not at all', () => {
  const game = lay('0.1......', '.11......', '.........')
  expect(depart(game, 0, 3)).toEqual([0, 9, 18, 19, 20, 21, 12, 3])
  expect(depart(lay('01.......', '1........'), 0, 4)).toBeUndefined()
  expect(depart(lay('.......0.', '1........'), 7, 18)).toHaveLength(10)
})

it.each([
  ['a row', ['00000'], 2, 5, 20],
  ['a diagonal of six', ['0', '.0', '..0', '...0', '....0', '.....0'], 20, 6, 36],
  ['the other diagonal', ['....0', '...0', '..0', '.0', '0'], 20, 5, 20],
  ['two rows that cross', ['00000', '..0', '..0', '..0', '..0'], 2, 9, 108],
  ['no row round the edge of the board', ['.....0000', '0'], 8, 0, 0],
  ['no mixed row', ['00100'], 2, 0, 0],
])('clears %s', (_, rows, cell, count, points) => {
  const game = lay(...rows)
  const color = game.board[cell]
  if (!count) return expect(findLines(game.board, [cell])).toEqual([])
  // Something stays on the board, or new balls would come.
  game.board[80] = 4
  const landing = land(game, cell, color, chance)
  expect(landing.cleared).toHaveLength(count)
  expect(landing).toMatchObject({ points, fresh: [] })
  expect(game).toMatchObject({ score: points, lines: 1, next: [1, 2, 3] })
})

it('brings the balls of the preview, and clears what they complete', () => {
  const game = lay('1111.2121', ...Array(7).fill('234234234'), '34234234.')
  // Two squares are free: the ball rolls into one corner of them, and the rest of the preview finds no room.
  game.board[80] = EMPTY
  game.board[8] = EMPTY
  const { cleared, fresh, points } = land(game, 8, 2, { randInt: () => 0 })
  expect(fresh).toEqual([4, 80])
  expect(cleared.map(ball => ball.cell).sort()).toEqual([0, 1, 2, 3, 4])
  expect(points).toBe(20)
})

it('brings the preview to a board without a ball', () => {
  const game = lay('00000')
  expect(land(game, 4, 0, chance)).toMatchObject({ points: 20, fresh: { length: 3 } })
  expect(room(game.board)).toBe(N * N - 3)
})

it('takes back one move', () => {
  const game = newGame(6, chance)
  const start = structuredClone(game)
  const from = game.board.findIndex(color => color !== EMPTY)
  const path = depart(game, from, game.board.indexOf(EMPTY))!
  land(game, path.at(-1)!, start.board[from], chance)
  expect(room(game.board)).toBe(73)
  expect(undo(game)).toBe(true)
  expect(game).toMatchObject(start)
  expect(undo(game)).toBe(false)
})
