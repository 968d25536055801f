import type { Env } from '../../../contract'
import {
  boxPath,
  type Ctx,
  disc,
  fillBox,
  painted,
  paste,
  polygon,
  ring,
  stops,
  stroke,
} from '../../../kit/basics/draw'
import { ease, lerp } from '../../../kit/basics/ease'
import type { Point, Rect } from '../../../kit/basics/geometry'
import { glow } from '../../../kit/paint/light'
import { glowFill, stamp } from '../../../kit/paint/stamp'
import type { Bike, Game, Item } from '../rules'
import { drawBanner, drawHud } from './hud'
import { CELL, COLORS, ITEMS, NAMES, px } from './looks'
import type { View } from './view'

const W = 800
const H = 600

const floorOf = (middle: string) =>
  painted(W, H, ctx => {
    ctx.fillStyle = stops(ctx.createRadialGradient(W / 2, H / 2, 40, W / 2, H / 2, 520), { 0: middle, 1: '#03040c' })
    ctx.fillRect(0, 0, W, H)
  })
const floor = floorOf('#0d1838')
const warpFloor = floorOf('#1a1206')

export function drawGame(ctx: Ctx, env: Env, game: Game, view: View) {
  const { t } = view
  const [player] = game.bikes
  const phasing = game.phaseLeft > 0
  paste(ctx, (game.warpLeft > 0 ? warpFloor : floor)(), 0, 0)
  gridLines(ctx, t * (game.boosting ? 120 : 40))
  border(ctx, phasing, t)
  for (const block of game.blocks) drawBlock(ctx, block)
  for (const item of game.items) drawItem(env, item)

  const glide = game.phase === 'play' ? Math.min(1, game.stepT / game.step) : 1
  const heads = game.bikes.map(bike => headOf(bike, glide))
  game.bikes.forEach((bike, i) => {
    trail(ctx, bike, heads[i])
  })
  for (const bike of game.bikes) shockRing(ctx, bike)
  game.bikes.forEach((bike, i) => {
    if (!bike.alive) return
    const { x, y } = heads[i]
    if (bike === player && phasing) ctx.globalAlpha = 0.45 + 0.35 * Math.sin(20 * t)
    drawBike(ctx, heads[i], bike, bike === player && game.boosting ? t : undefined)
    ctx.globalAlpha = 1
    if (game.warpLeft > 0 && bike !== player) ring(ctx, { x, y }, 12, ITEMS.warp.color, 1.5)
    if (game.phase === 'ready') env.text(NAMES[bike.slot], x, y - 18, 12, COLORS[bike.slot])
  })
  drawHud(env, game, view)
  drawBanner(env, game)
}

function gridLines(ctx: Ctx, way: number) {
  ctx.beginPath()
  for (let x = 40; x < W; x += 40) {
    ctx.moveTo(x, 0)
    ctx.lineTo(x, H)
  }
  for (let y = way % 40; y < H; y += 40) {
    ctx.moveTo(0, y)
    ctx.lineTo(W, y)
  }
  stroke(ctx, 'rgba(80,130,255,0.13)', 1)
}

function border(ctx: Ctx, phasing: boolean, t: number) {
  ctx.strokeStyle = phasing ? ITEMS.phase.color : 'rgba(0,229,255,0.55)'
  ctx.lineWidth = phasing ? 5 : 2
  if (phasing) {
    ctx.setLineDash([14, 10])
    ctx.lineDashOffset = -40 * t
  }
  ctx.strokeRect(1.5, 1.5, W - 3, H - 3)
  ctx.setLineDash([])
}

function drawBlock(ctx: Ctx, { x, y, w, h }: Rect) {
  const [left, top, width, height] = [CELL * x, CELL * y, CELL * w, CELL * h]
  ctx.fillStyle = '#141b33'
  ctx.fillRect(left, top, width, height)
  ctx.fillStyle = '#35426e'
  ctx.fillRect(left, top, width, height - 6)
  ctx.fillStyle = '#445388'
  ctx.fillRect(left + 5, top + 5, width - 10, height - 16)
  ctx.strokeStyle = 'rgba(190,210,255,0.75)'
  ctx.lineWidth = 1.5
  ctx.strokeRect(left + 0.75, top + 0.75, width - 1.5, height - 1.5)
}

