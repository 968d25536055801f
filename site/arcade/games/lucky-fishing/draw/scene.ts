/** The lake, the dock and the angler. */
import {
  type Ctx,
  disc,
  fillBox,
  oval,
  type Picture,
  painted,
  paste,
  polygon,
  roundLine,
  upright,
} from '../../../kit/basics/draw'
import { lerp } from '../../../kit/basics/ease'
import type { Point } from '../../../kit/basics/geometry'
import { TAU, wrap } from '../../../kit/basics/number'
import { hash } from '../../../kit/basics/random'
import { glow } from '../../../kit/paint/light'
import { stamp } from '../../../kit/paint/stamp'
import { FLIGHT, type Game, LOSS } from '../rules'
import { drawFish } from './fish'
import { bobX, DECK, fishAt, H, rodEnd, TIP, W, WATER } from './places'
import type { View } from './view'

type Light = { sky: [string, string, string]; hills: [string, string]; water: [string, string]; sun: string }

const DAY: Light = {
  sky: ['#3d9be0', '#8fd0f5', '#e3f6ff'],
  hills: ['#7dbb7f', '#4f9560'],
  water: ['#2c93b8', '#0c3f61'],
  sun: '#fff3b0',
}
const DUSK: Light = {
  sky: ['#3b2a6b', '#b0568c', '#ffab6b'],
  hills: ['#5d5f86', '#35466a'],
  water: ['#7a5a92', '#161f45'],
  sun: '#ffb066',
}

const skyOf = ({ sky }: Light) =>
  painted(W, H, ctx => {
    const fill = upright(ctx, 0, WATER, sky[0], sky[2])
    fill.addColorStop(0.55, sky[1])
    ctx.fillStyle = fill
    ctx.fillRect(0, 0, W, WATER)
  })

const landOf = ({ hills, water }: Light) =>
  painted(W, H, ctx => {
    hills.forEach((color, i) => {
      ctx.fillStyle = color
      ctx.beginPath()
      ctx.moveTo(0, WATER)
      for (let x = 0; x <= W; x += 8) {
        const crest = i ? 26 * Math.sin(0.012 * x + 2.2) + 8 * Math.sin(0.05 * x) : 38 * Math.sin(0.0075 * x)
        // Treetops along the nearer ridge.
        ctx.lineTo(x, WATER - (i ? 38 + 7 * hash(x) : 66) - crest)
      }
      ctx.lineTo(W, WATER)
      ctx.fill()
    })
    ctx.fillStyle = upright(ctx, WATER, H, water[0], water[1])
    ctx.fillRect(0, WATER, W, H - WATER)
    ctx.fillStyle = 'rgba(255,255,255,0.05)'
    for (const x of [250, 420, 640]) {
      polygon(ctx, x, WATER, x + 46, WATER, x - 40, H, x - 150, H)
    }
    ctx.fillStyle = 'rgba(6,22,34,0.55)'
    ctx.beginPath()
    ctx.moveTo(0, H)
    for (let x = 0; x <= W; x += 20) ctx.lineTo(x, H - 16 - 7 * Math.sin(0.02 * x) - 3 * hash(x))
    ctx.lineTo(W, H)
    ctx.fill()
    for (let i = 0; i < 16; i++) {
      oval(ctx, W * hash(i + 3), H - 12, 8 + 14 * hash(i), 5 + 6 * hash(i + 9))
    }
  })

const SKY = [skyOf(DAY), skyOf(DUSK)]
const LAND = [landOf(DAY), landOf(DUSK)]

/** Day fades into dusk. */
function both(ctx: Ctx, [day, dusk]: (() => Picture)[], k: number) {
  if (k < 1) paste(ctx, day(), 0, 0)
  if (k <= 0) return
  ctx.globalAlpha = k
  paste(ctx, dusk(), 0, 0)
  ctx.globalAlpha = 1
}

export function drawLake(ctx: Ctx, { t, dusk, sun: phase, ripples }: View) {
  both(ctx, SKY, dusk)
  const sun = { x: 120 + 600 * phase, y: 230 - 170 * Math.sin(Math.PI * phase) }
  const { sun: color } = dusk > 0.5 ? DUSK : DAY
  glow(ctx, sun.x, sun.y, 120, color)
  disc(ctx, sun.x, sun.y, 26, color)
  for (const [i, y] of [74, 128, 100].entries()) cloud(ctx, wrap(300 * i + (5 + 2 * i) * t, W + 200) - 100, y)
  both(ctx, LAND, dusk)

  // The sun's path on the water.
  ctx.fillStyle = color
  for (let i = 0; i < 7; i++) {
    const half = 34 - 3 * i + 9 * Math.sin(2 * t + 1.7 * i)
    ctx.globalAlpha = 0.3 - 0.035 * i
    ctx.fillRect(sun.x - half, WATER + 6 + 11 * i, 2 * half, 3)
  }
  ctx.globalAlpha = 1

  ctx.strokeStyle = 'rgba(255,255,255,0.24)'
  ctx.lineWidth = 2
  ctx.lineCap = 'round'
  ctx.beginPath()
  for (let i = 0; i < 14; i++) {
    const x = wrap(W * hash(i) + 12 * t, W + 60) - 50
    const y = WATER + 8 + 13 * i + 2 * Math.sin(1.6 * t + i)
    ctx.moveTo(x, y)
    ctx.lineTo(x + 18 + 20 * hash(i + 20), y)
  }
  ctx.stroke()
  weeds(ctx, t)

  ctx.strokeStyle = '#fff'
  ctx.lineWidth = 2
  for (const { x, y, r, life } of ripples) {
    ctx.globalAlpha = Math.min(1, 0.8 * life)
    ctx.beginPath()
    ctx.ellipse(x, y, r, 0.32 * r, 0, 0, TAU)
    ctx.stroke()
  }
  ctx.globalAlpha = 1
}

