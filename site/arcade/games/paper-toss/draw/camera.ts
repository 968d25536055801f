/** The office as the thrower sees it. */
import type { Ctx } from '../../../kit/basics/draw'
import type { Point } from '../../../kit/basics/geometry'
import type { Place } from '../rules'

const W = 800
/** Height and depth of the eye, in metres. */
const CAMY = 1.5
const CAMZ = -1.2
/** Focal length, and the height of the horizon on the screen. */
const F = 520
const HOR = 250

/** `s`: pixels a metre at that depth. */
export function project({ x, y, z }: Place): Point & { s: number } {
  const s = F / Math.max(0.2, z - CAMZ)
  return { x: W / 2 + x * s, y: HOR - (y - CAMY) * s, s }
}

/** Fills the flat shape between these places. */
export function fillShape(ctx: Ctx, color: string | CanvasGradient, ...places: [number, number, number][]) {
  ctx.fillStyle = color
  ctx.beginPath()
  for (const [x, y, z] of places) {
    const corner = project({ x, y, z })
    ctx.lineTo(corner.x, corner.y)
  }
  ctx.fill()
}
