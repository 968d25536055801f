export const BLUE = 1
export const ORANGE = 2
export type Side = typeof BLUE | typeof ORANGE

/** What never changes on a sheet with `n` boxes a side. Lines and boxes go by number, row after row. */
export type Grid = {
  n: number
  /** The horizontal lines come first, then the vertical ones. */
  lines: number
  /** Around each box: above, below, left, right. */
  edges: readonly (readonly number[])[]
  /** The one or two boxes beside each line. */
  boxes: readonly (readonly number[])[]
}

/** Who drew each line and who took each box; 0 is nobody. */
export type Sheet = { grid: Grid; drawn: number[]; owner: number[] }

function makeGrid(n: number): Grid {
  const across = (n + 1) * n
  const edges = Array.from({ length: n * n }, (_, box) => {
    const left = across + Math.floor(box / n) * (n + 1) + (box % n)
    return [box, box + n, left, left + 1]
  })
  const lines = 2 * across
  const boxes = Array.from({ length: lines }, (_, line) => [...edges.keys()].filter(box => edges[box].includes(line)))
  return { n, lines, edges, boxes }
}

export function newSheet(n: number): Sheet {
  const grid = makeGrid(n)
  return { grid, drawn: Array(grid.lines).fill(0), owner: Array(n * n).fill(0) }
}

export const other = (side: Side): Side => (side === BLUE ? ORANGE : BLUE)
export const allMoves = ({ drawn }: Sheet) => [...drawn.keys()].filter(line => !drawn[line])
export const tally = ({ owner }: Sheet, side: Side) => owner.filter(who => who === side).length

/** How many sides of the box are drawn. */
export function sides({ grid, drawn }: Sheet, box: number): number {
  let count = 0
  for (const line of grid.edges[box]) if (drawn[line]) count++
  return count
}

/** The boxes that the open line would close. */
export const closes = (sheet: Sheet, line: number) => sheet.grid.boxes[line].filter(box => sides(sheet, box) === 3)

/** Draws a line; gives the boxes that it takes. */
export function play(sheet: Sheet, line: number, side: Side): number[] {
  const taken = closes(sheet, line)
  sheet.drawn[line] = side
  for (const box of taken) sheet.owner[box] = side
  return taken
}
