import { expect, it } from 'vitest'
import { dice } from '../../kit/basics/random'
import { type Event, type Game, LEVELS, newGame, startLevel, toss, update } from './rules'

/** No wind, and the bin straight ahead. */
const middle = { rand: (a: number, b: number) => (a + b) / 2 }

function play(game: Game, seconds: number, fps = 60, chance = middle): Event[] {
  const events: Event[] = []
  for (let n = 0; n < seconds * fps; n++) events.push(...update(game, 1 / fps, 0, chance))
  return events
}

const kinds = (events: Event[]) => events.map(({ kind }) => kind)

/** The power whose ball falls into the middle of a bin that far away; without wind. */
function aimed({ bin }: Game): number {
  const reach = (power: number) => {
    const v = 3 + 6.5 * power
    const up = v * Math.sin(0.8)
    return (v * Math.cos(0.8) * (up + Math.sqrt(up * up + 2 * 9.8 * (0.9 - 0.42)))) / 9.8
  }
  let power = 0
  while (reach(power) < bin.z) power += 0.001
  return power
}

it('can be won by clean throws alone, at any frame rate', () => {
  for (const fps of [30, 60, 144]) {
    const game = newGame(middle)
    startLevel(game, 1, middle)
    const events: Event[] = []
    for (let n = 0; n < 5 * LEVELS; n++) {
      events.push(...toss(game, aimed(game), 0), ...play(game, 4, fps))
    }
    const baskets = events.filter(event => event.kind === 'basket')
    expect(baskets).toHaveLength(50)
    expect(baskets.map(basket => basket.points).slice(0, 6)).toEqual([15, 30, 45, 60, 75, 150])
    expect(baskets.every(basket => basket.clean)).toBe(true)
    expect(kinds(events).at(-1)).toBe('won')
  }
})

it('ends with the third miss, and a cleared level gives one back', () => {
  const game = newGame(middle)
  startLevel(game, 1, middle)
  const throws = (power: number, count: number) =>
    Array.from({ length: count }, () => [...toss(game, power, 0), ...play(game, 4)]).flat()
  throws(0, 2)
  expect([game.lives, game.phase]).toEqual([1, 'aim'])
  throws(aimed(game), 5)
  expect([game.lives, game.level, game.streak]).toEqual([2, 2, 5])
  const events = throws(0, 2)
  expect(kinds(events).filter(kind => kind !== 'tossed')).toEqual(['missed', 'missed', 'lost'])
})

it('resolves every throw once, however it bounces', () => {
  const chance = dice(4)
  const seen = new Set<string>()
  for (let n = 0; n < 1500; n++) {
    const game = newGame(chance)
    startLevel(game, chance.randInt(1, 10), chance)
    const { bin, wind } = game
    const power = aimed(game) + chance.rand(-0.06, 0.06)
    toss(game, power, Math.atan2(bin.x - wind * 0.5, bin.z))
    const events = []
    for (let t = 0; t < 5 && game.phase !== 'aim'; t += 1 / 60) events.push(...update(game, 1 / 60, 0, chance))
    const ends = events.filter(({ kind }) => kind === 'basket' || kind === 'missed')
    expect(ends).toHaveLength(1)
    for (const event of events) seen.add(event.kind === 'basket' ? `clean: ${event.clean}` : event.kind)
  }
  // All that can happen has happened.
  expect([...seen].sort()).toEqual(['clean: false', 'clean: true', 'clip', 'missed', 'side'])
})

it('is calm on the first level and blows anew before each throw later', () => {
  const chance = dice(2)
  const game = newGame(chance)
  startLevel(game, 1, chance)
  expect(game.wind + 0).toBe(0)
  startLevel(game, 9, chance)
  const winds = Array.from({ length: 3 }, () => {
    const { wind } = game
    toss(game, 0, 0)
    play(game, 3, 60, chance)
    return wind
  })
  expect(new Set(winds).size).toBe(3)
  expect(winds.every(wind => Math.abs(wind) <= 2.6 && Math.round(10 * wind) / 10 === wind)).toBe(true)
})
