import type { Env } from '../../contract'
import {
  at,
  boxPath,
  type Ctx,
  centreText,
  disc,
  fillBox,
  kept,
  makeCanvas,
  type Picture,
  paste,
  stroke,
  upright,
  wash,
} from '../../kit/basics/draw'
import { back, ease } from '../../kit/basics/ease'
import type { Point } from '../../kit/basics/geometry'
import { cellAt, centre, corner, type Grid } from '../../kit/basics/grid'
import { TAU } from '../../kit/basics/number'
import { textIn } from '../../kit/basics/text'
import type { makeBestTimes } from '../../kit/levels/times'
import type { makeFlatButtons } from '../../kit/menu/buttons'
import { drawLoupe, R } from '../../kit/paint/loupe'
import { distance, flags, type Game, LEVELS, RUSH_TIME, safeCells } from './rules'

export const GREEN = '#58d68d'
export const RED = '#ff6b6b'
export const GOLD = '#ffd36b'
const FRAME = '#12171e'
const DARK_RED = '#c0392b'
const INKS = ['', '#5dade2', GREEN, '#ec7063', '#af7ac5', '#f5b041', '#48c9b0', '#ecf0f1', '#aab7b8']

/** Seconds until a press counts as a long one. */
export const LONG = 0.4

/** A pressed cell, and where the finger or the mouse lies. */
export type Press = Point & {
  cell: number
  /** Seconds. */
  age: number
  byFinger: boolean
  /** The finger has left the cell it came down on. */
  slid: boolean
  /** Letting go acts as the other mode would. */
  turned: boolean
}

/** What only the screen knows of a field. The lists hold a value for every cell. */
export type View = {
  grid: Grid
  /** How far each cell has been revealed, 0 to 1, and the seconds before that begins. */
  shown: number[]
  delay: number[]
  /** How far each flag has popped in. */
  flags: number[]
  /** The green that the wave of a win leaves behind. */
  tint: number[]
  /** The wave that a win sends over the field: the cell it starts from, and how many cells far it has come. */
  wave?: { from: number; r: number }
  /** The mine that ended the game; −1 for none. */
  boom: number
  /** The keyboard's cell; −1 while it isn't used. */
  cursor: number
  /** By pointer id. */
  presses: Map<number, Press>
  /** Seconds. */
  t: number
  /** The field with every cell closed. */
  field: Picture
}

export function makeView({ level, columns, rows }: Game): View {
  const { size } = LEVELS[level]
  const all = () => Array<number>(columns * rows).fill(0)
  const grid: Grid = {
    w: columns,
    h: rows,
    size,
    left: Math.round((800 - columns * size) / 2),
    top: 64 + Math.round((528 - rows * size) / 2),
  }
  const field = makeCanvas(800, 600, c => {
    paintGround(c, grid)
    for (let cell = 0; cell < columns * rows; cell++) {
      const { x, y } = corner(grid, cell)
      paste(c, closedTile(size, PLAIN), x, y)
    }
  })
  return {
    grid,
    field,
    shown: all(),
    delay: all(),
    flags: all(),
    tint: all(),
    presses: new Map(),
    boom: -1,
    cursor: -1,
    t: 0,
  }
}

export function advance(view: View, game: Game, dt: number) {
  view.t += dt
  if (view.wave) view.wave.r += 14 * dt
  for (let cell = 0; cell < game.open.length; cell++) {
    if (view.delay[cell] > 0) view.delay[cell] -= dt
    else if (game.open[cell]) view.shown[cell] = Math.min(1, view.shown[cell] + 5 * dt)
    view.flags[cell] = Math.min(1, view.flags[cell] + 5 * dt)
    if (view.wave && distance(game, view.wave.from, cell) < view.wave.r) {
      view.tint[cell] = Math.min(1, view.tint[cell] + 3 * dt)
    }
  }
}

function paintGround(ctx: Ctx, { size, left, top, w, h }: Grid) {
  wash(ctx, '#2b3542', '#141a22')
  fillBox(ctx, left - 8, top - 8, w * size + 16, h * size + 16, 12, FRAME)
  stroke(ctx, '#3d4a5a', 2)
}

// Top bar

export type Actions = { choose(level: number): void; hint(): void; flagMode(): void }

