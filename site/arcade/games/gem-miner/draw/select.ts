import type { Env } from '../../../contract'
import { boxPath, type Ctx, fillBox, paste, stroke } from '../../../kit/basics/draw'
import { inside, type Rect } from '../../../kit/basics/geometry'
import { stamp } from '../../../kit/paint/stamp'
import { LEVELS } from '../levels'
import { drawCrawler, drawGem, drawMiner } from './figures'
import { groundOf, SOILS } from './ground'

/** Pixels of a cell on a cave's little map. */
const DOT = 8
const DOTS: Record<string, string> = { '*': '#7de6ff', o: '#a5a2ad', w: '#c05a40', B: '#ffd21f', X: '#5dff8a' }

export const selectBox = (i: number): Rect => ({
  x: 130 + 190 * (i % 3),
  y: 230 + 140 * Math.floor(i / 3),
  w: 160,
  h: 110,
})

export function drawSelect(ctx: Ctx, open: number, t: number, { text, pointer, W, H }: Env) {
  const { earth, hollow } = groundOf(0)
  ctx.fillStyle = earth
  ctx.fillRect(0, 0, W, H)
  ctx.save()
  boxPath(ctx, 60, 36, W - 120, H - 72, 46)
  ctx.clip()
  paste(ctx, hollow, -100, -75, 1.25 * W, 1.25 * H)
  ctx.restore()
  stroke(ctx, '#c98f56', 4)
  text('💎 GEM MINER', W / 2, 108, 48, '#7dd8ff')
  text('Choose a cave', W / 2, 170, 22, '#ffe2b8')
  for (let i = 0; i < LEVELS.length; i++) drawCard(ctx, i, i < open, text, pointer)
  text('Click a cave or press its number', W / 2, 522, 17, '#c9b49a')
  const figures: [number, number, () => void][] = [
    [118, 150, () => drawMiner(ctx, 1, 0, t)],
    [W - 118, 150, () => drawCrawler(ctx, -1, 0, t)],
    [W - 170, 158, () => drawGem(ctx, 1, 2, t)],
  ]
  for (const [x, y, draw] of figures) {
    ctx.save()
    ctx.translate(x, y)
    ctx.scale(1.5, 1.5)
    draw()
    ctx.restore()
  }
}

function drawCard(ctx: Ctx, i: number, open: boolean, text: Env['text'], pointer: Env['pointer']) {
  const box = selectBox(i)
  const { x, y, w, h } = box
  const middle = x + w / 2
  const hot = open && inside(box, pointer.x, pointer.y)
  stamp(ctx, `map ${i}`, w, h, own => paintMap(own, i, w, h), middle, y + h / 2)
  fillBox(ctx, x, y, w, h, 12, open ? `rgba(12,10,24,${hot ? 0.15 : 0.4})` : 'rgba(12,10,24,0.8)')
  stroke(ctx, hot ? '#fff' : open ? '#45c4ff' : '#4a4652', hot ? 4 : 2.5)
  fillBox(ctx, x + 8, y + h - 32, w - 16, 24, 8, 'rgba(12,10,24,0.72)')
  text(open ? i + 1 : '🔒', middle, y + 42, open ? 44 : 30)
  text(LEVELS[i].name, middle, y + h - 19, 15, open ? '#fff' : '#a09aa8')
}

/** The cave as it is when the miner comes. */
function paintMap(ctx: Ctx, i: number, w: number, h: number) {
  const { earth, hollow, stone } = SOILS[i]
  boxPath(ctx, -w / 2, -h / 2, w, h, 12)
  ctx.clip()
  ctx.fillStyle = earth
  ctx.fillRect(-w / 2, -h / 2, w, h)
  LEVELS[i].map.forEach((row, r) => {
    for (let c = 0; c < row.length; c++) {
      const k = row[c]
      if (k === '.') continue
      ctx.fillStyle = DOTS[k] ?? (k === '#' ? stone : hollow)
      ctx.fillRect(DOT * c - w / 2, DOT * r - h / 2 - 1, DOT, DOT)
    }
  })
}
