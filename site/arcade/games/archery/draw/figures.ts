/** Archer, arrows, target and balloons. */
import { type Ctx, disc, fillBox, line, oval, polygon, stroke } from '../../../kit/basics/draw'
import { TAU } from '../../../kit/basics/number'
import { stamp } from '../../../kit/paint/stamp'
import { type Balloon, BOW, GROUND, type Stuck, type Target } from '../rules'

export const BALLOONS = ['#ff5b6e', '#4fa8ff', '#ffc93d', '#b56bff']
/** From the rim inwards, two rings each: the fill and its dividing line. */
const RINGS = [
  ['#f7f7f2', '#b9b9b0'],
  ['#2b2d38', '#777b8c'],
  ['#3a8fdc', '#1d5a9a'],
  ['#e5483f', '#9a221c'],
  ['#ffd43a', '#b98a00'],
]

/** An arrow whose point is at (x, y); in wood or earth the head can't be seen. */
export function drawArrow(ctx: Ctx, x: number, y: number, ang: number, len: number, inTarget = false) {
  ctx.save()
  ctx.translate(x, y)
  ctx.rotate(ang)
  ctx.lineCap = 'butt'
  line(ctx, '#5b3415', 4, -len, 0, inTarget ? 0 : -7, 0)
  stroke(ctx, '#d9a05b', 2)
  if (!inTarget) polygon(ctx, '#3e4657', 1, 0, -10, -4.5, -8, 0, -10, 4.5)
  for (const side of [-1, 1]) {
    polygon(ctx, side < 0 ? '#ff5b4a' : '#c92f24', 3 - len, 0, -len - 3, 5.5 * side, 8 - len, 5.5 * side, 14 - len, 0)
  }
  ctx.restore()
}

/** `jolt` falls from 1 to 0 after a hit. */
export function drawTarget(ctx: Ctx, { x, y, R, swing }: Target, jolt: number) {
  const push = 5 * jolt * Math.cos(14 * (1 - jolt))
  oval(ctx, x + 6, GROUND + 6, 40, 6, 'rgba(20,50,10,0.3)')
  ctx.lineCap = 'round'
  for (const [color, width] of [
    ['#6a4220', 8],
    ['#a06c38', 4],
  ] as const) {
    ctx.strokeStyle = color
    ctx.lineWidth = width
    ctx.beginPath()
    for (const foot of [-20, 34]) {
      ctx.moveTo(x + 8, y)
      ctx.lineTo(x + foot, GROUND + 4)
    }
    ctx.stroke()
  }
  if (swing) {
    line(ctx, '#4a4f5e', 2.5, x, 20, x, y - R)
    disc(ctx, x, 20, 6, '#4a4f5e')
    disc(ctx, x, y - R - 3, 4)
  }
  stamp(ctx, `target ${R}`, R + 30, 2 * R + 24, own => paintFace(own, R), x + push, y)
}

function paintFace(ctx: Ctx, R: number) {
  // Seen from the side, circles are narrow ovals.
  const round = (x: number, r: number, color: string) => oval(ctx, x, 0, 0.32 * r, r, color)
  round(10, R + 5, '#7b4f25')
  round(3, R + 5, '#c08a4a')
  for (let i = 0; i < 10; i++) {
    const [fill, line] = RINGS[i >> 1]
    round(0, R * (1 - i / 10), fill)
    stroke(ctx, line, 0.8)
  }
  oval(ctx, -0.1 * R, -0.35 * R, 0.12 * R, 0.5 * R, 'rgba(255,255,255,0.16)', 0.12)
}

/** It trembles for a moment after the hit. */
export function drawStuck(ctx: Ctx, arrow: Stuck, target: Target, t: number) {
  const age = t - arrow.since
  const ang = arrow.ang + 0.14 * Math.sin(70 * age) * Math.exp(-7 * age)
  if ('dy' in arrow) drawArrow(ctx, target.x, target.y + arrow.dy, ang, 38, true)
  else drawArrow(ctx, arrow.x, GROUND + 2, ang, 34, true)
}

export function drawBalloon(ctx: Ctx, { x, y, color, phase }: Balloon) {
  const sway = 3 * Math.sin(2 * phase)
  ctx.strokeStyle = 'rgba(60,60,80,0.6)'
  ctx.lineWidth = 1.4
  ctx.beginPath()
  ctx.moveTo(x + sway, y + 22)
  ctx.quadraticCurveTo(x - 2 * sway, y + 38, x - sway, y + 56)
  ctx.stroke()
  const fill = BALLOONS[color % BALLOONS.length]
  const paint = (own: Ctx) => {
    own.fillStyle = fill
    own.beginPath()
    own.ellipse(0, 0, 16, 20, 0, 0, TAU)
    own.moveTo(-5, 25)
    own.lineTo(0, 18)
    own.lineTo(5, 25)
    own.fill()
    own.fillStyle = 'rgba(0,0,40,0.14)'
    own.beginPath()
    own.ellipse(0, 0, 16, 20, 0, -0.6, 2)
    own.fill()
    oval(own, -6, -8, 3, 6, 'rgba(255,255,255,0.65)', 0.5)
  }
  stamp(ctx, `balloon ${fill}`, 40, 54, paint, x + sway, y)
}

