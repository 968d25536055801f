/** Positions are pixels of the screen: the desert moves left past the runner. Twelve pixels make a metre. */
import type { Helpers } from '../../contract'
import type { Point, Rect } from '../../kit/basics/geometry'
import { drop } from '../../kit/play/pace'

export const W = 800
/** The ground line. */
export const GROUND = 440
/** The runner's place on the screen. */
export const PX = 110
const TOP_SPEED = 950

const GRAVITY = 2300
const JUMP = 720
const AIR_JUMP = 640
/** Seconds for which a press in the air waits for the ground. */
const BUFFER = 0.12
/** Where obstacles come in. */
const ENTRY = W + 40
const MAGNET_TIME = 9
const WINGS_TIME = 10
const MAGNET_REACH = 260
/** Tops of low, middle and high birds: jump over, duck under, run under. */
const BIRD_TOPS = [418, 382, 335]
const WEED_TOP = GROUND - 30
/** How far an obstacle's box reaches beyond what hurts. */
const SLACK = 4

type Box = Rect & { passed?: true }
/** `arms` is a number from 0 to 1 that shapes the plant. */
export type Cactus = Box & { kind: 'cactus'; arms: number }
export type Bird = Box & { kind: 'bird' }
/** Bounces `by` pixels above the ground, 0 or negative. */
export type Weed = Box & { kind: 'weed'; by: number; vy: number }
export type Obstacle = Cactus | Bird | Weed
export type Power = 'shield' | 'magnet' | 'wings'
export type Item = Point & { kind: 'gem' | Power }

export type Game = {
  /** The runner's feet, and their speed down. */
  y: number
  vy: number
  onGround: boolean
  ducking: boolean
  /** The jump may rise to its full height. */
  jumpHeld: boolean
  /** The button has been down since the last press. */
  pressed: boolean
  /** Seconds for which the last press still waits for the ground. */
  bufferT: number
  airJumps: number
  speed: number
  /** Pixels run, and those left to the next spawn. */
  dist: number
  spawnD: number
  obstacles: Obstacle[]
  items: Item[]
  /** Spawns since the last power-up. */
  sinceItem: number
  /** Gems taken in a row. */
  gemStreak: number
  shield: boolean
  /** Seconds left. */
  wingsT: number
  magnetT: number
  bonus: number
  /** As shown: what a frame earns counts from the next one on. */
  score: number
  /** Metres of the next announcement. */
  milestone: number
  dead: boolean
}

export type Event =
  | { kind: 'jump' | 'flap' | 'land' | 'crash' }
  | { kind: 'milestone'; metres: number }
  | { kind: 'gem'; at: Point; points: number }
  | { kind: 'power'; power: Power }
  | { kind: 'passed'; by: Bird | Weed; points: number }
  | { kind: 'blocked'; by: Obstacle }

export type Chance = Pick<Helpers, 'rand' | 'randInt'>
export type Held = { jump: boolean; duck: boolean }

export const newGame = (): Game => ({
  y: GROUND,
  vy: 0,
  onGround: true,
  ducking: false,
  jumpHeld: false,
  pressed: false,
  bufferT: 0,
  airJumps: 0,
  speed: 380,
  dist: 0,
  spawnD: 600,
  obstacles: [],
  items: [],
  sinceItem: 0,
  gemStreak: 0,
  shield: false,
  wingsT: 0,
  magnetT: 0,
  bonus: 0,
  score: 0,
  milestone: 100,
  dead: false,
})

export const metres = ({ dist }: Game) => Math.floor(dist / 12)
/** What a streak of that many gems multiplies by. */
export const gemRate = (streak: number) => Math.min(5, Math.ceil(streak / 3))

function hitBox({ y, ducking, onGround }: Game): Rect {
  return ducking && onGround ? { x: PX - 22, y: y - 26, w: 46, h: 24 } : { x: PX - 14, y: y - 48, w: 28, h: 46 }
}

/** The repeats of a held key keep the runner hopping, but never spend the wings. */
export function press(game: Game, repeat = false): Event[] {
  if (game.dead) return []
  game.pressed = true
  if (game.onGround) return [jump(game)]
  game.jumpHeld = true
  if (game.airJumps > 0 && !repeat) {
    game.airJumps--
    game.vy = -AIR_JUMP
    return [{ kind: 'flap' }]
  }
  game.bufferT = BUFFER
  return []
}

function jump(game: Game): Event {
  Object.assign(game, { vy: -JUMP, onGround: false, bufferT: 0, jumpHeld: true, airJumps: game.wingsT > 0 ? 1 : 0 })
  return { kind: 'jump' }
}

/** Lets `dt` seconds of running pass. */
export function step(game: Game, dt: number, held: Held, chance: Chance): Event[] {
  if (game.dead) return []
  if (game.pressed && !held.jump) game.pressed = game.jumpHeld = false
  game.ducking = held.duck
  game.speed = Math.min(TOP_SPEED, game.speed + dt * Math.max(2.5, 12 - game.speed / 100))
  const dx = game.speed * dt
  game.dist += dx
  game.score = metres(game) + game.bonus
  game.wingsT = Math.max(0, game.wingsT - dt)
  game.magnetT = Math.max(0, game.magnetT - dt)
  game.bufferT = Math.max(0, game.bufferT - dt)

  const events = [...announce(game), ...fall(game, dt), ...collect(game, dx, dt)]
  game.spawnD -= dx
  if (game.spawnD <= 0) spawn(game, chance)
  return [...events, ...meet(game, dx, dt, chance)]
}

function announce(game: Game): Event[] {
  const at = game.milestone
  if (metres(game) < at) return []
  if (at % 500 === 0) game.bonus += 100
  game.milestone += 100
  return [{ kind: 'milestone', metres: at }]
}

