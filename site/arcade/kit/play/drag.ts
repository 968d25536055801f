/** A finger's way across the canvas: the flick that throws forward, the pull that shoots back. */

import type { PointerInfo } from '../../contract'
import type { Ctx } from '../basics/draw'
import { TAU } from '../basics/number'

/** From the press to where the finger is now. */
export type Drag = { x0: number; y0: number; x: number; y: number }

/** Follows the finger that came down first until it lifts; another one changes nothing. */
export function makeDrag() {
  let open: (Drag & { id: number }) | undefined
  return {
    now: (): Drag | undefined => open,
    /** false when another finger drags already. */
    press(x: number, y: number, id: number): boolean {
      if (open) return false
      open = { id, x0: x, y0: y, x, y }
      return true
    },
    move(x: number, y: number, id: number) {
      if (open?.id === id) Object.assign(open, { x, y })
    },
    /** Forgets the open drag: what it aimed at is gone. */
    drop() {
      open = undefined
    },
    /** Gives the drag that the player ends with this finger: none when the finger was `lost`. */
    release(x: number, y: number, id: number, lost: true | undefined): Drag | undefined {
      if (open?.id !== id) return undefined
      const drag = { ...open, x, y }
      open = undefined
      return lost ? undefined : drag
    },
  }
}

/** How far a fingertip rolls while it taps, in game pixels. */
const ROLL = 20

/** Has a press gone so far that it is no tap but a drag? `limit` holds for a mouse. */
export const strays = (dx: number, dy: number, { pointerType }: PointerInfo, limit = 8) =>
  Math.hypot(dx, dy) > (pointerType === 'touch' ? ROLL : limit)

/** Aims back from the pointer to the press, as with a bow or a sling. A pull shorter than `cancel` aims nowhere. */
export function pullVec({ x0, y0, x, y }: Drag, cancel: number): { angle: number; length: number } | undefined {
  const length = Math.hypot(x0 - x, y0 - y)
  return length < cancel ? undefined : { angle: Math.atan2(y0 - y, x0 - x), length }
}

/** The dashed line from the press to the finger. */
export function drawDrag(ctx: Ctx, { x0, y0, x, y }: Drag, color = 'rgba(255,255,255,0.55)') {
  ctx.save()
  ctx.strokeStyle = color
  ctx.lineWidth = 3
  ctx.lineCap = 'round'
  ctx.setLineDash([2, 9])
  ctx.beginPath()
  ctx.moveTo(x0, y0)
  ctx.lineTo(x, y)
  ctx.stroke()
  ctx.setLineDash([])
  ctx.lineWidth = 2
  ctx.beginPath()
  ctx.arc(x0, y0, 9, 0, TAU)
  ctx.stroke()
  ctx.restore()
}
