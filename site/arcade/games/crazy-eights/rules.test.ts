/*
 * Checks the rules of a round on small hands written as text, then lets computer players of all
 * three levels finish 900 shuffled rounds. `situation` builds a round through newRound and
 * overrides what a case needs, so the cases start from the state that a real deal would give. The
 * long run repeats the turn order of the game without its table: draw until something fits, pass
 * only when both piles are used up.
 */
import { describe, expect, it } from 'vitest'
import { dice } from '../../kit/basics/random'
import { type Card, cardName, newDeck, RANKS, SUITS } from '../../kit/cards/deck'
import { aiChoose } from './computer'
import { blocked, canDraw, draw, isEight, legal, newRound, play, type Round, refill, score } from './rules'

/**
 * The last character is the suit and what stands before it the rank, so 10♥ works too. An empty
 * text gives an empty hand, because the blank name is filtered out.
 */
const cards = (names: string): Card[] =>
  names
    .split(' ')
    .filter(Boolean)
    .map(name => ({ r: RANKS.indexOf(name.slice(0, -1)), s: SUITS.indexOf(name.slice(-1)) }))
const names = (list: Card[]) => list.map(cardName).join(' ')

/**
 * The one card in `disc` goes in as the stock, and newRound turns it up: the stock is then empty
 * and the suit is that of the card. It must not be an eight, which newRound would put back and
 * take again for ever.
 */
const situation = (hands: string[], disc: string, more: Partial<Round> = {}): Round => ({
  ...newRound(hands.map(cards), cards(disc)),
  ...more,
})
const noChance = { rand: () => 0, randInt: () => 0 }

describe('crazy eights', () => {
  it.each([
    ['suit, rank or an eight', {}, '8♥ 3♠ 9♦'],
    ['the suit that was called', { suit: 3 }, '8♥ 9♦ 2♣'],
  ])('allows %s', (_, more, allowed) => {
    // With suit 3 called on the 9♠, the 3♠ no longer fits, the 2♣ does, and the 9♦ still goes by
    // its rank.
    expect(names(legal(situation(['8♥ 3♠ 9♦ 2♣ K♥'], '9♠', more), 0))).toBe(allowed)
  })

  it('never starts with an eight', () => {
    // The 8♣ comes off first and goes back at place 1 of the three cards left, which makes 2♣ 8♣
    // 3♣ 4♣; then the 4♣ is turned up.
    const round = newRound([], cards('2♣ 3♣ 4♣ 8♣'))
    expect([names(round.disc), names(round.stock)]).toEqual(['4♣', '2♣ 8♣ 3♣'])
  })

  it('makes a new stock of the discards under the top one', () => {
    const round = situation([''], '9♠', { disc: cards('2♣ 3♣ 4♣') })
    expect(refill(round, list => list)).toBe(true)
    expect([names(round.disc), names(round.stock)]).toEqual(['4♣', '2♣ 3♣'])
  })

  it('blocks a round in which only eights go round', () => {
    const round = situation(['8♠ 8♥ K♦', 'K♥ Q♥'], '9♠', { stock: cards('8♦ 8♣') })
    // The limit of 99 only keeps the test from running on if blocked() never answers true.
    let laid = 0
    for (let p = 0; !blocked(round) && laid < 99; p = 1 - p) {
      while (!legal(round, p).length) {
        refill(round, list => list)
        draw(round, p)
      }
      // Clubs are called each time and neither hand holds one, so the kings and the queen never
      // fit and the four eights go round through the refilled stock.
      play(round, p, legal(round, p).find(isEight)!, 3)
      laid++
    }
    expect(laid).toBe(12)
  })

  it.each([
    ['pays for every card left in the others’ hands', ['', '8♠ Q♥', 'A♦ 7♣'], { winner: 0, gain: 68, blocked: false }],
    ['gives a blocked round to the lowest hand', ['9♠', '2♥', '3♦'], { winner: 1, gain: 12, blocked: true }],
    ['gives it to nobody on a tie', ['9♠', '2♥', '2♦'], { winner: -1, gain: 0, blocked: true }],
  ])('%s', (_, hands, result) => {
    expect(score(situation(hands, '9♠'))).toMatchObject(result)
  })

  it.each([
    ['keeps its eights', 1, ['8♠ 2♠ 3♦', 'K♥'], '2♠', 0],
    ['spends one on Hard against a last card', 2, ['8♠ 2♠ 3♦', 'K♥'], '8♠', 3],
    ['throws high cards when somebody is nearly out', 1, ['2♠ 3♠ K♠ 9♦ 9♣', 'K♥ 2♥'], 'K♠', 0],
  ])('%s', (_, level, hands, card, outOf) => {
    const round = situation(hands, 'A♠')
    // Sets by hand what draw() would note if player 1 had drawn while that suit was in force.
    round.voids[1][outOf] = true
    expect(cardName(aiChoose(round, 0, level, noChance).c)).toBe(card)
  })
})

it('the computer players finish their rounds by the rules, the stronger ones win more', () => {
  const chance = dice(5)
  const gains = [0, 0, 0]
  for (let n = 0; n < 900; n++) {
    const deck = chance.shuffle(newDeck())
    // Two rounds in three seat all three levels, in turned order: n = 1 gives 1, 2, 0. Each third
    // round is a duel of level 0 or 1 with level 2, which tests the rules but does not count
    // towards the gains.
    const levels = n % 3 ? [0, 1, 2].map(i => (i + n) % 3) : [n % 2, 2]
    const round = newRound(
      levels.map(() => deck.splice(0, 5)),
      deck,
    )
    for (let p = n % levels.length, steps = 0; !blocked(round) && round.hands.every(hand => hand.length); steps++) {
      if (steps > 5000) throw new Error('a round without end')
      const may = legal(round, p)
      if (!may.length && canDraw(round)) {
        refill(round, chance.shuffle)
        draw(round, p)
        continue
      }
      if (may.length) {
        const { c, suit } = aiChoose(round, p, levels[p], chance)
        if (!may.includes(c)) throw new Error(`player ${p} played ${cardName(c)}`)
        play(round, p, c, suit)
      } else round.passes++
      p = (p + 1) % levels.length
    }
    // Every card of the deck must still be in a hand or a pile.
    expect(new Set([...round.hands, round.stock, round.disc].flat()).size).toBe(52)
    const { winner, gain } = score(round)
    if (n % 3 && winner >= 0) gains[levels[winner]] += gain
  }
  expect(gains[1]).toBeGreaterThan(gains[0])
  expect(gains[2]).toBeGreaterThan(gains[0])
})
