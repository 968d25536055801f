/** The ground: grass, asphalt, kerbs and skid marks, painted once a race. */
import type { Helpers } from '../../../contract'
import { type Ctx, disc, makeCanvas, type Picture, paste, stops } from '../../../kit/basics/draw'
import type { Point } from '../../../kit/basics/geometry'
import { TAU } from '../../../kit/basics/number'
import { stamp } from '../../../kit/paint/stamp'
import type { Kart } from '../karts'
import { TRACKS, type Track, TW } from '../tracks'

/** The track from one sample of the centre line to the next, kerbs and all, is no farther than this from the first. */
const EDGE = TW / 2 + 60
/** Side of a square of the ground's checker. */
const SQUARE = 80
/** Side of a tile: an even number of squares. */
const TILE = 2 * SQUARE
const NEON = 2
const TREE_COLORS = [
  ['#8ae07a', '#1e6a2a'],
  ['#c8e07a', '#5a8a2a'],
  ['#7af0ff', '#1a4a8a'],
]

/**
 * Tiles by column and row, painted when they come into view. One picture of a whole track slows every frame down on a
 * dense screen, and would be copied whole after each skid mark.
 */
export type Ground = { path: Track['path']; trackI: number; tiles: Map<string, Picture>; country: Picture }
export type Tree = Point & { r: number }

export function makeGround({ path }: Track, trackI: number): Ground {
  return { path, trackI, tiles: new Map(), country: makeTile(0, 0, ctx => paintChecker(ctx, trackI, 0, 0)) }
}

/** A pixel wider and higher than its place: no gap shows while the view shakes. */
const makeTile = (x: number, y: number, paint: (ctx: Ctx) => void) =>
  makeCanvas(TILE + 1, TILE + 1, ctx => {
    ctx.translate(-x, -y)
    paint(ctx)
  })

/** Tiles without track share one picture; `own` gives a tile its own, to leave a skid mark on. */
function tileAt({ path, trackI, tiles, country }: Ground, column: number, row: number, own = false): Picture {
  const key = `${column} ${row}`
  const known = tiles.get(key)
  if (known && !(own && known === country)) return known
  const [x, y] = [TILE * column, TILE * row]
  const near = (at: number, from: number) => at > from - EDGE && at < from + TILE + EDGE
  const tile =
    own || path.some(sample => near(sample.x, x) && near(sample.y, y))
      ? makeTile(x, y, ctx => {
          paintChecker(ctx, trackI, x, y)
          paintTrack(ctx, path, trackI)
        })
      : country
  tiles.set(key, tile)
  return tile
}

/** The tiles that an area of the world touches. */
function tilesIn(x: number, y: number, w: number, h: number): { column: number; row: number }[] {
  const [left, top] = [Math.floor(x / TILE), Math.floor(y / TILE)]
  const columns = Math.ceil((x + w) / TILE) - left
  const rows = Math.ceil((y + h) / TILE) - top
  return Array.from({ length: columns * rows }, (_, i) => ({
    column: left + (i % columns),
    row: top + Math.floor(i / columns),
  }))
}

function paintTrack(ctx: Ctx, path: Track['path'], trackI: number) {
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

/** The grass of the tile at (x, y). */
function paintChecker(ctx: Ctx, trackI: number, x: number, y: number) {
  const [light, dark] = TRACKS[trackI].grass
  for (let row = 0; SQUARE * row <= TILE; row++) {
    for (let column = 0; SQUARE * column <= TILE; column++) {
      ctx.fillStyle = (row + column) % 2 ? light : dark
      ctx.fillRect(x + SQUARE * column, y + SQUARE * row, SQUARE, SQUARE)
    }
  }
}

/** `dx` and `dy` shift the world onto the canvas. Reaches a little beyond it: the view may shake. */
export function drawGround(ctx: Ctx, ground: Ground, dx: number, dy: number) {
  for (const { column, row } of tilesIn(-dx - 10, -dy - 10, 820, 620)) {
    paste(ctx, tileAt(ground, column, row), TILE * column + dx, TILE * row + dy)
  }
}

/** Rubber that stays for the race: where the rear wheels slid within the last `dt` seconds. */
export function skid(ground: Ground, { x, y, a, vx, vy, drift }: Kart, dt: number) {
  const heading = a + 0.25 * drift
  const reach = 20 + Math.hypot(vx, vy) * dt
  for (const { column, row } of tilesIn(x - reach, y - reach, 2 * reach, 2 * reach)) {
    const { ctx } = tileAt(ground, column, row, true)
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
}

/** Scattered over the country, clear of the track. */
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
