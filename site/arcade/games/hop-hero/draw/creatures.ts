/** Everybody the fox meets. */

import { type Ctx, disc, fillBox, line, oval, polygon } from '../../../kit/basics/draw'
import type { Enemy, EnemyType } from '../sim/entities'
import { VW } from '../sim/grid'

type Painter = (ctx: Ctx, enemy: Enemy, x: number) => void

export function drawEnemy(ctx: Ctx, enemy: Enemy, cam: number) {
  const x = enemy.x - cam
  if (x > VW + 60 || x + enemy.w < -60) return
  ctx.save()
  if (enemy.flip) {
    const middle = enemy.y + enemy.h / 2
    ctx.translate(0, 2 * middle)
    ctx.scale(1, -1)
  }
  PAINTERS[enemy.type](ctx, enemy, x)
  ctx.restore()
}

/** What a stomp leaves. */
function flat(ctx: Ctx, { y, w, h }: Enemy, x: number, color: string, height: number) {
  fillBox(ctx, x, y + h - height, w, height, height / 2, color)
}

/** By the letter that stands for each in a level's map. */
const PAINTERS: Record<EnemyType, Painter> = {
  b(ctx, enemy, x) {
    const { y, w, h, t, face } = enemy
    const bottom = y + h
    if (enemy.squash > 0) return flat(ctx, enemy, x, '#135a5e', 8)
    for (let k = 0; k < 3; k++) {
      const step = 2 * Math.sin(14 * t) * (k % 2 ? -1 : 1)
      line(ctx, '#0d3a3e', 2, x + 6 + 7 * k, bottom - 5, x + 4 + 7 * k + step, bottom)
    }
    const head = face > 0 ? x + w - 2 : x + 2
    disc(ctx, head, bottom - 8, 5, '#123f44')
    oval(ctx, x + w / 2, bottom - 9, w / 2, 10, '#1f9aa0')
    oval(ctx, x + w / 2 - 4, bottom - 14, 5, 2.5, '#7fe3e0', -0.3)
    line(ctx, '#0f5f66', 1.5, x + w / 2, bottom - 19, x + w / 2, bottom)
    disc(ctx, head + 2 * face, bottom - 9, 2, '#fff')
    disc(ctx, head + 2.5 * face, bottom - 9, 1, '#000')
    line(ctx, '#123f44', 1.5, head, bottom - 12, head + 6 * face, bottom - 20)
  },

  s(ctx, { x: worldX, y, w, h, face, state }, x) {
    if (state === 'walk') {
      fillBox(ctx, x, y + h - 8, w, 8, 4, '#a5d86a')
      const front = face > 0 ? x + w - 3 : x + 3
      line(ctx, '#a5d86a', 3, front, y + h - 6, front + 2 * face, y + 4)
      disc(ctx, front + 2 * face, y + 4, 2, '#2a2a33')
    }
    ctx.save()
    ctx.translate(x + w / 2, y + (state === 'shell' ? 10 : 11))
    if (state === 'shell') ctx.rotate(0.08 * worldX)
    disc(ctx, 0, 0, 10, '#f08a2e')
    ctx.strokeStyle = '#9a4d12'
    ctx.lineWidth = 2.2
    ctx.beginPath()
    for (let a = 0; a < 12; a += 0.4) ctx.lineTo(0.75 * a * Math.cos(a), 0.75 * a * Math.sin(a))
    ctx.stroke()
    ctx.restore()
  },

  f(ctx, enemy, x) {
    const { y, w, h, face, air } = enemy
    if (enemy.squash > 0) return flat(ctx, enemy, x, '#3f9a3a', 7)
    const s = air ? 1.25 : 1
    const middle = x + w / 2
    const bottom = y + h
    oval(ctx, middle, bottom - 9 * s, 13, 9 * s, '#58b947')
    for (const side of [-6, 6]) disc(ctx, middle + side, bottom - 17 * s, 5)
    oval(ctx, middle, bottom - 6 * s, 8, 5 * s, '#d9f2b0')
    oval(ctx, x + 4, bottom - 2, 5, 2.5, '#2f7a2c')
    oval(ctx, x + w - 4, bottom - 2, 5, 2.5)
    for (const side of [-6, 6]) {
      disc(ctx, middle + side, bottom - 17 * s, 3, '#fff')
      disc(ctx, middle + side + face, bottom - 17 * s, 1.5, '#000')
    }
  },

  a(ctx, { y, w, h, t }, x) {
    const cx = x + w / 2
    const cy = y + h / 2
    const flap = 8 * Math.sin(18 * t)
    for (const side of [-1, 1]) {
      polygon(ctx, '#4a2a66', cx + 4 * side, cy, cx + 16 * side, cy - 4 + flap, cx + 12 * side, cy + 6)
      polygon(ctx, '#7d4fa8', cx + 6 * side, cy - 5, cx + 4 * side, cy - 12, cx + side, cy - 6)
    }
    disc(ctx, cx, cy, 8)
    ctx.fillStyle = '#ff4040'
    for (const side of [-3, 3]) disc(ctx, cx + side, cy - 1, 1.7)
  },

  p(ctx, { baseY, y, w, h, k, t, flip }, x) {
    const cx = x + w / 2
    const ground = flip ? y + h : baseY
    if (k > 0.02) {
      const cy = ground - h + 9
      const grown = Math.min(1, 1.4 * k)
      ctx.fillStyle = '#3f9a3a'
      ctx.fillRect(cx - 2, cy, 4, Math.max(0, ground - cy))
      disc(ctx, cx, cy, 10 * grown, '#c0243c')
      ctx.fillStyle = '#ffe9d0'
      for (let j = 0; j < 8; j++) {
        const a = (j * Math.PI) / 4 + t
        const on = (r: number, angle: number) => [cx + r * Math.cos(angle), cy + r * Math.sin(angle)] as const
        polygon(ctx, ...on(9 * grown, a), ...on(9 * grown + 5, a + 0.2), ...on(9 * grown, a + 0.4))
      }
      disc(ctx, cx, cy, 3, '#ffd84f')
    }
    oval(ctx, cx - 8, ground - 3, 9, 3.5, '#4fb548', 0.3)
    oval(ctx, cx + 8, ground - 3, 9, 3.5, '#4fb548', -0.3)
  },

  K: drawThornback,
}

