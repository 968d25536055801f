import type { Helpers } from '../../contract'
import { LAYOUTS } from './layouts'

/** Split by space: some signs are made of two characters. */
const FACES =
  '🍎 🍊 🍋 🍇 🍓 🍒 🥝 🍑 🌸 🌻 🌵 🍀 ⭐ 🌙 ☀️ ❄️ 🔥 💧 🐟 🐢 🦋 🐝 🐞 🦉 🎈 🎲 🎵 🔔 💎 👑 ⚓ 🚲 🍄 🌈 🥕 🌰'.split(' ')
export const MOST_COMBO = 5
/** Seconds within which the next match continues a chain. */
const CHAIN = 4
const ATTEMPTS = 200

/** What help costs, if the player has as much. */
export const COST = { hint: 5, undo: 20, shuffle: 30 }

/** A tile covers two by two units; `x` and `y` are its top left corner, `z` counts the layers from the table up. */
export type Place = { x: number; y: number; z: number }
export type Tile = Place & { face: string }
export type Pair = readonly [Tile, Tile]

export type Game = {
  layout: number
  /** On the table, in the order in which they are drawn: from the lowest layer up, from the top left. */
  tiles: Tile[]
  /** Those that can be taken, and all pairs among them. */
  free: Set<Tile>
  pairs: Pair[]
  selected?: Tile
  hint?: Pair
  /** Taken pairs, the last one at the end. */
  history: Pair[]
  time: number
  /** Matches in a row, and the time of the last one. */
  combo: number
  lastT: number
  shuffles: number
}

type Chance = Pick<Helpers, 'shuffle'>

export function build(layout: number): Place[] {
  return LAYOUTS[layout].layers.flatMap(({ shift: [sx, sy] = [0, 0], rows }, z) =>
    rows.flatMap((row, r) =>
      [...row].flatMap((sign, c) => (sign === '#' ? [{ x: 2 * c + sx, y: 2 * r + sy, z }] : [])),
    ),
  )
}

/** A tile is free when none lies on it in the next layer, and its left or its right side is open. */
export function isFree<T extends Place>({ x, y, z }: T, tiles: readonly T[]): boolean {
  let left = false
  let right = false
  for (const other of tiles) {
    const dx = other.x - x
    if (Math.abs(other.y - y) >= 2) continue
    if (other.z === z + 1 && Math.abs(dx) < 2) return false
    if (other.z !== z) continue
    left ||= dx === -2
    right ||= dx === 2
    if (left && right) return false
  }
  return true
}

/**
 * Gives the tiles their faces, one for each pair, along a way to clear them all. false when no way was found: then the
 * faces stay.
 */
export function deal(tiles: readonly Tile[], faces: readonly string[], { shuffle }: Chance): boolean {
  for (let attempt = 0; attempt < ATTEMPTS; attempt++) {
    const left = new Set(tiles)
    const order: Tile[] = []
    while (left.size) {
      const rest = [...left]
      const [a, b] = shuffle(rest.filter(tile => isFree(tile, rest)))
      if (!b) break
      order.push(a, b)
      left.delete(a)
      left.delete(b)
    }
    if (left.size) continue
    const dealt = shuffle([...faces])
    order.forEach((tile, i) => {
      tile.face = dealt[i >> 1]
    })
    return true
  }
  return false
}

/** Finds the free tiles and the pairs among them: to be called whenever a tile has come, gone or changed. */
function findPairs(game: Game) {
  const free = game.tiles.filter(tile => isFree(tile, game.tiles))
  game.free = new Set(free)
  game.pairs = free.flatMap((a, i) => free.slice(i + 1).flatMap((b): Pair[] => (a.face === b.face ? [[a, b]] : [])))
}

export function newGame(layout: number, chance: Chance): Game {
  const places = build(layout)
  const kinds = Math.min(FACES.length, Math.ceil(places.length / 4))
  const faces = Array.from({ length: places.length / 2 }, (_, pair) => FACES[pair % kinds])
  const tiles = places.map((place, i) => ({ ...place, face: faces[i >> 1] }))
  deal(tiles, faces, chance)
  const game: Game = {
    layout,
    tiles,
    free: new Set(),
    pairs: [],
    history: [],
    time: 0,
    combo: 0,
    lastT: 0,
    shuffles: 0,
  }
  findPairs(game)
  return game
}

export const isStuck = ({ tiles, pairs }: Game) => tiles.length > 0 && !pairs.length

export type Press = { kind: 'blocked' | 'selected' | 'deselected' } | { kind: 'match'; pair: Pair; points: number }

export function press(game: Game, tile: Tile): Press {
  const { selected, free, time } = game
  if (!free.has(tile)) return { kind: 'blocked' }
  if (tile === selected) {
    game.selected = undefined
    return { kind: 'deselected' }
  }
  if (tile.face !== selected?.face) {
    game.selected = tile
    return { kind: 'selected' }
  }
  const pair = [selected, tile] as const
  game.history.push(pair)
  game.tiles = game.tiles.filter(other => !pair.includes(other))
  game.combo = time - game.lastT < CHAIN ? game.combo + 1 : 1
  game.lastT = time
  game.selected = game.hint = undefined
  findPairs(game)
  return { kind: 'match', pair, points: 20 * Math.min(game.combo, MOST_COMBO) }
}

/** Deals the faces on the table anew; false when these tiles can't be cleared in any order. */
export function shuffle(game: Game, chance: Chance): boolean {
  const faces = game.tiles.map(({ face }) => face).sort()
  // Equal faces now stand side by side: every second one stands for a pair.
  const ofPairs = faces.filter((_, i) => i % 2)
  const dealt = deal(game.tiles, ofPairs, chance)
  game.shuffles++
  game.selected = game.hint = undefined
  findPairs(game)
  return dealt
}

/** Puts the last pair back. */
export function undo(game: Game): Pair | undefined {
  const pair = game.history.pop()
  if (!pair) return undefined
  game.tiles = [...game.tiles, ...pair].sort((a, b) => a.z - b.z || a.y - b.y || a.x - b.x)
  game.selected = undefined
  findPairs(game)
  return pair
}

export const bonus = ({ time, shuffles }: Game) => Math.max(0, Math.round(600 - 2 * time)) + (shuffles ? 0 : 200)
