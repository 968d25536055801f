import type { Card } from '../../kit/cards/deck'

export type Hand<C extends Card = Card> = {
  cards: C[]
  /** The stake. */
  bet: number
  done: boolean
  /** Made by a split. */
  split: boolean
  /** Made by a split of two aces. */
  splitAces: boolean
  doubled: boolean
  bust: boolean
  /** How it ended, and the chips won or lost. */
  result?: Result
  pay: number
}

export type Result = 'Blackjack!' | 'Dealer BJ' | 'Bust' | 'Win' | 'Lose' | 'Push'

const MOST_HANDS = 4

export const newHand = <C extends Card>(bet: number, cards: C[] = []): Hand<C> => ({
  cards,
  bet,
  done: false,
  split: false,
  splitAces: false,
  doubled: false,
  bust: false,
  pay: 0,
})

const worth = ({ r }: Card) => (r === 1 ? 11 : Math.min(10, r))

/** The best total; `soft` while an ace counts 11 in it. */
export function total(cards: readonly Card[]): { n: number; soft: boolean } {
  let n = cards.reduce((sum, card) => sum + worth(card), 0)
  let high = cards.filter(card => card.r === 1).length
  for (; n > 21 && high > 0; high--) n -= 10
  return { n, soft: high > 0 && n <= 21 }
}

const isPairOf21 = (cards: readonly Card[]) => cards.length === 2 && total(cards).n === 21
/** 21 with the first two cards; after a split it is a plain 21. */
export const isBlackjack = ({ cards, split }: Hand) => !split && isPairOf21(cards)

export const canDouble = ({ cards, bet, splitAces }: Hand, chips: number) =>
  cards.length === 2 && !splitAces && chips >= bet

/** Ten, jack, queen and king make pairs with one another. */
export const canSplit = ({ cards, bet }: Hand, hands: number, chips: number) =>
  cards.length === 2 && worth(cards[0]) === worth(cards[1]) && hands < MOST_HANDS && chips >= bet

/** How the hand ends against the dealer's cards, and the chips that come back. */
export function settle(hand: Hand, dealer: readonly Card[]): { result: Result; back: number } {
  const { bet, bust, cards } = hand
  const mine = total(cards).n
  const theirs = total(dealer).n
  const natural = isBlackjack(hand)
  const dealerNatural = isPairOf21(dealer)
  if (natural && !dealerNatural) return { result: 'Blackjack!', back: bet + Math.floor(1.5 * bet) }
  if (dealerNatural && !natural) return { result: 'Dealer BJ', back: 0 }
  if (bust) return { result: 'Bust', back: 0 }
  if (theirs > 21 || mine > theirs) return { result: 'Win', back: 2 * bet }
  if (mine < theirs) return { result: 'Lose', back: 0 }
  return { result: 'Push', back: bet }
}
