import { type Ctx, disc, stops, upright } from '../../../kit/basics/draw'
import { wrap } from '../../../kit/basics/number'
import { rng } from '../../../kit/basics/random'
import { GSY, H, W, ZOOM } from '../sim/camera'
import type { Camera } from '../sim/game'
import { ovals } from './tools'

/** The share of the camera's movement that each layer follows, across and up: the farther away, the less. */
const FAR = { sun: [0.03, 0.05], mountains: [0.12, 0.15], clouds: [0.25, 0.25], hills: [0.4, 0.45] }
/** After this many pixels the clouds and the bushes come round again. */
const CLOUD_ROUND = 2400
const BUSH_ROUND = 2076

/** The parts of a cloud: where, and how wide and high. */
const CLOUD = [
  [0, 0, 26, 26],
  [30, -12, 30, 30],
  [62, 0, 24, 24],
  [30, 8, 56, 16],
]

const MOUNTAINS = Array.from(
  { length: 70 },
  (_, i) => 60 + 30 * Math.sin(0.55 * i) + 18 * Math.sin(1.7 * i + 1) + 40 * Math.sin(0.23 * i),
)
const HILLS = Array.from({ length: 50 }, (_, i) => 40 + 22 * Math.sin(0.4 * i + 2) + 9 * Math.sin(1.1 * i))

/** Where things stand and what they are painted with: made once. */
export type Scenery = {
  clouds: { x: number; y: number; s: number }[]
  tufts: { x: number; h: number }[]
  pebbles: { x: number; y: number; size: number }[]
  sky: CanvasGradient
  mountains: CanvasGradient
  hills: CanvasGradient
  earth: CanvasGradient
}

/** `seed` scatters the scenery; it has nothing to do with the chances of play. */
export function makeScenery(ctx: Ctx, seed: number): Scenery {
  const random = rng(seed)
  const rand = (a: number, b: number) => a + random() * (b - a)
  const tufts = []
  for (let x = -600; x < 2600; x += 9 + rand(0, 10)) tufts.push({ x, h: 4 + rand(0, 7) })
  return {
    clouds: Array.from({ length: 8 }, () => ({ x: rand(0, CLOUD_ROUND), y: rand(40, 190), s: rand(0.6, 1.4) })),
    tufts,
    pebbles: Array.from({ length: 90 }, () => ({ x: rand(-600, 2600), y: rand(20, 140), size: rand(2, 6) })),
    sky: stops(ctx.createLinearGradient(0, 0, 0, H), { 0: '#5fb4f0', 0.6: '#a9dcf7', 1: '#e6f6ff' }),
    mountains: upright(ctx, 200, 440, '#93b4d2', '#bdd8ea'),
    hills: upright(ctx, 330, 500, '#8ccb62', '#5fa548'),
    earth: upright(ctx, 0, 220, '#8a5c34', '#5a3a20'),
  }
}

/** Reads a skyline between its samples; `smooth` rounds the corners off. */
function skyline(samples: number[], u: number, smooth: boolean): number {
  const i = Math.floor(u)
  const f = u - i
  const share = smooth ? f * f * (3 - 2 * f) : f
  const from = samples[wrap(i, samples.length)]
  return from + (samples[wrap(i + 1, samples.length)] - from) * share
}

/** Sky, sun, mountains, clouds, hills and bushes, in screen pixels; what is far away moves less. */
export function drawBackground(ctx: Ctx, scenery: Scenery, cam: Camera, time: number) {
  const cx = cam.x * ZOOM
  const cy = cam.y * ZOOM
  ctx.fillStyle = scenery.sky
  ctx.fillRect(0, 0, W, H)

  const sunX = 780 - FAR.sun[0] * cx
  const sunY = 95 - FAR.sun[1] * cy
  disc(ctx, sunX, sunY, 70, 'rgba(255,250,214,0.35)')
  disc(ctx, sunX, sunY, 42, '#fff4b8')

  const mountain = (x: number) =>
    382 - FAR.mountains[1] * cy - 1.4 * skyline(MOUNTAINS, (x + FAR.mountains[0] * cx) / 40, false)
  silhouette(ctx, mountain, 40, scenery.mountains)

  for (const { s, ...cloud } of scenery.clouds) {
    const x = wrap(cloud.x - FAR.clouds[0] * cx + 8 * s * time, CLOUD_ROUND) - 200
    if (x > W + 200) continue
    const y = cloud.y - FAR.clouds[1] * cy
    ovals(ctx, CLOUD, ([dx, dy, rx, ry]) => [x + dx * s, y + dy * s, rx * s, ry * s], 'rgba(255,255,255,0.92)')
  }

  const hill = (x: number) => 452 - FAR.hills[1] * cy - 1.6 * skyline(HILLS, (x + FAR.hills[0] * cx) / 60, true)
  silhouette(ctx, hill, 30, scenery.hills)
  for (let i = 0; i < 12; i++) {
    const x = wrap(173 * i - FAR.hills[0] * cx, BUSH_ROUND) - 100
    if (x < -30 || x > W + 30) continue
    disc(ctx, x, hill(x) - 8, 11, '#4c8f3f')
    disc(ctx, x + 8, hill(x) - 2, 8, '#4c8f3f')
  }
}

function silhouette(ctx: Ctx, height: (x: number) => number, every: number, fill: CanvasGradient) {
  ctx.fillStyle = fill
  ctx.beginPath()
  ctx.moveTo(-60, H)
  for (let x = -60; x <= W + 60; x += every) ctx.lineTo(x, height(x))
  ctx.lineTo(W + 60, H)
  ctx.fill()
}

/** Everything from here on is drawn in the world's own pixels. */
export function enterWorld(ctx: Ctx, cam: Camera) {
  ctx.translate(-cam.x * ZOOM, GSY - cam.y * ZOOM)
  ctx.scale(ZOOM, ZOOM)
}

export function drawGround(ctx: Ctx, { tufts, pebbles, earth }: Scenery, cam: Camera) {
  const x0 = cam.x - 50
  const x1 = cam.x + W / ZOOM + 50
  const seen = ({ x }: { x: number }) => x > x0 && x < x1
  ctx.fillStyle = earth
  ctx.fillRect(x0, 0, x1 - x0, 400)
  ovals(ctx, pebbles.filter(seen), ({ x, y, size }) => [x, y, 1.4 * size, size], 'rgba(50,28,12,0.3)')
  ctx.fillStyle = '#5cae3e'
  ctx.fillRect(x0, -2, x1 - x0, 14)
  ctx.fillStyle = '#8ad85a'
  ctx.fillRect(x0, -2, x1 - x0, 5)
  ctx.fillStyle = '#5cae3e'
  ctx.beginPath()
  for (const { x, h } of tufts.filter(seen)) {
    ctx.moveTo(x - 3, 0)
    ctx.lineTo(x, -h)
    ctx.lineTo(x + 3, 0)
  }
  ctx.fill()
}
