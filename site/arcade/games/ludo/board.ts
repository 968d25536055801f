import { type Ctx, disc, fillBox, shade, shadowed, starPath, stops, stroke } from '../../kit/basics/draw'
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
export function paintBoard(c: Ctx, w: number, h: number) {
  feltTexture(c, 0, 0, w, h, '#24405e', 9)
  shadowed(c, 12, 4, 0.55, () => {
    c.fillStyle = '#8a5a2b'
    c.fillRect(EDGE - 18, EDGE - 18, SIDE + 36, SIDE + 36)
  })
  woodGrain(c, EDGE - 18, EDGE - 18, SIDE + 36, SIDE + 36, '#8a5a2b', 5)
  c.fillStyle = '#fdfaf2'
  c.fillRect(EDGE, EDGE, SIDE, SIDE)

  TRACK.forEach((at, square) => {
    paintCell(c, at, square % 13 ? CREAM : SEAT_COL[square / 13][0])
    if (isSafe(square)) paintStar(c, at, square % 13 === 0)
  })
  SEAT_COL.forEach((colours, seat) => {
    paintYard(c, seat, colours)
    for (let k = 1; k <= 5; k++) paintCell(c, cellAt(k, 7, seat), shade(colours[0], 15))
    paintArrow(c, seat, colours[2])
    paintCentre(c, seat, colours[0])
  })
  c.fillStyle = '#fff'
  starPath(c, MIDDLE, MIDDLE, 14)
  c.fill()
  c.strokeStyle = 'rgba(40,30,20,0.6)'
  c.lineWidth = 2
  c.strokeRect(EDGE, EDGE, SIDE, SIDE)
}

function paintCell(c: Ctx, { x, y }: Point, color: string) {
  c.fillStyle = color
  c.fillRect(x - CELL / 2, y - CELL / 2, CELL, CELL)
  c.strokeStyle = 'rgba(60,50,40,0.35)'
  c.lineWidth = 1
  c.strokeRect(x - CELL / 2 + 0.5, y - CELL / 2 + 0.5, CELL - 1, CELL - 1)
}

function paintStar(c: Ctx, { x, y }: Point, start: boolean) {
  starPath(c, x, y, 12)
  c.fillStyle = start ? 'rgba(255,255,255,0.85)' : '#c9b37a'
  c.fill()
  if (start) return
  stroke(c, 'rgba(120,90,30,0.5)', 1)
}

function paintYard(c: Ctx, seat: number, [main]: Colours) {
  const { x, y } = yardAt(seat)
  const [left, top] = [x - 3 * CELL, y - 3 * CELL]
  c.fillStyle = stops(c.createLinearGradient(left, top, left + 6 * CELL, top + 6 * CELL), {
    0: shade(main, 25),
    1: shade(main, -20),
  })
  c.fillRect(left, top, 6 * CELL, 6 * CELL)

  shadowed(c, 8, 3, 0.35, () => {
    fillBox(c, x - 2.2 * CELL, y - 2.2 * CELL, 4.4 * CELL, 4.4 * CELL, 16, CREAM)
  })
  for (let i = 0; i < 4; i++) {
    const slot = slotAt(seat, i)
    disc(c, slot.x, slot.y, 17, shade(main, 10))
    disc(c, slot.x, slot.y, 12, shade(main, -35))
  }
}

/** Where the seat's tokens leave the track for the home column. */
function paintArrow(c: Ctx, seat: number, color: string) {
  const { x, y } = cellAt(0.5, 7, seat)
  c.save()
  c.translate(x, y)
  c.rotate((seat * Math.PI) / 2)
  c.fillStyle = color
  c.beginPath()
  for (const [along, across] of [
    [-9, -2],
    [0, -2],
    [0, -6],
    [9, 0],
    [0, 6],
    [0, 2],
    [-9, 2],
  ])
    c.lineTo(along, across)
  c.fill()
  c.restore()
}

function paintCentre(c: Ctx, seat: number, color: string) {
  const upper = cellAt(5.5, 5.5, seat)
  const lower = cellAt(5.5, 8.5, seat)
  c.fillStyle = color
  c.strokeStyle = 'rgba(40,30,20,0.35)'
  c.lineWidth = 1
  c.beginPath()
  c.moveTo(MIDDLE, MIDDLE)
  c.lineTo(upper.x, upper.y)
  c.lineTo(lower.x, lower.y)
  c.closePath()
  c.fill()
  c.stroke()
}
