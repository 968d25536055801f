import { expect, it } from 'vitest'
import { dice } from '../../kit/basics/random'
import {
  AX,
  type Ball,
  type Event,
  type Game,
  MIDDLE,
  newGame,
  playerServes,
  predictY,
  serve,
  startMatch,
  step,
  W,
} from './rules'

const { rand } = dice(5)
const STILL = { dir: 0 }

function match(rival: number, changes: Partial<Game> = {}): Game {
  const game = newGame()
  startMatch(game, rival, rand)
  return Object.assign(game, changes, { events: [] })
}

const flying = (changes: Partial<Ball>): Ball => ({
  x: 400,
  y: 300,
  vx: 0,
  vy: 0,
  spin: 0,
  rot: 0,
  trail: [],
  ...changes,
})

function run(game: Game, seconds: number, hand: (game: Game) => { dir: number; y?: number } = () => STILL): Event[] {
  for (let t = 0; t < seconds; t += 1 / 60) step(game, 1 / 60, hand(game), rand)
  return game.events.splice(0)
}

it('predicts where the ball arrives, folded at the rails', () => {
  const at = (y: number, vy: number) => predictY(flying({ y, vx: AX - 400, vy }), AX)
  expect(at(300, -342)).toBeCloseTo(158)
  expect(at(300, 372)).toBeCloseTo(472)
  expect(at(300, 514 * 2)).toBeCloseTo(300)
  expect(predictY(flying({ vx: -300 }), AX)).toBe(MIDDLE)
})

it('lets the side that lost the point serve, the rival by itself', () => {
  const game = match(0)
  run(game, 1.9)
  expect(playerServes(game)).toBe(true)
  game.state = 'play'
  game.ball = flying({ x: W, y: 100, vx: 700 })
  expect(run(game, 0.2)).toMatchObject([{ kind: 'point', side: 'you', points: 100 }])
  run(game, 1.3)
  expect(game).toMatchObject({ state: 'serve', serveTo: -1 })
  expect(run(game, 1)).toMatchObject([{ kind: 'served' }])
  expect(game.ball.vx).toBeLessThan(0)
})

it('smashes and curves the ball with a fast paddle, and ends its blaze', () => {
  const game = match(0, { state: 'play', blaze: true, ball: flying({ x: 60, y: MIDDLE, vx: -500 }) })
  Object.assign(game.you, { y: MIDDLE - 20, vy: 640 })
  step(game, 1 / 60, { dir: 1 }, rand)
  const [hit] = game.events
  expect(hit).toMatchObject({ kind: 'hit', side: 'you', smash: true, speed: 558, spin: expect.closeTo(384) })
  expect(game).toMatchObject({ blaze: false, lastHitter: 'you', rally: 1 })
})

it('gives the orb to the side that hit last', () => {
  for (const side of ['you', 'ai'] as const) {
    const game = match(0, { state: 'play', lastHitter: side, ball: flying({ vx: 300 }) })
    game.orb = { x: 410, y: 300, type: 'G', t: 7, born: 1 }
    expect(run(game, 0.05)).toMatchObject([{ kind: 'orb', side }])
    expect(game[side].grow).toBeGreaterThan(9)
  }
})

it('pays for a match won and leads on to the next rival; the fourth is the last', () => {
  for (const [rival, points, bonus, state] of [
    [0, 0, 1500, 'intro'],
    [3, 2, 2000, 'over'],
  ] as const) {
    const game = match(rival, { state: 'scored' })
    game.you.score = 5
    game.ai.score = points
    expect(run(game, 1.3)[0]).toMatchObject({ kind: 'won', rival, bonus, shutout: !points })
    expect(game).toMatchObject({ state, rival: Math.min(3, rival + 1) })
  }
})

it('makes every rival harder than the one before', () => {
  const returned = [0, 1, 2, 3].map(rival => {
    const game = match(rival)
    let hits = 0
    for (let points = 0; points < 60; points++) {
      game.you.score = game.ai.score = 2
      Object.assign(game, { state: 'serve', serveTo: 1, stateT: 0, ball: flying({}) })
      serve(game, rand)
      while (game.state === 'play') {
        const aim = 30 * Math.sin(9 * game.time)
        const events = run(game, 1 / 60, ({ ball }) => ({ dir: 0, y: ball.y + aim }))
        hits += events.filter(event => event.kind === 'hit' && event.side === 'ai').length
      }
    }
    return hits / 60
  })
  expect(returned).toEqual([...returned].sort((a, b) => a - b))
})
