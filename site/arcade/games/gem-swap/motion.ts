/** How gems move: where each is drawn, in cells, on the way to the place that the rules gave it. */
import { approach } from '../../kit/basics/number'
import { drop } from '../../kit/play/pace'
import { type Board, type Gem, N } from './rules'

/** How fast gems swap, in cells a second, and how fast they gather speed as they fall. */
const GLIDE = 8
const GRAVITY = 40
/** Seconds in which a cleared gem vanishes. */
const VANISH = 1 / 4.5

export type Body = {
  x: number
  y: number
  vy: number
  /** From 0 to 1 while it vanishes. */
  gone: number
  dying: boolean
  /** Squash after a landing, 1 to 0, and seconds left of the wiggle after a refused swap. */
  land: number
  wiggle: number
}

export type Bodies = WeakMap<Gem, Body>

const bodyAt = (x: number, y: number): Body => ({ x, y, vy: 0, gone: 0, dying: false, land: 0, wiggle: 0 })

/** A whole board above the frame, the bottom row first to arrive. */
export function dropIn({ gems }: Board): Bodies {
  return new WeakMap(
    gems.map((gem, cell) => {
      const r = Math.floor(cell / N)
      return [gem, bodyAt(cell % N, r - 9 - 0.3 * (N - r))]
    }),
  )
}

/** Stacks new gems above their columns. */
export function stack(bodies: Bodies, columns: Gem[][]) {
  columns.forEach((fresh, c) => {
    fresh.forEach((gem, k) => {
      bodies.set(gem, bodyAt(c, -1.05 * (k + 1)))
    })
  })
}

/** Moves everything and says whether all gems are in their places. */
export function move(bodies: Bodies, { gems }: Board, dt: number, falling: boolean): boolean {
  let settled = true
  gems.forEach((gem, cell) => {
    const body = bodies.get(gem)!
    const c = cell % N
    const r = Math.floor(cell / N)
    body.x = approach(body.x, c, GLIDE * dt)
    if (falling && body.y < r) {
      drop(body, GRAVITY, dt)
      if (body.y >= r) {
        if (body.vy > 4) body.land = 1
        body.y = r
        body.vy = 0
      }
    } else body.y = approach(body.y, r, GLIDE * dt)
    if (body.dying) body.gone = Math.min(1, body.gone + dt / VANISH)
    body.land = Math.max(0, body.land - 5 * dt)
    body.wiggle = Math.max(0, body.wiggle - dt)
    settled &&= body.x === c && body.y === r
  })
  return settled
}
