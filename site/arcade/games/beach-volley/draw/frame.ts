import type { Env } from '../../../contract'
import { type Ctx, disc, fillBox } from '../../../kit/basics/draw'
import { follow, type Trail } from '../../../kit/paint/light'
import { makeBanner } from '../../../kit/play/banner'
import { fadingText } from '../../../kit/play/hud'
import { BR, type Game, GROUND, H, rivalOf, type Side, W } from '../rules'
import { drawBall, drawBlob, drawNet, drawShadow } from './figures'
import { drawScenery, makeScenery } from './scenery'

const BLUE = '#3498db'
const HELP = '←/→ move, ↑/Space jump (or hold & tap). Max 3 touches per side. Land it on their sand!'

export type View = ReturnType<typeof makeView>

/** What only the screen knows. */
export function makeView(env: Env) {
  const view = {
    scenery: makeScenery(env),
    banner: makeBanner(1.4),
    hintT: 0,
    trail: [] as Trail,
    /** Fades from 1 after a point of that side. */
    pop: [0, 0] as [number, number],

    advance(game: Game, dt: number) {
      view.banner.step(dt)
      view.hintT -= dt
      view.pop = [Math.max(0, view.pop[0] - 2 * dt), Math.max(0, view.pop[1] - 2 * dt)]
      if (game.mode === 'menu') return
      if (game.serveHang > 0) view.trail = []
      follow(view.trail, game.ball, game.t, 8 / 60)
    },
  }
  return view
}

export function drawGame(env: Env, game: Game, view: View) {
  const { ctx, text } = env
  const { mode, t, pl, ai, ball, score } = game
  drawScenery(ctx, view.scenery, t)
  if (mode === 'menu') return
  for (const b of [pl, ai]) drawShadow(ctx, b.x, GROUND - b.y, 42)
  drawShadow(ctx, ball.x, GROUND - BR - ball.y, 20)
  drawNet(ctx)
  drawBlob(ctx, pl.x, pl.y, BLUE, ball, 1, pl.squash)
  drawBlob(ctx, ai.x, ai.y, rivalOf(game).color, ball, 1, ai.squash)
  drawBall(ctx, ball, view.trail)
  drawScore(env, game, view.pop)
  if (ball.y < -BR) drawMarker(ctx, ball.x)
  if (game.touchSide !== -1 && game.pause <= 0) drawTouches(env, game.touchSide, game.touches)
  view.banner.draw(env, 195, 22)
  fadingText(env, view.hintT, HELP, W / 2, 578, 15, '#5a3a10')
  if (mode === 'play') return
  ctx.fillStyle = 'rgba(5,15,35,0.55)'
  ctx.fillRect(0, 0, W, H)
  const won = score[0] > score[1]
  text(won ? 'MATCH WON!' : 'MATCH LOST', W / 2, 280, 52, won ? '#ffd84f' : '#ff6b6b')
}

/** Where the ball is while it flies above the picture. */
function drawMarker(ctx: Ctx, x: number) {
  ctx.fillStyle = '#fff'
  ctx.strokeStyle = 'rgba(20,50,90,0.6)'
  ctx.lineWidth = 2
  ctx.beginPath()
  ctx.moveTo(x, 4)
  ctx.lineTo(x - 11, 20)
  ctx.lineTo(x + 11, 20)
  ctx.closePath()
  ctx.stroke()
  ctx.fill()
}

function drawScore({ ctx, text }: Env, game: Game, pop: [number, number]) {
  const { score, server } = game
  const middle = W / 2
  fillBox(ctx, middle - 130, 10, 260, 84, 16, 'rgba(8,26,52,0.72)')
  text(':', middle, 38, 34)
  for (const [side, x, name, color] of [
    [0, middle - 62, 'YOU', '#8fd0ff'],
    [1, middle + 62, rivalOf(game).name.toUpperCase(), '#ffb35c'],
  ] as const) {
    text(score[side], x, 38, 36 + 14 * pop[side], color)
    text(name, x, 64, 12, '#dcefff')
  }
  text(server === 0 ? '◀ serve' : 'serve ▶', middle + (server ? 62 : -62), 81, 12, '#ffe08a')
}

function drawTouches({ ctx, text }: Env, side: Side, touches: number) {
  const x = side === 0 ? 60 : W - 60
  fillBox(ctx, x - 44, 12, 88, 46, 12, 'rgba(8,26,52,0.6)')
  for (let i = 0; i < 3; i++) {
    disc(ctx, x - 20 + 20 * i, 28, 6.5, i >= touches ? 'rgba(255,255,255,0.25)' : touches === 3 ? '#ff8a5c' : '#ffe08a')
  }
  text('touches', x, 47, 12, '#fff')
}
