import type { Env } from '../../contract'
import { boxPath, type Ctx, fillBox, painted, paste, stroke, upright, wash } from '../../kit/basics/draw'
import { lerp } from '../../kit/basics/ease'
import type { Rect } from '../../kit/basics/geometry'
import { plural, TAU } from '../../kit/basics/number'
import { glowFill, stamp } from '../../kit/paint/stamp'
import { closing } from '../../kit/play/pace'
import { COLS, cellsOf, type Game, ghostY, LETTERS, type Letter, type Piece, ROWS, SHAPES } from './rules'

/** Pixels a cell, and the well's corner. */
export const CELL = 28
export const WX = 260
export const WY = 20
const WELL: Rect = { x: WX, y: WY, w: COLS * CELL, h: ROWS * CELL }
export const HOLD: Rect = { x: 70, y: 150, w: 120, h: 90 }

/** The colours of a cell, at its top and at its bottom. */
export const COL: Record<Letter, string> = {
  I: '#22d3ee',
  O: '#facc15',
  T: '#c084fc',
  S: '#4ade80',
  Z: '#f87171',
  J: '#60a5fa',
  L: '#fb923c',
}
const DARK: Record<Letter, string> = {
  I: '#0e7490',
  O: '#a16207',
  T: '#7e22ce',
  S: '#15803d',
  Z: '#b91c1c',
  J: '#1d4ed8',
  L: '#c2410c',
}
export const YELLOW = '#facc15'
export const CYAN = '#22d3ee'
export const PINK = '#f472b6'
const LABEL = '#a99fd6'
const HELP = [
  '← → move',
  '↑ / X rotate · Z back',
  '↓ soft · Space hard drop',
  'C / Shift hold',
  'Touch: drag · tap · swipe',
]

const STREAK = 0.22

type Streak = { column: number; from: number; to: number; letter: Letter; t: number }
/** A faint piece that falls behind everything. */
type Deco = { x: number; y: number; letter: Letter; scale: number; speed: number; angle: number }

/** What only the screen knows; most of it is seconds left of an effect. */
export type View = {
  time: number
  /** The falling piece and where its box is drawn, in cells. */
  piece: Piece
  x: number
  y: number
  tipT: number
  banner: number
  lvlFlash: number
  landT: number
  rowsBump: number
  flashes: { row: number; t: number }[]
  streaks: Streak[]
  deco: Deco[]
}

export function makeView({ rand, randInt }: Env, { current }: Game): View {
  const deco = Array.from({ length: 14 }, () => ({
    x: rand(0, 800),
    y: rand(-40, 640),
    letter: LETTERS[randInt(0, LETTERS.length - 1)],
    scale: rand(0.5, 1.3),
    speed: rand(8, 26),
    angle: rand(0, TAU),
  }))
  const timers = { time: 0, tipT: 7, banner: 0, lvlFlash: 0, landT: 0, rowsBump: 0 }
  return { ...timers, piece: current, x: current.x, y: current.y, flashes: [], streaks: [], deco }
}

/** Shows a new piece at once where it comes in. */
export function meet(view: View, { current }: Game) {
  if (view.piece !== current) Object.assign(view, { piece: current, x: current.x, y: current.y })
}

export function advance(view: View, { current }: Game, { rand }: Env, dt: number) {
  view.time += dt
  for (const timer of ['tipT', 'banner', 'lvlFlash', 'landT', 'rowsBump'] as const) {
    view[timer] = Math.max(0, view[timer] - dt)
  }
  const aged = <T extends { t: number }>(list: T[]) => list.filter(effect => (effect.t -= dt) > 0)
  view.streaks = aged(view.streaks)
  view.flashes = aged(view.flashes)
  view.x = Math.abs(current.x - view.x) > 2 ? current.x : lerp(view.x, current.x, closing(30, dt))
  view.y = Math.max(current.y - 2, lerp(view.y, current.y, closing(22, dt)))
  for (const deco of view.deco) {
    deco.y += deco.speed * dt
    deco.angle += 0.3 * dt
    if (deco.y > 640) Object.assign(deco, { x: rand(0, 800), y: -40 })
  }
}

export function streak(view: View, piece: Piece, from: number) {
  const fallen = piece.y - from
  for (const { x, y } of cellsOf(piece)) {
    view.streaks.push({ column: x, from: Math.max(0, y - fallen), to: y, letter: piece.letter, t: STREAK })
  }
}

/** One cell with its corner at the point. */
function cell(ctx: Ctx, letter: Letter, x: number, y: number, size = CELL) {
  const half = size / 2
  stamp(ctx, `${letter} ${size}`, size, size, c => paintCell(c, letter, size), x + half, y + half)
}

