/** Klondike itself: piles, moves, points and the search for a move. Every pile runs from its bottom card to its top. */
import { type Card, type FaceCard, isRed } from '../../kit/cards/deck'

/** What undo brings back. */
type Position<C> = { stock: C[]; waste: C[]; found: C[][]; tab: C[][]; score: number; moves: number }

export type Game<C extends FaceCard = FaceCard> = Position<C> & {
  /** Cards drawn at a time: one or three. */
  draws: number
  /** `down`: the face-down cards of each column; in the other piles the pile says how its cards lie. */
  hist: (Position<C> & { down: number[] })[]
}

/** `i` counts the foundations or columns; `idx` is the first card taken from a column. */
export type Place = { type: 'stock' | 'waste' | 'found' | 'tab'; i: number; idx?: number }
/** Drawing is a move from the stock to the waste. */
export type Move = { from: Place; to: Place }

const HISTORY = 300
const COLUMNS = [0, 1, 2, 3, 4, 5, 6]
const POINTS = { home: 10, fromWaste: 5, backDown: -15, turned: 5, newPass: -20 }

const pile = (type: Place['type'], i = 0): Place => ({ type, i })
export const STOCK = pile('stock')
export const WASTE = pile('waste')
export const FOUND = [0, 1, 2, 3].map(i => pile('found', i))
export const TAB = COLUMNS.map(i => pile('tab', i))

/** Deals a shuffled deck whose cards lie face down. */
export function newGame<C extends FaceCard>(deck: readonly C[], draws: number): Game<C> {
  const stock = [...deck]
  const tab = COLUMNS.map(i => Array.from({ length: i + 1 }, () => stock.pop()!))
  for (const column of tab) column.at(-1)!.up = true
  return { draws, stock, waste: [], found: [[], [], [], []], tab, score: 0, moves: 0, hist: [] }
}

/** The cards that move when this place is grabbed. */
export function cardsAt<C extends FaceCard>(g: Game<C>, { type, i, idx }: Place): C[] {
  if (type === 'tab') return idx === undefined || !g.tab[i][idx]?.up ? [] : g.tab[i].slice(idx)
  return type === 'stock' ? [] : (type === 'waste' ? g.waste : g.found[i]).slice(-1)
}

function canTab({ tab }: Game, { r, s }: Card, i: number): boolean {
  const top = tab[i].at(-1)
  return top ? top.up && isRed(top.s) !== isRed(s) && top.r === r + 1 : r === 13
}

/** An ace may open any empty foundation. */
function canFound({ found }: Game, { r, s }: Card, i: number): boolean {
  const top = found[i].at(-1)
  return top ? top.s === s && top.r === r - 1 : r === 1
}

export function legalDest(g: Game, from: Place, to: Place): boolean {
  const cards = cardsAt(g, from)
  if (!cards.length) return false
  if (to.type === 'found') return cards.length === 1 && from.type !== 'found' && canFound(g, cards[0], to.i)
  return to.type === 'tab' && !(from.type === 'tab' && from.i === to.i) && canTab(g, cards[0], to.i)
}

function score(g: Game, points: number) {
  g.score = Math.max(0, g.score + points)
}

function remember<C extends FaceCard>(g: Game<C>) {
  const { stock, waste, found, tab, score, moves } = g
  const copy = (piles: C[][]) => piles.map(cards => [...cards])
  const down = tab.map(column => column.filter(card => !card.up).length)
  g.hist.push({ stock: [...stock], waste: [...waste], found: copy(found), tab: copy(tab), score, moves, down })
  if (g.hist.length > HISTORY) g.hist.shift()
}

export function undo(g: Game): boolean {
  const last = g.hist.pop()
  if (!last) return false
  const { down, ...position } = last
  Object.assign(g, position)
  for (const card of g.stock) card.up = false
  for (const card of [...g.waste, ...g.found.flat()]) card.up = true
  for (const [i, column] of g.tab.entries()) for (const [k, card] of column.entries()) card.up = k >= down[i]
  return true
}

