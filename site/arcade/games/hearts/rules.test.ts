/*
 * Checks the rules of hearts and the choices of the computer players, first on small made-up
 * positions and then over 400 whole hands. Cards are written as short names, which `cards` and
 * `situation` turn into a round and `names` turns back into text for comparing. `playHand` deals,
 * passes and plays one hand without the table, taking its chance from a seeded generator so that a
 * failure can be repeated.
 */
import { describe, expect, it } from 'vitest'
import { rng } from '../../kit/basics/random'
import { type Card, cardName, highDeck, RANKS, SUITS } from '../../kit/cards/deck'
import { aiPass, aiPlay } from './computer'
import { charges, collect, legal, newRound, PASSES, pass, play, type Round, toPlay, winning } from './rules'

/**
 * A card's rank is its index in `RANKS`, searched from 2 on. The suit is the last character, so
 * the two digits of a 10 stay together.
 */
const cards = (names: string): Card[] =>
  names.split(' ').map(name => ({ r: RANKS.indexOf(name.slice(0, -1), 2), s: SUITS.indexOf(name.slice(-1)) }))

/** A later trick, led by player 1, in which player 0 holds `hand`. */
const situation = (hand: string, trick = '', more: Partial<Round> = {}): Round => ({
  ...newRound([cards(hand), [], [], []]),
  leader: trick ? 1 : 0,
  trick: trick ? cards(trick).map((card, i) => ({ player: i + 1, card })) : [],
  trickNo: 5,
  ...more,
})

const names = (list: Card[]) => list.map(cardName).join(' ')
/**
 * Gives the middle of the range, so the single-card cases come out the same on each run.
 */
const noChance = { rand: (a: number, b: number) => (a + b) / 2 }

/** Plays one hand with the computer players of these strengths. */
function playHand(levels: number[], offset: number, random: () => number): Round {
  const chance = { rand: (a: number, b: number) => a + random() * (b - a) }
  const deck = highDeck()
    .map(card => ({ card, at: random() }))
    .sort((a, b) => a.at - b.at)
    .map(({ card }) => card)
  const hands = levels.map((_, p) => deck.slice(13 * p, 13 * p + 13))
  // As in the game, everyone chooses before any hand changes.
  const passed = hands.map((hand, p) => aiPass(hand, levels[p], chance))
  if (offset) pass(hands, passed, offset)
  const round = newRound(hands)
  // Only `collect` raises `trickNo`, so the loop ends only if each full trick is collected.
  while (round.trickNo < 13) {
    const p = toPlay(round)
    const card = aiPlay(round, p, levels[p], chance)
    // Checked before `play`, which takes the card out of the hand. `includes` compares objects, so
    // the computer must return the very card it holds, not a copy.
    if (!legal(round, p).includes(card)) throw new Error(`player ${p} played ${cardName(card)}`)
    play(round, card)
    if (round.trick.length === 4) collect(round)
  }
  return round
}

describe('hearts', () => {
  it.each([
    ['the two of clubs opens', situation('2♣ 5♣ A♥', '', { trickNo: 0 }), '2♣'],
    ['suit is followed', situation('3♦ K♦ A♥', '9♦'), '3♦ K♦'],
    ['no points on the first trick', situation('3♦ Q♠ A♥', '2♣', { trickNo: 0 }), '3♦'],
    ['unless there is nothing else', situation('Q♠ A♥', '2♣', { trickNo: 0 }), 'Q♠ A♥'],
    ['points are thrown later', situation('3♦ Q♠ A♥', '2♣'), '3♦ Q♠ A♥'],
    ['hearts wait to be broken', situation('3♦ A♥'), '3♦'],
    ['unless the hand holds nothing else', situation('3♥ A♥'), '3♥ A♥'],
    ['and are led once broken', situation('3♦ A♥', '', { heartsBroken: true }), '3♦ A♥'],
  ])('%s', (_, round, allowed) => {
    expect(names(legal(round, 0))).toBe(allowed)
  })

  it('gives a trick to the highest card of the suit led', () => {
    // The cards belong to players 1, 2 and 3. The ace of spades is off suit, so the jack of
    // diamonds beats the 9.
    expect(winning(situation('', '9♦ A♠ J♦')).player).toBe(3)
  })

  it.each([
    [[20, 6, 0, 0], [20, 6, 0, 0], -1],
    [[0, 0, 26, 0], [26, 26, 0, 26], 2],
  ])('charges %j as %j', (points, charged, moonBy) => {
    expect(charges(situation('', '', { points }))).toEqual({ charged, moonBy })
  })

  // In the two moon cases player 1 has all 12 points so far and is winning a trick with a heart in
  // it. Hard takes it with the queen, its lowest card above the 9, while Normal ducks with the 2.
  it.each([
    ['throws the queen when it can', 1, situation('2♦ Q♠ A♥', '9♣'), 'Q♠'],
    ['drops the queen under the king', 1, situation('2♠ Q♠', '9♠ K♠'), 'Q♠'],
    ['ducks with the highest card that loses', 1, situation('2♦ 7♦ K♦', '9♦'), '7♦'],
    ['takes a trick without points with its highest card', 1, situation('2♦ 7♦ K♦', '9♦ 3♦ 4♦'), 'K♦'],
    ['stops a moon on Hard', 2, situation('2♦ Q♦ K♦', '9♦ 3♥', { points: [0, 12, 0, 0] }), 'Q♦'],
    ['leaves it on Normal', 1, situation('2♦ Q♦ K♦', '9♦ 3♥', { points: [0, 12, 0, 0] }), '2♦'],
  ])('%s', (_, level, round, card) => {
    expect(cardName(aiPlay(round, 0, level, noChance))).toBe(card)
  })

  it('plays whole hands by the rules at every strength, the stronger players with fewer points', () => {
    const random = rng(7)
    const taken = [0, 0, 0]
    const levels = [0, 1, 2, 1]
    for (let n = 0; n < 400; n++) {
      // The strengths move one seat on with each hand, so over 400 hands each arrangement comes up
      // 100 times and no strength gains from its seat.
      const seats = levels.map((_, p) => levels[(p + n) % 4])
      const { points, played, heartsBroken } = playHand(seats, PASSES[n % 4], random)
      // These are the points taken, before `charges`, so shooting the moon does not change the
      // sum.
      expect(points.reduce((a, b) => a + b)).toBe(26)
      expect(played.size).toBe(52)
      expect(heartsBroken).toBe(true)
      // Strength 1 fills two of the four seats, so its points are halved to compare one player
      // with one player.
      for (const [p, sum] of points.entries()) taken[seats[p]] += sum / (seats[p] === 1 ? 2 : 1)
    }
    expect(taken[0]).toBeGreaterThan(1.2 * taken[1])
    expect(taken[1]).toBeGreaterThan(taken[2])
  })
})
