/** The runner's jump: higher the longer the button is held. Lengths in pixels, times in seconds. */
import { drop } from '../../kit/play/pace'

export const GRAVITY = 2400
const JUMP = 800
/** The longest time for which a held jump rises with less gravity, and that gravity. */
export const MAX_HOLD = 0.26
const HOLD_GRAVITY = 0.42 * GRAVITY

/** `holdT` is how long the jump has been held. */
export type Jumper = { y: number; vy: number; holdT: number }

export const takeOff = (y: number): Jumper => ({ y, vy: -JUMP, holdT: 0 })

/** Letting go ends the light part of the jump for good. */
export function fly(body: Jumper, dt: number, held: boolean) {
  const light = held && body.vy < 0 ? Math.min(dt, MAX_HOLD - body.holdT) : 0
  drop(body, HOLD_GRAVITY, light)
  drop(body, GRAVITY, dt - light)
  body.holdT = held ? body.holdT + light : MAX_HOLD
}

/** How far a fully held jump carries before it comes down `dy` below where it began. */
export function reach(speed: number, dy: number): number {
  const step = 1 / 240
  const body = takeOff(0)
  let t = 0
  while (body.vy <= 0 || body.y < dy) {
    fly(body, step, true)
    t += step
  }
  return speed * t
}
