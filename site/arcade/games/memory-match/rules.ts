import type { Helpers } from '../../contract'

/** The boards, by columns and rows. */
export const MODES = [
  { name: 'Easy', cols: 4, rows: 3 },
  { name: 'Medium', cols: 5, rows: 4 },
  { name: 'Hard', cols: 6, rows: 5 },
  { name: 'Expert', cols: 8, rows: 5 },
]
export const FACES = [...'🦊🐙🌵🍉🚀🎈🦉🍄⚓🌙🐢🎲🍒🐝🦋🍩🎸🌈🐳🍋🪐🎃🦄🌻']
/** Moves that a peek costs. */
export const PEEK_COST = 2
const LUCKY = 50

/** Seconds for which two different cards lie open, and for which a peek shows all. */
const MISS_TIME = 0.85
const PEEK_TIME = 1.3

export type Card = {
  /** Place on the board, row by row. */
  i: number
  /** Index of its face. */
  face: number
  up: boolean
  done: boolean
  /** Has lain open in a finished move. */
  seen: boolean
  /** Its flight to the board: below 0 it waits, at 1 it has landed. */
  deal: number
}

export type Game = {
  mode: number
  total: number
  cards: Card[]
  /** The cards of the current move. */
  open: Card[]
  moves: number
  pairs: number
  time: number
  /** Seconds left until different cards turn back, and until a peek is over. */
  wait: number
  peekT: number
  peekUsed: boolean
  streak: number
  bestStreak: number
  lucky: number
}

export type Pair = readonly [Card, Card]
export type Event =
  | { kind: 'turn' }
  | { kind: 'match'; pair: Pair; points: number; lucky: boolean }
  | { kind: 'miss'; pair: Pair }
  | { kind: 'back'; streakLost: number }

export const pairsOf = (mode: number) => (MODES[mode].cols * MODES[mode].rows) / 2

export function newGame(mode: number, { shuffle }: Pick<Helpers, 'shuffle'>): Game {
  const total = pairsOf(mode)
  const faces = shuffle(FACES.map((_, f) => f)).slice(0, total)
  const delay = total > 15 ? 0.0245 : 0.035
  return {
    mode,
    total,
    cards: shuffle([...faces, ...faces]).map((face, i) => ({
      i,
      face,
      up: false,
      done: false,
      seen: false,
      deal: -delay * i,
    })),
    open: [],
    moves: 0,
    pairs: 0,
    time: 0,
    wait: 0,
    peekT: 0,
    peekUsed: false,
    streak: 0,
    bestStreak: 0,
    lucky: 0,
  }
}

/** Ends the move: equal cards stay, others turn back. */
function resolve(game: Game): Event {
  const [a, b] = game.open
  const fresh = !b.seen
  a.seen = b.seen = true
  game.open = []
  if (a.face !== b.face) {
    const streakLost = game.streak
    a.up = b.up = false
    game.streak = 0
    return { kind: 'back', streakLost }
  }
  a.done = b.done = true
  game.pairs++
  game.streak++
  game.bestStreak = Math.max(game.bestStreak, game.streak)
  if (fresh) game.lucky++
  return { kind: 'match', pair: [a, b], points: 100 * game.streak + (fresh ? LUCKY : 0), lucky: fresh }
}

/** Ends a move whose two cards still lie open. */
const settle = (game: Game): Event[] => (game.open.length === 2 ? [resolve(game)] : [])

/** Turns a card face up. Nothing happens when that isn't allowed now. */
export function flip(game: Game, card: Card | undefined): Event[] {
  if (!card || card.up || card.done || card.deal < 1 || game.peekT > 0) return []
  const events = settle(game)
  card.up = true
  game.open.push(card)
  events.push({ kind: 'turn' })
  const [a, b] = game.open
  if (!b) return events
  game.moves++
  if (a.face === b.face) return [...events, resolve(game)]
  game.wait = MISS_TIME
  return [...events, { kind: 'miss', pair: [a, b] }]
}

/** Shows all cards for a moment, once a board; undefined when that isn't allowed now. */
export function peek(game: Game): Event[] | undefined {
  if (game.peekUsed || game.pairs === game.total) return undefined
  const events = settle(game)
  for (const card of game.open) card.up = false
  game.open = []
  game.peekUsed = true
  game.peekT = PEEK_TIME
  game.moves += PEEK_COST
  game.streak = 0
  return events
}

export function step(game: Game, dt: number): Event[] {
  if (game.pairs < game.total && game.cards.every(({ deal }) => deal >= 1)) game.time += dt
  for (const card of game.cards) card.deal = Math.min(1, card.deal + 3.2 * dt)
  game.peekT = Math.max(0, game.peekT - dt)
  game.wait = Math.max(0, game.wait - dt)
  return game.wait > 0 ? [] : settle(game)
}

export function starsFor(moves: number, total: number): number {
  return moves <= Math.ceil(1.45 * total) ? 3 : moves <= 2 * total ? 2 : 1
}

/** What a cleared board adds to the points of its matches. */
export function bonus({ total, time, moves }: Game): number {
  return Math.max(0, Math.round(100 * total - 5 * time)) + 200 * starsFor(moves, total)
}

/** The best that a board was ever cleared with, maybe in several attempts; 0 for none. */
export type Best = { moves: number; time: number; stars: number }

/** The record with this board in it. */
export function improve(old: Best | undefined, { moves, time, total }: Game): Best {
  const now = { moves, time: Math.floor(time), stars: starsFor(moves, total) }
  if (!old) return now
  const fewer = (a: number, b: number) => (a ? Math.min(a, b) : b)
  return {
    moves: fewer(old.moves, now.moves),
    time: fewer(old.time, now.time),
    stars: Math.max(old.stars, now.stars),
  }
}
