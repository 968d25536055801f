import { type Ctx, disc, fillBox, line, oval, ring, stops, stroke } from '../../../kit/basics/draw'
import { TAU } from '../../../kit/basics/number'
import { glow } from '../../../kit/paint/light'
import { stamp } from '../../../kit/paint/stamp'
import type { Half, Item, Kind } from '../rules'

const GOLD = { c: ['#fff2a0', '#ffc928', '#b87400'], in: '#ffeb8a' } as const
/** Seconds over which a half fades away. */
const FADE = 1

type Dress = Pick<Kind, 'n' | 'r' | 'c' | 'in'> & { gold: boolean }
const dress = (k: Kind, gold: boolean): Dress => ({ ...k, ...(gold && GOLD), gold })

export function drawItem(ctx: Ctx, { x, y, rot, bomb, gold, k }: Item, t: number) {
  if (bomb) return drawBomb(ctx, x, y, rot, t)
  if (gold) drawRing(ctx, x, y, k.r + 8, t)
  const fruit = dress(k, gold)
  const room = 3 * k.r
  ctx.save()
  ctx.translate(x, y)
  ctx.rotate(rot)
  stamp(ctx, `${k.n}${gold}`, room, room, own => paintFruit(own, fruit))
  ctx.restore()
  // The light stays where it is while the fruit turns.
  stamp(ctx, `shine ${k.r}`, room, room, own => paintShine(own, k.r), x, y)
}

function drawRing(ctx: Ctx, x: number, y: number, r: number, t: number) {
  const pulse = Math.sin(8 * t)
  glow(ctx, x, y, 1.9 * r + 4 * pulse, '#ffd84a')
  ring(ctx, { x, y }, r + 1.5 * pulse, `rgba(255,226,110,${0.75 + 0.2 * pulse})`, 3 + pulse)
}

/** Begins the fruit's outline. */
function outline(ctx: Ctx, { n, r }: Dress) {
  const lemon = n === 'lemon'
  ctx.beginPath()
  ctx.ellipse(0, 0, lemon ? 1.15 * r : r, lemon ? 0.85 * r : r, 0, 0, TAU)
}

function paintSkin(ctx: Ctx, fruit: Dress) {
  const { n, r, c, gold } = fruit
  const skin = stops(ctx.createRadialGradient(-0.25 * r, -0.3 * r, 0.1 * r, 0, 0, 1.15 * r), {
    0: c[0],
    0.5: c[1],
    1: c[2],
  })
  outline(ctx, fruit)
  ctx.fillStyle = skin
  ctx.fill()
  ctx.save()
  ctx.clip()
  if (n === 'melon' && !gold) {
    ctx.strokeStyle = 'rgba(10,62,30,0.85)'
    ctx.lineWidth = 5
    for (const bend of [-1.5, -0.72, 0, 0.72, 1.5]) {
      ctx.beginPath()
      ctx.moveTo(0, -r)
      // A zigzag along the meridian.
      for (let i = 1; i <= 8; i++) {
        const lat = (Math.PI * i) / 8
        ctx.lineTo(bend * 0.62 * r * Math.sin(lat) + (i % 2 ? 2 : -2), -r * Math.cos(lat))
      }
      ctx.stroke()
    }
  }
  if (n === 'orange' || n === 'lemon' || n === 'lime') {
    ctx.fillStyle = 'rgba(90,50,0,0.16)'
    for (let i = 1; i < 40; i++)
      disc(ctx, 0.17 * r * Math.sqrt(i) * Math.cos(2.4 * i), 0.15 * r * Math.sqrt(i) * Math.sin(2.4 * i), 0.9)
  }
  ctx.restore()
  outline(ctx, fruit)
  stroke(ctx, 'rgba(40,10,10,0.35)', 1.5)
}

function paintFruit(ctx: Ctx, fruit: Dress) {
  const { n, r } = fruit
  if (n === 'lemon') {
    ctx.fillStyle = fruit.c[1]
    for (const side of [-1, 1]) disc(ctx, 1.12 * r * side, 0, 0.2 * r)
  }
  paintSkin(ctx, fruit)
  if (n === 'grape') return
  const top = n === 'lemon' ? -0.85 * r : -r
  oval(ctx, 0, top + 4, 7, 3, 'rgba(40,20,0,0.3)')
  ctx.strokeStyle = '#6b4423'
  ctx.lineWidth = 3.5
  ctx.beginPath()
  ctx.moveTo(0, top + 4)
  ctx.quadraticCurveTo(0, top - 4, 4, top - 8)
  ctx.stroke()
  ctx.fillStyle = fruit.gold ? '#fff0a0' : '#5cbf3a'
  ctx.beginPath()
  ctx.moveTo(2, top - 2)
  ctx.quadraticCurveTo(9, top - 13, 21, top - 7)
  ctx.quadraticCurveTo(13, top + 3, 2, top - 2)
  ctx.fill()
  line(ctx, 'rgba(20,70,20,0.6)', 1, 3, top - 3, 17, top - 7)
}

