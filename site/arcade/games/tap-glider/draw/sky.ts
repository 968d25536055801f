/** The four skies, and the clouds and hills that drift under them. */
import type { Env } from '../../../contract'
import { type Ctx, disc, mix, upright } from '../../../kit/basics/draw'
import { lerp } from '../../../kit/basics/ease'
import type { Point } from '../../../kit/basics/geometry'
import { TAU } from '../../../kit/basics/number'
import { glow } from '../../../kit/paint/light'
import { GROUND } from '../rules'

type Zone = {
  name: string
  /** From the top, at 60 % and at the bottom. */
  sky: readonly [string, string, string]
  hill: string
  far: string
  ground: string
  /** The sun or the moon. */
  light: Point & { r: number; color: string }
  /** How bright the stars and the clouds are. */
  stars: number
  clouds: number
}

export const ZONES: readonly Zone[] = [
  {
    name: 'Dusk',
    sky: ['#0c1445', '#3a2f7a', '#e17055'],
    hill: '#2d1f5c',
    far: '#1f1640',
    ground: '#00b894',
    light: { x: 620, y: 150, r: 44, color: '#ff9f5a' },
    stars: 0.45,
    clouds: 0.14,
  },
  {
    name: 'Night',
    sky: ['#02030f', '#0b1240', '#26326e'],
    hill: '#121a40',
    far: '#0b1030',
    ground: '#2e86de',
    light: { x: 620, y: 120, r: 27, color: '#e8ecff' },
    stars: 1,
    clouds: 0.09,
  },
  {
    name: 'Dawn',
    sky: ['#ff9a8b', '#ffc3a0', '#ffe8a3'],
    hill: '#c06c84',
    far: '#e0a3b8',
    ground: '#6ab04c',
    light: { x: 600, y: 400, r: 52, color: '#ff8a4a' },
    stars: 0,
    clouds: 0.75,
  },
  {
    name: 'Day',
    sky: ['#4facfe', '#74c0fc', '#c3f0ff'],
    hill: '#2f9e44',
    far: '#74b816',
    ground: '#2b8a3e',
    light: { x: 620, y: 110, r: 42, color: '#fff6c2' },
    stars: 0,
    clouds: 0.9,
  },
]

type Hill = { x: number; h: number }
export type Scenery = {
  clouds: (Point & { s: number })[]
  near: Hill[]
  far: Hill[]
  stars: Point[]
}

export function makeScenery({ rand, W, H }: Env): Scenery {
  const many = <T>(length: number, make: (i: number) => T) => Array.from({ length }, (_, i) => make(i))
  return {
    clouds: many(7, () => ({ x: rand(0, W), y: rand(30, 300), s: rand(0.6, 1.4) })),
    near: many(12, i => ({ x: 90 * i, h: rand(40, 110) })),
    far: many(10, i => ({ x: 100 * i, h: rand(60, 160) })),
    stars: many(60, () => ({ x: rand(0, W), y: rand(0, 0.7 * H) })),
  }
}

/** Lets the scenery drift while the pillars move by `way`; what leaves comes back changed on the right. */
export function drift({ clouds, near, far }: Scenery, way: number, { rand }: Env) {
  for (const cloud of clouds) {
    cloud.x -= 0.15 * way * cloud.s
    if (cloud.x < -110 * cloud.s) Object.assign(cloud, { x: cloud.x + 800 + 220 * cloud.s, y: rand(30, 300) })
  }
  for (const hill of near) {
    hill.x -= 0.35 * way
    if (hill.x < -140) Object.assign(hill, { x: hill.x + 1080, h: rand(40, 110) })
  }
  for (const hill of far) {
    hill.x -= 0.15 * way
    if (hill.x < -100) Object.assign(hill, { x: hill.x + 1000, h: rand(60, 160) })
  }
}

function paintLight(ctx: Ctx, { light: { x, y, r, color }, name }: Zone) {
  glow(ctx, x, y, 4 * r, color)
  disc(ctx, x, y, r, color)
  if (name !== 'Night') return
  disc(ctx, x - 8, y - 7, 6, '#c3cbea')
  disc(ctx, x + 9, y + 3, 4.5)
  disc(ctx, x - 4, y + 12, 3.5)
}

/** Puffs on a flat base, around the origin. */
function puffs(ctx: Ctx) {
  ctx.beginPath()
  for (const [x, y, r] of [
    [-52, 10, 22],
    [-24, -6, 30],
    [14, -12, 34],
    [50, 6, 25],
  ]) {
    ctx.moveTo(x + r, y)
    ctx.arc(x, y, r, 0, TAU)
  }
  ctx.roundRect(-74, 4, 149, 28, 14)
}

export function makeSky({ ctx }: Env) {
  const vapour = upright(ctx, -40, 34, '#ffffff', '#dfe8f5')
  const skies = ZONES.map(({ sky }) => {
    const air = ctx.createLinearGradient(0, 0, 0, GROUND)
    for (const [i, at] of [0, 0.6, 1].entries()) air.addColorStop(at, sky[i])
    return air
  })

  function sky(zone: number, alpha = 1) {
    ctx.globalAlpha = alpha
    ctx.fillStyle = skies[zone]
    ctx.fillRect(0, 0, 800, GROUND)
    paintLight(ctx, ZONES[zone])
  }

  function hills(row: Hill[], half: number, color: string) {
    ctx.fillStyle = color
    ctx.beginPath()
    for (const { x, h } of row) {
      ctx.moveTo(x - half, GROUND)
      ctx.bezierCurveTo(x - 0.45 * half, GROUND, x - 0.4 * half, GROUND - h, x, GROUND - h)
      ctx.bezierCurveTo(x + 0.4 * half, GROUND - h, x + 0.45 * half, GROUND, x + half, GROUND)
    }
    ctx.fill()
  }

  /** `k` is how far the sky has turned from zone `from` into zone `to`. */
  return ({ clouds, near, far, stars }: Scenery, from: number, to: number, k: number, t: number) => {
    const [a, b] = [ZONES[from], ZONES[to]]
    sky(from)
    if (from !== to) sky(to, k)
    const bright = lerp(a.stars, b.stars, k)
    ctx.fillStyle = '#fff'
    if (bright)
      stars.forEach(({ x, y }, i) => {
        ctx.globalAlpha = bright * (0.55 + 0.45 * Math.sin(2 * t + 7 * i))
        ctx.fillRect(x, y, 1 + (i % 3) * 0.7, 1 + (i % 3) * 0.7)
      })
    ctx.globalAlpha = lerp(a.clouds, b.clouds, k)
    ctx.fillStyle = vapour
    for (const { x, y, s } of clouds) {
      ctx.save()
      ctx.translate(x, y)
      ctx.scale(s, s)
      puffs(ctx)
      ctx.fill()
      ctx.restore()
    }
    ctx.globalAlpha = 1
    hills(far, 120, mix(a.far, b.far, k))
    hills(near, 135, mix(a.hill, b.hill, k))
  }
}
