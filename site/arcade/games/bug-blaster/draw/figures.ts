/** Who lives in the mushroom patch. Bodies are painted once; legs, feelers and eyes move. */
import { type Ctx, disc, fillBox, oval, ring, stops, stroke, upright } from '../../../kit/basics/draw'
import type { Point } from '../../../kit/basics/geometry'
import { TAU } from '../../../kit/basics/number'
import { glowFill, stamp } from '../../../kit/paint/stamp'
import type { Chain, Flea, Ship, Spider } from '../rules'

/** A gradient that makes a disc of that radius around (0, 0) a ball lit from the upper left. */
function ball(ctx: Ctx, r: number, light: string, dark: string) {
  return stops(ctx.createRadialGradient(-0.35 * r, -0.4 * r, 1, 0, 0, r), { 0: light, 1: dark })
}

/** A mushroom around (0, 0). `hue` is the colour of this wave; a golden one has its own. */
export function drawCap(ctx: Ctx, hp: number, gold: boolean, hue: number) {
  stamp(ctx, `shroom ${hp} ${gold || hue}`, 30, 30, own => paintShroom(own, hp, gold, hue))
}

function paintShroom(ctx: Ctx, hp: number, gold: boolean, hue: number) {
  const r = 9.5 * (0.45 + 0.14 * hp)
  oval(ctx, 0, 9, 0.8 * r, 2, 'rgba(0,0,0,0.35)')
  fillBox(ctx, -0.32 * r, -1, 0.64 * r, 10, 2.5, upright(ctx, 0, 9, '#fff4df', '#b9a184'))
  ctx.beginPath()
  ctx.arc(0, 1.5, r, Math.PI, 0)
  ctx.quadraticCurveTo(0, 1.5 + 0.35 * r, -r, 1.5)
  const [light, dark] = gold ? ['#fff6c2', '#e1a800'] : [`hsl(${hue},90%,72%)`, `hsl(${hue},70%,38%)`]
  ctx.fillStyle = upright(ctx, 1.5 - r, 3, light, dark)
  ctx.fill()
  oval(ctx, -0.4 * r, 1.5 - 0.5 * r, 0.22 * r, 0.15 * r, 'rgba(255,255,255,0.75)', -0.5)
  oval(ctx, 0.35 * r, 1.5 - 0.35 * r, 0.14 * r, 0.11 * r, ctx.fillStyle, 0.4)
}

const GREENS = [
  ['#c8ffb0', '#2f9e3f'],
  ['#a4f3a0', '#1f8a4c'],
  ['#d9ff9a', '#5a9e22'],
]

/** `spots`: where the segments are, head first. Painted from the tail, so that the head lies on top. */
export function drawChain(ctx: Ctx, chain: Chain, spots: Point[], t: number) {
  ctx.lineCap = 'round'
  ctx.strokeStyle = '#4fc46a'
  ctx.lineWidth = 2
  ctx.beginPath()
  for (const [i, { x, y }] of spots.entries()) {
    const swing = 3 * Math.sin(22 * t + 1.4 * i)
    for (const side of [-1, 1]) {
      ctx.moveTo(x, y + 6 * side)
      ctx.lineTo(x + swing * side, y + 12.5 * side)
    }
  }
  ctx.stroke()
  for (let i = spots.length - 1; i > 0; i--) {
    const [light, dark] = GREENS[i % 3]
    stamp(ctx, `segment ${i % 3}`, 20, 20, own => paintBall(own, 9, light, dark), spots[i].x, spots[i].y)
  }
  drawHead(ctx, spots[0], chain[0].dx, t)
}

function paintBall(ctx: Ctx, r: number, light: string, dark: string) {
  disc(ctx, 0, 0, r, ball(ctx, r, light, dark))
  oval(ctx, -0.35 * r, -0.45 * r, 0.25 * r, 0.16 * r, 'rgba(255,255,255,0.55)', -0.6)
}

function drawHead(ctx: Ctx, { x, y }: Point, dx: number, t: number) {
  ctx.strokeStyle = '#ff9ff3'
  ctx.lineWidth = 1.8
  ctx.fillStyle = '#ff9ff3'
  for (const side of [-1, 1]) {
    const tipX = x + dx * (13 + Math.sin(15 * t + side))
    const tipY = y - 11 + 3 * side
    ctx.beginPath()
    ctx.moveTo(x + 3 * dx, y - 7)
    ctx.quadraticCurveTo(x + 7 * dx, y - 13, tipX, tipY)
    ctx.stroke()
    disc(ctx, tipX, tipY, 1.8)
  }
  stamp(ctx, 'head', 24, 24, own => paintBall(own, 10, '#ff9f9f', '#b71c2c'), x, y)
  for (const side of [-1, 1]) {
    disc(ctx, x + 4 * dx, y + 3.8 * side - 0.5, 3.2, '#fff')
    disc(ctx, x + 5.2 * dx, y + 3.8 * side - 0.5, 1.6, '#1a0a10')
  }
}

