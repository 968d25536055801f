/*
 * Paints one frame from the game's state and the view's, from back to front, changing neither.
 * Each hole is finished before the next: mound, then whatever stands in it, then the lip that
 * covers its foot. Flying helmets, the hammer and the HUD come last and lie over all holes.
 */
import type { Ctx } from '../../../kit/basics/draw'
import { type Game, type Hole, popOf } from '../rules'
import { drawBomb, drawHammer, drawHelmet, drawMole } from './figures'
import { drawHud } from './hud'
import { drawLip, drawMound, drawScenery } from './scenery'
import type { View } from './view'

export function drawGame(game: Game, view: View) {
  const { env, hammer, helmets } = view
  const { ctx } = env
  drawScenery(ctx, view)
  for (const hole of game.holes) {
    drawMound(ctx, hole)
    drawItem(ctx, hole, view)
    drawLip(ctx, hole)
  }
  for (const { x, y, angle } of helmets) drawHelmet(ctx, x, y, angle)
  drawHammer(ctx, hammer.x, hammer.y, hammer.angle)
  drawHud(ctx, game, view)
}

/** What stands in the hole, as much of it as shows above the ground. */
function drawItem(ctx: Ctx, { x, y, item }: Hole, { t, hammer }: View) {
  if (!item) return
  ctx.save()
  ctx.beginPath()
  ctx.rect(x - 80, y - 170, 160, 170)
  ctx.clip()
  // Fully up, the top is 90 above the ground; fully down it is 10 below, where the clip hides the
  // body.
  const top = y + 10 - 100 * popOf(item)
  if (item.type === 'bomb') drawBomb(ctx, x, top, t)
  else drawMole(ctx, x, top, item, t, { x: hammer.x - x, y: hammer.y - top })
  ctx.restore()
}
