/*
 * Paints both screens of the throwing game: the choice of levels and the play itself. What the
 * rules decide comes in through `Game`; `View` holds what is there just for show, and `moveView`
 * moves it on between paintings. Painting runs from back to front, so the order of calls decides
 * what hides what.
 */
import type { Env } from '../../../contract'
import { type Ctx, disc, fillBox, line } from '../../../kit/basics/draw'
import type { Rect } from '../../../kit/basics/geometry'
import { wrap } from '../../../kit/basics/number'
import { textIn, textWidth } from '../../../kit/basics/text'
import { drawTrail, type Trail } from '../../../kit/paint/light'
import { type Banner, makeBanner } from '../../../kit/play/banner'
import { helpStrip } from '../../../kit/play/hud'
import { binDepth, type Game, LEVELS, multiplier, NEED, RT } from '../rules'
import { project } from './camera'
import { drawOffice } from './office'
import { drawBall, drawBin, drawFan } from './things'

const YELLOW = '#ffe14d'
/** One tile for each level, with a small margin for fingers. */
export const TILES: Rect[] = Array.from({ length: LEVELS }, (_, i) => ({
  x: 110 + 120 * (i % 5),
  y: 200 + 120 * Math.floor(i / 5),
  w: 100,
  h: 100,
}))
/** Lines in the air that show the wind. */
const STREAKS = 40

/** What only the screen knows. */
export type View = {
  /** Seconds of play. */
  t: number
  hintT: number
  banner: Banner
  /** The angle of the fan's blades. */
  fanA: number
  streaks: { x: number; y: number; length: number }[]
  trail: Trail
  /** The open gesture's throw, and how far the finger has gone up. */
  pull?: { power: number; angle: number; up: number }
}

export const makeView = ({ rand, W }: Env): View => ({
  t: 0,
  hintT: 0,
  banner: makeBanner(1.8),
  fanA: 0,
  streaks: Array.from({ length: STREAKS }, () => ({ x: rand(0, W), y: rand(120, 420), length: rand(20, 60) })),
  trail: [],
})

export function moveView(view: View, wind: number, dt: number) {
  view.t += dt
  view.hintT -= dt
  view.banner.step(dt)
  // The fan turns slowly even in a calm: by 2 a second, and by 16 backwards for a wind of -2.
  view.fanA += (wind < 0 ? -1 : 1) * (2 + 7 * Math.abs(wind)) * dt
  // The 60 added and taken off again makes the range -60 to 860. A streak is at most 60 long, so
  // its jump from one side to the other happens out of sight.
  for (const streak of view.streaks) streak.x = wrap(streak.x + 90 * wind * dt + 60, 920) - 60
}

export const metres = (level: number) => `${binDepth(level).toFixed(1)} m`

export function drawSelect(env: Env, view: View, sel: number, open: number) {
  const { ctx, text, W, H } = env
  drawOffice(ctx, 7, view.t)
  ctx.fillStyle = 'rgba(12,24,40,0.74)'
  ctx.fillRect(0, 0, W, H)
  text('PAPER TOSS', W / 2, 96, 50, YELLOW)
  text('Choose a level — farther bins, stronger fan', W / 2, 146, 18)
  TILES.forEach(({ x, y, w, h }, i) => {
    // `open` is a count and `i` starts at 0: with 3 open, the fourth tile is the first locked one.
    const locked = i >= open
    fillBox(ctx, x + 2, y + 2, w - 4, h - 4, 14, i === sel ? '#2f8fc4' : locked ? 'rgba(255,255,255,0.1)' : '#2c4a66')
    ctx.strokeStyle = i === sel ? YELLOW : 'rgba(255,255,255,0.25)'
    ctx.lineWidth = i === sel ? 4 : 1.5
    // Strokes the outline that `fillBox` has left as the current path, so nothing may begin
    // another path in between.
    ctx.stroke()
    text(locked ? '🔒' : i + 1, x + w / 2, y + 42, locked ? 28 : 36)
    text(metres(i + 1), x + w / 2, y + 77, 14, locked ? '#a9b8c6' : '#e4f1fb')
  })
  text('Click a level, or arrows + Enter', W / 2, 490, 16, '#d3e2ee')
}

export function drawPlay(env: Env, game: Game, view: View) {
  const { ctx } = env
  const { ball, bin, wind, phase } = game
  drawOffice(ctx, game.wallZ, view.t)
  drawWind(ctx, wind, view)
  const aiming = phase === 'aim'
  if (aiming) drawGuide(ctx, view.pull?.angle ?? game.aimA)

  // The paper rises with the finger by at most 30 pixels, reached at 250.
  const lift = aiming && view.pull ? Math.min(30, 0.12 * view.pull.up) : 0
  const paper = () => {
    drawTrail(ctx, view.trail, 14, '#4f9fd0')
    drawBall(ctx, ball, lift)
  }
  const inBin = ball.state === 'in'
  // Past the far side of the bin the paper must be painted before it, or it would show in front. A
  // paper inside goes between the two halves, without its trail.
  const behind = !inBin && ball.z > bin.z + RT
  if (behind) paper()
  drawBin(ctx, game, 'back')
  if (inBin) drawBall(ctx, ball)
  drawBin(ctx, game, 'front')
  if (!inBin && !behind) paper()

  // A drag goes before a charge, even at power 0, as `??` passes over just null and undefined.
  if (aiming) drawPower(env, view.pull?.power ?? game.charge ?? 0, game.lastPow)
  drawHud(env, game)
  drawBanner(env, view.banner)
  if (aiming) {
    const help = 'Drag up from the paper and let go — or ←→ aim, hold Space for power. Watch the fan!'
    helpStrip(env, view.hintT, help, 576, 15)
  }
}

