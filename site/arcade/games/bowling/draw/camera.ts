/** The lane as seen from behind the foul line. */
import type { Point } from '../../../kit/basics/geometry'
import { LAID } from '../lane'

const W = 800
/** Pixels a metre on the base line, which lies 0.6 metres before the foul line and moves along with the eye. */
const PX = 520
/** Metres from the eye to the base line. */
const D = 3.2
/** Heights of the horizon and of the base line on the screen. */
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

/** How far from the lane's middle a ball is laid down that shall appear at this x on the screen. */
export const laneX = (x: number) => (x - W / 2) / size(project(0, 0, LAID).f, 1)
