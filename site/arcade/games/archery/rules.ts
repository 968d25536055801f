import type { Env } from '../../contract'
import type { Point } from '../../kit/basics/geometry'
import { clamp } from '../../kit/basics/number'
import type { Mover } from '../../kit/play/contact'
import { type Drag, pullVec } from '../../kit/play/drag'
import { drop } from '../../kit/play/pace'

/** Lengths in pixels, times in seconds, speeds in pixels a second. */
export const GROUND = 520
export const G = 600
export const BOW = { x: 110, y: 430 }
export const ROUNDS = 6
/** Arrows a round. */
export const PER = 5
/** The height of a target that stands still. */
const REST = 400
const PAUSE = 1.8
/** A pull this short shoots nothing; one of FULL_PULL draws the bow all the way. */
const CANCEL = 12
const FULL_PULL = 170
const MIN_DRAW = 0.08
const BALLOON_R = 20

/**
 * The face is a plane at `x`: only the height at which an arrow crosses it counts. `swing`: how far it moves up and down,
 * at `rate` radians a second.
 */
export type Target = { x: number; y: number; R: number; swing: number; rate: number }
export type Balloon = Point & { vy: number; color: number; phase: number }
/** An arrow at rest: in the face, `dy` below its middle, or in the ground at `x`. */
export type Stuck = { ang: number; since: number } & ({ dy: number } | { x: number })

export type Game = {
  t: number
  round: number
  roundScore: number
  arrowsLeft: number
  /** What is left of the pause after the last arrow; 0 before. */
  pause: number
  target: Target
  /** The push to the right, in pixels per second squared. */
  wind: number
  balloons: Balloon[]
  arrows: Stuck[]
  flying?: Mover
  /** Where the bow points, negative upward, and how far it is drawn, from 0 to 1. */
  aim: { a: number; draw: number }
}

export type Event =
  | { kind: 'loosed' }
  | { kind: 'popped'; balloon: Balloon }
  | { kind: 'hit'; ring: number; at: Point }
  | { kind: 'missed'; at: Point; inGround: boolean }
  /** The next round has begun, or the last one is won. */
  | { kind: 'cleared' | 'won'; bonus: number }
  | { kind: 'out'; text: string }

type Chance = Pick<Env, 'rand'>

export function newGame(chance: Chance): Game {
  return { t: 0, aim: { a: -0.25, draw: 0 }, ...setupRound(1, chance) }
}

export function setupRound(round: number, chance: Chance): Omit<Game, 't' | 'aim'> {
  const { rand } = chance
  const x = Math.min(750, 540 + 55 * (round - 1))
  return {
    round,
    roundScore: 0,
    arrowsLeft: PER,
    pause: 0,
    target: {
      x,
      y: REST,
      R: Math.max(34, 60 - 5 * (round - 1)),
      swing: round < 3 ? 0 : 40 + 25 * (round - 3),
      rate: 0.8 + 0.15 * round,
    },
    wind: newWind(round, chance),
    balloons: Array.from({ length: round - 1 }, (_, color) => ({
      x: rand(330, x - 60),
      y: rand(130, 330),
      vy: -rand(8, 20),
      color,
      phase: rand(0, 6),
    })),
    arrows: [],
    flying: undefined,
  }
}

const newWind = (round: number, { rand }: Chance) => rand(-1, 1) * 160 * Math.min(1, 0.15 + 0.15 * round)

/** The points that a round asks for. */
export const need = ({ round }: Pick<Game, 'round'>) => 22 + 3 * round
export const cleared = (game: Game) => game.roundScore >= need(game)
export const canShoot = ({ flying, arrowsLeft, pause }: Game) => !flying && arrowsLeft > 0 && pause <= 0

/** Turns the bow within its reach. */
export function turnBow({ aim }: Game, a: number) {
  aim.a = clamp(a, -1.4, 0.5)
}

