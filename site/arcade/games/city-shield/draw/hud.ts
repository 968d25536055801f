import { boxPath, type Ctx, fillBox, stroke } from '../../../kit/basics/draw'
import { back } from '../../../kit/basics/ease'
import { textIn, textWidth } from '../../../kit/basics/text'
import { fadingText, helpStrip } from '../../../kit/play/hud'
import { BREAK, type Game, H, isArmed, type Summary, W } from '../rules'
import type { View } from './view'

const YELLOW = '#feca57'
const GREEN = '#55efc4'

export function drawHud(ctx: Ctx, game: Game, view: View) {
  const { env, t } = view
  const { wave, multiplier, spare, mega, between, summary } = game
  fillBox(ctx, 8, 6, 200, 26, 6, 'rgba(0,0,0,0.45)')
  fillBox(ctx, W - 170, 6, 162, 26, 6)
  const best = view.bestWave ? `   best ${Math.max(view.bestWave, wave)}` : ''
  env.text(`WAVE ${wave}  ×${multiplier}${best}`, 18, 19, 14, '#fff', 'left')
  const incoming = game.toLaunch + game.missiles.length
  textIn(env, 146, `Incoming ${incoming}${spare ? `  · spare ${spare}` : ''}`, W - 16, 19, 13, '#ffb8a8', 'right')

  if (mega > 0) env.text(`MEGA ×${mega}`, W / 2, 19, 14, '#ff9ff3')
  else if (between <= 0 && incoming > 0 && !isArmed(game)) {
    env.text('OUT OF INTERCEPTORS', W / 2, 19, 14, t % 0.5 < 0.25 ? '#ff7675' : YELLOW)
  }
  if (between <= 0) {
    fadingText(
      env,
      view.bannerT,
      `WAVE ${wave}${multiplier > 1 ? `  ×${multiplier}` : ''}`,
      W / 2,
      H / 2 - 60,
      46,
      YELLOW,
    )
  } else if (summary) drawSummary(ctx, game, summary, view)
  const hint = 'Tap / click where the blast should go — lead the missiles, pop supply crates!'
  helpStrip(env, view.hint, hint, H / 2 + 40)
}

/** The panel pops in, then its lines come one after the other. */
function drawSummary(ctx: Ctx, game: Game, summary: Summary, { env }: View) {
  const age = BREAK - game.between
  const { alive, ammo, bonus, chain, perfect, rebuilt } = summary
  const size = back(Math.min(1, age / 0.25))
  const line = (n: number, words: string, y: number, size: number, color: string) => {
    const fits = Math.min(1, 350 / textWidth(ctx, words, size))
    fadingText(env, 6 * (age - 0.15 * n), words, 0, y, size * fits, color)
  }
  ctx.save()
  ctx.translate(W / 2, H / 2 - 10)
  ctx.scale(size, size)
  boxPath(ctx, -190, -85, 380, 170, 14)
  ctx.fillStyle = 'rgba(14,8,34,0.9)'
  ctx.fill()
  stroke(ctx, YELLOW, 2)
  line(0, `WAVE ${game.wave} CLEARED`, -56, 30, YELLOW)
  line(1, `Cities saved: ${alive} × 100`, -22, 17, '#74b9ff')
  line(2, `Interceptors left: ${ammo} × 5`, 2, 17, '#74b9ff')
  line(3, `Bonus ×${game.multiplier} = +${bonus}${chain >= 2 ? `   ·   best chain ×${chain}` : ''}`, 30, 18, '#fff')
  if (rebuilt) line(4, 'A city has been rebuilt!', 60, 15, GREEN)
  else if (perfect) line(4, 'Perfect defense!', 60, 15, GREEN)
  else line(4, 'Next wave incoming…', 60, 15, '#b8b4c8')
  ctx.restore()
}
