import type { Env } from '../../contract'
import type { Point, Rect } from '../../kit/basics/geometry'
import { clamp } from '../../kit/basics/number'
import { follow, type Trail } from '../../kit/paint/light'
import { type Capsule, fall, type PowerUps } from '../../kit/play/capsule'
import { closing } from '../../kit/play/pace'
import { LEVELS } from './levels'

export const W = 800
export const H = 600
/** Height of the band with lives and power-ups: the ball's ceiling. */
export const TOP = 44

const COLS = 12
export const BW = 58
export const BH = 22
const GAP = 4
const BX = (W - COLS * (BW + GAP) + GAP) / 2
const BY = 80

/** The paddle's top edge, its height and its two widths. */
export const PY = 556
export const PH = 14
const NARROW = 110
const WIDE = 175
const PADDLE_SPEED = 760

export const GUARD_Y = H - 12
export const BALL_R = 7
const MAX_BALLS = 9
/** The ball never moves farther between two tests for a contact. */
const SUB_STEP = 4
/** The least share of its speed that a ball rises or falls with. */
const STEEPNESS = 0.28
/** Seconds without a paddle contact after which the balls swerve out of an endless loop. */
const STALL = 15
/** Seconds that a cleared wall is celebrated. */
const CLEAR_TIME = 1.8
/** Seconds that a hit brick shakes. */
export const HIT_TIME = 0.15

export type PowerUp = 'W' | 'M' | 'S' | 'L' | 'F' | 'G'
export const PU: PowerUps<PowerUp> = {
  W: { col: '#5dff8a', label: 'WIDE' },
  M: { col: '#b07bff', label: 'MULTI' },
  S: { col: '#5aa8ff', label: 'SLOW' },
  L: { col: '#ff4d6d', label: '+1 LIFE' },
  F: { col: '#ff7a1a', label: 'FIREBALL' },
  G: { col: '#ffe066', label: 'GUARD RAIL' },
}
/** Which power-up drops: the first whose number is above a draw from 0 to 1. */
const DROPS: [PowerUp, number][] = [
  ['W', 0.24],
  ['M', 0.46],
  ['S', 0.64],
  ['F', 0.8],
  ['G', 0.93],
  ['L', 1],
]

/**
 * `hp` is infinite for steel, `max` what it was at first; `pu` marks a power brick; `hit` counts down the seconds of a
 * shake.
 */
export type Brick = Rect & { hp: number; max: number; steel: boolean; pu: boolean; hit: number }
/** `stuck`: waits on the paddle. Speeds in pixels a second. */
export type Ball = Point & { vx: number; vy: number; stuck: boolean; trail: Trail; dead: boolean }

export type Game = {
  state: 'select' | 'play' | 'clear' | 'over'
  /** Seconds since the wall was cleared, and since the round began. */
  stateT: number
  time: number
  level: number
  lives: number
  bricks: Brick[]
  balls: Ball[]
  caps: Capsule<PowerUp>[]
  paddle: { x: number; w: number }
  /** Seconds left of the power-ups, and guard rails held. */
  wideT: number
  slowT: number
  fireT: number
  guard: number
  /** Bricks broken since the ball last touched the paddle, and the most on this wall. */
  combo: number
  bestCombo: number
  /** Pixels a second that broken bricks have added on this wall. */
  speedBoost: number
  /** Seconds since a ball last touched the paddle. */
  lastPaddleHit: number
  /** What happened since the caller last emptied the list. */
  events: Event[]
}

export type Event =
  | { kind: 'level' }
  | { kind: 'launched' | 'wall' | 'dented' }
  | { kind: 'paddle' | 'steel' | 'saved'; at: Point }
  | { kind: 'broken'; brick: Brick; points: number; combo: number; fire: boolean }
  | { kind: 'caught'; type: PowerUp }
  | { kind: 'lost' }
  | { kind: 'cleared'; bonus: number; livesBonus: number }
  | { kind: 'over' | 'won' }

