import type { Env } from '../../contract'
import { boxPath, type Ctx, disc, fillBox, ring, stops, stroke } from '../../kit/basics/draw'
import { ease, lerp } from '../../kit/basics/ease'
import { cellAt, centre } from '../../kit/basics/grid'
import { GOLD } from '../../kit/table/colors'
import type { Ui } from '../../kit/table/panel'
import { drawWall } from '../../kit/table/room'
import { feltTexture, paintSlab, type Slab } from '../../kit/table/textures'
import { BLACK, type Board, flips, moves, other, SIZE, type Side, WHITE } from './rules'

const CELL = 64
const FIELD = SIZE * CELL
const BOARD = { x: (800 - FIELD) / 2, y: 70 }
const GRID = { w: SIZE, h: SIZE, size: CELL, left: BOARD.x, top: BOARD.y }
/** The wooden frame around the felt. */
const FRAME = { side: 16, top: 10, bottom: 12 }
const WOOD: Slab = { wood: '#7a4a24', seed: 31, r: 10, shadow: [18, 5, 0.6], rim: ['rgba(255,220,165,0.3)', 2] }
/** Room around the frame for its shadow. */
const MARGIN = 22
const DISC = 0.41 * CELL

/** Seconds in which a new disc drops onto the board, and pixels that it comes from above. */
const DROP = { time: 0.2, height: 16 }

const FACES = {
  [BLACK]: { light: '#5c6169', deep: '#0c0d10', rim: '#1b1d22' },
  [WHITE]: { light: '#ffffff', deep: '#cfd3d6', rim: '#dfe2e4' },
}

/** A disc turning over: `t` below 0 while it waits, then from 0 to 1. */
export type Flip = { sq: number; t: number; to: Side }

export const middle = (sq: number) => centre(GRID, sq)

/** The square under a point, or −1. */
export const squareUnder = (x: number, y: number) => cellAt(GRID, x, y)

export const drawBackground = (env: Env, ui: Ui) => drawWall(env, ui, '#1c3a2c', '#0a1711')

export function drawBoard(ui: Ui) {
  const w = FIELD + 2 * (FRAME.side + MARGIN)
  const h = FIELD + FRAME.top + FRAME.bottom + 2 * MARGIN
  ui.blit('board', BOARD.x - FRAME.side - MARGIN, BOARD.y - FRAME.top - MARGIN, w, h, c => {
    c.translate(MARGIN, MARGIN)
    paintSlab(c, { x: 0, y: 0, w: w - 2 * MARGIN, h: h - 2 * MARGIN }, WOOD)
    c.translate(FRAME.side, FRAME.top)
    paintField(c)
  })
}

function paintField(ctx: Ctx) {
  ctx.save()
  ctx.beginPath()
  ctx.rect(0, 0, FIELD, FIELD)
  ctx.clip()
  feltTexture(ctx, 0, 0, FIELD, FIELD, '#1f8a4c', 9)
  ctx.strokeStyle = 'rgba(4,40,20,0.75)'
  ctx.lineWidth = 2
  ctx.beginPath()
  for (let i = 1; i < SIZE; i++) {
    ctx.moveTo(i * CELL, 0)
    ctx.lineTo(i * CELL, FIELD)
    ctx.moveTo(0, i * CELL)
    ctx.lineTo(FIELD, i * CELL)
  }
  ctx.stroke()
  ctx.fillStyle = '#04281a'
  for (const x of [2, 6]) {
    for (const y of [2, 6]) {
      disc(ctx, x * CELL, y * CELL, 4.5)
    }
  }
  ctx.restore()
  ctx.strokeStyle = 'rgba(0,0,0,0.55)'
  ctx.lineWidth = 3
  ctx.strokeRect(-1, -1, FIELD + 2, FIELD + 2)
}

