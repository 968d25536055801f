import type { Env } from '../../contract'
import {
  boxPath,
  CRISP,
  type Ctx,
  centreText,
  disc,
  fillBox,
  makeCanvas,
  type Picture,
  paste,
  stroke,
  upright,
  wash,
} from '../../kit/basics/draw'
import { centre, corner, fitGrid, type Grid } from '../../kit/basics/grid'
import { angleBetween, clamp } from '../../kit/basics/number'
import { stamp } from '../../kit/paint/stamp'
import { type Game, type Level, SIDES } from './rules'

export const BLUE = '#74c7ff'
export const WATER = '#4fc3ff'
export const GOLD = '#ffe08a'

const AREA = { x: 60, y: 83, w: 680, h: 440 }
/** How far the plate under the board reaches beyond it. */
const RIM = 10
const QUARTER = Math.PI / 2
/** Rim, body and core of a pipe: the width in cells, and the colour. */
const LAYERS = [
  [0.34, '#0a1622'],
  [0.26, '#b4c9d8'],
  [0.12, '#3a5266'],
] as const

export type View = {
  t: number
  grid: Grid
  plate: Picture
  cursor: number
  /** By cell: the angle on display, and a pulse from 1 to 0 that enlarges the pipe. */
  ang: number[]
  pop: number[]
}

export function makeView({ level, turned }: Game): View {
  const grid = fitGrid(level.w, level.h, AREA, 92)
  const ang = turned.map(quarters => quarters * QUARTER)
  return { t: 0, grid, plate: paintPlate(grid), cursor: level.pump, ang, pop: turned.map(() => 0) }
}

export function advance(view: View, { turned }: Game, dt: number) {
  view.t += dt
  view.ang = view.ang.map((ang, k) => ang + angleBetween(ang, turned[k] * QUARTER) * Math.min(1, 16 * dt))
  view.pop = view.pop.map(pop => Math.max(0, pop - 4 * dt))
}

export function drawBackground({ ctx }: Env) {
  wash(ctx, '#143049', '#081420')
}

export function drawBoard({ ctx }: Env, game: Game, view: View, inPlay: boolean) {
  const { grid, plate, cursor } = view
  const { size, left, top } = grid
  paste(ctx, plate, left - RIM, top - RIM)
  if (inPlay && !game.flowing) {
    const { x, y } = corner(grid, cursor)
    boxPath(ctx, x + 3, y + 3, size - 6, size - 6, 8)
    stroke(ctx, '#ffd84f', 2.5)
  }
  for (let k = 0; k < game.turned.length; k++) drawTile(ctx, game, view, k)
  drawPump(ctx, game.level, view)
  for (const k of game.level.drains) drawDrain(ctx, grid, k, game)
}

/** The plate and its tiles never change: they are painted once. */
function paintPlate({ w, h, size }: Grid): Picture {
  return makeCanvas(
    w * size + 2 * RIM,
    h * size + 2 * RIM,
    ctx => {
      fillBox(ctx, 0, 0, w * size + 2 * RIM, h * size + 2 * RIM, 16, 'rgba(3,10,17,0.7)')
      for (let row = 0; row < h; row++) {
        for (let column = 0; column < w; column++) {
          ctx.fillStyle = (column + row) % 2 ? '#1b3247' : '#203a52'
          fillBox(ctx, RIM + column * size + 2, RIM + row * size + 2, size - 4, size - 4, 8)
        }
      }
    },
    CRISP,
  )
}

function drawTile(ctx: Ctx, { level, flowing, flowT, dist }: Game, { grid, ang, pop }: View, k: number) {
  const { size } = grid
  const mask = level.masks[k]
  const { x, y } = centre(grid, k)
  const scale = 1 + 0.08 * pop[k]
  ctx.save()
  ctx.translate(x, y)
  ctx.scale(scale, scale)
  ctx.rotate(ang[k])
  stamp(ctx, `pipe ${mask} ${size}`, size, size, c => {
    for (const [width, color] of LAYERS) drawPipe(c, mask, size, width, color)
  })
  const filled = flowing && dist[k] >= 0 ? clamp(flowT - dist[k], 0, 1) : 0
  if (filled) drawPipe(ctx, mask, size, 0.14, WATER, filled)
  ctx.restore()
}

/** One layer of the pipe around (0, 0). `share`: how much of the way to the tile's edges its arms reach. */
function drawPipe(ctx: Ctx, mask: number, size: number, width: number, color: string, share = 1) {
  const reach = (share * size) / 2
  ctx.strokeStyle = ctx.fillStyle = color
  ctx.lineWidth = width * size
  ctx.lineCap = 'butt'
  ctx.beginPath()
  SIDES.forEach((side, d) => {
    if (!((mask >> d) & 1)) return
    ctx.moveTo(0, 0)
    ctx.lineTo(side.x * reach, side.y * reach)
  })
  ctx.stroke()
  const straight = mask === 5 || mask === 10
  if (!straight) disc(ctx, 0, 0, (width * size) / 2)
}

function drawPump(ctx: Ctx, { pump }: Level, { grid }: View) {
  const { size } = grid
  const { x, y } = centre(grid, pump)
  stamp(
    ctx,
    `pump ${size}`,
    size,
    size,
    c => {
      const r = 0.24 * size
      disc(c, 0, 0, r, upright(c, -r, r, '#ff6b5e', '#c0281c'))
      stroke(c, '#fff', 0.04 * size)
      centreText(c, `${0.22 * size}px system-ui, sans-serif`)
      c.fillText('💧', 0, 0.01 * size)
    },
    x,
    y,
  )
}

function drawDrain(ctx: Ctx, grid: Grid, k: number, { flowing, flowT, dist }: Game) {
  const { size } = grid
  const { x, y } = centre(grid, k)
  const wet = flowing && dist[k] >= 0 && flowT >= dist[k] + 1
  stamp(
    ctx,
    `drain ${wet} ${size}`,
    size,
    size,
    c => {
      disc(c, 0, 0, 0.2 * size, wet ? WATER : '#16222d')
      stroke(c, wet ? '#e2f5ff' : '#8296a6', 0.04 * size)
      c.strokeStyle = wet ? '#12618c' : '#8296a6'
      c.lineWidth = 0.035 * size
      c.beginPath()
      for (const row of [-1, 0, 1]) {
        c.moveTo(-0.12 * size, 0.07 * row * size)
        c.lineTo(0.12 * size, 0.07 * row * size)
      }
      c.stroke()
    },
    x,
    y,
  )
}

export function drawBar({ ctx, text }: Env, { level, timeLeft, flowing }: Game, lv: number, t: number) {
  fillBox(ctx, 20, 16, 760, 44, 12, 'rgba(3,10,17,0.65)')
  text(`Level ${lv + 1}`, 40, 38, 18, '#e8f6ff', 'left')
  const share = timeLeft / level.time
  fillBox(ctx, 150, 30, 330, 16, 8, 'rgba(255,255,255,0.12)')
  // Red and orange take turns three times a second.
  ctx.fillStyle = share > 0.3 ? '#3498db' : (3 * t) % 1 < 0.5 ? '#e74c3c' : '#f39c12'
  fillBox(ctx, 150, 30, Math.max(8, 330 * share), 16, 8)
  text(flowing ? 'Water flowing…' : `⏱ ${Math.ceil(timeLeft)}s`, 490, 38, 16, '#e8f6ff', 'left')
}
