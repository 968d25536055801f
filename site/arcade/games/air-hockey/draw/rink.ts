import { boxPath, type Ctx, disc, line, painted, paste, ring, stops } from '../../../kit/basics/draw'
import { G_BOT, G_TOP, GOAL, H, RC, W, WALL } from '../rink'

export const BLUE = '#4dd2ff'
export const PINK = '#ff5a8a'
export const GREEN = '#5be37d'
export const RED = '#ff4a5e'
/** Pixels from one air hole to the next. */
const HOLE_GAP = 28

const rink = painted(W, H, ctx => {
  ctx.fillStyle = '#070b18'
  ctx.fillRect(0, 0, W, H)
  ctx.save()
  outline(ctx)
  ctx.clip()
  paintIce(ctx)
  paintLines(ctx)
  ctx.restore()
  paintRails(ctx)
  paintGoal(ctx, 0, RED)
  paintGoal(ctx, W, GREEN)
})

export const drawRink = (ctx: Ctx) => paste(ctx, rink(), 0, 0)

const outline = (ctx: Ctx) => boxPath(ctx, WALL, WALL, W - 2 * WALL, H - 2 * WALL, RC)

function paintIce(ctx: Ctx) {
  const surface = stops(ctx.createRadialGradient(W / 2, H / 2, 40, W / 2, H / 2, 0.62 * W), {
    0: '#1c2c5c',
    1: '#0c1430',
  })
  ctx.fillStyle = surface
  ctx.fillRect(0, 0, W, H)
  for (let x = WALL + HOLE_GAP / 2; x < W; x += HOLE_GAP) {
    for (let y = WALL + HOLE_GAP / 2 + 6; y < H; y += HOLE_GAP) {
      disc(ctx, x, y, 1.7, 'rgba(0,4,18,0.55)')
      disc(ctx, x, y + 1.3, 1.1, 'rgba(170,205,255,0.16)')
    }
  }
}

function paintLines(ctx: Ctx) {
  line(ctx, 'rgba(150,185,255,0.4)', 4, W / 2, 0, W / 2, H)
  ring(ctx, { x: W / 2, y: H / 2 }, RC, 'rgba(150,185,255,0.4)', 4)
  disc(ctx, W / 2, H / 2, 8, 'rgba(190,212,255,0.75)')
  for (const [x, color] of [
    [WALL, BLUE],
    [W - WALL, PINK],
  ] as const) {
    disc(ctx, x, H / 2, 110, `${color}14`)
    ring(ctx, { x, y: H / 2 }, 110, `${color}99`, 4)
  }
}

/** Light of the player's colour on the left, of the rival's on the right. */
function paintRails(ctx: Ctx) {
  const light = stops(ctx.createLinearGradient(0, 0, W, 0), {
    0: '#2f9fe0',
    0.42: '#4a62c8',
    0.58: '#7a4cc0',
    1: '#e0407a',
  })
  ctx.save()
  ctx.strokeStyle = light
  for (const [width, alpha] of [
    [22, 0.12],
    [15, 0.25],
    [8, 1],
  ]) {
    ctx.globalAlpha = alpha
    ctx.lineWidth = width
    outline(ctx)
    ctx.stroke()
  }
  ctx.strokeStyle = 'rgba(255,255,255,0.75)'
  ctx.lineWidth = 1.5
  ctx.stroke()
  ctx.restore()
}

function paintGoal(ctx: Ctx, edge: number, color: string) {
  const left = edge === 0
  ctx.fillStyle = '#02040b'
  ctx.fillRect(left ? 0 : W - 24, G_TOP, 24, GOAL)
  const light = stops(ctx.createLinearGradient(edge, 0, left ? 24 : W - 24, 0), { 0: `${color}88`, 1: `${color}00` })
  ctx.fillStyle = light
  ctx.fillRect(left ? 0 : W - 24, G_TOP, 24, GOAL)
  ctx.fillStyle = color
  ctx.fillRect(left ? 0 : W - 5, G_TOP, 5, GOAL)
  for (const y of [G_TOP, G_BOT]) {
    const x = left ? WALL : W - WALL
    disc(ctx, x, y, 6, '#8ea2cc')
    disc(ctx, x - 1.5, y - 1.5, 2.5, '#ffffff')
  }
}
