import { type Ctx, centreText, disc, fillBox, oval, shade, stops, stroke } from '../../kit/basics/draw'
import type { Point } from '../../kit/basics/geometry'
import { TAU } from '../../kit/basics/number'
import { feltTexture, woodGrain } from '../../kit/table/textures'
import { CELL, cellXY, LEFT, SEGMENTS, SIDE, SNAKES, TOP } from './places'
import { BOARDS, GOAL } from './rules'

const LIGHT = ['#fff3d6', '#ffe0b2', '#e8f5e9', '#e3f2fd', '#fce4ec']
const DARK = ['#f3d9a4', '#f0bf86', '#c5e3c8', '#bcd9f2', '#f2bfd0']
/** Base and band. */
const SNAKE_SKINS = [
  ['#2e7d32', '#c0ca33'],
  ['#6a1b9a', '#f06292'],
  ['#ef6c00', '#ffe082'],
  ['#00838f', '#80deea'],
  ['#c62828', '#212121'],
  ['#5d4037', '#ffcc80'],
]

/** Slow: felt, wood and every snake's scales. Paint it once for each board. */
export function paintBoard(c: Ctx, w: number, h: number, board: number) {
  feltTexture(c, 0, 0, w, h, '#2d5a3a', 21)
  woodGrain(c, 8, 18, 584, 564, '#8a5a2b', 3)
  c.fillStyle = 'rgba(0,0,0,0.35)'
  c.fillRect(LEFT - 4, TOP - 4, SIDE + 8, SIDE + 8)
  for (let n = 1; n <= GOAL; n++) paintSquare(c, n)
  paintGoal(c)
  paintPad(c)
  for (const [foot, top] of Object.entries(BOARDS[board].ladders)) paintLadder(c, cellXY(Number(foot)), cellXY(top))
  c.lineCap = c.lineJoin = 'round'
  ;[...SNAKES[board].values()].forEach((body, i) => {
    paintSnake(c, body, SNAKE_SKINS[(i + board) % SNAKE_SKINS.length])
  })
}

function paintSquare(c: Ctx, n: number) {
  const row = Math.floor((n - 1) / 10)
  const base = (n + row) % 2 ? LIGHT[row % 5] : DARK[(row + 2) % 5]
  const middle = cellXY(n)
  const [x, y] = [middle.x - CELL / 2, middle.y - CELL / 2]
  c.fillStyle = stops(c.createLinearGradient(x, y, x + CELL, y + CELL), { 0: shade(base, 8), 1: shade(base, -10) })
  c.fillRect(x, y, CELL, CELL)
  c.strokeStyle = 'rgba(90,60,30,0.25)'
  c.lineWidth = 1
  c.strokeRect(x + 0.5, y + 0.5, CELL - 1, CELL - 1)
  c.fillStyle = 'rgba(70,45,20,0.55)'
  c.font = 'bold 12px system-ui, sans-serif'
  c.textAlign = 'left'
  c.textBaseline = 'top'
  c.fillText(String(n), x + 4, y + 3)
}

function paintGoal(c: Ctx) {
  const { x, y } = cellXY(GOAL)
  c.fillStyle = 'rgba(255,215,64,0.55)'
  c.fillRect(x - CELL / 2 + 1, y - CELL / 2 + 1, CELL - 2, CELL - 2)
  c.fillStyle = '#b8860b'
  c.beginPath()
  for (const [right, down] of [
    [-14, 10],
    [-14, -6],
    [-7, 2],
    [0, -10],
    [7, 2],
    [14, -6],
    [14, 10],
  ])
    c.lineTo(x + right, y + down)
  c.fill()
}

function paintPad(c: Ctx) {
  fillBox(c, 14, 430, 36, 126, 10, 'rgba(0,0,0,0.25)')
  c.fillStyle = '#ffe9b0'
  centreText(c, 'bold 11px system-ui, sans-serif')
  c.fillText('START', 32, 420)
}

function line(c: Ctx, from: Point, to: Point, color: string, width: number, dx = 0, dy = dx) {
  c.strokeStyle = color
  c.lineWidth = width
  c.beginPath()
  c.moveTo(from.x + dx, from.y + dy)
  c.lineTo(to.x + dx, to.y + dy)
  c.stroke()
}

