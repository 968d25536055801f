export const SIZE = 8
export const BLACK = 1
export const WHITE = 2
export type Side = typeof BLACK | typeof WHITE

/** 64 squares, row after row from the top; 0 is empty. */
export type Board = number[]

export const other = (side: Side): Side => (side === BLACK ? WHITE : BLACK)

const DIRS = [-1, 0, 1].flatMap(dr => [-1, 0, 1].map(dc => [dr, dc])).filter(([dr, dc]) => dr || dc)

/**
 * For each square, the squares from it to the edge in every direction, near to far. A direction with a single square is
 * left out: nothing can be outflanked there.
 */
const RAYS = Array.from({ length: SIZE * SIZE }, (_, sq) =>
  DIRS.map(([dr, dc]) => {
    const ray: number[] = []
    let row = Math.floor(sq / SIZE) + dr
    let col = (sq % SIZE) + dc
    for (; row >= 0 && row < SIZE && col >= 0 && col < SIZE; row += dr, col += dc) ray.push(row * SIZE + col)
    return ray
  }).filter(ray => ray.length > 1),
)

export function startBoard(): Board {
  const b: Board = Array(SIZE * SIZE).fill(0)
  b[27] = b[36] = WHITE
  b[28] = b[35] = BLACK
  return b
}

/** How many discs along the ray a disc of this side, placed just before it, would turn over. */
function outflanked(b: ArrayLike<number>, ray: readonly number[], side: Side): number {
  const prey = other(side)
  let n = 0
  while (n < ray.length && b[ray[n]] === prey) n++
  return n < ray.length && b[ray[n]] === side ? n : 0
}

/** The discs that a disc of this side on the square turns over; without any, it may not be placed. */
export function flips(b: ArrayLike<number>, sq: number, side: Side): number[] {
  const turned: number[] = []
  if (b[sq]) return turned
  for (const ray of RAYS[sq]) {
    const n = outflanked(b, ray, side)
    for (let i = 0; i < n; i++) turned.push(ray[i])
  }
  return turned
}

export function isLegal(b: ArrayLike<number>, sq: number, side: Side): boolean {
  if (b[sq]) return false
  for (const ray of RAYS[sq]) if (outflanked(b, ray, side)) return true
  return false
}

/** All squares on which the side may place. */
export const moves = (board: Board, side: Side) => [...board.keys()].filter(sq => isLegal(board, sq, side))

export const count = (board: Board, side: Side) => board.filter(disc => disc === side).length

/** Who moves after a move of `side`; nobody when the game is over. */
export function nextTurn(board: Board, side: Side): Side | undefined {
  return [other(side), side].find(who => moves(board, who).length)
}
