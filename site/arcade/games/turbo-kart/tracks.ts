import type { Point } from '../../kit/basics/geometry'
import { clamp, wrap } from '../../kit/basics/number'

/** Width of the asphalt. */
export const TW = 160
export const LAPS = 3
/** Samples from one control point to the next. */
const FINE = 16

export type Circuit = {
  name: string
  /** The ground and its checker. */
  grass: [string, string]
  /** Control points in driving order; the first lies on the start line. */
  pts: [number, number][]
}

export const TRACKS: Circuit[] = [
  {
    name: 'Sunny Loop',
    grass: ['#5fbf4a', '#56b042'],
    pts: [
      [400, 300],
      [1400, 250],
      [2000, 400],
      [2150, 900],
      [1800, 1300],
      [1200, 1150],
      [800, 1400],
      [350, 1200],
      [250, 700],
    ],
  },
  {
    name: 'Canyon Twist',
    grass: ['#d9a35a', '#cf9850'],
    pts: [
      [300, 300],
      [1000, 200],
      [1300, 600],
      [1800, 350],
      [2300, 600],
      [2200, 1300],
      [1600, 1500],
      [1300, 1100],
      [900, 1500],
      [350, 1350],
      [500, 800],
    ],
  },
  {
    name: 'Neon Night',
    grass: ['#1d1f3a', '#232546'],
    pts: [
      [400, 400],
      [900, 250],
      [1500, 400],
      [1700, 900],
      [2300, 800],
      [2500, 1300],
      [2000, 1700],
      [1300, 1600],
      [1100, 1200],
      [700, 1700],
      [250, 1400],
      [300, 900],
    ],
  },
]

/** A point of the centre line, the way to the next one, and the length of the line up to here. */
export type Sample = Point & { dx: number; dy: number; len: number; cum: number }
export type Track = { path: Sample[]; L: number }

/** A closed Catmull–Rom spline through the control points. */
export function buildTrack({ pts }: Circuit): Track {
  const points = pts.flatMap((_, k) => {
    const [p0, p1, p2, p3] = [-1, 0, 1, 2].map(i => pts[wrap(k + i, pts.length)])
    return Array.from({ length: FINE }, (_, s) => {
      const u = s / FINE
      const [x, y] = [0, 1].map(
        c =>
          0.5 *
          (2 * p1[c] +
            (p2[c] - p0[c]) * u +
            (2 * p0[c] - 5 * p1[c] + 4 * p2[c] - p3[c]) * u ** 2 +
            (3 * p1[c] - p0[c] - 3 * p2[c] + p3[c]) * u ** 3),
      )
      return { x, y }
    })
  })
  let L = 0
  const path = points.map(({ x, y }, i) => {
    const next = points[(i + 1) % points.length]
    const dx = next.x - x
    const dy = next.y - y
    const sample = { x, y, dx, dy, len: Math.hypot(dx, dy), cum: L }
    L += sample.len
    return sample
  })
  return { path, L }
}

export const sampleAt = ({ path }: Track, i: number) => path[wrap(i, path.length)]

/** The point beside a sample; positive offsets lie to the right of the way. */
export function beside({ x, y, dx, dy, len }: Sample, offset: number): Point {
  return { x: x - (dy / len) * offset, y: y + (dx / len) * offset }
}

/**
 * Where a point is on the track: sample, way from the start line and distance to the centre line. Looks only around
 * sample `from`, so that nobody jumps to another stretch that passes near by.
 */
export function nearest(track: Track, from: number, { x, y }: Point): { i: number; s: number; d: number } {
  const { path } = track
  let best = Infinity
  let i = 0
  for (let k = from - 20; k <= from + 30; k++) {
    const sample = sampleAt(track, k)
    const far = (sample.x - x) ** 2 + (sample.y - y) ** 2
    if (far >= best) continue
    best = far
    i = wrap(k, path.length)
  }
  const { x: px, y: py, dx, dy, len, cum } = path[i]
  const u = clamp(((x - px) * dx + (y - py) * dy) / len ** 2, 0, 1)
  return { i, s: cum + u * len, d: Math.hypot(x - px - u * dx, y - py - u * dy) }
}
