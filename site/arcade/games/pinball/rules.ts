import type { Helpers } from '../../contract'
import { closest, type Point } from '../../kit/basics/geometry'
import { clamp } from '../../kit/basics/number'
import { collide, type Mover } from '../../kit/play/contact'
import {
  type Bumper,
  type Flipper,
  H,
  LANE_EXIT,
  type Lane,
  makeBumpers,
  makeFlippers,
  makeLanes,
  makeWalls,
  PLUNGER,
  W,
  type Wall,
} from './table'

/** Radius of the ball, half the thickness of a wall and of a flipper, and a flipper's length. */
export const BR = 10
const WALL = 2
export const FR = 7
export const FL = 72
const G = 900
const MAXV = 1700
/** Radians a second: a full swing takes three frames. */
const SWING = 22
/**
 * Seconds between two looks at the table, whatever the screen's frame rate: every shot runs alike, and even the fastest
 * ball moves less than a wall is thick.
 */
const TICK = 1 / 720

/**
 * What a slingshot adds to the ball's speed. Without a bumper, target or flipper in between each kick is weaker and the
 * last has no force: two slings facing each other would else play on by themselves for ever.
 */
const KICK = 480
const TIRED = 6

/** Plunger charge a second, and the width of the band that makes a skill shot. */
const CHARGE = 1.1
export const SKW = 0.13
/** Where the band may begin. With less charge the ball falls back into the lane. */
const SKILL = [0.45, 0.82] as const
export const BALLS = 3
/** The highest multiplier, and the bumper hits for each jackpot. */
export const MOST = 5
export const JACKPOT = 25
/** Seconds of ball save from leaving the lane, and from completing the rollover lanes. */
const SAVE = 8
const LANES_SAVE = 10
/** Nudges of one ball that bring the warning, and those that tilt the table. */
const WARNING = 3
const TILT = 4
/** Seconds that a ball may lie still away from the plunger, and the speed below which it counts as still. */
const STUCK = 3
const STILL = 8

/** The guides end here: what leaves the table at a side below them has run out under the flippers. */
const GUIDES = 700
/** No flipper reaches a ball below this line. */
const LOST = 760

type Chance = Pick<Helpers, 'rand'>
/** Which flippers the player holds up, the left one first. */
export type Hands = readonly boolean[]

export type Game = {
  /** In the lane until it first leaves it; the lane's gate keeps it out from then on. */
  ball: Mover & { inLane: boolean }
  walls: Wall[]
  bumpers: Bumper[]
  lanes: Lane[]
  flippers: Flipper[]
  /** The one in play included. */
  balls: number
  score: number
  multiplier: number
  /** From 0 to 1 while the plunger is held. */
  charge?: number
  /** Lower edge of the skill band, and whether the last launch met it. */
  skillZ: number
  skill: boolean
  /** Seconds of ball save left; "ready" starts with the ball's way out of the lane. */
  saveT: number | 'ready'
  nudges: number
  tilt: boolean
  /** Scoring events of this ball. */
  bonusHits: number
  /** Of the whole game. */
  bumperHits: number
  /** Slingshot kicks in a row. */
  slung: number
  stuckT: number
  /** Time that has passed but makes no whole tick yet. */
  spare: number
  events: Event[]
}

export type Event =
  | { kind: 'ball' | 'launched' | 'out' | 'wall' | 'unsaved' | 'saved' | 'tilt' }
  | { kind: 'skill' | 'lanes' | 'jackpot'; points: number }
  | { kind: 'sling'; at: Point }
  | { kind: 'bumper'; at: Point; bumper: Bumper; points: number }
  | { kind: 'lane'; lane: Lane; points: number }
  | { kind: 'target'; at: Point; points: number }
  | { kind: 'bank'; points: number }
  | { kind: 'nudge'; warning: boolean }
  | { kind: 'lost'; bonus: number; tilt: boolean }
  | { kind: 'over' }

export function newGame(chance: Chance): Game {
  const game: Game = {
    ball: { ...PLUNGER, vx: 0, vy: 0, inLane: true },
    walls: makeWalls(),
    bumpers: makeBumpers(),
    lanes: makeLanes(),
    flippers: makeFlippers(),
    balls: BALLS,
    score: 0,
    multiplier: 1,
    skillZ: 0,
    skill: false,
    saveT: 'ready',
    nudges: 0,
    tilt: false,
    bonusHits: 0,
    bumperHits: 0,
    slung: 0,
    stuckT: 0,
    spare: 0,
    events: [],
  }
  newBall(game, chance)
  return game
}

