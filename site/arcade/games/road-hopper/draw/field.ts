/** What never changes: banks, river bed, road and pavement, painted once. */
import { type Ctx, disc, fillBox, line, oval, painted, upright } from '../../../kit/basics/draw'
import { TAU } from '../../../kit/basics/number'
import { hash } from '../../../kit/basics/random'
import { W } from '../lanes'
import { CELL, ROW_MEDIAN, ROW_START, SLOTS } from '../rules'

export const RIVER = 2 * CELL
const MEDIAN = ROW_MEDIAN * CELL
const ROAD = MEDIAN + CELL
const START = ROW_START * CELL

export const field = painted(W, 15 * CELL, ctx => {
  paintRiver(ctx)
  paintHedge(ctx)
  paintLawn(ctx)
  paintRoad(ctx)
  paintPavement(ctx)
  ctx.fillStyle = '#0d1420'
  ctx.fillRect(0, 0, W, CELL / 2)
  ctx.fillRect(0, START + CELL, W, CELL)
})

function paintRiver(ctx: Ctx) {
  ctx.fillStyle = upright(ctx, RIVER, MEDIAN, '#1f7fc4', '#12569c')
  ctx.fillRect(0, RIVER, W, MEDIAN - RIVER)
  for (let row = 0; row < 5; row += 2) {
    ctx.fillStyle = 'rgba(120,205,255,0.07)'
    ctx.fillRect(0, RIVER + row * CELL, W, CELL)
  }
}

function paintHedge(ctx: Ctx) {
  ctx.fillStyle = '#1d6b33'
  ctx.fillRect(0, CELL / 2, W, RIVER - CELL / 2)
  for (let i = 0; i < 620; i++) {
    const y = CELL / 2 + 4 + 52 * hash(i + 0.5)
    disc(ctx, W * hash(i), y, 3 + 4 * hash(i + 1000), ['#17592a', '#2b8a45', '#3aa557', '#23783a'][i % 4])
  }
  for (let i = 0; i < 26; i++) disc(ctx, W * hash(i + 3000), 26 + 14 * hash(i + 3100), 2, i % 2 ? '#ffd1e6' : '#fff3a8')
  ctx.fillStyle = 'rgba(4,30,50,0.45)'
  ctx.fillRect(0, RIVER - 3, W, 5)
  for (const x of SLOTS) paintBurrow(ctx, x)
}

function paintBurrow(ctx: Ctx, x: number) {
  const arch = (half: number, top: number) => {
    ctx.beginPath()
    ctx.moveTo(x - half, RIVER)
    ctx.lineTo(x - half, top + half)
    ctx.arc(x, top + half, half, Math.PI, 0)
    ctx.lineTo(x + half, RIVER)
    ctx.fill()
  }
  ctx.fillStyle = upright(ctx, 30, RIVER, '#c08a52', '#7b4d24')
  arch(31, 27)
  ctx.fillStyle = upright(ctx, 34, RIVER, '#1a0f08', '#4b2f18')
  arch(25, 33)
  // A lily pad to sit on, a slice cut out.
  ctx.fillStyle = '#2f9a54'
  ctx.beginPath()
  ctx.ellipse(x, 66, 20, 11, 0, 0.35, TAU - 0.1)
  ctx.lineTo(x, 66)
  ctx.fill()
  oval(ctx, x - 4, 63, 12, 5, 'rgba(190,255,190,0.25)')
}

function paintLawn(ctx: Ctx) {
  ctx.fillStyle = upright(ctx, MEDIAN, ROAD, '#58b95c', '#3c9246')
  ctx.fillRect(0, MEDIAN, W, CELL)
  for (let i = 0; i < 170; i++) {
    const x = W * hash(i + 500)
    const y = MEDIAN + 8 + 28 * hash(i + 700)
    const color = i % 2 ? 'rgba(20,90,40,0.4)' : 'rgba(190,255,160,0.35)'
    line(ctx, color, 1.5, x, y, x + 3 * hash(i) - 1.5, y - 5)
  }
  for (let i = 0; i < 18; i++) {
    const x = W * hash(i + 900)
    const y = MEDIAN + 8 + 24 * hash(i + 950)
    ctx.fillStyle = '#fff'
    for (const [dx, dy] of [
      [-2, 0],
      [2, 0],
      [0, -2],
      [0, 2],
    ])
      disc(ctx, x + dx, y + dy, 1.6)
    disc(ctx, x, y, 1.4, '#ffd84f')
  }
  // Sand towards the water, a kerb towards the road.
  ctx.fillStyle = '#d9c07f'
  ctx.fillRect(0, MEDIAN, W, 4)
  ctx.fillStyle = '#c9ced6'
  ctx.fillRect(0, ROAD - 4, W, 4)
}

function paintRoad(ctx: Ctx) {
  ctx.fillStyle = upright(ctx, ROAD, START, '#3b3f49', '#30333c')
  ctx.fillRect(0, ROAD, W, START - ROAD)
  for (let i = 0; i < 900; i++) {
    ctx.fillStyle = i % 2 ? 'rgba(255,255,255,0.05)' : 'rgba(0,0,0,0.12)'
    ctx.fillRect(W * hash(i + 4000), ROAD + 200 * hash(i + 6000), 2, 1.5)
  }
  ctx.fillStyle = 'rgba(255,255,255,0.5)'
  for (let row = 1; row < 5; row++) {
    for (let x = 8; x < W; x += 44) ctx.fillRect(x, ROAD + row * CELL - 1, 24, 2)
  }
  ctx.fillStyle = 'rgba(0,0,0,0.3)'
  ctx.fillRect(0, ROAD, W, 4)
}

function paintPavement(ctx: Ctx) {
  ctx.fillStyle = '#9aa3b0'
  ctx.fillRect(0, START, W, CELL)
  for (let x = 0; x < W; x += CELL) {
    for (const half of [0, 1]) {
      ctx.fillStyle = ['#8791a0', '#a4adba', '#939cab'][Math.floor(3 * hash(x + half))]
      fillBox(ctx, x + (half ? 21 : 1) - 10, START + 5 + 17 * half, 38, 15, 3)
    }
  }
  ctx.fillStyle = '#d5dae2'
  ctx.fillRect(0, START, W, 4)
}
