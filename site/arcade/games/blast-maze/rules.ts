import { apart, type Point } from '../../kit/basics/geometry'
import { type Dir, RIGHT } from '../../kit/play/steer'
import { buildGrid, type Cell, type Chance, CRATE, cellsOf, DIRS, FLOOR, same, WALL } from './board'

/** Seconds that a bomb's fuse and a flame burn. */
export const FUSE = 2.4
export const FLAME = 0.45
/** Seconds until a bomb that a flame has reached goes off. */
const CHAIN = 0.06
/** Seconds of the pause after a death, and after a level. */
const DYING = 1.4
const CLEAR = 1.8
/** A blob that is closer than this to the player, in cells, catches him. */
const TOUCH = 0.7
/** The column and the row where the player begins. */
const START = 1
const KINDS = ['bomb', 'range', 'range', 'bomb', 'speed'] as const

export type ItemKind = (typeof KINDS)[number]
/** How the player walks and bombs; `range` in cells, `speedLv` from 0. */
type Gear = { maxBombs: number; range: number; speedLv: number }
/** What each kind of item raises by 1, and up to which value. */
const GEAR: Record<ItemKind, [keyof Gear, number]> = {
  bomb: ['maxBombs', 6],
  range: ['range', 7],
  speed: ['speedLv', 4],
}

/** Positions are in cells; whole numbers are the cells' middles. */
export type Player = Point & {
  /** Seconds that nothing can hurt him. */
  inv: number
  face: Dir
  /** Cells walked. */
  walked: number
}
export type Bomb = Cell & { t: number; range: number }
/** The cross that one bomb sets on fire. `arms`: how many cells it reaches along each of DIRS. */
export type Flame = Cell & { t: number; arms: number[] }
export type Blob = Point & {
  d: Dir
  /** Cells a second. */
  sp: number
  chaser: boolean
  alive: boolean
  /** The cell it is heading for. */
  tc: number
  tr: number
  /** Shifts its wobble against the others'. */
  phase: number
}
/** `shown`: its crate is gone. `burnable`: the blast that uncovered it is over. */
export type Item = Cell & { k: ItemKind; shown: boolean; burnable: boolean }

export type Game = Gear & {
  level: number
  lives: number
  score: number
  grid: number[][]
  player: Player
  bombs: Bomb[]
  flames: Flame[]
  blobs: Blob[]
  items: Item[]
  exit: Cell & { open: boolean }
  /** Seconds left of the pause after a level, and after a death. */
  clearT: number
  deadT: number
  /** Of the last death, for the closing line. */
  cause: string
  over: boolean
  /** What happened since the caller last emptied the list. */
  events: Event[]
}

export type Event =
  | { kind: 'level'; blobs: number }
  | { kind: 'dropped' | 'opened' | 'died' }
  | { kind: 'exploded'; flame: Flame }
  | { kind: 'crate' | 'found exit' | 'burnt'; at: Cell }
  | { kind: 'item'; item: Item }
  | { kind: 'kill'; blob: Blob; points: number }
  | { kind: 'cleared'; points: number }
  | { kind: 'over'; text: string }

export const cellOf = ({ x, y }: Point): Cell => ({ c: Math.round(x), r: Math.round(y) })
export const living = ({ blobs }: Game) => blobs.filter(({ alive }) => alive)
const isFloor = ({ grid }: Game, { c, r }: Cell) => grid[r]?.[c] === FLOOR
const bombAt = ({ bombs }: Game, cell: Cell) => bombs.find(bomb => same(bomb, cell))
/** May someone step there? */
export const free = (game: Game, cell: Cell) => isFloor(game, cell) && !bombAt(game, cell)
/** Can it be seen and stepped on? */
export const uncovered = (game: Game, thing: Cell) => isFloor(game, thing)

export function inFlame({ flames }: Pick<Game, 'flames'>, { c, r }: Cell): boolean {
  return flames.some(({ c: fc, r: fr, arms: [right, left, down, up] }) => {
    if (r === fr) return c >= fc - left && c <= fc + right
    return c === fc && r >= fr - up && r <= fr + down
  })
}

export function newGame(chance: Chance): Game {
  const player = { x: START, y: START, inv: 0, face: RIGHT, walked: 0 }
  const lists = { grid: [], bombs: [], flames: [], blobs: [], items: [], events: [] }
  const counts = { level: 1, lives: 3, score: 0, clearT: 0, deadT: 0, cause: '', over: false }
  const gear = { maxBombs: 1, range: 2, speedLv: 0 }
  const game: Game = { ...counts, ...gear, ...lists, player, exit: { c: 0, r: 0, open: false } }
  build(game, chance)
  return game
}

