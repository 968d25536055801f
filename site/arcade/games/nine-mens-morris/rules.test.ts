import { describe, expect, it } from 'vitest'
import { dice } from '../../kit/basics/random'
import { aiMove } from './computer'
import {
  ADJ,
  apply,
  type Game,
  genMoves,
  keyOf,
  lost,
  MILLS_OF,
  newGame,
  newState,
  type Player,
  type Position,
  phase,
  play,
  removable,
  steps,
  verdict,
} from './rules'

/** A position with every man placed, white to move. */
function position(white: number[], black: number[], extra: Partial<Position> = {}): Position {
  const placed = newState(1)
  for (const i of white) placed.b[i] = 1
  for (const i of black) placed.b[i] = 2
  return { ...placed, hand: [0, 0, 0], on: [0, white.length, black.length], ...extra }
}
const taken = (s: Position, f: number, t: number) =>
  genMoves(s, s.turn)
    .filter(move => move.f === f && move.t === t)
    .map(move => move.r)

describe("nine men's morris", () => {
  it('links 24 points by 32 lines, each point in two mills', () => {
    expect(ADJ.flat()).toHaveLength(64)
    expect(MILLS_OF.every(mills => mills.length === 2)).toBe(true)
    expect([ADJ[0], ADJ[4], ADJ[10]]).toEqual([
      [1, 9],
      [3, 5, 1, 7],
      [9, 11, 3, 18],
    ])
  })

  it('removes one man for a mill, out of a mill only when all stand in one', () => {
    expect(taken(position([0, 1, 14], [3, 4, 5, 20]), 14, 2)).toEqual([20])
    expect(taken(position([0, 1, 14], [3, 4, 5]), 14, 2)).toEqual([3, 4, 5])
    expect(removable(position([], [3, 4, 5, 10, 18]).b, 2)).toEqual([3, 4, 5, 10, 18])
    // Two mills at once still remove a single man; a mill opened and closed again counts again.
    const both = apply(position([0, 1, 14, 23, 5], [3, 6, 16, 20], { hand: [0, 1, 0] }), { f: -1, t: 2, r: 3 })
    expect(both.on).toEqual([0, 6, 3])
    expect(taken(position([0, 1, 14, 4], [3, 8, 16, 20]), 14, 2)).toHaveLength(4)
  })

  it('lets men fly from the last three on, and never blocks who still places', () => {
    expect(steps(position([0, 4, 23], [9, 10, 11]), 1)).toHaveLength(3 * 18)
    expect(phase(position([0, 4, 22, 23], []), 1)).toBe('move')
    const shut = position([0, 2, 21, 23], [1, 9, 14, 22])
    expect(lost(shut, 1)).toBe(true)
    expect(lost({ ...shut, hand: [0, 1, 0] }, 1)).toBe(false)
    expect(verdict({ position: shut, seen: [] })).toEqual({ winner: 2, reason: 'No legal moves left' })
  })

  it('ends what leads nowhere in a draw', () => {
    let game: Game = { position: position([0, 4, 16, 23], [6, 10, 18, 20]), seen: [] }
    game = { ...game, seen: [keyOf(game.position)] }
    const round = [
      [0, 1],
      [6, 7],
      [1, 0],
      [7, 6],
    ].map(([f, t]) => ({ f, t, r: -1 }))
    for (const move of [...round, ...round]) {
      expect(verdict(game)).toBeUndefined()
      game = play(game, move)
    }
    expect(verdict(game)).toEqual({ reason: 'Threefold repetition' })
    expect(verdict({ ...game, seen: [], position: { ...game.position, quiet: 60 } })?.reason).toBe(
      '30 moves without a mill',
    )
  })

  it('counts quiet moves only once all men are placed', () => {
    const last = position([0, 4, 16], [6, 10, 18], { hand: [0, 1, 1] })
    const white = apply(last, { f: -1, t: 23, r: -1 })
    expect([white.quiet, apply(white, { f: -1, t: 20, r: -1 }).quiet]).toEqual([0, 1])
  })

  it('has computer players of rising strength', () => {
    const chance = dice(7)
    let wins = 0
    for (let n = 0; n < 8; n++) {
      const strong = (1 + (n % 2)) as Player
      let game = newGame(1)
      while (!verdict(game)) game = play(game, aiMove(game.position, game.position.turn === strong ? 1 : 0, chance))
      if (verdict(game)!.winner === strong) wins++
    }
    expect(wins).toBeGreaterThanOrEqual(6)
  })

  it('takes the win at hand on Hard', () => {
    const s = position([0, 1, 14], [6, 16, 20])
    expect(aiMove(s, 2, dice(1))).toMatchObject({ f: 14, t: 2 })
  })
})
