/** What a fight consists of, for its rules and for the crews. */
import type { Helpers } from '../../contract'
import type { Point } from '../../kit/basics/geometry'
import type { Grid } from './arena'
import type { Enemy, Player, Tank } from './tanks'

export type Shell = Point & {
  vx: number
  vy: number
  bounces: number
  /** The player's or an enemy's. */
  owner: 'p' | 'e'
  /** Seconds until it is gone, and for which it can't hit the player who fired it. */
  life: number
  safe: number
}

export type Game = {
  round: number
  score: number
  kills: number
  grid: Grid
  player: Player
  enemies: Enemy[]
  shells: Shell[]
  /** Steps from each tile to the player, and the seconds until they are counted again. */
  field: number[][]
  distT: number
  /** Does the turret follow the pointer rather than the hull? */
  aimMouse: boolean
  /** Seconds left of the pause after a round, and after the player's death. */
  clearT: number
  deadT: number
  over: boolean
  /** What happened since the caller last emptied the list. */
  events: Event[]
}

export type Event =
  | { kind: 'round' | 'hurt' | 'dented' }
  | { kind: 'fired'; tank: Tank }
  | { kind: 'chipped' | 'bounced' | 'fizzled' | 'clashed' | 'crumbled'; at: Point }
  | { kind: 'kill'; enemy: Enemy; points: number }
  | { kind: 'cleared'; points: number }
  | { kind: 'over'; text: string }

/** Turn and drive from -1 to 1, and the trigger. */
export type Hands = { turn: number; drive: number; fire: boolean }
export type Chance = Pick<Helpers, 'rand'>
