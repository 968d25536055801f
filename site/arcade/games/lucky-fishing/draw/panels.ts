/** What is written and measured over the lake. */
import type { Env } from '../../../contract'
import { fillBox, stops, stroke } from '../../../kit/basics/draw'
import { back } from '../../../kit/basics/ease'
import { inside, type Rect } from '../../../kit/basics/geometry'
import { clamp } from '../../../kit/basics/number'
import { emoji, stamp } from '../../../kit/paint/stamp'
import { helpStrip } from '../../../kit/play/hud'
import { FISH, TIERS } from '../fish'
import { CASTS, type Catch, type Dex, dexCount, type Game } from '../rules'
import { drawFish } from './fish'
import type { View } from './view'

export const BOOK: Rect = { x: 734, y: 52, w: 54, h: 44 }

const GREEN = '#5be37d'
const ORANGE = '#ffa502'
const RED = '#ff6464'
const GOLD = '#ffd84f'
const DARK = 'rgba(6,20,38,0.72)'

const count = (dex: Dex) => `${dexCount(dex)}/${FISH.length}`

function panel({ ctx }: Env, { x, y, w, h }: Rect, r: number, fill = DARK, edge = 'rgba(255,255,255,0.2)', line = 1.5) {
  fillBox(ctx, x, y, w, h, r, fill)
  stroke(ctx, edge, line)
}

export function drawTop(env: Env, { castsLeft, caught, dex }: Game) {
  const { ctx, pointer, text, W } = env
  ctx.fillStyle = DARK
  ctx.fillRect(0, 0, W, 44)
  text('LUCKY FISHING', 18, 23, 19, GOLD, 'left')
  text(`Casts ${castsLeft}/${CASTS}`, 330, 23, 18)
  text(`Caught ${caught}`, 470, 23, 18)
  text(`Fishdex ${count(dex)}`, W - 16, 23, 18, '#9ff0e4', 'right')
  panel(env, BOOK, 12, inside(BOOK, pointer.x, pointer.y) ? 'rgba(30,90,110,0.9)' : DARK)
  stamp(ctx, 'fishdex book', 40, 40, own => emoji(own, '📖', 26, 2), BOOK.x + BOOK.w / 2, BOOK.y + BOOK.h / 2)
}

export function drawMeter(env: Env, { meter, meterOn }: Game) {
  const { ctx, text, W } = env
  const bar = { x: W / 2 - 190, y: 486, w: 380, h: 24 }
  panel(env, { x: bar.x - 6, y: bar.y - 6, w: bar.w + 12, h: bar.h + 12 }, 18)
  if (meter > 0) {
    ctx.fillStyle = stops(ctx.createLinearGradient(bar.x, 0, bar.x + bar.w, 0), { 0: GREEN, 0.55: GOLD, 1: RED })
    fillBox(ctx, bar.x, bar.y, Math.max(bar.h, bar.w * meter), bar.h, 12)
  }
  ctx.fillStyle = 'rgba(255,255,255,0.35)'
  for (const k of [0.25, 0.5, 0.75]) ctx.fillRect(bar.x + k * bar.w, bar.y + 6, 1.5, 12)
  text(meterOn ? 'Release to cast!' : 'Hold to power your cast — farther = rarer fish', W / 2, 460, 19)
}

