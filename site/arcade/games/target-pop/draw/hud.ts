import { type Ctx, disc } from '../../../kit/basics/draw'
import { fadingText, gauge, helpStrip } from '../../../kit/play/hud'
import { accuracy, FRENZY, fmul, type Game, H, MOST, multiplier, ROUND, STEP, TOP, W } from '../rules'
import type { View } from './view'

const BAR = { x: 250, y: 14, w: 300, h: 14 }
const GOLD = '#ffd36b'
const PINK = '#ff7ac8'
const RED = '#ff5a5a'

export function drawHud(game: Game, view: View) {
  const { env, t, rec, hintT } = view
  const { ctx } = env
  const { score, time, elapsed, shots, frenzy } = game
  const mad = frenzy > 0
  ctx.fillStyle = '#120e26'
  ctx.fillRect(0, 0, W, TOP)
  ctx.fillStyle = mad ? PINK : 'rgba(125,255,234,0.35)'
  ctx.fillRect(0, TOP - 2, W, 2)
  env.text(`Score ${score}`, 16, 28, 22, '#fff', 'left')
  const last = time < 10
  const size = 26 + (last ? 4 * Math.sin(9 * t) : 0)
  env.text(`${Math.ceil(time)}s`, W - 16, 28, size, last ? RED : GOLD, 'right')
  gauge(ctx, BAR, time / ROUND, last ? RED : '#4fd8c4')

  const times = multiplier(game)
  if (times > 1 || mad) env.text(`x${times * fmul(game)}`, 215, 28, 26, mad ? PINK : GOLD)
  if (shots) env.text(`${accuracy(game)}%`, 590, 28, 18, '#b9c3e6')
  drawPips(ctx, times === MOST ? STEP : game.combo % STEP)
  if (mad) drawFrenzy(ctx, frenzy, t)

  helpStrip(env, hintT, 'Tap targets — aim for the center. Skip the bombs!', H - 32)
  const { games, bestCombo, bestAcc } = rec
  const records = `Best streak ${bestCombo}  •  best accuracy ${bestAcc}%`
  if (games) fadingText(env, 3 - elapsed, records, W / 2, TOP + 22, 16, '#b9c3e6')
}

/** A dot for each hit towards the next multiplier. */
function drawPips(ctx: Ctx, lit: number) {
  for (let i = 0; i < STEP; i++) {
    disc(ctx, W / 2 + 18 * (i - 1.5), 41, i < lit ? 5 : 4, i < lit ? GOLD : 'rgba(255,255,255,0.18)')
  }
}

function drawFrenzy(ctx: Ctx, left: number, t: number) {
  ctx.strokeStyle = `rgba(255,211,107,${0.55 + 0.35 * Math.sin(10 * t)})`
  ctx.lineWidth = 6
  ctx.strokeRect(3, TOP + 3, W - 6, H - TOP - 6)
  ctx.fillStyle = PINK
  ctx.fillRect(6, TOP + 6, ((W - 12) * left) / FRENZY, 5)
}
