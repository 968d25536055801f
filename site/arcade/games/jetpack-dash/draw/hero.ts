import { type Ctx, disc, fillBox, line, ring } from '../../../kit/basics/draw'
import { glow } from '../../../kit/paint/light'
import { type Game, grounded, PX } from '../rules'
import type { View } from './view'

/** The hero in an orange suit, feet 16 pixels below the centre. */
export function drawHero(ctx: Ctx, game: Game, view: View) {
  const running = !game.dead && grounded(game)
  ctx.save()
  // Each step lifts the body a little.
  ctx.translate(PX, game.y - (running ? 2 * Math.abs(Math.sin(view.runAnim)) : 0))
  if (game.shield) drawBubble(ctx, view.t)
  ctx.rotate(view.lean)
  ctx.translate(0, -3)
  ctx.scale(1.2, 1.2)
  ctx.lineCap = 'round'
  const swing = running ? Math.sin(view.runAnim) : 0.25 * Math.sin(view.runAnim) - 0.7
  limb(ctx, -2, 5, running ? -swing : -0.5 - 0.2 * swing, '#a84a1b')
  pack(ctx, view)
  limb(ctx, 1, 5, swing, '#ff8a3d')

  fillBox(ctx, -8, -10, 17, 19, 7, '#ff8a3d')
  fillBox(ctx, 2, -8, 4, 13, 2, '#ffc48f')
  ctx.fillStyle = '#2a3350'
  ctx.fillRect(-8, 3, 17, 3)

  line(ctx, '#d9651f', 6, 0, -5, running ? 5 - 5 * swing : 6, 2, running ? 9 - 6 * swing : 12, running ? 0 : 4)

  disc(ctx, 2, -17, 10.5, '#f4f7ff')
  disc(ctx, -6, -16, 3.5, '#b9c6e4')
  fillBox(ctx, 1, -23, 12, 11, 5, '#153a5c')
  fillBox(ctx, 3, -21.5, 8.5, 5, 2.5, '#63dcff')
  ctx.restore()
}

/** A leg: thigh and shin, bent at the knee, `swing` forward or back. */
function limb(ctx: Ctx, x: number, y: number, swing: number, color: string) {
  const knee = { x: x + 5 * swing + 1, y: y + 5 }
  const foot = { x: knee.x + 5 * swing - 2, y: 13 - 4 * Math.max(0, -swing) }
  line(ctx, color, 6.5, x, y, knee.x, knee.y, foot.x, foot.y)
  line(ctx, '#2a3350', 5, foot.x, foot.y + 0.5, foot.x + 4, foot.y + 0.5)
}

function pack(ctx: Ctx, { thrust, t }: View) {
  if (thrust > 0.05) {
    const length = thrust * (20 + 5 * Math.sin(70 * t) + 3 * Math.sin(113 * t))
    glow(ctx, -13, 16, 26 * thrust, '#ffa030')
    for (const [width, share, color] of [
      [6, 1, '#ff7a1f'],
      [3.5, 0.65, '#fff2b0'],
    ] as const) {
      ctx.fillStyle = color
      ctx.beginPath()
      ctx.moveTo(-13 - width, 8)
      ctx.quadraticCurveTo(-13 - width, 8 + 0.5 * share * length, -14, 8 + share * length)
      ctx.quadraticCurveTo(-13 + width, 8 + 0.5 * share * length, -13 + width, 8)
      ctx.fill()
    }
  }
  ctx.fillStyle = '#55617f'
  ctx.fillRect(-17, 5, 8, 5)
  fillBox(ctx, -19, -12, 12, 19, 5, '#8e9cc0')
  fillBox(ctx, -17.5, -10, 3, 14, 1.5, '#d5def5')
  ctx.fillStyle = '#e0403c'
  ctx.fillRect(-19, -5, 12, 3)
}

/** Around a hero with a shield. */
function drawBubble(ctx: Ctx, t: number) {
  glow(ctx, 0, -2, 44 + 2 * Math.sin(6 * t), '#4aa8ff')
  ring(ctx, { x: 0, y: -3 }, 31, '#8fd4ff', 2.5)
}
