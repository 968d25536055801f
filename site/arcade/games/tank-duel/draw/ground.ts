/** The arena seen from above. */
import { type Ctx, disc, fillBox, painted, paste, stops, wash } from '../../../kit/basics/draw'
import { COLS, type Grid, ROWS, T, type Wall } from '../arena'

const W = COLS * T
const H = ROWS * T

export const floor = painted(W, H, ctx => {
  wash(ctx, '#5f6b3a', '#46512a')
  ctx.fillStyle = 'rgba(30,36,14,0.13)'
  for (let i = 0; i < 60; i++) disc(ctx, (137 * i) % W, (251 * i) % H, 6 + 3 * (i % 5))
})

/** A wall with the shadow that it throws to the right and down. */
const block = (paint: (ctx: Ctx) => void) =>
  painted(T + 4, T + 5, ctx => {
    ctx.fillStyle = 'rgba(0,0,0,0.35)'
    ctx.fillRect(4, 5, T, T)
    paint(ctx)
  })
const steel = block(paintSteel)
const brick = block(ctx => paintBrick(ctx, true))
const cracked = block(ctx => paintBrick(ctx, false))
const pictureOf = ({ k, hp }: Wall) => (k === 'steel' ? steel : hp > 1 ? brick : cracked)()

/** In reading order: each wall covers the shadows that fall on it. */
export function drawWalls(ctx: Ctx, grid: Grid) {
  grid.forEach((row, r) => {
    row.forEach((wall, c) => {
      if (wall) paste(ctx, pictureOf(wall), T * c, T * r)
    })
  })
}

function paintSteel(ctx: Ctx) {
  ctx.fillStyle = stops(ctx.createLinearGradient(0, 0, T, T), { 0: '#a9b1bd', 1: '#5b626e' })
  ctx.fillRect(0, 0, T, T)
  ctx.strokeStyle = '#3a404a'
  ctx.lineWidth = 2
  ctx.strokeRect(1, 1, T - 2, T - 2)
  ctx.strokeStyle = 'rgba(255,255,255,0.25)'
  ctx.lineWidth = 1
  ctx.strokeRect(3.5, 3.5, T - 7, T - 7)
  for (const x of [8, T - 8]) {
    for (const y of [8, T - 8]) {
      disc(ctx, x + 0.6, y + 0.8, 2.6, '#3a404a')
      disc(ctx, x, y, 2, '#cdd4de')
    }
  }
}

/** Courses of ten pixels, every other one shifted by half a brick. */
function paintBrick(ctx: Ctx, whole: boolean) {
  ctx.fillStyle = whole ? '#5c2a1c' : '#42190f'
  ctx.fillRect(0, 0, T, T)
  ctx.beginPath()
  ctx.rect(0, 0, T, T)
  ctx.clip()
  for (let row = 0; row < 4; row++) {
    for (let x = row % 2 ? -10 : 0; x < T; x += 20) {
      fillBox(ctx, x + 0.8, 10 * row + 0.8, 18.4, 8.4, 1.5, whole ? '#a4482f' : '#7d3524')
      ctx.fillStyle = 'rgba(255,220,190,0.18)'
      ctx.fillRect(x + 2, 10 * row + 1.2, 16, 1.4)
    }
  }
  if (whole) return
  ctx.strokeStyle = '#1f0a05'
  ctx.lineWidth = 2
  ctx.beginPath()
  for (const [x, y] of [
    [6, 0],
    [13, 11],
    [10, 18],
    [21, 24],
    [19, 31],
    [29, 40],
  ])
    ctx.lineTo(x, y)
  ctx.moveTo(21, 24)
  ctx.lineTo(34, 17)
  ctx.stroke()
}
