import { type Ctx, fillBox } from '../../../kit/basics/draw'
import { inside, type Rect } from '../../../kit/basics/geometry'
import { timeText } from '../sim/run'
import { STAGES } from '../sim/stages'
import { avatar, COLORS } from './avatar'
import { block } from './bricks'
import { sky, THEMES, themeOf, type View, W } from './view'

const INK = '#1d3a5c'

export type Menu = {
  sel: number
  isOpen(stage: number): boolean
  /** Seconds of the best run; 0 without one. */
  bestTime(): number
}

export type Button = Rect & { kind: 'stage' | 'color' | 'play'; i: number }

const TILES: Button[] = STAGES.map((_, i) => {
  return { kind: 'stage', i, x: 95 + 62 * (i % 10), y: 130 + 62 * Math.floor(i / 10), w: 54, h: 54 }
})
const SWATCHES: Button[] = COLORS.map((_, i) => ({ kind: 'color', i, x: 120 + 30 * i, y: 372, w: 26, h: 26 }))
const PLAY: Button = { kind: 'play', i: 0, x: 250, y: 440, w: 300, h: 56 }

export const buttonAt = (x: number, y: number): Button | undefined =>
  [...TILES, ...SWATCHES, PLAY].find(button => inside(button, x, y))

export function drawMenu(ctx: Ctx, menu: Menu, view: View) {
  const { t, text } = view
  sky(ctx, ['#6ec6ff', '#e6f6ff'])
  for (let i = 0; i < 12; i++) {
    const { blk, blk2 } = THEMES[i % 6]
    block(ctx, { x: ((90 * i + 20 * t) % 1000) - 100, y: 540 - 18 * (i % 3), w: 60, h: 24 }, blk, blk2)
  }
  text('VUZO VEZ', W / 2 + 3, 56, 54, 'rgba(0,0,0,0.3)')
  text('VUZO VEZ', W / 2, 52, 54)
  text(`${STAGES.length} stages · every stage is a checkpoint`, W / 2, 92, 15, INK)
  for (const tile of TILES) drawTile(ctx, tile, menu, view)
  drawColors(ctx, view)
  drawPlay(ctx, menu.sel, view)
  fillBox(ctx, 120, 508, 560, 24, 12, 'rgba(255,255,255,0.85)')
  const bestTime = menu.bestTime()
  const best = bestTime ? `Best full run: ${timeText(bestTime)} · ` : ''
  text(`${best}Arrows pick a stage · C colour · Enter to play`, W / 2, 520, 14, INK)
}

function drawTile(ctx: Ctx, { i, x, y }: Button, { sel, isOpen }: Menu, { text }: View) {
  const { blk, blk2 } = themeOf(i)
  const box = { x, y, w: 50, h: 46 }
  if (i === sel) block(ctx, box, '#ffd34d', '#e09a1a')
  else if (isOpen(i)) block(ctx, box, blk, blk2)
  else block(ctx, box, '#9aa3b0', '#727b8a')
  text(isOpen(i) ? i + 1 : '🔒', x + 25, y + 23, isOpen(i) ? 20 : 16)
}

function drawColors(ctx: Ctx, { t, text, colorI }: View) {
  text('Avatar colour', 230, 352, 16, INK)
  for (const { i, x, y } of SWATCHES) {
    ctx.fillStyle = COLORS[i]
    ctx.fillRect(x, y, 24, 24)
    ctx.strokeStyle = i === colorI ? '#000' : 'rgba(0,0,0,0.3)'
    ctx.lineWidth = i === colorI ? 3 : 1
    ctx.strokeRect(x, y, 24, 24)
  }
  ctx.save()
  ctx.translate(572, 434)
  ctx.scale(2.2, 2.2)
  avatar(ctx, { face: Math.sin(t) > 0 ? 1 : -1, run: 8 * t, air: false }, COLORS[colorI])
  ctx.restore()
}

function drawPlay(ctx: Ctx, sel: number, { text }: View) {
  const { x, y, w, h } = PLAY
  fillBox(ctx, x, y, w, h, 14, '#27b863')
  fillBox(ctx, x, y, w, 22, 14, 'rgba(255,255,255,0.25)')
  text(`▶ Play stage ${sel + 1}`, W / 2, 468, 24)
}
