/** The camera stands high behind the player's baseline. */
import type { Spot } from '../sim/court'

export const W = 800
export const H = 600

/** Where the camera stands: metres behind the baseline and above the ground. */
const BACK = 25
const UP = 16.88
/** How many pixels a metre measures at a distance of one metre. */
const ZOOM = 1215
/** The horizon's y on the canvas, far above its upper edge. */
const HORIZON = -350.5

/** `s`: pixels a metre at that distance. */
export type Place = { x: number; y: number; s: number }

export function project(x: number, y: number, h = 0): Place {
  const s = ZOOM / (y + BACK)
  return { x: W / 2 + x * s, y: HORIZON + (UP - h) * s, s }
}

/** The spot on the ground that shows at a point of the canvas. */
export function unproj(sx: number, sy: number): Spot {
  const d = (ZOOM * UP) / Math.max(1, sy - HORIZON)
  return { x: ((sx - W / 2) * d) / ZOOM, y: d - BACK }
}
