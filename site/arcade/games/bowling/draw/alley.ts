/** The house around the pins and the ball: walls, lanes, pit. */
import type { Env } from '../../../contract'
import { type Ctx, oval, stops } from '../../../kit/basics/draw'
import { hash } from '../../../kit/basics/random'
import { HEAD, LANE, PIT } from '../lane'
import { project, size } from './camera'
import { drawFarRack } from './things'

const GUTTER = LANE + 0.2
/** From the middle of one lane to the next. */
const NEXT = 1.9
const BOARDS = 20
/** Height of the opening above the pins, in metres. */
const OPENING = 0.55
const PANELS = 6

/** A stretch of floor between two lines along the lane. */
function strip(ctx: Ctx, camZ: number, x0: number, x1: number, from: number, to: number) {
  const near = project(camZ, 0, from)
  const far = project(camZ, 0, to)
  const at = (x: number, f: number) => 400 + size(f, x)
  ctx.moveTo(at(x0, near.f), near.y)
  ctx.lineTo(at(x1, near.f), near.y)
  ctx.lineTo(at(x1, far.f), far.y)
  ctx.lineTo(at(x0, far.f), far.y)
  ctx.closePath()
}

function fillStrips(ctx: Ctx, camZ: number, color: string | CanvasGradient, rows: readonly number[][]) {
  ctx.fillStyle = color
  ctx.beginPath()
  for (const [x0, x1, from, to] of rows) strip(ctx, camZ, x0, x1, from, to)
  ctx.fill()
}

/** The boards lie between these lines. */
const LINES = Array.from({ length: BOARDS }, (_, i) => ((2 * i + 1 - BOARDS) * LANE) / BOARDS)
/** Those whose wood is a little darker or lighter than the rest. */
const boards = LINES.slice(1).map((x, i) => ({ edges: [LINES[i], x], tone: hash(i + 3) }))
const DARK = boards.filter(({ tone }) => tone < 0.35)
const LIGHT = boards.filter(({ tone }) => tone > 0.7)

export function drawAlley(ctx: Ctx, { W, H }: Env, camZ: number, t: number) {
  const near = Math.max(0, camZ - 1.4)
  ctx.fillStyle = '#0b0916'
  ctx.fillRect(0, 0, W, H)
  drawFloor(ctx, camZ, near, t)
  drawLane(ctx, camZ, near)
  drawEnd(ctx, W, camZ, t)
}

const hue = (t: number, i: number) => (360 * i) / PANELS + 14 * t

function drawFloor(ctx: Ctx, camZ: number, near: number, t: number) {
  fillStrips(ctx, camZ, '#17122b', [[-8, 8, near, PIT]])
  // The neighbours' lanes lie in the dark.
  const sides = [-2, -1, 1, 2].map(side => side * NEXT)
  fillStrips(
    ctx,
    camZ,
    '#0a0814',
    sides.map(x => [x - GUTTER, x + GUTTER, near, PIT]),
  )
  const wood = stops(ctx.createLinearGradient(0, project(camZ, 0, PIT).y, 0, 600), {
    0: '#8a5f4c',
    0.5: '#4d3242',
    1: '#33243c',
  })
  fillStrips(
    ctx,
    camZ,
    wood,
    sides.map(x => [x - LANE, x + LANE, near, PIT]),
  )
  // A strip of light between each two lanes.
  const between = [-1.5, -0.5, 0.5, 1.5].map(side => side * NEXT)
  for (const [reach, alpha] of [
    [0.09, 0.16],
    [0.025, 0.9],
  ]) {
    fillStrips(
      ctx,
      camZ,
      `hsla(${hue(t, 4)},90%,68%,${alpha})`,
      between.map(x => [x - reach, x + reach, near, PIT]),
    )
  }
}

