import type { Helpers } from '../../contract'
import type { Point } from '../../kit/basics/geometry'
import { clamp } from '../../kit/basics/number'
import { drop } from '../../kit/play/pace'

export const W = 800
/** The ground line. */
export const GY = 480
/** What pulls balls down, in pixels a second squared. */
export const G = 620
export const MAXW = 8
export const HEARTS = 5
/** Where the player's balls leave the hand. */
export const HAND: Point = { x: 112, y: 388 }
/** The player's wall. */
export const FORT = { left: 128, right: 205, top: 412 }
/** The middles of the other side's forts. */
export const FORTS = [430, 575, 715]
/** The highest and the lowest aim, in radians below the horizontal, and how fast a key turns it. */
const AIM = { up: -1.35, down: 0.2 }
const AIM_SPEED = 1.4
/** Seconds between a throw and the next charge. */
const COOL = 0.35
/** Seconds that a thrower stays up after its throw. */
const HOLD = 0.4
/** A thrower that has risen less can't be hit. */
const VISIBLE = 0.4
/** Higher up than this a ball hits the head. */
const NECK = 385
const COATS = 5
const SPLAT_LIFE = 3
const MOST_SPLATS = 40

export type Thrower = {
  x: number
  state: 'hidden' | 'rising' | 'up' | 'lowering'
  /** Seconds: until it pops up, throws, or sinks after a throw. */
  timer: number
  /** How far it has risen, from 0 to 1. */
  vis: number
  hp: number
  type: 'kid' | 'snowman' | 'helmet'
  /** Seconds left of its shaking after a hit. */
  flinch: number
  /** The number of its coat. */
  color: number
}
export type Ball = Point & { vx: number; vy: number; mine: boolean; r: number }
export type Splat = Point & { life: number; r: number }

export type Game = {
  mode: 'select' | 'play' | 'won' | 'over'
  wave: number
  /** Throwers put down in this wave, and how many it takes. */
  kills: number
  need: number
  enemies: Thrower[]
  balls: Ball[]
  splats: Splat[]
  cocoa?: Point & { life: number }
  /** Seconds until the next cocoa. */
  cocoaT: number
  hp: number
  aim: number
  power: number
  charging: boolean
  ducking: boolean
  /** Seconds left: until the next throw may begin, of being hurt, of the arm's swing, of the wave's card. */
  cool: number
  hurtT: number
  throwAnim: number
  banner: number
}

export type Event =
  | { kind: 'wave' | 'enemy threw' | 'threw' | 'mound' | 'wall' | 'hurt' | 'won' | 'lost' }
  | { kind: 'splat'; at: Point; big: boolean }
  | { kind: 'cocoa'; at: Point }
  | { kind: 'ouch'; enemy: Thrower; at: Point }
  | { kind: 'down'; enemy: Thrower; at: Point; points: number; head: boolean }
  | { kind: 'cleared'; wave: number; bonus: number }

/** What the player holds: -1 turns the aim upward, 1 downward. */
export type Hands = { turn: number; duck: boolean }

type Chance = Pick<Helpers, 'rand' | 'randInt'>

export const newGame = (): Game => ({
  mode: 'select',
  wave: 0,
  kills: 0,
  need: 0,
  enemies: [],
  balls: [],
  splats: [],
  cocoaT: 0,
  hp: HEARTS,
  aim: -0.6,
  power: 0,
  charging: false,
  ducking: false,
  cool: 0,
  hurtT: 0,
  throwAnim: 0,
  banner: 0,
})

export function begin(game: Game, wave: number, chance: Chance): Event[] {
  game.mode = 'play'
  game.hp = HEARTS
  return startWave(game, wave, chance)
}

function startWave(game: Game, wave: number, { rand }: Chance): Event[] {
  Object.assign(game, { wave, kills: 0, need: 4 + 2 * wave, banner: 2, balls: [], cocoa: undefined, cocoaT: 10 })
  game.enemies = FORTS.map((fort, i) => ({
    x: fort + 32,
    state: 'hidden',
    timer: 1 + 0.9 * i + rand(0, 1),
    vis: 0,
    hp: 0,
    type: 'kid',
    flinch: 0,
    color: 0,
  }))
  return [{ kind: 'wave' }]
}

