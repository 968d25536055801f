import { expect, it } from 'vitest'
import { dice } from '../../kit/basics/random'
import { ground, WW, wdx } from './planet'
import {
  type Chance,
  type Colonist,
  type Enemy,
  type Event,
  type Game,
  type Hands,
  newGame,
  smartBomb,
  step,
} from './rules'

const FRAME = 1 / 60
const STILL: Hands = { thrust: 0, climb: 0, fire: false }
/** Nothing happens by chance. */
const calm: Chance = { rand: (a, b) => a + 0.999 * (b - a), randInt: a => a }

function play(game: Game, seconds: number, hands = STILL, chance = calm): Event[] {
  for (let t = 0; t < seconds && !game.over; t += FRAME) step(game, FRAME, hands, chance)
  return game.events.splice(0)
}

const kinds = (events: Event[]) => events.map(event => event.kind)

/** No abductor comes, the ship can be hit, and one colonist walks far away. */
function quiet(): Game {
  const game = newGame(calm)
  Object.assign(game, { spawnT: 1e9, colonists: [colonist(2000, 0, 'walk')] })
  game.ship.inv = 0
  game.events.splice(0)
  return game
}

const colonist = (x: number, y: number, state: Colonist['state']): Colonist => {
  return { x, y, state, vy: 0, dir: 1, ph: 0, fallFrom: y }
}
const abductor = (x: number, y: number): Enemy => ({ k: 'abductor', x, y, vx: 0, fireT: 1e9, ph: 0 })

it('measures the short way over the seam', () => {
  expect([wdx(10, 3190), wdx(3190, 10), wdx(1600, 0), wdx(0, 1600)]).toEqual([20, -20, 1600, 1600])
})

it('shoots one enemy with each laser, also over the seam', () => {
  const game = quiet()
  game.ship.x = game.camX = WW - 50
  game.enemies = [abductor(100, 300), abductor(120, 305)]
  step(game, FRAME, { ...STILL, fire: true }, calm)
  expect(kinds(play(game, 0.5))).toEqual(['fired', 'kill'])
  expect(game.enemies.map(({ x }) => x)).toEqual([100])
})

it('lets an abductor take a colonist to the top of the sky and come back as a mutant', () => {
  const game = quiet()
  const prey = game.colonists[0]
  game.colonists.push(colonist(1000, 0, 'walk'))
  const hunter: Enemy = { ...abductor(1900, 150), target: prey }
  game.enemies = [hunter]
  expect(kinds(play(game, 9))).toEqual(['grabbed'])
  expect(prey.state).toBe('held')
  expect(kinds(play(game, 9))).toEqual(['taken'])
  expect(hunter).toMatchObject({ k: 'mutant', grab: undefined })
  expect(game.colonists).toHaveLength(1)
})

it.each([
  { height: 150, ends: 'landed', left: 2 },
  { height: 170, ends: 'perished', left: 1 },
])('a colonist that falls $height pixels has $ends', ({ height, ends, left }) => {
  const game = quiet()
  game.colonists.push(colonist(1000, ground(1000) - height, 'fall'))
  expect(kinds(play(game, 2))).toEqual([ends])
  expect(game.colonists).toHaveLength(left)
})

it('catches one colonist at a time, sets it down near the ground and drops it when hit', () => {
  const game = quiet()
  game.colonists.push(colonist(400, 290, 'fall'), colonist(400, 280, 'fall'))
  expect(kinds(play(game, 0.2))).toEqual(['caught'])
  const carried = game.carrying
  expect(kinds(play(game, 2, { ...STILL, climb: 1 }))).toContain('saved')
  expect(carried?.state).toBe('walk')

  Object.assign(game.ship, { x: 400, y: 300 })
  game.colonists.push(colonist(400, 300, 'fall'))
  play(game, 0.05)
  game.enemies = [abductor(400, 300)]
  expect(kinds(play(game, 0.05))).toEqual(['kill', 'crashed'])
  expect(game).toMatchObject({ carrying: undefined, lives: 3 })
  expect(game.colonists.at(-1)?.state).toBe('fall')
  play(game, 1.6)
  expect(game).toMatchObject({ lives: 2, dying: 0 })
})

it('bombs what is on the screen, and nothing while the ship is lost', () => {
  const game = quiet()
  game.enemies = [abductor(500, 200), abductor(1500, 200)]
  game.bullets = [{ x: 1500, y: 200, vx: 0, vy: 0, life: 9 }]
  smartBomb(game)
  expect(game).toMatchObject({ bombs: 2, bullets: [] })
  expect(game.enemies.map(({ x }) => x)).toEqual([1500])
  game.dying = 1
  smartBomb(game)
  expect(game.bombs).toBe(2)
})

it('clears a wave once its banner has gone, and ends with the last colonist', () => {
  const game = quiet()
  Object.assign(game, { wave: 3, toSpawn: 0 })
  expect(play(game, 2.1)).toEqual([])
  expect(play(game, 0.2)).toEqual([{ kind: 'cleared', wave: 3, points: 300 }, { kind: 'wave' }])
  expect(game).toMatchObject({ wave: 4, toSpawn: 12, bombs: 4 })
  game.colonists = []
  expect(play(game, 1).at(-1)?.kind).toBe('over')
})

it('is lost without a guard, and held for some waves with one', () => {
  const idle = newGame(dice(1))
  play(idle, 600, STILL, dice(1))
  expect(idle.over).toBe(true)

  const game = newGame(dice(2))
  const chance = dice(3)
  for (let t = 0; t < 600 && game.wave < 5 && !game.over; t += FRAME) {
    const { ship, enemies } = game
    const urgent = (enemy: Enemy) => Math.abs(wdx(enemy.x, ship.x)) - (enemy.grab ? 900 : 0)
    const prey = enemies.reduce<Enemy | undefined>((a, b) => (a && urgent(a) < urgent(b) ? a : b), undefined)
    const d = prey ? wdx(prey.x, ship.x) : 0
    const climb = prey ? Math.max(-1, Math.min(1, (prey.y - ship.y) / 10)) : 0
    const near = Math.abs(d) < 200
    step(game, FRAME, { face: d < 0 ? -1 : 1, thrust: near ? 0.05 : 1, climb, fire: true }, chance)
  }
  expect(game.wave).toBe(5)
})
