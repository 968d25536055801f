/** What games write over their field. */
import type { Env } from '../../contract'
import { type Ctx, fillBox } from '../basics/draw'
import type { Rect } from '../basics/geometry'
import { textIn, textWidth } from '../basics/text'

/** The player's record as it is by now: another device may raise it during the round. */
export type Best = Readonly<{ value: number }>

/** A line that fades out during its last second; nothing once `left`, the seconds it still has, is used up. */
export function fadingText(env: Env, left: number, words: string, x: number, y: number, size: number, color: string) {
  if (left <= 0) return
  env.ctx.globalAlpha = Math.min(1, left)
  env.text(words, x, y, size, color)
  env.ctx.globalAlpha = 1
}

/** One little ship for each life, the first at (x, y). */
export function lifeRow(ctx: Ctx, lives: number, x: number, y: number, gap: number, color: string) {
  ctx.fillStyle = color
  ctx.beginPath()
  for (let i = 0; i < lives; i++) {
    ctx.moveTo(x + gap * i, y - 8)
    ctx.lineTo(x + gap * i + 8, y + 7)
    ctx.lineTo(x + gap * i, y + 3)
    ctx.lineTo(x + gap * i - 8, y + 7)
    ctx.closePath()
  }
  ctx.fill()
}

/** A floating text near the point, moved so far that all of it stays on the canvas and below `top`. */
export function floatNear(env: Env, x: number, y: number, words: string, color: string, size: number, top = 50) {
  // A floating text grows by a fifth.
  const half = 0.6 * textWidth(env.ctx, words, size)
  env.fx.text(env.clamp(x, half, env.W - half), Math.max(top, y), words, color, size)
}

/** The help of the first seconds, on a dark strip in the middle of line `y`; fades like `fadingText`. */
export function helpStrip(env: Env, left: number, words: string, y: number, size = 17) {
  if (left <= 0) return
  const { ctx, W } = env
  const w = Math.min(W - 20, textWidth(ctx, words, size) + 40)
  ctx.globalAlpha = Math.min(1, left)
  fillBox(ctx, (W - w) / 2, y - size, w, 2 * size, size, 'rgba(6,10,26,0.78)')
  textIn(env, w - 20, words, W / 2, y + 1, size, '#fff')
  ctx.globalAlpha = 1
}

/** A glossy bar that is full at a share of 1. What is left of it stays long enough to be seen. */
export function gauge(ctx: Ctx, { x, y, w, h }: Rect, share: number, color: string) {
  fillBox(ctx, x, y, w, h, h / 2, 'rgba(0,0,0,0.45)')
  const length = Math.max(14, w * Math.min(1, share))
  fillBox(ctx, x, y, length, h, h / 2, color)
  fillBox(ctx, x + 5, y + h / 6, length - 10, h / 4, h / 8, 'rgba(255,255,255,0.35)')
}

/** The colour of a power bar: from green at 0 through yellow to red at 1. */
export const heat = (power: number) => `hsl(${130 * (1 - power)} 85% 52%)`
