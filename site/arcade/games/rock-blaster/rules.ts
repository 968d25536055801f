import type { Point } from '../../kit/basics/geometry'
import { angleBetween, clamp } from '../../kit/basics/number'
import type { Capsule, PowerUps } from '../../kit/play/capsule'
import {
  type Chance,
  findPlace,
  guestDist,
  H,
  type Mover,
  makeRock,
  move,
  type Rock,
  type Size,
  W,
  wayTo,
  wdist,
} from './field'

/** Points for a rock by its size. */
const PTS = [0, 100, 50, 20]
/** Seconds that a kill keeps the chain alive. */
export const CHAIN_TIME = 2.5
/** Seconds of triple or rapid fire. */
const POWER_TIME = 12
/** Seconds that a capsule waits to be taken. */
const DROP_TIME = 9
/** Points from one extra ship to the next. */
const LIFE_STEP = 10000
const CENTRE: Point = { x: W / 2, y: H / 2 }

export type Power = 'T' | 'R' | 'S'
export const PU: PowerUps<Power> = {
  T: { col: '#ff6bd6', label: 'TRIPLE' },
  R: { col: '#ffd84f', label: 'RAPID' },
  S: { col: '#48dbfb', label: 'SHIELD' },
}

export type Ship = Mover & {
  /** Heading in radians, never reduced to one turn. */
  a: number
  /** Seconds left of invulnerability, and until the next ship comes; it is alive while `dead` is 0. */
  inv: number
  dead: number
}

/** `life`: seconds left. */
export type Bullet = Mover & { life: number }
export type Drop = Capsule<Power> & { life: number }
/** `t`: seconds, for its pulse. */
export type Mine = Mover & { t: number }
/** `d`: 1 flies to the right. `shot`: seconds to its next one. */
export type Saucer = Point & { d: 1 | -1; t: number; shot: number }

export type Game = {
  level: number
  lives: number
  score: number
  /** The score that earns the next ship. */
  nextLife: number
  ship: Ship
  thrusting: boolean
  rocks: Rock[]
  bullets: Bullet[]
  ebullets: Bullet[]
  drops: Drop[]
  mines: Mine[]
  saucer?: Saucer
  /** Seconds to the next saucer, shot and hyperspace jump. */
  saucerT: number
  cool: number
  hyperCool: number
  /** Kills in a row, and the seconds they still count. */
  chain: number
  chainT: number
  /** Seconds left of triple and rapid fire. */
  triT: number
  rapidT: number
  shield: boolean
  /** Seconds left of the level's banner. */
  banner: number
  time: number
  over: boolean
  /** What happened since the caller last emptied the list. */
  events: Event[]
}

export type Event =
  | { kind: 'level' | 'fired' | 'enemy fired' | 'absorbed' | 'died' | 'respawned' | 'extra ship' }
  | { kind: 'jumped'; from: Point }
  | { kind: 'spark'; at: Point }
  /** `points` only for the player's shots; `chain` when the multiplier has just risen. */
  | { kind: 'broken'; rock: Rock; points?: number; chain?: number }
  | { kind: 'mine'; at: Point; points?: number }
  | { kind: 'saucer'; at: Point; points: number }
  | { kind: 'caught'; type: Power }
  | { kind: 'cleared'; points: number }
  | { kind: 'over'; text: string }

/** `turn` from -1 to 1. `aim`: where a held pointer leads the ship, firing; it overrules the keys. */
export type Hands = { turn: number; thrust: boolean; fire: boolean; aim?: Point }

/** What the chain multiplies points with. */
export const multiplier = ({ chain }: Game) => 1 + Math.min(4, Math.floor(chain / 6))

const alive = ({ ship }: Game) => ship.dead <= 0
/** Can anything hurt the ship right now? */
const open = ({ ship }: Game) => ship.dead <= 0 && ship.inv <= 0

function heading(a: number, speed: number): { vx: number; vy: number } {
  return { vx: speed * Math.cos(a), vy: speed * Math.sin(a) }
}

function limit(o: Mover, speed: number) {
  const k = speed / Math.max(speed, Math.hypot(o.vx, o.vy))
  o.vx *= k
  o.vy *= k
}

