import type { Env } from '../../contract'
import { type Ctx, disc, fillBox, oval, ring, roundLine, shadowed, stops, stroke } from '../../kit/basics/draw'
import { ease, lerp } from '../../kit/basics/ease'
import { apart, nearest, type Point } from '../../kit/basics/geometry'
import { TAU } from '../../kit/basics/number'
import { textIn } from '../../kit/basics/text'
import { softShadow } from '../../kit/paint/light'
import { stamp } from '../../kit/paint/stamp'
import { CYAN, GOLD, SOFT } from '../../kit/table/colors'
import type { Ui } from '../../kit/table/panel'
import { NORMAL_NAMES } from '../../kit/table/strengths'
import { feltTexture, woodGrain } from '../../kit/table/textures'
import { CELLS, home, isHop, MARBLES, type Path, type Race, TURN_LIMIT } from './rules'

const CENTRE = 300
const SPACING = 31
const ROW = SPACING * Math.sin(Math.PI / 3)
const RADIUS = 11.5
/** How near a hole a press must be. */
const REACH = 15.5
/** From the centre to the points of the wooden star: the tip holes, and some wood beyond them. */
const STAR = 8 * ROW + 1.25 * SPACING

const SIDE = { x: 596, y: 18, w: 194, h: 564 }
export const DONE = { x: 610, y: 404, w: 166, h: 46 }
export const UNDO = { x: 610, y: 460, w: 79, h: 40 }
export const NEW = { x: 697, y: 460, w: 79, h: 40 }

export const ARM_NAME = ['Green', 'Gold', 'Blue', 'Red', 'Violet', 'Pearl']
/** Base and light. */
export const ARM_COL = [
  ['#2e9e48', '#b6f2c0'],
  ['#f2b01e', '#fff0a8'],
  ['#2272d6', '#b3d4ff'],
  ['#d93030', '#ffb3b3'],
  ['#8e44ad', '#e3c2f5'],
  ['#ececec', '#ffffff'],
]
/** The dark side of a marble. */
const ARM_DEEP = ['#0f4a1e', '#8a5200', '#0c3270', '#6e0e12', '#401553', '#8f95a3']

/** Seconds for one step or hop, and for a move's trail to fade. */
export const HOP_TIME = 0.17
export const TRAIL_TIME = 2.5
export const NOTE_TIME = 2

const DIM = '#a9b4c8'

export type Flight = { p: number; path: Path; k: number; t: number }
/** A hole offered to the human. `rests`: the move may end there. */
export type Target = { cell: number; hop: boolean; rests: boolean }

export type View = {
  race: Race
  /** The player to move; none once the game has ended. */
  turn: number | undefined
  sel: number
  targets: readonly Target[]
  /** The human's chain of hops so far. */
  chain: Path | undefined
  /** May the human pick a marble? */
  free: boolean
  anim: Flight | undefined
  trail: { p: number; path: Path; t: number } | undefined
  clock: number
}

export const holeAt = (i: number): Point => ({
  x: CENTRE + SPACING * (CELLS[i].x + CELLS[i].z / 2),
  y: CENTRE + ROW * CELLS[i].z,
})
const PLACES = CELLS.map((_, i) => holeAt(i))
const ALL = [...CELLS.keys()]

/** The hole nearest to the pointer, or −1. */
export function holeUnder(x: number, y: number, holes: readonly number[] = ALL, reach = REACH): number {
  return nearest(holes, i => apart(PLACES[i], { x, y }), reach) ?? -1
}

// The board

export function drawBoard({ W, H }: Env, ui: Ui, seats: readonly number[]) {
  ui.blit(`board ${seats.length}`, 0, 0, W, H, c => {
    feltTexture(c, 0, 0, W, H, '#2b3350', 17)
    paintStar(c)
    for (const arm of ARM_COL.keys()) tintArm(c, arm, seats.includes(arm))
    paintHoles(c)
  })
}

/** A place on the star's outline or between its points, `turns` of 60° clockwise from the top. */
function around(turns: number, r: number): Point {
  const angle = (turns * TAU) / 6 - TAU / 4
  return { x: CENTRE + r * Math.cos(angle), y: CENTRE + r * Math.sin(angle) }
}

function polygonPath(ctx: Ctx, corners: readonly Point[]) {
  ctx.beginPath()
  for (const { x, y } of corners) ctx.lineTo(x, y)
  ctx.closePath()
}

