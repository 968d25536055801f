import { describe, expect, it } from 'vitest'
import { dice } from '../../kit/basics/random'
import { type Event, FOES, type Game, newGame, press, step } from './rules'

const chance = dice(7)
const FRAME = 1 / 60

/** Plays on, on an even clock, until the phase begins; gives the clock in milliseconds and all that happened. */
function playTo(game: Game, phase: Game['phase'], from = 0) {
  const events: Event[] = []
  let now = from
  do {
    now += 1000 * FRAME
    events.push(...step(game, FRAME, now, chance))
  } while (game.phase !== phase)
  return { now, events }
}

const kinds = (events: Event[]) => events.map(({ kind }) => kind)

describe('a duel', () => {
  it.each([
    ['a millisecond before the outlaw', -1, 'won'],
    ['with the outlaw', 0, 'shot'],
  ] as const)('is decided by the clock: %s', (_, ahead, kind) => {
    const game = newGame(chance)
    const { now } = playTo(game, 'draw')
    expect(kinds(press(game, now + game.oppMs + ahead, 0))).toEqual([kind])
    expect(game.lives).toBe(kind === 'won' ? 3 : 2)
    expect(press(game, now + 900, 0)).toEqual([])
  })

  it('ends by itself when the player sleeps', () => {
    const game = newGame(chance)
    const { now } = playTo(game, 'draw')
    const end = playTo(game, 'result', now)
    expect(kinds(end.events)).toEqual(['shot'])
    expect(end.now - now).toBeCloseTo(game.oppMs, -2)
    expect(game.lastMs).toBeUndefined()
  })

  it('is lost by a press before the signal, and fought again', () => {
    const game = newGame(chance)
    expect(press(game, 5, 0)).toEqual([])
    playTo(game, 'ready')
    expect(kinds(press(game, 10, 0))).toEqual(['false start'])
    expect(kinds(playTo(game, 'intro').events)).toEqual(['duel'])
    expect(game).toMatchObject({ idx: 0, lives: 2 })
  })
})

it('pays more for later and faster duels, knows a record, and ends with the tenth', () => {
  const game = newGame(chance)
  for (let i = 0; i < FOES.length; i++) {
    const { now, events } = playTo(game, 'draw')
    const decoys = game.fakes.length
    expect(decoys).toBeGreaterThanOrEqual(i < 2 ? 0 : Math.min(4, Math.floor((i - 1) / 2)))
    expect(decoys).toBeLessThanOrEqual(i < 2 ? 0 : 4)
    expect(kinds(events).filter(kind => kind === 'decoy')).toHaveLength(decoys)
    const ms = i === 4 ? 120 : 190
    expect(press(game, now + ms, 150)).toEqual([{ kind: 'won', ms, points: 100 * (i + 1) + 600 - ms, record: i === 4 }])
  }
  expect(kinds(playTo(game, 'done').events)).toEqual(['advanced', 'champion'])
})

it('ends with the third lost life', () => {
  const game = newGame(chance)
  for (let i = 0; i < 3; i++) {
    playTo(game, 'ready')
    press(game, 0, 0)
  }
  expect(kinds(playTo(game, 'done').events)).toEqual(['dead'])
})
