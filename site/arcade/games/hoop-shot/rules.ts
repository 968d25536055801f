import type { Env } from '../../contract'
import type { Point } from '../../kit/basics/geometry'
import { clamp } from '../../kit/basics/number'
import { collide, type Mover } from '../../kit/play/contact'
import type { Drag } from '../../kit/play/drag'
import { drop } from '../../kit/play/pace'

/** Lengths in pixels, times in seconds, speeds in pixels a second. */
export const FLOOR = 540
export const R = 16
export const G = 1300
export const ROUND_TIME = 60
/** How far the rim's two points are from the hoop's middle, and their radius. */
export const RIM = 34
export const RIM_R = 4
const REST = { x: 640, y: 240 }
const PAUSE = 2.2
const RELOAD = 0.45
const BALL_LIFE = 4
/** A flick that would throw more slowly than this throws nothing. */
const MIN_FLICK = 250
const MAX_FLICK = 1350
const AIM_TURN = 1.2
const POWER_TURN = 0.6

export type Speed = { vx: number; vy: number }

export type Ball = Mover & {
  /** For the eye alone: how fast it turns, and how far it has. */
  spin: number
  rot: number
  life: number
  fromX: number
  scored: boolean
  /** Has met the rim or the backboard. */
  touched: boolean
  /** Has been above the rim. */
  above: boolean
}

export type Game = {
  t: number
  round: number
  goal: number
  roundScore: number
  timeLeft: number
  /** What is left of the pause after the buzzer; 0 while the clock runs. */
  pause: number
  over: boolean
  hoop: Point
  ready?: Point
  readyT: number
  balls: Ball[]
  /** Baskets in a row. */
  streak: number
  made: number
  shots: number
  /** The keyboard's aim: an angle, negative upward, and a power from 0 to 1. */
  aim: { a: number; p: number }
}

export type Basket = { points: number; times: number; long: boolean; swish: boolean }

export type Event =
  | { kind: 'round' }
  | { kind: 'shot' }
  | { kind: 'rim' | 'board' | 'bounce'; at: Point }
  | ({ kind: 'basket' } & Basket)
  | { kind: 'missed'; streak: number }
  | { kind: 'buzzer'; bonus: number }
  | { kind: 'over'; text: string }

type Chance = Pick<Env, 'rand'>

export function newGame(chance: Chance): Game {
  const game: Game = {
    t: 0,
    round: 1,
    goal: 0,
    roundScore: 0,
    timeLeft: 0,
    pause: 0,
    over: false,
    hoop: { ...REST },
    readyT: 0,
    balls: [],
    streak: 0,
    made: 0,
    shots: 0,
    aim: { a: -0.9, p: 0.6 },
  }
  setRound(game, chance)
  return game
}

function setRound(game: Game, chance: Chance) {
  const goal = 80 + 30 * (game.round - 1)
  Object.assign(game, { goal, roundScore: 0, timeLeft: ROUND_TIME, pause: 0, streak: 0, balls: [] })
  newBall(game, chance)
}

function newBall(game: Game, { rand }: Chance) {
  game.ready = { x: rand(110, game.round > 1 ? 420 : 360), y: 454 - rand(0, 60) }
}

export const cleared = ({ roundScore, goal }: Game) => roundScore >= goal

/** Shots from left of this line count as long; it moves with the hoop. */
export const longLine = ({ hoop }: Game) => hoop.x - 400

/** What a basket counts is multiplied once the streak is long enough. */
const multiplier = (streak: number) => (streak >= 5 ? 3 : streak >= 3 ? 2 : 1)

/** The hoop starts to swing sideways in round 2, and up and down in round 3. */
function hoopAt(round: number, t: number): Point {
  if (round === 1) return { ...REST }
  const rate = 0.7 + 0.12 * round
  const side = Math.min(130, 40 + 30 * (round - 2))
  return {
    x: REST.x - 20 + 0.8 * side * Math.sin(rate * t),
    y: REST.y + Math.min(70, 25 * (round - 2)) * Math.sin(1.3 * rate * t + 1),
  }
}

/** The ball flies along the flick, the faster the longer that is. */
export function velFromDrag({ x0, y0, x, y }: Drag): Speed {
  const length = Math.hypot(x - x0, y - y0)
  const speed = length < 1 ? 0 : Math.min(MAX_FLICK, 6.2 * length) / length
  return { vx: speed * (x - x0), vy: speed * (y - y0) }
}

export function keyVel({ aim }: Game): Speed {
  const speed = 500 + 850 * aim.p
  return { vx: speed * Math.cos(aim.a), vy: speed * Math.sin(aim.a) }
}

