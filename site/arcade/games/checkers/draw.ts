/*
 * Paints the checkers table: board, pieces, hints for the player, a move under way and the seats.
 * drawPosition sets the order: tinted squares first, then the resting pieces, then either the
 * travelling piece or the hints. One GRID turns squares into points and points back into squares,
 * so drawing and tapping use the same layout. Nothing here changes the game; the position is
 * copied before a piece is shifted for display.
 */
import type { Env } from '../../contract'
import { type Ctx, disc, ring, stops, stroke } from '../../kit/basics/draw'
import { ease, lerp } from '../../kit/basics/ease'
import { cellAt, centre } from '../../kit/basics/grid'
import { plural, TAU } from '../../kit/basics/number'
import { textIn } from '../../kit/basics/text'
import { GOLD, SOFT } from '../../kit/table/colors'
import type { Ui } from '../../kit/table/panel'
import { drawLamplight } from '../../kit/table/room'
import { paintSlab, type Slab, woodGrain } from '../../kit/table/textures'
import { type Board, isKing, isPlayed, type Move, SIZE } from './rules'

const CELL = 62
const WIDTH = SIZE * CELL
/**
 * Corner of the squares, not of the frame: 8 × 62 = 496 wide, so x is 152 and the frame begins RIM
 * further out, at 138.
 */
export const BOARD = { x: (800 - WIDTH) / 2, y: 72 }
const GRID = { w: SIZE, h: SIZE, size: CELL, left: BOARD.x, top: BOARD.y }
const RIM = 14
/** Room around the frame for its shadow. */
const MARGIN = 24
const FRAME: Slab = { wood: '#54301a', seed: 31, r: 8, shadow: [20, 6, 0.6], rim: ['rgba(255,220,170,0.3)', 2] }

const DISC = 0.38 * CELL
/** How thick a disc looks, and how far the upper disc of a king lies above the lower. */
const THICK = 4
const STACK = 7

const RED_SHADES = { light: '#ff8a78', body: '#d3362a', deep: '#941a14', side: '#6d100c', groove: 'rgba(80,6,4,0.6)' }
const BLACK_SHADES = { light: '#85888f', body: '#44474e', deep: '#26282d', side: '#131417', groove: 'rgba(0,0,0,0.65)' }

/** A move under way. `t` counts its hops, `removed` the captured pieces that are off the board. */
export type Journey = { move: Move; taken: readonly number[]; t: number; removed: number }

type View = {
  b: Board
  lastMove: Move | undefined
  journey: Journey | undefined
  /** May the player move now? */
  active: boolean
  legal: readonly Move[]
  /** The squares tapped so far, and the moves that begin with them. */
  partial: readonly number[]
  candidates: readonly Move[]
  clock: number
}

export const middle = (sq: number) => centre(GRID, sq)

/** The square under a point, or −1. */
export const squareUnder = (x: number, y: number) => cellAt(GRID, x, y)

export const drawBackground = (env: Env, ui: Ui) => drawLamplight(env, ui, '#2f3d38', '#0b100f')

export function drawBoard(ui: Ui) {
  const side = WIDTH + 2 * (RIM + MARGIN)
  ui.blit('board', BOARD.x - RIM - MARGIN, BOARD.y - RIM - MARGIN, side, side, c => {
    c.translate(MARGIN, MARGIN)
    paintFrame(c, WIDTH + 2 * RIM)
    c.translate(RIM, RIM)
    for (let sq = 0; sq < SIZE * SIZE; sq++) {
      const row = Math.floor(sq / SIZE)
      const base = isPlayed(sq) ? '#7b4a2a' : '#e2c08c'
      woodGrain(c, (sq % SIZE) * CELL, row * CELL, CELL, CELL, base, 100 + sq)
    }
  })
}

function paintFrame(ctx: Ctx, outer: number) {
  paintSlab(ctx, { x: 0, y: 0, w: outer, h: outer }, FRAME)
  ctx.strokeStyle = 'rgba(0,0,0,0.55)'
  ctx.lineWidth = 3
  ctx.strokeRect(RIM - 1, RIM - 1, WIDTH + 2, WIDTH + 2)
}

