import { describe, expect, it } from 'vitest'
import { dice } from '../../kit/basics/random'
import { LANE, rackPins } from './lane'
import { aim, finishRoll, type Game, newGame, place, release, setSpin, step } from './rules'
import { marks, scoreFrames } from './score'

const game = (...rolls: number[]) => rolls
const repeat = (count: number, ...rolls: number[]) => Array(count).fill(rolls).flat()

describe('the score sheet', () => {
  it.each([
    ['a perfect game', repeat(12, 10), 300, ['X', 'X', 'X']],
    ['spares all the way', [...repeat(10, 5, 5), 5], 150, ['5', '/', '5']],
    ['nothing at all', repeat(20, 0), 0, ['-', '-']],
    ['strike, 7 and a spare at the end', [...repeat(18, 0), 10, 7, 3], 20, ['X', '7', '/']],
    ['a spare and a strike at the end', [...repeat(18, 0), 7, 3, 10], 20, ['7', '/', 'X']],
    ['a spare from the second ball alone', [...repeat(18, 0), 0, 10, 10], 20, ['-', '/', 'X']],
  ])('counts %s', (_what, rolls, total, tenth) => {
    expect(scoreFrames(rolls)[9]).toBe(total)
    expect(marks(rolls)[9]).toEqual(tenth)
  })

  it('leaves frames open until their bonus balls are thrown', () => {
    const first = (rolls: number[]) => scoreFrames(rolls).slice(0, 3)
    expect(first(game(10, 7))).toEqual([null, null, null])
    expect(first(game(10, 7, 2))).toEqual([19, 28, null])
    expect(first(game(0, 10))).toEqual([null, null, null])
    expect(first(game(0, 10, 4))).toEqual([14, null, null])
    expect(marks(game(0, 10, 4))).toEqual([['-', '/'], ['4']])
    expect(scoreFrames([...repeat(18, 0), 10, 10])[9]).toBeNull()
  })
})

/** Plays on with balls that knock down exactly these pins; gives what was called. */
function knockDown(state: Game, ...rolls: number[]) {
  return rolls.map(n => {
    state.before = state.pins.length
    for (const pin of state.pins.slice(0, n)) pin.down = true
    const event = finishRoll(state)
    return event.kind === 'counted' ? event.count.message : ''
  })
}

describe('the last frame', () => {
  it.each([
    [
      [10, 7, 3],
      ['STRIKE!', '7 pins', 'SPARE!'],
    ],
    [
      [7, 3, 10],
      ['7 pins', 'SPARE!', 'STRIKE!'],
    ],
    [
      [10, 10, 4],
      ['STRIKE!', 'STRIKE!', '4 pins'],
    ],
    [
      [7, 2],
      ['7 pins', '2 pins'],
    ],
  ])('ends with %j', (rolls, called) => {
    const state = newGame()
    expect(knockDown(state, ...repeat(9, 0, 1)).slice(0, 2)).toEqual(['Miss', '1 pin'])
    expect([state.frame, state.pins.length]).toEqual([9, 10])
    expect(knockDown(state, ...rolls.slice(0, -1))).toEqual(called.slice(0, -1))
    expect(state.phase).toBe('aim')
    expect(knockDown(state, ...rolls.slice(-1))).toEqual(called.slice(-1))
    expect(state.phase).toBe('over')
  })
})

/** Throws one ball at a full rack. Gives the pins it knocks down. */
function bowl(seed: number, { x = 0, angle = 0, spin = 0, power = 0.7, fps = 60 }): number {
  const chance = dice(seed)
  const state = newGame()
  place(state, x)
  aim(state, angle)
  setSpin(state, spin)
  release(state, power, chance)
  for (let t = 0; t < 10 && !state.rolls.length; t += 1 / fps) step(state, 1 / fps, { move: 0, turn: 0 }, chance)
  expect(state.rolls, 'the ball comes to an end').toHaveLength(1)
  return state.rolls[0]
}

describe('the lane', () => {
  const mean = (shot: Parameters<typeof bowl>[1]) => {
    const falls = Array.from({ length: 30 }, (_, seed) => bowl(seed + 1, shot))
    return falls.reduce((sum, n) => sum + n) / falls.length
  }

  it('lets a good ball clear nearly all, a ball at the edge fewer, and at any frame rate alike', () => {
    const good = { x: 0.06, power: 0.8 }
    expect(mean(good)).toBeGreaterThan(8.5)
    expect(mean({ x: 0.4 })).toBeLessThan(7)
    expect(Math.abs(mean({ ...good, fps: 30 }) - mean({ ...good, fps: 144 }))).toBeLessThan(1)
  })

  it('leads a crooked ball into the gutter, past every pin', () => {
    expect(bowl(1, { x: 0.4, angle: 0.07 })).toBe(0)
  })

  it('sets the pins that stand back on their spots', () => {
    const { pins } = newGame()
    pins[0].down = true
    pins[1].x += 0.02
    const rack = rackPins(pins, true)
    expect(rack).toHaveLength(9)
    expect(rack[0]).toMatchObject({ x: -0.1524, vx: 0, down: false })
    expect(Math.max(...rack.map(pin => pin.x))).toBeLessThan(LANE)
  })
})
