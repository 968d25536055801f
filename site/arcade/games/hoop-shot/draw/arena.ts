/** The hall behind the game: wall, lights, crowd and floor. */
import {
  type Ctx,
  centreText,
  disc,
  fillBox,
  painted,
  paste,
  polygon,
  roundLine,
  stops,
  upright,
} from '../../../kit/basics/draw'
import { hash } from '../../../kit/basics/random'
import { glow } from '../../../kit/paint/light'
import { FLOOR } from '../rules'

const W = 800
const H = 600
const ROWS = 4
const SHIRTS = ['#7a3350', '#3d4a8c', '#8a5a35', '#356a72', '#5b3f86']

const wall = painted(W, FLOOR, ctx => {
  ctx.fillStyle = stops(ctx.createLinearGradient(0, 0, 0, FLOOR), { 0: '#0d1030', 0.55: '#23204f', 1: '#4a2a5c' })
  ctx.fillRect(0, 0, W, FLOOR)
  // Roof girders.
  ctx.strokeStyle = 'rgba(160,170,230,0.13)'
  ctx.lineWidth = 3
  ctx.beginPath()
  for (const y of [16, 44]) {
    ctx.moveTo(0, y)
    ctx.lineTo(W, y)
  }
  for (let x = 0; x < W; x += 50) {
    ctx.moveTo(x, 44)
    ctx.lineTo(x + 25, 16)
    ctx.lineTo(x + 50, 44)
  }
  ctx.stroke()
  for (let i = 0; i < 8; i++) {
    const x = 50 + 100 * i
    const beam = upright(ctx, 54, 400, 'rgba(255,240,200,0.13)', 'rgba(255,240,200,0)')
    polygon(ctx, beam, x - 14, 54, x + 14, 54, x + 85, 400, x - 85, 400)
    glow(ctx, x, 52, 46, '#fff0c0')
    fillBox(ctx, x - 18, 38, 36, 12, 4, '#2b2f55')
    fillBox(ctx, x - 15, 48, 30, 6, 3, '#fffbe6')
  }
})

/** The nearer a row, the larger and lighter its people. */
const rows = Array.from({ length: ROWS }, (_, row) =>
  painted(W + 40, 92, ctx => {
    const size = 10 + 1.6 * row
    for (let x = 8, i = 0; x < W + 40; x += 2.7 * size, i++) {
      const seed = 57 * row + i
      const y = 30 + 7 * hash(seed)
      const shirt = SHIRTS[Math.floor(SHIRTS.length * hash(seed + 300))]
      fillBox(ctx, x - 1.25 * size, y + 0.9 * size, 2.5 * size, 90, size, shirt)
      const cheers = hash(seed + 500) < 0.22
      if (cheers) roundLine(ctx, shirt, 0.55 * size, x + size, y + 1.6 * size, x + 1.4 * size, y - 1.1 * size)
      disc(ctx, x, y, 0.82 * size, ['#8a6254', '#5c4040', '#a67c68'][Math.floor(3 * hash(seed + 900))])
    }
    // Far rows sink into the dark of the hall.
    ctx.globalCompositeOperation = 'source-atop'
    ctx.fillStyle = `rgba(24,20,58,${0.74 - 0.09 * row})`
    ctx.fillRect(0, 0, W + 40, 92)
  }),
)

const floor = painted(W, H - FLOOR + 54, ctx => {
  // The barrier before the first row.
  ctx.fillStyle = upright(ctx, 0, 54, '#2a1740', '#120b24')
  ctx.fillRect(0, 0, W, 54)
  ctx.fillStyle = '#ff8c1a'
  ctx.fillRect(0, 0, W, 3)
  centreText(ctx, '900 22px system-ui, sans-serif')
  for (let i = 0; i < 4; i++) {
    ctx.fillStyle = i % 2 ? 'rgba(255,140,26,0.5)' : 'rgba(255,255,255,0.28)'
    ctx.fillText(i % 2 ? '★ SWISH ★' : 'HOOP SHOT', 100 + 200 * i, 29)
  }
  ctx.translate(0, 54)
  ctx.fillStyle = upright(ctx, 0, H - FLOOR, '#e0a15c', '#a8662f')
  ctx.fillRect(0, 0, W, H - FLOOR)
  ctx.strokeStyle = 'rgba(96,48,14,0.35)'
  ctx.lineWidth = 1.5
  ctx.beginPath()
  for (let i = -14; i <= 14; i++) {
    ctx.moveTo(W / 2 + 40 * i, 0)
    ctx.lineTo(W / 2 + 62 * i, H - FLOOR)
  }
  for (let i = 0; i < 40; i++) {
    const k = Math.floor(28 * hash(i)) - 14
    const y = 4 + (H - FLOOR) * hash(i + 70)
    const spread = 40 + (22 * y) / (H - FLOOR)
    ctx.moveTo(W / 2 + spread * k, y)
    ctx.lineTo(W / 2 + spread * (k + 1), y)
  }
  ctx.stroke()
  ctx.fillStyle = 'rgba(255,255,255,0.5)'
  ctx.fillRect(0, 0, W, 3)
})

/** `cheer` falls from 1 to 0 after a basket: the crowd jumps. */
export function drawArena(ctx: Ctx, t: number, cheer: number) {
  paste(ctx, wall(), 0, 0)
  rows.forEach((row, i) => {
    const jump = Math.abs(Math.sin(9 * t + 1.3 * i)) * (16 * cheer)
    paste(ctx, row(), -20 + 3 * Math.sin(0.8 * t + 2 * i), 278 + 46 * i - jump)
  })
  paste(ctx, floor(), 0, FLOOR - 54)
}
