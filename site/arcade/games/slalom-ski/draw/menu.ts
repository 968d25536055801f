import type { Env } from '../../../contract'
import { type Ctx, disc, painted, paste, polygon, stops, upright } from '../../../kit/basics/draw'
import type { Rect } from '../../../kit/basics/geometry'
import { raised } from '../../../kit/paint/raised'
import { drawSnow } from '../../../kit/paint/snow'
import { COURSES } from '../courses'
import { timeText } from '../rules'
import type { View } from './frame'
import { drawTree, H, W } from './slope'

export const ROWS: Rect[] = COURSES.map((_, i) => ({ x: 180, y: 170 + 72 * i, w: 440, h: 60 }))
const MARKS = { '🟢': '#27ae60', '🔵': '#2b7de9', '⚫': '#26303f' }

const mountains = painted(W, H, paintMountains)

function ridge(ctx: Ctx, points: readonly number[], top: string, foot: string) {
  ctx.fillStyle = upright(ctx, 90, 460, top, foot)
  ctx.beginPath()
  ctx.moveTo(0, 480)
  for (let i = 0; i < points.length; i += 2) ctx.lineTo(points[i], points[i + 1])
  ctx.lineTo(W, 480)
  ctx.fill()
}

function paintMountains(ctx: Ctx) {
  ctx.fillStyle = upright(ctx, 0, 460, '#3f8fd8', '#dff1fb')
  ctx.fillRect(0, 0, W, H)
  const sun = stops(ctx.createRadialGradient(655, 92, 10, 655, 92, 150), {
    0: 'rgba(255,252,225,1)',
    0.2: 'rgba(255,246,205,0.7)',
    1: 'rgba(255,246,205,0)',
  })
  ctx.fillStyle = sun
  ctx.fillRect(480, 0, 320, 260)
  const far = [0, 330, 70, 250, 130, 300, 215, 205, 300, 290, 480, 300, 560, 225, 640, 290, 725, 215, 800, 290]
  ridge(ctx, far, '#9dbfe0', '#cfe2f2')
  ridge(ctx, [0, 400, 110, 330, 190, 360, 395, 95, 560, 320, 640, 290, 800, 400], '#5d83b3', '#a9c6e2')
  // The side of the summit away from the sun, then its cap.
  polygon(ctx, 'rgba(38,66,115,0.24)', 395, 95, 190, 360, 150, 480, 330, 480, 385, 330, 360, 240, 400, 170)
  polygon(ctx, '#ffffff', 395, 93, 452, 172, 430, 166, 418, 196, 398, 168, 376, 204, 362, 176, 332, 180)
  polygon(ctx, '#c6d9ee', 395, 93, 332, 180, 362, 176, 376, 204, 390, 150)
  for (const [y, dip, from, to] of [
    [430, 34, '#e3eef8', '#ffffff'],
    [505, -26, '#ffffff', '#c9ddef'],
  ] as const) {
    ctx.fillStyle = upright(ctx, y - 30, H, from, to)
    ctx.beginPath()
    ctx.moveTo(0, H)
    ctx.lineTo(0, y - dip)
    ctx.bezierCurveTo(260, y + dip, 520, y - dip, W, y + dip / 2)
    ctx.lineTo(W, H)
    ctx.fill()
  }
  for (const [x, y, s] of [
    [60, 440, 1.1],
    [118, 462, 1.5],
    [640, 448, 1],
    [752, 452, 1.2],
    [696, 474, 1.6],
    [26, 530, 2.1],
    [150, 566, 2.3],
    [668, 574, 2.4],
    [768, 548, 2.1],
  ]) {
    drawTree(ctx, x, y, s)
  }
}

export function drawMenu(env: Env, { snow }: View, sel: number, open: number, bests: readonly number[]) {
  const { ctx, text } = env
  paste(ctx, mountains(), 0, 0)
  ctx.fillStyle = 'rgba(10,30,62,0.45)'
  ctx.fillRect(0, 0, W, H)
  text('⛷️ SLALOM SKI', W / 2, 74, 50)
  text('Pick a course', W / 2, 130, 22, '#d8ecff')
  COURSES.forEach(({ name, gates, mark }, i) => {
    const { x, y, w, h } = ROWS[i]
    const locked = i >= open
    raised(ctx, ROWS[i], locked ? '#1f2f4b' : i === sel ? '#ffd84a' : '#f7fbff', { r: 14, dark: 0.35 })
    text(`${i + 1}. ${name}`, x + 22, y + 21, 21, locked ? '#8797b2' : '#17345e', 'left')
    const best = bests[i] ? `best ${timeText(bests[i])}` : 'no time yet'
    const record = locked ? '🔒 locked' : `${gates} gates · ${best}`
    text(record, x + 22, y + 44, 15, locked ? '#8797b2' : '#47638c', 'left')
    drawMark(ctx, mark, x + w - 28, y + h / 2, locked)
  })
  drawSnow(ctx, snow)
  text('Arrows + Space, 1-5, or click a course', W / 2, 562, 18, '#ffffff')
}

function drawMark(ctx: Ctx, mark: string, x: number, y: number, locked: boolean) {
  ctx.globalAlpha = locked ? 0.5 : 1
  for (const [i, sign] of [...mark].entries()) {
    disc(ctx, x - 26 * i, y, 11.5, '#ffffff')
    disc(ctx, x - 26 * i, y, 9.5, MARKS[sign as keyof typeof MARKS])
  }
  ctx.globalAlpha = 1
}
