/** The eight lanes: what drifts on them, and which pads are under water. */
import type { Helpers } from '../../contract'

export const W = 800
/** Where the near bank begins and the far bank ends, seen from the bottom. */
export const BANK_B = 530
export const BANK_T = 70
export const LANES = 8
export const LH = (BANK_B - BANK_T) / LANES
export const MAXL = 10
/** What drifts off one side comes back on the other, this far away. */
const SPAN = W + 240
/** How far beyond the screen that happens. */
const EDGE = 120

export type Log = { log: true; x: number; len: number }
export type Pad = {
  log: false
  x: number
  r: number
  sinks: boolean
  /** Offset, 0 to 1, and length in seconds of its sink cycle. */
  ph: number
  per: number
  fly: boolean
  /** How far it is under water now, from 0 to 1. */
  sub: number
}
export type Thing = Log | Pad
export type Lane = {
  dir: 1 | -1
  /** Pixels a second. */
  speed: number
  y: number
  things: Thing[]
}

/** The middle of a lane; lane 0 is the nearest. */
export const laneY = (i: number) => BANK_B - LH * (i + 0.5)

/** Higher rivers are faster, with fewer pads, more of which sink; logs come from the third on. */
export function buildRiver(river: number, { rand }: Pick<Helpers, 'rand'>): Lane[] {
  return Array.from({ length: LANES }, (_, i) => {
    const logs = river >= 3 && i % 3 === 1 && rand(0, 1) < 0.6
    const speed = (26 + 7 * river) * rand(0.75, 1.3) * (logs ? 1.2 : 1)
    const spacing = logs ? rand(230, 280) : rand(95, 120) + 5 * river
    const count = Math.max(3, Math.floor(SPAN / spacing))
    const offset = rand(0, SPAN)
    const things = Array.from({ length: count }, (_, k): Thing => {
      const x = ((offset + (k * SPAN) / count) % SPAN) - EDGE
      return logs ? { log: true, x, len: rand(130, 190) } : makePad(x, river, rand)
    })
    return { dir: i % 2 ? -1 : 1, speed, y: laneY(i), things }
  })
}

const makePad = (x: number, river: number, rand: Helpers['rand']): Pad => ({
  log: false,
  x,
  r: rand(23, 29),
  sinks: rand(0, 1) < Math.min(0.45, 0.04 + 0.045 * river),
  ph: rand(0, 1),
  per: rand(4.5, 6.5),
  fly: rand(0, 1) < 0.12,
  sub: 0,
})

export function drift({ dir, speed, things }: Lane, dt: number) {
  for (const thing of things) {
    thing.x += dir * speed * dt
    if (thing.x > W + EDGE) thing.x -= SPAN
    if (thing.x < -EDGE) thing.x += SPAN
  }
}

const phase = ({ ph, per }: Pad, t: number) => (ph + t / per) % 1

/** How far the pad is under water at time `t`: it dips, is gone, and comes up again. */
export function sinkAmt(pad: Pad, t: number): number {
  const p = phase(pad, t)
  if (!pad.sinks || p < 0.62) return 0
  if (p < 0.74) return ((p - 0.62) / 0.12) * 0.35
  return p < 0.9 ? 1 : 1 - (p - 0.9) / 0.1
}

/** Does it shake, as a warning? */
export function wobble(pad: Pad, t: number): boolean {
  const p = phase(pad, t)
  return pad.sinks && p > 0.55 && p < 0.74
}
