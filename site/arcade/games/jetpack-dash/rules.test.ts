import { expect, it } from 'vitest'
import { dice } from '../../kit/basics/random'
import { ways } from '../../kit/play/ways.testing'
import { type Game, newGame, PX, STAND, step } from './rules'

const FRAME = 1 / 60
/** Frames between two decisions: nobody's thumb is faster. */
const HOLD = 7

/** Plays every way of holding the jetpack and gives the seconds until no hero is left, `most` at most. */
function survives(seed: number, dist: number, most: number): number {
  const start = { game: { ...newGame(), dist }, frame: 0 }
  const layers = ways(
    start,
    {
      copy: ({ game, frame }) => ({
        frame,
        game: {
          ...game,
          obstacles: game.obstacles.map(zapper => ({ ...zapper })),
          missiles: game.missiles.map(missile => ({ ...missile })),
        },
      }),
      play(at, held) {
        for (let i = 0; i < HOLD; i++) {
          // Each frame has its own dice, so that all heroes meet the same corridor.
          step(at.game, FRAME, held, dice(10007 * seed + at.frame++))
          at.game.coinList = []
          at.game.pickups = []
        }
        return !at.game.dead
      },
      like: ({ game }) => `${Math.round(game.y / 16)} ${Math.round(game.vy / 250)}`,
    },
    [false, true],
  )
  for (let t = 0; t < most; t += HOLD * FRAME) if (!layers.next().value.length) return t
  return most
}

it.each([
  [1, 0],
  [14, 6000],
  [20, 6000],
  [29, 6000],
])('leaves a way through corridor %i from %i m on', (seed, dist) => {
  expect(survives(seed, dist, 30)).toBe(30)
})

it('spends the shield on one zapper; a second one in the same frame kills', () => {
  const beam = { x: PX, y: STAND, len: 100, ang: 0, spin: 0 }
  const run = (zappers: number) => {
    const game: Game = { ...newGame(), shield: true, obstacles: Array.from({ length: zappers }, () => ({ ...beam })) }
    return step(game, FRAME, false, dice(1)).map(({ kind }) => kind)
  }
  expect(run(1)).toEqual(['saved'])
  expect(run(2)).toEqual(['saved', 'died'])
})

it('slides as far at any frame rate', () => {
  const slid = [30, 60, 144].map(rate => {
    const game: Game = { ...newGame(), dist: 100, speed: 400, dead: true, deadT: 1.6 }
    while (!step(game, 1 / rate, true, dice(1)).length);
    return game.dist
  })
  expect(Math.max(...slid) - Math.min(...slid)).toBeLessThan(2)
})
