import type { Env } from '../../contract'
import { apart, type Point } from '../../kit/basics/geometry'
import { clamp, wrap } from '../../kit/basics/number'
import { follow, type Trail } from '../../kit/paint/light'
import type { PowerUps } from '../../kit/play/capsule'
import { closing } from '../../kit/play/pace'
import { RIVALS, type Rival } from './rivals'

export const W = 800
export const H = 600
/** The rails above and below the table. */
export const TOP = 50
export const BOT = H - 20
export const MIDDLE = (TOP + BOT) / 2

/** The paddles' width and height, and their left edges. */
export const PW = 14
const PH = 96
export const PX = 34
export const AX = W - 34 - PW
/** How many times its height a paddle grows to, and for how many seconds. */
const GROWN = 1.45
const GROW_TIME = 10
/** The player's paddle by keys, in pixels a second. */
const KEY_SPEED = 640
/** A paddle faster than this, in pixels a second, smashes the ball. */
const SMASH = 500

export const BALL_R = 8
const ORB_R = 16
const SERVE_SPEED = 360
const TOP_SPEED = 1050
/** The share of its speed with which the ball crosses the table at least: it never goes only up and down. */
const FLATNESS = 0.45
/** What is left of a spin after a second. */
const SPIN_KEPT = 0.25
/** The ball moves at most so many pixels between two tests for a hit. */
const SUB_STEP = 6

/** Points that win a match. */
export const WIN = 5

/** Seconds that the rival is introduced, takes to serve, and that a point is shown. */
const INTRO_TIME = 1.8
const SERVE_TIME = 1
const POINT_TIME = 1.2

export type OrbType = 'G' | 'B'
export const ORBS: PowerUps<OrbType> = {
  G: { col: '#7dff8a', label: 'GROW' },
  B: { col: '#ff7a1a', label: 'BLAZE' },
}

export type Side = 'you' | 'ai'
/** `y` is the middle; `grow` the seconds of growth left; speeds in pixels a second. */
export type Paddle = { y: number; vy: number; h: number; score: number; grow: number }
/** `spin` bends the way of the ball: pixels a second, squared. */
export type Ball = Point & { vx: number; vy: number; spin: number; rot: number; trail: Trail }
/** `t`: seconds left; `born` rises from 0 to 1. */
export type Orb = Point & { type: OrbType; t: number; born: number }

export type Game = {
  state: 'select' | 'intro' | 'serve' | 'play' | 'scored' | 'over'
  stateT: number
  time: number
  rival: number
  you: Paddle
  ai: Paddle
  ball: Ball
  orb?: Orb
  /** Seconds of play until the next orb. */
  orbT: number
  /** 1: the player serves, to the right; -1: the rival. */
  serveTo: 1 | -1
  /** Paddle contacts since the serve, and the most in this round. */
  rally: number
  bestRally: number
  lastHitter?: Side
  lastWinner: Side
  blaze: boolean
  /** How far from the ball's true way the rival waits for it, in pixels: by mistake and on purpose. */
  aiErr: number
  aiAim: number
  /** What happened since the caller last emptied the list. */
  events: Event[]
}

export type Event =
  | { kind: 'match' }
  | { kind: 'served' }
  | { kind: 'rail'; at: Point }
  | { kind: 'hit'; side: Side; at: Point; speed: number; smash: boolean; spin: number; rally: number }
  | { kind: 'orb'; side: Side; orb: Orb }
  | { kind: 'point'; side: Side; at: Point; points: number }
  | { kind: 'won'; rival: number; bonus: number; shutout: boolean }
  | { kind: 'lost' }

/** What the player asks of the paddle: a direction, or without one a height to follow. */
export type Hand = { dir: number; y?: number }
type Rand = Env['rand']

const newPaddle = (): Paddle => ({ y: MIDDLE, vy: 0, h: PH, score: 0, grow: 0 })
export const rivalOf = (game: Game): Rival => RIVALS[game.rival]

export function newGame(): Game {
  return {
    state: 'select',
    stateT: 0,
    time: 0,
    rival: 0,
    you: newPaddle(),
    ai: newPaddle(),
    ball: { x: W / 2, y: MIDDLE, vx: 0, vy: 0, spin: 0, rot: 0, trail: [] },
    orbT: 6,
    serveTo: 1,
    rally: 0,
    bestRally: 0,
    lastWinner: 'you',
    blaze: false,
    aiErr: 0,
    aiAim: 0,
    events: [],
  }
}

function enter(game: Game, state: Game['state']) {
  game.state = state
  game.stateT = 0
}

export function startMatch(game: Game, rival: number, rand: Rand) {
  Object.assign(game, { rival, you: newPaddle(), ai: newPaddle(), orb: undefined, orbT: 6, serveTo: 1 })
  newBall(game, rand)
  enter(game, 'intro')
  game.events.push({ kind: 'match' })
}

