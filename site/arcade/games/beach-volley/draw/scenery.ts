import type { Env } from '../../../contract'
import {
  type Ctx,
  disc,
  line,
  oval,
  type Picture,
  painted,
  paste,
  polygon,
  stops,
  upright,
} from '../../../kit/basics/draw'
import { TAU } from '../../../kit/basics/number'
import { dice } from '../../../kit/basics/random'
import { stamp } from '../../../kit/paint/stamp'
import { GROUND, H, W } from '../rules'

const SEA = 300
const SHORE = 462
const SUN = { x: 660, y: 96 }

type Wave = { x: number; y: number; length: number; drift: number }
export type Scenery = { waves: Wave[]; beach: Picture }

export function makeScenery({ rand }: Pick<Env, 'rand'>): Scenery {
  const waves = Array.from({ length: 18 }, (_, i) => ({
    x: rand(0, W),
    y: 330 + 18 * (i % 6) + rand(0, 8),
    length: rand(30, 80),
    drift: rand(8, 22),
  }))
  return { waves, beach: beach() }
}

/** What stands still: sky, sea, island and sand. */
const beach = painted(W, H, ctx => {
  ctx.fillStyle = upright(ctx, 0, SEA, '#3aa5e8', '#cdeffa')
  ctx.fillRect(0, 0, W, SEA)
  ctx.fillStyle = upright(ctx, SEA, SHORE, '#1784b8', '#5fd6d2')
  ctx.fillRect(0, SEA, W, SHORE + 20 - SEA)
  paintIsland(ctx)
})

function paintIsland(ctx: Ctx) {
  oval(ctx, 150, SEA + 8, 92, 7, 'rgba(10,80,110,0.25)')
  ctx.fillStyle = upright(ctx, 270, SEA + 4, '#f6dd9c', '#dcb568')
  ctx.beginPath()
  ctx.moveTo(66, SEA + 5)
  ctx.quadraticCurveTo(110, 276, 158, 276)
  ctx.quadraticCurveTo(205, 278, 236, SEA + 5)
  ctx.fill()
  ctx.fillStyle = '#4fae5a'
  ctx.beginPath()
  ctx.moveTo(96, 289)
  ctx.quadraticCurveTo(122, 264, 158, 270)
  ctx.quadraticCurveTo(190, 270, 208, 288)
  ctx.quadraticCurveTo(150, 280, 96, 289)
  ctx.fill()
  ctx.strokeStyle = '#8a5c34'
  ctx.lineCap = 'round'
  ctx.lineWidth = 7
  ctx.beginPath()
  ctx.moveTo(146, 276)
  ctx.quadraticCurveTo(148, 240, 166, 212)
  ctx.stroke()
  for (let i = 1; i < 6; i++) {
    const k = i / 6
    const x = (1 - k) ** 2 * 146 + 2 * k * (1 - k) * 148 + k * k * 166
    const y = (1 - k) ** 2 * 276 + 2 * k * (1 - k) * 240 + k * k * 212
    line(ctx, 'rgba(255,230,180,0.35)', 2, x - 2, y - 1, x + 2, y + 1)
  }
  for (const [dx, dy, bend] of [
    [-46, 8, -22],
    [-36, 30, -8],
    [-22, -20, -24],
    [24, -18, -26],
    [48, 6, -20],
    [40, 30, -6],
  ]) {
    // A leaf: out along one curve, back along a lower one.
    ctx.fillStyle = dy > 20 ? '#2f8f4c' : '#3fae5c'
    ctx.beginPath()
    ctx.moveTo(166, 212)
    ctx.quadraticCurveTo(166 + dx / 2, 212 + bend, 166 + dx, 212 + dy)
    ctx.quadraticCurveTo(166 + dx / 2, 212 + bend + 15, 166, 212)
    ctx.fill()
  }
  ctx.fillStyle = '#7a4a26'
  for (const x of [160, 168, 173]) disc(ctx, x, 215 + (x % 3), 4)
}

