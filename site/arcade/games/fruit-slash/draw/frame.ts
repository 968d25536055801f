import type { Env } from '../../../contract'
import { type Ctx, disc, line, ring } from '../../../kit/basics/draw'
import { ease } from '../../../kit/basics/ease'
import type { Point } from '../../../kit/basics/geometry'
import { glow } from '../../../kit/paint/light'
import { type Best, helpStrip } from '../../../kit/play/hud'
import { type Game, MISSES, W } from '../rules'
import { drawBoard, drawSplat } from './board'
import { cross, drawHalf, drawItem } from './fruit'

const H = 600
/** Seconds for which a movement of the blade shows. */
export const TRAIL_LIFE = 0.18
const GOLD = '#ffd84a'
const HELP = "Swipe through the fruit! Avoid the bombs ✖ — 3 drops and you're out"

/** What only the screen knows. */
export type View = {
  t: number
  best: Best
  hintT: number
  /** Each movement of a blade. */
  trail: { from: Point; to: Point; life: number }[]
  /** The keyboard's blade, and how its ring shows. */
  blade: Point
  ring: 'none' | 'moving' | 'cutting'
  /** Where the bomb went off. */
  blast?: Point
}

export function drawGame(ctx: Ctx, env: Env, game: Game, view: View) {
  const slow = game.freezeT > 0
  drawBoard(ctx)
  if (slow) {
    ctx.fillStyle = `rgba(255,205,70,${0.16 * Math.min(1, game.freezeT)})`
    ctx.fillRect(0, 0, W, H)
  }
  for (const splat of game.splats) drawSplat(ctx, splat)
  // Below the fruit: it must not hide what has to be cut.
  helpStrip(env, view.hintT, HELP, H / 2)
  for (const half of game.halves) drawHalf(ctx, half)
  for (const item of game.items) if (!item.delay) drawItem(ctx, item, view.t)
  if (view.blast) drawBlast(ctx, view.blast, 1.4 - game.dead)
  drawTrail(ctx, view.trail, slow ? GOLD : '#8fe9ff')
  drawBlade(ctx, view)
  drawHud(ctx, env, game, view)
}

/** Two passes: the colour, then the white of the steel. */
function drawTrail(ctx: Ctx, trail: View['trail'], color: string) {
  ctx.lineCap = 'round'
  for (const [ink, part] of [
    [color, 1],
    ['#ffffff', 0.45],
  ] as const) {
    for (const { from, to, life } of trail) {
      const young = life / TRAIL_LIFE
      ctx.globalAlpha = young
      line(ctx, ink, (2 + 8 * young) * part, from.x, from.y, to.x, to.y)
    }
  }
  ctx.globalAlpha = 1
}

function drawBlade(ctx: Ctx, { blade, ring: shown }: View) {
  if (shown === 'none') return
  const bright = shown === 'cutting'
  if (bright) glow(ctx, blade.x, blade.y, 24, '#8fe9ff')
  ring(ctx, blade, 10, bright ? '#ffffff' : 'rgba(255,255,255,0.5)', 3)
}

/** `age`: seconds since it went off. */
function drawBlast(ctx: Ctx, { x, y }: Point, age: number) {
  const k = Math.min(1, age / 0.9)
  glow(ctx, x, y, 120 + 260 * k, '#ff8a2a')
  ctx.globalAlpha = 1 - k
  disc(ctx, x, y, 90 * (1 - k), '#fff3c0')
  for (const [r, width] of [
    [520, 14],
    [330, 7],
  ]) {
    ring(ctx, { x, y }, r * ease(k), '#ffe9b0', width * (1 - k) + 1)
  }
  ctx.globalAlpha = 1
}

function drawHud(ctx: Ctx, { text }: Env, { sliced, misses, freezeT }: Game, { best }: View) {
  text('FRUIT SLASH', 18, 24, 18, GOLD, 'left')
  text(`🍉 ${sliced}`, 18, 54, 28, '#fff', 'left')
  text(`Best ${Math.max(best.value, sliced)}`, 18, 82, 15, '#f3d9b8', 'left')
  for (let i = 0; i < MISSES; i++) {
    ctx.save()
    ctx.translate(W - 112 + 40 * i, 34)
    const lost = i < misses
    if (lost) cross(ctx, 12, '#5a0d0d')
    cross(ctx, lost ? 11 : 10, lost ? '#ff4a3d' : 'rgba(255,255,255,0.22)')
    ctx.restore()
  }
  if (freezeT > 0) text(`SLOW-MO ${freezeT.toFixed(1)}`, W / 2, 30, 24, GOLD)
}
