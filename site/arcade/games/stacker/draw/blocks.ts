import { type Ctx, polygon } from '../../../kit/basics/draw'
import { hash } from '../../../kit/basics/random'
import { BH, type Floor } from '../rules'

/** Depth of the top and of the right side. */
export const DEPTH = 10
/** From one window to the next. */
const PANE = 22

/**
 * One block with its front's top at y. Its windows keep their distance from `axis`, so those of a tower's floors stand
 * above each other.
 */
export function drawBlock(ctx: Ctx, { x, w, hue, gold }: Floor, y: number, axis: number) {
  const color = (light: number) => (gold ? `hsl(45,95%,${light}%)` : `hsl(${hue},62%,${light}%)`)
  polygon(ctx, color(gold ? 78 : 72), x, y, x + DEPTH, y - DEPTH, x + w + DEPTH, y - DEPTH, x + w, y)
  polygon(ctx, color(32), x + w, y, x + w + DEPTH, y - DEPTH, x + w + DEPTH, y + BH - DEPTH, x + w, y + BH)
  ctx.fillStyle = color(54)
  ctx.fillRect(x, y, w, BH)
  ctx.fillStyle = color(64)
  ctx.fillRect(x, y, w, 3)
  ctx.fillStyle = color(43)
  ctx.fillRect(x, y + BH - 5, w, 5)
  drawPanes(ctx, x, w, y, axis, hue, gold)
}

function drawPanes(ctx: Ctx, x: number, w: number, y: number, axis: number, hue: number, gold: boolean) {
  const first = Math.ceil((x + 4 - axis) / PANE)
  const last = Math.floor((x + w - 15 - axis) / PANE)
  for (const lit of [true, false]) {
    ctx.fillStyle = lit ? (gold ? '#fffbe0' : '#ffe9a6') : 'rgba(20,16,50,0.5)'
    for (let i = first; i <= last; i++) {
      if (hash(31 * i + hue) < 0.62 === lit) ctx.fillRect(axis + PANE * i, y + 8, 11, 13)
    }
  }
}
