import { clamp } from '../../../kit/basics/number'
import type { Point, Speck } from './body'
import { mkBody, newWorld, type World } from './engine'
import { type Kit, LEVELS } from './levels'
import type { Mat } from './materials'

/** A real number from a up to, not including, b. */
export type Rand = (a: number, b: number) => number

const BLOB_HP = [1400, 3200, 5200]

/** A fresh world with level n in it. The layout is always the same; chance only decorates it. */
export function buildLevel(n: number, rand: Rand): World {
  const world = newWorld()
  mkBody(world, { kind: 'static', mat: 'rock', ground: true, x: 1000, y: 400, hw: 4000, hh: 400 })
  LEVELS[n].build(makeKit(world, rand))
  return world
}

function makeKit(world: World, rand: Rand): Kit {
  function box(mat: Mat, cx: number, bot: number, w: number, h: number): number {
    mkBody(world, {
      kind: mat === 'rock' ? 'static' : mat === 'tnt' ? 'tnt' : 'block',
      mat,
      x: cx,
      y: -(bot + h / 2),
      hw: w / 2,
      hh: h / 2,
      cracks: mkCracks(w, h, rand),
      specks: mkSpecks(w, h, rand),
    })
    return bot + h
  }
  const kit: Kit = {
    post: (mat, cx, bot, h = 80, thickness = 16) => box(mat, cx, bot, thickness, h),
    plank: (mat, cx, bot, w = 120, thickness = 16) => box(mat, cx, bot, w, thickness),
    cube: (mat, cx, bot, size = 40) => box(mat, cx, bot, size, size),
    tnt: (cx, bot, size = 40) => box('tnt', cx, bot, size, size),
    frame(mat, cx, bot, w, h) {
      kit.post(mat, cx - w / 2 + 8, bot, h)
      kit.post(mat, cx + w / 2 - 8, bot, h)
      return kit.plank(mat, cx, bot + h, w)
    },
    rock: (cx, bot, w, h) => box('rock', cx, bot, w, h),
    boulder(cx, bot, r) {
      const specks = mkSpecks(2 * r, 2 * r, rand)
      mkBody(world, { kind: 'boulder', mat: 'boulder', x: cx, y: -(bot + r), r, roll: 1.2, specks })
      return bot + 2 * r
    },
    blob(cx, bot, r = 16, tier = 1) {
      const blob = { tier, ph: rand(0, 6), scared: 0 }
      mkBody(world, { kind: 'blob', mat: 'blob', x: cx, y: -(bot + r), r, roll: 6, hp: BLOB_HP[tier - 1], blob })
      return bot + 2 * r
    },
  }
  return kit
}

/** Four lines from the edge towards the middle, in the piece's own frame; they show as the piece weakens. */
function mkCracks(w: number, h: number, rand: Rand): Point[][] {
  return Array.from({ length: 4 }, () => {
    const along = rand(-0.5, 0.5)
    const end = rand(0, 1) < 0.5 ? -0.5 : 0.5
    let at = rand(0, 1) < 0.5 ? { x: along * w, y: end * h } : { x: end * w, y: along * h }
    const line = [at]
    for (let i = 0; i < 3; i++) {
      at = { x: at.x * 0.55 + rand(-0.15, 0.15) * w, y: at.y * 0.55 + rand(-0.15, 0.15) * h }
      line.push(at)
    }
    return line
  })
}

function mkSpecks(w: number, h: number, rand: Rand): Speck[] {
  const length = clamp(Math.floor((w * h) / 260), 3, 14)
  return Array.from({ length }, () => ({
    x: rand(-0.425, 0.425) * w,
    y: rand(-0.425, 0.425) * h,
    size: rand(1, 3.2),
  }))
}
