/** One round of crazy eights: what may be played, where cards come from and what is left in the hands. */
import type { Card } from '../../kit/cards/deck'

export type Round<C extends Card = Card> = {
  hands: C[][]
  /** Face down; the last card is on top, here and in `disc`. */
  stock: C[]
  /** The discards. */
  disc: C[]
  /** The suit in force. */
  suit: number
  /** Passes in a row. */
  passes: number
  /** Eights laid in a row, passes aside. */
  eights: number
  /** Is player p believed to be out of suit s? */
  voids: boolean[][]
}

type Shuffle = <C>(cards: C[]) => C[]

const EIGHT = 8
/** After so many eights in a row nothing else is left to draw, and the round would go on for ever. */
const MOST_EIGHTS = 12
export const isEight = ({ r }: Card) => r === EIGHT
export const value = ({ r }: Card) => (r === EIGHT ? 50 : Math.min(10, r))
const handValue = (hand: readonly Card[]) => hand.reduce((sum, card) => sum + value(card), 0)
export const top = <C extends Card>({ disc }: Round<C>): C => disc[disc.length - 1]

/** The hands are dealt: turns up the first discard, which is never an eight. */
export function newRound<C extends Card>(hands: C[][], stock: C[]): Round<C> {
  let starter = stock.pop()!
  while (isEight(starter)) {
    stock.splice(Math.floor(stock.length / 2), 0, starter)
    starter = stock.pop()!
  }
  const voids = hands.map(() => [false, false, false, false])
  return { hands, stock, disc: [starter], suit: starter.s, passes: 0, eights: 0, voids }
}

export function legal<C extends Card>(round: Round<C>, p: number): C[] {
  const { r } = top(round)
  return round.hands[p].filter(card => isEight(card) || card.s === round.suit || card.r === r)
}

/** Lays a card; an eight puts `suit` in force. */
export function play<C extends Card>(round: Round<C>, p: number, card: C, suit = card.s) {
  const hand = round.hands[p]
  hand.splice(hand.indexOf(card), 1)
  round.disc.push(card)
  round.suit = isEight(card) ? suit : card.s
  round.passes = 0
  round.eights = isEight(card) ? round.eights + 1 : 0
  round.voids[p][card.s] = false
}

export const canDraw = ({ stock, disc }: Round) => stock.length > 0 || disc.length > 1

/** With the stock used up, the discards under the top one become the new stock: true when that was needed. */
export function refill({ stock, disc }: Round, shuffle: Shuffle): boolean {
  if (stock.length || disc.length < 2) return false
  stock.push(...shuffle(disc.splice(0, disc.length - 1)))
  return true
}

/** Takes the top card of the stock, if there is one. Whoever draws seems to be out of the suit in force. */
export function draw<C extends Card>({ hands, stock, suit, voids }: Round<C>, p: number): C | undefined {
  const card = stock.pop()
  if (card) {
    hands[p].push(card)
    voids[p][suit] = true
  }
  return card
}

/** Does the round lead nowhere? Everybody has passed in a row, or only eights go round. */
export const blocked = ({ hands, passes, eights }: Round) => passes >= hands.length || eights >= MOST_EIGHTS

export type Result = {
  /** −1 for nobody. */
  winner: number
  gain: number
  /** What is left in each hand. */
  left: number[]
  blocked: boolean
}

/** The winner gains what the others hold. In a blocked round that is the one with the lowest hand, if there is just one. */
export function score({ hands }: Round): Result {
  const left = hands.map(handValue)
  const out = hands.findIndex(hand => !hand.length)
  const lowest = Math.min(...left)
  const tied = left.filter(sum => sum === lowest).length > 1
  const winner = out >= 0 ? out : tied ? -1 : left.indexOf(lowest)
  const gain = winner < 0 ? 0 : left.reduce((a, b) => a + b) - left[winner]
  return { winner, gain, left, blocked: out < 0 }
}
