import { expect, it } from 'vitest'
import { dice } from '../../kit/basics/random'
import { type Game, newGame, step } from './rules'
import { grow, type Platform } from './world'

const FRAME = 1 / 60

/** The part of the game that the next few bounces can touch. */
function glimpse(game: Game): Game {
  const near = <T extends { y: number }>(list: T[]) =>
    list.filter(({ y }) => y > game.frog.y - 900).map(thing => ({ ...thing }))
  return {
    ...game,
    frog: { ...game.frog },
    platforms: near(game.platforms),
    blobs: near(game.blobs),
    coins: [],
    powers: [],
  }
}

/** Steers `dir` for some frames, then lets go, until the next bounce. Gives the frames that took; 0 when the frog is lost. */
function bounce(game: Game, dir: number, frames: number): number {
  for (let i = 1; i < 200; i++) {
    const events = step(game, FRAME, i <= frames ? dir : 0, dice(1))
    if (game.falling) return 0
    if (events.some(({ kind }) => kind === 'bounce')) return i
  }
  return 0
}

const PLANS = [-1, 1].flatMap(dir => [0, 6, 12, 18, 24, 30, 36, 42, 48, 56, 70].map(frames => ({ dir, frames })))

/** The greatest height that this many bounces can end at, as a y: less is higher. */
function outlook(game: Game, bounces: number): { y: number; plan: (typeof PLANS)[number] } {
  const ends = PLANS.map(plan => {
    const next = glimpse(game)
    if (!bounce(next, plan.dir, plan.frames)) return { y: Infinity, plan }
    // Of equal ends the one that is well on its way now, or the frog would put it off for ever.
    return { y: bounces > 1 ? outlook(next, bounces - 1).y + next.frog.y / 100 : next.frog.y, plan }
  })
  return ends.reduce((a, b) => (b.y < a.y ? b : a))
}

it.each([
  [1, 0],
  [2, 12000],
  [3, 26000],
])('leaves a way up in sky %i from %i pixels on', (seed, height) => {
  const game = newGame(dice(seed))
  // The same start, higher up.
  Object.assign(game, { topGen: 560 - height, camY: -height, camT: -height, best: height / 10 })
  game.platforms = [{ ...game.platforms[0], y: 570 - height }]
  game.frog.y -= height
  grow(game, -height - 6000, dice(seed))
  for (let frames = 0; frames < 1500; ) {
    // Jetpacks and shields are not needed.
    game.powers = []
    const { plan } = outlook(game, 2)
    const took = bounce(game, plan.dir, plan.frames)
    expect(took).toBeGreaterThan(0)
    frames += took
  }
  expect(game.best).toBeGreaterThan(height / 10 + 250)
})

/** A frog just above its platforms, with nothing else around. */
function over(...platforms: Partial<Platform>[]): Game {
  const game = newGame(dice(1))
  const base: Platform = { x: 0, y: 500, w: 800, kind: 'normal', vx: 0, used: 0, sprung: 0 }
  const world = { platforms: platforms.map(given => ({ ...base, ...given })), coins: [], powers: [], blobs: [] }
  Object.assign(game, world, { topGen: -1e6, frog: { ...game.frog, y: 490, vy: 100 } })
  return game
}

/** Lets the time pass and tells what happened. */
function watch(game: Game, seconds: number): string[] {
  return Array.from({ length: Math.round(seconds * 60) }, () => step(game, FRAME, 0, dice(1)))
    .flat()
    .map(({ kind }) => kind)
}

it.each([
  ['normal', ['bounce', 'bounce', 'bounce']],
  ['vanish', ['bounce', 'bounce', 'crumble', 'died', 'over']],
  ['break', ['crumble', 'died', 'over']],
] as const)('lands on a %s platform', (kind, told) => {
  expect(watch(over({ kind }), 5).slice(0, told.length)).toEqual(told)
})

it('pays for five quick hops upwards, and again for staying on the fifth', () => {
  const game = over(...[0, 1, 2, 3, 4].map(i => ({ y: 500 - 100 * i })))
  const gains = Array.from({ length: 6 }, (_, i) => {
    Object.assign(game.frog, { y: 499 - 100 * Math.min(4, i), vy: 100 })
    const { bonus } = game
    step(game, FRAME, 0, dice(1))
    return game.bonus - bonus
  })
  expect(gains).toEqual([0, 0, 0, 0, 25, 25])
})

it.each([
  ['from above', 300, 440, {}, 'stomp'],
  ['from below', -300, 480, {}, 'died'],
  ['with a shield', -300, 480, { shield: true }, 'shield'],
  ['with a jetpack', -300, 480, { jet: 1 }, 'stomp'],
])('meets a blob %s', (_, vy, y, from, told) => {
  const game = Object.assign(over(), from)
  game.blobs = [{ x: 400, y: 450, t: 0, dx: 0, dy: 0, dead: false }]
  Object.assign(game.frog, { y, vy })
  expect(watch(game, FRAME)).toEqual([told])
})