export function drawReel(env: Env, { fight }: Game, { t }: View, held: boolean) {
  const { ctx, text, W } = env
  const { tension, dist, running } = fight
  const level = tension > 0.8 ? RED : tension > 0.55 ? ORANGE : GREEN

  const gauge = { x: W - 50, y: 116, w: 26, h: 190 }
  const shiver = tension > 0.8 ? 2 * Math.sin(70 * t) : 0
  ctx.save()
  ctx.translate(shiver, 0)
  panel(env, { x: gauge.x - 5, y: gauge.y - 5, w: gauge.w + 10, h: gauge.h + 10 }, 12)
  ctx.fillStyle = level
  const fill = gauge.h * Math.min(1, tension)
  fillBox(ctx, gauge.x, gauge.y + gauge.h - fill, gauge.w, fill, 8)
  fillBox(ctx, gauge.x, gauge.y, gauge.w, 0.2 * gauge.h, 8, 'rgba(255,60,60,0.35)')
  ctx.restore()
  text('TENSION', W - 10, gauge.y + gauge.h + 20, 14, '#fff', 'right')

  const way = { x: W / 2 - 170, y: 60, w: 340, h: 14 }
  panel(env, { x: way.x - 8, y: way.y - 8, w: way.w + 16, h: 66 }, 14)
  fillBox(ctx, way.x, way.y, way.w, way.h, 7, 'rgba(255,255,255,0.14)')
  const near = clamp(1 - dist, 0, 1)
  fillBox(ctx, way.x, way.y, Math.max(way.h, way.w * near), way.h, 7, '#4fd6e8')
  if (running) text("IT'S PULLING! Ease off!", W / 2, 97, 24 + 1.5 * Math.sin(16 * t), RED)
  else text(held ? 'Reeling…' : 'Hold to reel in', W / 2, 97, 22)
}

export function drawCard(env: Env, { fish, size, points, isNew, record }: Catch, { cardT, t }: View) {
  const { ctx, text, W } = env
  const { color, name } = TIERS[fish.tier]
  const pop = back(Math.min(1, cardT / 0.35))
  ctx.save()
  ctx.translate(W / 2, 290)
  ctx.scale(pop, pop)
  panel(env, { x: -215, y: -135, w: 430, h: 270 }, 20, 'rgba(8,24,44,0.94)', color, 4)
  text(name.toUpperCase(), -192, -106, 20, color, 'left')
  if (isNew) text('NEW SPECIES!', 192, -106, 18, GOLD, 'right')
  else if (record) text('SIZE RECORD!', 192, -106, 18, GREEN, 'right')
  drawFish(ctx, 0, -26, 70 + 22 * fish.tier, fish, 1, 8 * t)
  text(fish.name, 0, 48, 28)
  text(`${size} cm  •  +${points} pts`, 0, 80, 20, color)
  text('click / Space to continue', 0, 112, 15, '#9fb4cc')
  ctx.restore()
}

export function drawLoss(env: Env, { msg }: Game) {
  const { W } = env
  panel(env, { x: W / 2 - 270, y: 142, w: 540, h: 62 }, 31)
  env.text(msg, W / 2, 174, 34)
}

export function drawDex(env: Env, dex: Dex, { t }: View) {
  const { ctx, text, W, H } = env
  ctx.fillStyle = 'rgba(5,16,32,0.93)'
  ctx.fillRect(0, 0, W, H)
  text(`FISHDEX  ${count(dex)}`, W / 2, 36, 28, GOLD)
  FISH.forEach((fish, i) => {
    const entry = dex[fish.name]
    const { name, color } = TIERS[fish.tier]
    const cell = { x: 20 + 192 * (i % 4), y: 64 + 124 * Math.floor(i / 4), w: 184, h: 116 }
    const middle = cell.x + cell.w / 2
    panel(env, cell, 12, 'rgba(90,150,190,0.3)', entry ? color : 'rgba(255,255,255,0.12)')
    if (!entry) ctx.globalAlpha = 0.5
    drawFish(ctx, middle + 4, cell.y + 42, 94, fish, 1, entry ? 4 * t + i : 0, !entry)
    ctx.globalAlpha = 1
    text(entry ? fish.name : '???', middle, cell.y + 82, 16, entry ? '#fff' : '#8496ac')
    text(entry ? `${name} • x${entry.n} • ${entry.best}cm` : name, middle, cell.y + 102, 13, color)
  })
  text('click or press D to close', W / 2, 578, 16, '#9fb4cc')
}

const HELP = [
  'Hold & release to cast. When the bobber dives — press!',
  'Then hold to reel, ease off when tension is red.',
]

export function drawHints(env: Env, { hintT }: View) {
  for (const [i, line] of HELP.entries()) helpStrip(env, hintT, line, 541 + 34 * i, 15)
}
