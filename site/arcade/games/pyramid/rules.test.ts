/*
 * Checks the rules on small hand-made tables and on whole shuffled games. The helper table turns
 * ranks into a game with chosen slots filled, so a case can leave the rest of the pyramid empty
 * and its cards uncovered. The rule functions change the game they are given, so the cases ask
 * canRemove before remove and build their own tables. The last case plays seeded games and replays
 * what the solver returns through the same rules.
 */
import { describe, expect, it } from 'vitest'
import { dice } from '../../kit/basics/random'
import { type Card, newDeck } from '../../kit/cards/deck'
import {
  available,
  canDraw,
  canRemove,
  drawCard,
  type Game,
  newGame,
  type Place,
  pairs,
  remaining,
  remove,
  SLOTS,
  solvePyramid,
  winBonus,
} from './rules'

const cards = (ranks: readonly number[]): Card[] => ranks.map(r => ({ r, s: 0 }))

/** A pyramid with cards in these slots only. */
const table = (slots: Record<number, number>, waste: number[] = [], stock: number[] = [], left = 0): Game => ({
  pyr: SLOTS.map((_, i) => cards([slots[i]].filter(r => r))[0]),
  waste: cards(waste),
  stock: cards(stock),
  disc: [],
  left,
  pts: 0,
})

describe('pyramid', () => {
  // Points are 10 per pyramid card, at least 5 in total, plus 25 times the row's height for an
  // emptied row. The last of the base gives 20 + 25 = 45, the apex 10 + 175 = 185.
  it.each([
    ['a king', table({ 21: 13, 22: 1 }), [21], 10],
    ['a king from the waste', table({ 21: 1 }, [13]), ['waste'], 5],
    ['a pair', table({ 21: 6, 22: 7, 23: 1 }), [21, 22], 20],
    ['a pair with the waste', table({ 21: 6, 23: 1 }, [7]), [21, 'waste'], 10],
    ['the last of the base', table({ 0: 1, 21: 6, 22: 7 }), [21, 22], 45],
    ['the apex', table({ 0: 13 }), [0], 185],
    ['the apex and the row under it', table({ 1: 12, 2: 1 }), [1, 2], 170],
  ])('pays for %s', (_, g, places, points) => {
    expect(canRemove(g, places as Place[])).toBe(true)
    expect(remove(g, places as Place[]).points).toBe(points)
  })

  it('takes nothing that is covered, and no card twice', () => {
    // Slot 1 lies on slot 0, so 6 and 7 can't go together although they total 13.
    const game = table({ 0: 6, 1: 7, 21: 12, 22: 1 }, [7, 1])
    expect(available(game)).toEqual([1, 21, 22, 'waste'])
    expect([canRemove(game, [0, 1]), canRemove(game, [21, 22])]).toEqual([false, true])
    expect(canRemove(table({}, [13]), ['waste', 'waste'])).toBe(false)
  })

  it('prefers pairs of the pyramid, then cards near the apex', () => {
    // Two base cards are worth 20, the king in row 4 12 and a lone base card 10. Equal removals
    // stay in the order pairs lists them, single places before couples.
    expect(pairs(table({ 10: 13, 21: 6, 22: 7, 24: 7, 25: 13 }, [6]))).toEqual([
      [21, 22],
      [21, 24],
      [10],
      [25],
      [22, 'waste'],
      [24, 'waste'],
    ])
  })

  it('turns the waste over as often as agreed, in the same order', () => {
    // Cards are drawn from the end of the stock, so 1 comes first. The extra draw between the
    // passes turns the waste over and uses up the one redeal.
    const game = table({ 21: 1 }, [], [3, 2, 1], 1)
    const pass = () =>
      [1, 2, 3].map(() => {
        drawCard(game)
        return game.waste.at(-1)!.r
      })
    expect(pass()).toEqual([1, 2, 3])
    drawCard(game)
    expect(pass()).toEqual([1, 2, 3])
    expect(canDraw(game)).toBe(false)
  })

  // 250 + 75 * 2 + 5 * 10 = 450.
  it('pays for what was not needed', () => expect(winBonus(table({}, [], Array(10).fill(1), 2))).toBe(450))

  it('sees that a pair lying on itself can never go', () => {
    // The king in slot 2 can go, but the 7 still covers the 6 it would need as its partner.
    expect(solvePyramid(table({ 0: 6, 1: 7, 2: 13 }))).toBeUndefined()
  })

  it('clears whatever it has found a way for', () => {
    let cleared = 0
    for (let seed = 1; seed <= 150; seed++) {
      const chance = dice(seed)
      const game = newGame(chance.shuffle(newDeck()), 2)
      let steps: number[][] | undefined
      while (!steps && (pairs(game).length || canDraw(game))) {
        const [best] = pairs(game)
        if (best) remove(game, best)
        else drawCard(game)
        // Solving after a move, from the current position, makes the steps fit the game as it
        // stands. They need neither stock nor waste, so the replay below never draws.
        steps = remaining(game) <= 14 ? solvePyramid(game) : undefined
      }
      if (!steps) continue
      for (const step of steps) {
        expect(canRemove(game, step)).toBe(true)
        remove(game, step)
      }
      expect(remaining(game)).toBe(0)
      cleared++
    }
    // Without this the test would pass even if the solver found nothing for any seed.
    expect(cleared).toBeGreaterThan(0)
  })
})
