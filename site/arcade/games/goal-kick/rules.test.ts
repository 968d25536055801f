import { describe, expect, it } from 'vitest'
import { dice } from '../../kit/basics/random'
import { decided, type Event, type Game, keeperDive, newGame, shoot, step } from './rules'

const chance = dice(8)
const kicks = (marks: string) => Array.from(marks, mark => mark === '+')

/** Plays on until something of that kind happens. */
function until(game: Game, ...kinds: Event['kind'][]): Event {
  for (let n = 0; n < 1000; n++) {
    const event = step(game, 1 / 60, chance).find(({ kind }) => kinds.includes(kind))
    if (event) return event
  }
  throw new Error(`never ${kinds}`)
}

it.each([
  ['', '', 0],
  ['+++', '---', 1],
  ['++-', '---', 0],
  ['++++', '+--', 1],
  ['---', '++', 0],
  ['----', '++', -1],
  ['+++++', '+++++', 0],
  ['++++-', '+++++', -1],
  ['++++++', '+++++', 0],
  ['+++++-', '++++++', -1],
  ['++++++', '+++++-', 1],
  ['++++++', '++++++', 0],
])('%s against %s', (me, them, winner) => {
  expect(decided({ kicksMe: kicks(me), kicksThem: kicks(them) })).toBe(winner)
})

describe('the player keeps', () => {
  function their(target: { x: number; y: number }, dive?: [number, number]) {
    const game = newGame(0, chance)
    shoot(game, chance)
    while (game.phase !== 'run') step(game, 1 / 60, chance)
    game.ball.target = target
    if (dive) {
      keeperDive(game, ...dive)
      keeperDive(game, 400, 240)
    }
    return until(game, 'goal', 'saved', 'off').kind
  }

  it.each([
    ['a dive to the right place', { x: 540, y: 200 }, [540, 200], 'saved'],
    ['no dive', { x: 540, y: 200 }, undefined, 'goal'],
    ['the wrong side', { x: 540, y: 200 }, [250, 200], 'goal'],
    ['a corner at the end of the reach', { x: 600, y: 120 }, [600, 120], 'saved'],
    ['a shot past the post', { x: 650, y: 200 }, [400, 200], 'off'],
  ] as const)('%s', (_, target, dive, kind) => {
    expect(their(target, dive && [...dive])).toBe(kind)
  })
})

it('a full kick at the top flies over, one held too long stays low', () => {
  const heights = [0.909, 1.818].map(chargeT => {
    const game = newGame(0, { rand: (a, b) => (a + b) / 2 })
    game.aim = { x: 400, y: 130 }
    game.chargeT = chargeT
    shoot(game, { rand: (a, b) => (a + b) / 2 })
    return game.ball.target.y
  })
  expect(heights[0]).toBeLessThan(110)
  expect(heights[1]).toBeGreaterThanOrEqual(270)
})

it('leads through the cup, and out of it', () => {
  const game = newGame(1, chance)
  game.kicksMe = kicks('+++')
  game.kicksThem = kicks('---')
  game.phase = 'result'
  expect(until(game, 'decided')).toMatchObject({ won: true })
  until(game, 'match')
  expect(game).toMatchObject({ match: 2, turn: 0, kicksMe: [], phase: 'aim' })
  game.kicksThem = kicks('+++')
  game.kicksMe = kicks('---')
  game.phase = 'result'
  expect(until(game, 'lost')).toEqual({ kind: 'lost', text: 'Knocked out by Northgate United (0–3).' })
})
