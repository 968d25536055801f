import type { Env } from '../../contract'
import type { Point } from '../../kit/basics/geometry'
import { clamp } from '../../kit/basics/number'
import { bounce } from '../../kit/play/contact'
import { drop } from '../../kit/play/pace'
import { LEVELS, type Rival } from './rivals'

export const W = 800
export const H = 600
/** Where the feet stand; the net's middle, width and top. */
export const GROUND = 520
export const NET_X = 400
export const NET_W = 10
export const NET_TOP = 380
/** The ball's radius, a blob's, and how far above its feet the middle of a blob is. */
export const BR = 15
const BODY = 38
const BELLY = 26

const GRAV_BLOB = 1700
export const GRAV_BALL = 640
/** Pixels a second. */
const RUN = 330
const JUMP = 640
const SLOWEST = 430
const FASTEST = 950
/** How high the server finds the ball. */
const SERVE_Y = 230

const WIN = 15
const TOUCHES = 3
/** Seconds from one touch that counts to the next, that the serve hangs, that a point and the match's end show. */
const TOUCH_GAP = 0.18
const HANG = 1.1
const PAUSE = 1.4
const END = 1.6

/** 0: the player, on the left; 1: the rival. */
export type Side = 0 | 1

export type Blob = Point & {
  vx: number
  vy: number
  side: Side
  /** Seconds until a touch counts again. */
  cd: number
  /** Above 0 flattened, below 0 stretched: for the eye only. */
  squash: number
}

export type Ball = Point & { vx: number; vy: number; spin: number; rot: number }

export type Game = {
  mode: 'menu' | 'play' | 'end' | 'over'
  /** Index of the rival. */
  lv: number
  t: number
  pl: Blob
  ai: Blob
  /** Where the rival runs, the seconds to its next look, and how far it misreads this rally. */
  tx: number
  think: number
  errX: number
  ball: Ball
  score: [number, number]
  server: Side
  /** Seconds until the next rally, once the point is decided. */
  pause: number
  /** Seconds that the served ball still hangs in the air. */
  serveHang: number
  /** Touches in this rally; who touched last since the ball crossed the net, and how often in a row. */
  rally: number
  touchSide: Side | -1
  touches: number
  endT: number
  /** What happened since the caller last emptied the list. */
  events: Event[]
  rand: Env['rand']
}

export type Event =
  | { kind: 'jump'; side: Side }
  | { kind: 'landed'; at: Point }
  | { kind: 'bounced' }
  | { kind: 'touch'; side: Side; at: Point; spike: boolean }
  | { kind: 'sand'; at: Point }
  | { kind: 'point'; winner: Side; why: string; points: number }
  | { kind: 'decided'; won: boolean; bonus: number }
  | { kind: 'over'; won: boolean }

/** Where a blob starts a rally, and how far it may go. */
const HOME = [200, 600] as const
const RANGE = [
  [BODY, NET_X - NET_W / 2 - BODY],
  [NET_X + NET_W / 2 + BODY, W - BODY],
] as const

const newBlob = (side: Side): Blob => ({ x: HOME[side], y: GROUND, vx: 0, vy: 0, side, cd: 0, squash: 0 })

export const rivalOf = ({ lv }: Game): Rival => LEVELS[lv]

export function newGame(rand: Env['rand']): Game {
  return {
    mode: 'menu',
    lv: 0,
    t: 0,
    pl: newBlob(0),
    ai: newBlob(1),
    tx: HOME[1],
    think: 0,
    errX: 0,
    ball: { x: HOME[0], y: SERVE_Y, vx: 0, vy: 0, spin: 0, rot: 0 },
    score: [0, 0],
    server: 0,
    pause: 0,
    serveHang: 0,
    rally: 0,
    touchSide: -1,
    touches: 0,
    endT: 0,
    events: [],
    rand,
  }
}

export function startMatch(game: Game, lv: number) {
  Object.assign(game, { mode: 'play', lv, score: [0, 0], server: 0 })
  newRally(game)
}

function newRally(game: Game) {
  const { err } = rivalOf(game)
  game.pl = newBlob(0)
  game.ai = newBlob(1)
  game.ball = { x: HOME[game.server], y: SERVE_Y, vx: 0, vy: 0, spin: 0, rot: 0 }
  game.touchSide = -1
  game.touches = game.rally = game.pause = game.think = 0
  game.serveHang = HANG
  game.errX = game.rand(-err, err)
}

// The blobs

export function jump(game: Game, blob: Blob) {
  if (blob.y < GROUND - 0.5) return
  blob.vy = -JUMP
  blob.squash = -0.25
  game.events.push({ kind: 'jump', side: blob.side })
}

function moveBlob(game: Game, blob: Blob, vx: number, dt: number) {
  const [least, most] = RANGE[blob.side]
  blob.vx = vx
  blob.x = clamp(blob.x + vx * dt, least, most)
  drop(blob, GRAV_BLOB, dt)
  if (blob.y >= GROUND) {
    if (blob.vy > 300) {
      blob.squash = 0.25
      game.events.push({ kind: 'landed', at: { x: blob.x, y: GROUND } })
    }
    blob.y = GROUND
    blob.vy = 0
  }
  blob.squash *= 0.002 ** dt
  blob.cd -= dt
}

// The ball

