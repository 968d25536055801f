import { expect, it } from 'vitest'
import { dice } from '../../kit/basics/random'
import * as rules from './rules'

const { ANY, LEVELS, N } = rules
const SPECIALS: Record<string, rules.Special> = { '-': 'row', '|': 'column', o: 'bomb', '*': 'rainbow' }

/**
 * A board from rows of two characters a gem: its colour and its special. What isn't given is filled with colours from 6
 * up, without lines or moves.
 */
function boardOf(...rows: string[]): rules.Board {
  const gems = Array.from({ length: N * N }, (_, cell): rules.Gem => {
    const [r, c] = [Math.floor(cell / N), cell % N]
    const [color, kind] = rows[r]?.slice(2 * c) ?? ''
    const special = SPECIALS[kind]
    if (special === 'rainbow') return { color: ANY, special }
    return { color: color && color !== '.' ? Number(color) : 6 + ((2 * r + c) % 4), special }
  })
  return { gems, colors: 6 }
}

const kinds = (blast: rules.Blast | undefined) => blast?.made.map(({ cell, special }) => [cell, special])

it.each([
  ['three', ['0 0 0 '], [], [], 60],
  ['four, where it was swapped', ['0 0 0 0 '], [1, 9], [[1, 'row']], 160],
  ['four in a column, in a cascade', ['0 ', '0 ', '0 ', '0 '], [], [[16, 'column']], 160],
  ['five', ['0 0 0 0 0 '], [], [[2, 'rainbow']], 180],
  ['a corner', ['0 0 0 ', '0 ', '0 '], [], [[0, 'bomb']], 180],
  ['a long arm', ['0 0 0 0 0 ', '0 ', '0 '], [], [[0, 'bomb']], 220],
  [
    'two crossings',
    ['0 0 0 0 ', '0 . . 0 ', '0 . . 0 '],
    [],
    [
      [0, 'bomb'],
      [3, 'bomb'],
    ],
    320,
  ],
  ['a line gem that goes off', ['0 0-0 '], [], [], 160],
  ['a line gem that sets off a bomb', ['0 0-0 . . . .o. '], [], [], 220],
  ['a bomb that spares what is being made', ['0 0 0 0o'], [2, 10], [[2, 'row']], 240],
] as const)('clears %s', (_, rows, swapped, made, points) => {
  const blast = rules.clearRuns(boardOf(...rows), 1, swapped)
  expect(kinds(blast)).toEqual(made)
  expect(blast!.points).toBe(points)
})

it('fires swapped specials together', () => {
  const { randInt } = dice(1)
  const fire = (...rows: string[]) => rules.fireSwap(boardOf(...rows), [0, 1], randInt)
  expect(fire('0 0 ')).toBeUndefined()
  expect(fire('0-0 ')).toBeUndefined()
  expect(fire('* * '.replace(/ /g, '*'))!.points).toBe(1280)
  // A row and a column share one cell; the rainbow takes all three gems of the colour and itself.
  expect(fire('0-1|')!.cleared).toHaveLength(15)
  expect(fire('.*0 . . . 0 . 0 ')!.cleared.sort()).toEqual([0, 1, 5, 7])
  // Every 0 becomes a bomb.
  expect(fire('.*0o', '', '', '', '. . . . 0 ')!.fired).toHaveLength(2)
})

it('offers a move and no line on every new or recoloured board', () => {
  const { randInt } = dice(2)
  for (let i = 0; i < 50; i++) {
    const board = rules.makeBoard(5 + (i % 2), randInt)
    if (i % 3 === 0) {
      board.gems[9].special = 'bomb'
      expect(rules.recolor(board, randInt)).toBe(true)
      expect(board.gems[9].special).toBe('bomb')
    }
    expect(rules.clearRuns(board, 1)).toBeUndefined()
    expect(rules.findMoves(board).length).toBeGreaterThan(0)
  }
})

/** Makes the move and lets the cascade run out; gives back its points. */
function play(board: rules.Board, move: rules.Move, randInt: (a: number, b: number) => number): number {
  let points = 0
  rules.swap(board, move)
  let blast = rules.fireSwap(board, move, randInt) ?? rules.clearRuns(board, 1, move)
  for (let combo = 2; blast; combo++) {
    points += blast.points
    rules.fall(board, blast.cleared, randInt)
    blast = rules.clearRuns(board, combo)
  }
  return points
}

/** What a move brings, with a guess at what will fall. */
const worth = (board: rules.Board, move: rules.Move) => play(structuredClone(board), move, dice(1).randInt)

it('can be won, level by level', () => {
  const { randInt } = dice(3)
  LEVELS.forEach(({ colors, moves, target }, i) => {
    const board = rules.makeBoard(colors, randInt)
    let score = 0
    for (let left = moves; left > 0; left--) {
      if (!rules.findMoves(board).length) rules.recolor(board, randInt)
      const choices = rules.findMoves(board).map(move => ({ move, points: worth(board, move) }))
      score += play(board, choices.sort((a, b) => b.points - a.points)[0].move, randInt)
    }
    expect(score, `level ${i + 1}`).toBeGreaterThanOrEqual(target)
  })
})
