import { boxPath, type Ctx, disc, fillBox, line, oval, stops, upright } from '../../../kit/basics/draw'
import { stamp } from '../../../kit/paint/stamp'
import type { Race, Skier } from '../rules'

const JACKET = '#ffc928'
const SLEEVE = '#e89c10'
const GLOVE = '#26303f'

/** The height above the snow, in pixels. */
const liftOf = ({ air, airMax, bump }: Skier) =>
  air > 0 ? 26 * Math.sin(Math.PI * (1 - air / airMax)) : 5 * Math.sin(Math.PI * bump)

function headingOf({ angle, fall, wob }: Skier) {
  if (fall > 0) return 1.2 + 0.6 * Math.sin(14 * fall)
  return angle + (wob > 0 ? 0.15 * Math.sin(45 * wob) : 0)
}

/** Seen from above, on the way down the screen. */
export function drawSkier(ctx: Ctx, { skier, state }: Race) {
  const { x, y, speed, air, fall, tuck, brake } = skier
  const lift = liftOf(skier)
  const flying = air > 0
  ctx.save()
  ctx.translate(x + 4 + 0.9 * lift, y + 5 + 0.5 * lift)
  ctx.rotate(headingOf(skier))
  ctx.globalAlpha = 1 - lift / 45
  stamp(ctx, 'skier shadow', 36, 64, own => {
    fillBox(own, -8.5, -24, 5, 48, 2.5, 'rgba(45,82,132,0.3)')
    fillBox(own, 3.5, -24, 5, 48, 2.5)
    oval(own, 0, 0, 12, 13)
  })
  ctx.restore()

  ctx.save()
  ctx.translate(x, y - lift)
  ctx.rotate(headingOf(skier))
  const size = 1.15 + lift / 110
  ctx.scale(size, size)
  if (tuck && !flying && !fall && speed > 300 && state === 'race') drawSpeed(ctx, y)
  const pose = fall > 0 ? 'fallen' : tuck ? 'tuck' : brake ? 'brake' : flying ? 'air' : 'ride'
  drawSkis(ctx, pose)
  drawPoles(ctx, pose)
  stamp(ctx, `body ${pose === 'tuck'}`, 44, 50, own => paintBody(own, pose === 'tuck'))
  ctx.restore()
}

type Pose = 'ride' | 'tuck' | 'brake' | 'air' | 'fallen'

/** Three lines behind the skier; their lengths flicker as the skier moves. */
function drawSpeed(ctx: Ctx, y: number) {
  ctx.strokeStyle = 'rgba(90,145,205,0.5)'
  ctx.lineWidth = 2
  ctx.lineCap = 'round'
  ctx.beginPath()
  for (const x of [-11, 0, 11]) {
    const start = -30 - 6 * Math.sin(y / 23 + x)
    ctx.moveTo(x, start)
    ctx.lineTo(x, start - 20 - 6 * Math.cos(y / 17 + x))
  }
  ctx.stroke()
}

function drawSkis(ctx: Ctx, pose: Pose) {
  for (const side of [-1, 1]) {
    ctx.save()
    ctx.translate(6 * side, 0)
    // The tips come together to brake; after a fall the skis lie crossed.
    if (pose === 'brake') ctx.rotate(0.24 * side)
    if (pose === 'fallen') ctx.rotate(0.65 * side)
    stamp(ctx, 'ski', 8, 60, own => {
      fillBox(own, -2.4, -25, 4.8, 52, 2.4, upright(own, -25, 27, '#b81f30', '#ff5564'))
      own.fillStyle = '#ffffff'
      own.fillRect(-2.4, 15, 4.8, 3)
      fillBox(own, -2.8, -6, 5.6, 11, 2, GLOVE)
    })
    ctx.restore()
  }
}

/** From the hand to the basket, for each way of standing; on both sides alike. */
const POLES: Record<Pose, readonly [number, number, number, number]> = {
  ride: [14, 7, 19, -14],
  tuck: [6, 13, 15, -22],
  brake: [16, 3, 22, -12],
  air: [19, 3, 29, -9],
  fallen: [17, 8, 27, 20],
}

function drawPoles(ctx: Ctx, pose: Pose) {
  const [hx, hy, bx, by] = POLES[pose]
  ctx.lineCap = 'round'
  for (const side of [-1, 1]) {
    line(ctx, '#4c596d', 1.8, side * hx, hy, side * bx, by)
    disc(ctx, side * bx, by, 2.4, '#4c596d')
    line(ctx, SLEEVE, 6, 7 * side, -2, side * hx, hy)
    disc(ctx, side * hx, hy, 3.4, GLOVE)
  }
}

/** Leans over the tips; in the tuck the back is long and the head low in front. */
function paintBody(ctx: Ctx, tuck: boolean) {
  fillBox(ctx, -8, -13, 16, 14, 6, '#2c4a7c')
  ctx.fillStyle = upright(ctx, -12, 12, JACKET, '#ffdc62')
  ctx.strokeStyle = 'rgba(110,70,0,0.45)'
  ctx.lineWidth = 1.2
  if (tuck) boxPath(ctx, -8.5, -12, 17, 24, 8)
  else boxPath(ctx, -11, -9, 22, 17, 8)
  ctx.fill()
  ctx.stroke()
  fillBox(ctx, -4.5, tuck ? -8 : -6.5, 9, 7, 1.5, '#ffffff')
  const head = tuck ? 12 : 7
  const shell = stops(ctx.createRadialGradient(-2, head - 3, 0, 0, head, 8), { 0: '#5c6c86', 1: '#1d2634' })
  disc(ctx, 0, head, 7.5, shell)
  ctx.strokeStyle = '#49d7ff'
  ctx.lineWidth = 3.2
  ctx.beginPath()
  ctx.arc(0, head, 6, 0.65, Math.PI - 0.65)
  ctx.stroke()
}
