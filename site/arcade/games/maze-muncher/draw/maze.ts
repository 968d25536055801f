import { type Ctx, makeCanvas, type Picture, setShadow, stops, upright } from '../../../kit/basics/draw'
import { COLS, mazeOf, ROWS } from '../sim/maze'
import { CELL, H, NIGHT, TOP, W } from './screen'

/** How far the neon runs inside the walls. */
const INSET = 4

/** The maze without what can be eaten: painted once a level, then copied. */
export function buildMaze(level: number): Picture {
  return makeCanvas(W, H, ctx => {
    const hue = (200 + 47 * (level - 1)) % 360
    const { rows } = mazeOf(level)
    paintBackdrop(ctx, hue)
    paintWalls(ctx, rows, hue)
    paintNeon(ctx, rows, hue)
    ctx.fillStyle = 'rgba(255,255,255,0.03)'
    ctx.fillRect(9 * CELL, TOP + 9 * CELL, 7 * CELL, CELL)
    ctx.fillStyle = '#ff7bd5'
    ctx.fillRect(286, 250, 28, 4)
  })
}

function paintBackdrop(ctx: Ctx, hue: number) {
  ctx.fillStyle = stops(ctx.createRadialGradient(W / 2, H / 2, 40, W / 2, H / 2, 450), {
    0: `hsl(${hue},45%,9%)`,
    1: NIGHT,
  })
  ctx.fillRect(0, 0, W, H)
  ctx.strokeStyle = `hsla(${hue},80%,60%,0.05)`
  ctx.beginPath()
  for (let x = 0; x <= W; x += CELL) {
    ctx.moveTo(x, TOP)
    ctx.lineTo(x, H)
  }
  for (let y = TOP; y <= H; y += CELL) {
    ctx.moveTo(0, y)
    ctx.lineTo(W, y)
  }
  ctx.stroke()
  for (let star = 0; star < 60; star++) {
    ctx.fillStyle = `rgba(255,255,255,${0.35 * Math.random()})`
    ctx.fillRect(W * Math.random(), TOP + (H - TOP) * Math.random(), 1.5, 1.5)
  }
}

function paintWalls(ctx: Ctx, rows: string[], hue: number) {
  for (let y = 0; y < ROWS; y++) {
    const top = TOP + CELL * y
    ctx.fillStyle = upright(ctx, top, top + CELL, `hsl(${hue},60%,14%)`, `hsl(${hue},60%,7%)`)
    for (let x = 0; x < COLS; x++) if (rows[y][x] === '#') ctx.fillRect(CELL * x, top, CELL, CELL)
  }
}

/** A line along every side of a wall that faces open ground; neighbours join into one tube. */
function paintNeon(ctx: Ctx, rows: string[], hue: number) {
  const open = (x: number, y: number) => x >= 0 && x < COLS && y >= 0 && y < ROWS && !'#H'.includes(rows[y][x])
  ctx.save()
  ctx.beginPath()
  for (let y = 0; y < ROWS; y++) {
    for (let x = 0; x < COLS; x++) {
      if (rows[y][x] !== '#') continue
      const up = open(x, y - 1)
      const down = open(x, y + 1)
      const left = open(x - 1, y)
      const right = open(x + 1, y)
      const x1 = CELL * x + (left ? INSET : 0)
      const x2 = CELL * (x + 1) - (right ? INSET : 0)
      const y1 = TOP + CELL * y + (up ? INSET : 0)
      const y2 = TOP + CELL * (y + 1) - (down ? INSET : 0)
      const line = (fromX: number, fromY: number, toX: number, toY: number) => {
        ctx.moveTo(fromX, fromY)
        ctx.lineTo(toX, toY)
      }
      if (up) line(x1, y1, x2, y1)
      if (down) line(x1, y2, x2, y2)
      if (left) line(x1, y1, x1, y2)
      if (right) line(x2, y1, x2, y2)
      // Where two lines meet around this cell's corner, it closes the tube.
      for (const dx of [-1, 1]) {
        for (const dy of [-1, 1]) {
          if ((dx < 0 ? left : right) || (dy < 0 ? up : down) || !open(x + dx, y + dy)) continue
          const edgeX = CELL * (dx < 0 ? x : x + 1)
          const edgeY = TOP + CELL * (dy < 0 ? y : y + 1)
          line(edgeX, edgeY - INSET * dy, edgeX - INSET * dx, edgeY - INSET * dy)
          ctx.lineTo(edgeX - INSET * dx, edgeY)
        }
      }
    }
  }
  ctx.lineCap = 'round'
  ctx.lineWidth = 3
  ctx.strokeStyle = `hsl(${hue},100%,62%)`
  setShadow(ctx, `hsl(${hue},100%,60%)`, 10)
  ctx.stroke()
  ctx.lineWidth = 1
  ctx.strokeStyle = `hsl(${hue},100%,88%)`
  setShadow(ctx, 'transparent', 0)
  ctx.stroke()
  ctx.restore()
}
