import type { Env } from '../../../contract'
import { at, type Ctx, fillBox, oval, paste } from '../../../kit/basics/draw'
import { ease, lerp } from '../../../kit/basics/ease'
import { clamp, wrap } from '../../../kit/basics/number'
import { hash } from '../../../kit/basics/random'
import { textIn } from '../../../kit/basics/text'
import { drawFly, drawFrog, drawLog } from '../../../kit/paint/river'
import type { Best } from '../../../kit/play/hud'
import { type Lane, sunk, type Thing, W, warned } from '../lanes'
import { CELL, DYING, type Game, HOP, maxTime, multiplier, ROW_MEDIAN, ROW_START, SLOTS } from '../rules'
import { field, RIVER } from './field'
import { drawCar, drawSnake, drawSplat, drawTurtle, drawWatch } from './figures'

/** In two halves: the critter waits between them. */
const HINT = ['Arrows / swipe to hop · ride logs & turtles', '(red turtles dive!) · flies & stopwatches help']
const BOTTOM = 14 * CELL

/** The middle of a row, in pixels. */
export const rowY = (row: number) => row * CELL + CELL / 2

/** What only the screen knows; the times count down, in seconds. */
export type View = {
  env: Env
  t: number
  hintT: number
  message: string
  messageT: number
  best: Best
}

export const makeView = (env: Env, best: Best): View => ({
  env,
  t: 0,
  hintT: 6,
  message: 'Fill all 5 burrows!',
  messageT: 2.5,
  best,
})

export function advanceView(view: View, dt: number) {
  view.t += dt
  view.hintT -= dt
  view.messageT -= dt
}

export function say(view: View, message: string, seconds: number) {
  view.message = message
  view.messageT = seconds
}

export function drawGame(ctx: Ctx, game: Game, view: View) {
  const { t } = view
  paste(ctx, field(), 0, 0)
  drawWater(ctx, game, t)
  for (const slot of game.homes) at(ctx, { x: SLOTS[slot], y: 62 }, () => drawFrog(ctx, false))
  if (game.fly) drawFly(ctx, SLOTS[game.fly.slot] + 4 * Math.sin(3 * t), 54 + 4 * Math.sin(5 * t), t)
  for (const lane of game.lanes) for (const thing of lane.things) drawThing(ctx, lane, thing, t)
  // The bands lie on the ground: nothing that matters hides behind them.
  drawBand(ctx, ROW_MEDIAN, 2 * view.messageT, y => view.env.text(view.message, W / 2, y, 22, '#ffe48a'))
  drawBand(ctx, ROW_START, game.level === 1 ? view.hintT : 0, y => {
    textIn(view.env, W / 2 - 38, HINT[0], W / 2 - 28, y, 15, '#fff', 'right')
    textIn(view.env, W / 2 - 38, HINT[1], W / 2 + 28, y, 15, '#fff', 'left')
  })
  const { watch, snake } = game
  if (watch && (watch.t > 2 || Math.floor(8 * watch.t) % 2)) drawWatch(ctx, watch.x, rowY(ROW_MEDIAN), t)
  if (snake) drawSnake(ctx, snake.x, rowY(ROW_MEDIAN), snake.dir, t)
  drawHero(ctx, game)
  if (game.slow > 0) {
    ctx.fillStyle = `rgba(70,150,255,${0.18 * Math.min(1, 3 * game.slow)})`
    ctx.fillRect(0, CELL / 2, W, BOTTOM - CELL / 2)
  }
  drawHud(ctx, game, view)
}

/** Ripples that drift with each lane. */
function drawWater(ctx: Ctx, { lanes }: Game, t: number) {
  ctx.strokeStyle = 'rgba(190,235,255,0.3)'
  ctx.lineWidth = 1.5
  ctx.beginPath()
  for (const { row, dir, speed, kind } of lanes) {
    if (kind === 'car') continue
    for (let i = 0; i < 9; i++) {
      const x = wrap(W * hash(17 * row + i) + 0.35 * dir * speed * t, W + 40) - 30
      const y = RIVER + (row - 2) * CELL + 6 + 28 * hash(31 * row + i)
      ctx.moveTo(x, y)
      ctx.quadraticCurveTo(x + 6, y - 3 - Math.sin(2 * t + i), x + 12, y)
      ctx.quadraticCurveTo(x + 18, y + 3, x + 24, y)
    }
  }
  ctx.stroke()
}