/** Points the bow back from the finger to the press, and draws it as far as the finger went. */
export function pullBow(game: Game, drag: Drag) {
  game.aim.draw = Math.min(1, Math.hypot(drag.x - drag.x0, drag.y - drag.y0) / FULL_PULL)
  const pull = pullVec(drag, CANCEL)
  if (pull) turnBow(game, pull.angle)
}

/** The speed of an arrow that leaves a bow drawn by `power`, from 0 to 1. */
export function velFor(power: number, a: number) {
  const speed = 380 + 640 * power
  return { vx: speed * Math.cos(a), vy: speed * Math.sin(a) }
}

/** Lets the string go: the bow is no longer drawn, whether an arrow flies or not. */
export function loose(game: Game): Event[] {
  const { a, draw } = game.aim
  game.aim.draw = 0
  if (!canShoot(game) || draw < MIN_DRAW) return []
  game.flying = { x: BOW.x + 20 * Math.cos(a), y: BOW.y + 20 * Math.sin(a), ...velFor(draw, a) }
  game.arrowsLeft--
  return [{ kind: 'loosed' }]
}

/** 10 in the middle tenth of the face, 1 in the outermost, 0 beside it. */
export function ringOf(dy: number, { R }: Target): number {
  const off = Math.abs(dy) / R
  return off >= 1 ? 0 : 10 - Math.floor(10 * off)
}

export function step(game: Game, dt: number, chance: Chance): Event[] {
  const { target, wind } = game
  game.t += dt
  target.y = REST + target.swing * Math.sin(target.rate * game.t)
  for (const balloon of game.balloons) {
    balloon.phase += dt
    balloon.x += (wind / 20) * dt
    balloon.y += balloon.vy * dt
    if (balloon.y < 60) balloon.vy = Math.abs(balloon.vy)
    if (balloon.y > 380) balloon.vy = -Math.abs(balloon.vy)
  }
  const events: Event[] = []
  for (let n = 0; n < 4 && game.flying; n++) fly(game, game.flying, dt / 4, events, chance)
  if (events.length || game.pause <= 0) return events
  game.pause -= dt
  return game.pause > 0 ? [] : endRound(game, chance)
}

function fly(game: Game, arrow: Mover, dt: number, events: Event[], chance: Chance) {
  const { target, wind } = game
  const before = arrow.x
  drop(arrow, G, dt)
  arrow.x += (arrow.vx + (wind * dt) / 2) * dt
  arrow.vx += wind * dt

  const near = ({ x, y }: Balloon) => Math.hypot(x - arrow.x, y - arrow.y) < BALLOON_R
  for (const balloon of game.balloons.filter(near)) {
    game.roundScore += 5
    events.push({ kind: 'popped', balloon })
  }
  game.balloons = game.balloons.filter(balloon => !near(balloon))

  const { x, y } = arrow
  const ang = Math.atan2(arrow.vy, arrow.vx)
  const dy = y - target.y
  const ring = before < target.x && x >= target.x ? ringOf(dy, target) : 0
  if (ring) {
    game.roundScore += ring
    game.arrows.push({ dy, ang, since: game.t })
    events.push({ kind: 'hit', ring, at: { x: target.x, y } })
  } else if (y > GROUND || x > 840 || x < -40) {
    const inGround = y > GROUND
    if (inGround) game.arrows.push({ x, ang, since: game.t })
    events.push({ kind: 'missed', at: { x, y }, inGround })
  } else return
  arrowDone(game, chance)
}

function arrowDone(game: Game, chance: Chance) {
  game.flying = undefined
  if (!game.arrowsLeft) game.pause = PAUSE
  else if (chance.rand(0, 1) < 0.5) game.wind = newWind(game.round, chance)
}

function endRound(game: Game, chance: Chance): Event[] {
  const { round, roundScore } = game
  if (!cleared(game)) {
    return [{ kind: 'out', text: `Round ${round}: ${roundScore}/${need(game)} — not enough to advance.` }]
  }
  if (round < ROUNDS) Object.assign(game, setupRound(round + 1, chance))
  return [{ kind: round < ROUNDS ? 'cleared' : 'won', bonus: 20 * round }]
}
