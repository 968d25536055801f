/**
 * The rules, on one position that is changed in place: `make` plays a move, `unmake` takes the last one back. Pieces,
 * squares and moves are numbers and lists are reused, so that the computer looks at millions of positions without
 * leaving garbage behind.
 */
import { PST, VAL } from './worth'

export const PAWN = 1
export const KNIGHT = 2
export const BISHOP = 3
export const ROOK = 4
export const QUEEN = 5
export const KING = 6

/** A piece is its colour plus its kind. */
export const WHITE = 8
export const BLACK = 16
const EMPTY = 0
/** What stands around the board; without a colour, it is nobody's piece. */
const WALL = 7

export const kindOf = (piece: number) => piece & 7
export const colorOf = (piece: number) => piece & 24
export const other = (color: number) => color ^ 24

/**
 * Squares lie in rows of 16, of which columns 8 to 15 are wall, between rows of wall above and below. So no step from the
 * board, not even a knight's, needs a test for the edge. Row 0 is the eighth rank, column 0 the a-file.
 */
const WALLED = 208
export const squareAt = (row: number, col: number) => 16 * (row + 3) + col
export const rowOf = (sq: number) => (sq >> 4) - 3
export const colOf = (sq: number) => sq & 15
export const SQUARES = Array.from({ length: 64 }, (_, i) => squareAt(i >> 3, i & 7))

export type Position = {
  b: Uint8Array
  /**
   * Where each colour's pieces stand, one bit a square: the board's upper half in `men[colour]`, the lower in
   * `men[colour + 1]`.
   */
  men: Int32Array
  turn: number
  /** Castling rights: 1 and 2 White's to the king's and the queen's side, 4 and 8 Black's. */
  cs: number
  /** The square that a pawn has just skipped, or 0. */
  ep: number
  /** Moves of either side since the last capture or pawn move. */
  half: number
  /** Where the king of each colour stands. */
  king: Uint8Array
  /** White's worth minus Black's, without the kings' places. */
  score: number
  /** The worth of all knights, bishops, rooks and queens. */
  big: number
  /** What `unmake` can't work out from the move itself: three numbers for each move made. */
  past: number[]
}

/**
 * A move in one number, from the lowest bit: 8 bits from, 8 bits to, 2 bits special kind, 3 bits promotion, 1 bit for
 * the search; then, so that the greater number is the move to try first, 3 bits KING − the capturing kind, 3 bits the
 * captured kind and 1 bit for a new queen.
 */
export type Move = number
const DOUBLE = 1
export const EN_PASSANT = 2
export const CASTLE = 3
export const FAVOURITE = 1 << 21
export const from = (move: Move) => move & 255
export const to = (move: Move) => (move >> 8) & 255
export const flag = (move: Move) => (move >> 16) & 3
export const promo = (move: Move) => (move >> 18) & 7
export const captured = (move: Move) => (move >> 25) & 7

const capture = (kind: number, victim: number) => ((KING - kind) << 22) | (victim << 25)
const PROMOTIONS = [(1 << 28) | (QUEEN << 18), ROOK << 18, BISHOP << 18, KNIGHT << 18]

const B_DIR = [-17, -15, 15, 17]
const R_DIR = [-16, -1, 1, 16]
const N_OFF = [-33, -31, -18, -14, 14, 18, 31, 33]
const K_OFF = [-17, -16, -15, -1, 1, 15, 16, 17]
const STEPS = [[], [], N_OFF, B_DIR, R_DIR, [...B_DIR, ...R_DIR], K_OFF].map(steps => Int8Array.from(steps))

/** Castling rights that end when a move starts or ends on the square. */
const ENDS = new Uint8Array(WALLED)
for (const [row, rights] of [
  [7, 1],
  [0, 4],
]) {
  ENDS[squareAt(row, 7)] = rights
  ENDS[squareAt(row, 0)] = 2 * rights
  ENDS[squareAt(row, 4)] = 3 * rights
}

/** The step that leads from one square towards another in line with it, else 0; by difference plus 128. */
const LINE = new Int8Array(256)
for (const step of K_OFF) for (let n = 1; n < 8; n++) LINE[128 + n * step] = step

/** A piece's part in `score`, by piece and square. The kings' places depend on the stage of the game: see evaluate. */
const WORTH = new Int16Array(24 * 256)
for (let kind = PAWN; kind < KING; kind++) {
  SQUARES.forEach((sq, i) => {
    WORTH[((WHITE | kind) << 8) | sq] = VAL[kind] + PST[kind - 1][i]
    WORTH[((BLACK | kind) << 8) | sq] = -VAL[kind] - PST[kind - 1][i ^ 56]
  })
}
const bigWorth = (kind: number) => (kind > PAWN ? VAL[kind] : 0)

