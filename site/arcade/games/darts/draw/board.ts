/** The wall with the board, and what flies at it. */
import {
  type Ctx,
  centreText,
  disc,
  fillBox,
  painted,
  paste,
  polygon,
  stops,
  stroke,
  upright,
} from '../../../kit/basics/draw'
import type { Point } from '../../../kit/basics/geometry'
import { seeded } from '../../../kit/basics/random'
import { stamp } from '../../../kit/paint/stamp'
import { CENTRE, type Match, SCALE, type Who } from '../match'
import { type Hit, ORDER, RING } from '../rules'

const W = 800
const H = 600
const RIM = 266
const SEGMENT = Math.PI / 10
const DARK = { single: '#1c1a1b', ring: '#cf2a2f' }
const CREAM = { single: '#f0dfb8', ring: '#15803f' }
/** The radii of RING in pixels. */
const RADII = { ...RING }
for (const name of Object.keys(RADII) as (keyof typeof RING)[]) RADII[name] *= SCALE

/** The angle at which a number's segment begins; 0 points to the right. */
const startOf = (i: number) => (i - 5.5) * SEGMENT

/** One ring sector around the board's middle. */
function ringPart(ctx: Ctx, r0: number, r1: number, a0: number, a1: number, color: string) {
  ctx.fillStyle = color
  ctx.beginPath()
  ctx.arc(CENTRE.x, CENTRE.y, r1, a0, a1)
  ctx.arc(CENTRE.x, CENTRE.y, r0, a1, a0, true)
  ctx.fill()
}

/** Everything that stays as it is: painted once. */
const scene = painted(W, H, ctx => {
  paintWall(ctx)
  paintBoard(ctx)
})

function paintWall(ctx: Ctx) {
  ctx.fillStyle = upright(ctx, 0, H, '#3b2416', '#1c100a')
  ctx.fillRect(0, 0, W, H)
  // Each plank has its own tone and grain.
  const random = seeded(11)
  for (let x = 3; x < W; x += 46) {
    ctx.fillStyle = `rgba(255,190,120,${0.05 * random()})`
    ctx.fillRect(x, 0, 43, H)
    ctx.fillStyle = 'rgba(15,6,2,0.16)'
    for (let n = 0; n < 5; n++) ctx.fillRect(x + 2 + 38 * random(), H * random() - 100, 1, 120 + 260 * random())
  }
  ctx.fillStyle = 'rgba(8,3,1,0.55)'
  for (let x = 0; x < W; x += 46) ctx.fillRect(x, 0, 3, H)
  const light = stops(ctx.createRadialGradient(CENTRE.x, 250, 40, CENTRE.x, 250, 470), {
    0: 'rgba(255,205,130,0.5)',
    0.6: 'rgba(255,170,90,0.16)',
    1: 'rgba(255,150,70,0)',
  })
  ctx.fillStyle = light
  ctx.fillRect(0, 0, W, H)
}

function paintBoard(ctx: Ctx) {
  const { x, y } = CENTRE
  const shadow = stops(ctx.createRadialGradient(x + 8, y + 10, 240, x + 8, y + 10, 282), {
    0: 'rgba(0,0,0,0.75)',
    0.66: 'rgba(0,0,0,0.6)',
    1: 'rgba(0,0,0,0)',
  })
  disc(ctx, x + 8, y + 10, 282, shadow)
  disc(ctx, x, y, RIM, '#141214')
  stroke(ctx, '#8d8d96', 4)

  const { outer, tIn, tOut, dIn, dOut, bull } = RADII
  for (let i = 0; i < 20; i++) {
    const { single, ring } = i % 2 ? CREAM : DARK
    const a0 = startOf(i)
    const a1 = startOf(i + 1)
    ringPart(ctx, outer, tIn, a0, a1, single)
    ringPart(ctx, tIn, tOut, a0, a1, ring)
    ringPart(ctx, tOut, dIn, a0, a1, single)
    ringPart(ctx, dIn, dOut, a0, a1, ring)
  }
  disc(ctx, x, y, outer, CREAM.ring)
  disc(ctx, x, y, bull, DARK.ring)
  paintFibres(ctx)
  paintWires(ctx)

  ctx.fillStyle = '#f4f1ea'
  centreText(ctx, 'bold 21px system-ui, sans-serif')
  ORDER.forEach((n, i) => {
    const angle = startOf(i) + SEGMENT / 2
    ctx.fillText(String(n), x + 238 * Math.cos(angle), y + 1 + 238 * Math.sin(angle))
  })

  const gloss = stops(ctx.createRadialGradient(x - 70, y - 110, 20, x, y, RIM), {
    0: 'rgba(255,240,210,0.16)',
    0.6: 'rgba(255,240,210,0)',
    1: 'rgba(0,0,0,0.3)',
  })
  disc(ctx, x, y, RIM, gloss)
}

