/** Night, stands, pitch and goal. */
import { type Ctx, centreText, disc, line, oval, painted, paste, stops, upright } from '../../../kit/basics/draw'
import type { Point } from '../../../kit/basics/geometry'
import { TAU } from '../../../kit/basics/number'
import { hash } from '../../../kit/basics/random'
import { glow } from '../../../kit/paint/light'
import { GX0, GX1, GY0, GY1, SPOT } from '../rules'

const W = 800
const H = 600
/** Where the stands end and the grass begins. */
const EDGE = 128
const FANS = 160
const MESH = 14

/**
 * The still part of the picture; `drawStadium` pastes it first and adds the moving fans on top.
 */
const ground = painted(W, H, ctx => {
  ctx.fillStyle = upright(ctx, 0, EDGE, '#070b24', '#1d2450')
  ctx.fillRect(0, 0, W, EDGE)
  // A full stand between the fans who move.
  for (let i = 0; i < 1300; i++) {
    // Later fans sit lower, so the front rows overlap those behind.
    const y = 16 + 88 * (i / 1300)
    ctx.globalAlpha = 0.22 + 0.35 * hash(i + 7)
    ctx.fillStyle = ['#b2485a', '#b39a4c', '#5f8fc0', '#a9aec6', '#7a5a48', '#4a5a8c'][Math.floor(6 * hash(i + 3))]
    disc(ctx, W * hash(i + 31), y, 3.9)
  }
  ctx.globalAlpha = 1
  for (const x of [60, 740]) {
    glow(ctx, x, 14, 110, '#dfeaff')
    ctx.fillStyle = '#fff'
    for (let i = 0; i < 8; i++) disc(ctx, x - 21 + 14 * (i % 4), 8 + 12 * (i >> 2), 4.5)
  }
  ctx.fillStyle = '#0c1230'
  ctx.fillRect(0, 102, W, EDGE - 102)
  centreText(ctx, '800 15px system-ui, sans-serif')
  ;['#17408b', '#8a2340', '#1c6b4a', '#7a5a12', '#4f2c86'].forEach((color, i) => {
    ctx.fillStyle = color
    ctx.fillRect(160 * i + 1, 104, 158, EDGE - 106)
  })
  // The others stand behind the goal.
  ctx.fillStyle = 'rgba(255,255,255,0.85)'
  ctx.fillText('PENALTY CUP', 80, 116)
  ctx.fillText('GOAL KICK', 720, 116)

  // Mown stripes widen towards the player.
  for (let i = 0, y = EDGE, deep = 22; y < H; i++, y += deep, deep *= 1.22) {
    ctx.fillStyle = i % 2 ? '#2f9a4b' : '#268541'
    // One extra pixel lets neighbouring stripes overlap, since depths of 22, 26.84, 32.74 and so
    // on leave fractional edges that could show a seam.
    ctx.fillRect(0, y, W, deep + 1)
  }
  ctx.fillStyle = stops(ctx.createRadialGradient(400, 330, 60, 400, 330, 520), {
    0: 'rgba(220,255,170,0.2)',
    0.5: 'rgba(0,30,20,0)',
    1: 'rgba(0,16,24,0.5)',
  })
  ctx.fillRect(0, EDGE, W, H - EDGE)

  ctx.strokeStyle = 'rgba(255,255,255,0.9)'
  ctx.lineWidth = 4
  ctx.lineJoin = 'round'
  ctx.beginPath()
  ctx.moveTo(0, 302)
  ctx.lineTo(W, 302)
  ctx.moveTo(110, 302)
  ctx.lineTo(60, 430)
  ctx.lineTo(740, 430)
  ctx.lineTo(690, 302)
  ctx.stroke()
  oval(ctx, SPOT.x, SPOT.y + 14, 9, 4, '#fff')
  // The goal's inside is darker than the field around it.
  ctx.fillStyle = 'rgba(2,24,22,0.42)'
  ctx.fillRect(GX0, GY0, GX1 - GX0, GY1 - GY0)
})

