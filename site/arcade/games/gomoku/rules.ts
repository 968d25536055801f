export const SIZE = 15
export const POINTS = SIZE * SIZE
export const CENTRE = (POINTS - 1) / 2

export const BLACK = 1
export const WHITE = 2
export type Side = typeof BLACK | typeof WHITE

/** 225 points, row after row from the top; 0 is empty. */
export type Board = number[]

export const emptyBoard = (): Board => Array(POINTS).fill(0)
export const other = (side: Side): Side => (side === BLACK ? WHITE : BLACK)
