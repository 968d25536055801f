/** The computer players. `level`: 0 easy, 1 normal, 2 hard. */
import type { Helpers } from '../../contract'
import type { Card } from '../../kit/cards/deck'
import { isEight, legal, type Round, top, value } from './rules'

type Chance = Pick<Helpers, 'rand' | 'randInt'>

/** The card to play, and the suit to call with an eight. There must be one that may be played. */
export function aiChoose<C extends Card>(round: Round<C>, p: number, level: number, chance: Chance) {
  const cards = legal(round, p)
  if (level === 0 && chance.rand(0, 1) < 0.6) {
    return { c: cards[chance.randInt(0, cards.length - 1)], suit: chance.randInt(0, 3) }
  }
  const worths = cards.map(card => worth(round, p, card, level) + chance.rand(0, 0.5))
  const c = cards[worths.indexOf(Math.max(...worths))]
  return { c, suit: bestSuit(round, p, level) }
}

function worth(round: Round, p: number, card: Card, level: number): number {
  const { hands, voids, suit } = round
  const hand = hands[p]
  const next = (p + 1) % hands.length
  const nextHolds = hands[next].length
  if (isEight(card)) return (hand.length > 2 ? -30 : 0) + (level === 2 && nextHolds <= 1 ? 40 : 0)

  const danger = hands.some((other, q) => q !== p && other.length <= 2)
  const suited = hand.filter(other => other.s === card.s && !isEight(other)).length
  let sum = 3 * suited + value(card) * (danger ? 1.2 : 0.3)
  if (level < 2) return sum
  if (voids[next][card.s]) sum += nextHolds <= 3 ? 14 : 5
  // A change of suit, away from one that the next player may be waiting for.
  if (card.r === top(round).r && card.s !== suit && !voids[next][suit] && nextHolds <= 2) sum += 6
  return sum
}

/** The suit that the hand is strongest in; on Hard rather one that the next player seems to be out of. */
function bestSuit({ hands, voids }: Round, p: number, level: number): number {
  const weights = [0, 0, 0, 0]
  for (const card of hands[p]) if (!isEight(card)) weights[card.s] += 1 + value(card) / 20
  if (level === 2) for (const s of weights.keys()) if (voids[(p + 1) % hands.length][s]) weights[s] += 1.5
  return weights.indexOf(Math.max(...weights))
}