function paintStar(ctx: Ctx) {
  const triangles = [0, 1].map(first => [0, 2, 4].map(turns => around(first + turns, STAR)))
  ctx.lineJoin = 'round'
  shadowed(ctx, 22, 8, 0.6, () => {
    for (const corners of triangles) {
      polygonPath(ctx, corners)
      stroke(ctx, '#5a3317', 14)
    }
  })
  for (const corners of triangles) {
    polygonPath(ctx, corners)
    stroke(ctx, '#6e4220', 12)
  }
  triangles.forEach((corners, i) => {
    ctx.save()
    polygonPath(ctx, corners)
    ctx.clip()
    woodGrain(ctx, CENTRE - STAR, CENTRE - STAR, 2 * STAR, 2 * STAR, i ? '#cb9a5f' : '#c08d53', 61 + i)
    ctx.restore()
  })
  // The rim of the whole star, without the lines that cross its middle.
  polygonPath(
    ctx,
    Array.from({ length: 12 }, (_, i) => around(i / 2, i % 2 ? STAR / Math.sqrt(3) : STAR)),
  )
  stroke(ctx, 'rgba(50,24,6,0.75)', 3)
  stroke(ctx, 'rgba(255,226,180,0.45)', 1)
}

function tintArm(ctx: Ctx, arm: number, seated: boolean) {
  const tip = around(arm, STAR)
  const foot = around(arm, STAR / 2)
  const alpha = seated ? ['d0', '70'] : ['50', '18']
  ctx.fillStyle = stops(
    ctx.createLinearGradient(tip.x, tip.y, foot.x, foot.y),
    alpha.map(a => ARM_COL[arm][0] + a),
  )
  polygonPath(ctx, [tip, around(arm + 0.5, STAR / Math.sqrt(3)), around(arm - 0.5, STAR / Math.sqrt(3))])
  ctx.fill()
}

function paintHoles(ctx: Ctx) {
  ctx.strokeStyle = 'rgba(70,36,10,0.45)'
  ctx.lineWidth = 1.6
  ctx.beginPath()
  for (const [i, { nb }] of CELLS.entries()) {
    for (const j of nb) {
      if (j < i) continue
      ctx.moveTo(PLACES[i].x, PLACES[i].y)
      ctx.lineTo(PLACES[j].x, PLACES[j].y)
    }
  }
  ctx.stroke()
  for (const { x, y } of PLACES) {
    disc(ctx, x, y + 1.4, 8.6, 'rgba(255,236,204,0.6)')
    disc(ctx, x, y, 8.4, stops(ctx.createRadialGradient(x, y + 4, 1, x, y, 8.6), { 0: '#7c4c22', 1: '#351a08' }))
  }
}

// Marbles

/** The higher a marble is lifted, the further away is its shadow. */
function drawMarble(ctx: Ctx, arm: number, { x, y }: Point, lift = 0) {
  stamp(
    ctx,
    'marble shadow',
    34,
    34,
    c => softShadow(c, 6, 15, 'rgba(20,8,0,0.6)', 'rgba(20,8,0,0)'),
    x + 1.5 + 0.3 * lift,
    y + 3 + 0.5 * lift,
  )
  stamp(ctx, `marble ${arm}`, 26, 26, c => paintMarble(c, arm), x, y - lift)
}

function paintMarble(ctx: Ctx, arm: number) {
  const [base, light] = ARM_COL[arm]
  ctx.fillStyle = stops(ctx.createRadialGradient(-4, -5, 1, 0, 0, RADIUS), { 0: light, 0.45: base, 1: ARM_DEEP[arm] })
  disc(ctx, 0, 0, RADIUS)
  // Light that has passed through the glass gathers on the far side.
  disc(ctx, 0, 0, RADIUS - 1, stops(ctx.createRadialGradient(4, 6, 0, 4, 6, 8), { 0: `${light}99`, 1: `${light}00` }))
  oval(ctx, -4, -5.4, 3.2, 2, 'rgba(255,255,255,0.9)', -0.6)
}

function dashes(ctx: Ctx, path: Path, color: string, width: number, shift = 0) {
  ctx.save()
  ctx.setLineDash([7, 6])
  ctx.lineDashOffset = -shift
  roundLine(ctx, color, width, ...path.flatMap(i => [PLACES[i].x, PLACES[i].y]))
  ctx.restore()
}

