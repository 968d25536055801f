import type { Helpers } from '../../contract'
import { now } from '../../kit/basics/time'
import { LINES } from '../../kit/table/lines'
import { type Board, CENTRE, other, POINTS, SIZE, type Side } from './rules'

const FIVE = 10_000_000
const OPEN_FOUR = 200_000
const FOUR = 12_000
const OPEN_THREE = 7_000
/** Two threats at once can't both be answered. */
const DOUBLE_FOUR = 150_000
const DOUBLE_THREE = 40_000

/** What a line is worth by its best pattern: "1" an own stone, "0" an empty point. */
const PATS: [string, number][] = [
  ['11111', FIVE],
  ['011110', OPEN_FOUR],
  ['11110', FOUR],
  ['01111', FOUR],
  ['11011', FOUR],
  ['10111', FOUR],
  ['11101', FOUR],
  ['01110', 9000],
  ['010110', OPEN_THREE],
  ['011010', OPEN_THREE],
  ['11100', 900],
  ['00111', 900],
  ['11010', 700],
  ['01011', 700],
  ['10110', 700],
  ['01101', 700],
  ['10011', 500],
  ['11001', 500],
  ['10101', 500],
  ['01100', 300],
  ['00110', 300],
  ['01010', 220],
  ['010010', 120],
  ['11000', 60],
  ['00011', 60],
  ['00100', 10],
]

/** Points that a line reaches on either side of the stone in question. */
const REACH = 5
/** For each point and each of the four lines through it, the ten points around it; −1 beyond the edge. */
const AROUND = Array.from({ length: POINTS }, (_, at) =>
  LINES.map(([dr, dc]) =>
    [-5, -4, -3, -2, -1, 1, 2, 3, 4, 5].map(i => {
      const row = Math.floor(at / SIZE) + i * dr
      const col = (at % SIZE) + i * dc
      return row >= 0 && row < SIZE && col >= 0 && col < SIZE ? row * SIZE + col : -1
    }),
  ),
)
/** The points within two rows and columns of each point. */
const NEAR = Array.from({ length: POINTS }, (_, at) =>
  [...Array(POINTS).keys()].filter(point => point !== at && distance(point, at) <= 2),
)

/** In rows or columns, whichever are more. */
function distance(a: number, z: number): number {
  return Math.max(Math.abs(Math.floor(a / SIZE) - Math.floor(z / SIZE)), Math.abs((a % SIZE) - (z % SIZE)))
}

/** The worth of every line seen so far, by its ten points as digits to the base of 3; −1 is unknown. */
const known = new Int32Array(3 ** (2 * REACH)).fill(-1)

/** `code`: for each point around the stone 0 empty, 1 own, 2 the opponent's or beyond the edge. */
function lineWorth(code: number): number {
  if (known[code] >= 0) return known[code]
  const digits = code.toString(3).padStart(2 * REACH, '0')
  const line = `${digits.slice(0, REACH)}1${digits.slice(REACH)}`
  const covers = (pattern: string) => {
    // Only what includes the stone counts.
    const from = line.indexOf(pattern, REACH + 1 - pattern.length)
    return from >= 0 && from <= REACH
  }
  known[code] = Math.max(0, ...PATS.filter(([pattern]) => covers(pattern)).map(([, worth]) => worth))
  return known[code]
}

/** What the line through this empty point would be worth with a stone of the side there. */
function worthOn(board: Board, line: readonly number[], side: Side): number {
  let code = 0
  for (const point of line) {
    const stone = point < 0 ? other(side) : board[point]
    code = 3 * code + (stone === side ? 1 : stone ? 2 : 0)
  }
  return lineWorth(code)
}

/** What a stone of the side on this empty point would be worth to it. */
export function cellScore(board: Board, at: number, side: Side): number {
  let sum = 0
  let fours = 0
  let threes = 0
  for (const line of AROUND[at]) {
    const worth = worthOn(board, line, side)
    sum += worth
    if (worth >= FOUR && worth < FIVE) fours++
    else if (worth >= OPEN_THREE && worth < FOUR) threes++
  }
  if (fours > 1 || (fours && threes)) return sum + DOUBLE_FOUR
  return threes > 1 ? sum + DOUBLE_THREE : sum
}

/** The empty points near a stone. */
const candidates = (board: Board) => [...board.keys()].filter(at => !board[at] && NEAR[at].some(point => board[point]))

/** A point with what it is worth to the computer, to the other side, and in all. */
type Entry = { at: number; attack: number; defence: number; value: number }

/** The candidates, best first. */
function ranked(board: Board, side: Side): Entry[] {
  const entries = candidates(board).map(at => {
    const attack = cellScore(board, at, side)
    const defence = cellScore(board, at, other(side))
    return { at, attack, defence, value: 1.15 * attack + defence + 7 - distance(at, CENTRE) }
  })
  return entries.sort((a, z) => z.value - a.value)
}

/** How often Easy sees that the human is about to make five, and from how many of the best points it picks. */
const EASY = { block: 0.85, choice: 6 }
/** Medium takes any point of at least this part of the best one's value. */
const MEDIUM_CHOICE = 0.97
const HARD = {
  /** How many of the best points it looks at, and for how many milliseconds at most. */
  choice: 10,
  ms: 350,
  /** How much of the worth of the other side's best answer is taken off. */
  answer: 0.9,
  /** How many stones both sides go on placing to see who wins, and what that win is worth. */
  stones: 24,
  win: OPEN_FOUR,
}

/** The point on which the side places its stone. */
export function aiPick(
  board: Board,
  side: Side,
  diff: number,
  { rand, randInt }: Pick<Helpers, 'rand' | 'randInt'>,
): number {
  const entries = ranked(board, side)
  if (!entries.length) return CENTRE
  const [top] = entries
  if (diff === 0) {
    if (top.attack >= FIVE || (top.defence >= FIVE && rand(0, 1) < EASY.block)) return top.at
    return entries[Math.floor(rand(0, 1) ** 1.6 * Math.min(EASY.choice, entries.length))].at
  }
  if (diff === 1) {
    const good = entries.filter(entry => entry.value >= MEDIUM_CHOICE * top.value)
    return good[randInt(0, good.length - 1)].at
  }
  return top.attack >= OPEN_FOUR || top.defence >= FIVE ? top.at : lookAhead(board, side, entries)
}

/** The point that leaves the other side the least for its own value, and leads to a win if it can. */
function lookAhead(position: Board, side: Side, entries: readonly Entry[]): number {
  const b = [...position]
  const enemy = other(side)
  const deadline = now() + HARD.ms
  let best = -Infinity
  let choice = entries[0].at
  for (const { at, value } of entries.slice(0, HARD.choice)) {
    if (best > -Infinity && now() > deadline) break
    b[at] = side
    const answer = Math.max(0, ...candidates(b).map(point => cellScore(b, point, enemy)))
    const winner = playOut(b, enemy)
    b[at] = 0
    const outlook = winner ? (winner === side ? HARD.win : -HARD.win) : 0
    const rating = value - HARD.answer * answer + outlook
    if (rating > best) {
      best = rating
      choice = at
    }
  }
  return choice
}

/** Who wins when both sides go on with the points that look best, if anyone does soon. */
function playOut(board: Board, side: Side): Side | undefined {
  const placed: number[] = []
  let winner: Side | undefined
  while (!winner && placed.length < HARD.stones) {
    const [top] = ranked(board, side)
    if (!top) break
    if (top.attack >= FIVE) winner = side
    board[top.at] = side
    placed.push(top.at)
    side = other(side)
  }
  for (const at of placed) board[at] = 0
  return winner
}
