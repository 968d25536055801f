import { expect, it } from 'vitest'
import { type Capsule, fall } from './capsule'
import { collide } from './contact'
import { makeDrag, pullVec } from './drag'
import { makeLifeMark } from './lives'

it('gives a life for every mark, also for several passed at once', () => {
  const earned = makeLifeMark(10000)
  expect([9999, 10000, 10001, 45000, 49999, 50000].map(earned)).toEqual([0, 1, 0, 3, 0, 1])
})

it('takes caught and lost capsules out, each once', () => {
  const capsules: Capsule<'R' | 'T'>[] = [
    { x: 0, y: 0, type: 'R' },
    { x: 5, y: 95, type: 'T' },
    { x: 9, y: 50, type: 'T' },
  ]
  expect(fall(capsules, 10, 100, ({ x }) => x === 9).map(({ x }) => x)).toEqual([9])
  expect(capsules).toEqual([{ x: 0, y: 10, type: 'R' }])
})

it('bounces a ball off with the speed of what it meets, and never draws it back', () => {
  const ball = { x: 8, y: 0, vx: -100, vy: 30 }
  expect(collide(ball, { x: 0, y: 0, vx: 50 }, 10, 0.9)).toBe(150)
  expect(ball).toEqual({ x: 10, y: 0, vx: 185, vy: 30 })
  ball.x = 9
  expect(collide(ball, { x: 0, y: 0 }, 10, 0.9)).toBeLessThan(0)
  expect(ball).toEqual({ x: 10, y: 0, vx: 185, vy: 30 })
  expect(collide(ball, { x: 0, y: 0 }, 10, 0.9)).toBeUndefined()
})

it('shoots back along the drag of the finger that came first, and never when that finger was lost', () => {
  const drag = makeDrag()
  expect(drag.press(100, 100, 1)).toBe(true)
  expect(drag.press(10, 10, 2)).toBe(false)
  drag.move(0, 0, 2)
  expect(drag.release(0, 0, 2, undefined)).toBeUndefined()
  const pull = drag.release(60, 100, 1, undefined)!
  expect(pullVec(pull, 12)).toEqual({ angle: 0, length: 40 })
  expect(pullVec(pull, 41)).toBeUndefined()
  drag.press(10, 10, 1)
  expect(drag.release(60, 10, 1, true)).toBeUndefined()
  expect(drag.now()).toBeUndefined()
})
