/*
 * Plays whole levels without a screen, through the same functions that the game calls, and checks
 * scores, modes and stored progress. Chance comes from a seeded generator, so each run repeats
 * exactly. The helpers build on each other: `level` starts a level ready to aim, `pass` lets
 * frames go by, and `shoot` plays a turn to its end. Nothing empties `game.events` here, so a test
 * can count what happened since the level began.
 */
import { describe, expect, it } from 'vitest'
import { rng } from '../../../kit/basics/random'
import { beginPull, endPull, movePull, SLING } from './aim'
import { mkBody, STEP } from './engine'
import { blobsLeft, type Game, newGame } from './game'
import { LEVELS } from './levels'
import { readProgress, storedProgress } from './progress'
import { ability, fire, simStep, startLevel, toMenu, update } from './rules'

/** Degrees above the horizontal, share of the longest pull, seconds until the power is used. */
type Shot = [number, number, number?]

/**
 * `n` counts from 1 as players do, while `startLevel` takes an index. The intro is skipped, so the
 * game is in `aim` at once.
 */
function level(n: number, stored?: unknown, seed = 1): Game {
  const chance = rng(seed)
  const game = newGame(readProgress(stored), { unlockAll: false }, (a, b) => a + chance() * (b - a))
  startLevel(game, n - 1, true)
  return game
}

function pass(game: Game, seconds: number, frame = 1 / 60) {
  for (let t = 0; t < seconds; t += frame) update(game, frame, {})
}

/** Flings a puff and waits for the end of the turn. */
function shoot(game: Game, [angle, power, tap = Infinity]: Shot, frame = 1 / 60) {
  // A fresh puff can't be flung in its first 0.3 seconds; a whole second is well past that.
  pass(game, 1, frame)
  const a = (angle * Math.PI) / 180
  // The pull points away from the flight: 30 degrees at full power is a pull of about (-87, 50),
  // which sends the puff right and up.
  fire(game, { x: -100 * power * Math.cos(a), y: 100 * power * Math.sin(a) })
  expect(game.mode).toBe('fly')
  while (game.mode === 'fly') {
    update(game, frame, {})
    // This is called again on each later frame too; the first use marks the puff as used. Without
    // a tap time the limit is `Infinity` and no power is used.
    if (game.flyT >= tap) ability(game)
  }
}

/**
 * Angle and hit points are compared as well, so that two runs can't pass as equal when only the
 * positions agree.
 */
const places = (game: Game) => game.world.bodies.map(({ id, x, y, a, hp }) => [id, x, y, a, hp])

