import { describe, expect, it } from 'vitest'
import { apart, type Point } from '../../kit/basics/geometry'
import { dice } from '../../kit/basics/random'
import {
  BALL_R,
  confirm,
  cue,
  type Event,
  free,
  type Game,
  newGame,
  onTable,
  POCKETS,
  placeCue,
  rayGuide,
  shoot,
  step,
} from './rules'

const chance = dice(3)

function shot(game: Game, angle: number, power: number): Event[] {
  const events: Event[] = []
  shoot(game, angle, power)
  while (game.state === 'roll') events.push(...step(game, 1 / 60, chance))
  return events
}

/** A table with the cue ball and the balls of these numbers alone. */
function table(white: Point, balls: Record<number, Point>, more: Partial<Game> = {}): Game {
  const game = newGame(chance)
  game.balls = game.balls.filter(({ n }) => !n || balls[n])
  Object.assign(cue(game), white)
  for (const ball of onTable(game)) Object.assign(ball, balls[ball.n])
  return Object.assign(game, { bonusN: -1 }, more)
}

const find = <Kind extends Event['kind']>(events: Event[], kind: Kind) =>
  events.find((event): event is Extract<Event, { kind: Kind }> => event.kind === kind)

/** Ready to fall into the lower right pocket when the cue ball comes from the left above. */
const HANGING = { x: 702, y: 502 }
const BEHIND = { x: 602, y: 402 }
const DOWN_RIGHT = Math.PI / 4

describe('a rack', () => {
  it('is a diamond with the 1 in front and the 9 in the middle', () => {
    const [, first, ...rest] = newGame(chance).balls
    expect(first).toMatchObject({ n: 1, x: 530, y: 310 })
    expect(rest[3]).toMatchObject({ n: 9, y: 310 })
    const balls = [first, ...rest]
    const gaps = balls.flatMap((a, i) => balls.slice(i + 1).map(b => apart(a, b)))
    expect(Math.min(...gaps)).toBeGreaterThan(2 * BALL_R)
  })

  /** Aims each ball at each pocket, tries the shots in its head and plays the best. */
  it('can be cleared from the first supply, again and again', () => {
    const game = newGame(chance)
    shot(game, 0.01, 1)
    while (game.rack < 4 && game.shots > 0) {
      if (game.state === 'place') {
        while (!confirm(game)) placeCue(game, chance.rand(71, 230), chance.rand(91, 529))
      }
      const white = cue(game)
      let best = { worth: -Infinity, angle: 0, power: 0 }
      for (const ball of onTable(game)) {
        for (const pocket of POCKETS) {
          const line = Math.atan2(pocket.y - ball.y, pocket.x - ball.x)
          const ghost = { x: ball.x - 2 * BALL_R * Math.cos(line), y: ball.y - 2 * BALL_R * Math.sin(line) }
          const angle = Math.atan2(ghost.y - white.y, ghost.x - white.x)
          if (Math.cos(angle - line) < 0.3 || rayGuide(game, angle).ball !== ball) continue
          const tried = structuredClone(game)
          const events = shot(tried, angle, 0.55)
          const worth = tried.shots + (find(events, 'scored')?.count ?? 0)
          if (worth > best.worth) best = { worth, angle, power: 0.55 }
        }
      }
      if (best.power) shot(game, best.angle, best.power)
      else shot(game, chance.rand(0, 6), 0.8)
    }
    expect(game.rack).toBe(4)
  })
})

