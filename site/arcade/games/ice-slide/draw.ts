import type { Env } from '../../contract'
import {
  CRISP,
  type Ctx,
  disc,
  fillBox,
  line,
  makeCanvas,
  oval,
  type Picture,
  paste,
  polygon,
  roundLine,
  stops,
  stroke,
  upright,
  wash,
} from '../../kit/basics/draw'
import { apart, type Point } from '../../kit/basics/geometry'
import { centre, corner, fitGrid, type Grid } from '../../kit/basics/grid'
import { hash } from '../../kit/basics/random'
import { type Dir, DOWN, LEFT, RIGHT, UP } from '../../kit/play/steer'
import type { Game, Pond } from './rules'

const AREA = { x: 50, y: 90, w: 700, h: 430 }
/** How far the plate under the pond reaches beyond it. */
const RIM = 10
/** Cells a second. */
const SPEED = 13
/** Seconds for which the penguin is squashed after a stop. */
const SQUASH = 0.18
const ARROWS = new Map([
  [RIGHT, '➡️'],
  [LEFT, '⬅️'],
  [DOWN, '⬇️'],
  [UP, '⬆️'],
])

export type View = {
  t: number
  grid: Grid
  ground: Picture
  /** Where the penguin is drawn: on the way to its cell while it slides. */
  penguin: Point
  sliding?: Dir
  /** The way it looks, 1 or −1. */
  face: number
  /** From 1, at a stop, to 0. */
  squash: number
  hint?: Dir
}

export function makeView({ pond, at }: Game): View {
  const grid = fitGrid(pond.w, pond.h, AREA, 70)
  return { t: 0, grid, ground: paintGround(pond, grid), penguin: centre(grid, at), face: 1, squash: 0 }
}

/** Moves the penguin on; true in the step in which the penguin arrives. */
export function advance(view: View, { at }: Game, dt: number): boolean {
  view.t += dt
  view.squash = Math.max(0, view.squash - dt / SQUASH)
  if (!view.sliding) return false
  const { penguin, grid } = view
  const goal = centre(grid, at)
  const step = SPEED * grid.size * dt
  const left = apart(goal, penguin)
  if (left > step) {
    penguin.x += view.sliding.x * step
    penguin.y += view.sliding.y * step
    return false
  }
  stand(view, at)
  view.squash = 1
  return true
}

export function stand(view: View, at: number) {
  view.penguin = centre(view.grid, at)
  view.sliding = undefined
}

export function drawBackground({ ctx }: Env) {
  wash(ctx, '#0f2b46', '#081624')
}

export function drawPond({ ctx, text }: Env, { pond }: Game, view: View) {
  const { t, grid, ground, penguin, hint } = view
  paste(ctx, ground, grid.left - RIM, grid.top - RIM)
  drawFlag(ctx, centre(grid, pond.cells.indexOf('G')), grid.size, t)
  if (hint) {
    const reach = grid.size * (0.8 + 0.1 * Math.sin(8 * t))
    text(ARROWS.get(hint)!, penguin.x + hint.x * reach, penguin.y + hint.y * reach, 0.6 * grid.size)
  }
  drawPenguin(ctx, view)
}

export function drawBar({ ctx, text, W }: Env, { history, pond }: Game, level: string) {
  ctx.fillStyle = 'rgba(4,14,26,0.7)'
  ctx.fillRect(0, 0, W, 56)
  text(level, 24, 29, 20, '#dff6ff', 'left')
  const slides = history.length
  text(`Slides ${slides}   ·   Par ${pond.par}`, W / 2, 29, 20, slides > pond.par ? '#fab1a0' : '#fff')
}

/** Ice, rocks and snow never change: they are painted once. */
function paintGround(pond: Pond, grid: Grid): Picture {
  const { w, h, size, left, top } = grid
  return makeCanvas(
    w * size + 2 * RIM,
    h * size + 2 * RIM,
    ctx => {
      fillBox(ctx, 0, 0, w * size + 2 * RIM, h * size + 2 * RIM, 16, upright(ctx, 0, h * size, '#eaf8ff', '#a9cfe6'))
      ctx.translate(RIM - left, RIM - top)
      for (let k = 0; k < pond.cells.length; k++) paintIce(ctx, corner(grid, k), size, k)
      for (let k = 0; k < pond.cells.length; k++) {
        const at = centre(grid, k)
        if (pond.cells[k] === '#') paintRock(ctx, at, size, k)
        if (pond.cells[k] === '*') paintSnow(ctx, at, size)
      }
    },
    CRISP,
  )
}

function paintIce(ctx: Ctx, { x, y }: Point, size: number, k: number) {
  ctx.fillStyle = stops(ctx.createLinearGradient(x, y, x + size, y + size), { 0: '#c9ecfb', 1: '#93c9e8' })
  ctx.fillRect(x, y, size, size)
  ctx.strokeStyle = 'rgba(255,255,255,0.35)'
  ctx.lineWidth = 1
  ctx.strokeRect(x + 0.5, y + 0.5, size - 1, size - 1)
  // A glint of two strokes, in another place of every cell.
  const from = { x: x + size * (0.15 + 0.35 * hash(k)), y: y + size * (0.45 + 0.35 * hash(k + 50)) }
  ctx.lineCap = 'round'
  for (const [shift, length] of [
    [0, 0.24],
    [0.13, 0.12],
  ]) {
    const x = from.x + shift * size
    line(ctx, 'rgba(255,255,255,0.6)', 0.04 * size, x, from.y, x + length * size, from.y - length * size)
  }
}

