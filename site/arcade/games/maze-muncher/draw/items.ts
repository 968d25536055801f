import { type Ctx, disc, polygon, setShadow, stops, stroke } from '../../../kit/basics/draw'
import { TAU } from '../../../kit/basics/number'
import { BONUS_SPOT, type Cell } from '../sim/maze'
import type { Game } from '../sim/state'
import { px, py } from './screen'

const GEMS = ['#ff5a7a', '#5affb4', '#7ab8ff', '#ffd34d']

export function drawFood(ctx: Ctx, grid: string[][], time: number) {
  const cores: Cell[] = []
  ctx.fillStyle = '#ffe9c7'
  ctx.beginPath()
  grid.forEach((row, y) => {
    row.forEach((food, x) => {
      if (food === 'o') cores.push({ x, y })
      if (food !== '.') return
      ctx.moveTo(px(x) + 2.4, py(y))
      ctx.arc(px(x), py(y), 2.4, 0, TAU)
    })
  })
  ctx.fill()
  const r = 11 + 1.5 * Math.sin(6 * time)
  for (const { x, y } of cores) {
    ctx.fillStyle = stops(ctx.createRadialGradient(px(x), py(y), 1, px(x), py(y), r), {
      0: '#fff',
      0.4: '#fff38a',
      1: 'rgba(255,243,138,0)',
    })
    disc(ctx, px(x), py(y), r)
  }
}

export function drawGem(ctx: Ctx, { kind }: NonNullable<Game['bonus']>, time: number) {
  ctx.save()
  ctx.translate(px(BONUS_SPOT.x), py(BONUS_SPOT.y) + 2 * Math.sin(4 * time))
  ctx.rotate(0.2 * Math.sin(2 * time))
  polygon(ctx, GEMS[kind], 0, -9, 8, -2, 0, 10, -8, -2)
  stroke(ctx, '#fff', 1.5)
  polygon(ctx, 'rgba(255,255,255,0.6)', -3, -5, 0, -8, 2, -3)
  ctx.restore()
}

export function drawFrost(ctx: Ctx, { x, y, t }: NonNullable<Game['frost']>, time: number) {
  ctx.save()
  ctx.translate(px(x), py(y) + 2 * Math.sin(3 * time))
  ctx.rotate(1.5 * time)
  if (t < 2 && Math.floor(8 * time) % 2) ctx.globalAlpha = 0.4
  ctx.strokeStyle = '#bff6ff'
  ctx.lineWidth = 2
  setShadow(ctx, '#5ad1ff', 10)
  ctx.beginPath()
  for (let arm = 0; arm < 3; arm++) {
    const dx = 9 * Math.cos((arm * Math.PI) / 3)
    const dy = 9 * Math.sin((arm * Math.PI) / 3)
    ctx.moveTo(-dx, -dy)
    ctx.lineTo(dx, dy)
  }
  ctx.stroke()
  setShadow(ctx, 'transparent', 0)
  disc(ctx, 0, 0, 2.5, '#fff')
  ctx.restore()
}
