import type { Helpers } from '../../contract'

export const COLS = 15
export const ROWS = 10
export const MODES = [
  { name: 'Easy', colors: 3 },
  { name: 'Normal', colors: 4 },
  { name: 'Hard', colors: 5 },
]
/** Bonus for an empty board, else for each block below six. */
const CLEARED = 1000
const NEARLY = 60

/** `x`, `y` and `size` are where and how large the block is drawn now, on the way to its place. */
export type Block = { color: number; x: number; y: number; size: number }

/** Columns from the left, each from the bottom up, with no gaps: a block's place is its two indexes. */
export type Board = Block[][]

export type Game = {
  board: Board
  score: number
  popped: number
  /** What undo goes back to, one entry a pop. */
  history: { colors: number[][]; score: number; popped: number }[]
}

export function newGame(
  { colors }: (typeof MODES)[number],
  { rand, randInt }: Pick<Helpers, 'rand' | 'randInt'>,
): Game {
  const column = (_: unknown, x: number) =>
    // The board rises from below.
    Array.from({ length: ROWS }, (_, row) => ({ color: randInt(0, colors - 1), x, y: row - rand(12, 14), size: 1 }))
  return { board: Array.from({ length: COLS }, column), score: 0, popped: 0, history: [] }
}

/** The connected blocks of one colour at that place; none when there are fewer than two. */
export function groupAt(board: Board, column: number, row: number): Block[] {
  const start = board[column]?.[row]
  const group = new Set<Block>()
  const visit = (x: number, y: number) => {
    const block = board[x]?.[y]
    if (!block || block.color !== start.color || group.has(block)) return
    group.add(block)
    visit(x - 1, y)
    visit(x + 1, y)
    visit(x, y - 1)
    visit(x, y + 1)
  }
  visit(column, row)
  return group.size < 2 ? [] : [...group]
}

export const worthOf = (count: number) => (count - 1) ** 2 * 5

/** Takes the group out; what was above falls, and empty columns close up. */
export function pop(game: Game, group: Block[]) {
  const { board, score, popped } = game
  game.history.push({ colors: board.map(column => column.map(({ color }) => color)), score, popped })
  game.score += worthOf(group.length)
  game.popped += group.length
  const gone = new Set(group)
  game.board = board.map(column => column.filter(block => !gone.has(block))).filter(column => column.length)
}

export function undo(game: Game): boolean {
  const before = game.history.pop()
  if (!before) return false
  game.board = before.colors.map((column, x) => column.map((color, y) => ({ color, x, y, size: 0.6 })))
  game.score = before.score
  game.popped = before.popped
  return true
}

export const left = ({ board }: Game) => board.reduce((sum, column) => sum + column.length, 0)

export function isOver({ board }: Game): boolean {
  const same = (x: number, y: number, color: number) => board[x]?.[y]?.color === color
  return !board.some((column, x) => column.some(({ color }, y) => same(x + 1, y, color) || same(x, y + 1, color)))
}

/** Adds and gives the points for an empty or nearly empty board. */
export function closeRound(game: Game): number {
  const rest = left(game)
  const bonus = rest ? Math.max(0, 6 - rest) * NEARLY : CLEARED
  game.score += bonus
  return bonus
}
