import type { Env } from '../../../contract'
import { fillBox } from '../../../kit/basics/draw'
import { textIn, textWidth } from '../../../kit/basics/text'
import { type Game, gemRate, metres } from '../rules'
import { drawDesert } from './desert'
import { drawFox } from './fox'
import { drawItem, drawObstacle, GEM, POWERS } from './things'
import type { View } from './view'

const HELP_TIME = 5

export function makePainter(env: Env) {
  const { ctx, text, W } = env
  const digits = (n: number) => String(n).padStart(5, '0')

  /** A label on a dark pill; gives the place of the next one. */
  function chip(words: string, x: number, color: string): number {
    const w = textWidth(ctx, words, 13) + 20
    fillBox(ctx, x, 46, w, 22, 11, 'rgba(35,18,48,0.72)')
    text(words, x + w / 2, 57.5, 13, color)
    return x + w + 8
  }

  function headsUp(game: Game, { night, record, hi }: View) {
    const ink = night > 0.35 ? '#f4eeff' : '#5a2f14'
    text(digits(game.score), W - 20, 30, 24, ink, 'right', 'monospace')
    text(`HI ${digits(Math.max(hi, game.score))}`, W - 140, 30, 18, ink, 'right', 'monospace')
    text(`${metres(game)} m  ·  record ${Math.max(record.value, metres(game))} m`, 20, 30, 15, ink, 'left')
    let x = 18
    if (game.shield) x = chip('SHIELD', x, POWERS.shield.color)
    if (game.wingsT > 0) x = chip(`WINGS ${Math.ceil(game.wingsT)}`, x, POWERS.wings.color)
    if (game.magnetT > 0) x = chip(`MAGNET ${Math.ceil(game.magnetT)}`, x, POWERS.magnet.color)
    if (game.gemStreak >= 3) chip(`GEMS x${gemRate(game.gemStreak)}`, x, GEM)
  }

  function help(left: number) {
    if (left <= 0) return
    ctx.globalAlpha = Math.min(1, left / 2)
    fillBox(ctx, W / 2 - 250, 180, 500, 56, 14, 'rgba(255,255,255,0.55)')
    textIn(env, 476, 'Space / tap top half to jump (hold = higher)', W / 2, 198, 18, '#4a2410')
    textIn(env, 476, 'Down / hold bottom half to duck · grab gems & power-ups', W / 2, 220, 14, '#6b3a1c')
    ctx.globalAlpha = 1
  }

  return (game: Game, view: View) => {
    const { t, dust } = view
    drawDesert(ctx, view, view.night, t, game.dist)
    for (const thing of game.obstacles) drawObstacle(ctx, thing, t)
    for (const item of game.items) drawItem(env, item, t, game.dist)
    drawFox(ctx, game, view)
    ctx.fillStyle = '#d6a46b'
    for (const { x, y, life } of dust) {
      ctx.globalAlpha = Math.min(1, 3 * life)
      ctx.fillRect(x - 2, y - 2, 4, 4)
    }
    ctx.globalAlpha = 1
    headsUp(game, view)
    help(HELP_TIME - t)
  }
}
