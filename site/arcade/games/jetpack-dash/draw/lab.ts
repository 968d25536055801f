/** The laboratory: a far wall, and the ceiling and floor that the hero passes at full speed. */
import {
  type Ctx,
  disc,
  fillBox,
  makeCanvas,
  once,
  type Picture,
  polygon,
  stroke,
  upright,
} from '../../../kit/basics/draw'
import { TAU } from '../../../kit/basics/number'
import { hash } from '../../../kit/basics/random'
import { glow } from '../../../kit/paint/light'
import { roll } from '../../../kit/paint/stamp'
import { CEIL, FLOOR } from '../rules'

const H = 600
const HALL = FLOOR - CEIL
/** Widths after which the wall's panels and the floor's chevrons come round again. */
const PANEL = 200
const POST = 80

/** Copies of the wall and the edges, rolled past. */
export const makeLab = once(() => {
  const wall = paintWall()
  const edges = paintEdges()
  return {
    /** `way` is the distance in pixels. */
    wall: (ctx: Ctx, way: number) => roll(ctx, wall, 0.3 * way, CEIL),
    edges(ctx: Ctx, way: number) {
      roll(ctx, edges.top, way, 0)
      roll(ctx, edges.bottom, way, FLOOR)
    },
  }
})

function paintWall(): Picture {
  const canvas = makeCanvas(4 * PANEL, HALL)
  const ctx = canvas.ctx
  ctx.fillStyle = upright(ctx, 0, HALL, '#1a2748', '#0e1630')
  ctx.fillRect(0, 0, canvas.w, HALL)
  const fill = [tank, screens, fan, pipes]
  for (let i = 0; i < 4; i++) {
    ctx.save()
    ctx.translate(i * PANEL, 0)
    plate(ctx, i)
    fill[i](ctx)
    ctx.restore()
  }
  // Darkened, so that what flies in front stands out.
  const dusk = upright(ctx, 0, HALL, 'rgba(9,14,34,0.62)', 'rgba(9,14,34,0.3)')
  dusk.addColorStop(0.5, 'rgba(9,14,34,0.26)')
  ctx.fillStyle = dusk
  ctx.fillRect(0, 0, canvas.w, HALL)
  return canvas
}

function plate(ctx: Ctx, i: number) {
  fillBox(ctx, 5, 8, PANEL - 10, HALL - 16, 10, upright(ctx, 0, HALL, i % 2 ? '#24345c' : '#213056', '#17223f'))
  stroke(ctx, '#34487a', 2)
  ctx.fillStyle = '#4a619b'
  for (const x of [17, PANEL - 17]) for (const y of [20, HALL / 2, HALL - 20]) disc(ctx, x, y, 2.5)
  ctx.strokeStyle = '#101931'
  ctx.beginPath()
  ctx.moveTo(5, 372)
  ctx.lineTo(PANEL - 5, 372)
  ctx.stroke()
  ctx.fillStyle = '#2c3f6e'
  for (let x = 34; x < PANEL - 30; x += 12) ctx.fillRect(x, 392, 6, 56)
}

/** A creature with tentacles in a green liquid. */
function tank(ctx: Ctx) {
  glow(ctx, 100, 215, 130, '#3dffb0')
  fillBox(ctx, 56, 88, 88, 252, 40, upright(ctx, 90, 340, '#2a9c86', '#12574f'))
  disc(ctx, 100, 190, 22, '#0d3c3b')
  for (let i = 0; i < 5; i++) {
    ctx.strokeStyle = '#0d3c3b'
    ctx.lineWidth = 7
    ctx.lineCap = 'round'
    ctx.beginPath()
    ctx.moveTo(86 + 7 * i, 205)
    ctx.bezierCurveTo(70 + 14 * i, 240, 106 + 2 * i, 250, 76 + 12 * i, 284 - 6 * (i % 2))
    ctx.stroke()
  }
  disc(ctx, 93, 188, 3.5, '#b9ffe6')
  disc(ctx, 107, 188, 3.5)
  for (let i = 0; i < 12; i++) {
    ctx.globalAlpha = 0.5
    disc(ctx, 66 + 68 * hash(i), 110 + 210 * hash(i + 40), 1 + 3 * hash(i + 80))
  }
  ctx.fillStyle = '#d8fff2'
  ctx.globalAlpha = 0.28
  fillBox(ctx, 66, 112, 9, 196, 5)
  ctx.globalAlpha = 1
  ctx.fillStyle = '#566a9c'
  for (const y of [74, 322]) {
    fillBox(ctx, 46, y, 108, 28, 6)
  }
}

