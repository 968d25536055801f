import { expect, it } from 'vitest'
import { segmentDistance } from './geometry'

it('measures the way to the nearest point of a segment, also of one without length', () => {
  expect(segmentDistance(-3, 4, 0, 0, 10, 0)).toBe(5)
  expect(segmentDistance(5, 2, 0, 0, 10, 0)).toBe(2)
  expect(segmentDistance(13, 4, 0, 0, 10, 0)).toBe(5)
  expect(segmentDistance(3, 4, 0, 0, 0, 0)).toBe(5)
})