/** A square's half of the board, and its bit in there: the first square has the highest. */
const lower = (sq: number) => (rowOf(sq) > 3 ? 1 : 0)
const BIT = new Int32Array(WALLED)
SQUARES.forEach((sq, i) => {
  BIT[sq] = 1 << (31 - (i & 31))
})

/** The squares in reach of a piece on an empty board, by kind, square and half. */
const REACH = new Int32Array(8 * 512)
for (let kind = KNIGHT; kind <= KING; kind++) {
  for (const sq of SQUARES) {
    for (const step of STEPS[kind]) {
      for (let at = sq + step; BIT[at]; at += step) {
        REACH[(kind << 9) | (sq << 1) | lower(at)] |= BIT[at]
        if (kind === KNIGHT || kind === KING) break
      }
    }
  }
}

const LETTERS = ' pnbrqk'
const START = 'rnbqkbnr/pppppppp/8/8/8/8/PPPPPPPP/RNBQKBNR w KQkq - 0 1'

/** A position from its usual notation in one line. */
export function read(fen = START): Position {
  const [board, turn, rights, ep, half] = fen.split(' ')
  const position: Position = {
    b: new Uint8Array(WALLED).fill(WALL),
    men: new Int32Array(24),
    turn: turn === 'w' ? WHITE : BLACK,
    cs: [...'KQkq'].reduce((cs, letter, i) => cs | (rights.includes(letter) ? 1 << i : 0), 0),
    ep: ep === '-' ? 0 : squareAt(8 - Number(ep[1]), ep.charCodeAt(0) - 97),
    half: Number(half ?? 0),
    king: new Uint8Array(24),
    score: 0,
    big: 0,
    past: [],
  }
  const letters = board.replaceAll('/', '').replace(/\d/g, n => ' '.repeat(Number(n)))
  SQUARES.forEach((sq, i) => {
    const kind = LETTERS.indexOf(letters[i].toLowerCase())
    const color = letters[i] === letters[i].toLowerCase() ? BLACK : WHITE
    position.b[sq] = kind && color | kind
    if (kind) position.men[color + lower(sq)] |= BIT[sq]
    if (kind === KING) position.king[color] = sq
    position.score += WORTH[(position.b[sq] << 8) | sq]
    position.big += bigWorth(kind)
  })
  return position
}

export const copy = (position: Position): Position => ({
  ...position,
  b: position.b.slice(),
  men: position.men.slice(),
  king: position.king.slice(),
  past: [],
})

/** Two positions repeat each other when placement, side to move, castling rights and en passant all agree. */
export const posKey = ({ b, turn, cs, ep }: Position) => `${b} ${turn} ${cs} ${ep}`

/** Is the first piece met from the square in this direction one of `by` that moves along it? */
function struckAlong(b: Uint8Array, sq: number, step: number, by: number): boolean {
  let at = sq + step
  while (b[at] === EMPTY) at += step
  const slider = step & 1 && step !== 1 && step !== -1 ? BISHOP : ROOK
  return b[at] === (by | slider) || b[at] === (by | QUEEN)
}

function attacked({ b, men, king }: Position, sq: number, by: number): boolean {
  const below = by === WHITE ? 16 : -16
  if (b[sq + below - 1] === (by | PAWN) || b[sq + below + 1] === (by | PAWN)) return true
  if (REACH[(KING << 9) | (sq << 1) | lower(king[by])] & BIT[king[by]]) return true
  const jumps = (KNIGHT << 9) | (sq << 1)
  if ((REACH[jumps] & men[by]) | (REACH[jumps + 1] & men[by + 1])) {
    for (let i = 0; i < 8; i++) if (b[sq + N_OFF[i]] === (by | KNIGHT)) return true
  }
  for (let i = 0; i < 8; i++) if (struckAlong(b, sq, K_OFF[i], by)) return true
  return false
}

export const inCheck = (position: Position) => attacked(position, position.king[position.turn], other(position.turn))

/** Writes the moves of the piece on `sq` into the list from place n on, and gives the place after them. */
function movesFrom(position: Position, sq: number, list: Int32Array, n: number): number {
  const { b } = position
  const kind = b[sq] & 7
  if (kind === PAWN) return pawnMoves(position, sq, false, list, n)
  const enemy = other(position.turn)
  const steps = STEPS[kind]
  const slides = kind !== KNIGHT && kind !== KING
  for (let i = 0; i < steps.length; i++) {
    const step = steps[i]
    let at = sq + step
    while (slides && b[at] === EMPTY) {
      list[n++] = sq | (at << 8)
      at += step
    }
    if (b[at] === EMPTY) list[n++] = sq | (at << 8)
    else if (b[at] & enemy) list[n++] = sq | (at << 8) | capture(kind, b[at] & 7)
  }
  return kind === KING && position.cs ? castling(position, sq, list, n) : n
}

