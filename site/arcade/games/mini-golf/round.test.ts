import { describe, expect, it } from 'vitest'
import { closest } from '../../kit/basics/geometry'
import { rng } from '../../kit/basics/random'
import { type Ball, makeGreen, preview } from './sim/ball'
import { HOLES, type Hole } from './sim/holes'
import { type Event, type Game, N, newGame, shoot, update } from './sim/round'

const FRAME = 1 / 60
const IDLE = { turn: 0, power: 0 }

/** Lets the game run until it waits for a stroke or has scored the hole. */
function settle(game: Game): Event[] {
  const events: Event[] = []
  while (game.state === 'roll' || game.state === 'sinking') events.push(...update(game, FRAME, IDLE))
  return events
}

const putt = (game: Game, angle: number, power: number) => [...shoot(game, angle, power), ...settle(game)]

function onHole(number: number): Game {
  const game = newGame()
  while (game.hi < number - 1) {
    Object.assign(game, { state: 'sunk', stateT: 0 })
    update(game, FRAME, IDLE)
  }
  return game
}

/** Pixels between the places that the caddie knows. */
const GRID = 10

/** How far it is to the cup from everywhere on the green, round the obstacles and through the warp holes. */
function caddie(hole: Hole): (x: number, y: number) => number {
  const { segs } = makeGreen(hole)
  const key = (x: number, y: number) => `${Math.round(x / GRID)},${Math.round(y / GRID)}`
  const wet = (x: number, y: number) =>
    (hole.water ?? []).some(([left, top, w, h]) => x > left && x < left + w && y > top && y < top + h)
  const blocked = (x: number, y: number) =>
    wet(x, y) || segs.some(seg => Math.hypot(x - closest(x, y, ...seg).x, y - closest(x, y, ...seg).y) < 10)
  const ways = new Map<string, number>()
  let edge: [number, number][] = [[...hole.cup]]
  for (let far = 0; edge.length; far++) {
    const next: typeof edge = []
    for (const [x, y] of edge) {
      if (ways.has(key(x, y)) || (far && blocked(x, y))) continue
      ways.set(key(x, y), far)
      next.push([x + GRID, y], [x - GRID, y], [x, y + GRID], [x, y - GRID])
      for (const { a, b } of hole.portals ?? []) {
        if (Math.hypot(x - b[0], y - b[1]) < GRID) next.push([...a])
        if (Math.hypot(x - a[0], y - a[1]) < GRID) next.push([...b])
      }
    }
    edge = next
  }
  return (x, y) => ways.get(key(x, y)) ?? Infinity
}

/** Tries putts in its head, more of them where none gets nearer to the cup, and plays the best. */
function playHole(game: Game) {
  const random = rng(game.hi)
  const far = caddie(game.green.hole)
  while (game.state === 'aim') {
    const now = far(game.ball.x, game.ball.y)
    let best = { far: Infinity, angle: 0, power: 0 }
    for (let i = 0; i < 80 || (i < 800 && best.far >= now); i++) {
      const angle = 2 * Math.PI * random()
      const power = random()
      const tried = structuredClone(game)
      putt(tried, angle, power)
      const left = tried.state === 'sunk' ? -1 : far(tried.ball.x, tried.ball.y) + 6 * (tried.strokes - game.strokes)
      if (left < best.far) best = { far: left, angle, power }
      if (left < 0) break
    }
    putt(game, best.angle, best.power)
  }
}

it.each(HOLES.map(({ par }, i) => [i + 1, par]))('hole %i can be sunk: par %i, or one over', (number, par) => {
  const game = onHole(number)
  playHole(game)
  expect(game.card[number - 1]).toBeLessThanOrEqual(par + 1)
})

/** A ball on its way after the last of `strokes` strokes. */
function rolling(number: number, ball: Partial<Ball>, strokes = 1): Game {
  const game = onHole(number)
  Object.assign(game, { state: 'roll', strokes })
  Object.assign(game.ball, { warp: false }, ball)
  return game
}

const result = (events: Event[]) => events.flatMap(event => (event.kind === 'finished' ? [event.result] : []))[0]
const kinds = (events: Event[]) => events.map(({ kind }) => kind)

