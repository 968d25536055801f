/** Sky, dunes and ground, which turn from day to night and back. */
import type { Env } from '../../../contract'
import { type Ctx, disc, makeCanvas, mix, once, upright } from '../../../kit/basics/draw'
import type { Point } from '../../../kit/basics/geometry'
import { clamp, TAU } from '../../../kit/basics/number'
import { glow } from '../../../kit/paint/light'
import { roll } from '../../../kit/paint/stamp'
import { GROUND, W } from '../rules'

export type Dune = { x: number; h: number }
export type Pebble = Point & { size: number }
export type Scenery = { near: Dune[]; far: Dune[]; stars: Point[]; pebbles: Pebble[] }

/** By day and by night. */
const LIGHT = {
  top: ['#ffaa5a', '#0c0a28'],
  horizon: ['#ffe0a0', '#3c285a'],
  far: ['#eeb278', '#261c3e'],
  near: ['#e0965a', '#322346'],
  ground: ['#e9b478', '#503c5a'],
  edge: ['#9a5c2c', '#1f1430'],
  pebble: ['#b07a48', '#30223e'],
} as const
/**
 * The two rows of dunes. A dune whose `x` falls below −`leaves` moves `width` to the right; it reaches from `x + from` to
 * `x + to`, and its ridge is `rise * h / 2` high.
 */
const NEAR = { leaves: 160, width: 1120, from: -40, to: 180, rise: 2 }
const FAR = { leaves: 190, width: 1190, from: -60, to: 200, rise: 2.4 }

export const makeDunes = ({ rand }: Env) => ({
  near: Array.from({ length: 8 }, (_, i): Dune => ({ x: 140 * i, h: rand(30, 80) })),
  far: Array.from({ length: 7 }, (_, i): Dune => ({ x: 170 * i, h: rand(40, 90) })),
})

const pebbleY = ({ rand }: Env) => GROUND + rand(8, 140)

export const makePebbles = (env: Env) =>
  Array.from({ length: 30 }, (): Pebble => ({ x: env.rand(0, W), y: pebbleY(env), size: env.rand(1, 3) }))

/** Moves the scenery past; what leaves on the left comes back changed on the right. */
export function scroll({ near, far, pebbles }: Scenery, dx: number, env: Env) {
  for (const dune of near) {
    dune.x -= 0.25 * dx
    if (dune.x < -NEAR.leaves) Object.assign(dune, { x: dune.x + NEAR.width, h: env.rand(30, 80) })
  }
  for (const dune of far) {
    dune.x -= 0.1 * dx
    if (dune.x < -FAR.leaves) Object.assign(dune, { x: dune.x + FAR.width, h: env.rand(40, 90) })
  }
  for (const pebble of pebbles) {
    pebble.x -= dx
    if (pebble.x < -5) Object.assign(pebble, { x: pebble.x + W + 10, y: pebbleY(env) })
  }
}

/** `night` goes from 0 by day to 1. */
export function drawDesert(ctx: Ctx, scenery: Scenery, night: number, t: number, way: number) {
  const { near, far, stars, pebbles } = scenery
  const tone = (name: keyof typeof LIGHT) => mix(LIGHT[name][0], LIGHT[name][1], night)
  ctx.fillStyle = upright(ctx, 0, GROUND, tone('top'), tone('horizon'))
  ctx.fillRect(0, 0, W, GROUND)
  if (night > 0.4) {
    ctx.fillStyle = '#fff'
    stars.forEach(({ x, y }, i) => {
      const size = 1 + (i % 3) * 0.6
      ctx.globalAlpha = (night - 0.4) * 1.5 * (0.75 + 0.25 * Math.sin(3 * t + i))
      ctx.fillRect(x, y, size, size)
    })
    ctx.globalAlpha = 1
  }
  drawLight(ctx, night)
  dunes(ctx, far, FAR, tone('far'), 0.05)
  dunes(ctx, near, NEAR, tone('near'), 0.09)
  ctx.fillStyle = tone('ground')
  ctx.fillRect(0, GROUND, W, 600 - GROUND)
  roll(ctx, sand(), way, GROUND)
  ctx.fillStyle = tone('edge')
  ctx.fillRect(0, GROUND, W, 3)
  ctx.fillStyle = tone('pebble')
  ctx.beginPath()
  for (const { x, y, size } of pebbles) {
    ctx.moveTo(x + 1.5 * size, y)
    ctx.ellipse(x, y, 1.5 * size, size, 0, 0, TAU)
  }
  ctx.fill()
}

/** The sun; past dusk it has become the moon. */
function drawLight(ctx: Ctx, night: number) {
  const y = 110 + 20 * night
  const moon = clamp(10 * (night - 0.45), 0, 1)
  ctx.globalAlpha = 1 - moon
  glow(ctx, 640, y, 150, '#ffeaa7')
  ctx.globalAlpha = 0.35 * moon
  glow(ctx, 640, y, 120, '#cfd8ff')
  ctx.globalAlpha = 1
  disc(ctx, 640, y, 38, mix('#ffeaa7', '#f5f6fa', moon))
  if (!moon) return
  ctx.globalAlpha = moon
  disc(ctx, 628, y - 10, 9, '#d5d8e6')
  disc(ctx, 654, y + 2, 6)
  disc(ctx, 636, y + 17, 7)
  ctx.globalAlpha = 1
}

function dunes(ctx: Ctx, row: Dune[], { from, to, rise }: typeof NEAR, color: string, shade: number) {
  const middle = (from + to) / 2
  ctx.fillStyle = color
  ctx.beginPath()
  for (const { x, h } of row) {
    ctx.moveTo(x + from, GROUND)
    ctx.quadraticCurveTo(x + middle, GROUND - rise * h, x + to, GROUND)
  }
  ctx.fill()
  // The side that lies away from the light, from the ridge down.
  ctx.fillStyle = `rgba(50,15,50,${shade})`
  ctx.beginPath()
  for (const { x, h } of row) {
    const top = GROUND - (rise * h) / 2
    ctx.moveTo(x + middle, top)
    ctx.quadraticCurveTo(x + middle - 34, (top + GROUND) / 2, x + middle - 8, GROUND)
    ctx.lineTo(x + from, GROUND)
    ctx.quadraticCurveTo(x + (from + middle) / 2, GROUND - (rise * h) / 2, x + middle, top)
  }
  ctx.fill()
}

/** Ripples that the wind has left, as long as the canvas and without a seam. */
const sand = once(() => {
  const canvas = makeCanvas(W, 600 - GROUND)
  const ctx = canvas.ctx
  ctx.fillStyle = upright(ctx, 0, canvas.h, 'rgba(70,25,50,0)', 'rgba(70,25,50,0.28)')
  ctx.fillRect(0, 0, W, canvas.h)
  ctx.lineWidth = 2
  for (let i = 0; i < 26; i++) {
    const left = (i * 311) % 720
    const y = 18 + 5.4 * i
    const length = 34 + ((i * 47) % 46)
    ctx.strokeStyle = i % 2 ? 'rgba(255,240,210,0.22)' : 'rgba(70,30,40,0.13)'
    ctx.beginPath()
    ctx.moveTo(left, y)
    ctx.quadraticCurveTo(left + length / 2, y - 7, left + length, y)
    ctx.stroke()
  }
  return canvas
})
