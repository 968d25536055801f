import {
  type Ctx,
  kept,
  makeCanvas,
  mix,
  type Picture,
  paste,
  polygon,
  setShadow,
  upright,
} from '../../../kit/basics/draw'
import type { Rect } from '../../../kit/basics/geometry'
import { TAU } from '../../../kit/basics/number'

/** Pixels that every brick reaches back. */
const DEPTH = 12

/** A studded toy brick, its front in a colour that turns into a second one towards the bottom. */
export function block(ctx: Ctx, { x, y, w, h }: Rect, c: string, c2: string, alpha = 1) {
  ctx.save()
  ctx.globalAlpha = alpha
  ctx.translate(x, y)
  polygon(ctx, mix(c, '#ffffff', 0.25), 0, 0, DEPTH, -DEPTH, w + DEPTH, -DEPTH, w, 0)
  polygon(ctx, mix(c2, '#000000', 0.35), w, 0, w + DEPTH, -DEPTH, w + DEPTH, h - DEPTH, w, h)
  ctx.fillStyle = upright(ctx, 0, h, c, c2)
  ctx.fillRect(0, 0, w, h)
  ctx.globalAlpha = 0.25 * alpha
  ctx.fillStyle = '#fff'
  ctx.fillRect(0, 0, w, 3)
  ctx.strokeStyle = '#000'
  ctx.lineWidth = 1
  ctx.strokeRect(0.5, 0.5, w - 1, h - 1)
  ctx.globalAlpha = 0.18 * alpha
  ctx.beginPath()
  for (let stud = 10; stud < w - 4; stud += 20) {
    ctx.moveTo(stud + 10, -6)
    ctx.ellipse(stud + 6, -6, 4, 2, 0, 0, TAU)
  }
  ctx.fill()
  ctx.restore()
}

const GLOW = 20

/** The red light around a lava brick: blurred once for each size, then only dimmed. */
export function glow(ctx: Ctx, x: number, y: number, w: number, h: number, strength: number) {
  const light = kept(`lava ${w} ${h}`, () => paintGlow(w, h))
  ctx.globalAlpha = strength
  paste(ctx, light, x - GLOW, y - DEPTH - GLOW)
  ctx.globalAlpha = 1
}

function paintGlow(w: number, h: number): Picture {
  return makeCanvas(w + DEPTH + 2 * GLOW, h + DEPTH + 2 * GLOW, ctx => {
    ctx.translate(GLOW, GLOW + DEPTH)
    setShadow(ctx, '#ff3b1a', GLOW)
    polygon(ctx, '#ff3b1a', 0, 0, DEPTH, -DEPTH, w + DEPTH, -DEPTH, w + DEPTH, h - DEPTH, w, h, 0, h)
  })
}
