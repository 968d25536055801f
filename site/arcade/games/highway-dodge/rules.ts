import type { Point } from '../../kit/basics/geometry'
import { clamp } from '../../kit/basics/number'
import { closing } from '../../kit/play/pace'
import {
  type Car,
  type Chance,
  type Coin,
  changeLane,
  follow,
  H,
  laneX,
  leaveGap,
  overlap,
  type PowerKind,
  type PowerUp,
  RL,
  RW,
  type Slick,
  spawnCars,
  spawnCoins,
  spawnPowerUp,
  spawnSlick,
} from './traffic'

/** The height at which the player's car stays, and the part of it that counts in a crash. */
export const PY = H - 110
const BOX = { w: 42, h: 72 }
/** Seconds that each power-up runs, and a combo counts. */
export const NITRO = 3.5
export const MAGNET = 8
export const COMBO = 2
/** Pixels of road a stage; 1000 make a kilometre. */
export const STAGE = 2000
/** A finger this far above the car boosts. */
const PUSH = 220
const MILESTONES = [5, 10, 20]

export type Player = Point & {
  vx: number
  /** Radians. */
  tilt: number
  shield: boolean
  /** Seconds left of invulnerability, and of a slide to one side. */
  inv: number
  slip: number
  slipDir: -1 | 1
}

export type Game = {
  me: Player
  speed: number
  dist: number
  /** Seconds of play. */
  t: number
  coins: number
  bonus: number
  stage: number
  combo: number
  comboT: number
  magnet: number
  nitro: number
  boosting: boolean
  cars: Car[]
  coinList: Coin[]
  powerUps: PowerUp[]
  slicks: Slick[]
  /** Pixels of road until the next ones. */
  next: { cars: number; coins: number; powerUp: number; slick: number }
  /** Seconds of the pause after the crash. */
  crashT?: number
  over: boolean
}

export type Event =
  | { kind: 'stage' | 'slick' | 'saved' | 'crash' }
  | { kind: 'milestone'; points: number }
  | { kind: 'close'; at: Point }
  | { kind: 'smash' | 'shoved'; car: Car }
  | { kind: 'coin'; at: Point }
  | { kind: 'power'; type: PowerKind }
  | { kind: 'over'; text: string }

/** `steer` is -1, 0 or 1. A `target`, where a finger points, takes its place. */
export type Hands = { steer: number; boost: boolean; brake: boolean; target?: Point }

export const score = ({ dist, coins, bonus }: Game) => Math.floor(dist / 10) + 50 * coins + Math.floor(bonus)
export const km = ({ dist }: Pick<Game, 'dist'>) => Math.floor(dist / 100) / 10
/** What the dial shows. */
export const kmh = ({ speed }: Game) => Math.round(speed / 4)

export function newGame(): Game {
  return {
    me: { x: laneX(1), y: PY, vx: 0, tilt: 0, shield: false, inv: 0, slip: 0, slipDir: 1 },
    speed: 300,
    dist: 0,
    t: 0,
    coins: 0,
    bonus: 0,
    stage: 0,
    combo: 0,
    comboT: 0,
    magnet: 0,
    nitro: 0,
    boosting: false,
    cars: [],
    coinList: [],
    powerUps: [],
    slicks: [],
    next: { cars: 300, coins: 500, powerUp: 2500, slick: 3500 },
    over: false,
  }
}

/** Lets `dt` seconds pass, at most a sixtieth. */
export function step(game: Game, dt: number, hands: Hands, chance: Chance): Event[] {
  const events: Event[] = []
  if (game.over) return events
  game.t += dt
  if (game.crashT !== undefined) {
    game.crashT -= dt
    if (game.crashT > 0) return events
    game.over = true
    return [{ kind: 'over', text: `Crashed after ${km(game)} km` }]
  }
  game.me.inv = Math.max(0, game.me.inv - dt)
  game.magnet = Math.max(0, game.magnet - dt)
  const way = drive(game, dt, hands)
  if (Math.floor(game.dist / STAGE) > game.stage) {
    game.stage++
    game.bonus += 500
    events.push({ kind: 'stage' })
  }
  steer(game, dt, hands)
  spawn(game, way, chance)
  meetSlicks(game, way, events)
  game.comboT = Math.max(0, game.comboT - dt)
  if (game.comboT === 0) game.combo = 0
  meetCars(game, dt, chance, events)
  if (game.crashT !== undefined) return events
  takeCoins(game, way, dt, events)
  takePowerUps(game, way, dt, events)
  return events
}

// The player

/** Gives the pixels of road that went by. */
function drive(game: Game, dt: number, { boost, brake, target }: Hands): number {
  const base = 300 + 480 * (1 - Math.exp(-game.dist / 20000))
  game.boosting = boost || (!!target && target.y < PY - PUSH)
  game.nitro = Math.max(0, game.nitro - dt)
  const wanted = base * (game.nitro > 0 ? 1.7 : game.boosting ? 1.35 : brake ? 0.6 : 1)
  game.speed += (wanted - game.speed) * closing(2.5, dt)
  const way = game.speed * dt
  game.dist += way
  if (game.boosting) game.bonus += way / 40
  return way
}