function drawWind(ctx: Ctx, wind: number, view: View) {
  const strength = Math.abs(wind)
  const dir = Math.sign(wind)
  if (dir) {
    ctx.strokeStyle = `rgba(255,255,255,${Math.min(0.35, 0.09 * strength)})`
    ctx.lineWidth = 2.5
    ctx.lineCap = 'round'
    // One path for all streaks: strokes of their own would add up to a brighter spot where two
    // overlap.
    ctx.beginPath()
    for (const { x, y, length } of view.streaks.slice(0, Math.ceil(9 * strength))) {
      ctx.moveTo(x, y)
      ctx.lineTo(x - dir * length, y)
    }
    ctx.stroke()
    ctx.lineCap = 'butt'
  }
  // The fan stands on the side the wind comes from, and on the left in a calm.
  drawFan(ctx, dir < 0 ? 670 : 100, 350, dir, view.fanA)
}

function drawGuide(ctx: Ctx, angle: number) {
  // A straight line on the floor stays straight in perspective, so projecting its two ends is
  // enough.
  const at = (way: number) => project({ x: way * Math.sin(angle), y: 0, z: way * Math.cos(angle) })
  const from = at(1.3)
  const to = at(4.3)
  ctx.save()
  ctx.setLineDash([12, 9])
  line(ctx, YELLOW, 3, from.x, from.y, to.x, to.y)
  ctx.restore()
}

function drawPower(env: Env, power: number, last?: number) {
  const { ctx } = env
  const bar = { x: 747, y: 200, w: 22, h: 240 }
  // Share 0 lies at y 437 and share 1 at 203, both 3 pixels inside the bar.
  const level = (share: number) => bar.y + bar.h - 3 - share * (bar.h - 6)
  fillBox(ctx, 724, 174, 68, 274, 12, 'rgba(12,24,40,0.72)')
  fillBox(ctx, bar.x, bar.y, bar.w, bar.h, 8, 'rgba(12,22,36,0.8)')
  ctx.fillStyle = power > 0.8 ? '#ff5545' : power > 0.5 ? '#ffd23f' : '#53dd83'
  fillBox(ctx, bar.x + 3, level(power), bar.w - 6, bar.y + bar.h - 3 - level(power), 5)
  // Compared with undefined, as a last power of 0 gets its mark too.
  if (last !== undefined) {
    ctx.fillStyle = '#ffffff'
    ctx.fillRect(bar.x - 5, level(last) - 1.5, bar.w + 10, 3)
  }
  textIn(env, 54, 'POWER', 758, bar.y - 14, 13)
}

/** On a solid box that hides all of the clock, which hangs behind it. */
function drawBanner(env: Env, banner: Banner) {
  const { ctx, W } = env
  banner.paint(ctx, (words, color) => {
    const w = Math.max(380, textWidth(ctx, words, 30) + 40)
    fillBox(ctx, (W - w) / 2, 155, w, 70, 16, '#26384a')
    textIn(env, w - 20, words, W / 2, 191, 30, color)
  })
}

function drawHud({ ctx, text, W }: Env, { level, lives, made, streak, wind }: Game) {
  fillBox(ctx, 12, 10, 212, streak > 1 ? 104 : 80, 12, 'rgba(12,24,40,0.72)')
  text(`Level ${level} · ${metres(level)}`, 24, 28, 18, '#ffffff', 'left')
  for (let i = 0; i < NEED; i++) disc(ctx, 31 + 20 * i, 51, 7, i < made ? '#5ee08b' : 'rgba(255,255,255,0.25)')
  // `repeat` throws for a negative count, so `lives` must not drop below 0.
  text(`Misses left ${'📄'.repeat(lives)}`, 24, 75, 15, '#ffffff', 'left')
  if (streak > 1) text(`Streak x${multiplier(streak)}`, 24, 99, 17, YELLOW, 'left')

  const strength = Math.abs(wind)
  const size = strength.toFixed(1)
  const sign = !strength ? 'calm' : wind < 0 ? `◀ ${size}` : `${size} ▶`
  fillBox(ctx, W / 2 - 62, 10, 124, 56, 12, 'rgba(12,24,40,0.72)')
  text('FAN', W / 2, 25, 13, '#c8d9e6')
  // Colours go by the exact strength, so 2.54 reads 2.5 but is already red.
  text(sign, W / 2, 47, 22, strength > 2.5 ? '#ff6a5a' : strength > 1.2 ? YELLOW : '#6ff09b')
}
