/** The ground: asphalt, kerbs and skid marks on a picture of their own, painted once a race. */
import type { Helpers } from '../../../contract'
import { type Ctx, disc, makeCanvas, type Picture, paste, stops } from '../../../kit/basics/draw'
import type { Point } from '../../../kit/basics/geometry'
import { TAU, wrap } from '../../../kit/basics/number'
import { stamp } from '../../../kit/paint/stamp'
import type { Kart } from '../karts'
import { TRACKS, type Track, TW } from '../tracks'

/** Room around the centre line for half the track and its kerb. */
const EDGE = TW / 2 + 12
/** Side of a square of the ground's checker. */
const SQUARE = 80
const NEON = 2
const TREE_COLORS = [
  ['#8ae07a', '#1e6a2a'],
  ['#c8e07a', '#5a8a2a'],
  ['#7af0ff', '#1a4a8a'],
]

/** `x` and `y` are the world's point in its top left corner. */
export type TrackPicture = Point & { canvas: Picture; ground: Picture }
export type Tree = Point & { r: number }

export function paintTrack({ path }: Track, trackI: number): TrackPicture {
  const xs = path.map(({ x }) => x)
  const ys = path.map(({ y }) => y)
  const x = Math.floor(Math.min(...xs) - EDGE)
  const y = Math.floor(Math.min(...ys) - EDGE)
  const canvas = makeCanvas(Math.max(...xs) + EDGE - x, Math.max(...ys) + EDGE - y)
  const ctx = canvas.ctx
  ctx.translate(-x, -y)
  ctx.lineCap = ctx.lineJoin = 'round'
  ctx.beginPath()
  for (const sample of path) ctx.lineTo(sample.x, sample.y)
  ctx.closePath()
  const stroke = (width: number, color: string, dash: number[] = []) => {
    ctx.setLineDash(dash)
    ctx.lineWidth = width
    ctx.strokeStyle = color
    ctx.stroke()
  }
  stroke(TW + 18, '#d23a3a')
  ctx.lineCap = 'butt'
  stroke(TW + 18, '#fff', [24, 24])
  ctx.lineCap = 'round'
  stroke(TW, trackI === NEON ? '#3a3a52' : '#5a5a62')
  stroke(4, trackI === NEON ? '#ff5ad1' : 'rgba(255,255,255,0.5)', [30, 30])
  paintStart(ctx, path[0])
  return { x, y, canvas, ground: paintGround(TRACKS[trackI].grass) }
}

function paintStart(ctx: Ctx, { x, y, dx, dy }: Track['path'][0]) {
  ctx.save()
  ctx.translate(x, y)
  ctx.rotate(Math.atan2(dy, dx))
  for (let across = 0; across < 16; across++) {
    for (let deep = 0; deep < 2; deep++) {
      ctx.fillStyle = (across + deep) % 2 ? '#111' : '#fff'
      ctx.fillRect(10 * deep - 10, 10 * across - 80, 10, 10)
    }
  }
  ctx.restore()
}

/** A checker, two squares larger than the canvas, so that it can follow the camera. */
function paintGround([light, dark]: [string, string]): Picture {
  const canvas = makeCanvas(800 + 2 * SQUARE, 600 + 2 * SQUARE)
  const ctx = canvas.ctx
  ctx.fillStyle = light
  ctx.fillRect(0, 0, canvas.w, canvas.h)
  ctx.fillStyle = dark
  for (let row = 0; SQUARE * row < canvas.h; row++) {
    for (let col = row % 2; SQUARE * col < canvas.w; col += 2) {
      ctx.fillRect(SQUARE * col, SQUARE * row, SQUARE, SQUARE)
    }
  }
  return canvas
}

/** `dx` and `dy` shift the world onto the canvas. */
export function drawTrack(ctx: Ctx, { x, y, canvas, ground }: TrackPicture, dx: number, dy: number) {
  paste(ctx, ground, wrap(dx, 2 * SQUARE) - 2 * SQUARE, wrap(dy, 2 * SQUARE) - 2 * SQUARE)
  paste(ctx, canvas, x + dx, y + dy)
}

/** Rubber that stays for the race: where the rear wheels slid within the last `dt` seconds. */
export function skid({ canvas }: TrackPicture, { x, y, a, vx, vy, drift }: Kart, dt: number) {
  const ctx = canvas.ctx
  const heading = a + 0.25 * drift
  ctx.strokeStyle = 'rgba(15,15,20,0.3)'
  ctx.lineCap = 'butt'
  ctx.lineWidth = 4
  ctx.setLineDash([])
  ctx.beginPath()
  for (const side of [-10, 10]) {
    const wheelX = x - 11 * Math.cos(heading) - side * Math.sin(heading)
    const wheelY = y - 11 * Math.sin(heading) + side * Math.cos(heading)
    ctx.moveTo(wheelX, wheelY)
    ctx.lineTo(wheelX - vx * dt, wheelY - vy * dt)
  }
  ctx.stroke()
}

/** Scattered wherever nobody drives. */
export function makeTrees({ path }: Track, rand: Helpers['rand']): Tree[] {
  const trees = Array.from({ length: 140 }, () => ({ x: rand(-300, 2900), y: rand(-200, 2000), r: rand(16, 30) }))
  return trees.filter(tree => path.every(({ x, y }) => Math.hypot(x - tree.x, y - tree.y) > TW / 2 + 50))
}

/** Within the view and 40 pixels around it. */
export function drawTrees(ctx: Ctx, trees: Tree[], trackI: number, dx: number, dy: number) {
  for (const { x, y, r } of trees) {
    if (x + dx < -40 || x + dx > 840 || y + dy < -40 || y + dy > 640) continue
    ctx.save()
    ctx.translate(x + dx, y + dy)
    ctx.scale(r / 30, r / 30)
    stamp(ctx, `tree ${trackI}`, 90, 90, own => paintTree(own, trackI))
    ctx.restore()
  }
}

function paintTree(ctx: Ctx, trackI: number) {
  const [light, dark] = TREE_COLORS[trackI]
  disc(ctx, 8, 10, 30, 'rgba(0,0,0,0.28)')
  ctx.fillStyle = stops(ctx.createRadialGradient(-9, -10, 3, 0, 0, 31), { 0: light, 1: dark })
  ctx.beginPath()
  for (let i = 0; i < 9; i++) {
    const angle = (i * TAU) / 9
    ctx.moveTo(0, 0)
    ctx.arc(21 * Math.cos(angle), 21 * Math.sin(angle), 9, 0, TAU)
  }
  ctx.arc(0, 0, 23, 0, TAU)
  ctx.fill()
  ctx.fillStyle = 'rgba(255,255,255,0.16)'
  for (const [x, y, r] of [
    [-10, -11, 8],
    [6, -14, 5],
    [-14, 4, 4],
  ])
    disc(ctx, x, y, r)
}
