/** The tile grid, and how any box moves through it. World coordinates are pixels; y grows downwards. */

/** Edge of a tile. */
export const TS = 32
/** Every world is exactly as high as the view. */
export const ROWS = 15
export const VW = 800
export const VH = 480

/** A box that ends exactly on a tile's edge does not reach into the next tile. */
const INSET = 0.01
/** Most pixels that a body moves before it is checked against the tiles again. */
const SUB_STEP = 8
/** How far below a ledge's top the feet may have been and still land on it. */
const LEDGE_SLACK = 0.5
/** A rising hero that clips the edge of a single tile by no more than this slips past it. */
const CORNER = 8

export const SOLID = new Set('#=BGPLUSX')

export type Grid = {
  /** Columns. */
  w: number
  /** The rows, a character a tile; they change during play. */
  t: string[]
  /** Open gates are neither solid nor seen. */
  gateOpen: boolean
}

export type Box = { x: number; y: number; w: number; h: number }
export type Body = Box & { vx: number; vy: number }

export type Tile = { tx: number; ty: number; c: string }
export type Ceiling = { ty: number; hits: number[] }

/** A platform's rest position, the far end of its travel and its width, in pixels. */
export type PlatformSeed = {
  kind: 'h' | 'v' | 'fall'
  x0: number
  y0: number
  x1: number
  y1: number
  w: number
}

export type Platform = PlatformSeed & {
  x: number
  y: number
  /** Drawn thickness; only the top is stood on. */
  h: number
  t: number
  /** Movement in the last step. */
  dx: number
  dy: number
  /** Time since a falling ledge was first stood on. */
  fallT: number
  vy: number
  hidden: boolean
  respawn: number
}

/** What a body met on its way. */
export type StepResult = {
  ground: boolean
  wall: -1 | 0 | 1
  ceil?: Ceiling
  plat?: Platform
  land: Tile[]
}

export const col = (x: number) => Math.floor(x / TS)
export const lastCol = (edge: number) => Math.floor((edge - INSET) / TS)

/** Walled at both ends; open sky above and open pits below. */
export function tileAt(world: Grid, tx: number, ty: number): string {
  if (tx < 0 || tx >= world.w) return '#'
  return ty < 0 || ty >= ROWS ? '.' : world.t[ty][tx]
}

function isSolid(world: Grid, c: string): boolean {
  return SOLID.has(c) && !(c === 'X' && world.gateOpen)
}

export function solidAt(world: Grid, tx: number, ty: number): boolean {
  return isSolid(world, tileAt(world, tx, ty))
}

/** Something to walk on, if only from above. */
export const groundLike = (world: Grid, c: string) => c === '-' || isSolid(world, c)

export function overlap(a: Box, b: Box): boolean {
  return a.x < b.x + b.w && b.x < a.x + a.w && a.y < b.y + b.h && b.y < a.y + a.h
}

export function overlapsSolid(world: Grid, box: Box): boolean {
  for (let ty = col(box.y); ty <= lastCol(box.y + box.h); ty++) {
    for (let tx = col(box.x); tx <= lastCol(box.x + box.w); tx++) if (solidAt(world, tx, ty)) return true
  }
  return false
}

/** Gives the side on which the body was stopped: 1 right, -1 left, 0 none. */
export function moveX(world: Grid, body: Box, dx: number): -1 | 0 | 1 {
  body.x += dx
  const tx = dx > 0 ? lastCol(body.x + body.w) : col(body.x)
  for (let ty = col(body.y); ty <= lastCol(body.y + body.h); ty++) {
    if (!solidAt(world, tx, ty)) continue
    body.x = dx > 0 ? tx * TS - body.w : (tx + 1) * TS
    return dx > 0 ? 1 : -1
  }
  return 0
}

/** Gives 1 after a landing, -1 after a bumped head, else 0. */
function moveY(
  world: Grid,
  body: Box,
  dy: number,
  platforms: Platform[],
  result: StepResult,
  corner: boolean,
): -1 | 0 | 1 {
  const feet = body.y + body.h
  body.y += dy
  if (dy > 0) return land(world, body, feet, platforms, result)
  return dy < 0 ? rise(world, body, result, corner) : 0
}

function land(world: Grid, body: Box, feetBefore: number, platforms: Platform[], result: StepResult): 0 | 1 {
  const feet = body.y + body.h
  const ty = lastCol(feet)
  let landed = false
  for (let tx = col(body.x); tx <= lastCol(body.x + body.w); tx++) {
    const c = tileAt(world, tx, ty)
    if (!isSolid(world, c) && !(c === '-' && feetBefore <= ty * TS + LEDGE_SLACK)) continue
    result.land.push({ tx, ty, c })
    landed = true
  }
  if (landed) body.y = ty * TS - body.h
  else {
    const under = (platform: Platform) =>
      !platform.hidden &&
      body.x < platform.x + platform.w &&
      body.x + body.w > platform.x &&
      feetBefore <= platform.y + LEDGE_SLACK &&
      feet >= platform.y &&
      // A rising lift may put the feet a hair higher, but not the head into a ceiling.
      !overlapsSolid(world, { x: body.x, y: platform.y - body.h, w: body.w, h: body.h })
    const plat = platforms.find(under)
    if (!plat) return 0
    body.y = plat.y - body.h
    result.plat = plat
  }
  result.ground = true
  return 1
}

function rise(world: Grid, body: Box, result: StepResult, corner: boolean): -1 | 0 {
  const ty = col(body.y)
  const left = col(body.x)
  const right = lastCol(body.x + body.w)
  const hits: number[] = []
  for (let tx = left; tx <= right; tx++) if (solidAt(world, tx, ty)) hits.push(tx)
  if (!hits.length) return 0
  if (corner && hits.length === 1 && right === left + 1) {
    const before = body.x
    const edge = right * TS
    if (hits[0] === right && body.x + body.w - edge <= CORNER) body.x = edge - body.w
    else if (hits[0] === left && edge - body.x <= CORNER) body.x = edge
    if (body.x !== before && !overlapsSolid(world, body)) return 0
    body.x = before
  }
  body.y = (ty + 1) * TS
  result.ceil ??= { ty, hits }
  return -1
}

/** Moves a body at its own speed, one axis after the other, in steps too short to pass through a tile. */
export function stepBody(world: Grid, body: Body, dt: number, platforms: Platform[] = [], corner = false): StepResult {
  const result: StepResult = { ground: false, wall: 0, land: [] }
  const steps = Math.max(1, Math.ceil((Math.max(Math.abs(body.vx), Math.abs(body.vy)) * dt) / SUB_STEP))
  for (let i = 0; i < steps; i++) {
    if (body.vx) {
      const wall = moveX(world, body, (body.vx * dt) / steps)
      if (wall) {
        result.wall = wall
        body.vx = 0
      }
    }
    if (body.vy && moveY(world, body, (body.vy * dt) / steps, platforms, result, corner)) body.vy = 0
  }
  return result
}
