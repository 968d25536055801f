import { expect, it } from 'vitest'
import { dice } from '../../kit/basics/random'
import { ways } from '../../kit/play/ways.testing'
import { type Game, GROUND, newGame, PX, press, step } from './rules'

const FRAME = 1 / 60
/** Frames between two decisions. */
const HOLD = 6
const MOVES = ['run', 'jump', 'duck'] as const

/** Plays every way of jumping and ducking; gives the seconds until no runner is left, `most` at most. */
function survives(seed: number, from: Partial<Game>, most: number): number {
  const start = { game: { ...newGame(), ...from }, frame: 0 }
  const layers = ways(
    start,
    {
      copy: ({ game, frame }) => ({
        frame,
        game: { ...game, obstacles: game.obstacles.map(thing => ({ ...thing })), items: [] },
      }),
      play(at, move: (typeof MOVES)[number]) {
        const { game } = at
        if (move === 'jump' && !game.pressed) press(game)
        for (let i = 0; i < HOLD; i++) {
          // Each frame has its own dice, and nobody earns more: all runners meet the same desert.
          game.bonus = 0
          step(game, FRAME, { jump: move === 'jump', duck: move === 'duck' }, dice(10007 * seed + at.frame++))
        }
        return !game.dead
      },
      like: ({ game: { y, vy, jumpHeld } }) => `${Math.round(y / 8)} ${Math.round(vy / 120)} ${jumpHeld}`,
    },
    MOVES,
  )
  for (let t = 0; t < most; t += HOLD * FRAME) if (!layers.next().value.length) return t
  return most
}

it.each([
  [1, {}],
  [2, { dist: 5000, speed: 480 }],
  [3, { dist: 12000, speed: 650 }],
  [4, { dist: 90000, speed: 950 }],
])('leaves a way through desert %i, which starts with %o', (seed, from) => {
  expect(survives(seed, from, 40)).toBe(40)
})

/** Runs on until something other than the announcements happens. */
function run(game: Game, duck = false): string {
  for (let i = 0; i < 900; i++) {
    const event = step(game, FRAME, { jump: false, duck }, dice(1)).find(({ kind }) => kind !== 'milestone')
    if (event) return event.kind
  }
  return 'nothing'
}

it.each([30, 60, 144])('jumps as high with %i frames a second, and half as high when let go', rate => {
  const top = (jump: boolean) => {
    const game = newGame()
    press(game)
    let height = 0
    while (!game.onGround) {
      step(game, 1 / rate, { jump, duck: false }, dice(1))
      height = Math.max(height, GROUND - game.y)
    }
    return height
  }
  expect(Math.abs(top(true) - 111)).toBeLessThan(2)
  expect(Math.abs(top(false) - 55)).toBeLessThan(2)
})

it.each([
  [418, 'crash', 'crash'],
  [382, 'crash', 'passed'],
  [335, 'passed', 'passed'],
])('lets a bird at %i meet a standing runner (%s) and a ducking one (%s)', (y, standing, ducking) => {
  const game = (): Game => ({ ...newGame(), spawnD: 1e6, obstacles: [{ kind: 'bird', x: 400, y, w: 42, h: 22 }] })
  expect(run(game())).toBe(standing)
  expect(run(game(), true)).toBe(ducking)
})

it('spends the shield on one cactus of a group', () => {
  const cactus = (x: number) => ({ kind: 'cactus' as const, x, y: 396, w: 20, h: 44, arms: 0 })
  const game: Game = { ...newGame(), spawnD: 1e6, shield: true, obstacles: [cactus(400), cactus(426)] }
  expect([run(game), run(game)]).toEqual(['blocked', 'crash'])
})

it('jumps on landing when pressed just before, and keeps the wings from a held key', () => {
  const game = { ...newGame(), wingsT: 5 }
  press(game)
  press(game, true)
  expect(game.airJumps).toBe(1)
  expect(press(game)).toEqual([{ kind: 'flap' }])
  Object.assign(game, { y: 430, vy: 300 })
  press(game)
  expect(run(game)).toBe('land')
  expect(game).toMatchObject({ onGround: false, airJumps: 1 })
})

it('pays more for gems in a row, until one is missed', () => {
  const game = newGame()
  const points = Array.from({ length: 15 }, (_, i) => {
    game.items = [{ kind: 'gem', x: i === 13 ? -40 : PX, y: 410 }]
    const [event] = step(game, 0.001, { jump: false, duck: false }, dice(1))
    return event?.kind === 'gem' ? event.points : 0
  })
  expect(points).toEqual([10, 10, 10, 20, 20, 20, 30, 30, 30, 40, 40, 40, 50, 0, 10])
})
