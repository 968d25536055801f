import type { Env } from '../../../contract'
import { type Ctx, fillBox, line, stroke } from '../../../kit/basics/draw'
import { clamp, TAU } from '../../../kit/basics/number'
import { groundAt, W } from '../moon'
import { A_OK, type Game, H_OK, V_OK } from '../rules'
import { drawLander } from './lander'

const GREEN = '#5be37d'
const RED = '#ff6464'
const GOLD = '#ffd36b'
const LEFT = { x: 10, y: 10, w: 238, h: 116 }

function panel(ctx: Ctx, x: number, y: number, w: number, h: number) {
  fillBox(ctx, x, y, w, h, 12, 'rgba(8,12,26,0.72)')
  stroke(ctx, 'rgba(184,196,214,0.25)', 1.5)
}

export function drawPanels(env: Env, game: Game, t: number) {
  const { ctx, text } = env
  const { lander, fuel, maxFuel, phase } = game
  const { vx, vy, a } = lander
  const { x, y, w, h } = LEFT
  panel(ctx, x, y, w, h)
  const rows = [
    { label: 'V-SPEED', value: `${Math.round(vy)}`, ok: vy < V_OK },
    { label: 'H-SPEED', value: `${Math.round(vx)}`, ok: Math.abs(vx) < H_OK },
    { label: 'ANGLE', value: `${Math.round((a * 180) / Math.PI)}°`, ok: Math.abs(a) < A_OK },
  ]
  if (phase === 'fly' && rows.every(({ ok }) => ok)) {
    ctx.strokeStyle = GREEN
    ctx.lineWidth = 2.5
    ctx.globalAlpha = 0.6 + 0.4 * Math.sin(6 * t)
    ctx.stroke()
    ctx.globalAlpha = 1
  }

  text('FUEL', x + 14, y + 20, 14, '#d5dded', 'left')
  fillBox(ctx, x + 72, y + 14, 150, 12, 6, 'rgba(255,255,255,0.14)')
  const share = fuel / maxFuel
  fillBox(ctx, x + 72, y + 14, 150 * share, 12, 6, share >= 0.25 ? GOLD : Math.floor(4 * t) % 2 ? '#8f2020' : '#ff4d4d')
  rows.forEach(({ label, value, ok }, i) => {
    text(`${label} ${value}`, x + 14, y + 46 + 24 * i, 16, ok ? GREEN : RED, 'left')
  })

  const dial = { x: x + 194, y: y + 72 }
  ctx.strokeStyle = 'rgba(184,196,214,0.45)'
  ctx.lineWidth = 1.5
  ctx.beginPath()
  ctx.arc(dial.x, dial.y, 26, 0, TAU)
  ctx.moveTo(dial.x - 4, dial.y)
  ctx.lineTo(dial.x + 4, dial.y)
  ctx.moveTo(dial.x, dial.y - 4)
  ctx.lineTo(dial.x, dial.y + 4)
  ctx.stroke()
  const tip = { x: dial.x + clamp(vx / 3, -26, 26), y: dial.y + clamp(vy / 3, -26, 26) }
  ctx.lineCap = 'round'
  line(ctx, rows[0].ok && rows[1].ok ? GREEN : RED, 3, dial.x, dial.y, tip.x, tip.y)
  ctx.lineCap = 'butt'
  drawMission(env, game)
}

function drawMission({ ctx, text }: Env, { level, lives, landedPerfect, wind }: Game) {
  panel(ctx, W - 160, 10, 150, wind ? 102 : 72)
  text(`LEVEL ${level}`, W - 24, 30, 16, '#fff', 'right')
  if (landedPerfect) text(`★${landedPerfect}`, W - 148, 30, 16, GOLD, 'left')
  for (let i = 0; i < lives; i++) {
    ctx.save()
    ctx.translate(W - 34 - 22 * i, 62)
    ctx.scale(0.62, 0.62)
    drawLander(ctx)
    ctx.restore()
  }
  if (!wind) return
  text('WIND', W - 148, 96, 13, '#9fd8ff', 'left')
  const from = W - 70
  const tip = from + 1.6 * wind
  const head = 5 * Math.sign(wind)
  ctx.strokeStyle = '#9fd8ff'
  ctx.lineWidth = 2.5
  ctx.beginPath()
  ctx.moveTo(from, 96)
  ctx.lineTo(tip, 96)
  ctx.moveTo(tip - head, 91)
  ctx.lineTo(tip, 96)
  ctx.lineTo(tip - head, 101)
  ctx.stroke()
}

export function drawWarning({ text }: Env, { lander, moon }: Game, t: number) {
  const low = groundAt(moon, lander.x) - lander.y < 110
  if (low && lander.vy >= V_OK && Math.floor(6 * t) % 2 === 0) text('PULL UP — TOO FAST', W / 2, 200, 20, RED)
}
