import { type Ctx, disc, fillBox, line, polygon, stops } from '../../../kit/basics/draw'
import { stamp } from '../../../kit/paint/stamp'

/** The lander around the current origin, its feet 14 below. */
export function drawLander(ctx: Ctx) {
  stamp(ctx, 'lander', 40, 48, paint)
}

function paint(ctx: Ctx) {
  for (const side of [-1, 1]) {
    line(ctx, '#aeb9ca', 1.8, 7 * side, 2, 11 * side, 13)
    line(ctx, '#7d899c', 1.2, 5 * side, 7, 10.5 * side, 10)
    line(ctx, '#e6ecf5', 2.2, 8 * side, 13.2, 14 * side, 13.2)
  }
  polygon(ctx, '#5d6879', -3, 7, 3, 7, 5.5, 12, -5.5, 12)

  const gold = stops(ctx.createLinearGradient(-11, 0, 11, 0), { 0: '#ffe08a', 0.45: '#e0a52e', 1: '#8f5f12' })
  polygon(ctx, gold, -8, -3, 8, -3, 11, 1, 11, 5, 8, 8, -8, 8, -11, 5, -11, 1)
  line(ctx, 'rgba(90,52,0,0.5)', 0.8, -10.5, 3, 10.5, 3)
  line(ctx, 'rgba(90,52,0,0.4)', 0.8, -3.5, -3, -3.5, 8)
  line(ctx, 'rgba(90,52,0,0.4)', 0.8, 3.5, -3, 3.5, 8)

  disc(ctx, 0, -8, 7.5, stops(ctx.createRadialGradient(-3, -11, 1, 0, -8, 9), { 0: '#ffffff', 1: '#8e9cb3' }))
  fillBox(ctx, -4, -11.5, 9, 6, 3, '#173a6b')
  fillBox(ctx, -3.2, -10.8, 6, 3.4, 1.7, '#6fd0ff')
  line(ctx, '#d5dded', 1.2, 3, -15, 5.5, -20)
  disc(ctx, 5.5, -20.5, 1.6, '#ff6464')
}

/** `length` pixels of fire below the nozzle. */
export function drawFlame(ctx: Ctx, length: number) {
  for (const [color, wide, share] of [
    ['rgba(255,122,60,0.85)', 5.5, 1],
    ['#ffd36b', 3.8, 0.7],
    ['#ffffff', 2, 0.4],
  ] as const) {
    ctx.fillStyle = color
    ctx.beginPath()
    ctx.moveTo(-wide, 12)
    ctx.quadraticCurveTo(-wide, 12 + 0.5 * length * share, 0, 12 + length * share)
    ctx.quadraticCurveTo(wide, 12 + 0.5 * length * share, wide, 12)
    ctx.fill()
  }
}
