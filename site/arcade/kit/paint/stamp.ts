/** Figures that are painted once, glow and all, and copied in every frame. */
import { CRISP, type Ctx, kept, makeCanvas, type Picture, paste, setShadow, sizeOf } from '../basics/draw'
import { wrap } from '../basics/number'

/** Copies the figure of that name to the point; at first `paint` paints it around (0, 0), in `w` by `h` pixels of room. */
export function stamp(ctx: Ctx, name: string, w: number, h: number, paint: (ctx: Ctx) => void, x = 0, y = 0) {
  const paintFigure = (own: Ctx) => {
    own.translate(w / 2, h / 2)
    own.lineCap = own.lineJoin = 'round'
    paint(own)
  }
  const picture = kept(name, () => makeCanvas(w, h, paintFigure, CRISP))
  paste(ctx, picture, x - w / 2, y - h / 2, w, h)
}

/** Copies an endless strip that has moved `way` pixels to the left: twice if need be, to fill the canvas. */
export function roll(ctx: Ctx, strip: Picture, way: number, y: number) {
  const x = -wrap(way, strip.w)
  paste(ctx, strip, x, y)
  if (x + strip.w < sizeOf(ctx).w) paste(ctx, strip, x + strip.w, y)
}

/** Fills the current path with a glow behind it: for figures painted once, too slow for every frame. */
export function glowFill(ctx: Ctx, paint: string | CanvasGradient, glow: string, blur: number, down = 0) {
  ctx.save()
  setShadow(ctx, glow, blur, down)
  ctx.fillStyle = paint
  ctx.fill()
  ctx.restore()
}

/** Writes an emoji in the middle of a figure, in the colours of the player's system. */
export function emoji(ctx: Ctx, sign: string, size: number, y = 0) {
  ctx.font = `${size}px "Apple Color Emoji", "Segoe UI Emoji", "Noto Color Emoji", sans-serif`
  ctx.textAlign = 'center'
  ctx.textBaseline = 'middle'
  ctx.fillStyle = '#000'
  ctx.fillText(sign, 0, y)
}
