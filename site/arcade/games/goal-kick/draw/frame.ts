/*
 * Keeps what the screen adds to the rules' state, and paints the whole picture from both.
 * `advance` moves a `View` on by `dt` seconds according to the game's phase; `finish` takes the
 * judged kick and sets the ball that `advance` then lets bounce and roll, until the next aim or
 * run-up clears it. `draw` shows that ball in place of the game's own, paints the scene from back
 * to front and puts scores and words on top. The functions here assign to the view, not to the
 * game.
 */
import type { Env } from '../../../contract'
import { type Ctx, disc, fillBox } from '../../../kit/basics/draw'
import { back } from '../../../kit/basics/ease'
import type { Point } from '../../../kit/basics/geometry'
import { TAU } from '../../../kit/basics/number'
import { textIn } from '../../../kit/basics/text'
import { drawTrail, follow, type Trail } from '../../../kit/paint/light'
import { emoji } from '../../../kit/paint/stamp'
import { fadingText, helpStrip } from '../../../kit/play/hud'
import { drop } from '../../../kit/play/pace'
import {
  canDive,
  decided,
  type Event,
  type Game,
  GX0,
  GX1,
  GY0,
  GY1,
  goals,
  KICKS,
  myTurn,
  power,
  SPOT,
  TEAMS,
  TOO_HARD,
} from '../rules'
import { drawBall, drawKeeper, drawKicker, type Kit } from './players'
import { type Bulge, drawGoal, drawStadium } from './stadium'

const GOLD = '#ffd34d'
const RED = '#ff6b6b'
const BLUE = '#8fd3ff'
const GREEN = '#5dff8a'
const MY_KIT: Kit = { color: '#ff8a1a', dark: '#9a4a08' }
const BAR = { x: 470, y: 434, w: 22, h: 120 }
/** The woodwork's half width and the ball's: how near a ball that misses must be to strike it. */
const WOOD = 11

/** A ball after the kick is judged: it rolls out of the net, off the gloves, or away. */
type Rest = Point & { vx: number; vy: number; r: number; grow: number; ground: number; behind: boolean }

/** What only the screen knows; times in seconds. */
export type View = {
  t: number
  banner: number
  /**
   * Runs down alongside the banner, so from a fresh view 3.5 of its 6 seconds are left when the
   * banner gives way to the help line.
   */
  hint: number
  joy: number
  /** The kicker's way to the ball, from 0 to 1, and the time since he has met it. */
  run: number
  kicked: number
  rot: number
  trail: Trail
  rest?: Rest
  bulge: Bulge
  /** Falls from 1 to 0 after the woodwork was struck. */
  ring: number
  /** Since the result came up. */
  resultFor: number
}

export const BANNER = 2.5

export const makeView = (): View => ({
  t: 0,
  banner: BANNER,
  hint: 6,
  joy: 0,
  run: 0,
  kicked: 0,
  rot: 0,
  trail: [],
  bulge: { x: 400, y: 200, k: 0 },
  ring: 0,
  resultFor: 0,
})

/** Sends the ball on its way after the kick. */
export function finish(view: View, { kind, at, hands }: Extract<Event, { hands: Point }>) {
  // A ball in the exact middle has sign 0; it counts as going right, or it would get no sideways
  // speed.
  const out = Math.sign(at.x - 400) || 1
  const rest = { x: at.x, y: at.y, r: 8, ground: GY1 - 4, behind: false }
  if (kind === 'goal') {
    view.bulge = { ...at, k: 1 }
    view.joy = 1
    view.rest = { ...rest, vx: -30 * out, vy: 0, grow: 0 }
    return
  }
  if (kind === 'saved') {
    // The ball leaves the gloves on the side where it met them: at 430 with the hands at 410 it
    // flies right. With both in line it goes outwards.
    const push = Math.sign(at.x - hands.x) || out
    view.rest = { ...rest, vx: 130 * push, vy: -170, grow: 5, ground: GY1 + 60 }
    return
  }
  // Nearer than 11 to a post's line, on either side, and below the bar, since y grows downwards: 8
  // beyond `GX1` strikes it, 11 does not.
  const besidePost = Math.min(Math.abs(at.x - GX0), Math.abs(at.x - GX1)) < WOOD && at.y > GY0
  const onBar = Math.abs(at.y - GY0) < WOOD && at.x > GX0 && at.x < GX1
  if (besidePost || onBar) {
    view.ring = 1
    view.rest = { ...rest, vx: besidePost ? 190 * out : 60 * out, vy: -120, grow: 7, ground: GY1 + 90 }
  } else {
    // It shrinks into the distance, and `behind` has it painted before the goal; a ball over the
    // bar climbs faster than one past a post.
    view.rest = { ...rest, vx: 150 * out, vy: at.y < GY0 ? -160 : -60, grow: -4, ground: GY1 - 40, behind: true }
  }
}