/** Lets `dt` seconds pass, at most a sixtieth. */
export function step(game: Game, dt: number, hands: Hands, chance: Chance): Event[] {
  for (const splat of game.splats) splat.life -= dt
  game.splats = game.splats.filter(({ life }) => life > 0)
  if (game.mode !== 'play') return []
  for (const timer of ['cool', 'hurtT', 'throwAnim', 'banner'] as const) game[timer] = Math.max(0, game[timer] - dt)
  game.aim = clamp(game.aim + AIM_SPEED * hands.turn * dt, AIM.up, AIM.down)
  game.ducking = hands.duck
  if (game.ducking) dropCharge(game)
  if (game.charging) game.power = Math.min(1, game.power + 1.1 * dt)
  return [
    ...game.enemies.flatMap(enemy => moveEnemy(game, enemy, dt, chance)),
    ...waitForCocoa(game, dt, chance),
    ...moveBalls(game, dt, chance),
  ]
}

// The player

export function aimAt(game: Game, x: number, y: number) {
  if (x > HAND.x + 10) game.aim = clamp(Math.atan2(y - HAND.y, x - HAND.x), AIM.up, AIM.down)
}

export function charge(game: Game) {
  if (game.cool > 0 || game.charging || game.ducking) return
  game.charging = true
  game.power = 0
}

export function dropCharge(game: Game) {
  game.charging = false
  game.power = 0
}

/** The speed at which a ball would leave the hand now. */
export function launch({ aim, power }: Game) {
  const speed = 260 + 540 * power
  return { vx: speed * Math.cos(aim), vy: speed * Math.sin(aim) }
}

export function playerThrow(game: Game): Event[] {
  if (!game.charging) return []
  game.balls.push({ ...HAND, ...launch(game), mine: true, r: 7 })
  dropCharge(game)
  game.cool = COOL
  game.throwAnim = 0.25
  return [{ kind: 'threw' }]
}

// The other side

const activeUp = ({ enemies }: Game) => enemies.filter(({ state }) => state !== 'hidden').length

function moveEnemy(game: Game, enemy: Thrower, dt: number, chance: Chance): Event[] {
  const { wave } = game
  enemy.flinch = Math.max(0, enemy.flinch - dt)
  switch (enemy.state) {
    case 'hidden':
      enemy.timer -= dt
      if (enemy.timer > 0) return []
      if (activeUp(game) < Math.min(3, 1 + Math.floor(wave / 3))) popEnemy(enemy, wave, chance)
      else enemy.timer = 0.5
      return []
    case 'rising':
      enemy.vis = Math.min(1, enemy.vis + 4 * dt)
      if (enemy.vis === 1) enemy.state = 'up'
      return []
    case 'up':
      enemy.timer -= dt
      if (enemy.timer > 0) return []
      Object.assign(enemy, { state: 'lowering', timer: HOLD })
      game.balls.push(enemyThrow(enemy, wave, chance))
      return [{ kind: 'enemy threw' }]
    case 'lowering':
      enemy.timer -= dt
      if (enemy.timer > 0) return []
      enemy.vis = Math.max(0, enemy.vis - 3.5 * dt)
      if (enemy.vis > 0) return []
      enemy.state = 'hidden'
      enemy.timer = chance.rand(1.2, 3.6) * Math.max(0.45, 1 - 0.07 * wave)
      return []
  }
}

function popEnemy(enemy: Thrower, wave: number, { rand, randInt }: Chance) {
  const draw = rand(0, 1)
  const type = wave >= 3 && draw < 0.3 ? 'snowman' : wave >= 5 && draw < 0.5 ? 'helmet' : 'kid'
  const timer = Math.max(0.55, 1.7 - 0.13 * wave) * rand(0.8, 1.25)
  const hp = type === 'kid' ? 1 : 2
  Object.assign(enemy, { type, hp, timer, color: randInt(0, COATS - 1), state: 'rising', flinch: 0 })
}

/** Lobs a ball that comes down near the player; the later the wave, the nearer and the sooner. */
function enemyThrow(enemy: Thrower, wave: number, { rand }: Chance): Ball {
  const from = { x: enemy.x - 10, y: 388 }
  const x = 100 + rand(-30, 30) * Math.max(0.25, 1 - 0.1 * wave)
  const y = 385 + rand(-25, 25)
  const time = rand(1.05, 1.35) - 0.03 * wave
  return {
    ...from,
    vx: (x - from.x) / time,
    vy: (y - from.y) / time - (G * time) / 2,
    mine: false,
    r: enemy.type === 'snowman' ? 9 : 7,
  }
}

