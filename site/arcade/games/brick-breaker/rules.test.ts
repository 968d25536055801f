import { expect, it } from 'vitest'
import { inside } from '../../kit/basics/geometry'
import { dice } from '../../kit/basics/random'
import { LEVELS } from './levels'
import { applyPU, type Ball, type Event, type Game, GUARD_Y, launch, loadLevel, newGame, PY, step } from './rules'

const { rand } = dice(3)
const STILL = { dir: 0 }

/** One ball on its way, and only the bricks that the test names. */
function flying(level: number, ball: Partial<Ball>, keep: (brick: Game['bricks'][number]) => boolean = () => true) {
  const game = newGame()
  loadLevel(game, level)
  Object.assign(game.balls[0], { stuck: false, vx: 0, vy: 0 }, ball)
  game.bricks = game.bricks.filter(keep)
  game.events = []
  return game
}

/** Plays on until something of the kind happens. */
function until<Kind extends Event['kind']>(game: Game, kind: Kind, dt = 1 / 60) {
  for (let t = 0; t < 20; t += dt) {
    step(game, dt, STILL, rand)
    const event = game.events.splice(0).find(event => event.kind === kind)
    if (event) return event as Extract<Event, { kind: Kind }>
  }
  throw new Error(`no "${kind}"`)
}

it('can clear every wall by keeping a paddle under the lowest ball, which no brick ever swallows', () => {
  const game = newGame()
  const cleared: number[] = []
  for (let t = 0; t < 3600 && game.state !== 'over'; t += 1 / 30) {
    launch(game, rand)
    const lowest = game.balls.reduce((a, b) => (a.y > b.y ? a : b))
    step(game, 1 / 30, { dir: 0, x: lowest.x + 40 * Math.sin(7 * t) }, rand)
    game.lives = 3
    const caught = ({ x, y }: Ball) => game.bricks.some(brick => inside(brick, x, y))
    expect(game.balls.some(caught)).toBe(false)
    for (const event of game.events.splice(0)) if (event.kind === 'cleared') cleared.push(event.bonus)
  }
  expect(cleared).toEqual(LEVELS.map((_, i) => 500 * (i + 1)))
})

it('multiplies the points of a combo, and calls a wall cleared when only steel is left', () => {
  const game = flying(3, { x: 431, y: 240, vy: -400 }, ({ steel, x, y }) => steel || (x === 402 && y === 210))
  Object.assign(game, { combo: 6, lives: 2 })
  step(game, 1 / 60, STILL, rand)
  expect(game.events).toMatchObject([
    { kind: 'broken', points: 100, combo: 7 },
    { kind: 'cleared', bonus: 2000, livesBonus: 800 },
  ])
})

it('burns through whatever breaks and bounces off steel', () => {
  const game = flying(5, { x: 59, y: 300, vy: -500 })
  game.fireT = 8
  until(game, 'steel')
  expect(game.combo).toBeGreaterThan(3)
  expect(game.balls[0].vy).toBeGreaterThan(0)
  expect(game.bricks.filter(({ steel }) => steel)).toHaveLength(18)
})

it('sends the ball back by where it met the paddle', () => {
  for (const [off, angle] of [
    [0, 0],
    [54, 1.03],
    [-54, -1.03],
  ]) {
    const game = flying(0, { x: 400 + off, y: PY - 30, vy: 370 })
    until(game, 'paddle')
    const { vx, vy } = game.balls[0]
    expect(Math.abs(Math.atan2(vx, -vy) - angle)).toBeLessThan(0.07)
  }
})

it('holds three rails, each for one ball, and keeps them when a ball is lost', () => {
  const game = flying(0, { x: 20, y: PY + 20, vy: 400 })
  for (let i = 0; i < 4; i++) applyPU(game, 'G')
  until(game, 'saved')
  expect(game.guard).toBe(2)
  expect(game.balls[0].y).toBeLessThan(GUARD_Y)
  for (const type of ['W', 'S', 'F'] as const) applyPU(game, type)
  game.caps.push({ x: 700, y: 100, type: 'L' })
  Object.assign(game.balls[0], { y: 700, vy: 400 })
  until(game, 'lost')
  expect(game).toMatchObject({ guard: 2, wideT: 0, slowT: 0, fireT: 0, caps: [], lives: 2, state: 'play' })
})

it('has nine balls at most', () => {
  const game = flying(0, { x: 400, y: 400, vx: 100, vy: -300 })
  const counts = Array.from({ length: 5 }, () => {
    applyPU(game, 'M')
    return game.balls.length
  })
  expect(counts).toEqual([3, 5, 7, 9, 9])
})
