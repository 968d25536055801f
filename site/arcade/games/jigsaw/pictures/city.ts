import { type Ctx, disc, upright } from '../../../kit/basics/draw'
import { halo, PH, PW, type Rand } from './brush'

export function paintCity(c: Ctx, rand: Rand) {
  c.fillStyle = upright(c, 0, PH, '#0b1030', '#3b1b5a')
  c.fillRect(0, 0, PW, PH)
  // The light of the streets below.
  halo(c, PW / 2, PH, 330, '#c2458f', 0.5)
  for (let i = 0; i < 120; i++) {
    c.fillStyle = `rgba(255,255,255,${rand(0.3, 1).toFixed(2)})`
    c.fillRect(rand(0, PW), rand(0, 216), rand(1, 2.5), rand(1, 2.5))
  }
  moon(c, rand(60, 420), 60)
  row(c, rand, '#1d1940', 1)
  c.fillStyle = upright(c, 150, PH, 'rgba(120,60,150,0)', 'rgba(120,60,150,0.45)')
  c.fillRect(0, 0, PW, PH)
  row(c, rand, '#0f0d22', 0.8)
}

function moon(c: Ctx, x: number, y: number) {
  halo(c, x, y, 100, '#fdf6d8', 0.5)
  disc(c, x, y, 28, '#fdf6d8')
  c.fillStyle = 'rgba(190,176,130,0.35)'
  for (const [dx, dy, r] of [
    [-9, -6, 6],
    [8, 4, 8],
    [-6, 13, 4],
    [10, -14, 3],
  ]) {
    disc(c, x + dx, y + dy, r)
  }
}

/** Houses from edge to edge; `tall` scales their height. */
function row(c: Ctx, rand: Rand, color: string, tall: number) {
  for (let x = -10; x < PW; ) {
    const w = rand(30, 70)
    const top = PH - tall * rand(80, 230)
    c.fillStyle = color
    c.fillRect(x, top, w, PH - top)
    // Moonlight on the edge of the roof and of the wall.
    c.fillStyle = 'rgba(180,170,255,0.22)'
    c.fillRect(x, top, w, 2)
    c.fillRect(x, top, 2, PH - top)
    if (rand(0, 1) < 0.3) mast(c, x + w / 2, top, color)
    for (let wy = top + 8; wy < PH - 8; wy += 14) {
      for (let wx = x + 6; wx < x + w - 8; wx += 12) {
        c.fillStyle = rand(0, 1) < 0.45 ? `hsl(${rand(40, 55)},100%,${rand(60, 80)}%)` : 'rgba(130,130,220,0.1)'
        c.fillRect(wx, wy, 6, 7)
      }
    }
    x += w + rand(2, 10)
  }
}

function mast(c: Ctx, x: number, top: number, color: string) {
  c.fillStyle = color
  c.fillRect(x - 1, top - 18, 2, 18)
  halo(c, x, top - 18, 9, '#ff4d5e', 0.9)
}