/** Makes a legal move; gives back the column card that it turned up, if any. */
export function moveCards<C extends FaceCard>(g: Game<C>, from: Place, to: Place): C | undefined {
  remember(g)
  const cards = cardsAt(g, from)
  const source = from.type === 'waste' ? g.waste : g[from.type as 'found' | 'tab'][from.i]
  source.length -= cards.length
  g[to.type as 'found' | 'tab'][to.i].push(...cards)
  g.moves++
  if (to.type === 'found') score(g, POINTS.home)
  else if (from.type === 'waste') score(g, POINTS.fromWaste)
  else if (from.type === 'found') score(g, POINTS.backDown)

  const bared = from.type === 'tab' ? source.at(-1) : undefined
  if (!bared || bared.up) return undefined
  bared.up = true
  score(g, POINTS.turned)
  return bared
}

/** Draws onto the waste, or turns the waste over for a new pass. The drawn cards; nothing when both piles are empty. */
export function drawStock<C extends FaceCard>(g: Game<C>): C[] | undefined {
  if (!g.stock.length && !g.waste.length) return undefined
  remember(g)
  g.moves++
  const drawn = g.stock.splice(-g.draws).reverse()
  for (const card of drawn) card.up = true
  if (drawn.length) g.waste.push(...drawn)
  else {
    g.stock = g.waste.reverse()
    g.waste = []
    for (const card of g.stock) card.up = false
    if (g.draws === 1) score(g, POINTS.newPass)
  }
  return drawn
}

export const solved = ({ found }: Game) => found.every(cards => cards.length === 13)

/** Nothing is hidden any more: the cards can all go home one after the other. */
export const allOpen = ({ stock, waste, tab }: Game) =>
  !stock.length && !waste.length && tab.every(column => column.every(card => card.up))

const homeFor = (g: Game, card: Card) => FOUND.find(({ i }) => canFound(g, card, i))
const top = ({ tab }: Game, i: number): Place => ({ type: 'tab', i, idx: tab[i].length - 1 })

/** The first move that gets the game on. Cards moved to and fro don't count, nor do cards taken back from a foundation. */
export function findMove(g: Game): Move | undefined {
  const tops = [...COLUMNS.map(i => top(g, i)), WASTE]
  for (const from of tops) {
    const [card] = cardsAt(g, from)
    const to = card && homeFor(g, card)
    if (to) return { from, to }
  }
  for (const [i, column] of g.tab.entries()) {
    const open = column.findIndex(card => card.up)
    for (let idx = open; idx >= 0 && idx < column.length; idx++) {
      const gains = idx > open ? homeFor(g, column[idx - 1]) : open > 0 || column[0].r !== 13
      const from: Place = { type: 'tab', i, idx }
      const to = gains && TAB.find(place => legalDest(g, from, place))
      if (to) return { from, to }
    }
  }
  const to = TAB.find(place => legalDest(g, WASTE, place))
  if (to) return { from: WASTE, to }
  const useful = comingUp(g).some(card => homeFor(g, card) || COLUMNS.some(i => canTab(g, card, i)))
  return useful ? { from: STOCK, to: WASTE } : undefined
}

/** The cards that drawing brings to the top of the waste, in this pass and the next: they differ when drawing three. */
function comingUp({ stock, waste, draws }: Game): Card[] {
  const thisPass = [...waste, ...[...stock].reverse()]
  const tops = (from: number) =>
    thisPass.filter((_, k) => k >= from && ((k - from) % draws === draws - 1 || k === thisPass.length - 1))
  return [...tops(waste.length), ...tops(0)]
}

/** Where a tap sends the cards: home, else onto a column, else into an empty one. */
export function smartDest(g: Game, from: Place): Place | undefined {
  const whole = from.type === 'tab' && from.idx === 0
  const empty = TAB.filter(({ i }) => !g.tab[i].length)
  const columns = TAB.filter(({ i }) => g.tab[i].length)
  return [...FOUND, ...columns, ...(whole ? [] : empty)].find(to => legalDest(g, from, to))
}

/** The lowest card that can go home now. */
export function homeMove(g: Game): Move | undefined {
  let best: Move | undefined
  let least = Infinity
  for (const from of [...COLUMNS.map(i => top(g, i)), WASTE]) {
    const [card] = cardsAt(g, from)
    const to = card && card.r < least && homeFor(g, card)
    if (!to) continue
    best = { from, to }
    least = card.r
  }
  return best
}

/** What a quick win adds. */
export const timeBonus = (seconds: number) => Math.max(0, Math.round(700 - 2 * seconds))
