/** What never moves: the cabinet, the painted playfield and the rails on it. Each is painted once. */
import {
  boxPath,
  type Ctx,
  disc,
  line,
  painted,
  polygon,
  setShadow,
  stroke,
  upright,
  wash,
} from '../../../kit/basics/draw'
import { hash } from '../../../kit/basics/random'
import { glow } from '../../../kit/paint/light'
import { ARCH, H, MIDDLE, makeBumpers, makeWalls, W } from '../table'

export const PINK = '#ff5ad1'
export const CYAN = '#4de8ff'
export const GOLD = '#ffd34d'
export const GREEN = '#5dff8a'
const VIOLET = '#9a6bff'
export const BUMPER_COLORS = [CYAN, PINK, VIOLET, GOLD]

/** The mirror ball in the middle of the table, whose light the rays are. */
const MIRROR = { x: MIDDLE, y: 416, r: 41 }
const BULBS = 25
const RAYS = 12

/** Begins a new path along the edge of the playfield. */
function fieldPath(ctx: Ctx) {
  ctx.beginPath()
  ctx.moveTo(20, 790)
  ctx.arc(ARCH.x, ARCH.y, ARCH.r, Math.PI, 2 * Math.PI)
  ctx.lineTo(470, 790)
  ctx.closePath()
}

/** Under the light rays. */
export const ground = painted(W, H, ctx => {
  ctx.lineCap = 'round'
  wash(ctx, '#3a1650', '#140822')
  boxPath(ctx, 3, 3, W - 6, H - 6, 14)
  stroke(ctx, 'rgba(255,255,255,0.14)', 2)
  fieldPath(ctx)
  ctx.fillStyle = upright(ctx, 20, 790, '#241050', '#0a0a26')
  ctx.fill()
  ctx.save()
  ctx.clip()
  for (let i = 0; i < 40; i++) {
    ctx.fillStyle = `rgba(255,255,255,${0.15 + 0.4 * hash(i + 0.5)})`
    disc(ctx, 24 + 390 * hash(i), 30 + 660 * hash(i + 90), 0.7 + 1.1 * hash(i + 40))
  }
  paintBands(ctx)
  for (const [i, { x, y, r }] of makeBumpers().entries()) {
    ctx.globalAlpha = 0.3
    glow(ctx, x, y, 5 * r, BUMPER_COLORS[i])
  }
  ctx.restore()
})

/** Dance-floor stripes that sweep from the flippers up and around the bumpers. */
function paintBands(ctx: Ctx) {
  for (const side of [-1, 1]) {
    for (const [i, color] of [PINK, VIOLET, CYAN].entries()) {
      const away = (reach: number) => MIDDLE + side * (reach + 12 * i)
      ctx.strokeStyle = color
      ctx.globalAlpha = 0.3
      ctx.lineWidth = 6
      ctx.beginPath()
      ctx.moveTo(away(22), 690)
      ctx.bezierCurveTo(away(30), 560, away(128), 500, away(128), 390)
      ctx.bezierCurveTo(away(128), 300, away(92), 250, away(96), 130)
      ctx.stroke()
    }
  }
  ctx.globalAlpha = 1
}

/** Over the light rays, under everything that is lit or moves. */
export const rails = painted(W, H, ctx => {
  ctx.lineCap = ctx.lineJoin = 'round'
  paintMirror(ctx)
  paintLane(ctx)
  paintAprons(ctx)
  paintSlings(ctx)
  // All that never change, but for the floor of the shooter lane: the plunger is drawn there.
  const fixed = makeWalls().filter(({ kind, ay, by }) => !kind && !(ay === 760 && by === 760))
  const strokeAll = (width: number, color: string, blur = 0) => {
    ctx.lineWidth = width
    ctx.strokeStyle = color
    setShadow(ctx, VIOLET, blur)
    ctx.beginPath()
    for (const { ax, ay, bx, by } of fixed) {
      ctx.moveTo(ax, ay)
      ctx.lineTo(bx, by)
    }
    ctx.stroke()
  }
  strokeAll(5, '#6a3fd0', 12)
  strokeAll(4, '#b79bff')
  strokeAll(1.4, '#ffffff')
})

