import { describe, expect, it } from 'vitest'
import { rng } from '../../../kit/basics/random'
import { type Dir, DOWN, LEFT, RIGHT, UP } from '../../../kit/play/steer'
import { newGame, step } from './game'
import { cellKey, DIRS, HOME_IN, isFloor, MAZES, ROWS, wrap } from './maze'
import { meetRobots, moveRobots, newRobot, powerUp } from './robots'
import { award, type Chance, type Event, enter, type Game } from './state'

const chance = (seed: number): Chance => {
  const random = rng(seed)
  return {
    rand: (a, b) => a + random() * (b - a),
    randInt: (a, b) => Math.floor(a + random() * (b - a + 1)),
  }
}

/** In play, with nobody else in the maze. */
function alone(level = 1): Game {
  const game = newGame()
  game.level = level
  game.maze = MAZES[level > 2 ? 1 : 0]
  game.robots = []
  enter(game, 'play')
  return game
}

function run(game: Game, seconds: number): Event[] {
  const events: Event[] = []
  for (let t = 0; t < seconds; t += 1 / 60) events.push(...step(game, 1 / 60, chance(1)))
  return events
}

/** The first step of the shortest way to food from the cell that the muncher is heading for. */
function toFood({ muncher, maze, grid }: Game): Dir | undefined {
  const ahead = { x: wrap(muncher.tx + (muncher.dir?.x ?? 0)), y: muncher.ty + (muncher.dir?.y ?? 0) }
  const first = new Map<number, Dir | undefined>([[cellKey(ahead.x, ahead.y), undefined]])
  const queue = [ahead]
  for (const { x, y } of queue) {
    const start = first.get(cellKey(x, y))
    if ('.o'.includes(grid[y][x])) return start
    for (const dir of DIRS) {
      const next = { x: wrap(x + dir.x), y: y + dir.y }
      if (first.has(cellKey(next.x, next.y)) || !isFloor(maze.rows, next.x, next.y)) continue
      first.set(cellKey(next.x, next.y), start ?? dir)
      queue.push(next)
    }
  }
  return undefined
}

describe('maze-muncher', () => {
  it('clears both mazes to the last pellet, with two gems and a frost crystal in reach on the way', () => {
    const game = newGame()
    const seen = { gem: 0, frost: 0 }
    for (let t = 0; t < 600 && game.level < 5; t += 1 / 60) {
      game.robots = []
      const before = { gem: game.bonus, frost: game.frost }
      game.muncher.next = toFood(game) ?? game.muncher.next
      step(game, 1 / 60, chance(1))
      if (game.bonus && !before.gem) seen.gem++
      if (!game.frost || before.frost) continue
      seen.frost++
      expect(isFloor(game.maze.rows, game.frost.x, game.frost.y)).toBe(true)
    }
    expect(game.level).toBe(5)
    expect(seen).toEqual({ gem: 8, frost: 4 })
  })

  it('brings eaten robots home from every cell and heading', () => {
    for (const maze of MAZES) {
      for (let key = 0; key < 25 * ROWS; key++) {
        const [x, y] = [key % 25, Math.floor(key / 25)]
        if (!isFloor(maze.rows, x, y)) continue
        for (const dir of DIRS.filter(({ x: dx, y: dy }) => isFloor(maze.rows, x + dx, y + dy))) {
          const game = alone()
          game.maze = maze
          game.robots = [{ ...newRobot(0), tx: x, ty: y, fx: x, fy: y, dir, state: 'eaten' }]
          for (let t = 0; t < 20 && game.robots[0].state === 'eaten'; t += 0.05) moveRobots(game, 0.05, chance(1))
          expect(game.robots[0].state, `from ${x},${y}`).toBe('entering')
        }
      }
    }
  })

  it('takes an early turn at the first opening, reverses between cells and stops at a wall', () => {
    const game = alone()
    run(game, 0.3)
    expect(game.muncher).toMatchObject({ dir: LEFT, tx: 10 })
    game.muncher.next = RIGHT
    step(game, 1 / 60, chance(1))
    expect(game.muncher).toMatchObject({ dir: RIGHT, tx: 9 })
    game.muncher.next = UP
    run(game, 2)
    expect(game.muncher).toMatchObject({ dir: undefined, face: UP, fx: 11, fy: 13 })
  })

  it('goes the same way at 20 and at 144 frames a second, through the tunnel too', () => {
    const ends = [20, 144].map(rate => {
      const game = alone()
      Object.assign(game.muncher, { tx: 2, ty: 9 })
      for (let frame = 0; frame < rate / 2; frame++) step(game, 1 / rate, chance(1))
      return game.muncher.fx
    })
    expect(ends[0]).toBeCloseTo(2 - 3.8 + 25)
    expect(ends[1]).toBeCloseTo(ends[0])
  })

  it('counts up the robots eaten in one fright, and not those that came out during it', () => {
    const game = alone()
    const { fx, fy, tx, ty } = game.muncher
    const here = { fx, fy, tx, ty, dir: LEFT, state: 'active' as const }
    game.robots = [0, 1, 2, 3].map(i => ({ ...newRobot(i), ...here }))
    powerUp(game)
    game.events = []
    expect(meetRobots(game)).toBe(false)
    expect(game.score).toBe(200 + 400 + 800 + 1600 + 1000)
    game.robots = [{ ...newRobot(1), fx: HOME_IN.x, fy: 7, state: 'leaving' }]
    moveRobots(game, 0.05, chance(1))
    expect(game.robots[0]).toMatchObject({ state: 'active', frightened: false })
    Object.assign(game.robots[0], here)
    game.frozenT = 2
    step(game, game.haltT, chance(1))
    step(game, 1 / 60, chance(1))
    expect(game.phase).toBe('dying')
  })

  it('gives one life for each event, and the next one later', () => {
    const game = alone()
    award(game, 25000)
    expect(game.lives).toBe(4)
    award(game, 10)
    award(game, 10)
    expect(game.lives).toBe(5)
  })

  it('ends after three lives and keeps what was eaten', () => {
    const game = newGame()
    const events: Event[] = []
    for (let t = 0; t < 300 && game.phase !== 'over'; t += 0.05) {
      game.muncher.next = t % 2 < 1 ? DOWN : LEFT
      events.push(...step(game, 0.05, chance(3)))
    }
    expect(events.filter(({ kind }) => kind === 'lost')).toHaveLength(3)
    expect(events.at(-1)).toEqual({ kind: 'over' })
    expect(game.eaten + game.pellets).toBe(257)
    expect(game.eaten).toBeGreaterThan(5)
  })
})