export function advance(view: View, game: Game, dt: number) {
  const { phase, ball } = game
  view.t += dt
  view.banner -= dt
  view.hint -= dt
  view.joy = Math.max(0, view.joy - dt / 2)
  view.ring = Math.max(0, view.ring - dt / 0.5)
  view.bulge.k = Math.max(0, view.bulge.k - dt / 0.9)
  view.resultFor = phase === 'result' || phase === 'over' ? view.resultFor + dt : 0
  // The run-up is reset at the aim alone, so it keeps its value through flight and result; from 0
  // to 1 it takes 1.25 seconds.
  if (phase === 'aim') view.run = 0
  if (phase === 'run') view.run = Math.min(1, view.run + 0.8 * dt)
  view.kicked = phase === 'fly' ? view.kicked + dt : 0
  if (phase === 'fly') {
    // Wide shots spin faster: a target 150 from the middle gives 9 + 3 = 12 radians a second.
    view.rot += (9 + 0.02 * Math.abs(ball.target.x - 400)) * dt
    follow(view.trail, ball, view.t, 0.14)
    return
  }
  view.trail = []
  if (phase === 'aim' || phase === 'run') view.rest = undefined
  const { rest } = view
  if (!rest) return
  drop(rest, 620, dt)
  rest.x += rest.vx * dt
  rest.r = Math.max(4, rest.r + rest.grow * dt)
  view.rot += (rest.vx / 14) * dt
  if (rest.y < rest.ground) return
  rest.y = rest.ground
  // A landing at 200 bounces up at 100; at 40 or slower the upward speed is 0, so the ball does
  // not keep hopping.
  rest.vy *= rest.vy > 40 ? -0.5 : 0
  // The grass takes a fifth of the speed in a sixtieth of a second; the power of `dt` makes that
  // the same at whatever frame rate.
  rest.vx *= 0.8 ** (60 * dt)
}

export function draw(env: Env, game: Game, view: View) {
  const { ctx } = env
  const { phase, ball, keeper } = game
  const team = TEAMS[game.match]
  const keeping = !myTurn(game)
  drawStadium(ctx, view.t, team.color, view.joy, phase === 'result')

  const { rest } = view
  // This ball went past the goal, so net, woodwork and keeper must be painted over it.
  if (rest?.behind) drawBall(ctx, rest, rest.ground + 8, view.rot)
  drawGoal(ctx, view.bulge, view.ring)
  drawKeeper(ctx, keeper, keeping ? MY_KIT : team, view.t)
  if (rest && !rest.behind) drawBall(ctx, rest, rest.ground + 8, view.rot)
  if (!rest) {
    // `u` runs from 0 to 1 over the flight and takes the shadow from `SPOT.y` + 13 to `GY1` + 4,
    // where the ball of a goal also keeps it afterwards, so it does not jump.
    const u = phase === 'fly' ? ball.t / ball.dur : 0
    drawTrail(ctx, view.trail, 1.7 * ball.r, '#ffffff')
    drawBall(ctx, ball, SPOT.y + 13 + (GY1 - SPOT.y - 9) * u, view.rot)
  }
  if (keeping && (phase === 'run' || phase === 'fly')) drawKicker(ctx, team, view.run, view.kicked, view.t)
  if (phase === 'aim') {
    drawCross(ctx, game.aim, view.t)
    drawPower(ctx, power(game))
  }
  drawScores(env, game)
  drawWords(env, game, view)
}

function drawCross(ctx: Ctx, { x, y }: Point, t: number) {
  const r = 15 + 1.5 * Math.sin(5 * t)
  for (const [color, width] of [
    ['rgba(0,0,0,0.5)', 6],
    [GOLD, 3],
  ] as const) {
    ctx.strokeStyle = color
    ctx.lineWidth = width
    ctx.beginPath()
    ctx.arc(x, y, r, 0, TAU)
    for (const [dx, dy] of [
      [1, 0],
      [-1, 0],
      [0, 1],
      [0, -1],
    ]) {
      ctx.moveTo(x + (r - 6) * dx, y + (r - 6) * dy)
      ctx.lineTo(x + (r + 8) * dx, y + (r + 8) * dy)
    }
    ctx.stroke()
  }
  disc(ctx, x, y, 2.5, GOLD)
}

