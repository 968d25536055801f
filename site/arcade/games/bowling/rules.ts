/** One game: ten frames, from the aim over the roll to the count. */
import type { Env } from '../../contract'
import { clamp, plural } from '../../kit/basics/number'
import type { Drag } from '../../kit/play/drag'
import { closing } from '../../kit/play/pace'
import { type Ball, type Contact, fullRack, LAID, LANE, moving, type Pin, physics, rackPins, standing } from './lane'

const MAX_BX = LANE - 0.12
const MAX_AIM = 0.07
/** A drag throws when it ends more than so many pixels above its start. */
const MIN_FLING = 40
/** Physics steps in each step of the game. */
const PARTS = 10

export type Game = {
  phase: 'aim' | 'roll' | 'over'
  /** Pins knocked down by each ball so far. */
  rolls: number[]
  /** Both from 0. */
  frame: number
  ballNo: number
  pins: Pin[]
  ball?: Ball
  /** Where the ball is laid down, the angle to the right of straight ahead, and the spin: kept from ball to ball. */
  bx: number
  aimA: number
  spin: number
  /** Seconds that the power meter has been swinging; undefined while it stands. */
  meterT?: number
  /** Pins that stood before the ball. */
  before: number
  /** Seconds since all has come to rest, or the ball has left. */
  settled: number
  /** How far down the lane the eye is, in metres. */
  camZ: number
}

export type Event = Contact | { kind: 'thrown' } | { kind: 'counted'; count: Count; over: boolean }
export type Count = { message: string; knocked: number; mark?: 'strike' | 'spare' }

type Chance = Pick<Env, 'rand'>
/** What the player's hands ask for, each −1, 0 or 1. */
export type Hands = { move: number; turn: number }

export const newGame = (): Game => ({
  phase: 'aim',
  rolls: [],
  frame: 0,
  ballNo: 0,
  pins: fullRack(),
  bx: 0,
  aimA: 0,
  spin: 0,
  before: 10,
  settled: 0,
  camZ: 0,
})

export function place(game: Game, x: number) {
  game.bx = clamp(x, -MAX_BX, MAX_BX)
}

export function aim(game: Game, angle: number) {
  game.aimA = clamp(angle, -MAX_AIM, MAX_AIM)
}

/** A drag up the lane aims at once; gives nothing when it is too short to throw. */
export function flingAim({ x0, y0, x, y }: Drag): number | undefined {
  return y0 - y > MIN_FLING ? clamp(0.12 * Math.atan2(x - x0, y0 - y), -MAX_AIM, MAX_AIM) : undefined
}

export function setSpin(game: Game, spin: number) {
  game.spin = clamp(spin, -1, 1)
}

/** Swings from 0 to 1 and back within five thirds of a second. */
export const meter = ({ meterT = 0 }: Game) => 0.5 - 0.5 * Math.cos(1.2 * Math.PI * meterT)

export function release(game: Game, power: number, { rand }: Chance): Event[] {
  if (game.phase !== 'aim') return []
  const speed = 5.8 + 4.2 * power + rand(-0.15, 0.15)
  const angle = game.aimA + rand(-0.0025, 0.0025) * (0.6 + power)
  game.ball = {
    x: game.bx,
    y: LAID,
    vx: speed * Math.sin(angle),
    vy: speed * Math.cos(angle),
    spin: game.spin,
    gutter: false,
    done: false,
    roll: 0,
  }
  game.phase = 'roll'
  game.settled = 0
  game.before = standing(game.pins)
  game.meterT = undefined
  return [{ kind: 'thrown' }]
}

export function step(game: Game, dt: number, hands: Hands, chance: Chance): Event[] {
  const { phase, ball, pins } = game
  if (phase === 'aim') {
    place(game, game.bx + 0.5 * hands.move * dt)
    aim(game, game.aimA + 0.05 * hands.turn * dt)
    if (game.meterT !== undefined) game.meterT += dt
    game.camZ -= game.camZ * closing(3, dt)
  }
  if (phase !== 'roll' || !ball) return []

  const events: Event[] = []
  for (let n = 0; n < PARTS; n++) events.push(...physics(ball, pins, dt / PARTS, chance))
  game.camZ += (clamp(ball.y - 3.5, 0, 12.5) - game.camZ) * closing(4, dt)
  const busy = moving(ball, pins)
  if (ball.done || !busy) game.settled += dt
  if (game.settled > (busy ? 3 : 0.8)) events.push(finishRoll(game))
  return events
}

/** Counts the fallen pins and makes the lane ready for the next ball. */
export function finishRoll(game: Game): Event {
  const { pins, rolls, frame, ballNo } = game
  const left = standing(pins)
  const knocked = game.before - left
  /** In the last frame a second ball may come after a strike: it is a first one once more. */
  const second = ballNo === 1 && rolls.at(-1) !== 10
  const last = frame === 9
  const mark = left ? undefined : knocked === 10 && !second ? 'strike' : 'spare'
  rolls.push(knocked)
  const message = mark ? { strike: 'STRIKE!', spare: 'SPARE!' }[mark] : called(knocked, ballNo, last)
  const over = last && (ballNo === 2 || (second && left > 0))
  if (over) game.phase = 'over'
  else {
    const next = !last && (ballNo === 1 || !left)
    game.frame += next ? 1 : 0
    game.ballNo = next ? 0 : ballNo + 1
    game.pins = rackPins(pins, !next && left > 0)
    game.ball = undefined
    game.phase = 'aim'
  }
  return { kind: 'counted', count: { message, knocked, mark }, over }
}

function called(knocked: number, ballNo: number, last: boolean): string {
  return knocked || ballNo || last ? plural(knocked, 'pin') : 'Miss'
}
