import { rng } from '../../kit/basics/random'

/** Row by row from the top left corner, which is where the flood starts. */
export type Board = readonly number[]

export type Level = {
  /** Squares a side, and colours in use. */
  n: number
  colors: number
  board: Board
  /** Moves allowed. */
  limit: number
}

export type Game = {
  level: Level
  board: Board
  moves: number
  /** The boards before each move, for undo. */
  history: Board[]
  /** Hints asked for, and the colour of the last one until the next move. */
  hints: number
  hintC?: number
}

/** The squares that hang together with the corner, in the order of the fill. */
function region(board: Board, n: number): number[] {
  const seen = new Uint8Array(board.length)
  const stack = [0]
  const found: number[] = []
  seen[0] = 1
  for (let at = stack.pop(); at !== undefined; at = stack.pop()) {
    found.push(at)
    const x = at % n
    const sides = [x < n - 1 ? at + 1 : -1, x > 0 ? at - 1 : -1, at + n, at - n]
    for (const next of sides) {
      if (board[next] !== board[0] || seen[next]) continue
      seen[next] = 1
      stack.push(next)
    }
  }
  return found
}

export function apply(board: Board, n: number, c: number): Board {
  const next = [...board]
  for (const at of region(board, n)) next[at] = c
  return next
}

export const done = (board: Board) => board.every(c => c === board[0])

const score = (board: Board, n: number) => 10 * region(board, n).length - 3 * new Set(board).size

/** The colour that looks best when the move after it is looked at as well. */
export function bestMove(board: Board, n: number, colors: number): number {
  let best = -1
  let most = -Infinity
  for (let c = 0; c < colors; c++) {
    if (c === board[0]) continue
    const first = apply(board, n, c)
    if (done(first)) return c
    let value = score(first, n)
    for (let c2 = 0; c2 < colors; c2++) {
      if (c2 === c) continue
      const second = apply(first, n, c2)
      value = Math.max(value, done(second) ? 1e6 : score(second, n) - 1)
    }
    if (value > most) {
      most = value
      best = c
    }
  }
  return best
}

/** The same board for everyone; its limit is what the look ahead of `bestMove` needs and a little more. */
export function gen(lv: number): Level {
  const random = rng(9001 + 31337 * lv)
  const n = Math.min(16, 7 + Math.floor(lv / 2))
  const colors = Math.min(6, 3 + Math.floor((lv + 2) / 4))
  const slack = Math.max(0, 3 - Math.floor(lv / 5))
  const board = Array.from({ length: n * n }, () => Math.floor(random() * colors))
  let needed = 0
  for (let b: Board = board; !done(b); needed++) b = apply(b, n, bestMove(b, n, colors))
  return { n, colors, board, limit: needed + slack }
}

export const newGame = (level: Level): Game => ({ level, board: level.board, moves: 0, history: [], hints: 0 })

/** The squares of the grown region and those won with it; nothing when the colour is no move. */
export function pick(game: Game, c: number): { flooded: number[]; gained: number[] } | undefined {
  const { n, colors } = game.level
  if (c < 0 || c >= colors || c === game.board[0]) return undefined
  const before = new Set(region(game.board, n))
  game.history.push(game.board)
  game.board = apply(game.board, n, c)
  game.moves++
  game.hintC = undefined
  const flooded = region(game.board, n)
  return { flooded, gained: flooded.filter(at => !before.has(at)) }
}

export function undo(game: Game): boolean {
  const board = game.history.pop()
  if (!board) return false
  game.board = board
  game.moves--
  game.hintC = undefined
  return true
}

export function hint(game: Game) {
  game.hintC = bestMove(game.board, game.level.n, game.level.colors)
  game.hints++
}

/** Three stars need two moves to spare; whoever asked for a hint gets one. */
export function starsFor({ hints, level, moves }: Game): number {
  return hints ? 1 : Math.min(3, 1 + level.limit - moves)
}

/** The share of the board that hangs together with the corner, in whole percent. */
export const flooded = ({ board, level: { n } }: Game) => Math.round((100 * region(board, n).length) / (n * n))
