/** What every card game knows of its cards: `newDeck`, then `env.shuffle`. Games add fields of their own to the cards. */

/** `r`: 1 ace to 13 king, or 14 for an ace that ranks high. `s`: 0 spades, 1 hearts, 2 diamonds, 3 clubs. */
export type Card = { r: number; s: number }
/** `up`: it shows its face. */
export type FaceCard = Card & { up: boolean }

export const RANKS = ['', 'A', '2', '3', '4', '5', '6', '7', '8', '9', '10', 'J', 'Q', 'K', 'A']
export const SUITS = ['♠', '♥', '♦', '♣']
export const isRed = (s: number) => s === 1 || s === 2
/** "10♥" */
export const cardName = ({ r, s }: Card) => RANKS[r] + SUITS[s]

/** In a hand clubs come first, then diamonds, spades and hearts. */
const SUIT_ORDER = [2, 3, 1, 0]
export const inHandOrder = (a: Card, b: Card) => SUIT_ORDER[a.s] - SUIT_ORDER[b.s] || a.r - b.r

/** Pips of the number cards, as shares of the pip area's width and height; those of the lower half stand on their head. */
export const PIPS: Record<number, readonly (readonly [number, number])[]> = {
  2: [
    [0.5, 0],
    [0.5, 1],
  ],
  3: [
    [0.5, 0],
    [0.5, 0.5],
    [0.5, 1],
  ],
  4: [
    [0, 0],
    [1, 0],
    [0, 1],
    [1, 1],
  ],
  5: [
    [0, 0],
    [1, 0],
    [0.5, 0.5],
    [0, 1],
    [1, 1],
  ],
  6: [
    [0, 0],
    [1, 0],
    [0, 0.5],
    [1, 0.5],
    [0, 1],
    [1, 1],
  ],
  7: [
    [0, 0],
    [1, 0],
    [0.5, 0.25],
    [0, 0.5],
    [1, 0.5],
    [0, 1],
    [1, 1],
  ],
  8: [
    [0, 0],
    [1, 0],
    [0.5, 0.25],
    [0, 0.5],
    [1, 0.5],
    [0.5, 0.75],
    [0, 1],
    [1, 1],
  ],
  9: [
    [0, 0],
    [1, 0],
    [0, 1 / 3],
    [1, 1 / 3],
    [0.5, 0.5],
    [0, 2 / 3],
    [1, 2 / 3],
    [0, 1],
    [1, 1],
  ],
  10: [
    [0, 0],
    [1, 0],
    [0.5, 1 / 6],
    [0, 1 / 3],
    [1, 1 / 3],
    [0, 2 / 3],
    [1, 2 / 3],
    [0.5, 5 / 6],
    [0, 1],
    [1, 1],
  ],
}

/** Decks of 52 in order, ace to king, suit by suit. `suitsUsed` [0, 1] makes spades and hearts in turn of the four suits. */
export function newDeck(copies = 1, suitsUsed: readonly number[] = [0, 1, 2, 3]): Card[] {
  return Array.from({ length: 52 * (copies || 1) }, (_, i) => ({
    r: (i % 13) + 1,
    s: suitsUsed[(Math.floor(i / 13) % 4) % suitsUsed.length],
  }))
}

/** One deck in which aces rank high. */
export const highDeck = () => newDeck().map(({ r, s }): Card => ({ r: r === 1 ? 14 : r, s }))
