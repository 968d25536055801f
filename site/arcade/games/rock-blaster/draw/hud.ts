import type { Ctx } from '../../../kit/basics/draw'
import { textIn } from '../../../kit/basics/text'
import { fadingText, helpStrip } from '../../../kit/play/hud'
import { H, W } from '../field'
import { CHAIN_TIME, type Game, multiplier, PU } from '../rules'
import { hullPath } from './cast'
import type { View } from './view'

const BLUE = '#7fdcff'
const GOLD = '#ffd84f'
const HINT = '←→ rotate · ↑ thrust · Space fire · X / ↓ hyperspace · touch: hold to steer & fire, double-tap to jump'
/** What is new on a level. */
const NEWS: Record<number, string> = {
  2: 'Raider saucers shoot back! Gold rocks pay 5x',
  4: 'Hunter mines home in on you — shoot them first',
}

export function drawHud(ctx: Ctx, game: Game, view: View) {
  const { env } = view
  const { level, banner } = game
  ctx.fillStyle = 'rgba(0,0,0,0.35)'
  ctx.fillRect(8, 6, W - 16, 32)
  drawLives(ctx, Math.min(8, game.lives))
  textIn(env, 190, `LEVEL ${level}  ·  BEST ${view.best.value}`, W - 20, 22, 15, '#d8d0ff', 'right')

  // All of them may be on at once: each keeps to its own stretch of the bar.
  if (multiplier(game) > 1) env.text(`x${multiplier(game)}`, 240, 21, 18, GOLD)
  if (game.chain > 0) {
    ctx.fillStyle = game.chainT < 0.8 ? '#ff8a5d' : GOLD
    ctx.fillRect(218, 32, 44 * Math.min(1, game.chainT / CHAIN_TIME), 3)
  }
  let x = 302
  for (const [type, left] of [
    ['T', game.triT],
    ['R', game.rapidT],
  ] as const) {
    if (left <= 0) continue
    textIn(env, 74, `${PU[type].label} ${Math.ceil(left)}`, x, 22, 13, PU[type].col)
    x += 82
  }
  if (game.hyperCool <= 0 && game.ship.dead <= 0) textIn(env, 84, 'HYPER ready', x + 7, 22, 12, BLUE)
  if (game.shield) textIn(env, 52, 'SHIELD', 552, 22, 12, PU.S.col)

  fadingText(env, banner, `LEVEL ${level}`, W / 2, H / 2 - 60, 46, '#c8b6ff')
  if (NEWS[level]) fadingText(env, banner, NEWS[level], W / 2, H / 2 - 20, 18, '#ff9ecb')
  if (level === 1) helpStrip(env, view.hintT, HINT, H - 20, 13)
}

function drawLives(ctx: Ctx, lives: number) {
  ctx.strokeStyle = BLUE
  ctx.lineWidth = 2.2
  for (let i = 0; i < lives; i++) {
    ctx.save()
    ctx.translate(24 + 22 * i, 24)
    ctx.rotate(-Math.PI / 2)
    ctx.scale(0.6, 0.6)
    hullPath(ctx)
    ctx.restore()
    ctx.stroke()
  }
}
