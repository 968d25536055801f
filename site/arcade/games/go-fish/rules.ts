/** Go fish: who holds what, the pond and the books of four. */
import type { Card } from '../../kit/cards/deck'

export type Game<C extends Card = Card> = {
  hands: C[][]
  /** In no order that matters: every draw takes a random card. */
  pond: C[]
  /** The ranks of each player's books, in the order made. */
  books: number[][]
  /** Questions asked so far, and the last of them: p asked q for rank r. */
  asked: number
  last?: { p: number; q: number; r: number }
}

const BOOKS = 13

export const newGame = <C extends Card>(hands: C[][], pond: C[]): Game<C> => ({
  hands,
  pond,
  books: hands.map(() => []),
  asked: 0,
})

/** The other players who hold cards. */
export const targets = ({ hands }: Game, p: number): number[] =>
  [...hands.keys()].filter(q => q !== p && hands[q].length > 0)

export const totalBooks = ({ books }: Game) => books.flat().length
export const isOver = (game: Game) =>
  totalBooks(game) === BOOKS || (!game.pond.length && game.hands.every(hand => !hand.length))

/** p asks q for a rank. Gives q's cards of that rank; `give` hands them over. */
export function ask<C extends Card>(game: Game<C>, p: number, q: number, r: number): C[] {
  const { hands } = game
  game.asked++
  game.last = { p, q, r }
  return hands[q].filter(card => card.r === r)
}

export function give<C extends Card>({ hands }: Game<C>, p: number, q: number, cards: readonly C[]) {
  hands[q] = hands[q].filter(card => !cards.includes(card))
  hands[p].push(...cards)
}

/** A random card of the pond, unless it is empty. */
export function fish<C extends Card>(
  { hands, pond }: Game<C>,
  p: number,
  randInt: (a: number, b: number) => number,
): C | undefined {
  if (!pond.length) return undefined
  const [card] = pond.splice(randInt(0, pond.length - 1), 1)
  hands[p].push(card)
  return card
}

/** Lays down every four of a kind that p holds, and gives them back. */
export function makeBooks<C extends Card>({ hands, books }: Game<C>, p: number): C[][] {
  const made = [...new Set(hands[p].map(({ r }) => r))]
    .sort((a, b) => a - b)
    .map(r => hands[p].filter(card => card.r === r))
    .filter(four => four.length === 4)
  hands[p] = hands[p].filter(card => !made.flat().includes(card))
  books[p].push(...made.map(([{ r }]) => r))
  return made
}
