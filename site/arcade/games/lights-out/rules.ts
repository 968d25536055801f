import { dice } from '../../kit/basics/random'

type Pack = {
  name: string
  /** Cells a side. */
  n: number
  count: number
  /** Presses that mix up the first and the last level. */
  min: number
  max: number
  /** The edges join up. */
  wrap: boolean
}

export const PACKS: readonly Pack[] = [
  { name: 'Starter 3×3', n: 3, count: 8, min: 2, max: 5, wrap: false },
  { name: 'Classic 5×5', n: 5, count: 15, min: 3, max: 13, wrap: false },
  { name: 'Expert 6×6', n: 6, count: 12, min: 7, max: 17, wrap: false },
  { name: 'Wrap 5×5', n: 5, count: 10, min: 3, max: 12, wrap: true },
]

/** Row by row, 1 where a light is on. */
export type Lights = number[]

/** `par` is the fewest presses that switch it off. */
export type Level = { n: number; wrap: boolean; lights: Lights; par: number }

export type Solution = { presses: number[]; count: number }

/** Column and row steps from a cell to those that its press flips. */
const DIRS = [
  [0, 0],
  [0, 1],
  [0, -1],
  [1, 0],
  [-1, 0],
]

/** The cell one step further; −1 beyond the edge of a board that has one. */
export function neighbour(n: number, i: number, dx: number, dy: number, wrap: boolean): number {
  const column = (i % n) + dx
  const row = Math.floor(i / n) + dy
  if (wrap) return ((row + n) % n) * n + ((column + n) % n)
  return column < 0 || column >= n || row < 0 || row >= n ? -1 : row * n + column
}

/** The cells that a press on cell i flips. */
export const flippedBy = (n: number, i: number, wrap: boolean) =>
  DIRS.map(([dx, dy]) => neighbour(n, i, dx, dy, wrap)).filter(cell => cell >= 0)

export function toggle(lights: Lights, n: number, i: number, wrap: boolean) {
  for (const cell of flippedBy(n, i, wrap)) lights[cell] ^= 1
}

export const litCount = (lights: Lights) => lights.reduce((sum, light) => sum + light, 0)

/**
 * The fewest presses that switch the board off; nothing when no presses do. Every light is an equation modulo 2 over the
 * presses around it. Solving them leaves some presses free, and all ways to set those are tried.
 */
export function solveMin(n: number, lights: Lights, wrap: boolean): Solution | undefined {
  const m = n * n
  const rows = lights.map((light, cell) => {
    const row = new Uint8Array(m + 1)
    for (const k of flippedBy(n, cell, wrap)) row[k] = 1
    row[m] = light
    return row
  })
  const pivots: { column: number; row: Uint8Array }[] = []
  const free: number[] = []
  for (let column = 0; column < m; column++) {
    const top = pivots.length
    const found = rows.findIndex((row, r) => r >= top && row[column])
    if (found < 0) {
      free.push(column)
      continue
    }
    const pivot = rows[found]
    rows[found] = rows[top]
    rows[top] = pivot
    for (const row of rows) {
      if (row !== pivot && row[column]) for (let c = column; c <= m; c++) row[c] ^= pivot[c]
    }
    pivots.push({ column, row: pivot })
  }
  if (rows.slice(pivots.length).some(row => row[m])) return undefined

  let best: Solution | undefined
  for (let mask = 0; mask < 1 << free.length; mask++) {
    const x = new Array<number>(m).fill(0)
    free.forEach((column, bit) => {
      x[column] = (mask >> bit) & 1
    })
    for (const { column, row } of pivots) x[column] = free.reduce((sum, f) => sum ^ (row[f] & x[f]), row[m])
    const count = litCount(x)
    if (!best || count < best.count) best = { presses: x, count }
  }
  return best
}

/** Level i of pack p, the same for everyone: the hardest of up to 60 boards mixed up by random presses. */
export function makeLevel(p: number, i: number): Level {
  const { n, count, min, max, wrap } = PACKS[p]
  const presses = Math.round(min + ((max - min) * i) / (count - 1))
  const { shuffle } = dice(9137 + 7919 * p + 104729 * i)
  let level: Level | undefined
  for (let attempt = 0; attempt < 60 && (level?.par ?? 0) < presses - 1; attempt++) {
    const lights: Lights = new Array(n * n).fill(0)
    const cells = shuffle(lights.map((_, cell) => cell))
    for (const cell of cells.slice(0, presses)) toggle(lights, n, cell, wrap)
    const par = solveMin(n, lights, wrap)!.count
    if (par > (level?.par ?? 0)) level = { n, wrap, lights, par }
  }
  return level!
}

export function starsFor(moves: number, par: number, usedHint: boolean): number {
  const stars = moves <= par ? 3 : moves <= 2 * par + 1 ? 2 : 1
  return usedHint ? Math.min(2, stars) : stars
}

/** One attempt at a level. */
export type Game = {
  level: Level
  lights: Lights
  /** The cells pressed so far. */
  history: number[]
  /** Stays on when the board is reset: the way is known now. */
  usedHint: boolean
}

export const newGame = (level: Level): Game => ({ level, lights: [...level.lights], history: [], usedHint: false })

/** Gives back the cells that went dark. */
export function press({ level: { n, wrap }, lights, history }: Game, cell: number): number[] {
  toggle(lights, n, cell, wrap)
  history.push(cell)
  return flippedBy(n, cell, wrap).filter(k => !lights[k])
}

/** Takes the last press back and says which it was. */
export function undo({ level: { n, wrap }, lights, history }: Game): number | undefined {
  const cell = history.pop()
  if (cell !== undefined) toggle(lights, n, cell, wrap)
  return cell
}

export function reset(game: Game) {
  game.lights = [...game.level.lights]
  game.history = []
}

/** A cell of the shortest way out; the one asked about, if it is on it. */
export function hint(game: Game, cell: number): number {
  const { n, wrap } = game.level
  const { presses } = solveMin(n, game.lights, wrap)!
  game.usedHint = true
  return presses[cell] ? cell : presses.indexOf(1)
}

export const starsOf = ({ history, level, usedHint }: Game) => starsFor(history.length, level.par, usedHint)
export const isPerfect = ({ history, level, usedHint }: Game) => history.length <= level.par && !usedHint
