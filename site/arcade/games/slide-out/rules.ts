import type { Level } from './levels'

/** Columns and rows of the car park. */
export const N = 6
/** The row of the red car and of the exit at its right end. */
export const EXIT_ROW = 2

export type Car = {
  id: string
  /** Lies across, not up and down. */
  across: boolean
  len: number
  /** The row of a car that lies across, else the column. */
  lane: number
  /** How far along its lane its first cell is. */
  at: number
}

export type Game = {
  level: Level
  /** In the order of their letters: the red car comes first. */
  cars: Car[]
  /** Slides and undos. */
  moves: number
  /** Where the cars were before each slide. */
  history: number[][]
  hints: number
}

/** A slide of one car, however far: its index and its new place in its lane. */
export type Move = { car: number; to: number }

export function parse(rows: string): Car[] {
  const cells = rows.replaceAll(' ', '')
  const ids = [...new Set(cells.replaceAll('.', ''))].sort()
  return ids.map(id => {
    const first = cells.indexOf(id)
    const across = cells[first + 1] === id
    const [x, y] = [first % N, Math.floor(first / N)]
    return { id, across, len: cells.split(id).length - 1, lane: across ? y : x, at: across ? x : y }
  })
}

export const newGame = (level: Level): Game => ({ level, cars: parse(level.rows), moves: 0, history: [], hints: 0 })

/** The cell that a car covers when it is at that place of its lane. */
const cell = ({ across, lane }: Car, at: number) => (across ? lane * N + at : at * N + lane)

export function covers(car: Car, at: number): boolean {
  for (let k = 0; k < car.len; k++) if (cell(car, car.at + k) === at) return true
  return false
}

function occupied(cars: readonly Car[], places: readonly number[]): boolean[] {
  const taken: boolean[] = Array(N * N).fill(false)
  cars.forEach((car, i) => {
    for (let k = 0; k < car.len; k++) taken[cell(car, places[i] + k)] = true
  })
  return taken
}

/** The first and the last place that a car at `at` can reach in one slide. */
function run(car: Car, at: number, taken: readonly boolean[]): [number, number] {
  let [low, high] = [at, at]
  while (low > 0 && !taken[cell(car, low - 1)]) low--
  while (high + car.len < N && !taken[cell(car, high + car.len)]) high++
  return [low, high]
}

const places = (cars: readonly Car[]) => cars.map(({ at }) => at)

export const range = ({ cars }: Game, car: Car) => run(car, car.at, occupied(cars, places(cars)))

/** The caller keeps `to` within the car's range. false when the car stays where it is. */
export function move(game: Game, car: Car, to: number): boolean {
  if (to === car.at) return false
  game.history.push(places(game.cars))
  game.moves++
  car.at = to
  return true
}

/** Takes a slide back, which is a move as well. */
export function undo(game: Game): boolean {
  const before = game.history.pop()
  if (!before) return false
  game.cars.forEach((car, i) => {
    car.at = before[i]
  })
  game.moves++
  return true
}

const isFree = (red: Car, at: number) => at + red.len === N

export const escaped = ({ cars: [red] }: Game) => isFree(red, red.at)

/** The slides of a shortest way out; none when the red car is out or locked in. */
export function solve(cars: readonly Car[]): Move[] {
  // A position is one number with a base 8 digit for each car: bits would not hold them all.
  const digit = cars.map((_, i) => 8 ** i)
  const read = (key: number) => digit.map(value => Math.floor(key / value) % 8)
  const start = places(cars).reduce((key, at, i) => key + at * digit[i], 0)
  if (isFree(cars[0], cars[0].at)) return []
  const cameFrom = new Map<number, number>([[start, -1]])

  /** Follows the way back to the start. */
  function trace(key: number): Move[] {
    const before = cameFrom.get(key)!
    if (before < 0) return []
    const [from, to] = [read(before), read(key)]
    const car = to.findIndex((at, i) => at !== from[i])
    return [...trace(before), { car, to: to[car] }]
  }

  // The map grows while it is read, in the order in which positions are found: nearest first.
  for (const key of cameFrom.keys()) {
    const now = read(key)
    const taken = occupied(cars, now)
    for (const [i, car] of cars.entries()) {
      const at = now[i]
      const [low, high] = run(car, at, taken)
      const reach = (to: number) => {
        const next = key + (to - at) * digit[i]
        if (!cameFrom.has(next)) cameFrom.set(next, key)
        return next
      }
      for (let to = at - 1; to >= low; to--) reach(to)
      for (let to = at + 1; to <= high; to++) {
        const next = reach(to)
        if (i === 0 && isFree(car, to)) return trace(next)
      }
    }
  }
  return []
}

/** Up to three moves over par are worth two stars; whoever asked for a hint gets one. */
export function starsFor({ hints, moves, level: { par } }: Game): number {
  return hints || moves > par + 3 ? 1 : moves > par ? 2 : 3
}

export function pointsFor({ hints, moves, level: { par } }: Game, lv: number): number {
  return Math.max(20, 100 + 25 * lv - 10 * (moves - par) - 30 * hints)
}
