/**
 * Bubbles hang from a ceiling that comes down, in rows set off by half a bubble. Lengths are in pixels of the canvas:
 * the flight of a shot is part of the rules.
 */

import type { Helpers } from '../../contract'
import type { Point } from '../../kit/basics/geometry'
import { clamp } from '../../kit/basics/number'
import { rng } from '../../kit/basics/random'

export const LEVELS = 15

/** Radius of a bubble and the way from one row to the next. */
export const R = 20
export const ROW = R * Math.sqrt(3)
const ROWS = 15
const COLS = 12
/** The walls, the ceiling before it first drops, and the line that no bubble may cross. */
export const LEFT = 160
export const RIGHT = LEFT + COLS * 2 * R
export const TOP = 22
export const DEAD = 500
export const LAUNCHER: Point = { x: 400, y: 552 }

/** A shot flies in steps of this length, and the aim guide takes the very same ones: it never lies. */
export const STEP = 6
/** Distance between two centres at which a shot sticks. A little overlap lets it slip through narrow gaps. */
const TOUCH = 1.8 * R
/** Radians between the flattest shot and the horizon. */
const FLATTEST = 0.1

/** Dropping this many bubbles at once earns a rainbow. */
const FEAST = 6

/** Colours are numbered from 0. The rainbow is only ever in the launcher or in flight. */
export const EMPTY = -1
export const RAINBOW = -2

export type Cell = { r: number; c: number }
export type Bubble = Cell & { color: number }
export type Shot = Point & { dx: number; dy: number }

export type Board = {
  grid: number[][]
  colors: number
  /** Shots from one drop of the ceiling to the next, and the drops so far. */
  dropEvery: number
  drop: number
  shots: number
  /** Shots in a row that popped something. */
  combo: number
  /** Bubbles at the start. */
  startCount: number
  /** In the launcher, and the one after it. */
  current: number
  next: number
}

export type Landing = Bubble & {
  rainbow: boolean
  touched: Cell[]
  /** What popped, nearest first, and what then lost its hold. */
  group: Bubble[]
  dropped: Bubble[]
  multiplier: number
  points: number
  lowered: boolean
  earned: boolean
  end?: 'clear' | 'lost'
}

type RandInt = Helpers['randInt']

const width = (r: number) => COLS - (r % 2)

/** The middle of a cell; `drop` may be on its way between two rows. */
export function centre({ r, c }: Cell, drop: number): Point {
  return { x: LEFT + R + 2 * R * c + (r % 2) * R, y: TOP + R + (drop + r) * ROW }
}

export const bubbles = ({ grid }: Board): Bubble[] =>
  grid.flatMap((row, r) => row.map((color, c) => ({ r, c, color }))).filter(({ color }) => color !== EMPTY)

/** The lower edge of the lowest bubble; 0 when there is none. */
export function lowest(board: Board, drop: number): number {
  const last = bubbles(board).at(-1)
  return last ? centre(last, drop).y + R : 0
}

// Layouts

/** Which cells are filled, by row, column, distance from the middle of the row, that middle, and the filled rows. */
const PATTERNS: ((r: number, c: number, d: number, mid: number, rows: number) => boolean)[] = [
  () => true,
  (r, _, d, _mid, rows) => r < rows - Math.floor(d / 1.6) || d < 1.5,
  (r, _, d, mid) => d <= mid - 0.55 * r + 2.5 || r < 2,
  (r, c) => (Math.floor(c / 3) + r) % 4 !== 3 || r < 2,
  (r, _, d, mid) => r < 2 || Math.abs(d - mid / 2) < 2.2,
]

const blocks = (r: number, c: number) => Math.floor(c / 2) + Math.floor(r / 2)
const COLORING: ((r: number, c: number, d: number, mid: number) => number)[] = [
  blocks,
  (_r, _c, d) => Math.floor(d / 1.5),
  blocks,
  (r, c) => 2 * Math.floor(c / 3) + Math.floor(r / 2),
  (r, c, _, mid) => r + (c < mid ? 0 : 2),
]

