/*
 * Paints the balls and the stick of the pool table around their own origin and sets them in place
 * with `at` and `stamp`. A ball is built up from body, number or red dot, and shine; the stick
 * gets its shadow first. The paint functions know nothing of the game: place, roll, size and pull
 * come in as arguments of drawBall and drawStick.
 */
import { at, type Ctx, centreText, disc, polygon, shade, stops } from '../../../kit/basics/draw'
import type { Point } from '../../../kit/basics/geometry'
import { TAU } from '../../../kit/basics/number'
import { stamp } from '../../../kit/paint/stamp'
import { BALL_R } from '../rules'

const WHITE = '#f6f3ea'
/** By number; the 9 wears its colour as a stripe. */
export const COLORS = [
  WHITE,
  '#f5c518',
  '#1f5fd1',
  '#d62828',
  '#6a2c91',
  '#f77f00',
  '#138a36',
  '#7a1f1f',
  '#111111',
  '#f5c518',
]

function paintBody(ctx: Ctx, n: number) {
  // The 9 starts as a white ball; its colour comes on top as a stripe.
  const color = n === 9 ? WHITE : COLORS[n]
  disc(ctx, 3, 5, BALL_R, 'rgba(0,20,10,0.38)')
  const body = stops(ctx.createRadialGradient(-3.5, -4.5, 1, 0, 0, BALL_R), {
    0: shade(color, 45),
    0.5: color,
    1: shade(color, -70),
  })
  disc(ctx, 0, 0, BALL_R, body)
  if (n !== 9) return
  ctx.save()
  ctx.beginPath()
  ctx.arc(0, 0, BALL_R, 0, TAU)
  // The stripe is a plain rectangle as wide as the ball, so without the clip its corners would
  // stick out over the round edge.
  ctx.clip()
  ctx.fillStyle = stops(ctx.createLinearGradient(-BALL_R, 0, BALL_R, 0), {
    0: shade(COLORS[9], 30),
    0.5: COLORS[9],
    1: shade(COLORS[9], -60),
  })
  ctx.fillRect(-BALL_R, -6.5, 2 * BALL_R, 13)
  ctx.restore()
}

function paintShine(ctx: Ctx) {
  ctx.fillStyle = stops(ctx.createRadialGradient(-4, -5, 0, -4, -5, 5), {
    0: 'rgba(255,255,255,0.95)',
    1: 'rgba(255,255,255,0)',
  })
  disc(ctx, -4, -5, 5)
}

function paintNumber(ctx: Ctx, n: number) {
  disc(ctx, 0, 0, 6, '#fffdf6')
  ctx.fillStyle = '#16130f'
  centreText(ctx, 'bold 10px system-ui, sans-serif')
  ctx.fillText(`${n}`, 0, 0.5)
}

/** The number, or the cue ball's red dot, wanders a little as the ball rolls. */
export function drawBall(ctx: Ctx, where: Point, n: number, rot: number, scale = 1) {
  const reach = n ? 1.8 : 5.5
  // Only this offset follows the roll. Body and shine are not turned, so the light keeps coming
  // from the upper left.
  const [dx, dy] = [reach * Math.cos(rot), reach * Math.sin(rot)]
  at(ctx, where, () => {
    ctx.scale(scale, scale)
    stamp(ctx, `ball ${n}`, 34, 34, own => paintBody(own, n))
    if (n) stamp(ctx, `number ${n}`, 14, 14, own => paintNumber(own, n), dx, dy)
    else {
      disc(ctx, dx, dy, 2, '#d62828')
    }
    // Comes last, so that the highlight lies over the number as well.
    stamp(ctx, 'shine', 26, 26, paintShine)
  })
}

const LENGTH = 260

/**
 * The stick lies along the x axis with its middle at 0: the thin tip is at −130 and the thick end
 * at 130.
 */
function paintStick(ctx: Ctx) {
  const half = LENGTH / 2
  const wood = ctx.createLinearGradient(0, -5, 0, 5)
  ctx.fillStyle = stops(wood, { 0: '#f7deb0', 0.5: '#d8a866', 1: '#8d5c2b' })
  polygon(ctx, -half, -2.8, half, -5.5, half, 5.5, -half, 2.8)
  ctx.fillStyle = stops(ctx.createLinearGradient(0, -6, 0, 6), { 0: '#6b3a52', 0.5: '#33152a', 1: '#170812' })
  polygon(ctx, half - 95, -4.6, half, -5.6, half, 5.6, half - 95, 4.6)
  ctx.fillStyle = '#e9c46a'
  ctx.fillRect(half - 99, -4.7, 5, 9.4)
  ctx.fillRect(half - 14, -5.5, 4, 11)
  ctx.fillStyle = '#fbf8ef'
  ctx.fillRect(-half, -2.9, 10, 5.8)
  // The blue tip covers the first 4 of the 10 white pixels, so it has to be painted after them.
  ctx.fillStyle = '#3f7fc4'
  ctx.fillRect(-half, -2.9, 4, 5.8)
}

/** The stick with its tip `back` pixels behind the place. */
export function drawStick(ctx: Ctx, where: Point, angle: number, back: number, alpha = 1) {
  at(ctx, where, () => {
    ctx.globalAlpha = alpha
    // Half a turn more than the shot makes the x axis point away from the target, so a larger
    // `back` pulls the stick back.
    ctx.rotate(angle + Math.PI)
    ctx.fillStyle = 'rgba(0,15,8,0.28)'
    // Turns a shadow 7 pixels lower on the screen into the stick's own axes. For a shot to the
    // right it is −7, which is downwards after the half turn; for a shot straight up or down it is
    // 0.
    const drop = 7 * -Math.cos(angle)
    polygon(ctx, back, drop - 2, back + LENGTH, drop - 4, back + LENGTH, drop + 4, back, drop + 2)
    // The stamp is placed by its middle, so half the length is added to bring the tip to `back`.
    stamp(ctx, 'stick', LENGTH + 4, 14, paintStick, back + LENGTH / 2)
  })
}
