import type { Env } from '../../contract'
import { type Ctx, fillBox, makeCanvas, type Picture, wash } from '../../kit/basics/draw'
import { centre, corner, fitGrid, type Grid } from '../../kit/basics/grid'
import { textIn } from '../../kit/basics/text'
import { combosFor, type Game, isDouble, type Run, runState } from './rules'

export const BLUE = '#48dbfb'
export const GOLD = '#feca57'
const PALE = '#e8f6fa'
const CLUES = { open: PALE, right: '#1dd1a1', wrong: '#ff6b6b' }

/** What only the screen knows of an attempt: where the board is, and the swelling of fresh digits, 1 to 0. */
export type View = { at: Grid; pops: number[] }

export const makeView = ({ grid }: Game): View => ({
  at: fitGrid(grid.n, grid.n, { x: 30, y: 70, w: 470, h: 470 }, 64),
  pops: grid.solution.map(() => 0),
})

export function advance(view: View, dt: number) {
  view.pops = view.pops.map(pop => Math.max(0, pop - 4 * dt))
}

/** Dusk over squared paper. */
export function makeBackground(W: number, H: number): Picture {
  return makeCanvas(W, H, ctx => {
    wash(ctx, '#0f2f3f', '#071720')
    ctx.fillStyle = 'rgba(120,220,255,0.035)'
    for (let x = 20; x < W; x += 40) ctx.fillRect(x, 0, 1, H)
    for (let y = 20; y < H; y += 40) ctx.fillRect(0, y, W, 1)
  })
}

export function drawBoard({ ctx, text }: Env, game: Game, { at, pops }: View) {
  const { grid, values, sel } = game
  const { size, left, top } = at
  const side = size * grid.n
  fillBox(ctx, left - 3, top - 3, side + 6, side + 6, 5, '#000')
  const near = new Set(grid.runsOf[sel].flatMap(({ cells }) => cells))
  grid.solution.forEach((digit, cell) => {
    const { x, y } = corner(at, cell)
    ctx.fillStyle = !digit ? '#25343b' : cell === sel ? '#ffeaa7' : near.has(cell) ? '#dff4fa' : '#f5fbfd'
    ctx.fillRect(x + 1, y + 1, size - 2, size - 2)
    if (!values[cell]) return
    const { x: mx, y: my } = centre(at, cell)
    const high = Math.floor(0.55 * size * (1 + 0.3 * pops[cell]))
    text(values[cell], mx, my + 1, high, isDouble(game, cell) ? '#e74c3c' : '#1e3a4a')
  })
  drawSlashes(ctx, game, at)
  for (const run of grid.runs) {
    const { x, y } = corner(at, run.clue)
    const state = runState(game, run)
    const color = state === 'open' && run.cells.includes(sel) ? GOLD : CLUES[state]
    const [right, down] = run.across ? [0.72, 0.3] : [0.28, 0.72]
    text(run.sum, x + right * size, y + down * size, Math.floor(0.3 * size), color)
  }
}

/** The lines between the sums across and down. */
function drawSlashes(ctx: Ctx, { grid }: Game, at: Grid) {
  ctx.strokeStyle = 'rgba(255,255,255,0.35)'
  ctx.lineWidth = 1
  ctx.beginPath()
  for (const clue of new Set(grid.runs.map(run => run.clue))) {
    const { x, y } = corner(at, clue)
    ctx.moveTo(x + 2, y + 2)
    ctx.lineTo(x + at.size - 2, y + at.size - 2)
  }
  ctx.stroke()
}

/** What the runs through the selected square can be made of. */
export function drawCombos(env: Env, { grid, sel }: Game) {
  grid.runsOf[sel].forEach(({ across, sum, cells }: Run, i) => {
    const y = 340 + 46 * i
    const combos = combosFor(cells.length, sum)
    const more = combos.length > 4 ? ` +${combos.length - 4}` : ''
    env.text(`${across ? 'Across' : 'Down'} ${sum} in ${cells.length}:`, 535, y, 14, GOLD, 'left')
    textIn(env, 250, combos.slice(0, 4).join('  ') + more, 535, y + 20, 14, PALE, 'left')
  })
}
