import type { Env } from '../../../contract'
import { fillBox, line } from '../../../kit/basics/draw'
import { textIn, textWidth } from '../../../kit/basics/text'
import { drawCoin } from '../../../kit/paint/coin'
import { fadingText, helpStrip } from '../../../kit/play/hud'
import { coinRate, type Game, JET_TIME, MAGNET_TIME, score } from '../rules'
import { drawFrog } from './frog'
import { drawGround, drawSky } from './sky'
import { drawBlob, drawPlatform, drawPower, GLOW } from './things'
import type { View } from './view'

const HELP = '← → or hold a screen side to steer · springs boost · brown planks crumble'
const GOLD = '#ffd36b'

export function makePainter(env: Env) {
  const { ctx, text, W, H } = env

  function recordLine({ record }: View, camY: number) {
    const y = 560 - 10 * record
    if (!record || y < camY - 10 || y > camY + H + 30) return
    ctx.setLineDash([8, 8])
    line(ctx, GOLD, 2, 0, y, W, y)
    ctx.setLineDash([])
    text(`BEST ${record}`, W - 24, y - 12, 14, GOLD, 'right')
  }

  function panel(x: number, y: number, w: number, h: number) {
    fillBox(ctx, x, y, w, h, 10, 'rgba(8,14,40,0.62)')
  }

  function heights(game: Game, { record }: View) {
    const { best, milestone } = game
    panel(W - 220, 8, 210, 46)
    text(`${best} m`, W - 20, 24, 20, '#fff', 'right')
    const ofBest = record ? `  ·  best ${Math.max(record, best)} m` : ''
    textIn(env, 192, `score ${score(game)}${ofBest}`, W - 20, 43, 13, '#cfe0f5', 'right')
    const track = H - 140
    fillBox(ctx, W - 14, 70, 6, track, 3, 'rgba(8,14,40,0.45)')
    const done = (track * (best % 1000)) / 1000
    fillBox(ctx, W - 14, 70 + track - done, 6, done, 3, GOLD)
    text(1000 * (milestone + 1), W - 10, 62, 12, GOLD, 'right')
  }

  /** What helps the frog right now, one row each. */
  function states(game: Game) {
    const { jet, magnet, shield, hop, coinStreak } = game
    let y = 14
    const row = (words: string, color: string, size = 13, left?: number) => {
      panel(8, y - 9, left === undefined ? textWidth(ctx, words, size) + 18 : 170, 19)
      text(words, 16, y + 1, size, color, 'left')
      if (left !== undefined) {
        fillBox(ctx, 92, y - 4, 78, 8, 4, 'rgba(255,255,255,0.18)')
        fillBox(ctx, 92, y - 4, 78 * left, 8, 4, color)
      }
      y += 22
    }
    if (jet > 0) row('JETPACK', GLOW.jet, 13, jet / JET_TIME)
    if (magnet > 0) row('MAGNET', GLOW.magnet, 13, magnet / MAGNET_TIME)
    if (shield) row('SHIELD READY', GLOW.shield)
    if (hop >= 3) row(`HOP x${hop}`, '#fff', 14 + Math.min(8, hop / 2))
    if (coinStreak > 1) row(`COIN x${coinRate(game)}`, GOLD, 14)
  }

  return (game: Game, view: View) => {
    const { camY, platforms, coins, powers, blobs } = game
    const { t } = view
    drawSky(ctx, view, camY)
    ctx.save()
    ctx.translate(0, -camY)
    recordLine(view, camY)
    if (camY > -60) drawGround(ctx)
    for (const platform of platforms) drawPlatform(ctx, platform)
    for (const { x, y } of coins) drawCoin(ctx, x, y, 4 * t + x / 60, 0.8)
    for (const power of powers) drawPower(ctx, power, t)
    for (const blob of blobs) drawBlob(ctx, blob, t)
    drawFrog(ctx, game, view)
    ctx.restore()
    heights(game, view)
    states(game)
    fadingText(env, view.bannerT, view.banner, W / 2, 110, 36, GOLD)
    helpStrip(env, view.hint, HELP, H - 40, 16)
  }
}
