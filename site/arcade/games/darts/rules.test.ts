import { describe, expect, it } from 'vitest'
import { applyDart, checkout, OPTS, optPoint, plan, scoreAt } from './rules'

const route = (rem: number, darts = 3) =>
  checkout(rem, darts)
    ?.map(({ label }) => label)
    .join(' ')
const bed = (label: string) => OPTS.find(opt => opt.label === label)!

describe('the board', () => {
  it('scores every bed where its aim point lies', () => {
    for (const opt of OPTS) {
      const { x, y } = optPoint(opt)
      expect(scoreAt(x, y)).toEqual(opt)
    }
  })

  it.each([
    [0, -99, 'T20'],
    [0, -170, 'D20'],
    [0, -170.5, 'MISS'],
    [103, 0, 'T6'],
    [0, 103, 'T3'],
    [-103, 0, 'T11'],
    [6.35, 0, 'BULL'],
    [15.9, 0, '25'],
  ])('reads %f, %f as %s', (x, y, label) => expect(scoreAt(x, y).label).toBe(label))
})

it.each([
  [40, 'D20', 0, false],
  [40, 'S20', 20, false],
  [40, 'T20', 40, true],
  [3, 'S2', 3, true],
  [20, 'S20', 20, true],
  [50, 'BULL', 0, false],
])('from %i, %s leaves %i', (rem, label, left, bust) => {
  expect(applyDart(rem, bed(label))).toEqual({ rem: left, bust, win: left === 0 })
})

describe('the way to finish', () => {
  it.each([
    [170, 'T20 T20 BULL'],
    [167, 'T20 T19 BULL'],
    [164, 'T19 T19 BULL'],
    [160, 'T20 T20 D20'],
    [158, 'T19 T17 BULL'],
    [154, 'T19 T19 D20'],
    [141, 'T17 BULL D20'],
    [121, 'T17 T10 D20'],
    [110, 'T20 BULL'],
    [109, 'T20 T3 D20'],
    [102, 'T19 S5 D20'],
    [99, 'T19 S2 D20'],
    [65, '25 D20'],
    [62, 'D11 D20'],
    [50, 'BULL'],
    [41, 'S1 D20'],
    [25, 'T3 D8'],
    [7, 'T1 D2'],
    [2, 'D1'],
  ])('from %i is %s', (rem, way) => expect(route(rem)).toBe(way))

  it('is missing where there is none, and never leads astray', () => {
    const none = Array.from({ length: 175 }, (_, rem) => rem).filter(rem => !checkout(rem, 3))
    expect(none).toEqual([0, 1, 159, 162, 163, 165, 166, 168, 169, 171, 172, 173, 174])
    expect([route(99, 2), route(41, 1)]).toEqual([undefined, undefined])
    for (let rem = 2; rem <= 170; rem++) {
      const way = checkout(rem, 3) ?? []
      expect(way.reduce((left, hit) => applyDart(left, hit).rem, rem)).toBe(way.length ? 0 : rem)
    }
  })

  it.each([
    [501, 3, 'T20'],
    [170, 3, 'T20'],
    [159, 3, 'T20'],
    [90, 3, 'BULL'],
    [90, 1, 'T18'],
    [45, 1, 'S5'],
    [43, 1, 'T1'],
    [3, 1, 'S1'],
    [4, 1, 'D2'],
  ])('with %i left and %i darts begins at %s', (rem, darts, label) => expect(plan(rem, darts).label).toBe(label))
})
