/** The way up, made row by row as the frog climbs. Positions are pixels, up is negative; ten make a metre. */
import type { Helpers } from '../../contract'
import type { Point } from '../../kit/basics/geometry'
import { clamp, wrap } from '../../kit/basics/number'

export const W = 800
export const H = 600
export const GRAVITY = 1500
/** Pixels a second: how fast a bounce starts, and how fast the frog gets to the side. */
export const JUMP = 760
export const SIDE = 420
/** Pixels from one place round to itself: the screen, and 40 on which the frog passes from one side to the other. */
export const ROUND = W + 40
const PLATFORM = 72

export type PlatformKind = 'normal' | 'spring' | 'moving' | 'vanish' | 'break'
export type Platform = Point & {
  w: number
  kind: PlatformKind
  vx: number
  /** Bounces taken. */
  used: number
  /** Set once it is broken: its speed down. */
  fall?: number
  /** Seconds for which the spring still shows extended. */
  sprung: number
}
export type PowerKind = 'jet' | 'shield' | 'magnet'
export type Power = Point & { kind: PowerKind }
/** Sways and bobs about its place, where it is `dx` and `dy` away from. `t` is its clock. */
export type Blob = Point & { t: number; dx: number; dy: number; dead: boolean }

export type World = {
  platforms: Platform[]
  coins: Point[]
  powers: Power[]
  blobs: Blob[]
  /** Height and left edge of the highest row. */
  topGen: number
  lastX: number
}
export type Chance = Pick<Helpers, 'rand'>

const platform = (x: number, y: number, w: number, kind: PlatformKind, vx = 0): Platform => ({
  x,
  y,
  w,
  kind,
  vx,
  used: 0,
  sprung: 0,
})

export const newWorld = (): World => ({
  platforms: [platform(W / 2 - 60, 570, 120, 'normal')],
  coins: [],
  powers: [],
  blobs: [],
  topGen: 560,
  lastX: W / 2,
})

/** Builds on until there are rows above `top`. */
export function grow(world: World, top: number, chance: Chance) {
  while (world.topGen > top) addRow(world, chance)
}

function addRow(world: World, { rand }: Chance) {
  const { platforms, coins, powers, blobs } = world
  const height = Math.max(0, H - world.topGen)
  const diff = Math.min(1, height / 25000)
  const gap = Math.min(160, rand(55, 75 + 85 * diff))
  const y = (world.topGen -= gap)
  const kind = pickKind(rand(0, 1), diff)
  const w = Math.max(50, PLATFORM - 20 * diff)
  const x = (world.lastX = placeRow(world.lastX, w, gap, rand))
  const vx = kind === 'moving' ? rand(60, 90 + 120 * diff) * (rand(0, 1) < 0.5 ? -1 : 1) : 0
  platforms.push(platform(x, y, w, kind, vx))
  const between = y - gap / 2
  if (rand(0, 1) < 0.12 + 0.25 * diff) platforms.push(platform(rand(0, W - PLATFORM), between, PLATFORM, 'break'))

  const middle = x + w / 2
  if (rand(0, 1) < 0.18) {
    for (let i = 0; i < 3; i++) coins.push({ x: middle + 24 * (i - 1), y: y - 40 - 14 * i })
  }
  if (height > 1500 && rand(0, 1) < 0.03 + 0.05 * diff) {
    const away = wrap(middle + W / 2 + rand(-80, 80), W - 120) + 60
    blobs.push({ x: away, y: between, t: rand(0, 6), dx: 0, dy: 0, dead: false })
  }
  if (kind === 'normal' && height > 800 && rand(0, 1) < 0.02) {
    const draw = rand(0, 1)
    powers.push({ x: middle, y: y - 26, kind: draw < 0.4 ? 'jet' : draw < 0.7 ? 'shield' : 'magnet' })
  }
}

function pickKind(draw: number, diff: number): PlatformKind {
  if (draw < 0.08) return 'spring'
  if (draw < 0.08 + 0.45 * diff) return 'moving'
  return draw < 0.08 + 0.6 * diff ? 'vanish' : 'normal'
}

/** Anywhere that a bounce from rest in the middle of the last platform gets to; a wide gap is never far to the side. */
function placeRow(last: number, w: number, gap: number, rand: Chance['rand']): number {
  if (gap > 110) return clamp(last + rand(-250, 250), 0, W - w)
  const inAir = (JUMP + Math.sqrt(JUMP * JUMP - 2 * GRAVITY * gap)) / GRAVITY
  // The first tenth of a second goes into getting up speed.
  const farthest = SIDE * (inAir - 0.1) + w / 2
  while (true) {
    const x = rand(0, W - w)
    const way = Math.abs(x - last)
    if (Math.min(way, ROUND - way) < farthest) return x
  }
}
