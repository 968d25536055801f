/** Board, checkers and cube, as pictures that are painted once and copied in every frame. */
import { type Ctx, centreText, disc, fillBox, ring, stops, stroke } from '../../kit/basics/draw'
import type { Ui } from '../../kit/table/panel'
import { feltTexture, woodGrain } from '../../kit/table/textures'
import { BARW, BARX, BOT, CR, colOf, colX, HEIGHT, isBottom, L0, PW, R0, type Spot, TOP, TRAY } from './places'
import type { Player } from './rules'

/**
 * Six points of 50 make 300, so the left half ends at 336, exactly where the bar begins.
 */
const HALF = 6 * PW

/**
 * Indexed by player: the light checker first, then the dark one. The keys are offsets from the
 * highlight to the rim.
 */
const BODIES: readonly Record<number, string>[] = [
  { 0: '#ffffff', 0.7: '#eadfca', 1: '#b9a988' },
  { 0: '#8a3a32', 0.6: '#3b1411', 1: '#170605' },
]
const SLABS = [
  ['#fffaf0', '#bfae8c'],
  ['#6a2820', '#1d0807'],
]
const DARK = ['#8e2a22', '#5e1712']
const LIGHT = ['#f2e2bd', '#c9b07f']

export function drawChecker(ui: Ui, { x, y }: Spot, p: Player) {
  // The margin of 4 makes room for the shadow: its centre is 3 lower, so it ends at 53 in a
  // picture 54 high.
  const m = CR + 4
  ui.blit(`checker ${p}`, x - m, y - m, 2 * m, 2 * m, c => {
    disc(c, m + 1.5, m + 3, CR, 'rgba(0,0,0,0.35)')
    disc(c, m, m, CR, stops(c.createRadialGradient(m - 7, m - 8, 2, m, m, CR), BODIES[p]))
    ring(c, { x: m, y: m }, 0.66 * CR, p ? 'rgba(255,200,180,0.18)' : 'rgba(110,90,60,0.55)', 2)
  })
}

/** A checker in the tray, seen from its edge. */
export function drawSlab(ui: Ui, { x, y }: Spot, p: Player) {
  // The height of 14 equals the spacing in `offXY`, so stacked slabs meet without overlapping.
  ui.blit(`slab ${p}`, x - 29, y - 7, 58, 14, c => {
    fillBox(c, 1, 1, 56, 12, 4, stops(c.createLinearGradient(0, 1, 0, 13), SLABS[p]))
    stroke(c, 'rgba(0,0,0,0.4)', 1)
  })
}

/** The cube shows 64 until it is first turned. */
export function drawCube(ui: Ui, { x, y }: Spot, v: number) {
  // The value is part of the key because the number is painted in; a shared key would mix up the
  // pictures of different values.
  ui.blit(`cube ${v}`, x - 24, y - 24, 48, 50, c => {
    fillBox(c, 5, 8, 40, 40, 7, 'rgba(0,0,0,0.35)')
    fillBox(c, 4, 4, 40, 40, 7, stops(c.createLinearGradient(4, 4, 44, 44), { 0: '#fff8e8', 1: '#d4c3a0' }))
    stroke(c, '#6b4a20', 1.5)
    c.fillStyle = '#5a2a10'
    // Two digits need the smaller type, and that includes 1, which is shown as 64.
    centreText(c, `bold ${v === 1 || v >= 16 ? 15 : 19}px Georgia, serif`)
    c.fillText(String(v === 1 ? 64 : v), 24, 25)
  })
}

/**
 * Everything on the board shares one kept picture, so nothing that changes during play belongs in
 * `paintBoard`.
 */
export const drawBoard = (ui: Ui, w: number, h: number) => ui.blit('board', 0, 0, w, h, c => paintBoard(c, w, h))

/**
 * Paints from back to front: table, shadow, frame, both halves, then the bar and the tray over
 * them.
 */
