/** The computer players and what they remember. `level`: 0 easy, 1 normal, 2 hard. */
import type { Helpers } from '../../contract'
import { type Game, targets } from './rules'

type Chance = Pick<Helpers, 'rand' | 'randInt'>

/** Player q is believed to hold rank r since question number `asked`. */
type Note = { q: number; r: number; asked: number }
/** Each player's notes, the latest last. */
export type Memory = Note[][]

/** How likely a question is noted, and for how many rounds of questions. */
const MEM = [
  { keep: 0.3, life: 2 },
  { keep: 0.75, life: 7 },
  { keep: 1, life: 999 },
]

/** Everybody has heard the game's last question. */
export function remember(mem: Memory, { last, asked }: Game, level: number, { rand }: Chance) {
  if (!last) return
  const { p: q, r } = last
  for (const [p, notes] of mem.entries()) {
    if (p === q || rand(0, 1) >= MEM[level].keep) continue
    mem[p] = [...notes.filter(note => note.q !== q || note.r !== r), { q, r, asked }]
  }
}

/** Player q no longer holds rank r; without q, nobody does. */
export function forget(mem: Memory, r: number, q?: number) {
  for (const [p, notes] of mem.entries()) {
    mem[p] = notes.filter(note => note.r !== r || (q !== undefined && note.q !== q))
  }
}

/** Whom to ask, and for which rank. Somebody must hold cards. */
export function aiChoose(game: Game, mem: Memory, p: number, level: number, chance: Chance): { q: number; r: number } {
  const pick = <T>(list: readonly T[]) => list[chance.randInt(0, list.length - 1)]
  const { hands, asked, last } = game
  const others = targets(game, p)
  const held = (r: number) => hands[p].filter(card => card.r === r).length

  mem[p] = mem[p].filter(note => asked - note.asked <= MEM[level].life * hands.length)
  const known = mem[p].filter(({ q, r }) => others.includes(q) && held(r)).at(-1)
  if (known && (level || chance.rand(0, 1) < 0.6)) return { q: known.q, r: known.r }

  const ranks = [...new Set(hands[p].map(({ r }) => r))]
  const most = Math.max(...ranks.map(held))
  const r = pick(level ? ranks.filter(rank => held(rank) === most) : ranks)
  if (level < 2) return { q: pick(others), r }

  const fresh = others.filter(q => last?.p !== p || last.r !== r || last.q !== q)
  const size = (q: number) => hands[q].length
  return { q: (fresh.length ? fresh : others).reduce((best, q) => (size(q) > size(best) ? q : best)), r }
}
