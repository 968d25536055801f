import { type Ctx, disc, makeCanvas, mix, type Picture, paste, upright } from '../../../kit/basics/draw'
import { TAU } from '../../../kit/basics/number'
import { glow } from '../../../kit/paint/light'
import { stamp } from '../../../kit/paint/stamp'
import { BASE_Y, BH, H, W } from '../rules'
import type { Building, View } from './view'

/** Where the ground begins. */
const GROUND = BASE_Y + BH
const CITY_H = 190
const CITY = '#2c2247'
/** From top to bottom: over the city at dusk, and in space. */
const DUSK = ['#1d2354', '#8a4a86', '#ffab73']
const SPACE = ['#02030a', '#0a0c26', '#241a4a']

export function makeScenery(buildings: Building[]) {
  const city = paintCity(buildings)
  return (ctx: Ctx, view: View) => {
    const { cam } = view
    drawSky(ctx, Math.min(1, cam / 3000))
    drawStars(ctx, view)
    drawMoon(ctx, 110 + 0.1 * cam)
    for (const { x, y, size } of view.clouds) drawCloud(ctx, x, y + 0.6 * cam, size)
    const top = GROUND - CITY_H + 0.35 * cam
    if (top >= H) return
    paste(ctx, city, 0, top)
    // The ground sinks faster than the city behind it.
    ctx.fillStyle = CITY
    ctx.fillRect(0, top + CITY_H, W, H)
  }
}

function drawSky(ctx: Ctx, share: number) {
  const sky = ctx.createLinearGradient(0, 0, 0, H)
  DUSK.forEach((dusk, i) => {
    sky.addColorStop(i / 2, mix(dusk, SPACE[i], share))
  })
  ctx.fillStyle = sky
  ctx.fillRect(0, 0, W, H)
}

function drawStars(ctx: Ctx, { stars, cam, t }: View) {
  ctx.fillStyle = '#fff'
  for (const { x, y, size } of stars) {
    const at = y + 0.5 * cam
    if (at < 0 || at > H) continue
    ctx.globalAlpha = 0.6 + 0.4 * Math.sin(2.5 * t + x)
    ctx.fillRect(x, at, size + 0.6, size + 0.6)
  }
  ctx.globalAlpha = 1
}

function drawMoon(ctx: Ctx, y: number) {
  if (y > H + 80) return
  glow(ctx, 665, y, 95, '#ffe9c9')
  stamp(ctx, 'moon', 80, 80, paintMoon, 665, y)
}

function paintMoon(ctx: Ctx) {
  disc(ctx, 0, 0, 34, '#fff3dc')
  ctx.fillStyle = 'rgba(205,170,150,0.4)'
  for (const [x, y, r] of [
    [-12, -8, 8],
    [9, 10, 10],
    [14, -14, 5],
    [-10, 17, 5],
  ]) {
    disc(ctx, x, y, r)
  }
}

function drawCloud(ctx: Ctx, x: number, y: number, size: number) {
  if (y < -60 || y > H + 60) return
  ctx.save()
  ctx.translate(x, y)
  ctx.scale(size, size)
  stamp(ctx, 'cloud', 180, 80, own => {
    own.fillStyle = upright(own, -30, 30, '#ffd9d0', '#b58ac0')
    own.globalAlpha = 0.6
    own.beginPath()
    for (const [px, py, r] of [
      [-52, 10, 17],
      [-22, -3, 25],
      [14, -6, 28],
      [50, 9, 18],
    ]) {
      own.moveTo(px, py)
      own.arc(px, py, r, 0, TAU)
    }
    own.fill()
  })
  ctx.restore()
}

function paintCity(buildings: Building[]): Picture {
  return makeCanvas(W, CITY_H, ctx => {
    ctx.translate(0, CITY_H)
    buildings.forEach(({ x, y, w, h, lit }, i) => {
      ctx.fillStyle = upright(ctx, -CITY_H, 0, i % 2 ? '#5a3d70' : '#4b3566', CITY)
      ctx.fillRect(x, y, w, h)
      ctx.fillStyle = '#ffd68a'
      ctx.globalAlpha = 0.75
      for (const pane of lit) ctx.fillRect(x + pane.x, y + pane.y, 3.5, 5)
      ctx.globalAlpha = 1
    })
  })
}

/** In the tower's coordinates. */
export function drawGround(ctx: Ctx) {
  stamp(ctx, 'ground', W + 40, 80, paintGround, W / 2, GROUND + 40)
}

function paintGround(ctx: Ctx) {
  ctx.translate(-W / 2 - 20, -40)
  ctx.fillStyle = upright(ctx, 0, 80, '#3d4a5c', '#1b2230')
  ctx.fillRect(0, 0, W + 40, 80)
  ctx.fillStyle = '#78879b'
  ctx.fillRect(0, 0, W + 40, 4)
  ctx.fillStyle = 'rgba(255,214,110,0.8)'
  for (let x = 10; x < W + 40; x += 60) ctx.fillRect(x, 16, 32, 3)
}
