/** How a thrown die looks until it rests: it flies, bounces, and glides home to its slot. */
import type { Helpers } from '../../contract'

/** Seconds from the throw to rest, and how many of them, at the end, bring the die back to its slot. */
export const TUMBLE = 0.75
const HOMING = 0.25

/** Pixels from the slot, radians, and their speeds a second. `face` is what shows in flight, not what was thrown. */
export type Motion = { ox: number; oy: number; rot: number; vx: number; vy: number; vr: number; face?: number }

export const atRest = (): Motion => ({ ox: 0, oy: 0, rot: 0, vx: 0, vy: 0, vr: 0 })

export const thrown = ({ rand, randInt }: Helpers): Motion => ({
  ox: rand(-90, 90),
  oy: rand(-120, -40),
  rot: rand(0, 6),
  vx: rand(-300, 300),
  vy: rand(-200, 100),
  vr: rand(-18, 18),
  face: randInt(1, 6),
})

/** Moves a die with `left` seconds to go; true when it bounces. */
export function tumble(die: Motion, left: number, dt: number, { rand, randInt }: Helpers): boolean {
  if (left <= HOMING) {
    const stay = Math.exp(-14 * dt)
    die.ox *= stay
    die.oy *= stay
    die.rot *= stay
    die.face = undefined
    return false
  }
  die.vy += 1600 * dt
  die.ox += die.vx * dt
  die.oy += die.vy * dt
  die.rot += die.vr * dt
  // A new face in about every third frame of a sixtieth of a second.
  if (rand(0, 1) > 0.7 ** (60 * dt)) die.face = randInt(1, 6)
  if (Math.abs(die.ox) > 120 && die.ox * die.vx > 0) die.vx *= -0.7
  if (die.oy <= 20) return false
  die.oy = 20
  die.vy *= -0.5
  return true
}
