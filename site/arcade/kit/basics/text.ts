/** Texts that stay in their boxes, also where the system's font is a wide one. */
import type { Env } from '../../contract'
import type { Ctx } from './draw'

/** How wide `env.text` would write this. */
export function textWidth(ctx: Ctx, str: string, size: number): number {
  const { font } = ctx
  ctx.font = `bold ${size}px system-ui, sans-serif`
  const { width } = ctx.measureText(str)
  ctx.font = font
  return width
}

/** `env.text` within a width: in a smaller size when it would not fit. */
export function textIn(
  { ctx, text }: Pick<Env, 'ctx' | 'text'>,
  width: number,
  str: string,
  x: number,
  y: number,
  size: number,
  color?: string,
  align?: CanvasTextAlign,
) {
  text(str, x, y, size * Math.min(1, width / textWidth(ctx, str, size)), color, align)
}