/** Everything of the archer that doesn't turn with the bow. */
function paintArcher(ctx: Ctx) {
  // The origin is on the ground between the feet.
  line(ctx, '#5b4632', 11, -3, -50, -14, -25, -18, -4)
  line(ctx, '#6d553d', 11, 2, -50, 13, -26, 15, -4)
  line(ctx, '#3a2718', 9, -19, -3, -11, -3)
  line(ctx, '#3a2718', 9, 14, -3, 23, -3)
  // Quiver with feathers.
  ctx.save()
  ctx.translate(-17, -80)
  ctx.rotate(-0.35)
  for (const x of [-4, 1, 6]) fillBox(ctx, x - 2, -31, 5, 13, 2, x ? '#ff5b4a' : '#fff')
  fillBox(ctx, -7, -20, 16, 42, 5, '#8a4f24')
  ctx.fillStyle = '#e2b04a'
  ctx.fillRect(-7, -16, 16, 4)
  ctx.restore()
  // Tunic and belt.
  ctx.fillStyle = '#2f8a4e'
  ctx.beginPath()
  ctx.moveTo(-12, -98)
  ctx.quadraticCurveTo(0, -106, 12, -98)
  ctx.lineTo(15, -42)
  ctx.quadraticCurveTo(0, -35, -15, -42)
  ctx.fill()
  polygon(ctx, '#247040', -12, -98, -3, -100, -5, -40, -15, -42)
  ctx.fillStyle = '#7a4a22'
  ctx.fillRect(-14.5, -62, 29, 6)
  ctx.fillStyle = '#ffd34d'
  ctx.fillRect(1, -63, 8, 8)
  // Head and hat.
  disc(ctx, 1, -114, 13, '#f0c096')
  disc(ctx, 14, -112, 3)
  ctx.fillStyle = '#8a4a1e'
  ctx.beginPath()
  ctx.arc(-1, -115, 13.5, 1.9, 4.4)
  ctx.fill()
  disc(ctx, 8, -115, 1.8, '#2a1b14')
  ctx.fillStyle = '#2f8a4e'
  ctx.beginPath()
  ctx.moveTo(-19, -118)
  ctx.quadraticCurveTo(-6, -146, 8, -133)
  ctx.lineTo(25, -117)
  ctx.quadraticCurveTo(2, -124, -19, -118)
  ctx.fill()
  line(ctx, '#ff5b4a', 4, -4, -127, -16, -144)
}

/** `hum` falls from 1 to 0 while the string swings after a shot. */
export function drawArcher(ctx: Ctx, { a, draw }: { a: number; draw: number }, nocked: boolean, hum: number) {
  oval(ctx, 82, GROUND + 4, 34, 6, 'rgba(20,50,10,0.3)')
  stamp(ctx, 'archer', 120, 320, paintArcher, 80, GROUND)

  const nock = -6 - 26 * draw
  const shoulder = { x: 82, y: BOW.y - 2 }
  // The shoulder in the coordinates of the turned bow.
  const dx = shoulder.x - BOW.x
  const dy = shoulder.y - BOW.y
  const sx = dx * Math.cos(a) + dy * Math.sin(a)
  const sy = dy * Math.cos(a) - dx * Math.sin(a)
  ctx.save()
  ctx.translate(BOW.x, BOW.y)
  ctx.rotate(a)
  ctx.lineCap = ctx.lineJoin = 'round'
  // Limbs bend further the more the string is drawn.
  const tip = { x: -5 - 9 * draw, y: 42 - 4 * draw }
  for (const [color, width] of [
    ['#4a2810', 7],
    ['#b06a2c', 4],
  ] as const) {
    ctx.strokeStyle = color
    ctx.lineWidth = width
    ctx.beginPath()
    ctx.moveTo(tip.x, -tip.y)
    ctx.bezierCurveTo(9, -30, 14, -12, 11, 0)
    ctx.bezierCurveTo(14, 12, 9, 30, tip.x, tip.y)
    ctx.stroke()
  }
  line(ctx, '#fff8e0', 1.6, tip.x, -tip.y, nock + 8 * hum * Math.sin(60 * hum), 0, tip.x, tip.y)
  if (nocked) drawArrow(ctx, nock + 42, 0, 0, 40)
  const arm = (...points: number[]) => {
    line(ctx, '#1f6238', 10, ...points)
    line(ctx, '#37995a', 7, ...points)
  }
  arm(sx, sy, 6, 0)
  arm(sx, sy, (sx + nock) / 2 - 16, 14 - 8 * draw, nock - 3, 1)
  disc(ctx, 10, 0, 5, '#f0c096')
  disc(ctx, nock, 0, 4.5)
  ctx.restore()
}