function cloud(ctx: Ctx, x: number, y: number) {
  const paint = (own: Ctx) => {
    own.fillStyle = 'rgba(255,255,255,0.6)'
    own.beginPath()
    for (const [cx, cy, r] of [
      [-42, 8, 16],
      [-16, -2, 24],
      [16, 2, 20],
      [42, 9, 14],
    ]) {
      own.moveTo(cx + r, cy)
      own.arc(cx, cy, r, 0, TAU)
    }
    own.fill()
  }
  stamp(ctx, 'lake cloud', 130, 64, paint, x, y)
}

function weeds(ctx: Ctx, t: number) {
  ctx.lineWidth = 4
  for (const [k, color] of ['#1c5a4a', '#2d7f56'].entries()) {
    ctx.strokeStyle = color
    ctx.beginPath()
    for (let i = 0; i < 12; i++) {
      const x = 230 + 50 * i + 9 * k
      const tall = 34 + 40 * hash(i + 7 * k)
      const sway = 9 * Math.sin(1.1 * t + 0.8 * i)
      ctx.moveTo(x, H - 8)
      ctx.quadraticCurveTo(x - 0.6 * sway, H - 8 - tall / 2, x + sway, H - 8 - tall)
    }
    ctx.stroke()
  }
}

const dock = painted(W, H, ctx => {
  for (const x of [30, 110, 175]) {
    ctx.fillStyle = upright(ctx, DECK, WATER + 110, '#7a5232', '#2c3a44')
    ctx.fillRect(x - 7, DECK, 14, WATER + 96 - DECK)
    ctx.fillStyle = 'rgba(255,255,255,0.14)'
    ctx.fillRect(x - 7, DECK, 4, WATER - DECK)
    ctx.fillStyle = 'rgba(255,255,255,0.35)'
    ctx.fillRect(x - 11, WATER - 1, 22, 2)
  }
  ctx.fillStyle = '#5f3d24'
  ctx.fillRect(0, DECK + 10, 196, 7)
  for (let i = 0; i < 10; i++) fillBox(ctx, 20 * i, DECK, 19, 12, 2, i % 2 ? '#a87447' : '#b78150')
  // A bucket for the catch.
  polygon(ctx, '#7f93a5', 10, DECK - 24, 36, DECK - 24, 33, DECK, 13, DECK)
  ctx.fillStyle = '#b9c8d6'
  ctx.fillRect(8, DECK - 26, 30, 4)
  paintAngler(ctx)
})

/** The angler sits on the deck, which is at y 0 here. */
function paintAngler(ctx: Ctx) {
  ctx.translate(0, DECK)
  fillBox(ctx, 52, -20, 36, 20, 4, '#6b4a2f')
  roundLine(ctx, '#2c4a7a', 12, 70, -26, 100, -26, 101, -8)
  roundLine(ctx, '#4a2f22', 9, 101, -4, 110, -4)
  roundLine(ctx, '#d9483b', 25, 70, -32, 73, -52)
  roundLine(ctx, '#f2c94c', 4, 64, -24, 67, -62)
  roundLine(ctx, '#b93a30', 9, 74, -54, 88, -40, 101, -44)
  disc(ctx, 102, -44, 5.5, '#f1c39b')
  disc(ctx, 77, -76, 13)
  disc(ctx, 90, -74, 3.5)
  disc(ctx, 84, -77, 1.7, '#2a1b14')
  roundLine(ctx, '#8c5a3c', 2, 82, -70, 85, -69, 88, -71)
  oval(ctx, 78, -84, 25, 5.5, '#e2b65a', -0.05)
  fillBox(ctx, 65, -101, 25, 18, 8)
  ctx.fillStyle = '#b5483a'
  ctx.fillRect(65, -89, 25, 4)
}

