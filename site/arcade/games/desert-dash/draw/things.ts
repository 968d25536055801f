/** What stands, flies, rolls and floats in the runner's way. */
import type { Env } from '../../../contract'
import { type Ctx, disc, line, oval, polygon, stroke, upright } from '../../../kit/basics/draw'
import { TAU } from '../../../kit/basics/number'
import { seeded } from '../../../kit/basics/random'
import { glow } from '../../../kit/paint/light'
import { stamp } from '../../../kit/paint/stamp'
import type { Cactus, Item, Obstacle, Power, Weed } from '../rules'

export const POWERS: Record<Power, { letter: string; color: string }> = {
  shield: { letter: 'S', color: '#74b9ff' },
  magnet: { letter: 'M', color: '#ff7675' },
  wings: { letter: 'W', color: '#ffffff' },
}
export const GEM = '#55efc4'
/** What flies off when a shield breaks on it. */
export const SPLINTERS = { cactus: '#3f9b50', bird: '#8e5bd0', weed: '#a9753d' }

/** Ways in which a cactus grows. */
const PLANTS = 10

export function drawObstacle(ctx: Ctx, thing: Obstacle, t: number) {
  const { kind, x, y, w, h } = thing
  if (kind === 'bird') return drawBird(ctx, x + w / 2, y + h / 2, 10 * t + x / 90)
  if (kind === 'weed') return drawWeed(ctx, thing, t)
  const plant = Math.floor(PLANTS * thing.arms)
  const paint = (own: Ctx) => paintCactus(own, thing, plant / PLANTS)
  stamp(ctx, `cactus ${h} ${plant}`, 60, 90, paint, x + w / 2, y + h / 2)
}

function paintCactus(own: Ctx, { w, h }: Cactus, arms: number) {
  const trunk = 0.52 * w
  const top = -h / 2
  const left = top + h * (0.35 + 0.25 * arms)
  const right = top + h * (0.62 - 0.25 * arms)
  const reach = w / 2 - 2.5
  const shape = [
    [trunk, [0, top + trunk / 2, 0, h / 2 + 2]],
    [5.5, [0, left + 9, -reach, left + 7, -reach, left - 4]],
    [5.5, [0, right + 9, reach, right + 7, reach, right - 7]],
  ] as const
  for (const [grow, color] of [
    [3, '#17492c'],
    [0, '#3f9b50'],
  ] as const) {
    for (const [width, points] of shape) line(own, color, width + grow, ...points)
  }
  line(own, '#7ccf72', 1.6, -trunk / 4, top + trunk / 2, -trunk / 4, h / 2 - 3)
  line(own, '#7ccf72', 1.4, -reach - 1, left - 3, -reach - 1, left + 4)
  line(own, '#26703d', 1.6, trunk / 4, top + trunk / 2 + 2, trunk / 4, h / 2 - 1)
  for (let y = top + 12; y < h / 2 - 4; y += 9) line(own, '#eafbd2', 1, -1, y, 1.5, y - 2)
  if (arms < 0.7) return
  own.fillStyle = '#ff6fae'
  for (let i = 0; i < 5; i++) disc(own, 4 * Math.cos((TAU * i) / 5), top + 1 + 3.4 * Math.sin((TAU * i) / 5), 3)
  disc(own, 0, top + 1, 2, '#ffe27a')
}

function drawWeed(ctx: Ctx, { x, y, w, h }: Weed, t: number) {
  ctx.save()
  ctx.translate(x + w / 2, y + h / 2)
  ctx.rotate(-9 * t)
  stamp(ctx, 'weed', 40, 40, own => {
    const random = seeded(5)
    disc(own, 0, 0, 14, 'rgba(120,72,32,0.45)')
    for (let i = 0; i < 30; i++) {
      const at = random() * TAU
      const to = at + 1.2 + 1.8 * random()
      const r = 8 + 7 * random()
      own.strokeStyle = ['#6b3f1c', '#a9753d', '#d8a868'][i % 3]
      own.lineWidth = 1.1 + 0.8 * random()
      own.beginPath()
      own.moveTo(r * Math.cos(at), r * Math.sin(at))
      own.quadraticCurveTo(9 * random() - 4.5, 9 * random() - 4.5, r * Math.cos(to), r * Math.sin(to))
      own.stroke()
      own.beginPath()
      own.arc(0, 0, r, at, at + 0.9)
      own.stroke()
    }
  })
  ctx.restore()
}

/** Flies to the left. */
function drawBird(ctx: Ctx, x: number, y: number, flap: number) {
  const tip = -15 * Math.sin(flap)
  const wing = (dx: number, color: string) => {
    ctx.fillStyle = color
    ctx.beginPath()
    ctx.moveTo(-9 + dx, -2)
    ctx.quadraticCurveTo(-2 + dx, 0.9 * tip - 3, 13 + dx, tip - 2)
    ctx.quadraticCurveTo(9 + dx, 0.35 * tip, 10 + dx, 1)
    ctx.fill()
  }
  ctx.save()
  ctx.translate(x, y)
  wing(3, '#5d35a0')
  stamp(ctx, 'bird', 56, 30, own => {
    polygon(own, '#6d42b5', 10, -3, 23, -8, 20, -1, 23, 4, 9, 4)
    oval(own, 0, 0, 15, 8, upright(own, -9, 9, '#a77bea', '#6d42b5'), 0.08)
    disc(own, -12, -3, 7)
    polygon(own, '#ffb13d', -18, -5, -26, 0, -17, 1)
    disc(own, -14, -5, 2.4, '#fff')
    disc(own, -14.8, -4.8, 1.3, '#1c0f33')
  })
  wing(0, '#c3a0f7')
  ctx.restore()
}

export function drawItem({ ctx, text }: Env, { kind, x, y: at }: Item, t: number, way: number) {
  const y = at + 4 * Math.sin(5 * t + (x + way) / 60)
  if (kind === 'gem') {
    glow(ctx, x, y, 24, GEM)
    return stamp(ctx, 'gem', 28, 32, paintGem, x, y)
  }
  const { letter, color } = POWERS[kind]
  glow(ctx, x, y, 34 + 3 * Math.sin(6 * t), color)
  const paint = (own: Ctx) => {
    disc(own, 0, 0, 15, 'rgba(35,22,60,0.78)')
    stroke(own, color, 3)
  }
  stamp(ctx, `power ${kind}`, 40, 40, paint, x, y)
  text(letter, x, y + 1, 17, color)
}

function paintGem(own: Ctx) {
  for (const [color, points] of [
    ['#00b894', [0, -13, 10, 0, 0, 13, -10, 0]],
    ['#55efc4', [0, -13, 10, 0, 0, 3, -10, 0]],
    ['#d6fff2', [0, -13, 0, 3, -10, 0]],
    ['#02977a', [10, 0, 0, 13, 0, 3]],
  ] as const) {
    polygon(own, color, ...points)
  }
}
