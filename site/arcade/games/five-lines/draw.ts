import type { Env } from '../../contract'
import { boxPath, type Ctx, disc, fillBox, oval, stops, stroke, wash } from '../../kit/basics/draw'
import { lerp } from '../../kit/basics/ease'
import { centre, corner, type Grid } from '../../kit/basics/grid'
import { stamp } from '../../kit/paint/stamp'
import { EMPTY, type Game, N, reach } from './rules'

export const GRID: Grid = { w: N, h: N, size: 56, left: 36, top: 44 }
export const VIOLET = '#a29bfe'
export const GOLD = '#ffe066'
const GREY = '#b5b0d8'
/** The middle of the panel beside the board. */
const PANEL_X = 675

/** The light and the dark shade of every colour. */
export const PAL = [
  ['#ff6b6b', '#a61e1e'],
  ['#4dabf7', '#1b5fa0'],
  ['#69db7c', '#1f7a35'],
  ['#ffd43b', '#b88a00'],
  ['#da77f2', '#7b2296'],
  ['#ff922b', '#a8530a'],
  ['#3bc9db', '#0b7285'],
]

const R = 0.38 * GRID.size
/** Squares a second of a rolling ball, and seconds in which a new one grows. */
const PACE = 22
const GROW = 0.25

/** What only the screen knows. Squares are −1 when there is none. */
export type View = {
  t: number
  cursor: number
  selected: number
  /** How large the ball of every square is, 0 to 1. */
  growth: number[]
  /** The ball that found no way shakes for `left` more seconds. */
  stuck: { cell: number; left: number }
  /** A rolling ball has come `at` steps along its path. */
  moving?: { path: number[]; color: number; at: number }
}

export const makeView = (): View => ({
  t: 0,
  cursor: (N * N - 1) / 2,
  selected: -1,
  growth: Array(N * N).fill(1),
  stuck: { cell: -1, left: 0 },
})

/** Moves all that moves; true when the rolling ball has arrived. */
export function advance(view: View, dt: number): boolean {
  view.t += dt
  view.growth = view.growth.map(k => Math.min(1, k + dt / GROW))
  view.stuck.left = Math.max(0, view.stuck.left - dt)
  if (!view.moving) return false
  view.moving.at += PACE * dt
  return view.moving.at >= view.moving.path.length - 1
}

/** `lift` is its height above the board, where its shadow stays. */
function ball(ctx: Ctx, color: number, x: number, y: number, r: number, lift = 0) {
  if (r <= 0.5) return
  ctx.save()
  ctx.translate(x, y)
  ctx.scale(r / R, r / R)
  stamp(ctx, 'shadow', 2 * R + 8, 2 * R + 8, c => {
    oval(c, 0, 0.82 * R, 0.8 * R, 0.28 * R, 'rgba(0,0,0,0.4)')
  })
  ctx.translate(0, -lift)
  stamp(ctx, `ball ${color}`, 2 * R + 2, 2 * R + 2, c => {
    const [light, dark] = PAL[color]
    c.fillStyle = stops(c.createRadialGradient(-0.35 * R, -0.4 * R, 0.05 * R, 0, 0, R), {
      0: '#fff',
      0.25: light,
      1: dark,
    })
    disc(c, 0, 0, R)
  })
  ctx.restore()
}

export function drawBackground({ ctx }: Env) {
  wash(ctx, '#1d1842', '#0a0820')
}

function drawSquares(ctx: Ctx, { board }: Game, { selected, cursor }: View, playing: boolean) {
  fillBox(ctx, GRID.left - 8, GRID.top - 8, 520, 520, 14, '#0d0b26')
  const open = selected < 0 ? [] : reach(board, selected)
  for (let cell = 0; cell < N * N; cell++) {
    const { x, y } = corner(GRID, cell)
    const free = open[cell] !== undefined && cell !== selected
    // With nine squares to a row, neighbours are even and odd in turn.
    fillBox(ctx, x + 2, y + 2, 52, 52, 8, free ? '#2c2766' : cell % 2 ? '#201b4f' : '#1c1846')
    if (!playing || cell !== cursor) continue
    boxPath(ctx, x + 3, y + 3, 50, 50, 7)
    stroke(ctx, 'rgba(255,255,255,0.35)', 2)
  }
}

export function drawBoard(ctx: Ctx, game: Game, view: View, playing: boolean) {
  drawSquares(ctx, game, view, playing)
  const { t, growth, selected, stuck, moving } = view
  game.board.forEach((color, cell) => {
    if (color === EMPTY) return
    const { x, y } = centre(GRID, cell)
    const shift = cell === stuck.cell && stuck.left ? 4 * Math.sin(60 * stuck.left) : 0
    ball(ctx, color, x + shift, y, R * growth[cell], cell === selected ? 8 * Math.abs(Math.sin(7 * t)) : 0)
  })
  if (!moving) return
  const { path, color, at } = moving
  const step = Math.min(Math.floor(at), path.length - 2)
  const from = centre(GRID, path[step])
  const to = centre(GRID, path[step + 1])
  const k = Math.min(1, at - step)
  ball(ctx, color, lerp(from.x, to.x, k), lerp(from.y, to.y, k), R)
}

export function drawPanel({ ctx, text }: Env, { score, lines, next }: Game, mode: string, best: number) {
  text(mode, PANEL_X, 70, 24, VIOLET)
  text('Score', PANEL_X, 120, 15, GREY)
  text(score, PANEL_X, 150, 38)
  text(`Best ${Math.max(best, score)}`, PANEL_X, 186, 15, GOLD)
  text('Next', PANEL_X, 240, 15, GREY)
  fillBox(ctx, 595, 258, 160, 60, 12, '#0d0b26')
  next.forEach((color, i) => {
    ball(ctx, color, PANEL_X + 50 * (i - 1), 288, 18)
  })
  text(`Lines ${lines}`, PANEL_X, 350, 18)
}
