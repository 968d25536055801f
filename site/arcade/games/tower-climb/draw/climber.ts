/*
 * Draws the climber from a few strokes, boxes and discs, posed anew on each call from the
 * climber's speed and footing and from the phases in the view. Everything is placed around the
 * feet and facing right, and parts are painted from back to front: far limbs, near leg, body,
 * head, then the near arm with the pick.
 */
import { type Ctx, disc, fillBox, line } from '../../../kit/basics/draw'
import type { Climber } from '../rules'
import type { View } from './view'

const COAT = '#e5484d'
const DARK_COAT = '#a92c38'
const FUR = '#fff4e2'
const TROUSERS = '#2f4478'
const BOOTS = '#4a2f20'

/** The climber around the feet at (x, y), a pick in one hand: raised on the way up, for the ice overhead. */
export function drawClimber(ctx: Ctx, x: number, y: number, climber: Climber, { anim, squash, t }: View) {
  const running = climber.ground && Math.abs(climber.vx) > 20
  // A full squash makes the figure 1.2 times as wide and 0.8 times as high; in the air, a speed of
  // 600 or more stretches it by a tenth.
  const stretch = climber.ground ? -0.2 * squash : Math.min(0.1, Math.abs(climber.vy) / 6000)
  const stride = climber.ground ? (running ? Math.sin(anim) : 0) : 0.8
  const breath = climber.ground && !running ? 0.5 * Math.sin(3 * t) : 0
  ctx.save()
  ctx.translate(x, y)
  ctx.scale(climber.face * (1 - stretch), 1 + stretch)
  ctx.lineCap = ctx.lineJoin = 'round'
  leg(ctx, -3, -stride, !climber.ground, '#22325c')
  arm(ctx, -6, -20, climber.ground ? 0.5 * stride - 0.2 : -1.1, DARK_COAT)
  leg(ctx, 3, stride, !climber.ground, TROUSERS)
  // Comes after the legs, so the boots stay on the floor while the rest breathes or bobs.
  ctx.translate(0, breath - (running ? 1.5 * Math.abs(Math.cos(anim)) : 0))

  fillBox(ctx, -13, -24, 8, 14, 3, '#7a5632')
  fillBox(ctx, -9, -25, 18, 18, 6, COAT)
  fillBox(ctx, -9.5, -10, 19, 4, 2, FUR)
  ctx.fillStyle = '#ffd84f'
  ctx.fillRect(2, -22, 2, 11)

  disc(ctx, -1, -30, 10, COAT)
  disc(ctx, 2, -30, 8.6, FUR)
  disc(ctx, 3.4, -29.6, 6.4, '#f3bd90')
  disc(ctx, 6.5, -30.5, 1.4, '#223')
  disc(ctx, 4, -26.8, 1.5, '#e58b72')

  // Negative vy is upward: 2.7 is almost half a turn, which puts the hand about 10 above the
  // shoulder.
  const reach = climber.ground ? -0.5 * stride + 0.5 : climber.vy < 0 ? 2.7 : 1.6
  const hand = arm(ctx, 5, -20, reach, COAT)
  pick(ctx, hand.x, hand.y, climber.ground ? 0.6 : climber.vy < 0 ? -0.1 : 0.8)
  ctx.restore()
}

/** Hangs down at 0 and points forward at a quarter turn. Gives the place of the hand. */
function arm(ctx: Ctx, x: number, y: number, turn: number, color: string) {
  const hand = { x: x + 11 * Math.sin(turn), y: y + 11 * Math.cos(turn) }
  line(ctx, color, 5.5, x, y, hand.x, hand.y)
  disc(ctx, hand.x, hand.y, 3.2, '#38507e')
  return hand
}

function leg(ctx: Ctx, x: number, stride: number, tucked: boolean, color: string) {
  // -2.5 sets the sole of the boot at 0. A foot swung back by a full stride lifts by 3.
  const foot = { x: x + 7 * stride, y: tucked ? -4 - 2 * stride : -2.5 - 3 * Math.max(0, -stride) }
  line(ctx, color, 6, x, -9, x + 4 * stride + 1, -6, foot.x, foot.y)
  fillBox(ctx, foot.x - 4, foot.y - 2.5, 9, 5, 2, BOOTS)
}

function pick(ctx: Ctx, x: number, y: number, turn: number) {
  ctx.save()
  // The hand becomes the origin, so the pick turns in the grip.
  ctx.translate(x, y)
  ctx.rotate(turn)
  line(ctx, '#c08a4c', 2.6, 0, 4, 0, -11)
  ctx.strokeStyle = '#e3ecf6'
  ctx.lineWidth = 3
  ctx.beginPath()
  ctx.moveTo(-5, -9)
  ctx.quadraticCurveTo(1, -14, 8, -8)
  ctx.stroke()
  ctx.restore()
}