function newBall(game: Game, { rand }: Chance) {
  toPlunger(game)
  Object.assign(game, { skillZ: rand(...SKILL), saveT: 'ready', nudges: 0, tilt: false, bonusHits: 0 })
  game.events.push({ kind: 'ball' })
}

function toPlunger(game: Game) {
  game.ball = { ...PLUNGER, vx: 0, vy: 0, inLane: true }
  game.charge = undefined
  game.skill = false
}

export const atPlunger = ({ ball }: Game) => ball.inLane && ball.y > 735
export const saving = ({ saveT }: Game) => saveT !== 'ready' && saveT > 0
/** Is the last ball lost, whatever the player does? */
export const doomed = (game: Game) =>
  game.balls === 1 && (game.tilt || (!game.ball.inLane && game.ball.y > LOST && !saving(game)))
const tip = ({ x, y, angle }: Flipper): Point => ({ x: x + FL * Math.cos(angle), y: y + FL * Math.sin(angle) })

// The player's hands

export function pull(game: Game) {
  if (atPlunger(game)) game.charge ??= 0
}

/** Lets the plunger go. A ball that falls back into the lane can be shot again; the last launch counts. */
export function launch(game: Game) {
  const { charge, skillZ } = game
  game.charge = undefined
  if (charge === undefined || !atPlunger(game)) return
  game.ball.vy = -(650 + 900 * charge)
  game.skill = charge >= skillZ && charge <= skillZ + SKW
  game.events.push({ kind: 'launched' })
}

/** Moves the lit rollover lanes one place to the right (1) or to the left (-1). */
export function laneChange({ lanes }: Game, dir: 1 | -1) {
  const lit = lanes.map(lane => lane.on)
  lanes.forEach((lane, i) => {
    lane.on = lit[(i - dir + lanes.length) % lanes.length]
  })
}

export function nudge(game: Game, { rand }: Chance) {
  const { ball } = game
  if (ball.inLane || game.tilt) return
  game.nudges++
  ball.vx += rand(-120, 120)
  ball.vy -= 160
  game.events.push({ kind: 'nudge', warning: game.nudges === WARNING })
  if (game.nudges < TILT) return
  game.tilt = true
  game.events.push({ kind: 'tilt' })
}

// Time

export function step(game: Game, dt: number, hands: Hands, chance: Chance) {
  game.flippers.forEach((flipper, i) => {
    flipper.held = hands[i] && !game.tilt
  })
  if (game.charge !== undefined) game.charge = Math.min(1, game.charge + CHARGE * dt)
  for (const thing of [...game.walls, ...game.bumpers, ...game.lanes]) thing.glow = Math.max(0, thing.glow - dt)
  for (game.spare += dt; game.spare >= TICK && game.balls; game.spare -= TICK) tick(game, chance)
}

function tick(game: Game, chance: Chance) {
  const { ball } = game
  for (const flipper of game.flippers) swing(flipper)
  ball.vy += G * TICK
  ball.x += ball.vx * TICK
  ball.y += ball.vy * TICK
  if (ball.inLane && ball.x < LANE_EXIT) leaveLane(game)
  for (const wall of game.walls) hitWall(game, wall)
  for (const bumper of game.bumpers) hitBumper(game, bumper)
  for (const flipper of game.flippers) hitFlipper(game, flipper)
  for (const lane of game.lanes) rollOver(game, lane)
  const speed = Math.hypot(ball.vx, ball.vy)
  if (speed > MAXV) {
    ball.vx *= MAXV / speed
    ball.vy *= MAXV / speed
  }
  countSave(game)
  freeStuck(game, speed, chance)
  const outside = !(ball.x > -20 && ball.x < W + 20 && ball.y > -40)
  if (ball.y > (outside ? GUIDES : H + 30)) drain(game, chance)
  else if (outside) toPlunger(game)
}

function swing(flipper: Flipper) {
  const way = (flipper.held ? flipper.raised : flipper.rest) - flipper.angle
  const turn = clamp(way, -SWING * TICK, SWING * TICK)
  flipper.angle += turn
  flipper.speed = turn / TICK
}

function leaveLane(game: Game) {
  game.ball.inLane = false
  if (game.saveT === 'ready') game.saveT = SAVE
  game.events.push({ kind: 'out' })
  if (!game.skill) return
  game.skill = false
  game.events.push({ kind: 'skill', points: score(game, 2500) })
}

/** Gives the points that count: none while tilted. */
function score(game: Game, n: number): number {
  if (game.tilt) return 0
  game.bonusHits++
  game.score += n * game.multiplier
  return n * game.multiplier
}

// What the ball meets

