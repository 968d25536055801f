/** A round of golf: strokes, penalties, points. */
import type { Point } from '../../../kit/basics/geometry'
import { clamp } from '../../../kit/basics/number'
import { closing } from '../../../kit/play/pace'
import { type Ball, type Contact, type End, type Green, makeGreen, newBall, pushed, step } from './ball'
import { HOLES } from './holes'

/** The speed of a putt at full power, in pixels a second. */
const MAXP = 900
/** After so many strokes the ball is picked up. */
export const MAXSTROKES = 10
export const N = HOLES.length
/** Seconds that the scorecard of a finished hole shows. */
export const CARD_TIME = 2.6
/** Seconds after which a ball that never rests, pushed round by windmills, is stopped. */
const LONGEST_ROLL = 20

export type Game = {
  /** Index of the hole. */
  hi: number
  green: Green
  ball: Ball
  /** Where the last stroke was played from. */
  lastPos: Point
  strokes: number
  state: 'aim' | 'roll' | 'sinking' | 'sunk' | 'done'
  /** The message and the seconds it has left. */
  msg: string
  stateT: number
  /** Direction and power set with the keys; `kbAim`: the player aimed with them last, not with the pointer. */
  aim: number
  kPow: number
  kbAim: boolean
  /** Seconds for which a turning key has been held. */
  aimHeld: number
  /** Sums over the finished holes. */
  totalStrokes: number
  totalPar: number
  /** Strokes on each finished hole. */
  card: number[]
  /** Holes under par in a row. */
  combo: number
  /** Seconds of play; they turn the windmills. */
  t: number
  /** Seconds that the ball has been rolling. */
  rollT: number
}

export type Result = {
  sunk: boolean
  strokes: number
  /** Strokes over par. */
  d: number
  points: number
  /** Bounces of a trick shot, else 0. */
  trick: number
  combo: number
}

export type Event =
  | Contact
  | { kind: 'teed' }
  | { kind: 'putt'; at: Point; power: number }
  | { kind: 'dropped' }
  | { kind: 'splash'; at: Point }
  | { kind: 'reset' }
  | { kind: 'finished'; result: Result }
  | { kind: 'done' }

/** What the held keys ask for: -1, 0 or 1 each. */
export type Putter = { turn: number; power: number }

const NAMES = ['Albatross!', 'Eagle!', 'Birdie!', 'Par', 'Bogey', 'Double Bogey']

/** A difference from par as golfers write it. */
export const signed = (d: number) => (d > 0 ? `+${d}` : `${d}`)

export function newGame(): Game {
  return {
    card: [],
    combo: 0,
    totalStrokes: 0,
    totalPar: 0,
    t: 0,
    rollT: 0,
    kPow: 0.5,
    kbAim: false,
    aimHeld: 0,
    ...tee(0),
  }
}

function tee(hi: number) {
  const green = makeGreen(HOLES[hi])
  const { par, cup } = green.hole
  const [x, y] = green.hole.tee
  return {
    hi,
    green,
    ball: newBall(x, y),
    lastPos: { x, y },
    strokes: 0,
    state: 'aim' as const,
    msg: `Hole ${hi + 1} — Par ${par}`,
    stateT: 1.6,
    aim: Math.atan2(cup[1] - y, cup[0] - x),
  }
}

function loadHole(game: Game): Event[] {
  if (game.hi + 1 < N) {
    Object.assign(game, tee(game.hi + 1))
    return [{ kind: 'teed' }]
  }
  game.state = 'done'
  return [{ kind: 'done' }]
}

/** Strikes the ball, if it waits for it. */
export function shoot(game: Game, angle: number, power: number): Event[] {
  if (game.state !== 'aim') return []
  const { ball } = game
  const { x, y } = ball
  const vx = MAXP * power * Math.cos(angle)
  const vy = MAXP * power * Math.sin(angle)
  Object.assign(ball, { vx, vy, still: 0, bounces: 0 })
  Object.assign(game, { state: 'roll', rollT: 0, lastPos: { x, y }, msg: '' })
  game.strokes++
  return [{ kind: 'putt', at: { x, y }, power }]
}

