/** The night city. It is painted once and copied to wherever the street lies. */
import type { Env } from '../../contract'
import { type Ctx, makeCanvas, type Picture, paste } from '../../kit/basics/draw'
import { wrap } from '../../kit/basics/number'

type Window = { x: number; y: number }

export type City = {
  far: Picture
  near: Picture
  /** The lit windows, measured from the street. */
  lit: Window[]
}

const FAR = 200
const NEAR = 120

export function makeCity({ W, rand }: Env): City {
  const lit: Window[] = []
  const far = paint(W, FAR, c => {
    for (let x = 0, w = 0; x < W; x += w + 2) {
      w = rand(30, 70)
      c.fillStyle = '#10142e'
      c.fillRect(x, 0, w, -rand(80, FAR))
    }
  })
  const near = paint(W, NEAR, c => {
    for (let x = 0, w = 0; x < W; x += w + 4) {
      w = rand(40, 90)
      const h = rand(40, NEAR)
      const seed = rand(0, 1000)
      c.fillStyle = '#0b0e22'
      c.fillRect(x, 0, w, -h)
      c.fillStyle = '#1b2147'
      c.fillRect(x, -h, w, 2)
      for (let wx = x + 7; wx + 6 < x + w - 3; wx += 14) {
        for (let wy = 8 - h; wy + 8 < -4; wy += 16) {
          const on = wrap(Math.floor(7 * wx + 13 * wy + seed), 5) < 2
          c.fillStyle = on ? '#ffd36b' : '#151a36'
          c.fillRect(wx, wy, 6, 8)
          if (on) lit.push({ x: wx, y: wy })
        }
      }
    }
  })
  return { far, near, lit }
}

/** Painted upwards from the bottom edge, which is y 0. */
function paint(w: number, h: number, buildings: (ctx: Ctx) => void) {
  return makeCanvas(w, h, c => {
    c.translate(0, h)
    buildings(c)
  })
}

export function drawFar(ctx: Ctx, { far }: City, ground: number) {
  paste(ctx, far, 0, ground - FAR)
}

/** Here and there a window flickers. */
export function drawNear(ctx: Ctx, { near, lit }: City, ground: number, t: number) {
  paste(ctx, near, 0, ground - NEAR)
  ctx.fillStyle = '#fff2b3'
  for (const { x, y } of lit) {
    if (wrap(Math.floor(0.5 * t + x + y), 23) === 0) ctx.fillRect(x, ground + y, 6, 8)
  }
}
