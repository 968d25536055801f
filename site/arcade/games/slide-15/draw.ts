import type { Env } from '../../contract'
import {
  boxPath,
  fillBox,
  makeCanvas,
  type Picture,
  painted,
  paste,
  stroke,
  upright,
  wash,
} from '../../kit/basics/draw'
import type { Point, Rect } from '../../kit/basics/geometry'
import { cellAt, corner, type Grid } from '../../kit/basics/grid'
import { plural } from '../../kit/basics/number'
import { makeSubButton } from '../../kit/menu/buttons'
import { drawPicture } from './picture'
import { type Game, type Hint, isMovable, type Slide } from './rules'

export const SIZES = [3, 4, 5]
export const TEAL = '#5ee6c8'
export const GOLD = '#ffd36b'
const HOME = '#8ff0dc'
const GREY = '#9fb3b5'

/** The board's square, and the room between its tiles. */
const BOARD: Rect = { x: 165, y: 100, w: 470, h: 470 }
export const MIDDLE: Point = { x: BOARD.x + BOARD.w / 2, y: BOARD.y + BOARD.h / 2 }
const gapOf = (n: number) => (n === 5 ? 6 : 8)
const NUMBERS: Record<number, number> = { 3: 54, 4: 44, 5: 34 }

const button = (x: number, y: number): Rect => ({ x, y, w: 110, h: 50 })
export const SIZE_BTNS = SIZES.map((_, i) => button(22, 150 + 62 * i))
export const BTN = {
  undo: button(668, 150),
  hint: button(668, 212),
  picture: button(668, 274),
  shuffle: button(668, 336),
}

export type Best = { moves: number; time: number }

/** What only the screen knows of a board. */
export type View = {
  /** Every cell reaches half a gap beyond its tile. */
  at: Grid
  /** For each tile how far it still has to slide, in cells, and the glow of having come home, 1 to 0. */
  offsets: Point[]
  glows: number[]
  hint?: Hint & { left: number }
  seed: number
  picture: Picture
  t: number
}

export function makeView(n: number, seed: number): View {
  const gap = gapOf(n)
  const side = BOARD.w - 2 * gap
  const picture = makeCanvas(side, side, c => drawPicture(c, side, seed))
  return {
    at: { w: n, h: n, size: (BOARD.w - gap) / n, left: BOARD.x + gap / 2, top: BOARD.y + gap / 2 },
    offsets: Array.from({ length: n * n }, () => ({ x: 0, y: 0 })),
    glows: Array(n * n).fill(0),
    seed,
    picture,
    t: 0,
  }
}

/** Lets the tiles of a slide set out from where they were. */
export function setOut({ at: { w }, offsets, glows }: View, slides: readonly Slide[]) {
  for (const { tile, from, to } of slides) {
    offsets[tile] = { x: (from % w) - (to % w), y: Math.floor(from / w) - Math.floor(to / w) }
    if (tile === to + 1) glows[tile] = 1
  }
}

export function advance(view: View, dt: number) {
  const nearer = (v: number) => Math.sign(v) * Math.max(0, Math.abs(v) - 10 * dt)
  view.offsets = view.offsets.map(({ x, y }) => ({ x: nearer(x), y: nearer(y) }))
  view.glows = view.glows.map(glow => Math.max(0, glow - 2 * dt))
  if (view.hint) view.hint.left -= dt
  view.t += dt
}

const background = painted(800, 600, ctx => {
  wash(ctx, '#123330', '#07130f')
  fillBox(ctx, BOARD.x + 4, BOARD.y + 8, BOARD.w, BOARD.h, 14, 'rgba(0,0,0,0.4)')
  fillBox(ctx, BOARD.x, BOARD.y, BOARD.w, BOARD.h, 14, '#1b2a2c')
})