function waitForCocoa(game: Game, dt: number, { rand, randInt }: Chance): Event[] {
  if (game.cocoa) {
    game.cocoa.life -= dt
    if (game.cocoa.life > 0) return []
    game.cocoa = undefined
    game.cocoaT = rand(12, 20)
    return []
  }
  game.cocoaT -= dt
  if (game.cocoaT <= 0) game.cocoa = { x: FORTS[randInt(0, FORTS.length - 1)] - 5, y: 418, life: 5 }
  return []
}

// Snowballs

function moveBalls(game: Game, dt: number, chance: Chance): Event[] {
  const { balls } = game
  const events: Event[] = []
  for (let i = balls.length - 1; i >= 0; i--) {
    const ball = balls[i]
    drop(ball, G, dt)
    ball.x += ball.vx * dt
    const met = meet(game, ball, chance)
    if (!met) continue
    balls.splice(i, 1)
    events.push(...met)
    // The next wave has balls of its own.
    if (game.mode !== 'play' || game.balls !== balls) break
  }
  return events
}

/** What the ball runs into, if anything: then it is gone. */
function meet(game: Game, ball: Ball, chance: Chance): Event[] | undefined {
  const { x, y, mine } = ball
  if (y >= GY) return [splat(game, x, GY - 2, false)]
  if (x < -30 || x > W + 30) return []
  if (mine) return meetTheirs(game, ball, chance)
  if (x > FORT.left && x < FORT.right && y > FORT.top + 4) return [splat(game, x, y, true), { kind: 'wall' }]
  if (game.ducking || x <= 70 || x >= FORT.left || y <= 352) return undefined
  return [splat(game, x, y, true), ...hurt(game)]
}

function meetTheirs(game: Game, { x, y }: Ball, chance: Chance): Event[] | undefined {
  const { cocoa } = game
  if (cocoa && Math.abs(x - cocoa.x) < 16 && Math.abs(y - cocoa.y) < 16) {
    game.hp = Math.min(HEARTS, game.hp + 1)
    game.cocoa = undefined
    game.cocoaT = chance.rand(14, 22)
    return [{ kind: 'cocoa', at: cocoa }]
  }
  if (FORTS.some(fort => Math.abs(x - fort) < 38 && y > 428 + 20 * ((x - fort) / 38) ** 2)) {
    return [splat(game, x, y, false), { kind: 'mound' }]
  }
  // One that has been put down sinks unharmed.
  const hit = game.enemies.find(
    ({ state, vis, hp, x: at }) =>
      state !== 'hidden' && hp > 0 && vis >= VISIBLE && Math.abs(x - at) < 20 && y > 424 - 85 * vis && y < 432,
  )
  return hit && hitEnemy(game, hit, { x, y }, chance)
}

function splat(game: Game, x: number, y: number, big: boolean): Event {
  game.splats.push({ x, y, life: SPLAT_LIFE, r: big ? 14 : 9 })
  if (game.splats.length > MOST_SPLATS) game.splats.shift()
  return { kind: 'splat', at: { x, y }, big }
}

function hurt(game: Game): Event[] {
  game.hp--
  game.hurtT = 0.5
  if (game.hp > 0) return [{ kind: 'hurt' }]
  game.mode = 'over'
  return [{ kind: 'hurt' }, { kind: 'lost' }]
}

function hitEnemy(game: Game, enemy: Thrower, at: Point, chance: Chance): Event[] {
  const head = at.y < NECK
  enemy.hp -= head ? 2 : 1
  enemy.flinch = 0.3
  if (enemy.hp > 0) return [{ kind: 'ouch', enemy, at }]
  Object.assign(enemy, { state: 'lowering', timer: 0 })
  game.kills++
  const down: Event = { kind: 'down', enemy, at, head, points: (head ? 2 : 1) * 50 * game.wave }
  return game.kills < game.need ? [down] : [down, ...clearWave(game, chance)]
}

function clearWave(game: Game, chance: Chance): Event[] {
  const { wave } = game
  const cleared: Event = { kind: 'cleared', wave, bonus: 200 * wave }
  if (wave === MAXW) {
    game.mode = 'won'
    return [cleared, { kind: 'won' }]
  }
  game.hp = Math.min(HEARTS, game.hp + 1)
  return [cleared, ...startWave(game, wave + 1, chance)]
}
