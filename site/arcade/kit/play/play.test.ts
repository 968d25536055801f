import { expect, it } from 'vitest'
import { type Capsule, fall } from './capsule'
import { collide } from './contact'
import { makeDrag, pullVec } from './drag'
import { makeLifeMark } from './lives'
import { makeTouches } from './touches'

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

it('forgets fingers that were lifted during a pause, and only those', () => {
  const pointer = { x: 0, y: 0, down: false }
  const touches = makeTouches<'jump' | 'duck'>({ pointer })
  const press = (id: number, act: 'jump' | 'duck') => {
    pointer.down = true
    touches.press(id, act)
  }
  press(1, 'duck')
  press(2, 'jump')
  pointer.down = false
  touches.release(2)
  expect([touches.holds('duck'), touches.holds('jump')]).toEqual([true, false])
  press(3, 'jump')
  // No release is heard of.
  pointer.down = false
  expect([touches.holds('duck'), touches.holds('jump')]).toEqual([false, false])
})

it('shoots back along the drag of the finger that pressed last, and not after a release during a pause', () => {
  const pointer = { x: 0, y: 0, down: false }
  const drag = makeDrag({ pointer })
  const press = (x: number, y: number, id: number) => {
    pointer.down = true
    drag.press(x, y, id)
  }
  const release = (x: number, y: number, id: number) => {
    pointer.down = false
    return drag.release(x, y, id)
  }
  press(10, 10, 1)
  press(100, 100, 2)
  drag.move(0, 0, 1)
  expect(release(0, 0, 1)).toBeUndefined()
  const pull = release(60, 100, 2)!
  expect(pullVec(pull, 12)).toEqual({ angle: 0, length: 40 })
  expect(pullVec(pull, 41)).toBeUndefined()
  press(10, 10, 1)
  pointer.down = false
  expect(drag.now()).toBeUndefined()
})