function collideNet(game: Game) {
  const { ball } = game
  const x = clamp(ball.x, NET_X - NET_W / 2, NET_X + NET_W / 2)
  const y = clamp(ball.y, NET_TOP, GROUND)
  const d = Math.hypot(ball.x - x, ball.y - y)
  if (d >= BR) return
  // A ball whose middle is in the net leaves it on its own side.
  const nx = d ? (ball.x - x) / d : ball.x < NET_X ? -1 : 1
  const ny = d ? (ball.y - y) / d : 0
  ball.x = x + nx * (BR + 0.5)
  ball.y = y + ny * (BR + 0.5)
  if (bounce(ball, nx, ny, 0.7) > 0) game.events.push({ kind: 'bounced' })
}

function hitBlob(game: Game, blob: Blob) {
  const { ball, rand } = game
  const dx = ball.x - blob.x
  const dy = ball.y - (blob.y - BELLY)
  const d = Math.hypot(dx, dy)
  if (d >= BODY + BR || d < 0.001) return
  const nx = dx / d
  const ny = dy / d
  ball.x = blob.x + nx * (BODY + BR + 0.5)
  ball.y = blob.y - BELLY + ny * (BODY + BR + 0.5)
  ball.vx -= blob.vx
  ball.vy -= blob.vy
  bounce(ball, nx, ny, 0.85)
  ball.vx += 0.55 * blob.vx
  ball.vy += 0.6 * Math.min(0, blob.vy)
  // A ball that meets the top or the side of a blob always pops up.
  if (ball.vy > -260 && ny < 0.2) ball.vy = -260 - rand(0, 60)
  const speed = Math.hypot(ball.vx, ball.vy)
  const scale = clamp(speed, SLOWEST, FASTEST) / speed
  ball.vx *= scale
  ball.vy *= scale
  ball.spin = 0.01 * blob.vx + 6 * nx
  game.serveHang = 0
  if (blob.cd <= 0) touch(game, blob)
}

function touch(game: Game, blob: Blob) {
  const { ball } = game
  blob.cd = TOUCH_GAP
  blob.squash = Math.max(blob.squash, 0.12)
  game.rally++
  game.touches = game.touchSide === blob.side ? game.touches + 1 : 1
  game.touchSide = blob.side
  const spike = GROUND - blob.y > 60 && ball.vy > -100
  game.events.push({ kind: 'touch', side: blob.side, at: { x: ball.x, y: ball.y }, spike })
  if (game.touches > TOUCHES) point(game, blob.side ? 0 : 1, '4 touches')
}

function point(game: Game, winner: Side, why = '') {
  if (game.pause > 0) return
  const { score, rally } = game
  game.pause = PAUSE
  game.server = winner
  score[winner]++
  game.rally = 0
  game.events.push({ kind: 'point', winner, why, points: winner === 0 ? 100 + 5 * Math.min(rally, 20) : 0 })
  const lead = score[0] - score[1]
  if (Math.max(...score) < WIN || Math.abs(lead) < 2) return
  game.mode = 'end'
  game.endT = END
  game.events.push({ kind: 'decided', won: lead > 0, bonus: lead > 0 ? 1000 * (game.lv + 1) + 50 * lead : 0 })
}

function stepBall(game: Game, h: number) {
  const { ball, pl, ai } = game
  const wasLeft = ball.x < NET_X
  ball.x += ball.vx * h
  drop(ball, GRAV_BALL, h)
  const x = clamp(ball.x, BR, W - BR)
  if (x !== ball.x) {
    ball.vx = 0.9 * Math.abs(ball.vx) * Math.sign(x - ball.x)
    ball.x = x
    game.events.push({ kind: 'bounced' })
  }
  collideNet(game)
  hitBlob(game, pl)
  hitBlob(game, ai)
  const isLeft = ball.x < NET_X
  if (isLeft !== wasLeft) {
    game.touches = 0
    game.touchSide = -1
  }
  if (ball.y + BR < GROUND) return
  ball.y = GROUND - BR
  game.events.push({ kind: 'sand', at: { x: ball.x, y: GROUND } })
  point(game, isLeft ? 1 : 0)
}

/** Steps of at most a sixtieth of a second. For each side the way it runs: -1, 0 or 1. */
export function step(game: Game, dt: number, dirs: readonly [number, number]) {
  const { mode, ball, pl, ai } = game
  game.t += dt
  if (mode === 'end' && (game.endT -= dt) <= 0) {
    game.mode = 'over'
    game.events.push({ kind: 'over', won: game.score[0] > game.score[1] })
  }
  if (mode !== 'play') return
  moveBlob(game, pl, dirs[0] * RUN, dt)
  moveBlob(game, ai, dirs[1] * RUN * rivalOf(game).speed, dt)
  if (game.pause > 0) {
    game.pause -= dt
    ball.x += ball.vx * dt
    ball.vx *= 0.1 ** dt
    ball.rot += (ball.vx * dt) / BR
    if (game.pause <= 0) newRally(game)
    return
  }
  if (game.serveHang > 0) {
    game.serveHang -= dt
    ball.y = SERVE_Y + 4 * Math.sin(3 * game.t)
    hitBlob(game, pl)
    hitBlob(game, ai)
    return
  }
  for (let i = 0; i < 3 && game.pause <= 0; i++) stepBall(game, dt / 3)
  ball.rot += (ball.spin + ball.vx / 60) * dt
}
