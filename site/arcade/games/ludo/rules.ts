/**
 * Four seats race four tokens each round a track of 52 squares. A token's place is counted from its seat's own start
 * square: 0 to LAST on the track, then the five cells of the home column, then HOME.
 */

export const YARD = -1
export const LAST = 50
export const HOME = 56
/** The seat of the player; seats 0 to 2 are the computer's. */
export const HUMAN = 3
const SEATS = [0, 1, 2, 3]
const SQUARES = 52

/** The places of each seat's tokens. */
export type Tokens = readonly number[][]
/** Token `i` of the seat to move. */
export type Move = { i: number; from: number; to: number }
export type Captured = { seat: number; i: number; from: number }

export type Game = {
  tokens: Tokens
  turn: number
  /** The last roll, and how many sixes in a row the seat to move has rolled. */
  die: number
  sixes: number
  /** A third six in a row loses the turn. */
  limited: boolean
}

export const newGame = (limited: boolean): Game => ({
  tokens: SEATS.map(() => Array(4).fill(YARD)),
  turn: HUMAN,
  die: 1,
  sixes: 0,
  limited,
})

/** The track's square, counted from seat 0's start, that a place of 0 to LAST stands for. */
export const absOf = (seat: number, place: number) => (13 * seat + place) % SQUARES

/** Each start square, and the star eight squares past it. */
export const isSafe = (square: number) => square % 13 === 0 || square % 13 === 8

export function legal(tokens: Tokens, seat: number, roll: number): Move[] {
  return tokens[seat]
    .map((from, i) => ({ i, from, to: from === YARD ? 0 : from + roll }))
    .filter(({ from, to }) => (from === YARD ? roll === 6 : from < HOME && to <= HOME))
}

/** The rivals that a token of the seat would send home from that place: every one on the square, unless it is safe. */
export function victimsAt(tokens: Tokens, seat: number, place: number): Captured[] {
  const square = absOf(seat, place)
  if (place > LAST || isSafe(square)) return []
  return rivalsOnTrack(tokens, seat).filter(rival => absOf(rival.seat, rival.from) === square)
}

export function rivalsOnTrack(tokens: Tokens, seat: number): Captured[] {
  return SEATS.filter(rival => rival !== seat).flatMap(rival =>
    tokens[rival].map((from, i) => ({ seat: rival, i, from })).filter(({ from }) => from >= 0 && from <= LAST),
  )
}

/** The moves for the roll; undefined when it was a six too many and the turn is lost. */
export function rolled(game: Game, roll: number): Move[] | undefined {
  game.die = roll
  if (roll === 6) game.sixes++
  if (game.limited && game.sixes === 3) return undefined
  return legal(game.tokens, game.turn, roll)
}

/** Does this bring the last token of the seat to move home? */
const wins = ({ tokens, turn }: Game, { i, to }: Move) =>
  to === HOME && tokens[turn].every((place, other) => other === i || place === HOME)

/** `again`: the move earns another roll. */
type Landing = { captured: Captured[]; won: boolean; again: boolean }

export function land(game: Game, move: Move): Landing {
  const { tokens, turn, die } = game
  const { i, to } = move
  const captured = victimsAt(tokens, turn, to)
  tokens[turn][i] = to
  for (const victim of captured) tokens[victim.seat][victim.i] = YARD
  return {
    captured,
    won: wins(game, move),
    again: die === 6 || captured.length > 0 || to === HOME,
  }
}

/** Hands the die to the next seat, or back to the same one. */
export function passDie(game: Game, again: boolean) {
  if (!again) game.turn = (game.turn + 1) % SEATS.length
  if (!again || game.die !== 6) game.sixes = 0
}
