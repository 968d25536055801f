/**
 * Cards drawn with curves, for blackjack and klondike: `makeCardArt` gives the pictures of one card size, to be copied
 * unscaled. The key of a picture holds its width alone, so a game keeps to one height.
 */
import { boxPath, type Ctx, centreText, fillBox, oval, shade, stops, stroke, upright } from '../basics/draw'
import { TAU } from '../basics/number'
import type { Ui } from '../table/panel'
import { type Card, isRed, PIPS, RANKS } from './deck'

type Point = readonly [number, number]

const SERIF = 'Georgia, "Times New Roman", serif'

/** Fills the suit's shape, `size` tall, around (x, y). */
export function suitPath(ctx: Ctx, s: number, x: number, y: number, size: number) {
  const u = size / 2
  const X = (v: number) => x + v * u
  const Y = (v: number) => y + v * u
  const move = (px: number, py: number) => ctx.moveTo(X(px), Y(py))
  const line = (px: number, py: number) => ctx.lineTo(X(px), Y(py))
  const bend = (ax: number, ay: number, px: number, py: number) => ctx.quadraticCurveTo(X(ax), Y(ay), X(px), Y(py))
  const curve = (ax: number, ay: number, bx: number, by: number, px: number, py: number) =>
    ctx.bezierCurveTo(X(ax), Y(ay), X(bx), Y(by), X(px), Y(py))

  ctx.beginPath()
  if (s === 0) {
    move(0, -1)
    curve(1.3, -0.1, 0.8, 0.85, 0.08, 0.35)
    bend(0.15, 0.8, 0.45, 1)
    line(-0.45, 1)
    bend(-0.15, 0.8, -0.08, 0.35)
    curve(-0.8, 0.85, -1.3, -0.1, 0, -1)
  } else if (s === 1) {
    move(0, 0.9)
    curve(-1.25, 0.05, -0.85, -1, 0, -0.4)
    curve(0.85, -1, 1.25, 0.05, 0, 0.9)
  } else if (s === 2) {
    move(0, -1)
    bend(0.35, -0.3, 0.75, 0)
    bend(0.35, 0.3, 0, 1)
    bend(-0.35, 0.3, -0.75, 0)
    bend(-0.35, -0.3, 0, -1)
  } else {
    for (const [px, py] of [
      [0, -0.5],
      [-0.45, 0.1],
      [0.45, 0.1],
    ]) {
      move(px + 0.42, py)
      ctx.arc(X(px), Y(py), 0.42 * u, 0, TAU)
    }
    // Wound the way of the circles, so that nothing is cut out where they meet, and up into the gap between them.
    move(0.1, -0.15)
    line(0.1, 0)
    bend(0.1, 0.75, 0.45, 1)
    line(-0.45, 1)
    bend(-0.1, 0.75, -0.1, 0)
    line(-0.1, -0.15)
    ctx.closePath()
  }
  ctx.fill()
}

/** Draws now, and again turned by half a turn about the card's middle. */
function twice(ctx: Ctx, w: number, h: number, draw: () => void) {
  draw()
  ctx.save()
  ctx.translate(w, h)
  ctx.rotate(Math.PI)
  draw()
  ctx.restore()
}

function serif(ctx: Ctx, text: string, x: number, y: number, size: number, squeeze = 1) {
  ctx.save()
  ctx.translate(x, y)
  ctx.scale(squeeze, 1)
  centreText(ctx, `bold ${Math.round(size)}px ${SERIF}`)
  ctx.fillText(text, 0, 0)
  ctx.restore()
}

function drawFace(ctx: Ctx, { r, s }: Card, w: number, h: number) {
  const ink = isRed(s) ? '#c62828' : '#1b1b1b'
  fillBox(
    ctx,
    0.5,
    0.5,
    w - 1,
    h - 1,
    0.08 * w,
    stops(ctx.createLinearGradient(0, 0, w, h), { 0: '#ffffff', 1: '#f1ede2' }),
  )
  stroke(ctx, 'rgba(0,0,0,0.35)', 1)

  ctx.fillStyle = ink
  twice(ctx, w, h, () => {
    serif(ctx, RANKS[r], 0.13 * w, 0.1 * h, 0.2 * w, r === 10 ? 0.78 : 1)
    suitPath(ctx, s, 0.13 * w, 0.215 * h, 0.13 * w)
  })
  if (r === 1) suitPath(ctx, s, w / 2, h / 2, (s === 0 ? 0.48 : 0.38) * w)
  else if (r > 10) drawCourt(ctx, r, s, w, h, ink)
  else
    for (const [fx, fy] of PIPS[r]) {
      ctx.save()
      ctx.translate((0.31 + 0.38 * fx) * w, (0.2 + 0.6 * fy) * h)
      if (fy > 0.5) ctx.rotate(Math.PI)
      suitPath(ctx, s, 0, 0, 0.17 * w)
      ctx.restore()
    }
}

