/** The field has no edge: who leaves it on one side comes back on the other. And the rocks that drift in it. */
import type { Helpers } from '../../contract'
import { apart, type Point } from '../../kit/basics/geometry'
import { TAU, wrap } from '../../kit/basics/number'

export const W = 800
export const H = 600

export type Mover = Point & { vx: number; vy: number }
export type Chance = Pick<Helpers, 'rand' | 'randInt'>

/** 3: large, 2: medium, 1: small. */
export type Size = 1 | 2 | 3
/** The radius of a rock by its size. */
const SIZES = [0, 14, 28, 50]

export type Rock = Mover & {
  size: Size
  r: number
  rot: number
  /** Radians a second. */
  vr: number
  /** How far each corner of the outline is from the middle, as a share of `r`. */
  pts: number[]
  /** `a`: angle. `d` and `r`: distance and radius as shares of the rock's. */
  craters: { a: number; d: number; r: number }[]
  /** Number of its colour, which changes with the level. */
  hue: number
  gold: boolean
}

export function move(o: Mover, dt: number) {
  o.x = wrap(o.x + o.vx * dt, W)
  o.y = wrap(o.y + o.vy * dt, H)
}

/** One coordinate of a way, taken across the edge when that is shorter. */
const short = (d: number, size: number) => (Math.abs(d) <= size / 2 ? d : d - Math.sign(d) * size)

export const wayTo = (from: Point, to: Point): Point => ({ x: short(to.x - from.x, W), y: short(to.y - from.y, H) })

export function wdist(a: Point, b: Point): number {
  const { x, y } = wayTo(a, b)
  return Math.hypot(x, y)
}

/**
 * How far a saucer or its shot is from something. They come and go past the edges, and out there nothing on the other
 * side of the field is near them.
 */
export function guestDist(guest: Point, to: Point): number {
  const inside = guest.x >= 0 && guest.x < W && guest.y >= 0 && guest.y < H
  return inside ? wdist(guest, to) : apart(guest, to)
}

export function makeRock({ x, y }: Point, size: Size, level: number, chance: Chance): Rock {
  const { rand } = chance
  const heading = rand(0, TAU)
  const speed = rand(30, 70) * (1 + 0.1 * level) * (4 - size) * 0.6
  return {
    x,
    y,
    vx: speed * Math.cos(heading),
    vy: speed * Math.sin(heading),
    size,
    r: SIZES[size],
    rot: 0,
    vr: rand(-1.5, 1.5),
    pts: Array.from({ length: 12 }, () => rand(0.74, 1.1)),
    craters: Array.from({ length: size }, () => ({
      a: rand(0, TAU),
      d: rand(0.1, 0.5),
      r: rand(0.12, 0.22),
    })),
    hue: (level - 1) % 4,
    gold: size === 2 && level >= 2 && rand(0, 1) < 0.06,
  }
}

/** Any place that `free` accepts. */
export function findPlace({ rand }: Chance, free: (place: Point) => boolean): Point {
  for (;;) {
    const place = { x: rand(0, W), y: rand(0, H) }
    if (free(place)) return place
  }
}
