/** Keeper, kicker and ball. */
import { type Ctx, centreText, disc, fillBox, line, oval, stops } from '../../../kit/basics/draw'
import { lerp } from '../../../kit/basics/ease'
import type { Point } from '../../../kit/basics/geometry'
import { TAU } from '../../../kit/basics/number'
import { stamp } from '../../../kit/paint/stamp'
import { GY1, HOME, SPOT } from '../rules'

export type Kit = { color: string; dark: string }

const SKIN = '#eab48a'

function shadow(ctx: Ctx, x: number, y: number, rx: number, ry: number) {
  oval(ctx, x, y, rx, ry, 'rgba(0,25,10,0.35)')
}

/** The body follows the hands: it stands between them and home, and leans into the dive. */
export function drawKeeper(ctx: Ctx, hands: Point, { color, dark }: Kit, t: number) {
  const dx = hands.x - HOME.x
  const dy = hands.y - HOME.y
  // How far the dive has gone: 0 with the hands at home, 1 from 150 away. Much of the pose below
  // is blended by it.
  const dive = Math.min(1, Math.hypot(dx, dy) / 150)
  // The lean from upright, positive to the right. The floor of 24 keeps hands at or below home
  // height from tipping him head down: 150 straight sideways gives 0.9 × 1.41, about 1.27 radians.
  const tilt = 0.9 * dive * Math.atan2(dx, Math.max(24, -dy))
  // Near home the body stands in line with the hands and bobs; in full dive it hangs 64 from them
  // along the lean, so the arms can span the gap.
  const body = {
    x: lerp(HOME.x + dx, hands.x - 64 * Math.sin(tilt), dive),
    y: lerp(HOME.y - 4 + 1.5 * Math.sin(5 * t), hands.y + 64 * Math.cos(tilt), dive),
  }
  // Low dives slide along the grass.
  body.y = Math.min(body.y, GY1 - lerp(64, 22, Math.min(1, Math.abs(tilt))))
  shadow(ctx, body.x, GY1 + 4, lerp(34, 62, Math.abs(tilt)), 6)

  ctx.save()
  ctx.translate(body.x, body.y)
  ctx.rotate(tilt)
  ctx.lineCap = ctx.lineJoin = 'round'
  // At rest the legs stand apart; in the air they trail.
  const side = Math.sign(dx) || 1
  for (const leg of [-1, 1]) {
    // The leg on the dive's side tucks its foot up from 62 to 44, while the other stretches to 64.
    const knee = leg * lerp(15, leg === side ? 20 : 6, dive)
    const foot = { x: leg * lerp(19, leg === side ? 6 : 9, dive), y: lerp(62, leg === side ? 44 : 64, dive) }
    line(ctx, dark, 15, 8 * leg, 22, knee, 42)
    line(ctx, SKIN, 10, knee, 42, (knee + foot.x) / 2, (42 + foot.y) / 2)
    line(ctx, color, 10, (knee + foot.x) / 2, (42 + foot.y) / 2, foot.x, foot.y - 4)
    line(ctx, '#15181f', 9, foot.x - 2, foot.y, foot.x + 4 * leg, foot.y)
  }
  fillBox(ctx, -17, 10, 34, 20, 7, dark)
  fillBox(ctx, -19, -30, 38, 48, 12, color)
  fillBox(ctx, -19, -6, 38, 7, 2, dark)
  ctx.fillStyle = SKIN
  ctx.fillRect(-5, -37, 10, 10)
  disc(ctx, 0, -47, 13)
  ctx.fillStyle = '#2b1c16'
  ctx.beginPath()
  ctx.arc(0, -49, 13.5, Math.PI * 1.02, Math.PI * 1.98)
  ctx.fill()
  disc(ctx, -4.5, -46, 1.7)
  disc(ctx, 4.5, -46, 1.7)
  ctx.restore()

  // Arms reach from the shoulders to the gloves, which close in on the ball.
  const cos = Math.cos(tilt)
  const sin = Math.sin(tilt)
  // `restore` has undone the round caps. The arms are drawn unrotated because the gloves must
  // follow `hands`, which is in canvas coordinates.
  ctx.lineCap = ctx.lineJoin = 'round'
  for (const arm of [-1, 1]) {
    // The shoulder, at (±17, -22) in the body's own coordinates, turned by the tilt and moved to
    // the canvas.
    const from = { x: body.x + 17 * arm * cos + 22 * sin, y: body.y + 17 * arm * sin - 22 * cos }
    const apart = lerp(34, 11, dive)
    const to = { x: hands.x + apart * arm * cos, y: hands.y + apart * arm * sin - lerp(16, 0, dive) }
    const elbow = {
      x: (from.x + to.x) / 2 + lerp(13, 5, dive) * arm * cos,
      y: (from.y + to.y) / 2 + lerp(9, 0, dive) + 5 * arm * sin,
    }
    line(ctx, dark, 14, from.x, from.y, elbow.x, elbow.y, to.x, to.y)
    line(ctx, color, 11, from.x, from.y, elbow.x, elbow.y, to.x, to.y)
    disc(ctx, to.x, to.y, 10.5, '#aab4c4')
    disc(ctx, to.x, to.y - 1, 9, '#fff')
  }
}

