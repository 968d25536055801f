/**
 * The look of level packs that rate with drawn stars: menu tiles, the help box of the first seconds and the result panel
 * on which the stars pop in. The game lays them out, says what stands on them and tests presses itself.
 */
import type { Env } from '../../contract'
import { fillBox, star, stroke, upright } from '../basics/draw'
import type { Rect } from '../basics/geometry'
import { textIn } from '../basics/text'
import { type ButtonColors, type ButtonState, makeButton } from '../menu/buttons'
import { raised } from '../paint/raised'

export type TileLook = { fill: readonly [string, string]; edge: string; wide?: number; r?: number }

export type PanelLook = {
  at: Rect
  fill: string
  edge: string
  /** Opacity of the darkness behind it; 0.6. */
  dim?: number
  /** Its size when it appears; 1 unless it grows. */
  from?: number
}

/** Presses on a result panel count from this second on: nobody skips it with the last tap of the level. */
export const RESULT_WAIT = 0.5

/** `rating` paints one star; the golden one unless the game has its own. */
export function makeStarLevels(env: Env, colors: ButtonColors, rating = star) {
  const { ctx, W, H } = env
  const button = makeButton(env, colors)

  return {
    button,

    /** `before` is the record of level i − 1: stars, or anything that is there once the level was cleared. */
    open: (i: number, before: unknown) => i === 0 || env.perks.unlockAll || !!before,

    tile(b: Rect, { fill, edge, wide = 1.5, r = 14 }: TileLook) {
      raised(ctx, b, upright(ctx, b.y, b.y + b.h, ...fill), { r, rim: edge, line: wide })
    },

    /** Three stars side by side, centred on the point. */
    stars(x: number, y: number, r: number, gap: number, earned: number) {
      for (let s = 0; s < 3; s++) rating(ctx, x + gap * (s - 1), y, r, s < earned)
    },

    /** Answers a press on a locked tile. */
    refuse(x: number, y: number, words: string, col: string) {
      env.sfx('hit')
      env.fx.text(x, y - 16, words, col, 16)
    },

    /** The help box of a level's first seconds, `left` of which remain. */
    help({ x, y, w, h }: Rect, left: number, words: string, more: string, col: string, size = 17) {
      if (left <= 0) return
      ctx.save()
      ctx.globalAlpha = Math.min(1, left)
      fillBox(ctx, x, y, w, h, 14, 'rgba(8,8,14,0.8)')
      textIn(env, w - 20, words, x + w / 2, y + 0.36 * h, size)
      textIn(env, w - 20, more, x + w / 2, y + 0.74 * h, 13, col)
      ctx.restore()
    },

    /** The result, `t` seconds after it came up: fades in with its `content`, and only then shows its buttons. */
    result(
      t: number,
      { at, fill, edge, dim = 0.6, from = 1 }: PanelLook,
      content: () => void,
      buttons: readonly (readonly [at: Rect, label: string, state?: ButtonState])[],
    ) {
      const k = Math.min(1, 3 * t)
      const scale = from + (1 - from) * k
      ctx.save()
      ctx.fillStyle = `rgba(5,5,10,${dim * k})`
      ctx.fillRect(0, 0, W, H)
      ctx.globalAlpha = k
      ctx.translate(W / 2, H / 2)
      ctx.scale(scale, scale)
      ctx.translate(-W / 2, -H / 2)
      fillBox(ctx, at.x, at.y, at.w, at.h, 24, fill)
      stroke(ctx, edge, 2)
      content()
      ctx.restore()
      if (k === 1) for (const [at, label, state] of buttons) button(at, label, state)
    },

    /** The three stars of a result: each lights and grows after the one before. */
    popIn(t: number, y: number, earned: number) {
      for (let s = 0; s < 3; s++) {
        const grown = env.clamp((t - 0.3 - 0.2 * s) * 4, 0, 1)
        rating(ctx, W / 2 + 70 * (s - 1), y, 18 + 10 * grown, s < earned && grown > 0)
      }
    },
  }
}
