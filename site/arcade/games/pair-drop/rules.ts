import type { Helpers } from '../../contract'
import type { Point } from '../../kit/basics/geometry'
import { DOWN, LEFT, RIGHT, UP } from '../../kit/play/steer'

export const COLS = 6
export const ROWS = 12
/** Cells hold 0 for nothing, a colour from 1 to 4, or this. */
export const GARBAGE = 9
const COLORS = 4
/** Blobs of one colour that pop when they touch. */
const GROUP = 4

/** The same play on every screen: wells move on in equal steps. */
const TICK = 1 / 120
/** Seconds a row under soft drop, and those of a settling blob. */
const SOFT = 0.035
export const SETTLE = 0.03
export const POP = 0.38
const AFTER_POP = 0.05
/** Seconds that a pair may rest before it locks. After a shift or turn at most `MOVED` of them count as spent. */
const LOCK = { slow: 0.35, soft: 0.12 }
const MOVED = 0.15
/** Worth of the first, second, third … pop that one pair sets off. */
const POWERS = [0, 1, 3, 6, 12, 24, 40, 64, 99]
/** Points for each blob of garbage sent, and the most that drops at once. */
const PRICE = 40
const MOST_GARBAGE = 30

/** Where the second blob sits around the pivot, by rotation. */
export const OFF = [UP, RIGHT, DOWN, LEFT]
/** Where the pivot comes in, the second blob above it. */
export const ENTRY = { x: 2, y: 1 }

/** The colours of the pivot and of the second blob. */
export type Pair = { pivot: number; other: number }
export type Piece = Pair & Point & { r: number }

export type Well = {
  /** Row by row from the top. */
  grid: number[]
  piece?: Piece
  /** Place of the next pair in the sequence. */
  next: number
  phase: 'spawn' | 'fall' | 'settle' | 'pop'
  /** Seconds left of a settling step or of a pop. */
  timer: number
  /** Pops that the current pair has set off, and the most of the round. */
  chain: number
  maxChain: number
  popping: number[]
  /** Cells whose blobs came down in the last settling step. */
  fell: number[]
  score: number
  /** Coloured blobs popped. */
  popped: number
  /** Garbage that waits to drop; `carry` is the part of a blob not yet sent. */
  pending: number
  carry: number
  /** Garbage has dropped since the last pair came in. */
  served: boolean
  /** Seconds since the last step down, and at rest. */
  fallT: number
  lockT: number
  soft: boolean
  dead: boolean
}

export type Event =
  | { kind: 'lock' | 'garbage' | 'dead'; well: Well }
  | { kind: 'chain'; well: Well; points: number }
  | { kind: 'burst'; well: Well; blobs: { cell: number; color: number }[] }
  | { kind: 'land'; well: Well; cells: number[] }

export type Round = {
  /** The player's, and in a duel the computer's. */
  wells: Well[]
  /** Both wells get the same pairs. */
  queue: Pair[]
  /** Seconds of play, and those not yet played. */
  elapsed: number
  spare: number
  chance: Pick<Helpers, 'randInt' | 'shuffle'>
  tell(event: Event): void
}

function newWell(): Well {
  return {
    grid: Array(COLS * ROWS).fill(0),
    next: 0,
    phase: 'spawn',
    timer: 0,
    chain: 0,
    maxChain: 0,
    popping: [],
    fell: [],
    score: 0,
    popped: 0,
    pending: 0,
    carry: 0,
    served: false,
    fallT: 0,
    lockT: 0,
    soft: false,
    dead: false,
  }
}

export function newRound(wells: number, chance: Round['chance'], tell: Round['tell']): Round {
  const round = { wells: Array.from({ length: wells }, newWell), queue: [], elapsed: 0, spare: 0, chance, tell }
  deal(round, 0)
  return round
}

/** Two pairs from this place on are always known. */
function deal({ queue, chance }: Round, from: number) {
  const color = () => chance.randInt(1, COLORS)
  while (queue.length < from + 2) queue.push({ pivot: color(), other: color() })
}

export function level({ wells, elapsed }: Round): number {
  return 1 + Math.floor(wells.length > 1 ? elapsed / 30 : wells[0].popped / 32)
}

/** Seconds a row. */
export function pace(round: Round, { soft }: Well): number {
  return soft ? SOFT : Math.max(0.07, 0.85 - 0.07 * (level(round) - 1))
}

