/** How a kart moves, whoever drives it. */
import type { Point } from '../../kit/basics/geometry'
import { knock } from '../../kit/play/contact'

/** Karts touch at this distance. */
const SIZE = 28
/** Seconds of drifting after which a release gives a turbo, and a long one. */
export const MINI = 0.7
export const SUPER = 1.6

export type Item = 'boost' | 'oil' | 'rocket'

export type Driver = { name: string; ai: boolean; col: [light: string, dark: string] }

export type Kart = Driver &
  Point & {
    /** Heading in radians; growing turns to the right. */
    a: number
    vx: number
    vy: number
    /** Forward speed after the last step. */
    speed: number
    /** Nearest sample of the track, way from the start line, and way since the start. */
    idx: number
    s: number
    prog: number
    /** Whole laps. */
    lap: number
    /** Seconds of the race and place, from 0, at the finish. */
    done?: { time: number; place: number }
    item?: Item
    /** Seconds until a rival uses its item. */
    itemT: number
    /** Seconds left of a spin, and of a turbo. */
    spin: number
    boost: number
    /** The side of a drift, and its seconds. */
    drift: -1 | 0 | 1
    charge: number
    /** Where a computer drives: pixels beside the centre line. */
    lane: number
    /** What a rival's top speed is multiplied with. */
    skill: number
  }

/** `gas` and `steer` go from -1 to 1. */
export type Control = { gas: number; steer: number; drift: boolean }
export const IDLE: Control = { gas: 0, steer: 0, drift: false }

export type Feat = 'drift' | 'mini' | 'super'

/** Moves a kart for `dt` seconds; tells when a drift begins or pays. */
export function drive(kart: Kart, dt: number, control: Control, offTrack: boolean): Feat | undefined {
  const { gas, steer, drift } = kart.spin > 0 ? IDLE : control
  let feat: Feat | undefined
  // Speed ahead and to the right.
  let vf = kart.vx * Math.cos(kart.a) + kart.vy * Math.sin(kart.a)
  let vs = kart.vy * Math.cos(kart.a) - kart.vx * Math.sin(kart.a)

  let top = (offTrack ? 150 : 330) * kart.skill
  if (kart.boost > 0) {
    kart.boost -= dt
    top = offTrack ? 260 : 470
    if (vf < top) vf = Math.min(top, vf + 900 * dt)
  }
  if (kart.spin > 0) {
    kart.spin -= dt
    kart.a += 12 * dt
  }
  if (gas > 0) vf += (vf < top ? 420 : -200) * gas * dt
  else if (gas < 0) vf -= (vf > 0 ? 600 : 200) * dt
  else vf *= 0.5 ** dt
  if (vf > top) vf = Math.max(top, vf * 0.4 ** dt)
  vf = Math.max(-100, vf)

  if (drift && Math.abs(steer) > 0.3 && vf > 180 && !kart.drift) {
    kart.drift = steer > 0 ? 1 : -1
    kart.charge = 0
    feat = 'drift'
  } else if (kart.drift && (!drift || vf < 120)) {
    if (kart.charge > MINI) {
      feat = kart.charge > SUPER ? 'super' : 'mini'
      kart.boost = feat === 'super' ? 1.1 : 0.6
    }
    endDrift(kart)
  }
  let turn = steer
  if (kart.drift) {
    turn = kart.drift * (0.75 + 0.5 * Math.max(0, steer * kart.drift))
    kart.charge += dt
  }
  kart.a += turn * (kart.drift ? 3 : 2.6) * Math.min(1, Math.abs(vf) / 120) * (vf < 0 ? -1 : 1) * dt
  vs *= (kart.drift ? 0.25 : 0.0008) ** dt
  vs -= kart.drift * vf * dt

  kart.vx = vf * Math.cos(kart.a) - vs * Math.sin(kart.a)
  kart.vy = vf * Math.sin(kart.a) + vs * Math.cos(kart.a)
  kart.x += kart.vx * dt
  kart.y += kart.vy * dt
  kart.speed = vf
  return feat
}

/** Ends a drift without a turbo. */
export function endDrift(kart: Kart) {
  kart.drift = 0
  kart.charge = 0
}

/** False when it is spinning already. */
export function spinOut(kart: Kart): boolean {
  if (kart.spin > 0) return false
  kart.spin = 1.1
  kart.boost = 0
  kart.vx *= 0.3
  kart.vy *= 0.3
  endDrift(kart)
  return true
}

/** Pushes two karts apart and takes the speed at which they meet. Tells whether they hit each other. */
export const bump = (a: Kart, b: Kart) => knock(a, b, SIZE, 0.6) > 0
