/** Where the piles lie on the table, and which of them a point or a dropped card means. */
import { apart, inside, nearest, type Rect } from '../../kit/basics/geometry'
import type { FaceCard } from '../../kit/cards/deck'
import { FOUND, type Game, type Place, STOCK, TAB, WASTE } from './rules'

/** A card on the table, at its top left corner and on its way to (tx, ty). */
export type TableCard = FaceCard & {
  x: number
  y: number
  tx: number
  ty: number
  /** Seconds before the card sets off. */
  delay: number
  /** The turn from back (0) to face (1); below 0 it hasn't begun. */
  flipT: number
  /** Seconds left of the wiggle that refuses a tap. */
  wig: number
}
export type Table = Game<TableCard>

export const CARD = { w: 86, h: 120 }
const GAP = 16
const LEFT = 51
const TOP = 60
const TAB_TOP = TOP + CARD.h + GAP
/** The lowest edge of a column's last card. */
const BOTTOM = 594
/** From a face-down and from a face-up card to the next. */
const DOWN_STEP = 10
export const STEP = 28
const FAN = 20
/** How near a dropped card must come, centre to centre. */
const REACH = 120

/** The first card of a pile lies here. */
export function spot({ type, i }: Place): Rect {
  const column = type === 'found' ? 3 + i : type === 'waste' ? 1 : i
  return { x: LEFT + column * (CARD.w + GAP), y: type === 'tab' ? TAB_TOP : TOP, ...CARD }
}

/** The card on top of a column, or the place of an empty pile. */
export function topSpot({ tab }: Table, place: Place): Rect {
  const at = spot(place)
  return { ...at, y: (place.type === 'tab' && tab[place.i].at(-1)?.ty) || at.y }
}

/** Every card in the order in which the resting ones are drawn. */
export const inOrder = ({ stock, waste, found, tab }: Table) => [stock, waste, ...found, ...tab].flat()

/** Tells every card where it belongs. */
export function arrange({ stock, waste, found, tab, draws }: Table) {
  const put = (card: TableCard, place: Place, right = 0, down = 0) => {
    const { x, y } = spot(place)
    card.tx = x + right
    card.ty = y + down
  }
  for (const card of stock) put(card, STOCK)
  const fanned = draws === 3 ? Math.min(3, waste.length) : 1
  for (const [k, card] of waste.entries()) put(card, WASTE, FAN * Math.max(0, k - waste.length + fanned))
  for (const [i, cards] of found.entries()) for (const card of cards) put(card, FOUND[i])
  for (const [i, cards] of tab.entries()) {
    const up = cards.filter(card => card.up).length
    const room = BOTTOM - TAB_TOP - CARD.h - DOWN_STEP * (cards.length - up)
    const step = Math.min(STEP, room / Math.max(1, up - 1))
    let down = 0
    for (const card of cards) {
      put(card, TAB[i], 0, down)
      down += card.up ? step : DOWN_STEP
    }
  }
}

/** The pile under a point, in a column with the card as `idx`. */
export function placeAt({ waste, tab }: Table, x: number, y: number): Place | undefined {
  const over = (at: { tx: number; ty: number }) => inside({ x: at.tx, y: at.ty, ...CARD }, x, y)
  if (inside(spot(STOCK), x, y)) return STOCK
  if (waste.length && over(waste.at(-1)!)) return WASTE
  const home = FOUND.find(place => inside(spot(place), x, y))
  if (home) return home
  for (const place of TAB) {
    const idx = tab[place.i].map(over).lastIndexOf(true)
    if (idx >= 0) return { ...place, idx }
  }
  return undefined
}

/** The foundation or column nearest to a card that is let go at (x, y). */
export function dropTarget(game: Table, card: TableCard): Place | undefined {
  return nearest([...FOUND, ...TAB], place => apart(card, topSpot(game, place)), REACH)
}
