/** The lane as seen from behind the foul line. */
import type { Point } from '../../../kit/basics/geometry'
import { LAID } from '../lane'

const W = 800
/** Pixels a metre at the eye's own distance. */
const PX = 520
const D = 3.2
const HOR = 70
const BASE = 600

/** On the screen; `f` is the scale, 1 at the base line. */
export type Spot = Point & { f: number }

/** A place on the lane, `h` metres above it, for an eye that has moved `camZ` metres towards the pins. */
export function project(camZ: number, x: number, y: number, h = 0): Spot {
  const z = Math.max(-1.5, y - camZ)
  const f = D / (D + z + 0.6)
  return { x: W / 2 + PX * x * f, y: HOR + (BASE - HOR) * f - PX * h * f, f }
}

/** How many pixels a length of so many metres takes up at this scale. */
export const size = (f: number, metres: number) => PX * metres * f

/** Where a ball is laid down that shall lie under this place on the screen. */
export const laneX = (x: number) => (x - W / 2) / size(project(0, 0, LAID).f, 1)