export function newGame(chance: Chance): Game {
  const game: Game = {
    level: 0,
    lives: 3,
    score: 0,
    nextLife: LIFE_STEP,
    ship: { ...CENTRE, vx: 0, vy: 0, a: -Math.PI / 2, inv: 2, dead: 0 },
    thrusting: false,
    rocks: [],
    bullets: [],
    ebullets: [],
    drops: [],
    mines: [],
    saucerT: 20,
    cool: 0,
    hyperCool: 0,
    chain: 0,
    chainT: 0,
    triT: 0,
    rapidT: 0,
    shield: false,
    banner: 0,
    time: 0,
    over: false,
    events: [],
  }
  newLevel(game, chance)
  return game
}

/** The saucer, bullets and capsules carry over. */
export function newLevel(game: Game, chance: Chance) {
  const { ship } = game
  const level = ++game.level
  const away = (far: number) => findPlace(chance, place => wdist(place, ship) >= far)
  game.rocks = Array.from({ length: Math.min(3 + level, 11) }, () => makeRock(away(200), 3, level, chance))
  const mines = level < 4 ? 0 : Math.min(3, Math.floor((level - 2) / 2))
  game.mines = Array.from({ length: mines }, () => ({ ...away(260), vx: 0, vy: 0, t: chance.rand(0, 6) }))
  ship.inv = Math.max(ship.inv, 1.5)
  game.banner = 2
  game.saucerT = Math.max(8, 22 - 2 * level)
  game.events.push({ kind: 'level' })
}

/** Lets `dt` seconds pass, at most a sixtieth. */
export function step(game: Game, dt: number, hands: Hands, chance: Chance) {
  if (game.over) return
  countDown(game, dt)
  if (alive(game)) fly(game, dt, hands)
  else respawn(game, dt)
  if (game.over) return
  for (const rock of game.rocks) {
    move(rock, dt)
    rock.rot += rock.vr * dt
  }
  for (const mine of game.mines) moveMine(game, mine, dt)
  moveSaucer(game, dt, chance)
  moveBullets(game, dt, chance)
  moveEnemyBullets(game, dt)
  takeDrops(game, dt)
  ram(game, chance)
  if (!game.rocks.length) clearField(game, chance)
}

function countDown(game: Game, dt: number) {
  game.time += dt
  game.ship.inv -= dt
  game.hyperCool -= dt
  // What a frame was late for the last shot shortens the next wait: the same rate of fire at any frame rate.
  game.cool = Math.max(0, game.cool) - dt
  for (const clock of ['banner', 'triT', 'rapidT', 'chainT'] as const) game[clock] = Math.max(0, game[clock] - dt)
  if (game.chainT === 0) game.chain = 0
}

// The ship

function fly(game: Game, dt: number, hands: Hands) {
  const { ship } = game
  let { turn, thrust } = hands
  if (hands.aim) {
    const dx = hands.aim.x - ship.x
    const dy = hands.aim.y - ship.y
    const d = angleBetween(ship.a, Math.atan2(dy, dx))
    turn = clamp(4 * d, -1, 1)
    thrust = Math.abs(d) < 0.6 && Math.hypot(dx, dy) > 90
  }
  game.thrusting = thrust
  ship.a += 4.6 * turn * dt
  if (thrust) push(ship, 330 * dt)
  limit(ship, 420)
  ship.vx *= 0.55 ** dt
  ship.vy *= 0.55 ** dt
  move(ship, dt)
  if (hands.fire || hands.aim) fire(game)
}

function push(ship: Ship, speed: number) {
  const { vx, vy } = heading(ship.a, speed)
  ship.vx += vx
  ship.vy += vy
}

export function fire(game: Game) {
  const { ship, bullets } = game
  const rapid = game.rapidT > 0
  if (game.cool > 0 || !alive(game) || bullets.length >= (rapid ? 12 : 6)) return
  for (const spread of game.triT > 0 ? [-0.18, 0, 0.18] : [0]) {
    const { vx, vy } = heading(ship.a + spread, 1)
    const bullet = { x: ship.x, y: ship.y, vx: ship.vx + 540 * vx, vy: ship.vy + 540 * vy, life: 0.9 }
    bullet.x += 16 * vx
    bullet.y += 16 * vy
    bullets.push(bullet)
  }
  game.cool += rapid ? 0.08 : 0.17
  push(ship, -6)
  game.events.push({ kind: 'fired' })
}