function drawPower(ctx: Ctx, pw: number) {
  const { x, y, w, h } = BAR
  fillBox(ctx, x - 4, y - 4, w + 8, h + 8, 9, 'rgba(4,14,24,0.82)')
  // Filled from the bottom: a power of 0.5 starts 60 below the top and is 60 high.
  fillBox(ctx, x, y + h * (1 - pw), w, h * pw, 5, pw > TOO_HARD ? '#ff4d4d' : pw > 0.55 ? GOLD : '#41d96b')
  ctx.fillStyle = '#fff'
  ctx.fillRect(x - 7, y + h * (1 - TOO_HARD) - 1.5, w + 14, 3)
}

function panel(ctx: Ctx, x: number, y: number, w: number, h: number) {
  fillBox(ctx, x, y, w, h, 13, 'rgba(6,12,30,0.84)')
}

function drawScores(env: Env, game: Game) {
  const { ctx, text } = env
  const { kicksMe, kicksThem } = game
  const { name, color } = TEAMS[game.match]
  const dots = Math.max(KICKS, kicksMe.length, kicksThem.length)
  // Extra kicks squeeze the row, whose dots span at most 100: 11 of them stand 10 apart, and their
  // radius shrinks to 4.2.
  const gap = Math.min(20, 100 / (dots - 1))
  const row = (y: number, name: string, kicks: boolean[], color: string) => {
    textIn(env, 90, name, 20, y, 17, color, 'left')
    for (let i = 0; i < dots; i++) {
      ctx.fillStyle = i >= kicks.length ? 'rgba(255,255,255,0.2)' : kicks[i] ? '#41d96b' : '#ff4d4d'
      disc(ctx, 122 + gap * i, y, Math.min(7, 0.42 * gap))
    }
    text(goals(kicks), 256, y, 20, '#fff', 'right')
  }
  panel(ctx, 8, 8, 260, 90)
  text(`GOAL KICK · Match ${game.match + 1}/${TEAMS.length}`, 20, 26, 17, GOLD, 'left')
  row(52, 'You', kicksMe, MY_KIT.color)
  row(79, name.split(' ')[0], kicksThem, color)
  panel(ctx, 640, 8, 152, 40)
  textIn(env, 128, myTurn(game) ? 'YOU SHOOT' : 'YOU KEEP', 716, 29, 20, myTurn(game) ? GOLD : BLUE)
}

function drawWords(env: Env, game: Game, view: View) {
  const { ctx, text } = env
  const { phase, result } = game
  const team = TEAMS[game.match]
  if (view.banner > 0) {
    // Solid until the last second, then fading: with 0.4 seconds left the panel's alpha is 0.4. It
    // is put back to 1 before the text, which gets the remaining time itself.
    ctx.globalAlpha = Math.min(1, view.banner)
    panel(ctx, 240, 330, 320, 88)
    ctx.globalAlpha = 1
    fadingText(env, view.banner, team.round, 400, 358, 30, GOLD)
    fadingText(env, view.banner, `vs ${team.name}`, 400, 394, 21, '#fff')
  } else if (phase === 'aim') {
    const help = 'Aim with mouse/arrows · hold & release to kick — too much power flies over!'
    helpStrip(env, view.hint, help, 576)
  }
  if (phase === 'run' && canDive(game)) {
    panel(ctx, 110, 556, 580, 38)
    textIn(env, 556, 'Get ready — click where to dive (or ←/→, +↑ for high)', 400, 576, 20, BLUE)
  }
  if (phase !== 'result' && phase !== 'over') return
  ctx.save()
  ctx.translate(400, 356)
  const size = back(Math.min(1, view.resultFor / 0.3))
  ctx.scale(size, size)
  panel(ctx, -165, -31, 330, 62)
  // Gold for the player's goal, red for one let in; other results are white.
  text(result, 0, 1, 36, result === 'GOAL!' ? (myTurn(game) ? GOLD : RED) : '#fff')
  ctx.restore()
  if (phase !== 'over') return
  const won = decided(game) > 0
  panel(ctx, 210, 400, 380, 118)
  text(won ? 'MATCH WON!' : 'MATCH LOST', 400, 438, 38, won ? GOLD : RED)
  text(`${goals(game.kicksMe)} – ${goals(game.kicksThem)}`, 400, 486, 30, won ? GREEN : '#fff')
  if (!won || game.match < TEAMS.length - 1) return
  ctx.save()
  for (const x of [250, 550]) {
    ctx.translate(x, 0)
    emoji(ctx, '🏆', 44, 480 + 5 * Math.sin(4 * view.t))
    ctx.translate(-x, 0)
  }
  ctx.restore()
}
