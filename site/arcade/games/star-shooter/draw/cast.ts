/** Figures stand around the origin: the caller has moved the surface. Bodies are painted once, what moves on them is not. */
import { boxPath, type Ctx, disc, fillBox, line, oval, polygon, shade, stroke, upright } from '../../../kit/basics/draw'
import { TAU } from '../../../kit/basics/number'
import { hash } from '../../../kit/basics/random'
import { drawFlame, glow } from '../../../kit/paint/light'
import { glowFill, stamp } from '../../../kit/paint/stamp'
import { DOWN } from '../../../kit/play/steer'
import { type Boss, enraged } from '../rules'
import { type Enemy, KINDS, type Kind } from '../waves'

const INK = '#160d2e'

/** White above, the colour, and its dark below. */
function metal(ctx: Ctx, top: number, bottom: number, color: string): CanvasGradient {
  const paint = upright(ctx, top, bottom, '#fff', shade(color, -120))
  paint.addColorStop(0.4, color)
  return paint
}

/** A closed path through the corners x, y, x, y …, and back over their mirror images. */
function mirrored(ctx: Ctx, corners: number[]) {
  ctx.beginPath()
  for (let i = 0; i < corners.length; i += 2) ctx.lineTo(corners[i], corners[i + 1])
  for (let i = corners.length - 2; i >= 0; i -= 2) ctx.lineTo(-corners[i], corners[i + 1])
  ctx.closePath()
}

function starPath(ctx: Ctx, points: number, outer: number, inner: number) {
  ctx.beginPath()
  for (let i = 0; i < 2 * points; i++) {
    const reach = i % 2 ? inner : outer
    const a = (i * Math.PI) / points - Math.PI / 2
    ctx.lineTo(reach * Math.cos(a), reach * Math.sin(a))
  }
  ctx.closePath()
}

// Enemies

const BODIES: Record<Kind, (ctx: Ctx, fill: (top: number, bottom: number) => void) => void> = {
  swoop(ctx, fill) {
    mirrored(ctx, [0, 16, 6, 3, 16, -13, 5, -8, 0, -4])
    fill(-13, 16)
    for (const side of [-1, 1]) oval(ctx, 5 * side, -3, 1.6, 3.4, INK, -0.5 * side)
  },
  dive(ctx, fill) {
    boxPath(ctx, -15, -7, 30, 5, 2.5)
    fill(-9, 4)
    mirrored(ctx, [0, 18, 7, -5, 4, -14, 0, -10])
    fill(-14, 18)
    oval(ctx, 0, 6, 1.8, 4, INK)
  },
  weave(ctx, fill) {
    ctx.beginPath()
    ctx.ellipse(0, 0, 15, 9, 0, 0, TAU)
    fill(-9, 9)
    oval(ctx, 0, 0, 7, 5, INK)
  },
  split(ctx, fill) {
    starPath(ctx, 6, 18, 10)
    fill(-18, 18)
    // The seam along which it breaks.
    ctx.strokeStyle = INK
    ctx.lineWidth = 1.6
    ctx.beginPath()
    ctx.moveTo(0, -14)
    for (const [i, y] of [-8, -3, 3, 8, 14].entries()) ctx.lineTo(i % 2 ? -3 : 3, y)
    ctx.stroke()
  },
  shard(ctx, fill) {
    ctx.beginPath()
    for (let i = 0; i < 3; i++) ctx.lineTo(11 * Math.cos((i * TAU) / 3), 11 * Math.sin((i * TAU) / 3))
    ctx.closePath()
    fill(-11, 11)
  },
  tank(ctx, fill) {
    fillBox(ctx, -4, 10, 8, 17, 2, upright(ctx, 12, 27, '#ff6b6b', '#a01f2d'))
    boxPath(ctx, -22, -18, 44, 36, 9)
    fill(-18, 18)
    for (const side of [-1, 1]) line(ctx, 'rgba(22,13,46,0.5)', 1.5, 16 * side, -12, 16 * side, 12)
    disc(ctx, 0, 0, 10, INK)
  },
}

function paintBody(ctx: Ctx, type: Kind, white: boolean) {
  const { col } = KINDS[type]
  BODIES[type](ctx, (top, bottom) => glowFill(ctx, white ? '#fff' : metal(ctx, top, bottom, col), col, 4.5))
}

export function drawEnemy(ctx: Ctx, { type, t, flash, locked, vx, vy }: Enemy) {
  ctx.save()
  if (type === 'weave') ctx.rotate(0.35 * Math.cos(3 * t))
  if (type === 'split') ctx.rotate(1.6 * t)
  if (type === 'shard') ctx.rotate(7 * t)
  if (locked) ctx.rotate(Math.atan2(vy, vx) - Math.PI / 2)
  const white = flash > 0
  stamp(ctx, `${type} ${white}`, 74, 74, own => paintBody(own, type, white))
  ctx.restore()
  const pulse = 0.5 + 0.5 * Math.sin(8 * t)
  disc(ctx, 0, 0, 1.6 + 1.4 * pulse, '#fff')
}

// The mothership