export function drawDock(ctx: Ctx, game: Game) {
  paste(ctx, dock(), 0, 0)
  const end = rodEnd(game)
  ctx.lineCap = 'round'
  for (const [color, width] of [
    ['#5b3a1e', 5],
    ['#d9a05b', 2.5],
  ] as const) {
    ctx.strokeStyle = color
    ctx.lineWidth = width
    ctx.beginPath()
    ctx.moveTo(88, DECK - 37)
    ctx.quadraticCurveTo(138, TIP.y + 6 + 0.1 * (end.y - TIP.y), end.x, end.y)
    ctx.stroke()
  }
  disc(ctx, 110, DECK - 42, 5, '#cfd8e3')
}

/** The line and what hangs on it. */
export function drawLine(ctx: Ctx, game: Game, view: View) {
  const { phase, fish, fight, st } = game
  const { t } = view
  const from = rodEnd(game)
  const lost = phase === 'result'
  if (phase === 'fly') {
    const k = st / FLIGHT
    const at = {
      x: lerp(TIP.x, bobX(game), k),
      y: lerp(TIP.y, WATER, k) - 140 * Math.sin(Math.PI * k),
    }
    line(ctx, from, at, 0)
    bobber(ctx, at, 9 * k)
  } else if (phase === 'wait' || phase === 'bite' || (lost && !fish)) {
    const biting = phase === 'bite'
    const sunk = biting ? 12 + 2 * Math.sin(45 * t) : view.dipT > 0 ? 6 : 0
    const at = { x: bobX(game) + (biting ? 1.5 * Math.sin(61 * t) : 0), y: WATER + 2 * Math.sin(2.4 * t) + sunk }
    if (biting && fish) {
      ctx.globalAlpha = 0.45
      drawFish(ctx, at.x - 0.4 * shown(fish.max), WATER + 52, shown(fish.max), fish, 1, 16 * t, true)
      ctx.globalAlpha = 1
    }
    line(ctx, from, at, 46)
    bobber(ctx, at, 0.1 * Math.sin(1.9 * t))
    if (biting) mark(ctx, at.x, WATER - 46, t)
  } else if (fish && (phase === 'reel' || lost)) {
    const at = fishAt(game, view)
    const gone = lost ? LOSS - st : 0
    // It swims off as soon as it is free.
    at.x += 420 * gone ** 1.5
    if (!lost) line(ctx, from, { x: at.x - 0.4 * shown(fish.max), y: at.y }, 0, fight.tension > 0.8)
    ctx.globalAlpha = Math.max(0, 1 - gone)
    const facing = lost ? 1 : -1
    drawFish(ctx, at.x, at.y, shown(fish.max), fish, facing, t * (fight.running || lost ? 24 : 9))
    ctx.globalAlpha = 1
  }
}

/** How long a fish of that many centimetres is on the screen. */
const shown = (max: number) => Math.min(140, 30 + 0.45 * max)

/** The fishing line; `sag` pulls its middle down. */
function line(ctx: Ctx, from: Point, to: Point, sag: number, taut = false) {
  ctx.strokeStyle = taut ? '#ff5252' : 'rgba(255,255,255,0.85)'
  ctx.lineWidth = taut ? 2.2 : 1.4
  ctx.beginPath()
  ctx.moveTo(from.x, from.y)
  ctx.quadraticCurveTo((from.x + to.x) / 2, (from.y + to.y) / 2 + sag, to.x, to.y)
  ctx.stroke()
}

function bobber(ctx: Ctx, { x, y }: Point, turn: number) {
  const paint = (own: Ctx) => {
    own.strokeStyle = '#40303a'
    own.lineWidth = 2
    own.beginPath()
    own.moveTo(0, -17)
    own.lineTo(0, -9)
    own.stroke()
    disc(own, 0, 0, 9, '#fff')
    own.fillStyle = '#f03e3e'
    own.beginPath()
    own.arc(0, 0, 9, Math.PI, TAU)
    own.fill()
    disc(own, -3, -4, 2.2, 'rgba(255,255,255,0.55)')
  }
  ctx.save()
  ctx.translate(x, y)
  ctx.rotate(turn)
  stamp(ctx, 'bobber', 24, 40, paint)
  ctx.restore()
}

/** The exclamation mark over a bite. */
function mark(ctx: Ctx, x: number, y: number, t: number) {
  const size = 1 + 0.18 * Math.sin(18 * t)
  glow(ctx, x, y, 40 * size, '#ffd32a')
  ctx.save()
  ctx.translate(x, y)
  ctx.scale(size, size)
  ctx.fillStyle = '#ffd32a'
  ctx.strokeStyle = '#6b4300'
  ctx.lineWidth = 3
  ctx.beginPath()
  ctx.moveTo(-5, -22)
  ctx.lineTo(5, -22)
  ctx.lineTo(2.5, 5)
  ctx.lineTo(-2.5, 5)
  ctx.closePath()
  ctx.moveTo(4.5, 14)
  ctx.arc(0, 14, 4.5, 0, TAU)
  ctx.stroke()
  ctx.fill()
  ctx.restore()
}
