import { expect, it } from 'vitest'
import { dice } from '../../kit/basics/random'
import { type Chance, type Event, fire, type Game, GY, type Missile, newGame, step } from './rules'

const FRAME = 1 / 60
const STILL = { x: 0, y: 0 }
/** Nothing happens by chance. */
const calm: Chance = { rand: () => 0.999, randInt: (a: number) => a }

function play(game: Game, seconds: number, chance = calm): Event[] {
  for (let t = 0; t < seconds && !game.over; t += FRAME) step(game, FRAME, STILL, chance)
  return game.events.splice(0)
}

const kinds = (events: Event[]) => events.map(event => event.kind)

/** A wave with nothing in the sky and one missile that is never launched. */
function quiet(wave = 1): Game {
  const game = newGame(calm)
  Object.assign(game, { wave, toLaunch: 1, launchT: 1e9, bomberT: 1e9, crateDone: true })
  game.events.splice(0)
  return game
}

const missile = (x: number, y: number, vy = 0): Missile => {
  const still = { sx: x, sy: 0, bx: x, vx: 0, ph: 0 }
  return { ...still, x, y, vy, split: false, weave: false, trail: [] }
}

it('fires from the nearest battery, the left one on a tie, and never into the ground', () => {
  const game = quiet()
  fire(game, 220, 590)
  expect(game.interceptors[0]).toMatchObject({ sx: 40, ty: 526 })
  game.bases[1].ammo = 0
  fire(game, 390, 300)
  expect(game.interceptors[1].sx).toBe(40)
  fire(game, 390, 300, 1)
  expect(kinds(game.events.splice(0))).toEqual(['fired', 'fired', 'empty'])
  expect(game.bases.map(({ ammo }) => ammo)).toEqual([8, 0, 10])
})

it('passes a blast on from missile to missile, each worth more, as one chain', () => {
  const game = quiet(3)
  game.multiplier = 2
  // The second is out of the interceptor's reach, but not of the first one's blast.
  game.missiles = [missile(440, 300), missile(470, 300)]
  fire(game, 400, 300)
  const kills = play(game, 2).filter(event => event.kind === 'kill')
  expect(kills.map(({ count }) => count)).toEqual([1, 2])
  expect(game).toMatchObject({ score: 50 + 50 + 20, bestChain: 2 })
})

it('loses what a missile lands on, and the round with the last city', () => {
  const game = quiet()
  game.missiles = [missile(229, GY - 1, 100), missile(759, GY - 1, 100), missile(350, GY - 1, 100)]
  play(game, 0.1)
  expect(game.cities.map(({ alive }) => alive)).toEqual([true, false, true, true, true, true])
  expect(game.bases.map(({ ammo }) => ammo)).toEqual([10, 10, 0])
  game.spare = 1
  for (const city of game.cities) city.alive = city.x === 670
  game.missiles = [missile(670, GY - 1, 100), missile(400, 100)]
  expect(play(game, 1).at(-1)).toEqual({ kind: 'over', text: 'All cities have fallen on wave 1' })
})

it('pays for the wave, rebuilds one city at a time and then opens the next wave with full batteries', () => {
  const game = quiet()
  game.score = 19500
  game.toLaunch = 0
  game.cities[1].alive = game.cities[4].alive = false
  game.bases[0].ammo = 4
  game.mega = 2
  step(game, FRAME, STILL, calm)
  expect(game.summary).toEqual({ ammo: 24, alive: 4, bonus: 520, perfect: 0, rebuilt: true, chain: 0 })
  expect(game).toMatchObject({ score: 20020, spare: 1, mega: 0 })
  expect(game.cities.map(({ alive }) => alive)).toEqual([true, true, true, true, false, true])
  fire(game, 400, 300)
  expect(game.interceptors).toEqual([])
  play(game, 3.1)
  expect(game).toMatchObject({ wave: 2, toLaunch: 14, between: 0 })
  expect(game.bases[0].ammo).toBe(10)
})

it('holds the wave open for a bomber and for the last strike', () => {
  const game = quiet(2)
  game.toLaunch = 0
  game.bombers = [{ x: 790, y: 100, vx: 78, drop: 9 }]
  expect(kinds(play(game, 0.8))).toEqual([])
  game.missiles = [missile(350, GY - 1, 100)]
  expect(kinds(play(game, 1.5))).not.toContain('cleared')
  expect(kinds(play(game, 0.3))).toContain('cleared')
})

it('fills batteries up to 14, but not a lost one', () => {
  const game = quiet(2)
  Object.assign(game.bases[0], { alive: false, ammo: 0 })
  game.bases[1].ammo = 12
  game.crates = [{ x: 400, y: 200, ph: 0, kind: 'ammo' }]
  game.blasts = [{ x: 400, y: 230, t: 0.6, max: 50, chain: 1 }]
  play(game, 0.05)
  expect(game.bases.map(({ ammo }) => ammo)).toEqual([0, 14, 14])
})

it('lets a steady defender hold several waves, and falls without one', () => {
  const idle = newGame(dice(3))
  play(idle, 300, dice(3))
  expect(idle.over).toBe(true)

  const game = newGame(dice(4))
  const chance = dice(5)
  for (let t = 0; t < 400 && game.wave < 6 && !game.over; t += 0.5) {
    play(game, 0.5, chance)
    const threats = game.missiles.filter(({ y }) => y > 150).sort((a, b) => b.y - a.y)
    // Ahead of the lowest missile that no blast waits for yet.
    const aims = threats.map(({ x, y, vx, vy }) => ({ x: x + 0.8 * vx, y: y + 0.8 * vy }))
    const taken = [...game.blasts, ...game.interceptors.map(({ tx, ty }) => ({ x: tx, y: ty }))]
    const aim = aims.find(a => !taken.some(b => Math.hypot(a.x - b.x, a.y - b.y) < 45))
    if (aim) fire(game, aim.x, aim.y)
  }
  expect(game.wave).toBe(6)
})