export function drawSpider(ctx: Ctx, { x, y }: Spider, t: number) {
  ctx.strokeStyle = '#d35400'
  ctx.lineWidth = 2.2
  ctx.lineCap = ctx.lineJoin = 'round'
  ctx.beginPath()
  for (const side of [-1, 1]) {
    for (let i = 0; i < 3; i++) {
      const lift = 3 * Math.sin(20 * t + 2.1 * i + side)
      ctx.moveTo(x + 6 * side, y + 3 * (i - 1))
      ctx.lineTo(x + 14 * side, y - 9 + 5 * i + lift)
      ctx.lineTo(x + 19 * side, y + 1 + 5 * i + lift)
    }
  }
  ctx.stroke()
  stamp(ctx, 'spider', 46, 40, paintSpider, x, y)
}

function paintSpider(ctx: Ctx) {
  ctx.beginPath()
  ctx.ellipse(0, 0, 11, 8, 0, 0, TAU)
  glowFill(ctx, upright(ctx, -8, 8, '#ffc27a', '#c0560a'), '#ff9f43', 4)
  ctx.strokeStyle = 'rgba(90,30,0,0.5)'
  ctx.lineWidth = 1.5
  ctx.beginPath()
  ctx.moveTo(-4, -6.5)
  ctx.quadraticCurveTo(0, -3.5, 4, -6.5)
  ctx.stroke()
  for (const side of [-1, 1]) {
    disc(ctx, 4 * side, 1, 3, '#fff')
    disc(ctx, 4 * side, 1.6, 2, '#e01020')
  }
}

export function drawFlea(ctx: Ctx, { x, y }: Flea, t: number) {
  ctx.strokeStyle = '#6c5ce7'
  ctx.lineWidth = 2
  ctx.lineCap = 'round'
  ctx.beginPath()
  for (const side of [-1, 1]) {
    ctx.moveTo(x + 5 * side, y - 4)
    ctx.lineTo(x + 11 * side, y - 9 + 2 * Math.sin(30 * t + side))
    ctx.moveTo(x + 5 * side, y + 3)
    ctx.lineTo(x + 11 * side, y - 1 + 2 * Math.sin(30 * t - side))
  }
  ctx.stroke()
  stamp(ctx, 'flea', 30, 36, paintFlea, x, y)
}

function paintFlea(ctx: Ctx) {
  ctx.beginPath()
  ctx.ellipse(0, 0, 7, 10, 0, 0, TAU)
  glowFill(ctx, upright(ctx, -10, 10, '#d6d0ff', '#a29bfe'), '#a29bfe', 3)
  stroke(ctx, '#6c5ce7', 1.6)
  ctx.fillStyle = '#2a1c5e'
  for (const side of [-1, 1]) disc(ctx, 2.8 * side, 4.5, 1.6)
}

/** The tip of the gnome's gun, from its middle. */
const TIP = { x: 11, y: -14 }

/** `muzzle`: how much of the flash is left, from 1 to 0. */
export function drawGnome(ctx: Ctx, { x, y, shield }: Ship, powered: boolean, muzzle: number, t: number) {
  stamp(ctx, `gnome ${powered}`, 40, 48, own => paintGnome(own, powered), x, y)
  if (muzzle > 0) disc(ctx, x + TIP.x, y + TIP.y - 2, 6 * muzzle, '#fff8c4')
  if (!shield) return
  ring(ctx, { x, y }, 20, `rgba(72,219,251,${0.6 + 0.3 * Math.sin(8 * t)})`, 2.5)
}

function paintGnome(ctx: Ctx, powered: boolean) {
  fillBox(ctx, -7, 8, 6, 4, 2, '#4a2c17')
  fillBox(ctx, 1, 8, 6, 4, 2)
  fillBox(ctx, -7.5, -1, 15, 10.5, 4, upright(ctx, 0, 10, '#4f9dff', '#1d4f9e'))
  ctx.fillStyle = '#3a2416'
  ctx.fillRect(-7.5, 5, 15, 2)
  disc(ctx, 0, -4, 5.2, '#ffc9a0')
  ctx.fillStyle = '#f6f6f6'
  ctx.beginPath()
  ctx.moveTo(-5.5, -4)
  ctx.quadraticCurveTo(-5, 5, 0, 6.5)
  ctx.quadraticCurveTo(5, 5, 5.5, -4)
  ctx.quadraticCurveTo(0, -0.5, -5.5, -4)
  ctx.fill()
  disc(ctx, 0, -2.6, 1.7, '#ff9f80')
  ctx.fillStyle = '#2b1a12'
  for (const side of [-1, 1]) disc(ctx, 2.4 * side, -4.9, 0.9)
  ctx.beginPath()
  ctx.moveTo(-7, -6.5)
  ctx.quadraticCurveTo(-3, -12, -1, -21)
  ctx.quadraticCurveTo(3.5, -13, 7, -6.5)
  ctx.quadraticCurveTo(0, -9, -7, -6.5)
  glowFill(ctx, upright(ctx, -21, -6, '#ff8a80', '#c81e2e'), '#ff4757', 2)
  disc(ctx, 8.5, 2, 2.2, '#ffc9a0')
  fillBox(ctx, TIP.x - 2, TIP.y, 4, 16, 1.5, powered ? '#ffd32a' : '#bdc3c7')
  ctx.fillStyle = 'rgba(0,0,0,0.35)'
  ctx.fillRect(TIP.x - 2, TIP.y + 9, 4, 2)
}
