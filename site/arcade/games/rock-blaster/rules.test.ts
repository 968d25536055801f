/*
 * Checks the rules of the rock game without canvas or sound, by setting up a state, stepping it
 * and comparing the result. Most tests start from a nearly empty field with the ship in the
 * middle, facing up, and place by hand just what they need. Time passes in fixed frames, and
 * chance comes either from seeded dice or from a stub that prevents lucky drops, so the runs
 * repeat exactly. Events pile up in the game until a test takes them out.
 */
import { expect, it } from 'vitest'
import { dice } from '../../kit/basics/random'
import { guestDist, makeRock, type Rock, wayTo, wdist } from './field'
import { type Event, fire, type Game, type Hands, hyperspace, newGame, newLevel, step } from './rules'

const FRAME = 1 / 60
const STILL: Hands = { turn: 0, thrust: false, fire: false }
/** No capsule drops, no gold, nothing by luck. */
const calm = { rand: (a: number, b: number) => a + 0.999 * (b - a), randInt: (a: number) => a }

/**
 * Stopping half a frame early keeps rounding from adding a step: 0.2 seconds make exactly 12. The
 * events are handed over and cleared, so the next call returns only new ones.
 */
function play(game: Game, seconds: number, hands = STILL): Event[] {
  for (let t = 0; t < seconds - FRAME / 2 && !game.over; t += FRAME) step(game, FRAME, hands, calm)
  return game.events.splice(0)
}

function rockAt(x: number, y: number, size: 1 | 2 | 3, level = 1): Rock {
  return { ...makeRock({ x, y }, size, level, calm), vx: 0, vy: 0 }
}

/** The ship in the middle, open to every hit, and one rock in a far corner. */
function quiet(level = 1): Game {
  const game = newGame(dice(1))
  while (game.level < level) newLevel(game, dice(level))
  // The lone rock matters: with an empty list the next step would clear the field and open a new
  // level.
  game.rocks = [rockAt(60, 60, 1)]
  game.mines = []
  game.ship.inv = game.banner = 0
  game.saucerT = 1e9
  game.events.splice(0)
  return game
}

it('measures across the edges, but not for those who come from outside', () => {
  // On a field of 800 by 600, 5 and 795 are 10 apart across the side edge, and 590 and 10 are 20
  // apart across the bottom.
  expect(wdist({ x: 5, y: 590 }, { x: 795, y: 10 })).toBeCloseTo(Math.hypot(10, 20))
  expect(wayTo({ x: 790, y: 300 }, { x: 10, y: 300 })).toEqual({ x: 20, y: 0 })
  expect(guestDist({ x: -30, y: 300 }, { x: 775, y: 300 })).toBe(805)
})

it('fills each level up to its caps, at a distance from the ship', () => {
  const game = newGame(dice(3))
  const counts: number[][] = []
  for (; game.level < 12; newLevel(game, dice(game.level))) {
    counts.push([game.rocks.length, game.mines.length])
    expect(Math.min(...game.rocks.map(rock => wdist(rock, game.ship)))).toBeGreaterThanOrEqual(200)
  }
  // Three rocks more than the level number, held at 11 from level 8 on.
  expect(counts.map(([rocks]) => rocks)).toEqual([4, 5, 6, 7, 8, 9, 10, 11, 11, 11, 11])
  expect(counts.map(([, mines]) => mines)).toEqual([0, 0, 0, 1, 1, 2, 2, 3, 3, 3, 3])
})

it('counts the sixth rock of a chain double, a mine only from the next kill on', () => {
  for (const [target, points] of [
    ['rock', 200],
    ['mine', 150],
  ] as const) {
    const game = quiet()
    // A rock raises the chain to 6 before its points are counted, so 100 doubles to 200. A mine is
    // counted first, at 150 times 1, and raises the chain afterwards.
    Object.assign(game, { chain: 5, chainT: 2 })
    if (target === 'rock') game.rocks.push(rockAt(400, 240, 1))
    else game.mines.push({ x: 400, y: 240, vx: 0, vy: 0, t: 0 })
    fire(game)
    play(game, 0.2)
    expect(game).toMatchObject({ score: points, chain: 6 })
    play(game, 2.5)
    expect(game.chain).toBe(0)
  }
})

it('splits a rammed rock without points; a shield takes the hit once', () => {
  const game = quiet()
  game.shield = true
  game.rocks.push(rockAt(400, 310, 3))
  // The mine lies right on the ship, but the rock is checked first and the spent shield leaves 1.2
  // seconds of invulnerability, so the mine stays.
  game.mines.push({ x: 400, y: 300, vx: 0, vy: 0, t: 0 })
  step(game, FRAME, STILL, calm)
  expect(game).toMatchObject({ score: 0, lives: 3, shield: false })
  expect(game.rocks.map(({ size }) => size)).toEqual([1, 2, 2])
  expect(game.mines).toHaveLength(1)
})

