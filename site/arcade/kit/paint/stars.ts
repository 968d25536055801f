/** A sky of stars in layers of depth: the nearer a star, the faster it moves. */
import type { Env } from '../../contract'
import type { Point } from '../basics/geometry'

export type Star = Point & { depth: number }

/** `count` stars for each depth, anywhere on the canvas. */
export function makeStars({ W, H, rand }: Env, depths: readonly number[], count: number): Star[] {
  return depths.flatMap(depth => Array.from({ length: count }, () => ({ x: rand(0, W), y: rand(0, H), depth })))
}

/** Lets the stars sink by `way` pixels times their depth; one that leaves comes back anywhere along the top. */
export function sink(stars: Star[], way: number, { W, H, rand }: Env) {
  for (const star of stars) {
    star.y += way * star.depth
    if (star.y > H) Object.assign(star, { x: rand(0, W), y: 0 })
  }
}
