import type { Env } from '../../../contract'
import { type Ctx, disc, fillBox, line, oval, polygon, stops, stroke, upright } from '../../../kit/basics/draw'
import { TAU } from '../../../kit/basics/number'
import { hash } from '../../../kit/basics/random'
import { glow } from '../../../kit/paint/light'
import { stamp } from '../../../kit/paint/stamp'
import type { Kart } from '../karts'
import type { Race, Rocket } from '../race'
import { drawHud } from './hud'
import { drawGround, drawTrees } from './track'
import { onScreen, type View } from './view'

export function drawRace(ctx: Ctx, race: Race, view: View, env: Env) {
  const { x: dx, y: dy } = onScreen(view, env, { x: 0, y: 0 })
  drawGround(ctx, view.ground, dx, dy)
  drawTrees(ctx, view.trees, race.trackI, dx, dy)
  ctx.save()
  ctx.translate(dx, dy)
  for (const { x, y } of race.spills) drawSpill(ctx, x, y)
  for (const { x, y, t } of race.boxes) if (t <= 0) drawBox(env, x, y, view.t)
  for (const { x, y, life, full, size, col } of view.sparks) {
    ctx.globalAlpha = life / full
    disc(ctx, x, y, size * (1.2 - 0.6 * (life / full)), col)
  }
  ctx.globalAlpha = 1
  for (const kart of [...race.karts].sort((a, b) => a.y - b.y)) drawKart(ctx, kart, view.t)
  for (const rocket of race.rockets) drawRocket(ctx, rocket, view.t)
  for (const { x, y, name, ai } of race.karts) {
    if (!ai) continue
    env.text(name, x + 1, y - 23, 12, 'rgba(0,0,0,0.7)')
    env.text(name, x, y - 24, 12, '#fff')
  }
  ctx.restore()
  drawHud(env, race, view)
}

function drawSpill(ctx: Ctx, x: number, y: number) {
  const paint = (own: Ctx) => {
    own.fillStyle = 'rgba(14,10,22,0.9)'
    own.beginPath()
    own.ellipse(0, 0, 20, 14, 0, 0, TAU)
    own.ellipse(14, 9, 7, 5, 0, 0, TAU)
    own.ellipse(-17, -7, 6, 4, 0, 0, TAU)
    own.fill()
    own.lineWidth = 3
    for (const [r, color] of [
      [13, 'rgba(176,92,255,0.65)'],
      [8, 'rgba(120,160,255,0.5)'],
    ] as const) {
      own.strokeStyle = color
      own.beginPath()
      own.ellipse(-2, -1, r, 0.6 * r, -0.2, 2.7, 5.4)
      own.stroke()
    }
  }
  stamp(ctx, 'spill', 52, 40, paint, x, y)
}

/** Turns, while its question mark stays upright. */
function drawBox({ ctx, text }: Env, x: number, y: number, t: number) {
  ctx.save()
  ctx.translate(x, y)
  glow(ctx, 0, 0, 26 + 2 * Math.sin(4 * t), '#ff8ff0')
  ctx.rotate(1.5 * t)
  stamp(ctx, 'box', 32, 32, own => {
    own.fillStyle = stops(own.createLinearGradient(-13, -13, 13, 13), { 0: '#ff7bd5', 0.5: '#ffd84f', 1: '#5ab8ff' })
    fillBox(own, -13, -13, 26, 26, 6)
    stroke(own, 'rgba(255,255,255,0.85)', 2)
  })
  ctx.restore()
  text('?', x, y + 1, 19, '#fff')
}

function drawKart(ctx: Ctx, kart: Kart, t: number) {
  const { x, y, a, drift, boost, name, col } = kart
  ctx.save()
  ctx.translate(x, y)
  oval(ctx, 3, 5, 18, 14, 'rgba(0,0,0,0.3)')
  ctx.rotate(a + 0.25 * drift)
  if (boost > 0) {
    for (const [width, length, color] of [
      [6, 20 + 12 * hash(Math.floor(40 * t)), '#ff7b1a'],
      [3, 12, '#fff0a0'],
    ] as const) {
      ctx.fillStyle = color
      ctx.beginPath()
      ctx.moveTo(-16, -width)
      ctx.quadraticCurveTo(-16 - 1.6 * length, 0, -16, width)
      ctx.fill()
    }
  }
  stamp(ctx, `kart ${name}`, 48, 36, own => paintKart(own, col))
  ctx.restore()
}

/** Drives to the right. */
function paintKart(ctx: Ctx, [light, dark]: Kart['col']) {
  ctx.fillStyle = '#17181d'
  for (const side of [-1, 1]) {
    fillBox(ctx, -17, 11 * side - 4, 12, 8, 2.5)
    fillBox(ctx, 7, 10 * side - 3, 9, 6, 2)
  }
  ctx.fillStyle = '#8d939e'
  for (const side of [-1, 1]) ctx.fillRect(-13, 11 * side - 1, 4, 2)
  ctx.fillStyle = upright(ctx, -11, 11, light, dark)
  ctx.beginPath()
  ctx.moveTo(20, -2.5)
  ctx.quadraticCurveTo(21.5, 0, 20, 2.5)
  ctx.lineTo(6, 7.5)
  ctx.lineTo(-13, 10)
  ctx.quadraticCurveTo(-17, 9, -17, 5)
  ctx.lineTo(-17, -5)
  ctx.quadraticCurveTo(-17, -9, -13, -10)
  ctx.lineTo(6, -7.5)
  ctx.closePath()
  ctx.fill()
  stroke(ctx, 'rgba(0,0,0,0.35)', 1)
  polygon(ctx, 'rgba(255,255,255,0.75)', 18, -1.6, 5, -2.6, 5, 2.6, 18, 1.6)
  fillBox(ctx, -20, -11, 4.5, 22, 1.5, dark)
  disc(ctx, -3, 0.8, 8, 'rgba(0,0,0,0.4)')
  disc(ctx, -3, 0, 7, '#fff')
  oval(ctx, -0.6, 0, 2.4, 5, '#20232c')
  line(ctx, light, 2, -9, 0, -4.5, 0)
}

function drawRocket(ctx: Ctx, { x, y, a }: Rocket, t: number) {
  ctx.save()
  ctx.translate(x, y)
  ctx.rotate(a)
  polygon(ctx, '#ffb03b', -10, -3, -18 - 8 * hash(Math.floor(40 * t)), 0, -10, 3)
  stamp(ctx, 'rocket', 32, 22, own => {
    polygon(own, '#b3202f', -10, -9, -2, -3, -2, 3, -10, 9)
    fillBox(own, -11, -4, 19, 8, 2, '#c3c9d4')
    own.fillStyle = 'rgba(255,255,255,0.6)'
    own.fillRect(-9, -3, 15, 2)
    own.fillStyle = '#ff3b4c'
    own.beginPath()
    own.moveTo(7, -4)
    own.quadraticCurveTo(15, -2, 15, 0)
    own.quadraticCurveTo(15, 2, 7, 4)
    own.fill()
  })
  ctx.restore()
}
