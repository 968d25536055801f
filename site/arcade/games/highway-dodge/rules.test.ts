import { expect, it } from 'vitest'
import { dice } from '../../kit/basics/random'
import { ways } from '../../kit/play/ways.testing'
import { type Event, type Game, type Hands, newGame, score, step } from './rules'
import { type Car, laneX, spawnCars } from './traffic'

const FRAME = 1 / 60
const AHEAD: Hands = { steer: 0, boost: false, brake: false }
const MOVES = [-1, 0, 1].flatMap(steer => [false, true].map(brake => ({ steer, brake, boost: false })))

/** Drives all ways, left and right, fast and slow; gives the seconds until no car is left, `most` at most. */
function survives(seed: number, dist: number, most: number): number {
  const layers = ways(
    { ...newGame(), dist },
    {
      copy: game => ({
        ...game,
        me: { ...game.me },
        next: { ...game.next },
        cars: game.cars.map(car => ({ ...car })),
        slicks: game.slicks.map(slick => ({ ...slick })),
        coinList: [],
        powerUps: [],
      }),
      play(game, hands: Hands) {
        // The dice belong to the place on the road, so that all drivers meet the same traffic.
        for (let i = 0; i < 9; i++) step(game, FRAME, hands, dice(10007 * seed + Math.floor(game.dist / 40)))
        return game.crashT === undefined
      },
      like: ({ me, dist }) => `${Math.round(me.x / 25)} ${Math.round(dist / 150)} ${Math.round(4 * me.slip)}`,
    },
    MOVES,
  )
  for (let t = 0; t < most; t += 9 * FRAME) if (!layers.next().value.length) return t
  return most
}

it.each([
  [1, 0],
  [14, 4000],
  [28, 60000],
])('leaves a way through traffic %i from %i on', (seed, dist) => {
  expect(survives(seed, dist, 50)).toBe(50)
})

const car = (changes: Partial<Car>): Car => {
  const plain = { lane: 1, x: laneX(changes.lane ?? 1), y: 300, w: 46, h: 70, v: 150, col: '#fff', truck: false }
  return { ...plain, shiftDir: 0, passed: false, ...changes }
}

/** Only what a test puts there is on the road. */
function empty(changes: Partial<Game> = {}): Game {
  return { ...newGame(), next: { cars: 1e9, coins: 1e9, powerUp: 1e9, slick: 1e9 }, ...changes }
}

function play(game: Game, seconds: number, hands = AHEAD, rate = 60): Event[] {
  const events: Event[] = []
  for (let i = 0; i < seconds * rate && !game.over; i++) events.push(...step(game, 1 / rate, hands, dice(i)))
  return events
}
const kinds = (events: Event[]) => events.map(({ kind }) => kind).join()

it('keeps two lanes free where cars arrive, and one lane later', () => {
  for (const [dist, most] of [
    [9000, 2],
    [9001, 3],
  ]) {
    const cars: Car[] = []
    for (let seed = 1; seed < 30; seed++) spawnCars(cars, dist, dice(seed))
    expect(new Set(cars.map(({ lane }) => lane)).size).toBe(most)
    expect(cars).toHaveLength(most)
  }
})

it('crashes once, a shield takes one car, and nitro takes all', () => {
  const two = () => [car({ y: 420 }), car({ y: 300 })]
  expect(kinds(play(empty({ cars: two() }), 3))).toBe('crash,over')
  const shielded = empty({ cars: two() })
  shielded.me.shield = true
  expect(kinds(play(shielded, 3))).toMatch(/^saved,shoved/)
  const fast = empty({ cars: two(), nitro: 3 })
  expect(kinds(play(fast, 1.5))).toBe('smash,smash')
  expect(Math.floor(fast.bonus)).toBe(200)
})

it('counts close calls, pays at the fifth, and ends the combo after two seconds', () => {
  const game = empty({ combo: 4, comboT: 2, cars: [car({ lane: 2, x: 410, y: 520 }), car({ lane: 3, y: 520 })] })
  expect(kinds(play(game, 1))).toBe('close,milestone')
  expect(game).toMatchObject({ combo: 5, bonus: 300 })
  play(game, 2)
  expect(game.combo).toBe(0)
})

it('slides on oil, but not during nitro', () => {
  const slick = () => [{ x: 360, y: 400, r: 30, hit: false }]
  const game = empty({ slicks: slick(), combo: 3, comboT: 9 })
  expect(kinds(play(game, 1))).toBe('slick')
  expect(game.combo).toBe(0)
  expect(game.me.x).toBeLessThan(300)
  expect(kinds(play(empty({ slicks: slick(), nitro: 3 }), 1))).toBe('')
})

it('scores distance, coins and each new stage alike at any frame rate', () => {
  const end = (rate: number) => {
    const game = empty({ coinList: [{ x: 350, y: 100, spin: 0 }] })
    expect(kinds(play(game, 6, { ...AHEAD, boost: true }, rate))).toBe('coin,stage')
    return score(game)
  }
  const [slow, fast] = [30, 144].map(end)
  expect(Math.abs(slow - fast)).toBeLessThan(10)
})
