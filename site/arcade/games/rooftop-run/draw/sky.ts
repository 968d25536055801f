/** Dusk over the city: what lies behind the roofs. */
import {
  type Ctx,
  disc,
  makeCanvas,
  once,
  type Picture,
  painted,
  paste,
  stops,
  upright,
} from '../../../kit/basics/draw'
import { wrap } from '../../../kit/basics/number'
import { hash } from '../../../kit/basics/random'
import { roll } from '../../../kit/paint/stamp'
import { H, W } from '../rules'

type Skyline = {
  /** Its share of the runner's speed. */
  par: number
  /** How many buildings there are until the first comes round again, and the room for each. */
  count: number
  bw: number
  /** The ground that heights are measured from, the least height, and how much chance adds to it. */
  base: number
  hmin: number
  hvar: number
  color: string
  windows?: string
  /** Sets its chance apart from the other skyline's. */
  off: number
}

const FAR: Skyline = { par: 0.12, count: 32, bw: 64, base: H - 70, hmin: 70, hvar: 150, color: '#4a2a5e', off: 0 }
const NEAR: Skyline = {
  par: 0.35,
  count: 24,
  bw: 90,
  base: H - 30,
  hmin: 90,
  hvar: 160,
  color: '#2a1a3e',
  windows: 'rgba(255,210,120,0.55)',
  off: 100,
}

const dusk = painted(W, H, ctx => {
  const air = upright(ctx, 0, H, '#1a1342', '#ffb36b')
  air.addColorStop(0.45, '#6b2f6b')
  air.addColorStop(0.8, '#e2704a')
  ctx.fillStyle = air
  ctx.fillRect(0, 0, W, H)
  ctx.fillStyle = stops(ctx.createRadialGradient(560, 300, 0, 560, 300, 160), {
    0: 'rgba(255,244,200,1)',
    0.26: 'rgba(255,232,170,0.95)',
    0.3: 'rgba(255,190,110,0.5)',
    1: 'rgba(255,140,70,0)',
  })
  disc(ctx, 560, 300, 160)
})

function paintSkyline({ count, bw, base, hmin, hvar, color, windows, off }: Skyline): Picture {
  const canvas = makeCanvas(count * bw, H)
  const ctx = canvas.ctx
  for (let i = 0; i < count; i++) {
    const x = i * bw
    const w = bw - 6 - 14 * hash(i + off + 9)
    const top = base - hmin - hvar * hash(i + off)
    ctx.fillStyle = color
    ctx.fillRect(x, top, w, H - top)
    if (hash(i + off + 3) > 0.6) ctx.fillRect(x + w / 2 - 1, top - 18, 2, 18)
    // The evening sun catches the edges that face it.
    ctx.fillStyle = 'rgba(255,150,100,0.2)'
    ctx.fillRect(x, top, w, 1.5)
    if (!windows) continue
    ctx.fillStyle = windows
    for (let xx = x + 6; xx < x + w - 8; xx += 12) {
      for (let yy = top + 10; yy < H - 10; yy += 16) {
        if (hash(31 * i + 0.7 * xx + yy) > 0.78) ctx.fillRect(xx, yy, 5, 7)
      }
    }
  }
  // Haze from the streets.
  ctx.globalCompositeOperation = 'source-atop'
  ctx.fillStyle = upright(ctx, H - 190, H, 'rgba(226,112,74,0)', 'rgba(226,112,74,0.42)')
  ctx.fillRect(0, 0, canvas.w, H)
  return canvas
}

const skylines = once(() => [FAR, NEAR].map(layer => ({ strip: paintSkyline(layer), par: layer.par })))

export function drawSky(ctx: Ctx, camX: number, t: number) {
  paste(ctx, dusk(), 0, 0)
  ctx.fillStyle = '#fff'
  for (let i = 0; i < 40; i++) {
    ctx.globalAlpha = Math.max(0, 0.3 + 0.3 * Math.sin(2 * t + i))
    ctx.fillRect(wrap(hash(i) * W - 0.02 * camX, W), 140 * hash(i + 50), 2, 2)
  }
  ctx.globalAlpha = 1
  for (const { strip, par } of skylines()) roll(ctx, strip, par * camX, 0)
}
