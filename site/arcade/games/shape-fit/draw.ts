import type { Env } from '../../contract'
import { type Ctx, fillBox, mix, upright, wash } from '../../kit/basics/draw'
import { inside, type Point } from '../../kit/basics/geometry'
import { fitGrid, type Grid } from '../../kit/basics/grid'
import { type Cells, fits, type Game, type Piece, partOf, spanOf } from './rules'

export const VIOLET = '#d6a8ff'

/** By the piece's place in the level's list. */
export const COLS = [
  '#ff6b6b',
  '#feca57',
  '#48dbfb',
  '#1dd1a1',
  '#ff9ff3',
  '#54a0ff',
  '#ff9f43',
  '#5f27cd',
  '#00d2d3',
  '#c8d6e5',
]
/** What a piece's colour fades to. */
const DARK = COLS.map(hex => mix(hex, '#000000', 0.38))

const AREA = { x: 35, y: 85, w: 450, h: 430 }
const TRAY = { x: 515, y: 70, w: 275, h: 455 }
/** Side of a cell in the tray, and the room for a piece: a long one that lies across gets smaller. */
const TS = 22
const ROOM = 88

/** Where a piece is drawn: its corner, the side of its cells and what is left of a quarter turn, in radians. */
export type Place = Point & { s: number; turn: number }

export type View = {
  grid: Grid
  /** By the piece's place in the level's list. */
  places: Place[]
  selected?: Piece
}

export function makeView(game: Game): View {
  const grid = fitGrid(game.w, game.h, AREA, 72)
  const places = game.pieces.map(piece => ({ ...home(game, grid, piece), turn: 0 }))
  return { grid, places }
}

/** Where a piece belongs: on its board cells, or on a place of its own among those in the tray. */
function home({ pieces }: Game, { left, top, size }: Grid, piece: Piece) {
  const { at, cells } = piece
  if (at) return { x: left + at.x * size, y: top + at.y * size, s: size }
  const loose = pieces.filter(({ at }) => !at)
  const i = loose.indexOf(piece)
  const rows = Math.ceil(loose.length / 3)
  const first = TRAY.y + Math.max(0, (TRAY.h - 150 * rows) / 2)
  const { w, h } = spanOf(cells)
  const s = Math.min(TS, ROOM / w)
  const x = TRAY.x + 92 * (i % 3) + 46
  const y = first + 150 * Math.floor(i / 3) + 60
  return { x: x - (w * s) / 2, y: y - (h * s) / 2, s }
}

/** Every piece but the held one glides to where it belongs. */
export function advance({ grid, places }: View, game: Game, dt: number, held?: Piece) {
  const share = Math.min(1, 14 * dt)
  for (const piece of game.pieces) {
    const place = places[piece.k]
    place.turn -= place.turn * share
    if (piece === held) continue
    const to = home(game, grid, piece)
    place.x += (to.x - place.x) * share
    place.y += (to.y - place.y) * share
    place.s += (to.s - place.s) * share
  }
}

/** The topmost piece under the point, with some room around its cells. */
export function pieceAt({ pieces }: Game, { places }: View, px: number, py: number, room: number): Piece | undefined {
  return [...pieces].reverse().find(({ k, cells }) => {
    const { x, y, s } = places[k]
    const side = s + 2 * room
    return cells.some(cell => inside({ x: x + cell.x * s - room, y: y + cell.y * s - room, w: side, h: side }, px, py))
  })
}

/** The board cell that a piece would snap to. */
export function snap({ grid: { left, top, size }, places }: View, { k }: Piece): Point {
  return { x: Math.round((places[k].x - left) / size), y: Math.round((places[k].y - top) / size) }
}

export function drawBackground({ ctx }: Env) {
  wash(ctx, '#2a1a40', '#110a1c')
}

