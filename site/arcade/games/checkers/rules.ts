export const SIZE = 8

/** A side is the sign of its pieces: 1 is a man, 2 a king. */
export const RED = 1
export const BLACK = -1
export type Side = typeof RED | typeof BLACK

/** 64 squares, row after row from the top; 0 is empty. Red starts below and moves up. */
export type Board = number[]

/** A whole turn. Jumps over the same pieces on different ways are different moves. */
export type Move = {
  /** What moves, as it was before. */
  piece: number
  /** The squares it touches, the first and the last included. */
  path: number[]
  /** The squares jumped over. */
  caps: number[]
}

export const other = (side: Side): Side => (side === RED ? BLACK : RED)
export const isKing = (piece: number) => Math.abs(piece) === 2
export const isPlayed = (sq: number) => (Math.floor(sq / SIZE) + sq) % 2 === 1

/** Down before up: a black man uses the first two, a red man the last two, a king all. */
const DIRS = [
  [1, 1],
  [1, -1],
  [-1, 1],
  [-1, -1],
]
const firstDir = (piece: number) => (piece === RED ? 2 : 0)
const endDir = (piece: number) => (piece === BLACK ? 2 : 4)

/** At 4 × square + direction: the square so many steps away, or −1. */
const away = (steps: number) =>
  Int8Array.from({ length: 4 * SIZE * SIZE }, (_, i) => {
    const sq = i >> 2
    const row = Math.floor(sq / SIZE) + steps * DIRS[i & 3][0]
    const col = (sq % SIZE) + steps * DIRS[i & 3][1]
    return row >= 0 && row < SIZE && col >= 0 && col < SIZE ? row * SIZE + col : -1
  })
const NEXT = away(1)
const BEYOND = away(2)

export const startBoard = (): Board =>
  Array.from({ length: SIZE * SIZE }, (_, sq) => (!isPlayed(sq) ? 0 : sq < 24 ? BLACK : sq >= 40 ? RED : 0))

/** Does this piece become a king on the square? */
export const crowns = (piece: number, sq: number) =>
  (piece === RED && sq < SIZE) || (piece === BLACK && sq >= SIZE * (SIZE - 1))

/** Every legal move: who can jump must. */
export function genMoves(board: Board, side: Side): Move[] {
  const jumps = genJumps(board, side)
  return jumps.length ? jumps : genSteps(board, side)
}

/** All jumps, each to its end. The board is as before afterwards. */
export function genJumps(board: Board, side: Side): Move[] {
  const jumps: Move[] = []
  const path: number[] = []
  const caps: number[] = []
  for (let sq = 0; sq < board.length; sq++) {
    const piece = board[sq]
    if (piece * side <= 0) continue
    board[sq] = 0
    path[0] = sq
    jumpsFrom(board, piece, path, caps, jumps)
    board[sq] = piece
  }
  return jumps
}

/** All moves to a neighbouring square, or the first so many. */
export function genSteps(board: Board, side: Side, limit = Infinity): Move[] {
  const steps: Move[] = []
  for (let sq = 0; sq < board.length; sq++) {
    const piece = board[sq]
    if (piece * side <= 0) continue
    for (let dir = firstDir(piece); dir < endDir(piece); dir++) {
      const to = NEXT[4 * sq + dir]
      if (to < 0 || board[to] !== 0) continue
      steps.push({ piece, path: [sq, to], caps: [] })
      if (steps.length === limit) return steps
    }
  }
  return steps
}

/** Adds every way to jump on from the end of the path. The piece itself has been lifted off the board. */
function jumpsFrom(board: Board, piece: number, path: number[], caps: number[], out: Move[]) {
  const from = path[path.length - 1]
  let stuck = true
  for (let dir = firstDir(piece); dir < endDir(piece); dir++) {
    const to = BEYOND[4 * from + dir]
    if (to < 0 || board[to] !== 0) continue
    const over = NEXT[4 * from + dir]
    const prey = board[over]
    if (prey * piece >= 0) continue
    stuck = false
    board[over] = 0
    path.push(to)
    caps.push(over)
    // A man that becomes a king jumps no further in this turn.
    if (crowns(piece, to)) add()
    else jumpsFrom(board, piece, path, caps, out)
    path.pop()
    caps.pop()
    board[over] = prey
  }
  if (stuck && caps.length) add()

  function add() {
    out.push({ piece, path: [...path], caps: [...caps] })
  }
}

/** Plays the move; gives back the pieces it takes, for `unapply`. */
export function apply(board: Board, { piece, path, caps }: Move): number[] {
  const taken = caps.map(sq => board[sq])
  const to = path[path.length - 1]
  board[path[0]] = 0
  for (const sq of caps) board[sq] = 0
  board[to] = crowns(piece, to) ? 2 * piece : piece
  return taken
}

export function unapply(board: Board, { piece, path, caps }: Move, taken: readonly number[]) {
  board[path[path.length - 1]] = 0
  for (let i = 0; i < caps.length; i++) board[caps[i]] = taken[i]
  // Last: a king may have come back to where it started.
  board[path[0]] = piece
}

export const count = (board: Board, side: Side) => board.filter(piece => piece * side > 0).length
