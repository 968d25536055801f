import type { Env } from '../../../contract'
import { fillBox, stops } from '../../../kit/basics/draw'
import { hash } from '../../../kit/basics/random'
import { drawCoin } from '../../../kit/paint/coin'
import { helpStrip } from '../../../kit/play/hud'
import { type Game, metres } from '../rules'
import { drawRoof, drawSign } from './city'
import { drawRunner } from './runner'
import { drawSky } from './sky'
import type { View } from './view'

const HELP = 'Jump: Space/↑/tap top (hold = higher)  •  Slide: ↓/tap bottom — duck under signs!'

export function makePainter(env: Env) {
  const { ctx, text, W, H } = env
  const bar = stops(ctx.createLinearGradient(W - 110, 0, W - 20, 0), { 0: '#4cc9f0', 1: '#ff4d6d' })

  /** New places twelve times a second. */
  function speedLines({ speed }: Game, t: number) {
    if (speed <= 480) return
    const beat = Math.floor(12 * t)
    ctx.fillStyle = `rgba(255,255,255,${Math.min(0.3, (speed - 480) / 900)})`
    for (let i = 0; i < 8; i++) ctx.fillRect(hash(i + beat) * W - 30, hash(3 * i + beat) * H, 60, 1.5)
  }

  function panel(x: number, w: number) {
    fillBox(ctx, x, 10, w, 34, 10, 'rgba(18,9,32,0.72)')
  }

  function headsUp(game: Game, { best }: View) {
    const m = metres(game)
    panel(10, 300)
    text(`${m} m`, 22, 27, 20, '#fff', 'left')
    drawCoin(ctx, 139, 27, 0, 0.72)
    text(game.taken, 154, 28, 18, '#ffd84f', 'left')
    text(`Best ${Math.max(best.value, m)} m`, 300, 27, 14, '#e3d6f5', 'right')
    panel(W - 170, 160)
    text('SPEED', W - 160, 27.5, 12, '#e3d6f5', 'left')
    fillBox(ctx, W - 110, 22, 90, 10, 5, 'rgba(255,255,255,0.14)')
    fillBox(ctx, W - 110, 22, (90 * (game.speed - 300)) / 480, 10, 5, bar)
  }

  return (game: Game, view: View) => {
    const { camX, roofs } = game
    const { t } = view
    drawSky(ctx, camX, t)
    for (const roof of roofs) drawRoof(ctx, roof, camX, t)
    for (const { sign, y } of roofs) if (sign) drawSign(env, sign, y, camX, t)
    for (const { x, y } of game.coins) if (x < camX + W + 20) drawCoin(ctx, x - camX, y, 5 * t + 0.01 * x, 0.85)
    drawRunner(ctx, game, view)
    if (!game.dead) speedLines(game, t)
    headsUp(game, view)
    helpStrip(env, view.hintT, HELP, H - 35, 14)
  }
}
