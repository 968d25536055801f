/*
 * Draws the short-lived effects: particles as simple shapes, and scores as floating pictures. Both
 * turn the time that is left into a share `k`, which sets the opacity and the size. Both change
 * `globalAlpha` as they go and put it back to 1 at the end, or whatever is drawn next would be
 * faint.
 */
import { CRISP, type Ctx, disc, kept, line, makeCanvas, oval, paste, ring, stroke } from '../../../kit/basics/draw'
import { type Particle, POP_LIFE, type Popup } from '../sim/particles'
import { drawText, grouped, sized } from './tools'

export function drawParts(ctx: Ctx, parts: Particle[]) {
  for (const p of parts) drawParticle(ctx, p, Math.max(0, p.life / p.max))
  ctx.globalAlpha = 1
}

/** `k` falls from 1 to 0 over the particle's life. */
function drawParticle(ctx: Ctx, particle: Particle, k: number) {
  const { t, x, y, size, col } = particle
  // Full strength until `k` drops below 0.625, then a fade; dust, smoke and fire set their own.
  ctx.globalAlpha = Math.min(1, 1.6 * k)
  if (t === 'dust' || t === 'smoke') {
    ctx.globalAlpha = 0.6 * k
    // Spreads as it thins out, from its own size to 1.6 times that.
    return disc(ctx, x, y, size * (1.6 - 0.6 * k), col)
  }
  if (t === 'fire') {
    ctx.globalAlpha = k
    return disc(ctx, x, y, size * k, col)
  }
  if (t === 'ring') return ring(ctx, particle, size * (2.4 - 1.4 * k), col, 3 * k)
  // The tail points against the motion and is longer the faster the spark flies.
  if (t === 'spark') return line(ctx, col, 0.6 * size, x, y, x - 0.03 * particle.vx, y - 0.03 * particle.vy)
  ctx.save()
  ctx.translate(x, y)
  ctx.rotate(particle.rot)
  if (t === 'feather') oval(ctx, 0, 0, size, 0.35 * size, col)
  else if (t === 'goo') disc(ctx, 0, 0, 0.7 * size, col)
  else if (t === 'shard') {
    sized(ctx, col, size, -0.6, 0.4, 0, -0.7, 0.5, 0.5)
    stroke(ctx, 'rgba(255,255,255,0.8)', 1)
  } else {
    ctx.fillStyle = col
    if (t === 'splinter') ctx.fillRect(-size, -0.18 * size, 2 * size, 0.36 * size)
    else ctx.fillRect(-size / 2, -size / 2, size, 0.8 * size)
  }
  ctx.restore()
}

/** Text that changes its size in every frame is slow to draw: each score is written once, and its picture scaled. */
const written = (value: number, size: number, col: string) =>
  kept(`${value} ${size} ${col}`, () => {
    const text = grouped(value)
    const [w, h] = [size * (0.7 * text.length + 1), 1.5 * size]
    return makeCanvas(w, h, c => drawText(c, text, w / 2, h / 2, size, col), CRISP)
  })

/** `zoom`: points keep their size on the screen. */
export function drawPops(ctx: Ctx, pops: Popup[], zoom: number) {
  for (const { x, y, value, col, size, t } of pops) {
    const k = t / POP_LIFE
    const picture = written(value, size, col)
    // Shrinks from 0.9775 to 0.85 of the picture as `k` falls.
    const scale = (0.85 * (1 + 0.15 * (1 - k))) / zoom
    const w = picture.w * scale
    const h = picture.h * scale
    ctx.globalAlpha = Math.min(1, 2.5 * k)
    paste(ctx, picture, x - w / 2, y - h / 2, w, h)
  }
  ctx.globalAlpha = 1
}