/** What the player asks of the paddle: a direction, or without one a place to follow. */
export type Hand = { dir: number; x?: number }
type Rand = Env['rand']

export function newGame(): Game {
  const game: Game = {
    state: 'play',
    stateT: 0,
    time: 0,
    level: 0,
    lives: 3,
    bricks: [],
    balls: [],
    caps: [],
    paddle: { x: W / 2, w: NARROW },
    wideT: 0,
    slowT: 0,
    fireT: 0,
    guard: 0,
    combo: 0,
    bestCombo: 0,
    speedBoost: 0,
    lastPaddleHit: 0,
    events: [],
  }
  loadLevel(game, 0)
  return game
}

function tell({ events }: Game, event: Event) {
  events.push(event)
}

/** Starts a wall. Lives, rails, wide paddle and slow ball carry over. */
export function loadLevel(game: Game, i: number) {
  game.level = i
  game.caps = []
  game.combo = game.bestCombo = game.speedBoost = game.fireT = game.lastPaddleHit = 0
  game.bricks = LEVELS[i].rows.flatMap((row, r) =>
    [...row].flatMap((sign, c): Brick[] => {
      if (sign === '.') return []
      const max = sign === 'S' ? Infinity : sign === 'P' ? 1 : Number(sign)
      const place = { x: BX + c * (BW + GAP), y: BY + r * (BH + GAP), w: BW, h: BH }
      return [{ ...place, hp: max, max, steel: sign === 'S', pu: sign === 'P', hit: 0 }]
    }),
  )
  resetBall(game)
  game.state = 'play'
  tell(game, { kind: 'level' })
}

function resetBall(game: Game) {
  game.balls = [{ x: game.paddle.x, y: PY - 8, vx: 0, vy: 0, stuck: true, trail: [], dead: false }]
}

/** The speed that balls tend to, before slow motion. */
function baseSpeed({ level, speedBoost }: Game): number {
  return Math.min(700, 370 + 28 * level + speedBoost)
}

/** Sends a ball off at an angle from straight up. */
function aim(ball: Ball, angle: number, speed: number) {
  ball.vx = speed * Math.sin(angle)
  ball.vy = -speed * Math.cos(angle)
}

function turned({ vx, vy }: Ball, angle: number) {
  const cos = Math.cos(angle)
  const sin = Math.sin(angle)
  return { vx: vx * cos - vy * sin, vy: vx * sin + vy * cos }
}

export function launch(game: Game, rand: Rand) {
  if (game.state !== 'play') return
  for (const ball of game.balls.filter(ball => ball.stuck)) {
    ball.stuck = false
    aim(ball, rand(-0.35, 0.35), baseSpeed(game))
    tell(game, { kind: 'launched' })
  }
}

export function step(game: Game, dt: number, hand: Hand, rand: Rand) {
  game.time += dt
  if (game.state === 'clear') return celebrate(game, dt)
  if (game.state !== 'play') return
  game.wideT = Math.max(0, game.wideT - dt)
  game.slowT = Math.max(0, game.slowT - dt)
  game.fireT = Math.max(0, game.fireT - dt)
  movePaddle(game, dt, hand)
  for (const ball of game.balls) moveBall(game, ball, dt, rand)
  swerve(game, dt, rand)

  game.bricks = game.bricks.filter(brick => brick.hp > 0)
  for (const brick of game.bricks) brick.hit = Math.max(0, brick.hit - dt)
  game.balls = game.balls.filter(ball => !ball.dead)
  if (!game.balls.length) return loseBall(game)
  const { paddle } = game
  const catches = ({ x, y }: Point) => y > PY - 8 && y < PY + PH + 8 && Math.abs(x - paddle.x) < paddle.w / 2 + 16
  for (const { type } of fall(game.caps, 170 * dt, H + 20, catches)) applyPU(game, type)
  if (game.bricks.every(brick => brick.steel)) clearWall(game)
}

