/** What moves on a hole by itself. `t` is the time of play in seconds. */
import { type Ctx, disc, line, polygon, ring } from '../../../kit/basics/draw'
import { TAU, wrap } from '../../../kit/basics/number'
import { glow } from '../../../kit/paint/light'
import { type Green, millSeg } from '../sim/ball'
import type { Box, Hole, Mill, Slope, Spot } from '../sim/holes'

export function drawGround(ctx: Ctx, { slopes = [], water = [], ice = [] }: Hole, t: number) {
  for (const slope of slopes) clipped(ctx, slope.r, () => drawChevrons(ctx, slope, t))
  for (const box of water) clipped(ctx, box, () => drawWaves(ctx, box, t))
  for (const box of ice) clipped(ctx, box, () => drawGlint(ctx, box, t))
}

function clipped(ctx: Ctx, box: Box, draw: () => void) {
  ctx.save()
  ctx.beginPath()
  ctx.rect(...box)
  ctx.clip()
  draw()
  ctx.restore()
}

/** Chevrons that drift the way a ball would be pulled, faster on a steeper slope. */
function drawChevrons(ctx: Ctx, { r: [x, y, w, h], f: [fx, fy] }: Slope, t: number) {
  const angle = Math.atan2(fy, fx)
  const drift = wrap(0.22 * Math.hypot(fx, fy) * t, 40)
  ctx.strokeStyle = 'rgba(255,255,255,0.36)'
  ctx.lineWidth = 3
  ctx.lineCap = ctx.lineJoin = 'round'
  ctx.translate(x + w / 2, y + h / 2)
  ctx.rotate(angle)
  // The box as seen along the force, which is always along a side of it.
  const [long, wide] = fx ? [w, h] : [h, w]
  ctx.beginPath()
  for (let along = -long / 2 - 40 + drift; along < long / 2 + 40; along += 40) {
    for (let across = 20 - wide / 2; across < wide / 2; across += 40) {
      ctx.moveTo(along - 6, across - 8)
      ctx.lineTo(along + 2, across)
      ctx.lineTo(along - 6, across + 8)
    }
  }
  ctx.stroke()
}

function drawWaves(ctx: Ctx, [x, y, w, h]: Box, t: number) {
  ctx.strokeStyle = 'rgba(215,243,255,0.4)'
  ctx.lineWidth = 2
  ctx.beginPath()
  for (let row = 14; row < h; row += 24) {
    for (let way = 0; way <= w + 8; way += 8) {
      const height = y + row + 3 * Math.sin(0.09 * way + 1.7 * t + row) + 2 * Math.sin(0.05 * way - t)
      if (way) ctx.lineTo(x + way, height)
      else ctx.moveTo(x, height)
    }
  }
  ctx.stroke()
}

function drawGlint(ctx: Ctx, [x, y, w, h]: Box, t: number) {
  const left = x - h + wrap(150 * t, w + 2.5 * h)
  ctx.fillStyle = 'rgba(255,255,255,0.3)'
  for (const [from, to] of [
    [0, 34],
    [44, 54],
  ]) {
    polygon(ctx, left + from, y, left + to, y, left + to - 0.6 * h, y + h, left + from - 0.6 * h, y + h)
  }
}

export function drawBumpers(ctx: Ctx, { bumpers }: Green) {
  for (const { x, y, r: radius, hit } of bumpers) {
    const r = radius * (1 + 0.15 * hit)
    disc(ctx, x + 4, y + 6, r, 'rgba(0,30,10,0.4)')
    if (hit) glow(ctx, x, y, 2.2 * r, '#ffe45c')
    disc(ctx, x, y, r, hit ? '#d99a00' : '#b3275f')
    disc(ctx, x - 0.5, y - 1.5, r - 2, hit ? '#ffdf3d' : '#ff5c9a')
    ring(ctx, { x: x - 0.5, y: y - 1.5 }, 0.55 * r, '#fff', Math.max(2, 0.16 * r))
  }
}

export function drawMouths(ctx: Ctx, { portals = [] }: Hole, t: number) {
  for (const [x, y] of portals.flatMap(({ a, b }): Spot[] => [a, b])) {
    glow(ctx, x, y, 34 + 3 * Math.sin(3 * t), '#b26bff')
    disc(ctx, x, y, 18, '#3c1273')
    disc(ctx, x, y, 8, '#16042e')
    ctx.lineCap = 'round'
    for (let i = 0; i < 3; i++) {
      ctx.strokeStyle = ['#d9a6ff', '#9b5cf0', '#ffffff'][i]
      ctx.lineWidth = 3 - 0.5 * i
      ctx.beginPath()
      const from = 3 * t + (TAU * i) / 3
      ctx.arc(x, y, 15 - 3 * i, from, from + 2)
      ctx.stroke()
    }
  }
}

/** `alpha` is lower while the flag would hide the ball. */
export function drawFlag(ctx: Ctx, [x, y]: Spot, t: number, alpha: number) {
  const top = y - 48
  ctx.save()
  ctx.globalAlpha = alpha
  ctx.lineCap = 'round'
  line(ctx, 'rgba(0,30,10,0.3)', 3, x, y, x + 30, y + 12)
  line(ctx, '#f4f4ee', 3, x, y, x, top)
  const wave = (way: number) => 0.09 * way * Math.sin(0.18 * way - 5 * t)
  ctx.fillStyle = '#e8283c'
  ctx.beginPath()
  for (let way = 0; way <= 32; way += 4) ctx.lineTo(x + 1 + way, top + wave(way))
  for (let way = 32; way >= 0; way -= 4) ctx.lineTo(x + 1 + way, top + 22 + wave(way))
  ctx.fill()
  ctx.restore()
}

/** Where the number stands on the cloth. */
export const onFlag = ([x, y]: Spot, t: number) => ({ x: x + 16, y: y - 36 + 1.4 * Math.sin(2.9 - 5 * t) })

export function drawMill(ctx: Ctx, mill: Mill, t: number) {
  const [ax, ay, bx, by] = millSeg(mill, t)
  ctx.save()
  ctx.lineCap = 'round'
  line(ctx, 'rgba(0,30,10,0.35)', 10, ax + 6, ay + 10, bx + 6, by + 10)
  line(ctx, '#8c8f99', 12, ax, ay, bx, by)
  line(ctx, '#fbfbf7', 10, ax, ay, bx, by)
  ctx.lineCap = 'butt'
  ctx.setLineDash([12, 14])
  line(ctx, '#e23b4e', 10, ax, ay, bx, by)
  ctx.restore()
  disc(ctx, mill.x, mill.y, 11, '#4d2b12')
  disc(ctx, mill.x - 1, mill.y - 1, 8.5, '#a86a35')
  disc(ctx, mill.x - 2.5, mill.y - 3, 2.6, '#e4b57c')
}