/** `joy` makes the crowd bounce, `tension` makes it sway. */
export function drawStadium(ctx: Ctx, t: number, team: string, joy: number, tension: boolean) {
  paste(ctx, ground(), 0, 0)
  const sway = tension ? 4 : 1.5
  const colors = ['#ff5b5b', '#ffd34d', '#8fd3ff', '#ffffff', team]
  colors.forEach((color, k) => {
    ctx.fillStyle = color
    ctx.beginPath()
    // Stepping by the number of colours gives each its own 32 fans, filled as one path.
    for (let i = k; i < FANS; i += colors.length) {
      // The products scatter the fans without chance, so their places hold from frame to frame:
      // fan 16 stands around x 48, y 52.
      const x = ((53 * i) % W) + sway * Math.sin((tension ? 5 : 1.6) * t + i)
      const y = 20 + ((37 * i) % 70) - 11 * joy * Math.abs(Math.sin(8 * t + 1.7 * i))
      // Without this move the path would join one circle to the next with a line.
      ctx.moveTo(x + 4.2, y)
      ctx.arc(x, y, 4.2, 0, TAU)
    }
    ctx.fill()
  })
}

/** Where a ball has hit the net, and how far it bulges: 1 at first, then swinging out to 0. */
export type Bulge = Point & { k: number }

export function drawGoal(ctx: Ctx, bulge: Bulge, ring: number) {
  // Starts at 26 and changes sign as `k` falls, so the net springs back: about -17 when `k` is
  // 0.65.
  const swing = 26 * bulge.k * Math.cos(9 * (1 - bulge.k))
  /** The knot of the mesh, pulled towards the ball. */
  const knot = (x: number, y: number) => {
    // Spreads the net towards the bottom: 0 below the middle and at the bar, 2 outwards at 100
    // right and 84 down.
    const splay = ((x - 400) * (y - GY0)) / 4200
    const dx = bulge.x - x
    const dy = bulge.y - y
    // The pull fades with distance, to 37% at 60.
    const pull = swing * Math.exp(-(dx * dx + dy * dy) / 3600)
    // At the very point of impact the distance is 0; the 1 avoids 0 / 0.
    const away = Math.hypot(dx, dy) || 1
    ctx.lineTo(x + splay + (pull * dx) / away, y + (pull * dy) / away + 0.4 * pull)
  }
  // A net at rest has straight strands, as the splay is linear along each, so one segment from end
  // to end replaces the knots between.
  const still = Math.abs(swing) < 0.3
  ctx.strokeStyle = 'rgba(235,245,255,0.42)'
  ctx.lineWidth = 1.2
  ctx.beginPath()
  for (let x = GX0; x <= GX1; x += MESH) {
    ctx.moveTo(x, GY0)
    for (let y = still ? GY1 : GY0; y <= GY1; y += MESH) knot(x, y)
  }
  for (let y = GY0 + MESH; y <= GY1; y += MESH) {
    ctx.moveTo(GX0, y)
    for (let x = GX0; x <= GX1; x += still ? GX1 - GX0 : MESH) knot(x, y)
  }
  ctx.stroke()

  // 0 once `ring` has run out. It moves the bar and the tops of the posts, while their feet stay
  // put.
  const tremble = 3 * ring * Math.sin(70 * ring)
  ctx.lineJoin = 'round'
  ctx.lineCap = 'round'
  // The grey stroke goes first, wider and shifted by 1.5, and shows as shading along the white
  // one.
  for (const [color, width, shift] of [
    ['#8fa0b8', 11, 1.5],
    ['#ffffff', 8, 0],
  ] as const) {
    const [left, right, top] = [GX0 + shift, GX1 + shift, GY0 + shift + tremble]
    line(ctx, color, width, left, GY1, left, top, right, top, right, GY1)
  }
}
