/**
 * The mine field. Cells are numbered row by row. The mines are laid at the first reveal, around the cell that the player
 * chose, and if possible so that logic alone clears the field from there.
 */
import type { Helpers } from '../../contract'

type Shuffle = Helpers['shuffle']

/** `size` is the side of a cell in pixels. */
export const LEVELS = [
  { name: 'Easy', columns: 9, rows: 9, mines: 10, size: 48 },
  { name: 'Medium', columns: 16, rows: 12, mines: 32, size: 38 },
  { name: 'Hard', columns: 22, rows: 14, mines: 62, size: 34 },
  { name: 'Expert', columns: 24, rows: 15, mines: 82, size: 31 },
]
/** Seconds that a hint adds to the clock. */
const HINT_TIME = 15
/** Seconds between two reveals that still count as one quick sweep. */
export const RUSH_TIME = 1.5
/** How many layouts are tried for one without guesses. */
const TRIES = 3000

export type Game = {
  level: number
  columns: number
  rows: number
  mines: number
  /** The neighbours of every cell. */
  near: readonly (readonly number[])[]
  mine: boolean[]
  /** How many neighbours are mines. */
  counts: number[]
  open: boolean[]
  flag: boolean[]
  placed: boolean
  /** Safe cells revealed. */
  opened: number
  state: 'play' | 'won' | 'lost'
  /** Seconds since the first reveal, those added by hints included. */
  time: number
  hints: number
  /** The cell that the last hint points at, −1 for none. */
  hintCell: number
  lastCell: number
  /** Quick reveals in a row, and when the last one was made. */
  rush: number
  rushAt: number
}

export type Event =
  | { kind: 'opened'; from: number; cells: number[]; bonus: number }
  | { kind: 'flagged'; cell: number; on: boolean }
  | { kind: 'refused' }
  | { kind: 'hinted'; cost: number }
  /** `flagged`: the mines that had no flag yet. */
  | { kind: 'won'; flagged: number[] }
  /** `chain`: the other mines, the nearest first. */
  | { kind: 'lost'; cell: number; chain: number[] }

export function newGame(level: number): Game {
  const { columns, rows, mines } = LEVELS[level]
  const all = <T>(value: T) => Array<T>(columns * rows).fill(value)
  return {
    level,
    columns,
    rows,
    mines,
    near: neighbours(columns, rows),
    mine: all(false),
    counts: all(0),
    open: all(false),
    flag: all(false),
    placed: false,
    opened: 0,
    state: 'play',
    time: 0,
    hints: 0,
    hintCell: -1,
    lastCell: -1,
    rush: 0,
    rushAt: -Infinity,
  }
}

function neighbours(columns: number, rows: number): number[][] {
  return Array.from({ length: columns * rows }, (_, cell) => {
    const near: number[] = []
    for (let r = Math.floor(cell / columns) - 1, last = r + 2; r <= last; r++) {
      for (let c = (cell % columns) - 1, end = c + 2; c <= end; c++) {
        const other = r * columns + c
        if (r >= 0 && r < rows && c >= 0 && c < columns && other !== cell) near.push(other)
      }
    }
    return near
  })
}

export const safeCells = ({ mine, mines }: Game) => mine.length - mines
export const flags = ({ flag }: Game) => flag.filter(Boolean).length

const numbers = (near: Game['near'], mine: readonly boolean[]) =>
  near.map(around => around.reduce((sum, cell) => sum + Number(mine[cell]), 0))

/** Lays the mines, none of them next to `safe`. `inTime` ends the search for a layout without guesses. */
export function place(game: Game, safe: number, shuffle: Shuffle, inTime: () => boolean) {
  const { near, mines } = game
  const free = [...near.keys()].filter(cell => cell !== safe && !near[safe].includes(cell))
  for (let tries = 0; !tries || (tries < TRIES && inTime()); tries++) {
    const mine = near.map(() => false)
    for (const cell of shuffle(free).slice(0, mines)) mine[cell] = true
    const found = solvable(near, mine, safe)
    // The first layout is the one to fall back on.
    if (!tries || found) game.mine = mine
    if (found) break
  }
  game.counts = numbers(near, game.mine)
  game.placed = true
}

// Logic

const SAFE = 1
const MINE = 2

/**
 * Settles what the shown numbers decide, one by one or, when that leads nowhere, in pairs. `marks` holds what is known
 * of every cell; `safe` is told of each cell that can't be a mine. False when nothing more follows.
 */
function reason(
  near: Game['near'],
  counts: readonly number[],
  marks: Uint8Array,
  shown: (cell: number) => boolean,
  safe: (cell: number) => void,
): boolean {
  /** So many of these cells are mines. */
  const clues: { cells: number[]; need: number }[] = []
  let progress = false
  function settle(cells: readonly number[], need: number): boolean {
    if (need !== 0 && need !== cells.length) return false
    for (const cell of cells) {
      if (need) marks[cell] = MINE
      else safe(cell)
    }
    return true
  }
  for (let cell = 0; cell < counts.length; cell++) {
    if (!counts[cell] || !shown(cell)) continue
    const cells: number[] = []
    let need = counts[cell]
    for (const other of near[cell]) {
      if (!marks[other]) cells.push(other)
      else if (marks[other] === MINE) need--
    }
    if (!cells.length) continue
    if (settle(cells, need)) progress = true
    else clues.push({ cells, need })
  }
  if (progress) return true
  for (const a of clues) {
    for (const b of clues) {
      if (b.cells.length <= a.cells.length || !a.cells.every(cell => b.cells.includes(cell))) continue
      const rest = b.cells.filter(cell => !a.cells.includes(cell))
      if (settle(rest, b.need - a.need)) return true
    }
  }
  return false
}

