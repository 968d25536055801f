/*
 * Paints the complete picture of one board, from the felt at the back to the snakes on top.
 * `paintBoard` fixes the order of the layers, and each later one covers what lies below, so snakes
 * cross over ladders. A ladder is built from its two end points, while a snake follows a list of
 * sampled points that runs from head to tail. The width and heading at each sample shape the body,
 * its markings and the head.
 */
import { at, type Ctx, centreText, disc, fillBox, oval, polygon, shade, stops, stroke } from '../../kit/basics/draw'
import type { Point } from '../../kit/basics/geometry'
import { TAU } from '../../kit/basics/number'
import { feltTexture, woodGrain } from '../../kit/table/textures'
import { CELL, cellXY, LEFT, SEGMENTS, SIDE, SNAKES, TOP } from './places'
import { BOARDS, GOAL } from './rules'

/**
 * Both lists are picked by row, modulo five, so they need the same length.
 */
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
export function paintBoard(ctx: Ctx, w: number, h: number, board: number) {
  feltTexture(ctx, 0, 0, w, h, '#2d5a3a', 21)
  woodGrain(ctx, 8, 18, 584, 564, '#8a5a2b', 3)
  ctx.fillStyle = 'rgba(0,0,0,0.35)'
  ctx.fillRect(LEFT - 4, TOP - 4, SIDE + 8, SIDE + 8)
  for (let n = 1; n <= GOAL; n++) paintSquare(ctx, n)
  paintGoal(ctx)
  paintPad(ctx)
  // Object keys arrive as strings, hence `Number(foot)`; the values are square numbers already.
  for (const [foot, top] of Object.entries(BOARDS[board].ladders)) paintLadder(ctx, cellXY(Number(foot)), cellXY(top))
  // A snake's body is stroked as separate pieces, and round caps close the wedges between them at
  // bends.
  ctx.lineCap = ctx.lineJoin = 'round'
  ;[...SNAKES[board].values()].forEach((body, i) => {
    // Adding the board number starts each board with a different skin.
    paintSnake(ctx, body, SNAKE_SKINS[(i + board) % SNAKE_SKINS.length])
  })
}

function paintSquare(ctx: Ctx, n: number) {
  const row = Math.floor((n - 1) / 10)
  // The parity flips with each number, so consecutive squares in a row alternate. Square 12 is in
  // row 1: 12 + 1 is odd, giving LIGHT[1]; square 11 gives an even sum and DARK[3].
  const base = (n + row) % 2 ? LIGHT[row % 5] : DARK[(row + 2) % 5]
  const middle = cellXY(n)
  const [x, y] = [middle.x - CELL / 2, middle.y - CELL / 2]
  ctx.fillStyle = stops(ctx.createLinearGradient(x, y, x + CELL, y + CELL), { 0: shade(base, 8), 1: shade(base, -10) })
  ctx.fillRect(x, y, CELL, CELL)
  ctx.strokeStyle = 'rgba(90,60,30,0.25)'
  ctx.lineWidth = 1
  // The half-unit inset keeps the one-unit line wholly within its own square.
  ctx.strokeRect(x + 0.5, y + 0.5, CELL - 1, CELL - 1)
  ctx.fillStyle = 'rgba(70,45,20,0.55)'
  ctx.font = 'bold 12px system-ui, sans-serif'
  ctx.textAlign = 'left'
  ctx.textBaseline = 'top'
  ctx.fillText(String(n), x + 4, y + 3)
}

function paintGoal(ctx: Ctx) {
  at(ctx, cellXY(GOAL), () => {
    ctx.fillStyle = 'rgba(255,215,64,0.55)'
    ctx.fillRect(1 - CELL / 2, 1 - CELL / 2, CELL - 2, CELL - 2)
    // A crown.
    polygon(ctx, '#b8860b', -14, 10, -14, -6, -7, 2, 0, -10, 7, 2, 14, -6, 14, 10)
  })
}

function paintPad(ctx: Ctx) {
  fillBox(ctx, 14, 430, 36, 126, 10, 'rgba(0,0,0,0.25)')
  ctx.fillStyle = '#ffe9b0'
  centreText(ctx, 'bold 11px system-ui, sans-serif')
  ctx.fillText('START', 32, 420)
}

/**
 * With `dy` left out, the shift is diagonal: passing -1 moves the line one unit left and up.
 */
function line(ctx: Ctx, from: Point, to: Point, color: string, width: number, dx = 0, dy = dx) {
  ctx.strokeStyle = color
  ctx.lineWidth = width
  ctx.beginPath()
  ctx.moveTo(from.x + dx, from.y + dy)
  ctx.lineTo(to.x + dx, to.y + dy)
  ctx.stroke()
}

