import { drop } from '../../kit/play/pace'
import { BR, type Game, GRAV_BALL, GROUND, jump, NET_X, rivalOf, W } from './rules'

/** Where the ball comes down to the height of a head. Sees the walls, but neither the net nor the blobs. */
export function predict({ ball, serveHang }: Game): number {
  if (serveHang > 0) return ball.x
  const dt = 1 / 60
  let { x, vx } = ball
  const body = { y: ball.y, vy: ball.vy }
  for (let i = 0; i < 180 && !(body.vy > 0 && body.y >= GROUND - 70); i++) {
    x += vx * dt
    drop(body, GRAV_BALL, dt)
    if (x < BR) vx = Math.abs(vx)
    if (x > W - BR) vx = -Math.abs(vx)
  }
  return x
}

/** Lets the rival jump when it likes to, and gives the way it runs. */
export function updateAI(game: Game, dt: number): number {
  if (game.mode !== 'play') return 0
  const { ai, ball, rand, serveHang, touchSide, touches } = game
  const { react, jump: eager, spike } = rivalOf(game)
  game.think -= dt
  if (game.think <= 0) {
    game.think = react
    const px = predict(game)
    // A little behind the ball, so that it flies towards the net.
    const back = touchSide === 1 && touches >= 2 ? 6 : 16
    const off = serveHang > 0 ? 0 : 0.5 * game.errX
    game.tx = px > NET_X - 10 ? px + back + off : 610 + 0.1 * (ball.x - 200)
  }
  const beside = Math.abs(ball.x - ai.x)
  const above = ai.y - ball.y
  const mine = ball.x > NET_X
  const chance = (perSecond: number) => rand(0, 1) < perSecond * dt
  if (mine && beside < 70 && above > 90 && above < 230 && ball.vy > -80 && serveHang <= 0 && chance(14 * eager)) {
    jump(game, ai)
  }
  const atNet = mine && ball.x < 550 && beside < 80 && above > 150 && above < 260 && ball.vy > 0
  if (spike && atNet && chance(6 * spike)) jump(game, ai)

  const way = game.tx - ai.x
  return Math.abs(way) < 6 ? 0 : Math.sign(way)
}
