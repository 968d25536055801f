import type { Point } from '../../kit/basics/geometry'
import { type Dir, DOWN, LEFT, RIGHT, UP } from '../../kit/play/steer'

export type Mirror = '/' | '\\'

/** Cells are numbered row by row from the top left. */
export type Board = {
  w: number
  h: number
  cells: string
  /** Mirrors at hand. */
  mirrors: number
  laser: number
  fires: Dir
  crystals: number[]
}

/** The player's mirrors by cell. */
export type Place = ReadonlyMap<number, Mirror>

export type Beam = {
  /** The crystals that it passes. */
  hit: Set<number>
  /** The cells that it enters, in order. */
  cells: number[]
  /** Its corners and all else on its way, in cells: whole numbers are the middle of one. */
  path: Point[]
}

export type Game = {
  board: Board
  place: Place
  beam: Beam
  /** The mirrors before each change, for undo. */
  history: Place[]
  hints: number
  /** Searched for at the first hint. */
  sol?: Place
}

const FIRES = new Map([
  ['>', RIGHT],
  ['<', LEFT],
  ['^', UP],
  ['v', DOWN],
])

export function makeBoard({ mirrors, rows }: { mirrors: number; rows: readonly string[] }): Board {
  const cells = rows.join('')
  const laser = cells.search(/[<>^v]/)
  const crystals = [...cells].flatMap((cell, k) => (cell === 'T' ? [k] : []))
  return { w: rows[0].length, h: rows.length, cells, mirrors, laser, fires: FIRES.get(cells[laser])!, crystals }
}

/** Follows the beam until a wall, the laser or the edge ends it, or it runs in a circle. */
export function trace({ w, h, cells, laser, fires }: Board, place: Place): Beam {
  let { x: dx, y: dy } = fires
  let x = laser % w
  let y = Math.floor(laser / w)
  const beam: Beam = { hit: new Set(), cells: [], path: [{ x, y }] }
  const entered = new Set<number>()
  for (;;) {
    x += dx
    y += dy
    const k = y * w + x
    const outside = x < 0 || x >= w || y < 0 || y >= h
    const content = place.get(k) ?? cells[k]
    if (outside || '#<>^v'.includes(content)) {
      beam.path.push({ x: x - dx / 2, y: y - dy / 2 })
      return beam
    }
    beam.path.push({ x, y })
    // One number for the cell and the direction together.
    const passage = 9 * k + 3 * dx + dy
    if (entered.has(passage)) return beam
    entered.add(passage)
    beam.cells.push(k)
    if (content === 'T') beam.hit.add(k)
    else if (content === '/') [dx, dy] = [-dy, -dx]
    else if (content === '\\') [dx, dy] = [dy, dx]
  }
}

/**
 * The fewest mirrors that light every crystal, if the board's number is enough. A mirror only counts where the beam
 * comes along, so the search follows it: at each free cell it turns either way or passes for good.
 */
export function solve(board: Board): Place | undefined {
  let best: Place | undefined
  function search(place: Place, decided: ReadonlySet<number>) {
    const { hit, cells } = trace(board, place)
    if (hit.size === board.crystals.length) {
      best = place
      return
    }
    const passed = new Set(decided)
    for (const k of cells) {
      if (place.size >= (best ? best.size - 1 : board.mirrors)) return
      if (board.cells[k] !== '.' || passed.has(k)) continue
      passed.add(k)
      search(new Map(place).set(k, '/'), passed)
      search(new Map(place).set(k, '\\'), passed)
    }
  }
  search(new Map(), new Set())
  return best
}

export function newGame(board: Board): Game {
  const place: Place = new Map()
  return { board, place, beam: trace(board, place), history: [], hints: 0 }
}

export const solved = ({ beam, board }: Game) => beam.hit.size === board.crystals.length

function lay(game: Game, place: Place) {
  game.place = place
  game.beam = trace(game.board, place)
}

function change(game: Game, k: number, mirror?: Mirror) {
  const place = new Map(game.place)
  if (mirror) place.set(k, mirror)
  else place.delete(k)
  game.history.push(game.place)
  lay(game, place)
}

/** A cell steps from empty to "/" to "\" to empty; a removal empties it at once. */
export function cycle(game: Game, k: number, removal = false): 'taken' | 'spent' | 'changed' {
  const { board, place } = game
  if (board.cells[k] !== '.') return 'taken'
  const mirror = place.get(k)
  if (!mirror && place.size >= board.mirrors) return 'spent'
  change(game, k, removal || mirror === '\\' ? undefined : mirror ? '\\' : '/')
  return 'changed'
}

export function undo(game: Game): boolean {
  const place = game.history.pop()
  if (place) lay(game, place)
  return !!place
}

export function clear(game: Game) {
  game.history.push(game.place)
  lay(game, new Map())
}

/** Takes away a mirror that is none of the solution's, else adds one that is missing: the first from the top left. */
export function hint(game: Game): { k: number; added: boolean } | undefined {
  game.sol ??= solve(game.board)
  if (!game.sol) return undefined
  const { place, sol } = game
  const strays = [...place.keys()].filter(k => place.get(k) !== sol.get(k))
  const missing = [...sol.keys()].filter(k => !place.has(k))
  const added = !strays.length
  const k = Math.min(...(added ? missing : strays))
  change(game, k, added ? sol.get(k) : undefined)
  game.hints++
  return { k, added }
}

export const starsFor = ({ hints }: Game) => Math.max(1, 3 - hints)
export const pointsFor = ({ hints }: Game, lv: number) => Math.max(20, 120 + 25 * lv - 40 * hints)
