import { expect, it } from 'vitest'
import { dice } from '../../kit/basics/random'
import { LEVELS } from './levels'
import {
  type Cells,
  covered,
  fits,
  flip,
  type Game,
  hint,
  newGame,
  pointsFor,
  rot,
  settle,
  solved,
  starsFor,
} from './rules'

const chance = dice(3)
const turns = (cells: Cells) =>
  [cells, flip(cells)].flatMap(side => [side, rot(side), rot(rot(side)), rot(rot(rot(side)))])

/** Fills the outline from the top left on: some piece has to cover the first cell that is still free. */
function solve(game: Game): boolean {
  if (solved(game)) return true
  const taken = new Set(game.pieces.flatMap(covered).map(({ x, y }) => y * game.w + x))
  const cells = [...game.level.rows.join('')].map((mark, cell) => (mark === '.' ? -1 : cell))
  const free = cells.find(cell => cell >= 0 && !taken.has(cell))!
  const [column, row] = [free % game.w, Math.floor(free / game.w)]
  for (const piece of game.pieces.filter(({ at }) => !at)) {
    for (piece.cells of turns(piece.cells)) {
      const first = Math.min(...piece.cells.filter(({ y }) => y === 0).map(({ x }) => x))
      const at = { x: column - first, y: row }
      if (!fits(game, piece, at)) continue
      piece.at = at
      if (solve(game)) return true
      piece.at = undefined
    }
  }
  return false
}

it.each(LEVELS)('can fill $name by turning and laying its pieces', level => {
  const game = newGame(level, chance)
  expect(solve(game)).toBe(true)
  expect(game.pieces.flatMap(covered).length).toBe(level.rows.join('').replaceAll('.', '').length)
})

it('shows by hints a solution that the real pieces can make', () => {
  const sorted = (cells: Cells) =>
    cells
      .map(({ x, y }) => `${x},${y}`)
      .sort()
      .join(' ')
  for (const [lv, level] of LEVELS.entries()) {
    const game = newGame(level, chance)
    const shapes = game.pieces.map(({ cells }) => turns(cells).map(sorted))
    for (let i = 0; i < level.pieces.length; i++) {
      const piece = hint(game)!
      expect(shapes[piece.k], `${level.name} ${i}`).toContain(sorted(piece.cells))
    }
    expect([solved(game), hint(game), starsFor(game)]).toEqual([true, undefined, 1])
    expect(pointsFor(game, lv)).toBe(Math.max(20, 120 + 30 * lv - 40 * level.pieces.length))
  }
})

it('keeps pieces inside the outline and apart, and a hint clears its place', () => {
  const game = newGame(LEVELS[0], chance)
  const [w, l3, l4] = game.pieces
  l3.cells = [
    { x: 0, y: 0 },
    { x: 1, y: 0 },
    { x: 0, y: 1 },
  ]
  expect([fits(game, l3, { x: 1, y: 2 }), fits(game, l3, { x: 2, y: 0 }), fits(game, l3, { x: 0, y: -1 })]).toEqual([
    true,
    false,
    false,
  ])
  l3.at = { x: 0, y: 0 }
  l4.cells = [0, 1, 2, 3].map(y => ({ x: 0, y }))
  expect(fits(game, l4, { x: 0, y: 0 })).toBe(false)
  l4.at = { x: 2, y: 0 }
  l4.cells = rot(l4.cells)
  settle(game, l4)
  expect(l4.at).toBeUndefined()
  expect(hint(game)).toBe(w)
  expect(l3.at).toBeUndefined()
})
