import { describe, expect, it } from 'vitest'
import { dice } from '../../kit/basics/random'
import { BOW, type Event, type Game, loose, newGame, PER, pullBow, ROUNDS, ringOf, setupRound, step } from './rules'

const chance = dice(5)

function inRound(round: number): Game {
  return { t: 0, aim: { a: 0, draw: 0 }, ...setupRound(round, chance), wind: 0 }
}

/** Looses an arrow and waits until it is down. */
function shot(game: Game, a: number, draw: number): Event[] {
  game.aim = { a, draw }
  const events = loose(game)
  while (game.flying) events.push(...step(game, 1 / 60, chance))
  return events
}

/** The pause after the last arrow. */
const wait = (game: Game) => Array.from({ length: 110 }, () => step(game, 1 / 60, chance)).flat()

describe('the face', () => {
  const { target } = newGame(chance)
  it.each([
    [0, 10],
    [5.9, 10],
    [-6.1, 9],
    [59.9, 1],
    [60, 0],
  ])('%s pixels off the middle scores %s', (dy, ring) => expect(ringOf(dy, target)).toBe(ring))
})

it('takes an arrow that meets it and lets a high one pass', () => {
  const game = inRound(1)
  const rings = Array.from({ length: 20 }, (_, i) => {
    game.arrowsLeft = PER
    return shot(game, -0.4 + 0.02 * i, 1)
  }).map(events => events.find(event => event.kind === 'hit')?.ring)
  expect(rings).toContain(10)
  expect(rings[0]).toBeUndefined()
  expect(game.roundScore).toBe(rings.reduce<number>((sum, ring = 0) => sum + ring, 0))
})

it('pops a balloon on the way and still scores', () => {
  const game = inRound(1)
  game.balloons = [{ x: 300, y: BOW.y - 22, vy: 0, color: 0, phase: 0 }]
  expect(shot(game, -0.18, 1).map(({ kind }) => kind)).toEqual(['loosed', 'popped', 'hit'])
})

it('aims back from the finger to the press; a short pull neither turns the bow nor shoots', () => {
  const game = inRound(1)
  pullBow(game, { x0: 400, y0: 300, x: 300, y: 400 })
  expect(game.aim).toMatchObject({ a: -Math.PI / 4, draw: Math.hypot(100, 100) / 170 })
  pullBow(game, { x0: 400, y0: 300, x: 392, y: 300 })
  expect(game.aim.a).toBe(-Math.PI / 4)
  expect(loose(game)).toEqual([])
  expect(game.arrowsLeft).toBe(PER)
})

it('goes on to the next round, out, or to the end', () => {
  for (const [round, score, kind] of [
    [1, 24, 'out'],
    [1, 25, 'cleared'],
    [ROUNDS, 40, 'won'],
  ] as const) {
    const game = inRound(round)
    for (let i = 0; i < PER; i++) shot(game, 0.5, 0.1)
    expect(game.roundScore).toBe(0)
    game.roundScore = score
    expect(wait(game)[0]).toMatchObject({ kind })
  }
})
