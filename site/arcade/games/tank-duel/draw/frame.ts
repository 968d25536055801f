import type { Env } from '../../../contract'
import { at, type Ctx, disc, fillBox, line, paste, stroke } from '../../../kit/basics/draw'
import type { Point } from '../../../kit/basics/geometry'
import { TAU } from '../../../kit/basics/number'
import { textIn } from '../../../kit/basics/text'
import { glow } from '../../../kit/paint/light'
import { helpStrip } from '../../../kit/play/hud'
import type { Game, Shell } from '../game'
import { HP, living } from '../rules'
import type { Tank } from '../tanks'
import { drawWalls, floor } from './ground'
import { drawTank, drawWreck } from './tanks'

const GREEN = '#6dbb3c'
const DARK_GREEN = '#2f5a18'
const PALE_GREEN = '#d8ff9a'
const PALE_RED = '#ffb3a0'
const HINT = 'Drive: arrows/WASD · Fire: Space or click · Shells bounce once off steel — watch your own!'
/** Pixels that a tank drives between two prints of its treads. */
const PRINT = 5
/** So many prints are seen at a time. */
const PRINTS = 400

/** What only the screen knows. */
export type View = {
  env: Env
  /** The prints that treads have left, the oldest first, and how far each tank had driven at its last one. */
  prints: (Point & { a: number })[]
  printed: Map<Tank, number>
  /** Where the pointer, or the last tap, aims. */
  cross: Point
  t: number
  /** Seconds left of the round card, and of the help strip. */
  banner: number
  hintT: number
  best: { readonly value: number }
}

export function makeView(env: Env, best: View['best']): View {
  return { env, prints: [], printed: new Map(), cross: { x: 0, y: 0 }, t: 0, banner: 0, hintT: 6, best }
}

export function advanceView(view: View, game: Game, dt: number) {
  view.t += dt
  view.hintT -= dt
  view.banner -= dt
  for (const tank of [game.player, ...living(game)]) leavePrint(view, tank)
  for (const { x, y, hp } of game.enemies) {
    if (hp > 0 || view.env.rand(0, 1) > 7 * dt) continue
    view.env.fx.burst(x, y, '#3a3a3a', 1, 16, { gravity: -50, size: 7, life: 1.1 })
  }
}

function leavePrint({ prints, printed }: View, tank: Tank) {
  const last = printed.get(tank) ?? 0
  if (Math.abs(tank.tread - last) < PRINT) return
  printed.set(tank, tank.tread)
  prints.push({ x: tank.x, y: tank.y, a: tank.a })
  if (prints.length > PRINTS) prints.shift()
}

/** A new round begins on fresh ground. */
export function startRound(view: View) {
  view.banner = 2
  view.printed.clear()
  view.prints = []
}

export function drawGame(ctx: Ctx, game: Game, view: View) {
  const { player, enemies } = game
  const { t } = view
  paste(ctx, floor(), 0, 0)
  drawPrints(ctx, view.prints)
  drawWalls(ctx, game.grid)
  for (const enemy of enemies) {
    const { ty, hp, flash } = enemy
    at(ctx, enemy, () => {
      if (hp <= 0) return drawWreck(ctx, enemy, t)
      drawTank(ctx, enemy, ty.col, ty.dark, flash > 0)
      ctx.fillStyle = '#ffd84f'
      if (ty.hp > 1) for (let i = 0; i < hp; i++) ctx.fillRect(8 * i - 4 * hp + 1, -26, 6, 3)
    })
  }
  at(ctx, player, () => {
    if (player.hp <= 0) drawWreck(ctx, player, t)
    else if (player.inv <= 0 || Math.floor(12 * t) % 2) drawTank(ctx, player, GREEN, DARK_GREEN)
  })
  for (const shell of game.shells) drawShell(ctx, shell)
  if (game.aimMouse && player.hp > 0) drawCrosshair(ctx, view.cross)
  drawHud(ctx, game, view)
}

/** All in one path: a canvas of their own would be copied whenever a tank moves. */
function drawPrints(ctx: Ctx, prints: View['prints']) {
  ctx.beginPath()
  for (const { x, y, a } of prints) {
    const cos = Math.cos(a)
    const sin = Math.sin(a)
    for (const from of [-14.5, 7.5]) {
      ctx.moveTo(x - 12.5 * cos - from * sin, y - 12.5 * sin + from * cos)
      ctx.lineTo(x - 12.5 * cos - (from + 7) * sin, y - 12.5 * sin + (from + 7) * cos)
    }
  }
  stroke(ctx, 'rgba(25,28,10,0.13)', 3)
}

function drawShell(ctx: Ctx, { x, y, vx, vy, owner }: Shell) {
  const color = owner === 'p' ? PALE_GREEN : PALE_RED
  line(ctx, 'rgba(255,250,225,0.45)', 3, x, y, x - 0.05 * vx, y - 0.05 * vy)
  glow(ctx, x, y, 12, color)
  disc(ctx, x, y, 4, color)
}

function drawCrosshair(ctx: Ctx, { x, y }: Point) {
  ctx.strokeStyle = 'rgba(255,255,235,0.75)'
  ctx.lineWidth = 1.6
  ctx.beginPath()
  ctx.arc(x, y, 9, 0, TAU)
  for (const [dx, dy] of [
    [1, 0],
    [0, 1],
  ]) {
    ctx.moveTo(x - 14 * dx, y - 14 * dy)
    ctx.lineTo(x + 14 * dx, y + 14 * dy)
  }
  ctx.stroke()
}

function drawHud(ctx: Ctx, game: Game, view: View) {
  const { env, banner, hintT } = view
  const { W, H } = env
  const panel = (x: number, y: number, w: number, h: number, r: number) => {
    fillBox(ctx, x, y, w, h, r, 'rgba(14,18,8,0.72)')
  }
  panel(8, 6, 330, 28, 8)
  env.text('TANK DUEL', 20, 20, 15, PALE_GREEN, 'left')
  textIn(env, 74, `Round ${game.round}`, 130, 20, 15, '#fff', 'left')
  env.text(`Foes ${living(game).length}`, 210, 20, 15, PALE_RED, 'left')
  for (let i = 0; i < HP; i++) {
    ctx.fillStyle = i < game.player.hp ? GREEN : 'rgba(255,255,255,0.16)'
    ctx.fillRect(280 + 17 * i, 14, 13, 13)
  }
  if (banner > 0) {
    ctx.globalAlpha = Math.min(1, 1.5 * banner)
    panel(W / 2 - 160, H / 2 - 40, 320, 80, 14)
    env.text(`ROUND ${game.round}`, W / 2, H / 2 - 10, 36, PALE_GREEN)
    env.text(`Best round: ${Math.max(view.best.value, game.round)}`, W / 2, H / 2 + 22, 14, '#fff')
    ctx.globalAlpha = 1
  }
  if (game.round === 1) helpStrip(env, hintT, HINT, H - 22, 14)
}
