import type { Env } from '../../../contract'
import { type Ctx, disc, fillBox, ring, shade, stops, stroke } from '../../../kit/basics/draw'
import { ease } from '../../../kit/basics/ease'
import type { Point, Rect } from '../../../kit/basics/geometry'
import { textIn } from '../../../kit/basics/text'
import { follow, glow, type Trail } from '../../../kit/paint/light'
import { stamp } from '../../../kit/paint/stamp'
import { helpStrip } from '../../../kit/play/hud'
import { HARD, LEVELS } from '../levels'
import { G_BOT, G_TOP, H, MR, PR, W } from '../rink'
import { type Match, pace, type Side, WIN } from '../rules'
import { BLUE, drawRink, GREEN, PINK, RED } from './rink'

const COLORS: Record<Side, string> = { me: BLUE, ai: PINK }
const GOLD = '#ffd36b'
const ORANGE = '#ff8a2a'
/** A puck above this share of its top speed burns. */
const HOT = 0.8
const TRAIL_TIME = 14 / 60
const RING_TIME = 0.4

export const BOXES: Rect[] = LEVELS.map((_, i) => ({ x: 110 + 148 * i, y: 290, w: 132, h: 90 }))

/** What only the screen knows; `msgT`, `hintT` and every `left` are seconds left. */
export type View = {
  t: number
  msg: string
  msgT: number
  hintT: number
  trail: Trail
  pulse: Record<Side, number>
  /** The last goal's scorer. */
  flash: { side: Side; left: number }
  rings: (Point & { color: string; r: number; left: number })[]
}

export const makeView = (): View => ({
  t: 0,
  msg: '',
  msgT: 0,
  hintT: 6,
  trail: [],
  pulse: { me: 0, ai: 0 },
  flash: { side: 'me', left: 0 },
  rings: [],
})

export function say(view: View, msg: string, time: number) {
  view.msg = msg
  view.msgT = time
}

export function addRing(view: View, { x, y }: Point, color: string, r: number) {
  view.rings.push({ x, y, color, r, left: RING_TIME })
}

export function advanceView(view: View, match: Match | undefined, dt: number) {
  view.t += dt
  view.msgT -= dt
  view.flash.left = Math.max(0, view.flash.left - dt)
  for (const side of ['me', 'ai'] as const) view.pulse[side] = Math.max(0, view.pulse[side] - 4 * dt)
  for (const ring of view.rings) ring.left -= dt
  view.rings = view.rings.filter(({ left }) => left > 0)
  if (!match) return
  view.hintT -= dt
  if (match.countdown > 0) view.trail = []
  else follow(view.trail, match.puck, view.t, TRAIL_TIME)
}

export function drawMatch(env: Env, match: Match, view: View) {
  const { ctx } = env
  drawRink(ctx)
  drawFlash(ctx, view)
  drawRings(ctx, view)
  drawTrail(ctx, match, view)
  drawPuck(ctx, match)
  for (const side of ['me', 'ai'] as const) drawMallet(ctx, match[side], COLORS[side], view.pulse[side])
  drawHud(env, match)
  drawMessage(env, match, view)
  helpStrip(env, view.hintT, 'Move / drag to steer your blue mallet — first to 7', H - 74)
}

function drawFlash(ctx: Ctx, { flash }: View) {
  if (!flash.left) return
  ctx.globalAlpha = 0.6 * flash.left
  if (flash.side === 'me') glow(ctx, W, H / 2, 380, GREEN)
  else glow(ctx, 0, H / 2, 380, RED)
  ctx.globalAlpha = 1
}

function drawRings(ctx: Ctx, { rings }: View) {
  ctx.save()
  for (const { x, y, color, r, left } of rings) {
    ctx.globalAlpha = left / RING_TIME
    ring(ctx, { x, y }, 8 + r * ease(1 - left / RING_TIME), color, 1 + (4 * left) / RING_TIME)
  }
  ctx.restore()
}

function drawTrail(ctx: Ctx, match: Match, { trail, t }: View) {
  ctx.fillStyle = pace(match) > HOT ? ORANGE : GOLD
  for (const place of trail) {
    const fresh = 1 - (t - place.t) / TRAIL_TIME
    ctx.globalAlpha = 0.4 * fresh
    disc(ctx, place.x, place.y, 3 + 12 * fresh)
  }
  ctx.globalAlpha = 1
}

function drawPuck(ctx: Ctx, match: Match) {
  const { x, y, ang } = match.puck
  if (pace(match) > HOT) glow(ctx, x, y, 46, ORANGE)
  disc(ctx, x + 3, y + 5, PR, 'rgba(0,0,0,0.35)')
  ctx.save()
  ctx.translate(x, y)
  ctx.rotate(ang)
  stamp(ctx, 'puck', 40, 40, own => {
    disc(own, 0, 0, PR, GOLD)
    disc(own, 0, 0, PR - 3, '#171b2c')
    own.strokeStyle = GOLD
    own.lineWidth = 2.5
    own.beginPath()
    own.arc(0, 0, 8.5, 0, 4)
    own.stroke()
  })
  ctx.restore()
}

