import { type Ctx, disc, line, paste, stops, stroke } from '../../../kit/basics/draw'
import { wrap as wrapTo } from '../../../kit/basics/number'
import { glow } from '../../../kit/paint/light'
import { ground, H, W, wdx, wrap } from '../planet'
import { type Game, onScreen } from '../rules'
import { drawAbductor, drawColonist, drawMutant, drawShip } from './cast'
import { drawHud } from './hud'
import type { View } from './view'

/** Pixels between two points of the surface line. */
const SAMPLE = 8
/** Pixels that the moon drifts until it comes in again at the right. */
const MOON_WAY = W + 200

export function drawGame(ctx: Ctx, game: Game, view: View) {
  const { t } = view
  paste(ctx, view.sky, 0, 0)
  drawStars(ctx, view)
  drawMoon(ctx, view)
  drawHills(ctx, view)
  drawGround(ctx, game, view)
  for (const colonist of game.colonists) {
    if (onScreen(game, colonist.x, 20)) drawColonist(ctx, colonist, wdx(colonist.x, game.camX))
  }
  for (const enemy of game.enemies) {
    if (!onScreen(game, enemy.x, 30)) continue
    const draw = enemy.k === 'mutant' ? drawMutant : drawAbductor
    draw(ctx, enemy, wdx(enemy.x, game.camX), t)
  }
  drawShots(ctx, game)
  if (game.dying <= 0 && (game.ship.inv <= 0 || Math.floor(12 * t) % 2 === 0)) {
    drawShip(ctx, game.ship, wdx(game.ship.x, game.camX), t)
  }
  drawHud(ctx, game, view)
}

function drawStars(ctx: Ctx, { stars, pan, t }: View) {
  ctx.fillStyle = '#fff'
  for (const star of stars) {
    const x = wrap(star.x - star.p * pan)
    if (x > W) continue
    ctx.globalAlpha = 0.4 + 0.4 * Math.sin(2 * t + star.x)
    ctx.fillRect(x, star.y, star.s, star.s)
  }
  ctx.globalAlpha = 1
}

function drawMoon(ctx: Ctx, { pan }: View) {
  const x = wrapTo(740 - 0.05 * pan, MOON_WAY) - 100
  disc(ctx, x, 170, 46, 'rgba(255,180,120,0.25)')
  ctx.fillStyle = 'rgba(60,20,60,0.16)'
  for (const [dx, dy, r] of [
    [-16, -12, 10],
    [14, 8, 13],
    [-12, 22, 6],
    [16, -24, 6],
  ])
    disc(ctx, x + dx, 170 + dy, r)
}

/** Begins a path along a line of heights, closed below the canvas. */
function landPath(ctx: Ctx, height: (sx: number) => number) {
  ctx.beginPath()
  ctx.moveTo(-SAMPLE, H + 9)
  for (let sx = -SAMPLE; sx <= W + SAMPLE; sx += SAMPLE) ctx.lineTo(sx, height(sx))
  ctx.lineTo(W + SAMPLE, H + 9)
  ctx.closePath()
}

function drawHills(ctx: Ctx, { pan, hills }: View) {
  const from = 0.35 * pan
  landPath(ctx, sx => 470 - 24 * Math.sin((sx + from) / 97) - 13 * Math.sin((sx + from) / 41 + 2))
  ctx.fillStyle = hills
  ctx.fill()
}

function drawGround(ctx: Ctx, { camX }: Game, { soil }: View) {
  landPath(ctx, sx => ground(camX + sx))
  ctx.fillStyle = soil
  ctx.fill()
  stroke(ctx, 'rgba(255,150,90,0.22)', 9)
  stroke(ctx, '#ffb070', 2)
}

function drawShots(ctx: Ctx, { bullets, lasers, camX }: Game) {
  for (const { x, y } of bullets) {
    const sx = wdx(x, camX)
    glow(ctx, sx, y, 10, '#ff7a3c')
    disc(ctx, sx, y, 3.5, '#ff9a6b')
  }
  for (const { x, y, dir, len, life } of lasers) {
    ctx.globalAlpha = Math.min(1, 3 * life)
    const sx = wdx(x, camX)
    const light = stops(ctx.createLinearGradient(sx, 0, sx + dir * Math.max(1, len), 0), {
      0: '#fff',
      1: 'rgba(120,216,255,0)',
    })
    line(ctx, light, 3, sx, y, sx + dir * len, y)
  }
  ctx.globalAlpha = 1
}
