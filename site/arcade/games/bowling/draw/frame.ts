import type { Env } from '../../../contract'
import type { makeBanner } from '../../../kit/play/banner'
import { type Drag, drawDrag } from '../../../kit/play/drag'
import { LAID, trace } from '../lane'
import { flingAim, type Game } from '../rules'
import { drawAlley } from './alley'
import { project } from './camera'
import { drawDots, drawHelp, drawPower, drawScores, drawSpin } from './hud'
import { drawBall, drawPin, inSight } from './things'

export type View = {
  t: number
  /** Seconds of help that are left. */
  hintT: number
  best: { readonly value: number }
  banner: ReturnType<typeof makeBanner>
  drag?: Drag
  totals: (number | null)[]
}

export function drawGame(env: Env, game: Game, view: View) {
  const { ctx, text } = env
  const { camZ, phase, bx, spin } = game
  const aiming = phase === 'aim'
  drawAlley(ctx, env, camZ, view.t)
  if (aiming) {
    const angle = (view.drag && flingAim(view.drag)) ?? game.aimA
    drawDots(
      ctx,
      trace(bx, angle, spin).map(({ x, y }) => project(camZ, x, y)),
    )
  }

  const ball = aiming ? { x: bx, y: LAID, roll: 0, spin: 0, gutter: false, done: false } : game.ball
  const seen = game.pins.filter(pin => !pin.gone && inSight(pin)).sort((a, b) => b.y - a.y)
  for (const pin of seen) if (!ball || pin.y >= ball.y) drawPin(ctx, camZ, pin)
  if (ball && !ball.done) drawBall(ctx, camZ, ball)
  for (const pin of seen) if (ball && pin.y < ball.y) drawPin(ctx, camZ, pin)

  drawScores(env, game, view.totals)
  text('BOWLING', 36, 75, 19, '#ffffff', 'left')
  text(`Best game ${view.best.value}`, 36, 94, 13, '#e9e2ff', 'left')
  if (aiming) {
    if (view.drag) drawDrag(ctx, view.drag)
    drawSpin(env, spin)
    drawPower(env, game)
  }
  view.banner.paint(ctx, (words, color) => {
    const size = words.length < 8 ? 54 : 38
    text(words, 402, 173, size, 'rgba(0,0,0,0.6)')
    text(words, 400, 170, size, color)
  })
  if (aiming && !game.frame) drawHelp(env, view.hintT)
}