function movePaddle({ paddle, wideT }: Game, dt: number, { dir, x }: Hand) {
  paddle.w += ((wideT > 0 ? WIDE : NARROW) - paddle.w) * closing(10, dt)
  if (dir) paddle.x += dir * PADDLE_SPEED * dt
  else if (x !== undefined) paddle.x += (x - paddle.x) * closing(25, dt)
  paddle.x = clamp(paddle.x, paddle.w / 2, W - paddle.w / 2)
}

function moveBall(game: Game, ball: Ball, dt: number, rand: Rand) {
  if (ball.stuck) {
    ball.x = game.paddle.x
    ball.y = PY - 8
    return
  }
  const target = baseSpeed(game) * (game.slowT > 0 ? 0.62 : 1)
  const speed = Math.hypot(ball.vx, ball.vy) || 1
  const eased = speed + (target - speed) * closing(3, dt)
  ball.vx *= eased / speed
  ball.vy *= eased / speed
  if (Math.abs(ball.vy) < STEEPNESS * eased) {
    ball.vy = STEEPNESS * eased * (ball.vy > 0 ? 1 : -1)
    ball.vx = Math.sqrt(eased ** 2 - ball.vy ** 2) * (ball.vx < 0 ? -1 : 1)
  }
  const steps = Math.ceil((eased * dt) / SUB_STEP)
  for (let i = 0; i < steps && !ball.dead; i++) subStep(game, ball, dt / steps, rand)
  follow(ball.trail, ball, game.time, 1 / 6)
}

function subStep(game: Game, ball: Ball, dt: number, rand: Rand) {
  const { paddle } = game
  const old = { x: ball.x, y: ball.y }
  ball.x += ball.vx * dt
  ball.y += ball.vy * dt

  const x = clamp(ball.x, BALL_R, W - BALL_R)
  const y = Math.max(TOP + BALL_R, ball.y)
  if (x !== ball.x) ball.vx = Math.abs(ball.vx) * (x > ball.x ? 1 : -1)
  if (y !== ball.y) ball.vy = Math.abs(ball.vy)
  if (x !== ball.x || y !== ball.y) tell(game, { kind: 'wall' })
  ball.x = x
  ball.y = y

  const crosses = (line: number) => ball.vy > 0 && ball.y + BALL_R >= line && old.y + BALL_R <= line + 2
  if (crosses(PY) && Math.abs(ball.x - paddle.x) <= paddle.w / 2 + BALL_R) {
    const off = clamp((ball.x - paddle.x) / (paddle.w / 2), -1, 1)
    aim(ball, 1.05 * off + rand(-0.06, 0.06), Math.hypot(ball.vx, ball.vy))
    ball.y = PY - BALL_R
    game.combo = game.lastPaddleHit = 0
    tell(game, { kind: 'paddle', at: { x: ball.x, y: PY } })
  }
  touchBricks(game, ball, old, rand)
  if (game.guard > 0 && crosses(GUARD_Y)) {
    ball.vy = -ball.vy
    ball.y = GUARD_Y - BALL_R
    game.guard--
    tell(game, { kind: 'saved', at: { x: ball.x, y: GUARD_Y } })
  }
  ball.dead = ball.y > H + 20
}