function paintLadder(c: Ctx, foot: Point, top: Point) {
  const [dx, dy] = [top.x - foot.x, top.y - foot.y]
  const length = Math.hypot(dx, dy)
  const rails = [10, -10].map(out => {
    const off = (p: Point) => ({ x: p.x - (out * dy) / length, y: p.y + (out * dx) / length })
    return [off(foot), off(top)]
  })
  c.lineCap = 'round'
  for (const [from, to] of rails) line(c, from, to, 'rgba(0,0,0,0.3)', 6, 3, 4)
  const gaps = Math.max(2, Math.floor(length / 17))
  for (let i = 1; i < gaps; i++) {
    const [left, right] = rails.map(([from]) => ({ x: from.x + (dx * i) / gaps, y: from.y + (dy * i) / gaps }))
    line(c, left, right, '#6d4318', 4.5)
    line(c, left, right, '#d9a35c', 2, 0, -1)
  }
  for (const [from, to] of rails) {
    line(c, from, to, '#5a3412', 6)
    line(c, from, to, '#c98b45', 3)
    line(c, from, to, 'rgba(255,230,180,0.6)', 1, -1)
  }
}

// Snakes

/** Half the body's width at a sample. */
const girth = (i: number) => 13 - (10 * i) / SEGMENTS

const headingAt = (body: readonly Point[], i: number) => {
  const [from, to] = [body[Math.max(0, i - 1)], body[Math.min(SEGMENTS, i + 1)]]
  return Math.atan2(to.y - from.y, to.x - from.x)
}

/** Fills a band along the body in one piece: see-through strokes would darken where they overlap. */
function fillAlong(c: Ctx, body: readonly Point[], half: (i: number) => number, dx: number, dy: number, color: string) {
  const edge = (side: number) =>
    body.map(({ x, y }, i) => {
      const normal = headingAt(body, i) + side
      return { x: x + dx + half(i) * Math.cos(normal), y: y + dy + half(i) * Math.sin(normal) }
    })
  c.fillStyle = color
  c.beginPath()
  for (const { x, y } of [...edge(TAU / 4), ...edge(-TAU / 4).reverse()]) c.lineTo(x, y)
  c.fill()
}

function paintSnake(c: Ctx, body: readonly Point[], [base, band]: string[]) {
  const segments = body.slice(1).map((to, i) => ({ from: body[i], to, i }))
  fillAlong(c, body, i => girth(i) + 1, 3, 4, 'rgba(0,0,0,0.28)')
  for (const { from, to, i } of segments) line(c, from, to, shade(base, -50), 2 * girth(i) + 2)
  for (const { from, to, i } of segments) line(c, from, to, Math.floor(i / 3) % 2 ? band : base, 2 * girth(i) - 1)
  c.fillStyle = 'rgba(0,0,0,0.22)'
  for (let i = 2; i < SEGMENTS - 2; i += 3) {
    const long = girth(i) / 2
    c.save()
    c.translate(body[i].x, body[i].y)
    c.rotate(headingAt(body, i))
    c.beginPath()
    c.moveTo(-long, 0)
    c.lineTo(0, -0.7 * long)
    c.lineTo(long, 0)
    c.lineTo(0, 0.7 * long)
    c.fill()
    c.restore()
  }
  fillAlong(c, body, i => Math.max(0.5, 0.2 * girth(i)), -2, -3, 'rgba(255,255,255,0.25)')

  c.save()
  c.translate(body[0].x, body[0].y)
  c.rotate(Math.atan2(body[0].y - body[3].y, body[0].x - body[3].x))
  paintHead(c, base)
  c.restore()
}

/** Looks to the right. */
function paintHead(c: Ctx, base: string) {
  c.strokeStyle = '#d50000'
  c.lineWidth = 2
  c.beginPath()
  c.moveTo(12, 0)
  c.lineTo(22, 0)
  c.lineTo(26, -4)
  c.moveTo(22, 0)
  c.lineTo(26, 4)
  c.stroke()

  oval(c, 0, 0, 16, 12, stops(c.createRadialGradient(2, -3, 2, 0, 0, 16), { 0: shade(base, 50), 1: shade(base, -30) }))
  stroke(c, shade(base, -60), 1.5)
  for (const side of [-1, 1]) {
    disc(c, 4, 6 * side, 4, '#fffde7')
    oval(c, 5, 6 * side, 1.4, 3, '#111')
    disc(c, 13, 3 * side, 1)
  }
}
