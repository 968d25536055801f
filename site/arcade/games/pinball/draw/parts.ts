/** What is lit or moves on the table. */
import { boxPath, type Ctx, centreText, disc, fillBox, line, mix, ring, stops, upright } from '../../../kit/basics/draw'
import type { Point } from '../../../kit/basics/geometry'
import { TAU } from '../../../kit/basics/number'
import { glow } from '../../../kit/paint/light'
import { glowFill, stamp } from '../../../kit/paint/stamp'
import { BR, FL, FR } from '../rules'
import type { Bumper, Flipper, Lane, Wall } from '../table'
import { BUMPER_COLORS, GOLD, GREEN, PINK } from './ground'

/** The walls that change; the others are painted with the rails. */
export function drawWall(ctx: Ctx, { kind, ax, ay, bx, by, glow: left, down }: Wall, inLane: boolean) {
  if (kind === 'gate') line(ctx, inLane ? 'rgba(93,255,138,0.25)' : GREEN, 3, ax, ay, bx, by)
  if (kind === 'sling') {
    if (left > 0) glow(ctx, (ax + bx) / 2, (ay + by) / 2, 70, PINK)
    line(ctx, left > 0 ? '#ffffff' : '#ffb0ea', left > 0 ? 9 : 7, ax, ay, bx, by)
  }
  if (kind !== 'target') return
  line(ctx, down ? 'rgba(255,211,77,0.16)' : '#b47a10', 8, ax, ay, bx, by)
  if (!down) line(ctx, '#ffe38a', 4, ax, ay - 1, bx, by - 1)
}

export function drawLane(ctx: Ctx, { x, y, on, glow: left }: Lane) {
  if (on || left > 0) glow(ctx, x, y, 24 + 40 * left, left > 0 ? '#ffffff' : GOLD)
  fillBox(ctx, x - 8, y - 17, 16, 34, 8, on ? GOLD : '#2c1b5c')
  ctx.strokeStyle = on ? '#fff3c4' : '#7d62c8'
  ctx.lineWidth = 2
  ctx.stroke()
  fillBox(ctx, x - 1.5, y - 11, 3, 22, 1.5, on ? '#ffffff' : '#9f8ad8')
}

export function drawBumper(ctx: Ctx, { x, y, r, glow: left }: Bumper, i: number) {
  const color = BUMPER_COLORS[i]
  if (left > 0) glow(ctx, x, y, 2.4 * r, color)
  const size = 1 + 0.6 * left
  ctx.save()
  ctx.translate(x, y)
  ctx.scale(size, size)
  stamp(ctx, `bumper ${i}`, 2 * r + 24, 2 * r + 24, own => paintBumper(own, r, color))
  if (left > 0) {
    ctx.globalAlpha = Math.min(1, 6 * left)
    disc(ctx, 0, 0, 0.62 * r, '#ffffff')
  }
  ctx.restore()
}

function paintBumper(ctx: Ctx, r: number, color: string) {
  ctx.beginPath()
  ctx.arc(0, 0, r, 0, TAU)
  glowFill(ctx, mix(color, '#100828', 0.55), color, 8)
  ring(ctx, { x: 0, y: 0 }, r - 1.5, color, 3)
  disc(ctx, 0, 0, 0.7 * r, upright(ctx, -0.7 * r, 0.7 * r, '#ffffff', color))
  ctx.fillStyle = mix(color, '#100828', 0.7)
  centreText(ctx, `900 ${0.52 * r}px system-ui, sans-serif`)
  ctx.fillText('100', 0, 1)
}

export function drawFlipper(ctx: Ctx, { x, y, angle, held }: Flipper) {
  ctx.save()
  ctx.translate(x, y)
  ctx.rotate(angle)
  const w = 2 * (FL + FR + 10)
  stamp(ctx, `flipper ${held}`, w, 2 * FR + 24, own => paintFlipper(own, held))
  ctx.restore()
}

/** From the pivot in the middle of the figure to the right. */
function paintFlipper(ctx: Ctx, held: boolean) {
  boxPath(ctx, -FR, -FR, FL + 2 * FR, 2 * FR, FR)
  glowFill(ctx, held ? '#ffd0f3' : PINK, PINK, held ? 6 : 2.5)
  boxPath(ctx, -FR + 3, -FR + 3, FL + 2 * FR - 6, 2 * FR - 6, FR - 3)
  ctx.fillStyle = held ? '#ffffff' : '#ffe3f7'
  ctx.fill()
  disc(ctx, 0, 0, 3.2, '#5a1a80')
}

/** The spring and the head on it, which the charge pulls down and reddens. */
export function drawPlunger(ctx: Ctx, x: number, charge: number) {
  const top = 761 + 30 * charge
  const color = mix(GREEN, '#ff4040', charge)
  ctx.strokeStyle = '#cdd3e6'
  ctx.lineWidth = 2.5
  ctx.beginPath()
  for (let i = 0; i <= 8; i++) ctx.lineTo(x + (i % 2 ? 9 : -9), top + 6 + ((799 - top - 6) * i) / 8)
  ctx.stroke()
  fillBox(ctx, x - 16, top, 32, 8, 3, color)
  ctx.fillStyle = 'rgba(255,255,255,0.5)'
  ctx.fillRect(x - 12, top + 1.5, 24, 2)
}

export function drawBall(ctx: Ctx, { x, y }: Point) {
  const paint = (own: Ctx) => {
    const skin = own.createRadialGradient(-3.5, -4, 0.5, 0, 0, BR)
    own.beginPath()
    own.arc(0, 0, BR, 0, TAU)
    glowFill(
      own,
      stops(skin, { 0: '#ffffff', 0.333333: '#dfe5f5', 0.666667: '#8d97b8', 1: '#c9b6ff' }),
      'rgba(0,0,0,0.7)',
      4,
    )
  }
  stamp(ctx, 'ball', 2 * BR + 16, 2 * BR + 16, paint, x, y)
}
