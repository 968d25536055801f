/** The roofs that the runner passes, and what stands on them. */
import type { Env } from '../../../contract'
import { boxPath, type Ctx, disc, fillBox, polygon, stops, upright } from '../../../kit/basics/draw'
import { TAU } from '../../../kit/basics/number'
import { hash } from '../../../kit/basics/random'
import { glow } from '../../../kit/paint/light'
import { stamp } from '../../../kit/paint/stamp'
import { type Roof, SIGN_CLEAR, SIGN_WIDTH, type Sign } from '../roofs'
import { H, W } from '../rules'

/**
 * Height of the roof's edge, measured downwards from the roof line, so it does not raise the
 * surface.
 */
const LEDGE = 8
/** Side of a sign's square board: 6 pixels on both sides hit nobody. */
const BOARD = SIGN_WIDTH + 12

/**
 * Paints from back to front: prop and mast come first, so the wall and ledge cover whatever
 * reaches below the roof line.
 */
export function drawRoof(ctx: Ctx, { x: at, w, y, seed, sign }: Roof, camX: number, t: number) {
  const x = at - camX
  if (x > W + 10 || x + w < -10) return
  // Place and kind come from the seed, so a roof looks the same in every frame. A prop within 120
  // pixels of a sign is left out.
  const prop = at + 30 + hash(seed) * (w - 120)
  if (!sign || Math.abs(prop - sign.x) > 120) drawProp(ctx, prop - camX, y, seed)
  // The lamp blinks about every 1.6 seconds, lit for half of that; the seed shifts the rhythm from
  // roof to roof.
  drawMast(ctx, x + w - 26, y, Math.sin(4 * t + seed) > 0)

  // The gradient runs over the whole screen height, not from the roof down, so high and low roofs
  // have the same tone at the same height.
  ctx.fillStyle = upright(ctx, 0, H, '#3a2352', '#170d26')
  ctx.fillRect(x, y, w, H - y)
  drawWindows(ctx, x, y, w, seed)
  ctx.fillStyle = 'rgba(10,4,20,0.4)'
  ctx.fillRect(x, y + LEDGE, w, 5)
  ctx.fillStyle = '#4e3268'
  ctx.fillRect(x - 4, y, w + 8, LEDGE)
  ctx.fillStyle = '#ff9a5c'
  ctx.fillRect(x - 4, y, w + 8, 2)
}

/** One fill for each colour: there are hundreds of them. */
function drawWindows(ctx: Ctx, x: number, y: number, w: number, seed: number) {
  const panes: Record<string, [number, number][]> = { '#22142f': [], '#ffd27a': [], '#9fe8ff': [] }
  for (let xx = 14; xx < w - 20 && x + xx < W; xx += 30) {
    // A window is 14 pixels wide, so one further left than this is out of sight.
    if (x + xx < -14) continue
    for (let yy = y + 26; yy < H; yy += 34) {
      // Uses the column's offset within the roof, not its place on screen; otherwise windows would
      // change colour as the camera moves.
      const v = hash(seed + 0.13 * xx + 0.71 * yy)
      panes[v > 0.9 ? '#9fe8ff' : v > 0.62 ? '#ffd27a' : '#22142f'].push([x + xx, yy])
    }
  }
  for (const color in panes) {
    ctx.fillStyle = color
    ctx.beginPath()
    // Two halves with the frame between them.
    for (const [left, top] of panes[color]) {
      ctx.rect(left, top, 6.5, 18)
      ctx.rect(left + 8, top, 6, 18)
    }
    ctx.fill()
  }
}

function drawProp(ctx: Ctx, x: number, y: number, seed: number) {
  // The painters draw around their own middle, with feet 16 and 36 pixels below it; these offsets
  // put the feet on the roof line.
  if (hash(seed + 1) > 0.5) stamp(ctx, 'cooler', 60, 40, paintCooler, x + 24, y - 16)
  else stamp(ctx, 'tank', 60, 80, paintTank, x + 24, y - 36)
}