function drawThornback(ctx: Ctx, { y, w, h, t, face, vx, inv, awake, dying }: Enemy, x: number) {
  const cx = x + w / 2
  const b = y + h
  const white = inv > 0 && Math.floor(20 * t) % 2 === 1
  const stride = Math.abs(vx) > 1 ? 4 * Math.sin(10 * t) : 0
  ctx.globalAlpha = awake || dying ? 1 : 0.85
  ctx.fillStyle = '#5a1a2a'
  ctx.fillRect(cx - 20 + stride, b - 12, 10, 12)
  ctx.fillRect(cx + 10 - stride, b - 12, 10, 12)
  oval(ctx, cx, b - 30, 32, 24, white ? '#fff' : '#b3203c')
  ctx.fillStyle = white ? '#fff' : '#7a142c'
  for (let k = -2; k <= 2; k++) {
    const foot = b - 46 + 4 * Math.abs(k)
    polygon(ctx, cx + 12 * k - 6, foot, cx + 12 * k, b - 62 + 5 * Math.abs(k), cx + 12 * k + 6, foot)
  }
  oval(ctx, cx - 8 * face, b - 42, 12, 5, '#ff8fa6', -0.2 * face)
  oval(ctx, cx + 26 * face, b - 22, 14, 12, '#7c1b33')
  polygon(ctx, '#ffe8c8', cx + 32 * face, b - 28, cx + 52 * face, b - 42, cx + 38 * face, b - 20)
  disc(ctx, cx + 30 * face, b - 25, 3.2, '#ffe14a')
}
