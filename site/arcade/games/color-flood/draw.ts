import type { Env } from '../../contract'
import { type Ctx, fillBox, stroke, wash } from '../../kit/basics/draw'
import type { Rect } from '../../kit/basics/geometry'
import { fitGrid, type Grid } from '../../kit/basics/grid'
import type { Game } from './rules'

/** A level with n colours uses the first n. */
export const PAL = ['#ff5e57', '#ffd32a', '#0be881', '#4bcffa', '#a55eea', '#ff9f1a']
const RGB = PAL.map(hex => [1, 3, 5].map(at => Number.parseInt(hex.slice(at, at + 2), 16)))

export const GREEN = '#7dffcf'
/** Seconds that the flood takes from one square to the next, and that a square takes to change its colour. */
const SPREAD = 0.025
const BLEND = 0.12

const AREA = { x: 60, y: 90, w: 430, h: 430 }

export type View = {
  t: number
  grid: Grid
  /** For each square the colour on display and the seconds until it takes its new one. */
  shown: number[]
  delay: number[]
}

export function makeView({ level, board }: Game): View {
  const grid = fitGrid(level.n, level.n, AREA)
  return { t: 0, grid, shown: [...board], delay: board.map(() => 0) }
}

/** The colours follow from the corner outwards. */
export function sweep(view: View, n: number, squares: number[]) {
  for (const at of squares) view.delay[at] = ((at % n) + Math.floor(at / n)) * SPREAD
}

export function advance(view: View, { board }: Game, dt: number) {
  view.t += dt
  board.forEach((c, at) => {
    if (view.delay[at] > 0) view.delay[at] -= dt
    else view.shown[at] = c
  })
}

function blend(from: number, to: number, k: number): string {
  return `rgb(${RGB[from].map((channel, i) => Math.trunc(channel + (RGB[to][i] - channel) * k)).join()})`
}

export function drawBackground({ ctx }: Env) {
  wash(ctx, '#123b35', '#081a18')
}

export function drawBoard(ctx: Ctx, { level: { n }, board }: Game, view: View) {
  const { grid, shown, delay } = view
  const { size, left, top } = grid
  const side = size * n
  fillBox(ctx, left - 8, top - 8, side + 16, side + 16, 12, '#000')
  board.forEach((c, at) => {
    const changing = shown[at] !== c && delay[at] > 0 && delay[at] < BLEND
    ctx.fillStyle = changing ? blend(shown[at], c, 1 - delay[at] / BLEND) : PAL[shown[at]]
    ctx.fillRect(left + (at % n) * size, top + Math.floor(at / n) * size, size, size)
  })
  // The squares of a row touch, so their bands of light and shade are one stripe; thin seams keep them apart.
  const band = 0.18 * size
  for (let row = 0; row < n; row++) {
    ctx.fillStyle = 'rgba(255,255,255,0.12)'
    ctx.fillRect(left, top + row * size, side, band)
    ctx.fillStyle = 'rgba(0,0,0,0.12)'
    ctx.fillRect(left, top + (row + 1) * size - band, side, band)
    ctx.fillRect(left + row * size, top, 1, side)
  }
  ctx.strokeStyle = '#fff'
  ctx.lineWidth = 3
  ctx.strokeRect(left + 1.5, top + 1.5, size - 3, size - 3)
}

export const colorButton = (c: number): Rect => ({
  x: 560 + 66 * (c % 3),
  y: 270 + 70 * Math.floor(c / 3),
  w: 56,
  h: 56,
})

/** `aimed`: the colour under a finger on the board. */
export function drawSide({ ctx, text }: Env, game: Game, level: number, t: number, aimed = -1) {
  const { n, colors, limit } = game.level
  const left = Math.max(0, limit - game.moves)
  text(`Level ${level + 1}`, 655, 100, 26, GREEN)
  text(`${n}×${n} · ${colors} colours`, 655, 130, 15, '#bfe5da')
  text(left, 655, 190, 56, left <= 2 ? '#ff6b6b' : '#fff')
  text('moves left', 655, 228, 15, '#bfe5da')
  for (let c = 0; c < colors; c++) {
    const { x, y, w, h } = colorButton(c)
    const grown = c === aimed ? 7 : c === game.hintC ? 4 + 3 * Math.sin(8 * t) : 0
    fillBox(ctx, x - grown, y - grown, w + 2 * grown, h + 2 * grown, 14, PAL[c])
    const current = c === game.board[0]
    stroke(ctx, current ? '#fff' : 'rgba(0,0,0,0.45)', current ? 4 : 2)
    text(c + 1, x + w / 2, y + h / 2 + 1, 22, 'rgba(0,0,0,0.6)')
  }
}
