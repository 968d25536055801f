import { expect, it } from 'vitest'
import { LEVELS } from './levels'
import { cycle, hint, makeBoard, newGame, pointsFor, solve, solved, starsFor, trace, undo } from './rules'

const boards = LEVELS.map(makeBoard)

it('can be solved on every level with its mirrors, and never with fewer', () => {
  expect(boards.length).toBe(16)
  for (const board of boards) {
    const game = newGame(board)
    for (let i = 0; i < board.mirrors; i++) {
      expect(solved(game)).toBe(false)
      expect(hint(game)).toMatchObject({ added: true })
    }
    expect(solved(game)).toBe(true)
    expect(solve({ ...board, mirrors: board.mirrors - 1 })).toBeUndefined()
  }
})

it('bends the beam at both sides of a mirror, through glass and crystals', () => {
  const row = (rows: string[]) => trace(makeBoard({ mirrors: 0, rows }), new Map())
  // Up at the first mirror, left, down, and to the right into the laser's back.
  expect(row(['/.\\', '.xT', '\\>/']).cells).toEqual([8, 5, 2, 1, 0, 3, 6])
  expect(row(['/.\\', '.xT', '\\>/']).hit).toEqual(new Set([5]))
  expect(row(['>xT#T']).path).toEqual([0, 1, 2, 2.5].map(x => ({ x, y: 0 })))
  expect(row(['>.']).path.at(-1)).toEqual({ x: 1.5, y: 0 })
})

it('steps a cell through both mirrors, within the number at hand', () => {
  const game = newGame(boards[0])
  expect(cycle(game, 3)).toBe('taken')
  expect(cycle(game, 0)).toBe('changed')
  expect(cycle(game, 1)).toBe('spent')
  cycle(game, 0)
  expect([...game.place]).toEqual([[0, '\\']])
  cycle(game, 0)
  expect(game.place.size).toBe(0)
  undo(game)
  cycle(game, 0, true)
  expect(game.place.size).toBe(0)
})

it('takes a stray mirror away before it adds one; an undo leaves the hint counted', () => {
  const game = newGame(boards[0])
  cycle(game, 0)
  expect(hint(game)).toEqual({ k: 0, added: false })
  expect(hint(game)).toEqual({ k: 15, added: true })
  expect(solved(game)).toBe(true)
  undo(game)
  expect([starsFor(game), pointsFor(game, 0), game.place.size]).toEqual([1, 40, 0])
})
