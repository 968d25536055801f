import { type Ctx, disc, fillBox, polygon, shade, shadowed, starPath, stops, stroke } from '../../kit/basics/draw'
import type { Point } from '../../kit/basics/geometry'
import type { Colours } from '../../kit/table/race'
import { feltTexture, woodGrain } from '../../kit/table/textures'
import { CELL, cellAt, EDGE, MIDDLE, slotAt, TRACK, yardAt } from './places'
import { isSafe } from './rules'

export const SEAT_COL: readonly Colours[] = [
  ['#2e9e48', '#9be7a8', '#145c25'],
  ['#f2b01e', '#ffe58a', '#8a5f00'],
  ['#2272d6', '#9cc7ff', '#0c3a78'],
  ['#d93030', '#ff9c9c', '#7a1010'],
]
const CREAM = '#fffdf6'
const SIDE = 15 * CELL

/** Slow: felt and wood. Paint it once. */
export function paintBoard(ctx: Ctx, w: number, h: number) {
  feltTexture(ctx, 0, 0, w, h, '#24405e', 9)
  shadowed(ctx, 12, 4, 0.55, () => {
    ctx.fillStyle = '#8a5a2b'
    ctx.fillRect(EDGE - 18, EDGE - 18, SIDE + 36, SIDE + 36)
  })
  woodGrain(ctx, EDGE - 18, EDGE - 18, SIDE + 36, SIDE + 36, '#8a5a2b', 5)
  ctx.fillStyle = '#fdfaf2'
  ctx.fillRect(EDGE, EDGE, SIDE, SIDE)

  TRACK.forEach((at, square) => {
    paintCell(ctx, at, square % 13 ? CREAM : SEAT_COL[square / 13][0])
    if (isSafe(square)) paintStar(ctx, at, square % 13 === 0)
  })
  SEAT_COL.forEach((colours, seat) => {
    paintYard(ctx, seat, colours)
    for (let k = 1; k <= 5; k++) paintCell(ctx, cellAt(k, 7, seat), shade(colours[0], 15))
    paintArrow(ctx, seat, colours[2])
    paintCentre(ctx, seat, colours[0])
  })
  ctx.fillStyle = '#fff'
  starPath(ctx, MIDDLE, MIDDLE, 14)
  ctx.fill()
  ctx.strokeStyle = 'rgba(40,30,20,0.6)'
  ctx.lineWidth = 2
  ctx.strokeRect(EDGE, EDGE, SIDE, SIDE)
}

function paintCell(ctx: Ctx, { x, y }: Point, color: string) {
  ctx.fillStyle = color
  ctx.fillRect(x - CELL / 2, y - CELL / 2, CELL, CELL)
  ctx.strokeStyle = 'rgba(60,50,40,0.35)'
  ctx.lineWidth = 1
  ctx.strokeRect(x - CELL / 2 + 0.5, y - CELL / 2 + 0.5, CELL - 1, CELL - 1)
}

function paintStar(ctx: Ctx, { x, y }: Point, start: boolean) {
  starPath(ctx, x, y, 12)
  ctx.fillStyle = start ? 'rgba(255,255,255,0.85)' : '#c9b37a'
  ctx.fill()
  if (!start) stroke(ctx, 'rgba(120,90,30,0.5)', 1)
}

function paintYard(ctx: Ctx, seat: number, [main]: Colours) {
  const { x, y } = yardAt(seat)
  const [left, top] = [x - 3 * CELL, y - 3 * CELL]
  ctx.fillStyle = stops(ctx.createLinearGradient(left, top, left + 6 * CELL, top + 6 * CELL), {
    0: shade(main, 25),
    1: shade(main, -20),
  })
  ctx.fillRect(left, top, 6 * CELL, 6 * CELL)

  shadowed(ctx, 8, 3, 0.35, () => {
    fillBox(ctx, x - 2.2 * CELL, y - 2.2 * CELL, 4.4 * CELL, 4.4 * CELL, 16, CREAM)
  })
  for (let i = 0; i < 4; i++) {
    const slot = slotAt(seat, i)
    disc(ctx, slot.x, slot.y, 17, shade(main, 10))
    disc(ctx, slot.x, slot.y, 12, shade(main, -35))
  }
}

/** Where the seat's tokens leave the track for the home column. */
function paintArrow(ctx: Ctx, seat: number, color: string) {
  const { x, y } = cellAt(0.5, 7, seat)
  ctx.save()
  ctx.translate(x, y)
  ctx.rotate((seat * Math.PI) / 2)
  polygon(ctx, color, -9, -2, 0, -2, 0, -6, 9, 0, 0, 6, 0, 2, -9, 2)
  ctx.restore()
}

function paintCentre(ctx: Ctx, seat: number, color: string) {
  const upper = cellAt(5.5, 5.5, seat)
  const lower = cellAt(5.5, 8.5, seat)
  polygon(ctx, color, MIDDLE, MIDDLE, upper.x, upper.y, lower.x, lower.y)
  stroke(ctx, 'rgba(40,30,20,0.35)', 1)
}
