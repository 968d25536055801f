import { describe, expect, it } from 'vitest'
import { rng } from '../../kit/basics/random'
import { aiPick, type Memo } from './computer'
import { type Board, emptyBoard, freeCells, type Mark, other, winner, withMark } from './rules'

const board = (cells: string): Board => [...cells].map(cell => (cell === '-' ? '' : (cell as Mark)))

const chance = (seed: number) => {
  const random = rng(seed)
  return {
    rand: (a: number, b: number) => a + random() * (b - a),
    randInt: (a: number, b: number) => Math.floor(a + random() * (b - a + 1)),
  }
}

describe('tic-tac-toe', () => {
  it.each([
    ['XX-OO----', undefined],
    ['XXXOO----', { mark: 'X', line: [0, 1, 2] }],
    ['XXOXO-O--', { mark: 'O', line: [2, 4, 6] }],
    ['XOXXOXOXO', {}],
    ['XXXXOOXOO', { mark: 'X', line: [0, 1, 2] }],
  ])('judges %s', (cells, verdict) => {
    expect(winner(board(cells))).toEqual(verdict)
  })

  it('never loses on Hard, whatever X tries and whoever opens', () => {
    const memo: Memo = new Map()
    const dice = chance(3)
    const lost: string[] = []
    let games = 0
    const play = (board: Board, turn: Mark) => {
      const end = winner(board)
      if (end) {
        games++
        if (end.mark === 'X') lost.push(board.join())
        return
      }
      const cells = turn === 'X' ? freeCells(board) : [aiPick(board, 2, memo, dice)]
      for (const cell of cells) play(withMark(board, cell, turn), other(turn))
    }
    play(emptyBoard(), 'X')
    play(emptyBoard(), 'O')
    expect(lost).toEqual([])
    expect(games).toBeGreaterThan(100)
  })

  it('misses blocks on Easy and nearly none on Medium', () => {
    const dice = chance(5)
    const blocks = [0, 1].map(
      diff =>
        Array.from({ length: 400 }, () => aiPick(board('XX--O----'), diff, new Map(), dice)).filter(i => i === 2)
          .length,
    )
    expect(blocks[0]).toBeLessThan(260)
    expect(blocks[1]).toBeGreaterThan(360)
  })
})