function hitWall(game: Game, wall: Wall) {
  const { ball } = game
  if (wall.down || (wall.kind === 'gate' && ball.inLane)) return
  const at = closest(ball.x, ball.y, wall.ax, wall.ay, wall.bx, wall.by)
  const speed = collide(ball, at, BR + WALL, wall.e)
  if (speed === undefined) return
  if (wall.kind === 'target') dropTarget(game, wall)
  else if (wall.kind === 'sling' && speed > 60 && !game.tilt) {
    const kick = (KICK * Math.max(0, 1 - game.slung / TIRED)) / (BR + WALL)
    ball.vx += kick * (ball.x - at.x)
    ball.vy += kick * (ball.y - at.y)
    game.slung++
    wall.glow = 0.15
    score(game, 50)
    game.events.push({ kind: 'sling', at })
  } else if (speed > 250) game.events.push({ kind: 'wall' })
}

function dropTarget(game: Game, target: Wall) {
  target.down = true
  game.slung = 0
  const at = { x: (target.ax + target.bx) / 2, y: target.ay }
  game.events.push({ kind: 'target', at, points: score(game, 200) })
  const bank = game.walls.filter(({ kind }) => kind === 'target')
  if (!bank.every(({ down }) => down)) return
  const points = score(game, 1000)
  game.multiplier = Math.min(MOST, game.multiplier + 1)
  for (const wall of bank) wall.down = false
  game.events.push({ kind: 'bank', points })
}

function hitBumper(game: Game, bumper: Bumper) {
  const { ball } = game
  if (collide(ball, bumper, bumper.r + BR, 0.8) === undefined || game.tilt) return
  const nx = (ball.x - bumper.x) / (bumper.r + BR)
  const ny = (ball.y - bumper.y) / (bumper.r + BR)
  const lack = 520 - (ball.vx * nx + ball.vy * ny)
  if (lack > 0) {
    ball.vx += lack * nx
    ball.vy += lack * ny
  }
  bumper.glow = 0.18
  game.slung = 0
  const at = { x: bumper.x + bumper.r * nx, y: bumper.y + bumper.r * ny }
  game.events.push({ kind: 'bumper', at, bumper, points: score(game, 100) })
  if (++game.bumperHits % JACKPOT === 0) game.events.push({ kind: 'jackpot', points: score(game, 5000) })
}

function hitFlipper(game: Game, flipper: Flipper) {
  const { ball } = game
  const end = tip(flipper)
  const at = closest(ball.x, ball.y, flipper.x, flipper.y, end.x, end.y)
  const vx = -flipper.speed * (at.y - flipper.y)
  const vy = flipper.speed * (at.x - flipper.x)
  if (collide(ball, { ...at, vx, vy }, BR + FR, 0.35) !== undefined) game.slung = 0
}

function rollOver(game: Game, lane: Lane) {
  const inside = Math.hypot(game.ball.x - lane.x, game.ball.y - lane.y) < 16
  const entered = inside && !lane.inside
  lane.inside = inside
  if (!entered) return
  lane.glow = 0.3
  if (lane.on) return
  lane.on = true
  game.events.push({ kind: 'lane', lane, points: score(game, 150) })
  if (!game.lanes.every(({ on }) => on)) return
  for (const each of game.lanes) each.on = false
  game.saveT = Math.max(game.saveT === 'ready' ? 0 : game.saveT, LANES_SAVE)
  game.events.push({ kind: 'lanes', points: score(game, 1500) })
}

// The ball's fate

function countSave(game: Game) {
  if (game.saveT === 'ready' || game.saveT <= 0) return
  game.saveT = Math.max(0, game.saveT - TICK)
  if (!game.saveT) game.events.push({ kind: 'unsaved' })
}

/** Kicks a ball loose that lies still anywhere but on the plunger or a raised flipper. */
function freeStuck(game: Game, speed: number, { rand }: Chance) {
  const { ball, flippers } = game
  const resting = speed < STILL && !atPlunger(game) && !flippers.some(({ held }) => held)
  game.stuckT = resting ? game.stuckT + TICK : 0
  if (game.stuckT <= STUCK) return
  game.stuckT = 0
  ball.vx = rand(-150, 150)
  ball.vy = -300
}

function drain(game: Game, chance: Chance) {
  if (saving(game) && !game.tilt) {
    toPlunger(game)
    game.saveT = 0
    game.events.push({ kind: 'saved' })
    return
  }
  const bonus = game.tilt ? 0 : game.bonusHits * 10 * game.multiplier
  game.score += bonus
  game.balls--
  game.events.push({ kind: 'lost', bonus, tilt: game.tilt })
  if (game.balls) newBall(game, chance)
  else game.events.push({ kind: 'over' })
}
