import type { Helpers } from '../../contract'
import type { Point } from '../../kit/basics/geometry'

export const COLS = 10
export const ROWS = 20
/** Seconds that a piece may rest before it locks, and how often a shift or turn grants them anew. */
const LOCK_DELAY = 0.5
const MOST_RESETS = 15
/** Seconds a row under soft drop, unless gravity is faster. */
const SOFT = 0.04
/** Points on level 1 for clearing so many rows at once. */
const BASE = [0, 100, 300, 500, 800]

const pieces = {
  I: ['....', '####', '....', '....'],
  O: ['.##.', '.##.', '....', '....'],
  T: ['.#.', '###', '...'],
  S: ['.##', '##.', '...'],
  Z: ['##.', '.##', '...'],
  J: ['#..', '###', '...'],
  L: ['..#', '###', '...'],
}
export type Letter = keyof typeof pieces
export const LETTERS = Object.keys(pieces) as Letter[]

/** The square box of each piece and the four cells that it fills in there when it comes in. */
export const SHAPES = Object.fromEntries(
  LETTERS.map(letter => {
    const rows = pieces[letter]
    const cells = rows.flatMap((row, y) => Array.from(row).flatMap((c, x) => (c === '#' ? [{ x, y }] : [])))
    return [letter, { size: rows.length, cells }]
  }),
) as Record<Letter, { size: number; cells: Point[] }>

/** `x` and `y` are the place of the box in the well; its cells may lie above the top row. */
export type Piece = { letter: Letter; cells: Point[]; x: number; y: number }

export type Game = {
  shuffle: Helpers['shuffle']
  /** Row by row from the top; a cell keeps the letter of the piece that locked there. */
  grid: (Letter | undefined)[][]
  current: Piece
  bag: Letter[]
  queue: Letter[]
  hold?: Letter
  /** Until the next lock. */
  holdUsed: boolean
  /** Seconds gathered towards the next row of the fall, and spent at rest. */
  fall: number
  lockT: number
  resets: number
  lines: number
  level: number
  /** Locks in a row that cleared something, less one; −1 when the last one didn't. */
  combo: number
  /** The last clear was one of four rows. */
  b2b: boolean
  dead: boolean
}

export type Clear = {
  kind: 'clear'
  points: number
  /** The cleared rows with what stood in them, the topmost first. */
  rows: { y: number; letters: Letter[] }[]
  combo: number
  b2b: boolean
  perfect: boolean
}
export type Event =
  | Clear
  | { kind: 'fell'; points: number }
  | { kind: 'dropped'; points: number; piece: Piece; from: number }
  | { kind: 'locked' }
  | { kind: 'level' }
  | { kind: 'over' }

export function newGame({ shuffle }: Pick<Helpers, 'shuffle'>): Game {
  const game: Game = {
    shuffle,
    grid: Array.from({ length: ROWS }, emptyRow),
    // `spawn` brings the first one.
    current: undefined!,
    bag: [],
    queue: [],
    holdUsed: false,
    fall: 0,
    lockT: 0,
    resets: 0,
    lines: 0,
    level: 1,
    combo: -1,
    b2b: false,
    dead: false,
  }
  spawn(game)
  return game
}

const emptyRow = (): Game['grid'][number] => new Array(COLS).fill(undefined)

/** Every seven pieces hold each letter once. */
function draw7(game: Game): Letter {
  if (!game.bag.length) game.bag = game.shuffle([...LETTERS])
  return game.bag.pop()!
}

/** Brings in the next piece, or the one that comes back from the hold. */
function spawn(game: Game, letter?: Letter): Event[] {
  const fill = () => {
    while (game.queue.length < 4) game.queue.push(draw7(game))
  }
  fill()
  const next = letter ?? game.queue.shift()!
  fill()
  game.current = { letter: next, cells: SHAPES[next].cells, x: 3, y: next === 'I' ? -1 : 0 }
  game.fall = game.lockT = game.resets = 0
  return fits(game, game.current) ? [] : finish(game)
}

function finish(game: Game): Event[] {
  game.dead = true
  return [{ kind: 'over' }]
}

/** The cells of a piece in the well. */
export const cellsOf = ({ cells, x, y }: Piece): Point[] => cells.map(cell => ({ x: x + cell.x, y: y + cell.y }))

function fits({ grid }: Game, piece: Piece): boolean {
  return cellsOf(piece).every(({ x, y }) => x >= 0 && x < COLS && y < ROWS && (y < 0 || !grid[y][x]))
}

