import type { Env } from '../../../contract'
import { type Ctx, disc, fillBox, line, polygon } from '../../../kit/basics/draw'
import type { Rect } from '../../../kit/basics/geometry'
import { textIn } from '../../../kit/basics/text'
import { drawRoundCard } from '../../../kit/levels/rounds'
import { drawTrail } from '../../../kit/paint/light'
import { type Drag, drawDrag } from '../../../kit/play/drag'
import { helpStrip } from '../../../kit/play/hud'
import { BOW, canShoot, cleared, G, type Game, need, PER, ROUNDS, velFor } from '../rules'
import { drawField, drawLeaves } from './field'
import { drawArcher, drawArrow, drawBalloon, drawStuck, drawTarget } from './figures'
import type { View } from './view'

const GOLD = '#ffd34d'
const GREEN = '#6dff95'
const RED = '#ff9a8a'

export function draw(env: Env, game: Game, view: View, drag: Drag | undefined, drawing: boolean, best: string) {
  const { ctx, text } = env
  const { target, flying, aim } = game
  drawField(ctx, view)
  drawTarget(ctx, target, view.jolt)
  for (const arrow of game.arrows) drawStuck(ctx, arrow, target, game.t)
  for (const balloon of game.balloons) drawBalloon(ctx, balloon)
  drawArcher(ctx, aim, canShoot(game), view.hum)
  if (flying) {
    drawTrail(ctx, view.trail, 9, '#ffffff')
    drawArrow(ctx, flying.x, flying.y, Math.atan2(flying.vy, flying.vx), 40)
  } else if (drawing && aim.draw > 0.05) drawGuide(ctx, aim)
  drawLeaves(ctx, view)
  if (drag) drawDrag(ctx, drag, 'rgba(30,50,90,0.7)')

  drawScore(env, game)
  drawWind(env, game.wind)
  panel(ctx, { x: 320, y: 10, w: 160, h: best ? 60 : 38 })
  text(`Total ${env.getScore()}`, 400, 30, 22)
  text(best, 400, 54, 17, GOLD)
  const goal = game.round < 3 ? `Score ${need(game)} to advance` : `Moving target! Need ${need(game)}`
  drawRoundCard(env, view.card, game.round, goal, 190)
  if (!game.arrowsLeft && !flying) {
    const won = cleared(game)
    const verdict = won ? `Qualified! ${game.roundScore}` : `Out: ${game.roundScore}/${need(game)}`
    panel(ctx, { x: 220, y: 206, w: 360, h: 76 })
    text(verdict, 400, 245, 42, won ? GREEN : RED)
  }
  if (game.round === 1) {
    helpStrip(env, view.hint, 'Press & pull back (left/down), release to shoot · or ↑/↓ + hold Space', 572)
  }
}

function drawGuide(ctx: Ctx, { a, draw }: Game['aim']) {
  const { vx, vy } = velFor(draw, a)
  for (let i = 1; i <= 7; i++) {
    const t = 0.04 * i
    const x = BOW.x + vx * t
    const y = BOW.y + vy * t + (G * t * t) / 2
    disc(ctx, x, y, 4.2 - 0.25 * i, 'rgba(20,40,80,0.45)')
    disc(ctx, x, y, 3 - 0.25 * i, '#fff')
  }
}

function panel(ctx: Ctx, { x, y, w, h }: Rect) {
  fillBox(ctx, x, y, w, h, 14, 'rgba(20,36,66,0.88)')
}

function drawScore({ ctx, text }: Env, game: Game) {
  panel(ctx, { x: 10, y: 10, w: 236, h: 92 })
  textIn({ ctx, text }, 208, `ARCHERY · Round ${game.round}/${ROUNDS}`, 24, 30, 18, GOLD, 'left')
  text(`Round ${game.roundScore} / ${need(game)}`, 24, 56, 20, cleared(game) ? GREEN : '#fff', 'left')
  ctx.lineCap = 'round'
  for (let i = 0; i < PER; i++) {
    const x = 28 + 42 * i
    ctx.strokeStyle = i < game.arrowsLeft ? '#ff6a55' : 'rgba(255,255,255,0.2)'
    ctx.lineWidth = 3
    ctx.beginPath()
    ctx.moveTo(x, 83)
    ctx.lineTo(x + 28, 83)
    ctx.moveTo(x + 21, 77)
    ctx.lineTo(x + 28, 83)
    ctx.lineTo(x + 21, 89)
    ctx.moveTo(x - 2, 78)
    ctx.lineTo(x + 4, 83)
    ctx.lineTo(x - 2, 88)
    ctx.stroke()
  }
}

function drawWind({ ctx, text }: Env, wind: number) {
  panel(ctx, { x: 634, y: 10, w: 156, h: 92 })
  text('WIND', 712, 29, 18, '#a9d4ff')
  const length = Math.min(70, 0.45 * Math.abs(wind))
  const way = wind < 0 ? -1 : 1
  const end = 712 + (way * length) / 2
  const color = length > 45 ? '#ff9a5a' : '#fff'
  ctx.lineCap = 'round'
  line(ctx, color, 5, 712 - (way * length) / 2, 54, end, 54)
  if (length >= 2) polygon(ctx, color, end + 11 * way, 54, end - 2 * way, 45, end - 2 * way, 63)
  text(`${(Math.abs(wind) / 30).toFixed(1)} m/s`, 712, 84, 19)
}
