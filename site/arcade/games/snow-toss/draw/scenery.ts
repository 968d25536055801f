/*
 * Paints the yard around the fight: sky, mountains, trees and ground as one backdrop, then the
 * mounds, the player's wall, the splats and the falling snow. The backdrop takes nothing from the
 * game, so its parts are laid down once from far to near inside a single painter. Mounds, wall and
 * splats are stamps placed by positions from the rules. Where things should look scattered, hash
 * of a fixed index stands in for chance. Only fall changes what it is given.
 */
import type { Env } from '../../../contract'
import {
  type Ctx,
  disc,
  fillBox,
  oval,
  painted,
  paste,
  polygon,
  stops,
  stroke,
  upright,
} from '../../../kit/basics/draw'
import { TAU } from '../../../kit/basics/number'
import { hash } from '../../../kit/basics/random'
import type { Flake } from '../../../kit/paint/snow'
import { stamp } from '../../../kit/paint/stamp'
import { FORT, FORTS, GY, type Splat, W } from '../rules'

const H = 600

const backdrop = painted(W, H, ctx => {
  ctx.fillStyle = stops(ctx.createLinearGradient(0, 0, 0, GY), { 0: '#4f8fd0', 0.55: '#a9d3f2', 1: '#fbe9e4' })
  ctx.fillRect(0, 0, W, GY)
  ctx.fillStyle = stops(ctx.createRadialGradient(640, 130, 14, 640, 130, 190), {
    0: 'rgba(255,252,230,1)',
    0.16: 'rgba(255,248,215,0.75)',
    1: 'rgba(255,245,215,0)',
  })
  // The glow ends 190 pixels from (640, 130), thus at x = 450 and y = 320, so this box shows no
  // hard edge on the left or below.
  ctx.fillRect(400, 0, 400, 330)
  mountain(ctx, 150, 190, 230)
  mountain(ctx, 620, 215, 250)
  mountain(ctx, 385, 150, 260)
  // Rolling fields between the mountains and the yard.
  hills(ctx, 392, 15, 0.009, '#cfe3f5')
  hills(ctx, 424, 10, 0.013, '#dfeefa')
  for (const [x, y, size] of [
    [46, 462, 1],
    [268, 446, 0.72],
    [342, 458, 0.9],
    [775, 456, 0.85],
  ]) {
    pine(ctx, x, y, size)
  }
  paintGround(ctx)
})

export function drawBackdrop(ctx: Ctx) {
  paste(ctx, backdrop(), 0, 0)
}

function mountain(ctx: Ctx, x: number, top: number, half: number) {
  const foot = 440
  polygon(ctx, upright(ctx, top, foot, '#6f92ba', '#b3cde6'), x - half, foot, x, top, x + half, foot)
  // The side away from the sun.
  ctx.fillStyle = 'rgba(55,85,135,0.25)'
  polygon(ctx, x, top, x - half, foot, x - 0.2 * half, foot, x + 0.06 * half, top + 120, x - 0.05 * half, top + 70)
  // How far the side moves out for each pixel down. The caps are written for a slope of 1 and
  // squeezed by this, so their ends lie on the mountain's sides. With top 190 and half 230 it is
  // 0.92, and -78 becomes about -72.
  const slope = half / (foot - top)
  const cap = (side: readonly number[], fill: string) => {
    ctx.fillStyle = fill
    ctx.beginPath()
    ctx.moveTo(x, top)
    // The list holds pairs of x and depth below the top; fill closes the shape back to the peak.
    for (let i = 0; i < side.length; i += 2) ctx.lineTo(x + side[i] * slope, top + side[i + 1])
    ctx.fill()
  }
  cap([-78, 78, -52, 62, -36, 88, -14, 64, 6, 92, 28, 66, 50, 84, 74, 74], '#ffffff')
  // The same ragged edge on the left, but turning back at (-2, 34), so only the shaded side turns
  // blue.
  cap([-78, 78, -52, 62, -36, 88, -14, 64, -2, 34], '#d3e3f5')
}

function hills(ctx: Ctx, y: number, height: number, rate: number, color: string) {
  ctx.fillStyle = color
  ctx.beginPath()
  ctx.moveTo(0, GY)
  // Adding y to the angle shifts the waves, so the two ranges don't rise and dip together.
  for (let x = 0; x <= W; x += 10) ctx.lineTo(x, y - height * Math.sin(rate * x + y))
  ctx.lineTo(W, GY)
  ctx.fill()
}

