import { type Ctx, disc, line, polygon, stops } from '../../../kit/basics/draw'
import { wrap } from '../../../kit/basics/number'
import type { Run } from '../sim/run'
import { BODY_H, type Brick, type Spinner, solid, spinEnds, timedAt } from '../sim/stage'
import { STAGES } from '../sim/stages'
import { BODY_W } from '../sim/step'
import { avatar, COLORS } from './avatar'
import { block, glow } from './bricks'
import { sky, themeOf, type View, W } from './view'

const LAVA_Y = 580
const DARK = '#3a3f4c'

export function drawWorld(ctx: Ctx, run: Run, view: View) {
  const { course, player, stage } = run
  const { t, camX, camY } = view
  sky(ctx, themeOf(stage).sky)
  if (stage >= 20) drawStars(ctx, camX)
  drawIslands(ctx, camX, camY)
  ctx.save()
  ctx.translate(Math.round(-camX), Math.round(-camY))
  drawSea(ctx, camX, t)
  for (const brick of course.bricks) drawBrick(ctx, brick, run, view)
  const [first] = course.bricks
  ctx.fillStyle = `rgba(125,255,176,${0.25 + 0.15 * Math.sin(3 * t)})`
  ctx.fillRect(first.x + 28, first.y - 40, 48, 40)
  for (const spinner of course.spinners) drawSpinner(ctx, spinner, course.t)
  if (run.deadT <= 0) {
    ctx.translate(player.x + BODY_W / 2, player.y + BODY_H)
    avatar(ctx, { face: player.face, run: view.anim, air: !player.ground }, COLORS[view.colorI])
  }
  ctx.restore()
}

function drawStars(ctx: Ctx, camX: number) {
  ctx.fillStyle = 'rgba(255,255,255,0.7)'
  for (let i = 0; i < 50; i++) ctx.fillRect(wrap(137 * i - 0.05 * camX, W), (71 * i) % 400, 2, 2)
}

function drawIslands(ctx: Ctx, camX: number, camY: number) {
  ctx.fillStyle = 'rgba(255,255,255,0.25)'
  for (let i = 0; i < 8; i++) {
    const x = wrap(260 * i - 0.25 * camX, 2080) - 200
    const y = 120 + ((97 * i) % 220) - 0.2 * camY
    ctx.fillRect(x, y, 70 + 30 * (i % 3), 18)
    ctx.fillRect(x + 15, y - 12, 40, 12)
  }
}

function drawSea(ctx: Ctx, camX: number, t: number) {
  ctx.fillStyle = stops(ctx.createLinearGradient(0, LAVA_Y, 0, 880), { 0: '#ff8a1e', 0.3: '#e0300f', 1: '#5a0a04' })
  ctx.beginPath()
  const left = camX - 20
  for (let x = left; x <= camX + W + 40; x += 20) ctx.lineTo(x, LAVA_Y + 5 * Math.sin(0.03 * x + 2 * t))
  ctx.lineTo(camX + W + 40, 980)
  ctx.lineTo(left, 980)
  ctx.fill()
}

function drawBrick(ctx: Ctx, brick: Brick, { course, stage }: Run, { t, text }: View) {
  const { x, y, w, h } = brick
  switch (brick.kind) {
    case 'block': {
      const { blk, blk2 } = themeOf(stage)
      return block(ctx, brick, brick === course.bricks[0] ? '#58d68d' : blk, blk2)
    }
    case 'lava':
    case 'moving lava': {
      const q = 0.5 + 0.5 * Math.sin(6 * t + brick.bx)
      glow(ctx, x, y, w, h, 0.5 + 0.5 * q)
      return block(ctx, brick, q > 0.5 ? '#ff4a2a' : '#ff6a2a', '#b3200d')
    }
    case 'conveyor':
      block(ctx, brick, '#565d6e', DARK)
      return drawChevrons(ctx, brick, brick.v, t)
    case 'pad':
      block(ctx, brick, '#ffd84f', '#d99a1a')
      ctx.strokeStyle = DARK
      ctx.lineWidth = 3
      ctx.beginPath()
      for (let i = 0; i < 5; i++) ctx.lineTo(x + w / 2 + (i % 2 ? 10 : -10), y - 2 - 3 * i)
      ctx.stroke()
      return text('⬆', x + w / 2, y + 12, 14, '#7a4a12')
    case 'mover':
      return block(ctx, brick, '#a678f0', '#6a42b8')
    case 'crumble':
      return drawCrumble(ctx, brick, solid(brick, course))
    case 'timed': {
      const since = timedAt(brick, course.t)
      const warns = since < brick.on && since > brick.on - 0.45 && Math.floor(12 * t) % 2
      return block(ctx, brick, warns ? '#ffffff' : '#7fd4ff', '#3f9fd8', since < brick.on ? 0.95 : 0.18)
    }
    case 'finish':
      return drawFinish(ctx, brick, stage === STAGES.length - 1, t)
  }
}

