/** Repeatable generators, and what is drawn from chance. */
import type { Helpers } from '../../contract'

/** Park–Miller generator for textures: one seed always paints the same picture. A seed of 0 counts as 7. */
export function seeded(seed?: number): () => number {
  let state = seed || 7
  return () => {
    state = (state * 16807) % 2147483647
    return state / 2147483647
  }
}

/** Mulberry32, for repeatable levels and songs. */
export function rng(seed: number): () => number {
  let state = seed | 0
  return () => {
    state = (state + 0x6d2b79f5) | 0
    let t = Math.imul(state ^ (state >>> 15), state | 1)
    t ^= t + Math.imul(t ^ (t >>> 7), t | 61)
    return ((t ^ (t >>> 14)) >>> 0) / 4294967296
  }
}

/** The arcade's helpers of chance, repeatable: for tests and benchmarks of computer players. */
export function dice(seed: number): Pick<Helpers, 'rand' | 'randInt' | 'shuffle'> {
  const random = rng(seed)
  const randInt = (a: number, b: number) => a + Math.floor(random() * (b - a + 1))
  return {
    rand: (a, b) => a + random() * (b - a),
    randInt,
    shuffle(list) {
      for (let i = list.length - 1; i > 0; i--) {
        const j = randInt(0, i)
        ;[list[i], list[j]] = [list[j], list[i]]
      }
      return list
    },
  }
}

/** A number in [0, 1) that depends only on n: places scenery so that the same spot always looks the same. */
export function hash(n: number): number {
  const value = Math.sin(127.1 * n + 311.7) * 43758.5453
  return value - Math.floor(value)
}

/** A draw from the standard normal distribution: mean 0, spread 1. */
export function gauss(random = Math.random): number {
  const u = random() || 1e-9
  return Math.sqrt(-2 * Math.log(u)) * Math.cos(2 * Math.PI * random())
}