function drawItem({ ctx, text }: Env, { x, y, type, age, life }: Item) {
  const left = life - age
  if (left < 3 && Math.floor(6 * left) % 2) return
  const { color } = ITEMS[type]
  const pop = ease(4 * age)
  // Neighbours pulse out of step.
  const t = age + 0.7 * (x % 9)
  ctx.save()
  ctx.translate(px(x), px(y))
  ctx.scale(pop, pop)
  glow(ctx, 0, 0, 2 * (10 + 2 * Math.sin(4 * t)), color)
  if (type === 'gem') {
    const half = 5 + 1.5 * Math.sin(5 * t)
    for (const [fill, size, lift] of [
      [color, half, 0],
      ['#eafffb', 0.45 * half, -0.2 * half],
    ] as const) {
      polygon(ctx, fill, 0, lift - size, size, lift, 0, lift + size, -size, lift)
    }
  } else {
    ctx.save()
    ctx.rotate(2 * t)
    ctx.strokeStyle = color
    ctx.lineWidth = 2
    ctx.strokeRect(-6, -6, 12, 12)
    ctx.restore()
    text(type === 'phase' ? 'P' : 'W', 0, 0.5, 10)
  }
  ctx.restore()
}

/** Between its last cell and this one, unless it came from the other side of the arena. */
function headOf({ x, y, from, alive }: Bike, glide: number): Point {
  const jumped = Math.abs(x - from.x) + Math.abs(y - from.y) > 1
  if (!alive || jumped) return { x: px(x), y: px(y) }
  return { x: px(lerp(from.x, x, glide)), y: px(lerp(from.y, y, glide)) }
}

function trail(ctx: Ctx, { trail: cells, alive, deadT, slot }: Bike, head: Point) {
  const fade = alive ? 1 : 1 - 1.5 * deadT
  if (fade <= 0) return
  ctx.beginPath()
  let lifted = true
  cells.forEach((cell, i) => {
    if (!cell) {
      lifted = true
      return
    }
    const before = cells[i - 1]
    const after = cells[i + 1]
    const last = i === cells.length - 1
    // On a straight line the cells in between add nothing.
    const straight = before && after && (before.x === after.x || before.y === after.y)
    const at = last && alive ? head : { x: px(cell.x), y: px(cell.y) }
    if (lifted) ctx.moveTo(at.x, at.y)
    if (lifted || !straight || i === cells.length - 2) ctx.lineTo(at.x, at.y)
    lifted = false
  })
  ctx.lineCap = 'square'
  ctx.lineJoin = 'miter'
  for (const [width, alpha, color] of [
    [14, 0.25, COLORS[slot]],
    [6, 0.9, COLORS[slot]],
    [2, 0.8, '#fff'],
  ] as const) {
    ctx.globalAlpha = alpha * fade
    stroke(ctx, color, width)
  }
  ctx.globalAlpha = 1
  ctx.lineCap = 'butt'
}

function shockRing(ctx: Ctx, { x, y, alive, deadT, slot }: Bike) {
  const fade = 1 - 1.6 * deadT
  if (alive || fade <= 0) return
  ctx.globalAlpha = fade
  ring(ctx, { x: px(x), y: px(y) }, 6 + 70 * (1 - fade), COLORS[slot], 4)
  ctx.globalAlpha = 1
}

/** `flame`: the time, by which the flame flickers; given only while the bike boosts. */
function drawBike(ctx: Ctx, { x, y }: Point, { dir, slot }: Bike, flame?: number) {
  ctx.save()
  ctx.translate(x, y)
  ctx.rotate(Math.atan2(dir.y, dir.x))
  if (flame !== undefined) {
    const reach = 18 + 6 * Math.sin(61 * flame) + 4 * Math.sin(97 * flame)
    polygon(ctx, 'rgba(255,255,255,0.85)', -9, -4, -9 - reach, 0, -9, 4)
  }
  stamp(ctx, `bike ${slot}`, 60, 52, own => {
    boxPath(own, -9, -5, 18, 10, 4)
    glowFill(own, COLORS[slot], COLORS[slot], 12)
    disc(own, -5, 0, 3.2, '#0a0f20')
    disc(own, 4, 0, 3.2)
    fillBox(own, 6.5, -3, 3, 6, 1.5, '#fff')
  })
  ctx.restore()
}