function paintLadder(ctx: Ctx, foot: Point, top: Point) {
  const [dx, dy] = [top.x - foot.x, top.y - foot.y]
  const length = Math.hypot(dx, dy)
  const rails = [10, -10].map(out => {
    // Turns the ladder's direction by a quarter and scales it to 10 units. A ladder running (30,
    // -40) has length 50, so one rail is shifted by (8, 6) and the other by (-8, -6).
    const off = (p: Point) => ({ x: p.x - (out * dy) / length, y: p.y + (out * dx) / length })
    return [off(foot), off(top)]
  })
  ctx.lineCap = 'round'
  for (const [from, to] of rails) line(ctx, from, to, 'rgba(0,0,0,0.3)', 6, 3, 4)
  // Aims at a rung about every 17 units: a length of 170 gives 10 gaps and 9 rungs. The minimum of
  // two gaps guarantees one rung.
  const gaps = Math.max(2, Math.floor(length / 17))
  for (let i = 1; i < gaps; i++) {
    const [left, right] = rails.map(([from]) => ({ x: from.x + (dx * i) / gaps, y: from.y + (dy * i) / gaps }))
    line(ctx, left, right, '#6d4318', 4.5)
    line(ctx, left, right, '#d9a35c', 2, 0, -1)
  }
  // The rails come after the rungs to cover their ends.
  for (const [from, to] of rails) {
    line(ctx, from, to, '#5a3412', 6)
    line(ctx, from, to, '#c98b45', 3)
    line(ctx, from, to, 'rgba(255,230,180,0.6)', 1, -1)
  }
}

// Snakes

/** Half the body's width at a sample. */
const girth = (i: number) => 13 - (10 * i) / SEGMENTS

const headingAt = (body: readonly Point[], i: number) => {
  // Takes the direction between both neighbours, which smooths the bends. At either end the index
  // is clamped and the sample itself stands in for the missing neighbour.
  const [from, to] = [body[Math.max(0, i - 1)], body[Math.min(SEGMENTS, i + 1)]]
  return Math.atan2(to.y - from.y, to.x - from.x)
}

/** Fills a band along the body in one piece: see-through strokes would darken where they overlap. */
function fillAlong(
  ctx: Ctx,
  body: readonly Point[],
  half: (i: number) => number,
  dx: number,
  dy: number,
  color: string,
) {
  const edge = (side: number) =>
    body.map(({ x, y }, i) => {
      const normal = headingAt(body, i) + side
      return { x: x + dx + half(i) * Math.cos(normal), y: y + dy + half(i) * Math.sin(normal) }
    })
  ctx.fillStyle = color
  ctx.beginPath()
  // One edge runs from head to tail and the other back, so the outline closes without crossing
  // itself. On an empty path the first `lineTo` acts as a `moveTo`.
  for (const { x, y } of [...edge(TAU / 4), ...edge(-TAU / 4).reverse()]) ctx.lineTo(x, y)
  ctx.fill()
}

function paintSnake(ctx: Ctx, body: readonly Point[], [base, band]: string[]) {
  const segments = body.slice(1).map((to, i) => ({ from: body[i], to, i }))
  fillAlong(ctx, body, i => girth(i) + 1, 3, 4, 'rgba(0,0,0,0.28)')
  // The dark outline needs a pass of its own: drawn piece by piece with the colour, each outline
  // would cover the end of the piece before. It is 3 units wider, which leaves a rim of 1.5 on
  // both sides.
  for (const { from, to, i } of segments) line(ctx, from, to, shade(base, -50), 2 * girth(i) + 2)
  // The colour changes after three segments: 0 to 2 are base, 3 to 5 band.
  for (const { from, to, i } of segments) line(ctx, from, to, Math.floor(i / 3) % 2 ? band : base, 2 * girth(i) - 1)
  ctx.fillStyle = 'rgba(0,0,0,0.22)'
  for (let i = 2; i < SEGMENTS - 2; i += 3) {
    const long = girth(i) / 2
    ctx.save()
    ctx.translate(body[i].x, body[i].y)
    ctx.rotate(headingAt(body, i))
    polygon(ctx, -long, 0, 0, -0.7 * long, long, 0, 0, 0.7 * long)
    ctx.restore()
  }
  fillAlong(ctx, body, i => Math.max(0.5, 0.2 * girth(i)), -2, -3, 'rgba(255,255,255,0.25)')

  ctx.save()
  ctx.translate(body[0].x, body[0].y)
  // Measured from the fourth sample to the first, so the head points away from the body.
  ctx.rotate(Math.atan2(body[0].y - body[3].y, body[0].x - body[3].x))
  paintHead(ctx, base)
  ctx.restore()
}

/** Looks to the right. */
function paintHead(ctx: Ctx, base: string) {
  // The tongue starts at 12, inside the head that reaches to 16, and is drawn first so that its
  // root is hidden.
  ctx.strokeStyle = '#d50000'
  ctx.lineWidth = 2
  ctx.beginPath()
  ctx.moveTo(12, 0)
  ctx.lineTo(22, 0)
  ctx.lineTo(26, -4)
  ctx.moveTo(22, 0)
  ctx.lineTo(26, 4)
  ctx.stroke()

  oval(
    ctx,
    0,
    0,
    16,
    12,
    stops(ctx.createRadialGradient(2, -3, 2, 0, 0, 16), { 0: shade(base, 50), 1: shade(base, -30) }),
  )
  stroke(ctx, shade(base, -60), 1.5)
  for (const side of [-1, 1]) {
    disc(ctx, 4, 6 * side, 4, '#fffde7')
    oval(ctx, 5, 6 * side, 1.4, 3, '#111')
    disc(ctx, 13, 3 * side, 1)
  }
}
