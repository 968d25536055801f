import { type Ctx, disc, oval, stroke } from '../../../kit/basics/draw'
import { clamp, TAU } from '../../../kit/basics/number'
import { type Game, GROUND, PX } from '../rules'
import { SQUASH, STRETCH, type View } from './view'

const FUR = '#e2703a'
const FAR_FUR = '#b8522a'
const CREAM = '#fff0d8'
const SOCKS = '#4a2418'

/** Hips and shoulders, the far legs first, and where in the stride each leg is. */
const LEGS = [
  { x: -9, lag: 0.7, far: true },
  { x: 10, lag: 3.4, far: true },
  { x: -12, lag: 0, far: false },
  { x: 8, lag: 2.7, far: false },
]

export function drawFox(ctx: Ctx, game: Game, view: View) {
  const { y, ducking, onGround, vy, shield, magnetT, wingsT, dead } = game
  const { t, leg, squash } = view
  const low = ducking && onGround
  const height = GROUND - y
  oval(ctx, PX, GROUND + 4, Math.max(9, 25 - 0.12 * height), 4, 'rgba(60,25,30,0.28)')

  ctx.save()
  ctx.translate(PX, y)
  if (magnetT > 0) ring(ctx, 0, -24, 34 + 3 * Math.sin(8 * t), 34 + 3 * Math.sin(8 * t), '#ff7675', 0.7)
  const k = squash > 0 ? squash / SQUASH : -squash / STRETCH
  ctx.save()
  ctx.scale(1 + 0.18 * k, 1 - 0.18 * k)
  if (!onGround) ctx.rotate(clamp(vy / 2200, -0.28, 0.3))
  if (dead) ctx.rotate(-0.35)
  pose(ctx, low, onGround, leg)
  if (wingsT > 0) wing(ctx, low ? -13 : -26, Math.sin((onGround ? 8 : 22) * t))
  ctx.restore()
  if (shield) {
    const pulse = 2 * Math.sin(6 * t)
    ring(ctx, 2, low ? -14 : -25, 38 + pulse, (low ? 24 : 35) + pulse, '#74b9ff', 1)
  }
  ctx.restore()
}

function ring(ctx: Ctx, x: number, y: number, rx: number, ry: number, color: string, alpha: number) {
  ctx.beginPath()
  ctx.ellipse(x, y, rx, ry, 0, 0, TAU)
  ctx.fillStyle = color
  ctx.globalAlpha = 0.16 * alpha
  ctx.fill()
  ctx.globalAlpha = alpha
  stroke(ctx, color, 2.5)
  ctx.globalAlpha = 1
}

/** The fox around its feet: galloping, stretched out in the air, or flat on the ground with its ears laid back. */
function pose(ctx: Ctx, low: boolean, onGround: boolean, leg: number) {
  const bob = onGround ? 1.5 * Math.sin(2 * leg) : 0
  const body = (low ? -11 : -21) + bob
  ctx.lineCap = ctx.lineJoin = 'round'
  tail(ctx, body, low, leg)
  const step = (far: boolean) => {
    for (const { x, lag, far: behind } of LEGS) {
      if (behind !== far) continue
      const at = leg + lag
      const reach = onGround
        ? { x: 10 * Math.cos(at), y: -Math.max(0, 7 * Math.sin(at)) }
        : { x: x > 0 ? 12 : -12, y: -6 }
      const foot = { x: x + (low ? 1.2 : 1) * reach.x, y: -2 + (low ? 0.5 : 1) * reach.y }
      ctx.lineWidth = 5
      ctx.strokeStyle = far ? FAR_FUR : FUR
      ctx.beginPath()
      ctx.moveTo(x, body + 2)
      ctx.quadraticCurveTo(x + 0.2 * reach.x + 3, (body + foot.y) / 2, foot.x, foot.y)
      ctx.stroke()
      ctx.lineWidth = 4.5
      ctx.strokeStyle = SOCKS
      ctx.beginPath()
      ctx.moveTo(foot.x - 0.5, foot.y)
      ctx.lineTo(foot.x + 2.5, foot.y)
      ctx.stroke()
    }
  }
  step(true)
  oval(ctx, -1, body, low ? 20 : 17, 8, FUR, low ? 0 : -0.12)
  oval(ctx, 4, body + 4.5, 11, 3.2, CREAM, -0.1)
  step(false)
  ctx.save()
  ctx.translate(low ? 18 : 13, body + (low ? -1 : -11))
  head(ctx, low)
  ctx.restore()
}