/** The same for captures and promotions: it looks only towards enemies in reach. */
function capturesFrom(position: Position, sq: number, list: Int32Array, n: number): number {
  const { b, men } = position
  const kind = b[sq] & 7
  if (kind === PAWN) return pawnMoves(position, sq, true, list, n)
  const enemy = other(position.turn)
  const slides = kind !== KNIGHT && kind !== KING
  for (let half = 0; half < 2; half++) {
    for (let bits = REACH[(kind << 9) | (sq << 1) | half] & men[enemy + half]; bits; ) {
      const i = Math.clz32(bits)
      bits ^= 0x80000000 >>> i
      const end = SQUARES[32 * half + i]
      if (slides) {
        const step = LINE[128 + end - sq]
        let at = sq + step
        while (b[at] === EMPTY) at += step
        if (at !== end) continue
      }
      list[n++] = sq | (end << 8) | capture(kind, b[end] & 7)
    }
  }
  return n
}

function pawnMoves(position: Position, sq: number, capsOnly: boolean, list: Int32Array, n: number): number {
  const { b, turn, ep } = position
  const ahead = turn === WHITE ? -16 : 16
  const row = rowOf(sq)
  const promotes = row === (turn === WHITE ? 1 : 6)
  const next = sq + ahead
  if (b[next] === EMPTY) {
    if (promotes) for (let i = 0; i < 4; i++) list[n++] = sq | (next << 8) | PROMOTIONS[i]
    else if (!capsOnly) {
      list[n++] = sq | (next << 8)
      const far = next + ahead
      if (row === (turn === WHITE ? 6 : 1) && b[far] === EMPTY) list[n++] = sq | (far << 8) | (DOUBLE << 16)
    }
  }
  for (let at = next - 1; at <= next + 1; at += 2) {
    if (b[at] & other(turn)) {
      const move = sq | (at << 8) | capture(PAWN, b[at] & 7)
      if (promotes) for (let i = 0; i < 4; i++) list[n++] = move | PROMOTIONS[i]
      else list[n++] = move
    } else if (at === ep) list[n++] = sq | (at << 8) | (EN_PASSANT << 16) | capture(PAWN, PAWN)
  }
  return n
}

/** The king neither leaves, crosses nor reaches an attacked square; the rook may. */
function castling(position: Position, sq: number, list: Int32Array, n: number): number {
  const { b, turn, cs } = position
  const rights = turn === WHITE ? cs : cs >> 2
  const enemy = other(turn)
  if (!(rights & 3) || attacked(position, sq, enemy)) return n
  const free = (at: number) => b[at] === EMPTY && !attacked(position, at, enemy)
  if (rights & 1 && free(sq + 1) && free(sq + 2)) list[n++] = sq | ((sq + 2) << 8) | (CASTLE << 16)
  if (rights & 2 && b[sq - 3] === EMPTY && free(sq - 1) && free(sq - 2)) {
    list[n++] = sq | ((sq - 2) << 8) | (CASTLE << 16)
  }
  return n
}

/**
 * Writes the moves of the side to move into the list and gives their number. They may leave its king attacked: see
 * `exposed`. With `capsOnly`, only captures and promotions.
 */
export function pseudo(position: Position, list: Int32Array, capsOnly = false): number {
  const { men, turn } = position
  let n = 0
  for (let half = 0; half < 2; half++) {
    for (let bits = men[turn + half]; bits; ) {
      const i = Math.clz32(bits)
      bits ^= 0x80000000 >>> i
      const sq = SQUARES[32 * half + i]
      n = capsOnly ? capturesFrom(position, sq, list, n) : movesFrom(position, sq, list, n)
    }
  }
  return n
}

