import { type Ctx, disc, fillBox } from '../basics/draw'
import { stamp } from './stamp'

/** A gold coin, 24 pixels across; `angle` turns it about its upright axis. */
export function drawCoin(ctx: Ctx, x: number, y: number, angle = 0, size = 1) {
  ctx.save()
  ctx.translate(x, y)
  ctx.scale(size * Math.max(0.16, Math.abs(Math.cos(angle))), size)
  stamp(ctx, 'coin', 26, 26, own => {
    disc(own, 0, 0, 12, '#a96a00')
    disc(own, 0, 0, 10.5, '#ffcf3a')
    disc(own, 0, 0, 7.5, '#f0ab1c')
    fillBox(own, -2, -5, 4, 10, 1.5, '#fff3b8')
    own.strokeStyle = '#fff3b8'
    own.lineWidth = 1.5
    own.beginPath()
    own.arc(0, 0, 9.5, 3.4, 4.9)
    own.stroke()
  })
  ctx.restore()
}
