import type { Env } from '../../contract'
import {
  boxPath,
  type Ctx,
  centreText,
  disc,
  fillBox,
  line,
  pastePart,
  ring,
  shadowed,
  stops,
  stroke,
  upright,
} from '../../kit/basics/draw'
import { lerp } from '../../kit/basics/ease'
import { inside, type Point } from '../../kit/basics/geometry'
import { clamp, TAU, wrap } from '../../kit/basics/number'
import { hash } from '../../kit/basics/random'
import { glow } from '../../kit/paint/light'
import { drawLoupe } from '../../kit/paint/loupe'
import { stamp } from '../../kit/paint/stamp'
import { GOLD, GREEN, RED } from '../../kit/table/colors'
import type { Ui } from '../../kit/table/panel'
import { MEDIUM_NAMES } from '../../kit/table/strengths'
import {
  afloat,
  fits,
  HIT,
  isSunk,
  MISS,
  NAMES,
  nextShip,
  type Ship,
  SIZE,
  SIZES,
  type Side,
  SUNK,
  span,
} from './rules'

const CELL = 34
const WIDTH = SIZE * CELL
/** Room beside and above a grid for its letters and numbers. */
const EDGE = 24
/** How far beside a grid a finger still means it. */
const SLIP = 18
/** Pixels after which the waves repeat. */
const WAVE = 68

const square = (x: number) => ({ x, y: 128, w: WIDTH, h: WIDTH })
export const MINE = square(40)
export const THEIRS = square(420)
export type Grid = typeof MINE

export const DIFF = { x: 250, y: 8, w: 300, h: 40 }
export const NEW = { x: 698, y: 8, w: 92, h: 40 }
export const RANDOM = { x: 40, y: 540, w: 130, h: 46 }
export const ROTATE = { x: 180, y: 540, w: 130, h: 46 }
export const CLEAR = { x: 320, y: 540, w: 110, h: 46 }
export const START = { x: 600, y: 540, w: 160, h: 46 }

export const FLIGHT_TIME = 0.5
const ARC = 160
const SPLASH_TIME = 1

const SOFT = '#dfe9f5'
const DIM = '#9db4cc'

export type Shell = { from: Point; to: Point; t: number }
export type Fleet = {
  side: Side
  /** When each cell was fired at, on the game's clock. */
  shotT: number[]
}
export type View = {
  phase: 'place' | 'battle' | 'end'
  mine: Fleet
  theirs: Fleet
  /** The next ship lies along a row. */
  horiz: boolean
  /** The grid on which a finger lies that acts when it lifts. */
  touched: Grid | undefined
  /** May the player fire? */
  ready: boolean
  shell: Shell | undefined
  diff: number
  myShots: number
  myHits: number
  record: string
  message: string | undefined
  clock: number
}

/** The cell of the grid under the pointer, or −1. */
export function cellUnder(grid: Grid, x: number, y: number): number {
  if (!inside(grid, x, y)) return -1
  const at = (offset: number) => Math.min(SIZE - 1, Math.floor(offset / CELL))
  return at(y - grid.y) * SIZE + at(x - grid.x)
}

/** A finger that came down a little beside the grid means its outermost cells. */
export function nudge({ x, y, w, h }: Grid, px: number, py: number): Point {
  const near = inside({ x: x - SLIP, y: y - SLIP, w: w + 2 * SLIP, h: h + 2 * SLIP }, px, py)
  return near ? { x: clamp(px, x, x + w), y: clamp(py, y, y + h) } : { x: px, y: py }
}

export const middle = (grid: Grid, cell: number): Point => ({
  x: grid.x + ((cell % SIZE) + 0.5) * CELL,
  y: grid.y + (Math.floor(cell / SIZE) + 0.5) * CELL,
})

/** The gun that fires from behind this grid. */
export const muzzle = (grid: Grid): Point => ({ x: grid.x + WIDTH / 2, y: grid.y + WIDTH + 10 })

export const accuracy = (shots: number, hits: number) => Math.round((100 * hits) / Math.max(1, shots))

// The sea

function drawSea({ W, H }: Env, ui: Ui) {
  ui.blit('sea', 0, 0, W, H, c => {
    c.fillStyle = stops(c.createRadialGradient(W / 2, 260, 60, W / 2, 300, 560), { 0: '#1b4766', 1: '#071826' })
    c.fillRect(0, 0, W, H)
    for (const grid of [MINE, THEIRS]) paintGrid(c, grid)
  })
}

