/** Where the cards lie on the table, and what a point or a dropped run means. */
import { inside, nearest } from '../../kit/basics/geometry'
import type { PileCard } from '../../kit/cards/piles'
import { COLUMNS, type Game, type Run } from './rules'

export const CARD = { w: 68, h: 95, back: '#5e35b1' }
const COL_STEP = 79
export const TOP = 12
/** The lowest edge of a column's last card. */
const BOTTOM = 492
/** The top of the stock and of the cleared runs. */
export const ROW = 500
/** From a face-down and from a face-up card to the next, unless the column has to close up. */
const DOWN_STEP = 10
const UP_STEP = 25

export const colX = (i: number) => 12 + COL_STEP * i
/** The stock lies in one pile for each row to come, the next one on the left. */
export const stockX = (i: number) => 720 - 12 * i
export const runX = (i: number) => 12 + 20 * i

/** The stock as a place: no run starts there. */
export const STOCK: Run = { i: -1, idx: -1 }

export function arrange({ cols, stock, found }: Game<PileCard>) {
  for (const [i, col] of cols.entries()) {
    const down = col.filter(card => !card.up).length
    const downStep = Math.min(DOWN_STEP, 60 / Math.max(1, down))
    const room = BOTTOM - TOP - CARD.h - down * downStep
    const upStep = Math.min(UP_STEP, room / Math.max(1, col.length - down - 1))
    let y = TOP
    for (const [k, card] of col.entries()) {
      Object.assign(card, { tx: colX(i), ty: y, z: 100 + k })
      y += card.up ? upStep : downStep
    }
  }
  for (const [k, card] of stock.entries()) {
    Object.assign(card, { tx: stockX(Math.floor(k / COLUMNS)), ty: ROW, z: 10 + k })
  }
  for (const [m, run] of found.entries()) {
    for (const [k, card] of run.entries()) Object.assign(card, { tx: runX(m), ty: ROW, z: 20 + 14 * m + k })
  }
}

/** In a column's free space, `idx` is −1. */
export function placeAt({ cols, stock }: Game<PileCard>, x: number, y: number): Run | undefined {
  const left = stockX(stock.length / COLUMNS - 1)
  if (stock.length && inside({ x: left, y: ROW, w: stockX(0) + CARD.w - left, h: CARD.h }, x, y)) return STOCK
  const i = cols.findIndex((_, k) => x >= colX(k) && x <= colX(k) + CARD.w)
  if (i < 0) return undefined
  const idx = cols[i].map(card => y >= card.ty && y <= card.ty + CARD.h).lastIndexOf(true)
  return idx >= 0 || (y >= TOP && y < BOTTOM) ? { i, idx } : undefined
}

/** The nearest of the allowed columns, for a run let go at `x`. */
export function dropTarget(x: number, allowed: (to: number) => boolean): number | undefined {
  const columns = [...Array(COLUMNS).keys()].filter(allowed)
  return nearest(columns, i => Math.abs(x - colX(i)), 0.75 * COL_STEP)
}