/** The shadow lies on the board; the higher the piece, the further away from it. */
function drawPiece(ui: Ui, piece: number, x: number, y: number, lift = 0) {
  const half = Math.ceil(DISC) + 6
  // This painting depends on constants alone, and the one below on the piece alone. Place and lift
  // go into the coordinates, so one picture under each name serves every piece of its kind.
  ui.blit('shadow', x - half + 0.35 * lift, y - half + THICK + 0.5 * lift, 2 * half, 2 * half, c => {
    c.fillStyle = stops(c.createRadialGradient(half, half, 0.7 * DISC, half, half, half), {
      0: 'rgba(0,0,0,0.5)',
      1: 'rgba(0,0,0,0)',
    })
    c.fillRect(0, 0, 2 * half, 2 * half)
  })
  // STACK more room above for a king's upper disc. Men get it too, so both are placed by the same
  // sum and the lower disc's centre lands on x, y - lift.
  const top = half + STACK
  ui.blit(`piece ${piece}`, x - half, y - lift - top, 2 * half, top + half, c => {
    c.translate(half, top)
    paintDisc(c, piece)
    if (!isKing(piece)) return
    c.translate(0, -STACK)
    paintDisc(c, piece)
    paintCrown(c)
  })
}

function paintDisc(ctx: Ctx, piece: number) {
  const { light, body, deep, side, groove } = piece > 0 ? RED_SHADES : BLACK_SHADES
  const arc = (r: number, y: number, from: number, to: number, color: string, width: number) => {
    ctx.beginPath()
    ctx.arc(0, y, r, from * TAU, to * TAU)
    stroke(ctx, color, width)
  }
  // Sits 4 lower than the top face, which covers it but for a crescent that looks like the disc's
  // side.
  disc(ctx, 0, THICK - 1, DISC, side)
  const top = stops(ctx.createRadialGradient(-0.35 * DISC, -0.45 * DISC, 2, 0, 0, 1.1 * DISC), {
    0: light,
    0.45: body,
    1: deep,
  })
  disc(ctx, 0, -1, DISC, top)
  arc(DISC - 1, -1, 0.55, 0.9, 'rgba(255,255,255,0.28)', 1.2)
  // The lower edge of each groove catches the light.
  for (const r of [0.78 * DISC, 0.5 * DISC]) {
    ring(ctx, { x: 0, y: -1 }, r, groove, 2)
    arc(r + 1.2, -0.6, 0.05, 0.45, 'rgba(255,255,255,0.3)', 1)
  }
}

function paintCrown(ctx: Ctx) {
  ctx.fillStyle = stops(ctx.createLinearGradient(0, -11, 0, 9), { 0: '#fff3b0', 0.5: '#ffc933', 1: '#c98a06' })
  ctx.strokeStyle = '#6b4300'
  ctx.lineWidth = 1.4
  ctx.lineJoin = 'round'
  ctx.beginPath()
  for (const [x, y] of [
    [-10, 7],
    [-12, -5],
    [-6, 0],
    [0, -10],
    [6, 0],
    [12, -5],
    [10, 7],
  ]) {
    ctx.lineTo(x, y)
  }
  ctx.closePath()
  // Outlined before it is filled, so the fill hides the inner half of the line.
  ctx.stroke()
  ctx.fill()
  for (const [x, y] of [
    [-12, -6],
    [0, -11],
    [12, -6],
  ]) {
    ctx.beginPath()
    ctx.arc(x, y, 2, 0, TAU)
    ctx.stroke()
    ctx.fill()
  }
  ctx.fillStyle = 'rgba(107,67,0,0.55)'
  ctx.fillRect(-9, 3.5, 18, 1.5)
}

