/** The flight: gravity, engine, wind and the touchdown. Pixels and seconds, y downwards, angles clockwise. */
import { apart, type Point } from '../../kit/basics/geometry'
import { clamp, TAU } from '../../kit/basics/number'
import { closing } from '../../kit/play/pace'
import { type Chance, genTerrain, groundAt, type Moon, type Pad, W } from './moon'

/** A touchdown is soft below these: speed down, speed sideways, tilt. */
export const V_OK = 42
export const H_OK = 22
export const A_OK = 0.22

const LIVES = 3
const MAX_LIVES = 5
const THRUST = 105
const TILT = 0.6 * Math.PI
const EDGE = 15
/** From the lander's centre down to its feet. */
export const FOOT = 14
const FEET = [
  { x: -11, y: FOOT },
  { x: 11, y: FOOT },
]
const BODY = [
  { x: -10, y: -10 },
  { x: 10, y: -10 },
  { x: 0, y: -15 },
  { x: -12, y: 4 },
  { x: 12, y: 4 },
]

export type Lander = Point & {
  vx: number
  vy: number
  /** 0 is upright. */
  a: number
  spin: number
  throttle: number
  thrusting: boolean
}

/** Each pod bobs in its own phase. */
export type Pod = Point & { ph: number }

/** What the player asks for: a turn (-1 is left, 2 twice as fast to the right) and the engine. */
export type Hands = { rot: number; thr: boolean }

export type Game = {
  phase: 'fly' | 'landed' | 'crash' | 'over'
  /** Seconds that the landing or the crash still shows. */
  phaseT: number
  t: number
  level: number
  lives: number
  moon: Moon
  lander: Lander
  fuel: number
  maxFuel: number
  pods: Pod[]
  /** Pixels per second squared, to the right; 0 on a moon without wind. */
  wind: number
  /** Seconds until the wind changes. */
  windT: number
  /** Perfect landings in a row. */
  landedPerfect: number
  msg: string
}

export type Landing = { points: number; pad: Pad; perfect: boolean; bonus: number }

export type Event =
  | { kind: 'spawn' | 'dry' | 'crash' | 'extra' }
  | { kind: 'pod'; at: Point }
  | { kind: 'landed'; landing: Landing }
  | { kind: 'over'; text: string }

export const grav = (level: number) => Math.min(68, 30 + 3.2 * level)

export function newGame(level: number, chance: Chance): Game {
  const game: Game = {
    phase: 'fly',
    phaseT: 0,
    t: 0,
    level,
    lives: LIVES,
    moon: genTerrain(level, chance),
    lander: { x: 0, y: 0, vx: 0, vy: 0, a: 0, spin: 0, throttle: 0, thrusting: false },
    fuel: 0,
    maxFuel: 0,
    pods: [],
    wind: 0,
    windT: 0,
    landedPerfect: 0,
    msg: '',
  }
  spawn(game, chance)
  return game
}

function spawn(game: Game, { rand }: Chance) {
  const { level, moon } = game
  game.phase = 'fly'
  game.msg = ''
  game.maxFuel = Math.max(48, 112 - 5 * level)
  game.fuel = game.maxFuel
  game.lander = {
    x: rand(260, 600),
    y: 50,
    vx: rand(-40, 40),
    vy: 0,
    a: 0,
    spin: 0,
    throttle: 0,
    thrusting: false,
  }
  game.pods = Array.from({ length: level < 3 ? 0 : level < 9 ? 1 : 2 }, () => {
    const x = rand(60, 740)
    return { x, y: rand(130, Math.max(140, groundAt(moon, x) - 90)), ph: rand(0, TAU) }
  })
  game.wind = level < 4 ? 0 : rand(-1, 1) * Math.min(22, 4 + 1.5 * level)
  game.windT = rand(3, 6)
}

export const podY = ({ y, ph }: Pod, t: number) => y + 6 * Math.sin(2 * t + ph)

/** A point of the lander's own frame, on the screen. */
export function toWorld({ x, y, a }: Lander, lx: number, ly: number): Point {
  return { x: x + lx * Math.cos(a) - ly * Math.sin(a), y: y + lx * Math.sin(a) + ly * Math.cos(a) }
}

export function step(game: Game, dt: number, hands: Hands, chance: Chance): Event[] {
  game.t += dt
  if (game.phase === 'fly') return fly(game, dt, hands, chance)
  if (game.phase === 'over') return []
  game.phaseT -= dt
  return game.phaseT > 0 ? [] : goOn(game, chance)
}

