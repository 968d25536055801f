/** Crates on a grid: cells are numbered row by row over the map's longest row. Drawing and input stay outside. */
import { type Dir, DOWN, LEFT, RIGHT, UP } from '../../kit/play/steer'
import type { LevelMap } from './levels'

export type Grid = {
  w: number
  h: number
  walls: ReadonlySet<number>
  targets: ReadonlySet<number>
  /** What the player could reach if there were no crates. */
  floor: ReadonlySet<number>
}

/** Where everything stands. `crates` keeps the order of the map. */
export type Position = { player: number; crates: readonly number[]; moves: number; pushes: number }

export type Game = Position & { grid: Grid; history: Position[]; redo: Position[] }

/** `crate` is the pushed or the stuck one, by its place in the list. */
export type Step = { kind: 'walk' } | { kind: 'wall' } | { kind: 'push' | 'blocked'; crate: number }

/** Of equally short ways the first in this order is taken. */
const DIRS = [RIGHT, LEFT, DOWN, UP]

export function newGame({ rows }: LevelMap): Game {
  const w = Math.max(...rows.map(row => row.length))
  const find = (signs: string) =>
    rows.flatMap((row, y) => [...row].flatMap((sign, x) => (signs.includes(sign) ? [y * w + x] : [])))
  const walls = new Set(find('#'))
  const [player] = find('@+')
  const floor = new Set([player])
  // A set that grows while it is walked: every cell is visited once. The maps are closed, so no step leaves them.
  for (const cell of floor) {
    for (const dir of DIRS) if (!walls.has(ahead(w, cell, dir))) floor.add(ahead(w, cell, dir))
  }
  const grid = { w, h: rows.length, walls, targets: new Set(find('.*+')), floor }
  return { grid, player, crates: find('$*'), moves: 0, pushes: 0, history: [], redo: [] }
}

/** The next cell in a direction. */
export const ahead = (w: number, cell: number, { x, y }: Dir) => cell + y * w + x

export const solved = ({ crates, grid }: Game) => crates.every(cell => grid.targets.has(cell))

const position = ({ player, crates, moves, pushes }: Position): Position => ({ player, crates, moves, pushes })

/** One step, pushing a crate that stands in the way; only "walk" and "push" change anything. */
export function move(game: Game, dir: Dir): Step {
  const { grid, crates } = game
  const next = ahead(grid.w, game.player, dir)
  if (grid.walls.has(next)) return { kind: 'wall' }
  const crate = crates.indexOf(next)
  const beyond = ahead(grid.w, next, dir)
  if (crate >= 0 && (grid.walls.has(beyond) || crates.includes(beyond))) return { kind: 'blocked', crate }

  game.history.push(position(game))
  game.redo = []
  game.player = next
  game.moves++
  if (crate < 0) return { kind: 'walk' }
  game.crates = crates.map((cell, i) => (i === crate ? beyond : cell))
  game.pushes++
  return { kind: 'push', crate }
}

function travel(game: Game, from: Position[], to: Position[]): boolean {
  const found = from.pop()
  if (!found) return false
  to.push(position(game))
  Object.assign(game, found)
  return true
}
export const undo = (game: Game) => travel(game, game.history, game.redo)
export const redo = (game: Game) => travel(game, game.redo, game.history)

/**
 * Can a crate here never reach a target? True in a corner, and along a wall that runs from corner to corner without a
 * target beside it.
 */
export function cornerStuck({ w, walls, targets, floor }: Grid, cell: number): boolean {
  if (targets.has(cell)) return false
  const wall = (dir: Dir, from = cell) => walls.has(ahead(w, from, dir))
  if ((wall(UP) || wall(DOWN)) && (wall(LEFT) || wall(RIGHT))) return true
  return [UP, DOWN, LEFT, RIGHT].some(side => {
    const along = side.x ? [UP, DOWN] : [LEFT, RIGHT]
    return along.every(dir => {
      for (let at = cell; floor.has(at); at = ahead(w, at, dir)) if (targets.has(at) || !wall(side, at)) return false
      return true
    })
  })
}

/** The shortest walk to a cell without touching a crate; nothing when there is none. */
export function pathTo({ grid, player, crates }: Game, goal: number): Dir[] | undefined {
  const { w, floor } = grid
  const cameBy = new Map<number, Dir | undefined>([[player, undefined]])
  for (const cell of cameBy.keys()) {
    if (cell === goal) break
    for (const dir of DIRS) {
      const next = ahead(w, cell, dir)
      if (floor.has(next) && !crates.includes(next) && !cameBy.has(next)) cameBy.set(next, dir)
    }
  }
  if (!cameBy.has(goal)) return undefined
  const path: Dir[] = []
  for (let dir = cameBy.get(goal); dir; dir = cameBy.get(goal)) {
    path.unshift(dir)
    goal -= dir.y * w + dir.x
  }
  return path
}

/** The shortest walk to a side from which the crate can be pushed. */
export function pathBehind(game: Game, crate: number): Dir[] | undefined {
  const { w, floor } = game.grid
  const free = (cell: number) => floor.has(cell) && !game.crates.includes(cell)
  const paths = DIRS.flatMap(dir => {
    const behind = crate - dir.y * w - dir.x
    return free(ahead(w, crate, dir)) && free(behind) ? [pathTo(game, behind)] : []
  })
  return paths.reduce((best, path) => (path && (!best || path.length < best.length) ? path : best), undefined)
}

/** The most moves that still earn three and two stars. */
export const threeStars = (par: number) => par + Math.ceil(0.1 * par)
export const twoStars = (par: number) => Math.ceil(1.6 * par)

export function starsFor(moves: number, par: number): number {
  return moves <= threeStars(par) ? 3 : moves <= twoStars(par) ? 2 : 1
}