function paintCell(ctx: Ctx, letter: Letter, size: number) {
  const edge = size / 2 - 1
  const side = 2 * edge
  fillBox(ctx, -edge, -edge, side, side, 0.18 * size, upright(ctx, -edge, edge, COL[letter], DARK[letter]))
  ctx.clip()
  ctx.fillStyle = 'rgba(255,255,255,0.38)'
  ctx.fillRect(-edge, -edge, side, 0.13 * size)
  ctx.fillStyle = 'rgba(0,0,0,0.24)'
  ctx.fillRect(-edge, edge - 0.13 * size, side, 0.13 * size)
  // A softly raised middle.
  fillBox(ctx, -0.26 * size, -0.24 * size, 0.52 * size, 0.46 * size, 0.1 * size, 'rgba(255,255,255,0.12)')
}

/** The piece as it comes in, its cells centred on the point. */
function piecePreview(ctx: Ctx, letter: Letter, x: number, y: number, size: number) {
  const { cells } = SHAPES[letter]
  const middle = (values: number[]) => (Math.min(...values) + Math.max(...values) + 1) / 2
  const cx = middle(cells.map(c => c.x))
  const cy = middle(cells.map(c => c.y))
  for (const c of cells) cell(ctx, letter, x + (c.x - cx) * size, y + (c.y - cy) * size, size)
}

export function drawGame(env: Env, game: Game, view: View, bestLines: number) {
  const { ctx } = env
  paste(ctx, backdrop(), 0, 0)
  drawDeco(ctx, view.deco)
  const danger = game.grid.slice(0, 5).some(row => row.some(Boolean))
  drawWell(ctx, danger ? 0.7 + 0.3 * Math.sin(6 * view.time) : 1, danger)
  const drop = 18 * view.landT + 10 * view.rowsBump
  game.grid.forEach((row, r) => {
    row.forEach((letter, c) => {
      if (letter) cell(ctx, letter, WX + c * CELL, WY + r * CELL + drop)
    })
  })
  for (const streak of view.streaks) drawStreak(ctx, streak)
  if (!game.dead) drawGhost(ctx, game)
  drawPiece(ctx, game, view)
  if (danger && !game.dead) {
    ctx.globalAlpha = 0.5 + 0.5 * Math.sin(8 * view.time)
    env.text('⚠ DANGER', 400, 34, 14, '#ff5060')
    ctx.globalAlpha = 1
  }
  for (const { row, t } of view.flashes) {
    ctx.fillStyle = `rgba(255,255,255,${3 * t})`
    ctx.fillRect(WX, WY + row * CELL, WELL.w, CELL)
  }
  drawRight(env, game, view, bestLines)
  drawLeft(env, game)
  drawNotes(env, game, view)
}

function drawDeco(ctx: Ctx, deco: Deco[]) {
  for (const { x, y, letter, scale, angle } of deco) {
    ctx.save()
    ctx.translate(x, y)
    ctx.rotate(angle)
    ctx.scale(scale, scale)
    ctx.globalAlpha = 0.07 + 0.05 * scale
    ctx.fillStyle = COL[letter]
    for (const c of SHAPES[letter].cells) ctx.fillRect((c.x - 1.5) * 22, (c.y - 1) * 22, 20, 20)
    ctx.restore()
  }
}

/** `light` is the strength of the glow. */
function drawWell(ctx: Ctx, light: number, danger: boolean) {
  const { w, h } = WELL
  const x = WX + w / 2
  const y = WY + h / 2
  ctx.globalAlpha = light
  stamp(
    ctx,
    danger ? 'red glow' : 'violet glow',
    w + 80,
    h + 80,
    c => {
      boxPath(c, -w / 2 - 4, -h / 2 - 4, w + 8, h + 8, 6)
      glowFill(c, '#07060f', danger ? '#ff3040' : '#7c5cff', 22)
    },
    x,
    y,
  )
  ctx.globalAlpha = 1
  stamp(ctx, danger ? 'red well' : 'violet well', w + 12, h + 12, c => paintWell(c, danger), x, y)
}

function paintWell(ctx: Ctx, danger: boolean) {
  const { w, h } = WELL
  boxPath(ctx, -w / 2 - 4, -h / 2 - 4, w + 8, h + 8, 6)
  ctx.fillStyle = '#07060f'
  ctx.fill()
  stroke(ctx, danger ? '#ff5060' : '#4b3b9a', 2)
  ctx.strokeStyle = 'rgba(255,255,255,0.045)'
  ctx.lineWidth = 1
  ctx.beginPath()
  for (let column = 1; column < COLS; column++) {
    ctx.moveTo(column * CELL - w / 2, -h / 2)
    ctx.lineTo(column * CELL - w / 2, h / 2)
  }
  for (let row = 1; row < ROWS; row++) {
    ctx.moveTo(-w / 2, row * CELL - h / 2)
    ctx.lineTo(w / 2, row * CELL - h / 2)
  }
  ctx.stroke()
}

