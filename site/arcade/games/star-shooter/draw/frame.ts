import type { Env } from '../../../contract'
import { at, type Ctx, disc, fillBox, ring, stroke } from '../../../kit/basics/draw'
import { glow } from '../../../kit/paint/light'
import { stamp } from '../../../kit/paint/stamp'
import { BOMB_TIME, type Game, ITEMS, type Item } from '../rules'
import { drawBoss, drawEnemy, drawShip } from './cast'
import { drawHud } from './hud'
import { drawSpace } from './space'
import type { View } from './view'

export function drawGame(ctx: Ctx, game: Game, view: View) {
  const { me, boss, t } = game
  drawSpace(ctx, view.space)
  for (const item of game.items) drawItem(view.env, item)
  for (const enemy of game.enemies) at(ctx, enemy, () => drawEnemy(ctx, enemy))
  if (boss) at(ctx, boss, () => drawBoss(ctx, boss))
  drawLights(ctx, game, view)
  for (const { x, y, r } of game.ebullets) stamp(ctx, `bullet ${r}`, 6 * r, 6 * r, own => paintBullet(own, r), x, y)
  if (game.bombFx > 0) {
    ring(ctx, me, 1400 * (BOMB_TIME - game.bombFx), `rgba(255,255,255,${game.bombFx})`, 8)
  }
  if (!game.over && (me.inv <= 0 || Math.floor(12 * me.inv) % 2)) {
    at(ctx, me, () => drawShip(ctx, view.bank, t, me.shield))
  }
  drawHud(ctx, game, view)
}

function drawItem({ ctx, text }: Env, { x, y, kind, t }: Item) {
  const { col } = ITEMS[kind]
  ctx.globalAlpha = 0.3
  disc(ctx, x, y, 18 + 3 * Math.sin(5 * t), col)
  ctx.globalAlpha = 1
  fillBox(ctx, x - 12, y - 12, 24, 24, 6)
  stroke(ctx, '#fff', 2)
  text(kind, x, y + 1, 16, '#111')
}

/** Shots and thruster sparks brighten what is behind them. */
function drawLights(ctx: Ctx, { shots, rapid }: Game, { parts }: View) {
  ctx.save()
  ctx.globalCompositeOperation = 'lighter'
  const color = rapid > 0 ? '#fff6c8' : '#ffeaa7'
  for (const { x, y } of shots) stamp(ctx, `shot ${color}`, 16, 28, own => paintShot(own, color), x, y)
  for (const { x, y, life, col } of parts) {
    ctx.globalAlpha = Math.min(1, 3 * life)
    ctx.fillStyle = col
    ctx.fillRect(x - 2, y - 2, 4, 4)
  }
  ctx.restore()
}

function paintShot(ctx: Ctx, color: string) {
  fillBox(ctx, -4, -9, 8, 18, 4, 'rgba(255,159,67,0.35)')
  fillBox(ctx, -2, -7, 4, 14, 2, color)
}

function paintBullet(ctx: Ctx, r: number) {
  glow(ctx, 0, 0, 2.4 * r, '#ff4757')
  disc(ctx, 0, 0, r, '#ff4757')
  disc(ctx, 0, 0, 0.45 * r, '#ffd5da')
}