function drawThing(ctx: Ctx, { kind, row, dir, col }: Lane, thing: Thing, t: number) {
  if (thing.x > W + 40 || thing.x + thing.w < -40) return
  ctx.save()
  ctx.translate(thing.x + thing.w / 2, rowY(row))
  if (kind === 'log') {
    ctx.translate(0, Math.sin(2 * t + thing.phase))
    drawLog(ctx, thing.w)
  } else {
    ctx.scale(dir, 1)
    if (kind === 'car') drawCar(ctx, thing.w, col!)
    else drawRaft(ctx, thing, t)
  }
  ctx.restore()
}

function drawRaft(ctx: Ctx, raft: Thing, t: number) {
  const count = Math.round(raft.w / CELL)
  const under = sunk(raft)
  const red = !under && warned(raft)
  if (under) ctx.globalAlpha = 0.22
  ctx.translate(red ? 1.5 * Math.sin(60 * t) : 0, 0)
  for (let i = 0; i < count; i++) {
    const x = (i + 0.5) * (raft.w / count) - raft.w / 2
    ctx.translate(x, 0)
    drawTurtle(ctx, Math.sin(5 * t + i + raft.phase), red)
    ctx.translate(-x, 0)
  }
}

function drawHero(ctx: Ctx, { critter, dying, death }: Game) {
  const { x, row, hop, face, from } = critter
  if (death) {
    if (death === 'water') return
    ctx.globalAlpha = clamp(dying / DYING, 0, 1)
    drawSplat(ctx, x, rowY(row))
    ctx.globalAlpha = 1
    return
  }
  const left = hop / HOP
  const way = ease(1 - left)
  const up = Math.sin(Math.PI * left)
  at(ctx, { x: lerp(from.x, x, way), y: rowY(lerp(from.row, row, way)) }, () => {
    oval(ctx, 1, 7 + 3 * up, 14 - 3 * up, 8 - 2 * up, 'rgba(0,0,0,0.28)')
    ctx.translate(0, -9 * up)
    ctx.scale(1 + 0.2 * left, 1 + 0.2 * left)
    ctx.rotate(Math.atan2(face.x, -face.y))
    drawFrog(ctx, left > 0.15)
  })
}

function drawHud(ctx: Ctx, game: Game, view: View) {
  const { env, t } = view
  env.text(`HOMES ${game.homes.length}/5`, 14, 10, 14, '#a8ffc2', 'left')
  if (game.streak > 0) env.text(`STREAK x${multiplier(game.streak)}`, W / 2, 10, 14, '#ffd84f')
  if (game.slow > 0) env.text(`SLOW-MO ${game.slow.toFixed(1)}`, W - 14, 10, 14, '#6fd3ff', 'right')

  for (let i = 0; i < game.lives; i++) {
    at(ctx, { x: 26 + 28 * i, y: BOTTOM + 20 }, () => {
      ctx.scale(0.65, 0.65)
      drawFrog(ctx, false)
    })
  }
  const best = Math.max(view.best.value, game.level)
  env.text(`LEVEL ${game.level}  ·  BEST ${best}`, W / 2 - 60, BOTTOM + 21, 15, '#dfe8f5')
  env.text('TIME', W - 222, BOTTOM + 21, 14, '#dfe8f5', 'right')
  const share = Math.max(0, game.timer / maxTime(game))
  fillBox(ctx, W - 214, BOTTOM + 13, 200, 14, 7, 'rgba(255,255,255,0.13)')
  ctx.fillStyle = game.timer >= 8 ? '#2ed573' : Math.floor(6 * t) % 2 ? '#ff4757' : '#ff9f43'
  fillBox(ctx, W - 214, BOTTOM + 13, 200 * share, 14, 7)
}

/** Writes on a dark band over a whole row. */
function drawBand(ctx: Ctx, row: number, alpha: number, write: (y: number) => void) {
  if (alpha <= 0) return
  ctx.globalAlpha = Math.min(1, alpha)
  ctx.fillStyle = 'rgba(8,14,24,0.78)'
  ctx.fillRect(0, row * CELL, W, CELL)
  write(rowY(row) + 1)
  ctx.globalAlpha = 1
}
