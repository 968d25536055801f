/** Paints whatever the game shows: the menu, a world's card, or the play view. */
import { type Ctx, makeCanvas, type Picture, pastePart, stops } from '../../../kit/basics/draw'
import type { Game } from '../sim/game'
import { VH, VW } from '../sim/grid'
import { PHYS } from '../sim/hero'
import { drawEnemy } from './creatures'
import { drawFox } from './fox'
import { drawBG } from './scenery'
import { drawCard, drawHUD, drawMenu, drawWorldClear } from './screens'
import { drawCheckpoints, drawGoal, drawItem, drawPlats, drawSeedEmber } from './things'
import { drawTiles } from './tiles'
import type { View } from './view'

/** A dead hero may lie this far below the view, and the darkness still covers it. */
const BELOW = 100

export function drawGame(ctx: Ctx, game: Game, view: View) {
  const { goalSeq, levelIdx, state, world } = game
  if (state === 'menu') return drawMenu(ctx, game, view)
  if (state === 'intro') return drawCard(ctx, view, `WORLD ${levelIdx + 1}`, world.def.name, game.lives)
  drawWorld(ctx, game, view)
  if (state === 'goal' && goalSeq?.phase === 'tally') drawWorldClear(ctx, game, view)
}

function drawWorld(ctx: Ctx, game: Game, view: View) {
  const { cam, entities, hero, state, time, world } = game
  // A shaken view is off by parts of a pixel: smoothing the painted pictures then costs more than all the rest.
  ctx.imageSmoothingEnabled = false
  drawBG(ctx, world.theme, cam.x, time)
  // Behind the tiles: what leaves a crate comes out of it.
  for (const entity of entities) if (entity.kind === 'item' && entity.emerge > 0) drawItem(ctx, entity, cam.x)
  drawTiles(ctx, game, view.strips)
  drawPlats(ctx, game)
  drawCheckpoints(ctx, game)
  drawGoal(ctx, game)
  for (const entity of entities) if (entity.kind === 'item' && entity.emerge <= 0) drawItem(ctx, entity, cam.x)
  for (const entity of entities) if (entity.kind === 'enemy') drawEnemy(ctx, entity, cam.x)
  if (state !== 'won' && !(hero.dead && hero.y > VH + 30)) drawPlayer(ctx, game)
  for (const entity of entities)
    if (entity.kind === 'seed' || entity.kind === 'ember') drawSeedEmber(ctx, entity, cam.x)
  if (world.theme.dark) drawDarkness(ctx, game, view)
  drawHUD(ctx, game, view)
}

function drawPlayer(ctx: Ctx, { cam, hero }: Game) {
  const { anim, dead, face, growFx, inv, onGround, power, vx, vy } = hero
  if (inv > 0 && !dead && Math.floor(14 * inv) % 2) return
  const scale = (hero.h / 38) * (growFx > 0 ? 1 + 0.08 * Math.sin(40 * growFx) : 1)
  const pose = { t: dead ? 0 : anim, run: Math.abs(vx) / PHYS.walk, air: !onGround, vy, power }
  drawFox(ctx, hero.x + hero.w / 2 - cam.x, hero.y + hero.h, scale, face, pose)
}

/** One picture with the light in its middle, laid over the view so that the light falls on the hero. */
function drawDarkness(ctx: Ctx, { cam, hero }: Game, view: View) {
  view.darkness ??= paintDarkness()
  const { w, h } = view.darkness
  const x = Math.round(hero.x + hero.w / 2 - cam.x - w / 2)
  const y = Math.round(Math.min(VH + BELOW, hero.y + hero.h / 2) - h / 2)
  pastePart(ctx, view.darkness, -x, -y, VW, VH, 0, 0, VW, VH)
}

function paintDarkness(): Picture {
  const canvas = makeCanvas(2 * VW, 2 * (VH + BELOW))
  const { w, h } = canvas
  const ctx = canvas.ctx
  ctx.fillStyle = stops(ctx.createRadialGradient(w / 2, h / 2, 120, w / 2, h / 2, 520), {
    0: 'rgba(0,0,0,0)',
    1: 'rgba(0,0,0,0.55)',
  })
  ctx.fillRect(0, 0, w, h)
  return canvas
}
