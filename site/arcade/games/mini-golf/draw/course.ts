/** What stands still on a hole, painted once: the ground below what moves, the wood above it. */
import {
  at,
  boxPath,
  type Ctx,
  disc,
  fillBox,
  makeCanvas,
  oval,
  polygon,
  setShadow,
  stops,
  upright,
} from '../../../kit/basics/draw'
import { rng } from '../../../kit/basics/random'
import { BR, CUP, WT } from '../sim/ball'
import type { Box, Hole, Polygon } from '../sim/holes'

const W = 800
const H = 600

function trace(ctx: Ctx, polygon: Polygon) {
  ctx.beginPath()
  for (const [x, y] of polygon) ctx.lineTo(x, y)
  ctx.closePath()
}

/** The still pictures of a hole, painted for each round. */
export const paintHole = (hole: Hole) => ({
  ground: makeCanvas(W, H, ctx => paintGround(ctx, hole)),
  wood: makeCanvas(W, H, ctx => paintWood(ctx, hole)),
})

function paintGround(ctx: Ctx, hole: Hole) {
  const random = rng(hole.tee[0] + hole.cup[1])
  paintHedge(ctx, random)

  ctx.save()
  setShadow(ctx, 'rgba(0,0,0,0.6)', 26, 10)
  ctx.fillStyle = '#3fa957'
  trace(ctx, hole.bound)
  ctx.fill()
  ctx.restore()

  ctx.save()
  trace(ctx, hole.bound)
  ctx.clip()
  paintGrass(ctx, random)
  for (const { r, f } of hole.slopes ?? []) paintSlope(ctx, r, f)
  for (const box of hole.sand ?? []) paintSand(ctx, box, random)
  for (const box of hole.water ?? []) paintWater(ctx, box)
  for (const box of hole.ice ?? []) paintIce(ctx, box)
  // The rails throw their shadow onto the green: the light comes from the top left.
  ctx.translate(4, 6)
  ctx.strokeStyle = 'rgba(0,30,10,0.3)'
  ctx.lineWidth = 13
  trace(ctx, hole.bound)
  ctx.stroke()
  ctx.restore()

  paintTee(ctx, hole)
  paintCup(ctx, hole)
}

function paintHedge(ctx: Ctx, random: () => number) {
  ctx.fillStyle = '#14381f'
  ctx.fillRect(0, 0, W, H)
  for (let i = 0; i < 2600; i++) {
    const light = random()
    ctx.fillStyle = light > 0.5 ? `rgba(86,150,84,${0.22 * light})` : `rgba(2,18,8,${0.3 - 0.3 * light})`
    oval(ctx, W * random(), H * random(), 3 + 5 * random(), 2 + 2 * random(), ctx.fillStyle, Math.PI * random())
  }
  ctx.fillStyle = 'rgba(190,255,190,0.035)'
  for (let x = 0; x < W; x += 40) for (let y = x % 80; y < H; y += 80) ctx.fillRect(x, y, 40, 40)
  const dusk = stops(ctx.createRadialGradient(W / 2, H / 2, 260, W / 2, H / 2, 520), {
    0: 'rgba(0,12,6,0)',
    1: 'rgba(0,12,6,0.55)',
  })
  ctx.fillStyle = dusk
  ctx.fillRect(0, 0, W, H)
}

function paintGrass(ctx: Ctx, random: () => number) {
  ctx.fillStyle = upright(ctx, 60, 560, '#5ccb6f', '#3ca155')
  ctx.fillRect(0, 0, W, H)
  ctx.fillStyle = 'rgba(255,255,220,0.07)'
  for (let x = -H; x < W; x += 72) {
    polygon(ctx, x, 0, x + 36, 0, x + 36 + H, H, x + H, H)
  }
  for (let i = 0; i < 5000; i++) {
    ctx.fillStyle = random() > 0.5 ? 'rgba(220,255,190,0.13)' : 'rgba(0,60,20,0.13)'
    ctx.fillRect(W * random(), H * random(), 1.3, 2.6)
  }
}

/** Darker towards the low end. */
function paintSlope(ctx: Ctx, [x, y, w, h]: Box, [fx, fy]: readonly [number, number]) {
  const down = stops(
    ctx.createLinearGradient(fx < 0 ? x + w : x, fy < 0 ? y + h : y, fx > 0 ? x + w : x, fy > 0 ? y + h : y),
    { 0: 'rgba(0,60,40,0.14)', 1: 'rgba(0,50,40,0.42)' },
  )
  ctx.fillStyle = down
  ctx.fillRect(x, y, w, h)
}