export function drawRace({ ctx }: Env, view: View) {
  const { race, sel, targets, chain, free, anim, trail, clock } = view
  const { board, seats } = race
  const beat = 0.5 + 0.5 * Math.sin(5 * clock)
  for (const { cell, hop, rests } of targets) {
    const { x, y } = PLACES[cell]
    const color = hop ? '255,205,60' : '70,235,125'
    disc(ctx, x, y, 7.5 + 1.5 * beat, `rgba(${color},${0.5 + 0.35 * beat})`)
    // Gold alone is lost on the pale wood.
    ring(ctx, PLACES[cell], 11.5 + beat, 'rgba(60,28,4,0.7)', 5)
    ring(ctx, PLACES[cell], 11.5 + beat, `rgba(${color},0.95)`, 2)
    if (!rests) disc(ctx, x, y, 3, '#2a1606')
  }

  for (const [i, p] of board.entries()) {
    if (p < 0) continue
    drawMarble(ctx, seats[p], PLACES[i], i === sel ? 2 : 0)
    if (i === sel) ring(ctx, { x: PLACES[i].x, y: PLACES[i].y - 2 }, RADIUS + 2.5, CYAN, 3)
    else if (free && p === 0) ring(ctx, PLACES[i], RADIUS + 1.5, `rgba(255,255,255,${0.2 + 0.35 * beat})`, 1.8)
  }
  // Over the marbles: they hide most of a chain of hops.
  if (trail && !anim) {
    ctx.globalAlpha = 1 - trail.t / TRAIL_TIME
    dashes(ctx, trail.path, ARM_COL[seats[trail.p]][1], 3.5)
    ctx.globalAlpha = 1
  }
  if (chain) dashes(ctx, chain, CYAN, 3, 20 * clock)
  if (anim) drawFlight(ctx, seats[anim.p], anim)
}

function drawFlight(ctx: Ctx, arm: number, { path, k, t }: Flight) {
  const leg = [path[k - 1], path[k]]
  const [from, to] = leg.map(i => PLACES[i])
  const done = ease(t / HOP_TIME)
  const lift = isHop(leg) ? 14 * Math.sin(Math.PI * done) : 0
  drawMarble(ctx, arm, { x: lerp(from.x, to.x, done), y: lerp(from.y, to.y, done) }, lift)
}

// The side panel

type Side = { diff: number; mayEnd: boolean; canUndo: boolean; note: { text: string; t: number } | undefined }

export function drawSide({ ctx, text }: Env, ui: Ui, { race, turn }: View, { diff, mayEnd, canUndo, note }: Side) {
  const { seats, moveCount } = race
  const middle = SIDE.x + SIDE.w / 2
  ui.panel(SIDE.x, SIDE.y, SIDE.w, SIDE.h, 0.6)
  text('Star Checkers', middle, 44, 20, '#ffe1a8')
  const round = Math.min(TURN_LIMIT, Math.floor(moveCount / seats.length) + 1)
  text(`${NORMAL_NAMES[diff]} · turn ${round}/${TURN_LIMIT}`, middle, 68, 13, DIM)

  for (const [p, arm] of seats.entries()) {
    const y = 86 + 48 * p
    const arrived = home(race, p)
    if (p === turn) {
      fillBox(ctx, 604, y, 178, 44, 9, 'rgba(255,255,255,0.12)')
      stroke(ctx, ARM_COL[arm][1], 1.5)
    }
    drawMarble(ctx, arm, { x: 622, y: y + 21 })
    text(p ? ARM_NAME[arm] : 'You', 641, y + 15, 15, ARM_COL[arm][1], 'left')
    text(`${arrived}/${MARBLES} home`, 774, y + 15, 12, SOFT, 'right')
    fillBox(ctx, 641, y + 28, 133, 7, 3.5, 'rgba(255,255,255,0.14)')
    if (!arrived) continue
    fillBox(ctx, 641, y + 28, (133 * arrived) / MARBLES, 7, 3.5, ARM_COL[arm][0])
  }

  if (note) {
    ctx.globalAlpha = Math.min(1, 2 * (NOTE_TIME - note.t))
    textIn({ ctx, text }, SIDE.w - 12, note.text, middle, 388, 13, GOLD)
    ctx.globalAlpha = 1
  }
  ui.button(DONE, 'End turn', { disabled: !mayEnd, on: mayEnd, col: '#5fd67e', size: 17 })
  ui.button(UNDO, '↶ Undo', { disabled: !canUndo, size: 14 })
  ui.button(NEW, '⟳ New', { size: 14 })
  text('Hop over any marble;', middle, 528, 13, DIM)
  textIn({ ctx, text }, SIDE.w - 16, 'chain hops for big jumps.', middle, 547, 13, DIM)
}

/** The setup screen's panel and words; the choices follow from the kit. */
export function drawSetup({ ctx, W, H, text }: Env, ui: Ui) {
  ctx.fillStyle = 'rgba(6,8,18,0.5)'
  ctx.fillRect(0, 0, W, H)
  ui.panel(150, 110, 500, 380, 0.9)
  text('✦ Star Checkers ✦', 400, 150, 32, '#ffe1a8', 'center', 'Georgia, serif')
  text('Race your 10 red marbles to the opposite point', 400, 186, 15, SOFT)
  text('Rivals', 300, 234, 16, SOFT, 'right')
  text('CPU', 300, 288, 16, SOFT, 'right')
  text('Marbles may only stop in the centre,', 400, 368, 13, DIM)
  text('their own point or the target point.', 400, 387, 13, DIM)
}
