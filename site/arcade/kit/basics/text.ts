/** Texts that stay in their boxes, also where the system's font is a wide one. */
import type { Env } from '../../contract'
import type { Ctx } from './draw'

/** Measuring costs more than writing; most texts come again in the next frame. */
const widths = new Map<string, number>()
const MOST = 500

/** How wide `env.text` would write this. */
export function textWidth(ctx: Ctx, words: string, size: number): number {
  const key = `${size} ${words}`
  const known = widths.get(key)
  if (known !== undefined) return known
  const { font } = ctx
  ctx.font = `bold ${size}px system-ui, sans-serif`
  const { width } = ctx.measureText(words)
  ctx.font = font
  if (widths.size >= MOST) widths.clear()
  widths.set(key, width)
  return width
}

/** The share of a button's width that its label may take. */
export const LABEL_ROOM = 0.88

/** `env.text` within a width: in a smaller size when it would not fit. */
export function textIn(
  { ctx, text }: Pick<Env, 'ctx' | 'text'>,
  width: number,
  words: string,
  x: number,
  y: number,
  size: number,
  color?: string,
  align?: CanvasTextAlign,
) {
  text(words, x, y, size * Math.min(1, width / textWidth(ctx, words, size)), color, align)
}
