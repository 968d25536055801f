/** The canyon at sunset: sky, three rows of hills, the canopy overhead and the river below. */
import { type Ctx, disc, makeCanvas, once, oval, paste, polygon, stops, upright } from '../../../kit/basics/draw'
import { TAU, wrap } from '../../../kit/basics/number'
import { hash } from '../../../kit/basics/random'
import { glow } from '../../../kit/paint/light'
import { roll } from '../../../kit/paint/stamp'
import { W } from '../rules'

const H = 600
/** Width after which hills and canopy come round again. */
const ROUND = 1600
const CANOPY = 96

/** A row of hills: how fast it moves with the view, where its ridge is, its colours from the ridge down, its plants. */
const ROWS = [
  { speed: 0.15, y: 330, rise: 46, colors: ['#b3617c', '#e59a7c'], grow: mesa },
  { speed: 0.35, y: 420, rise: 34, colors: ['#6b3f6b', '#9a5a70'], grow: palm },
  { speed: 0.6, y: 492, rise: 24, colors: ['#1d3a44', '#2c5a5a'], grow: bush },
] as const

export const makeCanyon = once(() => {
  const sky = makeCanvas(W, H, ctx => {
    ctx.fillStyle = stops(ctx.createLinearGradient(0, 0, 0, H), {
      0: '#3b2a5c',
      0.3: '#a04a72',
      0.55: '#f08a66',
      0.75: '#ffc37d',
    })
    ctx.fillRect(0, 0, W, H)
    cirrus(ctx)
  })
  const hills = ROWS.map(row => ({ speed: row.speed, strip: makeCanvas(ROUND, H, ctx => paintRow(ctx, row)) }))
  const canopy = makeCanvas(ROUND, CANOPY, paintCanopy)

  return {
    behind(ctx: Ctx, camX: number) {
      paste(ctx, sky, 0, 0)
      const x = wrap(660 - 0.02 * camX, W + 200) - 100
      glow(ctx, x, 250, 190, '#ffe9b0')
      disc(ctx, x, 250, 42, '#fff1c9')
      for (const { speed, strip } of hills) roll(ctx, strip, speed * camX, 0)
    },
    canopy: (ctx: Ctx, camX: number) => roll(ctx, canopy, camX, 0),
    river,
  }
})

/** Thin clouds, lit from below. */
function cirrus(ctx: Ctx) {
  for (let i = 0; i < 16; i++) {
    const [x, y, w] = [W * hash(i), 90 + 190 * hash(i + 30), 60 + 110 * hash(i + 60)]
    oval(ctx, x, y, w, 3 + 5 * hash(i + 90), i % 3 ? 'rgba(255,205,170,0.16)' : 'rgba(120,50,100,0.16)')
  }
}

/** Draws at x, and once more where the strip comes round again. */
function around(ctx: Ctx, x: number, draw: () => void) {
  for (const at of [x, x - ROUND, x + ROUND]) {
    ctx.save()
    ctx.translate(at, 0)
    draw()
    ctx.restore()
  }
}

function paintRow(ctx: Ctx, { y, rise, colors, grow, speed }: (typeof ROWS)[number]) {
  /** Whole waves, so that both ends of the strip meet. */
  const ridge = (x: number) => {
    const a = (TAU * x) / ROUND
    return y - rise * (0.5 * Math.sin(2 * a + 9 * speed) + 0.35 * Math.sin(5 * a + speed) + 0.15 * Math.sin(11 * a))
  }
  const haze = upright(ctx, y - rise, y + 150, colors[0], colors[1])
  ctx.fillStyle = haze
  for (let i = 0; i < 22; i++) {
    const x = ((i + 0.7 * hash(i + 50 * speed)) * ROUND) / 22
    const size = hash(i + 70 * speed)
    around(ctx, x, () => {
      ctx.translate(0, ridge(x) + 6)
      grow(ctx, size)
    })
  }
  ctx.beginPath()
  ctx.moveTo(0, H)
  for (let x = 0; x <= ROUND; x += 8) ctx.lineTo(x, ridge(x))
  ctx.lineTo(ROUND, H)
  ctx.fill()
}

/** A table mountain; some carry a waterfall. */
function mesa(ctx: Ctx, size: number) {
  if (size < 0.45) return
  const [w, h] = [50 + 60 * size, 50 + 110 * (size - 0.4)]
  polygon(ctx, -w, 40, -0.72 * w, -0.5 * h, -0.6 * w, -h, -0.1 * w, -1.06 * h, 0.55 * w, -h, 0.7 * w, -0.4 * h, w, 40)
  ctx.save()
  polygon(ctx, 'rgba(255,214,160,0.22)', 0.2 * w, -1.03 * h, 0.55 * w, -h, 0.7 * w, -0.4 * h, 0.9 * w, 20, 0.4 * w, 20)
  if (size > 0.8) {
    ctx.fillStyle = 'rgba(255,240,225,0.6)'
    ctx.fillRect(-0.2 * w, -1.04 * h, 6, h + 30)
  }
  ctx.restore()
}