function tail(ctx: Ctx, body: number, low: boolean, leg: number) {
  const sway = 3 * Math.sin(leg + 1)
  ctx.save()
  ctx.translate(-15, body - 1)
  ctx.rotate(low ? -0.1 : 0.28)
  ctx.fillStyle = FUR
  ctx.beginPath()
  ctx.moveTo(2, -4)
  ctx.bezierCurveTo(-12, -14 + sway, -24, -10 + sway, -31, -2 + sway)
  ctx.bezierCurveTo(-24, 7 + sway, -10, 8, 2, 4)
  ctx.fill()
  ctx.fillStyle = CREAM
  ctx.beginPath()
  ctx.moveTo(-31, -2 + sway)
  ctx.quadraticCurveTo(-27, -7 + sway, -21, -9 + sway)
  ctx.quadraticCurveTo(-23, 0 + sway, -20, 6 + sway)
  ctx.quadraticCurveTo(-27, 4 + sway, -31, -2 + sway)
  ctx.fill()
  ctx.restore()
}

function head(ctx: Ctx, low: boolean) {
  for (const [x, fur] of [
    [3, FAR_FUR],
    [-4, FUR],
  ] as const) {
    ctx.save()
    ctx.translate(x, -4)
    ctx.rotate(low ? -1.25 : -0.22)
    for (const [color, half, tip] of [
      [fur, 5, -19],
      ['#5b2a20', 2.6, -14],
    ] as const) {
      ctx.fillStyle = color
      ctx.beginPath()
      ctx.moveTo(-half, 0)
      ctx.quadraticCurveTo(-half, tip / 2, 1, tip)
      ctx.quadraticCurveTo(half + 1, tip / 2, half, 0)
      ctx.fill()
    }
    ctx.restore()
  }
  disc(ctx, 0, 0, 8.5, FUR)
  ctx.beginPath()
  ctx.moveTo(3, -7)
  ctx.quadraticCurveTo(10, -4, 16, 2.5)
  ctx.quadraticCurveTo(9, 7.5, 1, 8)
  ctx.fill()
  ctx.fillStyle = CREAM
  ctx.beginPath()
  ctx.moveTo(15, 3)
  ctx.quadraticCurveTo(6, 1, -2, 5)
  ctx.quadraticCurveTo(1, 9, 6, 7.5)
  ctx.quadraticCurveTo(11, 6.5, 15, 3)
  ctx.fill()
  disc(ctx, 15.5, 2, 2, '#2a1210')
  disc(ctx, 5, -1.5, 1.9)
  disc(ctx, 5.6, -2.2, 0.7, '#fff')
}

function wing(ctx: Ctx, y: number, beat: number) {
  ctx.save()
  ctx.translate(-3, y)
  ctx.scale(1, 0.75 + 0.35 * beat)
  ctx.fillStyle = '#ffffff'
  ctx.strokeStyle = '#b9c9ea'
  ctx.lineWidth = 1.2
  ctx.beginPath()
  ctx.moveTo(6, 3)
  ctx.quadraticCurveTo(-4, -22, -30, -26)
  ctx.quadraticCurveTo(-25, -18, -27, -15)
  ctx.quadraticCurveTo(-20, -12, -21, -7)
  ctx.quadraticCurveTo(-13, -5, -13, 0)
  ctx.quadraticCurveTo(-4, 5, 6, 3)
  ctx.fill()
  ctx.stroke()
  ctx.restore()
}
