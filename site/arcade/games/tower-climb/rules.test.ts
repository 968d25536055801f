import { expect, it } from 'vitest'
import { dice } from '../../kit/basics/random'
import { ways } from '../../kit/play/ways.testing'
import { type Game, jump, newGame, step } from './rules'
import { type Cell, type Critter, fy, GAP, ICE, makeFloor, STEEL } from './tower'

const FRAME = 1 / 60
/** Frames between two decisions: nobody's thumbs are faster. */
const HOLD = 9
const MOVES = [-1, 0, 1].flatMap(mv => [
  { mv, up: false },
  { mv, up: true },
])

function start(seed: number, from: number): Game {
  const chance = dice(seed)
  const game = newGame(chance)
  while (game.floors.length < from + 40) makeFloor(game.floors, game.floors.length, chance)
  Object.assign(game.floors[from], { cells: Array(20).fill(ICE), enemies: [] })
  Object.assign(game, { topFloor: from, camY: fy(from) - 330 })
  game.climber.y = fy(from)
  return game
}

/** Tries every way up to the next floor and goes on from the first that gets there; gives the floors climbed. */
function climb(seed: number, from: number, seconds: number): number {
  let game = start(seed, from)
  let t = 0
  while (t < seconds) {
    const goal = game.topFloor + 1
    const layers = ways<Game, (typeof MOVES)[number]>(
      game,
      {
        copy: game => ({
          ...game,
          climber: { ...game.climber },
          floors: game.floors.map((floor, i) =>
            Math.abs(i - goal) > 8
              ? floor
              : {
                  ...floor,
                  cells: [...floor.cells],
                  enemies: floor.enemies.map(critter => ({ ...critter })),
                  gems: [],
                },
          ),
        }),
        play(game, { mv, up }) {
          if (up && !jump(game)) return false
          for (let i = 0; i < HOLD; i++) step(game, FRAME, mv, dice(1))
          return !game.dying
        },
        like: ({ climber, floors }) =>
          [
            Math.round(climber.x / 20),
            Math.round(climber.y / 30),
            Math.round(climber.vy / 400),
            ...floors[goal].cells,
          ].join(),
      },
      MOVES,
    )
    let next: Game | undefined
    while (!next) {
      const games = layers.next().value as Game[]
      t += HOLD * FRAME
      if (!games.length || t > 2 * seconds) return game.topFloor - from
      next = games.find(({ topFloor }) => topFloor >= goal)
    }
    game = next
  }
  return game.topFloor - from
}

it.each([
  [1, 0],
  [3, 10],
  [1, 45],
  [7, 45],
])('leaves a way up tower %i from floor %i on, faster than the view rises', (seed, from) => {
  expect(climb(seed, from, 8) * 120).toBeGreaterThan(8 * 70)
})

/** The climber on floor 1, with the blocks given above the middle. */
function under(...above: Cell[]): Game {
  const game = start(1, 1)
  game.floors[2].cells = Array(20).fill(STEEL)
  game.floors[2].cells.splice(10, above.length, ...above)
  game.floors[2].enemies = []
  game.climber.x = 420
  return game
}

function run(game: Game, frames: number, mv = 0): string[] {
  return Array.from({ length: frames }, () => step(game, FRAME, mv, dice(1)).map(({ kind }) => kind)).flat()
}

it('breaks ice but not steel, and knocks out the critter on the block', () => {
  const critter: Critter = { x: 455, dir: 1, sp: 0, alive: true, fall: 0, vy: 0, yOff: 0, ph: 0 }
  for (const [cell, told] of [
    [ICE, ['smash', 'knocked']],
    [STEEL, ['clank']],
  ] as const) {
    const game = under(cell)
    game.floors[2].enemies = [{ ...critter }]
    jump(game)
    expect(run(game, 30)).toEqual(told)
    expect(game.floors[2].cells[10]).toBe(cell === ICE ? GAP : STEEL)
    expect(game.climber).toMatchObject({ y: -120, ground: true })
  }
})

it('slips past the corner of a hole in steel, which a head farther off misses', () => {
  for (const [x, through] of [
    [434, true],
    [440, false],
  ] as const) {
    const game = under(GAP)
    game.climber.x = x
    jump(game)
    run(game, 20)
    expect(game.climber.y < fy(2)).toBe(through)
  }
})

it('loses one life at a time and comes back to a floor without a hole', () => {
  const game = start(1, 20)
  game.camY = game.climber.y - 700
  expect(run(game, 1)).toEqual(['lost'])
  expect(jump(game)).toBe(false)
  expect(run(game, 100).filter(kind => kind !== 'floor')).toEqual([])
  expect(game).toMatchObject({ lives: 2, climber: { x: 400, ground: true } })
})

it.each([0, 1])('comes for a climber who reached floor %i and has no way up to the next', topFloor => {
  const game = newGame(dice(1))
  game.topFloor = topFloor
  run(game, 600)
  expect(game.camY).toBe(-520)
  game.floors[1].cells.fill(GAP)
  expect(run(game, 700)).toContain('lost')
})