function drawLane(ctx: Ctx, camZ: number, near: number) {
  const rim = GUTTER + 0.04
  fillStrips(ctx, camZ, '#6d5a86', [[-rim, rim, near, PIT]])
  fillStrips(ctx, camZ, '#1c1826', [[-GUTTER, GUTTER, near, PIT]])
  fillStrips(ctx, camZ, '#0d0b14', [
    [-LANE - 0.13, -LANE, near, PIT],
    [LANE, LANE + 0.13, near, PIT],
  ])

  const top = project(camZ, 0, PIT).y
  const bottom = Math.min(600, project(camZ, 0, near).y)
  const wood = stops(ctx.createLinearGradient(0, top, 0, bottom), { 0: '#f6cf8e', 0.25: '#dfa45c', 1: '#c98a45' })
  fillStrips(ctx, camZ, wood, [[-LANE, LANE, near, PIT]])
  const along = ({ edges }: { edges: number[] }) => [...edges, near, PIT]
  fillStrips(ctx, camZ, 'rgba(110,58,16,0.16)', DARK.map(along))
  fillStrips(ctx, camZ, 'rgba(255,232,180,0.16)', LIGHT.map(along))

  ctx.strokeStyle = 'rgba(90,48,14,0.32)'
  ctx.lineWidth = 1
  ctx.beginPath()
  const start = project(camZ, 1, near)
  const end = project(camZ, 1, PIT)
  for (const x of LINES) {
    ctx.moveTo(400 + size(start.f, x), start.y)
    ctx.lineTo(400 + size(end.f, x), end.y)
  }
  ctx.stroke()

  // The oil mirrors the light over the lane's middle.
  const shine = stops(ctx.createLinearGradient(400 - size(start.f, LANE), 0, 400 + size(start.f, LANE), 0), {
    0.2: 'rgba(255,255,255,0)',
    0.5: 'rgba(255,255,255,0.16)',
    0.8: 'rgba(255,255,255,0)',
  })
  fillStrips(ctx, camZ, shine, [[-LANE, LANE, near, PIT]])
  drawArrows(ctx, camZ)
  if (camZ < 0.5) drawApproach(ctx, camZ)
}

const ARROW = [
  [0, 0.32],
  [0.032, 0],
  [0, 0.07],
  [-0.032, 0],
]

function drawArrows(ctx: Ctx, camZ: number) {
  ctx.fillStyle = '#7a2f18'
  for (let i = -3; i <= 3; i++) {
    const y = 4.6 - 0.3 * Math.abs(i)
    if (y < camZ - 1) continue
    ctx.beginPath()
    for (const [dx, dy] of ARROW) {
      const corner = project(camZ, 0.13 * i + dx, y + dy)
      ctx.lineTo(corner.x, corner.y)
    }
    ctx.fill()
  }
}

/** Where the player stands, before the foul line. */
function drawApproach(ctx: Ctx, camZ: number) {
  fillStrips(ctx, camZ, '#9a6a3c', [[-8, 8, -1.5, 0]])
  fillStrips(ctx, camZ, 'rgba(255,225,170,0.14)', [[-GUTTER, GUTTER, -1.5, 0]])
  ctx.fillStyle = '#5a3416'
  for (let i = -3; i <= 3; i++) {
    const dot = project(camZ, 0.13 * i, -0.22)
    oval(ctx, dot.x, dot.y, 5, 3)
  }
  fillStrips(ctx, camZ, '#d8202f', [[-GUTTER - 0.04, GUTTER + 0.04, -0.025, 0.025]])
}

/** The pit, and over it the wall with its six panels of light. */
function drawEnd(ctx: Ctx, W: number, camZ: number, t: number) {
  const floor = project(camZ, 0, PIT)
  const wall = project(camZ, 0, HEAD - 0.2, OPENING).y
  const pit = stops(ctx.createLinearGradient(0, wall, 0, floor.y), { 0: '#050409', 0.75: '#1b1730', 1: '#08060d' })
  ctx.fillStyle = pit
  ctx.fillRect(0, wall, W, floor.y - wall)

  for (let i = 0; i < PANELS; i++) {
    ctx.fillStyle = `hsl(${hue(t, i)},52%,42%)`
    ctx.fillRect((i * W) / PANELS, 0, W / PANELS + 1, wall)
  }
  const shade = stops(ctx.createLinearGradient(0, 0, 0, wall), {
    0: 'rgba(10,8,24,0.85)',
    0.8: 'rgba(10,8,24,0.25)',
    1: 'rgba(10,8,24,0.6)',
  })
  ctx.fillStyle = shade
  ctx.fillRect(0, 0, W, wall)
  ctx.fillStyle = 'rgba(255,255,255,0.5)'
  ctx.fillRect(0, wall - 2, W, 2)
  for (const side of [-2, -1, 1, 2]) drawFarRack(ctx, project(camZ, side * NEXT, HEAD + 0.4))
}
