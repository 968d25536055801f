import { type Ctx, makeCanvas, type Picture, paste, ring, stops, stroke } from '../../../kit/basics/draw'
import { type Game, H, W } from '../rules'
import { drawHud } from './hud'
import { drawTarget } from './targets'
import { RING, type Ring, type View } from './view'

/** From one line of the grid to the next. */
const CELL = 50

export function makePainter(view: View) {
  const { ctx } = view.env
  const board = paintBoard()
  const grid = paintGrid()
  return (game: Game) => {
    const { t, missFlash } = view
    const drift = ((12 * t) % CELL) - CELL
    paste(ctx, board, 0, 0)
    paste(ctx, grid, drift, drift)
    if (missFlash > 0) {
      ctx.fillStyle = `rgba(255,40,60,${missFlash})`
      ctx.fillRect(0, 0, W, H)
    }
    for (const pop of view.pops) drawRing(ctx, pop)
    for (const target of game.targets) drawTarget(target, view)
    drawCrosshair(ctx, view)
    drawHud(game, view)
  }
}

function paintBoard(): Picture {
  return makeCanvas(W, H, ctx => {
    ctx.fillStyle = stops(ctx.createRadialGradient(W / 2, H / 2, 60, W / 2, H / 2, 520), { 0: '#2c2356', 1: '#0c0a1c' })
    ctx.fillRect(0, 0, W, H)
  })
}

function paintGrid(): Picture {
  const canvas = makeCanvas(W + CELL, H + CELL)
  const ctx = canvas.ctx
  ctx.fillStyle = 'rgba(150,140,255,0.09)'
  for (let x = 0; x < canvas.w; x += CELL) ctx.fillRect(x, 0, 1.5, canvas.h)
  for (let y = 0; y < canvas.h; y += CELL) ctx.fillRect(0, y, canvas.w, 1.5)
  return canvas
}

function drawRing(ctx: Ctx, { x, y, r, t, c }: Ring) {
  const left = 1 - t / RING
  ctx.globalAlpha = left
  ring(ctx, { x, y }, r + 40 * (1 - left), c, 6 * left)
  ctx.globalAlpha = 1
}

function drawCrosshair(ctx: Ctx, { aim, recoil }: View) {
  const r = 12 + 6 * recoil
  ctx.beginPath()
  ctx.arc(aim.x, aim.y, r, 0, 7)
  for (const [dx, dy] of [
    [1, 0],
    [-1, 0],
    [0, 1],
    [0, -1],
  ]) {
    ctx.moveTo(aim.x + dx * (r - 3), aim.y + dy * (r - 3))
    ctx.lineTo(aim.x + dx * (r + 8), aim.y + dy * (r + 8))
  }
  ctx.lineCap = 'round'
  // A dark edge keeps it visible on white rings.
  for (const [width, color] of [
    [5, 'rgba(6,10,30,0.6)'],
    [2.5, '#5ff4ff'],
  ] as const) {
    stroke(ctx, color, width)
  }
}