/** Ducking in the air falls fast; a released jump is cut short. */
function fall(game: Game, dt: number): Event[] {
  if (game.onGround) return []
  const gravity = game.ducking ? 5200 : game.vy < 0 && !game.jumpHeld ? 2 * GRAVITY : GRAVITY
  drop(game, gravity, dt)
  if (game.y < GROUND) return []
  Object.assign(game, { y: GROUND, vy: 0, onGround: true })
  return game.bufferT > 0 ? [{ kind: 'land' }, jump(game)] : [{ kind: 'land' }]
}

function spawn(game: Game, chance: Chance) {
  const { rand } = chance
  game.obstacles.push(...nextObstacles(game.score, chance))
  game.spawnD = Math.max(rand(260, 520) + 0.45 * game.speed, 0.8 * game.speed)
  game.sinceItem++
  const x = ENTRY + game.spawnD / 2
  if (rand(0, 1) < 0.5) {
    const heights = rand(0, 1) < 0.5 ? [290, 270, 290] : [400, 400, 400]
    game.items.push(...heights.map((y, i): Item => ({ kind: 'gem', x: x + 34 * i, y })))
  } else if (game.sinceItem > 6 && rand(0, 1) < 0.35) {
    const draw = rand(0, 1)
    const kind = draw < 0.3 ? 'magnet' : game.shield || draw >= 0.65 ? 'wings' : 'shield'
    game.items.push({ kind, x, y: 320 })
    game.sinceItem = 0
  }
}

function nextObstacles(score: number, { rand, randInt }: Chance): Obstacle[] {
  const x = ENTRY
  if (score > 400 && rand(0, 1) < 0.18) return [{ kind: 'weed', x, y: WEED_TOP, w: 30, h: 30, by: 0, vy: 0 }]
  if (score > 250 && rand(0, 1) < 0.3) return [{ kind: 'bird', x, y: BIRD_TOPS[randInt(0, 2)], w: 42, h: 22 }]
  const count = randInt(1, score > 150 ? 3 : 2)
  const [w, h] = rand(0, 1) < 0.45 ? [26, 64] : [20, 44]
  const plant = (i: number): Cactus => ({ kind: 'cactus', x: x + i * (w + 6), y: GROUND - h, w, h, arms: rand(0, 1) })
  return Array.from({ length: count }, (_, i) => plant(i))
}

function collect(game: Game, dx: number, dt: number): Event[] {
  const events: Event[] = []
  const body = hitBox(game)
  game.items = game.items.filter(item => {
    item.x -= dx
    if (item.kind === 'gem' && game.magnetT > 0 && item.x < W && item.x > PX - 20) attract(item, game.y - 26, dt)
    const { kind, x, y } = item
    if (x < -30) {
      if (kind === 'gem') game.gemStreak = 0
      return false
    }
    const inside = x > body.x - 14 && x < body.x + body.w + 14 && y > body.y - 16 && y < body.y + body.h + 16
    if (inside) events.push(kind === 'gem' ? takeGem(game, item) : takePower(game, kind))
    return !inside
  })
  return events
}

function attract(gem: Point, y: number, dt: number) {
  const d = Math.hypot(PX - gem.x, y - gem.y)
  if (d > MAGNET_REACH || d === 0) return
  const way = Math.min(1, (700 * dt) / d)
  gem.x += way * (PX - gem.x)
  gem.y += way * (y - gem.y)
}

function takeGem(game: Game, at: Point): Event {
  game.gemStreak++
  const points = 10 * gemRate(game.gemStreak)
  game.bonus += points
  return { kind: 'gem', at, points }
}

function takePower(game: Game, power: Power): Event {
  if (power === 'shield') game.shield = true
  else if (power === 'magnet') game.magnetT = MAGNET_TIME
  else {
    game.wingsT = WINGS_TIME
    game.airJumps = game.onGround ? 0 : 1
  }
  return { kind: 'power', power }
}

/** Moves the obstacles up to the one that ends the run, if any does. */
function meet(game: Game, dx: number, dt: number, chance: Chance): Event[] {
  const events: Event[] = []
  const body = hitBox(game)
  for (const thing of [...game.obstacles].reverse()) {
    thing.x -= dx
    if (thing.kind === 'bird') thing.x -= 60 * dt
    else if (thing.kind === 'weed') roll(thing, dt, chance)
    if (thing.x + thing.w < body.x && !thing.passed) {
      thing.passed = true
      if (thing.kind !== 'cactus') {
        const points = thing.kind === 'bird' ? 15 : 20
        game.bonus += points
        events.push({ kind: 'passed', by: thing, points })
      }
    }
    if (!touches(thing, body)) continue
    if (!game.shield) {
      game.dead = true
      return [...events, { kind: 'crash' }]
    }
    game.shield = false
    game.obstacles.splice(game.obstacles.indexOf(thing), 1)
    events.push({ kind: 'blocked', by: thing })
  }
  game.obstacles = game.obstacles.filter(({ x, w }) => x + w >= -20)
  return events
}

function roll(weed: Weed, dt: number, { rand }: Chance) {
  weed.x -= 90 * dt
  const hop = { y: weed.by, vy: weed.vy }
  drop(hop, 1600, dt)
  weed.by = Math.min(0, hop.y)
  weed.vy = hop.y < 0 ? hop.vy : -rand(280, 420)
  weed.y = WEED_TOP + weed.by
}

const touches = ({ x, y, w, h }: Rect, body: Rect) =>
  x + SLACK < body.x + body.w && x + w - SLACK > body.x && y + SLACK < body.y + body.h && y + h - SLACK > body.y