describe('fling-flock', () => {
  // Blobs, breakable pieces, static rocks, and the scores for two and three stars.
  it.each([
    [1, 3, 5, 0, 22000, 30000],
    [2, 4, 8, 0, 27000, 36000],
    [3, 5, 9, 0, 33000, 41000],
    [4, 7, 12, 0, 42000, 51000],
    [5, 4, 7, 0, 28000, 37000],
    [6, 3, 5, 2, 22000, 31000],
    [7, 5, 9, 0, 32000, 41000],
    [8, 4, 8, 2, 27000, 36000],
    [9, 4, 19, 0, 29000, 39000],
    [10, 5, 9, 1, 33000, 42000],
    [11, 6, 9, 0, 38000, 48000],
    [12, 5, 15, 1, 34000, 43000],
    [13, 7, 9, 0, 42000, 51000],
    [14, 6, 22, 0, 40000, 51000],
  ])('builds fort %i, which stands until somebody flings a puff at it', (n, blobs, pieces, rocks, two, three) => {
    const game = level(n)
    const { bodies } = game.world
    expect(blobsLeft(game)).toBe(blobs)
    expect(bodies.filter(b => b.static && !b.ground)).toHaveLength(rocks)
    expect(bodies).toHaveLength(1 + blobs + pieces + rocks)
    // The first threshold is just the blobs' worth and is left out. On fort 1 that is 3 * 5000 =
    // 15000, so two stars ask for 7000 more.
    expect(game.thresholds.slice(1)).toEqual([two, three])
    const before = bodies.map(({ x, y }) => [x, y])
    pass(game, 10)
    expect(game.levelScore).toBe(0)
    // Matching by index works only while no body has been removed, which the score of 0 above
    // supports.
    bodies.forEach((b, i) => {
      expect(b.static || b.sleep).toBe(true)
      expect(Math.hypot(b.x - before[i][0], b.y - before[i][1])).toBeLessThan(1)
    })
  })

  // Shots that win with seed 1: `[48, 0.85, 1.72]` is 48 degrees up at 85% of the pull, with the
  // power used after 1.72 seconds. They depend on the exact physics and forts, so a change to
  // either may call for new ones.
  it.each<[number, Shot[]]>([
    [
      1,
      [
        [23, 0.93],
        [24, 0.89],
      ],
    ],
    [2, [[33, 0.81]]],
    [3, [[48, 0.85, 1.72]]],
    [
      4,
      [
        [26, 0.91, 0.79],
        [24, 0.73, 0.87],
      ],
    ],
    [
      5,
      [
        [26, 0.91, 1.52],
        [59, 0.77],
      ],
    ],
    [6, [[44, 0.91]]],
    [7, [[41, 0.78]]],
    [
      8,
      [
        [54, 0.77, 0.8],
        [29, 0.84],
      ],
    ],
    [9, [[47, 0.92]]],
    [
      10,
      [
        [40, 0.93, 1.78],
        [26, 0.96, 1.14],
      ],
    ],
    [
      11,
      [
        [-4, 0.74, 1.42],
        [41, 0.74],
      ],
    ],
    [12, [[43, 0.83, 1.45]]],
    [
      13,
      [
        [37, 0.76],
        [45, 0.87],
      ],
    ],
    [14, [[26, 1, 0.79]]],
  ])('can clear level %i', (n, shots) => {
    const game = level(n)
    for (const shot of shots) shoot(game, shot)
    // Read before the wait below, which empties the queue while it turns spares into points.
    const spares = game.queue.length
    const popped = game.levelScore
    expect(game.mode).toBe('clear')
    pass(game, 5)
    expect(game.mode).toBe('result')
    // At least, not exactly: the world still moves while spares are counted, and pieces may still
    // break.
    expect(game.levelScore).toBeGreaterThanOrEqual(popped + 10000 * spares)
    expect(game.prog.best[n - 1]).toBeGreaterThanOrEqual(popped + 10000 * spares)
    expect(game.prog.unlocked).toBe(Math.min(LEVELS.length, n + 1))
  })

  it('ends the same shot in the same way, at any frame rate and whatever the decoration', () => {
    const ends = [1 / 30, 1 / 60, 1 / 144].map((frame, i) => {
      // The seed differs along with the frame rate, so a decoration that touched the physics would
      // show up here too.
      const game = level(9, null, i)
      shoot(game, [20, 1], frame)
      // Frames of different length leave the world at different moments, so only the state at rest
      // can be compared.
      while (game.world.bodies.some(b => !b.static && !b.sleep)) update(game, frame, {})
      return places(game)
    })
    // Fort 9 starts with 1 + 4 + 19 = 24 bodies. Fewer means that the shot broke something and the
    // comparison isn't between untouched forts.
    expect(ends[0].length).toBeLessThan(24)
    expect(ends[1]).toEqual(ends[0])
    expect(ends[2]).toEqual(ends[0])
  })

  it('lets a plank fall that lay on a puff when the puff vanishes', () => {
    const game = level(1)
    const puff = {
      type: 'red',
      main: true,
      used: false,
      hit: true,
      age: 0,
      restT: 0,
      fuse: 0,
      preVx: 0,
      preVy: 0,
    } as const
    mkBody(game.world, {
      kind: 'puff',
      mat: 'puff',
      x: 500,
      y: -15,
      r: 15,
      roll: 10,
      restful: false,
      puff: { ...puff },
    })
    // The puff's top is at -30, and so is the underside of this plank: -38 + 8.
    const plank = mkBody(game.world, { kind: 'block', mat: 'wood', x: 500, y: -38, hw: 8, hh: 8 })
    // A resting puff lasts one second, so after 0.9 it still carries the plank, which has fallen
    // asleep.
    for (let t = 0; t < 0.9; t += STEP) simStep(game)
    expect(plank.sleep).toBe(true)
    expect(plank.y).toBeCloseTo(-38, 0)
    // Now the puff is gone. The plank has to wake up to reach the ground, where its centre lies at
    // -8.
    for (let t = 0; t < 1; t += STEP) simStep(game)
    expect(plank.y).toBeCloseTo(-8, 0)
  })

  it('sets off a chain of TNT', () => {
    const game = level(7)
    pass(game, 1)
    game.world.bodies.find(b => b.kind === 'tnt' && b.x > 1200)!.dmg = 1e6
    pass(game, 0.5)
    // Only one charge was damaged by hand, so a second explosion must come from the first.
    expect(game.events.filter(event => event.kind === 'exploded').length).toBeGreaterThan(1)
  })

  it('fails a level when the last puff is gone, and keeps nothing of it', () => {
    const game = level(1)
    for (let i = 0; i < 3; i++) shoot(game, [60, 0.3])
    expect(game.mode).toBe('fail')
    expect(storedProgress(game.prog)).toEqual({ unlocked: 1, stars: [], best: [] })
  })

  it('counts a cleared level with its spare puffs for a player who leaves before they are counted', () => {
    const game = level(2)
    shoot(game, [33, 0.81])
    // Taken before `toMenu`, which adds 10000 for each of the two puffs still waiting.
    const { levelScore } = game
    toMenu(game)
    expect(game.prog.best[1]).toBe(levelScore + 20000)
    expect(game.prog.unlocked).toBe(3)
  })

  it('takes hold of the puff nearby and follows the finger from anywhere else; a tap flings nothing', () => {
    const game = level(1)
    // The sling's place on the screen: the scale is 0.8 and the ground is at 492. A grip 24 pixels
    // to the left is therefore a pull of 30 in the world.
    const sling = { x: SLING.x * 0.8, y: 492 + SLING.y * 0.8 }
    beginPull(game, sling.x - 24, sling.y)
    expect(endPull(game)!.x).toBeCloseTo(-30)
    beginPull(game, 600, 200)
    expect(endPull(game)).toBeNull()
    beginPull(game, 600, 200)
    // 300 pixels are far more than the longest pull, so the result is cut to 100.
    movePull(game, 600 - 300, 200)
    expect(endPull(game)).toEqual({ x: -100, y: 0 })
  })

  it('reads progress field by field and never lowers it', () => {
    const stored = { unlocked: 'all', stars: [3, null, 2, 7], best: [35000, null, 1.5, -4, 'x'] }
    const game = level(1, stored)
    expect(game.prog.unlocked).toBe(1)
    expect(game.prog.stars.slice(0, 4)).toEqual([3, 0, 2, 0])
    expect(game.prog.best.slice(0, 5)).toEqual([35000, 0, 0, 0, 0])
    expect(storedProgress(game.prog)).toEqual({ unlocked: 1, stars: [3, null, 2], best: [35000, null, null] })
    toMenu(game)
    // An `unlocked` beyond the last level falls back to 1; it is not cut to the highest level.
    for (const nonsense of [null, 7, [], 'x', { stars: {}, best: 1, unlocked: 99 }]) {
      expect(storedProgress(readProgress(nonsense))).toEqual({ unlocked: 1, stars: [], best: [] })
    }
  })
})