describe('a shot scores', () => {
  it('fifty for a ball, more in a streak, and is free', () => {
    const game = table(BEHIND, { 2: HANGING, 3: { x: 300, y: 200 } }, { streak: 2 })
    expect(find(shot(game, DOWN_RIGHT, 0.35), 'scored')).toMatchObject({ points: 100, count: 1, streak: 3 })
    expect(game.shots).toBe(8)
  })

  it('double for the 9, and fifty more off a cushion', () => {
    const game = table({ x: 500, y: 400 }, { 9: HANGING, 3: { x: 300, y: 200 } })
    shoot(game, 0, 0)
    Object.assign(onTable(game).find(({ n }) => n === 9)!, POCKETS[5], { cush: 1 })
    expect(find(step(game, 1 / 60, chance), 'scored')).toMatchObject({ points: 150, banked: true })
  })

  it('times the number of balls', () => {
    const game = table({ x: 300, y: 300 }, { 2: HANGING, 3: HANGING, 4: { x: 300, y: 200 } }, { streak: 2 })
    shoot(game, 0, 0)
    for (const [i, ball] of onTable(game).slice(0, 2).entries()) Object.assign(ball, POCKETS[i])
    const left = onTable(game).length
    expect(find(step(game, 1 / 60, chance), 'scored')).toMatchObject({ points: 250, count: 2 })
    expect(onTable(game)).toHaveLength(left - 2)
  })

  it('a shot back for the bonus ball, also with a scratch', () => {
    const game = table(BEHIND, { 2: HANGING, 3: { x: 300, y: 200 } }, { bonusN: 2 })
    shoot(game, 0, 0)
    for (const ball of game.balls.filter(({ n }) => n !== 3)) Object.assign(ball, POCKETS[ball.n])
    expect(find(step(game, 1 / 60, chance), 'scratch')).toMatchObject({ points: 25 })
    expect(game).toMatchObject({ shots: 8, bonusN: -1, state: 'place', streak: 0 })
    expect(cue(game)).toMatchObject({ potted: false, x: 230, y: 310 })
  })
})

describe('the supply', () => {
  it('loses a shot that touches nothing', () => {
    const game = table({ x: 200, y: 200 }, { 2: { x: 600, y: 500 } }, { shots: 3, streak: 4 })
    expect(shot(game, 0, 0.1).map(({ kind }) => kind)).toEqual(['few', 'missed', 'rested'])
    expect(game).toMatchObject({ shots: 2, streak: 0 })
  })

  it('ends the game when it is used up', () => {
    const game = table({ x: 200, y: 200 }, { 2: { x: 600, y: 500 } }, { shots: 1, rack: 2 })
    expect(shot(game, 0, 0.1).at(-1)).toEqual({ kind: 'out', racks: 1 })
  })

  it.each([
    { scratch: false, bonus: 220, shots: 4 },
    { scratch: true, bonus: 200, shots: 3 },
  ])('grows with a cleared rack, even by the last shot (scratch: $scratch)', ({ scratch, bonus, shots }) => {
    const game = table({ x: 200, y: 200 }, { 2: POCKETS[5] }, { shots: 1 })
    shoot(game, 0, 0)
    if (scratch) Object.assign(cue(game), POCKETS[0])
    expect(find(step(game, 1 / 60, chance), 'cleared')).toMatchObject({ rack: 1, bonus })
    expect(game).toMatchObject({ shots, rack: 2, state: 'aim' })
  })
})

it('follows and draws with spin', () => {
  const [draw, plain, follow] = [-1, 0, 1].map(spin => {
    const game = table({ x: 200, y: 310 }, { 2: { x: 350, y: 310 } }, { spin })
    shot(game, 0, 0.4)
    return cue(game).x
  })
  expect(draw).toBeLessThan(plain - 50)
  expect(follow).toBeGreaterThan(plain + 50)
})

it('lets a ball that hangs in a mouth fall before the shot is over', () => {
  const game = table({ x: 200, y: 310 }, { 2: { x: 718, y: 518 }, 3: { x: 400, y: 300 } })
  expect(find(shot(game, 0, 0.01), 'potted')?.ball.n).toBe(2)
})

it('places the cue ball behind the head string, off other balls and pockets', () => {
  const game = table({ x: 230, y: 310 }, { 2: { x: 150, y: 300 } }, { state: 'place' })
  placeCue(game, 160, 310)
  expect(confirm(game)).toBe(false)
  placeCue(game, 0, 0)
  expect(cue(game)).toMatchObject({ x: 71, y: 91 })
  expect(free(game, cue(game))).toBe(false)
  placeCue(game, 700, 310)
  expect(cue(game).x).toBe(230)
  expect(confirm(game)).toBe(true)
})

it('guides to where the cue ball will touch', () => {
  const game = table({ x: 200, y: 310 }, { 2: { x: 400, y: 320 } })
  const ghost = rayGuide(game, 0)
  expect(ghost.ball?.n).toBe(2)
  expect(apart(ghost, { x: 400, y: 320 })).toBeCloseTo(2 * BALL_R)
  expect(rayGuide(game, Math.PI)).toMatchObject({ x: 71, ball: undefined })
})