function pine(ctx: Ctx, x: number, y: number, size: number) {
  ctx.save()
  ctx.translate(x, y)
  ctx.scale(size, size)
  ctx.fillStyle = '#5f4430'
  ctx.fillRect(-5, -20, 10, 26)
  // From the top down, each tier covering the last 20 pixels of the one above: the first ends at
  // -98 and the second starts at -118.
  for (let tier = 0; tier < 4; tier++) {
    const top = -150 + 32 * tier
    const half = 20 + 10 * tier
    const foot = top + 52
    ctx.fillStyle = upright(ctx, top, foot, '#3d7d68', '#1e4f47')
    ctx.beginPath()
    ctx.moveTo(0, top)
    ctx.lineTo(half, foot)
    ctx.quadraticCurveTo(0, foot + 9, -half, foot)
    ctx.fill()
    ctx.fillStyle = '#f4faff'
    ctx.beginPath()
    ctx.moveTo(0, top - 2)
    ctx.lineTo(0.62 * half, top + 32)
    ctx.quadraticCurveTo(0.3 * half, top + 24, 0.12 * half, top + 34)
    ctx.quadraticCurveTo(-0.2 * half, top + 22, -0.5 * half, top + 28)
    ctx.fill()
  }
  ctx.restore()
}

function paintGround(ctx: Ctx) {
  ctx.fillStyle = upright(ctx, GY - 6, H, '#ffffff', '#bcd7ee')
  ctx.beginPath()
  ctx.moveTo(0, H)
  // The edge of the snow wavers by 1.5 pixels around GY.
  for (let x = 0; x <= W; x += 10) ctx.lineTo(x, GY - 1.5 * Math.sin(x / 37))
  ctx.lineTo(W, H)
  ctx.fill()
  for (let i = 0; i < 14; i++) {
    ctx.fillStyle = i % 2 ? 'rgba(120,165,210,0.13)' : 'rgba(255,255,255,0.6)'
    // The added 20, 50 and 70 keep the four hash inputs apart, so place and size don't go hand in
    // hand.
    oval(ctx, W * hash(i), GY + 22 + 90 * hash(i + 20), 60 + 70 * hash(i + 50), 5 + 6 * hash(i + 70))
  }
  ctx.fillStyle = '#ffffff'
  for (let i = 0; i < 70; i++) disc(ctx, W * hash(i + 300), GY + 8 + 110 * hash(i + 400), 0.7 + hash(i))
}

export function drawForts(ctx: Ctx) {
  // The 26 taken off here is added again in paintMound, which puts its y = 0 at GY.
  for (const x of FORTS) stamp(ctx, 'mound', 160, 80, paintMound, x, GY - 26)
}

/** Its outline is the one on which balls burst. */
function paintMound(ctx: Ctx) {
  ctx.translate(0, 26)
  oval(ctx, 0, 2, 60, 6, 'rgba(90,135,185,0.3)')
  // A drift beside the mound hides the thrower's legs.
  ctx.fillStyle = upright(ctx, -38, 2, '#ffffff', '#c3daf0')
  ctx.strokeStyle = 'rgba(110,155,205,0.45)'
  ctx.lineWidth = 1.5
  ctx.beginPath()
  ctx.moveTo(20, 2)
  ctx.bezierCurveTo(24, -44, 54, -42, 60, -18)
  ctx.quadraticCurveTo(63, -4, 74, 2)
  ctx.closePath()
  ctx.fill()
  ctx.stroke()
  ctx.fillStyle = upright(ctx, -54, 2, '#ffffff', '#b7d2ec')
  ctx.beginPath()
  ctx.moveTo(-54, 2)
  ctx.quadraticCurveTo(-46, -10, -44, -24)
  // The top is a parabola: -54 in the middle and -34 at 38 to either side.
  for (let x = -40; x <= 40; x += 5) ctx.lineTo(x, -54 + 20 * (x / 38) ** 2)
  ctx.quadraticCurveTo(46, -18, 54, 2)
  ctx.closePath()
  ctx.fill()
  stroke(ctx, 'rgba(110,155,205,0.55)', 1.5)
  // Pressed snow, laid in rows.
  ctx.strokeStyle = 'rgba(105,150,200,0.4)'
  ctx.beginPath()
  for (const [y, half] of [
    [-33, 35],
    [-16, 42],
  ]) {
    ctx.moveTo(-half, y)
    ctx.quadraticCurveTo(0, y + 6, half, y)
  }
  for (const [x, y] of [
    [-12, -31],
    [13, -31],
    [-26, -13],
    [0, -13],
    [26, -13],
  ]) {
    // Upright joints between the rows, set off from each other as in brickwork.
    ctx.moveTo(x, y)
    ctx.lineTo(x, y + 14)
  }
  ctx.stroke()
  oval(ctx, -4, -47, 22, 3.5, 'rgba(255,255,255,0.95)')
}

