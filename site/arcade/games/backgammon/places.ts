/** Where everything lies on the canvas. What is drawn at a place is also tapped and flown to there. */
import type { Flight } from './match'
import { BAR, OFF, type Player, type Position } from './rules'

export type Spot = { x: number; y: number }

/** The outer edges of both rows of points, and the line between them. */
export const TOP = 80
export const BOT = 570
export const MID = 325
/** Left edges of the two halves, each six points wide, with the bar between them. */
export const L0 = 36
export const R0 = 384
export const PW = 50
export const BARX = 336
export const BARW = 48
export const TRAY = { x: 716, y: TOP, w: 74, h: BOT - TOP }
/** Radius of a checker, and height of a point. */
export const CR = 23
export const HEIGHT = 205

export const isBottom = (i: number) => i < 12
export const colOf = (i: number) => (isBottom(i) ? 11 - i : i - 12)
export const colX = (col: number) => (col < 6 ? L0 + PW * col : R0 + PW * (col - 6)) + PW / 2

/** The k-th checker, from the rim, of n on a point; more than five move together to fit. */
export function pointXY(i: number, k: number, n: number): Spot {
  const gap = n <= 5 ? 45 : (HEIGHT - 2 * CR) / (n - 1)
  const inwards = CR + 1 + k * gap
  return { x: colX(colOf(i)), y: isBottom(i) ? BOT - inwards : TOP + inwards }
}

export const barXY = (p: Player, k: number): Spot => ({
  x: BARX + BARW / 2,
  y: p ? MID + 40 + 16 * k : MID - 40 - 16 * k,
})
export const offXY = (p: Player, k: number): Spot => ({ x: TRAY.x + 37, y: p ? TOP + 8 + 14 * k : BOT - 8 - 14 * k })

/** Checkers of a player on a point. */
export const stackOf = ({ pts }: Position, p: Player, i: number) => Math.max(0, p ? -pts[i] : pts[i])

/** Where a checker takes off and where it comes down. */
export function flightEnds(position: Position, { p, from, to, step }: Flight): [Spot, Spot] {
  // A checker that was hit is counted on the bar already, and had its point to itself.
  if (!step) return [pointXY(from, 0, 1), barXY(p, position.bar[p] - 1)]
  const there = stackOf(position, p, from)
  const start = from === BAR ? barXY(p, position.bar[p] - 1) : pointXY(from, there - 1, there)
  if (to === OFF) return [start, offXY(p, position.off[p])]
  const n = stackOf(position, p, to)
  return [start, pointXY(to, n, n + 1)]
}

/** The point, the bar or the tray (OFF) under a tap. */
export function hitLoc(x: number, y: number): number | undefined {
  if (x >= TRAY.x && x <= TRAY.x + TRAY.w && y >= TRAY.y && y <= TRAY.y + TRAY.h) return OFF
  if (x >= BARX && x <= R0 && y > TOP && y < BOT) return BAR
  const left = [L0, R0].find(edge => x >= edge && x < edge + 6 * PW)
  if (left === undefined || y < TOP - 10 || y > BOT + 10) return
  const col = Math.floor((x - left) / PW) + (left === R0 ? 6 : 0)
  return y > MID ? 11 - col : 12 + col
}