function newBall(game: Game, rand: Rand) {
  game.ball = { x: W / 2, y: rand(TOP + 80, BOT - 80), vx: 0, vy: 0, spin: 0, rot: 0, trail: [] }
  game.blaze = false
  game.lastHitter = undefined
}

/** Is it the player who puts the ball in play? */
export const playerServes = ({ state, serveTo }: Game) => state === 'serve' && serveTo === 1

export function serve(game: Game, rand: Rand) {
  const speed = game.serveTo === 1 ? SERVE_SPEED : rivalOf(game).serve
  const angle = rand(-0.45, 0.45)
  game.ball.vx = Math.cos(angle) * speed * game.serveTo
  game.ball.vy = Math.sin(angle) * speed
  game.rally = 0
  enter(game, 'play')
  game.events.push({ kind: 'served' })
  planAI(game, rand)
}

// The rival

/** The heat of the match, from 0 to 1: the rival gets faster and errs less. */
export const diff = ({ you, ai, rally }: Game) => Math.min(1, 0.12 * you.score + 0.04 * ai.score + 0.015 * rally)

/** The height at which the ball will reach x, bounces off the rails included; the middle when it moves away. */
export function predictY({ x, y, vx, vy, spin }: Ball, targetX: number): number {
  const t = vx ? (targetX - x) / vx : -1
  if (t < 0) return MIDDLE
  const lo = TOP + BALL_R
  const span = BOT - BALL_R - lo
  const drift = spin * 0.72 * (1 - SPIN_KEPT ** t)
  const way = y + vy * t + drift - lo
  const folded = wrap(way, 2 * span)
  return lo + (folded > span ? 2 * span - folded : folded)
}

/** One error for each approach of the ball: larger for fast and spinning balls, smaller with the heat. */
function planAI(game: Game, rand: Rand) {
  const { ball, ai } = game
  const { err, aim } = rivalOf(game)
  const heat = diff(game)
  const speed = Math.hypot(ball.vx, ball.vy)
  const scale = err * (1 - 0.6 * heat) + 8 + Math.max(0, speed - 500) * 0.12 + Math.abs(ball.spin) * 0.05
  game.aiErr = rand(-1, 1) * scale
  game.aiAim = rand(-0.75, 0.75) * (ai.h / 2) * aim * (0.4 + 0.6 * heat)
}

function moveRival(game: Game, dt: number) {
  const { ai, ball, state } = game
  const { base, gain } = rivalOf(game)
  const comes = state === 'play' && ball.vx > 0
  const target = comes ? predictY(ball, AX) + game.aiErr + game.aiAim : state === 'serve' ? ball.y : MIDDLE
  const reach = (base + diff(game) * gain) * dt
  const from = ai.y
  ai.y = inside(ai, ai.y + clamp(target - ai.y, -reach, reach))
  ai.vy = (ai.y - from) / Math.max(dt, 0.001)
}

// Each step

const inside = ({ h }: Paddle, y: number) => clamp(y, TOP + h / 2, BOT - h / 2)

export function step(game: Game, dt: number, hand: Hand, rand: Rand) {
  game.time += dt
  game.stateT += dt
  if (game.state === 'select' || game.state === 'over') return
  for (const paddle of [game.you, game.ai]) {
    paddle.grow = Math.max(0, paddle.grow - dt)
    paddle.h += (PH * (paddle.grow > 0 ? GROWN : 1) - paddle.h) * closing(8, dt)
  }
  if (game.state === 'intro') {
    if (game.stateT >= INTRO_TIME) enter(game, 'serve')
    return
  }
  movePlayer(game.you, dt, hand)
  moveRival(game, dt)
  if (game.state === 'serve' && game.serveTo === -1 && game.stateT > SERVE_TIME) serve(game, rand)
  else if (game.state === 'scored' && game.stateT > POINT_TIME) afterPoint(game, rand)
  else if (game.state === 'play') {
    stepOrb(game, dt, rand)
    const { ball } = game
    const steps = Math.ceil((Math.hypot(ball.vx, ball.vy) * dt) / SUB_STEP)
    for (let i = 0; i < steps && game.state === 'play'; i++) subStep(game, dt / steps, rand)
    follow(ball.trail, ball, game.time, 16 / 60)
  }
}

function movePlayer(you: Paddle, dt: number, { dir, y }: Hand) {
  const from = you.y
  if (dir) you.y += dir * KEY_SPEED * dt
  else if (y !== undefined) you.y += (y - you.y) * closing(22, dt)
  you.y = inside(you, you.y)
  you.vy += ((you.y - from) / Math.max(dt, 0.001) - you.vy) * closing(30, dt)
}