function paintGrid(ctx: Ctx, { x, y }: Grid) {
  shadowed(ctx, 18, 5, 0.6, () => {
    fillBox(ctx, x - 5, y - 5, WIDTH + 10, WIDTH + 10, 7, '#0b2f4c')
  })
  boxPath(ctx, x - 5, y - 5, WIDTH + 10, WIDTH + 10, 7)
  stroke(ctx, 'rgba(160,210,245,0.5)', 1.5)
  ctx.fillStyle = stops(ctx.createLinearGradient(x, y, x + 0.4 * WIDTH, y + WIDTH), {
    0: '#2b83b5',
    0.55: '#1c6596',
    1: '#124a74',
  })
  ctx.fillRect(x, y, WIDTH, WIDTH)

  ctx.strokeStyle = 'rgba(190,228,255,0.26)'
  ctx.lineWidth = 1
  ctx.beginPath()
  for (let i = 0; i <= SIZE; i++) {
    ctx.moveTo(x + i * CELL, y)
    ctx.lineTo(x + i * CELL, y + WIDTH)
    ctx.moveTo(x, y + i * CELL)
    ctx.lineTo(x + WIDTH, y + i * CELL)
  }
  ctx.stroke()
  ctx.fillStyle = '#b5d3ea'
  centreText(ctx, 'bold 12px system-ui, sans-serif')
  for (let i = 0; i < SIZE; i++) {
    ctx.fillText('ABCDEFGHIJ'[i], x + (i + 0.5) * CELL, y - EDGE / 2 - 2)
    ctx.fillText(String(i + 1), x - EDGE / 2 - 3, y + (i + 0.5) * CELL)
  }
}

/** Two sheets of ripples that pass each other. */
function drawWaves(ctx: Ctx, ui: Ui, { x, y }: Grid, clock: number) {
  const ripples = ui.cached('ripples', WIDTH + WAVE, WIDTH, c => {
    c.lineWidth = 1.6
    c.lineCap = 'round'
    for (let row = 0; row < 17; row++) {
      // Each ripple comes again after a wave, so that the sheet can start anew there.
      for (let left = -WAVE * hash(row); left < WIDTH + WAVE; left += WAVE) {
        c.strokeStyle = `rgba(205,238,255,${0.08 + 0.14 * hash(row + 40)})`
        const length = 18 + 26 * hash(row + 80)
        const top = 10 + 20 * row
        c.beginPath()
        c.moveTo(left, top)
        c.quadraticCurveTo(left + length / 4, top - 5, left + length / 2, top)
        c.quadraticCurveTo(left + (3 * length) / 4, top + 5, left + length, top)
        c.stroke()
      }
    }
  })
  const shift = (speed: number) => wrap(clock * speed, WAVE)
  pastePart(ctx, ripples, shift(9), 0, WIDTH, WIDTH, x, y, WIDTH, WIDTH)
  pastePart(ctx, ripples, shift(-6), 0, WIDTH, WIDTH - 10, x, y + 10, WIDTH, WIDTH - 10)
}

// Ships

/** Its bow points to the right or down. */
function drawShip(ctx: Ctx, grid: Grid, { cells, hz }: Ship, sunk: boolean) {
  const from = middle(grid, cells[0])
  const to = middle(grid, cells.at(-1)!)
  const length = cells.length * CELL
  ctx.save()
  ctx.translate((from.x + to.x) / 2, (from.y + to.y) / 2)
  if (!hz) ctx.rotate(TAU / 4)
  stamp(ctx, `ship ${cells.length} ${sunk}`, length + 8, CELL + 4, c => paintShip(c, cells.length, sunk))
  ctx.restore()
}

function hullPath(ctx: Ctx, half: number, beam: number) {
  ctx.beginPath()
  ctx.moveTo(-half + 7, -beam)
  ctx.lineTo(half - 26, -beam)
  ctx.quadraticCurveTo(half - 10, -beam * 0.8, half, 0)
  ctx.quadraticCurveTo(half - 10, beam * 0.8, half - 26, beam)
  ctx.lineTo(-half + 7, beam)
  ctx.quadraticCurveTo(-half, beam, -half, 0)
  ctx.quadraticCurveTo(-half, -beam, -half + 7, -beam)
  ctx.closePath()
}