export function make(position: Position, move: Move) {
  const { b, turn } = position
  const start = from(move)
  const end = to(move)
  const special = flag(move)
  const piece = b[start]
  const placed = promo(move) ? turn | promo(move) : piece
  const victim = captured(move)
  position.past.push(position.cs | (position.ep << 4) | (position.half << 12), position.score, position.big)

  position.half++
  if (victim) {
    const at = special === EN_PASSANT ? end + (turn === WHITE ? 16 : -16) : end
    position.score -= WORTH[(b[at] << 8) | at]
    position.big -= bigWorth(victim)
    b[at] = EMPTY
    position.men[other(turn) + lower(at)] ^= BIT[at]
    position.half = 0
  }
  b[start] = EMPTY
  b[end] = placed
  position.score += WORTH[(placed << 8) | end] - WORTH[(piece << 8) | start]
  if (placed !== piece) position.big += bigWorth(promo(move))
  if (kindOf(piece) === PAWN) position.half = 0
  else if (kindOf(piece) === KING) position.king[turn] = end
  position.men[turn + lower(start)] ^= BIT[start]
  position.men[turn + lower(end)] ^= BIT[end]
  position.ep = special === DOUBLE ? (start + end) >> 1 : 0
  position.cs &= ~(ENDS[start] | ENDS[end])
  if (special === CASTLE) {
    const [corner, beside] = rookPath(end)
    const rook = turn | ROOK
    b[corner] = EMPTY
    b[beside] = rook
    position.men[turn + lower(corner)] ^= BIT[corner] | BIT[beside]
    position.score += WORTH[(rook << 8) | beside] - WORTH[(rook << 8) | corner]
  }
  position.turn = other(turn)
}

export function unmake(position: Position, move: Move) {
  const { b } = position
  const turn = (position.turn = other(position.turn))
  const start = from(move)
  const end = to(move)
  const special = flag(move)
  const victim = captured(move)
  b[start] = promo(move) ? turn | PAWN : b[end]
  b[end] = EMPTY
  position.men[turn + lower(start)] ^= BIT[start]
  position.men[turn + lower(end)] ^= BIT[end]
  if (victim) {
    const at = special === EN_PASSANT ? end + (turn === WHITE ? 16 : -16) : end
    b[at] = other(turn) | victim
    position.men[other(turn) + lower(at)] ^= BIT[at]
  }
  if (kindOf(b[start]) === KING) position.king[turn] = start
  if (special === CASTLE) {
    const [corner, beside] = rookPath(end)
    b[beside] = EMPTY
    b[corner] = turn | ROOK
    position.men[turn + lower(corner)] ^= BIT[corner] | BIT[beside]
  }
  position.big = position.past.pop()!
  position.score = position.past.pop()!
  const rest = position.past.pop()!
  position.cs = rest & 15
  position.ep = (rest >> 4) & 255
  position.half = rest >> 12
}

/** Where the rook comes from and goes when the king castles to this square. */
export const rookPath = (king: number) => (colOf(king) === 6 ? [king + 1, king - 1] : [king - 2, king + 1])

/**
 * Has the move just made left its own king attacked? `checked` says if it was attacked before: if not, only the line
 * that the piece has left can have opened.
 */
export function exposed(position: Position, move: Move, checked: boolean): boolean {
  const king = position.king[other(position.turn)]
  if (checked || king === to(move) || flag(move) === EN_PASSANT) return attacked(position, king, position.turn)
  const step = LINE[128 + from(move) - king]
  return step !== 0 && struckAlong(position.b, king, step, position.turn)
}

function isLegal(position: Position, move: Move, checked: boolean): boolean {
  const king = position.king[position.turn]
  const start = from(move)
  const shields = start === king || LINE[128 + start - king] !== 0 || flag(move) === EN_PASSANT
  if (!checked && !shields) return true
  make(position, move)
  const legal = !exposed(position, move, checked)
  unmake(position, move)
  return legal
}

/** No position has more than 218 moves. */
export const newList = () => new Int32Array(256)
const SCRATCH = newList()

export function legalMoves(position: Position): Move[] {
  const checked = inCheck(position)
  return [...SCRATCH.subarray(0, pseudo(position, SCRATCH))].filter(m => isLegal(position, m, checked))
}

/** Has the side to move any legal move? Stops at the first. */
export function canMove(position: Position, checked: boolean): boolean {
  for (let half = 0; half < 2; half++) {
    for (let bits = position.men[position.turn + half]; bits; ) {
      const i = Math.clz32(bits)
      bits ^= 0x80000000 >>> i
      const n = movesFrom(position, SQUARES[32 * half + i], SCRATCH, 0)
      for (let i = 0; i < n; i++) if (isLegal(position, SCRATCH[i], checked)) return true
    }
  }
  return false
}

/** Too little on the board for any mate: the kings and at most one knight or bishop. */
export function insufficient({ b }: Position): boolean {
  const rest = SQUARES.map(sq => kindOf(b[sq])).filter(kind => kind && kind !== KING)
  return rest.length === 0 || (rest.length === 1 && (rest[0] === KNIGHT || rest[0] === BISHOP))
}

/** The worth of a colour's pieces, wherever they stand. */
export const materialOf = ({ b }: Position, color: number) =>
  SQUARES.reduce((sum, sq) => sum + (b[sq] & color ? VAL[kindOf(b[sq])] : 0), 0)
