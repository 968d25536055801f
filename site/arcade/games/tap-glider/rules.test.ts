import { expect, it } from 'vitest'
import { dice } from '../../kit/basics/random'
import { ways } from '../../kit/play/ways.testing'
import { addPillar, flap, type Game, inGap, newGame, PX, step } from './rules'

const FRAME = 1 / 60
/** Frames between two decisions to flap or not: nobody taps faster. */
const HOLD = 9

/** Plays every way of flapping and gives the seconds until no plane is left, `most` at most. */
function survives(seed: number, passed: number, most: number): number {
  const start = { game: { ...newGame(), passed, started: true }, frame: 0 }
  const layers = ways(
    start,
    {
      copy: ({ game, frame }) => ({ frame, game: { ...game, pillars: game.pillars.map(pillar => ({ ...pillar })) } }),
      play(at, tapped) {
        if (tapped) flap(at.game)
        for (let i = 0; i < HOLD; i++) {
          // Each frame has its own dice, so that all planes meet the same pillars.
          step(at.game, FRAME, dice(10007 * seed + at.frame++))
          Object.assign(at.game, { stars: [], shieldPU: undefined, dblPU: undefined })
        }
        return !at.game.dead
      },
      like: ({ game }) => `${Math.round(game.y / 12)} ${Math.round(game.vy / 150)}`,
    },
    [false, true],
  )
  for (let t = 0; t < most; t += HOLD * FRAME) if (!layers.next().value.length) return t
  return most
}

it.each([
  [1, 0],
  [2, 20],
  [3, 40],
  [4, 100],
  [5, 100],
])('leaves a way past the pillars of sky %i from the %ith on', (seed, passed) => {
  expect(survives(seed, passed, 40)).toBe(40)
})

/** Flies straight through the middle of the gaps, or `skim` pixels under their upper edge. */
function pass(game: Game, count: number, skim?: number): string[] {
  const told: string[] = []
  for (const goal = game.passed + count; game.passed < goal; ) {
    const next = game.pillars.find(({ passed }) => !passed)
    if (next) game.y = skim === undefined ? inGap(next).y : next.top + 7 + skim
    game.vy = 0
    for (const event of step(game, FRAME, dice(1))) told.push(event.kind)
  }
  return told
}

it('pays more for every close pass in a row, five at most, doubled for eight pillars', () => {
  const game = { ...newGame(), started: true }
  const gains = Array.from({ length: 7 }, () => {
    const { score } = game
    pass(game, 1, 5)
    return game.score - score
  })
  expect(gains).toEqual([2, 3, 4, 5, 6, 6, 6])
  Object.assign(game, { score: 0, dbl: 8, stars: [] })
  const told = pass(game, 9)
  expect(game.score - 3 * told.filter(kind => kind === 'star').length).toBe(17)
  expect(told).toContain('single')
  expect(told).toContain('medal')
})

it('is saved once from a pillar, never from the ground', () => {
  const game: Game = { ...newGame(), started: true, shield: true }
  addPillar(game, dice(2))
  const [pillar] = game.pillars
  Object.assign(pillar, { x: PX, top: 300 })
  game.y = 200
  const told: string[] = []
  for (let i = 0; i < 120 && !game.dead; i++) {
    if (game.y > 230) flap(game)
    for (const { kind } of step(game, FRAME, dice(2))) told.push(kind)
  }
  expect(told).toEqual(['saved', 'passed'])
  const fallen: Game = { ...newGame(), started: true, shield: true, y: 539.9, vy: 300 }
  expect(step(fallen, FRAME, dice(2)).map(({ kind }) => kind)).toEqual(['crash'])
})
