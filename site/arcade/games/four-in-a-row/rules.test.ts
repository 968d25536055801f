/*
 * Checks the rules, the fall of a disc and the computer's play. Positions are drawn as text by
 * `board`, and `play` lets two strengths meet in a whole game.
 */
import { afterEach, describe, expect, it, vi } from 'vitest'
import { dice } from '../../kit/basics/random'
import { lineAt } from '../../kit/table/lines'
import { aiPick, LEVELS, put, readGrid, searchRoot, take, WIN } from './computer'
import { stepFall } from './fall'
import { type Board, CELLS, COLS, dropRow, emptyBoard, other, RED, type Side, YELLOW } from './rules'

// Gives `performance.now` back after the tests that stop it.
afterEach(() => void vi.restoreAllMocks())

const chance = dice(4)

/** The lowest rows of a board, from above: "x" Red, "o" Yellow. */
function board(...rows: string[]): Board {
  // The place of a mark in the string is its cell value: blank 0, Red 1, Yellow 2. Each row needs
  // all seven marks, or the cells after it shift.
  const cells = [...rows.join('')].map(mark => ' xo'.indexOf(mark))
  return [...emptyBoard().slice(cells.length), ...cells]
}

/** Red's result: 1, 0 or −1. */
function play(red: number, yellow: number, b = emptyBoard()): number {
  // Red begins, and the discs are written into the board passed in.
  let side: Side = RED
  for (let moves = b.filter(Boolean).length; moves < CELLS; moves++) {
    const col = aiPick(b, side, side === RED ? red : yellow, chance)
    const cell = dropRow(b, col) * COLS + col
    b[cell] = side
    if (lineAt(b, COLS, cell, 4)) return side === RED ? 1 : -1
    side = other(side)
  }
  return 0
}

describe('four in a row', () => {
  it('finds winning lines, whole ones', () => {
    // 24 level, 21 upright and 12 in each slanting direction.
    expect(WIN.length).toBe(69)
    const b = board('   x   ', '  xo   ', ' xoo   ', 'xoox   ')
    expect(lineAt(b, COLS, 35, 4)).toEqual([17, 23, 29, 35])
    // Yellow's slanting line through 36 has only three discs: 24, 30 and 36.
    expect(lineAt(b, COLS, 36, 4)).toBeUndefined()
    expect(lineAt(board('xxxxx  '), COLS, 37, 4)).toEqual([35, 36, 37, 38, 39])
    // The end of one row and the start of the next are no neighbours.
    expect(lineAt(board('     xx', 'xx     '), COLS, 35, 4)).toBeUndefined()
  })

  it('lands after at most two bounces, at any frame rate', () => {
    for (const dt of [1 / 144, 1 / 30]) {
      const fall = { col: 0, row: 5, side: YELLOW, y: 90, speed: 0, bounces: 0 } as const
      const moving = { ...fall }
      let t = 0
      // The 423 pixels take about 0.53 s; the rebound at a quarter of the speed adds some 0.27 s
      // and ends below the bounce limit, so about 0.8 s in all.
      while (stepFall(moving, 513, dt) !== 'land') t += dt
      expect(moving.y).toBe(513)
      expect(t).toBeGreaterThan(0.7)
      expect(t).toBeLessThan(1)
    }
  })

  it('keeps the worth of the position right when moves are taken back', () => {
    const grid = readGrid(board('   x   ', '  oxo  ', ' xoxo  '))
    const before = structuredClone(grid)
    for (const col of [3, 0, 3, 6]) put(grid, col, YELLOW)
    // Without this, a `put` that did nothing would pass the last check too.
    expect(grid).not.toEqual(before)
    for (const col of [6, 3, 0, 3]) take(grid, col, YELLOW)
    expect(grid).toEqual(before)
  })

  it.each([
    ['takes its own four before it blocks', [3], ['xxx ooo']],
    ['blocks', [3], ['xx     ', 'xxx  oo']],
    ['sees an open three coming', [1, 4], ['   o   ', '  xx   ']],
  ])('%s', (_, columns, rows) => {
    vi.spyOn(performance, 'now').mockReturnValue(0)
    expect(columns).toContain(searchRoot(board(...rows), YELLOW, LEVELS[1]).move)
  })

  it('plays Medium well enough to beat Easy', () => {
    vi.spyOn(performance, 'now').mockReturnValue(0)
    // Medium plays Red in odd games and Yellow in even ones, where the sign is turned: above 0 is
    // a win for Medium either way.
    const results = Array.from({ length: 20 }, (_, i) => (i % 2 ? play(1, 0) : -play(0, 1)))
    expect(results.filter(result => result > 0).length).toBeGreaterThan(15)
  })
})
