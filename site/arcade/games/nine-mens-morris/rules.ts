/** Player 1 is white, the human; player 2 is black. */
export type Player = 1 | 2

export type Position = {
  /** By point: 0 when empty, else whose man stands there. */
  b: number[]
  /** By player (there is no player 0): men still to be placed, and men on the board. */
  hand: number[]
  on: number[]
  turn: Player
  /** Moves so far, and moves since the last removal once all men are placed. */
  plies: number
  quiet: number
}

/** From where, to where, and where an enemy man is removed. `f` is −1 for a man from the hand, `r` if none is removed. */
export type Move = { f: number; t: number; r: number }

/** A position and how it came about. */
export type Game = { position: Position; seen: readonly string[]; last?: Move }
/** Nobody wins a draw. */
export type Verdict = { winner?: Player; reason: string }

export const MEN = 9
const QUIET_LIMIT = 60
const PLY_LIMIT = 400

const BOARD = ['o  o  o', ' o o o ', '  ooo  ', 'ooo ooo', '  ooo  ', ' o o o ', 'o  o  o']
/** Column and row of the 24 points, in reading order. */
export const PT = BOARD.flatMap((row, y) => [...row].flatMap((cell, x) => (cell === 'o' ? [[x, y]] : [])))

const ROWS = [0, 3, 6, 9, 12, 15, 18, 21].map(i => [i, i + 1, i + 2])
// biome-ignore format: one table
const COLUMNS = [[0, 9, 21], [3, 10, 18], [6, 11, 15], [1, 4, 7], [16, 19, 22], [8, 12, 17], [5, 13, 20], [2, 14, 23]]
export const MILLS = [...ROWS, ...COLUMNS]
export const MILLS_OF = PT.map((_, i) => MILLS.filter(mill => mill.includes(i)))
/** The neighbours along the lines. Their order is the order of the moves. */
export const ADJ = PT.map((_, i) => MILLS_OF[i].flatMap(([a, mid, z]) => (i === mid ? [a, z] : [mid])))

export const other = (p: Player): Player => (p === 1 ? 2 : 1)

export const newState = (first: Player): Position => ({
  b: Array(PT.length).fill(0),
  hand: [0, MEN, MEN],
  on: [0, 0, 0],
  turn: first,
  plies: 0,
  quiet: 0,
})

const clone = (position: Position): Position => ({
  ...position,
  b: position.b.slice(),
  hand: position.hand.slice(),
  on: position.on.slice(),
})

export const keyOf = ({ b, turn, hand }: Position) => `${b.join('')}${turn}${hand[1]},${hand[2]}`

export const phase = (position: Position, p: Player) =>
  position.hand[p] > 0 ? 'place' : position.on[p] <= 3 ? 'fly' : 'move'

export const total = (position: Position, p: Player) => position.on[p] + position.hand[p]

/** The mill that the man on this point stands in. */
export function millAt(b: readonly number[], i: number): number[] | undefined {
  return b[i] ? MILLS_OF[i].find(([x, y, z]) => b[x] === b[i] && b[y] === b[i] && b[z] === b[i]) : undefined
}

const inMill = (b: readonly number[], i: number) => !!millAt(b, i)

export function formsMill({ b }: Position, p: Player, f: number, t: number): boolean {
  const after = b.slice()
  if (f >= 0) after[f] = 0
  after[t] = p
  return inMill(after, t)
}

/** Men in a mill are safe while there are others. */
export function removable(b: readonly number[], enemy: Player): number[] {
  const men = pointsOf(b, enemy)
  const loose = men.filter(i => !inMill(b, i))
  return loose.length ? loose : men
}

function pointsOf(b: readonly number[], held: number): number[] {
  const points: number[] = []
  for (let i = 0; i < b.length; i++) if (b[i] === held) points.push(i)
  return points
}

/** Every way to set or move a man, as from and to. */
export function steps(position: Position, p: Player): [from: number, to: number][] {
  const way = phase(position, p)
  const free = pointsOf(position.b, 0)
  if (way === 'place') return free.map(t => [-1, t])
  return pointsOf(position.b, p).flatMap(f =>
    (way === 'fly' ? free : ADJ[f].filter(t => !position.b[t])).map((t): [number, number] => [f, t]),
  )
}

/** Every full move: who closes a mill removes a man. */
export function genMoves(position: Position, p: Player): Move[] {
  const { b } = position
  const moves: Move[] = []
  for (const [f, t] of steps(position, p)) {
    if (f >= 0) b[f] = 0
    b[t] = p
    if (inMill(b, t)) for (const r of removable(b, other(p))) moves.push({ f, t, r })
    else moves.push({ f, t, r: -1 })
    b[t] = 0
    if (f >= 0) b[f] = p
  }
  return moves
}

export function apply(position: Position, { f, t, r }: Move): Position {
  const next = clone(position)
  const p = position.turn
  if (f < 0) {
    next.hand[p]--
    next.on[p]++
  } else next.b[f] = 0
  next.b[t] = p
  next.turn = other(p)
  if (r >= 0) {
    next.b[r] = 0
    next.on[next.turn]--
  }
  next.plies++
  next.quiet = r >= 0 || next.hand[1] || next.hand[2] ? 0 : position.quiet + 1
  return next
}

/** Too few men, or none that can move. */
export function lost(position: Position, p: Player): boolean {
  if (total(position, p) < 3) return true
  return phase(position, p) === 'move' && position.b.every((man, i) => man !== p || ADJ[i].every(j => position.b[j]))
}

export function newGame(first: Player): Game {
  const position = newState(first)
  return { position, seen: [keyOf(position)] }
}

export function play({ position, seen }: Game, move: Move): Game {
  const next = apply(position, move)
  return { position: next, seen: [...seen, keyOf(next)], last: move }
}

/** How the game has ended, if it has. */
export function verdict({ position, seen }: Game): Verdict | undefined {
  if (lost(position, position.turn)) {
    return {
      winner: other(position.turn),
      reason: total(position, position.turn) < 3 ? 'Down to two men' : 'No legal moves left',
    }
  }
  const key = seen.at(-1)
  if (seen.filter(earlier => earlier === key).length >= 3) return { reason: 'Threefold repetition' }
  if (position.quiet >= QUIET_LIMIT) return { reason: '30 moves without a mill' }
  if (position.plies >= PLY_LIMIT) return { reason: 'Move limit reached' }
  return undefined
}
