/** The state of a run, and the small operations that every creature and thing in it needs. */

import type { Enemy, Entity } from './entities'
import { type Box, type Platform, VH, VW } from './grid'
import { type Hero, setPower } from './hero'
import type { World } from './world'

/** What the player's hands do. */
export type Pad = { dir: -1 | 0 | 1; run: boolean; jump: boolean }

/** A moment that is heard or seen; feedback.ts says how. */
export type Moment =
  | 'start'
  | 'locked'
  | 'hurry'
  | 'jump'
  | 'spring'
  | 'bonk'
  | 'crate'
  | 'release'
  | 'brick'
  | 'coin'
  | 'life'
  | 'berry'
  | 'bloom'
  | 'lava'
  | 'die'
  | 'hurt'
  | 'stomp'
  | 'kick'
  | 'knock'
  | 'shellWall'
  | 'throw'
  | 'seedWall'
  | 'seedHit'
  | 'emberLands'
  | 'bossWakes'
  | 'bossJumps'
  | 'bossLands'
  | 'bossThrows'
  | 'bossStomped'
  | 'bossBurnt'
  | 'bossDies'
  | 'checkpoint'
  | 'goal'
  | 'tally'

/** Positions are in view coordinates, as the effects layer wants them. */
export type Event =
  | { kind: Moment; x: number; y: number }
  | { kind: 'points'; points: number }
  | { kind: 'text'; text: string; x: number; y: number; color: string; size: number }
  | { kind: 'loaded' }
  | { kind: 'opened' }
  | { kind: 'over' }
  | { kind: 'won' }

export type State = 'menu' | 'intro' | 'play' | 'dead' | 'goal' | 'over' | 'won'

export type Game = {
  /** A number in [0, 1). */
  random(): number
  tell(event: Event): void

  state: State
  /** Seconds in this state, or in this phase of the goal sequence. */
  stateT: number
  time: number
  /** Time that has been given but not yet played, below one tick. */
  ahead: number

  /** Index of the highest open world. */
  unlocked: number
  sel: number
  levelIdx: number
  lives: number
  /** Towards the next extra life. */
  coins: number
  timeLeft: number
  warned: boolean
  /** Index of the furthest lit lantern, -1 without one. */
  checkpoint: number
  carryPower: Hero['power']

  world: World
  hero: Hero
  entities: Entity[]
  plats: Platform[]
  /** Tiles just hit from below, and how long ago. */
  bumps: { tx: number; ty: number; t: number }[]
  /** "column,row" to the seconds left of a spring's squashed look. */
  springs: Map<string, number>
  boss?: Enemy
  cam: { x: number; look: number }
  goalSeq?: { phase: 'slide' | 'walk' | 'tally'; flagY: number; blipT: number }

  pad: Pad
  /** Played with the on-screen pad: a held direction sprints. */
  touch: boolean
  jumpQueued: boolean
  holdT: number
  lastDir: Pad['dir']
}

/** For the first to the eighth kill of a chain; every further one is an extra life. */
const COMBO = [100, 200, 400, 800, 1000, 2000, 4000, 8000]
const COINS_FOR_LIFE = 100
const INVULNERABLE = 1.6

/** Is the box within the view, or at most `margin` pixels beside it? */
export function near({ cam }: Game, box: Box, margin: number): boolean {
  return box.x < cam.x + VW + margin && box.x + box.w > cam.x - margin
}

export function tell(game: Game, kind: Moment, x = 0, y = 0) {
  game.tell({ kind, x: x - game.cam.x, y })
}

/** Points that float up where they were earned. */
export function award(game: Game, points: number, x: number, y: number, color = '#fff6a8') {
  game.tell({ kind: 'points', points })
  game.tell({ kind: 'text', text: `+${points}`, x: x - game.cam.x, y, color, size: 18 })
}

export function lifeUp(game: Game, x: number, y: number) {
  game.lives++
  tell(game, 'life', x, y)
}

export function addCoin(game: Game, x: number, y: number) {
  game.coins++
  game.tell({ kind: 'points', points: 50 })
  tell(game, 'coin', x, y)
  if (game.coins < COINS_FOR_LIFE) return
  game.coins -= COINS_FOR_LIFE
  lifeUp(game, x, y)
}

export function comboAward(game: Game, kills: number, x: number, y: number) {
  if (kills > COMBO.length) lifeUp(game, x, y)
  else award(game, COMBO[kills - 1], x, y)
}

export function enter(game: Game, state: State) {
  game.state = state
  game.stateT = 0
}

/** A powered hero shrinks by one step; a small one dies. */
export function hurt(game: Game) {
  const { hero } = game
  if (hero.inv > 0 || game.state !== 'play') return
  if (!hero.power) return die(game)
  setPower(game.world, hero, hero.power === 2 ? 1 : 0)
  hero.inv = INVULNERABLE
  tell(game, 'hurt')
}

/** The hero dies, whatever his power. The life itself is taken in flow.ts, after his fall. */
export function die(game: Game) {
  if (game.state !== 'play') return
  const { hero } = game
  enter(game, 'dead')
  Object.assign(hero, { dead: true, vx: 0, vy: hero.y > VH ? 0 : -560 })
  tell(game, 'die')
}
