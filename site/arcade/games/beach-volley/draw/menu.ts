import type { Env } from '../../../contract'
import { fillBox, stroke } from '../../../kit/basics/draw'
import type { Rect } from '../../../kit/basics/geometry'
import { textIn } from '../../../kit/basics/text'
import { LEVELS } from '../rivals'
import { H, W } from '../rules'
import { drawBlob } from './figures'

export const BOXES: readonly Rect[] = LEVELS.map((_, i) => ({
  x: i % 2 ? 420 : 130,
  y: i < 2 ? 220 : 360,
  w: 250,
  h: 110,
}))

export function drawMenu({ ctx, text }: Env, sel: number, open: number) {
  ctx.fillStyle = 'rgba(6,24,50,0.62)'
  ctx.fillRect(0, 0, W, H)
  text('🏐 BEACH VOLLEY', W / 2, 100, 50)
  text('Choose your opponent', W / 2, 165, 20, '#ffe9b0')
  LEVELS.forEach(({ name, color }, i) => {
    const { x, y, w, h } = BOXES[i]
    const locked = i >= open
    const chosen = i === sel
    fillBox(ctx, x, y, w, h, 16, locked ? 'rgba(20,30,50,0.85)' : chosen ? '#ffd166' : '#ffffff')
    if (chosen) stroke(ctx, '#fff', 4)
    drawBlob(ctx, x + 46, y + 82, locked ? '#7c8494' : color, { x: x + 146, y: y - 40 }, 0.7)
    const ink = locked ? '#8f9bb0' : '#1d2b45'
    textIn({ ctx, text }, 160, `${i + 1}. ${name}`, x + 160, y + 42, 20, ink)
    text(locked ? '🔒 win previous' : '★'.repeat(i + 1), x + 160, y + 76, locked ? 14 : 18, locked ? ink : '#d97a00')
  })
  text('Arrows + Space, 1-4, or click', W / 2, 555, 16, '#dcefff')
}
