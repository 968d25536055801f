import { expect, it } from 'vitest'
import { dice } from '../../kit/basics/random'
import { DOWN, LEFT, RIGHT, UP } from '../../kit/play/steer'
import { canMove, maxTile, newGame, resume, save, settle, slide, undo } from './rules'

const chance = dice(5)
/** A 4×4 game with these cells at the top; −1 is the wild tile. */
function lay(...cells: number[]) {
  const all = Array.from({ length: 16 }, (_, i) => cells[i] ?? 0)
  return resume(4, { cells: all, moves: 0, score: 0, reached: false })!
}

it.each([
  ['two merges in a line', [2, 2, 2, 2], LEFT, [4, 4, 0, 0], 8],
  ['the pair at the leading edge first', [0, 2, 2, 2], RIGHT, [0, 0, 2, 4], 4],
  ['no second merge of a fresh tile', [4, 4, 8, 0], LEFT, [8, 8, 0, 0], 8],
  ['wild onto a number', [8, -1, 0, 0], LEFT, [16, 0, 0, 0], 16],
  ['a number onto wild', [-1, 2, 2, 0], LEFT, [4, 2, 0, 0], 4],
  ['never wild onto wild', [-1, 0, -1, 0], LEFT, [-1, -1, 0, 0], 0],
])('merges: %s', (_, row, dir, expected, points) => {
  const game = lay(...row)
  expect(slide(game, dir)!.points).toBe(points)
  const shown = [0, 0, 0, 0]
  for (const { cell, v, next, gone } of game.tiles) if (!gone) shown[cell] = next || v || -1
  expect(shown).toEqual(expected)
})

it('pays for three merges at once and for merging moves in a row', () => {
  expect(slide(lay(2, 2, 0, 0, 2, 2, 0, 0, 2, 2), LEFT)).toMatchObject({ merges: 3, bonus: 6, points: 18 })
  const game = lay(64, 64)
  for (const [streak, points] of [128, 128, 141, 154, 166, 179, 192, 192].entries()) {
    Object.assign(game, { ...lay(64, 64), streak })
    expect(slide(game, LEFT)!.points).toBe(points)
  }
  Object.assign(game, { ...lay(0, 2), streak: 4 })
  expect(slide(game, LEFT)).toMatchObject({ points: 0, streakLost: 4 })
  expect(game.streak).toBe(0)
})

it('counts nothing when no tile can move', () => {
  const game = lay(2, 4)
  expect(slide(game, LEFT)).toBeUndefined()
  expect(game).toMatchObject({ moves: 0, history: [], sliding: false })
})

it('celebrates the goal once, and again after an undo', () => {
  const game = lay(1024, 1024, 4)
  slide(game, LEFT)
  expect(settle(game, chance).goal).toBe(true)
  expect(game).toMatchObject({ score: 3048, reached: true })
  const before = undo(game)!
  expect(before).toMatchObject({ score: 0, reached: false, moves: 0 })
  slide(before, RIGHT)
  expect(settle(before, chance).goal).toBe(true)
  slide(before, LEFT)
  expect(settle(before, chance).goal).toBe(false)
})

it('plays whole games: every state comes back from storage, 30 moves can be undone', () => {
  for (const n of [3, 4, 5, 6]) {
    let game = newGame(n, chance)
    let wilds = 0
    for (let i = 0; !game.over; i = (i + 1) % 4) {
      if (!slide(game, [LEFT, DOWN, RIGHT, UP][i])) continue
      const { fresh } = settle(game, chance)
      if (!fresh!.v) wilds++
      expect(new Set(game.tiles.map(tile => tile.cell)).size).toBe(game.tiles.length)
      expect(game.tiles.filter(tile => !tile.v).length).toBeLessThan(2)
      const again = resume(n, JSON.parse(JSON.stringify(save(game))))
      if (!game.over) expect(save(again!)).toEqual(save(game))
      else expect(again).toBeUndefined()
    }
    expect(canMove(game)).toBe(false)
    expect(game.tiles).toHaveLength(n * n)
    expect(maxTile(game)).toBeGreaterThan(8)
    if (n === 3) expect(wilds).toBe(0)
    expect(undo(game)).toBeUndefined()
    game.over = false
    const steps = Math.min(30, game.moves)
    for (let i = 0; i < steps; i++) game = undo(game)!
    expect(undo(game)).toBeUndefined()
  }
})

it('resumes no board that cannot be played', () => {
  const stored = (cells: unknown) => ({ cells, moves: 3, score: 9, reached: true })
  for (const cells of [null, [2, 2], Array(9).fill(0), Array(9).fill('x'), [2, 4, 2, 4, 2, 4, 2, 4, 2]]) {
    expect(resume(3, stored(cells))).toBeUndefined()
  }
  expect(save(resume(3, stored([2, 3, null, -5, 7.5, -1, 8, 0, 0]))!).cells).toEqual([2, 0, 0, 0, 0, -1, 8, 0, 0])
})
