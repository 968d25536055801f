/** A race over the squares 1 to 100. The die alone decides it. */

export const GOAL = 100
/** A third six in a row earns no other roll. */
const EXTRA_ROLLS = 2

/** Ladders lead from foot to top, snakes from head to tail. */
export type Board = {
  name: string
  ladders: Readonly<Record<number, number>>
  snakes: Readonly<Record<number, number>>
}

export const BOARDS: readonly Board[] = [
  {
    name: 'Gentle',
    ladders: { 2: 38, 7: 14, 8: 31, 15: 26, 21: 42, 28: 84, 36: 44, 51: 67, 71: 91, 78: 98, 87: 94 },
    snakes: { 16: 6, 46: 25, 49: 11, 62: 19, 64: 60, 74: 53, 89: 68, 92: 88, 95: 75, 99: 80 },
  },
  {
    name: 'Classic',
    ladders: { 4: 25, 13: 46, 33: 49, 42: 63, 50: 69, 62: 81, 74: 92 },
    snakes: { 27: 5, 40: 3, 43: 18, 54: 31, 66: 45, 76: 58, 89: 53, 99: 41 },
  },
  {
    name: 'Wild',
    ladders: { 6: 27, 19: 58, 35: 65, 52: 88, 69: 93 },
    snakes: { 24: 2, 31: 9, 47: 16, 56: 37, 63: 22, 72: 51, 81: 44, 87: 57, 94: 70, 98: 61 },
  },
]

/** What happens to a roll that leads past the goal: lost, walked back, or good enough. */
export const FINISH = ['Exact', 'Bounce', 'Any']
const EXACT = 0
const BOUNCE = 1

/** `board` and `finish` are places in BOARDS and FINISH. */
export type Settings = { players: number; board: number; finish: number }
type Player = { pos: number; ladders: number; snakes: number }
export type Race = {
  players: Player[]
  turn: number
  die: number
  /** Extra rolls in a row that the player to move was given. */
  sixes: number
  /** Rolls of the human. */
  turns: number
}

/** One square on or, after a bounce, back; up a ladder; down a snake. */
export type Move = { kind: 'hop' | 'climb' | 'slide'; from: number; to: number }

export const newRace = (players: number): Race => ({
  players: Array.from({ length: players }, () => ({ pos: 0, ladders: 0, snakes: 0 })),
  turn: 0,
  die: 1,
  sixes: 0,
  turns: 0,
})

/** The way of a roll; empty when it can't be moved. */
export function movesOf(pos: number, roll: number, { board, finish }: Settings): Move[] {
  const excess = Math.max(0, pos + roll - GOAL)
  if (excess && finish === EXACT) return []
  const moves: Move[] = []
  const hop = (from: number, way: number) => moves.push({ kind: 'hop', from, to: from + way })
  for (let at = pos; at < pos + roll - excess; at++) hop(at, 1)
  if (finish === BOUNCE) for (let at = GOAL; at > GOAL - excess; at--) hop(at, -1)

  const { ladders, snakes } = BOARDS[board]
  const from = moves[moves.length - 1].to
  if (from in ladders) moves.push({ kind: 'climb', from, to: ladders[from] })
  else if (from in snakes) moves.push({ kind: 'slide', from, to: snakes[from] })
  return moves
}

export function rolled(race: Race, roll: number, cfg: Settings): Move[] {
  race.die = roll
  if (race.turn === 0) race.turns++
  return movesOf(race.players[race.turn].pos, roll, cfg)
}

export function apply({ players, turn }: Race, { kind, to }: Move) {
  const player = players[turn]
  player.pos = to
  if (kind === 'climb') player.ladders++
  if (kind === 'slide') player.snakes++
}

/** Ends a roll: a six earns another one, whatever it led to. */
export function passDie(race: Race): 'won' | 'again' | 'next' {
  if (race.players[race.turn].pos === GOAL) return 'won'
  if (race.die === 6 && race.sixes < EXTRA_ROLLS) {
    race.sixes++
    return 'again'
  }
  race.sixes = 0
  race.turn = (race.turn + 1) % race.players.length
  return 'next'
}

/** What the human's win is worth. */
export const winPoints = (turns: number, { players, finish }: Settings) =>
  Math.max(50, 300 - 5 * turns) * (players - 1) + (finish === EXACT ? 50 : 0)
