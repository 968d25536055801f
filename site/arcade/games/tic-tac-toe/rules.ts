export type Mark = 'X' | 'O'
type Cell = Mark | ''
/** Nine cells in reading order. */
export type Board = Cell[]
export type Line = readonly [number, number, number]

const LINES: readonly Line[] = [
  [0, 1, 2],
  [3, 4, 5],
  [6, 7, 8],
  [0, 3, 6],
  [1, 4, 7],
  [2, 5, 8],
  [0, 4, 8],
  [2, 4, 6],
]

export const emptyBoard = (): Board => Array<Cell>(9).fill('')
export const other = (mark: Mark): Mark => (mark === 'X' ? 'O' : 'X')
export const freeCells = (board: Board) => [...board.keys()].filter(i => !board[i])
export const withMark = (board: Board, cell: number, mark: Mark): Board =>
  board.map((now, i) => (i === cell ? mark : now))

/** Nothing while the game goes on; a draw has neither mark nor line. */
export function winner(board: Board): { mark?: Mark; line?: Line } | undefined {
  const line = LINES.find(([i, j, k]) => board[i] && board[i] === board[j] && board[i] === board[k])
  if (line) return { mark: board[line[0]] as Mark, line }
  return board.includes('') ? undefined : {}
}
