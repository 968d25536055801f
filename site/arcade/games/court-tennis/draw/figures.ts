import { type Ctx, disc, fillBox, line, oval, stops, stroke, upright } from '../../../kit/basics/draw'
import { TAU } from '../../../kit/basics/number'
import { drawDots, type Trail } from '../../../kit/paint/light'
import { stamp } from '../../../kit/paint/stamp'
import { closing } from '../../../kit/play/pace'
import type { Ball } from '../sim/court'
import type { Figure, Game } from '../sim/game'
import { SWING } from '../sim/rules'
import { project } from './camera'

/**
 * The racket arm's side, from -1 to 1, and its angle below the horizontal. `stride` is 1 while running; `run` is the
 * figure's as it was last seen.
 */
export type Pose = { side: number; angle: number; stride: number; run: number }
export type Kit = { light: string; dark: string; shorts: string; hair: string; skin: string }

export const BLUE: Kit = { light: '#6db9ff', dark: '#1f5fc4', shorts: '#f2f5ff', hair: '#5b3a22', skin: '#e9b68e' }
export const RED: Kit = { light: '#ff8d80', dark: '#c2303a', shorts: '#27304f', hair: '#20242f', skin: '#d49a72' }

/** The arm follows the ball from side to side, and comes back gently after a swing; so do the legs after a run. */
export function movePose(pose: Pose, { x, swing, run }: Figure, ball: Ball, far: boolean, dt: number) {
  pose.stride += (Number(run !== pose.run) - pose.stride) * closing(12, dt)
  pose.run = run
  pose.side += ((ball.x < x ? -1 : 1) - pose.side) * closing(14, dt)
  const k = swing > 0 ? 1 - swing / SWING : 0
  const angle = (far ? 1 : -1) * (-0.6 + 2.6 * k)
  pose.angle += (angle - pose.angle) * (swing > 0 ? 1 : closing(10, dt))
}

/** Painted in metres, the feet at (0, 0). `lifted`: the free hand is up after a toss. */
export function drawPlayer(ctx: Ctx, figure: Figure, pose: Pose, kit: Kit, far: boolean, lifted: boolean) {
  const { x, y, s } = project(figure.x, figure.y)
  ctx.save()
  ctx.translate(x, y)
  ctx.scale(s, s)
  ctx.lineCap = 'round'
  oval(ctx, 0, 0, 0.45, 0.15, 'rgba(3,8,28,0.35)')
  drawLegs(ctx, 0.18 * pose.stride * Math.sin(figure.run), kit)
  ctx.translate(0, -0.03 * pose.stride * Math.abs(Math.sin(figure.run)))
  const free = -Math.sign(pose.side || 1)
  // The far player faces us, arms before the chest; the near one shows the back, which hides a part of them.
  if (!far) drawArms(ctx, pose, free, lifted, kit)
  fillBox(ctx, -0.21, -1, 0.42, 0.3, 0.07, kit.shorts)
  ctx.fillStyle = upright(ctx, -1.48, -0.9, kit.light, kit.dark)
  ctx.beginPath()
  ctx.moveTo(-0.1, -1.48)
  ctx.quadraticCurveTo(-0.29, -1.46, -0.28, -1.24)
  ctx.lineTo(-0.2, -0.9)
  ctx.lineTo(0.2, -0.9)
  ctx.lineTo(0.28, -1.24)
  ctx.quadraticCurveTo(0.29, -1.46, 0.1, -1.48)
  ctx.fill()
  drawHead(ctx, kit, far)
  if (far) drawArms(ctx, pose, free, lifted, kit)
  ctx.restore()
}

function drawLegs(ctx: Ctx, stride: number, { skin }: Kit) {
  for (const side of [-1, 1]) {
    const foot = 0.13 * side + stride * side
    const lift = Math.max(0, stride * side) * 0.5
    ctx.strokeStyle = skin
    ctx.lineWidth = 0.12
    ctx.beginPath()
    ctx.moveTo(0.1 * side, -0.8)
    ctx.quadraticCurveTo(0.17 * side + 0.4 * stride * side, -0.45, foot, -0.1 - lift)
    ctx.stroke()
    fillBox(ctx, foot - 0.08, -0.11 - lift, 0.16, 0.11, 0.05, '#fff')
  }
}

function drawHead(ctx: Ctx, { skin, hair, light }: Kit, face: boolean) {
  ctx.fillStyle = skin
  ctx.fillRect(-0.05, -1.54, 0.1, 0.1)
  disc(ctx, 0, -1.62, 0.13)
  ctx.fillStyle = hair
  ctx.beginPath()
  if (face) ctx.arc(0, -1.63, 0.135, Math.PI, TAU)
  else ctx.arc(0, -1.63, 0.135, 0.85 * Math.PI, 2.15 * Math.PI)
  ctx.fill()
  ctx.fillStyle = light
  ctx.fillRect(-0.135, -1.67, 0.27, 0.045)
}

function drawArms(ctx: Ctx, { side, angle }: Pose, free: number, lifted: boolean, { skin }: Kit) {
  ctx.strokeStyle = skin
  ctx.lineWidth = 0.09
  ctx.beginPath()
  ctx.moveTo(0.22 * free, -1.36)
  if (lifted) ctx.lineTo(0.3 * free, -1.95)
  else ctx.quadraticCurveTo(0.42 * free, -1.15, 0.22 * free, -1.02)
  const dx = side * Math.cos(angle)
  const dy = Math.sin(angle)
  const at = (way: number) => [0.22 * side + way * dx, -1.36 + way * dy] as const
  ctx.moveTo(...at(0))
  ctx.lineTo(...at(0.5))
  ctx.stroke()
  line(ctx, '#2b2f45', 0.05, ...at(0.47), ...at(0.74))
  const [x, y] = at(0.9)
  oval(ctx, x, y, 0.17, 0.13, 'rgba(255,255,255,0.35)', Math.atan2(dy, dx))
  stroke(ctx, '#f4f0d8', 0.035)
}

export function drawBall(ctx: Ctx, { ball }: Game, trail: Trail) {
  const ground = project(ball.x, ball.y)
  const { x, y, s } = project(ball.x, ball.y, ball.h)
  const r = Math.max(3, 0.12 * s)
  oval(ctx, ground.x, ground.y, r, 0.4 * r, `rgba(3,8,28,${Math.max(0.12, 0.4 - 0.08 * ball.h)})`)
  drawDots(ctx, trail, r, '#e6f56a')
  ctx.save()
  ctx.translate(x, y)
  ctx.scale(r / 10, r / 10)
  stamp(ctx, 'ball', 22, 22, paintBall)
  ctx.restore()
}

function paintBall(ctx: Ctx) {
  ctx.fillStyle = stops(ctx.createRadialGradient(-3, -4, 1, 0, 0, 10), { 0: '#fbffd0', 0.5: '#dff04a', 1: '#9cb81c' })
  disc(ctx, 0, 0, 10)
  ctx.strokeStyle = 'rgba(255,255,255,0.85)'
  ctx.lineWidth = 1.5
  ctx.beginPath()
  ctx.arc(-11, 2, 9, -0.8, 0.7)
  ctx.stroke()
}