export function drawBoard(ctx: Ctx, game: Game, { grid: { left, top, size } }: View) {
  // The border is gathered in one path and stroked at the end; `fillRect` doesn't touch it.
  ctx.beginPath()
  for (let y = 0; y < game.h; y++) {
    for (let x = 0; x < game.w; x++) {
      if (!partOf(game, x, y)) continue
      const [px, py] = [left + x * size, top + y * size]
      ctx.fillStyle = (x + y) % 2 ? '#3a2956' : '#443165'
      ctx.fillRect(px, py, size, size)
      const edge = (isOpen: boolean, x1: number, y1: number, x2: number, y2: number) => {
        if (isOpen) return
        ctx.moveTo(px + x1 * size, py + y1 * size)
        ctx.lineTo(px + x2 * size, py + y2 * size)
      }
      edge(partOf(game, x, y - 1), 0, 0, 1, 0)
      edge(partOf(game, x + 1, y), 1, 0, 1, 1)
      edge(partOf(game, x, y + 1), 0, 1, 1, 1)
      edge(partOf(game, x - 1, y), 0, 0, 0, 1)
    }
  }
  ctx.strokeStyle = '#a55eea'
  ctx.lineWidth = 3
  ctx.lineCap = 'round'
  ctx.stroke()
  fillBox(ctx, TRAY.x, TRAY.y, TRAY.w, TRAY.h, 14, 'rgba(8,4,16,0.5)')
}

/** `lifted` is the piece that follows the pointer; a shade of it shows where it would fit. */
export function drawPieces(ctx: Ctx, game: Game, view: View, lifted?: Piece) {
  const { grid, places, selected } = view
  const goal = lifted && snap(view, lifted)
  if (goal && fits(game, lifted, goal)) {
    ctx.globalAlpha = 0.3
    drawPiece(ctx, lifted, {
      x: grid.left + goal.x * grid.size,
      y: grid.top + goal.y * grid.size,
      s: grid.size,
      turn: 0,
    })
    ctx.globalAlpha = 1
  }
  for (const piece of game.pieces) {
    const place = places[piece.k]
    if (piece === lifted) drawShadow(ctx, piece.cells, place)
    drawPiece(ctx, piece, place)
    if (piece === selected) drawFrame(ctx, piece.cells, place)
  }
}

function drawShadow(ctx: Ctx, cells: Cells, { x, y, s }: Place) {
  ctx.fillStyle = 'rgba(0,0,0,0.3)'
  for (const cell of cells) ctx.fillRect(x + cell.x * s + 6, y + cell.y * s + 8, s, s)
}

function drawPiece(ctx: Ctx, { k, cells }: Piece, { x, y, s, turn }: Place) {
  const color = COLS[k % COLS.length]
  const { w, h } = spanOf(cells)
  const middle = { x: (w * s) / 2, y: (h * s) / 2 }
  const body = upright(ctx, 0, s, color, DARK[k % DARK.length])
  const light = Math.max(2, 0.12 * s)
  const dark = Math.max(2, 0.1 * s)
  ctx.save()
  ctx.translate(x + middle.x, y + middle.y)
  ctx.rotate(turn)
  ctx.translate(-middle.x, -middle.y)
  // Short bridges over the seams make the cells hang together.
  const has = (x: number, y: number) => cells.some(cell => cell.x === x && cell.y === y)
  for (const cell of cells) {
    ctx.save()
    ctx.translate(cell.x * s, cell.y * s)
    ctx.fillStyle = body
    ctx.fillRect(1, 1, s - 2, s - 2)
    if (has(cell.x + 1, cell.y)) ctx.fillRect(s - 2, 0.2 * s, 4, 0.6 * s)
    ctx.fillStyle = 'rgba(255,255,255,0.35)'
    ctx.fillRect(1, 1, s - 2, light)
    ctx.fillStyle = 'rgba(0,0,0,0.25)'
    ctx.fillRect(1, s - 1 - dark, s - 2, dark)
    ctx.restore()
  }
  ctx.fillStyle = color
  for (const { x, y } of cells) if (has(x, y + 1)) ctx.fillRect((x + 0.2) * s, (y + 1) * s - 2, 0.6 * s, 4)
  ctx.restore()
}

function drawFrame(ctx: Ctx, cells: Cells, { x, y, s }: Place) {
  const { w, h } = spanOf(cells)
  ctx.strokeStyle = '#fff'
  ctx.lineWidth = 1.5
  ctx.setLineDash([4, 4])
  ctx.strokeRect(x - 3, y - 3, w * s + 6, h * s + 6)
  ctx.setLineDash([])
}
