/*
 * Checks the rules, the track's layout and the computer players without a screen. Most tests set
 * tokens on chosen places through `setUp` and then call the rules one at a time. The last one
 * plays whole games in the order that the real game uses: `rolled`, a choice, `land`, then
 * `passDie`. That order matters, since `land` and `passDie` both read the die that `rolled`
 * stored.
 */
import { describe, expect, it } from 'vitest'
import { dice } from '../../kit/basics/random'
import { aiChoose, evalMove, threats } from './computer'
import { TRACK } from './places'
import { absOf, type Game, HOME, HUMAN, land, legal, newGame, passDie, rolled, victimsAt, YARD } from './rules'

/** A game in which only the given seats have left their yards. */
function setUp(places: Record<number, number[]>, die = 1, limited = true): Game {
  // The turn stays with the player's seat. The given arrays are used uncopied and `land` writes
  // into them, so a test that moves tokens needs arrays of its own.
  const start = newGame(limited)
  return { ...start, die, tokens: start.tokens.map((yard, seat) => places[seat] ?? yard) }
}

describe('ludo', () => {
  it('has a closed track on which neighbours touch', () => {
    expect(new Set(TRACK.map(({ x, y }) => `${x} ${y}`)).size).toBe(52)
    TRACK.forEach(({ x, y }, i) => {
      const next = TRACK[(i + 1) % 52]
      // The larger of the two distances is one cell, so the diagonal steps at the inner corners
      // count as touching. The remainder joins square 51 to square 0.
      expect(Math.max(Math.abs(next.x - x), Math.abs(next.y - y))).toBe(36)
    })
  })

  // A token must reach HOME exactly: with a 4, 50 and 52 go to 54 and 56, but 55 would need 59 and
  // drops out.
  it.each([
    [[YARD, YARD, YARD, YARD], 5, []],
    [[YARD, YARD, 3, HOME], 6, [0, 0, 9]],
    [[50, 52, 55, HOME], 4, [54, 56]],
    [[50, 52, 55, HOME], 6, [56]],
    [[52, 52, 51, HOME], 6, []],
  ])('%j with a %i leads to %j', (places, roll, targets) => {
    expect(legal(setUp({ 1: places }).tokens, 1, roll).map(({ to }) => to)).toEqual(targets)
  })

  it('captures all rivals on an open square and none on a safe one', () => {
    // Red's 15 is Green's 2; Red's 13 is Green's start.
    const { tokens } = setUp({ 0: [2, 2, 0, 51], 3: [10, YARD, YARD, YARD] })
    expect(absOf(HUMAN, 15)).toBe(absOf(0, 2))
    expect(victimsAt(tokens, HUMAN, 15).map(({ i }) => i)).toEqual([0, 1])
    expect(victimsAt(tokens, HUMAN, 13)).toEqual([])
    // The die is 5, so the extra roll can come only from the capture.
    const game = setUp({ 0: [2, 2, 0, 51], 3: [10, YARD, YARD, YARD] }, 5)
    expect(land(game, { i: 0, from: 10, to: 15 })).toMatchObject({ again: true, won: false })
    expect(game.tokens[0]).toEqual([YARD, YARD, 0, 51])
  })

  it('plays two sixes in a row and forfeits the third, unless there is no limit', () => {
    for (const limited of [true, false]) {
      const game = setUp({}, 1, limited)
      for (let six = 0; six < 2; six++) {
        // The first six takes token 0 out to its start, the second offers it first again, from 0
        // to 6.
        const [move] = rolled(game, 6)!
        passDie(game, land(game, move).again)
        expect(game.turn).toBe(HUMAN)
      }
      expect(rolled(game, 6)).toEqual(limited ? undefined : expect.any(Array))
    }
  })

  it('starts the count of sixes anew when a token that comes home earns the roll', () => {
    const game = setUp({ 3: [50, 53, 0, 0] })
    rolled(game, 6)
    passDie(game, land(game, { i: 0, from: 50, to: HOME }).again)
    // The roll was a six, so it stays in the count although coming home would also have earned the
    // roll.
    expect(game.sixes).toBe(1)
    rolled(game, 3)
    passDie(game, land(game, { i: 1, from: 53, to: HOME }).again)
    expect(game).toMatchObject({ turn: HUMAN, sixes: 0 })
  })

  it('counts a threat only from a rival that can still reach the square', () => {
    // Green turns into its home column after square 50.
    const { tokens } = setUp({ 0: [48, 49, 51, HOME] })
    // The tokens on 48 and 49 are two and one away; the one on 51 has left the track.
    expect(threats(tokens, HUMAN, 50)).toBe(2)
    // From 48 it is three steps, but place 51 is already in Green's home column.
    expect(threats(tokens, HUMAN, 51)).toBe(0)
    expect(threats(tokens, HUMAN, 0)).toBe(0)
    // 32 for leaving the yard and 14 for the safe start square; progress counts nothing at place
    // 0.
    expect(evalMove(tokens, HUMAN, { i: 0, from: YARD, to: 0 }, 2)).toBe(46)
  })

  it('is played to the end by computer players, the stronger ahead', () => {
    const chance = dice(3)
    const wins = [0, 0]
    for (let round = 0; round < 300; round++) {
      const game = newGame(round % 2 === 0)
      game.turn = round % 4
      /** Opposite seats play alike; who sits where changes every other game. */
      const levelOf = (seat: number) => ((seat + (round >> 2)) % 2 ? 2 : 0)
      // The limit turns a game that never ends into a failed test.
      let rolls = 0
      for (; rolls < 5000; rolls++) {
        const moves = rolled(game, chance.randInt(1, 6))
        if (!moves?.length) {
          passDie(game, !!moves && game.die === 6)
          continue
        }
        const move = aiChoose(game.tokens, game.turn, moves, levelOf(game.turn), chance)
        if (!moves.includes(move)) expect.fail('an illegal move')
        const { won, again } = land(game, move)
        if (won) break
        passDie(game, again)
      }
      expect(rolls).toBeLessThan(5000)
      // Levels 0 and 2 become indexes 0 and 1.
      wins[levelOf(game.turn) / 2]++
    }
    expect(wins[1]).toBeGreaterThan(1.3 * wins[0])
  })
})
