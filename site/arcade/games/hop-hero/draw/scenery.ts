/** The sky and the far land of each theme. Every piece finds its place by a hash: a spot always looks the same. */

import {
  type Ctx,
  disc,
  kept,
  makeCanvas,
  oval,
  painted,
  paste,
  polygon,
  upright,
  wash,
} from '../../../kit/basics/draw'
import { wrap } from '../../../kit/basics/number'
import { hash } from '../../../kit/basics/random'
import type { Theme } from '../levels/themes'
import { VH, VW } from '../sim/grid'

/** Where a pit begins to darken, so that it reads as a fall. */
const PIT_TOP = 380

const skyOf = (theme: Theme) => kept(theme, () => makeCanvas(VW, VH, ctx => wash(ctx, ...theme.sky)))

export function drawBG(ctx: Ctx, theme: Theme, cam: number, time: number) {
  paste(ctx, skyOf(theme), 0, 0)
  SETS[theme.deco](ctx, theme, cam, time)
  ctx.globalAlpha = 1
  if (!theme.cloud) paste(ctx, depth(), 0, PIT_TOP)
}

const depth = painted(VW, VH - PIT_TOP, ctx => {
  ctx.fillStyle = upright(ctx, 0, VH - PIT_TOP, 'rgba(8,12,34,0.1)', 'rgba(8,12,34,0.75)')
  ctx.fillRect(0, 0, VW, VH - PIT_TOP)
})

/** Paints the slots of a layer that moves `f` times as fast as the view; each gets its left edge and a hash. */
function layer(cam: number, f: number, period: number, paint: (x: number, h: number, i: number) => void) {
  const off = f * cam
  const last = Math.floor((off + VW) / period) + 1
  for (let i = Math.floor(off / period) - 1; i <= last; i++) paint(i * period - off, hash(3.7 * i + 11 * f), i)
}

function cloud(ctx: Ctx, x: number, y: number, s: number) {
  oval(ctx, x, y, 34 * s, 14 * s)
  oval(ctx, x - 22 * s, y + 4 * s, 20 * s, 11 * s)
  oval(ctx, x + 22 * s, y + 3 * s, 22 * s, 12 * s)
  oval(ctx, x + 4 * s, y - 10 * s, 20 * s, 13 * s)
}

type Painter = (ctx: Ctx, theme: Theme, cam: number, time: number) => void

