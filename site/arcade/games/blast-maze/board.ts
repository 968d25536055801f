import type { Helpers } from '../../contract'
import { type Dir, DOWN, LEFT, RIGHT, UP } from '../../kit/play/steer'

export const COLS = 17
export const ROWS = 13

export const FLOOR = 0
export const WALL = 1
export const CRATE = 2

/** In the order in which flames run and blobs look for a way. */
export const DIRS: readonly Dir[] = [RIGHT, LEFT, DOWN, UP]

export type Cell = { c: number; r: number }
export type Chance = Pick<Helpers, 'rand' | 'randInt' | 'shuffle'>

export const same = (a: Cell, b: Cell) => a.c === b.c && a.r === b.r

/** Pillars on every other cell, crates by chance, and room in the top left corner for the first bomb. */
export function buildGrid(level: number, { rand }: Chance): number[][] {
  const crates = 0.42 + Math.min(0.2, 0.02 * level)
  const cell = (c: number, r: number) => {
    if (c % (COLS - 1) === 0 || r % (ROWS - 1) === 0 || (c % 2 === 0 && r % 2 === 0)) return WALL
    if (c <= 2 && r <= 2) return FLOOR
    return rand(0, 1) < crates ? CRATE : FLOOR
  }
  return Array.from({ length: ROWS }, (_, r) => Array.from({ length: COLS }, (_, c) => cell(c, r)))
}

/** All cells of that kind, row by row. */
export function cellsOf(grid: number[][], kind: number): Cell[] {
  return grid.flatMap((row, r) => row.flatMap((k, c) => (k === kind ? [{ c, r }] : [])))
}