function paintMirror(ctx: Ctx) {
  const { x, y, r } = MIRROR
  const rows = 8
  ctx.save()
  disc(ctx, x, y, r, '#17123a')
  ctx.beginPath()
  ctx.arc(x, y, r, 0, 2 * Math.PI)
  ctx.clip()
  for (let row = 0; row < rows; row++) {
    // Tiles of one size on a ball: flatter towards the poles, narrower towards the sides.
    const high = (k: number) => y - r * Math.cos((Math.PI * k) / rows)
    const girth = r * Math.sin((Math.PI * (row + 0.5)) / rows)
    for (let i = 0; i < 9; i++) {
      const at = (k: number) => x - girth * Math.cos((Math.PI * k) / 9)
      const shine = hash(31 * row + i)
      ctx.fillStyle = shine > 0.85 ? '#ffffff' : [PINK, VIOLET, CYAN, '#5a6bd0'][Math.floor(40 * shine) % 4]
      ctx.globalAlpha = 0.35 + 0.6 * hash(17 * row + i)
      ctx.fillRect(at(i) + 0.5, high(row) + 0.5, at(i + 1) - at(i) - 1, high(row + 1) - high(row) - 1)
    }
  }
  ctx.restore()
}

/** Arrows up the shooter lane. */
function paintLane(ctx: Ctx) {
  ctx.fillStyle = 'rgba(0,0,0,0.3)'
  ctx.fillRect(420, 300, 50, 490)
  for (let i = 0; i < 6; i++) {
    const y = 380 + 44 * i
    ctx.globalAlpha = 0.5 - 0.07 * i
    line(ctx, PINK, 4, 434, y + 12, 445, y, 456, y + 12)
  }
  ctx.globalAlpha = 1
}

/** The metal plates under the guides, on both sides of the drain. */
function paintAprons(ctx: Ctx) {
  for (const side of [-1, 1]) {
    const at = (reach: number) => MIDDLE + side * reach
    polygon(ctx, upright(ctx, 600, 790, '#4a2a86', '#1b0f3c'), at(200), 600, at(85), 700, at(66), 790, at(200), 790)
    line(ctx, 'rgba(255,255,255,0.25)', 2, at(83), 712, at(66), 789)
    for (const [i, color] of [PINK, GOLD, CYAN].entries()) {
      ctx.globalAlpha = 0.55
      line(ctx, color, 3, at(190), 640 + 16 * i, at(102 + 4 * i), 716 + 13 * i)
    }
    ctx.globalAlpha = 1
  }
}

function paintSlings(ctx: Ctx) {
  for (const side of [-1, 1]) {
    const at = (reach: number) => MIDDLE + side * reach
    polygon(ctx, upright(ctx, 520, 645, PINK, '#5a1a80'), at(160), 520, at(160), 600, at(105), 645)
    disc(ctx, at(149), 588, 5, 'rgba(255,255,255,0.85)')
    disc(ctx, at(152), 566, 3, 'rgba(255,255,255,0.4)')
    disc(ctx, at(134), 606, 3)
  }
}

/** Faint rays that turn slowly around the mirror ball. */
export function drawRays(ctx: Ctx, t: number) {
  ctx.save()
  fieldPath(ctx)
  ctx.clip()
  ctx.fillStyle = 'rgba(190,150,255,0.06)'
  ctx.beginPath()
  for (let i = 0; i < RAYS; i++) {
    const angle = 0.12 * t + (2 * Math.PI * i) / RAYS
    ctx.moveTo(MIRROR.x, MIRROR.y)
    for (const edge of [angle, angle + 0.2]) {
      ctx.lineTo(MIRROR.x + 600 * Math.cos(edge), MIRROR.y + 600 * Math.sin(edge))
    }
  }
  ctx.fill()
  ctx.restore()
}

/** Bulbs on the cabinet around the arch; every third is lit, and the light runs. */
export function drawBulbs(ctx: Ctx, t: number) {
  const lit = Math.floor(5 * t) % 3
  for (let i = 0; i < BULBS; i++) {
    const angle = Math.PI * (1 + i / (BULBS - 1))
    ctx.fillStyle = i % 3 === lit ? GOLD : '#7a4a5e'
    disc(ctx, ARCH.x + 234 * Math.cos(angle), ARCH.y + 234 * Math.sin(angle), i % 3 === lit ? 3.6 : 2.8)
  }
}
