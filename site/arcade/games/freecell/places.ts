/** Where the piles lie on the table, and which of them a point or a dropped card means. */
import { inside } from '../../kit/basics/geometry'
import type { PileCard } from '../../kit/cards/piles'
import type { Piles, Place } from './rules'

export const CARD = { w: 76, h: 106, back: '#00796b' }
/** The foot of the rail behind the cells, and the top of the bar behind the buttons. */
export const RAIL = 136
export const BAR = 554
const ROW = 16
const TOP = 140
const BOTTOM = 546
/** Pixels between the cards of a column, unless it has to close up. */
const STEP = 30

export const spot = ({ t, i }: Place) =>
  t === 'col' ? { x: 26 + 96 * i, y: TOP } : { x: (t === 'cell' ? 14 : 458) + 84 * i, y: ROW }

const row = (t: Place['t'], length: number) => Array.from({ length }, (_, i): Place => ({ t, i }))
export const CELLS = row('cell', 4)
export const FOUND = row('found', 4)
export const COLS = row('col', 8)

export function arrange({ cols, cells, found }: Piles<PileCard>) {
  const put = (card: PileCard, place: Place, down: number, z: number) => {
    const { x, y } = spot(place)
    Object.assign(card, { tx: x, ty: y + down, z })
  }
  for (const [i, col] of cols.entries()) {
    const step = Math.min(STEP, (BOTTOM - TOP - CARD.h) / Math.max(1, col.length - 1))
    for (const [k, card] of col.entries()) put(card, COLS[i], k * step, 100 + k)
  }
  for (const [i, card] of cells.entries()) if (card) put(card, CELLS[i], 0, 50)
  for (const [i, pile] of found.entries()) for (const [k, card] of pile.entries()) put(card, FOUND[i], 0, 20 + k)
}

/** The place under a point; a column's free space has the `idx` after its last card. */
export function placeAt({ cols }: Piles<PileCard>, x: number, y: number): Place | undefined {
  const upper = [...CELLS, ...FOUND].find(place => inside({ ...spot(place), ...CARD }, x, y))
  if (upper) return upper
  const i = COLS.map(spot).findIndex(at => x >= at.x && x <= at.x + CARD.w)
  if (i < 0) return undefined
  const idx = cols[i].map(card => y >= card.ty && y <= card.ty + CARD.h).lastIndexOf(true)
  if (idx >= 0) return { t: 'col', i, idx }
  return y >= TOP - 10 && y < BOTTOM ? { t: 'col', i, idx: cols[i].length } : undefined
}

/** The nearest of the allowed places, for a card let go at (x, y); none when all are too far off. */
export function nearest({ cols }: Piles<PileCard>, { x, y }: PileCard, allowed: (to: Place) => boolean) {
  let found: Place | undefined
  let least = Infinity
  for (const place of [...COLS, ...CELLS, ...FOUND]) {
    const at = spot(place)
    const dx = Math.abs(x - at.x)
    const dy = Math.abs(y - (place.t === 'col' ? (cols[place.i].at(-1)?.ty ?? at.y) : at.y))
    const way = Math.hypot(dx, dy)
    if (dx < CARD.w && dy < 1.1 * CARD.h && way < least && allowed(place)) {
      found = place
      least = way
    }
  }
  return found
}
