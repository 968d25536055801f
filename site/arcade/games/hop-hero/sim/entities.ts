/** The records of all that moves by itself, apart from the platforms. */

import type { Body } from './grid'
import type { SpawnType } from './world'

/** Beetle, snail, frog, bat, spike plant and Thornback. */
export type EnemyType = Exclude<SpawnType, '*'>

/** Every kind carries every field; a kind reads those it knows. */
export type Enemy = Body & {
  kind: 'enemy'
  type: EnemyType
  /** Sleeps until the view comes near. */
  active: boolean
  alive: boolean
  t: number
  face: -1 | 1
  /** Knocked out: falls out of the world. */
  flip: boolean
  /** Time left as a flat bar. */
  squash: number
  state: 'walk' | 'shell' | 'jump' | 'dead'

  /** Snail: time as a still shell, time left in which a kicked shell spares the hero, and its kills. */
  idleT: number
  kickGrace: number
  combo: number

  /** Frog: time on the ground since its last hop. */
  hopT: number
  air: boolean

  /** Bat: the middle of its flight. */
  ax: number
  ay: number

  /** Spike plant: its floor, how far out it is (0 to 1) and the clock of its rising. */
  baseY: number
  k: number
  pt: number

  /** Thornback: `inv` is the time left in which hits don't count, `cool` the wait for his next attack. */
  hp: number
  inv: number
  cool: number
  awake: boolean
  onGround: boolean
  dying: boolean
}

export type Item = Body & {
  kind: 'item'
  type: 'coinpop' | 'berry' | 'bloom' | 'gem'
  /** Time left of rising out of its crate. */
  emerge: number
  /** The crate's top. */
  baseY: number
  /** A gem that was always lying there. */
  still: boolean
  alive: boolean
  t: number
}

export type Seed = Body & { kind: 'seed'; life: number; alive: boolean; t: number }
export type Ember = Body & { kind: 'ember'; alive: boolean; t: number }

export type Entity = Enemy | Item | Seed | Ember
