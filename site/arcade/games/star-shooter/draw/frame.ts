import type { Env } from '../../../contract'
import { at, type Ctx, disc, fillBox, ring, stroke } from '../../../kit/basics/draw'
import { clamp } from '../../../kit/basics/number'
import { glow } from '../../../kit/paint/light'
import { stamp } from '../../../kit/paint/stamp'
import { closing } from '../../../kit/play/pace'
import { BOMB_TIME, type Game, ITEMS, type Item, type Mover } from '../rules'
import { drawBoss, drawEnemy, drawShip } from './cast'
import { drawHud } from './hud'
import { advanceSpace, drawSpace, makeSpace, type Space } from './space'

const SPARK_LIFE = 0.25
/** The speed at which the ship leans over fully. */
const FULL_BANK = 360

/** What only the screen knows. */
export type View = {
  env: Env
  space: Space
  /** Sparks of the thruster. */
  parts: (Mover & { life: number; col: string })[]
  /** Seconds to the next spark. */
  sparkT: number
  /** How far the ship leans over, from -1 to 1, and where it was in the last frame. */
  bank: number
  lastX: number
  banner: string
  sub: string
  /** Seconds left of the banner, and of the help strip. */
  bannerT: number
  hint: number
  /** From 1, when the multiplier has risen, to 0. */
  chainPop: number
  /** The record when the round began. */
  bestWave: number
}

export function makeView(env: Env, bestWave: number): View {
  const clocks = { sparkT: 0, bannerT: 0, hint: 5, chainPop: 0 }
  return { env, space: makeSpace(env), parts: [], bank: 0, lastX: env.W / 2, banner: '', sub: '', ...clocks, bestWave }
}

export function announce(view: View, banner: string, sub: string, seconds: number) {
  Object.assign(view, { banner, sub, bannerT: seconds })
}

export function advanceView(view: View, { me }: Game, dt: number) {
  const { env, parts } = view
  view.hint -= dt
  view.bannerT -= dt
  view.chainPop = Math.max(0, view.chainPop - 3 * dt)
  advanceSpace(view.space, dt, env)
  for (const part of parts) {
    part.x += part.vx * dt
    part.y += part.vy * dt
    part.life -= dt
  }
  view.parts = parts.filter(({ life }) => life > 0)
  for (view.sparkT -= dt; view.sparkT < 0; view.sparkT += 1 / 60) {
    const col = env.rand(0, 1) < 0.5 ? '#ff9f43' : '#feca57'
    const [x, vx, vy] = [me.x + env.rand(-3, 3), env.rand(-20, 20), env.rand(140, 220)]
    view.parts.push({ x, y: me.y + 18, vx, vy, life: SPARK_LIFE, col })
  }
  if (!dt) return
  const lean = clamp((me.x - view.lastX) / (FULL_BANK * dt), -1, 1)
  view.bank += (lean - view.bank) * closing(10, dt)
  view.lastX = me.x
}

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