/** Plays on by `dt` seconds, until a well is full. `think` moves for the computer before each of its steps. */
export function advance(round: Round, dt: number, think?: (dt: number) => void) {
  const { wells } = round
  round.spare += dt
  while (round.spare >= TICK && !wells.some(well => well.dead)) {
    round.spare -= TICK
    round.elapsed += TICK
    for (const well of wells) {
      if (well !== wells[0]) think?.(TICK)
      step(round, well, TICK)
    }
  }
}

export function step(round: Round, well: Well, dt: number) {
  if (well.phase === 'spawn') return spawn(round, well)
  if (well.phase === 'fall') return fall(round, well, dt)
  well.timer -= dt
  if (well.timer > 0) return
  if (well.phase === 'pop') return burst(round, well)
  well.timer += SETTLE
  const fell = settleStep(well.grid)
  const cells = well.fell.filter(cell => well.grid[cell] && !fell.includes(cell + COLS))
  if (cells.length) round.tell({ kind: 'land', well, cells })
  well.fell = fell
  if (!fell.length) resolve(round, well)
}

// The pair

export function blobsOf({ x, y, r, pivot, other }: Piece): { x: number; y: number; color: number }[] {
  return [
    { x, y, color: pivot },
    { x: x + OFF[r].x, y: y + OFF[r].y, color: other },
  ]
}

function fits(grid: number[], piece: Piece): boolean {
  return blobsOf(piece).every(({ x, y }) => x >= 0 && x < COLS && y >= 0 && y < ROWS && !grid[y * COLS + x])
}

function spawn(round: Round, well: Well) {
  const piece = { ...round.queue[well.next], ...ENTRY, r: 0 }
  if (!fits(well.grid, piece)) {
    well.dead = true
    return round.tell({ kind: 'dead', well })
  }
  deal(round, ++well.next)
  Object.assign(well, { piece, phase: 'fall', fallT: 0, lockT: 0, served: false })
}

function fall(round: Round, well: Well, dt: number) {
  const lower = shifted(well, 0, 1)
  well.fallT += dt
  if (!lower) {
    well.lockT += dt
    if (well.lockT >= (well.soft ? LOCK.soft : LOCK.slow)) lock(round, well)
    return
  }
  well.lockT = 0
  const seconds = pace(round, well)
  if (well.fallT < seconds) return
  // Not what is left over from a slower pace, or a soft drop would begin with a leap.
  well.fallT %= seconds
  well.piece = lower
  if (well.soft) well.score++
}

/** The falling pair some cells away, if it fits there. */
export function shifted({ grid, piece }: Well, dx: number, dy: number): Piece | undefined {
  const moved = piece && { ...piece, x: piece.x + dx, y: piece.y + dy }
  return moved && fits(grid, moved) ? moved : undefined
}

/** Where the pair would come to rest. */
export function landing(well: Well): Piece | undefined {
  let dy = 0
  while (shifted(well, 0, dy + 1)) dy++
  return shifted(well, 0, dy)
}

export function move(well: Well, dx: number): boolean {
  const moved = shifted(well, dx, 0)
  if (!moved) return false
  well.piece = moved
  well.lockT = Math.min(well.lockT, MOVED)
  return true
}

/** Turns the pair, clockwise for 1. Next to a wall it steps aside; in a shaft it turns over. */
export function rotate(well: Well, d: number): boolean {
  const { grid, piece } = well
  if (!piece) return false
  const { x, y } = piece
  const r = (piece.r + d + 4) % 4
  const over = (piece.r + 2) % 4
  const ways = [
    { ...piece, r },
    { ...piece, r, x: x - OFF[r].x, y: y - OFF[r].y },
    { ...piece, r: over },
    { ...piece, r: over, y: y - 1 },
  ]
  const turned = ways.find(way => fits(grid, way))
  if (!turned) return false
  well.piece = turned
  if (turned.r === r) well.lockT = Math.min(well.lockT, MOVED)
  return true
}

export function hardDrop(round: Round, well: Well) {
  const target = landing(well)
  if (!target) return
  well.score += 2 * (target.y - well.piece!.y)
  well.piece = target
  lock(round, well)
}

