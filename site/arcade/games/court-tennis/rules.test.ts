/*
 * Plays the tennis simulation without a screen and checks its verdicts, its serves and the order
 * of its opponents. The tests drive a game through action and step, or place the ball by hand just
 * before the moment to be judged, and then read the events, the phase or the score. Each game
 * draws from its own seeded source of chance, so a run can be repeated exactly.
 */
import { expect, it } from 'vitest'
import { dice } from '../../kit/basics/random'
import { DIFF } from './sim/computer'
import { type Ball, landing, NET, serveBox, shoot } from './sim/court'
import { type Event, type Game, inRally, newGame } from './sim/game'
import { action, startMatch, step, TOP } from './sim/rules'

const STILL = { left: false, right: false, up: false, down: false }

function started(diff = 0, seed = 1): Game {
  const game = newGame('short', diff, dice(seed).rand)
  startMatch(game)
  game.events = []
  return game
}

function run(game: Game, seconds: number, dt = 1 / 60): Event[] {
  for (let t = 0; t < seconds; t += dt) step(game, dt, STILL)
  // splice empties the list as it returns it, so the next run reports only newer events.
  return game.events.splice(0)
}

/** The ball as the computer has just struck it from its baseline, to come down at (x, y). */
function incoming(game: Game, x: number, y: number, changes: Partial<Ball> = {}) {
  game.phase = 'play'
  Object.assign(game.ball, { x: 0, y: 23, h: 1, last: 1, serve: false, ...changes })
  shoot(game.ball, x, y, 1.1)
}

/** Runs to where the ball will be, swings when it is near, aims anywhere. */
function playMatch(game: Game) {
  const { rand } = game
  const strokes: number[] = []
  let won = 0
  let hold = STILL
  while (game.phase !== 'done') {
    const { ball, player, match, toss } = game
    if (game.phase === 'serve' && match.server === 0) {
      if (toss === undefined || toss >= TOP + rand(-0.08, 0.08)) action(game, STILL)
    } else if (inRally(game) && ball.last === 1) {
      const spot = ball.bounces ? ball : landing(ball)
      // Makes for a place 0.3 s beyond the bounce. The player can't go further back than −3.2, so
      // a goal behind that would never be reached.
      game.goal = { x: spot.x + 0.3 * ball.vx + 0.6, y: Math.max(-3.2, spot.y + 0.3 * ball.vy) }
      const near = Math.hypot(ball.x - player.x, ball.y - player.y) < 1.7
      if (near && ball.bounces && player.cooldown <= 0) {
        const aim = rand(0, 3)
        hold = { ...STILL, left: aim < 1, right: aim > 2 }
        action(game, hold)
      }
    } else game.goal = { x: 0, y: -1 }
    // The aim is read when racket and ball meet, inside step, so the keys stay held while the
    // swing can still hit, above 0.05 s. At other times a held key would cancel game.goal.
    step(game, 1 / 60, game.player.swing > 0.05 ? hold : STILL)
    for (const event of game.events.splice(0)) {
      if (event.kind !== 'point') continue
      strokes.push(game.rally)
      won += Number(event.winner === 0)
    }
  }
  return { victory: game.match.winner === 0, strokes, share: won / strokes.length }
}

it('plays rallies, and every opponent can be beaten, each less easily than the one before', () => {
  const shares = DIFF.map((_, diff) => {
    const matches = [1, 2, 3, 4, 5, 6, 7, 8].map(seed => playMatch(started(diff, seed)))
    const strokes = matches.flatMap(m => m.strokes)
    expect(matches.some(m => m.victory)).toBe(true)
    expect(strokes.reduce((a, b) => a + b) / strokes.length).toBeGreaterThan(4)
    return matches.reduce((sum, m) => sum + m.share, 0) / matches.length
  })
  expect(shares).toEqual([...shares].sort((a, b) => b - a))
})

it('serves to the same spot at any frame rate', () => {
  const spots = [30, 60, 144].map(rate => {
    const game = started()
    action(game, STILL)
    game.toss = TOP
    // The top of the toss: 1.2 + 4.5² / (2 · 9.8) ≈ 2.23 m. Hit at TOP exactly, the serve keeps
    // only its smallest error, 0.18.
    Object.assign(game.ball, { h: 2.23, vh: 0 })
    action(game, { ...STILL, left: true })
    while (!game.ball.bounces) step(game, 1 / rate, STILL)
    const { x0, x1 } = serveBox(0, true)
    expect(game.phase).toBe('play')
    expect(game.ball.x).toBeLessThan((x0 + x1) / 2)
    // With h and vh at 0 the time of fall is 0, so this is the ball's own place. It may have flown
    // on for two thirds of a step since the bounce, which the tolerances below allow for.
    return landing({ ...game.ball, h: 0, vh: 0 })
  })
  for (const { x, y } of spots) {
    expect(Math.abs(x - spots[0].x)).toBeLessThan(0.2)
    expect(Math.abs(y - spots[0].y)).toBeLessThan(0.4)
  }
})

it.each([
  ['in, and nobody there', 3, 3, {}, 1, 'Too slow'],
  ['wide of the singles line', 4.4, 3, {}, 0, 'Out!'],
  ['long', 3, -0.5, {}, 0, 'Out!'],
  ['a second serve past its box', 3, 3, { serve: true }, 0, 'Double fault'],
] as const)('judges the computer: %s', (_, x, y, changes, winner, why) => {
  const game = started()
  // Matters only to the case with a serve: a first serve would give a fault and no point.
  game.serveNo = 2
  incoming(game, x, y, changes)
  expect(run(game, 4).find(event => event.kind === 'point')).toMatchObject({ winner, why })
})

it('gives a second serve after a ball in the net, and the point after another', () => {
  const game = started()
  for (const expected of [
    { kind: 'fault', why: 'Net — fault' },
    { kind: 'point', winner: 1, why: 'Double fault' },
  ]) {
    action(game, STILL)
    action(game, STILL)
    Object.assign(game.ball, { y: NET - 0.1, h: 0.8, vy: 15, vh: 0 })
    expect(run(game, 0.05)).toContainEqual(expect.objectContaining(expected))
    // Outlasts the 1.1 s after a fault, so the second serve is set up, but not the 1.7 s after the
    // point.
    run(game, 1.2)
  }
  expect(game.match.pts).toEqual([0, 1])
})

it('lets a tossed ball fall back without a fault', () => {
  const game = started()
  action(game, STILL)
  expect(run(game, 1.1).map(({ kind }) => kind)).toEqual(['toss', 'toss again'])
  expect(game).toMatchObject({ phase: 'serve', serveNo: 1, toss: undefined })
})
