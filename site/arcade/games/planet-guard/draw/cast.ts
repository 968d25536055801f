/** Who lives on the planet, who comes for them, and who guards them. `sx` is the place on the screen. */
import { type Ctx, disc, fillBox, oval, polygon, upright } from '../../../kit/basics/draw'
import { TAU } from '../../../kit/basics/number'
import { hash } from '../../../kit/basics/random'
import { drawFlame } from '../../../kit/paint/light'
import { glowFill, stamp } from '../../../kit/paint/stamp'
import type { Colonist, Enemy, Ship } from '../rules'

/** Stands on its feet at (sx, y). */
export function drawColonist(ctx: Ctx, { y, state, ph }: Colonist, sx: number) {
  const walks = state === 'walk'
  const swing = walks ? 3 * Math.sin(8 * ph) : 2
  ctx.save()
  ctx.translate(sx, y)
  ctx.lineCap = 'round'
  ctx.lineWidth = 2
  ctx.strokeStyle = '#fff'
  ctx.beginPath()
  ctx.moveTo(-1.5, -7)
  ctx.lineTo(-1.5 - swing, 0)
  ctx.moveTo(1.5, -7)
  ctx.lineTo(1.5 + swing, 0)
  ctx.stroke()
  ctx.strokeStyle = '#ffe0c0'
  const hand = walks ? -8 : -22
  ctx.beginPath()
  for (const side of [-1, 1]) {
    ctx.moveTo(4 * side, -14)
    ctx.lineTo(7 * side, hand)
  }
  ctx.stroke()
  fillBox(ctx, -4, -16, 8, 10, 3, '#ffd84f')
  disc(ctx, 0, -20, 4, '#ffe0c0')
  ctx.restore()
}

export function drawAbductor(ctx: Ctx, { y, grab }: Enemy, sx: number, t: number) {
  if (grab) polygon(ctx, 'rgba(120,255,180,0.18)', sx - 8, y + 6, sx + 8, y + 6, sx + 14, y + 30, sx - 14, y + 30)
  stamp(ctx, 'saucer', 70, 50, paintSaucer, sx, y)
  for (let i = 0; i < 3; i++) {
    disc(ctx, sx + 10 * (i - 1), y + 2.5 - (i === 1 ? 0 : 1), 2, Math.floor(6 * t) % 3 === i ? '#ffd84f' : '#2a4a3a')
  }
}

function paintSaucer(ctx: Ctx) {
  ctx.fillStyle = 'rgba(160,255,220,0.8)'
  ctx.beginPath()
  ctx.arc(0, -3, 9, Math.PI, 0)
  ctx.fill()
  oval(ctx, -3.5, -8, 2.6, 1.3, 'rgba(255,255,255,0.8)', -0.6)
  ctx.beginPath()
  ctx.ellipse(0, 0, 18, 6, 0, 0, TAU)
  glowFill(ctx, upright(ctx, -6, 6, '#9affc0', '#2a8a5a'), '#4dffa0', 4.5)
}

export function drawMutant(ctx: Ctx, { y, ph }: Enemy, sx: number) {
  ctx.save()
  ctx.translate(sx, y)
  ctx.rotate(0.3 * Math.sin(6 * ph))
  stamp(ctx, 'mutant', 60, 60, paintMutant)
  ctx.restore()
}

function paintMutant(ctx: Ctx) {
  ctx.beginPath()
  for (let i = 0; i < 8; i++) {
    const reach = i % 2 ? 6 : 15
    ctx.lineTo(reach * Math.cos((i * TAU) / 8), reach * Math.sin((i * TAU) / 8))
  }
  ctx.closePath()
  glowFill(ctx, '#ff5ad1', '#ff5ad1', 6)
  disc(ctx, 0, 0, 3.5, '#fff')
}

export function drawShip(ctx: Ctx, { y, vx, face }: Ship, sx: number, t: number) {
  ctx.save()
  ctx.translate(sx, y)
  ctx.scale(face, 1)
  if (Math.abs(vx) > 40) {
    const length = 8 + 12 * hash(Math.floor(40 * t)) + Math.abs(vx) / 60
    drawFlame(ctx, { x: -17, y: 1 }, { x: -1, y: 0 }, length, '#ff8a3c')
  }
  stamp(ctx, 'ship', 80, 50, paintShip)
  ctx.restore()
}

/** Flies to the right. */
function paintShip(ctx: Ctx) {
  ctx.beginPath()
  ctx.moveTo(24, 2)
  ctx.quadraticCurveTo(10, -7, -6, -7)
  ctx.lineTo(-15, -14)
  ctx.lineTo(-20, -14)
  ctx.lineTo(-18, 6)
  ctx.quadraticCurveTo(4, 11, 24, 2)
  glowFill(ctx, upright(ctx, -12, 9, '#e8e8ff', '#6a5adf'), '#7a6bff', 4.5)
  oval(ctx, 5, -4, 7, 3.2, '#7ad8ff', 0.16)
  oval(ctx, 3, -5.2, 3, 1, 'rgba(255,255,255,0.75)', 0.1)
  polygon(ctx, '#4536a8', 4, 3, -15, 8, -12, 2)
}
