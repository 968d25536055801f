/** What lies behind the battle, and sinks past. */
import type { Env } from '../../../contract'
import { type Ctx, disc, makeCanvas, type Picture, paste, stops, wash } from '../../../kit/basics/draw'
import type { Point } from '../../../kit/basics/geometry'
import { stamp } from '../../../kit/paint/stamp'
import { makeStars, type Star } from '../../../kit/paint/stars'
import { H, W } from '../waves'

const HUES = [190, 280, 320, 220]
const PLANET = 60

type Nebula = Point & { r: number; hue: number }

export type Space = { sky: Picture; stars: Star[]; nebulae: Nebula[]; planet: Point }

export function makeSpace(env: Env): Space {
  const sky = makeCanvas(1, H, ctx => wash(ctx, '#02020a', '#0b0b24'))
  const stars = [makeStars(env, [0.25], 50), makeStars(env, [0.55], 38), makeStars(env, [1], 26)].flat()
  const nebulae = HUES.map((hue, i) => ({ x: env.rand(0, W), y: 260 * i, r: env.rand(120, 220), hue }))
  return { sky, stars, nebulae, planet: { x: 0.78 * W, y: 200 } }
}

export function advanceSpace({ stars, nebulae, planet }: Space, dt: number, { rand }: Env) {
  for (const star of stars) {
    star.y += (30 + 300 * star.depth) * dt
    if (star.y > H) Object.assign(star, { x: rand(0, W), y: 0 })
  }
  for (const nebula of nebulae) {
    nebula.y += 12 * dt
    if (nebula.y - nebula.r > H) Object.assign(nebula, { x: rand(0, W), y: -nebula.r })
  }
  planet.y += 5 * dt
  if (planet.y - PLANET > H) planet.y = -PLANET - 400
}

export function drawSpace(ctx: Ctx, { sky, stars, nebulae, planet }: Space) {
  paste(ctx, sky, 0, 0, W, H)
  for (const { x, y, r, hue } of nebulae) {
    ctx.save()
    ctx.translate(x, y)
    ctx.scale(r / 100, r / 100)
    stamp(ctx, `nebula ${hue}`, 200, 200, own => paintNebula(own, hue))
    ctx.restore()
  }
  stamp(ctx, 'planet', 4 * PLANET, 3 * PLANET, paintPlanet, planet.x, planet.y)
  ctx.fillStyle = '#cfe4ff'
  for (const { x, y, depth } of stars) {
    ctx.globalAlpha = 0.3 + 0.6 * depth
    // The nearest ones rush past as streaks.
    ctx.fillRect(x, y, 2 * depth, 2 * depth + (depth === 1 ? 6 : 0))
  }
  ctx.globalAlpha = 1
}

function paintNebula(ctx: Ctx, hue: number) {
  ctx.fillStyle = stops(ctx.createRadialGradient(0, 0, 0, 0, 0, 100), {
    0: `hsla(${hue},80%,60%,0.18)`,
    1: `hsla(${hue},80%,60%,0)`,
  })
  disc(ctx, 0, 0, 100)
}

function paintPlanet(ctx: Ctx) {
  const body = stops(ctx.createRadialGradient(-0.4 * PLANET, -0.4 * PLANET, 0.1 * PLANET, 0, 0, PLANET), {
    0: '#6c7bd8',
    1: '#151a40',
  })
  ctx.rotate(-0.3)
  // One half of the ring goes behind the planet, the other before it.
  const ring = (from: number) => {
    for (const [share, width, color] of [
      [1, 5, 'rgba(164,176,255,0.45)'],
      [0.86, 3, 'rgba(164,176,255,0.2)'],
    ] as const) {
      ctx.strokeStyle = color
      ctx.lineWidth = width
      ctx.beginPath()
      ctx.ellipse(0, 0, 1.6 * PLANET * share, 0.35 * PLANET * share, 0, from, from + Math.PI)
      ctx.stroke()
    }
  }
  ctx.lineCap = 'butt'
  ring(Math.PI)
  disc(ctx, 0, 0, PLANET, body)
  ctx.save()
  ctx.clip()
  ctx.fillStyle = 'rgba(160,176,255,0.1)'
  for (const [y, h] of [
    [-34, 9],
    [-12, 5],
    [16, 12],
  ])
    ctx.fillRect(-PLANET, y, 2 * PLANET, h)
  ctx.restore()
  ring(0)
}