/** `open` is the disc's width, from 0 (on its edge) to 1; `lift` its height over the board. */
export function drawDisc(ctx: Ctx, ui: Ui, side: Side, x: number, y: number, { r = DISC, open = 1, lift = 0 } = {}) {
  const half = Math.ceil(r) + 5
  ctx.save()
  ctx.translate(x, y)
  ctx.scale(open, 1)
  ui.blit(`shadow ${r}`, -half, -half, 2 * half, 2 * half, c => {
    c.fillStyle = stops(c.createRadialGradient(half, half + 3, 0.8 * r, half, half + 3, r + 2), {
      0: 'rgba(0,0,0,0.45)',
      1: 'rgba(0,0,0,0)',
    })
    c.fillRect(0, 0, 2 * half, 2 * half)
  })
  ui.blit(`disc ${side} ${r}`, -half, -half - lift, 2 * half, 2 * half, c => {
    c.translate(half, half)
    paintDisc(c, side, r)
  })
  ctx.restore()
}

function paintDisc(ctx: Ctx, side: Side, r: number) {
  const { light, deep } = FACES[side]
  // The other face shows below as the disc's thickness.
  disc(ctx, 0, 2.5, r, FACES[other(side)].rim)
  disc(
    ctx,
    0,
    0,
    r,
    stops(ctx.createRadialGradient(-0.35 * r, -0.4 * r, 0.08 * r, 0, 0, 1.05 * r), { 0: light, 1: deep }),
  )
  ring(ctx, { x: 0, y: 0 }, r - 0.8, side === BLACK ? 'rgba(255,255,255,0.14)' : 'rgba(0,0,0,0.1)', 1.2)
}

export function drawDiscs(ctx: Ctx, ui: Ui, board: Board, turning: readonly Flip[], last: number, age: number) {
  const lift = lerp(DROP.height, 0, ease(age / DROP.time))
  board.forEach((side, sq) => {
    if (!side) return
    const { x, y } = middle(sq)
    const flip = turning.find(flip => flip.sq === sq)
    if (flip) {
      const t = Math.max(0, Math.min(1, flip.t))
      const open = Math.max(0.04, Math.abs(Math.cos(Math.PI * t)))
      drawDisc(ctx, ui, t < 0.5 ? other(flip.to) : flip.to, x, y, { open, lift: 8 * Math.sin(Math.PI * t) })
    } else {
      drawDisc(ctx, ui, side as Side, x, y, { lift: sq === last ? lift : 0 })
    }
  })
  if (last < 0) return
  const { x, y } = middle(last)
  disc(ctx, x, y - lift, 4.5, '#e74c3c')
}

/** What the side may do: the move under the pointer with all that it turns over, and with `hints` the others. */
export function drawMoves(ctx: Ctx, ui: Ui, board: Board, side: Side, hints: boolean, clock: number) {
  const hovered = squareUnder(ui.pointerX, ui.pointerY)
  for (const sq of moves(board, side)) {
    const { x, y } = middle(sq)
    if (sq === hovered) {
      drawDisc(ctx, ui, side, x, y)
      disc(ctx, x, y + 1, DISC + 3, 'rgba(31,138,76,0.45)')
      for (const turned of flips(board, sq, side)) {
        const at = middle(turned)
        disc(ctx, at.x, at.y, 0.12 * CELL, GOLD)
      }
    } else if (hints) {
      const color = side === BLACK ? 'rgba(0,0,0,0.4)' : 'rgba(255,255,255,0.5)'
      disc(ctx, x, y, 8 + 1.5 * Math.sin(4 * clock), color)
    }
  }
}

/** A bar that is black and white in the proportion of the discs. */
export function drawBalance(ctx: Ctx, x: number, y: number, black: number) {
  const w = 120
  const h = 8
  ctx.save()
  boxPath(ctx, x, y, w, h, 4)
  ctx.clip()
  ctx.fillStyle = '#f4f5f6'
  ctx.fillRect(x, y, w, h)
  ctx.fillStyle = '#15171b'
  ctx.fillRect(x, y, w * black, h)
  ctx.restore()
  boxPath(ctx, x, y, w, h, 4)
  stroke(ctx, 'rgba(255,255,255,0.35)', 1)
}

export function drawNotice({ ctx, W, H, text }: Env, notice: string) {
  fillBox(ctx, W / 2 - 180, H / 2 - 26, 360, 52, 12, 'rgba(6,10,8,0.88)')
  text(notice, W / 2, H / 2 + 1, 20, GOLD)
}
