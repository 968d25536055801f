import { expect, it } from 'vitest'
import { dice } from '../../kit/basics/random'
import { predict, updateAI } from './computer'
import { LEVELS } from './rivals'
import { type Event, type Game, GROUND, jump, newGame, startMatch, step } from './rules'

function match(lv = 0, changes: Partial<Game> = {}, seed = 1): Game {
  const game = newGame(dice(seed).rand)
  startMatch(game, lv)
  return Object.assign(game, { serveHang: 0 }, changes)
}

function run(game: Game, seconds: number): Event[] {
  for (let t = 0; t < seconds; t += 1 / 60) step(game, 1 / 60, [0, 0])
  return game.events.splice(0)
}

/** Looks at the ball six times a second, stands a little behind it and jumps when it is near. */
function playMatch(game: Game) {
  const { rand } = game
  let tx = 200
  let look = 0
  let touches = 0
  while (game.mode !== 'over') {
    const { ball, pl } = game
    if ((look -= 1 / 60) <= 0) {
      look = 0.16
      const x = predict(game)
      tx = x < 410 ? x - 16 + rand(-12, 12) : 190
    }
    const above = pl.y - ball.y
    if (Math.abs(ball.x - pl.x) < 60 && above > 90 && above < 200 && ball.vy > -80 && game.serveHang <= 0)
      jump(game, pl)
    const dir = Math.abs(tx - pl.x) < 6 ? 0 : Math.sign(tx - pl.x)
    step(game, 1 / 60, [dir, updateAI(game, 1 / 60)])
    touches += game.events.splice(0).filter(({ kind }) => kind === 'touch').length
  }
  const [you, rival] = game.score
  return { you, rival, touches }
}

it('plays rallies, and every rival can be beaten', () => {
  LEVELS.forEach((_, lv) => {
    const results = [1, 2, 3].map(seed => playMatch(match(lv, {}, seed)))
    expect(results.some(({ you, rival }) => you > rival)).toBe(true)
    for (const { you, rival, touches } of results) expect(touches / (you + rival)).toBeGreaterThan(5)
  })
})

it('gives a served ball that nobody plays to the other side', () => {
  const game = match(0, { serveHang: 1.1 })
  game.pl.x = 60
  expect(run(game, 1)).toEqual([])
  const point = run(game, 1.2).find(({ kind }) => kind === 'point')
  expect(point).toMatchObject({ winner: 1, points: 0 })
  run(game, 1.4)
  expect(game).toMatchObject({ score: [0, 1], server: 1, pause: 0, ball: { x: 600 } })
})

it('counts touches until the ball crosses the net, two at once as one, and the fourth as a fault', () => {
  const game = match()
  const { ball, pl } = game
  const meet = (wait = 0.2) => {
    run(game, wait)
    Object.assign(pl, { x: 200, vx: 0 })
    Object.assign(ball, { x: 200, y: GROUND - 76, vx: 0, vy: 100 })
    return run(game, 1 / 60)
  }
  meet()
  meet(0.02)
  expect(game).toMatchObject({ touches: 1, touchSide: 0 })
  expect(ball.vy).toBeLessThanOrEqual(-420)
  meet()
  Object.assign(ball, { x: 399, y: 200, vx: 200 })
  run(game, 1 / 30)
  expect(game).toMatchObject({ touches: 0, touchSide: -1 })
  for (let i = 0; i < 3; i++) meet()
  expect(game.score).toEqual([0, 0])
  expect(meet()).toContainEqual({ kind: 'point', winner: 1, why: '4 touches', points: 0 })
  const { y } = ball
  run(game, 1)
  expect(ball.y).toBe(y)
})

it.each([
  [[14, 10], 'end', 1250],
  [[14, 14], 'play', undefined],
  [[15, 14], 'end', 1100],
] as const)('from %j the player’s point leads to "%s"', (score, mode, bonus) => {
  const game = match(0, { score: [...score] })
  Object.assign(game.ball, { x: 700, y: GROUND - 16, vy: 300 })
  const decided = run(game, 0.05).find(({ kind }) => kind === 'decided')
  expect(game.mode).toBe(mode)
  expect(decided && 'bonus' in decided ? decided.bonus : undefined).toBe(bonus)
})

it('never lets the ball through the net or leaves it there', () => {
  for (const vx of [-950, -430, 430, 950]) {
    const game = match()
    Object.assign(game.ball, { x: vx > 0 ? 330 : 470, y: 440, vx, vy: 0 })
    game.pl.x = 38
    game.ai.x = 762
    run(game, 0.1)
    expect(game.ball.x < 400).toBe(vx > 0)
    expect(Math.sign(game.ball.vx)).toBe(-Math.sign(vx))
  }
})