/** The sand, from its wavy edge down; copied over the sea so that the foam can lap at it. */
const sand = painted(W, H - SHORE + 10, ctx => {
  ctx.translate(0, 10 - SHORE)
  ctx.fillStyle = upright(ctx, SHORE, H, '#f9e2a4', '#e3b765')
  ctx.beginPath()
  ctx.moveTo(0, H)
  for (let x = 0; x <= W; x += 10) ctx.lineTo(x, SHORE + 4 * Math.sin(x / 70))
  ctx.lineTo(W, H)
  ctx.fill()
  const { rand } = dice(11)
  for (let i = 0; i < 90; i++) {
    disc(ctx, rand(0, W), rand(480, 600), rand(0.8, 2), i % 2 ? 'rgba(150,100,40,0.35)' : 'rgba(255,255,255,0.55)')
  }
  ctx.fillStyle = 'rgba(255,255,255,0.85)'
  ctx.fillRect(12, GROUND + 4, W - 24, 4)
  for (const x of [12, W - 16]) ctx.fillRect(x, GROUND + 4, 4, 12)
})

export function drawScenery(ctx: Ctx, { waves, beach }: Scenery, t: number) {
  paste(ctx, beach, 0, 0)
  drawSun(ctx, t)
  drawClouds(ctx, t)
  ctx.strokeStyle = 'rgba(255,255,255,0.4)'
  ctx.lineWidth = 2
  ctx.lineCap = 'round'
  ctx.beginPath()
  for (const { x, y, length, drift } of waves) {
    const left = ((x + drift * t) % (W + 100)) - 90
    ctx.moveTo(left, y)
    ctx.quadraticCurveTo(left + length / 2, y - 5 + 2 * Math.sin(t + x), left + length, y)
  }
  ctx.stroke()
  drawFoam(ctx, t)
  paste(ctx, sand(), 0, SHORE - 10)
}

/** The last wave, running up to the sand and back. */
function drawFoam(ctx: Ctx, t: number) {
  const reach = SHORE - 9 + 5 * Math.sin(0.9 * t)
  for (const [lift, color] of [
    [0, 'rgba(255,255,255,0.85)'],
    [5, 'rgba(170,240,235,0.9)'],
  ] as const) {
    ctx.fillStyle = color
    ctx.beginPath()
    ctx.moveTo(0, SHORE + 8)
    for (let x = 0; x <= W; x += 20) ctx.lineTo(x, reach + lift + 4 * Math.sin(x / 55 + 0.7 * t))
    ctx.lineTo(W, SHORE + 8)
    ctx.fill()
  }
}

function drawSun(ctx: Ctx, t: number) {
  ctx.save()
  ctx.translate(SUN.x, SUN.y)
  ctx.rotate(0.08 * t)
  stamp(ctx, 'sun', 240, 240, own => {
    own.fillStyle = stops(own.createRadialGradient(0, 0, 30, 0, 0, 118), {
      0: 'rgba(255,240,160,0.75)',
      1: 'rgba(255,240,160,0)',
    })
    disc(own, 0, 0, 118)
    own.fillStyle = 'rgba(255,226,110,0.75)'
    for (let i = 0; i < 12; i++) {
      polygon(own, -6, -52, 0, i % 2 ? -76 : -88, 6, -52)
      own.rotate(Math.PI / 6)
    }
    disc(own, 0, 0, 44, stops(own.createRadialGradient(0, 0, 4, 0, 0, 44), { 0: '#fffbe0', 1: '#ffd23f' }))
  })
  ctx.restore()
}

function drawClouds(ctx: Ctx, t: number) {
  for (const [start, y, size, drift] of [
    [90, 84, 1, 7],
    [420, 140, 0.7, 5],
    [640, 52, 1.2, 9],
  ]) {
    ctx.save()
    ctx.translate(((start + drift * t) % (W + 240)) - 120, y)
    ctx.scale(size, size)
    stamp(ctx, 'cloud', 180, 80, own => {
      own.fillStyle = upright(own, -35, 28, '#ffffff', '#d9eefa')
      own.beginPath()
      for (const [x, dy, r] of [
        [-50, 10, 20],
        [-22, -4, 27],
        [14, -8, 30],
        [48, 8, 22],
      ]) {
        own.moveTo(x + r, dy)
        own.arc(x, dy, r, 0, TAU)
      }
      own.rect(-50, 6, 98, 24)
      own.fill()
    })
    ctx.restore()
  }
}