export function drawBar(
  env: Env,
  { button }: Pick<ReturnType<typeof makeFlatButtons>, 'button'>,
  game: Game,
  times: ReturnType<typeof makeBestTimes>,
  flagMode: boolean,
  act: Actions,
) {
  const { ctx, text } = env
  const { level, time, state, rush, rushAt, opened } = game
  LEVELS.forEach(({ name }, i) => {
    const x = 14 + 80 * i
    const best = times.of(i)
    const ink = i === level ? '#10202c' : '#e4ebf2'
    button(x, 14, 74, 36, '', () => act.choose(i), i === level ? '#5dade2' : undefined)
    textIn(env, 62, name, x + 37, best ? 27 : 33, 15, ink)
    if (best) text(`★ ${best}s`, x + 37, 42, 10, ink)
  })
  const left = game.mines - flags(game)
  text(`💣 ${left}`, 340, 33, 19, left < 0 ? RED : '#e4ebf2', 'left')
  const late = state === 'play' && times.isPast(level, time)
  text(`⏱ ${Math.floor(time)}`, 420, 33, 19, late ? '#e59866' : '#e4ebf2', 'left')
  const since = time - rushAt
  if (rush >= 4 && state === 'play' && since < RUSH_TIME) {
    ctx.globalAlpha = 1 - since / RUSH_TIME
    text(`⚡x${rush}`, 500, 33, 14, GOLD)
    ctx.globalAlpha = 1
  }
  button(538, 14, 96, 36, '', act.hint)
  text('💡 Hint', 586, 33, 16, GOLD)
  button(642, 14, 144, 36, `🚩 Flag: ${flagMode ? 'ON' : 'off'}`, act.flagMode, flagMode ? DARK_RED : undefined, 16)

  fillBox(ctx, 14, 55, 772, 5, 2.5, 'rgba(255,255,255,0.1)')
  if (!opened) return
  fillBox(ctx, 14, 55, Math.max(5, (772 * opened) / safeCells(game)), 5, 2.5, state === 'lost' ? DARK_RED : GREEN)
}

// Field

export function drawField(env: Env, game: Game, view: View) {
  const { ctx } = env
  const { grid, cursor, field, shown, delay } = view
  const { size } = grid
  paste(ctx, field, 0, 0)
  drawChanged(env, game, view)
  for (let cell = 0; cell < game.open.length; cell++) {
    if (!game.open[cell] || delay[cell] > 0) {
      if (game.flag[cell]) drawFlag(env, game, view, cell)
    } else if (shown[cell] < 1 && cell !== view.boom) drawCover(ctx, view, cell)
  }
  if (game.hintCell >= 0 && !game.open[game.hintCell]) {
    const { x, y } = corner(grid, game.hintCell)
    ctx.globalAlpha = 0.6 + 0.4 * Math.sin(8 * view.t)
    boxPath(ctx, x + 2, y + 2, size - 4, size - 4, 6)
    stroke(ctx, GOLD, 3)
    ctx.globalAlpha = 1
  }
  if (cursor < 0) return
  const { x, y } = corner(grid, cursor)
  ctx.strokeStyle = GOLD
  ctx.lineWidth = 2
  ctx.strokeRect(x + 1, y + 1, size - 2, size - 2)
}

/** Over all else, so that a finger's cell is seen in the top rows too. */
export function drawPresses(env: Env, game: Game, view: View) {
  for (const press of view.presses.values()) {
    if (press.byFinger) drawFinger(env, game, view, press)
    else if (press.age > 0.1) drawHeld(env.ctx, press, 24, press)
  }
}

/** The time until a press counts as a long one, as an arc that closes. */
function drawHeld(ctx: Ctx, { x, y }: Point, r: number, { age }: Press) {
  ctx.beginPath()
  ctx.arc(x, y, r, -Math.PI / 2, -Math.PI / 2 + TAU * Math.min(1, age / LONG))
  stroke(ctx, GOLD, 5)
}

/** The cell under the finger, with the ring of a held press around it. A quick tap shows none. */
function drawFinger(env: Env, game: Game, view: View, press: Press) {
  const { ctx, W, H } = env
  const { cell, age, slid } = press
  if (cell < 0 || (age < 0.08 && !slid)) return
  const eye = drawLoupe(env, press, centre(view.grid, cell), view.grid.size, () => {
    ctx.fillStyle = FRAME
    ctx.fillRect(-W, -H, 3 * W, 3 * H)
    drawField(env, game, view)
  })
  if (!slid) drawHeld(ctx, eye, R, press)
}

/** Top and bottom of a closed cell: at rest, under the pointer or the cursor, and pressed. */
const TILES = [
  ['#66788c', '#465467'],
  ['#8da2b8', '#5f7288'],
  ['#2c3643', '#333f4d'],
]
const [PLAIN, LIT, SUNK] = [0, 1, 2]

/** Cells that stay as they are, each painted once. */
const tile = (key: string, size: number, paint: (ctx: Ctx) => void) => kept(key, () => makeCanvas(size, size, paint))

const closedTile = (size: number, look: number) => tile(`${size} ${look}`, size, ctx => paintTile(ctx, size, look))

/** The cells that differ from the closed field. */
function drawChanged({ ctx, pointer }: Env, game: Game, view: View) {
  const { presses, cursor, shown, delay, tint } = view
  const { size } = view.grid
  const hover = game.state === 'play' ? cellAt(view.grid, pointer.x, pointer.y) : -1
  const pressed = new Set([...presses.values()].map(press => press.cell))
  for (let cell = 0; cell < game.open.length; cell++) {
    const { x, y } = corner(view.grid, cell)
    if (game.open[cell] && delay[cell] <= 0) {
      const count = game.counts[cell]
      const ground = cell === view.boom ? DARK_RED : isOdd(game, cell) ? '#262d37' : '#232932'
      const paint = (ctx: Ctx) =>
        paintOpen(ctx, size, ground, tint[cell], game.mine[cell] ? 'mine' : count, shown[cell])
      const rests = shown[cell] === 1 && tint[cell] % 1 === 0 && !game.mine[cell]
      if (rests) paste(ctx, tile(`${size} ${ground} ${tint[cell]} ${count}`, size, paint), x, y)
      else at(ctx, { x, y }, () => paint(ctx))
    } else if (pressed.has(cell) && !game.flag[cell]) paste(ctx, closedTile(size, SUNK), x, y)
    else if (cell === hover || cell === cursor) paste(ctx, closedTile(size, LIT), x, y)
  }
}

