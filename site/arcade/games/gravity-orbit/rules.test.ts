/*
 * Checks the rules without any screen. One test searches through the possible launch times for a
 * way to the goal; the others arrange planets, ship or rocks by hand and watch the events and the
 * state that `step` leaves behind. Seeded dice make each run the same.
 */
import { expect, it } from 'vitest'
import { dice } from '../../kit/basics/random'
import { ways } from '../../kit/play/ways.testing'
import { type Game, launch, newGame, step } from './rules'

const FRAME = 1 / 60
/** Frames between two decisions to launch or not. */
const HOLD = 12

/** Plays every way of launching with a single life; gives the seconds to the golden world, Infinity when none gets there. */
function timeToGoal(level: number, seed: number): number {
  const layers = ways<Game, boolean>(
    newGame(level, dice(seed)),
    {
      copy(game) {
        const planets = game.planets.map(planet => ({ ...planet }))
        // The search branches, so no two games may share what `step` changes. A rock's `ring` has
        // to point to the copied planet, or it would follow the one of another branch.
        const rocks = game.rocks.map(rock => ({ ...rock, ring: rock.ring && planets[game.planets.indexOf(rock.ring)] }))
        return { ...game, planets, rocks, dust: [], ship: { ...game.ship } }
      },
      play(game, tapped) {
        // A tap that launches nothing equals not tapping, which is tried anyway, so the branch
        // ends.
        if (tapped && !launch(game)) return false
        for (let i = 0; i < HOLD; i++) step(game, FRAME, dice(seed))
        return !game.ship.dead
      },
      // Games that agree in these values count as one. Rounding to 60 pixels keeps their number
      // small, at the price of some precision.
      like: ({ ship }) => [ship.home, ship.fly, Math.round(ship.x / 60), Math.round(ship.y / 60), ship.dir].join(),
    },
    [false, true],
  )
  for (let t = 0; t < 90; t += HOLD * FRAME) {
    const games = layers.next().value as Game[]
    if (games.some(({ state }) => state === 'clear')) return t
    // Every branch has lost its ship.
    if (!games.length) return Infinity
  }
  return Infinity
}

it.each([
  [1, 1],
  [5, 2],
  [12, 3],
])('leaves a way to the golden world of level %i (%i)', (level, seed) => {
  expect(timeToGoal(level, seed)).toBeLessThan(60)
})

/** Launches from the top of the first planet, with the next one in the way, its centre a little higher. */
function hop(game: Game): string[] {
  const [from, to] = game.planets
  // Without `amp` the planet stays at `bx`. At the top of the orbit the tangent points right,
  // straight towards it.
  Object.assign(to, { bx: from.bx + 300, y: from.y - from.r - 64, amp: 0 })
  game.ship.ang = -Math.PI / 2
  // No time passes, but the planets and the ship take their new places before the launch.
  step(game, 0, dice(1))
  launch(game)
  const told: string[] = []
  // A miss ends the loop as well: after the pause the ship is parked, which clears `fly`.
  while (game.ship.fly) for (const { kind } of step(game, FRAME, dice(1))) told.push(kind)
  return told
}

it('catches the ship, which goes on turning the way it flew', () => {
  const game = newGame(1, dice(1))
  expect(hop(game)).toContain('captured')
  // The ship passes below the planet's middle while flying right, so the angle shrinks from then
  // on: −1.
  expect(game.ship).toMatchObject({ home: 1, dir: -1, dead: false })
})

it('takes no life from a ship that the goal has just caught', () => {
  const game = newGame(1, dice(1))
  const [, goal] = game.planets
  const at = { x: goal.x, y: goal.y - 90 }
  goal.goal = true
  // Ends the safe time at the start, so only the capture can protect the ship from the rock placed
  // on it.
  game.invT = 0
  Object.assign(game.ship, at, { fly: true })
  game.rocks = [{ ...at, vx: 0, size: 12 } as Game['rocks'][number]]
  step(game, FRAME, dice(1))
  expect(game).toMatchObject({ state: 'clear', lives: 3, ship: { dead: false } })
})

it('gives lives and level on, and puts a lost ship back on its last planet', () => {
  const game = newGame(1, dice(1))
  const until = (last: string) => {
    // 400 frames are over six seconds, longer than the longest flight plus the pause after it.
    for (let i = 0; i < 400; i++) if (step(game, FRAME, dice(1)).some(({ kind }) => kind === last)) return
    throw new Error(`never ${last}`)
  }
  launch(game)
  // With no other planet left to catch it, the ship must be lost.
  game.planets.length = 1
  until('lost')
  expect(launch(game)).toBe(false)
  until('again')
  expect(game).toMatchObject({ lives: 2, ship: { home: 0, fly: false, dead: false } })

  // Filled into the same object because `until` holds on to it. Two lives, not the usual three,
  // show that the next level doesn't refill them.
  Object.assign(game, newGame(1, dice(1)), { lives: 2 })
  game.planets[1].goal = true
  expect(hop(game)).toContain('goal')
  until('level')
  expect(game).toMatchObject({ state: 'play', level: 2, lives: 2, ship: { home: 0 } })
})
