/*
 * Draws the bar along the top with score, seconds and gauge, and below it the combo, the frenzy
 * countdown or the dots that lead to one. It reads the game and the view afresh on each frame and
 * keeps nothing.
 */
import { type Ctx, centreText, disc, fillBox } from '../../../kit/basics/draw'
import { gauge, helpStrip } from '../../../kit/play/hud'
import { type Game, ROUND, ROW, RUSH } from '../rules'
import type { View } from './view'

const BAR = { x: 230, y: 14, w: 340, h: 18 }
const GOLD = '#ffd54a'
const HELP = 'Bop moles · helmets take 2 hits · ⏱ moles add time · never hit bombs!'

export function drawHud(ctx: Ctx, game: Game, { env, t, best }: View) {
  const { time, score, combo, bestCombo, frenzy, elapsed } = game
  const last = time < RUSH
  ctx.fillStyle = 'rgba(52,32,16,0.93)'
  ctx.fillRect(0, 0, env.W, 46)
  ctx.fillStyle = 'rgba(255,213,74,0.5)'
  ctx.fillRect(0, 44, env.W, 2)
  env.text(`Score ${score}`, 18, 23, 22, '#fff', 'left')
  const blink = last && t % 0.5 < 0.25
  env.text(`${Math.ceil(time)}s`, env.W - 18, 23, 24, last ? (blink ? '#ff5a4a' : '#fff') : GOLD, 'right')

  gauge(ctx, BAR, time / ROUND, frenzy > 0 ? GOLD : last ? '#ff5a4a' : '#6fd35a')

  // The stored record is left out while it is 0; otherwise the larger number shows, so a record
  // broken in this round appears at once.
  const longest = best.value ? `   (best ${Math.max(best.value, bestCombo)})` : ''
  if (combo > 1) outlined(env, `Combo x${combo}${longest}`, 66, 20, '#fff')
  if (frenzy > 0) outlined(env, `GOLD FRENZY ×2  ${frenzy.toFixed(1)}s`, 92, 24, GOLD)
  else if (combo > 0) drawDots(ctx, env.W / 2, 88, combo % ROW)
  helpStrip(env, 4 - elapsed, HELP, env.H - 28)
}

/** Readable before sky and clouds. */
function outlined({ ctx, W }: View['env'], words: string, y: number, size: number, color: string) {
  centreText(ctx, `bold ${size}px system-ui, sans-serif`)
  ctx.lineJoin = 'round'
  ctx.lineWidth = 5
  ctx.strokeStyle = 'rgba(60,35,10,0.75)'
  ctx.strokeText(words, W / 2, y)
  ctx.fillStyle = color
  ctx.fillText(words, W / 2, y)
}

/** How many hits of the row that starts a frenzy have been made. */
function drawDots(ctx: Ctx, middle: number, y: number, lit: number) {
  fillBox(ctx, middle - 80, y - 9, 160, 18, 9, 'rgba(60,35,10,0.55)')
  for (let i = 0; i < ROW; i++) {
    // The 4.5 centres exactly ten dots, so it and the width of 160 must change along with ROW.
    disc(ctx, middle + 15 * (i - 4.5), y, i < lit ? 5 : 4, i < lit ? GOLD : 'rgba(255,255,255,0.3)')
  }
}
