/** The computer players. `level`: 0 easy, 1 normal, 2 hard. */
import type { Helpers } from '../../contract'
import type { Card } from '../../kit/cards/deck'
import { CLUBS, cid, HEARTS, isQS, legal, QUEEN, type Round, SPADES, trickCost, winning } from './rules'

type Chance = Pick<Helpers, 'rand'>

const highFirst = <C extends Card>(cards: readonly C[]) => [...cards].sort((a, b) => b.r - a.r)
const ofSuit = (hand: readonly Card[], s: number) => hand.filter(card => card.s === s).length
const topSpade = ({ r, s }: Card) => s === SPADES && r > QUEEN

/** The three cards to pass on. */
export function aiPass<C extends Card>(hand: readonly C[], level: number, { rand }: Chance): C[] {
  // Each worth is worked out once, before the sort, so the random part at level 0 stays fixed
  // while cards are compared. Level 0 goes by rank and ignores suit.
  const worth = (card: C) => (level === 0 ? card.r + rand(0, 4) : danger(hand, card, level))
  return hand
    .map(card => ({ card, worth: worth(card) }))
    .sort((a, b) => b.worth - a.worth)
    .slice(0, 3)
    .map(({ card }) => card)
}

/**
 * The higher the result, the sooner the card is passed on. With two diamonds in hand the king of
 * diamonds rates 13 + 10 = 23, just above the ace of hearts at 1.6 × 14 = 22.4.
 */
function danger(hand: readonly Card[], card: Card, level: number): number {
  const { r, s } = card
  /** Enough small spades to sit the high ones out. */
  const covered = level === 2 && ofSuit(hand, SPADES) >= 5
  if (isQS(card)) return covered ? 5 : 100
  // Five spades without the queen still leave king and ace at 80.
  if (topSpade(card)) return covered && hand.some(isQS) ? 4 : 80
  if (s === SPADES) return 0.3 * r
  if (s === HEARTS) return 1.6 * r
  return r + (ofSuit(hand, s) <= 2 ? 10 : 0) - (s === CLUBS && r === 2 ? 5 : 0)
}

export function aiPlay<C extends Card>(round: Round<C>, p: number, level: number, chance: Chance): C {
  const cards = legal(round, p)
  if (cards.length === 1) return cards[0]
  if (level === 0 && chance.rand(0, 1) < 0.4) return cards[Math.floor(chance.rand(0, cards.length))]
  if (!round.trick.length) return lead(round, p, cards, level, chance)
  // `legal` gives cards of the suit led whenever the hand has one, so the first card's suit
  // settles which case this is.
  return cards[0].s === round.trick[0].card.s ? follow(round, p, cards, level) : discard(round, p, cards, level)
}

const queenLive = ({ played }: Round) => !played.has(cid({ s: SPADES, r: QUEEN }))

function lead<C extends Card>(round: Round<C>, p: number, cards: C[], level: number, { rand }: Chance): C {
  const hand = round.hands[p]
  const live = queenLive(round)
  const risk = (card: C) => {
    const { r, s } = card
    let sum = r + rand(0, 0.5)
    if (live && s === SPADES && r >= QUEEN) sum += 30
    if (s === HEARTS) sum += 3
    if (level < 2) return sum
    // Low spades draw the queen out; a card that nobody can beat, or that others discard on, takes the trick.
    if (live && s === SPADES && r < QUEEN && !hand.some(isQS)) sum -= 8
    const canBeat = (higher: number) =>
      !round.played.has(cid({ r: higher, s })) && !hand.some(own => own.s === s && own.r === higher)
    // An ace has no higher ranks to try, so it gets the 15 at once; a king gets it when the ace is
    // played or in the same hand.
    if (!Array.from({ length: 14 - r }, (_, i) => r + 1 + i).some(canBeat)) sum += 15
    return sum + 6 * round.voids.filter((out, other) => other !== p && out[s]).length
  }
  // `risk` draws a random number, so the results are kept: a second call could miss the minimum.
  const risks = cards.map(risk)
  return cards[risks.indexOf(Math.min(...risks))]
}

/** Another player who has taken every point so far, and many of them. */
function moonThreat({ points }: Round, p: number): number {
  const sum = points.reduce((a, b) => a + b)
  // The −1 matches no seat, so `follow` can compare it with the trick's winner directly.
  return sum >= 10 ? points.findIndex((taken, other) => other !== p && taken === sum) : -1
}

function follow<C extends Card>(round: Round<C>, p: number, cards: C[], level: number): C {
  const high = highFirst(cards)
  const best = winning(round)
  const last = round.trick.length === 3
  const under = high.filter(card => card.r < best.card.r)
  // While the threatening player is winning a trick with points, the lowest card that beats theirs
  // takes it, but never the queen of spades.
  if (level === 2 && trickCost(round) && best.player === moonThreat(round, p)) {
    const stop = high.filter(card => card.r > best.card.r && !isQS(card)).at(-1)
    if (stop) return stop
  }
  if (cards[0].s === SPADES) {
    const queen = high.find(isQS)
    if (queen && topSpade(best.card)) return queen
    const others = high.filter(card => !isQS(card))
    // `under` runs from high to low, so this is the highest spade that still loses. The queen goes
    // only when no other spade is left.
    return under.find(card => !isQS(card)) ?? (last ? others[0] : others[others.length - 1]) ?? queen!
  }
  // In a trick that costs nothing a high card is best got rid of.
  if (!round.trickNo || (last && !trickCost(round))) return high[0]
  return under[0] ?? high[0]
}

function discard<C extends Card>(round: Round<C>, p: number, cards: C[], level: number): C {
  const high = highFirst(cards)
  const nasty =
    high.find(isQS) ??
    (level && queenLive(round) ? high.find(topSpade) : undefined) ??
    high.find(({ s }) => s === HEARTS)
  if (nasty) return nasty
  // Short suits go first: a lone 9 is worth 9 − 3 = 6, a queen among three cards 12 − 9 = 3.
  const worth = ({ r, s }: C) => r - 3 * ofSuit(round.hands[p], s)
  return cards.reduce((best, card) => (worth(card) > worth(best) ? card : best))
}
