/*
 * Plays the real simulation and checks what comes of it: how high the feet get, what the tiles
 * have become, which events were told. Most tests draw a small map as rows of characters, write
 * the hero's place and speed straight into his fields, then hold keys for a time through
 * `advance`. The tests of Thornback and of whole runs use the game's own levels. Since y grows
 * downwards, the highest place is the smallest number, and heights are taken as `FLOOR_Y` minus
 * the feet. Random numbers are seeded, so each test repeats exactly.
 */
import { describe, expect, it } from 'vitest'
import { rng } from '../../../kit/basics/random'
import { findWay, playBeat, standing } from '../levels/bot.testing'
import type { Enemy } from './entities'
import { advance, menuStart, newGame, settle, startGame, TICK } from './flow'
import type { Event, Game, Pad } from './game'
import { setPower } from './hero'
import { tryThrow } from './shots'
import { readWorld } from './world'

const STILL: Pad = { dir: 0, run: false, jump: false }
const RIGHT: Pad = { ...STILL, dir: 1 }
const RUN: Pad = { ...RIGHT, run: true }
const JUMP: Pad = { ...STILL, jump: true }

/** A game in a small world of its own, the hero on his feet. */
function playing(map: string, events: Event[] = []): Game {
  const game = newGame(0, rng(1), event => events.push(event))
  settle(game, readWorld({ name: 'Test', theme: 'grass', time: 300, segs: [map.padEnd(1)] }))
  game.state = 'play'
  // A new hero isn't on the ground yet; these ticks let him find it, as a jump needs ground under
  // him or just left.
  advance(game, 2 * TICK, STILL)
  return game
}

/** Holds the keys for so many seconds, a jump key newly pressed; gives the highest place of the feet. */
function hold(game: Game, pad: Pad, seconds: number): number {
  // A key that was already down isn't a new press, so calls in a row can hold one jump.
  if (pad.jump && !game.pad.jump) game.jumpQueued = true
  let top = Infinity
  // Rounded, so that a quotient a hair off a whole number doesn't cost or add a tick.
  for (let i = 0; i < Math.round(seconds / TICK); i++) {
    advance(game, TICK, pad)
    top = Math.min(top, game.hero.y + game.hero.h)
  }
  return top
}

const FLOOR = '#'.repeat(30)
const floorWith = (...rows: string[]) => [...rows.map(row => row.padEnd(30, '.')), FLOOR].join('\n')
/**
 * The floor is row 14. In a picture with four rows above it, the first of them is therefore
 * `world.t[10]`.
 */
const FLOOR_Y = 14 * 32
const enemy = (game: Game, type: string) =>
  game.entities.find(entity => entity.kind === 'enemy' && entity.type === type) as Enemy