export function drawWall(ctx: Ctx) {
  stamp(ctx, 'wall', 110, 100, paintWall, (FORT.left + FORT.right) / 2, (FORT.top + GY) / 2)
}

function paintWall(ctx: Ctx) {
  const w = FORT.right - FORT.left
  const h = GY - FORT.top
  // The stamp is placed by the wall's middle; from here on (0, 0) is its top left corner.
  ctx.translate(-w / 2, -h / 2)
  oval(ctx, w / 2, h + 2, w / 2 + 12, 6, 'rgba(90,135,185,0.3)')
  const rows = 4
  const high = h / rows
  for (let row = 0; row < rows; row++) {
    // A brick is a third of the wall wide, yet there are four turns, since odd rows start half a
    // brick to the left and need a half at both ends.
    for (let brick = 0; brick < 4; brick++) {
      const left = Math.max(0, (brick - (row % 2) / 2) * (w / 3))
      const right = Math.min(w, (brick + 1 - (row % 2) / 2) * (w / 3))
      // In even rows the fourth brick starts at the right edge and has no width left.
      if (right - left < 4) continue
      const y = row * high
      ctx.fillStyle = upright(ctx, y, y + high, '#f6fbff', hash(row * 7 + brick) > 0.5 ? '#a9c9e8' : '#b9d5ee')
      fillBox(ctx, left + 0.5, y + 0.5, right - left - 1, high - 1, 4)
      stroke(ctx, 'rgba(95,140,190,0.6)', 1.2)
    }
  }
  fillBox(ctx, -4, -5, w + 8, 10, 5, '#ffffff')
  for (const x of [9, 30, 58]) disc(ctx, x, 4, 5)
  for (const x of [0, w]) {
    ctx.beginPath()
    // Upper halves only: small heaps at both feet of the wall, in the white of its cap.
    ctx.ellipse(x, h, 12, 6, 0, Math.PI, TAU)
    ctx.fill()
  }
}

export function drawSplat(ctx: Ctx, { x, y, r, life }: Splat) {
  // Solid while `life` is 1 or more, then fading with it.
  ctx.globalAlpha = Math.min(1, life)
  // The blob is drawn for a radius of 14: r = 7 halves both the stamp and the drawing.
  const scale = r / 14
  stamp(
    ctx,
    `splat ${r}`,
    50 * scale,
    50 * scale,
    own => {
      own.scale(scale, scale)
      own.fillStyle = 'rgba(120,165,212,0.55)'
      // The same shape twice, the bluish one 1.5 lower and to the right, so that it peeks out as a
      // shadow.
      blob(own, 1.5)
      own.fillStyle = '#ffffff'
      blob(own, 0)
    },
    x,
    y,
  )
  ctx.globalAlpha = 1
}

function blob(ctx: Ctx, off: number) {
  disc(ctx, off, off, 10)
  for (let i = 0; i < 8; i++) {
    const reach = 6 + 8 * hash(i + 3)
    // About an eighth of a turn for each drop, plus a little, so the eight spread around the
    // middle unevenly.
    const angle = (0.785 + 0.3 * hash(i)) * i
    disc(ctx, reach * Math.cos(angle) + off, reach * Math.sin(angle) + off, 1.5 + 4 * hash(i + 8))
  }
}

export function fall(snow: Flake[], t: number, dt: number, { W, H, rand }: Env) {
  for (const flake of snow) {
    // Flakes of different size sway out of step.
    flake.x += 12 * Math.sin(t + 3 * flake.size) * dt
    flake.y += flake.speed * dt
    // The same flake starts again just above the screen at a new x, so the number of flakes never
    // changes.
    if (flake.y > H + 4) Object.assign(flake, { x: rand(0, W), y: -4 })
  }
}
