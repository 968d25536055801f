import type { Env } from '../../contract'
import { boxPath, polygon, stroke, upright } from '../../kit/basics/draw'
import { GREEN } from '../../kit/table/colors'
import type { Ui } from '../../kit/table/panel'
import { feltTexture, woodGrain } from '../../kit/table/textures'
import { CARD, PILES, RAIL } from './places'

/** Height of the shadow above the wood. */
const SHADE = 10

export function drawFelt({ W, H }: Env, ui: Ui) {
  ui.blit('felt', 0, 0, W, H, c => {
    feltTexture(c, 0, 0, W, H, '#7a1f2b')
    polygon(c, 'rgba(255,213,120,0.05)', 400, 6, 680, 390, 120, 390)
    stroke(c, 'rgba(255,213,120,0.35)', 2)

    woodGrain(c, 0, RAIL, W, H - RAIL, '#5b3a20', 3)
    c.fillStyle = 'rgba(255,220,160,0.3)'
    c.fillRect(0, RAIL, W, 1.5)
    c.fillStyle = upright(c, RAIL - SHADE, RAIL, 'rgba(0,0,0,0)', 'rgba(0,0,0,0.4)')
    c.fillRect(0, RAIL - SHADE, W, SHADE)
  })
}

export function drawTitle({ text }: Env, ui: Ui) {
  ui.panel(190, 100, 420, 420, 0.72)
  text('🔺 Pyramid Solitaire', 400, 142, 32, '#ffd77a')
  text('Pair uncovered cards that add up to 13', 400, 182, 16, '#f0dfe2')
  text('J = 11 · Q = 12 · K = 13 (removed alone) · A = 1', 400, 208, 14, '#d9bfc4')
}

/** Light around the stock: the hint says to draw. */
export function lightStock({ ctx }: Env) {
  const { x, y } = PILES.stock
  boxPath(ctx, x - 3, y - 8, CARD.w + 6, CARD.h + 11, 9)
  stroke(ctx, GREEN, 3)
}
