import { type Dir, DOWN, LEFT, RIGHT, UP } from '../../kit/play/steer'

/** Cells are numbered row by row from the top left. */
export type Pond = {
  w: number
  h: number
  cells: string
  /** The fewest slides from the start to the flag. */
  par: number
}

export type Game = {
  pond: Pond
  /** Where the penguin stands, or will stand when it stops. */
  at: number
  /** The cells it left, one for each slide. */
  history: number[]
  hints: number
}

export const makePond = ({ par, rows }: { par: number; rows: readonly string[] }): Pond => ({
  w: rows[0].length,
  h: rows.length,
  cells: rows.join(''),
  par,
})

export const newGame = (pond: Pond): Game => ({ pond, at: pond.cells.indexOf('S'), history: [], hints: 0 })

/** Where a slide ends: before a rock or the edge, on snow or on the flag. */
export function slideEnd({ w, h, cells }: Pond, from: number, { x: dx, y: dy }: Dir): number {
  let x = from % w
  let y = Math.floor(from / w)
  for (;;) {
    const [nextX, nextY] = [x + dx, y + dy]
    const beyond = nextX < 0 || nextX >= w || nextY < 0 || nextY >= h
    if (beyond || cells[nextY * w + nextX] === '#') return y * w + x
    x = nextX
    y = nextY
    if ('*G'.includes(cells[y * w + x])) return y * w + x
  }
}

/** The fewest slides from a cell to the flag; nothing when there is no way. */
export function route(pond: Pond, from: number): Dir[] | undefined {
  const ways = new Map<number, Dir[]>([[from, []]])
  // A map is walked in the order of insertion, also through what is added meanwhile.
  for (const [at, way] of ways) {
    if (pond.cells[at] === 'G') return way
    for (const dir of [RIGHT, LEFT, DOWN, UP]) {
      const end = slideEnd(pond, at, dir)
      if (!ways.has(end)) ways.set(end, [...way, dir])
    }
  }
  return undefined
}

/** false when the penguin can't move that way. */
export function slide(game: Game, dir: Dir): boolean {
  const end = slideEnd(game.pond, game.at, dir)
  if (end === game.at) return false
  game.history.push(game.at)
  game.at = end
  return true
}

export function undo(game: Game): boolean {
  const at = game.history.pop()
  if (at === undefined) return false
  game.at = at
  return true
}

const over = ({ history, pond }: Game) => history.length - pond.par

/** Whoever asked for a hint gets one star. */
export function starsFor(game: Game): number {
  if (game.hints || over(game) > 2) return 1
  return over(game) > 0 ? 2 : 3
}

export const pointsFor = (game: Game, lv: number) => Math.max(20, 100 + 20 * lv - 15 * over(game) - 30 * game.hints)
