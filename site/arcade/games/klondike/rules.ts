/** Klondike itself: piles, moves, points and the search for a move. Every pile runs from its bottom card to its top. */
import { type Card, type FaceCard, isRed } from '../../kit/cards/deck'

/** What undo brings back. */
type Position<C> = { stock: C[]; waste: C[]; found: C[][]; tab: C[][]; score: number; moves: number }

export type Game<C extends FaceCard = FaceCard> = Position<C> & {
  /** Cards drawn at a time: one or three. */
  draws: number
  /** `down`: the face-down cards of each column; in the other piles the pile says how its cards lie. */
  history: (Position<C> & { down: number[] })[]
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
  return { draws, stock, waste: [], found: [[], [], [], []], tab, score: 0, moves: 0, history: [] }
}

/** The cards that move when this place is grabbed. */
export function cardsAt<C extends FaceCard>(game: Game<C>, { type, i, idx }: Place): C[] {
  if (type === 'tab') return idx === undefined || !game.tab[i][idx]?.up ? [] : game.tab[i].slice(idx)
  return type === 'stock' ? [] : (type === 'waste' ? game.waste : game.found[i]).slice(-1)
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

export function legalDest(game: Game, from: Place, to: Place): boolean {
  const cards = cardsAt(game, from)
  if (!cards.length) return false
  if (to.type === 'found') return cards.length === 1 && from.type !== 'found' && canFound(game, cards[0], to.i)
  return to.type === 'tab' && !(from.type === 'tab' && from.i === to.i) && canTab(game, cards[0], to.i)
}

function score(game: Game, points: number) {
  game.score = Math.max(0, game.score + points)
}

function remember<C extends FaceCard>(game: Game<C>) {
  const { stock, waste, found, tab, score, moves } = game
  const copy = (piles: C[][]) => piles.map(cards => [...cards])
  const down = tab.map(column => column.filter(card => !card.up).length)
  game.history.push({ stock: [...stock], waste: [...waste], found: copy(found), tab: copy(tab), score, moves, down })
  if (game.history.length > HISTORY) game.history.shift()
}

export function undo(game: Game): boolean {
  const last = game.history.pop()
  if (!last) return false
  const { down, ...position } = last
  Object.assign(game, position)
  for (const card of game.stock) card.up = false
  for (const card of [...game.waste, ...game.found.flat()]) card.up = true
  for (const [i, column] of game.tab.entries()) for (const [k, card] of column.entries()) card.up = k >= down[i]
  return true
}

/** Makes a legal move; gives back the column card that it turned up, if any. */
export function moveCards<C extends FaceCard>(game: Game<C>, from: Place, to: Place): C | undefined {
  remember(game)
  const cards = cardsAt(game, from)
  const source = from.type === 'waste' ? game.waste : game[from.type as 'found' | 'tab'][from.i]
  source.length -= cards.length
  game[to.type as 'found' | 'tab'][to.i].push(...cards)
  game.moves++
  if (to.type === 'found') score(game, POINTS.home)
  else if (from.type === 'waste') score(game, POINTS.fromWaste)
  else if (from.type === 'found') score(game, POINTS.backDown)

  const bared = from.type === 'tab' ? source.at(-1) : undefined
  if (!bared || bared.up) return undefined
  bared.up = true
  score(game, POINTS.turned)
  return bared
}

/** Draws onto the waste, or turns the waste over for a new pass. The drawn cards; nothing when both piles are empty. */
export function drawStock<C extends FaceCard>(game: Game<C>): C[] | undefined {
  if (!game.stock.length && !game.waste.length) return undefined
  remember(game)
  game.moves++
  const drawn = game.stock.splice(-game.draws).reverse()
  for (const card of drawn) card.up = true
  if (drawn.length) game.waste.push(...drawn)
  else {
    game.stock = game.waste.reverse()
    game.waste = []
    for (const card of game.stock) card.up = false
    if (game.draws === 1) score(game, POINTS.newPass)
  }
  return drawn
}

export const solved = ({ found }: Game) => found.every(cards => cards.length === 13)

/** Nothing is hidden any more: the cards can all go home one after the other. */
export const allOpen = ({ stock, waste, tab }: Game) =>
  !stock.length && !waste.length && tab.every(column => column.every(card => card.up))

const homeFor = (game: Game, card: Card) => FOUND.find(({ i }) => canFound(game, card, i))
const top = ({ tab }: Game, i: number): Place => ({ type: 'tab', i, idx: tab[i].length - 1 })

/** The first move that gets the game on. Cards moved to and fro don't count, nor do cards taken back from a foundation. */
export function findMove(game: Game): Move | undefined {
  const tops = [...COLUMNS.map(i => top(game, i)), WASTE]
  for (const from of tops) {
    const [card] = cardsAt(game, from)
    const to = card && homeFor(game, card)
    if (to) return { from, to }
  }
  for (const [i, column] of game.tab.entries()) {
    const open = column.findIndex(card => card.up)
    for (let idx = open; idx >= 0 && idx < column.length; idx++) {
      const gains = idx > open ? homeFor(game, column[idx - 1]) : open > 0 || column[0].r !== 13
      const from: Place = { type: 'tab', i, idx }
      const to = gains && TAB.find(place => legalDest(game, from, place))
      if (to) return { from, to }
    }
  }
  const to = TAB.find(place => legalDest(game, WASTE, place))
  if (to) return { from: WASTE, to }
  const useful = comingUp(game).some(card => homeFor(game, card) || COLUMNS.some(i => canTab(game, card, i)))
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
export function smartDest(game: Game, from: Place): Place | undefined {
  const whole = from.type === 'tab' && from.idx === 0
  const empty = TAB.filter(({ i }) => !game.tab[i].length)
  const columns = TAB.filter(({ i }) => game.tab[i].length)
  return [...FOUND, ...columns, ...(whole ? [] : empty)].find(to => legalDest(game, from, to))
}

/** The lowest card that can go home now. */
export function homeMove(game: Game): Move | undefined {
  let best: Move | undefined
  let least = Infinity
  for (const from of [...COLUMNS.map(i => top(game, i)), WASTE]) {
    const [card] = cardsAt(game, from)
    const to = card && card.r < least && homeFor(game, card)
    if (!to) continue
    best = { from, to }
    least = card.r
  }
  return best
}

/** What a quick win adds. */
export const timeBonus = (seconds: number) => Math.max(0, Math.round(700 - 2 * seconds))