function goOn(game: Game, chance: Chance): Event[] {
  const events: Event[] = []
  if (game.phase === 'crash') {
    if (!game.lives) {
      game.phase = 'over'
      return [{ kind: 'over', text: `Out of landers — reached level ${game.level}` }]
    }
  } else {
    game.level++
    if (game.level % 3 === 1 && game.lives < MAX_LIVES) {
      game.lives++
      events.push({ kind: 'extra' })
    }
    game.moon = genTerrain(game.level, chance)
  }
  spawn(game, chance)
  return [...events, { kind: 'spawn' }]
}

function fly(game: Game, dt: number, { rot, thr }: Hands, { rand }: Chance): Event[] {
  const { lander } = game
  const events: Event[] = []
  lander.spin += (2.6 * rot - lander.spin) * closing(12, dt)
  lander.a = clamp(lander.a + lander.spin * dt, -TILT, TILT)
  if (Math.abs(lander.a) === TILT) lander.spin = 0
  lander.throttle += ((thr && game.fuel > 0 ? 1 : 0) - lander.throttle) * closing(14, dt)
  lander.thrusting = lander.throttle > 0.05 && game.fuel > 0

  if (game.wind) {
    game.windT -= dt
    if (game.windT <= 0) {
      game.windT = rand(3, 6)
      game.wind = clamp(game.wind + rand(-8, 8), -30, 30)
    }
  }

  let ax = game.wind
  let ay = grav(game.level)
  if (lander.thrusting) {
    ax += THRUST * lander.throttle * Math.sin(lander.a)
    ay -= THRUST * lander.throttle * Math.cos(lander.a)
    game.fuel = Math.max(0, game.fuel - 10 * lander.throttle * dt)
    if (!game.fuel) events.push({ kind: 'dry' })
  }
  if (rot) game.fuel = Math.max(0, game.fuel - 1.5 * dt)

  lander.vx += ax * dt
  lander.vy += ay * dt
  lander.x += lander.vx * dt
  lander.y += lander.vy * dt
  if (lander.x < EDGE || lander.x > W - EDGE) {
    lander.x = clamp(lander.x, EDGE, W - EDGE)
    lander.vx = 0
  }
  if (lander.y < EDGE) {
    lander.y = EDGE
    lander.vy = Math.max(0, lander.vy)
  }

  game.pods = game.pods.filter(pod => {
    const at = { x: pod.x, y: podY(pod, game.t) }
    if (apart(at, lander) >= 24) return true
    game.fuel = Math.min(game.maxFuel, game.fuel + 0.4 * game.maxFuel)
    events.push({ kind: 'pod', at })
    return false
  })

  const touches = ({ x, y }: Point) => {
    const at = toWorld(lander, x, y)
    return at.y >= groundAt(game.moon, at.x)
  }
  if (BODY.some(touches)) events.push(crash(game, 'Crashed!'))
  else if (FEET.some(touches)) events.push(touchDown(game))
  return events
}

function touchDown(game: Game): Event {
  const { lander, moon } = game
  const { vx, vy, a } = lander
  const feet = FEET.map(({ x, y }) => toWorld(lander, x, y).x)
  const pad = moon.pads.find(({ x1, x2 }) => Math.min(...feet) >= x1 - 2 && Math.max(...feet) <= x2 + 2)
  if (!pad) return crash(game, 'Missed the pad!')
  if (vy >= V_OK) return crash(game, 'Too fast!')
  if (Math.abs(vx) >= H_OK) return crash(game, 'Drifting sideways!')
  if (Math.abs(a) >= A_OK) return crash(game, 'Not upright!')

  const perfect = vy < 15 && Math.abs(vx) < 8 && Math.abs(a) < 0.08
  game.landedPerfect = perfect ? game.landedPerfect + 1 : 0
  const bonus = perfect ? Math.min(2.5, 1.25 + 0.25 * game.landedPerfect) : 1
  const points = Math.round((100 + 2 * game.fuel + 2 * (V_OK - vy) + 20 * game.level) * pad.mult * bonus)
  Object.assign(lander, { vx: 0, vy: 0, a: 0, spin: 0, throttle: 0, thrusting: false, y: pad.y - FOOT })
  game.phase = 'landed'
  game.phaseT = 2.4
  game.msg = `${perfect ? 'PERFECT landing!' : 'Landed!'} ×${pad.mult}  +${points}`
  return { kind: 'landed', landing: { points, pad, perfect, bonus } }
}

function crash(game: Game, msg: string): Event {
  game.phase = 'crash'
  game.phaseT = 2.2
  game.msg = msg
  game.lives--
  game.landedPerfect = 0
  Object.assign(game.lander, { throttle: 0, thrusting: false })
  return { kind: 'crash' }
}
