/** Kalah: six pits a side, four seeds in each. */
export const BOTTOM = 0
export const TOP = 1
export type Side = typeof BOTTOM | typeof TOP

/**
 * Seeds in the order of sowing, counter-clockwise: the bottom pits from left to right, the bottom store, the top pits
 * from right to left, the top store.
 */
export type Board = number[]

export const STORE = [6, 13] as const
const PITS: readonly (readonly number[])[] = [
  [0, 1, 2, 3, 4, 5],
  [7, 8, 9, 10, 11, 12],
] as const

export type Sowing = {
  board: Board
  /** Where the last seed fell. */
  last: number
  /** How many seeds the last one took to the store, itself included. */
  captured: number
  /** The same side moves again. */
  again: boolean
  over: boolean
}

export const startBoard = (): Board => [4, 4, 4, 4, 4, 4, 0, 4, 4, 4, 4, 4, 4, 0]
export const other = (side: Side): Side => (side === BOTTOM ? TOP : BOTTOM)
export const sideOf = (pit: number): Side => (pit < STORE[BOTTOM] ? BOTTOM : TOP)
const opposite = (pit: number) => 12 - pit
export const legal = (board: Board, side: Side) => PITS[side].filter(pit => board[pit] > 0)

/** Sows a pit that holds seeds. `show` hears of the board after every step, and of the entry that a seed fell into. */
export function sow(before: Board, pit: number, show?: (board: Board, entry?: number) => void): Sowing {
  const side = sideOf(pit)
  const store = STORE[side]
  const skipped = STORE[other(side)]
  const board = before.slice()
  let last = pit
  board[pit] = 0
  show?.(board)
  for (let left = before[pit]; left > 0; left--) {
    do last = last === 13 ? 0 : last + 1
    while (last === skipped)
    board[last]++
    show?.(board, last)
  }

  let captured = 0
  const facing = opposite(last)
  if (last !== store && sideOf(last) === side && board[last] === 1 && board[facing]) {
    captured = 1 + board[facing]
    board[store] += captured
    board[last] = board[facing] = 0
    show?.(board)
  }

  const over = isEmpty(board, BOTTOM) || isEmpty(board, TOP)
  if (over) {
    sweep(board)
    show?.(board)
  }
  return { board, last, captured, again: last === store && !over, over }
}

function isEmpty(board: Board, side: Side): boolean {
  for (const pit of PITS[side]) if (board[pit]) return false
  return true
}

/** What is left in the pits goes to the store of its own side. */
function sweep(board: Board) {
  for (const side of [BOTTOM, TOP] as const) {
    for (const pit of PITS[side]) {
      board[STORE[side]] += board[pit]
      board[pit] = 0
    }
  }
}
