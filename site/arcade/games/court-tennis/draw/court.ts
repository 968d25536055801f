import { type Ctx, painted, paste, upright, wash } from '../../../kit/basics/draw'
import { TAU } from '../../../kit/basics/number'
import { type Box, HALF_DOUBLES, HALF_WIDTH, LENGTH, NET, NETH, POST, SERVICE_LINE } from '../sim/court'
import { H, project, unproj, W } from './camera'

/** The green around the court; the heights of the boards at its edge and of the net posts, in metres. */
const GROUND: Box = { x0: -12, x1: 12, y0: -6, y1: LENGTH + 6 }
const BOARDS = 0.9
const POST_UP = 1.07
const CROWD = ['#ff8f70', '#ffd166', '#7fb7ff', '#f2f2f2', '#c59bff', '#7fe0b0'] as const
const ROWS = 15

/** Begins a path around ground that shows as a trapezium. */
function quad(ctx: Ctx, { x0, x1, y0, y1 }: Box) {
  ctx.beginPath()
  for (const [x, y] of [
    [x0, y0],
    [x1, y0],
    [x1, y1],
    [x0, y1],
  ]) {
    const at = project(x, y)
    ctx.lineTo(at.x, at.y)
  }
  ctx.closePath()
}

/** Adds a line on the ground to the path. */
function line(ctx: Ctx, x0: number, y0: number, x1: number, y1: number) {
  const from = project(x0, y0)
  const to = project(x1, y1)
  ctx.moveTo(from.x, from.y)
  ctx.lineTo(to.x, to.y)
}

const picture = painted(W, H, ctx => {
  wash(ctx, '#0b1130', '#1c2a4f')
  // The steps of the stands, and the rail in front of the upper tier.
  ctx.fillStyle = 'rgba(255,255,255,0.035)'
  for (let r = 0; r < ROWS; r++) ctx.fillRect(0, 23 + 14 * r, W, 5)
  ctx.fillStyle = '#080c20'
  ctx.fillRect(0, 74, W, 8)

  quad(ctx, GROUND)
  ctx.fillStyle = upright(ctx, 24, H, '#1c5140', '#2f8a5f')
  ctx.fill()
  quad(ctx, { x0: -HALF_DOUBLES, x1: HALF_DOUBLES, y0: 0, y1: LENGTH })
  ctx.fillStyle = upright(ctx, 70, 470, '#24549a', '#3579cf')
  ctx.fill()
  paintLight(ctx)
  paintBoards(ctx)

  ctx.strokeStyle = '#f6faff'
  ctx.lineWidth = 2
  ctx.beginPath()
  for (const y of [0, LENGTH]) line(ctx, -HALF_DOUBLES, y, HALF_DOUBLES, y)
  for (const x of [-HALF_DOUBLES, -HALF_WIDTH, HALF_WIDTH, HALF_DOUBLES]) line(ctx, x, 0, x, LENGTH)
  for (const y of [NET - SERVICE_LINE, NET + SERVICE_LINE]) line(ctx, -HALF_WIDTH, y, HALF_WIDTH, y)
  line(ctx, 0, NET - SERVICE_LINE, 0, NET + SERVICE_LINE)
  line(ctx, 0, 0, 0, 0.3)
  line(ctx, 0, LENGTH - 0.3, 0, LENGTH)
  ctx.stroke()
  // The shadow of the net.
  quad(ctx, { x0: -POST, x1: POST, y0: NET - 0.7, y1: NET })
  ctx.fillStyle = 'rgba(5,12,35,0.25)'
  ctx.fill()
})

function paintLight(ctx: Ctx) {
  const light = ctx.createRadialGradient(W / 2, 290, 40, W / 2, 290, 460)
  light.addColorStop(0, 'rgba(255,255,230,0.13)')
  light.addColorStop(0.55, 'rgba(255,255,230,0)')
  light.addColorStop(0.55, 'rgba(0,5,25,0)')
  light.addColorStop(1, 'rgba(0,5,25,0.35)')
  quad(ctx, GROUND)
  ctx.fillStyle = light
  ctx.fill()
}

