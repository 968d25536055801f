/*
 * Checks the counting and settling rules on their own, then whole rounds played through `offers`,
 * `act` and `advance`. The rounds use a shoe with known cards on top, and `wait` runs the queue
 * empty after an action, so no real time passes. Unless chips are laid down, a deal stakes the
 * initial `lastBet` of 25.
 */
import { describe, expect, it } from 'vitest'
import type { Card } from '../../kit/cards/deck'
import { type Action, act, advance, bankroll, type Game, newGame, offers, stakeChip } from './game'
import { newHand, settle, total } from './rules'

const hand = (ranks: string): Card[] =>
  ranks.split(' ').map((r, i) => ({ r: { A: 1, J: 11, Q: 12, K: 13 }[r] ?? Number(r), s: i % 4 }))

describe('blackjack', () => {
  it.each([
    ['A 6', 17, true],
    ['A A', 12, true],
    ['A A 9', 21, true],
    ['A 6 K', 17, false],
    ['K Q 2', 22, false],
    ['A K', 21, true],
  ])('counts %s', (ranks, n, soft) => expect(total(hand(ranks))).toEqual({ n, soft }))

  // The last column is what comes back from a stake of 25: a blackjack gives 25 + floor(37.5) =
  // 62.
  it.each([
    ['A K', '9 8', {}, 'Blackjack!', 62],
    ['A K', 'A Q', {}, 'Push', 25],
    ['A K', '9 8', { split: true }, 'Win', 50],
    ['7 7 7', 'A K', {}, 'Dealer BJ', 0],
    ['K Q 5', 'K 6 9', { bust: true }, 'Bust', 0],
    ['2 3', 'K 6 9', {}, 'Win', 50],
    ['K 8', 'K 7', {}, 'Win', 50],
    ['K 7', 'K 8', {}, 'Lose', 0],
    ['K 7', 'A 6', {}, 'Push', 25],
  ])('%s against %s, %o', (mine, dealer, more, result, back) => {
    expect(settle({ ...newHand(25, hand(mine)), ...more }, hand(dealer))).toEqual({ result, back })
  })
})

/** A table whose next cards are known: player, dealer, player, dealer, then as they are drawn. */
function table(ranks: string): Game {
  const game = newGame(list => list)
  // Cards are popped off the end, so the list is reversed to come out as written.
  game.shoe.push(...hand(ranks).reverse())
  return game
}

const wait = (game: Game) => {
  // The limit ends the loop even if the queue never empties.
  for (let i = 0; game.queue.length && i < 100; i++) advance(game, 1)
}
const play = (game: Game, actions: Action[]) => {
  for (const action of actions) {
    // `act` silently ignores what is not on offer; this makes the test fail instead.
    expect(offers(game)).toContain(action)
    act(game, action)
    wait(game)
  }
}
const results = (game: Game) => game.hands.map(({ result }) => result)

describe('a round', () => {
  it('splits up to four hands, and plays them from left to right', () => {
    const game = table('8 6 8 K 8 8 2 K 3 K 5')
    play(game, ['deal', 'split', 'split', 'split'])
    expect(game.hands).toHaveLength(4)
    expect(bankroll(game)).toBe(500)
    expect(offers(game)).not.toContain('split')
    play(game, ['double', 'stand', 'double', 'stand'])
    expect(game.phase).toBe('result')
    expect(game.hands.map(({ doubled }) => doubled)).toEqual([true, false, true, false])
    // The listed cards run out before the last hand is filled, so the chips are compared with the
    // sum of the pays.
    expect(game.chips).toBe(500 + game.hands.reduce((sum, { pay }) => sum + pay, 0))
  })

  it('gives split aces one card each, and pays even money for 21', () => {
    // The hands become 21 and 16, and the dealer goes from 16 to 23: 25 won on each.
    const game = table('A 6 A K K 5 7')
    play(game, ['deal', 'split'])
    expect(results(game)).toEqual(['Win', 'Win'])
    expect(game.chips).toBe(550)
  })

  // Insurance costs floor(25 / 2) = 12: 500 − 25 − 12 = 463, and a dealer's blackjack brings back
  // 36, which makes 499.
  it.each([
    ['K A 9 K', 'insure', 'Dealer BJ', 499],
    ['K A 9 9', 'insure', 'Lose', 463],
    ['K A 9 K', 'decline', 'Dealer BJ', 475],
  ])('insurance: %s, %s', (ranks, answer, result, chips) => {
    const game = table(ranks)
    play(game, ['deal', answer as Action])
    if (game.phase === 'play') play(game, ['stand'])
    expect(results(game)).toEqual([result])
    expect(game.chips).toBe(chips)
  })

  it('the dealer stands on a soft 17, and only shows the hole card when the player is bust', () => {
    // The spare 5 would be drawn if the dealer hit on A 6.
    const soft = table('K A 8 6 5')
    play(soft, ['deal', 'decline', 'stand'])
    expect(soft.message?.text).toBe('You win +25')
    const lost = table('K 2 6 K K 5')
    play(lost, ['deal', 'hit'])
    expect(lost.dealer).toHaveLength(2)
    expect(lost.message?.text).toBe('Bust! −25')
  })

  it('ends when the chips are gone', () => {
    const game = table('K K 6 K')
    stakeChip(game, 500)
    // Refused, as no chips are left in hand.
    stakeChip(game, 5)
    play(game, ['deal', 'stand'])
    expect(game.phase).toBe('done')
    expect(game.events.at(-1)).toEqual({ kind: 'broke' })
  })
})
