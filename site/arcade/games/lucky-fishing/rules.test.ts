import { expect, it } from 'vitest'
import { dice } from '../../kit/basics/random'
import { FISH } from './fish'
import { type Event, type Game, newGame, press, readDex, release, step, tierWeights } from './rules'

const FRAME = 1 / 60

/** Casts at full power, strikes after a human delay and eases off when the fish runs or the line is tight. */
function play(seed: number): { game: Game; events: Event[] } {
  const chance = dice(seed)
  const game = newGame({})
  const events: Event[] = []
  let held = false
  let delay = 0
  for (let frame = 0; game.phase !== 'end' && frame < 60 * 900; frame++) {
    if (game.phase === 'aim') {
      if (!game.meterOn) press(game, chance)
      else if (game.meter > 0.9) release(game)
    }
    delay = game.phase === 'bite' ? delay + FRAME : 0
    if (delay > 0.3) events.push(...press(game, chance))
    if (game.phase === 'reel') held = !game.fight.running && game.fight.tension < (held ? 0.75 : 0.4)
    events.push(...step(game, FRAME, held, chance))
  }
  return { game, events }
}

it('is won by an angler who eases off in time', () => {
  const rounds = [1, 2, 3, 4, 5, 6, 7, 8].map(seed => play(seed).events)
  for (const events of rounds) expect(events.at(-1)).toMatchObject({ kind: 'end', won: true })
  const all = rounds.flat()
  expect(all.filter(({ kind }) => kind === 'bite')).toHaveLength(80)
})

it('breaks the line of one who never lets go of a strong fish', () => {
  const chance = dice(3)
  const game = newGame({})
  Object.assign(game, { phase: 'bite', power: 1, fish: FISH[15], size: 200 })
  press(game, chance)
  const events: Event[] = []
  while (game.phase === 'reel') events.push(...step(game, FRAME, true, chance))
  expect(events.at(-1)).toMatchObject({ kind: 'lost', snapped: true })
})

it('forgives one early strike a cast', () => {
  const chance = dice(1)
  const game = newGame({})
  const strikes = () => {
    press(game, chance)
    release(game)
    while (game.phase !== 'wait') step(game, FRAME, false, chance)
    return [press(game, chance), press(game, chance)].map(events => events.map(({ kind }) => kind))
  }
  const once = [['early'], ['early', 'lost']]
  expect(strikes()).toEqual(once)
  while (game.phase !== 'aim') step(game, FRAME, false, chance)
  expect(strikes()).toEqual(once)
})

it('draws rarer fish from far out and at the end of the day', () => {
  const odds = (power: number, castsLeft: number) => {
    const weights = tierWeights(power, castsLeft)
    const total = weights.reduce((a, b) => a + b)
    return weights.map(weight => Math.round((1000 * weight) / total) / 10)
  }
  expect(odds(0, 10)).toEqual([54.9, 27.9, 12, 4, 1.2])
  expect(odds(1, 3)).toEqual([33.9, 32.8, 20.7, 9.1, 3.4])
  expect(odds(1, 2)).toEqual([25.2, 31.7, 24.6, 12.9, 5.6])
})

it('reads a spoiled Fishdex entry by entry', () => {
  expect(readDex([1])).toEqual({})
  expect(readDex({ 'Mud Minnow': { n: 'x', best: 9 }, 'Pond Perch': 4, Kraken: 1 })).toEqual({
    'Mud Minnow': { n: 1, best: 9 },
    Kraken: 1,
  })
})
