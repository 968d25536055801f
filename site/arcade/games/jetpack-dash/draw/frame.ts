import type { Env } from '../../../contract'
import { fillBox, oval } from '../../../kit/basics/draw'
import { drawCoin } from '../../../kit/paint/coin'
import { helpStrip } from '../../../kit/play/hud'
import { CEIL, FLOOR, type Game, metres, PX } from '../rules'
import { drawHero } from './hero'
import { makeLab } from './lab'
import { drawPuff, drawRocket, drawShield, drawWarning, drawZapper } from './things'
import type { View } from './view'

const HINT = 'HOLD Space / mouse / touch to fly — release to drop'

export function makePainter(env: Env) {
  const { ctx, text, W } = env
  const lab = makeLab()

  /** Under the hero, smaller and fainter the higher it flies. */
  function shadow({ y }: Game) {
    const near = (y - CEIL) / (FLOOR - CEIL)
    oval(ctx, PX, FLOOR + 3, 8 + 12 * near, 4, `rgba(4,8,22,${0.15 + 0.35 * near})`)
  }

  function headsUp(game: Game, view: View) {
    fillBox(ctx, 10, 8, 150, 76, 10, 'rgba(8,13,30,0.72)')
    text('JETPACK DASH', 22, 23, 14, '#ffb27a', 'left')
    text(`${metres(game)} m`, 22, 45, 24, '#fff', 'left')
    drawCoin(ctx, 30, 69, 0, 0.68)
    text(game.coins, 45, 70, 17, '#ffd84f', 'left')
    text(`Best ${Math.max(view.best.value, metres(game))} m`, W - 18, 25, 18, '#dbe6ff', 'right')
    helpStrip(env, view.hintT, HINT, 300)
  }

  return (game: Game, view: View) => {
    const { t } = view
    const way = 10 * game.dist
    lab.wall(ctx, way)
    lab.edges(ctx, way)
    shadow(game)
    for (const { x, y } of game.coinList) drawCoin(ctx, x, y, 4 * t + x / 90)
    for (const at of game.pickups) drawShield(ctx, at, t)
    for (const zapper of game.obstacles) drawZapper(ctx, zapper, t)
    for (const puff of view.puffs) drawPuff(ctx, puff)
    drawHero(ctx, game, view)
    for (const missile of game.missiles) {
      if (missile.warn > 0) drawWarning(env, missile)
      else drawRocket(ctx, missile, t)
    }
    headsUp(game, view)
  }
}
