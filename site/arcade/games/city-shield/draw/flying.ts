/** Everything that is in the air. */
import {
  boxPath,
  type Ctx,
  centreText,
  disc,
  oval,
  polygon,
  ring,
  stops,
  stroke,
  upright,
} from '../../../kit/basics/draw'
import { TAU } from '../../../kit/basics/number'
import { glow } from '../../../kit/paint/light'
import { glowFill, stamp } from '../../../kit/paint/stamp'
import { type Blast, type Bomber, blastR, type Crate, type Interceptor, type Missile } from '../rules'
import type { Ring } from './view'

export const CRATE_COLORS = { ammo: '#55efc4', mega: '#ff9ff3' }
/** Steps of the colour circle that a blast runs through. */
const HUES = 24

// Missiles

export function drawMissiles(ctx: Ctx, missiles: Missile[], t: number) {
  const white = Math.floor(10 * t) % 2 === 0
  ctx.lineCap = ctx.lineJoin = 'round'
  for (const missile of missiles) {
    const { x, y, sx, sy, weave, split, trail } = missile
    ctx.beginPath()
    if (weave) {
      ctx.strokeStyle = 'rgba(190,110,255,0.8)'
      ctx.lineWidth = 2.5
      for (const point of trail) ctx.lineTo(point.x, point.y)
    } else {
      ctx.strokeStyle = stops(ctx.createLinearGradient(sx, sy, x, y), { 0: 'rgba(255,71,87,0)', 1: '#ff4757' })
      ctx.lineWidth = 2
      ctx.moveTo(sx, sy)
      ctx.lineTo(x, y)
    }
    ctx.stroke()
    const color = weave ? '#c56cf0' : split ? '#feca57' : '#ff4757'
    glow(ctx, x, y, weave ? 13 : 11, color)
    disc(ctx, x, y, weave ? 3.5 : 3, white ? '#fff' : color)
  }
  ctx.lineCap = 'butt'
  ctx.lineJoin = 'miter'
}

export function drawInterceptors(ctx: Ctx, interceptors: Interceptor[]) {
  ctx.strokeStyle = '#74b9ff'
  ctx.lineWidth = 1.5
  ctx.beginPath()
  for (const { x, y, sx, sy, tx, ty } of interceptors) {
    ctx.moveTo(sx, sy)
    ctx.lineTo(x, y)
    ctx.moveTo(tx - 5, ty - 5)
    ctx.lineTo(tx + 5, ty + 5)
    ctx.moveTo(tx + 5, ty - 5)
    ctx.lineTo(tx - 5, ty + 5)
  }
  ctx.stroke()
  ctx.fillStyle = '#fff'
  for (const { x, y, big } of interceptors) {
    glow(ctx, x, y, big ? 16 : 10, big ? '#ff9ff3' : '#74b9ff')
    disc(ctx, x, y, big ? 4 : 2.5)
  }
}

// Blasts

export function drawBlasts(ctx: Ctx, blasts: Blast[]) {
  for (const blast of blasts) {
    const r = blastR(blast)
    if (r <= 0) continue
    const hue = Math.floor((600 * blast.t * HUES) / 360) % HUES
    // Without the closing bracket: `paintBlast` adds the opacity.
    const color = blast.chain === undefined ? 'hsl(22 100% 52%' : `hsl(${(360 * hue) / HUES} 95% 62%`
    ctx.save()
    ctx.translate(blast.x, blast.y)
    ctx.scale(r / 50, r / 50)
    stamp(ctx, `blast ${color}`, 100, 100, own => paintBlast(own, color))
    ctx.restore()
  }
}

/** Bright up to the rim: the player aims by it. */
function paintBlast(ctx: Ctx, color: string) {
  ctx.fillStyle = stops(ctx.createRadialGradient(0, 0, 0, 0, 0, 50), {
    0: '#fff',
    0.3: 'rgba(255,255,255,0.85)',
    0.6: `${color} / 0.75)`,
    0.93: `${color} / 0.5)`,
    1: `${color} / 0)`,
  })
  disc(ctx, 0, 0, 50)
}

export function drawRings(ctx: Ctx, rings: Ring[]) {
  for (const { x, y, t, r, c } of rings) {
    ctx.globalAlpha = 1 - t
    ring(ctx, { x, y }, r * (0.4 + 1.1 * t), c, 2)
  }
  ctx.globalAlpha = 1
}

// Bombers and crates

export function drawBomber(ctx: Ctx, { x, y, vx }: Bomber, t: number) {
  ctx.save()
  ctx.translate(x, y)
  ctx.scale(Math.sign(vx), 1)
  stamp(ctx, 'bomber', 90, 60, paintBomber)
  if (t % 0.5 < 0.25) {
    glow(ctx, 25, 0, 10, '#ff4757')
    disc(ctx, 25, 0, 1.8, '#fff')
  }
  ctx.restore()
}

/** Flies to the right. */
function paintBomber(ctx: Ctx) {
  polygon(ctx, '#6a3fb0', -22, -2, -28, -14, -20, -14, -11, -3)
  ctx.beginPath()
  ctx.ellipse(0, 0, 26, 7, 0, 0, TAU)
  glowFill(ctx, upright(ctx, -7, 7, '#d9b8ff', '#6c3bb8'), '#a55eea', 5)
  oval(ctx, 14, -3, 6, 2.6, '#24124a', 0.2)
  polygon(ctx, upright(ctx, 0, 13, '#b98af0', '#4a2688'), 8, 1, -10, 13, -18, 13, -8, 1)
}

export function drawCrate(ctx: Ctx, { x, y, ph, kind }: Crate) {
  ctx.save()
  ctx.translate(x, y)
  ctx.rotate(0.12 * Math.sin(1.3 * ph))
  stamp(ctx, `crate ${kind}`, 80, 100, own => paintCrate(own, kind))
  ctx.restore()
}

function paintCrate(ctx: Ctx, kind: Crate['kind']) {
  const color = CRATE_COLORS[kind]
  ctx.strokeStyle = 'rgba(255,255,255,0.6)'
  ctx.lineWidth = 1
  ctx.beginPath()
  for (const x of [-22, -8, 8, 22]) {
    ctx.moveTo(x, -25)
    ctx.lineTo(x / 3, -9)
  }
  ctx.stroke()
  /** A panel of the canopy, between two of its seams. */
  const panel = (left: number, right: number, paint: string) => {
    ctx.fillStyle = paint
    ctx.beginPath()
    ctx.moveTo(left, -25)
    ctx.quadraticCurveTo(left, -42, 0, -45)
    ctx.quadraticCurveTo(right, -42, right, -25)
    ctx.quadraticCurveTo((left + right) / 2, -29, left, -25)
    ctx.fill()
  }
  panel(-22, 22, color)
  panel(-8, 8, '#fff')
  boxPath(ctx, -10, -9, 20, 19, 3)
  glowFill(ctx, upright(ctx, -9, 10, '#a8713e', '#6e431d'), color, 5)
  stroke(ctx, '#4a2a10', 1.5)
  ctx.fillStyle = color
  centreText(ctx, '900 15px system-ui, sans-serif')
  ctx.fillText(kind === 'ammo' ? '+' : 'M', 0, 1)
}
