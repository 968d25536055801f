import { type Ctx, disc, fillBox, mix, oval, ring, stops, upright } from '../../../kit/basics/draw'
import type { Point } from '../../../kit/basics/geometry'
import { clamp, TAU } from '../../../kit/basics/number'
import { drawDots, type Trail } from '../../../kit/paint/light'
import { stamp } from '../../../kit/paint/stamp'
import { type Ball, BR, GROUND, NET_TOP, NET_W, NET_X } from '../rules'

/** A dome that stands at (x, y) and looks at a point; `s` is its size. */
export function drawBlob(ctx: Ctx, x: number, y: number, col: string, look: Point, s = 1, squash = 0) {
  ctx.save()
  ctx.translate(x, y)
  ctx.scale(s * (1 + squash), s * (1 - squash))
  stamp(ctx, `blob ${col}`, 100, 150, own => {
    own.fillStyle = stops(own.createRadialGradient(-8, -57, 1, 0, -26, 46), {
      0: '#ffffff',
      0.28: col,
      1: mix(col, '#000000', 0.5),
    })
    own.beginPath()
    own.moveTo(-34, 0)
    own.bezierCurveTo(-42, -22, -40, -64, 0, -64)
    own.bezierCurveTo(40, -64, 42, -22, 34, 0)
    own.quadraticCurveTo(0, 6, -34, 0)
    own.fill()
    own.strokeStyle = 'rgba(20,20,50,0.55)'
    own.lineWidth = 2
    own.beginPath()
    own.arc(0, -24, 9, 0.35, Math.PI - 0.35)
    own.stroke()
  })
  for (const side of [-1, 1]) {
    const eye = { x: 13 * side, y: -40 }
    const angle = Math.atan2(look.y - y - eye.y * s, look.x - x - eye.x * s)
    disc(ctx, eye.x, eye.y + 0.8, 10, 'rgba(15,25,50,0.35)')
    disc(ctx, eye.x, eye.y, 9, '#fff')
    disc(ctx, eye.x + 4 * Math.cos(angle), eye.y + 4 * Math.sin(angle), 4.5, '#1a2238')
    disc(ctx, eye.x + 4 * Math.cos(angle) - 1.5, eye.y + 4 * Math.sin(angle) - 1.5, 1.4, '#fff')
  }
  ctx.restore()
}

/** The higher a body, the smaller and fainter its shadow. */
export function drawShadow(ctx: Ctx, x: number, height: number, r: number) {
  const k = clamp(1 - height / 500, 0.25, 1)
  oval(ctx, x, GROUND + 2, r * k, 0.22 * r * k, `rgba(90,55,15,${0.38 * k})`)
}

export function drawBall(ctx: Ctx, { x, y, rot }: Ball, trail: Trail) {
  drawDots(ctx, trail, BR, '#ffffff')
  ctx.save()
  ctx.translate(x, y)
  ctx.rotate(rot)
  stamp(ctx, 'ball', 34, 34, own => {
    disc(own, 0, 0, BR, '#ffffff')
    own.save()
    own.clip()
    own.strokeStyle = '#2f7fd6'
    own.lineWidth = 2.2
    for (let i = 0; i < 3; i++) {
      own.beginPath()
      own.arc(11, -9, 15, 1.35, 3.5)
      own.stroke()
      own.rotate(TAU / 3)
    }
    own.restore()
    ring(own, { x: 0, y: 0 }, BR - 0.6, 'rgba(30,60,110,0.55)', 1.2)
  })
  // The light stays above while the ball turns.
  ctx.rotate(-rot)
  ctx.fillStyle = 'rgba(20,50,110,0.16)'
  ctx.beginPath()
  ctx.arc(0, 0, BR, 0.1, Math.PI - 0.1)
  ctx.quadraticCurveTo(0, 9, BR, 1.5)
  ctx.fill()
  ctx.restore()
}

export function drawNet(ctx: Ctx) {
  stamp(
    ctx,
    'net',
    40,
    200,
    own => {
      // The figure's middle lies 70 pixels below the net's top.
      own.translate(0, -70)
      const tall = GROUND - NET_TOP
      oval(own, 3, tall + 2, 17, 4, 'rgba(90,55,15,0.25)')
      own.fillStyle = stops(own.createLinearGradient(-NET_W / 2, 0, NET_W / 2, 0), {
        0: '#c98d4e',
        0.4: '#e9b877',
        1: '#8a5526',
      })
      fillBox(own, -NET_W / 2, -8, NET_W, tall + 8, 4)
      own.strokeStyle = 'rgba(255,255,255,0.75)'
      own.lineWidth = 1.5
      own.beginPath()
      for (let y = 6; y < 70; y += 8) {
        own.moveTo(-NET_W / 2, y)
        own.lineTo(NET_W / 2, y + 4)
        own.moveTo(NET_W / 2, y)
        own.lineTo(-NET_W / 2, y + 4)
      }
      own.stroke()
      fillBox(own, -NET_W / 2 - 3, -2, NET_W + 6, 10, 3, upright(own, -2, 8, '#ffffff', '#d7e3ee'))
    },
    NET_X,
    NET_TOP + 70,
  )
}