/** A jump to a spot clear of rocks; when thirty draws find none, the next is taken as it comes. */
export function hyperspace(game: Game, { rand }: Chance) {
  const { ship, rocks } = game
  if (!alive(game) || game.hyperCool > 0) return
  const from = { x: ship.x, y: ship.y }
  const draw = () => ({ x: rand(40, W - 40), y: rand(40, H - 40) })
  let spot = draw()
  for (let i = 0; i < 30 && rocks.some(rock => wdist(rock, spot) < rock.r + 60); i++) spot = draw()
  Object.assign(ship, spot, { vx: 0, vy: 0, inv: 0.8 })
  game.hyperCool = 3
  game.events.push({ kind: 'jumped', from })
}

function hitShip(game: Game) {
  const { ship } = game
  if (game.shield) {
    game.shield = false
    ship.inv = 1.2
    game.events.push({ kind: 'absorbed' })
    return
  }
  game.lives--
  ship.dead = 2
  game.thrusting = false
  game.chain = game.chainT = game.triT = game.rapidT = 0
  game.events.push({ kind: 'died' })
}

/** The next ship waits until the middle of the field is clear of rocks. */
function respawn(game: Game, dt: number) {
  const { ship } = game
  ship.dead -= dt
  if (ship.dead > 0) return
  if (game.lives <= 0) {
    game.over = true
    game.events.push({ kind: 'over', text: `Ship lost on level ${game.level}` })
  } else if (game.rocks.some(rock => wdist(rock, CENTRE) < rock.r + 90)) ship.dead = 0.05
  else {
    Object.assign(ship, CENTRE, { vx: 0, vy: 0, a: -Math.PI / 2, inv: 2.5, dead: 0 })
    game.events.push({ kind: 'respawned' })
  }
}

function ram(game: Game, chance: Chance) {
  const { ship } = game
  const rock = open(game) ? game.rocks.find(rock => wdist(rock, ship) < 0.85 * rock.r + 9) : undefined
  if (rock) {
    breakRock(game, rock, false, chance)
    hitShip(game)
  }
  if (open(game) && game.saucer && guestDist(game.saucer, ship) < 26) {
    game.saucer = undefined
    game.saucerT = 15
    hitShip(game)
  }
  const mine = open(game) ? game.mines.find(mine => wdist(mine, ship) < 20) : undefined
  if (mine) {
    killMine(game, mine, false)
    hitShip(game)
  }
}

// Rocks and mines

function breakRock(game: Game, rock: Rock, byPlayer: boolean, chance: Chance) {
  game.rocks.splice(game.rocks.indexOf(rock), 1)
  if (byPlayer) {
    game.chain++
    game.chainT = CHAIN_TIME
    const points = PTS[rock.size] * multiplier(game) * (rock.gold ? 5 : 1)
    game.score += points
    const rises = game.chain % 6 === 0 && game.chain <= 24
    game.events.push({ kind: 'broken', rock, points, chain: rises ? multiplier(game) : undefined })
    if (rock.gold || (rock.size === 3 && chance.rand(0, 1) < 0.18)) drop(game, rock, chance)
  } else game.events.push({ kind: 'broken', rock })
  if (rock.size > 1) {
    for (let i = 0; i < 2; i++) game.rocks.push(makeRock(rock, (rock.size - 1) as Size, game.level, chance))
  }
  if (game.score < game.nextLife) return
  game.lives++
  game.nextLife += LIFE_STEP
  game.events.push({ kind: 'extra ship' })
}

function drop(game: Game, { x, y }: Point, { randInt }: Chance) {
  game.drops.push({ x, y, type: (['T', 'R', 'S'] as const)[randInt(0, 2)], life: DROP_TIME })
}

function killMine(game: Game, mine: Mine, byPlayer: boolean) {
  game.mines.splice(game.mines.indexOf(mine), 1)
  const points = byPlayer ? 150 * multiplier(game) : undefined
  game.events.push({ kind: 'mine', at: mine, points })
  if (!points) return
  game.score += points
  game.chain++
  game.chainT = CHAIN_TIME
}

