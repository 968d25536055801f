/** How a disc falls into its column. */
import type { Side } from './rules'

/** Pixels a second, squared. */
const GRAVITY = 3000
/** A disc that hits faster than this (pixels a second) springs back with a quarter of its speed, at most twice. */
const BOUNCE_SPEED = 500
const BOUNCES = 2

export type Fall = { col: number; row: number; side: Side; y: number; speed: number; bounces: number }

/** Lets the disc fall towards the height `floor`, where it bounces or lands. */
export function stepFall(fall: Fall, floor: number, dt: number): 'bounce' | 'land' | undefined {
  fall.speed += GRAVITY * dt
  fall.y += fall.speed * dt
  if (fall.y < floor) return undefined
  fall.y = floor
  if (fall.speed <= BOUNCE_SPEED || fall.bounces === BOUNCES) return 'land'
  fall.speed *= -0.25
  fall.bounces++
  return 'bounce'
}
