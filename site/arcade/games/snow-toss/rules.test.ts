import { describe, expect, it } from 'vitest'
import { dice } from '../../kit/basics/random'
import { begin, charge, type Event, type Game, newGame, playerThrow, step, type Thrower } from './rules'

const chance = dice(11)
const FRAME = 1 / 60
const REST = { turn: 0, duck: false }

function started(wave: number) {
  const game = newGame()
  begin(game, wave, chance)
  return game
}

function play(game: Game, seconds: number, hands = REST) {
  const events: Event[] = []
  for (let t = 0; t < seconds; t += FRAME) events.push(...step(game, FRAME, hands, chance))
  return events
}

/** Brings a thrower up and lets a ball fall on it: 370 is a head, 400 a chest. */
function hit(game: Game, type: Thrower['type'], y: number): Event[] {
  const enemy = game.enemies[0]
  Object.assign(enemy, { type, state: 'up', vis: 1, timer: 9, hp: enemy.hp > 0 ? enemy.hp : type === 'kid' ? 1 : 2 })
  game.balls = [{ x: enemy.x, y, vx: 0, vy: 0, mine: true, r: 7 }]
  return step(game, FRAME, REST, chance)
}

const kinds = (events: Event[]) => events.map(({ kind }) => kind)

describe('a hit', () => {
  it.each([
    ['kid', [400], 150],
    ['kid', [370], 300],
    ['snowman', [370], 300],
    ['helmet', [400, 400], 150],
    ['helmet', [400, 370], 300],
  ] as const)('puts a %s down at %j for %i points', (type, heights, points) => {
    const game = started(3)
    const events = heights.flatMap(y => hit(game, type, y))
    expect(events.at(-1)).toMatchObject({ kind: 'down', points })
    expect(kinds(events.slice(0, -1))).toEqual(heights.slice(1).map(() => 'ouch'))
    expect(game.enemies[0].state).toBe('lowering')
  })

  it('counts once: whoever is down sinks unharmed', () => {
    const game = started(1)
    hit(game, 'kid', 400)
    game.balls = [{ x: game.enemies[0].x, y: 400, vx: 0, vy: 0, mine: true, r: 7 }]
    expect(kinds(step(game, FRAME, REST, chance))).toEqual([])
    expect(game.kills).toBe(1)
  })
})

it('gives a heart back for a cleared wave, and wins with the eighth', () => {
  const game = started(7)
  game.hp = 3
  const clear = () => {
    game.kills = game.need - 1
    return kinds(hit(game, 'kid', 400))
  }
  expect(clear()).toEqual(['down', 'cleared', 'wave'])
  expect(game).toMatchObject({ wave: 8, need: 20, kills: 0, hp: 4, balls: [] })
  expect(clear()).toEqual(['down', 'cleared', 'won'])
  expect(game.hp).toBe(4)
})

describe("the other side's balls", () => {
  it('find a player who stands still, and end the game', () => {
    const game = started(8)
    expect(kinds(play(game, 90)).filter(kind => kind === 'hurt')).toHaveLength(5)
    expect(game.mode).toBe('over')
  })

  it('never hit one who ducks', () => {
    const game = started(8)
    const events = kinds(play(game, 60, { turn: 0, duck: true }))
    expect(events.filter(kind => kind === 'enemy threw').length).toBeGreaterThan(20)
    expect(events).not.toContain('hurt')
  })
})

it('throws only what has been charged, and not while ducking or right after a throw', () => {
  const game = started(1)
  charge(game)
  play(game, 0.5)
  expect(game.power).toBeCloseTo(0.55, 1)
  expect(kinds(playerThrow(game))).toEqual(['threw'])
  charge(game)
  expect(playerThrow(game)).toEqual([])
  play(game, 0.4)
  charge(game)
  play(game, 0.1, { turn: 0, duck: true })
  expect(playerThrow(game)).toEqual([])
})
