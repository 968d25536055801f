import { expect, it } from 'vitest'
import type { PointerKind } from '../../contract'
import { type Capsule, fall } from './capsule'
import { collide } from './contact'
import { makeDrag, pullVec } from './drag'
import { makeLifeMark } from './lives'
import { makeThumbs } from './thumbs'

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

it.each([
  ['the last thumb leads, and the other takes over', 0, '1 2 3 2 none'],
  ['a tap beside a thumb that steers leads nowhere', 0.2, '1 2 none'],
])('%s', (_, wait, way) => {
  const led: string[] = []
  const thumbs = makeThumbs(to => led.push(to ? `${to.x}` : 'none'))
  const press = (type: PointerKind, x: number, pointerId: number) =>
    thumbs.pointer(type, x, 0, { button: 0, pointerId, pointerType: 'touch' }, wait)
  press('down', 1, 1)
  thumbs.step(0.3)
  press('move', 2, 1)
  press('down', 3, 2)
  thumbs.step(0.1)
  press('up', 3, 2)
  press('up', 2, 1)
  expect(led.join(' ')).toBe(way)
})

it('lets a thumb steer that comes down beside one that rests after a tap', () => {
  let x: number | undefined
  const thumbs = makeThumbs(to => {
    x = to?.x
  })
  const press = (x: number, pointerId: number) =>
    thumbs.pointer('down', x, 0, { button: 0, pointerId, pointerType: 'touch' }, 0.2)
  press(1, 1)
  thumbs.step(0.5)
  press(2, 2)
  thumbs.step(0.3)
  expect(x).toBe(2)
})
