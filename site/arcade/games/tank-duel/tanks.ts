import type { Point } from '../../kit/basics/geometry'

/** Pixels a second: the player's tank and every shell. */
export const SPEED = 140
export const SHELL_SPEED = 330
/** Half the side of the square that a tank needs. */
export const HALF = 14

/** `cd`: seconds between two shots. `pts`: what its end is worth, for each round played. */
export type TankType = { name: string; col: string; dark: string; speed: number; cd: number; hp: number; pts: number }
const SCOUT = { name: 'Scout', col: '#d9534f', dark: '#7a2522', speed: 85, cd: 1.6, hp: 1, pts: 100 }
const RAIDER = { name: 'Raider', col: '#f0a030', dark: '#7a4f12', speed: 125, cd: 1.1, hp: 1, pts: 150 }
const BRUTE = { name: 'Brute', col: '#9b59b6', dark: '#4b2560', speed: 65, cd: 1.3, hp: 3, pts: 250 }

/**
 * `a` and `ta`: headings of hull and turret. `cd`: seconds until it may fire. `tread`: the way driven, in pixels.
 * `recoil`: seconds until the barrel is back in its place.
 */
export type Tank = Point & { a: number; ta: number; hp: number; cd: number; tread: number; recoil: number }
/** `inv`: seconds for which no shell harms the player. */
export type Player = Tank & { inv: number }
export type Enemy = Tank & {
  ty: TankType
  /** Seconds for which it is white after a hit. */
  flash: number
  /** Seconds until it picks a side again, and the side. */
  wander: number
  strafe: 1 | -1
  /** From 0 to 1. */
  skill: number
}

/** Who waits in a round. */
export function crew(round: number): TankType[] {
  const count = Math.min(5, 1 + Math.ceil(round / 2))
  return Array.from({ length: count }, (_, i) => {
    if ((round >= 4 && i === count - 1) || (round >= 7 && i === 0)) return BRUTE
    return round >= 2 && i % 2 ? RAIDER : SCOUT
  })
}