function build(game: Game, chance: Chance) {
  const { level } = game
  game.grid = buildGrid(level, chance)
  game.bombs = []
  game.flames = []
  const crates = chance.shuffle(cellsOf(game.grid, CRATE))
  // A board without a crate is next to impossible; then the exit lies in the far corner.
  game.exit = { ...(crates.shift() ?? { c: 15, r: 11 }), open: false }
  game.items = crates.slice(0, 3 + (level % 2)).map((cell, i) => {
    return { ...cell, k: KINDS[(i + 1 + level) % KINDS.length], shown: false, burnable: false }
  })
  const count = Math.min(9, 2 + level)
  const dens = chance.shuffle(cellsOf(game.grid, FLOOR).filter(({ c, r }) => c + r > 7))
  game.blobs = dens.slice(0, count).map(({ c, r }, i) => {
    const chaser = level >= 3 && i % 3 === 2
    const sp = (chaser ? 2.4 : 1.8) + 0.08 * level
    return { x: c, y: r, tc: c, tr: r, d: RIGHT, sp, chaser, alive: true, phase: chance.rand(0, 6) }
  })
  game.clearT = game.deadT = 0
  respawn(game, 2)
  game.events.push({ kind: 'level', blobs: count })
}

function respawn({ player }: Game, inv: number) {
  Object.assign(player, { x: START, y: START, inv, face: RIGHT })
}

/** Lets `dt` seconds pass. `dir`: where the player wants to go. */
export function step(game: Game, dt: number, dir: Dir | undefined, chance: Chance) {
  const { player } = game
  if (game.over) return
  if (game.clearT > 0) {
    game.clearT -= dt
    if (game.clearT > 0) return
    game.level++
    return build(game, chance)
  }
  for (const flame of game.flames) flame.t -= dt
  game.flames = game.flames.filter(({ t }) => t > 0)
  if (game.deadT > 0) {
    game.deadT -= dt
    if (game.deadT <= 0) loseLife(game)
    return
  }
  player.inv = Math.max(0, player.inv - dt)
  if (dir) tryMove(game, dir, (3.6 + 0.6 * game.speedLv) * dt)
  for (const bomb of [...game.bombs].reverse()) {
    bomb.t -= dt
    if (bomb.t <= 0) explode(game, bomb)
  }
  if (inFlame(game, cellOf(player))) die(game, 'Caught in your own blast!')
  takeItems(game)
  for (const blob of living(game)) liveBlob(game, blob, dt, chance)
  seekExit(game)
}

// The player

/**
 * Walks that many cells. Whoever is beside the middle of the lane first comes back to it, so that corners need no
 * exact aim. Only the next cell can stop him: he may always walk off his own bomb.
 */
function tryMove(game: Game, dir: Dir, dist: number) {
  const { player } = game
  const [along, across] = dir.x ? (['x', 'y'] as const) : (['y', 'x'] as const)
  player.face = dir
  const { c, r } = cellOf(player)
  const open = free(game, { c: c + dir.x, r: r + dir.y })
  const off = player[across] - Math.round(player[across])
  let left = dist
  if (Math.abs(off) > 0.02) {
    const shift = Math.min(Math.abs(off), dist)
    player[across] -= Math.sign(off) * shift
    player.walked += shift
    left -= shift
  }
  if (left <= 0) return
  const middle = dir.x ? c : r
  /** How far he is past the middle of his cell. */
  const past = (player[along] - middle) * dir[along]
  let next = past + left
  // Before something solid he stops in the middle, and goes back to it when he was past it.
  if (!open && next > 0) next = Math.max(0, past - left)
  player[along] = middle + dir[along] * next
  player.walked += Math.abs(next - past)
}

export function place(game: Game) {
  const cell = cellOf(game.player)
  const { bombs, maxBombs, range } = game
  if (game.deadT > 0 || game.clearT > 0 || bombs.length >= maxBombs || bombAt(game, cell)) return
  bombs.push({ ...cell, t: FUSE, range })
  game.events.push({ kind: 'dropped' })
}

function die(game: Game, cause: string) {
  if (game.deadT > 0 || game.player.inv > 0) return
  game.deadT = DYING
  game.cause = cause
  game.events.push({ kind: 'died' })
}

