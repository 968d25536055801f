/** Tanks, drawn around (0, 0): the caller has moved the canvas there. */
import { boxPath, type Ctx, disc, fillBox, stops, stroke, upright } from '../../../kit/basics/draw'
import { wrap } from '../../../kit/basics/number'
import { hash } from '../../../kit/basics/random'
import { stamp } from '../../../kit/paint/stamp'
import { RECOIL } from '../rules'
import type { Tank } from '../tanks'

/** Pixels between two links of a tread. */
const LINK = 6

export function drawTank(ctx: Ctx, tank: Tank, col: string, dark: string, white = false) {
  const { a, ta, tread, recoil } = tank
  const body = white ? '#fff' : col
  disc(ctx, 3, 5, 18, 'rgba(0,0,0,0.3)')
  ctx.save()
  ctx.rotate(a)
  ctx.fillStyle = '#23261d'
  for (const side of [-1, 1]) ctx.fillRect(-18, 11 * side - 4, 36, 8)
  ctx.fillStyle = '#5b6150'
  const first = wrap(-tread, LINK) - 18
  for (const side of [-1, 1]) for (let x = first; x < 17; x += LINK) ctx.fillRect(x, 11 * side - 4, 2, 8)
  stamp(ctx, `hull ${body}`, 40, 30, own => paintHull(own, body, dark))
  ctx.restore()
  ctx.save()
  ctx.rotate(ta)
  ctx.translate((-5 * Math.max(0, recoil)) / RECOIL, 0)
  stamp(ctx, `turret ${body}`, 60, 30, own => paintTurret(own, body, dark))
  ctx.restore()
}

function paintHull(ctx: Ctx, col: string, dark: string) {
  boxPath(ctx, -15, -10, 30, 20, 4)
  ctx.fillStyle = stops(ctx.createLinearGradient(-15, -10, 15, 10), { 0: col, 1: dark })
  ctx.fill()
  stroke(ctx, 'rgba(0,0,0,0.45)', 1)
  // Engine grille behind, lamps in front.
  ctx.beginPath()
  for (const x of [-12, -9.5]) {
    ctx.moveTo(x, -6)
    ctx.lineTo(x, 6)
  }
  ctx.stroke()
  ctx.fillStyle = '#fff3b0'
  for (const side of [-1, 1]) disc(ctx, 13, 6.5 * side, 1.4)
}

function paintTurret(ctx: Ctx, col: string, dark: string) {
  boxPath(ctx, 4, -2.8, 22, 5.6, 1.5)
  ctx.fillStyle = upright(ctx, -3, 3, col, dark)
  ctx.fill()
  stroke(ctx, 'rgba(0,0,0,0.5)', 1)
  ctx.fillStyle = dark
  ctx.fillRect(22, -3.4, 4, 6.8)
  disc(ctx, 0, 0, 9, stops(ctx.createRadialGradient(-3, -3, 1, 0, 0, 10), { 0: '#fff', 0.3: col, 1: dark }))
  ctx.stroke()
  disc(ctx, -2.5, 0, 3, 'rgba(0,0,0,0.35)')
}

/** What is left: a burnt block that still glows. */
export function drawWreck(ctx: Ctx, { a }: Tank, t: number) {
  ctx.save()
  ctx.rotate(a)
  stamp(ctx, 'wreck', 44, 38, paintWreck)
  disc(ctx, 2, -1, 3.5, `rgba(255,110,40,${0.25 + 0.25 * hash(Math.floor(9 * t))})`)
  ctx.restore()
}

function paintWreck(ctx: Ctx) {
  boxPath(ctx, -16, -13, 32, 26, 5)
  ctx.fillStyle = '#2b2b2b'
  ctx.fill()
  stroke(ctx, '#151515', 2)
  fillBox(ctx, -11, -8, 20, 15, 3, '#3d3a36')
  disc(ctx, 2, -1, 6, '#121212')
}
