/** What is written over the course. */
import type { Env } from '../../../contract'
import { disc, fillBox, line, ring, stroke } from '../../../kit/basics/draw'
import { back } from '../../../kit/basics/ease'
import type { Point } from '../../../kit/basics/geometry'
import { textWidth } from '../../../kit/basics/text'
import type { Drag } from '../../../kit/play/drag'
import { gauge, heat } from '../../../kit/play/hud'
import { HOLES } from '../sim/holes'
import { CARD_TIME, type Game, MAXSTROKES, N, signed } from '../sim/round'

const GREEN = '#63e886'
const YELLOW = '#ffd84f'
const RED = '#ff6b63'
/** Seconds of the celebration round the cup before the card covers it. */
const LAST_LOOK = 0.4
const CARD = { x: 22, y: 196, w: 756, h: 208, column: 46, left: 124 }

/** The fewest strokes for each hole and for the course: 0 or nothing where there is no record. */
export type Records = { holes: (number | null)[]; course: { best: number } }

const total = (game: Game) => `Total ${game.totalStrokes} (${signed(game.totalStrokes - game.totalPar)})`

export function drawHud({ ctx, text, W }: Env, game: Game, { holes }: Records) {
  const { par } = game.green.hole
  const best = holes[game.hi]
  const left = `Hole ${game.hi + 1}/${N}   Par ${par}   Strokes ${game.strokes}`
  const right = total(game) + (best ? `  Best ${best}` : '')
  const w = textWidth(ctx, right, 20) + 24
  fillBox(ctx, 8, 4, textWidth(ctx, left, 20) + 24, 47, 12, 'rgba(3,20,10,0.62)')
  fillBox(ctx, W - 8 - w, 4, w, 34, 12)
  text(left, 20, 20, 20, '#fff', 'left')
  text(right, W - 20, 21, 20, '#fff', 'right')
  for (let i = 0; i < MAXSTROKES; i++) {
    const dot = { x: 27 + 17 * i, y: 40 }
    ctx.fillStyle = i < par ? GREEN : i < 8 ? YELLOW : RED
    if (i < game.strokes) disc(ctx, dot.x, dot.y, 5)
    else ring(ctx, dot, 5, 'rgba(255,255,255,0.45)', 1.5)
  }
}

/** How hard the putt will be, beside the ball. */
export function drawPower({ ctx, text }: Env, { x, y }: Point, power: number) {
  gauge(ctx, { x: x - 40, y: y + 18, w: 80, h: 11 }, power, heat(power))
  text(`${Math.round(100 * power)}%`, x + 1, y - 25, 20, 'rgba(0,25,10,0.8)')
  text(`${Math.round(100 * power)}%`, x, y - 26, 20)
}

/** The way of the finger; inside the ring it gives no putt. */
export function drawPull({ ctx, text }: Env, { x0, y0, x, y }: Drag, cancel: number) {
  const way = Math.hypot(x - x0, y - y0)
  const cancels = way < cancel
  const color = cancels ? RED : 'rgba(255,255,255,0.7)'
  disc(ctx, x0, y0, cancel, cancels ? 'rgba(255,80,70,0.2)' : 'rgba(255,255,255,0.08)')
  ring(ctx, { x: x0, y: y0 }, cancel, color, 2.5)
  line(ctx, color, 2.5, x0, y0, x, y)
  disc(ctx, x, y, 5, '#fff')
  if (!cancels || way <= 2) return
  fillBox(ctx, x0 - 38, y0 - cancel - 32, 76, 26, 13, 'rgba(40,8,8,0.8)')
  text('cancel', x0, y0 - cancel - 18, 20, RED)
}

export function drawMessage({ ctx, text, W }: Env, { msg, stateT }: Game) {
  if (!msg) return
  const w = textWidth(ctx, msg, 23) + 50
  ctx.save()
  ctx.globalAlpha = Math.min(1, 4 * stateT)
  fillBox(ctx, (W - w) / 2, 548, w, 44, 22, 'rgba(3,20,10,0.82)')
  text(msg, W / 2, 571, 23)
  ctx.restore()
}

export function drawCard({ ctx, text, W, H }: Env, game: Game, { course }: Records) {
  const age = CARD_TIME - game.stateT - LAST_LOOK
  if (age <= 0) return
  const size = back(Math.min(1, age / 0.3))
  const { x, y, w, h, column, left } = CARD
  ctx.save()
  ctx.globalAlpha = Math.min(1, age / 0.15)
  ctx.translate(W / 2, H / 2)
  ctx.scale(size, size)
  ctx.translate(-W / 2, -H / 2)
  fillBox(ctx, x + 4, y + 8, w, h, 20, 'rgba(0,15,6,0.4)')
  fillBox(ctx, x, y, w, h, 20, 'rgba(9,43,24,0.96)')
  stroke(ctx, '#d9f2d0', 3)

  ctx.fillStyle = 'rgba(255,255,255,0.08)'
  ctx.fillRect(x + 12, y + 88, w - 24, 31)
  fillBox(ctx, left + column * (game.hi - 0.5), y + 56, column, 96, 8, 'rgba(255,216,79,0.28)')

  text(game.msg, W / 2, y + 30, 32, YELLOW)
  const rows = [y + 72, y + 104, y + 136]
  for (const [i, name] of ['Hole', 'Par', 'You'].entries()) text(name, x + 20, rows[i], 20, '#bfe3c2', 'left')
  for (const [i, { par }] of HOLES.entries()) {
    const strokes = game.card[i]
    text(i + 1, left + column * i, rows[0], 18, '#bfe3c2')
    text(par, left + column * i, rows[1], 20)
    if (!strokes) continue
    text(strokes, left + column * i, rows[2], 24, strokes < par ? GREEN : strokes > par ? RED : '#fff')
  }
  text(total(game) + (course.best ? `   •   Record ${course.best}` : ''), W / 2, y + 180, 23)
  ctx.restore()
}