/** Mines home in once the banner is gone; while there is no ship they drift on. */
function moveMine(game: Game, mine: Mine, dt: number) {
  mine.t += dt
  if (alive(game) && game.banner <= 0) {
    const { x, y } = wayTo(mine, game.ship)
    const pull = ((40 + 3 * game.level) * dt) / (Math.hypot(x, y) || 1)
    mine.vx += pull * x
    mine.vy += pull * y
  }
  limit(mine, 60 + 4 * Math.min(game.level, 12))
  move(mine, dt)
}

function clearField(game: Game, chance: Chance) {
  for (const mine of [...game.mines]) {
    killMine(game, mine, false)
    game.score += 50
  }
  const points = 500 * game.level
  game.score += points
  game.events.push({ kind: 'cleared', points })
  newLevel(game, chance)
}

// The raider saucer

function moveSaucer(game: Game, dt: number, { rand }: Chance) {
  if (game.level < 2) return
  if (!game.saucer) {
    game.saucerT -= dt
    if (game.saucerT > 0) return
    const d = rand(0, 1) < 0.5 ? 1 : -1
    game.saucer = { x: d > 0 ? -30 : W + 30, y: rand(80, H - 80), d, t: 0, shot: 1.5 }
  }
  const { saucer, ship } = game
  saucer.t += dt
  saucer.x += 110 * saucer.d * dt
  saucer.y += 60 * Math.sin(2 * saucer.t) * dt
  saucer.shot -= dt
  if (saucer.shot <= 0 && alive(game)) {
    saucer.shot = Math.max(0.8, 1.8 - 0.1 * game.level)
    const a = Math.atan2(ship.y - saucer.y, ship.x - saucer.x) + rand(-0.25, 0.25)
    game.ebullets.push({ x: saucer.x, y: saucer.y, ...heading(a, 260), life: 2.2 })
    game.events.push({ kind: 'enemy fired' })
  }
  if (saucer.x >= -40 && saucer.x <= W + 40) return
  game.saucer = undefined
  game.saucerT = rand(15, 25)
}

// What flies

function moveBullets(game: Game, dt: number, chance: Chance) {
  for (let i = game.bullets.length - 1; i >= 0; i--) {
    const bullet = game.bullets[i]
    move(bullet, dt)
    bullet.life -= dt
    if (hitsSomething(game, bullet, chance) || bullet.life <= 0) game.bullets.splice(i, 1)
  }
}

/** The first thing in a bullet's way takes it. */
function hitsSomething(game: Game, bullet: Bullet, chance: Chance): boolean {
  const rock = game.rocks.find(rock => wdist(rock, bullet) < rock.r)
  if (rock) {
    game.events.push({ kind: 'spark', at: { x: bullet.x, y: bullet.y } })
    breakRock(game, rock, true, chance)
    return true
  }
  const mine = game.mines.find(mine => wdist(mine, bullet) < 13)
  if (mine) {
    killMine(game, mine, true)
    return true
  }
  const { saucer } = game
  if (!saucer || guestDist(saucer, bullet) >= 20) return false
  const points = 500 * multiplier(game)
  game.score += points
  game.events.push({ kind: 'saucer', at: saucer, points })
  drop(game, saucer, chance)
  game.saucer = undefined
  game.saucerT = chance.rand(15, 25)
  return true
}

function moveEnemyBullets(game: Game, dt: number) {
  for (let i = game.ebullets.length - 1; i >= 0; i--) {
    const bullet = game.ebullets[i]
    bullet.x += bullet.vx * dt
    bullet.y += bullet.vy * dt
    bullet.life -= dt
    const { x, y, life } = bullet
    const hits = open(game) && guestDist(bullet, game.ship) < 12
    if (hits || life <= 0 || x < -10 || x > W + 10 || y < -10 || y > H + 10) game.ebullets.splice(i, 1)
    if (hits) hitShip(game)
  }
}

function takeDrops(game: Game, dt: number) {
  for (let i = game.drops.length - 1; i >= 0; i--) {
    const drop = game.drops[i]
    drop.life -= dt
    const taken = alive(game) && wdist(drop, game.ship) < 26
    if (taken || drop.life <= 0) game.drops.splice(i, 1)
    if (!taken) continue
    if (drop.type === 'T') game.triT = POWER_TIME
    if (drop.type === 'R') game.rapidT = POWER_TIME
    if (drop.type === 'S') game.shield = true
    game.events.push({ kind: 'caught', type: drop.type })
  }
}
