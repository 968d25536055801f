/** The hooks and stars over the canyon, made as the swinger gets there. Positions are pixels; twenty make a metre. */
import type { Helpers } from '../../contract'
import type { Point } from '../../kit/basics/geometry'

export const METRE = 20
/** Where the first metre begins. */
export const START = 150
/** The first hook. */
export const FIRST = { x: 260, y: 110 }

/** A moving hook sways around `bx`; `ph` is its phase in radians. */
export type Hook = Point & { bx: number; ph: number; kind: 'fixed' | 'move' }
export type Jungle = {
  /** From left to right. */
  anchors: Hook[]
  stars: Point[]
  /** Where the last hook was placed. */
  nextX: number
}
export type Chance = Pick<Helpers, 'rand'>

export const newJungle = (): Jungle => ({
  anchors: [{ ...FIRST, bx: FIRST.x, ph: 0, kind: 'fixed' }],
  stars: [],
  nextX: FIRST.x,
})

/** Places hooks, farther and farther apart, until they reach x. */
export function genAnchors(jungle: Jungle, x: number, { rand }: Chance) {
  while (jungle.nextX < x) {
    const m = (jungle.nextX - START) / METRE
    const gap = Math.min(310, 170 + 0.12 * m + rand(0, 50 + Math.min(70, 0.05 * m)))
    jungle.nextX += gap
    const { nextX } = jungle
    const kind = m > 300 && rand(0, 1) < 0.25 ? 'move' : 'fixed'
    jungle.anchors.push({ x: nextX, bx: nextX, y: rand(70, 180), ph: rand(0, 6), kind })
    if (rand(0, 1) < 0.45) jungle.stars.push({ x: nextX + gap / 2, y: rand(220, 400) })
  }
}

export function sway({ anchors }: Jungle, t: number) {
  for (const hook of anchors) if (hook.kind === 'move') hook.x = hook.bx + 50 * Math.sin(1.5 * t + hook.ph)
}