function screens(ctx: Ctx) {
  const spots = [
    [30, 84, 140, 90, '#36c5ff'],
    [30, 188, 64, 70, '#ffb545'],
    [106, 188, 64, 70, '#7dff9a'],
  ] as const
  spots.forEach(([x, y, w, h, color], n) => {
    fillBox(ctx, x, y, w, h, 7, '#0a1226')
    stroke(ctx, '#45598c', 3)
    ctx.strokeStyle = color
    ctx.lineWidth = 2
    ctx.beginPath()
    for (let i = 0; i <= 16; i++) {
      ctx.lineTo(x + 8 + ((w - 16) * i) / 16, y + h * (0.25 + 0.5 * hash(30 * n + i)))
    }
    ctx.stroke()
    glow(ctx, x + w / 2, y + h / 2, 0.7 * w, color)
  })
  fillBox(ctx, 24, 276, 152, 66, 8, '#31457a')
  for (let i = 0; i < 24; i++) {
    ctx.fillStyle = ['#ff6b6b', '#ffd84f', '#7dff9a', '#5c78bb'][Math.floor(4 * hash(i + 7))]
    ctx.fillRect(38 + 16 * (i % 8), 290 + 16 * Math.floor(i / 8), 8, 7)
  }
}

function fan(ctx: Ctx) {
  disc(ctx, 100, 196, 72, '#0a1124')
  stroke(ctx, '#4b609a', 9)
  ctx.fillStyle = '#2a3b68'
  for (let i = 0; i < 5; i++) {
    ctx.save()
    ctx.translate(100, 196)
    ctx.rotate((i * TAU) / 5)
    ctx.beginPath()
    ctx.moveTo(4, -8)
    ctx.quadraticCurveTo(44, -40, 62, -6)
    ctx.quadraticCurveTo(34, 2, 4, 10)
    ctx.fill()
    ctx.restore()
  }
  disc(ctx, 100, 196, 13, '#5d74b0')
  fillBox(ctx, 48, 300, 104, 40, 5, '#ffb545')
  ctx.fillStyle = '#1a2340'
  ctx.font = 'bold 22px system-ui, sans-serif'
  ctx.textAlign = 'center'
  ctx.fillText('LAB 7', 100, 328)
}

function pipes(ctx: Ctx) {
  const runs = [
    [48, '#8c4a3e'],
    [82, '#3f6f8c'],
    [116, '#3f6f8c'],
    [150, '#7a7f49'],
  ] as const
  for (const [x, color] of runs) {
    ctx.fillStyle = color
    ctx.fillRect(x - 10, 8, 20, 362)
    ctx.fillStyle = 'rgba(255,255,255,0.18)'
    ctx.fillRect(x - 6, 8, 4, 362)
    ctx.fillStyle = 'rgba(0,0,0,0.3)'
    ctx.fillRect(x + 5, 8, 5, 362)
    ctx.fillStyle = '#55689c'
    for (const y of [60, 330]) ctx.fillRect(x - 14, y, 28, 12)
  }
  ctx.strokeStyle = '#d04c4c'
  ctx.lineWidth = 7
  ctx.beginPath()
  ctx.arc(82, 190, 24, 0, TAU)
  ctx.moveTo(58, 190)
  ctx.lineTo(106, 190)
  ctx.moveTo(82, 166)
  ctx.lineTo(82, 214)
  ctx.stroke()
}

function paintEdges() {
  const top = makeCanvas(12 * POST, CEIL)
  const bottom = makeCanvas(12 * POST, H - FLOOR)
  const up = top.ctx
  up.fillStyle = upright(up, 0, CEIL, '#2b3a63', '#1a2545')
  up.fillRect(0, 0, top.w, CEIL)
  const down = bottom.ctx
  down.fillStyle = upright(down, 0, H - FLOOR, '#33436f', '#141d38')
  down.fillRect(0, 0, bottom.w, H - FLOOR)
  for (let x = 0; x < top.w; x += POST) {
    up.fillStyle = upright(up, 0, CEIL, '#43568c', '#2c3c68')
    up.fillRect(x, 0, 14, CEIL - 4)
    up.fillStyle = '#9fe8ff'
    up.fillRect(x + 30, CEIL - 11, 34, 4)
    polygon(down, '#ffb02e', x + 22, 14, x + 36, 14, x + 50, 26, x + 36, 38, x + 22, 38, x + 36, 26)
    down.fillStyle = '#0f1730'
    down.fillRect(x, 6, 2, 54)
  }
  up.fillStyle = '#0c1329'
  up.fillRect(0, CEIL - 4, top.w, 4)
  down.fillStyle = '#8fa6e0'
  down.fillRect(0, 0, bottom.w, 4)
  down.fillStyle = 'rgba(0,0,0,0.35)'
  down.fillRect(0, 46, bottom.w, 14)
  return { top, bottom }
}
