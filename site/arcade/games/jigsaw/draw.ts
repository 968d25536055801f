import type { Env } from '../../contract'
import { type Ctx, fillBox, makeCanvas, type Picture, painted, paste, stroke, wash } from '../../kit/basics/draw'
import type { Point } from '../../kit/basics/geometry'
import { textIn } from '../../kit/basics/text'
import { asTime } from '../../kit/levels/times'
import { THEMES } from './pictures'
import { BOARD, MODES, type Piece, type Puzzle, type Side } from './rules'

export const AQUA = '#81ecec'

/** What a puzzle looks like: its picture, and each piece cut out of it beside its black silhouette. */
export type View = {
  theme: number
  picture: Picture
  cuts: Map<Piece, { face: Picture; shadow: Picture }>
  /** Pieces that have just found their home: 1, then fading to 0. */
  glow: Map<Piece, number>
}

export function makeView(puzzle: Puzzle, theme: number, picture: Picture): View {
  const cuts = new Map(puzzle.pieces.map(piece => [piece, cut(puzzle, piece, picture)]))
  return { theme, picture, cuts, glow: new Map() }
}

export function fade({ glow }: View, dt: number) {
  for (const [piece, left] of glow) {
    if (left > 1.5 * dt) glow.set(piece, left - 1.5 * dt)
    else glow.delete(piece)
  }
}

function cut(puzzle: Puzzle, piece: Piece, picture: Picture) {
  const { w, h, m } = puzzle
  const face = makeCanvas(w + 2 * m, h + 2 * m)
  const c = face.ctx
  c.save()
  outline(c, puzzle, piece)
  c.clip()
  paste(c, picture, m - piece.column * w, m - piece.row * h)
  // A light inner rim: the edge of thick cardboard.
  c.translate(1, 1)
  outline(c, puzzle, piece)
  stroke(c, 'rgba(255,255,255,0.35)', 3)
  c.restore()
  outline(c, puzzle, piece)
  stroke(c, 'rgba(0,0,0,0.55)', 1.2)

  const shadow = makeCanvas(face.w, face.h)
  const s = shadow.ctx
  paste(s, face, 0, 0)
  s.globalCompositeOperation = 'source-in'
  s.fillRect(0, 0, face.w, face.h)
  return { face, shadow }
}

function outline(ctx: Ctx, { w, h, m }: Puzzle, { sides: [top, right, bottom, left] }: Piece) {
  const [x, y] = [m + w, m + h]
  ctx.beginPath()
  ctx.moveTo(m, m)
  edge(ctx, m, m, x, m, top)
  edge(ctx, x, m, x, y, right)
  edge(ctx, x, y, m, y, bottom)
  edge(ctx, m, y, m, m, left)
  ctx.closePath()
}

/** One side of a piece, walked clockwise. Walked back with the opposite sign it is the same curve: neighbours fit. */
function edge(ctx: Ctx, x0: number, y0: number, x1: number, y1: number, side: Side) {
  const dx = x1 - x0
  const dy = y1 - y0
  /** A point so far along the side and so far out of it, both in lengths of the side. */
  const at = (along: number, out: number): [x: number, y: number] => [
    x0 + along * dx + out * side * dy,
    y0 + along * dy - out * side * dx,
  ]
  if (side) {
    ctx.lineTo(...at(0.36, 0))
    ctx.bezierCurveTo(...at(0.42, 0.06), ...at(0.29, 0.25), ...at(0.5, 0.25))
    ctx.bezierCurveTo(...at(0.71, 0.25), ...at(0.58, 0.06), ...at(0.64, 0))
  }
  ctx.lineTo(x1, y1)
}

export function drawTable(ctx: Ctx) {
  paste(ctx, tabletop(), 0, 0)
}

const tabletop = painted(800, 600, c => {
  wash(c, '#3b2a1d', '#1d130c')
  c.fillStyle = 'rgba(255,255,255,0.025)'
  for (let i = 0; i < 20; i++) c.fillRect(0, 30 * i, 800, 14)
})

/** The board with the guide on it, or with the finished picture. */
export function drawBoard(ctx: Ctx, { mode, w, h }: Puzzle, { picture }: View, guide: boolean, done: boolean) {
  const { x, y } = BOARD
  ctx.fillStyle = 'rgba(0,0,0,0.45)'
  ctx.fillRect(x - 6, y - 6, BOARD.w + 12, BOARD.h + 12)
  ctx.fillStyle = '#1a1512'
  ctx.fillRect(x, y, BOARD.w, BOARD.h)
  if (guide || done) {
    ctx.globalAlpha = done ? 1 : 0.25
    paste(ctx, picture, x, y)
    ctx.globalAlpha = 1
  }
  ctx.fillStyle = 'rgba(255,255,255,0.06)'
  for (let i = 1; i < MODES[mode].columns; i++) ctx.fillRect(x + i * w, y, 1, BOARD.h)
  for (let i = 1; i < MODES[mode].rows; i++) ctx.fillRect(x, y + i * h, BOARD.w, 1)
}

export function drawPieces(ctx: Ctx, { pieces, w, h, m }: Puzzle, { cuts, glow }: View, held?: Piece) {
  for (const piece of pieces) {
    const { face, shadow } = cuts.get(piece)!
    // On whole pixels the picture stays crisp.
    const x = Math.round(piece.x - m)
    const y = Math.round(piece.y - m)
    if (!piece.locked) {
      const high = piece === held
      ctx.globalAlpha = high ? 0.35 : 0.25
      paste(ctx, shadow, x + (high ? 8 : 2), y + (high ? 10 : 3))
      ctx.globalAlpha = 1
    }
    paste(ctx, face, x, y)
    const left = glow.get(piece)
    if (!left) continue
    ctx.fillStyle = `rgba(255,255,255,${0.5 * left})`
    ctx.fillRect(piece.x, piece.y, w, h)
  }
}

export function drawBar(env: Env, { mode, placed, pieces, time }: Puzzle, { theme }: View) {
  const { ctx, text } = env
  fillBox(ctx, 10, 10, 780, 44, 12, 'rgba(0,0,0,0.45)')
  textIn(env, 290, `${MODES[mode].name} · ${THEMES[theme].name}`, 26, 32, 18, AQUA, 'left')
  text(`${placed}/${pieces.length}   ⏱ ${asTime(time)}`, 330, 32, 18, '#fff', 'left')
}

/** The middle of a piece's cell. */
export const middleOf = ({ w, h }: Puzzle, { x, y }: Piece): Point => ({ x: x + w / 2, y: y + h / 2 })