/** Puts the piece there if there is room. */
function place(game: Game, change: Partial<Piece>): boolean {
  const { current } = game
  if (!fits(game, { ...current, ...change })) return false
  Object.assign(current, change)
  return true
}

function resetLock(game: Game) {
  if (game.resets === MOST_RESETS) return
  game.lockT = 0
  game.resets++
}

export const fallRow = (game: Game): boolean => place(game, { y: game.current.y + 1 })

export function shift(game: Game, dx: number): boolean {
  const moved = place(game, { x: game.current.x + dx })
  if (moved) resetLock(game)
  return moved
}

/** A quarter turn, 1 clockwise; where there is no room the piece may step aside, up or down. */
export function rotate(game: Game, dir: 1 | -1): boolean {
  const { letter, cells, x, y } = game.current
  if (letter === 'O') return false
  const last = SHAPES[letter].size - 1
  const turned = cells.map(c => (dir > 0 ? { x: last - c.y, y: c.x } : { x: c.y, y: last - c.x }))
  for (const dy of [0, -1, 1]) {
    for (const dx of [0, -1, 1, -2, 2]) {
      if (!place(game, { cells: turned, x: x + dx, y: y + dy })) continue
      resetLock(game)
      return true
    }
  }
  return false
}

/** The row where the piece would land. */
export function ghostY(game: Game): number {
  const ghost = { ...game.current }
  while (fits(game, ghost)) ghost.y++
  return ghost.y - 1
}

export function hardDrop(game: Game): Event[] {
  const { current } = game
  const from = current.y
  current.y = ghostY(game)
  return [{ kind: 'dropped', points: 2 * (current.y - from), piece: current, from }, ...lock(game)]
}

/** Changes the piece for the one in the hold, or for the next; nothing when that was done since the last lock. */
export function hold(game: Game): Event[] | undefined {
  if (game.holdUsed) return undefined
  const back = game.hold
  game.hold = game.current.letter
  game.holdUsed = true
  return spawn(game, back)
}

/** Seconds a row. */
const gravity = ({ level }: Pick<Game, 'level'>) => Math.max(0.035, 0.8 * 0.82 ** (level - 1))

export function advance(game: Game, dt: number, soft: boolean): Event[] {
  const interval = soft ? Math.min(SOFT, gravity(game)) : gravity(game)
  // What was gathered at a slower pace counts for one row at most: soft drop starts with a step, not with a plunge.
  game.fall = Math.min(game.fall, interval) + dt
  const events: Event[] = []
  while (game.fall >= interval) {
    game.fall -= interval
    if (!fallRow(game)) break
    if (soft) events.push({ kind: 'fell', points: 1 })
  }
  const rests = !fits(game, { ...game.current, y: game.current.y + 1 })
  game.lockT = rests ? game.lockT + dt : 0
  return game.lockT > LOCK_DELAY ? [...events, ...lock(game)] : events
}

function lock(game: Game): Event[] {
  const { current, grid } = game
  const cells = cellsOf(current)
  for (const { x, y } of cells) if (y >= 0) grid[y][x] = current.letter
  if (cells.some(({ y }) => y < 0)) return finish(game)
  game.holdUsed = false
  const full = grid.flatMap((row, y) => (row.every(Boolean) ? [y] : []))
  if (!full.length) game.combo = -1
  const events: Event[] = full.length ? clear(game, full) : [{ kind: 'locked' }]
  return [...events, ...spawn(game)]
}

function clear(game: Game, full: number[]): Event[] {
  const { grid, level } = game
  const rows = full.map(y => ({ y, letters: grid[y] as Letter[] }))
  for (const y of full) {
    grid.splice(y, 1)
    grid.unshift(emptyRow())
  }
  const four = full.length === 4
  const combo = ++game.combo
  const b2b = four && game.b2b
  const perfect = grid.every(row => !row.some(Boolean))
  let points = (BASE[full.length] + 50 * combo) * level
  if (b2b) points = Math.round(1.5 * points)
  if (perfect) points += 2000 * level
  game.b2b = four
  game.lines += full.length
  game.level = Math.max(level, Math.floor(game.lines / 10) + 1)
  const events: Event[] = [{ kind: 'clear', points, rows, combo, b2b, perfect }]
  return game.level > level ? [...events, { kind: 'level' }] : events
}