function paintCooler(own: Ctx) {
  own.fillStyle = '#2c1a40'
  own.fillRect(-20, 10, 6, 6)
  own.fillRect(14, 10, 6, 6)
  fillBox(own, -24, -14, 48, 26, 3, upright(own, -14, 12, '#7a5b8f', '#4a3260'))
  own.fillStyle = '#ffb07a'
  own.fillRect(-22, -14, 44, 1.5)
  disc(own, -9, -1, 9, '#2c1a40')
  own.fillStyle = '#7a5b8f'
  for (let i = 0; i < 4; i++) {
    // Four blades a quarter turn apart, each 0.7 radians wide, which leaves gaps between them.
    const a = (TAU * i) / 4 + 0.4
    own.beginPath()
    own.moveTo(-9, -1)
    own.arc(-9, -1, 7.5, a, a + 0.7)
    own.fill()
  }
  own.fillStyle = '#36224a'
  for (let i = 0; i < 4; i++) own.fillRect(6, -8 + 5 * i, 13, 2)
}

function paintTank(own: Ctx) {
  own.strokeStyle = '#6b4468'
  own.lineWidth = 3
  own.beginPath()
  // Each pass draws one leg, spreading slightly outwards, and one brace to the other side. The
  // tank painted later hides their upper ends.
  for (const x of [-16, 16]) {
    own.moveTo(x, 6)
    own.lineTo(1.15 * x, 36)
    own.moveTo(x, 8)
    own.lineTo(-1.1 * x, 32)
  }
  own.stroke()
  own.fillStyle = stops(own.createLinearGradient(-20, 0, 20, 0), { 0: '#4a2a3c', 0.7: '#8f5348', 1: '#b8704f' })
  own.fillRect(-20, -20, 40, 28)
  own.fillStyle = 'rgba(35,15,40,0.55)'
  for (const y of [-13, -1]) own.fillRect(-20, y, 40, 2)
  for (let x = -13; x < 20; x += 7) own.fillRect(x, -20, 1, 28)
  polygon(own, '#3a2050', -23, -19, 0, -36, 23, -19)
}

function drawMast(ctx: Ctx, x: number, y: number, lit: boolean) {
  ctx.fillStyle = '#2c1a40'
  ctx.fillRect(x - 1, y - 40, 2, 40)
  ctx.fillRect(x - 5, y - 30, 10, 1.5)
  ctx.fillRect(x - 3.5, y - 24, 7, 1.5)
  if (lit) glow(ctx, x, y - 41, 14, '#ff4040')
  disc(ctx, x, y - 41, 2.5, lit ? '#ff8080' : '#6b2038')
}

export function drawSign(env: Env, { x: at, text, color }: Sign, roof: number, camX: number, t: number) {
  const { ctx } = env
  // The board starts 6 pixels left of the part that hits, matching the extra width on both sides.
  const x = at - camX - 6
  if (x > W + 40 || x < -BOARD - 40) return
  const bottom = roof - SIGN_CLEAR
  const top = bottom - BOARD
  // Dark for about a seventh of each 0.27 second cycle, which reads as a flicker; the position
  // keeps signs out of step.
  const lit = Math.sin(23 * t + at) > -0.9
  ctx.fillStyle = '#1d112b'
  // The poles run from the top edge of the screen down to the board, so the sign hangs and the way
  // below it stays free.
  for (const pole of [x + 12, x + BOARD - 16]) ctx.fillRect(pole, 0, 4, top)
  ctx.globalAlpha = lit ? 0.75 : 0.2
  glow(ctx, x + BOARD / 2, top + BOARD / 2, 78, color)
  // Its light on the roof shows from afar where to slide.
  ctx.fillStyle = color
  ctx.globalAlpha = lit ? 0.45 : 0.15
  ctx.fillRect(x, roof, BOARD, 3)
  // The board must be opaque even while the sign is dark, so the dimming is lifted for it and set
  // again for frame and text.
  ctx.globalAlpha = 1
  fillBox(ctx, x, top, BOARD, BOARD, 6, '#150b22')
  ctx.globalAlpha = lit ? 1 : 0.35
  ctx.strokeStyle = color
  boxPath(ctx, x + 4, top + 4, BOARD - 8, BOARD - 8, 5)
  ctx.lineWidth = 2.5
  ctx.stroke()
  ctx.save()
  ctx.translate(x + BOARD / 2, top + BOARD / 2)
  ctx.rotate(-Math.PI / 2)
  // The text runs upwards, so its length has to fit the board's height: 4 letters get the full
  // size 15, 8 letters get 10.
  env.text(text, 0, 1, Math.min(15, 80 / text.length), color)
  ctx.restore()
  // Restoring brings back the dimmed alpha that was saved, so it is reset here for whatever is
  // drawn next.
  ctx.globalAlpha = 1
}
