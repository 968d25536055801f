import type { Env } from '../../../contract'
import { type Ctx, disc, fillBox, line, stroke } from '../../../kit/basics/draw'
import { back } from '../../../kit/basics/ease'
import { textIn } from '../../../kit/basics/text'
import { CARD_TIME, drawRoundCard } from '../../../kit/levels/rounds'
import { drawTrail, follow, type Trail } from '../../../kit/paint/light'
import { type Drag, drawDrag } from '../../../kit/play/drag'
import { helpStrip } from '../../../kit/play/hud'
import { type Ball, cleared, FLOOR, G, type Game, keyVel, longLine, R, type Speed, velFromDrag } from '../rules'
import { drawArena } from './arena'
import { drawBall, drawNet, drawRim, drawShadow, drawStand } from './court'

const GOLD = '#ffd34d'
const GREEN = '#5dff8a'
const RED = '#ff5b5b'
const BOARD = { x: 246, y: 10, w: 308, h: 76 }

/** What only the screen knows; times in seconds. */
export type View = {
  t: number
  /** The round's card and the help still show for so long. */
  card: number
  hint: number
  /** These fall from 1 to 0: the crowd's joy, the swinging net, the trembling hoop. */
  cheer: number
  stir: number
  rattle: number
  /** How long the ready ball has been there. */
  readyFor: number
  trails: WeakMap<Ball, Trail>
}

export const makeView = (): View => ({
  t: 0,
  card: CARD_TIME,
  hint: 6,
  cheer: 0,
  stir: 0,
  rattle: 0,
  readyFor: 0,
  trails: new WeakMap(),
})

export function advance(view: View, game: Game, dt: number) {
  view.t += dt
  view.card -= dt
  view.hint -= dt
  view.cheer = Math.max(0, view.cheer - dt / 1.4)
  view.stir = Math.max(0, view.stir - dt / 0.7)
  view.rattle = Math.max(0, view.rattle - dt / 0.35)
  view.readyFor = game.ready ? view.readyFor + dt : 0
  for (const ball of game.balls) {
    const trail = view.trails.get(ball) ?? []
    view.trails.set(ball, trail)
    follow(trail, ball, view.t, 0.22)
  }
}

/** `drag` and `keyed` are the two ways to aim. */
export function draw(env: Env, game: Game, view: View, drag: Drag | undefined, keyed: boolean, best: string) {
  const { ctx, text } = env
  const { hoop, balls, ready } = game
  const hot = game.streak >= 3
  drawArena(ctx, view.t, view.cheer)
  drawLongLine(env, longLine(game))
  drawStand(ctx, hoop, view.rattle)

  for (const ball of balls) {
    drawShadow(ctx, ball)
    drawTrail(ctx, view.trails.get(ball) ?? [], hot ? 26 : 16, hot ? '#ff7a1a' : '#ffffff')
  }
  for (const ball of balls) drawBall(ctx, ball.x, ball.y, ball.rot, hot)
  drawNet(ctx, hoop, view.t, view.stir)
  drawRim(ctx, hoop, view.rattle)

  if (ready) {
    const y = ready.y + 2 * Math.sin(4 * view.t)
    drawShadow(ctx, ready)
    const speed = drag ? velFromDrag(drag) : keyed ? keyVel(game) : undefined
    if (speed && game.timeLeft) drawPath(ctx, ready.x, ready.y, speed)
    drawBall(ctx, ready.x, y, 0, hot, back(Math.min(1, view.readyFor / 0.25)))
  }
  if (drag) drawDrag(ctx, drag)

  drawBoard(env, game)
  text('HOOP SHOT', 16, 28, 22, '#ffb066', 'left')
  text(best, 784, 28, 18, GOLD, 'right')
  drawRoundCard(
    env,
    view.card,
    game.round,
    `Score ${game.goal} to advance${game.round > 1 ? ' — the hoop moves!' : ''}`,
  )
  if (!game.timeLeft) {
    const won = cleared(game)
    text(won ? 'ROUND CLEAR!' : 'BUZZER!', 403, 253, 58, 'rgba(0,0,0,0.6)')
    text(won ? 'ROUND CLEAR!' : 'BUZZER!', 400, 250, 58, won ? GREEN : RED)
  }
  if (game.round === 1) {
    helpStrip(env, view.hint, 'Drag & release to flick the ball up toward the hoop (or arrows + Space)', 581)
  }
}

function drawLongLine({ ctx, text }: Env, x: number) {
  line(ctx, '#fff', 5, x, FLOOR + 2, x - 8, 600)
  text('3PT', x + 24, FLOOR + 13, 17, '#fff')
}

function drawPath(ctx: Ctx, x: number, y: number, { vx, vy }: Speed) {
  if (Math.hypot(vx, vy) <= 100) return
  ctx.fillStyle = '#fff'
  for (let i = 1; i <= 13; i++) {
    const t = 0.045 * i
    ctx.globalAlpha = 1 - 0.055 * i
    disc(ctx, x + vx * t, Math.min(FLOOR - R, y + vy * t + (G * t * t) / 2), Math.max(1, 4 - 0.2 * i))
  }
  ctx.globalAlpha = 1
}

function drawBoard({ ctx, text }: Env, game: Game) {
  const { x, y, w, h } = BOARD
  const { timeLeft, roundScore, goal, streak } = game
  const met = cleared(game)
  fillBox(ctx, x, y, w, h, 12, '#0b0d20')
  stroke(ctx, '#56609a', 3)
  const middle = x + w / 2
  const late = timeLeft < 10
  // In the last seconds the number pulses.
  text(Math.ceil(timeLeft), middle, y + 27, late ? 36 + 6 * (timeLeft % 1) : 36, late ? RED : '#fff')
  textIn({ ctx, text }, 108, `SCORE ${roundScore}`, x + 14, y + 26, 19, GOLD, 'left')
  textIn({ ctx, text }, 108, `GOAL ${goal}`, x + w - 14, y + 26, 19, met ? GREEN : '#cfd6ff', 'right')
  text(`ROUND ${game.round}`, x + 14, y + 58, 16, '#9fb0e8', 'left')
  text(
    streak >= 3 ? `🔥 STREAK ${streak}` : `Streak ${streak}`,
    x + w - 14,
    y + 58,
    16,
    streak >= 3 ? '#ff9d3d' : '#9fb0e8',
    'right',
  )
  fillBox(ctx, x, y + h + 5, w, 10, 5, 'rgba(8,10,28,0.8)')
  const share = Math.min(1, roundScore / goal)
  if (!share) return
  fillBox(ctx, x, y + h + 5, Math.max(10, w * share), 10, 5, met ? GREEN : '#ff9d3d')
}