function paintShip(ctx: Ctx, cells: number, sunk: boolean) {
  const half = (cells * CELL) / 2 - 3
  hullPath(ctx, half + 2, 14)
  ctx.fillStyle = 'rgba(215,242,255,0.28)'
  ctx.fill()
  ctx.save()
  ctx.translate(1, 3)
  hullPath(ctx, half, 11.5)
  ctx.fillStyle = 'rgba(0,16,32,0.5)'
  ctx.fill()
  ctx.restore()

  hullPath(ctx, half, 11.5)
  ctx.fillStyle = upright(ctx, -12, 12, '#a9b4bf', '#56616d')
  ctx.fill()
  stroke(ctx, '#303a45', 1.4)
  hullPath(ctx, half - 5, 7.5)
  ctx.fillStyle = upright(ctx, -8, 8, '#98a3ae', '#78838f')
  ctx.fill()
  stroke(ctx, 'rgba(30,40,50,0.35)', 0.8)

  const bridge = Math.floor(cells / 2)
  for (let i = 0; i < cells; i++) {
    ctx.save()
    ctx.translate((i + 0.5 - cells / 2) * CELL, 0)
    // The hull is narrow at the bow.
    if (i === cells - 1) ctx.transform(0.75, 0, 0, 0.75, -3, 0)
    if (i === bridge) paintBridge(ctx)
    else paintTurret(ctx)
    ctx.restore()
  }
  if (!sunk) return
  ctx.globalCompositeOperation = 'source-atop'
  ctx.fillStyle = 'rgba(105,12,8,0.52)'
  ctx.fillRect(-half - 9, -20, 2 * half + 18, 40)
}

function paintBridge(ctx: Ctx) {
  fillBox(ctx, -11, -5.5, 24, 14, 3, 'rgba(0,0,0,0.3)')
  fillBox(ctx, -12, -7, 24, 14, 3, upright(ctx, -7, 7, '#d8dfe6', '#97a2ae'))
  stroke(ctx, '#424d59', 1)
  fillBox(ctx, 6.5, -5, 3, 10, 1, '#1f3346')
  disc(ctx, -5, 0, 4, '#4a5561')
  disc(ctx, -5, 0, 2.4, '#171c22')
  line(ctx, '#d04a3a', 1.6, 2, -5, 2, 5)
}

function paintTurret(ctx: Ctx) {
  line(ctx, '#2f3944', 3.4, 2, 0, 14, 0)
  stroke(ctx, '#8a95a1', 1.4)
  disc(ctx, 0.8, 1.6, 6.2, 'rgba(0,0,0,0.3)')
  disc(ctx, 0, 0, 6, upright(ctx, -6, 6, '#c6ced7', '#6f7a86'))
  stroke(ctx, '#37424d', 1)
}

// Shots

function drawShots(ctx: Ctx, grid: Grid, { side, shotT }: Fleet, clock: number) {
  for (const [cell, code] of side.shots.entries()) {
    const { x, y } = middle(grid, cell)
    if (code === MISS) drawMiss(ctx, x, y, (clock - shotT[cell]) / SPLASH_TIME)
    if (code !== HIT && code !== SUNK) continue
    ctx.fillStyle = code === HIT ? 'rgba(255,140,30,0.38)' : 'rgba(130,10,8,0.3)'
    ctx.fillRect(x - CELL / 2 + 1, y - CELL / 2 + 1, CELL - 2, CELL - 2)
  }
  // Smoke rises over the cells above.
  for (const [cell, code] of side.shots.entries()) {
    if (code === HIT || code === SUNK) drawFire(ctx, middle(grid, cell), cell, clock)
  }
}

function drawMiss(ctx: Ctx, x: number, y: number, age: number) {
  disc(ctx, x, y + 1.5, 5, 'rgba(0,20,40,0.35)')
  disc(ctx, x, y, 4.2, '#f2f9ff')
  if (age < 1) ring(ctx, { x, y }, 5 + 15 * age, `rgba(235,248,255,${0.9 * (1 - age)})`, 3 - 2.5 * age)
}

function drawFire(ctx: Ctx, { x, y }: Point, cell: number, clock: number) {
  const own = hash(cell)
  const flicker = Math.sin(11 * clock + 40 * own) * 0.5 + Math.sin(17 * clock + 90 * own) * 0.5
  const puff = (0.55 * clock + own) % 1
  ctx.globalAlpha = 0.95 * (1 - puff)
  glow(ctx, x + 5 * Math.sin(3 * puff + 6 * own), y - 6 - 22 * puff, 7 + 9 * puff, '#565d66')
  ctx.globalAlpha = 1
  glow(ctx, x, y, 17 + 2.5 * flicker, '#ff6a1a')
  ctx.save()
  ctx.translate(x, y + 8)
  ctx.scale(1 + 0.06 * flicker, 1 + 0.16 * flicker)
  stamp(ctx, 'flame', 24, 32, paintFlame, 0, -9)
  ctx.restore()
}

