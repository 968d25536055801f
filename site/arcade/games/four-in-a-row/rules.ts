export const COLS = 7
export const ROWS = 6
export const CELLS = COLS * ROWS

export const RED = 1
export const YELLOW = 2
export type Side = typeof RED | typeof YELLOW

/** 42 cells, row after row from the top; 0 is empty. */
export type Board = number[]

export const emptyBoard = (): Board => Array(CELLS).fill(0)
export const other = (side: Side): Side => (side === RED ? YELLOW : RED)

/** The row in which a disc comes to rest, or −1 when the column is full or not on the board. */
export function dropRow(board: Board, col: number): number {
  let row = ROWS - 1
  while (row >= 0 && board[row * COLS + col] !== 0) row--
  return row
}
