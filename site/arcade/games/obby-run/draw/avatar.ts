import { type Ctx, mix, oval } from '../../../kit/basics/draw'

export const COLORS = ['#e8413c', '#2f8cff', '#2ecc71', '#ffb020', '#a55eea', '#ff6fb5', '#1abc9c', '#f5f5f5']

export type Pose = {
  face: number
  /** Phase of the stride. */
  run: number
  air: boolean
}

/** The runner, with the feet at (0, 0). */
export function avatar(ctx: Ctx, { face, run, air }: Pose, color: string) {
  const swing = air ? 0.6 : 0.7 * Math.sin(run)
  const raised = air ? -2.4 : 0
  ctx.save()
  ctx.scale(face, 1)
  oval(ctx, 0, 0, 13, 3, 'rgba(0,0,0,0.25)')
  limb(ctx, -3, -14, 7, 14, swing, '#22345c')
  limb(ctx, 3, -14, 7, 14, -swing, '#2d4474')
  limb(ctx, -1, -27, 6, 12, -0.9 * swing + raised, mix(color, '#000000', 0.15))
  ctx.fillStyle = color
  ctx.fillRect(-7, -28, 14, 15)
  ctx.fillStyle = 'rgba(255,255,255,0.25)'
  ctx.fillRect(-7, -28, 14, 3)
  limb(ctx, 2, -27, 6, 12, 0.9 * swing + raised, color)
  ctx.fillStyle = '#ffd75e'
  ctx.fillRect(-7, -40, 14, 12)
  ctx.fillStyle = '#e0b040'
  ctx.fillRect(4, -40, 3, 12)
  ctx.fillStyle = '#2a2018'
  ctx.fillRect(1, -36, 2, 3)
  ctx.fillRect(5, -36, 2, 3)
  ctx.fillRect(1, -32, 5, 1.5)
  ctx.restore()
}

/** Hangs from a pivot, turned by an angle. */
function limb(ctx: Ctx, x: number, y: number, w: number, h: number, angle: number, color: string) {
  ctx.save()
  ctx.translate(x, y)
  ctx.rotate(angle)
  ctx.fillStyle = color
  ctx.fillRect(-w / 2, 0, w, h)
  ctx.fillStyle = 'rgba(0,0,0,0.2)'
  ctx.fillRect(w / 2 - 2, 0, 2, h)
  ctx.restore()
}