const isOdd = ({ columns }: Game, cell: number) => ((cell % columns) + Math.floor(cell / columns)) % 2 === 1

/** `tint`: how far the won field has turned green. `k`: how far the cell has opened. */
function paintOpen(ctx: Ctx, size: number, ground: string, tint: number, holds: number | 'mine', k: number) {
  ctx.fillStyle = ground
  ctx.fillRect(0, 0, size, size)
  if (tint && holds !== 'mine') {
    ctx.fillStyle = `rgba(88,214,141,${0.18 * tint})`
    ctx.fillRect(0, 0, size, size)
  }
  if (holds === 'mine') return drawMine(ctx, size / 2, size / 2, 0.26 * size * k)
  if (!holds || !k) return
  centreText(ctx, `bold ${Math.round(0.58 * size) * (0.4 + 0.6 * back(k))}px system-ui, sans-serif`)
  ctx.fillStyle = INKS[holds]
  ctx.fillText(`${holds}`, size / 2, size / 2 + 1)
}

function paintTile(ctx: Ctx, size: number, look: number) {
  const [top, bottom] = TILES[look]
  ctx.fillStyle = FRAME
  ctx.fillRect(0, 0, size, size)
  if (look !== SUNK) fillBox(ctx, 2, 3, size - 4, size - 4, 5, '#242d38')
  fillBox(ctx, 2, 1.5, size - 4, size - 5, 5, upright(ctx, 0, size, top, bottom))
  if (look === SUNK) return
  fillBox(ctx, 4, 2.5, size - 8, 2, 1, 'rgba(255,255,255,0.22)')
}

function drawMine(ctx: Ctx, x: number, y: number, r: number) {
  ctx.strokeStyle = '#07090c'
  ctx.lineWidth = Math.max(1, 0.3 * r)
  ctx.beginPath()
  for (let i = 0; i < 4; i++) {
    const reach = 1.5 * r
    const dx = reach * Math.cos((i * Math.PI) / 4)
    const dy = reach * Math.sin((i * Math.PI) / 4)
    ctx.moveTo(x - dx, y - dy)
    ctx.lineTo(x + dx, y + dy)
  }
  ctx.stroke()
  disc(ctx, x, y, r, '#07090c')
  disc(ctx, x - 0.35 * r, y - 0.35 * r, 0.22 * r, 'rgba(255,255,255,0.75)')
}

/** The lid of a cell that has just been opened, on its way up and out. */
function drawCover(ctx: Ctx, { grid, shown }: View, cell: number) {
  const { x, y } = centre(grid, cell)
  const e = ease(shown[cell])
  const side = (grid.size - 4) * (1 - e)
  ctx.globalAlpha = 1 - e
  fillBox(ctx, x - side / 2, y - side / 2 - e * grid.size * 0.25, side, side, 5, '#66788c')
  ctx.globalAlpha = 1
}

function drawFlag({ ctx, text }: Env, { mine, state, columns }: Game, { grid, flags, t }: View, cell: number) {
  const { size } = grid
  const { x, y } = centre(grid, cell)
  const k = flags[cell]
  const wave = 1.5 * Math.sin(5 * t + (cell % columns))
  const pole = -0.12 * size
  ctx.save()
  ctx.globalAlpha = Math.min(1, 3 * k)
  ctx.translate(x, y)
  ctx.scale(back(k), back(k))
  ctx.fillStyle = '#e8edf2'
  ctx.fillRect(pole - 1, -0.3 * size, 2.4, 0.58 * size)
  ctx.fillRect(pole - 0.12 * size, 0.25 * size, 0.26 * size, 2.5)
  ctx.fillStyle = '#f0483e'
  ctx.beginPath()
  ctx.moveTo(pole + 1, -0.3 * size)
  ctx.quadraticCurveTo(0.08 * size, -0.3 * size + wave, 0.3 * size, -0.13 * size + wave)
  ctx.quadraticCurveTo(0.08 * size, -0.04 * size + wave, pole + 1, 0.04 * size)
  ctx.fill()
  ctx.restore()
  if (state === 'lost' && !mine[cell]) text('✕', x, y + 1, 0.7 * size, RED)
}

/** For the first seconds, `left` of which remain. */
export function drawHelp({ ctx, text }: Env, left: number) {
  ctx.save()
  ctx.globalAlpha = Math.min(1, left)
  fillBox(ctx, 150, 274, 500, 52, 14, 'rgba(10,14,20,0.88)')
  text('Tap any cell to start — long-press to flag', 400, 292, 19)
  text('Every board is solvable without guessing', 400, 313, 13, '#aebccb')
  ctx.restore()
}
