import { expect, it } from 'vitest'
import { flippedBy, litCount, makeLevel, PACKS, solveMin, starsFor, toggle } from './rules'

const PARS = [
  [2, 2, 3, 3, 4, 4, 5, 5],
  [3, 4, 4, 5, 6, 7, 7, 8, 9, 9, 10, 11, 12, 12, 13],
  [7, 8, 9, 10, 11, 12, 12, 13, 14, 15, 16, 17],
  [3, 4, 5, 6, 7, 8, 7, 8, 7, 8],
]

it('makes levels that go dark in exactly their par', () => {
  PACKS.forEach(({ n, count, wrap }, p) => {
    for (let i = 0; i < count; i++) {
      const { lights, par } = makeLevel(p, i)
      expect(par).toBe(PARS[p][i])
      const { presses, count } = solveMin(n, lights, wrap)!
      expect(count).toBe(par)
      presses.forEach((pressed, cell) => {
        if (pressed) toggle(lights, n, cell, wrap)
      })
      expect(litCount(lights)).toBe(0)
    }
  })
})

/** Tries every set of presses. */
function fewest(lights: number[], n: number, wrap: boolean): number | undefined {
  const masks = lights.map((_, cell) => flippedBy(n, cell, wrap).reduce((mask, k) => mask | (1 << k), 0))
  const wanted = lights.reduce((mask, light, cell) => mask | (light << cell), 0)
  let best: number | undefined
  for (let set = 0; set < 1 << lights.length; set++) {
    let result = 0
    let count = 0
    for (let cell = 0; cell < lights.length; cell++) {
      if (!((set >> cell) & 1)) continue
      result ^= masks[cell]
      count++
    }
    if (result === wanted) best = Math.min(best ?? count, count)
  }
  return best
}

it('finds the fewest presses there are, and none where nothing helps', () => {
  for (const [n, wrap] of [
    [3, false],
    [3, true],
    [4, false],
    [4, true],
  ] as const) {
    for (let seed = 1; seed < 12; seed++) {
      const lights = Array.from({ length: n * n }, (_, cell) => ((seed * 7919 * (cell + 3)) >> (cell % 5)) & 1)
      expect(solveMin(n, lights, wrap)?.count).toBe(fewest(lights, n, wrap))
    }
  }
  expect(solveMin(5, [1, ...new Array(24).fill(0)], false)).toBeUndefined()
})

it('rates by par, with two stars at most after a hint', () => {
  expect([4, 5, 9, 10].map(moves => starsFor(moves, 4, false))).toEqual([3, 2, 2, 1])
  expect([4, 9, 10].map(moves => starsFor(moves, 4, true))).toEqual([2, 2, 1])
})
