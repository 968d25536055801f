import { expect, it } from 'vitest'
import { segDist } from './geometry'

it('measures the way to the nearest point of a segment, also of one without length', () => {
  expect(segDist(-3, 4, 0, 0, 10, 0)).toBe(5)
  expect(segDist(5, 2, 0, 0, 10, 0)).toBe(2)
  expect(segDist(13, 4, 0, 0, 10, 0)).toBe(5)
  expect(segDist(3, 4, 0, 0, 0, 0)).toBe(5)
})
