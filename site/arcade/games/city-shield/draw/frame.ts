import { type Ctx, paste, stroke } from '../../../kit/basics/draw'
import { TAU } from '../../../kit/basics/number'
import { type Game, isArmed } from '../rules'
import { drawBlasts, drawBomber, drawCrate, drawInterceptors, drawMissiles, drawRings } from './flying'
import { drawHud } from './hud'
import { drawBattery, drawCity, drawStars } from './scenery'
import type { View } from './view'

export function drawGame(ctx: Ctx, game: Game, view: View) {
  const { t } = view
  paste(ctx, view.sky, 0, 0)
  drawStars(ctx, view.stars, t)
  paste(ctx, view.land, 0, 0)
  game.cities.forEach((city, i) => void drawCity(ctx, city, i, t))
  game.bases.forEach((base, i) => void drawBattery(view.env, base, 'ASD'[i], game.cross))
  for (const bomber of game.bombers) drawBomber(ctx, bomber, t)
  drawMissiles(ctx, game.missiles, t)
  drawInterceptors(ctx, game.interceptors)
  ctx.globalCompositeOperation = 'lighter'
  drawBlasts(ctx, game.blasts)
  drawRings(ctx, view.rings)
  ctx.globalCompositeOperation = 'source-over'
  for (const crate of game.crates) drawCrate(ctx, crate)
  drawCross(ctx, game, t)
  drawHud(ctx, game, view)
}

function drawCross(ctx: Ctx, game: Game, t: number) {
  const { x, y } = game.cross
  ctx.beginPath()
  ctx.arc(x, y, (game.mega > 0 ? 13 : 9) + 1.5 * Math.sin(6 * t), 0, TAU)
  for (const [dx, dy] of [
    [1, 0],
    [-1, 0],
    [0, 1],
    [0, -1],
  ]) {
    ctx.moveTo(x + 5 * dx, y + 5 * dy)
    ctx.lineTo(x + 16 * dx, y + 16 * dy)
  }
  // A dark edge keeps it in sight over a blast.
  stroke(ctx, 'rgba(10,4,30,0.55)', 4.5)
  stroke(ctx, !isArmed(game) ? '#ff7675' : game.mega > 0 ? '#ff9ff3' : '#fff', 2)
}
