/** The night, the ground, and what stands on it. */
import type { Env } from '../../../contract'
import { type Ctx, disc, polygon, shade, stops, upright } from '../../../kit/basics/draw'
import type { Point } from '../../../kit/basics/geometry'
import { hash } from '../../../kit/basics/random'
import { glow } from '../../../kit/paint/light'
import { stamp } from '../../../kit/paint/stamp'
import { type Base, type City, GY, H, W } from '../rules'

/** `a`: its place in the twinkle. `s`: its size. */
export type Star = Point & { a: number; s: number }

export function makeStars({ rand }: Env): Star[] {
  return Array.from({ length: 110 }, () => ({ x: rand(0, W), y: rand(0, 440), a: rand(0, 1), s: rand(0.5, 2) }))
}

export function drawStars(ctx: Ctx, stars: Star[], t: number) {
  ctx.fillStyle = '#fff'
  for (const { x, y, a, s } of stars) {
    ctx.globalAlpha = 0.25 + 0.55 * Math.abs(Math.sin(0.8 * t + 9 * a))
    ctx.fillRect(x, y, s, s)
  }
  ctx.globalAlpha = 1
}

export function paintSky(ctx: Ctx) {
  ctx.fillStyle = stops(ctx.createLinearGradient(0, 0, 0, GY), { 0: '#0b0620', 0.55: '#22104a', 1: '#54265f' })
  ctx.fillRect(0, 0, W, H)
}

export function paintLand(ctx: Ctx) {
  paintMoon(ctx, 650, 90)
  paintRidge(ctx, ridge(20, 110, 1), upright(ctx, GY - 110, GY, '#3a1f5c', '#2a1446'))
  paintRidge(ctx, ridge(14, 70, 4), upright(ctx, GY - 70, GY, '#26123f', '#180a2b'))
  ctx.fillStyle = upright(ctx, GY, H, '#5a3a22', '#2c1a0e')
  ctx.fillRect(0, GY, W, H - GY)
  for (let i = 0; i < 130; i++) {
    ctx.fillStyle = i % 2 ? 'rgba(0,0,0,0.2)' : 'rgba(255,200,140,0.12)'
    ctx.fillRect(W * hash(i), GY + 5 + 33 * hash(i + 200), 2 + 7 * hash(i + 400), 1.5)
  }
  ctx.fillStyle = '#f0b445'
  ctx.fillRect(0, GY - 1, W, 3)
}

function paintMoon(ctx: Ctx, x: number, y: number) {
  ctx.globalAlpha = 0.6
  glow(ctx, x, y, 80, '#cfc3f5')
  ctx.globalAlpha = 1
  disc(ctx, x, y, 30, stops(ctx.createRadialGradient(x - 10, y - 10, 4, x, y, 30), { 0: '#fffdf2', 1: '#cdc6e6' }))
  ctx.fillStyle = 'rgba(120,110,160,0.22)'
  for (const [dx, dy, r] of [
    [-9, -6, 6],
    [8, 9, 8],
    [11, -10, 4],
    [-8, 13, 4],
  ])
    disc(ctx, x + dx, y + dy, r)
}

/** Heights of a mountain range, from the left edge to the right. */
function ridge(n: number, amp: number, seed: number): number[] {
  return Array.from(
    { length: n + 1 },
    (_, i) => amp * (0.5 + 0.3 * Math.sin(0.9 * i + seed) + 0.2 * Math.sin(2.3 * i + 3 * seed)),
  )
}

function paintRidge(ctx: Ctx, heights: number[], paint: CanvasGradient) {
  ctx.fillStyle = paint
  ctx.beginPath()
  ctx.moveTo(0, GY)
  heights.forEach((height, i) => void ctx.lineTo((i * W) / (heights.length - 1), GY - height))
  ctx.lineTo(W, GY)
  ctx.fill()
}

// Cities

/** Left edges of the five towers. */
const TOWERS = [-24, -13, -2, 8, 19]
const towerHeight = (city: number, tower: number) => Math.round(18 + 20 * hash(7 * city + tower + 3))

export function drawCity(ctx: Ctx, { x, alive, win }: City, i: number, t: number) {
  if (!alive) return drawRuin(ctx, x, i, t)
  stamp(ctx, `towers ${i}`, 80, 100, own => paintTowers(own, i), x, GY)
  ctx.fillStyle = '#ffe08a'
  ctx.beginPath()
  win.forEach((lit, n) => {
    const tower = Math.floor(n / 6)
    const top = GY - towerHeight(i, tower)
    if (lit) ctx.rect(x + TOWERS[tower] + 2 + 4 * (n % 2), top + 4 + 5 * (Math.floor(n / 2) % 3), 2, 3)
  })
  ctx.fill()
  if (t % 1 < 0.5) return
  const highest = TOWERS.reduce((best, _, n) => (towerHeight(i, n) > towerHeight(i, best) ? n : best), 0)
  const top = GY - towerHeight(i, highest) - 6
  glow(ctx, x + TOWERS[highest] + 5, top, 7, '#ff4757')
  disc(ctx, x + TOWERS[highest] + 5, top, 1.5, '#ff6b6b')
}

