import { expect, it } from 'vitest'
import { dice } from '../../kit/basics/random'
import { type Dir, DOWN, LEFT, RIGHT, UP } from '../../kit/play/steer'
import { cellAt } from './arena'
import { think } from './computer'
import { advance, type Game, newGame, newRound, tick, turn } from './rules'

/** A round whose bikes stand where the test wants them; more than one rival from round 3 on. */
function scene(places: [x: number, y: number, dir: Dir][], seed = 1): Game {
  const chance = dice(seed)
  const game = newGame(chance)
  while (game.bikes.length < places.length) newRound(game, chance)
  Object.assign(game, { phase: 'play', items: [], blocks: [] })
  game.grid.fill(0)
  game.bikes.length = places.length
  places.forEach(([x, y, dir], i) => {
    Object.assign(game.bikes[i], { x, y, dir, trail: [{ x, y }], skill: 1 })
    game.grid[cellAt(x, y)] = i + 1
  })
  return game
}
const alive = ({ bikes }: Game) => bikes.map(bike => bike.alive)

/** Rivals turn away where they can: these walls leave them one way. */
function corridor(game: Game, y: number, from: number, to: number) {
  for (let x = from; x <= to; x++) game.grid[cellAt(x, y - 1)] = game.grid[cellAt(x, y + 1)] = 9
}

it.each([
  ['the same cell', [20, 10, RIGHT], [22, 10, LEFT]],
  ['each other head-on', [20, 10, RIGHT], [21, 10, LEFT]],
] as const)('wipes out two bikes that enter %s, and the round is lost', (_, player, rival) => {
  const game = scene([[...player], [...rival]])
  corridor(game, 10, 19, 23)
  tick(game, dice(1))
  expect(alive(game)).toEqual([false, false])
  expect(game).toMatchObject({ lives: 2, msg: 'WIPED OUT', sub: '2 lives left', score: 0 })
})

it('settles every fate before a wall falls', () => {
  const game = scene([
    [20, 10, RIGHT],
    [40, 40, UP],
  ])
  // The player's own wall is what the rival runs into.
  corridor(game, 40, 39, 41)
  game.grid[cellAt(39, 40)] = game.grid[cellAt(41, 40)] = 9
  game.grid[cellAt(40, 39)] = 1
  game.bikes[0].trail.push({ x: 40, y: 39 })
  game.grid[cellAt(21, 10)] = 9
  tick(game, dice(1))
  expect(alive(game)).toEqual([false, false])
  expect(game.grid[cellAt(40, 39)]).toBe(0)
})

it('lets the phasing player through walls and over the edge', () => {
  const game = scene([
    [78, 10, RIGHT],
    [10, 40, UP],
  ])
  game.phaseLeft = 1
  game.grid[cellAt(79, 10)] = 9
  for (let i = 0; i < 2; i++) tick(game, dice(1))
  expect(game.bikes[0]).toMatchObject({ alive: true, x: 0, y: 10, from: { x: -1, y: 10 } })
  expect(game.bikes[0].trail.slice(1)).toEqual([{ x: 79, y: 10 }, undefined, { x: 0, y: 10 }])
  expect(game.grid[cellAt(79, 10)]).toBe(9)
})

it('protects the second half of a boosted step from a phase taken in the first', () => {
  const game = scene([
    [20, 10, RIGHT],
    [60, 40, UP],
  ])
  Object.assign(game, { boosting: true, boostStep: 1, items: [{ x: 21, y: 10, type: 'phase', age: 0, life: 10 }] })
  game.grid[cellAt(22, 10)] = 9
  tick(game, dice(1))
  expect(game.bikes[0]).toMatchObject({ alive: true, x: 22 })
})

it('queues three turns and none that goes on or back', () => {
  const game = scene([
    [20, 10, RIGHT],
    [60, 40, UP],
  ])
  expect([RIGHT, LEFT, UP, DOWN, LEFT, DOWN, RIGHT].map(dir => turn(game, dir))).toEqual([
    false,
    false,
    true,
    false,
    true,
    true,
    false,
  ])
})

it('can be won by a careful rider up to the full field', () => {
  const won = new Set<number>()
  for (let seed = 0; seed < 12; seed++) {
    const chance = dice(seed)
    const game = newGame(chance)
    while (game.phase !== 'over' && game.round < 12) {
      const [player] = game.bikes
      if (game.phase === 'play' && !game.queue.length) {
        turn(game, think(game.grid, { ...player, skill: 1 }, undefined, chance))
      }
      for (const { kind } of advance(game, game.step, chance)) if (kind === 'won') won.add(game.round)
    }
  }
  expect([...won].sort((a, b) => a - b)).toEqual(expect.arrayContaining([1, 2, 3, 4, 5, 6]))
})