function paintSand(ctx: Ctx, [x, y, w, h]: Box, random: () => number) {
  boxPath(ctx, x, y, w, h, 16)
  ctx.fillStyle = upright(ctx, y, y + h, '#e2c485', '#f3dfa6')
  ctx.fill()
  ctx.save()
  ctx.clip()
  for (let i = 0; i < (w * h) / 14; i++) {
    ctx.fillStyle = random() > 0.5 ? 'rgba(140,95,30,0.35)' : 'rgba(255,250,220,0.6)'
    ctx.fillRect(x + w * random(), y + h * random(), 1.6, 1.6)
  }
  // The near edge of the hollow lies in shadow.
  ctx.strokeStyle = 'rgba(110,70,20,0.5)'
  ctx.lineWidth = 7
  boxPath(ctx, x - 2, y - 2, w + 8, h + 8, 18)
  ctx.stroke()
  ctx.restore()
  boxPath(ctx, x, y, w, h, 16)
  ctx.strokeStyle = 'rgba(40,100,40,0.6)'
  ctx.lineWidth = 2
  ctx.stroke()
}

function paintWater(ctx: Ctx, [x, y, w, h]: Box) {
  ctx.fillStyle = upright(ctx, y, y + h, '#1b63b8', '#2f95dc')
  ctx.fillRect(x, y, w, h)
  ctx.fillStyle = 'rgba(0,20,70,0.3)'
  ctx.fillRect(x, y, w, 8)
  ctx.fillRect(x, y, 6, h)
  ctx.strokeStyle = '#c9ecf2'
  ctx.lineWidth = 4
  ctx.strokeRect(x, y, w, h)
}

function paintIce(ctx: Ctx, [x, y, w, h]: Box) {
  boxPath(ctx, x, y, w, h, 18)
  ctx.fillStyle = upright(ctx, y, y + h, '#d8f4ff', '#a7dcf2')
  ctx.fill()
  ctx.strokeStyle = '#f4fdff'
  ctx.lineWidth = 3
  ctx.stroke()
  ctx.lineWidth = 2
  ctx.lineCap = 'round'
  ctx.strokeStyle = 'rgba(255,255,255,0.85)'
  ctx.beginPath()
  for (let i = 0; i < 6; i++) {
    const left = x + w * (0.1 + 0.14 * i)
    const top = y + h * (0.16 + 0.26 * ((i * 2) % 3))
    ctx.moveTo(left, top + 30)
    ctx.lineTo(left + 26, top)
  }
  ctx.stroke()
}

function paintTee(ctx: Ctx, { tee: [x, y] }: Hole) {
  fillBox(ctx, x - 17, y - 4, 38, 14, 6, 'rgba(0,40,15,0.35)')
  fillBox(ctx, x - 19, y - 7, 38, 14, 6, '#a5e0a2')
}

function paintCup(ctx: Ctx, { cup: [x, y] }: Hole) {
  disc(ctx, x, y, CUP + 3, 'rgba(240,255,235,0.85)')
  const depth = stops(ctx.createRadialGradient(x + 3, y + 5, 2, x, y, CUP), { 0: '#2c3a30', 1: '#07100a' })
  disc(ctx, x, y, CUP, depth)
}

function paintWood(ctx: Ctx, { bound, blocks = [] }: Hole) {
  const random = rng(bound.length + blocks.length)
  ctx.lineJoin = 'round'

  ctx.save()
  setShadow(ctx, 'rgba(0,25,8,0.55)', 7, 8, 5)
  ctx.fillStyle = '#9c6331'
  for (const block of blocks) {
    trace(ctx, block)
    ctx.fill()
  }
  ctx.restore()

  const rail = (width: number, color: string, up = 0) => {
    ctx.lineWidth = width
    ctx.strokeStyle = color
    for (const polygon of [bound, ...blocks]) {
      at(ctx, { x: -up, y: -up }, () => {
        trace(ctx, polygon)
        ctx.stroke()
      })
    }
  }
  rail(2 * WT + 4, '#4d2b12')
  for (const block of blocks) {
    ctx.save()
    trace(ctx, block)
    ctx.clip()
    ctx.fillStyle = '#9c6331'
    ctx.fill()
    paintGrain(ctx, block, random)
    ctx.restore()
  }
  rail(2 * WT, '#bd7d42')
  rail(1.6, '#eabb80', 1.4)
}

/** Long fibres along the longer side. */
function paintGrain(ctx: Ctx, block: Polygon, random: () => number) {
  const xs = block.map(([x]) => x)
  const ys = block.map(([, y]) => y)
  const [left, top] = [Math.min(...xs), Math.min(...ys)]
  const [w, h] = [Math.max(...xs) - left, Math.max(...ys) - top]
  for (let i = 0; i < (w * h) / 40; i++) {
    ctx.fillStyle = random() > 0.5 ? 'rgba(235,180,115,0.3)' : 'rgba(70,35,10,0.28)'
    const length = 12 + 40 * random()
    const x = left + w * random()
    const y = top + h * random()
    if (w > h) ctx.fillRect(x - length / 2, y, length, 1.2)
    else ctx.fillRect(x, y - length / 2, 1.2, length)
  }
}

/** The ball without its dimple. */
export function paintBall(ctx: Ctx) {
  const light = stops(ctx.createRadialGradient(-2.4, -2.8, 0.5, 0, 0, BR), {
    0: '#ffffff',
    0.6: '#eef2f5',
    1: '#a9b6c2',
  })
  disc(ctx, 0, 0, BR + 1, 'rgba(10,50,25,0.55)')
  disc(ctx, 0, 0, BR, light)
}