describe('the ball', () => {
  it('drops below 420 pixels a second and lips out above, told once', () => {
    expect(kinds(settle(rolling(1, { x: 625, y: 300, vx: 410 })))).toEqual(['dropped', 'finished'])
    const fast = rolling(1, { x: 620, y: 300, vx: 600 })
    expect(kinds([...update(fast, FRAME, IDLE), ...update(fast, FRAME, IDLE), ...update(fast, FRAME, IDLE)])).toEqual([
      'lipped',
    ])
    expect(fast.ball.x).toBeGreaterThan(645)
  })

  it('comes out of the other mouth at its speed and stays there', () => {
    const game = rolling(13, { x: 280, y: 180, vx: 20 })
    expect(kinds(settle(game))).toEqual(['warp'])
    expect(game.ball).toMatchObject({ warp: true, y: 420 })
    expect(Math.abs(game.ball.x - 500)).toBeLessThan(6)
  })

  it('leaves a bumper a quarter faster than it came', () => {
    const game = rolling(5, { x: 270, y: 380, vx: 200 })
    while (game.ball.vx > 0) update(game, FRAME, IDLE)
    expect(game.ball.vx).toBeLessThan(-225)
    expect(game.ball.bounces).toBe(1)
  })

  it('is pushed by a windmill without a stroke', () => {
    const game = onHole(10)
    Object.assign(game.ball, { x: 400, y: 340 })
    for (let i = 0; i < 90; i++) update(game, FRAME, IDLE)
    expect(game.ball.x).not.toBe(400)
    expect(game.strokes).toBe(0)
  })

  it('slows most in sand, least on ice', () => {
    const way = (number: number, x: number, y: number) => {
      const game = rolling(number, { x, y, vx: 100 })
      for (let i = 0; i < 10; i++) update(game, FRAME, IDLE)
      return game.ball.x - x
    }
    const [sand, grass, ice] = [way(11, 185, 300), way(1, 200, 300), way(14, 250, 400)]
    expect(sand).toBeLessThan(0.7 * grass)
    expect(grass).toBeLessThan(0.98 * ice)
  })
})

describe('penalties', () => {
  it.each([
    { strokes: 1, after: 2, state: 'aim' },
    { strokes: 9, after: 10, state: 'sunk' },
    { strokes: 10, after: 10, state: 'sunk' },
  ])('water on stroke $strokes makes $after', ({ strokes, after, state }) => {
    const game = rolling(4, { x: 295, y: 200, vx: 100 }, strokes)
    const events = settle(game)
    expect(game).toMatchObject({ strokes: after, state, ball: { x: 140, y: 200 } })
    if (state === 'sunk') expect(result(events)).toMatchObject({ sunk: false, points: 0, strokes: 10 })
  })

  it('costs nothing to leave the green', () => {
    const game = rolling(1, { x: 90, y: 300 })
    settle(game)
    expect(game).toMatchObject({ strokes: 1, state: 'aim', ball: { x: 160, y: 300 }, msg: 'Out of bounds — replay' })
  })
})

describe('points', () => {
  it.each([
    { strokes: 1, combo: 0, bounces: 0, points: 170, text: 'HOLE IN ONE!' },
    { strokes: 2, combo: 3, bounces: 1, points: 50, text: 'Par' },
    { strokes: 1, combo: 2, bounces: 0, points: 220, text: 'HOLE IN ONE!' },
    { strokes: 3, combo: 0, bounces: 9, points: 120, text: 'Bogey' },
    { strokes: 6, combo: 0, bounces: 0, points: 10, text: '+4' },
  ])('$strokes strokes on a par 2, $combo in a row, $bounces bounces: $points', row => {
    const game = rolling(1, { x: 640, y: 300, bounces: row.bounces }, row.strokes)
    game.combo = row.combo
    expect(result(settle(game)).points).toBe(row.points)
    expect(game.msg).toBe(row.text)
  })
})

it('plays the fourteenth hole last', () => {
  const game = onHole(N)
  Object.assign(game, { state: 'sunk', stateT: 0 })
  expect(kinds(update(game, FRAME, IDLE))).toEqual(['done'])
  expect(shoot(game, 0, 1)).toEqual([])
})

it('foresees the first rebound as the ball will take it', () => {
  const game = onHole(1)
  const angle = -0.9
  const corner = preview(game.ball, game.green, angle, 1)[1]
  shoot(game, angle, 0.6)
  let top = game.ball
  while (game.ball.vy < 0) {
    update(game, FRAME, IDLE)
    top = { ...game.ball }
  }
  expect(Math.hypot(top.x - corner.x, top.y - corner.y)).toBeLessThan(12)
})
