import type { Point } from '../../kit/basics/geometry'
import { clamp, wrap } from '../../kit/basics/number'
import { closing, drop } from '../../kit/play/pace'
import {
  type Blob,
  type Chance,
  GRAVITY,
  grow,
  H,
  JUMP,
  newWorld,
  type Platform,
  type Power,
  ROUND,
  SIDE,
  W,
  type World,
} from './world'

export const JET_TIME = 2.2
export const MAGNET_TIME = 6
/** Speeds up, in pixels a second: from a spring, and with the jetpack. */
const SPRING = 1200
const JET = 900
const MAGNET_REACH = 190
/** Seconds within which the next hop, and the next coin, continues a row. */
const HOP_TIME = 1.4
const COIN_TIME = 2.5
/** Seconds from the end of the run to that of the round. */
const DYING = 1.2
/** Half the frog's width on a platform, and how far its centre is above its feet. */
const FOOT = 14
const CENTRE = 18

export type Frog = Point & { vx: number; vy: number; face: 1 | -1 }

export type Game = World & {
  /** `y` is where the feet are. */
  frog: Frog
  /** The top of the view, and where it is heading. */
  camY: number
  camT: number
  /** The greatest height in metres, and the thousands of them. */
  best: number
  milestone: number
  bonus: number
  /** Seconds left. */
  jet: number
  magnet: number
  shield: boolean
  /** Bounces in a row on new, higher platforms, and seconds left for the next. */
  hop: number
  hopT: number
  lastLand?: Platform
  coinStreak: number
  coinT: number
  falling: boolean
  fallT: number
  /** What ended the run. */
  end: string
}

export type Event =
  | { kind: 'bounce' | 'crumble'; on: Platform }
  | { kind: 'combo'; hop: number; points: number }
  | { kind: 'coin'; at: Point; points: number }
  | { kind: 'power'; power: Power }
  | { kind: 'stomp' | 'shield'; blob: Blob }
  | { kind: 'milestone'; metres: number }
  | { kind: 'jet-out' | 'died' | 'over' }

export const score = ({ best, bonus }: Game) => best + bonus
export const coinRate = ({ coinStreak }: Game) => Math.min(5, coinStreak)
const heightAt = (y: number) => Math.floor((H - 40 - y) / 10)

export function newGame(chance: Chance): Game {
  const game: Game = {
    ...newWorld(),
    frog: { x: W / 2, y: 560, vx: 0, vy: -JUMP, face: 1 },
    camY: 0,
    camT: 0,
    best: 0,
    milestone: 0,
    bonus: 0,
    jet: 0,
    magnet: 0,
    shield: false,
    hop: 0,
    hopT: 0,
    coinStreak: 0,
    coinT: 0,
    falling: false,
    fallT: 0,
    end: '',
  }
  grow(game, -120, chance)
  return game
}

/** Lets `dt` seconds pass; `dir` steers to the left (-1), to the right (1) or not at all. */
export function step(game: Game, dt: number, dir: number, chance: Chance): Event[] {
  const { frog } = game
  if (game.falling && game.fallT <= 0) return []
  game.camY += (game.camT - game.camY) * closing(9, dt)
  if (game.falling) {
    game.fallT -= dt
    drop(frog, GRAVITY, dt)
    return game.fallT <= 0 ? [{ kind: 'over' }] : []
  }
  if (dir) frog.face = dir > 0 ? 1 : -1
  frog.vx += (SIDE * dir - frog.vx) * closing(10, dt)
  frog.x = wrap(frog.x + frog.vx * dt + 20, ROUND) - 20

  const before = frog.y
  const events = [...rise(game, dt), ...land(game, before, dt)]
  countDown(game, dt)
  events.push(...collect(game, dt), ...meet(game, dt))
  if (game.falling) return events

  game.camT = Math.min(game.camT, frog.y - 0.42 * H)
  leaveBehind(game)
  grow(game, game.camY - 120, chance)
  game.best = Math.max(game.best, heightAt(frog.y))
  if (Math.floor(game.best / 1000) > game.milestone) {
    game.milestone = Math.floor(game.best / 1000)
    game.bonus += 250
    events.push({ kind: 'milestone', metres: 1000 * game.milestone })
  }
  if (frog.y > game.camY + H + 40) events.push(die(game, `You fell! Height ${game.best}`))
  return events
}

function rise(game: Game, dt: number): Event[] {
  const { frog } = game
  if (game.jet <= 0) {
    drop(frog, GRAVITY, dt)
    return []
  }
  game.jet = Math.max(0, game.jet - dt)
  frog.vy = Math.min(frog.vy, -JET)
  frog.y += frog.vy * dt
  if (game.jet > 0) return []
  frog.vy = -600
  return [{ kind: 'jet-out' }]
}