/** The board is pressed from fibres that stand on end. */
function paintFibres(ctx: Ctx) {
  const random = seeded(5)
  for (const color of ['rgba(0,0,0,0.16)', 'rgba(255,255,255,0.1)']) {
    ctx.fillStyle = color
    for (let n = 0; n < 2600; n++) {
      const r = RADII.dOut * Math.sqrt(random())
      const angle = 2 * Math.PI * random()
      ctx.fillRect(CENTRE.x + r * Math.cos(angle), CENTRE.y + r * Math.sin(angle), 1.3, 1.3)
    }
  }
}

function paintWires(ctx: Ctx) {
  const { x, y } = CENTRE
  const wires = (offset: number) => {
    ctx.beginPath()
    for (const r of Object.values(RADII)) {
      ctx.moveTo(x + r + offset, y + offset)
      ctx.arc(x + offset, y + offset, r, 0, 2 * Math.PI)
    }
    for (let i = 0; i < 20; i++) {
      const cos = Math.cos(startOf(i))
      const sin = Math.sin(startOf(i))
      ctx.moveTo(x + offset + RADII.outer * cos, y + offset + RADII.outer * sin)
      ctx.lineTo(x + offset + RADII.dOut * cos, y + offset + RADII.dOut * sin)
    }
    ctx.stroke()
  }
  ctx.lineWidth = 1.6
  ctx.strokeStyle = 'rgba(0,0,0,0.4)'
  wires(1)
  ctx.lineWidth = 1.2
  ctx.strokeStyle = '#d3d6da'
  wires(0)
}

/** The wall and the board, the bed `hl` lit. */
export function drawBoard(ctx: Ctx, hl?: Hit) {
  paste(ctx, scene(), 0, 0)
  if (!hl?.number) return
  const { bull, outer, tIn, tOut, dIn, dOut } = RADII
  const white = 'rgba(255,255,255,0.45)'
  if (hl.number === 25) return disc(ctx, CENTRE.x, CENTRE.y, hl.times === 2 ? bull : outer, white)
  const i = ORDER.indexOf(hl.number)
  const sector = (r0: number, r1: number, color: string) => ringPart(ctx, r0, r1, startOf(i), startOf(i + 1), color)
  if (hl.times === 3) sector(tIn, tOut, white)
  else if (hl.times === 2) sector(dIn, dOut, white)
  else {
    sector(outer, tIn, 'rgba(255,225,90,0.26)')
    sector(tOut, dIn, 'rgba(255,225,90,0.26)')
  }
}

const FLIGHTS = [
  { light: '#5cb8ff', dark: '#1f6fc4' },
  { light: '#ff7a6b', dark: '#c02a2a' },
]

/** With its tip at (0, 0), hanging down. */
function paintDart(ctx: Ctx, who: Who) {
  const { light, dark } = FLIGHTS[who]
  const metal = (half: number) =>
    stops(ctx.createLinearGradient(-half, 0, half, 0), { 0: '#70757f', 0.35: '#f6f8fb', 1: '#4d525c' })
  polygon(ctx, metal(1.2), 0, 0, 1.3, 14, -1.3, 14)
  fillBox(ctx, -3.4, 13, 6.8, 24, 2.4, metal(3.6))
  ctx.fillStyle = 'rgba(30,32,40,0.55)'
  for (let y = 17; y < 34; y += 3) ctx.fillRect(-3.4, y, 6.8, 1.1)
  ctx.fillStyle = '#23242b'
  ctx.fillRect(-1.4, 37, 2.8, 16)
  for (const [side, color] of [
    [-1, dark],
    [1, light],
  ] as const) {
    polygon(ctx, color, 0, 44, 11 * side, 52, 11 * side, 66, 0, 70)
  }
  ctx.fillStyle = 'rgba(255,255,255,0.55)'
  ctx.fillRect(-0.7, 45, 1.4, 24)
}

/** It leans down and to the right of its tip; `s` is its size, `a` turns it further. */
function drawDart(ctx: Ctx, x: number, y: number, who: Who, s = 1, a = 0) {
  ctx.save()
  ctx.translate(x, y)
  ctx.scale(s, s)
  ctx.rotate(a - 0.55)
  ctx.save()
  // The shadow begins at the tip and falls to one side.
  ctx.rotate(-0.3)
  polygon(ctx, 'rgba(0,0,0,0.3)', 0, 0, 4, 50, 9, 68, -7, 68, -3, 50)
  ctx.restore()
  stamp(ctx, `dart ${who}`, 30, 150, own => paintDart(own, who))
  ctx.restore()
}

/** The darts in the board, and the one on its way. A dart that has just hit still quivers. */
export function drawDarts(ctx: Ctx, { stuck, fly, t }: Match) {
  for (const { x, y, who, tilt, since } of stuck) {
    const age = t - since
    drawDart(ctx, x, y, who, 1, tilt + 0.16 * Math.exp(-9 * age) * Math.sin(55 * age))
  }
  if (!fly) return
  const { from, to, k } = fly
  const at: Point = { x: from.x + k * (to.x - from.x), y: from.y + k * (to.y - from.y) - 60 * Math.sin(Math.PI * k) }
  drawDart(ctx, at.x, at.y, fly.who, 1 + 1.6 * (1 - k), 0.5 * (1 - k))
}