function drawStreak(ctx: Ctx, { column, from, to, letter, t }: Streak) {
  const top = WY + from * CELL
  const bottom = WY + (to + 1) * CELL
  ctx.globalAlpha = (0.55 * t) / STREAK
  ctx.fillStyle = upright(ctx, top, bottom, `${COL[letter]}00`, COL[letter])
  ctx.fillRect(WX + column * CELL + 4, top, CELL - 8, bottom - top)
  ctx.globalAlpha = 1
}

function drawGhost(ctx: Ctx, game: Game) {
  const color = COL[game.current.letter]
  ctx.strokeStyle = color
  ctx.lineWidth = 2
  for (const { x, y } of cellsOf({ ...game.current, y: ghostY(game) })) {
    if (y < 0) continue
    boxPath(ctx, WX + x * CELL + 3, WY + y * CELL + 3, CELL - 6, CELL - 6, 4)
    ctx.globalAlpha = 0.08
    ctx.fillStyle = color
    ctx.fill()
    ctx.globalAlpha = 0.5
    ctx.stroke()
  }
  ctx.globalAlpha = 1
}

function drawPiece(ctx: Ctx, { current, lockT }: Game, view: View) {
  const white = 0.3 * Math.min(1, 2 * lockT)
  for (const c of current.cells) {
    if (current.y + c.y < 0 || view.y + c.y < 0) continue
    const x = WX + (view.x + c.x) * CELL
    const y = WY + (view.y + c.y) * CELL
    cell(ctx, current.letter, x, y)
    if (!white) continue
    fillBox(ctx, x + 1, y + 1, CELL - 2, CELL - 2, 5, `rgba(255,255,255,${white})`)
  }
}

function panel(ctx: Ctx, { x, y, w, h }: Rect) {
  ctx.fillStyle = 'rgba(10,7,24,0.72)'
  ctx.strokeStyle = 'rgba(124,92,255,0.35)'
  ctx.lineWidth = 1.5
  fillBox(ctx, x, y, w, h, 10)
  ctx.stroke()
}

function drawRight({ ctx, text, getScore }: Env, game: Game, view: View, bestLines: number) {
  const { level, lines, queue, b2b } = game
  text('NEXT', 630, 34, 18, LABEL)
  panel(ctx, { x: 570, y: 50, w: 120, h: 200 })
  piecePreview(ctx, queue[0], 630, 95, 24)
  piecePreview(ctx, queue[1], 630, 157, 18)
  piecePreview(ctx, queue[2], 630, 219, 18)

  const values = [
    ['SCORE', getScore()],
    ['LEVEL', level],
    ['LINES', lines],
    ['BEST', plural(Math.max(bestLines, lines), 'line')],
  ] as const
  values.forEach(([label, value], i) => {
    text(label, 630, 290 + 66 * i, 14, LABEL)
    const lit = label === 'LEVEL' && view.lvlFlash > 0
    text(value, 630, 314 + 66 * i, label === 'BEST' ? 18 : 26, lit ? YELLOW : '#fff')
  })
  fillBox(ctx, 580, 398, 100, 6, 3, 'rgba(255,255,255,0.12)')
  fillBox(ctx, 580, 398, Math.max(6, 10 * (lines % 10)), 6, 3, YELLOW)
  if (b2b) text('B2B READY', 630, 560, 13, PINK)
}

function drawLeft({ ctx, text }: Env, { hold, holdUsed, combo }: Game) {
  text('BLOCK', 130, 50, 34, '#ff6b81')
  text('STACK', 130, 88, 34, YELLOW)
  text('HOLD (C)', HOLD.x + HOLD.w / 2, HOLD.y - 14, 14, LABEL)
  panel(ctx, HOLD)
  if (hold) {
    ctx.globalAlpha = holdUsed ? 0.35 : 1
    piecePreview(ctx, hold, 130, 195, 22)
    ctx.globalAlpha = 1
  }
  if (combo > 0) text(`COMBO x${combo + 1}`, 130, 280, 22, CYAN)
  HELP.forEach((line, i) => {
    text(line, 130, 340 + 26 * i, 13, '#8f86b8')
  })
}

function drawNotes({ ctx, text }: Env, { level }: Game, { banner, tipT }: View) {
  const box = (x: number, y: number, w: number, h: number) => {
    fillBox(ctx, x, y, w, h, 12, 'rgba(8,5,20,0.82)')
  }
  ctx.globalAlpha = Math.min(1, banner)
  if (banner) {
    box(270, 240, 260, 70)
    text(`LEVEL ${level}`, 400, 275, 34, YELLOW)
  }
  ctx.globalAlpha = Math.min(1, tipT)
  if (tipT) {
    box(266, 530, 268, 40)
    text('Fill rows to clear them!', 400, 544, 14)
    text('Clear back-to-back for combos', 400, 560, 12, LABEL)
  }
  ctx.globalAlpha = 1
}

const backdrop = painted(800, 600, ctx => {
  wash(ctx, '#1b1238', '#0a0718')
})
