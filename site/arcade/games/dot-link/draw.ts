import type { Env } from '../../contract'
import { type Ctx, disc, fillBox, ring, shade, stroke, wash } from '../../kit/basics/draw'
import { centre, corner, fitGrid, type Grid } from '../../kit/basics/grid'
import { complete, type Game, owner, type Path } from './rules'

/** The colour of each pair. */
export const COLORS = [
  '#ff4757',
  '#2ed573',
  '#1e90ff',
  '#ffa502',
  '#a55eea',
  '#00d2d3',
  '#ff6b81',
  '#eccc68',
  '#7bed9f',
  '#ffffff',
  '#c56cf0',
  '#ff9f43',
  '#5f27cd',
  '#10ac84',
]
/** The pair in dark violet, on which only a white letter can be read. */
const DARK_PAIR = 12
/** With more pairs than this some colours are close relatives: the dots carry letters as well. */
const PLAIN_PAIRS = 6

export const PINK = '#fd79a8'
export const GOLD = '#ffeaa7'
const TOP = 80

export type View = {
  t: number
  grid: Grid
  /** For each pair 1 when it has just been linked, then falling to 0. */
  glow: number[]
}

export function makeView({ level: { n, sol } }: Game): View {
  const grid = fitGrid(n, n, { x: 180, y: TOP, w: 440, h: 440 })
  return { t: 0, grid: { ...grid, top: TOP }, glow: sol.map(() => 0) }
}

export function advance(view: View, dt: number) {
  view.t += dt
  view.glow = view.glow.map(glow => Math.max(0, glow - 1.5 * dt))
}

export function drawBackground({ ctx }: Env) {
  wash(ctx, '#3a1530', '#12060f')
}

/** `held` is the pair being drawn; −1 when none is. */
export function drawBoard({ ctx, text }: Env, game: Game, view: View, held: number) {
  const { grid, glow, t } = view
  const { size, left, top } = grid
  const { n, dotAt } = game.level
  const side = size * n
  fillBox(ctx, left - 8, top - 8, side + 16, side + 16, 14, '#000')

  owner(game).forEach((pair, k) => {
    const { x, y } = corner(grid, k)
    ctx.fillStyle = '#1d1420'
    ctx.fillRect(x, y, size, size)
    if (pair < 0) return
    ctx.globalAlpha = 0.2
    ctx.fillStyle = COLORS[pair]
    ctx.fillRect(x, y, size, size)
    ctx.globalAlpha = 1
  })
  ctx.beginPath()
  for (let i = 0; i <= n; i++) {
    ctx.moveTo(left + i * size, top)
    ctx.lineTo(left + i * size, top + side)
    ctx.moveTo(left, top + i * size)
    ctx.lineTo(left + side, top + i * size)
  }
  stroke(ctx, 'rgba(255,255,255,0.1)', 1)

  game.paths.forEach((path, pair) => {
    if (path.length > 1) drawPipe(ctx, grid, path, COLORS[pair], size * (0.32 + 0.1 * glow[pair]))
  })

  dotAt.forEach((pair, k) => {
    if (pair < 0) return
    const { x, y } = centre(grid, k)
    const linked = complete(game, pair)
    const r = size * (0.34 + (linked ? 0.02 * Math.sin(4 * t) : 0))
    disc(ctx, x, y, r, shade(COLORS[pair], -50))
    disc(ctx, x, y - 0.04 * r, 0.93 * r, COLORS[pair])
    disc(ctx, x - 0.36 * r, y - 0.42 * r, 0.2 * r, 'rgba(255,255,255,0.4)')
    if (game.paths.length > PLAIN_PAIRS) {
      text(String.fromCharCode(65 + pair), x, y + 1, 0.36 * size, pair === DARK_PAIR ? '#fff' : 'rgba(0,0,0,0.6)')
    }
    if (!linked) return
    ring(ctx, { x, y }, 0.38 * size, '#fff', 2)
  })

  const end = game.paths[held]?.at(-1)
  if (end === undefined) return
  const { x, y } = centre(grid, end)
  ctx.globalAlpha = 0.4
  disc(ctx, x, y, 0.6 * size, COLORS[held])
  ctx.globalAlpha = 1
}

/** A line through the middles of its squares, with a streak of light along it. */
function drawPipe(ctx: Ctx, grid: Grid, path: Path, color: string, width: number) {
  ctx.lineCap = ctx.lineJoin = 'round'
  ctx.beginPath()
  for (const k of path) {
    const { x, y } = centre(grid, k)
    ctx.lineTo(x, y)
  }
  stroke(ctx, color, width)
  stroke(ctx, 'rgba(255,255,255,0.22)', 0.3 * width)
}
