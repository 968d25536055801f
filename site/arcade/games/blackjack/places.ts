/** Where cards, hands and chips lie on the table. */
import type { Game, TableCard } from './game'

export const CARD = { w: 76, h: 106 }
export const CIRCLE = { x: 400, y: 448, r: 42 }
/** The top of the dealer's and of the player's cards. */
export const DEALER_Y = 66
export const HAND_Y = 262
export const CHIP_R = 32
export const CHIP_Y = 545
export const chipX = (i: number) => 66 + 72 * i

/** The middle of hand i of n. */
export const handX = (i: number, n: number) => 400 + (i - (n - 1) / 2) * Math.min(200, 720 / n)

/** The box around a hand's cards; each card lies `right` and `up` from the one before. */
export function handBox({ hands }: Game, i: number) {
  const [right, up] = hands.length > 2 ? [22, 8] : [30, 6]
  const more = Math.max(0, hands[i].cards.length - 1)
  const w = CARD.w + right * more
  return { x: handX(i, hands.length) - w / 2, y: HAND_Y - up * more, w, h: CARD.h + up * more, right, up }
}

export const dealerLeft = ({ dealer }: Game) => 400 - (CARD.w + 46 * (dealer.length - 1)) / 2

/** Lets the cards glide to their places and turn over. */
export function moveCards(game: Game, dt: number) {
  const part = Math.min(1, 12 * dt)
  const glide = (card: TableCard, x: number, y: number) => {
    card.x += (x - card.x) * part
    card.y += (y - card.y) * part
    card.flipT = Math.min(1, card.flipT + 4 * dt)
  }
  for (const [k, card] of game.dealer.entries()) glide(card, dealerLeft(game) + 46 * k, DEALER_Y)
  for (const [i, { cards }] of game.hands.entries()) {
    const { x, right, up } = handBox(game, i)
    for (const [k, card] of cards.entries()) glide(card, x + right * k, HAND_Y - up * k)
  }
}