/** Seen from behind as he runs in; `run` goes from 0 to 1, `kicked` is the time since he has met the ball. */
export function drawKicker(ctx: Ctx, { color, dark }: Kit, run: number, kicked: number, t: number) {
  const x = lerp(250, SPOT.x - 46, run) + 26 * Math.min(1, 3 * kicked)
  const y = lerp(640, SPOT.y + 34, run)
  // `kicked` stays 0 until he meets the ball; from then on the running pose gives way to the kick.
  const stride = kicked ? 0 : Math.sin(15 * t)
  // Rises to 1 about 0.15 seconds after contact and stops near 0.45 after 0.25, so the leg stays
  // partly raised.
  const swing = kicked ? Math.sin(Math.min(1, 4 * kicked) * Math.PI * 0.85) : 0
  shadow(ctx, x, y + 2, 42, 9)
  ctx.save()
  ctx.translate(x, y - 4 * Math.abs(stride))
  ctx.scale(1.25, 1.25)
  ctx.rotate(0.09 - 0.16 * swing)
  ctx.lineCap = ctx.lineJoin = 'round'
  for (const leg of [-1, 1]) {
    // The sign of `stride` lifts one leg at a time in the run; in the kick the right leg swings
    // while the left stays planted.
    const lift = kicked ? (leg > 0 ? 44 * swing : 0) : Math.max(0, 26 * stride * leg)
    const reach = leg > 0 ? 26 * swing : 0
    const foot = { x: 10 * leg + reach, y: -lift }
    const knee = { x: 13 * leg + 0.5 * reach, y: -33 - 0.35 * lift }
    line(ctx, dark, 17, 8 * leg, -62, knee.x, knee.y - 6)
    line(ctx, SKIN, 11, knee.x, knee.y, (knee.x + foot.x) / 2, (knee.y + foot.y) / 2)
    line(ctx, color, 11, (knee.x + foot.x) / 2, (knee.y + foot.y) / 2, foot.x, foot.y - 5)
    line(ctx, '#f4f4f4', 9, foot.x - 2, foot.y - 2, foot.x + 4, foot.y - 3)
  }
  for (const arm of [-1, 1]) {
    const pump = kicked ? -16 * swing : 14 * stride * arm
    line(ctx, color, 11, 18 * arm, -106, 29 * arm, -92 + 0.4 * pump)
    line(ctx, SKIN, 9, 29 * arm, -92 + 0.4 * pump, 33 * arm, -76 + pump)
  }
  fillBox(ctx, -19, -76, 38, 22, 8, dark)
  fillBox(ctx, -22, -118, 44, 50, 13, color)
  ctx.fillStyle = dark
  centreText(ctx, '900 27px system-ui, sans-serif')
  ctx.fillText('9', 0, -92)
  ctx.fillStyle = SKIN
  ctx.fillRect(-6, -126, 12, 11)
  disc(ctx, 0, -137, 15)
  // The hair sits 3 higher than the head, leaving skin showing at the neck.
  disc(ctx, 0, -140, 15, '#3a2417')
  ctx.restore()
}

const BALL = 16

/** `ground` is the height of the ball's shadow. */
export function drawBall(ctx: Ctx, { x, y, r }: Point & { r: number }, ground: number, rot: number) {
  shadow(ctx, x, ground, r * 0.95, r * 0.3)
  ctx.save()
  ctx.translate(x, y)
  ctx.scale(r / BALL, r / BALL)
  ctx.save()
  // Only the pattern turns; the inner `restore` undoes this before the shading, so the light keeps
  // coming from the upper left.
  ctx.rotate(rot)
  stamp(ctx, 'football', 36, 36, paintBall)
  ctx.restore()
  stamp(ctx, 'football light', 36, 36, paintLight)
  ctx.restore()
}

function paintBall(ctx: Ctx) {
  disc(ctx, 0, 0, BALL, '#fff')
  ctx.save()
  ctx.beginPath()
  ctx.arc(0, 0, BALL, 0, TAU)
  // The outer patches reach about 19 from the centre, past the ball's radius of 16, and are cut
  // off here.
  ctx.clip()
  const patch = (x: number, y: number, r: number, turn: number) => {
    ctx.beginPath()
    for (let i = 0; i < 5; i++) {
      const a = turn + (TAU * i) / 5
      ctx.lineTo(x + r * Math.cos(a), y + r * Math.sin(a))
    }
    ctx.closePath()
    ctx.fill()
  }
  ctx.fillStyle = '#20242f'
  ctx.strokeStyle = '#79808f'
  ctx.lineWidth = 1.3
  patch(0, 0, 5.6, -Math.PI / 2)
  for (let i = 0; i < 5; i++) {
    const a = (TAU * i) / 5 - Math.PI / 2
    ctx.beginPath()
    ctx.moveTo(5.6 * Math.cos(a), 5.6 * Math.sin(a))
    ctx.lineTo(10 * Math.cos(a), 10 * Math.sin(a))
    ctx.stroke()
    // Turned to point a corner at the centre; that corner, at 9.2, covers the seam's end at 10.
    patch(14.6 * Math.cos(a), 14.6 * Math.sin(a), 5.4, a + Math.PI)
  }
  ctx.restore()
}

function paintLight(ctx: Ctx) {
  ctx.fillStyle = stops(ctx.createRadialGradient(-5, -7, 2, 0, 0, BALL), {
    0: 'rgba(255,255,255,0.25)',
    0.6: 'rgba(20,40,70,0.04)',
    1: 'rgba(10,25,50,0.5)',
  })
  disc(ctx, 0, 0, BALL)
}
