/** One message at a time across the middle of the game. A new one takes the place of the old. */

import type { Env } from '../../contract'
import { type Ctx, fillBox } from '../basics/draw'
import { clamp } from '../basics/number'
import { textIn, textWidth } from '../basics/text'

export type Banner = ReturnType<typeof makeBanner>

export function makeBanner(seconds: number) {
  let left = 0
  let words = ''
  let color = ''
  const banner = {
    say(message: string, ink = '#ffffff', time = seconds) {
      words = message
      color = ink
      left = time
    },
    step(dt: number) {
      left -= dt
    },
    shows: () => left > 0,

    /** Lets the game write the message in its own way; fades over the last half second. */
    paint(ctx: Ctx, write: (words: string, color: string) => void) {
      if (left <= 0) return
      ctx.save()
      ctx.globalAlpha = Math.min(1, 2 * left)
      write(words, color)
      ctx.restore()
    },

    /** On a dark box around the height `y`. */
    draw(env: Env, y: number, size = 24) {
      const { ctx, W } = env
      banner.paint(ctx, () => {
        const w = clamp(textWidth(ctx, words, size) + 40, 380, W - 20)
        fillBox(ctx, (W - w) / 2, y - 25, w, 50, 14, 'rgba(0,0,0,0.5)')
        textIn(env, w - 20, words, W / 2, y + 1, size, color)
      })
    },
  }
  return banner
}
