import type { Env } from '../../../contract'
import { type Ctx, fillBox, oval, ring, stroke } from '../../../kit/basics/draw'
import { TAU } from '../../../kit/basics/number'
import { follow, type Trail } from '../../../kit/paint/light'
import { makeBanner } from '../../../kit/play/banner'
import { helpStrip } from '../../../kit/play/hud'
import { DIFF } from '../sim/computer'
import { landing, NET, type Spot, serveBox } from '../sim/court'
import { type Game, inRally } from '../sim/game'
import { TOP } from '../sim/rules'
import { CALL, deuceSide, type Match, type Side } from '../sim/score'
import { H, project, W } from './camera'
import { drawBox, drawCourt, drawNet } from './court'
import { BLUE, drawBall, drawPlayer, movePose, type Pose, RED } from './figures'
import { ACCENT } from './menu'

export const GREEN = '#7dffb0'
export const YELLOW = '#ffd84f'
const PINK = '#ff8a8a'
/** Seconds that the mark of a bounce stays on the court. */
const MARK = 2.5

export type View = ReturnType<typeof makeView>

/** What only the screen knows. */
export function makeView() {
  const poses: [Pose, Pose] = [
    { side: 1, angle: 0.6, stride: 0, run: 0 },
    { side: 1, angle: -0.6, stride: 0, run: 0 },
  ]
  const view = {
    t: 0,
    /** Seconds left of the help. */
    hintT: 8,
    banner: makeBanner(1.5),
    poses,
    trail: [] as Trail,
    marks: [] as (Spot & { t: number })[],
    /** Fades from 1 after a ball in the net. */
    sway: 0,

    advance(game: Game, dt: number) {
      const { ball, phase, player, rival } = game
      view.t += dt
      view.banner.step(dt)
      if (phase !== 'menu') view.hintT -= dt
      view.sway = Math.max(0, view.sway - 1.6 * dt)
      view.marks = view.marks.filter(mark => view.t - mark.t < MARK)
      movePose(poses[0], player, ball, false, dt)
      movePose(poses[1], rival, ball, true, dt)
      if (phase === 'serve') view.trail = []
      else if (phase !== 'menu') follow(view.trail, project(ball.x, ball.y, ball.h), view.t, 8 / 60)
    },
  }
  return view
}

export function drawGame(env: Env, game: Game, view: View) {
  const { ctx } = env
  const { phase, match, ball, player, rival, toss } = game
  const { t, banner, poses, trail, sway } = view
  drawCourt(ctx, t, banner.shows() ? 2 : 0.5)
  if (phase === 'menu') return
  if (phase === 'serve') drawBox(ctx, serveBox(match.server, deuceSide(match)), t)
  drawMarks(ctx, game, view)

  const tosses = (side: Side) => toss !== undefined && match.server === side
  const standing = [
    { y: rival.y, paint: () => drawPlayer(ctx, rival, poses[1], RED, true, tosses(1)) },
    { y: player.y, paint: () => drawPlayer(ctx, player, poses[0], BLUE, false, tosses(0)) },
    { y: ball.y, paint: () => drawBall(ctx, game, trail) },
  ].sort((a, b) => b.y - a.y)
  for (const { y, paint } of standing) if (y >= NET) paint()
  drawNet(ctx, 0.18 * sway * Math.sin(40 * sway))
  for (const { y, paint } of standing) if (y < NET) paint()

  drawBoard(env, game)
  if (phase === 'serve' && match.server === 0) drawPrompt(env, game)
  banner.draw(env, 273)
  const help = 'Move: arrows/WASD or mouse · Swing: Space/click as the ball arrives · hold ←/→ to aim'
  helpStrip(env, view.hintT, help, 552, 15)
}

/** Where balls have bounced, and where the computer's is about to. */
function drawMarks(ctx: Ctx, game: Game, { marks, t }: View) {
  const { ball } = game
  for (const mark of marks) {
    const { x, y, s } = project(mark.x, mark.y)
    oval(ctx, x, y, 0.16 * s, 0.08 * s, `rgba(235,245,190,${0.4 * (1 - (t - mark.t) / MARK)})`)
  }
  if (!inRally(game) || ball.last !== 1 || ball.bounces) return
  const spot = landing(ball)
  const { x, y, s } = project(spot.x, spot.y)
  const r = s * (0.28 + 0.09 * ball.h)
  ctx.beginPath()
  ctx.ellipse(x, y, r, 0.45 * r, 0, 0, TAU)
  stroke(ctx, 'rgba(255,255,255,0.55)', 2)
}

function drawPrompt({ ctx, text }: Env, { toss, serveNo, ball }: Game) {
  if (toss === undefined) {
    return text(`Space / click to toss${serveNo === 2 ? ' — second serve' : ''}`, W / 2, H - 18, 15)
  }
  const off = Math.abs(toss - TOP)
  const color = off < 0.08 ? GREEN : off < 0.2 ? YELLOW : PINK
  text('Hit now! (best at the top of the toss)', W / 2, H - 18, 15, color)
  // A ring that closes around the ball towards the best moment.
  const { x, y } = project(ball.x, ball.y, ball.h)
  ring(ctx, { x, y }, 10 + 60 * off, color, 2.5)
}

function pointsOf({ pts, tiebreak }: Match, side: Side): string | number {
  const own = pts[side]
  const rival = pts[side ? 0 : 1]
  if (tiebreak) return own
  if (own >= 3 && rival >= 3) return own > rival ? 'AD' : '40'
  return CALL[Math.min(3, own)]
}

function drawBoard({ ctx, text }: Env, { match, fmt, diff }: Game) {
  fillBox(ctx, 10, 8, 236, 74, 10, 'rgba(8,12,30,0.82)')
  stroke(ctx, `${ACCENT}55`, 1.5)
  for (const [side, name, y, color] of [
    [0, 'You', 28, '#8cc8ff'],
    [1, `${DIFF[diff].name} CPU`, 60, '#ff9a90'],
  ] as const) {
    text(`${match.server === side ? '● ' : '   '}${name}`, 20, y, 15, color, 'left')
    text(match.games[side], 186, y, 18)
    text(pointsOf(match, side), 224, y, 16, ACCENT)
  }
  fillBox(ctx, W - 112, 8, 102, 28, 10, 'rgba(8,12,30,0.82)')
  const goal = fmt === 'short' ? 'First to 3' : match.tiebreak ? 'TIE-BREAK' : 'Set to 6'
  text(goal, W - 22, 23, 14, '#dbe6ff', 'right')
}
