/*
 * Paints the landscape and the mounds. Sky and field are whole pictures that get pasted, while
 * sun, tufts and flowers move with the view's clock and the clouds with their own positions. A
 * mound comes in two halves: drawMound goes before the item in the hole and drawLip after it, so
 * that the item seems to stand inside. Both take the hole's point as their origin and share RIM,
 * which keeps the edges together.
 */
import {
  type Ctx,
  disc,
  line,
  makeCanvas,
  once,
  oval,
  type Picture,
  painted,
  paste,
  polygon,
  upright,
} from '../../../kit/basics/draw'
import { TAU } from '../../../kit/basics/number'
import { hash } from '../../../kit/basics/random'
import { glow } from '../../../kit/paint/light'
import { stamp } from '../../../kit/paint/stamp'
import type { Hole } from '../rules'
import type { Cloud, View } from './view'

const W = 800
const H = 600
const SKY = 200
const SUN = { x: 690, y: 92 }
const PETALS = ['#ff8fb1', '#fff4d6', '#ffd54a', '#c9a2ff']
/**
 * Steps taken modulo the size scatter the flowers the same way on each run: number 7 lands at x
 * 917 - 800 = 117 and y 170 + 203 = 373.
 */
const FLOWERS = Array.from({ length: 34 }, (_, i) => ({
  x: (131 * i) % W,
  y: 170 + ((89 * i) % 420),
  color: PETALS[i % 4],
}))
/**
 * The second hash needs other arguments than the first, or all tufts would lie on one slanting
 * line.
 */
const TUFTS = Array.from({ length: 70 }, (_, i) => ({ x: W * hash(i), y: 185 + 410 * hash(i + 200) }))

/** The sky of a plain afternoon, and of a frenzy. */
const skies = once(() => [paintSky('#4fb4ee', '#d3f1ff'), paintSky('#ff7a3d', '#ffe08a')])

function paintSky(top: string, bottom: string): Picture {
  return makeCanvas(W, SKY, ctx => {
    ctx.fillStyle = upright(ctx, 0, SKY, top, bottom)
    ctx.fillRect(0, 0, W, SKY)
  })
}

/**
 * The hills go from far to near. The nearest has its edge between 159 and 169, above the sky's
 * lower end at 200, so no gap opens between the two pictures.
 */
const field = painted(W, H, ctx => {
  hill(ctx, 138, 12, 0.011, 0.4, '#9bd08a')
  hill(ctx, 150, 9, 0.016, 2.6, '#7cc163')
  hill(ctx, 164, 5, 0.009, 1, upright(ctx, 160, H, '#71bd4a', '#3f8f35'))
  // Mown stripes, narrower the farther away.
  ctx.fillStyle = 'rgba(255,255,220,0.07)'
  // Stripe and gap are equally wide, and y moves on before h grows: the first stripe covers 190 to
  // 204, the next starts at 218 and is 18.2 high.
  for (let y = 190, h = 14; y < H; y += 2 * h, h *= 1.3) ctx.fillRect(0, y, W, h)
  ctx.strokeStyle = 'rgba(25,80,30,0.25)'
  ctx.lineWidth = 1.5
  ctx.beginPath()
  for (let i = 0; i < 500; i++) {
    const x = W * hash(i + 900)
    const y = 180 + 420 * hash(i + 1700)
    ctx.moveTo(x, y)
    // Blades grow towards the viewer, from 4.5 high at y 180 to 8 at y 600.
    ctx.lineTo(x + 3 * hash(i) - 1.5, y - 3 - y / 120)
  }
  ctx.stroke()
})

function hill(ctx: Ctx, y: number, height: number, rate: number, start: number, fill: string | CanvasGradient) {
  ctx.fillStyle = fill
  ctx.beginPath()
  ctx.moveTo(0, H)
  // W is a multiple of 8, so the last point falls exactly on the right edge.
  for (let x = 0; x <= W; x += 8) ctx.lineTo(x, y - height * Math.sin(rate * x + start))
  ctx.lineTo(W, H)
  ctx.fill()
}

export function drawScenery(ctx: Ctx, { t, golden, clouds }: View) {
  const [day, gold] = skies()
  paste(ctx, day, 0, 0)
  // The golden sky is laid over the plain one as strongly as the frenzy has built up. The fade
  // approaches 0 gradually, so the threshold spares a paste that nobody would see.
  if (golden > 0.01) {
    ctx.globalAlpha = golden
    paste(ctx, gold, 0, 0)
    ctx.globalAlpha = 1
  }
  drawSun(ctx, t)
  for (const cloud of clouds) drawCloud(ctx, cloud)
  paste(ctx, field(), 0, 0)
  drawTufts(ctx, t)
  for (const { x, y, color } of FLOWERS) {
    // The colour belongs in the name because it is painted into the stamp. Using x in the sine as
    // well keeps the flowers from swaying in step.
    stamp(ctx, `flower ${color}`, 16, 22, own => paintFlower(own, color), x + Math.sin(1.6 * t + x) * 1.2, y)
  }
}

