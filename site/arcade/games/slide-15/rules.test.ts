import { expect, it } from 'vitest'
import { dice } from '../../kit/basics/random'
import { LEFT, RIGHT, UP } from '../../kit/play/steer'
import * as rules from './rules'

const { shuffle, randInt } = dice(6)
const solved = (n: number) => Array.from({ length: n * n }, (_, i) => (i + 1) % (n * n))
const play = (n: number, board: number[]) => rules.resume({ board }, n)!

it.each([3, 4, 5])('deals %i×%i boards that slides lead to, never the solved one', n => {
  for (let i = 0; i < 50; i++) {
    const board = rules.deal(n, shuffle)
    expect(rules.solvable(board, n)).toBe(true)
    expect(rules.isSolved(board)).toBe(false)
  }
  const swapped = solved(n)
  ;[swapped[0], swapped[1]] = [2, 1]
  expect(rules.solvable(swapped, n)).toBe(false)
  // No slide ever leaves the boards that count as solvable.
  const game = rules.newGame(n, shuffle)
  for (let i = 0; i < 200; i++) {
    rules.slideFrom(game, randInt(0, n * n - 1))
    expect(rules.solvable(game.board, n)).toBe(true)
  }
})

it('slides a run as one move, and undo brings it back', () => {
  const game = play(4, [1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 0, 13, 14, 15])
  const before = [...game.board]
  expect(rules.tryMove(game, 1)).toBeUndefined()
  expect(rules.tryMove(game, 12)).toBeUndefined()
  expect(rules.behindGap(game, RIGHT)).toBe(-1)
  expect(rules.behindGap(game, UP)).toBe(-1)
  expect(rules.behindGap(game, LEFT)).toBe(13)
  expect(rules.tryMove(game, 14)).toHaveLength(2)
  expect([game.moves, game.board.slice(12)]).toEqual([1, [13, 14, 0, 15]])
  rules.doUndo(game)
  expect([game.moves, game.board]).toEqual([0, before])
  rules.tryMove(game, 15)
  expect(game.done).toBe(true)
  expect(rules.doUndo(game)).toBeUndefined()
})

it('remembers the last 300 slides', () => {
  const game = rules.newGame(3, shuffle)
  const gap = game.board.indexOf(0)
  const other = gap % 3 ? gap - 1 : gap + 1
  for (let i = 0; i < 301; i++) rules.tryMove(game, i % 2 ? gap : other)
  let undone = 0
  while (rules.doUndo(game)) undone++
  expect([undone, game.moves]).toEqual([300, 1])
})

it('measures tiles that must pass each other', () => {
  expect(rules.estimate([3, 2, 1, 4, 5, 6, 7, 8, 0], 3)).toBe(10)
  expect(rules.estimate(solved(5), 5)).toBe(0)
})

it('solves any small board by its hints, one move nearer each time', () => {
  const game = rules.newGame(3, shuffle)
  let last = Infinity
  while (!game.done) {
    const { cell, len } = rules.hint(game)
    expect(len).toBeLessThanOrEqual(31)
    if (last < Infinity) expect(len).toBe(last - 1)
    last = len!
    rules.tryMove(game, cell)
  }
  expect(last).toBe(1)
})

it('never advises to take the last slide back', () => {
  for (const n of [4, 5]) {
    const game = rules.newGame(n, shuffle)
    for (let i = 0; i < 20; i++) {
      const was = game.board.indexOf(0)
      rules.tryMove(game, rules.lookahead(game, 5))
      expect(rules.lookahead(game, 5)).not.toBe(was)
    }
  }
})

it('weighs moves, time and hints', () => {
  const game = { ...rules.newGame(4, shuffle), moves: 100, time: 60.9, hints: 2 }
  expect(rules.pointsOf(game)).toBe(2380)
  expect(rules.pointsOf({ ...game, n: 3, moves: 300 })).toBe(100)
})

it('resumes only boards that can still be solved', () => {
  const board = [1, 2, 3, 4, 5, 6, 7, 0, 8]
  expect(rules.resume({ board, moves: 7, time: 'x' }, 3)).toMatchObject({ board, moves: 7, time: 0, started: true })
  for (const bad of [solved(3), [2, 1, 3, 4, 5, 6, 7, 0, 8], [1, 1, 3, 4, 5, 6, 7, 0, 8], [1, 2], null]) {
    expect(rules.resume({ board: bad }, 3)).toBeUndefined()
  }
})
