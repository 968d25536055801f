/** The tower: a floor every 120 pixels, each a ring of blocks. Height is counted down: floor 1 lies at y -120. */
import type { Helpers } from '../../contract'
import type { Point } from '../../kit/basics/geometry'
import { wrap } from '../../kit/basics/number'

/** Pixels around the tower. */
export const W = 800
/** A block's width and height, and the height from floor to floor. */
export const BW = 40
export const BH = 24
export const FH = 120
const COLS = W / BW
/** The first and the last column of the blocks that a climber who comes back lands on. */
const PAD = [8, 12]

export const GAP = 0
export const ICE = 1
export const STEEL = 2
export type Cell = typeof GAP | typeof ICE | typeof STEEL

export type Critter = {
  x: number
  dir: 1 | -1
  /** Pixels a second. */
  sp: number
  alive: boolean
  /** Once knocked out: seconds of falling left, speed and depth of the fall. */
  fall: number
  vy: number
  yOff: number
  /** Its clock, in seconds, for the wobble of its walk. */
  ph: number
}
/** `k` is its colour. */
export type Gem = { x: number; got: boolean; k: number }
export type Floor = { y: number; cells: Cell[]; enemies: Critter[]; gems: Gem[] }
export type Block = { floor: number; col: number }
export type Chance = Pick<Helpers, 'rand' | 'randInt'>

/** Where a floor lies; the 0 of the lowest one has no sign. */
export const fy = (i: number) => (i ? -FH * i : 0)
export const nearestFloor = (y: number) => Math.round(-y / FH)
/** How far apart two places are, the short way around the tower. */
export const apart = (a: number, b: number) => Math.abs(wrap(a - b + W / 2, W) - W / 2)

export function makeFloor(floors: Floor[], i: number, { rand, randInt }: Chance) {
  const cells: Cell[] = Array(COLS).fill(i ? ICE : STEEL)
  const floor: Floor = { y: fy(i), cells, enemies: [], gems: [] }
  floors[i] = floor
  if (!i) return
  const gaps = i < 4 ? 1 : randInt(0, 2)
  for (let n = 0; n < gaps; n++) {
    const start = randInt(0, COLS - 2)
    cells.fill(GAP, start, start + randInt(1, 2))
  }
  const runs = i < 5 ? 0 : Math.min(4, Math.floor(i / 6) + 1)
  for (let n = 0; n < runs; n++) {
    const start = randInt(0, COLS - 4)
    const end = start + randInt(2, 4)
    for (let col = start; col < end; col++) if (cells[col]) cells[col] = STEEL
  }
  if (i >= 3 && rand(0, 1) < Math.min(0.8, 0.3 + 0.03 * i)) {
    floor.enemies.push({
      x: rand(60, W - 60),
      dir: rand(0, 1) < 0.5 ? -1 : 1,
      sp: 50 + Math.min(80, 3 * i),
      alive: true,
      fall: 0,
      vy: 0,
      yOff: 0,
      ph: rand(0, 6),
    })
  }
  if (rand(0, 1) < 0.45) floor.gems.push({ x: rand(40, W - 40), got: false, k: randInt(0, 2) })
}

function cellAt(floors: Floor[], i: number, x: number): Cell {
  return floors[i]?.cells[Math.floor(wrap(x, W) / BW)] ?? GAP
}

/** The block at a point. */
export function solidAt(floors: Floor[], x: number, y: number): Block | undefined {
  const near = nearestFloor(y)
  for (let i = near - 1; i <= near + 1; i++) {
    if (y >= fy(i) && y < fy(i) + BH && cellAt(floors, i, x)) return { floor: i, col: Math.floor(wrap(x, W) / BW) }
  }
  return undefined
}

/** Closes the gaps in the middle and sends critters to the far side: a safe place to come back to. */
export function clearPad({ cells, enemies }: Floor) {
  for (let col = PAD[0]; col <= PAD[1]; col++) cells[col] ||= ICE
  for (const critter of enemies) {
    if (Math.abs(critter.x - W / 2) < 150) critter.x = (critter.x + W / 2) % W
  }
}

/** Walks on, turning at gaps; a knocked-out critter falls for a while. */
export function walk(floors: Floor[], i: number, critter: Critter, dt: number) {
  critter.ph += dt
  if (critter.alive) {
    const next = critter.x + critter.dir * critter.sp * dt
    if (cellAt(floors, i, next + 14 * critter.dir)) critter.x = wrap(next, W)
    else critter.dir = critter.dir === 1 ? -1 : 1
  } else if (critter.fall > 0) {
    critter.fall -= dt
    critter.vy += 2000 * dt
    critter.yOff += critter.vy * dt
  }
}

export const gemAt = ({ y }: Floor, { x }: Gem): Point => ({ x, y: y - 22 })
