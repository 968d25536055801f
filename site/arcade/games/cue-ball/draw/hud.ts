/** What is written round the table, and the spin button. */
import type { Env } from '../../../contract'
import { type Ctx, disc } from '../../../kit/basics/draw'
import { apart } from '../../../kit/basics/geometry'
import { textIn } from '../../../kit/basics/text'
import { gauge, heat } from '../../../kit/play/hud'
import type { Game } from '../rules'
import { drawBall } from './balls'

const GOLD = '#ffd34d'
const RED = '#ff6b5e'
const spinBtn = { x: 690, y: 589, r: 10 }

/** A finger needs more room than the button takes. */
export const onSpin = (x: number, y: number) => apart(spinBtn, { x, y }) < spinBtn.r + 16

/**
 * Writes score, rack and shots along the top edge. A streak shows from 2 on, and a best rack of 0
 * is left out.
 */
export function drawHud(env: Env, game: Game, bestRack: number, t: number) {
  const { ctx, text } = env
  text(`Score ${env.getScore()}`, 26, 22, 23, '#fff', 'left')
  const streak = game.streak > 1 ? `   Streak x${game.streak}` : ''
  const rack = `Rack ${game.rack}${streak}${bestRack ? `   Best rack ${bestRack}` : ''}`
  textIn(env, 300, rack, 370, 22, 20, '#e8dccb')

  const few = game.shots <= 2
  const color = few ? RED : GOLD
  text(`Shots ${game.shots}`, 774, 22, 23, color, 'right')
  // With two shots or fewer the dots blink: 0.35 seconds on, 0.25 off. The number is written
  // before this and stays.
  if (few && t % 0.6 > 0.35) return
  ctx.fillStyle = color
  // The dots run leftwards from 655 and stop at twelve, the last at 545; beyond that only the
  // number tells the count.
  for (let i = 0; i < Math.min(12, game.shots); i++) disc(ctx, 655 - 10 * i, 22, 3.6)
}

export function drawTray(ctx: Ctx, { balls }: Game) {
  // The cue ball has number 0 and drops out here. Places are counted after the filter, so the row
  // has no gaps.
  for (const [i, { n }] of balls.filter(({ n, potted }) => n && potted).entries()) {
    drawBall(ctx, { x: 38 + 21 * i, y: 588 }, n, 0, 0.75)
  }
}

export function drawPower({ ctx, text }: Env, power: number) {
  text('Power', 318, 589, 17, '#e8dccb', 'right')
  gauge(ctx, { x: 328, y: 581, w: 170, h: 15 }, power, heat(power))
}

export function drawSpin(env: Env, spin: number) {
  const { ctx, text } = env
  const { x, y, r } = spinBtn
  disc(ctx, x, y, r + 2, spin ? GOLD : 'rgba(255,255,255,0.25)')
  disc(ctx, x, y, r, '#f6f3ea')
  // Positive spin moves the dot up and negative spin down: 0.5 lifts it 3 pixels and reads "Follow
  // 50%".
  disc(ctx, x, y - 0.6 * r * spin, 3, '#d62828')
  const label = spin ? `${spin > 0 ? 'Follow' : 'Draw'} ${100 * Math.abs(spin)}%` : 'No spin'
  text(`${label} (E)`, x - 20, y, 17, spin ? GOLD : '#e8dccb', 'right')
}
