import type { Env } from '../../../contract'
import { type Ctx, disc, line, paste, ring } from '../../../kit/basics/draw'
import { lerp } from '../../../kit/basics/ease'
import type { Point } from '../../../kit/basics/geometry'
import type { Banner } from '../../../kit/play/banner'
import { helpStrip } from '../../../kit/play/hud'
import { closing } from '../../../kit/play/pace'
import { BALL_R, BOTTOM, cue, free, type Game, HEAD, LEFT, POCKETS, rayGuide, TOP } from '../rules'
import { drawBall, drawStick } from './balls'
import { drawHud, drawPower, drawSpin, drawTray } from './hud'
import { drawGlow, drawPocket, table } from './table'

/** Seconds of the stick's thrust and of a ball's fall. */
const STRIKE = 0.18
const SINK = 0.3
const GOLD = '#ffd34d'

export type Shot = { angle: number; power: number }

/** What only the screen knows; times in seconds. */
export type View = {
  t: number
  hintT: number
  banner: Banner
  /** Balls on their way into a pocket. */
  sinking: { n: number; rot: number; from: Point; to: Point; age: number }[]
  /** From 1 to 0, one for each pocket. */
  glows: number[]
  /** The power that the stick shows: it follows the aim. */
  power: number
  /** The last shot, and where the cue ball lay. */
  strike?: Shot & { at: Point; left: number }
}

export const makeView = (banner: Banner): View => ({
  t: 0,
  hintT: 6,
  banner,
  sinking: [],
  glows: POCKETS.map(() => 0),
  power: 0.5,
})

/** Thrusts the stick through the place where the cue ball lies now. */
export function strike(view: View, game: Game, shot: Shot) {
  const { x, y } = cue(game)
  view.strike = { ...shot, at: { x, y }, left: STRIKE }
  view.hintT = 0
}

export function advance(view: View, power: number, dt: number) {
  view.t += dt
  view.hintT -= dt
  view.banner.step(dt)
  view.power = lerp(view.power, power, closing(18, dt))
  view.glows = view.glows.map(glow => Math.max(0, glow - 1.5 * dt))
  for (const ball of view.sinking) ball.age += dt
  view.sinking = view.sinking.filter(({ age }) => age < SINK)
  if (view.strike) view.strike.left -= dt
}

/** `shot` is what a release or a key would play now; `idle` hides the guide: the pull is too short. */
export type Aim = { shot?: Shot; angle: number; idle: boolean; dragging: boolean }

export function draw(env: Env, game: Game, view: View, bestRack: number, aim: Aim) {
  const { ctx } = env
  const { state } = game
  const white = cue(game)
  paste(ctx, table(), 0, 0)
  for (const [i, pocket] of POCKETS.entries()) drawGlow(ctx, pocket, view.glows[i])
  for (const { n, rot, from, to, age } of view.sinking) {
    const way = age / SINK
    drawBall(ctx, { x: lerp(from.x, to.x, way), y: lerp(from.y, to.y, way) }, n, rot, 1 - 0.8 * way)
  }
  if (state === 'place') {
    ctx.fillStyle = 'rgba(255,255,255,0.1)'
    ctx.fillRect(LEFT, TOP, HEAD - LEFT, BOTTOM - TOP)
    for (const pocket of [POCKETS[0], POCKETS[3]]) drawPocket(ctx, pocket)
  }
  if (state === 'aim' && !aim.idle) drawGuide(ctx, game, aim.angle)

  for (const { n, x, y, rot, potted } of game.balls) {
    if (potted) continue
    if (n === game.bonusN) drawBonus(ctx, { x, y }, view.t)
    drawBall(ctx, { x, y }, n, rot)
  }
  if (state === 'place') drawPlace(ctx, white, free(game, white), view.t)
  if (state === 'aim' && aim.shot) drawStick(ctx, white, aim.shot.angle, 18 + 70 * view.power)
  if (state === 'roll' && view.strike && view.strike.left > 0) {
    const { at, angle, power, left } = view.strike
    const share = left / STRIKE
    drawStick(ctx, at, angle, lerp(4, 18 + 70 * power, share ** 2), share)
  }

  drawHud(env, game, bestRack, view.t)
  drawTray(ctx, game)
  if (state === 'aim' && aim.shot) drawPower(env, view.power)
  drawSpin(env, game.spin)
  view.banner.draw(env, 492, 25)
  if (!aim.dragging) helpStrip(env, view.hintT, 'Drag back anywhere, release to shoot', 440, 22)
}

/** Where the cue ball will touch, and where the ball it meets will go: less of it from the fourth rack on. */
function drawGuide(ctx: Ctx, game: Game, angle: number) {
  const white = cue(game)
  const ghost = rayGuide(game, angle)
  ctx.save()
  ctx.lineCap = 'round'
  ctx.setLineDash([7, 8])
  line(ctx, 'rgba(255,255,255,0.7)', 2.5, white.x, white.y, ghost.x, ghost.y)
  ctx.setLineDash([])
  disc(ctx, ghost.x, ghost.y, BALL_R, 'rgba(255,255,255,0.16)')
  ring(ctx, ghost, BALL_R, 'rgba(255,255,255,0.6)', 1.5)
  if (ghost.ball) {
    const { x, y } = ghost.ball
    const reach = (game.rack < 4 ? 70 : 45) / (2 * BALL_R)
    line(ctx, GOLD, 3, x, y, x + reach * (x - ghost.x), y + reach * (y - ghost.y))
  }
  ctx.restore()
}

function drawBonus(ctx: Ctx, ball: Point, t: number) {
  const beat = 0.5 + 0.5 * Math.sin(5 * t)
  ring(ctx, ball, BALL_R + 4 + 2 * beat, `rgba(255,211,77,${0.25 + 0.2 * beat})`, 6)
  ring(ctx, ball, BALL_R + 3 + 2 * beat, GOLD, 2)
}

function drawPlace(ctx: Ctx, ball: Point, ok: boolean, t: number) {
  ctx.save()
  ctx.setLineDash([8, 6])
  ctx.lineDashOffset = -20 * t
  ring(ctx, ball, BALL_R + 8 + 3 * Math.sin(6 * t), ok ? '#7dffa5' : '#ff5a4d', 3)
  ctx.restore()
}