function paintTowers(ctx: Ctx, city: number) {
  TOWERS.forEach((left, n) => {
    const height = towerHeight(city, n)
    const color = ['#4b5f9e', '#5d4f98', '#3f6f9c'][(city + n) % 3]
    ctx.fillStyle = upright(ctx, -height, 0, shade(color, 25), shade(color, -35))
    ctx.fillRect(left, -height, 10, height)
    ctx.fillStyle = 'rgba(255,255,255,0.35)'
    ctx.fillRect(left, -height, 10, 1)
    ctx.fillStyle = 'rgba(0,0,0,0.22)'
    ctx.fillRect(left + 8.5, -height, 1.5, height)
    ctx.fillStyle = shade(color, 10)
    ctx.fillRect(left + 4.5, -height - 5, 1, 5)
  })
}

function drawRuin(ctx: Ctx, x: number, i: number, t: number) {
  for (let n = 0; n < 5; n++) {
    const rise = (0.22 * t + n / 5 + hash(i)) % 1
    ctx.globalAlpha = 0.8 * (1 - rise) * Math.min(1, 6 * rise)
    glow(ctx, x - 8 + 22 * rise + 5 * Math.sin(5 * rise + n), GY - 8 - 62 * rise, 8 + 16 * rise, '#a5a2b0')
  }
  ctx.globalAlpha = 0.5 + 0.2 * Math.sin(3 * t + i)
  glow(ctx, x, GY - 3, 20, '#ff7a3c')
  ctx.globalAlpha = 1
  stamp(ctx, 'rubble', 70, 40, paintRubble, x, GY)
}

function paintRubble(ctx: Ctx) {
  ctx.fillStyle = '#4a4358'
  polygon(ctx, -27, 0, -23, -6, -17, -4, -13, -11, -8, -9, -4, -5, 3, -7, 7, -13, 10, -6, 17, -8, 22, -3, 29, 0)
  ctx.fillStyle = '#7a7088'
  for (let i = 0; i < 9; i++) ctx.fillRect(-22 + 5.2 * i, -2 - 4 * hash(i), 4, 2)
}

// Batteries

/** Where the barrel turns, above the ground. */
const PIVOT = 24

export function drawBattery(env: Env, { x, alive, ammo }: Base, letter: string, cross: Point) {
  const { ctx } = env
  if (alive) {
    const angle = Math.atan2(cross.y - (GY - PIVOT), cross.x - x)
    ctx.save()
    ctx.translate(x, GY - PIVOT)
    ctx.rotate(angle)
    ctx.fillStyle = '#ffe9a8'
    ctx.fillRect(0, -3, 14, 6)
    ctx.fillStyle = '#8a5d12'
    ctx.fillRect(11, -3.5, 3, 7)
    ctx.restore()
  }
  stamp(ctx, `mound ${alive}`, 90, 80, own => paintMound(own, alive), x, GY)
  env.text(letter, x, GY - 10, 14, alive ? '#4a2c05' : '#8a6a52')
  ctx.fillStyle = ammo <= 3 ? '#ff7675' : '#74b9ff'
  for (let i = 0; i < ammo; i++) {
    // Rows of 4, 3, 2 and 1; the last one goes on to the right.
    const row = i < 4 ? 0 : i < 7 ? 1 : i < 9 ? 2 : 3
    const column = i - [0, 4, 7, 9][row]
    ctx.fillRect(x - 13 + 3.5 * row + 7 * column, GY + 7 + 7 * row, 5, 5)
  }
}

function paintMound(ctx: Ctx, alive: boolean) {
  ctx.fillStyle = alive ? upright(ctx, -24, 0, '#ffd45e', '#b9791c') : upright(ctx, -24, 0, '#4a3122', '#2e1c11')
  polygon(ctx, -36, 0, -16, -24, 16, -24, 36, 0)
  ctx.fillStyle = alive ? 'rgba(255,255,255,0.6)' : 'rgba(255,255,255,0.1)'
  ctx.fillRect(-16, -24, 32, 1.5)
  if (!alive) return
  disc(ctx, 0, -24, 5, '#ffe9a8')
}
