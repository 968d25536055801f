import { type Ctx, disc, stops, stroke } from '../basics/draw'
import { TAU } from '../basics/number'
import { stamp } from './stamp'

/** The piece that goes with every colour: a glossy disc of turning wedges around (0, 0). One look a game. */
export function rainbow(ctx: Ctx, r: number, colors: readonly string[], turn: number) {
  const room = 2 * r + 6
  ctx.save()
  ctx.rotate(turn)
  stamp(ctx, 'rainbow wheel', room, room, c => {
    const wedge = TAU / colors.length
    colors.forEach((color, i) => {
      c.fillStyle = color
      c.beginPath()
      c.moveTo(0, 0)
      // Each wedge reaches under the next: no seam shows between them.
      c.arc(0, 0, r, i * wedge, i === colors.length - 1 ? TAU : (i + 1.1) * wedge)
      c.fill()
    })
  })
  ctx.restore()
  stamp(ctx, 'rainbow gloss', room, room, c => {
    c.fillStyle = stops(c.createRadialGradient(-0.35 * r, -0.4 * r, 0.05 * r, 0, 0, r), {
      0: 'rgba(255,255,255,0.85)',
      0.3: 'rgba(255,255,255,0.1)',
      0.6: 'rgba(0,0,0,0)',
      1: 'rgba(0,0,0,0.35)',
    })
    disc(c, 0, 0, r)
    stroke(c, '#fff', 2)
  })
}
