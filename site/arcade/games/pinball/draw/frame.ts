import type { Env } from '../../../contract'
import { type Ctx, disc, fillBox, paste, polygon } from '../../../kit/basics/draw'
import { textIn, textWidth } from '../../../kit/basics/text'
import { drawTrail, follow, glow, type Trail } from '../../../kit/paint/light'
import { type Banner, makeBanner } from '../../../kit/play/banner'
import { closing } from '../../../kit/play/pace'
import { atPlunger, BALLS, type Game, JACKPOT, MOST, SKW } from '../rules'
import { MIDDLE, PLUNGER } from '../table'
import { CYAN, drawBulbs, drawRays, GOLD, GREEN, ground, rails } from './ground'
import { drawBall, drawBumper, drawFlipper, drawLane, drawPlunger, drawWall } from './parts'

/** The plunger meter at the right edge. */
const METER = { x: 476, y: 600, w: 14, h: 150 }
const TRAIL = 8 / 60

/** What only the screen knows; times in seconds. */
export type View = {
  env: Env
  t: number
  /** The score that the panel has counted up to. */
  shown: number
  hintT: number
  message: Banner
  trail: Trail
}

export const makeView = (env: Env, help: boolean): View => ({
  env,
  t: 0,
  shown: 0,
  hintT: help ? 6 : 0,
  message: makeBanner(1.6),
  trail: [],
})

export function advance(view: View, game: Game, dt: number) {
  view.t += dt
  view.hintT -= dt
  view.message.step(dt)
  const gap = game.score - view.shown
  view.shown += Math.min(gap, Math.max(60 * dt, gap * closing(6, dt)))
  if (atPlunger(game)) view.trail = []
  follow(view.trail, game.ball, view.t, TRAIL)
}

export function draw(ctx: Ctx, game: Game, view: View) {
  const { ball } = game
  ctx.lineCap = 'round'
  paste(ctx, ground(), 0, 0)
  drawBulbs(ctx, view.t)
  drawRays(ctx, view.t)
  paste(ctx, rails(), 0, 0)
  drawLamps(game, view)
  drawPanel(game, view)
  for (const lane of game.lanes) drawLane(ctx, lane)
  for (const wall of game.walls) drawWall(ctx, wall, ball.inLane)
  for (const [i, bumper] of game.bumpers.entries()) drawBumper(ctx, bumper, i)
  for (const flipper of game.flippers) drawFlipper(ctx, flipper)
  drawPlunger(ctx, PLUNGER.x, game.charge ?? 0)
  // Under the ball: a message must not hide it.
  drawMessage(view)
  drawTrail(ctx, view.trail, 18, '#bfa8ff')
  drawBall(ctx, ball)
  if (atPlunger(game) && game.balls) drawMeter(game, view)
  drawHelp(view)
}

function drawLamps({ multiplier, saveT }: Game, { env, t }: View) {
  const { ctx, text } = env
  for (let i = 1; i <= MOST; i++) {
    const x = MIDDLE + 40 * (i - 3)
    const lit = multiplier >= i
    if (lit) glow(ctx, x, 472, 26, GOLD)
    ctx.fillStyle = lit ? GOLD : '#30215c'
    ctx.strokeStyle = lit ? '#fff3c4' : '#6b55a8'
    ctx.lineWidth = 1.5
    polygon(ctx, x, 456, x + 15, 482, x - 15, 482)
    ctx.stroke()
    text(`x${i}`, x, 475, 11, lit ? '#5a3500' : '#a996dd')
  }
  const left = typeof saveT === 'number' ? saveT : 0
  const lit = left > 2 || (left > 0 && Math.floor(8 * t) % 2 === 0)
  if (lit) glow(ctx, MIDDLE, 650, 52, GREEN)
  fillBox(ctx, 185, 640, 70, 20, 8, lit ? GREEN : '#1d2f45')
  text('SAVE', MIDDLE, 651, 12, lit ? '#06351a' : '#64809c')
}

function drawPanel({ balls, bumperHits }: Game, { env, shown }: View) {
  const { ctx, text } = env
  fillBox(ctx, 148, 179, 144, 54, 10, 'rgba(4,3,18,0.85)')
  ctx.strokeStyle = 'rgba(77,232,255,0.5)'
  ctx.lineWidth = 1.5
  ctx.stroke()
  text(Math.round(shown), MIDDLE, 198, 26, CYAN)
  for (let i = 0; i < BALLS; i++) disc(ctx, MIDDLE + 16 * (i - 1), 222, 4.5, i < balls ? '#ffffff' : '#3a3060')
  fillBox(ctx, MIDDLE - 62, 407, 124, 21, 10, 'rgba(4,3,18,0.7)')
  text(`JACKPOT in ${JACKPOT - (bumperHits % JACKPOT)}`, MIDDLE, 418, 14, '#ff9be4')
}

function drawMeter({ charge, skillZ }: Game, { env, t }: View) {
  const { ctx, text } = env
  const { x, y, w, h } = METER
  fillBox(ctx, x - 2, y - 2, w + 4, h + 4, 5, 'rgba(4,3,18,0.9)')
  ctx.fillStyle = `rgba(255,211,77,${0.7 + 0.3 * Math.sin(7 * t)})`
  ctx.fillRect(x, y + h * (1 - skillZ - SKW), w, h * SKW)
  if (charge !== undefined) {
    ctx.fillStyle = 'rgba(93,255,138,0.8)'
    ctx.fillRect(x + 3, y + h * (1 - charge), w - 6, h * charge)
  }
  text('SKILL', x + w / 2, y - 11, 9, GOLD)
  plate(ctx, 566, 280, 50)
  textIn(env, 264, charge === undefined ? 'Hold & release to launch' : 'Release to launch!', MIDDLE, 556, 17, '#ffffff')
  textIn(env, 264, 'Release in the gold band = SKILL SHOT', MIDDLE, 578, 13, GOLD)
}

function plate(ctx: Ctx, y: number, w: number, h: number) {
  fillBox(ctx, MIDDLE - w / 2, y - h / 2, w, h, 12, 'rgba(6,4,24,0.8)')
}

function drawMessage({ env, message }: View) {
  message.paint(env.ctx, (str, color) => {
    plate(env.ctx, 519, Math.min(392, textWidth(env.ctx, str, 24) + 40), 40)
    textIn(env, 372, str, MIDDLE, 520, 24, color)
  })
}

function drawHelp({ env, hintT }: View) {
  if (hintT <= 0) return
  env.ctx.globalAlpha = Math.min(1, hintT)
  plate(env.ctx, 773, 392, 28)
  textIn(env, 376, 'Touch left / right half to flip. Up / tap top = nudge', MIDDLE, 774, 14, '#ffffff')
  env.ctx.globalAlpha = 1
}