function lock(round: Round, well: Well) {
  const blobs = blobsOf(well.piece!)
  for (const { x, y, color } of blobs) well.grid[y * COLS + x] = color
  well.fell = blobs.map(({ x, y }) => y * COLS + x)
  Object.assign(well, { piece: undefined, phase: 'settle', timer: 0, chain: 0 })
  round.tell({ kind: 'lock', well })
}

// The heap

/** Lets everything above a gap down by one row; gives the cells that were reached. */
export function settleStep(grid: number[]): number[] {
  const fell = []
  for (let cell = grid.length - COLS - 1; cell >= 0; cell--) {
    const below = cell + COLS
    if (!grid[cell] || grid[below]) continue
    grid[below] = grid[cell]
    grid[cell] = 0
    fell.push(below)
  }
  return fell
}

/** The cells that share an edge with each cell. */
const NEAR = Array.from({ length: COLS * ROWS }, (_, cell) => {
  const x = cell % COLS
  const near = [cell - COLS, x < COLS - 1 ? cell + 1 : -1, cell + COLS, x ? cell - 1 : -1]
  return near.filter(next => next >= 0 && next < COLS * ROWS)
})

export const like = (grid: number[], cell: number) => NEAR[cell].filter(next => grid[next] === grid[cell]).length

/** Blobs of one colour that touch, where they are enough to pop. */
export function groups(grid: number[]): number[][] {
  const seen = new Set<number>()
  const found: number[][] = []
  for (let start = 0; start < grid.length; start++) {
    const color = grid[start]
    if (!color || color === GARBAGE || seen.has(start)) continue
    const group = [start]
    seen.add(start)
    for (const cell of group) {
      for (const next of NEAR[cell]) {
        if (grid[next] !== color || seen.has(next)) continue
        seen.add(next)
        group.push(next)
      }
    }
    if (group.length >= GROUP) found.push(group)
  }
  return found
}

/** Garbage goes with the blobs it touches. */
export function clearCells(grid: number[], cells: number[]) {
  for (const cell of cells) {
    grid[cell] = 0
    for (const next of NEAR[cell]) if (grid[next] === GARBAGE) grid[next] = 0
  }
}

/** Everything lies still: blobs pop, garbage drops, or the next pair comes. */
function resolve(round: Round, well: Well) {
  const found = groups(well.grid)
  if (found.length) return pop(round, well, found)
  if (well.pending > 0 && !well.served) return dropGarbage(round, well)
  well.chain = 0
  well.phase = 'spawn'
}

function pop(round: Round, well: Well, found: number[][]) {
  const cells = found.flat()
  well.chain++
  well.maxChain = Math.max(well.maxChain, well.chain)
  const power = POWERS[Math.min(well.chain, POWERS.length - 1)]
  const points = 10 * cells.length * (power + 2 * (found.length - 1))
  well.score += points
  well.popped += cells.length
  Object.assign(well, { popping: cells, phase: 'pop', timer: POP })
  round.tell({ kind: 'chain', well, points })
  send(round, well, points)
}

function burst(round: Round, well: Well) {
  const { grid, popping } = well
  round.tell({ kind: 'burst', well, blobs: popping.map(cell => ({ cell, color: grid[cell] })) })
  clearCells(grid, popping)
  Object.assign(well, { popping: [], phase: 'settle', timer: AFTER_POP })
}

/** In a duel, points turn into garbage: first against one's own, then for the other well. A long round raises the rate. */
function send({ wells, elapsed }: Round, well: Well, points: number) {
  const foe = wells.find(other => other !== well)
  if (!foe) return
  well.carry += (points / PRICE) * (elapsed <= 90 ? 1 : 1.5 ** Math.floor((elapsed - 30) / 60))
  const count = Math.floor(well.carry)
  const cancelled = Math.min(count, well.pending)
  well.carry -= count
  well.pending -= cancelled
  if (!foe.dead) foe.pending += count - cancelled
}

function dropGarbage(round: Round, well: Well) {
  let left = Math.min(MOST_GARBAGE, well.pending)
  well.pending -= left
  well.served = true
  for (let row = 0; left > 0; row++) {
    const columns = round.chance.shuffle([0, 1, 2, 3, 4, 5]).slice(0, left)
    // A blob for a filled cell is lost.
    for (const x of columns) well.grid[row * COLS + x] ||= GARBAGE
    left -= columns.length
  }
  Object.assign(well, { phase: 'settle', timer: 0 })
  round.tell({ kind: 'garbage', well })
}
