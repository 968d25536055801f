import type { Env } from '../../contract'
import {
  type Ctx,
  centreText,
  fillBox,
  makeCanvas,
  type Picture,
  painted,
  paste,
  ring,
  roundLine,
  wash,
} from '../../kit/basics/draw'
import { centre, type Grid } from '../../kit/basics/grid'
import { asTime } from '../../kit/levels/times'
import type { Game } from './rules'

/** One for each found word, in this order. */
export const MARKERS = [
  '#ff7675',
  '#74b9ff',
  '#55efc4',
  '#ffeaa7',
  '#a29bfe',
  '#fd79a8',
  '#81ecec',
  '#fab1a0',
  '#badc58',
  '#f8a5c2',
  '#7ed6df',
  '#e056fd',
  '#ffbe76',
]
export const GOLD = '#fdcb6e'
/** Middle of the word list. */
const LIST_X = 670

/** What only the screen knows of a grid. */
export type View = {
  grid: Grid
  letters: Picture
  /** The cell that a hint points at, and for how many seconds. */
  hint: { cell: number; left: number }
  /** Drags that were no word. */
  missed: { cells: number[]; left: number }[]
  t: number
}

export function makeView({ n, letters }: Game): View {
  const size = Math.floor(500 / n)
  const grid = { w: n, h: n, size, left: 30 + (500 - size * n) / 2, top: 80 }
  return { grid, letters: paintLetters(grid, letters), hint: { cell: -1, left: 0 }, missed: [], t: 0 }
}

export function advance(view: View, dt: number) {
  view.t += dt
  view.hint.left -= dt
  for (const mark of view.missed) mark.left -= dt
  view.missed = view.missed.filter(({ left }) => left > 0)
}

/** On a layer of their own: the markers go between them and the paper. */
function paintLetters(grid: Grid, letters: readonly string[]): Picture {
  return makeCanvas(800, 600, c => {
    centreText(c, `bold ${Math.floor(0.55 * grid.size)}px ui-monospace, Menlo, Consolas, monospace`)
    c.fillStyle = '#3b2f1a'
    letters.forEach((letter, cell) => {
      const { x, y } = centre(grid, cell)
      c.fillText(letter, x, y + 1)
    })
  })
}

export function drawBackground(ctx: Ctx) {
  paste(ctx, backdrop(), 0, 0)
}

const backdrop = painted(800, 600, c => {
  wash(c, '#3a2d14', '#171006')
})

export function drawGrid(ctx: Ctx, { found }: Game, view: View, drag: readonly number[]) {
  const { grid, letters, hint, missed, t } = view
  const { size, left, top, w } = grid
  const side = size * w + 20
  fillBox(ctx, left - 8, top - 5, side, side, 14, 'rgba(0,0,0,0.35)')
  fillBox(ctx, left - 10, top - 10, side, side, 14, '#fbf3df')
  found.forEach(({ cells }, i) => {
    capsule(ctx, grid, cells, MARKERS[i], 0.75)
  })
  for (const { cells, left } of missed) capsule(ctx, grid, cells, '#d63031', 1.5 * left)
  if (drag.length) capsule(ctx, grid, drag, '#0984e3', 0.45)
  if (hint.left > 0) {
    const { x, y } = centre(grid, hint.cell)
    ring(ctx, { x, y }, size * (0.42 + 0.06 * Math.sin(8 * t)), '#e17055', 3)
  }
  paste(ctx, letters, 0, 0)
}

/** The stroke of a marker pen from the first cell to the last. */
function capsule(ctx: Ctx, grid: Grid, cells: readonly number[], color: string, opacity: number) {
  const from = centre(grid, cells[0])
  const to = centre(grid, cells[cells.length - 1])
  ctx.save()
  ctx.globalAlpha = opacity
  roundLine(ctx, color, 0.78 * grid.size, from.x, from.y, to.x, to.y)
  ctx.restore()
}

export function drawList({ ctx, text }: Env, { theme, words, found, time }: Game) {
  text(`⏱ ${asTime(time)}   ${found.length}/${words.length}`, LIST_X, 30, 20)
  fillBox(ctx, 550, 70, 240, 380, 14, 'rgba(0,0,0,0.35)')
  text(theme, LIST_X, 96, 24, GOLD)
  words.forEach((word, i) => {
    const y = 130 + (i * 0.95 * 300) / Math.max(10, words.length)
    const color = word.found ? MARKERS[found.indexOf(word)] : '#f5ecd5'
    text(word.text, LIST_X, y, 17, color)
    if (!word.found) return
    const reach = 6.5 * word.text.length
    ctx.fillStyle = color
    ctx.fillRect(LIST_X - reach, y - 1, 2 * reach, 2)
  })
}
