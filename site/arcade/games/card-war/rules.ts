/** The card game War. Sides: 0 the player, 1 the computer. */
import type { Card } from '../../kit/cards/deck'

export type War<C extends Card = Card> = {
  /** Each side's deck, the top card first. */
  decks: C[][]
  /** What was laid in this battle, in that order, and by whom. */
  table: { c: C; side: number }[]
  /** The card that fights for each side. */
  up: C[]
  battles: number
  wars: number
  /** Wars in this battle so far. */
  depth: number
}

/** Deals a shuffled deck, one card to each side in turn. */
export function newWar<C extends Card>(deck: readonly C[]): War<C> {
  const decks = [0, 1].map(side => deck.filter((_, i) => i % 2 === side))
  return { decks, table: [], up: [], battles: 0, wars: 0, depth: 0 }
}

function lay<C extends Card>({ decks, table }: War<C>, side: number): C {
  const c = decks[side].shift()!
  table.push({ c, side })
  return c
}

/** Both sides turn up their top card. */
export function flip(war: War) {
  war.up = [lay(war, 0), lay(war, 1)]
  war.battles++
}

/** The side that takes the table; "war" on a tie that both can fight out, "end" on one that nobody can. */
export function verdict({ up, decks }: War): number | 'war' | 'end' {
  if (up[0].r !== up[1].r) return up[0].r > up[1].r ? 0 : 1
  const [you, cpu] = decks.map(deck => deck.length)
  if (you && cpu) return 'war'
  return you || cpu ? (you ? 0 : 1) : 'end'
}

/** Each side lays up to `size` cards face down and a new one that fights; the last card always fights. */
export function goToWar<C extends Card>(war: War<C>, size: number): { down: C[]; tied: C; up: C }[] {
  war.wars++
  war.depth++
  return [0, 1].map(side => {
    const count = Math.min(size, war.decks[side].length - 1)
    const down = Array.from({ length: count }, () => lay(war, side))
    const tied = war.up[side]
    war.up[side] = lay(war, side)
    return { down, tied, up: war.up[side] }
  })
}

/** Points that the player gets for taking the table: one a captured card, two after a war. */
export function prize({ table }: War): number {
  const captured = table.filter(({ side }) => side === 1).length
  return table.length > 2 ? 2 * captured : captured
}

/** The table goes under the winner's deck, shuffled: a fixed order could go round for ever. */
export function collect<C extends Card>(war: War<C>, winner: number, shuffle: (cards: C[]) => C[]) {
  war.decks[winner].push(...shuffle(war.table.map(({ c }) => c)))
  clearTable(war)
}

/** Everybody takes back what they laid. */
export function takeBack(war: War) {
  for (const { c, side } of war.table) war.decks[side].push(c)
  clearTable(war)
}

function clearTable(war: War) {
  war.table = []
  war.up = []
  war.depth = 0
}
