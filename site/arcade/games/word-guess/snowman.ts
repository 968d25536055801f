import { type Ctx, disc, line, oval, polygon, stops, stroke } from '../../kit/basics/draw'

const WOOD = '#6d4526'
const COAL = '#26303a'

/**
 * The snowman on the ground line `ground`, under a sun that grows as he melts. He frowns from the third melt on and loses
 * his arms at the fourth, his nose at the fifth, and all the rest at the last.
 */
export function drawSnowman(ctx: Ctx, cx: number, ground: number, melt: number, max: number) {
  const m = Math.min(1, melt / max)
  const r1 = 56 * (1 - 0.65 * m)
  const r2 = 40 * (1 - 0.75 * m)
  const r3 = 28 * (1 - 0.8 * m)
  const y1 = ground - 0.9 * r1
  const y2 = y1 - 0.8 * r1 - 0.75 * r2
  const y3 = y2 - 0.8 * r2 - 0.8 * r3
  const alive = melt < max

  drawSun(ctx, m)
  oval(ctx, cx, ground + 4, 50 + 110 * m, 8 + 10 * m, 'rgba(100,181,246,0.45)')
  ball(ctx, cx, y1, r1, 1 + 0.5 * m)
  ball(ctx, cx, y2, r2, 1 + 0.3 * m)
  ball(ctx, cx, y3, r3, 1 + 0.2 * m)

  ctx.lineCap = 'round'
  if (melt < 4) {
    const hand = y2 - 25 + 12 * melt
    for (const side of [-1, 1]) stick(ctx, cx + side * 0.9 * r2, y2, cx + side * (r2 + 40), hand)
  } else {
    stick(ctx, cx - 75, ground - 2, cx - 120, ground + 2)
    stick(ctx, cx + 80, ground - 1, cx + 125, ground + 3)
  }
  if (alive) {
    ctx.fillStyle = COAL
    for (const side of [-1, 1]) disc(ctx, cx + side * 0.35 * r3, y3 - 0.2 * r3, 3)
    for (const row of [-1, 0, 1]) disc(ctx, cx, y2 + row * 0.4 * r2, 3)
    ctx.strokeStyle = COAL
    ctx.lineWidth = 2
    ctx.beginPath()
    if (melt < 3) ctx.arc(cx, y3 + 0.2 * r3, 0.4 * r3, 0.15 * Math.PI, 0.85 * Math.PI)
    else ctx.arc(cx, y3 + 0.55 * r3, 0.35 * r3, 1.15 * Math.PI, 1.85 * Math.PI)
    ctx.stroke()
  }

  const nose =
    melt < 5 ? [cx, y3 - 2, cx + 26, y3 + 2, cx, y3 + 5] : [cx + 30, ground, cx + 56, ground + 4, cx + 30, ground + 6]
  polygon(ctx, '#ff8c2e', ...nose)

  if (alive) hat(ctx, cx, y3 - 0.8 * r3, 0.08 * melt, true)
  else hat(ctx, cx - 30, ground - 6, -0.4, false)
}

function drawSun(ctx: Ctx, m: number) {
  const r = 2 * (26 + 26 * m)
  ctx.fillStyle = stops(ctx.createRadialGradient(700, 70, 0, 700, 70, r), {
    0: '#fff176',
    0.45: 'rgba(255,167,38,0.75)',
    1: 'rgba(255,138,40,0)',
  })
  disc(ctx, 700, 70, r)
}

/** Sags to `wide` times its width. */
function ball(ctx: Ctx, x: number, y: number, r: number, wide: number) {
  ctx.fillStyle = stops(ctx.createRadialGradient(x - 0.3 * r, y - 0.4 * r, 0.2 * r, x, y, 1.2 * r * wide), {
    0: '#ffffff',
    0.5: '#f7fbff',
    1: '#c9deef',
  })
  oval(ctx, x, y, r * wide, r)
  stroke(ctx, '#b5d0e8', 2)
}

/** An arm that ends in two twigs. */
function stick(ctx: Ctx, x: number, y: number, toX: number, toY: number) {
  const angle = Math.atan2(toY - y, toX - x)
  line(ctx, WOOD, 4, x, y, toX, toY)
  ctx.lineWidth = 2.5
  ctx.beginPath()
  for (const spread of [-0.7, 0.7]) {
    ctx.moveTo(toX - 9 * Math.cos(angle), toY - 9 * Math.sin(angle))
    ctx.lineTo(
      toX - 9 * Math.cos(angle) + 11 * Math.cos(angle + spread),
      toY - 9 * Math.sin(angle) + 11 * Math.sin(angle + spread),
    )
  }
  ctx.stroke()
}

function hat(ctx: Ctx, x: number, y: number, turn: number, band: boolean) {
  ctx.save()
  ctx.translate(x, y)
  ctx.rotate(turn)
  ctx.fillStyle = '#14161c'
  ctx.fillRect(-26, -4, 52, 7)
  ctx.fillRect(-17, -36, 34, 34)
  ctx.fillStyle = '#c62828'
  if (band) ctx.fillRect(-17, -10, 34, 6)
  ctx.restore()
}