/** Moves the platforms and lets the frog bounce on the one it has come down to. */
function land(game: Game, before: number, dt: number): Event[] {
  const { frog } = game
  const events: Event[] = []
  for (const on of game.platforms) {
    if (on.fall !== undefined) {
      on.fall += 900 * dt
      on.y += on.fall * dt
      continue
    }
    slide(on, dt)
    on.sprung = Math.max(0, on.sprung - dt)
    const reached =
      frog.vy > 0 && before <= on.y && on.y <= frog.y && frog.x + FOOT > on.x && frog.x - FOOT < on.x + on.w
    if (!reached || game.jet > 0) continue
    if (on.kind === 'break') {
      on.fall = 0
      events.push({ kind: 'crumble', on })
      continue
    }
    frog.y = on.y
    frog.vy = on.kind === 'spring' ? -SPRING : -JUMP
    events.push({ kind: 'bounce', on }, ...combo(game, on))
    on.used++
    if (on.kind === 'spring') on.sprung = 0.3
    if (on.kind === 'vanish' && on.used === 2) {
      on.fall = 0
      events.push({ kind: 'crumble', on })
    }
  }
  return events
}

function slide(platform: Platform, dt: number) {
  platform.x += platform.vx * dt
  const edge = clamp(platform.x, 0, W - platform.w)
  if (edge !== platform.x) platform.vx = edge ? -Math.abs(platform.vx) : Math.abs(platform.vx)
  platform.x = edge
}

function combo(game: Game, platform: Platform): Event[] {
  const { lastLand } = game
  if (platform !== lastLand) game.hop = lastLand && platform.y < lastLand.y && game.hopT > 0 ? game.hop + 1 : 1
  game.lastLand = platform
  game.hopT = HOP_TIME
  if (game.hop < 5 || game.hop % 5) return []
  const points = 5 * game.hop
  game.bonus += points
  return [{ kind: 'combo', hop: game.hop, points }]
}

function countDown(game: Game, dt: number) {
  game.hopT = Math.max(0, game.hopT - dt)
  if (!game.hopT) game.hop = 0
  game.coinT = Math.max(0, game.coinT - dt)
  if (!game.coinT) game.coinStreak = 0
  game.magnet = Math.max(0, game.magnet - dt)
}

function collect(game: Game, dt: number): Event[] {
  const { frog } = game
  const events: Event[] = []
  const y = frog.y - CENTRE
  game.coins = game.coins.filter(at => {
    if (game.magnet > 0) attract(at, frog.x, y, dt)
    if (Math.abs(at.x - frog.x) >= 20 || Math.abs(at.y - y) >= 24) return true
    game.coinStreak++
    game.coinT = COIN_TIME
    const points = 10 * coinRate(game)
    game.bonus += points
    events.push({ kind: 'coin', at, points })
    return false
  })
  game.powers = game.powers.filter(power => {
    if (Math.abs(power.x - frog.x) >= 24 || Math.abs(power.y - y) >= 28) return true
    if (power.kind === 'jet') game.jet = JET_TIME
    else if (power.kind === 'magnet') game.magnet = MAGNET_TIME
    else game.shield = true
    events.push({ kind: 'power', power })
    return false
  })
  return events
}

function attract(coin: Point, x: number, y: number, dt: number) {
  const d = Math.hypot(x - coin.x, y - coin.y)
  if (d <= 1 || d >= MAGNET_REACH) return
  const way = Math.min(1, ((700 - 2 * d) * dt) / d)
  coin.x += way * (x - coin.x)
  coin.y += way * (y - coin.y)
}

function meet(game: Game, dt: number): Event[] {
  const { frog } = game
  const events: Event[] = []
  for (const blob of game.blobs) {
    if (blob.dead) {
      blob.y += 600 * dt
      continue
    }
    blob.t += dt
    blob.dx = 60 * Math.sin(1.5 * blob.t)
    blob.dy = 6 * Math.sin(3 * blob.t)
    const above = blob.y + blob.dy - (frog.y - CENTRE)
    if (Math.abs(blob.x + blob.dx - frog.x) >= 30 || Math.abs(above) >= 32) continue
    if (game.jet > 0 || (frog.vy > 0 && above > 0)) {
      frog.vy = -1.1 * JUMP
      game.bonus += 100
      events.push({ kind: 'stomp', blob })
    } else if (game.shield) {
      game.shield = false
      frog.vy = -JUMP
      events.push({ kind: 'shield', blob })
    } else {
      frog.vy = 200
      return [...events, die(game, `Caught by a sky blob at height ${game.best}`)]
    }
    blob.dead = true
  }
  return events
}

function leaveBehind(game: Game) {
  const floor = game.camY + H + 60
  const inView = ({ y }: Point) => y < floor
  game.platforms = game.platforms.filter(inView)
  game.coins = game.coins.filter(inView)
  game.powers = game.powers.filter(inView)
  game.blobs = game.blobs.filter(({ y }) => y < floor + 20)
}

function die(game: Game, end: string): Event {
  Object.assign(game, { falling: true, fallT: DYING, end })
  return { kind: 'died' }
}
