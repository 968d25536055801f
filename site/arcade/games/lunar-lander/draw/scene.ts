/** The moon and its sky. What doesn't move is painted once for each moon. */
import {
  type Ctx,
  centreText,
  disc,
  fillBox,
  line,
  makeCanvas,
  oval,
  type Picture,
  painted,
  paste,
  stops,
  stroke,
  upright,
} from '../../../kit/basics/draw'
import { TAU } from '../../../kit/basics/number'
import { hash } from '../../../kit/basics/random'
import { glow } from '../../../kit/paint/light'
import { stamp } from '../../../kit/paint/stamp'
import { groundAt, H, type Moon, type Pad, W } from '../moon'

export const PAD_COLORS: Record<Pad['mult'], string> = { 2: '#5be37d', 3: '#ffd36b', 5: '#ff5ad1' }

const sky = painted(W, H, ctx => {
  ctx.fillStyle = stops(ctx.createLinearGradient(0, 0, 0, H), { 0: '#05060f', 0.5: '#0d1228', 1: '#232b4d' })
  ctx.fillRect(0, 0, W, H)
})
export const drawSky = (ctx: Ctx) => paste(ctx, sky(), 0, 0)

export const drawPlanet = (ctx: Ctx) => stamp(ctx, 'home planet', 170, 170, paintPlanet, 690, 178)

function paintPlanet(ctx: Ctx) {
  const r = 40
  glow(ctx, 0, 0, 2 * r, '#3f7fd8')
  ctx.beginPath()
  ctx.arc(0, 0, r, 0, TAU)
  ctx.clip()
  ctx.fillStyle = stops(ctx.createRadialGradient(-14, -14, 4, 0, 0, r), { 0: '#6cc0ff', 1: '#1a4fa8' })
  ctx.fillRect(-r, -r, 2 * r, 2 * r)
  ctx.fillStyle = '#57b26a'
  for (const [cx, cy, rx, ry, turn] of [
    [-16, -10, 15, 10, 0.5],
    [-6, 8, 8, 15, -0.3],
    [20, 4, 10, 16, 0.4],
    [8, -28, 14, 6, 0.1],
  ]) {
    oval(ctx, cx, cy, rx, ry, ctx.fillStyle, turn)
  }
  ctx.strokeStyle = 'rgba(255,255,255,0.55)'
  ctx.lineWidth = 3.5
  for (const cy of [-20, 2, 21]) {
    ctx.beginPath()
    ctx.ellipse(4, cy, 26, 5, -0.2, 0.4, 2.4)
    ctx.stroke()
  }
  // The night side.
  ctx.fillStyle = stops(ctx.createRadialGradient(-18, -18, r * 0.7, -12, -12, r * 1.55), {
    0: 'rgba(3,6,20,0)',
    1: 'rgba(3,6,20,0.9)',
  })
  ctx.fillRect(-r, -r, 2 * r, 2 * r)
}

/** The mountains, the ground and its craters. */
export function paintMoon(moon: Moon, level: number): Picture {
  return makeCanvas(W, H, ctx => {
    ctx.fillStyle = upright(ctx, 240, H, '#2b3358', '#171c36')
    ctx.beginPath()
    ctx.moveTo(0, H)
    for (let x = 0; x <= W; x += 40) ctx.lineTo(x, 300 + 40 * Math.sin(0.01 * x + level) + 20 * Math.sin(0.033 * x))
    ctx.lineTo(W, H)
    ctx.fill()

    const surface = () => {
      ctx.beginPath()
      moon.terr.forEach((y, i) => {
        ctx.lineTo((W / (moon.terr.length - 1)) * i, y)
      })
    }
    surface()
    ctx.lineTo(W, H)
    ctx.lineTo(0, H)
    ctx.closePath()
    ctx.fillStyle = upright(ctx, 260, H, '#7f8799', '#2a2f40')
    ctx.fill()
    ctx.save()
    ctx.clip()
    for (let i = 0; i < 260; i++) {
      const x = W * hash(i + 17 * level)
      const y = groundAt(moon, x) + 6 + 260 * hash(i + 400) ** 1.6
      disc(ctx, x, y, 1 + 2 * hash(i + 900), i % 2 ? 'rgba(255,255,255,0.07)' : 'rgba(0,0,0,0.14)')
    }
    for (const { x, y, r } of moon.craters) {
      oval(ctx, x, y, r, 0.5 * r, 'rgba(12,15,28,0.42)')
      ctx.strokeStyle = 'rgba(225,232,245,0.35)'
      ctx.lineWidth = 1.5
      ctx.beginPath()
      ctx.ellipse(x, y, r, 0.5 * r, 0, 0.15, Math.PI - 0.15)
      ctx.stroke()
    }
    // Dust that the sun catches just below the surface line.
    surface()
    ctx.lineJoin = 'round'
    stroke(ctx, 'rgba(215,224,242,0.16)', 18)
    ctx.restore()
    surface()
    stroke(ctx, '#dfe6f3', 2)
  })
}

export function drawPad(ctx: Ctx, { x1, x2, y, mult }: Pad, t: number, text: (label: string, y: number) => void) {
  const color = PAD_COLORS[mult]
  const pulse = 0.5 + 0.5 * Math.sin(4 * t)
  for (const [width, alpha] of [
    [18, 0.1 + 0.12 * pulse],
    [10, 0.2 + 0.2 * pulse],
    [5, 1],
  ]) {
    ctx.globalAlpha = alpha
    line(ctx, color, width, x1, y, x2, y)
  }
  ctx.globalAlpha = 1
  const lit = Math.floor(2 * t) % 2 === 0
  for (const x of [x1, x2]) {
    if (lit) glow(ctx, x, y - 8, 12, color)
    ctx.fillStyle = lit ? color : '#2a2f40'
    ctx.fillRect(x - 1.5, y - 10, 3, 8)
  }
  text(`×${mult}`, y + 18)
}

export function drawPod(ctx: Ctx, x: number, y: number, t: number) {
  glow(ctx, x, y, 26 + 3 * Math.sin(4 * t), '#35e0ff')
  stamp(
    ctx,
    'fuel pod',
    24,
    32,
    own => {
      fillBox(own, -7, -11, 14, 22, 7, upright(own, -11, 11, '#9ff4ff', '#1c8fb8'))
      own.fillStyle = '#0d3a52'
      own.fillRect(-7, -4.5, 14, 10)
      fillBox(own, -3, -14, 6, 4, 1.5, '#e8fbff')
      centreText(own, 'bold 9px sans-serif')
      own.fillText('F', 0, 1)
    },
    x,
    y,
  )
}