it('grants one ship a broken rock, for points of whatever kind', () => {
  const game = quiet()
  // The score is past two thresholds, yet only a breaking rock checks them, and once each: the
  // first moves the threshold from 10000 to 20000, the second to 30000.
  game.score = 20500
  game.rocks.push(rockAt(400, 240, 2), rockAt(400, 200, 1))
  expect(play(game, 1).some(({ kind }) => kind === 'extra ship')).toBe(false)
  fire(game)
  play(game, 0.3)
  expect(game.lives).toBe(4)
  game.rocks.push(rockAt(400, 240, 1))
  fire(game)
  play(game, 0.3)
  expect(game.lives).toBe(5)
})

it('fires as fast at every frame rate, and all three shots of a triple with five in flight', () => {
  const shots = [30, 60, 144].map(rate => {
    const game = quiet()
    let count = 0
    for (let i = 0; i < 5 * rate; i++) {
      step(game, 1 / rate, { ...STILL, fire: true }, calm)
      // Emptying the list keeps the limit on shots in flight from slowing the count.
      game.bullets = []
      game.rocks = [rockAt(60, 60, 1)]
      count += game.events.splice(0).filter(({ kind }) => kind === 'fired').length
    }
    return count
  })
  // If each wait of 0.17 seconds were rounded up to whole frames, 30 frames a second would give 25
  // shots and 144 would give 29.
  expect(Math.max(...shots) - Math.min(...shots)).toBeLessThan(2)
  const game = quiet()
  game.triT = 9
  game.bullets = Array.from({ length: 5 }, () => ({ x: 0, y: 300, vx: 0, vy: 0, life: 9 }))
  fire(game)
  // The limit of six is checked once, before the shots are added, so five in flight still let all
  // three out.
  expect(game.bullets).toHaveLength(8)
})

it('turns the short way to a held pointer, however often the ship has turned before', () => {
  const game = quiet()
  // Ten full turns plus facing up. The target on the left is a quarter turn away, so the heading
  // must fall to -π beyond those turns, not climb to +π.
  game.ship.a = 20 * Math.PI - Math.PI / 2
  play(game, 0.8, { ...STILL, aim: { x: 300, y: 300 } })
  expect(game.ship.a - 20 * Math.PI).toBeCloseTo(-Math.PI, 1)
})

it('takes the last spot of a hyperspace jump that finds none clear', () => {
  const game = quiet()
  // The grid leaves no gap: a drawn spot is at most about 58 pixels from a rock's centre, and a
  // jump wants more than 60 besides the radius.
  game.rocks = Array.from({ length: 70 }, (_, i) => rockAt(40 + 80 * (i % 10), 40 + 85 * Math.floor(i / 10), 3))
  hyperspace(game, dice(2))
  expect(game).toMatchObject({ hyperCool: 3, ship: { inv: 0.8 } })
  expect(game.events.splice(0)).toMatchObject([{ kind: 'jumped', from: { x: 400, y: 300 } }])
})

it('opens the next level with the last rock, though the last ship broke it, and then ends', () => {
  const game = quiet()
  game.lives = 1
  game.rocks = [rockAt(400, 300, 1)]
  step(game, FRAME, STILL, calm)
  // The 500 points are the bonus for clearing level 1; the rammed rock itself gave none.
  expect(game).toMatchObject({ lives: 0, level: 2, score: 500 })
  expect(play(game, 3).at(-1)).toEqual({ kind: 'over', text: 'Ship lost on level 2' })
})

it('holds the next ship back while a rock lies in the middle', () => {
  const game = quiet()
  game.rocks.push(rockAt(400, 300, 3))
  play(game, 0.1)
  // At 90 pixels from the middle the rock is closer than its radius plus 90, so the wait is
  // renewed by 0.05 seconds each time it runs out.
  game.rocks = [rockAt(400, 390, 2)]
  play(game, 5)
  expect(game.ship.dead).toBeGreaterThan(0)
  game.rocks = [rockAt(60, 60, 1)]
  play(game, 0.1)
  expect(game.ship).toMatchObject({ x: 400, y: 300, dead: 0 })
})

it('lets a plain player clear the first levels', () => {
  const chance = dice(4)
  const game = newGame(chance)
  for (let t = 0; t < 400 && game.level < 6; t += FRAME) {
    // Refilling the ships keeps deaths from ending the run, while they still show up as events.
    game.lives = 3
    const [near] = [...game.rocks].sort((a, b) => wdist(a, game.ship) - wdist(b, game.ship))
    const way = wayTo(game.ship, near)
    // A ninth of the way is at most about 56 pixels, below the 90 that start the thrust, so the
    // ship turns and fires without flying at the rock.
    const aim = { x: game.ship.x + way.x / 9, y: game.ship.y + way.y / 9 }
    step(game, FRAME, { ...STILL, aim }, chance)
  }
  expect(game.level).toBe(6)
  const kinds = new Set(game.events.splice(0).map(({ kind }) => kind))
  for (const kind of ['mine', 'enemy fired', 'cleared', 'died']) expect(kinds).toContain(kind)
})
