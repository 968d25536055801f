/** One message at a time across the middle of the game. A new one takes the place of the old. */
import type { Env } from '../../contract'
import { rr } from '../basics/draw'

export type Banner = ReturnType<typeof makeBanner>

export function makeBanner(seconds: number) {
  let left = 0
  let str = ''
  let color = ''
  return {
    say(message: string, ink = '#ffffff') {
      str = message
      color = ink
      left = seconds
    },
    step(dt: number) {
      left -= dt
    },
    shows: () => left > 0,

    /** On a dark box around the height `y`; fades over the last half second. */
    draw({ ctx, text, W }: Env, y: number, size = 24) {
      if (left <= 0) return
      const w = Math.min(W - 20, Math.max(380, 0.62 * size * str.length + 40))
      ctx.save()
      ctx.globalAlpha = Math.min(1, 2 * left)
      ctx.fillStyle = 'rgba(0,0,0,0.5)'
      rr(ctx, (W - w) / 2, y - 25, w, 50, 14)
      ctx.fill()
      text(str, W / 2, y + 1, size, color)
      ctx.restore()
    },
  }
}
