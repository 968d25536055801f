import { expect, it } from 'vitest'
import { dice } from '../../kit/basics/random'
import { BANK_T, laneY, MAXL, type Pad, sinkAmt } from './river'
import { charge, type Event, type Game, hopLength, jump, newGame, step } from './rules'

const chance = dice(4)

/** A river that stands still, with one wide log in every lane. */
function calm(level = 1): Game {
  const game = newGame(level, chance)
  for (const lane of game.lanes) {
    lane.speed = 0
    lane.things = [{ log: true, x: 400, len: 700 }]
  }
  game.events.splice(0)
  return game
}

function play(game: Game, seconds: number, rate = 60): Event[] {
  for (let i = 0; i < Math.round(seconds * rate) && !game.over; i++) step(game, 1 / rate, 0, chance)
  return game.events.splice(0)
}

/** Hops with that much charge, and lands. */
function hop(game: Game, power: number): Event[] {
  charge(game)
  game.frog.charge = power
  jump(game)
  return play(game, 0.5)
}

const pad = (x: number): Pad => ({ log: false, x, r: 25, sinks: false, ph: 0, per: 5, fly: false, sub: 0 })

it('stays on the bank without a charge, and pays once for each lane', () => {
  const game = calm()
  expect(hop(game, 0).map(({ kind }) => kind)).toEqual(['jump', 'bank'])
  const lane = (power: number) => hop(game, power).flatMap(event => (event.kind === 'landed' ? [event.points] : []))
  game.frog.y = 545
  expect(lane(0.4)).toEqual([20])
  game.frog.ang = Math.PI / 2
  expect(lane(0.13)).toEqual([0])
  game.frog.ang = -Math.PI / 2
  expect(lane(0.46)).toEqual([10])
})

it('sinks, is gone and comes back', () => {
  const amounts = [0.5, 0.68, 0.75, 0.89, 0.96].map(ph => sinkAmt({ ...pad(0), sinks: true, ph }, 0))
  expect(amounts.map(amount => Number(amount.toFixed(3)))).toEqual([0, 0.175, 1, 1, 0.4])
})

it('takes a life for each mistake, and ends with the third', () => {
  const game = calm()
  const { lanes } = game
  const causes: string[] = []
  const suffer = (seconds: number) => {
    const events = play(game, seconds)
    causes.push(game.why)
    return events.at(-1)?.kind
  }
  lanes[0].things = [{ ...pad(400), sinks: true, ph: 0.6 }]
  hop(game, 0.16)
  expect(suffer(2)).toBe('again')
  lanes[0].things = [{ log: true, x: 400, len: 160 }]
  hop(game, 0.16)
  lanes[0].speed = 300
  expect(suffer(3)).toBe('again')
  lanes[0].things = []
  hop(game, 0.16)
  expect(suffer(2)).toBe('over')
  expect(causes).toEqual(['Your pad sank!', 'Swept away!', 'Splash!'])
})

it('hops equally far in equal time at any frame rate', () => {
  const ends = [60, 144].map(rate => {
    const game = calm()
    charge(game)
    play(game, 0.5, rate)
    jump(game)
    play(game, 0.5, rate)
    return game.frog.y
  })
  expect(ends[0]).toBeCloseTo(ends[1])
})

/** Lets go as soon as the hop would end in the middle of something farther on. */
function cross(game: Game): boolean {
  const { frog, lanes } = game
  const row = frog.ride?.lane ?? -1
  if (frog.air > 0 || game.dying > 0) return false
  if (!game.charging) charge(game)
  const d = hopLength(frog)
  const air = 0.26 + 0.0011 * d
  if (frog.y - d < BANK_T) {
    frog.ang = -Math.PI / 2
    jump(game)
    return true
  }
  for (let i = lanes.length - 1; i > row; i--) {
    const { dir, speed, things } = lanes[i]
    for (const o of things) {
      const x = o.x + dir * speed * air
      const way = Math.hypot(x - frog.x, laneY(i) - frog.y)
      const dry = o.log || [0, 0.5, 1].every(wait => sinkAmt(o, game.t + air + wait) < 0.3)
      if (!dry || Math.abs(way - d) > 5 || x < 80 || x > 720) continue
      frog.ang = Math.atan2(laneY(i) - frog.y, x - frog.x)
      jump(game)
      return true
    }
  }
  return false
}

it('can be crossed, river after river', () => {
  const game = newGame(1, chance)
  const bonuses: number[] = []
  for (let i = 0; i < 60 * 300 && !game.over; i++) {
    cross(game)
    step(game, 1 / 60, 0, chance)
    for (const event of game.events.splice(0)) if (event.kind === 'across') bonuses.push(event.bonus)
  }
  expect(bonuses).toHaveLength(MAXL)
  expect(game).toMatchObject({ level: MAXL, over: true })
  for (const [i, bonus] of bonuses.entries()) expect(bonus).toBeGreaterThan(100 * (i + 1))
})