function paintBoard(ctx: Ctx, w: number, h: number) {
  woodGrain(ctx, 0, 0, w, h, '#5a3a20', 31)
  fillBox(ctx, 18, 62, 696, 536, 16, 'rgba(0,0,0,0.4)')
  woodGrain(ctx, 14, 58, 692, 534, '#8a5a2e', 7)
  ctx.strokeStyle = 'rgba(255,220,170,0.25)'
  ctx.lineWidth = 2
  ctx.strokeRect(15, 59, 690, 532)

  for (const x of [L0, R0]) paintHalf(ctx, x)

  woodGrain(ctx, BARX, 58, BARW, 534, '#6e4523', 13)
  ctx.fillStyle = 'rgba(0,0,0,0.25)'
  ctx.fillRect(BARX, 58, 4, 534)
  ctx.fillRect(BARX + BARW - 4, 58, 4, 534)
  ctx.fillStyle = '#c9a24a'
  for (const y of [110, 540]) disc(ctx, BARX + BARW / 2, y, 5)

  fillBox(ctx, 712, 76, 82, 498, 10, 'rgba(0,0,0,0.45)')
  woodGrain(ctx, TRAY.x, TRAY.y, TRAY.w, TRAY.h, '#4a2e17', 3)
  ctx.fillStyle = 'rgba(0,0,0,0.3)'
  // Two wells, 86 to 319 and 331 to 564, mirror each other about the middle line at 325.
  for (const y of [86, 331]) ctx.fillRect(722, y, 62, 233)

  ctx.fillStyle = 'rgba(255,235,200,0.6)'
  centreText(ctx, 'bold 11px system-ui, sans-serif')
  // Labels count from 1 while points count from 0: point 0 is labelled 1 at the bottom right, and
  // 23 is labelled 24 above it.
  for (let i = 0; i < 24; i++) ctx.fillText(String(i + 1), colX(colOf(i)), isBottom(i) ? 581 : 69)
}

function paintHalf(ctx: Ctx, x: number) {
  ctx.save()
  ctx.beginPath()
  ctx.rect(x, TOP, HALF, BOT - TOP)
  ctx.clip()
  feltTexture(ctx, x, TOP, HALF, BOT - TOP, '#2f5d46', x)
  ctx.strokeStyle = 'rgba(0,0,0,0.25)'
  ctx.lineWidth = 1
  for (let col = 0; col < 6; col++) {
    for (const bottom of [false, true]) {
      const rim = bottom ? BOT : TOP
      const tip = bottom ? BOT - HEIGHT : TOP + HEIGHT
      // Colours alternate along a row and differ between facing points: column 0 is light at the
      // bottom and dark at the top. Six columns per half keep the pattern going across the bar.
      const colors = (col % 2 === 0) === bottom ? LIGHT : DARK
      ctx.fillStyle = stops(ctx.createLinearGradient(0, rim, 0, tip), colors)
      pointPath(ctx, x + PW * (col + 0.5), bottom)
      ctx.fill()
      ctx.stroke()
    }
  }
  // The clip has to go before the border is drawn, or it would cut off the outer half of the 3 px
  // line.
  ctx.restore()
  ctx.strokeStyle = 'rgba(0,0,0,0.5)'
  ctx.lineWidth = 3
  ctx.strokeRect(x, TOP, HALF, BOT - TOP)
}

/** The triangle of the point whose middle is at x. */
export function pointPath(ctx: Ctx, x: number, bottom: boolean) {
  const rim = bottom ? BOT : TOP
  // Only the path is built here; the caller fills or strokes it. The base stays 2 px inside each
  // edge of the column, leaving 4 px between neighbours.
  ctx.beginPath()
  ctx.moveTo(x - PW / 2 + 2, rim)
  ctx.lineTo(x + PW / 2 - 2, rim)
  ctx.lineTo(x, bottom ? BOT - HEIGHT : TOP + HEIGHT)
  ctx.closePath()
}
