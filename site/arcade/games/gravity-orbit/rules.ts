import { apart, type Point } from '../../kit/basics/geometry'
import { closing } from '../../kit/play/pace'
import { build, CAPTURE, type Chance, type Dust, PARKING, type Planet, type System, turn, W } from './system'

export const LEVELS = 12
export const LIVES = 3
/** Seconds until a ship in flight is lost. */
export const FLIGHT = 3.4
const H = 600
const CLEAR_TIME = 2
const DEATH_TIME = 1.1
/** Caught this close to the planet, a ship pays three times as much. */
const PERFECT = 36

export type Ship = Point & {
  vx: number
  vy: number
  /** The planet it circles or last left. */
  home: number
  /** Its angle on the orbit, its distance from the planet's middle, and 1 while the angle grows, else -1. */
  ang: number
  rad: number
  dir: 1 | -1
  fly: boolean
  flyT: number
  dead: boolean
}

export type Game = System & {
  state: 'play' | 'clear'
  level: number
  lives: number
  /** Won or lost, and the pause after that has passed. */
  over: boolean
  ship: Ship
  /** The world's y at the top of the screen. */
  camY: number
  /** Seconds since the start; seconds left of the pause after a level, of that after a loss, and of being safe. */
  t: number
  clearT: number
  deadT: number
  invT: number
}

export type Cause = 'Asteroid hit!' | 'Drifted into deep space!'
export type Event =
  | { kind: 'captured'; planet: Planet; points: number; perfect: boolean }
  | { kind: 'goal'; bonus: number }
  | { kind: 'lost'; cause: Cause }
  | { kind: 'dust'; at: Dust }
  | { kind: 'level' | 'again' | 'won' | 'over' }

export function newGame(level: number, chance: Chance): Game {
  const game: Game = {
    ...build(level, chance),
    state: 'play',
    level,
    lives: LIVES,
    over: false,
    ship: { x: 0, y: 0, vx: 0, vy: 0, home: 0, ang: 0, rad: 0, dir: 1, fly: false, flyT: 0, dead: false },
    camY: 0,
    t: 0,
    clearT: 0,
    deadT: 0,
    invT: 0,
  }
  enter(game)
  return game
}

/** The ship waits on the first planet's left side: a launch at once flies straight up. */
function enter(game: Game) {
  turn(game, game.t, 0)
  park(game, 0, Math.PI)
  game.camY = game.ship.y - 0.62 * H
  game.invT = 1.2
}

function park(game: Game, home: number, ang: number) {
  const rad = game.planets[home].r + PARKING
  Object.assign(game.ship, { home, ang, rad, dir: 1, fly: false, flyT: 0, dead: false })
  place(game)
}

/** Sets the ship on its orbit. */
function place({ ship, planets }: Game) {
  const { x, y } = planets[ship.home]
  ship.x = x + ship.rad * Math.cos(ship.ang)
  ship.y = y + ship.rad * Math.sin(ship.ang)
}

/** Where a ship in orbit would fly. */
export const tangent = ({ ang, dir }: Ship): Point => ({ x: -dir * Math.sin(ang), y: dir * Math.cos(ang) })

/** Leaves the orbit. false when there is nothing to launch. */
export function launch({ state, ship, level }: Game): boolean {
  if (state !== 'play' || ship.fly || ship.dead) return false
  const speed = 330 + 8 * level
  const { x, y } = tangent(ship)
  Object.assign(ship, { vx: speed * x, vy: speed * y, fly: true, flyT: 0 })
  return true
}

/** Lets `dt` seconds pass. */
export function step(game: Game, dt: number, chance: Chance): Event[] {
  const { ship } = game
  if (game.over) return []
  game.t += dt
  game.invT -= dt
  turn(game, game.t, dt)
  if (game.state === 'clear') return cleared(game, dt, chance)
  if (ship.dead) return mourn(game, dt)

  const events: Event[] = []
  if (ship.fly) fly(game, dt, events)
  else circle(game, dt)
  const safe = ship.dead || game.clearT > 0 || game.invT > 0
  if (!safe && game.rocks.some(rock => apart(rock, ship) < rock.size + 8)) {
    lose(game, 'Asteroid hit!', events)
  }
  if (ship.dead) return events
  for (const grain of game.dust) {
    if (grain.got || apart(grain, ship) >= 22) continue
    grain.got = true
    events.push({ kind: 'dust', at: grain })
  }
  game.camY += (ship.y - 0.6 * H - game.camY) * closing(2.5, dt)
  return events
}

function cleared(game: Game, dt: number, chance: Chance): Event[] {
  game.clearT -= dt
  if (game.clearT > 0) return []
  game.over = game.level === LEVELS
  if (game.over) return [{ kind: 'won' }]
  game.level++
  game.state = 'play'
  Object.assign(game, build(game.level, chance))
  enter(game)
  return [{ kind: 'level' }]
}

function mourn(game: Game, dt: number): Event[] {
  game.deadT -= dt
  if (game.deadT > 0) return []
  game.over = !game.lives
  if (game.over) return [{ kind: 'over' }]
  park(game, game.ship.home, -Math.PI / 2)
  game.invT = 1.5
  return [{ kind: 'again' }]
}

function circle(game: Game, dt: number) {
  const { ship, planets, level } = game
  ship.rad += (planets[ship.home].r + PARKING - ship.rad) * closing(3, dt)
  ship.ang += (ship.dir * (2.1 + 0.07 * level) * 80 * dt) / Math.max(60, ship.rad)
  place(game)
}

function fly(game: Game, dt: number, events: Event[]) {
  const { ship, planets, camY } = game
  ship.flyT += dt
  ship.x += ship.vx * dt
  ship.y += ship.vy * dt
  const caught = planets.findIndex((planet, i) => i !== ship.home && apart(planet, ship) < planet.r + CAPTURE)
  if (caught >= 0) return capture(game, caught, events)
  const outside = ship.x < -60 || ship.x > W + 60 || ship.y > camY + H + 60 || ship.y < camY - 120
  if (outside || ship.flyT > FLIGHT) lose(game, 'Drifted into deep space!', events)
}

function capture(game: Game, home: number, events: Event[]) {
  const { ship, level, lives } = game
  const planet = game.planets[home]
  const [dx, dy] = [ship.x - planet.x, ship.y - planet.y]
  const distance = Math.hypot(dx, dy)
  // It goes on turning the way it was moving.
  const dir = dx * ship.vy - dy * ship.vx >= 0 ? 1 : -1
  Object.assign(ship, { home, dir, fly: false, ang: Math.atan2(dy, dx), rad: Math.max(distance, planet.r + 18) })
  const perfect = distance < planet.r + PERFECT
  events.push({ kind: 'captured', planet, perfect, points: (perfect ? 150 : 50) * level })
  if (!planet.goal) return
  game.state = 'clear'
  game.clearT = CLEAR_TIME
  events.push({ kind: 'goal', bonus: 300 * level + 100 * lives })
}

function lose(game: Game, cause: Cause, events: Event[]) {
  game.lives--
  game.deadT = DEATH_TIME
  game.ship.dead = true
  events.push({ kind: 'lost', cause })
}