describe('the hero', () => {
  it('jumps over four tiles, five with a run-up never, and less after a short press', () => {
    // By the numbers in `PHYS`, 610² / (2 * 1350) is about 138 pixels for a standing jump. Running
    // at 245 adds 29 to the take-off speed and gives about 151, still below the 160 of five tiles.
    // Changes to gravity or jump speed show up here first.
    const heights = [JUMP, { ...RUN, jump: true }].map(pad => {
      const game = playing(floorWith('..@'))
      if (pad.dir) hold(game, RUN, 0.4)
      return FLOOR_Y - hold(game, pad, 1)
    })
    expect(heights[0]).toBeGreaterThan(4 * 32)
    expect(heights[1]).toBeGreaterThan(heights[0] + 8)
    expect(heights[1]).toBeLessThan(5 * 32)
    const game = playing(floorWith('..@'))
    // Letting go cuts the speed left from about 540 to 45 percent, so the whole jump ends far
    // below 70.
    hold(game, JUMP, 0.05)
    expect(FLOOR_Y - hold(game, STILL, 1)).toBeLessThan(70)
  })

  it('still jumps just after a ledge and just before the ground', () => {
    const cliff = ['..@......', '####......', '####......', '####......'].join('\n')
    // One delay on either side of `PHYS.coyote`, which is 0.1 s.
    for (const [late, jumps] of [
      [0.08, true],
      [0.14, false],
    ] as const) {
      const game = playing(cliff)
      while (game.hero.onGround) hold(game, RIGHT, TICK)
      hold(game, RIGHT, late)
      hold(game, { ...RIGHT, jump: true }, 2 * TICK)
      expect(game.hero.vy < 0).toBe(jumps)
    }
    const game = playing(floorWith('..@', '', '', ''))
    // Pressed while he still falls, about 0.09 s above the floor and so within the buffer of 0.13
    // s. The key is held long enough for him to land and be rising again.
    while (game.hero.y + game.hero.h < FLOOR_Y - 50) hold(game, STILL, TICK)
    hold(game, JUMP, 0.12)
    expect(game.hero.vy).toBeLessThan(0)
  })

  it('slips past a corner that he clips by 8 pixels, not by 9', () => {
    for (const [clipped, passes] of [
      [8, true],
      [9, false],
    ] as const) {
      const game = playing(floorWith('...=', '', '', '..@'))
      // Puts his right edge this many pixels under the block in column 3.
      game.hero.x = 3 * 32 - game.hero.w + clipped
      // A blocked head stops the feet about 68 pixels up, a free jump brings them to about 137, so
      // 110 tells the two apart.
      expect(hold(game, JUMP, 0.5) < FLOOR_Y - 110).toBe(passes)
    }
  })

  it('stands still in frames of any length', () => {
    const game = playing(floorWith('..@'))
    // Frames of no length and of almost none are included, as they must not make him lose the
    // ground either.
    for (const dt of [0, 1e-6, 0.001, 1 / 240, 0.05, 0]) {
      for (let i = 0; i < 50; i++) {
        advance(game, dt, STILL)
        expect(game.hero.onGround).toBe(true)
      }
    }
  })

  it.each([
    ['slow', []],
    ['fast', ['.....', '.....', '.....']],
  ])('is not pushed into a ceiling by a %s lift', (_, shaft) => {
    const game = playing(['.####', '..vvv', ...shaft, '...@.', '.._..', '#####'].join('\n'))
    const [lift] = game.plats
    const ceiling = lift.y0
    // Half of the shortest cycle of 2.5 s, where a lift with that cycle is at its far end. The
    // lift takes its new place only in the next tick, so the hero is put on it after that.
    lift.t = 1.25
    hold(game, STILL, TICK)
    Object.assign(game.hero, { y: lift.y - game.hero.h, vy: 0 })
    const feet = hold(game, STILL, 1.3)
    // He must have ridden up close to the ceiling, or the check below would prove nothing.
    expect(feet).toBeLessThan(ceiling + 40)
    expect(feet - game.hero.h).toBeGreaterThanOrEqual(ceiling)
  })
})