function subStep(game: Game, dt: number, rand: Rand) {
  const { ball, you, ai, orb } = game
  ball.vy += ball.spin * dt
  ball.spin *= SPIN_KEPT ** dt
  ball.x += ball.vx * dt
  ball.y += ball.vy * dt
  ball.rot += ball.spin * dt * 0.05 + ball.vx * dt * 0.01

  const y = clamp(ball.y, TOP + BALL_R, BOT - BALL_R)
  if (y !== ball.y) {
    ball.vy = Math.abs(ball.vy) * Math.sign(y - ball.y)
    ball.y = y
    ball.spin *= -0.5
    game.events.push({ kind: 'rail', at: { x: ball.x, y } })
  }
  let speed = Math.hypot(ball.vx, ball.vy)
  if (speed > TOP_SPEED) {
    ball.vx *= TOP_SPEED / speed
    ball.vy *= TOP_SPEED / speed
    speed = TOP_SPEED
  }
  if (Math.abs(ball.vx) < FLATNESS * speed) {
    ball.vx = FLATNESS * speed * (ball.vx < 0 ? -1 : 1)
    ball.vy = Math.sqrt(1 - FLATNESS ** 2) * speed * (ball.vy < 0 ? -1 : 1)
  }

  const meets = (paddle: Paddle) => Math.abs(ball.y - paddle.y) <= paddle.h / 2 + BALL_R
  const left = ball.x - BALL_R
  const right = ball.x + BALL_R
  if (ball.vx < 0 && left <= PX + PW && left > PX - 10 && meets(you)) paddleHit(game, 'you', rand)
  if (ball.vx > 0 && right >= AX && right < AX + PW + 10 && meets(ai)) paddleHit(game, 'ai', rand)
  if (orb && game.lastHitter && apart(ball, orb) < BALL_R + ORB_R) {
    takeOrb(game, orb, game.lastHitter, rand)
  }
  if (ball.x < -20) point(game, 'ai')
  else if (ball.x > W + 20) point(game, 'you')
}

function paddleHit(game: Game, side: Side, rand: Rand) {
  const { ball } = game
  const paddle = game[side]
  const mine = side === 'you'
  const off = clamp((ball.y - paddle.y) / (paddle.h / 2), -1, 1)
  const smash = mine && Math.abs(paddle.vy) > SMASH
  const speed = Math.min(1000, Math.hypot(ball.vx, ball.vy) * (smash ? 1.1 : 1.05) + 8)
  ball.vx = Math.cos(0.95 * off) * speed * (mine ? 1 : -1)
  ball.vy = Math.sin(0.95 * off) * speed + 0.2 * paddle.vy
  ball.spin = mine ? clamp(0.6 * paddle.vy, -450, 450) : rand(-1, 1) * 420 * rivalOf(game).spin
  ball.x = mine ? PX + PW + BALL_R : AX - BALL_R
  game.rally++
  game.bestRally = Math.max(game.bestRally, game.rally)
  game.lastHitter = side
  game.blaze = false
  const at = { x: ball.x, y: ball.y }
  game.events.push({ kind: 'hit', side, at, speed, smash, spin: ball.spin, rally: game.rally })
  if (mine) planAI(game, rand)
}

function point(game: Game, side: Side) {
  const { ball, rally, blaze } = game
  game[side].score++
  game.lastWinner = side
  game.serveTo = side === 'you' ? -1 : 1
  game.orb = undefined
  enter(game, 'scored')
  game.events.push({ kind: 'point', side, at: { x: ball.x, y: ball.y }, points: 100 + 10 * rally + (blaze ? 100 : 0) })
}

function afterPoint(game: Game, rand: Rand) {
  const { you, ai, rival } = game
  if (you.score >= WIN) {
    const shutout = ai.score === 0
    game.events.push({ kind: 'won', rival, bonus: 500 * (rival + 1) + (shutout ? 1000 : 0), shutout })
    if (rival + 1 < RIVALS.length) startMatch(game, rival + 1, rand)
    else enter(game, 'over')
  } else if (ai.score >= WIN) {
    enter(game, 'over')
    game.events.push({ kind: 'lost' })
  } else {
    newBall(game, rand)
    enter(game, 'serve')
  }
}

// Orbs

function stepOrb(game: Game, dt: number, rand: Rand) {
  const { orb } = game
  if (!orb) {
    if (game.rally >= 2 && (game.orbT -= dt) <= 0) game.orb = newOrb(rand)
    return
  }
  orb.born = Math.min(1, orb.born + 3 * dt)
  orb.y += Math.sin(2 * game.time) * 20 * dt
  orb.t -= dt
  if (orb.t > 0) return
  game.orb = undefined
  game.orbT = rand(5, 9)
}

function newOrb(rand: Rand): Orb {
  const place = { x: W / 2 + rand(-120, 120), y: rand(TOP + 60, BOT - 60) }
  return { ...place, type: rand(0, 1) < 0.55 ? 'G' : 'B', t: 7, born: 0 }
}

function takeOrb(game: Game, orb: Orb, side: Side, rand: Rand) {
  const { ball } = game
  game.orb = undefined
  game.orbT = rand(7, 11)
  if (orb.type === 'G') game[side].grow = GROW_TIME
  else {
    game.blaze = true
    ball.vx *= 1.25
    ball.vy *= 1.25
    if (ball.vx > 0) planAI(game, rand)
  }
  game.events.push({ kind: 'orb', side, orb })
}