function drawMallet(ctx: Ctx, { x, y }: Point, color: string, pulse: number) {
  glow(ctx, x, y, 52 + 22 * pulse, color)
  disc(ctx, x + 4, y + 7, MR, 'rgba(0,0,0,0.4)')
  ctx.save()
  ctx.translate(x, y)
  ctx.scale(1 + 0.08 * pulse, 1 + 0.08 * pulse)
  stamp(ctx, `mallet ${color}`, 70, 70, own => {
    const dark = shade(color, -95)
    const body = stops(own.createRadialGradient(-10, -12, 4, 0, 0, MR), { 0: shade(color, 45), 0.55: color, 1: dark })
    disc(own, 0, 0, MR, body)
    stroke(own, 'rgba(255,255,255,0.55)', 1.5)
    ring(own, { x: 0, y: 0 }, 21, dark, 3)
    disc(own, 2, 3, 13.5, 'rgba(0,0,0,0.3)')
    const knob = stops(own.createRadialGradient(-4, -5, 1, 0, 0, 13), {
      0: '#ffffff',
      0.45: shade(color, 35),
      1: shade(color, -50),
    })
    disc(own, 0, 0, 13, knob)
  })
  ctx.restore()
}

function drawHud({ ctx, text }: Env, match: Match) {
  const { goals, level, rally } = match
  fillBox(ctx, W / 2 - 66, 22, 132, 46, 14, 'rgba(4,8,22,0.78)')
  stroke(ctx, 'rgba(160,190,255,0.35)', 1.5)
  text(goals.me, W / 2 - 34, 46, 34, BLUE)
  text('–', W / 2, 45, 26, '#9fb0d8')
  text(goals.ai, W / 2 + 34, 46, 34, PINK)
  const { name, col } = LEVELS[level]
  text(rally >= 3 ? `${name}  •  rally ${rally}` : name, W / 2, 83, 15, col)
  for (let i = 0; i < WIN; i++) {
    for (const [side, dir] of [
      ['me', -1],
      ['ai', 1],
    ] as const) {
      disc(ctx, W / 2 + dir * (82 + 15 * i), 45, 5, i < goals[side] ? COLORS[side] : 'rgba(160,190,255,0.2)')
    }
  }
  const share = pace(match)
  fillBox(ctx, W / 2 - 62, H - 33, 124, 10, 5, 'rgba(4,8,22,0.7)')
  fillBox(ctx, W / 2 - 60, H - 31, Math.max(10, 120 * Math.min(1, share)), 6, 3, share > HOT ? ORANGE : BLUE)
}

function drawMessage({ ctx, text }: Env, { countdown }: Match, { msg, msgT }: View) {
  const shown = msgT > 0 ? msg : countdown > 0.6 ? 'Ready…' : countdown > 0 ? 'GO!' : ''
  if (!shown) return
  const size = msgT > 0 ? 1 + 1.5 * Math.max(0, msgT - 1) : 1
  ctx.save()
  ctx.translate(W / 2, 180)
  ctx.scale(size, size)
  text(shown, 2, 3, 40, 'rgba(0,0,0,0.55)')
  text(shown, 0, 0, 40, shown.startsWith('AI') ? RED : '#ffffff')
  ctx.restore()
}

export function drawMenu(env: Env, view: View, sel: number, open: number, wins: readonly number[]) {
  const { ctx, text } = env
  drawRink(ctx)
  fillBox(ctx, 84, 92, W - 168, 420, 26, 'rgba(5,9,24,0.82)')
  text('AIR HOCKEY', W / 2, 162, 54, BLUE)
  text('Choose your opponent', W / 2, 226, 22, '#d6e2ff')
  LEVELS.forEach(({ name, col }, i) => {
    const { x, y, w, h } = BOXES[i]
    const locked = i >= open
    ctx.globalAlpha = locked ? 0.45 : 1
    fillBox(ctx, x, y, w, h, 14, i === sel ? '#2b3a70' : '#141d40')
    stroke(ctx, col, i === sel ? 4 : 2)
    textIn(env, w - 16, `${i + 1}. ${name}`, x + w / 2, y + 34, 24, col)
    text(locked ? `Beat ${LEVELS[HARD].name}` : `Wins: ${wins[i]}`, x + w / 2, y + 66, 15, '#d6e2ff')
    ctx.globalAlpha = 1
  })
  text('Tap a box or press 1 – 4', W / 2, 420, 18)
  text('Bonuses: bank shots, long rallies, rockets, streaks and shutouts', W / 2, 450, 15, '#a9badf')
  if (view.msgT > 0) text(view.msg, W / 2, 484, 18, PINK)
}

/** The middle of a goal's mouth, or where the puck went in. */
export const mouthOf = (side: Side, y = (G_TOP + G_BOT) / 2): Point => ({ x: side === 'me' ? W - 10 : 10, y })
