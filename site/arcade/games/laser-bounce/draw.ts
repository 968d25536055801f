import type { Env } from '../../contract'
import {
  boxPath,
  CRISP,
  type Ctx,
  disc,
  fillBox,
  makeCanvas,
  type Picture,
  paste,
  polygon,
  stroke,
  upright,
  wash,
} from '../../kit/basics/draw'
import type { Point } from '../../kit/basics/geometry'
import { centre, corner, fitGrid, type Grid } from '../../kit/basics/grid'
import { glow } from '../../kit/paint/light'
import type { Beam, Board, Game, Mirror } from './rules'

export const RED = '#ff4757'
export const PINK = '#ff6b81'
export const GREEN = '#7bed9f'

const AREA = { x: 40, y: 90, w: 600, h: 430 }
/** How far the plate under the board reaches beyond it. */
const RIM = 8
/** Pixels between the sparks on the beam, and their speed in pixels a second. */
const SPARKS = 90
const RUSH = 260

/** Edge, body and light of a mirror. */
const PLACED = ['#1c4f86', '#4aa8ff', '#e3f3ff']
const FIXED = ['#3b4149', '#8f98a3', '#cfd6dd']

export type View = {
  t: number
  grid: Grid
  ground: Picture
  /** The cell chosen with the keys or the last tap. */
  cursor: number
}

export function makeView(board: Board): View {
  const grid = fitGrid(board.w, board.h, AREA, 76)
  return { t: 0, grid, ground: paintGround(board, grid), cursor: 0 }
}

export function drawBackground({ ctx }: Env) {
  wash(ctx, '#1b1320', '#0a070c')
}

export function drawBoard(ctx: Ctx, { board, beam, place }: Game, { t, grid, ground, cursor }: View, playing: boolean) {
  const { size, left, top } = grid
  paste(ctx, ground, left - RIM, top - RIM)
  if (playing) {
    const { x, y } = corner(grid, cursor)
    boxPath(ctx, x + 2, y + 2, size - 4, size - 4, 6)
    stroke(ctx, 'rgba(255,255,255,0.55)', 2)
  }
  drawBeam(ctx, beam, grid, t)
  for (const [k, mirror] of place) drawMirror(ctx, centre(grid, k), size, mirror)
  for (const k of board.crystals) drawCrystal(ctx, centre(grid, k), size, t, beam.hit.has(k))
  drawLaser(ctx, board, centre(grid, board.laser), size)
}

export function drawSide({ ctx, text }: Env, { board, beam, place }: Game, level: number) {
  text(`Level ${level + 1}`, 720, 110, 24, PINK)
  text('Mirrors', 720, 160, 16, '#d8c3cc')
  const left = 720 - 18 * (Math.min(3, board.mirrors) - 1)
  for (let i = 0; i < board.mirrors; i++) {
    ctx.globalAlpha = i < board.mirrors - place.size ? 1 : 0.2
    drawMirror(ctx, { x: left + 36 * (i % 3), y: 194 + 36 * Math.floor(i / 3) }, 36, '/')
  }
  ctx.globalAlpha = 1
  text(`Crystals ${beam.hit.size}/${board.crystals.length}`, 720, 280, 16, GREEN)
}

/** Everything that can't move is painted once. */
function paintGround({ w, h, cells }: Board, grid: Grid): Picture {
  const { size, left, top } = grid
  return makeCanvas(
    w * size + 2 * RIM,
    h * size + 2 * RIM,
    ctx => {
      fillBox(ctx, 0, 0, w * size + 2 * RIM, h * size + 2 * RIM, 12, '#000')
      ctx.translate(RIM - left, RIM - top)
      for (let k = 0; k < cells.length; k++) {
        const at = corner(grid, k)
        ctx.fillStyle = ((k % w) + Math.floor(k / w)) % 2 ? '#211a28' : '#1a141f'
        ctx.fillRect(at.x, at.y, size, size)
        const cell = cells[k]
        if (cell === '#') paintWall(ctx, at, size)
        else if (cell === 'x') paintGlass(ctx, at, size)
        else if (cell === '/' || cell === '\\') drawMirror(ctx, centre(grid, k), size, cell, true)
      }
    },
    CRISP,
  )
}

