/** What lies under a finger, larger and beside it. */
import type { Env } from '../../contract'
import { boxPath, disc, ring, stroke } from '../basics/draw'
import type { Point } from '../basics/geometry'

/** Its radius. */
export const R = 78
/** The size of a cell in it, and how far its middle keeps from the fingertip. */
const CELL = 46
const AWAY = 136

/**
 * `paint` draws the game once more; of it shows what lies around `middle`, a cell's, whose size is `cell`. Gives the
 * middle of the loupe.
 */
export function drawLoupe(
  { ctx, W, clamp }: Env,
  finger: Point,
  middle: Point,
  cell: number,
  paint: () => void,
): Point {
  const { x, y } = finger
  // Above the finger, or beside it where the canvas ends.
  const top = y - AWAY
  const eye = top > R + 4 ? { x: clamp(x, R + 4, W - R - 4), y: top } : { x: x + (x > W / 3 ? -AWAY : AWAY), y: R + 4 }
  disc(ctx, eye.x, eye.y + 5, R + 4, 'rgba(0,0,0,0.4)')
  ctx.save()
  ctx.beginPath()
  ctx.arc(eye.x, eye.y, R, 0, 2 * Math.PI)
  ctx.clip()
  ctx.translate(eye.x, eye.y)
  ctx.scale(CELL / cell, CELL / cell)
  ctx.translate(-middle.x, -middle.y)
  paint()
  ctx.restore()
  boxPath(ctx, eye.x - CELL / 2, eye.y - CELL / 2, CELL, CELL, 8)
  stroke(ctx, '#fff', 3)
  ring(ctx, eye, R, '#8da2b8', 5)
  return eye
}
