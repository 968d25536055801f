/**
 * Three kinds of buttons. Those of `makeFlatButtons` answer by themselves; `makeButton` and `makeSubButton` only paint:
 * the game tests a press against the same rectangle (`inside` or `under`).
 */
import type { Env, PointerInfo, PointerKind } from '../../contract'
import { fillBox, upright } from '../basics/draw'
import { inside, type Rect } from '../basics/geometry'
import { LABEL_ROOM, textIn } from '../basics/text'
import { raised } from '../paint/raised'

/** The fill at rest and under the pointer, the outline, the label and its size. */
export type FlatLook = { plain: string; hot: string; edge: string; ink?: string; size?: number }

/**
 * `clear` comes first in every `draw`; a press asks `press` before the game's own board. So the buttons that answer are
 * those of the last frame, also while they fade in.
 */
export function makeFlatButtons({ ctx, pointer, text }: Env, { plain, hot, edge, ink, size: usual = 17 }: FlatLook) {
  /** The last drawn first. */
  const drawn: (Rect & { fn: () => void })[] = []
  return {
    clear() {
      drawn.length = 0
    },

    button(x: number, y: number, w: number, h: number, label: string, fn: () => void, col?: string, size = usual) {
      const b = { x, y, w, h, fn }
      ctx.fillStyle = col ?? (inside(b, pointer.x, pointer.y) ? hot : plain)
      ctx.strokeStyle = edge
      ctx.lineWidth = 2
      fillBox(ctx, x, y, w, h, 10)
      ctx.stroke()
      if (label) textIn({ ctx, text }, LABEL_ROOM * w, label, x + w / 2, y + h / 2 + 1, size, ink)
      drawn.unshift(b)
    },

    /** Runs the topmost button under the point; false when there is none. */
    press(x: number, y: number): boolean {
      const b = drawn.find(b => inside(b, x, y))
      b?.fn()
      return !!b
    },
  }
}

/** A finger that has left the screen lies over nothing. Call it in `pointer` of a game that lights what is touched. */
export function liftFinger({ pointer }: Pick<Env, 'pointer'>, type: PointerKind, { pointerType }: PointerInfo) {
  if (type === 'up' && pointerType === 'touch') pointer.x = pointer.y = -1
}

export type ButtonColors = {
  /** Top and bottom of the body, the same two under the pointer, and the label. */
  body: readonly [string, string]
  hot: readonly [string, string]
  ink: string
  /** The button that leads on. */
  active: readonly [string, string]
  activeInk: string
  /** Opacity of the white outline. */
  line: number
  activeLine?: number
  r?: number
  size?: number
  /** Opacity of a disabled button. */
  faded?: number
  /** The label of a disabled one stays readable. */
  clearLabel?: true
}

export type ButtonState = { active?: boolean; disabled?: boolean; size?: number }

export function makeButton({ ctx, pointer, text }: Env, colors: ButtonColors) {
  const { r = 12, faded = 0.45, line, activeLine = line } = colors
  return (b: Rect, label: string, { active, disabled, size = colors.size ?? 17 }: ButtonState = {}) => {
    const { x, y, w, h } = b
    const hot = !disabled && inside(b, pointer.x, pointer.y)
    const alpha = ctx.globalAlpha
    if (disabled) ctx.globalAlpha = alpha * faded
    const body = upright(ctx, y, y + h, ...(active ? colors.active : hot ? colors.hot : colors.body))
    raised(ctx, b, body, { r, rim: `rgba(255,255,255,${active ? activeLine : line})` })
    if (colors.clearLabel) ctx.globalAlpha = alpha
    const ink = active ? colors.activeInk : colors.ink
    if (label) textIn({ ctx, text }, LABEL_ROOM * w, label, x + w / 2, y + h / 2 + 1, size, ink)
    ctx.globalAlpha = alpha
  }
}

export type SubColors = { fill: string; edge: string; ink: string; subInk: string; size: number }

/** A flat button with a small second line; the colours are those of the active one. */
export function makeSubButton({ ctx, text }: Env, { fill, edge, ink, subInk, size }: SubColors) {
  return ({ x, y, w, h }: Rect, label: string, sub: string, active = false, enabled = true) => {
    ctx.fillStyle = active ? fill : `rgba(255,255,255,${enabled ? 0.09 : 0.04})`
    ctx.strokeStyle = active ? edge : 'rgba(255,255,255,0.12)'
    ctx.lineWidth = 2
    fillBox(ctx, x, y, w, h, 12)
    ctx.stroke()
    const env = { ctx, text }
    const room = LABEL_ROOM * w
    textIn(env, room, label, x + w / 2, y + (sub ? 19 : h / 2), size, active ? ink : enabled ? '#eee' : '#555')
    if (sub) textIn(env, room, sub, x + w / 2, y + 37, 11, active ? subInk : '#999')
  }
}
