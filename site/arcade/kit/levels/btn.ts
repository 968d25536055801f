/**
 * Buttons that are drawn and answer in one call. `clear` comes first in every `draw`; a press asks `press` before the
 * game's own board. So the buttons that answer are those of the last frame, also while they fade in.
 */
import type { Env, PointerInfo, PointerKind } from '../../contract'
import { fillRR } from '../basics/draw'
import { inR, type Rect } from '../basics/geometry'

/** The fill at rest and under the pointer, the outline, the label and its size. */
export type BtnLook = { plain: string; hot: string; edge: string; ink?: string; size?: number }

export function makeBtns({ ctx, pointer, text }: Env, { plain, hot, edge, ink, size: usual = 17 }: BtnLook) {
  /** The last drawn first. */
  const drawn: (Rect & { fn: () => void })[] = []
  return {
    clear() {
      drawn.length = 0
    },

    btn(x: number, y: number, w: number, h: number, label: string, fn: () => void, col?: string, size = usual) {
      const b = { x, y, w, h, fn }
      ctx.fillStyle = col ?? (inR(b, pointer.x, pointer.y) ? hot : plain)
      ctx.strokeStyle = edge
      ctx.lineWidth = 2
      fillRR(ctx, x, y, w, h, 10)
      ctx.stroke()
      if (label) text(label, x + w / 2, y + h / 2 + 1, size, ink)
      drawn.unshift(b)
    },

    /** Runs the topmost button under the point; false when there is none. */
    press(x: number, y: number): boolean {
      const b = drawn.find(b => inR(b, x, y))
      b?.fn()
      return !!b
    },
  }
}

/** A finger that has left the screen lies over nothing. Call it in `pointer` of a game that lights what is touched. */
export function liftFinger({ pointer }: Pick<Env, 'pointer'>, type: PointerKind, { pointerType }: PointerInfo) {
  if (type === 'up' && pointerType === 'touch') pointer.x = pointer.y = -1
}