function palm(ctx: Ctx, size: number) {
  const h = 40 + 50 * size
  const lean = 18 * (size - 0.5)
  ctx.save()
  ctx.strokeStyle = ctx.fillStyle
  ctx.lineCap = 'round'
  ctx.lineWidth = 5
  ctx.beginPath()
  ctx.moveTo(0, 10)
  ctx.quadraticCurveTo(0, -0.6 * h, lean, -h)
  ctx.stroke()
  for (let i = 0; i < 7; i++) {
    const side = i - 3
    const tip = { x: lean + 11 * side, y: -h + 3 * side * side - 8 }
    ctx.beginPath()
    ctx.moveTo(lean, -h)
    ctx.quadraticCurveTo(lean + 7 * side, -h - 16, tip.x, tip.y)
    ctx.quadraticCurveTo(lean + 5 * side, -h - 6, lean, -h + 3)
    ctx.fill()
  }
  ctx.restore()
}

/** A broad jungle tree: crowns on a short trunk. */
function bush(ctx: Ctx, size: number) {
  const r = 20 + 18 * size
  for (const [x, y, part] of [
    [0, -1.5, 1],
    [-1, -0.8, 0.8],
    [1.05, -0.9, 0.75],
    [-0.5, -1.9, 0.55],
    [0.65, -1.8, 0.6],
  ]) {
    disc(ctx, x * r, y * r, part * r)
  }
  ctx.fillRect(-4, -r, 8, r + 20)
}

/** Leaves in three depths, the nearest the lightest, and vines that end in the air. */
function paintCanopy(ctx: Ctx) {
  const layers = [
    { color: '#0d2a26', y: 30, count: 70, length: 44 },
    { color: '#164034', y: 18, count: 80, length: 38 },
    { color: '#21593f', y: 6, count: 80, length: 32 },
  ]
  layers.forEach(({ color, y, count, length }, depth) => {
    ctx.fillStyle = ctx.strokeStyle = color
    ctx.fillRect(0, 0, ROUND, y)
    for (let i = 0; i < count; i++) {
      const n = i + 200 * depth
      const x = ((i + hash(n)) * ROUND) / count
      const hang = y + 7 * Math.sin((TAU * 6 * x) / ROUND + depth)
      around(ctx, x, () => {
        ctx.translate(0, hang - 12)
        if (!depth && i % 6 === 0) vine(ctx, 34 + 30 * hash(n + 9))
        for (const turn of [-0.7, 0, 0.75])
          leaf(ctx, turn + 0.5 * (hash(n + 5) - 0.5), length * (0.7 + 0.4 * hash(n + 3)))
      })
    }
  })
}

/** Hangs down, turned by `turn` radians. */
function leaf(ctx: Ctx, turn: number, length: number) {
  ctx.save()
  ctx.rotate(turn)
  ctx.beginPath()
  ctx.moveTo(0, 0)
  ctx.quadraticCurveTo(0.36 * length, 0.4 * length, 0, length)
  ctx.quadraticCurveTo(-0.36 * length, 0.4 * length, 0, 0)
  ctx.fill()
  ctx.restore()
}

function vine(ctx: Ctx, length: number) {
  ctx.lineWidth = 2
  ctx.beginPath()
  ctx.moveTo(0, 0)
  ctx.quadraticCurveTo(6, 0.6 * length, 0, length)
  ctx.stroke()
  disc(ctx, 0, length, 3)
}

const water = once(() => {
  const ctx = makeCanvas(1, 1).ctx
  return [upright(ctx, 545, H, '#5f86a6', '#3a4f7c'), upright(ctx, 556, H, '#4f7fa0', '#23385e')]
})

/** Two rows of waves, the front one lit along its crests. */
function river(ctx: Ctx, camX: number, t: number) {
  water().forEach((color, row) => {
    const surface = (x: number) =>
      556 + 8 * row + 4 * Math.sin((x + camX) / 34 + (row ? 2 : -1.4) * t) + 2 * Math.sin((x + camX) / 13 - 2.6 * t)
    ctx.fillStyle = color
    ctx.beginPath()
    ctx.moveTo(-8, H)
    for (let x = -8; x <= W + 8; x += 8) ctx.lineTo(x, surface(x))
    ctx.lineTo(W + 8, H)
    ctx.fill()
    if (!row) return
    ctx.strokeStyle = 'rgba(220,244,255,0.75)'
    ctx.lineWidth = 2.5
    ctx.beginPath()
    for (let x = -8; x <= W + 8; x += 8) ctx.lineTo(x, surface(x))
    ctx.stroke()
  })
  ctx.fillStyle = 'rgba(255,226,180,0.35)'
  for (let i = 0; i < 14; i++) {
    const x = wrap(ROUND * hash(i) - camX, W + 80) - 40
    const length = 20 + 14 * Math.sin(2 * t + i)
    ctx.fillRect(x - length / 2, 574 + 22 * hash(i + 20), length, 2)
  }
}
