import { type Color, type Ctx, fillBox, stroke } from '../basics/draw'
import type { Rect } from '../basics/geometry'

export type RaisedLook = {
  /** Corner radius. */
  r?: number
  /** How far the shadow falls, and how dark it is. */
  drop?: number
  dark?: number
  /** The light outline and its width. */
  rim?: string
  line?: number
}

/** The body of a raised button: every one in the arcade is painted here. What stands on it is the caller's. */
export function raised(ctx: Ctx, { x, y, w, h }: Rect, body: Color, look: RaisedLook = {}) {
  const { r = 12, drop = 4, dark = 0.4, rim = 'rgba(255,255,255,0.2)', line = 1.5 } = look
  fillBox(ctx, x, y + drop, w, h, r, `rgba(0,0,0,${dark})`)
  fillBox(ctx, x, y, w, h, r, body)
  stroke(ctx, rim, line)
}
