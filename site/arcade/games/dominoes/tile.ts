import { type Ctx, disc, fillBox, line, stops, stroke } from '../../kit/basics/draw'
import type { Rect } from '../../kit/basics/geometry'
import { TAU } from '../../kit/basics/number'
import { PIPS } from '../../kit/table/die'

/** The colour of each number's pips. */
const PIP_COL = ['#222', '#1a5fb4', '#26a269', '#c01c28', '#a347ba', '#c64600', '#1c1c1c']
const LINE = 'rgba(60,40,20,0.5)'

/** Shadow and body; leaves the path for the outline. */
function slab(ctx: Ctx, { x, y, w, h }: Rect, from: string, to: string, toX: number) {
  const r = 0.18 * Math.min(w, h)
  fillBox(ctx, x + 1.5, y + 2.5, w, h, r, 'rgba(0,0,0,0.35)')
  fillBox(ctx, x, y, w, h, r, stops(ctx.createLinearGradient(x, y, toX, y + h), { 0: from, 1: to }))
}

/** Face up: `first` is on the left or upper half. `mark` colours the outline, `dim` darkens the tile. */
export function drawTile(ctx: Ctx, at: Rect, first: number, second: number, mark?: string | false, dim = false) {
  const { x, y, w, h } = at
  const flat = w > h
  const size = Math.min(w, h)
  const cx = x + w / 2
  const cy = y + h / 2
  slab(ctx, at, '#fffdf4', '#e3dac2', x + 0.3 * w)
  stroke(ctx, mark || 'rgba(60,40,20,0.45)', mark ? 3 : 1)

  if (flat) line(ctx, LINE, 1.2, cx, y + 3, cx, y + h - 3)
  else line(ctx, LINE, 1.2, x + 3, cy, x + w - 3, cy)
  disc(ctx, cx, cy, 0.07 * size, '#b8912f')

  const r = 0.085 * size
  for (const [n, side] of [
    [first, -1],
    [second, 1],
  ]) {
    const hx = flat ? cx + (side * w) / 4 : cx
    const hy = flat ? cy : cy + (side * h) / 4
    ctx.fillStyle = PIP_COL[n]
    ctx.beginPath()
    for (const [a, b] of PIPS[n] ?? []) {
      const px = hx + 0.25 * size * (flat ? b : a)
      const py = hy + 0.25 * size * (flat ? a : b)
      ctx.moveTo(px + r, py)
      ctx.arc(px, py, r, 0, TAU)
    }
    ctx.fill()
  }

  if (!dim) return
  fillBox(ctx, x, y, w, h, 0.18 * size, 'rgba(0,0,0,0.35)')
}

export function drawBack(ctx: Ctx, at: Rect) {
  const { x, y, w, h } = at
  slab(ctx, at, '#2d4f7a', '#152a47', x + w)
  stroke(ctx, 'rgba(255,255,255,0.25)', 1)
  disc(ctx, x + w / 2, y + h / 2, 0.16 * Math.min(w, h), 'rgba(255,215,120,0.5)')
}
