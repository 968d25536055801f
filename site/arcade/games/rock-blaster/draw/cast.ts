/** Who flies between the rocks. Each figure is drawn around (0, 0): the caller moves the canvas. */
import { type Ctx, disc, oval, polygon, stops, stroke, upright } from '../../../kit/basics/draw'
import { TAU } from '../../../kit/basics/number'
import { hash } from '../../../kit/basics/random'
import { drawFlame, glow } from '../../../kit/paint/light'
import { glowFill, stamp } from '../../../kit/paint/stamp'
import { LEFT } from '../../../kit/play/steer'
import type { Game, Mine } from '../rules'

export function drawShip(ctx: Ctx, game: Game, recoil: number) {
  const { ship, time, thrusting, triT, shield } = game
  if (shield) {
    disc(ctx, 0, 0, 22, 'rgba(72,219,251,0.08)')
    stroke(ctx, `rgba(72,219,251,${0.5 + 0.25 * Math.sin(6 * time)})`, 2.5)
  }
  ctx.save()
  ctx.rotate(ship.a)
  ctx.translate(-2 * recoil, 0)
  if (thrusting) {
    glow(ctx, -12, 0, 15, '#ff9f43')
    drawFlame(ctx, { x: -6, y: 0 }, LEFT, 10 + 8 * hash(Math.floor(40 * time)))
  }
  if (triT > 0) stamp(ctx, 'side guns', 60, 60, paintSideGuns)
  stamp(ctx, 'ship', 70, 60, paintShip)
  if (recoil > 0.5) glow(ctx, 19, 0, 12 * recoil, '#9ff6ff')
  ctx.restore()
}

/** The hull points to the right. */
export function hullPath(ctx: Ctx) {
  ctx.beginPath()
  ctx.moveTo(17, 0)
  ctx.lineTo(-11, 11)
  ctx.lineTo(-6, 0)
  ctx.lineTo(-11, -11)
  ctx.closePath()
}

function paintShip(ctx: Ctx) {
  hullPath(ctx)
  glowFill(ctx, upright(ctx, -11, 11, '#e8fbff', '#2f7fd0'), '#48dbfb', 5)
  // One wing lies in the shade; the cockpit is on the ridge between both.
  polygon(ctx, 'rgba(10,30,90,0.35)', 17, 0, -11, 11, -6, 0)
  hullPath(ctx)
  stroke(ctx, '#c9f4ff', 1.2)
  oval(ctx, 3.5, 0, 4.5, 2.2, '#0d2b52')
  disc(ctx, 5, -0.7, 0.9, 'rgba(255,255,255,0.85)')
}

function paintSideGuns(ctx: Ctx) {
  for (const side of [-1, 1]) {
    ctx.beginPath()
    ctx.roundRect(-8, side * 13 - 1.7, 15, 3.4, 1.7)
    glowFill(ctx, '#ff6bd6', '#ff6bd6', 3)
  }
}

export function drawMine(ctx: Ctx, { t }: Mine) {
  const pulse = 0.5 + 0.5 * Math.sin(8 * t)
  ctx.save()
  ctx.rotate(1.5 * t)
  stamp(ctx, 'mine', 34, 34, paintMine)
  ctx.restore()
  ctx.globalAlpha = 0.35 + 0.65 * pulse
  glow(ctx, 0, 0, 12 + 6 * pulse, '#ff4757')
  disc(ctx, 0, 0, 3.6, '#ff4757')
  ctx.globalAlpha = 1
}

function paintMine(ctx: Ctx) {
  ctx.fillStyle = '#8b8fa8'
  for (let i = 0; i < 4; i++) {
    ctx.rotate(TAU / 4)
    polygon(ctx, 6, -3, 13, 0, 6, 3)
  }
  disc(ctx, 0, 0, 8, stops(ctx.createRadialGradient(-3, -3, 1, 0, 0, 8), { 0: '#5d6180', 1: '#15162a' }))
  stroke(ctx, '#a9aecb', 1)
}

export function drawSaucer(ctx: Ctx, t: number) {
  stamp(ctx, 'raider', 80, 56, paintSaucer)
  for (let i = -2; i <= 2; i++) {
    disc(ctx, 7 * i, 3.6 - 0.5 * Math.abs(i), 1.5, Math.floor(8 * t) % 5 === i + 2 ? '#fff' : '#ffb15c')
  }
}

function paintSaucer(ctx: Ctx) {
  ctx.beginPath()
  ctx.arc(0, -3, 9.5, Math.PI, 0)
  ctx.closePath()
  ctx.fillStyle = upright(ctx, -13, -3, '#f4fcff', '#8fd6f2')
  ctx.fill()
  ctx.beginPath()
  ctx.ellipse(0, 0, 20, 7, 0, 0, TAU)
  glowFill(ctx, upright(ctx, -7, 7, '#ff97a4', '#a8122a'), '#ff4757', 6.5)
  oval(ctx, -4, -3.6, 10, 1.3, 'rgba(255,255,255,0.45)')
}
