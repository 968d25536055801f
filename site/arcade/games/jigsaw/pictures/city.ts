import { type Ctx, disc, upright } from '../../../kit/basics/draw'
import { halo, PH, PW, type Rand } from './brush'

export function paintCity(ctx: Ctx, rand: Rand) {
  ctx.fillStyle = upright(ctx, 0, PH, '#0b1030', '#3b1b5a')
  ctx.fillRect(0, 0, PW, PH)
  // The light of the streets below.
  halo(ctx, PW / 2, PH, 330, '#c2458f', 0.5)
  for (let i = 0; i < 120; i++) {
    ctx.fillStyle = `rgba(255,255,255,${rand(0.3, 1).toFixed(2)})`
    ctx.fillRect(rand(0, PW), rand(0, 216), rand(1, 2.5), rand(1, 2.5))
  }
  moon(ctx, rand(60, 420), 60)
  row(ctx, rand, '#1d1940', 1)
  ctx.fillStyle = upright(ctx, 150, PH, 'rgba(120,60,150,0)', 'rgba(120,60,150,0.45)')
  ctx.fillRect(0, 0, PW, PH)
  row(ctx, rand, '#0f0d22', 0.8)
}

function moon(ctx: Ctx, x: number, y: number) {
  halo(ctx, x, y, 100, '#fdf6d8', 0.5)
  disc(ctx, x, y, 28, '#fdf6d8')
  ctx.fillStyle = 'rgba(190,176,130,0.35)'
  for (const [dx, dy, r] of [
    [-9, -6, 6],
    [8, 4, 8],
    [-6, 13, 4],
    [10, -14, 3],
  ]) {
    disc(ctx, x + dx, y + dy, r)
  }
}

/** Houses from edge to edge; `tall` scales their height. */
function row(ctx: Ctx, rand: Rand, color: string, tall: number) {
  for (let x = -10; x < PW; ) {
    const w = rand(30, 70)
    const top = PH - tall * rand(80, 230)
    ctx.fillStyle = color
    ctx.fillRect(x, top, w, PH - top)
    // Moonlight on the edge of the roof and of the wall.
    ctx.fillStyle = 'rgba(180,170,255,0.22)'
    ctx.fillRect(x, top, w, 2)
    ctx.fillRect(x, top, 2, PH - top)
    if (rand(0, 1) < 0.3) mast(ctx, x + w / 2, top, color)
    for (let wy = top + 8; wy < PH - 8; wy += 14) {
      for (let wx = x + 6; wx < x + w - 8; wx += 12) {
        ctx.fillStyle = rand(0, 1) < 0.45 ? `hsl(${rand(40, 55)},100%,${rand(60, 80)}%)` : 'rgba(130,130,220,0.1)'
        ctx.fillRect(wx, wy, 6, 7)
      }
    }
    x += w + rand(2, 10)
  }
}

function mast(ctx: Ctx, x: number, top: number, color: string) {
  ctx.fillStyle = color
  ctx.fillRect(x - 1, top - 18, 2, 18)
  halo(ctx, x, top - 18, 9, '#ff4d5e', 0.9)
}
