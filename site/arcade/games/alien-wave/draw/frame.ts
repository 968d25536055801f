import { type Ctx, disc, fillBox, line, paste, stops } from '../../../kit/basics/draw'
import { back } from '../../../kit/basics/ease'
import { TAU } from '../../../kit/basics/number'
import { hash } from '../../../kit/basics/random'
import { drawFlame } from '../../../kit/paint/light'
import type { Star } from '../../../kit/paint/stars'
import { drawCapsule } from '../../../kit/play/capsule'
import { fadingText } from '../../../kit/play/hud'
import { DOWN } from '../../../kit/play/steer'
import { type Alien, BLOCK, type Block } from '../formation'
import { BOSS_Y, type Boss, CARD, type Game, GROUND, H, MUZZLE, PU, PY, raging, type Saucer, W } from '../rules'
import { drawHud } from './hud'
import { drawBody, drawHull, drawSaucerBody, drawShipBody, EYES } from './sprites'
import { DEPTHS, type View } from './view'

export function drawGame(ctx: Ctx, game: Game, view: View) {
  paste(ctx, view.sky, 0, 0)
  drawStars(ctx, view.stars)
  paste(ctx, view.ground, 0, GROUND - 1)
  drawShields(ctx, game.shields)
  for (const alien of game.aliens) drawAlien(ctx, alien, game, arrival(game, alien))
  for (const diver of game.divers) drawAlien(ctx, diver, game, 1, diver.t)
  if (game.boss) drawBoss(ctx, game.boss, game)
  if (game.ufo) drawSaucer(ctx, game.ufo, game.time)
  for (const drop of game.drops) drawCapsule(view.env, drop, PU)
  drawShots(ctx, game)
  drawBombs(ctx, game)
  drawShip(ctx, game)
  drawHud(ctx, game, view)
  if (game.wave === 1) {
    const hint = '← → move · Space fire · hold to auto-fire on touch · hits in a row build a combo'
    fadingText(view.env, view.hintT, hint, W / 2, H - 12, 13, '#cfe')
  }
}

function drawStars(ctx: Ctx, stars: Star[]) {
  ctx.fillStyle = '#fff'
  for (const { x, y, depth } of stars) {
    const layer = DEPTHS.indexOf(depth) + 1
    ctx.globalAlpha = 0.25 * layer
    ctx.fillRect(x, y, 0.6 * layer, 0.6 * layer)
  }
  ctx.globalAlpha = 1
}

function drawShields(ctx: Ctx, shields: Block[]) {
  for (const hp of [2, 1]) {
    const blocks = shields.filter(block => block.hp === hp)
    ctx.fillStyle = hp === 2 ? '#4cd137' : '#2d7d22'
    for (const { x, y } of blocks) ctx.fillRect(x, y, BLOCK, BLOCK)
    ctx.fillStyle = hp === 2 ? '#a2f58f' : '#4f9c42'
    for (const { x, y } of blocks) ctx.fillRect(x, y, BLOCK, 1.5)
  }
}

// Aliens

/** Column by column a new formation pops into view: the size of this alien, up to 1. */
function arrival(game: Game, alien: Alien): number {
  const seconds = CARD - game.banner - 0.0006 * alien.x - 0.05 * alien.row
  return game.banner === 0 || seconds >= 0.3 ? 1 : seconds <= 0 ? 0 : back(seconds / 0.3)
}

/** `diving`: the seconds since it left the formation. */
function drawAlien(ctx: Ctx, alien: Alien, game: Game, size: number, diving?: number) {
  const { x, y, row, type, hp, hit } = alien
  if (size <= 0) return
  ctx.save()
  ctx.translate(x, y)
  if (size !== 1) ctx.scale(size, size)
  if (diving !== undefined) ctx.rotate(0.4 * Math.sin(3 * diving))
  drawBody(ctx, row, type, game.frame, hit > 0 ? 'white' : hp > 1 ? 'armoured' : 'plain', 0, 0)
  // The pupils look at the ship.
  const dx = game.player.x - x
  const dy = PY - y
  const far = Math.hypot(dx, dy) || 1
  ctx.fillStyle = diving === undefined ? '#fff' : '#ff3030'
  for (const side of [-1, 1]) ctx.fillRect(side * EYES[type].x + dx / far - 1, EYES[type].y + dy / far - 1, 2, 2)
  ctx.restore()
}