/** Board `i` of the levels, the same on every visit; give `random` for one that is new each time. */
export function makeBoard(i: number, randInt: RandInt, random = rng(4242 + 7717 * i)): Board {
  const rows = 5 + Math.min(4, Math.floor(i / 2))
  const colors = Math.min(6, 3 + Math.floor(i / 3))
  const kind = i % PATTERNS.length
  const anyColor = () => Math.floor(random() * colors)
  const shift = anyColor()
  const grid = Array.from({ length: ROWS }, (_, r) =>
    Array.from({ length: width(r) }, (_, c) => {
      const mid = (width(r) - 1) / 2
      const d = Math.abs(c - mid)
      if (r >= rows || !PATTERNS[kind](r, c, d, mid, rows)) return EMPTY
      return random() < 0.28 ? anyColor() : (COLORING[kind](r, c, d, mid) + shift) % colors
    }),
  )
  const dropEvery = Math.max(5, 9 - Math.floor(i / 3))
  const board: Board = { grid, colors, dropEvery, drop: 0, shots: 0, combo: 0, startCount: 0, current: 0, next: 0 }
  removeFloating(board)
  board.startCount = bubbles(board).length
  board.current = pick(board, randInt)
  board.next = pick(board, randInt)
  return board
}

/** A colour for the launcher: one that is still on the board. */
function pick(board: Board, randInt: RandInt): number {
  const present = [...new Set(board.grid.flat())].filter(color => color !== EMPTY)
  return present.length ? present[randInt(0, present.length - 1)] : randInt(0, board.colors - 1)
}

// Neighbours

/** In the order that decides which colour a rainbow takes among equals. */
function neighbours({ r, c }: Cell): Cell[] {
  const left = c - 1 + (r % 2)
  return [
    { r, c: c - 1 },
    { r, c: c + 1 },
    { r: r - 1, c: left },
    { r: r - 1, c: left + 1 },
    { r: r + 1, c: left },
    { r: r + 1, c: left + 1 },
  ].filter(n => n.r >= 0 && n.r < ROWS && n.c >= 0 && n.c < width(n.r))
}

const filled = ({ grid }: Board, cell: Cell) => neighbours(cell).filter(({ r, c }) => grid[r][c] !== EMPTY)

/** These cells and all that are connected to them through colours that `joins` accepts, nearest first. */
function spread({ grid }: Board, from: Cell[], joins: (color: number) => boolean): Bubble[] {
  const seen = new Set(from.map(({ r, c }) => COLS * r + c))
  const found = [...from]
  for (const cell of found) {
    for (const { r, c } of neighbours(cell)) {
      if (seen.has(COLS * r + c) || !joins(grid[r][c])) continue
      seen.add(COLS * r + c)
      found.push({ r, c })
    }
  }
  return found.map(({ r, c }) => ({ r, c, color: grid[r][c] }))
}

function groupAt(board: Board, cell: Cell): Bubble[] {
  const own = board.grid[cell.r][cell.c]
  return spread(board, [cell], color => color === own)
}

/** Takes away and gives back every bubble that no longer hangs from the top row. */
function removeFloating(board: Board): Bubble[] {
  const all = bubbles(board)
  const top = all.filter(({ r }) => r === 0)
  const held = new Set(spread(board, top, color => color !== EMPTY).map(({ r, c }) => COLS * r + c))
  const floating = all.filter(({ r, c }) => !held.has(COLS * r + c))
  for (const { r, c } of floating) board.grid[r][c] = EMPTY
  return floating
}

// Flight

/** The allowed angle nearest to this one: the launcher never points level or down. */
export const limit = (angle: number) => clamp(angle, FLATTEST - Math.PI, -FLATTEST)

export const launch = (angle: number): Shot => ({ ...LAUNCHER, dx: Math.cos(angle), dy: Math.sin(angle) })

/** Moves a shot by STEP and says what it met. */
export function fly(board: Board, shot: Shot): 'wall' | 'stop' | undefined {
  shot.x += STEP * shot.dx
  shot.y += STEP * shot.dy
  const inside = clamp(shot.x, LEFT + R, RIGHT - R)
  const bounced = inside !== shot.x
  if (bounced) {
    shot.x = inside
    shot.dx = -shot.dx
  }
  if (touches(board, shot)) return 'stop'
  return bounced ? 'wall' : undefined
}