export function makePainter(env: Env) {
  const { ctx, text, pointer } = env
  const colors = { fill: '#1abc9c', edge: HOME, ink: '#082520', subInk: '#0d3a32', size: 17 }
  const paint = makeSubButton(env, colors)

  function buttons({ n, history }: Game, asPicture: boolean, bests: readonly (Best | undefined)[]) {
    text('Board', 77, 128, 14, GREY)
    SIZES.forEach((size, i) => {
      const best = bests[i]
      paint(SIZE_BTNS[i], `${size}×${size}`, best ? `best ${best.moves}` : '', size === n)
    })
    paint(BTN.undo, '↶ Undo', 'U key', false, history.length > 0)
    paint(BTN.hint, '💡 Hint', 'H key')
    paint(BTN.picture, asPicture ? '🖼 Picture' : '🔢 Numbers', 'V key', asPicture)
    paint(BTN.shuffle, '⟳ Shuffle', 'new puzzle')
  }

  function tile(game: Game, view: View, i: number, asPicture: boolean) {
    const { at, offsets, glows, hint, t } = view
    const v = game.board[i]
    const gap = gapOf(game.n)
    const s = at.size - gap
    const isHome = v === i + 1
    const isLifted = isMovable(game, i) && cellAt(at, pointer.x, pointer.y) === i
    const place = corner(at, i)
    const x = place.x + gap / 2 + offsets[v].x * at.size
    const y = place.y + gap / 2 + offsets[v].y * at.size - (isLifted ? 2 : 0)

    fillBox(ctx, x + 2, y + 4, s, s, 10, 'rgba(0,0,0,0.3)')
    if (asPicture) slice(view, v, x, y, s, isHome, isLifted)
    else {
      const hue = isHome ? 165 : 200
      const light = isLifted ? 10 : 0
      ctx.fillStyle = upright(ctx, y, y + s, `hsl(${hue},55%,${48 + light}%)`, `hsl(${hue},55%,${34 + light}%)`)
      fillBox(ctx, x, y, s, s, 10)
      fillBox(ctx, x + 4, y + 4, s - 8, s / 3, 7, 'rgba(255,255,255,0.09)')
      text(v, x + s / 2, y + s / 2 + 2, NUMBERS[game.n])
    }
    if (glows[v]) outline(x, y, s, 2, HOME, glows[v])
    if (hint?.cell === i) outline(x, y, s, 3, GOLD, 0.6 + 0.4 * Math.sin(8 * t))
  }

  /** The part of the picture that belongs to the tile's home. */
  function slice(
    { at, picture }: View,
    v: number,
    x: number,
    y: number,
    s: number,
    isHome: boolean,
    isLifted: boolean,
  ) {
    const home = { x: ((v - 1) % at.w) * at.size, y: Math.floor((v - 1) / at.w) * at.size }
    ctx.save()
    boxPath(ctx, x, y, s, s, 10)
    ctx.clip()
    paste(ctx, picture, x - home.x, y - home.y)
    ctx.restore()
    fillBox(ctx, x + 5, y + 5, 26, 20, 6, 'rgba(0,0,0,0.55)')
    text(v, x + 18, y + 15, 13, isHome ? HOME : '#fff')
    if (isLifted) outline(x, y, s, 0, '#fff', 0.6, 2)
  }

  function outline(x: number, y: number, s: number, out: number, color: string, alpha: number, width = 4) {
    ctx.globalAlpha = alpha
    boxPath(ctx, x - out, y - out, s + 2 * out, s + 2 * out, 10 + out)
    stroke(ctx, color, width)
    ctx.globalAlpha = 1
  }

  /** The line under the board: what the hint says, or how to begin. */
  function advice({ started }: Game, { hint }: View) {
    if (hint && hint.left > 0) {
      ctx.globalAlpha = Math.min(1, hint.left)
      text(hint.len ? `${plural(hint.len, 'move')} to solve (optimal)` : 'Try this tile', 400, 588, 16, GOLD)
      ctx.globalAlpha = 1
    } else if (!started) text('Tap a tile next to the gap — rows top-down is a good plan', 400, 588, 15, GREY)
  }

  return (game: Game, view: View, asPicture: boolean, bests: readonly (Best | undefined)[]) => {
    const { n, moves, time, board } = game
    paste(ctx, background(), 0, 0)
    text(`SLIDE ${n * n - 1}`, 400, 44, 34, TEAL)
    text(`Moves ${moves}`, 165, 80, 17, GREY, 'left')
    text(`⏱ ${Math.floor(time)}s`, 635, 80, 17, GREY, 'right')
    buttons(game, asPicture, bests)
    if (asPicture) {
      ctx.globalAlpha = 0.12
      paste(ctx, view.picture, BOARD.x + gapOf(n), BOARD.y + gapOf(n))
      ctx.globalAlpha = 1
    }
    board.forEach((v, i) => {
      if (v) tile(game, view, i, asPicture)
    })
    advice(game, view)
  }
}

/** The height at which a row's middle lies. */
export const rowY = ({ at: { size, top } }: View, row: number) => top + (row + 0.5) * size
