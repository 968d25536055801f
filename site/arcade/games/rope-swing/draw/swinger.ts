import { type Ctx, disc, fillBox, line } from '../../../kit/basics/draw'
import type { Game } from '../rules'
import type { View } from './view'

const SKIN = '#f0b98a'
const SHIRT = '#e9d6a4'
const TROUSERS = '#7a5a3a'
const BOOTS = '#3c2a20'
const HAT = '#a8713a'
const SCARF = '#e0473c'

const SIZE = 1.25
const HANDS = 23
/** Where the hands hold the rope, above the middle of the body. */
export const GRIP = SIZE * HANDS

/** The explorer: hanging from both hands, or in the air with the arms spread. */
export function drawSwinger(ctx: Ctx, { px, py, rope, vx, vy, dead }: Game, { turn, legs, t }: View) {
  ctx.save()
  ctx.translate(px, py)
  ctx.rotate(turn)
  ctx.lineCap = ctx.lineJoin = 'round'
  const face = vx < -40 && !dead ? -1 : 1
  ctx.scale(SIZE * face, SIZE)
  const kick = dead ? 0.6 * Math.sin(18 * t) : face * legs
  scarf(ctx, Math.min(1, Math.hypot(vx, vy) / 500), t)
  leg(ctx, -3, kick - 0.15, '#654a30')
  arm(ctx, rope ? [-4, -16, 0, -HANDS - 3] : dead ? [-11, -10, -16, -17] : [-10, -6, -17, -9])
  leg(ctx, 3, kick + 0.25, TROUSERS)

  fillBox(ctx, -7, -8, 14, 18, 5, SHIRT)
  line(ctx, '#8a5a34', 2.5, -5, -6, 6, 7)
  ctx.fillStyle = BOOTS
  ctx.fillRect(-7, 6, 14, 3)
  fillBox(ctx, -6, -10, 12, 5, 2.5, SCARF)

  head(ctx)
  arm(ctx, rope ? [9, -15, 1, -HANDS + 3] : dead ? [11, -12, 14, -20] : [10, -9, 17, -14])
  ctx.restore()
}

function head(ctx: Ctx) {
  disc(ctx, 1, -15, 7.5, SKIN)
  disc(ctx, 4.5, -15, 1.3, '#2b1b14')
  fillBox(ctx, -11, -20.5, 24, 4, 2, HAT)
  fillBox(ctx, -6, -27, 14, 9, 4)
  ctx.fillStyle = '#5e3a1c'
  ctx.fillRect(-6, -21.5, 14, 2.2)
}

/** From the shoulder over the elbow to the hand. */
function arm(ctx: Ctx, [ex, ey, hx, hy]: readonly number[]) {
  line(ctx, SHIRT, 5, ex < 0 ? -5 : 5, -5, ex, ey, hx, hy)
  disc(ctx, hx, hy, 3.2, SKIN)
}

/** Bent at the knee; `kick` swings it forward or back. */
function leg(ctx: Ctx, x: number, kick: number, color: string) {
  const knee = { x: x + 9 * Math.sin(kick), y: 9 + 8 * Math.cos(kick) }
  const back = kick - 0.5
  const foot = { x: knee.x + 9 * Math.sin(back), y: knee.y + 8 * Math.cos(back) }
  line(ctx, color, 6, x, 8, knee.x, knee.y, foot.x, foot.y)
  line(ctx, BOOTS, 5.5, foot.x, foot.y, foot.x + 4, foot.y + 1)
}

/** Flies behind the neck, the longer the faster. */
function scarf(ctx: Ctx, speed: number, t: number) {
  const length = 8 + 16 * speed
  const wave = 3 * Math.sin(16 * t)
  ctx.strokeStyle = '#b8322a'
  ctx.lineWidth = 4
  ctx.beginPath()
  ctx.moveTo(-4, -8)
  ctx.quadraticCurveTo(-4 - length / 2, -8 - wave, -4 - length, -5 + wave)
  ctx.stroke()
}