const SETS: Record<Theme['deco'], Painter> = {
  hills(ctx, { far, mid }, cam) {
    ctx.fillStyle = '#fff'
    ctx.globalAlpha = 0.85
    layer(cam, 0.06, 280, (x, h) => cloud(ctx, x + 120 * h, 50 + 70 * h, 0.7 + 0.6 * h))
    ctx.globalAlpha = 1
    ctx.fillStyle = far
    layer(cam, 0.2, 320, (x, h) => oval(ctx, x + 160, 410, 170 + 60 * h, 120 + 70 * h))
    layer(cam, 0.45, 190, (x, h) => {
      oval(ctx, x + 60, 410, 70 + 30 * h, 40 + 20 * h, mid)
      if (h <= 0.4) return
      ctx.fillStyle = '#8a6242'
      ctx.fillRect(x + 120, 290, 10, 90)
      disc(ctx, x + 125, 285, 30, '#4c9a5a')
      disc(ctx, x + 108, 300, 20)
      disc(ctx, x + 142, 300, 22)
    })
    // The meadow goes on below, where a pit shows it.
    ctx.fillStyle = mid
    ctx.fillRect(0, PIT_TOP, VW, VH - PIT_TOP)
  },

  cave(ctx, { far, mid }, cam, time) {
    ctx.fillStyle = far
    layer(cam, 0.15, 70, (x, h) => {
      polygon(ctx, x, 0, x + 40, 0, x + 20, 60 + 120 * h)
      polygon(ctx, x + 10, VH, x + 50, VH, x + 30, 430 - 90 * h)
    })
    ctx.fillStyle = mid
    layer(cam, 0.4, 260, (x, h) => ctx.fillRect(x + 80 * h, 0, 36 + 30 * h, VH))
    ctx.fillStyle = '#8dffcf'
    for (let i = 0; i < 26; i++) {
      ctx.globalAlpha = 0.4 + 0.4 * Math.sin(2 * time + i)
      disc(ctx, wrap(2000 * hash(i) - 0.3 * cam, VW), 40 + 300 * hash(i + 50), 2 + 1.5 * hash(i + 9))
    }
  },

  clouds(ctx, { far, mid }, cam) {
    disc(ctx, 640 - 0.02 * cam, 90, 46, '#fff3cf')
    ctx.fillStyle = far
    ctx.globalAlpha = 0.6
    layer(cam, 0.08, 230, (x, h) => cloud(ctx, x + 60 * h, 420 - 40 * h, 1.6 + h))
    ctx.fillStyle = mid
    ctx.globalAlpha = 0.8
    layer(cam, 0.25, 300, (x, h) => cloud(ctx, x + 150 * h, 80 + 200 * h, 0.8 + 0.6 * h))
  },

  dunes(ctx, { far, mid }, cam) {
    disc(ctx, 600 - 0.02 * cam, 110, 54, '#fff0c2')
    ctx.fillStyle = far
    layer(cam, 0.12, 420, (x, h) => oval(ctx, x + 210, 440, 260, 110 + 50 * h))
    ctx.fillStyle = mid
    layer(cam, 0.3, 340, (x, h) => {
      if (h <= 0.35) return
      ctx.fillRect(x + 40, 310 - 60 * h, 120 + 60 * h, 260)
      ctx.fillRect(x + 30, 308 - 60 * h, 140 + 60 * h, 10)
    })
    ctx.fillStyle = '#8f6a34'
    layer(cam, 0.55, 210, (x, h) => {
      if (h <= 0.5) return
      ctx.fillRect(x + 50, 330, 12, 80)
      ctx.fillRect(x + 36, 350, 8, 26)
      ctx.fillRect(x + 36, 368, 18, 8)
      ctx.fillRect(x + 68, 340, 8, 30)
      ctx.fillRect(x + 60, 364, 16, 8)
    })
  },

  peaks(ctx, { far, mid }, cam, time) {
    layer(cam, 0.12, 260, (x, h) => {
      const peak = VH - 200 - 120 * h
      polygon(ctx, far, x - 60, VH, x + 130, peak, x + 320, VH)
      polygon(ctx, '#fff', x + 92, peak + 72, x + 130, peak, x + 168, peak + 72)
    })
    ctx.fillStyle = mid
    layer(cam, 0.4, 120, (x, h) => {
      polygon(ctx, x + 40, 330 - 30 * h, x + 10, 420, x + 70, 420)
      ctx.fillRect(x + 36, 420, 8, 14)
    })
    ctx.fillStyle = '#fff'
    ctx.globalAlpha = 0.85
    for (let i = 0; i < 50; i++) {
      const x = 1600 * hash(i) + time * (12 + 20 * hash(i + 3)) - 0.5 * cam
      const y = 480 * hash(i + 7) + time * (30 + 40 * hash(i + 2))
      disc(ctx, wrap(x, VW), y % VH, 1.2 + 1.6 * hash(i + 4))
    }
  },

  castle(ctx, { far, mid }, cam, time) {
    layer(cam, 0.15, 220, (x, h, i) => {
      const top = VH - 150 - 150 * h
      ctx.fillStyle = far
      ctx.fillRect(x + 40, top, 70, VH - top)
      for (let k = 0; k < 4; k++) ctx.fillRect(x + 40 + 20 * k, top - 12, 12, 12)
      ctx.fillStyle = '#ffa24a'
      ctx.globalAlpha = 0.5 + 0.3 * Math.sin(3 * time + i)
      ctx.fillRect(x + 68, top + 30, 12, 18)
      ctx.globalAlpha = 1
    })
    layer(cam, 0.4, 300, (x, _, i) => {
      ctx.fillStyle = mid
      ctx.fillRect(x + 50, 60, 40, VH)
      ctx.fillStyle = '#8e1f33'
      ctx.fillRect(x + 54, 110, 32, 70)
      polygon(ctx, x + 54, 180, x + 86, 180, x + 70, 196)
      disc(ctx, x + 70, 96 + 1.5 * Math.sin(9 * time + i), 5, '#ff9a3a')
    })
    ctx.fillStyle = '#ff8c3a'
    for (let i = 0; i < 30; i++) {
      ctx.globalAlpha = 0.3 + 0.5 * hash(i + 1)
      const x = 1600 * hash(i) - 0.6 * cam + 20 * Math.sin(time + i)
      const risen = 480 * hash(i + 7) + time * (25 + 30 * hash(i + 2))
      disc(ctx, wrap(x, VW), VH - (risen % VH), 1.5 + 1.5 * hash(i + 4))
    }
  },
}
