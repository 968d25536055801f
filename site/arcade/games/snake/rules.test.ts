/*
 * Checks the snake rules by driving them directly, with seeded dice so that each run repeats
 * exactly. Tests start from a game whose opening freeze is removed, steer it with `turn` and let
 * time pass through `advance`, then read the changed game or the returned events.
 */
import { describe, expect, it } from 'vitest'
import { dice } from '../../kit/basics/random'
import { DOWN, LEFT, RIGHT, UP } from '../../kit/play/steer'
import { advance, buildStage, COLS, connected, type Game, key, newGame, ROWS, turn } from './rules'

/** A game that has left its opening freeze; the apple lies where no test passes. */
function playing(seed = 1): Game {
  const game = newGame(dice(seed))
  // While `pause` is above zero, `advance` only counts it down and moves nothing.
  game.pause = 0
  game.food = { x: 31, y: 23 }
  return game
}

/**
 * Passes just the time still lacking, so one call makes one step and leaves the timer at zero.
 */
const step = (game: Game) => advance(game, game.step - game.timer, dice(9))

describe('snake', () => {
  it('lays out every stage so that all cells can be reached, the start is free and no apple is a trap', () => {
    for (let seed = 1; seed <= 40; seed++) {
      const game = newGame(dice(seed))
      game.stage = 1 + (seed % 12)
      buildStage(game, dice(seed))
      // Stage 1 asks for no rock, stage 2 for 8 cells, stage 8 and later for 56. Whole runs are
      // added, so the count may go over.
      expect(game.walls.length).toBeGreaterThanOrEqual(4 * Math.min(14, 2 * (game.stage - 1)))
      expect(connected(game.wallSet)).toBe(true)
      expect(game.walls.some(({ x, y }) => y >= 10 && y <= 14 && x <= 20)).toBe(false)
      const { x, y } = game.food!
      const open = [UP, DOWN, LEFT, RIGHT].filter(({ x: dx, y: dy }) => {
        const inside = x + dx >= 0 && x + dx < COLS && y + dy >= 0 && y + dy < ROWS
        return inside && !game.wallSet.has(key(x + dx, y + dy))
      })
      // One neighbour lets the snake in, another lets it out.
      expect(open.length).toBeGreaterThan(1)
    }
  })

  it('takes two quick turns one after the other, and never turns straight back', () => {
    const game = playing()
    // Refused, because the snake heads right. The later LEFT is measured against the queued UP and
    // counts: (6,12), (6,11), (5,11).
    turn(game, LEFT)
    turn(game, UP)
    turn(game, LEFT)
    step(game)
    step(game)
    expect(game.snake[0]).toEqual({ x: 5, y: 11 })
  })

  it('may follow its own tail, but not while it still grows', () => {
    const circle = [
      { x: 10, y: 10 },
      { x: 10, y: 11 },
      { x: 11, y: 11 },
      { x: 11, y: 10 },
    ]
    for (const grow of [0, 1]) {
      const game = playing()
      // The head turns right onto the tail's cell (11,10). With `grow` 0 the tail leaves in the
      // same step; with 1 it stays and is bitten.
      Object.assign(game, { snake: circle, prev: circle, dir: UP, grow })
      turn(game, RIGHT)
      step(game)
      expect(game.dieMsg).toBe(grow ? 'You bit your tail!' : '')
    }
  })

  it('clears a stage with the tenth apple and carries the combo over', () => {
    const game = playing()
    game.eaten = 9
    game.combo = 4
    // One step takes 0.12 seconds, so the combo is still alive and rises to 5: 10 points × stage 1
    // × 5 = 50.
    game.comboT = 1
    game.food = { x: 7, y: 12 }
    expect(step(game)).toEqual([
      { kind: 'apple', at: { x: 7, y: 12 }, points: 50 },
      { kind: 'cleared', stage: 1 },
    ])
    expect(game).toMatchObject({ stage: 2, eaten: 0, combo: 5, comboT: 3 })
  })

  it('makes one step at most after a slow frame and keeps no more than one in hand', () => {
    const game = playing()
    // 0.88 seconds remain after the first step but are cut to 0.12, enough for one step in the
    // second call and none in the third.
    advance(game, 1, dice(1))
    advance(game, 0, dice(1))
    advance(game, 0, dice(1))
    expect(game.snake[0].x).toBe(8)
  })

  it('ends the round 0.9 seconds after the crash', () => {
    const game = playing()
    turn(game, UP)
    while (!game.dead) step(game)
    expect(game.snake[0].y).toBe(0)
    expect(advance(game, 0.8, dice(1))).toEqual([])
    expect(advance(game, 0.2, dice(1))).toEqual([{ kind: 'over', text: 'You hit the wall! Stage 1, 0 apples' }])
  })
})
