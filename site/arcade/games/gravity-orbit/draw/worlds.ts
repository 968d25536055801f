/** Planets, asteroids and stardust. Each painter draws around the origin. */
import { type Ctx, disc, makeCanvas, once, oval, type Picture, pastePart, ring, stops } from '../../../kit/basics/draw'
import { TAU } from '../../../kit/basics/number'
import { hash } from '../../../kit/basics/random'
import { glow } from '../../../kit/paint/light'
import { stamp } from '../../../kit/paint/stamp'
import { CAPTURE, type Planet, type Rock } from '../system'

/** Light, middle and dark. */
type Palette = readonly [string, string, string]

/**
 * `pal` of a planet is an index into this list. The burst at a capture takes the first two
 * colours, so their order matters there too.
 */
export const PAL: readonly Palette[] = [
  ['#ffb38a', '#e0603a', '#6e2412'],
  ['#8ad8ff', '#3a8fe0', '#123c6e'],
  ['#b9ff9a', '#4cbf5a', '#1a5e22'],
  ['#f0a8ff', '#a04ce0', '#4a1a6e'],
  ['#ffe08a', '#d8a53a', '#6e4a12'],
  ['#9affe8', '#2fb8a0', '#0e544a'],
]
const GOLD: Palette = ['#fff3c0', '#f0c040', '#7a5210']
/** Planets are painted at this radius. */
const R = 40
/** Pixels after which a surface comes round again. */
const ROUND = 160

/** Bands of cloud, or spots; grey, so that they fit every palette. */
function paintSurface(bands: boolean): Picture {
  // The pattern is painted twice side by side. A window 80 wide that starts anywhere from 0 to 160
  // then ends at 240 at most, within the 320 of the canvas, and never meets a seam.
  return makeCanvas(2 * ROUND, 2 * R, ctx => {
    for (const shift of [0, ROUND]) {
      for (let i = 0; i < (bands ? 7 : 16); i++) {
        ctx.fillStyle = i % 2 ? 'rgba(255,255,255,0.2)' : 'rgba(0,0,20,0.2)'
        if (bands) {
          const y = 4 + 11 * i
          ctx.beginPath()
          // The upper edge makes two whole waves across `ROUND` and the lower one three, so each
          // band ends at the height where it began and joins its copy.
          for (let x = 0; x <= ROUND; x += 5) ctx.lineTo(shift + x, y + 2 * Math.sin((x * Math.PI * 4) / ROUND + i))
          for (let x = ROUND; x >= 0; x -= 5) {
            ctx.lineTo(shift + x, y + 5 + 4 * hash(i) + 2 * Math.sin((x * Math.PI * 6) / ROUND + 2 * i))
          }
          ctx.fill()
        } else {
          // The numbers depend on `i` and not on `shift`, so both halves get the same spots.
          const r = 4 + 9 * hash(i + 5)
          oval(ctx, shift + 14 + (ROUND - 28) * hash(i + 60), 8 + 64 * hash(i + 30), 1.3 * r, r)
        }
      }
    }
  })
}

/**
 * Painted when the first planet is drawn, not when the module loads, and then shared by all
 * planets.
 */
const surfaces = once(() => ({ bands: paintSurface(true), spots: paintSurface(false) }))

function ball(ctx: Ctx, [light, middle, dark]: Palette) {
  disc(ctx, 0, 0, R, stops(ctx.createRadialGradient(-14, -16, 4, -4, -5, 1.25 * R), { 0: light, 0.6: middle, 1: dark }))
}

/** The side away from the light, and a rim of air. */
function night(ctx: Ctx) {
  // The clear middle lies to the upper left, on the same side as the light of `ball`, and the dark
  // grows away from it.
  ctx.fillStyle = stops(ctx.createRadialGradient(-14, -16, 16, -10, -12, 1.45 * R), {
    0: 'rgba(4,2,20,0)',
    0.55: 'rgba(4,2,20,0.12)',
    1: 'rgba(4,2,20,0.82)',
  })
  disc(ctx, 0, 0, R + 0.5)
  ctx.strokeStyle = 'rgba(255,255,255,0.5)'
  ctx.lineWidth = 1.6
  ctx.beginPath()
  // Canvas angles run clockwise from the right, so this arc goes from the left edge to just past
  // the top: the lit side.
  ctx.arc(0, 0, R - 1, Math.PI * 0.95, Math.PI * 1.6)
  ctx.stroke()
}