/** Lets `dt` seconds pass, at most a sixtieth of one. */
export function update(game: Game, dt: number, putter: Putter): Event[] {
  const { ball, green } = game
  game.t += dt
  game.stateT -= dt
  if (game.stateT <= 0 && game.state !== 'sunk') game.msg = ''
  for (const bumper of green.bumpers) bumper.hit = Math.max(0, bumper.hit - 4 * dt)

  switch (game.state) {
    case 'aim':
      hold(game, putter, dt)
      if (pushed(ball, green, game.t)) {
        Object.assign(game, { state: 'roll', rollT: 0 })
        ball.still = 0
      }
      return []
    case 'roll':
      return roll(game, dt)
    case 'sinking':
      ball.sink = Math.min(1, ball.sink + 4 * dt)
      ball.x += (green.hole.cup[0] - ball.x) * closing(12, dt)
      ball.y += (green.hole.cup[1] - ball.y) * closing(12, dt)
      return ball.sink === 1 ? [finishHole(game, true)] : []
    case 'sunk':
      return game.stateT <= 0 ? loadHole(game) : []
    case 'done':
      return []
  }
}

/** Turning starts finely and grows faster while the key is held. */
function hold(game: Game, { turn, power }: Putter, dt: number) {
  game.aimHeld = turn ? game.aimHeld + dt : 0
  game.aim += turn * (0.35 + Math.min(1.6, 1.4 * game.aimHeld)) * dt
  game.kPow = clamp(game.kPow + 0.7 * power * dt, 0.05, 1)
  game.kbAim ||= !!turn || !!power
}

function roll(game: Game, dt: number): Event[] {
  const { ball, green } = game
  const contacts: Contact[] = []
  game.rollT += dt
  let end: End | undefined = game.rollT > LONGEST_ROLL ? 'rest' : undefined
  for (let i = 0; i < 8 && !end; i++) end = step(ball, green, game.t, dt / 8, contacts)

  const events: Event[] = contacts.filter(({ kind }) => kind !== 'lipped')
  const LIPPED = 'Too fast — lipped out!'
  if (events.length < contacts.length && game.msg !== LIPPED) {
    say(game, LIPPED, 1)
    events.push({ kind: 'lipped' })
  }
  if (!end) return events

  const { x, y } = ball
  Object.assign(ball, { vx: 0, vy: 0 })
  if (end === 'cup') {
    game.state = 'sinking'
    return [...events, { kind: 'dropped' }]
  }
  game.state = 'aim'
  if (end === 'water') {
    game.strokes++
    events.push({ kind: 'splash', at: { x, y } })
  }
  if (end !== 'rest') {
    Object.assign(ball, game.lastPos, { warp: true })
    say(game, end === 'water' ? 'Splash! +1 stroke' : 'Out of bounds — replay', 1.4)
    events.push({ kind: 'reset' })
  }
  return game.strokes < MAXSTROKES ? events : [...events, finishHole(game, false)]
}

function say(game: Game, msg: string, seconds: number) {
  game.msg = msg
  game.stateT = seconds
}

/** Scores the hole; a ball that wasn't sunk is picked up. */
function finishHole(game: Game, sunk: boolean): Event {
  const { par } = game.green.hole
  // A penalty for the last stroke would make it one more.
  const strokes = Math.min(MAXSTROKES, game.strokes)
  const d = strokes - par
  const combo = sunk && d < 0 ? game.combo + 1 : 0
  const trick = sunk && game.ball.bounces >= 2 ? game.ball.bounces : 0
  const extras = (strokes === 1 ? 100 : 0) + 25 * Math.max(0, combo - 1) + 15 * Math.min(6, trick)
  const points = sunk ? Math.max(10, 50 - 20 * d) + extras : 0

  Object.assign(game, { strokes, combo, state: 'sunk' })
  game.totalStrokes += strokes
  game.totalPar += par
  game.card[game.hi] = strokes
  const name = strokes === 1 ? 'HOLE IN ONE!' : (NAMES[d + 3] ?? signed(d))
  say(game, sunk ? name : `Picked up (${strokes} strokes)`, CARD_TIME)
  return { kind: 'finished', result: { sunk, strokes, d, points, trick, combo } }
}