/** They travel with the belt. */
function drawChevrons(ctx: Ctx, { x, y, w, h }: Brick, v: number, t: number) {
  const d = Math.sign(v)
  ctx.save()
  ctx.beginPath()
  ctx.rect(x, y, w, h)
  ctx.clip()
  ctx.strokeStyle = '#ffd84f'
  ctx.lineWidth = 3
  ctx.beginPath()
  for (let c = x - 24 + ((t * v) % 24); c < x + w + 24; c += 24) {
    ctx.moveTo(c - 5 * d, y + 5)
    ctx.lineTo(c + 3 * d, y + 12)
    ctx.lineTo(c - 5 * d, y + 19)
  }
  ctx.stroke()
  ctx.restore()
}

function drawCrumble(ctx: Ctx, brick: Extract<Brick, { kind: 'crumble' }>, there: boolean) {
  const { x, y, w, h, trig } = brick
  ctx.save()
  if (!there) {
    ctx.strokeStyle = 'rgba(255,255,255,0.15)'
    ctx.setLineDash([4, 4])
    ctx.strokeRect(x, y, w, h)
  } else {
    if (trig >= 0) ctx.translate(4 * Math.random() - 2, 0)
    const alpha = 1 - Math.max(0, trig)
    block(ctx, brick, '#e3c78c', '#b8935a', alpha)
    ctx.globalAlpha = alpha
    line(ctx, '#5a3d1e', 1.5, x + 20, y, x + 30, y + 12, x + 24, y + 24)
  }
  ctx.restore()
}

function drawFinish(ctx: Ctx, brick: Brick, last: boolean, t: number) {
  const { x, y, w } = brick
  block(ctx, brick, '#ffffff', '#d5dae5')
  ctx.fillStyle = '#23283a'
  for (let i = 0; 12 * i < w; i++) ctx.fillRect(x + 12 * i, y + (i % 2 ? 12 : 0), Math.min(12, w - 12 * i), 12)
  const pole = x + w - 26
  ctx.fillStyle = '#d0d5e0'
  ctx.fillRect(pole, y - 70, 4, 70)
  ctx.fillStyle = last ? '#ffd34d' : '#2ecc71'
  polygon(ctx, pole + 4, y - 70, pole + 34 + 3 * Math.sin(5 * t), y - 60, pole + 4, y - 50)
}

function drawSpinner(ctx: Ctx, spinner: Spinner, t: number) {
  const [from, to] = spinEnds(spinner, t)
  const { cx, cy } = spinner
  const bar = (color: string, width: number, dx: number, dy: number) => {
    line(ctx, color, width, from.x + dx, from.y + dy, to.x + dx, to.y + dy)
  }
  ctx.lineCap = 'round'
  bar('rgba(0,0,0,0.3)', 12, 4, 4)
  bar('#e02828', 10, 0, 0)
  bar('#ff9a8a', 3, 0, -2)
  ctx.lineCap = 'butt'
  disc(ctx, cx, cy, 9, '#8a90a0')
  disc(ctx, cx - 2, cy - 2, 4, '#e4e8f0')
}