function paintBoards(ctx: Ctx) {
  const { x1, y0, y1 } = GROUND
  for (const x of [-x1, x1]) {
    ctx.beginPath()
    for (const [y, h] of [
      [y0, 0],
      [y0, BOARDS],
      [y1, BOARDS],
      [y1, 0],
    ]) {
      const at = project(x, y, h)
      ctx.lineTo(at.x, at.y)
    }
    ctx.fillStyle = '#123a33'
    ctx.fill()
    ctx.strokeStyle = '#c6e03a'
    ctx.lineWidth = 1.5
    ctx.beginPath()
    const near = project(x, y0, BOARDS)
    const far = project(x, y1, BOARDS)
    ctx.moveTo(near.x, near.y)
    ctx.lineTo(far.x, far.y)
    ctx.stroke()
  }
}

/** The spectators' heads, by colour: x, y, and where in its up and down each begins. */
const crowd = CROWD.map((_, color) => {
  const heads: [number, number, number][] = []
  for (let r = 0; r < ROWS; r++) {
    for (let i = 0; i < 46; i++) {
      const x = 10 + 17.5 * i + 8 * (r % 2)
      const y = 18 + 14 * r
      const hidden = r > 0 && Math.abs(unproj(x, y).x) < GROUND.x1 + 1
      if ((7 * i + 3 * r) % 6 === color && !hidden && r !== 4) heads.push([x, y, i + r])
    }
  }
  return heads
})

/** `cheer`: pixels that the spectators jump. */
export function drawCourt(ctx: Ctx, t: number, cheer: number) {
  paste(ctx, picture(), 0, 0)
  ctx.globalAlpha = 0.55
  crowd.forEach((heads, color) => {
    ctx.fillStyle = CROWD[color]
    ctx.beginPath()
    for (const [x, y, beat] of heads) {
      const top = y + Math.sin(3 * t + beat) * cheer
      ctx.moveTo(x + 5, top)
      ctx.arc(x, top, 5, 0, TAU)
    }
    ctx.fill()
  })
  ctx.globalAlpha = 1
}

/** Lights the service box that the serve has to hit. */
export function drawBox(ctx: Ctx, box: Box, t: number) {
  quad(ctx, box)
  ctx.fillStyle = `rgba(198,224,58,${0.38 + 0.08 * Math.sin(4 * t)})`
  ctx.fill()
}

const FOOT = project(0, NET)
const NET_TOP = FOOT.y - 40

const net = painted(W, 44, ctx => {
  ctx.translate(0, -NET_TOP)
  const cord = (x: number) => NETH + ((POST_UP - NETH) * Math.abs(x)) / POST
  const up = (x: number, h: number) => {
    const at = project(x, NET, h)
    return [at.x, at.y] as const
  }
  ctx.beginPath()
  ctx.moveTo(...up(-POST, 0))
  for (const x of [-POST, 0, POST]) ctx.lineTo(...up(x, cord(x)))
  ctx.lineTo(...up(POST, 0))
  ctx.fillStyle = 'rgba(8,14,34,0.42)'
  ctx.fill()
  ctx.strokeStyle = 'rgba(230,240,255,0.3)'
  ctx.lineWidth = 1
  ctx.beginPath()
  for (let x = -POST; x < POST; x += 0.35) {
    ctx.moveTo(...up(x, 0))
    ctx.lineTo(...up(x, cord(x)))
  }
  for (const share of [0.25, 0.5, 0.75]) {
    ctx.moveTo(...up(-POST, share * POST_UP))
    ctx.lineTo(...up(0, share * NETH))
    ctx.lineTo(...up(POST, share * POST_UP))
  }
  ctx.stroke()
  ctx.strokeStyle = '#fff'
  ctx.lineWidth = 3
  ctx.beginPath()
  for (const x of [-POST, 0, POST]) ctx.lineTo(...up(x, cord(x)))
  ctx.moveTo(...up(0, cord(0)))
  ctx.lineTo(...up(0, 0))
  ctx.stroke()
  ctx.strokeStyle = '#2a3350'
  ctx.lineWidth = 6
  ctx.beginPath()
  for (const x of [-POST, POST]) {
    ctx.moveTo(...up(x, 0))
    ctx.lineTo(...up(x, POST_UP))
  }
  ctx.stroke()
})

/** `sway` stretches it by a share of its height, after a ball has gone in. */
export function drawNet(ctx: Ctx, sway: number) {
  const h = 44 * (1 + sway)
  paste(ctx, net(), 0, NET_TOP + 40 - (40 * h) / 44, W, h)
}
