import type { Env } from '../../../contract'
import { disc, fillBox, line, ring, starPath, stroke, upright } from '../../../kit/basics/draw'
import type { Point } from '../../../kit/basics/geometry'
import { textIn } from '../../../kit/basics/text'
import { drawTrail, glow } from '../../../kit/paint/light'
import { stamp } from '../../../kit/paint/stamp'
import type { Hook } from '../jungle'
import { type Game, metres, target, W } from '../rules'
import { makeCanyon } from './canyon'
import { drawSwinger, GRIP } from './swinger'
import type { View } from './view'

const HELP = ['HOLD to grab the glowing hook (rope reels in)', 'RELEASE on the upswing to fly!']

export function makePainter(env: Env) {
  const { ctx, text } = env
  const canyon = makeCanyon()

  function hook({ x, y, kind }: Hook) {
    line(ctx, '#4a3a2c', 4, x, 20, x, y)
    stroke(ctx, '#8f7350', 1.5)
    if (kind === 'move') glow(ctx, x, y, 24, '#ff7ac0')
    const [light, dark] = kind === 'move' ? ['#ffc4e4', '#d63f92'] : ['#eef2f8', '#77839a']
    stamp(
      ctx,
      `hook ${kind}`,
      24,
      24,
      own => {
        disc(own, 0, 0, 11, 'rgba(20,12,30,0.55)')
        disc(own, 0, 0, 9, upright(own, -9, 9, light, dark))
        disc(own, -3, -3.5, 2.3, 'rgba(255,255,255,0.75)')
      },
      x,
      y,
    )
  }

  /** A ring around the hook that a press would grab, and the way to it. */
  function aim(at: Hook, game: Game, t: number) {
    const pulse = 0.5 + 0.3 * Math.sin(10 * t)
    ctx.globalAlpha = pulse
    ctx.setLineDash([7, 5])
    ctx.lineDashOffset = -20 * t
    ring(ctx, at, 18, '#fffbe0', 3)
    ctx.globalAlpha = 0.6 * pulse
    line(ctx, '#fffbe0', 2, game.px, game.py, at.x, at.y)
    ctx.setLineDash([])
    ctx.globalAlpha = 1
  }

  function star({ x, y }: Point, t: number) {
    glow(ctx, x, y, 26, '#ffd84f')
    ctx.save()
    ctx.translate(x, y)
    ctx.rotate(1.5 * t + x)
    stamp(ctx, 'star', 28, 28, own => {
      starPath(own, 0, 0, 12)
      own.fillStyle = '#ffd84f'
      own.fill()
      stroke(own, '#b87a10', 1.5)
      starPath(own, 0, -0.5, 6)
      own.fillStyle = '#fff3b8'
      own.fill()
    })
    ctx.restore()
  }

  /** Straight while it pulls, sagging while it is slack. */
  function rope({ px, py, rope }: Game, { turn, shot }: View) {
    if (!rope) return
    const from = { x: px + GRIP * Math.sin(turn), y: py - GRIP * Math.cos(turn) }
    const to = { x: from.x + shot * (rope.a.x - from.x), y: from.y + shot * (rope.a.y - from.y) }
    const slack = Math.max(0, rope.L - Math.hypot(rope.a.x - px, rope.a.y - py))
    ctx.beginPath()
    ctx.moveTo(from.x, from.y)
    ctx.quadraticCurveTo((from.x + to.x) / 2, (from.y + to.y) / 2 + Math.min(60, 2 * slack), to.x, to.y)
    for (const [color, width] of [
      ['#5b3a1e', 5],
      ['#f2d9a0', 2.5],
    ] as const) {
      stroke(ctx, color, width)
    }
  }

  function headsUp(game: Game, view: View) {
    fillBox(ctx, 8, 44, 300, 30, 9, 'rgba(10,14,28,0.74)')
    text('ROPE SWING', 20, 60, 15, '#7ff0c8', 'left')
    text(`${metres(game)} m`, 184, 60, 18, '#fff')
    text(`★ ${game.starsGot}`, 296, 60, 17, '#ffd84f', 'right')
    const best = `Best ${Math.max(view.best.value, metres(game))} m`
    text(best, W - 15, 61, 17, 'rgba(10,14,28,0.7)', 'right')
    text(best, W - 16, 60, 17, '#fff', 'right')
    if (view.hintT <= 0) return
    ctx.globalAlpha = Math.min(1, view.hintT)
    fillBox(ctx, (W - 520) / 2, 490, 520, 50, 12, 'rgba(10,14,28,0.8)')
    HELP.forEach((line, i) => {
      textIn(env, 496, line, W / 2, 505 + 21 * i, 17, i ? '#ffe9a8' : '#fff')
    })
    ctx.globalAlpha = 1
  }

  return (game: Game, view: View) => {
    const { camX } = game
    const { t } = view
    const near = ({ x }: Point) => x > camX - 40 && x < camX + W + 40
    const aimed = game.rope || game.dead ? undefined : target(game)
    canyon.behind(ctx, camX)
    ctx.save()
    ctx.translate(-camX, 0)
    if (aimed) glow(ctx, aimed.x, aimed.y, 46, '#fff3a8')
    for (const at of game.anchors.filter(near)) hook(at)
    ctx.restore()
    canyon.canopy(ctx, camX)
    ctx.save()
    ctx.translate(-camX, 0)
    if (aimed) aim(aimed, game, t)
    for (const at of game.stars.filter(near)) star(at, t)
    drawTrail(ctx, view.trail, 12, '#ffe9b8')
    rope(game, view)
    drawSwinger(ctx, game, view)
    ctx.restore()
    canyon.river(ctx, camX, t)
    headsUp(game, view)
  }
}
