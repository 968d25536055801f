import { at, type Ctx, disc, fillBox, line, oval, setShadow, stops } from '../../../kit/basics/draw'
import { TAU } from '../../../kit/basics/number'
import { LEFT } from '../../../kit/play/steer'
import { COLS } from '../sim/maze'
import type { Mover } from '../sim/movers'
import { ROBOTS } from '../sim/robots'
import type { Game, Robot } from '../sim/state'
import { MINT, px, py, W } from './screen'
import type { View } from './view'

/** Draws a mover around (0, 0); in the tunnel's mouth also what shows of it at the other end. */
function atMover(ctx: Ctx, { fx, fy }: Mover, paint: () => void) {
  const copies = [px(fx)]
  if (fx < 0.5) copies.push(px(fx) + W)
  if (fx > COLS - 1.5) copies.push(px(fx) - W)
  for (const x of copies) at(ctx, { x, y: py(fy) }, paint)
}

export function drawRobot(ctx: Ctx, robot: Robot, game: Game, time: number) {
  const { frightened, state, i } = robot
  const blinking = frightened && game.frightT < 2 && Math.floor(8 * time) % 2 === 0
  const iced = game.frozenT > 0 && state === 'active' && !frightened
  const eyesOnly = state === 'eaten' || state === 'entering'
  const color = blinking ? '#e8ecff' : frightened ? '#2b33d6' : iced ? '#bfefff' : ROBOTS[i].color
  const bulb = frightened ? '#fff' : Math.floor(3 * time + i) % 2 ? '#fff6a0' : color
  atMover(ctx, robot, () => {
    if (!eyesOnly) drawHull(ctx, color, bulb, time)
    if (iced) {
      ctx.strokeStyle = 'rgba(255,255,255,0.8)'
      ctx.lineWidth = 1
      ctx.strokeRect(-11, -14, 22, 26)
    }
    fillBox(ctx, -8, -8, 16, 6, 3, eyesOnly ? 'rgba(16,19,31,0.8)' : '#10131f')
    if (frightened) drawWavyMouth(ctx, blinking ? '#f33' : '#ffd0d0')
    else drawEyes(ctx, robot, eyesOnly ? '#7ef' : '#ff2b2b')
  })
}

function drawHull(ctx: Ctx, color: string, bulb: string, time: number) {
  fillBox(ctx, -10, 5, 20, 6, 3, '#1b1e2b')
  ctx.fillStyle = '#7b8194'
  for (const x of [-9, -3, 3, 9]) ctx.fillRect(x + ((20 * time) % 6) - 3, 7, 2, 2)

  fillBox(ctx, -10, -4, 20, 11, 3, color)
  ctx.beginPath()
  ctx.arc(0, -4, 9, Math.PI, TAU)
  ctx.fill()
  disc(ctx, -3, -7, 3, 'rgba(255,255,255,0.25)')

  line(ctx, '#9aa0b4', 1.5, 0, -13, 0, -17)
  disc(ctx, 0, -18, 2, bulb)
  ctx.fillStyle = 'rgba(0,0,0,0.3)'
  ctx.fillRect(-4, 2, 8, 3)
}

function drawWavyMouth(ctx: Ctx, color: string) {
  line(ctx, color, 1.3, -6, -5, -6, -3.5, -3, -6.5, 0, -3.5, 3, -6.5, 6, -3.5)
}

function drawEyes(ctx: Ctx, { look }: Robot, color: string) {
  ctx.fillStyle = color
  setShadow(ctx, color, 6)
  ctx.beginPath()
  for (const x of [-5.5, 0.5]) ctx.rect(x + 3 * look.x, -6 + look.y, 3, 2)
  ctx.fill()
}

export function drawMuncher(ctx: Ctx, { muncher, phase, phaseT }: Game, view: View) {
  const dying = phase === 'dying'
  const r = dying ? 10.5 * (1 - phaseT / 1.5) : 10.5 + 1.2 * view.eatPulse
  const mouth = dying ? Math.min(Math.PI, 0.3 + 2.4 * phaseT) : 0.08 + 0.7 * Math.abs(Math.sin(muncher.chomp))
  if (r <= 0.5 || phase === 'over') return
  atMover(ctx, muncher, () => {
    ctx.rotate(Math.atan2(muncher.face.y, muncher.face.x))
    ctx.fillStyle = stops(ctx.createRadialGradient(-3, -4, 0, 0, 0, r), { 0: '#d8fff4', 0.4: MINT, 1: '#0f9c80' })
    setShadow(ctx, MINT, 10)
    ctx.beginPath()
    ctx.moveTo(0, 0)
    ctx.arc(0, 0, r, mouth, TAU - mouth)
    ctx.fill()
    setShadow(ctx, 'transparent', 0)
    if (!dying) drawFace(ctx, muncher.face === LEFT ? -1 : 1)
  })
}

function drawFace(ctx: Ctx, side: number) {
  disc(ctx, 2, 5 * side, 2, '#0b2b26')
  disc(ctx, 2.6, 5.6 * side, 0.7, '#fff')
  oval(ctx, -6, 8 * side, 3, 1.6, '#ff6fb0', 0.6 * side)
}