/** Can the field be cleared from `start` without a guess? */
export function solvable(near: Game['near'], mine: readonly boolean[], start: number): boolean {
  const counts = numbers(near, mine)
  const marks = new Uint8Array(counts.length)
  let closed = mine.filter(is => !is).length
  function open(from: number) {
    const stack = [from]
    for (let cell = stack.pop(); cell !== undefined; cell = stack.pop()) {
      if (marks[cell]) continue
      marks[cell] = SAFE
      closed--
      if (!counts[cell]) stack.push(...near[cell])
    }
  }
  open(start)
  while (closed && reason(near, counts, marks, cell => marks[cell] === SAFE, open));
  return !closed
}

/** The closed cells that the visible numbers prove safe. */
export function deduceSafe({ near, counts, mine, open }: Game): number[] {
  const marks = Uint8Array.from(open, (is, cell) => (is && !mine[cell] ? SAFE : 0))
  const shown = (cell: number) => open[cell] && !mine[cell]
  const safe = (cell: number) => {
    marks[cell] = SAFE
  }
  while (reason(near, counts, marks, shown, safe));
  return [...marks.keys()].filter(cell => marks[cell] === SAFE && !open[cell])
}

// The player's actions

/** Acts on a cell: an open one is chorded, a closed one flagged or revealed. `lay` lays the mines before the first. */
export function act(game: Game, cell: number, asFlag: boolean, lay: (safe: number) => void): Event[] {
  if (game.state !== 'play') return []
  game.lastCell = cell
  if (game.open[cell]) return chord(game, cell)
  if (asFlag) return toggleFlag(game, cell)
  if (!game.placed && !game.flag[cell]) lay(cell)
  return reveal(game, cell)
}

function toggleFlag({ flag }: Game, cell: number): Event[] {
  flag[cell] = !flag[cell]
  return [{ kind: 'flagged', cell, on: flag[cell] }]
}

function reveal(game: Game, from: number): Event[] {
  const { near, mine, counts, open, flag, time } = game
  if (open[from] || flag[from]) return []
  if (mine[from]) return lose(game, from)
  const cells: number[] = []
  const stack = [from]
  for (let cell = stack.pop(); cell !== undefined; cell = stack.pop()) {
    if (open[cell] || flag[cell]) continue
    open[cell] = true
    cells.push(cell)
    if (!counts[cell]) stack.push(...near[cell])
  }
  game.opened += cells.length
  game.rush = time - game.rushAt < RUSH_TIME ? game.rush + 1 : 0
  game.rushAt = time
  const bonus = game.rush >= 4 ? Math.min(10, game.rush - 3) : 0
  const opened: Event = { kind: 'opened', from, cells, bonus }
  return game.opened === safeCells(game) ? [opened, ...win(game)] : [opened]
}

/** Reveals around a number that has all its flags. A wrong flag is paid for. */
function chord(game: Game, cell: number): Event[] {
  const { near, counts, flag } = game
  if (!counts[cell]) return []
  if (near[cell].filter(other => flag[other]).length !== counts[cell]) return [{ kind: 'refused' }]
  const events: Event[] = []
  for (const other of near[cell]) if (game.state === 'play') events.push(...reveal(game, other))
  return events
}

function win(game: Game): Event[] {
  game.state = 'won'
  const bare = [...game.mine.keys()].filter(cell => game.mine[cell] && !game.flag[cell])
  for (const cell of bare) game.flag[cell] = true
  return [{ kind: 'won', flagged: bare }]
}

function lose(game: Game, cell: number): Event[] {
  game.state = 'lost'
  game.open[cell] = true
  const chain = [...game.mine.keys()].filter(other => game.mine[other] && other !== cell)
  chain.sort((a, b) => distance(game, cell, a) - distance(game, cell, b))
  return [{ kind: 'lost', cell, chain }]
}

/** In cells, as the crow flies. */
export function distance({ columns }: Pick<Game, 'columns'>, a: number, b: number): number {
  return Math.hypot((a % columns) - (b % columns), Math.floor(a / columns) - Math.floor(b / columns))
}

/** Points at a safe cell: a provable one if there is any, else one beside the open ground. */
export function hint(game: Game, randInt: Helpers['randInt']): Event[] {
  const { near, mine, open, flag, columns, rows } = game
  if (game.state !== 'play') return []
  if (!game.placed) {
    game.hintCell = Math.floor(rows / 2) * columns + Math.floor(columns / 2)
    return [{ kind: 'hinted', cost: 0 }]
  }
  const closed = [...mine.keys()].filter(cell => !mine[cell] && !open[cell])
  const proven = deduceSafe(game).filter(cell => !flag[cell])
  const beside = closed.filter(cell => !flag[cell] && near[cell].some(other => open[other]))
  const choice = proven.length ? proven : beside.length ? beside : closed.slice(0, 1)
  game.hintCell = choice[randInt(0, choice.length - 1)]
  game.hints++
  game.time += HINT_TIME
  return [{ kind: 'hinted', cost: HINT_TIME }]
}

/** What a cleared field adds to the points of its reveals. */
export function bonusOf({ level, time, hints }: Game): number {
  const rank = level + 1
  const seconds = Math.max(1, Math.floor(time))
  return Math.max(0, Math.max(0, 300 * rank - seconds) * 5 * rank - 100 * hints)
}