function paintWall(ctx: Ctx, { x, y }: Point, size: number) {
  fillBox(ctx, x + 1, y + 1, size - 2, size - 2, 5, '#2f353c')
  fillBox(ctx, x + 1, y + 1, size - 2, size - 6, 5, upright(ctx, y, y + size, '#77818c', '#535c66'))
  // A groove: dark, with light on its lower edge.
  const inset = 0.2 * size
  for (const [color, drop] of [
    ['rgba(255,255,255,0.22)', 1.5],
    ['#3f474f', 0],
  ] as const) {
    boxPath(ctx, x + inset, y + inset - 2 + drop, size - 2 * inset, size - 2 * inset, 4)
    stroke(ctx, color, 2)
  }
}

function paintGlass(ctx: Ctx, { x, y }: Point, size: number) {
  fillBox(ctx, x + 3, y + 3, size - 6, size - 6, 5, 'rgba(116,185,255,0.14)')
  stroke(ctx, 'rgba(160,210,255,0.35)', 1.5)
  const crack = [
    [0.22, 0.2, 0.42, 0.4, 0.36, 0.55, 0.6, 0.8],
    [0.42, 0.4, 0.64, 0.34, 0.78, 0.46],
  ]
  ctx.beginPath()
  for (const line of crack) {
    ctx.moveTo(x + line[0] * size, y + line[1] * size)
    for (let i = 2; i < line.length; i += 2) ctx.lineTo(x + line[i] * size, y + line[i + 1] * size)
  }
  stroke(ctx, 'rgba(200,230,255,0.4)', 1)
}

function drawMirror(ctx: Ctx, { x, y }: Point, size: number, mirror: Mirror, fixed = false) {
  const [edge, body, light] = fixed ? FIXED : PLACED
  const reach = 0.33 * size
  const rise = mirror === '/' ? -reach : reach
  ctx.lineCap = 'round'
  ctx.beginPath()
  ctx.moveTo(x - reach, y - rise)
  ctx.lineTo(x + reach, y + rise)
  for (const [color, width] of [
    [edge, 0.19],
    [body, 0.13],
    [light, 0.04],
  ] as const) {
    stroke(ctx, color, width * size)
  }
  if (!fixed) return
  for (const end of [-1, 1]) {
    disc(ctx, x + end * reach, y + end * rise, 0.075 * size, edge)
    disc(ctx, x + end * reach, y + end * rise, 0.035 * size, light)
  }
}

function drawBeam(ctx: Ctx, { path }: Beam, { size, left, top }: Grid, t: number) {
  const points = path.map(({ x, y }) => ({ x: left + (x + 0.5) * size, y: top + (y + 0.5) * size }))
  ctx.lineCap = ctx.lineJoin = 'round'
  ctx.beginPath()
  for (const { x, y } of points) ctx.lineTo(x, y)
  for (const [color, width] of [
    ['rgba(255,71,87,0.25)', 10],
    [RED, 5],
    ['#ffe3e6', 2],
  ] as const) {
    stroke(ctx, color, width)
  }
  const end = points.at(-1)!
  glow(ctx, end.x, end.y, 16, RED)

  ctx.fillStyle = '#fff'
  let next = (RUSH * t) % SPARKS
  for (let i = 1; i < points.length; i++) {
    const [a, b] = [points[i - 1], points[i]]
    const length = Math.abs(b.x - a.x) + Math.abs(b.y - a.y)
    for (; next < length; next += SPARKS) {
      disc(ctx, a.x + ((b.x - a.x) * next) / length, a.y + ((b.y - a.y) * next) / length, 3)
    }
    next -= length
  }
}

/** Four facets around the middle. */
function drawCrystal(ctx: Ctx, { x, y }: Point, size: number, t: number, lit: boolean) {
  const r = size * (0.3 + (lit ? 0.03 * Math.sin(6 * t) : 0))
  if (lit) glow(ctx, x, y, 2.2 * r, GREEN)
  const facet = (color: string, dx: number, dy: number) => {
    polygon(ctx, color, x, y, x + dx, y, x, y + dy)
  }
  polygon(ctx, lit ? GREEN : '#57606f', x, y - r, x + r, y, x, y + r, x - r, y)
  facet('rgba(255,255,255,0.4)', -r, -r)
  facet('rgba(255,255,255,0.18)', r, -r)
  facet('rgba(0,0,0,0.22)', r, r)
}

function drawLaser(ctx: Ctx, { fires }: Board, { x, y }: Point, size: number) {
  const half = 0.36 * size
  fillBox(ctx, x - half, y - half, 2 * half, 2 * half, 8, '#2a1d25')
  stroke(ctx, RED, 3)
  const mouth = { x: x + 0.22 * size * fires.x, y: y + 0.22 * size * fires.y }
  glow(ctx, mouth.x, mouth.y, 0.28 * size, RED)
  disc(ctx, mouth.x, mouth.y, 0.1 * size, RED)
}
