/** Spider itself: ten columns, runs of one suit, and the worth of every move. */
import type { Card, FaceCard } from '../../kit/cards/deck'

export type Game<C extends FaceCard = FaceCard> = {
  /** Every column from its first card to its top. */
  cols: C[][]
  stock: C[]
  /** The cleared runs, ace first. */
  found: C[][]
  moves: number
}

/** `idx`: the first card of the run. */
export type Run = { i: number; idx: number }
type Move = Run & { to: number; value: number }

export const COLUMNS = 10
export const RUNS = 8
const RUN = 13
/** Cards dealt into the columns at the start. */
const DEALT = 54

/** Deals two shuffled decks whose cards lie face down. */
export function newGame<C extends FaceCard>(deck: readonly C[]): Game<C> {
  const cols: C[][] = Array.from({ length: COLUMNS }, (_, i) =>
    deck.slice(0, DEALT).filter((_, k) => k % COLUMNS === i),
  )
  for (const col of cols) turnTop(col)
  return { cols, stock: deck.slice(DEALT), found: [], moves: 0 }
}

function turnTop(col: FaceCard[]) {
  const top = col.at(-1)
  if (top) top.up = true
}

export const points = ({ moves, found }: Game) => Math.max(0, 500 - moves + 100 * found.length)

const follows = (a: FaceCard, b: FaceCard) => a.up && b.up && a.s === b.s && a.r === b.r + 1

/** The run that starts here; none when its cards can't move together. */
export function runAt<C extends FaceCard>({ cols }: Game<C>, { i, idx }: Run): C[] {
  const run = idx < 0 ? [] : cols[i].slice(idx)
  return run[0]?.up && run.every((card, k) => k === 0 || follows(run[k - 1], card)) ? run : []
}

/** A card may lie on any card one higher, whatever its suit. */
const takes = (top: FaceCard | undefined, card: Card) => !top || (top.up && top.r === card.r + 1)

export function canMove(game: Game, from: Run, to: number): boolean {
  const [card] = runAt(game, from)
  return !!card && from.i !== to && takes(game.cols[to].at(-1), card)
}

export function moveRun(game: Game, { i, idx }: Run, to: number) {
  game.cols[to].push(...game.cols[i].splice(idx))
  game.moves++
  turnTop(game.cols[i])
}

/** Every column must hold a card, unless there are too few cards left for that. */
export const canDeal = ({ cols, stock }: Game) =>
  stock.length > 0 && (cols.every(col => col.length) || cols.flat().length < COLUMNS)

/** Deals one card onto every column; gives them back. */
export function dealRow<C extends FaceCard>(game: Game<C>): C[] {
  const row = game.stock.splice(-COLUMNS).reverse()
  for (const [i, card] of row.entries()) {
    card.up = true
    game.cols[i].push(card)
  }
  game.moves++
  return row
}

/** The column's whole run from king to ace, if it ends in one. */
export function wholeRun<C extends FaceCard>(game: Game<C>, i: number): C[] | undefined {
  const run = runAt(game, { i, idx: game.cols[i].length - RUN })
  return run.length ? run : undefined
}

/** Takes the column's whole run off the table. */
export function clearRun(game: Game, i: number) {
  game.found.push(game.cols[i].splice(-RUN).reverse())
  turnTop(game.cols[i])
}

/** Every move worth naming, the best first. */
export function findMoves(game: Game): Move[] {
  const moves: Move[] = []
  for (const [i, col] of game.cols.entries()) {
    for (let idx = col.length - 1; runAt(game, { i, idx }).length; idx--) {
      for (let to = 0; to < COLUMNS; to++) {
        if (!canMove(game, { i, idx }, to)) continue
        const value = worth(game, { i, idx }, to)
        if (value !== undefined) moves.push({ i, idx, to, value })
      }
    }
  }
  return moves.sort((a, b) => b.value - a.value)
}

/** What the move is worth; undefined for one that only goes to and fro. */
function worth({ cols, stock }: Game, { i, idx }: Run, to: number): number | undefined {
  const card = cols[i][idx]
  const under = cols[i][idx - 1]
  const top = cols[to].at(-1)
  const bares = !!under && !under.up
  /** The run already lies on a card one higher. */
  const natural = !!under?.up && under.r === card.r + 1
  if (!top) {
    if (!under || (natural && !stock.length)) return undefined
    return (bares ? 14 : 1) - (natural ? 6 : 0)
  }
  const same = top.s === card.s
  if (natural && (under.s === card.s || !same)) return undefined
  return (same ? 30 + cols[i].length - idx : 8) + (bares ? 20 : 0) + (under ? 0 : 6)
}

/** Where a double tap sends a run. */
export function bestDest(game: Game, from: Run): number | undefined {
  const best = findMoves(game).find(({ i, idx }) => i === from.i && idx === from.idx)
  const open = [...game.cols.keys()].filter(to => canMove(game, from, to))
  return best?.to ?? open.find(to => game.cols[to].length) ?? open[0]
}

/** A move that joins two runs of one suit. */
export const findJoin = (game: Game) =>
  findMoves(game).find(({ i, idx, to }) => game.cols[to].at(-1)?.s === game.cols[i][idx].s)

/** Nothing is hidden any more. */
export const allOpen = ({ cols, stock }: Game) => !stock.length && cols.every(col => col.every(card => card.up))
