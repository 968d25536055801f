/** The room behind a board, painted once. */
import type { Env } from '../../contract'
import { type Ctx, stops, wash } from '../basics/draw'
import type { Ui } from './panel'

type Paint = (ctx: Ctx) => void

/** A wall, lit from above. `more` is painted onto it. */
export function drawWall({ W, H }: Env, ui: Ui, top: string, bottom: string, more?: Paint) {
  ui.blit('room', 0, 0, W, H, c => {
    wash(c, top, bottom)
    more?.(c)
  })
}

/** A table under a lamp that hangs over the middle of the canvas, or over `y`. */
export function drawLamplight({ W, H }: Env, ui: Ui, lit: string, dark: string, y = H / 2) {
  ui.blit('room', 0, 0, W, H, c => {
    c.fillStyle = stops(c.createRadialGradient(W / 2, y, 80, W / 2, y, 0.65 * W), { 0: lit, 1: dark })
    c.fillRect(0, 0, W, H)
  })
}