function drawBoss(ctx: Ctx, boss: Boss, { time }: Game) {
  const y = BOSS_Y - 120 * boss.enter
  if (raging(boss)) {
    const reach = 78 + 8 * Math.sin(9 * time)
    ctx.save()
    ctx.translate(boss.x, y)
    ctx.scale(1, 0.5)
    ctx.fillStyle = stops(ctx.createRadialGradient(0, 0, 30, 0, 0, reach), {
      0: 'rgba(255,40,60,0.6)',
      1: 'rgba(255,40,60,0)',
    })
    disc(ctx, 0, 0, reach)
    ctx.restore()
  }
  drawHull(ctx, boss.x, y, boss.hit > 0)
  for (let i = 0; i < 9; i++) {
    const angle = Math.PI * (0.08 + (0.84 * i) / 8)
    ctx.fillStyle = Math.floor(6 * time + i) % 3 ? '#5c1a50' : '#fff3a0'
    disc(ctx, boss.x + 53 * Math.cos(angle), y + 2 + 10 * Math.sin(angle), 2.4)
  }
  fillBox(ctx, W / 2 - 152, 40, 304, 14, 6, 'rgba(0,0,0,0.55)')
  fillBox(ctx, W / 2 - 150, 42, (300 * boss.hp) / boss.max, 10, 4, '#ff6bd6')
}

function drawSaucer(ctx: Ctx, { x }: Saucer, time: number) {
  drawSaucerBody(ctx, x, 52)
  for (let i = 0; i < 5; i++) {
    disc(ctx, x + 9 * (i - 2), 54.5 - 0.6 * Math.abs(i - 2), 1.7, Math.floor(8 * time) % 5 === i ? '#fff' : '#ffc048')
  }
}

// What flies

function drawShots(ctx: Ctx, { shots }: Game) {
  for (const { x, y, vx } of shots) {
    line(ctx, 'rgba(90,240,255,0.22)', 5, x, y, x - 0.05 * vx, y + 29)
    ctx.fillStyle = '#b8fbff'
    ctx.fillRect(x - 1.5, y - 6, 3, 12)
  }
}

function drawBombs(ctx: Ctx, { bombs, time }: Game) {
  ctx.strokeStyle = '#ffdd59'
  ctx.lineWidth = 2
  ctx.beginPath()
  for (const { x, y } of bombs) {
    const side = Math.floor(14 * time) % 2 ? 3 : -3
    ctx.moveTo(x + side, y - 8)
    ctx.lineTo(x - side, y - 3)
    ctx.lineTo(x + side, y + 2)
    ctx.lineTo(x - side, y + 7)
  }
  ctx.stroke()
}

function drawShip(ctx: Ctx, { player, time, muzzle, tripleT, bubble }: Game) {
  if (player.dead > 0 || (player.inv > 0 && Math.floor(12 * time) % 2 === 0)) return
  ctx.save()
  ctx.translate(player.x, PY)
  ctx.rotate(0.08 * player.tilt)
  drawFlame(ctx, { x: 0, y: 11 }, DOWN, 6 + 6 * hash(Math.floor(40 * time)))
  drawShipBody(ctx, tripleT > 0)
  if (muzzle > 0) disc(ctx, 0, -20, (6 * muzzle) / MUZZLE, '#e6ffff')
  ctx.restore()
  if (bubble > 0) {
    ctx.strokeStyle = `rgba(72,219,251,${0.4 + 0.2 * Math.sin(6 * time)})`
    ctx.lineWidth = 2 + bubble
    ctx.beginPath()
    ctx.ellipse(player.x, PY, 32, 24, 0, 0, TAU)
    ctx.stroke()
  }
}
