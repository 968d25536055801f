import type { Env } from '../../contract'
import { type Ctx, centreText, disc, fillBox, painted, paste, stroke, upright, wash } from '../../kit/basics/draw'
import { lerp } from '../../kit/basics/ease'
import { clamp } from '../../kit/basics/number'
import { stamp } from '../../kit/paint/stamp'
import { closing } from '../../kit/play/pace'
import { MODES, ROUND, type Run } from './rules'

export const ORANGE = '#f39c12'
export const SAND = '#ffe0b8'
/** Middles of the two rows. */
export const ANSWER_Y = 230
const POOL_Y = 380

const COLORS = {
  given: ['#b9e2ff', '#6aaee0'],
  placed: ['#fff1c9', '#f7c66b'],
  free: ['#ffe2b5', '#e9a85a'],
} as const

export type View = {
  /** Where each tile is drawn, and how large: `size` from 0 to 1. */
  tiles: { x: number; y: number; size: number }[]
  /** Seconds for which the answer still shows that it was wrong, or right. */
  wrongT: number
  okT: number
  t: number
}

/** The middle of the i-th of n places in a row. */
export const tileX = (i: number, n: number) => 400 + (i - (n - 1) / 2) * 76

/** New tiles grow in at their places. */
export const deal = ({ tiles }: Run): View['tiles'] =>
  tiles.map((_, i) => ({ x: tileX(i, tiles.length), y: POOL_Y, size: 0 }))

export function advance(view: View, { answer }: Run, dt: number) {
  view.t += dt
  view.wrongT = Math.max(0, view.wrongT - dt)
  view.okT = Math.max(0, view.okT - dt)
  const near = closing(14, dt)
  view.tiles.forEach((tile, i) => {
    const slot = answer.indexOf(i)
    tile.x = lerp(tile.x, tileX(slot < 0 ? i : slot, view.tiles.length), near)
    tile.y = lerp(tile.y, slot < 0 ? POOL_Y : ANSWER_Y, near)
    tile.size = Math.min(1, tile.size + 4 * dt)
  })
}

/** The tile under a point, where it is drawn at this moment; −1 beside them all. */
export const tileAt = ({ tiles }: View, x: number, y: number) =>
  tiles.findIndex(tile => Math.abs(tile.x - x) <= 34 && Math.abs(tile.y - y) <= 34)

export function drawBackground(ctx: Ctx) {
  paste(ctx, backdrop(), 0, 0)
}

const backdrop = painted(800, 600, c => {
  wash(c, '#3a2412', '#1a0f07')
})

export function drawClock({ ctx, text, W }: Env, { mode, timeLeft, solved }: Run, t: number) {
  fillBox(ctx, 40, 30, 720, 22, 11, 'rgba(0,0,0,0.45)')
  ctx.fillStyle = timeLeft > 20 ? ORANGE : Math.floor(6 * t) % 2 ? '#c0392b' : '#e74c3c'
  fillBox(ctx, 40, 30, Math.max(22, 720 * clamp(timeLeft / MODES[mode].time, 0, 1)), 22, 11)
  text(`${Math.ceil(timeLeft)}s`, W / 2, 42, 15)
  for (let k = 0; k < ROUND; k++) {
    disc(ctx, W / 2 + (k - (ROUND - 1) / 2) * 26, 82, 8, k < solved ? ORANGE : 'rgba(255,255,255,0.15)')
  }
}

export function drawTiles(ctx: Ctx, { tiles, answer, hints }: Run, view: View) {
  const { wrongT, okT } = view
  const shake = 8 * Math.sin(50 * wrongT)
  for (let slot = 0; slot < tiles.length; slot++) {
    const tint = okT ? '85,239,196' : slot < hints ? '116,185,255' : '255,255,255'
    const [fill, edge] = okT || slot < hints ? [0.28, 0.6] : [0.07, 0.2]
    fillBox(ctx, tileX(slot, tiles.length) - 34 + shake, ANSWER_Y - 34, 68, 68, 14, `rgba(${tint},${fill})`)
    stroke(ctx, `rgba(${tint},${edge})`, 2)
  }
  tiles.forEach((letter, i) => {
    const { x, y, size } = view.tiles[i]
    const slot = answer.indexOf(i)
    const kind = slot < 0 ? 'free' : slot < hints ? 'given' : 'placed'
    ctx.save()
    ctx.translate(x + (slot < 0 ? 0 : shake), y)
    ctx.scale(size, size)
    stamp(ctx, `${kind} ${letter}`, 76, 76, c => paintTile(c, letter, COLORS[kind]))
    ctx.restore()
  })
}

function paintTile(ctx: Ctx, letter: string, [top, bottom]: readonly [string, string]) {
  fillBox(ctx, -30, -26, 64, 64, 12, 'rgba(0,0,0,0.35)')
  fillBox(ctx, -32, -32, 64, 64, 12, upright(ctx, -32, 32, top, bottom))
  fillBox(ctx, -26, -28, 52, 10, 5, 'rgba(255,255,255,0.45)')
  centreText(ctx, 'bold 34px system-ui, sans-serif')
  ctx.fillStyle = '#3a2208'
  ctx.fillText(letter, 0, 3)
}