/** His bombs go with him; all else stays as it is. */
function loseLife(game: Game) {
  game.lives--
  if (game.lives > 0) {
    game.bombs = []
    return respawn(game, 2.5)
  }
  game.over = true
  game.events.push({ kind: 'over', text: `${game.cause} Reached level ${game.level}.` })
}

function takeItems(game: Game) {
  const here = cellOf(game.player)
  for (const item of game.items.filter(item => item.shown && same(item, here))) {
    const [name, most] = GEAR[item.k]
    game[name] = Math.min(most, game[name] + 1)
    game.items.splice(game.items.indexOf(item), 1)
    game.score += 50
    game.events.push({ kind: 'item', item })
  }
}

function seekExit(game: Game) {
  const { exit, level, player } = game
  if (!exit.open && !living(game).length) {
    exit.open = true
    game.events.push({ kind: 'opened' })
  }
  if (!exit.open || !uncovered(game, exit) || !same(exit, cellOf(player))) return
  const points = 300 * level
  game.score += points
  game.clearT = CLEAR
  game.events.push({ kind: 'cleared', points })
}

// Bombs

function explode(game: Game, bomb: Bomb) {
  game.bombs.splice(game.bombs.indexOf(bomb), 1)
  const { c, r } = bomb
  const flame = { c, r, t: FLAME, arms: DIRS.map(dir => burn(game, bomb, dir)) }
  game.flames.push(flame)
  game.events.push({ kind: 'exploded', flame })
  for (const item of game.items.filter(({ burnable }) => burnable)) {
    if (!inFlame({ flames: [flame] }, item)) continue
    game.items.splice(game.items.indexOf(item), 1)
    game.events.push({ kind: 'burnt', at: item })
  }
  // What this blast has uncovered can burn only in the next one.
  for (const item of game.items) item.burnable = item.shown
}

/** Sends a flame one way, up to a wall or through the first crate or bomb. Gives the cells it reaches. */
function burn(game: Game, { c, r, range }: Bomb, dir: Dir): number {
  for (let n = 1; n <= range; n++) {
    const cell = { c: c + n * dir.x, r: r + n * dir.y }
    const kind = game.grid[cell.r][cell.c]
    if (kind === WALL) return n - 1
    if (kind === CRATE) {
      smash(game, cell)
      return n
    }
    const other = bombAt(game, cell)
    if (!other) continue
    other.t = Math.min(other.t, CHAIN)
    return n
  }
  return range
}

function smash(game: Game, cell: Cell) {
  game.grid[cell.r][cell.c] = FLOOR
  game.score += 10
  game.events.push({ kind: 'crate', at: cell })
  for (const item of game.items) if (same(item, cell)) item.shown = true
  if (same(game.exit, cell)) game.events.push({ kind: 'found exit', at: cell })
}

// Blobs

function liveBlob(game: Game, blob: Blob, dt: number, chance: Chance) {
  const { player, level } = game
  if (inFlame(game, cellOf(blob))) {
    const points = 100 * level
    blob.alive = false
    game.score += points
    game.events.push({ kind: 'kill', blob, points })
    return
  }
  roam(game, blob, blob.sp * dt, chance)
  if (apart(blob, player) < TOUCH) die(game, 'A blob got you!')
}

/** Goes from cell to cell; what is left of the way at one carries on to the next. */
function roam(game: Game, blob: Blob, way: number, chance: Chance) {
  let left = way
  while (left > 0) {
    const off = Math.abs(blob.tc - blob.x) + Math.abs(blob.tr - blob.y)
    if (off > left) {
      blob.x += blob.d.x * left
      blob.y += blob.d.y * left
      return
    }
    left -= off
    blob.x = blob.tc
    blob.y = blob.tr
    const dir = choose(game, blob, chance)
    if (!dir) return
    blob.d = dir
    blob.tc += dir.x
    blob.tr += dir.y
  }
}

function choose(game: Game, { x, y, d, chaser }: Blob, { rand, randInt }: Chance): Dir | undefined {
  const options = DIRS.filter(dir => free(game, { c: x + dir.x, r: y + dir.y }))
  if (!options.length) return undefined
  if (chaser && rand(0, 1) < 0.7) {
    const { player } = game
    const far = (dir: Dir) => Math.hypot(x + dir.x - player.x, y + dir.y - player.y)
    return options.reduce((best, dir) => (far(dir) < far(best) ? dir : best))
  }
  const straight = options.includes(d) && !(options.length > 2 && rand(0, 1) < 0.3)
  return straight ? d : options[randInt(0, options.length - 1)]
}
