/** Who comes in which wave. */
import type { Helpers } from '../../contract'
import type { Point } from '../../kit/basics/geometry'

export const W = 600
export const H = 800

export type Chance = Pick<Helpers, 'rand'>

/** `pts` before the chain multiplies them; `r` is how near a shot must come. */
export const KINDS = {
  swoop: { pts: 100, r: 16, col: '#ff6b81' },
  dive: { pts: 150, r: 16, col: '#feca57' },
  tank: { pts: 300, r: 22, col: '#a29bfe' },
  weave: { pts: 120, r: 15, col: '#55efc4' },
  split: { pts: 200, r: 18, col: '#fd79a8' },
  /** One half of a splitter. */
  shard: { pts: 60, r: 11, col: '#ffb8d9' },
}
export type Kind = keyof typeof KINDS

export type Enemy = Point & {
  type: Kind
  /** Its age in seconds; weavers start apart from one another. */
  t: number
  hp: number
  /** Seconds left of the white flash after a hit. */
  flash: number
  /** How it flies: shards always, divers from the moment they have locked on. */
  vx: number
  vy: number
  locked: boolean
  /** Swoopers: the side on which they begin. */
  side: 1 | -1
  /** Weavers: the line that they sway about. */
  x0: number
  /** Gunships: seconds to the next volley. */
  fireT: number
}

/** An enemy that enters after `delay` seconds. */
export type Arrival = { delay: number; enemy: Enemy }

export const isBossWave = (wave: number) => wave % 5 === 0

const CREWS = [
  { kind: 'swoop', name: 'Swoopers', hp: 1, gap: 0.35 },
  { kind: 'dive', name: 'Divers', hp: 2, gap: 0.3 },
  { kind: 'tank', name: 'Gunships', hp: 6, gap: 0.6 },
  { kind: 'weave', name: 'Weavers', hp: 1.5, gap: 0.22 },
] as const
const crewOf = (wave: number) => CREWS[(wave - 1) % 5]

const FIRST_SPLITTERS = 6

export const crewName = (wave: number) => crewOf(wave).name + (wave >= FIRST_SPLITTERS ? ' + splitters' : '')

export function makeEnemy(type: Kind, x: number, y: number, hp: number, more: Partial<Enemy> = {}): Enemy {
  const still = { t: 0, flash: 0, vx: 0, vy: 0, locked: false, side: 1, x0: x, fireT: 0 } as const
  return { type, x, y, hp, ...still, ...more }
}

/** Everybody of a wave without a boss. */
export function muster(wave: number, { rand }: Chance): Arrival[] {
  const toughness = 1 + 0.12 * wave
  const { kind, hp, gap } = crewOf(wave)
  const arrivals: Arrival[] = []
  const enter = (delay: number, type: Kind, x: number, y: number, factor: number, more?: Partial<Enemy>) =>
    arrivals.push({ delay, enemy: makeEnemy(type, x, y, Math.round(factor * toughness), more) })
  for (let i = 0; i < 6 + Math.min(wave, 10); i++) {
    if (kind === 'swoop') enter(gap * i, kind, W / 2, -30, hp, { side: i % 2 ? 1 : -1 })
    if (kind === 'dive') enter(gap * i, kind, rand(40, W - 40), -30, hp)
    // Gunships take every other place.
    if (kind === 'tank' && i % 2 === 0) enter(gap * i, kind, rand(60, W - 60), -40, hp, { fireT: rand(0.8, 1.6) })
    if (kind === 'weave') enter(gap * i, kind, W * [0.2, 0.5, 0.8][i % 3], -30, hp, { t: 0.3 * i })
  }
  const splitters = wave < FIRST_SPLITTERS ? 0 : Math.min(4, 1 + Math.floor((wave - FIRST_SPLITTERS) / 4))
  for (let i = 0; i < splitters; i++) enter(1 + 1.2 * i, 'split', rand(80, W - 80), -30, 3)
  return arrivals
}
