import { expect, it } from 'vitest'
import { dice } from '../../kit/basics/random'
import { ways } from '../../kit/play/ways.testing'
import { reach } from './jump'
import { type Game, newGame, pressJump, pressSlide, step } from './rules'

const FRAME = 1 / 60
/** Frames between two decisions. */
const HOLD = 6
const MOVES = ['run', 'jump', 'slide'] as const

/** Plays every way of jumping and sliding; gives the seconds until no runner is left, `most` at most. */
function survives(seed: number, from: Partial<Game>, most: number): number {
  const start = { game: { ...newGame(), ...from }, frame: 0 }
  const layers = ways(
    start,
    {
      copy: ({ game, frame }) => ({ frame, game: { ...game, roofs: [...game.roofs], coins: [] } }),
      play(at, move: (typeof MOVES)[number]) {
        if (move === 'jump') pressJump(at.game)
        if (move === 'slide') pressSlide(at.game)
        const held = { jump: move === 'jump', slide: move === 'slide' }
        // Each frame has its own dice, so that all runners meet the same city.
        for (let i = 0; i < HOLD; i++) step(at.game, FRAME, held, dice(10007 * seed + at.frame++))
        return !at.game.dead
      },
      like: ({ game: { y, vy, jumpHeld, slideHeld } }) =>
        `${Math.round(y / 10)} ${Math.round(vy / 120)} ${jumpHeld} ${slideHeld}`,
    },
    MOVES,
  )
  for (let t = 0; t < most; t += HOLD * FRAME) if (!layers.next().value.length) return t
  return most
}

it.each([
  [1, 0, 330],
  [2, 5000, 430],
  [3, 12000, 600],
  [4, 90000, 780],
])('leaves a way over the roofs of city %i from %i pixels on, at a speed of %i', (seed, camX, speed) => {
  const roofs = newGame().roofs.map(roof => ({ ...roof, x: roof.x + camX }))
  expect(survives(seed, { camX, speed, roofs }, 40)).toBe(40)
})

const IDLE = { jump: false, slide: false }

/** Runs on, without new roofs, and tells all that happens up to an event of this kind. */
function until(game: Game, kind: string, held = IDLE, rate = 60): string[] {
  const kinds: string[] = []
  while (!kinds.includes(kind) && kinds.length < 50) {
    kinds.push(...step(game, 1 / rate, held, dice(1)).map(event => event.kind))
  }
  return kinds
}
/** A game on one endless roof, the first landing behind it. */
function onRoof(from: Partial<Game> = {}): Game {
  const game = { ...newGame(), roofs: [{ x: -300, w: 1e6, y: 330, seed: 7 }], ...from }
  until(game, 'land')
  return game
}

it.each([30, 60, 144])('carries a full jump as far as the roofs count on, with %i frames a second', rate => {
  const game = onRoof()
  const from = game.camX
  pressJump(game)
  until(game, 'land', { jump: true, slide: false }, rate)
  expect(Math.abs(game.camX - from - reach(330, 0))).toBeLessThan(18)
})

it.each([
  ['standing', IDLE, 'died'],
  ['sliding', { jump: false, slide: true }, 'milestone'],
])('meets a sign %s', (_, held, end) => {
  const game = onRoof({ nextMile: 60 })
  game.roofs[0].sign = { x: 500, text: 'BAR', color: '#ff4fa3' }
  if (held.slide) pressSlide(game)
  expect(until(game, end, held)).toEqual([end])
})

it('still jumps just after an edge, and on landing when pressed just before', () => {
  const game = onRoof()
  game.roofs[0].w = game.camX + 460
  while (game.ground) step(game, FRAME, IDLE, dice(1))
  step(game, 0.05, IDLE, dice(1))
  pressJump(game)
  expect(until(game, 'jump')).toEqual(['jump'])

  const next = onRoof()
  Object.assign(next, { y: 300, vy: 400, ground: undefined })
  pressJump(next)
  expect(until(next, 'jump', { jump: true, slide: false })).toEqual(['land', 'jump'])
  expect(until(next, 'land', { jump: true, slide: false })).toEqual(['land'])
  expect(step(next, FRAME, { jump: true, slide: false }, dice(1))).toEqual([])
})

it('scores no more once the runner has fallen, while the view glides on', () => {
  const game = onRoof({ taken: 3 })
  game.roofs[0].w = 500
  game.roofs.push({ ...game.roofs[0], x: 1e5 })
  expect(until(game, 'died')).toEqual(['died'])
  const { score, camX } = game
  expect(until(game, 'over')).toEqual(['over'])
  expect(game.score).toBe(score)
  expect(game.camX - camX).toBeCloseTo(0.18 * game.speed, 0)
})
