import { TAU, wrap as wrapTo } from '../../kit/basics/number'

/** The world is a ring: pixels once round it. */
export const WW = 3200
export const W = 800
export const H = 600
/** The radar bar's height: the field lies below it. */
export const TOP = 70

const TURN = TAU / WW

export const wrap = (x: number) => wrapTo(x, WW)

/** The shortest way from b to a round the ring, below 0 to the left. */
export function wdx(a: number, b: number): number {
  const d = wrap(a - b)
  return d > WW / 2 ? d - WW : d
}

/** The height of the surface. */
export const ground = (x: number) =>
  H - 70 - 30 * Math.sin(3 * TURN * x) - 18 * Math.sin(11 * TURN * x + 1) - 8 * Math.sin(29 * TURN * x)
