/** Numbered rounds, each with a goal for the points made in it. */
import type { Env } from '../../contract'
import { fillBox, stroke } from '../basics/draw'
import { back } from '../basics/ease'
import { whole } from '../basics/saved'

/** Seconds that the card of a new round shows. */
export const CARD_TIME = 2.2

/** The furthest round ever reached. */
export function makeBestRound(env: Env, last?: number) {
  const stored = () => whole(env.load('bestRound'), 1, 1, last)
  const before = stored()
  return {
    /** Names the best of the games before this one; nothing for a player who never left round 1. */
    label: before > 1 ? `Best round ${before}` : '',
    reach(round: number) {
      if (round > stored()) env.save('bestRound', round)
    },
  }
}

/** Announces the round across the middle; `left` counts CARD_TIME down. */
export function drawRoundCard({ ctx, W, text }: Env, left: number, round: number, goal: string, y = 250) {
  if (left <= 0) return
  ctx.save()
  ctx.globalAlpha = Math.min(1, 1.5 * left)
  ctx.translate(W / 2, y)
  const size = back(Math.min(1, (CARD_TIME - left) / 0.3))
  ctx.scale(size, size)
  fillBox(ctx, -200, -56, 400, 112, 22, 'rgba(8,12,30,0.62)')
  stroke(ctx, '#ffd34d', 3)
  text(`ROUND ${round}`, 0, -16, 44, '#ffd34d')
  text(goal, 0, 28, 19, '#fff')
  ctx.restore()
}
