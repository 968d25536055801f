import { expect, it } from 'vitest'
import { clamp } from '../../kit/basics/number'
import { dice } from '../../kit/basics/random'
import { FOOT, type Game, grav, type Hands, newGame, step } from './rules'

const FRAME = 1 / 60
const IDLE: Hands = { rot: 0, thr: false }

/** Steepest lean, and pixels a second towards the pad. */
type Style = readonly [lean: number, speed: number]
const STYLES: readonly Style[] = [0.6, 0.9, 1.2].flatMap(lean => [60, 90, 120].map(speed => [lean, speed] as const))

/** Flies over a pad while it falls, and brakes late. */
function pilot({ lander, moon, level, wind }: Game, target: number, [steepest, speed]: Style): Hands {
  const pad = moon.pads[target]
  const off = (pad.x1 + pad.x2) / 2 - lander.x
  const drop = pad.y - FOOT - lander.y
  const over = Math.abs(off) < (pad.x2 - pad.x1) / 2 - 14
  const drift = clamp(0.6 * off, -speed, speed) - lander.vx
  const lean = clamp((1.6 * drift - wind) / 105, -steepest, steepest) * (over && drop < 40 ? 0.25 : 1)
  const turn = lean - lander.a - 0.12 * lander.spin
  const brake = Math.max(25, 105 * Math.cos(lean) - grav(level))
  const fastest = Math.sqrt(Math.max(0, 1.5 * brake * (drop - 6)) + 300)
  const sideways = Math.abs(drift) > 12 && Math.abs(lean) > 0.1 && lander.vy > 0
  return { rot: Math.abs(turn) < 0.03 ? 0 : Math.sign(turn), thr: lander.vy > fastest || sideways }
}

function lands(level: number, seed: number, target: number, style: Style): boolean {
  const chance = dice(seed)
  const game = newGame(level, chance)
  while (game.phase === 'fly') step(game, FRAME, pilot(game, target, style), chance)
  return game.phase === 'landed'
}

it.each([1, 4, 8, 13])('has a pad within reach on nearly every moon of level %i', level => {
  const moons = Array.from({ length: 20 }, (_, seed) => seed)
  const open = moons.filter(seed => STYLES.some(style => [0, 1, 2].some(target => lands(level, seed, target, style))))
  expect(open.length).toBeGreaterThanOrEqual(level < 13 ? 20 : 15)
})

/** A lander that touches the middle of the first pad with its next move. */
function above(touch: Partial<Game['lander']>, sunk = 0) {
  const chance = dice(4)
  const game = newGame(1, chance)
  const { x1, x2, y } = game.moon.pads[0]
  Object.assign(game.lander, { x: (x1 + x2) / 2, y: y - FOOT + sunk, vx: 0, vy: 10, ...touch })
  const [event] = step(game, 1e-6, IDLE, chance)
  return { game, event, chance }
}

it.each<[Partial<Game['lander']>, RegExp, number?]>([
  [{ vy: 41.9 }, /^Landed/],
  [{ vy: 42 }, /^Too fast/],
  [{ vx: 22 }, /^Drifting/],
  [{ a: 0.22 }, /^Not upright/],
  [{ vy: 42, a: 0.3 }, /^Too fast/],
  [{ a: 1.4 }, /^Crashed/, 9],
  [{ vy: 14, vx: 7, a: 0.07 }, /^PERFECT/],
])('judges a touchdown with %o', (touch, msg, sunk = 0) => {
  expect(above(touch, sunk).game.msg).toMatch(msg)
})

it('gives the same moon again after a crash, and ends with the last lander', () => {
  const { game, chance } = above({ vy: 60 })
  const { moon } = game
  const wait = () => {
    while (game.phase === 'crash') step(game, FRAME, IDLE, chance)
  }
  wait()
  expect(game).toMatchObject({ phase: 'fly', lives: 2, level: 1 })
  expect(game.moon).toBe(moon)
  for (let i = 0; i < 2; i++) {
    while (game.phase === 'fly') step(game, FRAME, IDLE, chance)
    wait()
  }
  expect(game).toMatchObject({ phase: 'over', lives: 0 })
})