describe('creatures and things', () => {
  it('makes a shell of a snail, and the kicked shell clears the way for a growing reward', () => {
    const events: Event[] = []
    const game = playing(floorWith('..@.s....b.b'), events)
    const snail = enemy(game, 's')
    const fall = () => {
      Object.assign(game.hero, { x: snail.x, y: snail.y - 60, vy: 0, vx: 0 })
      // Falls until the stomp throws him up again.
      while (game.hero.vy >= 0) hold(game, STILL, TICK)
    }
    fall()
    expect([snail.state, snail.vx]).toEqual(['shell', 0])
    Object.assign(game.hero, { x: snail.x - 40, y: FLOOR_Y - game.hero.h, vy: 0 })
    hold(game, RIGHT, 1.5)
    expect(game.entities.filter(entity => entity.kind === 'enemy' && !entity.flip)).toEqual([snail])
    const points = events.flatMap(event => (event.kind === 'points' ? event.points : []))
    // In order: the stomp, the kick, then the two creatures that the shell runs over, the second
    // worth more than the first.
    expect(points).toEqual([100, 400, 100, 200])
  })

  it('gives a berry, then a bloom, and breaks bricks only for the strong', () => {
    const game = playing(floorWith('..P..B', '', '', '..@'))
    const { hero, world } = game
    const bumpAt = (column: number) => {
      // At 4 pixels in, the small hero's 22 fit under one tile, so no neighbour is hit.
      Object.assign(hero, { x: column * 32 + 4, y: FLOOR_Y - hero.h, vx: 0, vy: 0 })
      hold(game, STILL, 0.1)
      hold(game, JUMP, 0.3)
      hold(game, STILL, 0.7)
    }
    // Still small, so the brick only hops. After `setPower` below, the same bump breaks it.
    bumpAt(5)
    expect(world.t[10][5]).toBe('B')
    bumpAt(2)
    expect(world.t[10][2]).toBe('U')
    expect(game.entities).toMatchObject([{ type: 'berry' }])
    setPower(world, hero, 2)
    bumpAt(5)
    expect(world.t[10][5]).toBe('.')
    // The waits are longer than the pause between throws, so only the limit of two seeds stops the
    // third.
    for (let i = 0; i < 3; i++) {
      tryThrow(game)
      hold(game, STILL, 0.25)
    }
    expect(game.entities.filter(entity => entity.kind === 'seed')).toHaveLength(2)
  })

  it('shuts the hero in with Thornback until three stomps open both gates', () => {
    const game = standing(5, true, rng(3))
    const { boss, world } = game
    game.hero.x = 182 * 32
    hold(game, STILL, 0.1)
    expect([world.t[5][172], world.t[5][203]]).toEqual(['X', 'X'])
    for (let stomps = 0; stomps < 3; stomps++) {
      expect(world.gateOpen).toBe(false)
      // Thornback can't be hit again while his own `inv` runs.
      while (boss!.inv > 0) hold(game, STILL, TICK)
      const { hero } = game
      // Above him and with a downward speed, which `meetEnemy` needs for a stomp; `inv` keeps the
      // hero from harm meanwhile.
      Object.assign(hero, { x: boss!.x + 20, y: boss!.y - 40, vx: 0, vy: 100, inv: 9 })
      hold(game, STILL, 0.2)
    }
    expect([boss!.dying, world.gateOpen]).toEqual([true, true])
  })
})

describe('a run', () => {
  it('ends alike at 30, 60 and 144 frames a second', () => {
    // Every game gets a generator with the same seed, so only the frame rate differs.
    const start = () => standing(0, false, rng(5))
    const keys = findWay(start(), game => game.state === 'goal')!
    const ends = [30, 60, 144].map(rate => {
      const game = start()
      for (const pad of keys) playBeat(game, pad, 1 / rate)
      return [game.state, game.hero.x, game.hero.y, game.coins, game.timeLeft]
    })
    expect(ends[0][0]).toBe('goal')
    // Equal to the last digit and not just close, so play must not depend on how time is cut into
    // frames.
    expect(ends[1]).toEqual(ends[0])
    expect(ends[2]).toEqual(ends[0])
  })

  it('goes on from the lantern in a fresh world, and is over with the third life', () => {
    const events: Event[] = []
    const game = newGame(0, rng(1), event => events.push(event))
    startGame(game, 0)
    advance(game, 2.3, STILL)
    game.hero.x = game.world.checkpoints[0].x
    advance(game, 0.1, STILL)
    for (const lives of [2, 1, 0]) {
      // Far enough below the view for `updPlay` to count it as a fall.
      game.hero.y = 600
      advance(game, 2.1, STILL)
      expect(game.lives).toBe(lives)
      // The lantern is lit in the new world too, though the hero hasn't touched it there.
      if (lives) expect([game.state, game.hero.x, game.world.checkpoints[0].lit]).toEqual(['intro', 98 * 32 + 8, true])
      advance(game, 2.3, STILL)
    }
    expect(events.filter(({ kind }) => kind === 'over')).toHaveLength(1)
  })

  it('opens the next world after the goal, with the time turned into points', () => {
    const events: Event[] = []
    const game = newGame(0, rng(1), event => events.push(event))
    // The second world is still locked, so starting it must leave the menu open.
    game.sel = 1
    menuStart(game, false)
    expect(game.state).toBe('menu')
    game.sel = 0
    menuStart(game, false)
    advance(game, 2.3, STILL)
    game.hero.x = game.world.goal!.x
    game.timeLeft = 12.3
    advance(game, 0.01, STILL)
    // Drops the points for the pole, so that the sum holds only what comes after.
    events.length = 0
    advance(game, 6, STILL)
    const points = events.map(event => (event.kind === 'points' ? event.points : 0)).reduce((a, b) => a + b)
    expect([points, game.unlocked, game.levelIdx]).toEqual([260, 1, 1])
  })
})
