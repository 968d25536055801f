import { type Ctx, disc, fillBox, oval, polygon, stroke, upright } from '../../../kit/basics/draw'
import type { Game } from '../rules'
import { ROUND, W } from '../world'
import { GLOW } from './things'
import type { View } from './view'

const SKIN = '#4fc25a'
const DARK = '#1f6b35'
const BELLY = '#dcfbc0'

/** While the frog leaves the screen on one side, it shows on the other as well. */
export function drawFrog(ctx: Ctx, game: Game, view: View) {
  for (const shift of [0, -ROUND, ROUND]) {
    const x = game.frog.x + shift
    if (x > -40 && x < W + 40) drawAt(ctx, x, game, view)
  }
}

function drawAt(ctx: Ctx, x: number, game: Game, { t, squash, stretch }: View) {
  const { frog, jet, magnet, shield, falling } = game
  ctx.save()
  ctx.translate(x, frog.y)
  if (magnet > 1.5 || Math.sin(20 * magnet) > 0) ring(ctx, 33 + 2 * Math.sin(8 * t), GLOW.magnet)
  ctx.save()
  ctx.scale(frog.face * (1 + 0.3 * squash) * (1 - 0.12 * stretch), (1 - 0.25 * squash) * (1 + 0.18 * stretch))
  ctx.lineCap = ctx.lineJoin = 'round'
  if (jet > 0) drawJet(ctx, t)
  legs(ctx, frog.vy < 0)
  body(ctx)
  face(ctx, frog.vy > 0, falling)
  ctx.restore()
  if (shield) ring(ctx, 28, GLOW.shield)
  ctx.restore()
}

function ring(ctx: Ctx, r: number, color: string) {
  disc(ctx, 0, -18, r, `${color}26`)
  stroke(ctx, color, 2.5)
}

/** Tucked under the body on the way up, reaching for the ground on the way down. */
function legs(ctx: Ctx, rising: boolean) {
  for (const [color, width] of [
    [DARK, 8],
    [SKIN, 5],
  ] as const) {
    ctx.strokeStyle = color
    ctx.lineWidth = width
    ctx.beginPath()
    for (const side of [-1, 1]) {
      if (rising) {
        ctx.moveTo(9 * side, -11)
        ctx.quadraticCurveTo(19 * side, -9, 14 * side, -2.5)
        ctx.lineTo(7 * side, -2.5)
      } else {
        ctx.moveTo(9 * side, -11)
        ctx.quadraticCurveTo(20 * side, -13, 16 * side, -2.5)
        ctx.lineTo(22 * side, -2.5)
      }
    }
    ctx.stroke()
  }
}

function body(ctx: Ctx) {
  oval(ctx, 0, -18, 17, 14.5, upright(ctx, -34, -4, '#7be07a', '#38a34a'))
  stroke(ctx, DARK, 2)
  oval(ctx, 2, -11.5, 10.5, 7, BELLY)
}

function face(ctx: Ctx, down: boolean, sad: boolean) {
  for (const x of [-7, 9]) {
    disc(ctx, x, -32, 7.5, SKIN)
    ctx.strokeStyle = DARK
    ctx.lineWidth = 2
    ctx.beginPath()
    ctx.arc(x, -32, 7.5, 2.7, 6.8)
    ctx.stroke()
    disc(ctx, x + 0.5, -32, 5.2, '#fff')
    ctx.fillStyle = '#12301c'
    const look = down ? -29.8 : -33.4
    disc(ctx, x + 2, look, 2.8)
    disc(ctx, x + 3, look - 1, 0.9, '#fff')
  }
  disc(ctx, -10, -20, 2.6, 'rgba(255,120,130,0.55)')
  disc(ctx, 13, -20, 2.6)
  ctx.strokeStyle = '#17502a'
  ctx.lineWidth = 2
  ctx.beginPath()
  if (sad) ctx.arc(2, -14, 5.5, 3.7, 5.7)
  else ctx.arc(2, -23, 7, 0.45, 2.7)
  ctx.stroke()
}

function drawJet(ctx: Ctx, t: number) {
  const flame = 14 + 5 * Math.sin(50 * t) + 3 * Math.sin(83 * t)
  for (const [color, half, length] of [
    ['#ff9f43', 5, flame],
    ['#fff0a8', 2.5, 0.6 * flame],
  ] as const) {
    polygon(ctx, color, -18 - half, -5, -18, -5 + length, -18 + half, -5)
  }
  fillBox(ctx, -24, -28, 12, 23, 5, '#dfe6ee')
  stroke(ctx, '#5c6b80', 1.5)
  ctx.fillStyle = '#ff4757'
  ctx.fillRect(-23, -20, 10, 4)
}
