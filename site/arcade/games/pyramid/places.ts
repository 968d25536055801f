/** Where the cards lie on the table, and what a point means. */
import { inside } from '../../kit/basics/geometry'
import type { PileCard } from '../../kit/cards/piles'
import { type Game, type Place, SLOTS } from './rules'

export const CARD = { w: 64, h: 90, back: '#a1271b' }
/** The wood begins here. */
export const RAIL = 392
const GAP = 8
const ROW_STEP = 44
const PILE_Y = 414
export const PILES = { stock: { x: 196, y: PILE_Y }, waste: { x: 286, y: PILE_Y }, disc: { x: 540, y: PILE_Y } }
const FAN = 16

export const rowTop = (row: number) => 22 + ROW_STEP * row
/**
 * Each row is centred on x = 400. The apex starts at 400 - 32 = 368, the base row of seven cards
 * at 400 - 496 / 2 = 152.
 */
const PYRAMID = SLOTS.map(({ row, k }) => ({
  x: 400 - ((row + 1) * CARD.w + row * GAP) / 2 + k * (CARD.w + GAP),
  y: rowTop(row),
}))

/**
 * Writes targets into the cards themselves. The z ranges keep the groups apart: stock from 10,
 * pyramid from 100, waste from 200, removed cards from 300.
 */
export function arrange({ pyr, stock, waste, disc }: Game<PileCard>) {
  const put = (card: PileCard | undefined, { x, y }: { x: number; y: number }, z: number, right = 0, up = 0) => {
    if (card) Object.assign(card, { tx: x + right, ty: y - up, z })
  }
  for (const [i, card] of pyr.entries()) put(card, PYRAMID[i], 100 + i)
  for (const [k, card] of stock.entries()) put(card, PILES.stock, 10 + k, 0, 1.5 * Math.floor(k / 6))
  // With five cards the offsets are 0, 0, 0, 16 and 32, so the top card sits 32 to the right of
  // the pile's spot.
  for (const [k, card] of waste.entries()) {
    put(card, PILES.waste, 200 + k, FAN * Math.max(0, k - waste.length + 3))
  }
  for (const [k, card] of disc.entries()) put(card, PILES.disc, 300 + k, 3 * (k % 2), 1.2 * Math.floor(k / 4))
}

export function placeAt({ pyr, waste }: Game<PileCard>, x: number, y: number): Place | undefined {
  const over = (at: { x: number; y: number }, higher = 0) =>
    inside({ x: at.x, y: at.y - higher, w: CARD.w, h: CARD.h + higher }, x, y)
  // Later rows overlap earlier ones, so the last slot hit is the card on top.
  const slot = PYRAMID.map((at, i) => !!pyr[i] && over(at)).lastIndexOf(true)
  if (slot >= 0) return slot
  const top = waste.at(-1)
  if (over(PILES.stock, 8)) return 'stock'
  // The fan moves the top card off the pile's spot, so the target set by arrange is tested;
  // arrange has to run first.
  if (top && over({ x: top.tx, y: top.ty })) return 'waste'
  return over(PILES.disc, 10) ? 'disc' : undefined
}
