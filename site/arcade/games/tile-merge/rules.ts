import type { Helpers } from '../../contract'
import { clamp } from '../../kit/basics/number'
import { isRecord, whole } from '../../kit/basics/saved'
import type { Dir } from '../../kit/play/steer'

export const SIZES = [3, 4, 5, 6]
/** Moves that can be taken back. */
const DEPTH = 30
/** A wild tile comes on boards of this size and up, after so many moves, with this chance for each new tile. */
const WILD = { size: 4, moves: 12, chance: 0.035 }
/** What making the goal tile is worth. */
const GOAL_POINTS = 1000

/** The wild tile's value is 0: it doubles any number it meets. */
export type Tile = {
  v: number
  cell: number
  /** The cell it left in the last move. */
  from: number
  /** What it becomes when it has arrived; 0 without a merge. */
  next: number
  /** On its way into another tile. */
  gone: boolean
}

export type Game = {
  n: number
  /** Those that are gone stay until the move has settled. */
  tiles: Tile[]
  score: number
  moves: number
  /** Merging moves in a row. */
  streak: number
  /** The goal tile has been made. */
  reached: boolean
  /** The tiles of a move are on their way. */
  sliding: boolean
  /** No move is left. */
  over: boolean
  history: Snapshot[]
}

/** A game as it is stored; among the cells, row by row, 0 is empty and −1 the wild tile. */
export type Saved = { cells: number[]; moves: number; score: number; reached: boolean }
type Snapshot = Saved & { streak: number }

/** What a move earned; `streakLost` is the streak that it ended. */
export type Slide = { points: number; merges: number; bonus: number; streakLost: number }
export type Settled = { merged: { tile: Tile; wild: boolean }[]; fresh?: Tile; goal: boolean }

type Chance = Pick<Helpers, 'rand' | 'randInt'>

export const goalOf = (n: number) => (n === 3 ? 256 : 2048)
export const maxTile = ({ tiles }: Game) => Math.max(0, ...tiles.map(tile => tile.next || tile.v))

const tileAt = (v: number, cell: number): Tile => ({ v, cell, from: cell, next: 0, gone: false })

function restore(n: number, { cells, ...rest }: Snapshot, history: Snapshot[] = []): Game {
  const tiles = cells.flatMap((v, cell) => (v ? [tileAt(Math.max(0, v), cell)] : []))
  return { n, tiles, ...rest, sliding: false, over: false, history }
}

export function newGame(n: number, chance: Chance): Game {
  const game = restore(n, { cells: [], score: 0, moves: 0, streak: 0, reached: false })
  spawn(game, chance)
  spawn(game, chance)
  return game
}

export function save({ n, tiles, moves, score, reached }: Game): Saved {
  const cells = Array(n * n).fill(0)
  for (const { v, cell } of tiles) cells[cell] = v || -1
  return { cells, moves, score, reached }
}

/** The stored game, unless there is none that can be played on. */
export function resume(n: number, stored: unknown): Game | undefined {
  if (!isRecord(stored) || !Array.isArray(stored.cells) || stored.cells.length !== n * n) return undefined
  const isValue = (v: unknown) => v === -1 || (Number(v) >= 2 && Number.isInteger(Math.log2(Number(v))))
  const game = restore(n, {
    cells: stored.cells.map(v => (isValue(v) ? Number(v) : 0)),
    moves: whole(stored.moves, 0),
    score: whole(stored.score, 0),
    reached: stored.reached === true,
    streak: 0,
  })
  return game.tiles.length && canMove(game) ? game : undefined
}

/** Equal numbers merge, and the wild tile with any number, but not with another wild one. */
const canMerge = (a: Tile, b: Tile) => (a.v === b.v ? a.v > 0 : !a.v || !b.v)

function layout({ n, tiles }: Game): (Tile | undefined)[] {
  const grid = Array(n * n).fill(undefined)
  for (const tile of tiles) if (!tile.gone) grid[tile.cell] = tile
  return grid
}

export function canMove(game: Game): boolean {
  const { n } = game
  const grid = layout(game)
  return grid.some((tile, cell) => {
    const right = cell % n < n - 1 && grid[cell + 1]
    const below = grid[cell + n]
    return !tile || (right && canMerge(tile, right)) || (below && canMerge(tile, below))
  })
}

/** The cell that is `pos` steps from the edge that the tiles move to. */
function cellAt(n: number, line: number, pos: number, { x, y }: Dir): number {
  const along = x + y < 0 ? pos : n - 1 - pos
  return x ? line * n + along : along * n + line
}

function spawn(game: Game, { rand, randInt }: Chance): Tile | undefined {
  const empty = layout(game).flatMap((tile, cell) => (tile ? [] : [cell]))
  if (!empty.length) return undefined
  const cell = empty[randInt(0, empty.length - 1)]
  const mayBeWild = game.n >= WILD.size && game.moves >= WILD.moves && game.tiles.every(tile => tile.v)
  const wild = mayBeWild && rand(0, 1) < WILD.chance
  const tile = tileAt(wild ? 0 : rand(0, 1) < 0.9 ? 2 : 4, cell)
  game.tiles.push(tile)
  return tile
}

/** Sends every tile on its way; the last move has settled before. undefined when none can move. */
export function slide(game: Game, dir: Dir): Slide | undefined {
  const { n, streak } = game
  const grid = layout(game)
  const before = { ...save(game), streak }
  let gained = 0
  let merges = 0
  let moved = false
  for (let line = 0; line < n; line++) {
    let pos = 0
    let last: Tile | undefined
    for (let k = 0; k < n; k++) {
      const tile = grid[cellAt(n, line, k, dir)]
      if (!tile) continue
      tile.from = tile.cell
      if (last && !last.next && canMerge(last, tile)) {
        tile.cell = last.cell
        tile.gone = true
        last.next = 2 * Math.max(last.v, tile.v)
        gained += last.next
        merges++
      } else {
        tile.cell = cellAt(n, line, pos++, dir)
        last = tile
      }
      moved ||= tile.cell !== tile.from
    }
  }
  if (!moved) return undefined
  game.history = [...game.history, before].slice(-DEPTH)
  game.moves++
  game.sliding = true
  game.streak = gained ? streak + 1 : 0
  const bonus = merges >= 3 ? gained / 2 : 0
  const points = gained + bonus + Math.round((gained * streakBonus(game.streak)) / 100)
  game.score += points
  return { points, merges, bonus, streakLost: gained ? 0 : streak }
}

/** Per cent on top for merging moves in a row. */
export const streakBonus = (streak: number) => 10 * clamp(streak - 2, 0, 5)

/** The tiles of a move have arrived: merges show, a new tile comes, and the game may be over. */
export function settle(game: Game, chance: Chance): Settled {
  game.sliding = false
  game.tiles = game.tiles.filter(tile => !tile.gone)
  const merged = game.tiles.filter(tile => tile.next).map(tile => ({ tile, wild: !tile.v }))
  for (const { tile } of merged) {
    tile.v = tile.next
    tile.next = 0
  }
  for (const tile of game.tiles) tile.from = tile.cell
  const fresh = spawn(game, chance)
  const goal = !game.reached && maxTile(game) >= goalOf(game.n)
  if (goal) {
    game.reached = true
    game.score += GOAL_POINTS
  }
  game.over = !canMove(game)
  return { merged, fresh, goal }
}

/** The game before its last move; undefined when none can be taken back. */
export function undo({ n, history, over }: Game): Game | undefined {
  const before = history.at(-1)
  return before && !over ? restore(n, before, history.slice(0, -1)) : undefined
}
