import type { Env } from '../../../contract'
import { at, type Ctx, disc, paste, ring } from '../../../kit/basics/draw'
import type { Point } from '../../../kit/basics/geometry'
import { drawDots, follow, type Trail } from '../../../kit/paint/light'
import { stamp } from '../../../kit/paint/stamp'
import type { Drag } from '../../../kit/play/drag'
import { helpStrip } from '../../../kit/play/hud'
import { BR, preview } from '../sim/ball'
import type { Hole } from '../sim/holes'
import type { Game } from '../sim/round'
import { paintBall, paintHole } from './course'
import { drawBumpers, drawFlag, drawGround, drawMill, drawMouths, onFlag } from './features'
import { drawCard, drawHud, drawMessage, drawPower, drawPull, type Records } from './hud'

/** Seconds that the trail remembers. */
const TRAIL = 0.3

/** What only the screen knows. */
export type View = {
  records: Records
  trail: Trail
  /** From 1 to 0 after a stroke: the ball swells. */
  squash: number
  /** From 1 to 0 on a new hole: it comes out of the dark. */
  dark: number
  /** Seconds that the help still shows. */
  hintT: number
  /** The hole that `still` shows. */
  hole?: Hole
  still?: ReturnType<typeof paintHole>
}

export const makeView = (records: Records): View => ({ records, trail: [], squash: 0, dark: 0, hintT: 7 })

export function advance(view: View, { ball, hi, t }: Game, dt: number) {
  view.squash = Math.max(0, view.squash - 4 * dt)
  view.dark = Math.max(0, view.dark - dt / 0.35)
  if (hi === 0) view.hintT -= dt
  follow(view.trail, ball, t, TRAIL)
}

/** What the finger or the keys are aiming; `drag` is the finger's way, also where it gives no putt. */
export type Aim = { drag?: Drag; cancel: number; shot?: { angle: number; power: number } }

export function draw(env: Env, game: Game, view: View, aim: Aim) {
  const { ctx, text, W, H } = env
  const { green, t, ball, state } = game
  const { hole } = green
  if (view.hole !== hole) view.still = paintHole(hole)
  view.hole = hole

  paste(ctx, view.still!.ground, 0, 0)
  drawGround(ctx, hole, t)
  paste(ctx, view.still!.wood, 0, 0)
  drawBumpers(ctx, green)
  drawMouths(ctx, hole, t)
  const [x, y] = hole.cup
  const hidden = ball.x > x - 12 && ball.x < x + 42 && ball.y > y - 60 && ball.y < y - 4 && state !== 'sunk'
  drawFlag(ctx, hole.cup, t, hidden ? 0.35 : 1)
  const number = onFlag(hole.cup, t)
  text(game.hi + 1, number.x, number.y, 16)
  for (const mill of hole.mills ?? []) drawMill(ctx, mill, t)

  if (state === 'aim' && aim.shot) drawWay(ctx, preview(ball, green, aim.shot.angle, aim.shot.power))
  if (state !== 'sunk' && state !== 'done') {
    drawDots(ctx, view.trail, BR, '#fff')
    drawBall(ctx, game, view.squash)
  }
  if (state === 'aim') {
    if (aim.shot) drawPower(env, ball, aim.shot.power)
    if (aim.drag) drawPull(env, aim.drag, aim.cancel)
    else if (!aim.shot) drawPulse(ctx, ball, t)
  }

  if (view.dark) {
    ctx.fillStyle = `rgba(6,24,13,${view.dark})`
    ctx.fillRect(0, 0, W, H)
  }
  drawHud(env, game, view.records)
  if (state === 'sunk') drawCard(env, game, view.records)
  else drawMessage(env, game)
  if (state === 'aim' && !game.msg && game.hi === 0) {
    helpStrip(env, view.hintT, 'Drag back from anywhere, release to putt', 490, 22)
  }
}

/** Dots at equal distances along the way of the putt. */
function drawWay(ctx: Ctx, way: Point[]) {
  ctx.save()
  ctx.lineCap = ctx.lineJoin = 'round'
  ctx.setLineDash([0.1, 11])
  for (const [width, color, down] of [
    [5, 'rgba(0,40,15,0.35)', 1.5],
    [4.5, '#fff', 0],
  ] as const) {
    ctx.lineWidth = width
    ctx.strokeStyle = color
    ctx.beginPath()
    for (const { x, y } of way) ctx.lineTo(x + down, y + down)
    ctx.stroke()
  }
  ctx.restore()
}

function drawBall(ctx: Ctx, { ball, state }: Game, squash: number) {
  at(ctx, ball, () => {
    if (state !== 'sinking') disc(ctx, 3, 5, BR, 'rgba(0,30,10,0.4)')
    const size = (1 + 0.25 * squash) * (1 - 0.6 * ball.sink)
    ctx.scale(size, size)
    stamp(ctx, 'ball', 20, 20, paintBall)
    disc(ctx, 3.4 * Math.cos(ball.rot), 3.4 * Math.sin(ball.rot), 1.5, 'rgba(95,112,128,0.7)')
  })
}

/** Invites to drag. */
function drawPulse(ctx: Ctx, ball: Point, t: number) {
  const beat = (t % 1.2) / 1.2
  ring(ctx, ball, BR + 4 + 16 * beat, `rgba(255,255,255,${0.9 * (1 - beat)})`, 3)
}
