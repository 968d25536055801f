/**
 * The court in metres, and how a ball flies over it. x runs across, y from the player's baseline to the computer's,
 * h upwards.
 */
import { clamp } from '../../../kit/basics/number'
import type { Side } from './score'

export const LENGTH = 23.77
export const NET = LENGTH / 2
/** Half the width of the singles court; of the doubles court, which is only painted. */
export const HALF_WIDTH = 4.115
export const HALF_DOUBLES = 5.485
/** From the net to the service line. */
export const SERVICE_LINE = 6.4
/** The height of the net. */
export const NETH = 0.914
/** Half the width of the net, from post to post. */
export const POST = HALF_DOUBLES + 0.9

const G = 9.8
/** The share of its speed upwards that a ball keeps at a bounce. */
const BH = 0.66
/** The same of its speed along the ground. */
const BV = 0.7

export type Spot = { x: number; y: number }
export type Ball = Spot & {
  h: number
  vx: number
  vy: number
  vh: number
  /** Who struck it last; -1 before the serve. */
  last: Side | -1
  /** It flies from a serve. */
  serve: boolean
  /** Since the last stroke. */
  bounces: number
  /** In play: a dead ball is not judged any more. */
  live: boolean
}
/** How high a ball is held before the serve. */
export const REST = 1

export const heldBall = (x: number, y: number): Ball => ({
  x,
  y,
  h: REST,
  vx: 0,
  vy: 0,
  vh: 0,
  last: -1,
  serve: true,
  bounces: 0,
  live: false,
})

export type Box = { x0: number; x1: number; y0: number; y1: number }

/** Free flight, exact at any length of step. */
export function fly(ball: Ball, dt: number) {
  ball.x += ball.vx * dt
  ball.y += ball.vy * dt
  ball.h += (ball.vh - (G * dt) / 2) * dt
  ball.vh -= G * dt
}

/** Bounces a ball that has come down, at the very spot. Gives false while it is in the air. */
export function land(ball: Ball): boolean {
  if (ball.h > 0 || ball.vh >= 0) return false
  const late = ball.h / ball.vh
  ball.x -= ball.vx * late
  ball.y -= ball.vy * late
  ball.h = 0
  ball.vh *= -BH
  ball.vx *= BV
  ball.vy *= BV
  return true
}

/** Where a ball in the air comes down. */
export function landing({ x, y, h, vx, vy, vh }: Ball): Spot {
  const t = (vh + Math.sqrt(vh * vh + 2 * G * Math.max(0, h))) / G
  return { x: x + vx * t, y: y + vy * t }
}

/** Sends the ball to a spot on the ground within `tf` seconds, or as much later as it needs to clear the net. */
export function shoot(ball: Ball, tx: number, ty: number, tf: number) {
  for (let i = 0; i < 25; i++, tf += 0.05) {
    ball.vx = (tx - ball.x) / tf
    ball.vy = (ty - ball.y) / tf
    ball.vh = (G * tf) / 2 - ball.h / tf
    const tn = (NET - ball.y) / ball.vy
    const crosses = tn > 0 && tn < tf
    if (!crosses || ball.h + (ball.vh - (G * tn) / 2) * tn > NETH + 0.3) break
  }
  ball.live = true
  ball.bounces = 0
}

/** The service box diagonally across from the server. */
export function serveBox(server: Side, deuce: boolean): Box {
  const left = deuce === (server === 0)
  const y0 = server === 0 ? NET : NET - SERVICE_LINE
  return { x0: left ? -HALF_WIDTH : 0, x1: left ? 0 : HALF_WIDTH, y0, y1: y0 + SERVICE_LINE }
}

/** The singles court; `y0` has the margin that `within` adds at the other edges. */
export const COURT: Box = { x0: -HALF_WIDTH, x1: HALF_WIDTH, y0: -0.05, y1: LENGTH }

/** Is the spot inside, or up to five centimetres beyond the lines? The edge at `y0` has no such margin. */
export const within = ({ x, y }: Spot, { x0, x1, y0, y1 }: Box) =>
  clamp(x, x0 - 0.05, x1 + 0.05) === x && clamp(y, y0, y1 + 0.05) === y
