/** Fen. Drawn around his feet, 40 units high at scale 1. */

import { type Ctx, disc, fillBox, oval, polygon } from '../../../kit/basics/draw'

export type Pose = {
  t: number
  /** 0 standing, 1 walking. */
  run: number
  air: boolean
  vy: number
  power: number
}

const FOX = { scarf: '#e2373f', fur: '#f08a3c', tip: '#fff4e6' }
const EMBER_FOX = { scarf: '#ffc23a', fur: '#ff9b4a', tip: '#ffd36b' }
const CREAM = '#fff4e6'
const BROWN = '#4a2a1c'
const STANDING: Pose = { t: 1, run: 0, air: false, vy: 0, power: 0 }

export function drawFox(ctx: Ctx, x: number, y: number, s: number, face: number, { t, run, air, vy, power }: Pose) {
  const { scarf, fur, tip } = power === 2 ? EMBER_FOX : FOX
  ctx.save()
  ctx.translate(x, y)
  ctx.scale(s * face, s)
  if (!air) ctx.translate(0, -Math.abs(Math.sin(14 * t)) * 1.3 * Math.min(1, run))

  const length = 6 + 7 * run + (air ? 4 : 0)
  const lift = !air ? 0 : vy > 0 ? -4 : 3
  ctx.strokeStyle = scarf
  ctx.lineWidth = 3.4
  ctx.lineCap = 'round'
  ctx.beginPath()
  ctx.moveTo(-2, -21)
  ctx.quadraticCurveTo(-8, -22 + 2 * Math.sin(12 * t), -6 - length, -20 + 3 * Math.sin(12 * t + 1.5) + lift)
  ctx.stroke()

  ctx.save()
  ctx.translate(-6, -11)
  ctx.rotate(-0.5 + 0.25 * Math.sin((run > 0.1 ? 16 : 4) * t))
  oval(ctx, -7, 0, 8, 4.6, fur)
  oval(ctx, -13, 0, 3.6, 3.3, tip)
  ctx.restore()

  ctx.fillStyle = BROWN
  if (air) {
    ctx.fillRect(-5, -9, 4, 6)
    ctx.fillRect(2, -10, 4, 6)
  } else {
    const stride = 4 * Math.sin(16 * t) * Math.min(1, 1.5 * run)
    ctx.fillRect(-5 + stride, -8, 4, 8)
    ctx.fillRect(1 - stride, -8, 4, 8)
  }

  fillBox(ctx, -7, -21, 14, 14, 5, fur)
  oval(ctx, 1.5, -13, 4, 4.6, CREAM)
  fillBox(ctx, -6, -22.5, 13, 4.5, 2, scarf)

  disc(ctx, 3, -28, 7.5, fur)
  polygon(ctx, -2, -32, 0, -40, 4, -33)
  polygon(ctx, 4, -33, 8, -40, 9.5, -31)
  polygon(ctx, BROWN, -0.5, -33, 0.5, -37.5, 2.6, -33.5)
  polygon(ctx, 5.5, -33.5, 7.8, -37.5, 8.2, -32.5)
  polygon(ctx, CREAM, 3, -28, 13, -25.5, 5, -22)
  disc(ctx, 13, -25.5, 1.6, '#2b1a14')
  if (t % 3.3 < 0.12) ctx.fillRect(5.5, -29.5, 3, 1)
  else disc(ctx, 7, -29.5, 1.5)
  ctx.restore()
}

/** The icon of a life. */
export const foxHead = (ctx: Ctx, x: number, y: number, s: number) => drawFox(ctx, x, y + 22 * s, 0.52 * s, 1, STANDING)