export function drawPosition(ctx: Ctx, ui: Ui, view: View) {
  const { lastMove, journey, partial, active, legal, candidates, clock } = view
  const tint = (sq: number, color: string) => {
    const { x, y } = middle(sq)
    ctx.fillStyle = color
    ctx.fillRect(x - CELL / 2, y - CELL / 2, CELL, CELL)
  }
  if (lastMove) {
    tint(lastMove.path[0], 'rgba(255,205,60,0.26)')
    tint(lastMove.path.at(-1)!, 'rgba(255,205,60,0.4)')
  }
  const held = partial.at(-1)
  if (held !== undefined) tint(held, 'rgba(110,185,255,0.5)')

  const bob = Math.sin(6 * clock)
  const b = tapped(view.b, partial)
  // The board already holds the piece at the end of its path; without this it would be seen there
  // and in flight at once.
  if (journey) b[journey.move.path.at(-1)!] = 0
  b.forEach((piece, sq) => {
    const { x, y } = middle(sq)
    if (piece) drawPiece(ui, piece, x, y, sq === held ? 6 + 2 * bob : 0)
  })
  if (journey) drawJourney(ui, journey)
  else if (active && held === undefined) drawMovable(ctx, legal)
  else drawLandings(ctx, candidates, partial.length, bob)
}

/** The board as the taps so far will leave it. */
function tapped(position: Board, partial: readonly number[]): Board {
  const b = [...position]
  for (let i = 1; i < partial.length; i++) {
    const [from, to] = [partial[i - 1], partial[i]]
    b[to] = b[from]
    // The jumped square lies midway: from 42 to 28 it is 35. This holds for jumps only, as a plain
    // step has no square between, so every tap after the first must be a jump.
    b[from] = b[(from + to) / 2] = 0
  }
  return b
}

function drawJourney(ui: Ui, { move, taken, t, removed }: Journey) {
  const { piece, path, caps } = move
  for (let i = removed; i < caps.length; i++) {
    const { x, y } = middle(caps[i])
    drawPiece(ui, taken[i], x, y)
  }
  // Capped at the last hop: with three squares in the path, t 1.25 is a quarter into hop 1, and t
  // 2 is the end of hop 1, not the start of another.
  const hop = Math.min(path.length - 2, Math.floor(t))
  const k = ease(t - hop)
  const a = middle(path[hop])
  const z = middle(path[hop + 1])
  // The lift goes from 4 up to 22 in the middle of a jump, or to 10 in a plain move, and back.
  drawPiece(ui, piece, lerp(a.x, z.x, k), lerp(a.y, z.y, k), 4 + Math.sin(k * Math.PI) * (caps.length ? 18 : 6))
}

/** Rings around the pieces that can move. */
function drawMovable(ctx: Ctx, legal: readonly Move[]) {
  // The first move speaks for all, which takes a list of either captures or plain moves, not both.
  // An empty list gives no rings.
  const color = legal[0]?.caps.length ? '#ff7a3c' : 'rgba(120,230,130,0.85)'
  for (const sq of new Set(legal.map(move => move.path[0]))) ring(ctx, middle(sq), DISC + 3, color, 3)
}

/** A dot where each move goes next, and a ring where it ends if that is further on. */
function drawLandings(ctx: Ctx, candidates: readonly Move[], taps: number, bob: number) {
  const green = 'rgba(105,240,130,0.85)'
  ctx.fillStyle = green
  // path[0] is the start, so after one tap path[1] comes next: for 42, 28, 14 the dot is on 28 and
  // the ring on 14. After the second tap the dot is on 14 and the ring is gone.
  for (const sq of new Set(candidates.map(({ path }) => path[taps]))) {
    const { x, y } = middle(sq)
    disc(ctx, x, y, 11 + 2 * bob)
  }
  const further = candidates.filter(({ path }) => path.length > taps + 1)
  for (const sq of new Set(further.map(({ path }) => path.at(-1)!))) ring(ctx, middle(sq), 16, green, 3)
}

type Seat = { side: number; color: string; name: string; pieces: number; kings: number }

export function drawSeat(env: Env, ui: Ui, { x, y, w }: { x: number; y: number; w: number }, seat: Seat) {
  const { side, color, name, pieces, kings } = seat
  const mid = x + w / 2
  // The side's number doubles as a piece, so the seat shows a plain man of its colour.
  drawPiece(ui, side, mid, y + 36)
  textIn(env, w - 14, name, mid, y + 82, 16, color)
  env.text(plural(pieces, 'piece'), mid, y + 107, 14, SOFT)
  env.text(plural(kings, 'king'), mid, y + 127, 13, GOLD)
}