function steer({ me }: Game, dt: number, { steer, target }: Hands) {
  let dir = target ? clamp((target.x - me.x) / 30, -1, 1) : steer
  if (me.slip > 0) {
    dir = 0.35 * dir + 0.9 * me.slipDir
    me.slip -= dt
  }
  me.vx += (400 * dir - me.vx) * closing(12, dt)
  me.x += me.vx * dt
  const held = clamp(me.x, RL + 24, RL + RW - 24)
  if (held !== me.x) Object.assign(me, { x: held, vx: 0 })
  me.tilt += ((me.vx / 400) * 0.18 - me.tilt) * closing(12, dt)
}

// The road

function spawn(game: Game, way: number, chance: Chance) {
  const { next, cars, dist } = game
  const { rand } = chance
  next.cars -= way
  if (next.cars <= 0) next.cars = spawnCars(cars, dist, chance)
  next.coins -= way
  if (next.coins <= 0) {
    game.coinList.push(...spawnCoins(chance))
    next.coins = rand(500, 900)
  }
  next.powerUp -= way
  if (next.powerUp <= 0) {
    game.powerUps.push(spawnPowerUp(chance))
    next.powerUp = rand(2500, 4000)
  }
  if (dist > 2000) next.slick -= way
  if (next.slick <= 0) {
    const slick = spawnSlick(cars, chance)
    if (slick) game.slicks.push(slick)
    next.slick = rand(1400, 2600) / Math.min(2, 1 + dist / 20000)
  }
}

function meetSlicks(game: Game, way: number, events: Event[]) {
  const { me } = game
  for (const slick of game.slicks) {
    slick.y += way
    const near = Math.abs(slick.x - me.x) < slick.r + 10 && Math.abs(slick.y - me.y) < slick.r + 24
    if (!near || slick.hit || game.nitro > 0) continue
    slick.hit = true
    me.slip = 0.9
    me.slipDir = me.x < slick.x ? -1 : 1
    game.combo = game.comboT = 0
    events.push({ kind: 'slick' })
  }
  game.slicks = game.slicks.filter(({ y }) => y < H + 60)
}

function meetCars(game: Game, dt: number, chance: Chance, events: Event[]) {
  const { me, cars } = game
  const box = { x: me.x, y: me.y, ...BOX }
  for (const car of [...cars].reverse()) {
    follow(car, cars)
    leaveGap(car, cars)
    car.y += (game.speed - car.v) * dt
    changeLane(car, cars, dt, chance)
    const remove = () => cars.splice(cars.indexOf(car), 1)
    if (car.y > H + 150) remove()
    else if (game.nitro > 0 && overlap(car, box, 2)) {
      remove()
      game.bonus += 100
      events.push({ kind: 'smash', car })
    } else if (me.inv <= 0 && overlap(car, box, 5)) {
      if (!me.shield) {
        game.crashT = 1
        events.push({ kind: 'crash' })
        return
      }
      remove()
      me.shield = false
      me.inv = 1.5
      events.push({ kind: 'saved' }, { kind: 'shoved', car })
    } else if (!car.passed && car.y - car.h / 2 > me.y + 40) {
      car.passed = true
      if (Math.abs(car.x - me.x) < (car.w + 44) / 2 + 16) closeCall(game, car, events)
    }
  }
}

function closeCall(game: Game, car: Car, events: Event[]) {
  const combo = ++game.combo
  game.comboT = COMBO
  game.bonus += 10 * Math.min(combo, 10)
  events.push({ kind: 'close', at: { x: car.x, y: car.y } })
  if (!MILESTONES.includes(combo)) return
  game.bonus += 50 * combo
  events.push({ kind: 'milestone', points: 50 * combo })
}

function takeCoins(game: Game, way: number, dt: number, events: Event[]) {
  const { me, cars } = game
  game.coinList = game.coinList.filter(coin => {
    coin.y += way
    coin.spin += 6 * dt
    if (game.magnet > 0 && Math.abs(coin.y - me.y) < 260) {
      coin.x += (me.x - coin.x) * closing(6, dt)
      coin.y += (me.y - coin.y) * closing(3, dt)
    }
    if (Math.abs(coin.x - me.x) < 34 && Math.abs(coin.y - me.y) < 46) {
      game.coins++
      events.push({ kind: 'coin', at: { x: coin.x, y: coin.y } })
      return false
    }
    const crushed = cars.some(({ x, y, h }) => Math.abs(x - coin.x) < 30 && Math.abs(y - coin.y) < h / 2 + 12)
    return !crushed && coin.y < H + 30
  })
}

function takePowerUps(game: Game, way: number, dt: number, events: Event[]) {
  const { me } = game
  game.powerUps = game.powerUps.filter(power => {
    power.y += way
    power.t += dt
    if (Math.abs(power.x - me.x) >= 36 || Math.abs(power.y - me.y) >= 46) return power.y < H + 40
    if (power.kind === 'shield') me.shield = true
    else if (power.kind === 'magnet') game.magnet = MAGNET
    else {
      game.nitro = NITRO
      me.slip = 0
    }
    events.push({ kind: 'power', type: power.kind })
    return false
  })
}