export function drawPlanet(ctx: Ctx, planet: Planet, t: number) {
  const { r, goal, pal, spin, bands, ph } = planet
  const colors = goal ? GOLD : PAL[pal]
  ctx.globalAlpha = goal ? 0.75 : 0.4
  ctx.setLineDash([7, 9])
  ctx.lineDashOffset = -10 * t
  // Drawn before the scaling, in world pixels: the ring shows the very distance at which `fly`
  // catches a ship.
  ring(ctx, { x: 0, y: 0 }, r + CAPTURE, colors[0], goal ? 2.5 : 1.8)
  ctx.setLineDash([])
  ctx.globalAlpha = 1
  glow(ctx, 0, 0, (goal ? 2.4 + 0.15 * Math.sin(3 * t) : 1.9) * r, colors[1])

  ctx.save()
  // Everything from here on is painted for radius 40; a planet of radius 60 comes out 1.5 times as
  // large.
  ctx.scale(r / R, r / R)
  if (goal) halfRing(ctx, Math.PI, TAU)
  // The middle colour is the only part of the name that tells palettes apart, so no two palettes
  // may share it.
  stamp(ctx, `planet ${colors[1]}`, 2 * R + 4, 2 * R + 4, own => ball(own, colors))
  // A clip can only be taken back by restoring, hence the inner save: the shadow and the near half
  // of the ring must not be cut or tilted with the surface.
  ctx.save()
  ctx.beginPath()
  ctx.arc(0, 0, R, 0, TAU)
  ctx.clip()
  ctx.rotate(0.5 * Math.sin(7 * ph))
  // With a `spin` of 10 after 20 seconds, 200 leaves 40, so the window starts at 120. The start
  // moves left as time passes, which carries the surface to the right. A spin of zero or more
  // keeps it above 0 and at most 160.
  const from = ROUND - ((spin * t) % ROUND)
  pastePart(ctx, surfaces()[bands ? 'bands' : 'spots'], from, 0, 2 * R, 2 * R, -R, -R, 2 * R, 2 * R)
  ctx.restore()
  // Comes after the surface and outside its rotation, so the shadow stays put while the planet
  // turns.
  stamp(ctx, 'night side', 2 * R + 4, 2 * R + 4, night)
  if (goal) halfRing(ctx, 0, Math.PI)
  ctx.restore()
}

/** Half of the golden world's ring: the far one before, the near one after the planet. */
function halfRing(ctx: Ctx, from: number, to: number) {
  ctx.save()
  ctx.rotate(-0.32)
  for (const [reach, width, color] of [
    [67, 7, '#c98d1e'],
    [65, 3, '#ffe9a0'],
    [57, 2.5, '#f0c040'],
  ] as const) {
    ctx.strokeStyle = color
    ctx.lineWidth = width
    ctx.beginPath()
    ctx.ellipse(0, 0, reach, 0.27 * reach, 0, from, to)
    ctx.stroke()
  }
  ctx.restore()
}

export function drawRock(ctx: Ctx, { size, rot, shape }: Rock) {
  // `shape` holds a factor of the radius for each corner, the corners being spread evenly round
  // the circle; `dx` and `dy` move the whole outline.
  const outline = (r: number, dx = 0, dy = 0) => {
    ctx.beginPath()
    shape.forEach((out, i) => {
      const angle = rot + (i * TAU) / shape.length
      ctx.lineTo(dx + r * out * Math.cos(angle), dy + r * out * Math.sin(angle))
    })
    ctx.closePath()
    ctx.fill()
  }
  glow(ctx, 0, 0, 2 * size, '#ff6a4a')
  ctx.fillStyle = '#5a3f48'
  outline(size)
  // The light comes from the upper left, however the rock turns.
  ctx.fillStyle = '#b39a9c'
  outline(0.84 * size, -0.1 * size, -0.12 * size)
  ctx.fillStyle = '#856a70'
  // Angle, distance and radius of each crater, the last two as shares of `size`. Adding `rot`
  // makes them turn with the outline.
  for (const [angle, out, r] of [
    [0.5, 0.42, 0.3],
    [2.2, 0.5, 0.13],
    [3.1, 0.2, 0.1],
  ]) {
    disc(ctx, out * size * Math.cos(rot + angle), out * size * Math.sin(rot + angle), r * size)
  }
}

/** An eight-pointed sparkle. */
export function drawDust(ctx: Ctx, t: number) {
  const pulse = 1 + 0.22 * Math.sin(5 * t)
  glow(ctx, 0, 0, 20 * pulse, '#ffe27a')
  ctx.save()
  // The pulse scales the finished stamp, so one picture serves every size.
  ctx.scale(pulse, pulse)
  stamp(ctx, 'dust', 28, 28, own => {
    own.fillStyle = '#fff6cc'
    own.beginPath()
    for (let i = 0; i < 16; i++) {
      // Odd corners are the notches at 2.4. Of the even ones, each multiple of four is a long ray
      // of 11, straight up, down or sideways, and the others are diagonals of 6.
      const reach = i % 2 ? 2.4 : i % 4 ? 6 : 11
      own.lineTo(reach * Math.sin((i * Math.PI) / 8), -reach * Math.cos((i * Math.PI) / 8))
    }
    own.fill()
  })
  ctx.restore()
}
