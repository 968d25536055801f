/** The ground: one height every 20 pixels, with flat pads in it. */
import type { Helpers } from '../../contract'
import type { Point } from '../../kit/basics/geometry'
import { clamp } from '../../kit/basics/number'

export const W = 800
export const H = 600
const SEG = 20
const N = W / SEG

export type Chance = Pick<Helpers, 'rand' | 'randInt'>

export type Pad = { x1: number; x2: number; y: number; mult: 2 | 3 | 5 }

export type Moon = {
  /** Heights of the 41 points, from the left edge to the right one. */
  terr: number[]
  pads: Pad[]
  /** Only to look at. */
  craters: (Point & { r: number })[]
}

/** The height of the ground under x. */
export function groundAt({ terr }: Moon, x: number): number {
  const at = clamp(x, 0, W - 0.001) / SEG
  const i = Math.floor(at)
  return terr[i] + (terr[i + 1] - terr[i]) * (at - i)
}

export function genTerrain(level: number, chance: Chance): Moon {
  const { rand, randInt } = chance
  const rough = Math.min(85, 50 + 3 * level)
  const terr = [rand(380, 540)]
  while (terr.length <= N) terr.push(clamp(terr[terr.length - 1] + rand(-rough, rough), 240, 570))

  const pads: Pad[] = []
  const taken = new Set<number>()
  function flatten(s: number, w: number, mult: Pad['mult']) {
    for (let i = s; i <= s + w; i++) {
      terr[i] = terr[s]
      taken.add(i)
    }
    pads.push({ x1: SEG * s, x2: SEG * (s + w), y: terr[s], mult })
  }
  const free = (s: number, w: number) => {
    for (let i = s - 2; i <= s + w + 2; i++) if (taken.has(i)) return false
    return true
  }
  const shrink = Math.min(1, Math.floor((level - 1) / 3))
  for (const [mult, w] of [
    [2, 4 - shrink],
    [3, 3 - shrink],
    [5, 2],
  ] as const) {
    for (let tries = 0; tries < 200; tries++) {
      const s = randInt(1, N - w - 1)
      if (!free(s, w)) continue
      flatten(s, w, mult)
      break
    }
  }

  const moon: Moon = { terr, pads, craters: [] }
  moon.craters = Array.from({ length: 14 }, () => {
    const x = rand(0, W)
    return { x, y: groundAt(moon, x) + rand(15, 120), r: rand(4, 14) }
  })
  return moon
}