function drawSun(ctx: Ctx, t: number) {
  glow(ctx, SUN.x, SUN.y, 90, '#fff2a8')
  ctx.save()
  ctx.translate(SUN.x, SUN.y)
  ctx.rotate(0.1 * t)
  stamp(ctx, 'sun', 100, 100, own => {
    own.fillStyle = '#ffe169'
    for (let i = 0; i < 12; i++) {
      // Twelve turns of 30 degrees bring the context back to where it began.
      own.rotate(Math.PI / 6)
      polygon(own, -5, -32, 0, -46, 5, -32)
    }
    disc(own, 0, 0, 27, '#ffd23f')
    disc(own, 0, 0, 21, '#ffe889')
  })
  ctx.restore()
}

function drawCloud(ctx: Ctx, { x, y, size }: Cloud) {
  ctx.save()
  ctx.translate(x, y)
  ctx.scale(size, size)
  stamp(ctx, 'cloud', 140, 70, own => {
    const puffs = [
      [-38, 8, 18],
      [-14, -6, 24],
      [16, -2, 22],
      [40, 9, 16],
    ]
    own.fillStyle = 'rgba(150,190,220,0.55)'
    // The bluish puffs lie 5 lower and go first, so the white ones leave just a shaded lower edge.
    for (const [px, py, r] of puffs) disc(own, px, py + 5, r)
    own.fillStyle = 'rgba(255,255,255,0.95)'
    for (const [px, py, r] of puffs) disc(own, px, py, r)
  })
  ctx.restore()
}

function drawTufts(ctx: Ctx, t: number) {
  ctx.strokeStyle = '#a9de6d'
  ctx.lineWidth = 2
  ctx.beginPath()
  for (const { x, y } of TUFTS) {
    // Only the tips move by this amount, the roots stay; the small share of x makes the sway run
    // across the field like a wave.
    const lean = 2.5 * Math.sin(1.8 * t + 0.02 * x)
    for (const blade of [-4, 0, 4]) {
      ctx.moveTo(x + blade / 2, y)
      ctx.lineTo(x + blade + lean, y - 10 + Math.abs(blade) / 2)
    }
  }
  ctx.stroke()
}

function paintFlower(ctx: Ctx, color: string) {
  line(ctx, '#2f7a30', 2, 0, 10, 0, -3)
  ctx.fillStyle = color
  for (let i = 0; i < 5; i++) {
    const angle = (TAU * i) / 5
    disc(ctx, 4 * Math.sin(angle), -4 - 4 * Math.cos(angle), 2.9)
  }
  // The yellow flower gets a brown heart, since the usual one would hardly stand out from its
  // petals.
  disc(ctx, 0, -4, 2.4, color === '#ffd54a' ? '#b86a1a' : '#ffc23a')
}

// Mounds. The lowest point of the hole's rim is at y 0: there the ground cuts off whatever stands in the hole.

const RIM = { y: -13, rx: 62, ry: 13 }

function soil(ctx: Ctx, from: string, to: string) {
  ctx.fillStyle = upright(ctx, -30, 36, from, to)
  ctx.beginPath()
  ctx.moveTo(-88, 26)
  ctx.bezierCurveTo(-84, -6, -74, -30, 0, -30)
  ctx.bezierCurveTo(74, -30, 84, -6, 88, 26)
  ctx.bezierCurveTo(60, 40, -60, 40, -88, 26)
  ctx.fill()
}

export function drawMound(ctx: Ctx, { x, y }: Hole) {
  const paint = (own: Ctx) => {
    oval(own, 0, 27, 96, 14, 'rgba(20,60,20,0.3)')
    soil(own, '#a8713f', '#6f431f')
    oval(own, 0, RIM.y, RIM.rx, RIM.ry, upright(own, RIM.y - RIM.ry, 0, '#1d0f08', '#3a2113'))
  }
  stamp(ctx, 'mound', 200, 100, paint, x, y)
}

/** The part of the mound in front of the hole, with its key. */
export function drawLip(ctx: Ctx, { x, y, key }: Hole) {
  const paint = (own: Ctx) => {
    own.save()
    own.beginPath()
    own.rect(-100, RIM.y, 200, 70)
    own.ellipse(0, RIM.y, RIM.rx, RIM.ry, 0, 0, Math.PI)
    // The lower half of the hole lies inside both shapes, so the even-odd rule leaves it out and
    // the item shows through. Towards the sides the rim rises to -13, and there the soil covers
    // the item's straight cut.
    own.clip('evenodd')
    soil(own, '#b87f49', '#774a24')
    for (let i = 0; i < 16; i++) {
      disc(own, 150 * hash(i) - 75, 6 + 22 * hash(i + 50), 1.5 + 2 * hash(i + 90), i % 2 ? '#8d5a2e' : '#c99660')
    }
    own.restore()
    own.strokeStyle = '#d6a168'
    own.lineWidth = 3
    own.beginPath()
    own.ellipse(0, RIM.y, RIM.rx + 1, RIM.ry + 1, 0, 0.05, Math.PI - 0.05)
    own.stroke()
    own.font = 'bold 14px system-ui, sans-serif'
    own.fillStyle = 'rgba(255,240,215,0.6)'
    own.fillText(key, 58, 24)
  }
  // The key's letter is part of the picture, so each hole needs a stamp of its own.
  stamp(ctx, `lip ${key}`, 200, 100, paint, x, y)
}
