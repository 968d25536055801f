import type { Env } from '../../../contract'
import { fillBox, stroke } from '../../../kit/basics/draw'
import type { Rect } from '../../../kit/basics/geometry'
import { W } from '../moon'

const BTN = { w: 86, h: 56, gap: 14, y: 300 }

export function levelButtons(count: number): Rect[] {
  const { w, h, gap, y } = BTN
  const left = (W - count * w - (count - 1) * gap) / 2
  return Array.from({ length: count }, (_, i) => ({ x: left + i * (w + gap), y, w, h }))
}

export function drawSelect({ ctx, text }: Env, levels: number[], buttons: Rect[], chosen: number) {
  const w = Math.max(600, 104 * levels.length + 40)
  fillBox(ctx, (W - w) / 2, 180, w, 240, 20, 'rgba(8,12,26,0.88)')
  stroke(ctx, 'rgba(184,196,214,0.35)', 2)
  text('MISSION SELECT', W / 2, 222, 30, '#ffd36b')
  text('Start from any checkpoint you have reached', W / 2, 260, 15, '#b8c4d6')
  buttons.forEach(({ x, y, w, h }, i) => {
    const on = i === chosen
    fillBox(ctx, x, y, w, h, 12, on ? '#3f6fd8' : 'rgba(184,196,214,0.16)')
    stroke(ctx, on ? '#fff' : 'rgba(184,196,214,0.3)', on ? 2.5 : 1.5)
    text(`Lv ${levels[i]}`, x + w / 2, y + h / 2 + 1, 20, on ? '#fff' : '#d5dded')
  })
  text('Tap a level · or ← → and Space', W / 2, 388, 14, '#8d9bb5')
}
