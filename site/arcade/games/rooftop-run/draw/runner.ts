import { type Ctx, disc, oval, roundLine } from '../../../kit/basics/draw'
import { clamp } from '../../../kit/basics/number'
import { type Game, PX, sliding } from '../rules'
import type { View } from './view'

type Joint = readonly [number, number]

const SKIN = '#ffc9a0'
const JACKET = '#4cc9f0'
const JACKET_FAR = '#2a86b8'
const TROUSERS = '#f2ecff'
const TROUSERS_FAR = '#b3a5d6'
const SHOES = '#ff4d6d'

export function drawRunner(ctx: Ctx, game: Game, view: View) {
  const { y, ground, dead } = game
  const slides = !dead && sliding(game)
  ctx.save()
  ctx.translate(PX, y)
  if (ground) oval(ctx, 2, 2, slides ? 26 : 15, 3, 'rgba(10,4,20,0.45)')
  if (dead) {
    ctx.translate(0, -25)
    ctx.rotate(view.tumble)
    ctx.translate(0, 25)
  } else if (!slides) ctx.scale(1 + view.squash, 1 - view.squash)
  if (slides) slidePose(ctx, view.t)
  else runPose(ctx, ground ? view.phase : undefined, game.vy, view.t)
  ctx.restore()
}

/**
 * The three joints of an arm or a leg that begins at the given one. Both parts have the same length; their angles count
 * from straight down, forward positive.
 */
function bend([x, y]: Joint, length: number, upper: number, lower: number): readonly Joint[] {
  const middle: Joint = [x + length * Math.sin(upper), y + length * Math.cos(upper)]
  return [[x, y], middle, [middle[0] + length * Math.sin(lower), middle[1] + length * Math.cos(lower)]]
}

/** Without a phase the legs hold a wide stride: the runner is in the air. */
function runPose(ctx: Ctx, phase: number | undefined, vy: number, t: number) {
  const bob = phase === undefined ? 0 : 1.5 * Math.abs(Math.sin(phase))
  const hip: Joint = [-1, -23 - bob]
  const neck: Joint = [5, -38 - bob]

  const leg = (side: 0 | 1, color: string) => {
    let thigh: number
    let knee: number
    if (phase === undefined) {
      thigh = side ? 1.15 : -0.55
      knee = side ? 1 - clamp(vy / 1400, 0, 0.5) : 0.9
    } else {
      const at = phase + side * Math.PI
      thigh = 0.15 + 0.9 * Math.sin(at)
      // The leg that swings forward is drawn up.
      knee = 0.25 + 1.5 * Math.max(0, Math.cos(at))
    }
    const joints = bend(hip, 11.5, thigh, thigh - knee)
    roundLine(ctx, color, 5.5, ...joints.flat())
    const [x, y] = joints[2]
    roundLine(ctx, SHOES, 4.5, x, Math.min(-2, y), x + 4, Math.min(-2, y + 0.5))
  }
  const arm = (side: 0 | 1, color: string) => {
    const swing = phase === undefined ? (side ? -1.5 : 1.9) : -1.05 * Math.sin(phase + side * Math.PI)
    const joints = bend([neck[0] - 1, neck[1] + 3], 8, swing, swing + 1.3)
    roundLine(ctx, color, 4.5, ...joints.flat())
    disc(ctx, joints[2][0], joints[2][1], 2.4, SKIN)
  }
  arm(1, JACKET_FAR)
  leg(1, TROUSERS_FAR)
  leg(0, TROUSERS)
  roundLine(ctx, JACKET, 10, ...hip, neck[0] - 1, neck[1] + 4)
  scarf(ctx, neck, t, vy / 60)
  head(ctx, neck[0] + 2, neck[1] - 6)
  arm(0, JACKET)
}

/** On one hip, feet first. */
function slidePose(ctx: Ctx, t: number) {
  roundLine(ctx, JACKET_FAR, 4.5, -11, -14, -18, -8, -23, -3)
  roundLine(ctx, TROUSERS_FAR, 5.5, -2, -6, 8, -12, 15, -4)
  roundLine(ctx, TROUSERS, 5.5, -2, -5, 11, -5, 23, -4)
  roundLine(ctx, SHOES, 4.5, 24, -3, 25, -8)
  roundLine(ctx, JACKET, 9.5, -3, -6, -11, -13)
  scarf(ctx, [-13, -15], t, 0)
  head(ctx, -12, -18)
  roundLine(ctx, JACKET, 4.5, -10, -13, -3, -10, 3, -13)
}

function head(ctx: Ctx, x: number, y: number) {
  disc(ctx, x, y, 6, SKIN)
  ctx.fillStyle = '#2b1638'
  ctx.beginPath()
  ctx.arc(x - 0.5, y - 1, 6.4, 2.5, 5.9)
  ctx.quadraticCurveTo(x - 1, y - 3, x - 5.5, y + 3)
  ctx.fill()
  disc(ctx, x + 3.4, y, 0.9)
}

/** Waves behind in the wind of the run; `lift` lets it trail the way the runner came. */
function scarf(ctx: Ctx, [x, y]: Joint, t: number, lift: number) {
  const wave = (at: number) => 3.5 * Math.sin(15 * t - at) - lift * 0.35 * at
  roundLine(ctx, SHOES, 5, x - 2, y, x + 3, y + 0.5)
  ctx.fillStyle = SHOES
  ctx.beginPath()
  ctx.moveTo(x - 1, y - 2)
  ctx.bezierCurveTo(x - 10, y - 6 + wave(1), x - 17, y + 3 + wave(2), x - 28, y - 2 + wave(3))
  ctx.lineTo(x - 26, y + 4 + wave(3))
  ctx.bezierCurveTo(x - 16, y + 8 + wave(2), x - 9, y - 1 + wave(1), x - 1, y + 3)
  ctx.fill()
}
