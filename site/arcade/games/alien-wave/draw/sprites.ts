/** The cast, each figure painted once with its glow and copied from then on. */
import { boxPath, type Ctx, disc, fillBox, oval, polygon, stroke, upright } from '../../../kit/basics/draw'
import { TAU } from '../../../kit/basics/number'
import { glowFill, stamp } from '../../../kit/paint/stamp'

/** Body colours of the formation's rows, and what they darken to. */
export const COLORS = ['#ff5ea8', '#ff9f43', '#feca57', '#48dbfb', '#7cff6b']
const DARK = ['#a3245f', '#b0601a', '#b08a20', '#1c8fb0', '#3caa2e']
const INK = '#120a24'

/** Where the pupils sit: distance from the middle, and height, for each type of alien. */
export const EYES = [
  { x: 5, y: -2 },
  { x: 5.5, y: -1 },
  { x: 4, y: -1 },
]

/** A closed path through the corners x, y, x, y … */
function outline(ctx: Ctx, corners: number[]) {
  ctx.beginPath()
  for (let i = 0; i < corners.length; i += 2) ctx.lineTo(corners[i], corners[i + 1])
  ctx.closePath()
}

function strokes(ctx: Ctx, lines: number[][]) {
  ctx.beginPath()
  for (const [x, y, ...rest] of lines) {
    ctx.moveTo(x, y)
    for (let i = 0; i < rest.length; i += 2) ctx.lineTo(rest[i], rest[i + 1])
  }
  ctx.stroke()
}

/** The same lines on the left and on the right. */
const both = (lines: number[][]) => [...lines, ...lines.map(line => line.map((v, i) => (i % 2 ? v : -v)))]

export type Look = 'plain' | 'white' | 'armoured'

/** A body without its pupils: those follow the ship. */
export function drawBody(ctx: Ctx, row: number, type: 0 | 1 | 2, pose: 0 | 1, look: Look, x: number, y: number) {
  stamp(ctx, `alien ${row} ${pose} ${look}`, 56, 52, own => paintAlien(own, row, type, pose, look), x, y)
}

function paintAlien(ctx: Ctx, row: number, type: 0 | 1 | 2, pose: 0 | 1, look: Look) {
  const limb = look === 'white' ? '#fff' : COLORS[row]
  const skin = upright(ctx, -13, 13, limb, DARK[row])
  const step = pose ? 3 : 0
  ctx.strokeStyle = limb
  ctx.lineWidth = 2.5
  if (type === 2) {
    strokes(ctx, both([[4, 8, 7 + step, 12, 5 + step, 15]]))
    outline(ctx, [0, -13, 12, 0, 0, 12, -12, 0])
    glowFill(ctx, skin, COLORS[row], 4.5)
    if (look === 'armoured') stroke(ctx, '#fff', 2)
    disc(ctx, 0, -7.5, 1.8, 'rgba(255,255,255,0.45)')
  } else if (type === 1) {
    strokes(
      ctx,
      both([
        [6, -6, 8 + step, -12],
        [8, 6, 11 - step, 13],
      ]),
    )
    ctx.fillStyle = limb
    for (const side of [-1, 1]) disc(ctx, side * (8 + step), -12.5, 2)
    boxPath(ctx, -14, -7.5, 28, 15, 6)
    glowFill(ctx, skin, COLORS[row], 4.5)
    fillBox(ctx, -10, -6, 20, 2.5, 1.2, 'rgba(255,255,255,0.3)')
  } else {
    const legs = [-10, -5, 0, 5, 10].map((x, i) => [x, 4, x + (i % 2 === pose ? 2.5 : -2.5), 12])
    strokes(ctx, legs)
    ctx.beginPath()
    ctx.arc(0, 1, 13, Math.PI, 0)
    ctx.quadraticCurveTo(12, 7, 6.5, 5)
    ctx.quadraticCurveTo(0, 9, -6.5, 5)
    ctx.quadraticCurveTo(-12, 7, -13, 1)
    glowFill(ctx, skin, COLORS[row], 4.5)
    oval(ctx, -4, -8, 4, 1.8, 'rgba(255,255,255,0.35)', -0.5)
  }
  ctx.fillStyle = INK
  for (const side of [-1, 1]) disc(ctx, side * EYES[type].x, EYES[type].y, 3.3)
}

export function drawHull(ctx: Ctx, x: number, y: number, white: boolean) {
  stamp(ctx, `mothership ${white}`, 170, 90, own => paintMothership(own, white), x, y)
}

function paintMothership(ctx: Ctx, white: boolean) {
  ctx.beginPath()
  ctx.arc(0, -8, 25, Math.PI, 0)
  ctx.closePath()
  glowFill(ctx, upright(ctx, -33, -8, '#ffffff', '#d9b8ff'), '#ffb8ec', 4)
  oval(ctx, -9, -24, 7, 3, 'rgba(255,255,255,0.8)', -0.6)
  ctx.beginPath()
  ctx.ellipse(0, 0, 60, 16, 0, 0, TAU)
  glowFill(ctx, white ? '#fff' : upright(ctx, -16, 16, '#ffa3e6', '#8d1f74'), '#ff6bd6', 9)
  ctx.strokeStyle = 'rgba(255,255,255,0.45)'
  ctx.lineWidth = 1.5
  ctx.beginPath()
  ctx.ellipse(0, -2, 54, 11, 0, Math.PI * 1.08, Math.PI * 1.92)
  ctx.stroke()
  for (const side of [-1, 1]) {
    oval(ctx, side * 15, -3, 8, 5, INK, side * 0.35)
  }
}

export function drawSaucerBody(ctx: Ctx, x: number, y: number) {
  stamp(ctx, 'saucer', 84, 50, paintSaucer, x, y)
}

function paintSaucer(ctx: Ctx) {
  ctx.beginPath()
  ctx.arc(0, -4, 11, Math.PI, 0)
  ctx.closePath()
  glowFill(ctx, upright(ctx, -15, -4, '#ffffff', '#ffc2cb'), '#ff9aa8', 3)
  ctx.beginPath()
  ctx.ellipse(0, 0, 26, 8, 0, 0, TAU)
  glowFill(ctx, upright(ctx, -8, 8, '#ff8f9f', '#b3172f'), '#ff4757', 7)
  oval(ctx, -6, -4, 12, 1.6, 'rgba(255,255,255,0.4)')
}

/** The player's ship around the origin: the caller has turned the surface. */
export function drawShipBody(ctx: Ctx, pods: boolean) {
  stamp(ctx, `ship ${pods}`, 80, 60, own => paintShip(own, pods))
}

function paintShip(ctx: Ctx, pods: boolean) {
  if (pods) {
    for (const side of [-1, 1]) {
      boxPath(ctx, side * 21 - 3.5, -7, 7, 15, 3.5)
      glowFill(ctx, upright(ctx, -7, 8, '#ffc4ef', '#c22e97'), '#ff6bd6', 4)
    }
  }
  outline(ctx, [0, -17, 5, -6, 22, 11, 9, 8, 0, 12, -9, 8, -22, 11, -5, -6])
  glowFill(ctx, upright(ctx, -17, 12, '#b8fffb', '#0a8f9c'), '#00d2d3', 6)
  polygon(ctx, 'rgba(255,255,255,0.35)', 0, -14, 3, -5, 0, 8, -3, -5)
  oval(ctx, 0, -2, 2.6, 4.5, '#0b2b45')
}