/** Turns the keyboard's aim for `dt` seconds; `flat` and `power` are -1, 0 or 1. */
export function turnAim({ aim }: Game, flat: number, power: number, dt: number) {
  aim.a = clamp(aim.a + AIM_TURN * flat * dt, -1.45, -0.2)
  aim.p = clamp(aim.p + POWER_TURN * power * dt, 0, 1)
}

export function flick(game: Game, drag: Drag): Event[] {
  const speed = velFromDrag(drag)
  return Math.hypot(speed.vx, speed.vy) > MIN_FLICK ? shoot(game, speed) : []
}

export function shoot(game: Game, { vx, vy }: Speed): Event[] {
  const { ready } = game
  if (!ready || game.pause > 0) return []
  game.balls.push({
    ...ready,
    vx,
    vy,
    spin: vx / 100,
    rot: 0,
    life: BALL_LIFE,
    fromX: ready.x,
    scored: false,
    touched: false,
    above: false,
  })
  game.ready = undefined
  game.readyT = RELOAD
  game.shots++
  return [{ kind: 'shot' }]
}

export function step(game: Game, dt: number, chance: Chance): Event[] {
  if (game.over) return []
  const events: Event[] = []
  game.t += dt
  if (game.pause > 0) {
    game.pause -= dt
    if (game.pause <= 0) {
      game.over = !cleared(game)
      if (game.over) return [{ kind: 'over', text: summary(game) }]
      game.round++
      setRound(game, chance)
      events.push({ kind: 'round' })
    }
  } else {
    game.timeLeft = Math.max(0, game.timeLeft - dt)
    if (!game.timeLeft) {
      game.pause = PAUSE
      events.push({ kind: 'buzzer', bonus: cleared(game) ? 50 * game.round : 0 })
    }
  }
  game.hoop = hoopAt(game.round, game.t)
  if (!game.ready && game.pause <= 0) {
    game.readyT -= dt
    if (game.readyT <= 0) newBall(game, chance)
  }
  for (let i = game.balls.length - 1; i >= 0; i--) {
    const ball = game.balls[i]
    for (let n = 0; n < 3; n++) fly(game, ball, dt / 3, events)
    ball.life -= dt
    if (ball.x >= -60 && ball.x <= 860 && ball.life > 0) continue
    game.balls.splice(i, 1)
    if (ball.scored) continue
    events.push({ kind: 'missed', streak: game.streak })
    game.streak = 0
  }
  return events
}

function fly(game: Game, ball: Ball, dt: number, events: Event[]) {
  const { hoop } = game
  const before = ball.y
  drop(ball, G, dt)
  ball.x += ball.vx * dt
  ball.rot += 10 * ball.spin * dt

  const at = { x: ball.x, y: ball.y }
  for (const x of [hoop.x - RIM, hoop.x + RIM]) {
    if (collide(ball, { x, y: hoop.y }, R + RIM_R, 0.55) === undefined) continue
    if (!ball.touched) events.push({ kind: 'rim', at })
    ball.touched = true
    break
  }
  const face = hoop.x + 48
  const beside = ball.y > hoop.y - 110 && ball.y < hoop.y + 20
  if (beside && ball.x + R > face && ball.x < face + 8 && ball.vx > 0) {
    ball.x = face - R
    ball.vx *= -0.6
    ball.touched = true
    events.push({ kind: 'board', at })
  }
  if (ball.y + R > FLOOR) {
    ball.y = FLOOR - R
    if (ball.vy > 0) {
      if (ball.vy > 200) events.push({ kind: 'bounce', at: { x: ball.x, y: FLOOR } })
      ball.vy *= -0.62
      ball.vx *= 0.85
    }
  }

  if (ball.y < hoop.y - 2) ball.above = true
  const through = ball.vy > 0 && before < hoop.y && ball.y >= hoop.y && Math.abs(ball.x - hoop.x) < 30
  if (through && ball.above && !ball.scored) events.push(scored(game, ball))
}

function scored(game: Game, ball: Ball): Event {
  ball.scored = true
  game.made++
  game.streak++
  const long = ball.fromX < longLine(game)
  const swish = !ball.touched
  const times = multiplier(game.streak)
  const points = times * ((long ? 15 : 10) + (swish ? 5 : 0))
  game.roundScore += points
  return { kind: 'basket', points, times, long, swish }
}

const summary = ({ roundScore, goal, round, made, shots }: Game) =>
  `Buzzer! ${roundScore}/${goal} in round ${round} — ${made} of ${shots} shots made.`
