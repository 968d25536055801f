import type { Helpers } from '../../contract'

/** Squares along a side. */
export const N = 9
export const EMPTY = -1
/** Balls in a row that vanish. */
const LINE = 5
/** Balls at the start, and after a move that clears nothing. */
const FIRST = 5
const FRESH = 3

export const MODES = [
  { name: 'Relaxed', colors: 5 },
  { name: 'Classic', colors: 6 },
  { name: 'Expert', colors: 7 },
]

type State = {
  /** The colour on every square, row by row. */
  board: number[]
  /** The colours that come next. */
  next: number[]
  score: number
  /** How often balls were cleared. */
  lines: number
}

export type Game = State & {
  colors: number
  /** The game before the last move. */
  before?: State
}

/** What a ball that arrived has led to. */
export type Landing = { cleared: { cell: number; color: number }[]; points: number; fresh: number[] }

type Chance = Pick<Helpers, 'randInt'>

function roll(length: number, colors: number, { randInt }: Chance): number[] {
  return Array.from({ length }, () => randInt(0, colors - 1))
}

export function newGame(colors: number, chance: Chance): Game {
  const board = Array(N * N).fill(EMPTY)
  spawn(board, roll(FIRST, colors, chance), chance)
  return { board, next: roll(FRESH, colors, chance), score: 0, lines: 0, colors }
}

export const room = (board: number[]) => board.filter(color => color === EMPTY).length

/** Puts the balls on empty squares as long as there are any; gives the squares. */
function spawn(board: number[], colors: number[], { randInt }: Chance): number[] {
  return colors.slice(0, room(board)).map(color => {
    const empty = board.flatMap((at, cell) => (at === EMPTY ? [cell] : []))
    const cell = empty[randInt(0, empty.length - 1)]
    board[cell] = color
    return cell
  })
}

/** For every square that a ball can roll to from here, the one it comes from on a shortest way; undefined elsewhere. */
export function reach(board: number[], from: number): (number | undefined)[] {
  const via: (number | undefined)[] = Array(N * N).fill(undefined)
  via[from] = from
  const queue = [from]
  for (const cell of queue) {
    const column = cell % N
    for (const next of [column < N - 1 ? cell + 1 : -1, column ? cell - 1 : -1, cell + N, cell - N]) {
      if (board[next] !== EMPTY || via[next] !== undefined) continue
      via[next] = cell
      queue.push(next)
    }
  }
  return via
}

/** Lifts the ball off its square and gives its way, both ends included; undefined when there is none. */
export function depart(game: Game, from: number, to: number): number[] | undefined {
  const { board, next, score, lines } = game
  const via = reach(board, from)
  if (via[to] === undefined) return undefined
  const path = [to]
  while (path[0] !== from) path.unshift(via[path[0]]!)
  game.before = { board: [...board], next, score, lines }
  board[from] = EMPTY
  return path
}

/** The squares of all rows of five or more of one colour through these squares. */
export function findLines(board: number[], cells: number[]): number[] {
  const found = new Set<number>()
  for (const cell of cells) {
    for (const [dx, dy] of [
      [1, 0],
      [0, 1],
      [1, 1],
      [1, -1],
    ]) {
      const line = [cell, ...run(board, cell, dx, dy), ...run(board, cell, -dx, -dy)]
      if (line.length >= LINE) for (const at of line) found.add(at)
    }
  }
  return [...found]
}

/** The squares beyond this one, in one direction, that hold its colour. */
function run(board: number[], cell: number, dx: number, dy: number): number[] {
  const line = []
  let x = (cell % N) + dx
  let y = Math.floor(cell / N) + dy
  while (x >= 0 && x < N && y >= 0 && y < N && board[y * N + x] === board[cell]) {
    line.push(y * N + x)
    x += dx
    y += dy
  }
  return line
}

/**
 * The ball takes its square: it completes a line, or new balls come, which may complete one themselves. They also come
 * to a board that has been cleared: there would be nothing to move.
 */
export function land(game: Game, cell: number, color: number, chance: Chance): Landing {
  const { board } = game
  board[cell] = color
  let lines = findLines(board, [cell])
  let fresh: number[] = []
  if (!lines.length) {
    fresh = refill(game, chance)
    lines = findLines(board, fresh)
  }
  const cleared = lines.map(at => ({ cell: at, color: board[at] }))
  const n = cleared.length
  const points = 2 * n * (n - 3)
  for (const at of lines) board[at] = EMPTY
  if (n) game.lines++
  game.score += points
  if (room(board) === N * N) fresh = refill(game, chance)
  return { cleared, points, fresh }
}

/** Puts the balls of the preview on the board; gives their squares. */
function refill(game: Game, chance: Chance): number[] {
  const fresh = spawn(game.board, game.next, chance)
  game.next = roll(FRESH, game.colors, chance)
  return fresh
}

/** Takes the last move back, and only that one. */
export function undo(game: Game): boolean {
  if (!game.before) return false
  Object.assign(game, game.before)
  game.before = undefined
  return true
}
