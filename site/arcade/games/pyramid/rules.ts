/** Pyramid itself: what may go, what it earns, and the search for a way to clear the rest. */
import type { Card } from '../../kit/cards/deck'

export type Game<C extends Card = Card> = {
  /** The 28 slots, row by row from the apex. */
  pyr: (C | undefined)[]
  stock: C[]
  waste: C[]
  /** The removed cards. */
  disc: C[]
  /** How often the waste may still be turned over. */
  left: number
  pts: number
}

/** A slot's number, or one of the piles. */
export type Place = number | 'stock' | 'waste' | 'disc'

const TOTAL = 13
export const KING = 13
const ROWS = 7
/** Row and position of every slot. */
export const SLOTS = Array.from({ length: ROWS }, (_, row) =>
  Array.from({ length: row + 1 }, (_, k) => ({ row, k })),
).flat()
const BASE = 21
const CARD_POINTS = 10
/** Even a king from the waste earns this. */
const LEAST_POINTS = 5
/** Positions the solver looks at before it gives up. */
const MOST_POSITIONS = 20_000

export function newGame<C extends Card>(deck: readonly C[], redeals: number): Game<C> {
  return { pyr: deck.slice(0, 28), stock: deck.slice(28), waste: [], disc: [], left: redeals, pts: 0 }
}

export const remaining = ({ pyr }: Game) => pyr.filter(card => card).length

/** The two slots that lie on a slot above the base. */
const over = (i: number) => [i + SLOTS[i].row + 1, i + SLOTS[i].row + 2]
const covered = ({ pyr }: Game, i: number) => i < BASE && over(i).some(j => pyr[j])

/** The card that can be taken here. */
export function cardAt<C extends Card>(game: Game<C>, place: Place): C | undefined {
  if (place === 'waste') return game.waste.at(-1)
  return typeof place === 'number' && !covered(game, place) ? game.pyr[place] : undefined
}

/** Every place with a card that can be taken. */
export const available = (game: Game): Place[] =>
  [...SLOTS.keys(), 'waste' as const].filter(place => cardAt(game, place))

export function canRemove(game: Game, places: readonly Place[]): boolean {
  const ranks = places.map(place => cardAt(game, place)?.r ?? Number.NaN)
  return new Set(places).size === places.length && ranks.reduce((sum, r) => sum + r, 0) === TOTAL
}

/** Cards of the pyramid first, and of those the ones nearest its apex. */
const worth = (places: readonly Place[]) =>
  places.reduce<number>((sum, place) => sum + (typeof place === 'number' ? 16 - SLOTS[place].row : 0), 0)

/** Every removal, the best first. */
export function pairs(game: Game): Place[][] {
  const places = available(game)
  const all = [...places.map(a => [a]), ...places.flatMap((a, i) => places.slice(i + 1).map(b => [a, b]))]
  return all.filter(removal => canRemove(game, removal)).sort((a, b) => worth(b) - worth(a))
}

/** Takes away cards that total 13. The points earned, and the rows that this has emptied with their share of them. */
export function remove(
  game: Game,
  places: readonly Place[],
): { points: number; rows: { row: number; bonus: number }[] } {
  for (const place of places) {
    game.disc.push(cardAt(game, place)!)
    if (typeof place === 'number') game.pyr[place] = undefined
    else game.waste.pop()
  }
  const slots = places.filter(place => typeof place === 'number')
  const rows = [...new Set(slots.map(i => SLOTS[i].row))]
    .filter(row => SLOTS.every((slot, i) => slot.row !== row || !game.pyr[i]))
    .map(row => ({ row, bonus: 25 * (ROWS - row) }))
  const points = rows.reduce((sum, { bonus }) => sum + bonus, Math.max(LEAST_POINTS, CARD_POINTS * slots.length))
  game.pts += points
  return { points, rows }
}

export const canDraw = ({ stock, waste, left }: Game) => stock.length > 0 || (waste.length > 0 && left > 0)

/** Draws a card, or turns the waste over to be drawn again in the same order. */
export function drawCard(game: Game) {
  const card = game.stock.pop()
  if (card) {
    game.waste.push(card)
    return
  }
  game.left--
  game.stock = game.waste.reverse()
  game.waste = []
}

export const winBonus = ({ left, stock }: Game) => 250 + 75 * left + 5 * stock.length

/** A way to clear the pyramid without stock and waste, as the slots to remove in each step. */
export function solvePyramid({ pyr }: Game): number[][] | undefined {
  /** Positions already searched, each as a bit mask of the empty slots. */
  const seen = new Set<number>()
  const bit = pyr.map((_, i) => 2 ** i)
  const above = pyr.map((_, i) => (i < BASE ? over(i).reduce((bits, j) => bits | bit[j], 0) : 0))
  const cleared = bit.reduce((all, b) => all | b)
  let positions = 0

  function search(empty: number): number[][] | undefined {
    if (empty === cleared) return []
    if (++positions > MOST_POSITIONS || seen.has(empty)) return undefined
    seen.add(empty)
    const free = pyr.flatMap((_, i) => (!(empty & bit[i]) && (empty & above[i]) === above[i] ? [i] : []))
    const kings = free.filter(i => pyr[i]!.r === KING).map(i => [i])
    const couples = free.flatMap((a, k) =>
      free.slice(k + 1).flatMap(b => (pyr[a]!.r + pyr[b]!.r === TOTAL ? [[a, b]] : [])),
    )
    for (const step of [...kings, ...couples]) {
      const rest = search(step.reduce((bits, i) => bits | bit[i], empty))
      if (rest) return [step, ...rest]
    }
    return undefined
  }
  return search(pyr.reduce((bits, card, i) => (card ? bits : bits | bit[i]), 0))
}