function paintShine(ctx: Ctx, r: number) {
  oval(ctx, -0.36 * r, -0.4 * r, 0.26 * r, 0.14 * r, 'rgba(255,255,255,0.55)', -0.7)
  disc(ctx, -0.62 * r, -0.08 * r, 0.06 * r, 'rgba(255,255,255,0.35)')
}

export function drawHalf(ctx: Ctx, { x, y, rot, side, k, gold, life }: Half) {
  const room = 3 * k.r
  ctx.save()
  ctx.globalAlpha = Math.min(1, life / FADE)
  ctx.translate(x, y)
  ctx.rotate(rot)
  // Both halves are one picture; the upper one stands on its head.
  ctx.scale(1, side)
  stamp(ctx, `half ${k.n}${gold}`, room, room, own => paintHalf(own, dress(k, gold)))
  ctx.restore()
}

/** The lower half, seen a little from above: the cut is a flat ellipse. */
function paintHalf(ctx: Ctx, fruit: Dress) {
  const { n, r, c } = fruit
  const rx = n === 'lemon' ? 1.15 * r : r
  ctx.save()
  ctx.beginPath()
  ctx.rect(-2 * r, 0, 4 * r, 2 * r)
  ctx.clip()
  paintSkin(ctx, fruit)
  ctx.restore()
  const face = (k: number, color: string) => {
    oval(ctx, 0, 0, k * rx, k * 0.36 * r, color)
  }
  face(1, c[1])
  face(0.93, n === 'grape' ? c[0] : '#fff8dc')
  face(n === 'melon' ? 0.84 : 0.86, fruit.in)
  if (n === 'melon') paintSeeds(ctx, r, 9, 0.55, '#2b1015')
  else if (n === 'apple') paintSeeds(ctx, r, 2, 0.14, '#6b3a1c')
  else if (n !== 'grape') {
    ctx.strokeStyle = 'rgba(255,255,255,0.75)'
    ctx.lineWidth = 1.6
    ctx.beginPath()
    for (let i = 0; i < 8; i++) {
      const angle = (Math.PI * i) / 4 + 0.2
      ctx.moveTo(0, 0)
      ctx.lineTo(0.84 * rx * Math.cos(angle), 0.3 * r * Math.sin(angle))
    }
    ctx.stroke()
  }
  oval(ctx, -0.3 * rx, -0.1 * r, 0.4 * rx, 0.1 * r, 'rgba(255,255,255,0.25)')
}

function paintSeeds(ctx: Ctx, r: number, count: number, reach: number, color: string) {
  ctx.fillStyle = color
  for (let i = 0; i < count; i++) {
    const angle = (TAU * i) / count
    oval(ctx, reach * r * Math.cos(angle), 0.36 * reach * r * Math.sin(angle), 2.6, 1.5)
  }
}

function drawBomb(ctx: Ctx, x: number, y: number, rot: number, t: number) {
  glow(ctx, x, y, 42 + 5 * Math.sin(14 * t), '#ff3b30')
  ctx.save()
  ctx.translate(x, y)
  ctx.rotate(rot)
  stamp(ctx, 'bomb', 80, 80, paintBomb)
  ctx.restore()
  glow(ctx, x + 26 * Math.sin(rot), y - 26 * Math.cos(rot), 9 + 3 * Math.sin(40 * t), '#fff0a0')
}

function paintBomb(ctx: Ctx) {
  ctx.strokeStyle = '#d8bd85'
  ctx.lineWidth = 3.5
  ctx.beginPath()
  ctx.moveTo(0, -18)
  ctx.quadraticCurveTo(-5, -24, 0, -27)
  ctx.stroke()
  ctx.fillStyle = stops(ctx.createRadialGradient(-8, -9, 2, 0, 0, 24), { 0: '#7c8190', 0.35: '#33353f', 1: '#0c0c11' })
  disc(ctx, 0, 0, 22)
  stroke(ctx, '#ff3b30', 2.5)
  fillBox(ctx, -6, -24, 12, 7, 2, '#50535f')
  cross(ctx, 8, '#ff4a3d')
}

/** A heavy "✖" about (0, 0): drawn, for not every system's font has one that takes a colour. */
export function cross(ctx: Ctx, reach: number, color: string) {
  ctx.strokeStyle = color
  ctx.lineWidth = 0.6 * reach
  ctx.lineCap = 'round'
  ctx.beginPath()
  ctx.moveTo(-reach, -reach)
  ctx.lineTo(reach, reach)
  ctx.moveTo(reach, -reach)
  ctx.lineTo(-reach, reach)
  ctx.stroke()
}
