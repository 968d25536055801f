import type { Helpers } from '../../contract'
import {
  blobsOf,
  COLS,
  clearCells,
  ENTRY,
  groups,
  like,
  move,
  OFF,
  type Pair,
  type Piece,
  ROWS,
  rotate,
  settleStep,
  type Well,
} from './rules'

export const CPU_LEVELS = 6

type Target = { x: number; r: number }

/** Plays out what a grid leads to. */
function simulate(grid: number[]): { chain: number; popped: number } {
  const result = { chain: 0, popped: 0 }
  while (true) {
    while (settleStep(grid).length);
    const cells = groups(grid).flat()
    if (!cells.length) return result
    result.chain++
    result.popped += cells.length
    clearCells(grid, cells)
  }
}

/** The lowest empty row of a column that has settled; −1 when it is full. */
function colTop(grid: number[], x: number): number {
  let y = ROWS - 1
  while (y >= 0 && grid[y * COLS + x]) y--
  return y
}

/** The pair at rest in that column; undefined when it can't get there. */
function place(grid: number[], pair: Pair, x: number, r: number): Piece | undefined {
  const other = x + OFF[r].x
  if (other < 0 || other >= COLS) return undefined
  const row = ENTRY.y * COLS
  const way = grid.slice(row + Math.min(ENTRY.x, x, other), row + Math.max(ENTRY.x, x, other) + 1)
  if (way.some(Boolean)) return undefined
  // Upright with the second blob below, the pivot rests one row higher.
  return { ...pair, x, r, y: colTop(grid, x) - (r === 2 ? 1 : 0) }
}

/** Tries every place and rotation, and plays out what follows. Weaker levels judge by chance as well. */
export function plan({ grid }: Pick<Well, 'grid'>, pair: Pair, lv: number, rand: Helpers['rand']): Target {
  let best: Target = { x: ENTRY.x, r: 0 }
  let most = -Infinity
  for (let r = 0; r < OFF.length; r++) {
    for (let x = 0; x < COLS; x++) {
      const piece = place(grid, pair, x, r)
      if (!piece) continue
      const after = [...grid]
      // Each blob falls on its own: over a step in the heap, the pair parts.
      const cells = blobsOf(piece).map(blob => {
        const y = r % 2 ? colTop(grid, blob.x) : blob.y
        return { cell: y * COLS + blob.x, color: blob.color }
      })
      if (cells.some(({ cell }) => cell < 0)) continue
      for (const { cell, color } of cells) after[cell] = color
      const touching = cells.reduce((sum, { cell }) => sum + like(after, cell), 0)
      const { chain, popped } = simulate(after)
      const filled = after.filter(Boolean).length
      const value =
        6 * touching +
        chain ** 2 * (lv < 4 ? 30 : 45) +
        3 * popped -
        0.8 * filled -
        (colTop(after, ENTRY.x) < 3 ? 300 : 0) +
        rand(0, 9 * (7 - lv))
      if (value <= most) continue
      most = value
      best = { x, r }
    }
  }
  return best
}

/** A player for one well: it thinks once a pair, then turns and shifts at the pace of its level. */
export function makeComputer(well: Well, lv: number, rand: Helpers['rand']) {
  const thinking = 0.55 - 0.07 * lv
  const between = 0.3 - 0.035 * lv
  let pair = -1
  let target: Target | undefined
  let thinkT = 0
  let moveT = 0
  return (dt: number) => {
    const { piece } = well
    well.soft = false
    if (!piece) return
    if (pair !== well.next) {
      pair = well.next
      target = undefined
      thinkT = 0
    }
    thinkT += dt
    if (!target) {
      if (thinkT > thinking) target = plan(well, piece, lv, rand)
      return
    }
    moveT -= dt
    if (piece.r === target.r && piece.x === target.x) {
      well.soft = lv > 1
      return
    }
    if (moveT > 0) return
    moveT = between
    // A target that can't be reached is given up: in a shaft, a turn only flips the pair and lifts it a row, for ever.
    if (piece.r !== target.r) {
      const flipped = (piece.r + 2) % 4
      if (!rotate(well, 1) || well.piece!.r === flipped) target.r = well.piece!.r
    } else if (!move(well, Math.sign(target.x - piece.x))) target.x = piece.x
  }
}
