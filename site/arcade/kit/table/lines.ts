/** Boards on which a straight line of one side's stones wins. A board is a flat list, row after row; 0 is an empty cell. */

/** Steps (row, column) along the four lines through a cell; with them, a line runs from its upper end. */
export const LINES = [
  [0, 1],
  [1, 0],
  [1, 1],
  [1, -1],
] as const

/** The first unbroken line of at least `length` equal stones through the cell, from end to end. */
export function lineAt(b: ArrayLike<number>, cols: number, cell: number, length: number): number[] | undefined {
  const rows = b.length / cols
  for (const [dr, dc] of LINES) {
    const line = [cell]
    for (const way of [-1, 1]) {
      let row = Math.floor(cell / cols) + way * dr
      let col = (cell % cols) + way * dc
      while (row >= 0 && row < rows && col >= 0 && col < cols && b[row * cols + col] === b[cell]) {
        if (way < 0) line.unshift(row * cols + col)
        else line.push(row * cols + col)
        row += way * dr
        col += way * dc
      }
    }
    if (line.length >= length) return line
  }
  return undefined
}
