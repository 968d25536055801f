/** Where squares, tokens and snakes lie on the canvas. */
import type { Point } from '../../kit/basics/geometry'
import { BOARDS } from './rules'

export const CELL = 52
export const LEFT = 56
export const TOP = 40
export const SIDE = 10 * CELL
/** Pieces that a snake's body is sampled in. */
export const SEGMENTS = 48

/** The middle of a square: rows run from the bottom up, to the right and back in turn. */
export function cellXY(n: number): Point {
  const row = Math.floor((n - 1) / 10)
  const along = (n - 1) % 10
  const column = row % 2 ? 9 - along : along
  return { x: LEFT + CELL * (column + 0.5), y: TOP + CELL * (9.5 - row) }
}

/** Where a seat's token rests; on 0 it waits on the start pad. */
export const posXY = (n: number, seat: number): Point => (n > 0 ? cellXY(n) : { x: 32, y: 534 - 30 * seat })

/** The body from head to tail: an S that swings first to one side, then to the other. */
function snakePath(from: number, to: number, index: number): Point[] {
  const a = cellXY(from)
  const b = cellXY(to)
  const [dx, dy] = [b.x - a.x, b.y - a.y]
  const length = Math.hypot(dx, dy)
  const bend = (Math.min(60, 0.28 * length) * (index % 2 ? 1 : -1)) / length
  const p1 = { x: a.x + dx / 3 - dy * bend, y: a.y + dy / 3 + dx * bend }
  const p2 = { x: a.x + (2 * dx) / 3 + dy * bend, y: a.y + (2 * dy) / 3 - dx * bend }
  return Array.from({ length: SEGMENTS + 1 }, (_, i) => {
    const t = i / SEGMENTS
    const u = 1 - t
    const mix = (axis: 'x' | 'y') =>
      u ** 3 * a[axis] + 3 * u * u * t * p1[axis] + 3 * u * t * t * p2[axis] + t ** 3 * b[axis]
    return { x: mix('x'), y: mix('y') }
  })
}

/** For each board, the bodies of its snakes by their head's square. */
export const SNAKES: readonly ReadonlyMap<number, readonly Point[]>[] = BOARDS.map(
  ({ snakes }) =>
    new Map(Object.entries(snakes).map(([head, tail], i) => [Number(head), snakePath(Number(head), tail, i)])),
)