/** Outlines in units of the motif's half width, from its middle. */
const CROWN: Point[] = [
  [-1, 0.5],
  [-1, -0.3],
  [-0.5, 0.05],
  [0, -0.55],
  [0.5, 0.05],
  [1, -0.3],
  [1, 0.5],
]
const TIARA: Point[] = [
  [-0.8, 0.5],
  [-0.9, -0.1],
  [-0.4, 0.15],
  [0, -0.4],
  [0.4, 0.15],
  [0.9, -0.1],
  [0.8, 0.5],
]

function drawCourt(ctx: Ctx, r: number, s: number, w: number, h: number, ink: string) {
  const [x, y, pw, ph] = [0.22 * w, 0.15 * h, 0.56 * w, 0.7 * h]
  fillBox(
    ctx,
    x,
    y,
    pw,
    ph,
    4,
    upright(ctx, y, y + ph, isRed(s) ? '#fde3d8' : '#dfe6f5', isRed(s) ? '#f6c2ae' : '#b9c6e6'),
  )
  stroke(ctx, '#c9a227', 2)
  boxPath(ctx, x + 3, y + 3, pw - 6, ph - 6, 3)
  stroke(ctx, ink, 0.8)

  ctx.save()
  const m = 0.32 * pw
  ctx.translate(w / 2, y + 0.24 * ph)
  ctx.beginPath()
  if (r === 11) {
    ctx.moveTo(-0.8 * m, 0.5 * m)
    ctx.quadraticCurveTo(-0.6 * m, -0.6 * m, 0.2 * m, -0.45 * m)
    ctx.quadraticCurveTo(m, -0.3 * m, 0.8 * m, 0.5 * m)
  } else for (const [px, py] of r === 13 ? CROWN : TIARA) ctx.lineTo(px * m, py * m)
  ctx.closePath()
  ctx.fillStyle = '#e0b52e'
  ctx.fill()
  stroke(ctx, '#8a6d00', 1)
  ctx.restore()

  ctx.fillStyle = ink
  serif(ctx, RANKS[r], w / 2, y + 0.58 * ph, 0.36 * w)
  suitPath(ctx, s, w / 2, y + 0.84 * ph, 0.14 * w)
}

function drawBack(ctx: Ctx, w: number, h: number, base = '#1f4e9c') {
  fillBox(ctx, 0.5, 0.5, w - 1, h - 1, 0.08 * w, '#fff')
  stroke(ctx, 'rgba(0,0,0,0.35)', 1)

  ctx.save()
  ctx.fillStyle = stops(ctx.createLinearGradient(0, 0, w, h), { 0: shade(base, 30), 1: shade(base, -25) })
  fillBox(ctx, 4, 4, w - 8, h - 8, 0.06 * w)
  ctx.clip()
  crosshatch(ctx, w, h, 7)
  ctx.restore()

  boxPath(ctx, 8, 8, w - 16, h - 16, 0.05 * w)
  stroke(ctx, 'rgba(255,255,255,0.75)', 1.5)
  oval(ctx, w / 2, h / 2, 0.16 * w, 0.12 * h, 'rgba(255,255,255,0.85)')
  ctx.fillStyle = shade(base, -10)
  suitPath(ctx, 0, w / 2, h / 2, 0.14 * w)
}

/** The lattice on the back of both card sets. */
export function crosshatch(ctx: Ctx, w: number, h: number, gap: number) {
  ctx.strokeStyle = 'rgba(255,255,255,0.22)'
  ctx.lineWidth = 1
  ctx.beginPath()
  for (let k = -h; k < w + h; k += gap) {
    ctx.moveTo(k, 0)
    ctx.lineTo(k + h, h)
    ctx.moveTo(k + h, 0)
    ctx.lineTo(k, h)
  }
  ctx.stroke()
}

export function makeCardArt(ui: Ui, w: number, h: number, backCol: string) {
  return {
    face: (card: Card) => ui.cached(`f${card.s}_${card.r}_${w}`, w, h, c => drawFace(c, card, w, h)),
    back: () => ui.cached(`back_${w}${backCol}`, w, h, c => drawBack(c, w, h, backCol)),
  }
}