/** An angular stone, a lit facet on it, that looks different in every cell. */
function paintRock(ctx: Ctx, { x, y }: Point, size: number, k: number) {
  const corners = Array.from({ length: 8 }, (_, i) => {
    const angle = ((i + 0.5 * hash(9 * k + i)) * Math.PI) / 4
    const reach = size * (0.38 + 0.08 * hash(31 * k + i))
    return { x: x + reach * Math.cos(angle), y: y + 0.92 * reach * Math.sin(angle) }
  })
  const outline = (scale: number, dx: number, dy: number) => {
    ctx.beginPath()
    for (const at of corners) ctx.lineTo(x + dx + (at.x - x) * scale, y + dy + (at.y - y) * scale)
    ctx.closePath()
  }
  oval(ctx, x + 0.04 * size, y + 0.3 * size, 0.44 * size, 0.18 * size, 'rgba(16,52,80,0.35)')
  outline(1, 0, 0)
  ctx.fillStyle = upright(ctx, y - 0.4 * size, y + 0.4 * size, '#8d9aa5', '#4d5963')
  ctx.fill()
  ctx.lineJoin = 'round'
  stroke(ctx, '#3d4851', 0.03 * size)
  outline(0.6, -0.06 * size, -0.1 * size)
  ctx.fillStyle = '#a9b5bf'
  ctx.fill()
}

function paintSnow(ctx: Ctx, { x, y }: Point, size: number) {
  const heap = [
    [-0.24, 0.12, 0.2],
    [0.24, 0.12, 0.2],
    [-0.12, -0.08, 0.22],
    [0.14, -0.06, 0.21],
    [0, 0.14, 0.26],
  ]
  const discs = (color: string, drop: number) => {
    ctx.fillStyle = color
    for (const [dx, dy, r] of heap) disc(ctx, x + dx * size, y + (dy + drop) * size, r * size)
  }
  discs('rgba(70,130,170,0.45)', 0.05)
  discs('#fff', 0)
  disc(ctx, x + 0.08 * size, y + 0.24 * size, 0.12 * size, 'rgba(150,200,230,0.35)')
}

function drawFlag(ctx: Ctx, { x, y }: Point, size: number, t: number) {
  const r = 0.4 * size * (1 + 0.06 * Math.sin(4 * t))
  disc(ctx, x, y, r, 'rgba(255,234,167,0.85)')
  stroke(ctx, '#f6c453', 0.04 * size)

  const pole = x - 0.12 * size
  const top = y - 0.42 * size
  roundLine(ctx, '#6b4a2b', 0.06 * size, pole, y + 0.26 * size, pole, top)
  const wave = 0.06 * size * Math.sin(6 * t)
  ctx.fillStyle = '#e74c3c'
  ctx.beginPath()
  ctx.moveTo(pole, top)
  ctx.quadraticCurveTo(pole + 0.2 * size, top - wave, pole + 0.42 * size, top + 0.15 * size + wave)
  ctx.quadraticCurveTo(pole + 0.2 * size, top + 0.24 * size - wave, pole, top + 0.3 * size)
  ctx.fill()
}

/** Painted for cells of 48 pixels, looking right. */
function drawPenguin(ctx: Ctx, { penguin, grid, face, squash, sliding, t }: View) {
  const scale = grid.size / 48
  ctx.save()
  ctx.translate(penguin.x, penguin.y)
  ctx.scale(scale * face, scale)
  oval(ctx, 0, 19, 14, 4, 'rgba(16,52,80,0.35)')
  // The feet stay on the ice while the body leans into a slide, gives at a stop and breathes at rest.
  const give = sliding ? 0 : 0.16 * squash + 0.015 * Math.sin(3 * t)
  ctx.translate(0, 19)
  ctx.rotate(sliding?.x ? -0.22 : 0)
  ctx.scale(1 + give, 1 - give)
  ctx.translate(0, -19)

  oval(ctx, -5, 18, 5.5, 2.6, '#f39c12')
  oval(ctx, 6, 18, 5.5, 2.6, '#f39c12')
  oval(ctx, -12, 3, 3.6, 10, '#1b2733', sliding ? 0.9 : 0.3)
  oval(ctx, 0, 0, 13.5, 19, '#22313f')
  oval(ctx, 3, 5, 9, 12.5, '#fff')
  oval(ctx, 5, -8.5, 5.5, 5, '#fff')
  oval(ctx, 6, -9, 1.9, 2.3, '#1b2733')
  oval(ctx, 6.6, -9.8, 0.7, 0.7, '#fff')
  polygon(ctx, '#f39c12', 10, -8, 18, -5, 10, -3)
  fillBox(ctx, -12.5, -3, 25, 4.6, 2.3, '#e74c3c')
  fillBox(ctx, -11, 0, 5, 10, 2)
  oval(ctx, 11.5, 5, 3, 8.5, '#22313f', sliding ? -0.9 : -0.25)
  ctx.restore()
}
