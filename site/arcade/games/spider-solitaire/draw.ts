import type { Env } from '../../contract'
import { boxPath, stroke } from '../../kit/basics/draw'
import { plural } from '../../kit/basics/number'
import type { CardDrawer } from '../../kit/cards/glyph'
import { GOLD, GREEN, SOFT } from '../../kit/table/colors'
import type { Ui } from '../../kit/table/panel'
import { feltTexture, woodGrain } from '../../kit/table/textures'
import { CARD, colX, ROW, runX, stockX, TOP } from './places'
import { type Game, points, RUNS } from './rules'

const RAIL = ROW - 8

export function drawFelt({ W, H }: Env, ui: Ui) {
  ui.blit('felt', 0, 0, W, H, c => {
    feltTexture(c, 0, 0, W, H, '#1d6b45', 3)
    woodGrain(c, 0, RAIL, W, H - RAIL, '#6b3f1d', 9)
    c.fillStyle = 'rgba(0,0,0,0.5)'
    c.fillRect(0, RAIL - 1, W, 3)
    c.fillStyle = 'rgba(255,220,160,0.25)'
    c.fillRect(0, RAIL + 2, W, 1)
  })
}

export function drawTitle({ text }: Env, ui: Ui) {
  ui.panel(180, 90, 440, 420, 0.7)
  text('🕷  Spider Solitaire', 400, 140, 34, GOLD)
  text('Clear eight King→Ace runs of a single suit', 400, 184, 15, SOFT)
}

/** The empty places; the columns that `lit` names may take the run in hand. */
export function drawPlaces(
  { ctx, W, H }: Env,
  art: CardDrawer,
  { cols, stock, found }: Game,
  lit: (to: number) => boolean,
) {
  for (const [i, col] of cols.entries()) art.slot(colX(i), TOP, '', { lit: !col.length && lit(i) })
  // They lie as the runs will: each over the one before it.
  for (let m = found.length; m < RUNS; m++) {
    ctx.save()
    ctx.beginPath()
    ctx.rect(runX(m) - 1, 0, m === RUNS - 1 ? W : runX(1) - runX(0), H)
    ctx.clip()
    art.slot(runX(m), ROW)
    ctx.restore()
  }
  if (!stock.length) art.slot(stockX(0), ROW, '↻', { size: 22 })
}

export function drawInfo({ ctx, text }: Env, game: Game, hinted: boolean) {
  const deals = game.stock.length / 10
  text(`Score ${points(game)}  ·  Moves ${game.moves}  ·  Runs ${game.found.length}/${RUNS}`, 400, 523, 15, '#f3e6cf')
  if (deals) text(plural(deals, 'deal'), stockX(0) + CARD.w / 2, RAIL - 9, 12, '#e4f2e7')
  if (!hinted) return
  boxPath(ctx, stockX(0) - 2, ROW - 2, CARD.w + 4, CARD.h + 4, 8)
  stroke(ctx, GREEN, 3)
}
