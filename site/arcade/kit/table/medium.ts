/** The Medium edition of the table kit. A game imports `makeUI`, `DIFF_NAMES` and `woodGrain` from here or from normal. */
import type { Env } from '../../contract'
import { makePanel } from './panel'
import { paintWood } from './textures'

export const DIFF_NAMES = ['Easy', 'Medium', 'Hard']

export const makeUI = (env: Env) => makePanel(env, DIFF_NAMES)

/** Only large areas have knots: a single board square has grain alone. */
export function woodGrain(
  c: CanvasRenderingContext2D,
  x: number,
  y: number,
  w: number,
  h: number,
  base: string,
  seed = 0,
) {
  paintWood(c, x, y, w, h, base, seed, w * h > 20000)
}
