/** The room behind a board, painted once. */
import type { Env } from '../../contract'
import type { Ui } from './panel'

type Paint = (c: CanvasRenderingContext2D) => void

/** A wall, lit from above. `more` is painted onto it. */
export function drawWall({ W, H }: Env, ui: Ui, top: string, bottom: string, more?: Paint) {
  ui.blit('room', 0, 0, W, H, c => {
    const light = c.createLinearGradient(0, 0, 0, H)
    light.addColorStop(0, top)
    light.addColorStop(1, bottom)
    c.fillStyle = light
    c.fillRect(0, 0, W, H)
    more?.(c)
  })
}

/** A table under a lamp that hangs over the middle of the canvas, or over `y`. */
export function drawLamplight({ W, H }: Env, ui: Ui, lit: string, dark: string, y = H / 2) {
  ui.blit('room', 0, 0, W, H, c => {
    const light = c.createRadialGradient(W / 2, y, 80, W / 2, y, 0.65 * W)
    light.addColorStop(0, lit)
    light.addColorStop(1, dark)
    c.fillStyle = light
    c.fillRect(0, 0, W, H)
  })
}