function touches({ grid, drop }: Board, { x, y }: Point): boolean {
  const ceiling = TOP + drop * ROW
  if (y - R <= ceiling) return true
  const first = Math.max(0, Math.floor((y - ceiling - R) / ROW) - 1)
  for (let r = first; r < Math.min(ROWS, first + 4); r++) {
    const row = grid[r]
    const dy = y - (ceiling + R + r * ROW)
    const start = LEFT + R + (r % 2) * R
    for (let c = 0; c < row.length; c++) {
      if (row[c] !== EMPTY && Math.hypot(x - start - 2 * R * c, dy) < TOUCH) return true
    }
  }
  return false
}

/** The way of a shot, corner by corner, and the cell where it would stick. */
export function trace(board: Board, angle: number): { path: Point[]; cell?: Cell } {
  const shot = launch(angle)
  const path: Point[] = [{ ...LAUNCHER }]
  for (;;) {
    const met = fly(board, shot)
    if (met) path.push({ x: shot.x, y: shot.y })
    if (met === 'stop') return { path, cell: snap(board, shot) }
  }
}

/** The free cell nearest to the point that has something to hold on to. */
function snap(board: Board, { x, y }: Point): Cell | undefined {
  let best: Cell | undefined
  let least = Infinity
  board.grid.forEach((row, r) => {
    row.forEach((color, c) => {
      if (color !== EMPTY) return
      const at = centre({ r, c }, board.drop)
      const distance = Math.hypot(at.x - x, at.y - y)
      if (distance >= least || (r > 0 && !filled(board, { r, c }).length)) return
      least = distance
      best = { r, c }
    })
  })
  return best
}

// Landing

/** The colour with which a rainbow in the cell joins the largest group. */
function bestColor(board: Board, cell: Cell, randInt: RandInt): number {
  let best = EMPTY
  let most = 0
  for (const { r, c } of filled(board, cell)) {
    const color = board.grid[r][c]
    board.grid[cell.r][cell.c] = color
    const size = groupAt(board, cell).length
    if (size > most) [best, most] = [color, size]
  }
  board.grid[cell.r][cell.c] = EMPTY
  return most ? best : pick(board, randInt)
}

/** The launcher's bubble sticks near the point, with all that follows. Without a free cell there it is simply gone. */
export function land(board: Board, at: Point, randInt: RandInt): Landing | undefined {
  const cell = snap(board, at)
  if (!cell) return
  const { grid } = board
  const rainbow = board.current === RAINBOW
  const color = rainbow ? bestColor(board, cell, randInt) : board.current
  const touched = filled(board, cell)
  grid[cell.r][cell.c] = color

  let group = groupAt(board, cell)
  let dropped: Bubble[] = []
  if (group.length >= 3) {
    board.combo++
    for (const { r, c } of group) grid[r][c] = EMPTY
    dropped = removeFloating(board)
  } else {
    board.combo = 0
    group = []
  }
  const multiplier = Math.min(5, board.combo)
  const feast = dropped.length >= FEAST
  const points = (10 * group.length + (feast ? 50 : 30) * dropped.length) * multiplier

  board.shots++
  const lowered = board.shots % board.dropEvery === 0
  if (lowered) board.drop++
  board.current = board.next
  const earned = feast && board.current !== RAINBOW
  board.next = earned ? RAINBOW : pick(board, randInt)

  const bottom = lowest(board, board.drop)
  const end = bottom === 0 ? 'clear' : bottom > DEAD ? 'lost' : undefined
  return { ...cell, color, rainbow, touched, group, dropped, multiplier, points, lowered, earned, end }
}

export function swap(board: Board) {
  ;[board.current, board.next] = [board.next, board.current]
}

/** By the shots taken for each bubble that was there at the start. */
export function starsFor({ shots, startCount }: Board): number {
  const share = shots / Math.max(1, startCount)
  return share <= 0.34 ? 3 : share <= 0.5 ? 2 : 1
}