function paintFlame(ctx: Ctx) {
  for (const [size, color] of [
    [1, '#ff5a14'],
    [0.7, '#ffa820'],
    [0.4, '#fff2a8'],
  ] as const) {
    ctx.save()
    ctx.translate(0, 9)
    ctx.scale(size, size)
    ctx.fillStyle = color
    ctx.beginPath()
    ctx.moveTo(0, 0)
    ctx.bezierCurveTo(-10, 0, -8, -10, -4, -13)
    ctx.quadraticCurveTo(-3.5, -9, -1.5, -9)
    ctx.quadraticCurveTo(-3, -16, 2, -21)
    ctx.bezierCurveTo(1.5, -14, 8, -12, 7.5, -5)
    ctx.quadraticCurveTo(6.5, 0, 0, 0)
    ctx.fill()
    ctx.restore()
  }
}

function drawShell(ctx: Ctx, { from, to, t }: Shell) {
  const at = (k: number) => ({ x: lerp(from.x, to.x, k), y: lerp(from.y, to.y, k) - ARC * Math.sin(Math.PI * k) })
  for (let i = 8; i > 0; i--) {
    const k = t - 0.028 * i
    if (k < 0) continue
    disc(ctx, at(k).x, at(k).y, 6 - 0.5 * i, `rgba(255,${230 - 14 * i},${170 - 18 * i},${0.5 - 0.05 * i})`)
  }
  const { x, y } = at(t)
  glow(ctx, x, y, 15, '#ffc060')
  disc(ctx, x, y, 5.5, '#22262c')
  disc(ctx, x - 1.6, y - 1.8, 1.8, '#aeb8c4')
}

// The table

export function drawTable(env: Env, ui: Ui, view: View) {
  const { ctx, text } = env
  const { phase, diff, shell, message, touched } = view
  drawSea(env, ui)
  text('⚓ Sea Battle', 20, 29, 24, '#e8f4ff', 'left')
  ui.seg(DIFF, MEDIUM_NAMES, diff, { disabled: phase !== 'place' })
  ui.button(NEW, phase === 'place' ? '⟳ Reset' : '⟳ New')
  text('Your fleet', MINE.x + WIDTH / 2, 92, 17, '#d5ecff')
  text('Enemy waters', THEIRS.x + WIDTH / 2, 92, 17, '#ffd2c8')

  for (const grid of [MINE, THEIRS]) drawWaters(ctx, ui, grid, view)
  if (phase === 'place') drawOrders(env, ui, view)
  else drawReport(env, view)
  if (shell) drawShell(ctx, shell)
  if (message) {
    ui.panel(240, 51, 320, 30, 0.85)
    text(message, 400, 67, 16, GOLD)
  }

  const { pointerX: x, pointerY: y } = ui
  const cell = touched ? cellUnder(touched, x, y) : -1
  if (!touched || cell < 0) return
  drawLoupe(env, { x, y }, middle(touched, cell), CELL, () => {
    drawSea(env, ui)
    drawWaters(ctx, ui, touched, view)
  })
}

/** All that lies in a grid, and what a tap there would do. */
function drawWaters(ctx: Ctx, ui: Ui, grid: Grid, view: View) {
  const { phase, mine, theirs, ready, clock } = view
  const fleet = grid === MINE ? mine : theirs
  drawWaves(ctx, ui, grid, clock)
  for (const ship of fleet.side.ships) {
    if (ship && (grid === MINE || isSunk(ship))) drawShip(ctx, grid, ship, isSunk(ship))
  }
  drawShots(ctx, grid, fleet, clock)
  if (grid === MINE && phase === 'place') drawPreview(ctx, ui, view)
  if (grid === THEIRS && ready) drawSight(ctx, ui, theirs.side)
}

/** What a tap on the player's grid would do. */
function drawPreview(ctx: Ctx, ui: Ui, { mine: { side }, horiz }: View) {
  const hover = cellUnder(MINE, ui.pointerX, ui.pointerY)
  const next = nextShip(side)
  const held = side.ships[side.occ[hover]]
  if (held) {
    const first = middle(MINE, held.cells[0])
    const last = middle(MINE, held.cells.at(-1)!)
    boxPath(ctx, first.x - CELL / 2, first.y - CELL / 2, last.x - first.x + CELL, last.y - first.y + CELL, 6)
    stroke(ctx, GOLD, 2.5)
  } else if (hover >= 0 && next >= 0) {
    ctx.fillStyle = fits(side, next, hover, horiz) ? 'rgba(90,240,130,0.5)' : 'rgba(255,80,70,0.5)'
    const room = SIZE - (horiz ? hover % SIZE : Math.floor(hover / SIZE))
    for (const cell of span(hover, Math.min(SIZES[next], room), horiz)) {
      const { x, y } = middle(MINE, cell)
      ctx.fillRect(x - CELL / 2 + 1, y - CELL / 2 + 1, CELL - 2, CELL - 2)
    }
  }
}