/** A burning ball goes through whatever breaks; any other bounces off the first brick it touches. */
function touchBricks(game: Game, ball: Ball, old: Point, rand: Rand) {
  for (const brick of game.bricks) {
    if (brick.hp <= 0) continue
    const dx = ball.x - clamp(ball.x, brick.x, brick.x + brick.w)
    const dy = ball.y - clamp(ball.y, brick.y, brick.y + brick.h)
    if (dx * dx + dy * dy > BALL_R ** 2) continue
    if (game.fireT > 0 && !brick.steel) {
      hitBrick(game, brick, ball, rand)
      continue
    }
    const besides = old.x < brick.x || old.x > brick.x + brick.w
    const above = old.y < brick.y || old.y > brick.y + brick.h
    const nearsX = ball.vx * (old.x - brick.x - brick.w / 2) < 0
    const nearsY = ball.vy * (old.y - brick.y - brick.h / 2) < 0
    const corner = besides === above
    const flipX = corner ? (Math.abs(dx) > Math.abs(dy) ? nearsX : !nearsY) : besides
    // Already on its way out: turned round once more, the ball would be caught in the brick.
    if (!(flipX ? nearsX : nearsY)) continue
    if (flipX) ball.vx = -ball.vx
    else ball.vy = -ball.vy
    if (flipX || corner) ball.x = old.x
    if (!flipX || corner) ball.y = old.y
    return hitBrick(game, brick, ball, rand)
  }
}

function hitBrick(game: Game, brick: Brick, { x, y }: Ball, rand: Rand) {
  const fire = game.fireT > 0
  brick.hit = HIT_TIME
  if (brick.steel) return tell(game, { kind: 'steel', at: { x, y } })
  brick.hp = fire ? 0 : brick.hp - 1
  if (brick.hp > 0) return tell(game, { kind: 'dented' })
  game.combo++
  game.bestCombo = Math.max(game.bestCombo, game.combo)
  game.speedBoost = Math.min(160, game.speedBoost + 2)
  const points = (10 + 10 * brick.max) * multiplier(game.combo)
  tell(game, { kind: 'broken', brick, points, combo: game.combo, fire })
  if (!brick.pu && rand(0, 1) >= 0.12) return
  const draw = rand(0, 1)
  const [type] = DROPS.find(([, below]) => draw < below)!
  game.caps.push({ x: brick.x + brick.w / 2, y: brick.y + brick.h / 2, type })
}

/** What a combo multiplies the points of a brick with. */
export const multiplier = (combo: number) => Math.min(5, combo)

function swerve(game: Game, dt: number, rand: Rand) {
  game.lastPaddleHit += dt
  if (game.lastPaddleHit <= STALL) return
  game.lastPaddleHit = 0
  for (const ball of game.balls) {
    if (!ball.stuck) Object.assign(ball, turned(ball, rand(0.3, 0.6) * (rand(0, 1) < 0.5 ? -1 : 1)))
  }
}

export function applyPU(game: Game, type: PowerUp) {
  if (type === 'W') game.wideT = 14
  if (type === 'F') game.fireT = 8
  if (type === 'S') game.slowT = 10
  if (type === 'L') game.lives++
  if (type === 'G') game.guard = Math.min(3, game.guard + 1)
  const source = game.balls.find(ball => !ball.stuck)
  if (type === 'M' && source) {
    const twins = [-0.45, 0.45].map(angle => ({ ...source, ...turned(source, angle), trail: [] }))
    game.balls.push(...twins.slice(0, MAX_BALLS - game.balls.length))
  }
  tell(game, { kind: 'caught', type })
}

function loseBall(game: Game) {
  game.lives--
  game.wideT = game.slowT = game.fireT = game.combo = 0
  game.caps = []
  tell(game, { kind: 'lost' })
  if (game.lives > 0) return resetBall(game)
  game.state = 'over'
  tell(game, { kind: 'over' })
}

function clearWall(game: Game) {
  game.state = 'clear'
  game.stateT = 0
  const wall = game.level + 1
  tell(game, { kind: 'cleared', bonus: 500 * wall, livesBonus: 100 * game.lives * wall })
}

function celebrate(game: Game, dt: number) {
  game.stateT += dt
  if (game.stateT <= CLEAR_TIME) return
  if (game.level + 1 < LEVELS.length) return loadLevel(game, game.level + 1)
  game.state = 'over'
  tell(game, { kind: 'won' })
}
