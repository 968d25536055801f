import { boxPath, type Ctx, line, stroke } from '../../../kit/basics/draw'
import { stamp } from '../../../kit/paint/stamp'
import { BASE_Y, BH, type Block, type Game, levelY, W } from '../rules'
import { DEPTH, drawBlock } from './blocks'
import { drawHud } from './hud'
import { drawGround, makeScenery } from './scenery'
import type { Falling, Ring, View } from './view'

/** Floors drawn at most: more than the view holds. */
const SHOWN = 30
const GOLD = '#ffd54a'

export function makePainter(view: View) {
  const drawScenery = makeScenery(view.buildings)
  return (game: Game) => {
    const { ctx } = view.env
    const { cam, wobble, t } = view
    drawScenery(ctx, view)
    ctx.save()
    ctx.translate(4 * wobble * Math.sin(60 * t), cam)
    if (cam < 100) drawGround(ctx)
    drawRecord(view)
    if (game.current) drawGuides(ctx, game, game.current)
    drawTower(ctx, game, view)
    for (const ring of view.rings) drawRing(ctx, ring)
    for (const piece of view.falling) drawFalling(ctx, piece)
    if (game.current) drawSliding(view, game.current, levelY(game.stack.length))
    ctx.restore()
    drawHud(ctx, game, view)
  }
}

function drawRecord({ env, savedBest }: View) {
  if (!savedBest) return
  const { ctx } = env
  const y = levelY(savedBest)
  dashed(ctx, 'rgba(125,255,155,0.7)', 2, 0, y, W, y)
  env.text(`BEST ${savedBest}`, W - 12, y - 13, 15, '#7dff9b', 'right')
}

function dashed(ctx: Ctx, color: string, width: number, ...xy: number[]) {
  ctx.setLineDash([8, 7])
  line(ctx, color, width, ...xy)
  ctx.setLineDash([])
}

/** Where the block would fall, and what it has to meet. */
function drawGuides(ctx: Ctx, { stack }: Game, { x, w }: Block) {
  const y = levelY(stack.length)
  ctx.fillStyle = 'rgba(255,255,255,0.07)'
  ctx.fillRect(x, y + BH, w, BASE_Y - y)
  const top = stack[stack.length - 1]
  for (const edge of [top.x, top.x + top.w]) dashed(ctx, 'rgba(255,255,255,0.4)', 1.5, edge, y - 45, edge, y + BH)
}

function drawTower(ctx: Ctx, { stack }: Game, { land, landI }: View) {
  for (let i = Math.max(0, stack.length - SHOWN); i < stack.length; i++) {
    const floor = stack[i]
    const thump = i === landI ? land : 0
    const y = levelY(i) - 8 * thump ** 2
    drawBlock(ctx, floor, y, W / 2)
    if (!thump) continue
    ctx.fillStyle = `rgba(255,255,255,${0.6 * thump})`
    ctx.fillRect(floor.x, y, floor.w, BH)
  }
}

function drawRing(ctx: Ctx, { x, y, w, life }: Ring) {
  const grown = 70 * (0.6 - life)
  ctx.globalAlpha = life / 0.6
  boxPath(ctx, x - w / 2 - grown, y - BH / 2 - grown, w + 2 * grown, BH + 2 * grown, 6 + grown / 2)
  stroke(ctx, '#fff8d0', 1 + 6 * life)
  ctx.globalAlpha = 1
}

function drawFalling(ctx: Ctx, piece: Falling) {
  ctx.save()
  ctx.globalAlpha = 0.85
  ctx.translate(piece.x + piece.w / 2, piece.y + BH / 2)
  ctx.rotate(piece.rot)
  drawBlock(ctx, { ...piece, x: -piece.w / 2 }, -BH / 2, 0)
  ctx.restore()
}

function drawSliding({ env, t }: View, block: Block, y: number) {
  const { ctx } = env
  const { x, w, gold, wavy } = block
  const middle = x + w / 2
  /** Stays in view while the block leans out of it. */
  const label = (words: string, color: string) => {
    const half = 4.6 * words.length
    env.text(words, env.clamp(middle, half, W - half), y - DEPTH - 14, 16, color)
  }
  drawBlock(ctx, block, y, middle)
  if (wavy) {
    ctx.save()
    ctx.beginPath()
    ctx.rect(x, y, w, BH)
    ctx.clip()
    ctx.strokeStyle = 'rgba(20,10,40,0.45)'
    ctx.lineWidth = 8
    ctx.beginPath()
    for (let left = x - BH; left < x + w; left += 24) {
      ctx.moveTo(left, y + BH + 4)
      ctx.lineTo(left + BH + 8, y - 4)
    }
    ctx.stroke()
    ctx.restore()
    label('surging!', '#ff9de0')
  }
  if (!gold) return
  for (let i = 0; i < 3; i++) {
    ctx.globalAlpha = Math.max(0, Math.sin(5 * t + 2 * i))
    stamp(ctx, 'sparkle', 24, 24, paintSparkle, x + w * (0.15 + 0.35 * i), y + (i % 2 ? 22 : 4))
  }
  ctx.globalAlpha = 1
  label('★ GOLDEN — perfect it for ×5', GOLD)
}

function paintSparkle(ctx: Ctx) {
  ctx.fillStyle = '#fff'
  ctx.beginPath()
  for (let i = 0; i < 8; i++) {
    const reach = i % 2 ? 2.5 : 10
    ctx.lineTo(reach * Math.sin((i * Math.PI) / 4), reach * Math.cos((i * Math.PI) / 4))
  }
  ctx.fill()
}