/** The list of ships to place, over the enemy's grid, and the buttons. */
function drawOrders({ ctx, text }: Env, ui: Ui, { mine: { side }, horiz }: View) {
  const { x, y, w, h } = THEIRS
  const next = nextShip(side)
  ctx.fillStyle = 'rgba(4,16,28,0.6)'
  ctx.fillRect(x, y, w, h)
  ui.panel(x + 14, y + 12, w - 28, h - 24, 0.72)
  text('Your fleet', x + w / 2, y + 38, 20, '#e8f4ff')
  for (const [ship, name] of NAMES.entries()) {
    const top = y + 62 + 36 * ship
    const placed = !!side.ships[ship]
    const color = ship === next ? GOLD : placed ? GREEN : DIM
    if (ship === next) fillBox(ctx, x + 24, top, w - 48, 32, 7, 'rgba(255,213,79,0.14)')
    text(placed ? '✔' : ship === next ? '▶' : '', x + 42, top + 17, 14, color)
    text(name, x + 60, top + 17, 16, color, 'left')
    ctx.fillStyle = color
    for (let i = 0; i < SIZES[ship]; i++) {
      fillBox(ctx, x + 194 + 22 * i, top + 8, 18, 16, 3)
    }
  }
  text(horiz ? 'Placing horizontally' : 'Placing vertically', x + w / 2, y + 264, 16, SOFT)
  text('Tap a placed ship to pick it up again', x + w / 2, y + 294, 13, DIM)
  ui.button(RANDOM, '🎲 Random')
  ui.button(ROTATE, '⟲ Rotate')
  ui.button(CLEAR, 'Clear')
  ui.button(START, 'Start battle ▶', { on: next < 0, disabled: next >= 0, size: 16 })
}

function drawSight(ctx: Ctx, ui: Ui, { shots }: Side) {
  const hover = cellUnder(THEIRS, ui.pointerX, ui.pointerY)
  if (hover < 0 || shots[hover]) return
  const { x, y } = middle(THEIRS, hover)
  ctx.fillStyle = 'rgba(255,70,60,0.22)'
  ctx.fillRect(x - CELL / 2, y - CELL / 2, CELL, CELL)
  ctx.strokeStyle = '#ff5a4a'
  ctx.lineWidth = 2
  ctx.beginPath()
  ctx.arc(x, y, 10, 0, TAU)
  for (const [dx, dy] of [
    [1, 0],
    [0, 1],
    [-1, 0],
    [0, -1],
  ]) {
    ctx.moveTo(x + 5 * dx, y + 5 * dy)
    ctx.lineTo(x + 15 * dx, y + 15 * dy)
  }
  ctx.stroke()
}

function drawReport(env: Env, view: View) {
  const { text } = env
  const { phase, mine, theirs, diff, myShots, myHits, record, ready, shell } = view
  drawStrip(env, MINE, mine.side)
  drawStrip(env, THEIRS, theirs.side)
  text(`Shots ${myShots} · Hits ${myHits} · Accuracy ${accuracy(myShots, myHits)}%`, 400, 530, 15, SOFT)
  text(`vs ${MEDIUM_NAMES[diff]}: ${record}`, 400, 552, 13, DIM)
  if (phase === 'battle' && !shell) {
    text(ready ? 'Your turn — fire!' : 'Enemy is aiming…', 400, 579, 19, ready ? GREEN : RED)
  }
}

/** A block for every cell of a ship; only sunk ships give themselves away. */
function drawStrip({ ctx, text }: Env, grid: Grid, side: Side) {
  let x = grid.x
  for (const ship of side.ships) {
    if (!ship) continue
    ctx.fillStyle = isSunk(ship) ? '#e0453a' : '#a9bccd'
    for (const _ of ship.cells) {
      fillBox(ctx, x, 481, 9, 12, 2)
      x += 11
    }
    x += 6
  }
  text(`Ships afloat: ${afloat(side).length}`, grid.x + WIDTH, 488, 14, SOFT, 'right')
}
