import type { Point } from '../../kit/basics/geometry'
import { clamp } from '../../kit/basics/number'
import { rng } from '../../kit/basics/random'

/** Pixels of slope between two gates. */
const GAP = 320
/** A ramp's width, and its length up to the lip. */
export const RAMP = { w: 90, h: 40 }

export type Course = {
  name: string
  gates: number
  /** The width of a gate. */
  gateWidth: number
  trees: number
  /** Places that are tried for a mogul; near a gate there is none. */
  moguls: number
  jumps: number
  /** How far the next gate may stand aside. */
  wander: number
  mark: string
}

export const COURSES: readonly Course[] = [
  { name: 'Bunny Hill', gates: 16, gateWidth: 230, trees: 45, moguls: 4, jumps: 1, wander: 140, mark: '🟢' },
  { name: 'Pine Run', gates: 22, gateWidth: 200, trees: 100, moguls: 6, jumps: 2, wander: 180, mark: '🔵' },
  { name: 'Mogul Alley', gates: 26, gateWidth: 180, trees: 80, moguls: 26, jumps: 2, wander: 200, mark: '🔵' },
  { name: 'Black Diamond', gates: 30, gateWidth: 155, trees: 140, moguls: 14, jumps: 3, wander: 240, mark: '⚫' },
  { name: 'Avalanche Chute', gates: 34, gateWidth: 135, trees: 190, moguls: 18, jumps: 4, wander: 270, mark: '⚫⚫' },
]

export type Gate = Point & { w: number; red: boolean; state: 'ahead' | 'passed' | 'missed' }
/** `s` is its size. A tree throws the skier only once: two that stand close would never let go. */
export type Tree = Point & { s: number; hit: boolean }
export type Mogul = Point & { rx: number; ry: number }

/** Pixels from the top of the slope; everything that stands on it is in order of its height `y`. */
export type Slope = {
  length: number
  /** Seconds that a good run takes. */
  par: number
  gates: Gate[]
  trees: Tree[]
  moguls: Mogul[]
  /** The middle of each lip. */
  jumps: Point[]
}

/** The racing line: straight from gate to gate. */
export function lineX(gates: readonly Gate[], y: number): number {
  const next = gates.findIndex(gate => gate.y > y)
  if (next === 0) return gates[0].x
  if (next < 0) return gates[gates.length - 1].x
  const from = gates[next - 1]
  return from.x + ((gates[next].x - from.x) * (y - from.y)) / GAP
}

/** Lays out a course from its own seed: it is the same slope every time. */
export function build(i: number): Slope {
  const { gates: count, gateWidth, wander, ...wanted } = COURSES[i]
  const r = rng(1234 + 977 * i)
  const length = 500 + GAP * count + 200

  let x = 400
  const gates = Array.from({ length: count }, (_, g): Gate => {
    x = clamp(x + (r() - 0.5) * 2 * wander, 90 + gateWidth / 2, 710 - gateWidth / 2)
    return { x, y: 500 + GAP * g, w: gateWidth, red: g % 2 === 0, state: 'ahead' }
  })

  const trees: Tree[] = []
  for (let tries = 0; trees.length < wanted.trees && tries < 3000; tries++) {
    const y = 350 + r() * (length - 400)
    const x = 20 + r() * 760
    if (Math.abs(x - lineX(gates, y)) < gateWidth / 2 + 40) continue
    if (trees.some(tree => Math.abs(tree.x - x) < 30 && Math.abs(tree.y - y) < 40)) continue
    trees.push({ x, y, s: 0.8 + 0.5 * r(), hit: false })
  }

  const moguls: Mogul[] = []
  for (let tries = 0; tries < wanted.moguls; tries++) {
    const y = 600 + r() * (length - 800)
    const x = lineX(gates, y) + (r() - 0.5) * 1.4 * gateWidth
    if (gates.some(gate => Math.abs(gate.y - y) < 40)) continue
    moguls.push({ x, y, rx: 26 + 14 * r(), ry: 12 + 5 * r() })
  }

  const jumps = Array.from({ length: wanted.jumps }, (_, j) => {
    const { y } = gates[1 + Math.floor(((j + 0.5) / wanted.jumps) * (count - 2))]
    return { x: lineX(gates, y + GAP / 2), y: y + GAP / 2 }
  })

  const downhill = (a: Point, b: Point) => a.y - b.y
  return { length, par: length / 430, gates, trees: trees.sort(downhill), moguls: moguls.sort(downhill), jumps }
}
