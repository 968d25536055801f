import type { Env } from '../../contract'
import { type Ctx, centreText, disc, ring, roundLine, stops } from '../../kit/basics/draw'
import { ease, lerp } from '../../kit/basics/ease'
import { GOLD } from '../../kit/table/colors'
import type { Ui } from '../../kit/table/panel'
import { drawLamplight } from '../../kit/table/room'
import { paintSlab, type Slab } from '../../kit/table/textures'
import { BLACK, type Board, POINTS, SIZE, type Side, WHITE } from './rules'

/** Pixels between two lines. */
const STEP = 34
const FIELD = (SIZE - 1) * STEP
/** The upper left point. */
const LEFT = (800 - FIELD) / 2
const TOP = 92
/** Wood around the outer lines, and room around the board for its shadow. */
const EDGE = 26
const MARGIN = 20
/** How far beside a point a press still means it. */
const REACH = 0.62 * STEP
const STONE = 0.46 * STEP
const WOOD: Slab = { wood: '#d6a85a', seed: 21, r: 6, shadow: [16, 5, 0.6], rim: ['rgba(255,240,205,0.45)', 2] }
const RED = '#e53935'
const SHADES = {
  [BLACK]: { 0: '#7d828c', 0.5: '#2a2c32', 1: '#050506' },
  [WHITE]: { 0: '#ffffff', 0.5: '#f3f0e8', 1: '#b9b3a4' },
}

/** Seconds in which a new stone comes down, and those in which the winning line is drawn. */
export const DROP_TIME = 1 / 6
const WIN_TIME = 1 / 3

const STARS = [3, 11].flatMap(row => [3, 11].map(col => row * SIZE + col)).concat((POINTS - 1) / 2)

export const middle = (at: number) => ({ x: LEFT + (at % SIZE) * STEP, y: TOP + Math.floor(at / SIZE) * STEP })

/** The point that a press at (x, y) means, or −1. */
export function pointAt(x: number, y: number): number {
  const col = Math.round((x - LEFT) / STEP)
  const row = Math.round((y - TOP) / STEP)
  if (col < 0 || col >= SIZE || row < 0 || row >= SIZE) return -1
  return Math.hypot(x - LEFT - col * STEP, y - TOP - row * STEP) < REACH ? row * SIZE + col : -1
}

export const drawBackground = (env: Env, ui: Ui) => drawLamplight(env, ui, '#4a3620', '#140e09')

export function drawBoard(ui: Ui) {
  const out = EDGE + MARGIN
  ui.blit('board', LEFT - out, TOP - out, FIELD + 2 * out, FIELD + 2 * out, c => {
    c.translate(out, out)
    paintSlab(c, { x: -EDGE, y: -EDGE, w: FIELD + 2 * EDGE, h: FIELD + 2 * EDGE }, WOOD)
    paintLines(c)
    paintNames(c)
  })
}

function paintLines(ctx: Ctx) {
  ctx.strokeStyle = 'rgba(50,30,8,0.8)'
  ctx.lineWidth = 1
  ctx.beginPath()
  for (let i = 0; i < SIZE; i++) {
    ctx.moveTo(0, i * STEP)
    ctx.lineTo(FIELD, i * STEP)
    ctx.moveTo(i * STEP, 0)
    ctx.lineTo(i * STEP, FIELD)
  }
  ctx.stroke()
  ctx.lineWidth = 2.5
  ctx.strokeRect(0, 0, FIELD, FIELD)
  for (const at of STARS) {
    const { x, y } = middle(at)
    disc(ctx, x - LEFT, y - TOP, 4, '#32200a')
  }
}

function paintNames(ctx: Ctx) {
  ctx.fillStyle = 'rgba(60,36,10,0.85)'
  centreText(ctx, '700 9px system-ui, sans-serif')
  for (let i = 0; i < SIZE; i++) {
    ctx.fillText('ABCDEFGHJKLMNOP'[i], i * STEP, -19)
    ctx.fillText(String(SIZE - i), -19, i * STEP)
  }
}

export function drawStone(ui: Ui, side: Side, x: number, y: number, r = STONE) {
  const half = Math.ceil(r) + 4
  ui.blit(`stone ${side} ${r}`, x - half, y - half, 2 * half, 2 * half, c => {
    c.translate(half, half)
    paintStone(c, side, r)
  })
}

function paintStone(ctx: Ctx, side: Side, r: number) {
  ctx.fillStyle = stops(ctx.createRadialGradient(1, 2.5, 0.7 * r, 1, 2.5, r + 1.5), {
    0: 'rgba(30,15,0,0.55)',
    1: 'rgba(30,15,0,0)',
  })
  ctx.fillRect(-r - 4, -r - 4, 2 * r + 8, 2 * r + 8)
  ctx.fillStyle = stops(
    ctx.createRadialGradient(-0.35 * r, -0.4 * r, 0.05 * r, -0.1 * r, -0.1 * r, 1.15 * r),
    SHADES[side],
  )
  disc(ctx, 0, 0, r)
}

/** `born`: when each stone was placed, on the same clock as `now`. */
export function drawStones(ctx: Ctx, ui: Ui, board: Board, born: readonly number[], now: number) {
  board.forEach((side, at) => {
    if (!side) return
    const { x, y } = middle(at)
    const landed = ease((now - born[at]) / DROP_TIME)
    const size = lerp(0.85, 1, landed)
    ctx.save()
    ctx.translate(x, y - lerp(14, 0, landed))
    ctx.scale(size, size)
    drawStone(ui, side as Side, 0, 0)
    ctx.restore()
  })
}

/** The stone that would be placed; `aimed` when another tap places it. */
export function drawGhost(ctx: Ctx, ui: Ui, side: Side, at: number, aimed: boolean) {
  const { x, y } = middle(at)
  ctx.save()
  ctx.globalAlpha = aimed ? 0.7 : 0.4
  drawStone(ui, side, x, y)
  ctx.restore()
  if (aimed) ring(ctx, { x, y }, 0.55 * STEP, GOLD, 2.5)
}

export const drawLast = (ctx: Ctx, at: number) => ring(ctx, middle(at), 0.17 * STEP, RED, 2.5)

/** `t` seconds after the line was completed. */
export function drawWinLine(ctx: Ctx, line: readonly number[], t: number) {
  const from = middle(line[0])
  const to = middle(line.at(-1)!)
  const part = Math.min(1, t / WIN_TIME)
  ctx.save()
  roundLine(ctx, RED, 5, from.x, from.y, lerp(from.x, to.x, part), lerp(from.y, to.y, part))
  ctx.restore()
}
