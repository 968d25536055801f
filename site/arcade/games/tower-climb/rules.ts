import type { Point } from '../../kit/basics/geometry'
import { wrap } from '../../kit/basics/number'
import { closing, drop } from '../../kit/play/pace'
import {
  apart,
  BH,
  type Block,
  BW,
  type Chance,
  type Critter,
  clearPad,
  FH,
  type Floor,
  fy,
  GAP,
  gemAt,
  ICE,
  makeFloor,
  nearestFloor,
  solidAt,
  W,
  walk,
} from './tower'

export const H = 600
/** The climber's box. */
const PW = 26
export const PH = 40
const G = 2000
const JUMP = 900
/** The fastest fall, in pixels a second: in one step less than a block's height, so that none is missed. */
const FASTEST = 1200
const RUN = 300
/** Floors that are ready above the highest one reached. */
const AHEAD = 7
/** Seconds of the pause after a loss, and of safety after it. */
const DYING = 1.3
const SAFE = 2
/** A head that is under steel by no more than this slips past its corner. */
const SLIP = 8

export type Climber = {
  x: number
  /** The feet. */
  y: number
  vx: number
  vy: number
  ground: boolean
  face: 1 | -1
}

export type Game = {
  floors: Floor[]
  climber: Climber
  /** The world's y at the top of the view. */
  camY: number
  topFloor: number
  lives: number
  /** Pixels a second that the view rises by itself. */
  scroll: number
  /** Seconds left of the pause after a loss, and of being safe. */
  dying: number
  respawnInv: number
  dieMsg: Cause | ''
}

export type Cause = 'Left behind by the rising tower!' | 'Bumped by a snow critter!'
export type Event =
  | { kind: 'smash' | 'knocked' | 'stomp' | 'gem'; at: Point; points: number }
  | { kind: 'floor'; floor: number; points: number }
  | { kind: 'clank' | 'lost' | 'over' }

const standing = (y: number): Climber => ({ x: W / 2, y, vx: 0, vy: 0, ground: true, face: 1 })

export function newGame(chance: Chance): Game {
  const game: Game = {
    floors: [],
    climber: standing(0),
    camY: -520,
    topFloor: 0,
    lives: 3,
    scroll: 0,
    dying: 0,
    respawnInv: 0,
    dieMsg: '',
  }
  build(game, chance)
  return game
}

function build({ floors, topFloor }: Game, chance: Chance) {
  while (floors.length <= topFloor + AHEAD) makeFloor(floors, floors.length, chance)
}

/** The first block that touches the climber's box, from the feet up. `feet` counts the ground the climber stands on. */
function boxHit({ floors }: Game, x: number, y: number, feet: boolean): Block | undefined {
  for (const row of [feet ? y : y - 1, y - 20, y - PH + 1]) {
    const hit = solidAt(floors, x - PW / 2 + 1, row) ?? solidAt(floors, x + PW / 2 - 1, row)
    if (hit) return hit
  }
  return undefined
}

/** false in the air: nothing to jump from. */
export function jump({ climber, dying }: Game): boolean {
  if (!climber.ground || dying > 0) return false
  climber.vy = -JUMP
  climber.ground = false
  return true
}

/** Lets `dt` seconds pass, a sixtieth at most. `mv` is the way to run: -1, 0 or 1. */
export function step(game: Game, dt: number, mv: number, chance: Chance): Event[] {
  if (!game.lives) return []
  game.respawnInv = Math.max(0, game.respawnInv - dt)
  if (game.dying > 0) return mourn(game, dt, chance)
  const events: Event[] = []
  run(game, dt, mv)
  fall(game, dt, events)
  reach(game, events)
  build(game, chance)
  raise(game, dt)
  if (game.climber.y - PH > game.camY + H) {
    lose(game, 'Left behind by the rising tower!', events)
    return events
  }
  for (let i = Math.max(0, game.topFloor - 6); i <= game.topFloor + AHEAD; i++) meet(game, i, dt, events)
  return events
}

function mourn(game: Game, dt: number, chance: Chance): Event[] {
  game.dying = Math.max(0, game.dying - dt)
  if (game.dying) return []
  game.lives--
  if (!game.lives) return [{ kind: 'over' }]
  respawn(game, chance)
  return []
}

/** Puts the climber on the highest floor of the view's lower part. */
function respawn(game: Game, chance: Chance) {
  const i = Math.max(0, Math.floor(-(game.camY + 0.45 * H) / FH))
  while (game.floors.length <= i) makeFloor(game.floors, game.floors.length, chance)
  clearPad(game.floors[i])
  game.climber = standing(fy(i))
  game.respawnInv = SAFE
}

