import { at, type Ctx, fillBox, paste, upright } from '../../../kit/basics/draw'
import { plural } from '../../../kit/basics/number'
import { STREAK } from '../sim/game'
import { frightTime } from '../sim/pace'
import type { Game } from '../sim/state'
import { drawMuncher, drawRobot } from './actors'
import { drawFood, drawFrost, drawGem } from './items'
import { GOLD, H, ICE, MINT, NIGHT, TOP, W } from './screen'
import type { View } from './view'

const GREY = '#8f9bc4'
/** Where the big texts stand. */
const MIDDLE = 324

export function drawGame(ctx: Ctx, game: Game, view: View) {
  ctx.fillStyle = NIGHT
  ctx.fillRect(0, 0, W, H)
  if (game.phase === 'clear' && Math.floor(6 * game.phaseT) % 2) ctx.globalAlpha = 0.35
  paste(ctx, view.maze, 0, 0)
  ctx.globalAlpha = 1
  drawFood(ctx, game.grid, view.time)
  if (game.bonus) drawGem(ctx, game.bonus, view.time)
  if (game.frost) drawFrost(ctx, game.frost, view.time)
  for (const robot of game.robots) drawRobot(ctx, robot, game, view.time)
  drawMuncher(ctx, game, view)
  drawBand(ctx, game, view)
  if (game.phase === 'ready') drawReady(ctx, game, view)
  if (game.level === 1 && view.hintT > 0) drawHint(ctx, view)
  if (game.phase === 'clear') view.text('MAZE CLEARED!', W / 2, MIDDLE, 22, MINT)
  if (game.phase === 'play') drawPlay(ctx, game, view)
  drawProgress(ctx, game)
  if (view.goT > 0) drawGo(ctx, view)
}

function drawBand(ctx: Ctx, game: Game, { text, best }: View) {
  ctx.fillStyle = upright(ctx, 0, 44, '#151a38', '#0b0d1f')
  ctx.fillRect(0, 0, W, 44)
  ctx.fillStyle = MINT
  ctx.fillRect(0, 43, W, 1)
  text(String(game.score).padStart(6, '0'), 14, 17, 18, '#fff', 'left', 'monospace')
  text(`BEST LV ${Math.max(1, best.value)}`, 14, 35, 11, GREY, 'left')
  text(`LEVEL ${game.level}`, W / 2, 17, 18, GOLD)
  text(`${plural(game.pellets, 'pellet')} left`, W / 2, 33, 11, GREY)
  ctx.fillStyle = MINT
  for (let life = 0; life < Math.min(6, game.lives); life++) {
    ctx.beginPath()
    ctx.moveTo(576 - 26 * life, 24)
    ctx.arc(576 - 26 * life, 24, 9, Math.PI + 0.6, Math.PI - 0.6)
    ctx.fill()
  }
}

/** Runs `paint` with the middle of the maze as its origin, scaled. */
function scaled(ctx: Ctx, scale: number, paint: () => void) {
  at(ctx, { x: W / 2, y: MIDDLE }, () => {
    ctx.scale(scale, scale)
    paint()
  })
}

function drawReady(ctx: Ctx, { level, lives, score, phaseT }: Game, { text }: View) {
  const first = level === 1 && lives === 3 && score === 0
  scaled(ctx, 1 + 0.06 * Math.sin(6 * phaseT), () => text(first ? 'READY?' : `LEVEL ${level}`, 0, 0, 22, GOLD))
}

function drawGo(ctx: Ctx, { goT, text }: View) {
  const left = goT / 0.6
  ctx.globalAlpha = left
  scaled(ctx, 1 + 0.8 * (1 - left), () => text('GO!', 0, 0, 26, MINT))
  ctx.globalAlpha = 1
}

function drawHint(ctx: Ctx, { hintT, text }: View) {
  ctx.globalAlpha = Math.min(1, hintT)
  fillBox(ctx, 60, 358, 480, 28, 10, 'rgba(0,0,0,0.65)')
  text('Arrows / swipe to steer · glowing cores let you eat robots', W / 2, 372, 13, '#d8fff4')
  ctx.globalAlpha = 1
}

function drawPlay(ctx: Ctx, game: Game, { time, text }: View) {
  if (game.frightT > 0) {
    ctx.fillStyle = 'rgba(20,24,80,0.8)'
    ctx.fillRect(239, 39, 122, 5)
    ctx.fillStyle = game.frightT < 2 && Math.floor(8 * time) % 2 ? '#e8ecff' : '#5a78ff'
    ctx.fillRect(240, 40, (120 * game.frightT) / frightTime(game.level), 3)
  }
  if (game.frozenT > 0) {
    ctx.fillStyle = 'rgba(159,240,255,0.08)'
    ctx.fillRect(0, TOP, W, H - TOP)
    text(`FROZEN ${game.frozenT.toFixed(1)}`, 432, 35, 11, ICE, 'right')
  }
  if (game.streak >= STREAK) text(`STREAK x2 (${game.streak})`, 100, 35, 11, GOLD, 'left')
}

function drawProgress(ctx: Ctx, { eaten, pellets }: Game) {
  ctx.fillStyle = 'rgba(255,255,255,0.08)'
  ctx.fillRect(240, 42, 120, 2)
  ctx.fillStyle = MINT
  ctx.fillRect(240, 42, (120 * eaten) / (pellets + eaten), 2)
}
