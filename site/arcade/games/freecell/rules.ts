/** FreeCell itself: deals, moves and their worth. */
import { type Card, isRed } from '../../kit/cards/deck'

/** Every column from its first card to its top; foundation i takes suit i. */
export type Piles<C extends Card = Card> = { cols: C[][]; cells: (C | undefined)[]; found: C[][] }
/** `idx`: in a column, the first card taken from it. */
export type Place = { t: 'col' | 'cell' | 'found'; i: number; idx?: number }
type Move = { from: Place; to: Place; value: number }

const RANDOM_RANGE = 2 ** 31
/** The deals of the first million that nobody can solve. */
const UNSOLVABLE = [11982, 146692, 186216, 455889, 495505, 512118, 517776, 781948]

export const same = (a: Place, b: Place) => a.t === b.t && a.i === b.i && a.idx === b.idx

/** The columns of a numbered deal: the numbering that FreeCell players share. */
export function dealNumbered(n: number): Card[][] {
  let seed = n % RANDOM_RANGE
  const deck = [...Array(52).keys()]
  const cols: Card[][] = Array.from({ length: 8 }, () => [])
  for (let i = 0; i < 52; i++) {
    seed = (seed * 214013 + 2531011) % RANDOM_RANGE
    const j = (seed >> 16) % deck.length
    const c = deck[j]
    deck[j] = deck[deck.length - 1]
    deck.pop()
    cols[i % 8].push({ r: (c >> 2) + 1, s: 3 - (c % 4) })
  }
  return cols
}

/** A deal number up to `max` that can be solved. */
export function randomDeal(randInt: (a: number, b: number) => number, max: number): number {
  let n: number
  do n = randInt(1, max)
  while (UNSOLVABLE.includes(n))
  return n
}

/** May `b` lie on `a`? */
export const stacks = (a: Card, b: Card) => isRed(a.s) !== isRed(b.s) && a.r === b.r + 1

/** The cards that can be picked up here, the lowest first: a cell's card, or a run from `idx` to the top. */
export function cardsAt<C extends Card>({ cols, cells }: Piles<C>, { t, i, idx }: Place): C[] {
  if (t === 'found') return []
  if (t === 'cell') return cells[i] ? [cells[i]] : []
  const run = cols[i].slice(idx)
  return run.every((card, k) => k === 0 || stacks(run[k - 1], card)) ? run : []
}

/** How many cards can move at once: one more than there are free cells, doubled by every other empty column. */
export function maxMove({ cols, cells }: Piles, toEmpty = false): number {
  const free = cells.filter(card => !card).length
  const empty = cols.filter(col => !col.length).length - (toEmpty ? 1 : 0)
  return (1 + free) * 2 ** Math.max(0, empty)
}

export function legal(piles: Piles, from: Place, to: Place): boolean {
  const cards = cardsAt(piles, from)
  const [card] = cards
  if (!card) return false
  if (to.t === 'found') return cards.length === 1 && card.s === to.i && card.r === piles.found[to.i].length + 1
  if (to.t === 'cell') return cards.length === 1 && from.t === 'col' && !piles.cells[to.i]
  if (from.t === 'col' && from.i === to.i) return false
  const top = piles.cols[to.i].at(-1)
  return (!top || stacks(top, card)) && cards.length <= maxMove(piles, !top)
}

/** Makes a legal move; gives back the cards that moved. */
export function moveCards<C extends Card>(piles: Piles<C>, from: Place, to: Place): C[] {
  const cards = cardsAt(piles, from)
  if (from.t === 'col') piles.cols[from.i].length -= cards.length
  else piles.cells[from.i] = undefined
  if (to.t === 'cell') piles.cells[to.i] = cards[0]
  else piles[to.t === 'col' ? 'cols' : 'found'][to.i].push(...cards)
  return cards
}

/** Every card is home. */
export const solved = ({ found }: Piles) => found.every(pile => pile.length === 13)

/** No card lies on a lower one: the rest can go home card by card. */
export const inOrder = ({ cols }: Piles) => cols.every(col => col.every((card, k) => k === 0 || card.r <= col[k - 1].r))

/** Are all cards that could lie on this one home already? Aces and twos may always go. */
function safeHome({ found }: Piles, { r, s }: Card): boolean {
  return r <= 2 || found.every((pile, i) => isRed(i) === isRed(s) || pile.length >= r - 1)
}

/** A card that can go home now: `any`, or only one that no other card may still need. */
export function findHome(piles: Piles, any: boolean): { from: Place; to: Place } | undefined {
  const sources: Place[] = [
    ...piles.cells.map((_, i): Place => ({ t: 'cell', i })),
    ...piles.cols.map((col, i): Place => ({ t: 'col', i, idx: Math.max(0, col.length - 1) })),
  ]
  for (const from of sources) {
    const [card] = cardsAt(piles, from)
    if (!card || (!any && !safeHome(piles, card))) continue
    const to: Place = { t: 'found', i: card.s }
    if (legal(piles, from, to)) return { from, to }
  }
  return undefined
}

/** Every move worth naming, the best first. */
export function allMoves(piles: Piles): Move[] {
  const { cols, cells } = piles
  const moves: Move[] = []
  const sources: Place[] = cells.flatMap((card, i) => (card ? [{ t: 'cell', i }] : []))
  for (const [i, col] of cols.entries()) {
    for (let idx = col.length - 1; idx >= 0 && cardsAt(piles, { t: 'col', i, idx }).length; idx--) {
      sources.push({ t: 'col', i, idx })
    }
  }
  for (const from of sources) {
    const cards = cardsAt(piles, from)
    const single = cards.length === 1
    const below = from.idx ? cols[from.i][from.idx - 1] : undefined
    /** The cards already lie where they belong; moving them gains nothing by itself. */
    const natural = !!below && stacks(below, cards[0])
    const home: Place = { t: 'found', i: cards[0].s }
    if (single && legal(piles, from, home)) moves.push({ from, to: home, value: 100 - cards[0].r })

    for (const [i, col] of cols.entries()) {
      const to: Place = { t: 'col', i }
      const empty = !col.length
      if ((empty && from.idx === 0) || !legal(piles, from, to)) continue
      let value = from.t === 'cell' ? (empty ? 6 : 40) : empty ? 3 : 20
      if (natural) value = empty ? -1 : 0
      else if (from.idx === 0) value += 10
      else if (from.idx) value += 8 + Math.min(12, cards.length)
      moves.push({ from, to, value })
    }
    const i = cells.indexOf(undefined)
    if (single && from.t === 'col' && i >= 0) moves.push({ from, to: { t: 'cell', i }, value: natural ? -5 : 1 })
  }
  return moves.sort((a, b) => b.value - a.value)
}

/** Where a double tap sends the cards: home, else onto a column, else into a cell. */
export function bestFor(piles: Piles, from: Place): Place | undefined {
  const moves = allMoves(piles).filter(move => same(move.from, from))
  const best = (t: Place['t']) => moves.find(({ to }) => to.t === t)?.to
  return best('found') ?? best('col') ?? best('cell')
}