function run(game: Game, dt: number, mv: number) {
  const { climber } = game
  if (mv) climber.face = mv > 0 ? 1 : -1
  climber.vx += (RUN * mv - climber.vx) * closing(climber.ground ? 14 : 5, dt)
  const x = climber.x + climber.vx * dt
  if (boxHit(game, x, climber.y, false)) climber.vx = 0
  else climber.x = wrap(x, W)
}

function fall(game: Game, dt: number, events: Event[]) {
  const { climber } = game
  const next = { y: climber.y, vy: climber.vy }
  drop(next, G, dt)
  const { y } = next
  climber.vy = Math.min(FASTEST, next.vy)
  const falling = climber.vy >= 0
  const hit = boxHit(game, climber.x, y, falling)
  climber.ground = !!hit && falling
  if (!hit) climber.y = y
  else if (falling) {
    climber.y = fy(hit.floor)
    climber.vy = 0
  } else if (!slip(game, y, hit)) bump(game, hit, events)
}

/** Moves the climber aside, past the corner of a steel block; false when it is too far away. */
function slip(game: Game, y: number, { floor, col }: Block): boolean {
  const { climber, floors } = game
  if (floors[floor].cells[col] === ICE) return false
  for (let d = 1; d <= SLIP; d++) {
    for (const x of [climber.x - d, climber.x + d]) {
      if (boxHit(game, x, y, false)) continue
      climber.x = wrap(x, W)
      climber.y = y
      return true
    }
  }
  return false
}

/** The head meets a block: ice breaks, and takes away the ground from a critter on it. */
function bump({ climber, floors }: Game, { floor: i, col }: Block, events: Event[]) {
  const floor = floors[i]
  const x = BW * (col + 0.5)
  climber.y = floor.y + BH + PH
  climber.vy = 60
  if (floor.cells[col] !== ICE) {
    events.push({ kind: 'clank' })
    return
  }
  floor.cells[col] = GAP
  events.push({ kind: 'smash', at: { x, y: floor.y + BH }, points: 10 })
  for (const critter of floor.enemies) {
    if (!critter.alive || apart(critter.x, x) >= 50) continue
    knockOut(critter, -300)
    events.push({ kind: 'knocked', at: { x: critter.x, y: floor.y }, points: 150 })
  }
}

function knockOut(critter: Critter, vy: number) {
  Object.assign(critter, { alive: false, fall: 1, vy })
}

function reach(game: Game, events: Event[]) {
  const floor = nearestFloor(game.climber.y)
  if (!game.climber.ground || floor <= game.topFloor) return
  const points = 50 * (floor - game.topFloor) * (Math.floor(floor / 10) + 1)
  game.topFloor = floor
  events.push({ kind: 'floor', floor, points })
}

/**
 * The view follows upwards, never downwards. It rises by itself from floor 2 on, and when a floor on the way there has no
 * block left to climb on: or nothing would ever end the round.
 */
function raise(game: Game, dt: number) {
  const want = game.climber.y - 0.55 * H
  if (want < game.camY) game.camY += (want - game.camY) * closing(4, dt)
  const way = game.floors.slice(1, game.topFloor + 2)
  if (game.topFloor >= 2 || way.some(({ cells }) => !cells.some(Boolean)))
    game.scroll = Math.min(70, 12 + 1.6 * game.topFloor)
  game.camY -= game.scroll * dt
}

function lose(game: Game, cause: Cause, events: Event[]) {
  if (game.dying > 0 || game.respawnInv > 0) return
  game.dying = DYING
  game.dieMsg = cause
  events.push({ kind: 'lost' })
}

/** What lives and lies on a floor. */
function meet(game: Game, i: number, dt: number, events: Event[]) {
  const { climber, floors } = game
  const floor = floors[i]
  for (const critter of floor.enemies) {
    walk(floors, i, critter, dt)
    const touches = apart(critter.x, climber.x) < 24 && climber.y > floor.y - 34 && climber.y - PH < floor.y
    if (!critter.alive || !touches || game.respawnInv > 0) continue
    if (climber.vy > 100 && climber.y < floor.y - 14) {
      knockOut(critter, -100)
      climber.vy = -520
      events.push({ kind: 'stomp', at: { x: critter.x, y: floor.y - 14 }, points: 100 })
    } else lose(game, 'Bumped by a snow critter!', events)
  }
  for (const gem of floor.gems) {
    const at = gemAt(floor, gem)
    if (gem.got || apart(gem.x, climber.x) >= 22 || Math.abs(climber.y - 20 - at.y) >= 30) continue
    gem.got = true
    events.push({ kind: 'gem', at, points: 50 })
  }
}
