/** What is written and pressed over the lane. */
import type { Env } from '../../../contract'
import { boxPath, type Ctx, disc, fillBox } from '../../../kit/basics/draw'
import type { Point } from '../../../kit/basics/geometry'
import { textIn } from '../../../kit/basics/text'
import { type Game, meter } from '../rules'
import { marks } from '../score'

const CARD = { x: 35, y: 6, w: 70, last: 100, h: 52 }
const RED = '#d3142b'
const INK = '#241b3a'

const SPINS = [
  { sign: '⟲', spin: -1, at: { x: 570, y: 560 } },
  { sign: '●', spin: 0, at: { x: 640, y: 560 } },
  { sign: '⟳', spin: 1, at: { x: 710, y: 560 } },
]
const SPIN_R = 24

/** The spin that a press here sets. */
export const spinAt = (x: number, y: number) =>
  SPINS.find(({ at }) => Math.hypot(x - at.x, y - at.y) < SPIN_R + 2)?.spin

export function drawScores({ ctx, text }: Env, { rolls, frame, phase }: Game, totals: (number | null)[]) {
  const sheet = marks(rolls)
  for (let i = 0; i < 10; i++) {
    const x = CARD.x + i * CARD.w
    const w = i === 9 ? CARD.last : CARD.w
    const now = i === frame
    ctx.fillStyle = now ? '#ffffff' : 'rgba(244,240,252,0.9)'
    ctx.fillRect(x, CARD.y, w, CARD.h)
    ctx.fillStyle = 'rgba(60,40,110,0.1)'
    ctx.fillRect(x, CARD.y, w, 20)
    text(i + 1, x + 5, CARD.y + 10, 11, '#8a80a6', 'left')
    sheet[i]?.forEach((mark, ball) => {
      const place = i === 9 ? x + 34 + 26 * ball : x + 37 + 22 * ball
      text(mark, place, CARD.y + 11, 16, mark === 'X' || mark === '/' ? RED : INK)
    })
    const total = totals[i]
    if (total !== null) text(total, x + w / 2, CARD.y + 37, 21, INK)
  }
  ctx.strokeStyle = '#5b5077'
  ctx.lineWidth = 1
  ctx.beginPath()
  for (let i = 0; i < 10; i++) ctx.rect(CARD.x + i * CARD.w, CARD.y, i === 9 ? CARD.last : CARD.w, CARD.h)
  ctx.stroke()
  ctx.strokeStyle = phase === 'over' ? INK : RED
  ctx.lineWidth = 3
  ctx.strokeRect(CARD.x + frame * CARD.w, CARD.y, frame === 9 ? CARD.last : CARD.w, CARD.h)
}

const strength = (spin: number) => (Math.abs(spin) > 0.5 ? 'big hook' : 'hook')
const spinName = (spin: number) => (spin ? `${spin < 0 ? '⟲' : '⟳'} ${strength(spin)}` : 'none')

export function drawSpin({ ctx, text }: Env, spin: number) {
  text(`Spin ${spinName(spin)}`, 640, 529, 15)
  for (const { sign, spin: own, at } of SPINS) {
    disc(ctx, at.x, at.y + 3, SPIN_R, 'rgba(0,0,0,0.35)')
    disc(ctx, at.x, at.y, SPIN_R, own === spin ? RED : 'rgba(34,26,62,0.92)')
    ctx.strokeStyle = 'rgba(255,255,255,0.65)'
    ctx.lineWidth = 2
    ctx.stroke()
    text(sign, at.x, at.y + 1, 22)
  }
}

export function drawPower({ ctx, text }: Env, game: Game) {
  const box = { x: 34, y: 420, w: 26, h: 140 }
  const power = meter(game)
  const h = power * (box.h - 6)
  fillBox(ctx, box.x, box.y, box.w, box.h, 7, 'rgba(16,11,34,0.85)')
  ctx.fillStyle = power > 0.8 ? '#ff4a3d' : power > 0.4 ? '#ffd23f' : '#4fdc7c'
  fillBox(ctx, box.x + 3, box.y + box.h - 3 - h, box.w - 6, h, 4)
  boxPath(ctx, box.x, box.y, box.w, box.h, 7)
  ctx.strokeStyle = 'rgba(255,255,255,0.65)'
  ctx.lineWidth = 2
  ctx.stroke()
  text('PWR', box.x + box.w / 2, box.y + box.h + 16, 14)
}

/** The way a ball of middling speed would take. */
export function drawDots(ctx: Ctx, dots: (Point & { f: number })[]) {
  ctx.fillStyle = 'rgba(255,255,255,0.85)'
  for (const { x, y, f } of dots) disc(ctx, x, y, Math.max(1.2, 4 * f))
}

const HELP = [
  'Drag the ball up the lane and let go (faster = harder)',
  'or ←/→ position, ↑/↓ aim, Q/E spin, hold Space for power',
]

/** The help of the first seconds, between the score card and the pins: the whole lane stays in sight. */
export function drawHelp(env: Env, left: number) {
  if (left <= 0) return
  const box = { x: 190, y: 61, w: 590, h: 48 }
  env.ctx.globalAlpha = Math.min(1, left)
  fillBox(env.ctx, box.x, box.y, box.w, box.h, 14, 'rgba(6,10,26,0.78)')
  for (const [i, line] of HELP.entries()) textIn(env, box.w - 20, line, box.x + box.w / 2, box.y + 14 + 21 * i, 17)
  env.ctx.globalAlpha = 1
}