const HULLS = ['#6c5ce7', '#e17055', '#00b894']
export const coreColor = (boss: Boss) => (enraged(boss) ? '#ff4757' : '#fd79a8')

export function drawBoss(ctx: Ctx, boss: Boss) {
  const { t, tier, flash } = boss
  const color = HULLS[(tier - 1) % HULLS.length]
  stamp(ctx, `boss ${color}`, 250, 150, own => paintBoss(own, color))
  if (flash > 0) {
    // Under steady fire it flashes all the time: half transparent, so that the hull stays in sight.
    ctx.globalAlpha = 0.5
    stamp(ctx, 'boss white', 250, 150, own => {
      hullPath(own)
      own.fillStyle = '#fff'
      own.fill()
    })
    ctx.globalAlpha = 1
  }
  const core = coreColor(boss)
  const pulse = 0.5 + 0.5 * Math.sin(t * (enraged(boss) ? 12 : 5))
  glow(ctx, 0, 4, 34 + 10 * pulse, core)
  disc(ctx, 0, 4, 13 + 2 * pulse, core)
  disc(ctx, -3, 1, 4, '#fff')
  for (let i = 0; i < 4; i++) {
    const a = 2 * t + (i * TAU) / 4
    glow(ctx, 30 * Math.cos(a), 4 + 17 * Math.sin(a), 8, '#ffeaa7')
    disc(ctx, 30 * Math.cos(a), 4 + 17 * Math.sin(a), 2, '#fff')
  }
}

const hullPath = (ctx: Ctx) =>
  mirrored(ctx, [0, 50, 14, 40, 26, 28, 54, 34, 88, 24, 100, 2, 92, -14, 60, -24, 44, -44, 20, -50, 0, -46])

function paintBoss(ctx: Ctx, color: string) {
  hullPath(ctx)
  glowFill(ctx, upright(ctx, -50, 50, color, '#1b1436'), color, 8)
  stroke(ctx, 'rgba(255,255,255,0.45)', 1.5)
  // Plates, light above and dark below.
  mirrored(ctx, [0, -40, 16, -43, 36, -37, 48, -20, 30, -14, 0, -18])
  ctx.fillStyle = 'rgba(255,255,255,0.16)'
  ctx.fill()
  ctx.strokeStyle = 'rgba(10,6,30,0.55)'
  for (const side of [-1, 1]) {
    ctx.beginPath()
    ctx.moveTo(44 * side, -42)
    ctx.lineTo(50 * side, -16)
    ctx.lineTo(40 * side, 28)
    ctx.moveTo(50 * side, -16)
    ctx.lineTo(96 * side, -8)
    ctx.stroke()
    ctx.fillStyle = '#ffeaa7'
    for (let i = 0; i < 4; i++) ctx.fillRect(side * (60 + 8 * i) - 1.5, -16 + 1.6 * i, 3, 2)
    // The pods that fire the twin volley.
    boxPath(ctx, 70 * side - 12, -6, 24, 34, 9)
    ctx.fillStyle = upright(ctx, -6, 28, '#8d86b8', '#231b45')
    ctx.fill()
    ctx.strokeStyle = 'rgba(255,255,255,0.35)'
    ctx.stroke()
    disc(ctx, 70 * side, 20, 4.5, '#ff4757')
    ctx.strokeStyle = 'rgba(10,6,30,0.55)'
  }
  oval(ctx, 0, 4, 38, 24, '#120b28')
  ctx.strokeStyle = 'rgba(255,255,255,0.3)'
  ctx.stroke()
}

// The player's ship

export function drawShip(ctx: Ctx, bank: number, t: number, shield: boolean) {
  ctx.save()
  ctx.scale(1 - 0.25 * Math.abs(bank), 1)
  ctx.rotate(0.1 * bank)
  glow(ctx, 0, 17, 14, '#ff9f43')
  drawFlame(ctx, { x: 0, y: 12 }, DOWN, 7.5 + 6 * hash(Math.floor(40 * t)))
  stamp(ctx, 'ship', 70, 70, paintShip)
  ctx.restore()
  if (!shield) return
  disc(ctx, 0, 0, 26, 'rgba(72,219,251,0.08)')
  stroke(ctx, `rgba(72,219,251,${0.55 + 0.3 * Math.sin(6 * t)})`, 3)
}

function paintShip(ctx: Ctx) {
  mirrored(ctx, [0, -18, 4, -7, 8, -1, 18, 12, 17, 17, 7, 13, 0, 14])
  glowFill(ctx, upright(ctx, -18, 18, '#e6ffff', '#058a94'), '#00d2d3', 5)
  // Wing tips and ridge.
  ctx.fillStyle = '#0a5266'
  for (const side of [-1, 1]) {
    polygon(ctx, 18 * side, 12, 17 * side, 17, 11 * side, 14.5, 11 * side, 4)
  }
  mirrored(ctx, [0, -15, 2.5, -5, 3.5, 11, 0, 12])
  ctx.fillStyle = 'rgba(255,255,255,0.4)'
  ctx.fill()
  oval(ctx, 0, -3, 2.5, 5, '#0b2b45')
  disc(ctx, -0.7, -5.5, 0.9, 'rgba(255,255,255,0.8)')
}
