import type { Env } from '../../../contract'
import type { Ctx } from '../../../kit/basics/draw'
import type { Game } from '../rules'
import { drawCard, drawDex, drawHints, drawLoss, drawMeter, drawReel, drawTop } from './panels'
import { drawDock, drawLake, drawLine } from './scene'
import type { View } from './view'

export function draw(ctx: Ctx, env: Env, game: Game, view: View, held: boolean) {
  drawLake(ctx, view)
  drawDock(ctx, game)
  drawLine(ctx, game, view)
  drawTop(env, game)
  if (game.phase === 'aim') drawMeter(env, game)
  if (game.phase === 'reel') drawReel(env, game, view, held)
  if (game.card) drawCard(env, game.card, view)
  if (game.phase === 'result') drawLoss(env, game)
  if (view.dexOpen) drawDex(env, game.dex, view)
  else drawHints(env, view)
}
