/** The land that scrolls by. */
import type { Env } from '../../../contract'
import { at, type Ctx, disc, fillBox, line, painted, paste, polygon, stops } from '../../../kit/basics/draw'
import type { Point } from '../../../kit/basics/geometry'
import { TAU, wrap } from '../../../kit/basics/number'
import { hash } from '../../../kit/basics/random'
import { glow } from '../../../kit/paint/light'
import { stamp } from '../../../kit/paint/stamp'
import { PY } from '../rules'
import { H, LANE, LANES, RL, RW } from '../traffic'

const W = 800
/** Scenery repeats after this many pixels, and comes in this far above the canvas. */
const LOOP = 800
const ABOVE = LOOP - H - 40

export type Stage = { name: string; grass: [string, string]; night: number; olive?: true }
export const STAGES: Stage[] = [
  { name: 'Morning Run', grass: ['#2e8b57', '#267a4b'], night: 0 },
  { name: 'Golden Hour', grass: ['#6b8e23', '#5a7a1d'], night: 0.25 },
  { name: 'Neon Night', grass: ['#123524', '#0e2a1c'], night: 0.75 },
  { name: 'Desert Dawn', grass: ['#c2a26b', '#b08f58'], night: 0.1, olive: true },
  { name: 'Midnight Express', grass: ['#0b2016', '#081a11'], night: 0.9 },
]

export type Scenery = Point & { size: number; rock: boolean }

/** Trees and rocks, left and right in turns. */
export const makeScenery = ({ rand }: Env): Scenery[] =>
  Array.from({ length: 16 }, (_, i) => ({
    x: i % 2 ? rand(620, 780) : rand(20, 180),
    y: 50 * i,
    size: rand(0.7, 1.3),
    rock: rand(0, 1) < 0.3,
  }))

/** Where something that stood at `y` has scrolled to. */
const scrolled = (y: number, dist: number) => wrap(y + dist, LOOP) - ABOVE

export function drawLand(ctx: Ctx, stage: Stage, dist: number, scenery: Scenery[]) {
  const [grass, stripe] = stage.grass
  ctx.fillStyle = grass
  ctx.fillRect(0, 0, W, H)
  ctx.fillStyle = stripe
  for (let y = (dist % 80) - 80; y < H; y += 80) ctx.fillRect(0, y, W, 40)
  paste(ctx, asphalt(), RL - 16, (dist % 80) - 80)
  for (const { x, y, size, rock } of scenery) {
    ctx.save()
    ctx.translate(x, scrolled(y, dist))
    ctx.scale(size, size)
    if (rock) stamp(ctx, 'rock', 50, 46, paintRock)
    else stamp(ctx, `tree ${!!stage.olive}`, 74, 74, own => paintTree(own, !!stage.olive))
    ctx.restore()
  }
}

/** Asphalt with lane lines, shoulders and kerbs; it repeats every 80 pixels. */
const asphalt = painted(RW + 32, H + 80, ctx => {
  ctx.fillStyle = '#8b9099'
  ctx.fillRect(0, 0, RW + 32, H + 80)
  ctx.fillStyle = stops(ctx.createLinearGradient(16, 0, RW + 16, 0), { 0: '#33363e', 0.5: '#434750', 1: '#33363e' })
  ctx.fillRect(16, 0, RW, H + 80)
  for (let i = 0; i < 260; i++) {
    ctx.fillStyle = i % 2 ? 'rgba(255,255,255,0.05)' : 'rgba(0,0,0,0.13)'
    for (let y = 80 * hash(i); y < H + 80; y += 80) ctx.fillRect(16 + RW * hash(i + 400), y, 2, 2)
  }
  for (let y = 0; y < H + 80; y += 40) {
    ctx.fillStyle = y % 80 ? '#f4f4f4' : '#e74c3c'
    ctx.fillRect(8, y, 8, 40)
    ctx.fillRect(RW + 16, y, 8, 40)
  }
  ctx.fillStyle = 'rgba(255,255,255,0.75)'
  for (let lane = 1; lane < LANES; lane++) {
    for (let y = 10; y < H + 80; y += 80) ctx.fillRect(14 + lane * LANE, y, 4, 42)
  }
})

function paintTree(ctx: Ctx, olive: boolean) {
  disc(ctx, 6, 8, 24, 'rgba(0,0,0,0.28)')
  const [dark, mid, light] = olive ? ['#5d6426', '#7f8a38', '#a9b25c'] : ['#14532d', '#1f7a43', '#46a866']
  const crown = [
    [dark, 0, 25, 5],
    [mid, -2, 18, 6],
    [light, -6, 9, 6],
  ] as const
  for (const [color, shift, r, lobes] of crown) {
    disc(ctx, shift, shift, 0.8 * r, color)
    for (let i = 0; i < lobes; i++) {
      const angle = (i * TAU) / lobes + r
      disc(ctx, shift + 0.62 * r * Math.cos(angle), shift + 0.62 * r * Math.sin(angle), 0.45 * r)
    }
  }
}

function paintRock(ctx: Ctx) {
  const outline = [-16, 6, -12, -9, 0, -14, 13, -8, 17, 5, 7, 13, -9, 13]
  at(ctx, { x: 4, y: 5 }, () => polygon(ctx, 'rgba(0,0,0,0.28)', ...outline))
  polygon(ctx, '#7c828c', ...outline)
  polygon(ctx, '#a7adb6', -12, -9, 0, -14, 13, -8, 3, -2, -8, 0)
}

/** On both sides, arms over the shoulder. */
export function drawLamps(ctx: Ctx, dist: number, lit: boolean) {
  for (let i = 0; i < 5; i++) {
    const y = scrolled(160 * i, dist)
    for (const side of [-1, 1]) {
      const foot = side < 0 ? RL - 22 : RL + RW + 22
      const head = foot - 26 * side
      line(ctx, '#5b616c', 4, foot, y, head, y)
      disc(ctx, foot, y, 5, '#3a3f48')
      if (lit) glow(ctx, head, y, 70, '#ffd98a')
      fillBox(ctx, head - 8, y - 4, 16, 8, 4, lit ? '#fff6d8' : '#c9ced6')
    }
  }
}

const DARK = { w: 1160, x: 580, y: PY - 120 }

/** The dark at its deepest, clear where the headlights fall. */
const darkness = painted(DARK.w, H, ctx => {
  ctx.fillStyle = stops(ctx.createRadialGradient(DARK.x, DARK.y, 60, DARK.x, DARK.y, 420), {
    0: 'rgba(5,8,30,0.15)',
    1: 'rgba(5,8,30,0.6)',
  })
  ctx.fillRect(0, 0, DARK.w, H)
})

export function drawNight(ctx: Ctx, night: number, x: number) {
  if (!night) return
  ctx.globalAlpha = night
  paste(ctx, darkness(), x - DARK.x, 0)
  ctx.globalAlpha = 1
}
