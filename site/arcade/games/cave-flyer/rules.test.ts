import { expect, it } from 'vitest'
import { rng } from '../../kit/basics/random'
import { grow, newCave, STEP } from './cave'
import { bob, clearance, fly, type Game, newGame, SHIP_X, type Ship, speedAt, step } from './rules'

const chance = (seed: number) => {
  const random = rng(seed)
  return { rand: (a: number, b: number) => a + random() * (b - a) }
}
const FRAME = 1 / 60
/** Frames for which the engine is held or let go: nobody taps faster. */
const HOLD = 6

/**
 * Looks for a way through by flying many ships side by side; of those in nearly the same state one is kept. Gives the
 * seconds until none is left, `most` at most.
 */
function survives(seed: number, most: number): number {
  const cave = newCave()
  grow(cave, 45000, chance(seed))
  let ships: Ship[] = [{ y: 300, vy: 0, thrust: 0 }]
  let camX = 0
  for (let frame = 0; frame < 60 * most; frame += HOLD) {
    const path = Array.from({ length: HOLD }, (_, i) => {
      camX += speedAt(camX) * FRAME
      const x = camX + SHIP_X
      const first = Math.floor((x - cave.cols[0].x) / STEP) - 2
      const near = cave.obs.filter(c => Math.abs(c.x - x) < 60)
      const obs = near.map(c => ({ ...c, oy: bob(c, (frame + i) * FRAME) }))
      return { x, around: { cols: cave.cols.slice(first, first + 6), obs } }
    })
    const next = new Map<number, Ship>()
    for (const from of ships) {
      for (const held of [false, true]) {
        const ship = { ...from }
        const alive = path.every(({ x, around }) => {
          fly(ship, held, FRAME)
          const { rock, crystal } = clearance(around, x, ship.y)
          return rock > 0 && crystal > 0
        })
        if (alive) next.set(1000 * Math.round(ship.y / 8) + Math.round(ship.vy / 60), ship)
      }
    }
    if (!next.size) return frame * FRAME
    ships = [...next.values()]
  }
  return most
}

it.each([1, 2, 3, 4, 5, 8])('leaves a way through cave %i for more than a minute', seed => {
  expect(survives(seed, 75)).toBe(75)
})

/** Flies without a hand on the engine until something worse than a graze happens. */
function fall(game: Game): string[] {
  game.started = true
  for (let i = 0; i < 600; i++) {
    const events = step(game, FRAME, false, chance(1)).filter(({ kind }) => kind !== 'graze')
    if (events.length) return events.map(({ kind }) => kind)
  }
  return []
}

it('spends the shield on the first rock, and is safe for a moment', () => {
  const game = newGame(chance(1))
  game.shield = true
  expect(fall(game)).toEqual(['shield'])
  expect(game).toMatchObject({ shield: false, dead: false })
  expect(fall(game)).toEqual(['crash'])
  const { t } = game
  expect(fall(game)).toEqual(['over'])
  expect(game.t - t).toBeCloseTo(1, 1)
})

it('pays more for every gem in a row, until one is missed', () => {
  const game = newGame(chance(1))
  game.started = true
  const points = Array.from({ length: 8 }, (_, i) => {
    const missed = i === 6
    Object.assign(game.ship, { y: 300, vy: 0 })
    game.cave.gems = [{ x: game.camX + SHIP_X - (missed ? 40 : 0), y: 300 }]
    const [event] = step(game, 0.001, false, chance(1))
    return event?.kind === 'gem' ? event.points : 0
  })
  expect(points).toEqual([50, 100, 150, 200, 250, 250, 0, 50])
})
