import { expect, it } from 'vitest'
import { dice } from '../../kit/basics/random'
import { atPlunger, type Event, type Game, laneChange, launch, newGame, nudge, pull, saving, step } from './rules'

const DOWN = [false, false]
const chance = dice(4)

/** A ball in play, without the save that a launch brings. */
function playing(ball: Partial<Game['ball']>): Game {
  const game = newGame(chance)
  Object.assign(game.ball, { inLane: false }, ball)
  game.saveT = 0
  game.events = []
  return game
}

function shoot(game: Game, charge: number) {
  pull(game)
  game.charge = charge
  launch(game)
}

/** Plays on until something of the kind happens. */
function until<Kind extends Event['kind']>(game: Game, kind: Kind) {
  for (let t = 0; t < 20; t += 1 / 60) {
    step(game, 1 / 60, DOWN, chance)
    const event = game.events.splice(0).find(event => event.kind === kind)
    if (event) return event as Extract<Event, { kind: Kind }>
  }
  throw new Error(`no "${kind}"`)
}

const drop = (game: Game) => Object.assign(game.ball, { x: 220, y: 780, vx: 0, vy: 300, inLane: false })

it('never loses, traps or juggles a ball, however badly it is played', () => {
  const game = newGame(chance)
  let alone = 0
  let balls = 0
  for (let frame = 0; frame < 60 * 240; frame++) {
    if (atPlunger(game)) shoot(game, chance.rand(0.45, 1))
    step(game, 1 / 60, [frame % 50 < 8, frame % 70 < 8], chance)
    balls += game.events.splice(0).filter(({ kind }) => kind === 'lost' || kind === 'saved').length
    game.balls = 3
    const { x, y } = game.ball
    const walled = x > 28 && x < 462 && Math.hypot(x - 245, Math.min(0, y - 245)) < 217
    expect(walled, `in the cabinet at ${x}, ${y}`).toBe(true)
    expect(game.stuckT).toBeLessThan(1)
    // Slings and bumpers alone must not keep it up.
    alone = y > 640 ? 0 : alone + 1 / 60
    expect(alone).toBeLessThan(30)
  }
  expect(balls).toBeGreaterThan(10)
})

it('plays the same at 30, 60 and 144 frames a second', () => {
  const places = [30, 60, 144].map(rate => {
    const game = playing({ x: 170, y: 600, vy: 100 })
    for (let frame = 0; frame < rate; frame++) step(game, 1 / rate, [frame >= rate / 6, false], chance)
    return `${game.ball.x.toFixed(0)} ${game.ball.y.toFixed(0)} ${game.score}`
  })
  expect(new Set(places).size).toBe(1)
})

it('shoots a ball that lies on a flipper hard up the table, the harder the nearer to the tip', () => {
  const speeds = [150, 160, 170].map(x => {
    const game = playing({ x, y: 690 + 0.57 * (x - 150) })
    for (let frame = 0; frame < 4; frame++) step(game, 1 / 60, [true, false], chance)
    return -game.ball.vy
  })
  expect(speeds[0]).toBeGreaterThan(500)
  expect(speeds[1]).toBeGreaterThan(speeds[0])
  expect(speeds[2]).toBeGreaterThan(1300)
})

it('pays a skill shot when the ball leaves the lane, if the last launch met the band', () => {
  for (const [off, paid] of [
    [0, true],
    [0.13, true],
    [-0.01, false],
    [0.14, false],
  ] as const) {
    const game = newGame(chance)
    game.skillZ = 0.5
    shoot(game, 0.1)
    for (let t = 0; t < 3; t += 1 / 60) step(game, 1 / 60, DOWN, chance)
    expect(game.saveT).toBe('ready')
    shoot(game, 0.5 + off)
    expect(game.score).toBe(0)
    until(game, 'out')
    expect(game.score >= 2500).toBe(paid)
    expect(saving(game)).toBe(true)
  }
})

it('brings a ball back once, and pays a bonus for one that is lost', () => {
  const game = playing({})
  Object.assign(game, { saveT: 5, bonusHits: 7, multiplier: 2, nudges: 2 })
  drop(game)
  until(game, 'saved')
  expect(game).toMatchObject({ balls: 3, bonusHits: 7, nudges: 2, saveT: 0 })
  drop(game)
  expect(until(game, 'lost')).toMatchObject({ bonus: 140 })
  expect(game).toMatchObject({ balls: 2, score: 140, multiplier: 2, nudges: 0, saveT: 'ready' })
})

it('loses a ball that leaves at the side under the flippers, and gives back one that left anywhere else', () => {
  const game = playing({ x: -15, y: 790, vx: -900, vy: 300 })
  until(game, 'lost')
  expect(game.balls).toBe(2)
  Object.assign(game.ball, { x: -30, y: 400, inLane: false })
  step(game, 1 / 60, DOWN, chance)
  expect(game).toMatchObject({ balls: 2, ball: { inLane: true } })
})

it('tilts at the fourth nudge: nothing scores, saves or flips until the next ball', () => {
  const game = playing({ x: 150, y: 450 })
  for (let i = 0; i < 5; i++) nudge(game, chance)
  expect(game.events.map(event => event.kind)).toEqual(['nudge', 'nudge', 'nudge', 'nudge', 'tilt'])
  Object.assign(game.ball, { x: 165, y: 200, vx: 0, vy: 300 })
  Object.assign(game, { saveT: 60, bonusHits: 5 })
  step(game, 0.05, [true, true], chance)
  expect(game.flippers[0].angle).toBe(game.flippers[0].rest)
  expect(until(game, 'lost')).toMatchObject({ bonus: 0, tilt: true })
  expect(game).toMatchObject({ score: 0, tilt: false })
})

it('raises the multiplier with each cleared bank, after that bank is paid', () => {
  const game = playing({})
  const paid = [1, 2, 3, 4, 5].map(() => {
    for (const x of [165, 220, 275]) {
      Object.assign(game.ball, { x, y: 168, vx: 0, vy: -400 })
      for (let i = 0; i < 3; i++) step(game, 1 / 120, DOWN, chance)
    }
    return game.events.splice(0).find(event => event.kind === 'bank')
  })
  expect(paid).toMatchObject([1000, 2000, 3000, 4000, 5000].map(points => ({ points })))
  expect(game.multiplier).toBe(5)
})

it('turns the lit lanes round, and gives a save when the last one lights', () => {
  const game = playing({ x: 310, y: 60 })
  game.lanes[0].on = true
  laneChange(game, -1)
  expect(game.lanes.map(({ on }) => on)).toEqual([false, false, true])
  laneChange(game, 1)
  game.lanes[1].on = true
  expect(until(game, 'lanes')).toMatchObject({ points: 1500 })
  expect(game.saveT).toBeGreaterThan(9)
  expect(game.lanes.some(({ on }) => on)).toBe(false)
})
