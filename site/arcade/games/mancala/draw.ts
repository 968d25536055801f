import type { Env } from '../../contract'
import { boxPath, type Ctx, disc, fillBox, shade, stops, stroke } from '../../kit/basics/draw'
import { ease, lerp } from '../../kit/basics/ease'
import type { Point } from '../../kit/basics/geometry'
import { TAU } from '../../kit/basics/number'
import { GOLD, GREEN } from '../../kit/table/colors'
import type { Ui } from '../../kit/table/panel'
import { drawLamplight } from '../../kit/table/room'
import { paintSlab, type Slab } from '../../kit/table/textures'
import { type Board, type Sowing, STORE, sideOf, TOP } from './rules'

const BOARD = { x: 40, y: 160, w: 720, h: 270 }
const ROUND = 80
const WOOD: Slab = { wood: '#8a5428', seed: 17, r: ROUND, shadow: [22, 9, 0.6] }
/** Room around the board for its shadow. */
const MARGIN = 30
const MIDDLE = BOARD.y + BOARD.h / 2
/** Half the width and height of the hollows. */
const PIT = { w: 36, h: 43 }
const POT = { w: 31, h: 92 }
/** How far from its middle a pit can be pressed. */
const REACH = { x: 42, y: 56 }

const SEED = 7.5
const SEEDS = ['#e8574a', '#f2a33a', '#f4dc5c', '#7ecb5a', '#3fb6a8', '#4a8fe0', '#9a6be0', '#f3efe4']
/** No more than these are drawn: a heap looks the same. */
const MOST = { pit: 26, store: 60 }

const isStore = (entry: number) => entry === STORE[0] || entry === STORE[1]

/** The middle of a pit or a store. */
export function middle(entry: number): Point {
  if (isStore(entry)) return { x: entry === STORE[TOP] ? 105 : 695, y: MIDDLE }
  return sideOf(entry) === TOP ? { x: 180 + 88 * (12 - entry), y: 230 } : { x: 180 + 88 * entry, y: 360 }
}

/** The pit under a point, or −1. */
export function pitUnder(x: number, y: number): number {
  for (let pit = 0; pit < STORE[TOP]; pit++) {
    const at = middle(pit)
    if (!isStore(pit) && Math.abs(x - at.x) <= REACH.x && Math.abs(y - at.y) <= REACH.y) return pit
  }
  return -1
}

export const drawBackground = (env: Env, ui: Ui) => drawLamplight(env, ui, '#4d3524', '#150d08', MIDDLE)

export function drawBoard(ui: Ui) {
  const { x, y, w, h } = BOARD
  ui.blit('board', x - MARGIN, y - MARGIN, w + 2 * MARGIN, h + 2 * MARGIN, c => {
    c.translate(MARGIN, MARGIN)
    paintSlab(c, { x: 0, y: 0, w, h }, WOOD)
    c.save()
    boxPath(c, 0, 0, w, h, ROUND)
    c.clip()
    // A bevel: light from above, shade below.
    boxPath(c, 0, -3, w, h, ROUND)
    stroke(c, 'rgba(40,18,4,0.5)', 6)
    boxPath(c, 0, 3, w, h + 6, ROUND)
    stroke(c, 'rgba(255,222,170,0.35)', 6)
    c.restore()
    c.translate(-x, -y)
    for (let entry = 0; entry < 14; entry++) paintHollow(c, entry)
  })
}

/** Begins a path around a pit or a store, `more` pixels outside its edge. */
function outline(ctx: Ctx, entry: number, more = 0) {
  const { x, y } = middle(entry)
  if (isStore(entry))
    boxPath(ctx, x - POT.w - more, y - POT.h - more, 2 * (POT.w + more), 2 * (POT.h + more), POT.w + more)
  else {
    ctx.beginPath()
    ctx.ellipse(x, y, PIT.w + more, PIT.h + more, 0, 0, TAU)
  }
}

function paintHollow(ctx: Ctx, entry: number) {
  const { x, y } = middle(entry)
  const half = isStore(entry) ? POT.h : PIT.h
  ctx.fillStyle = stops(ctx.createLinearGradient(0, y - half, 0, y + half), {
    0: '#24110a',
    0.45: '#4a2812',
    1: '#7d4c26',
  })
  outline(ctx, entry)
  ctx.fill()
  ctx.save()
  ctx.clip()
  ctx.translate(0, 3)
  outline(ctx, entry, 2)
  stroke(ctx, 'rgba(0,0,0,0.28)', 9)
  ctx.restore()
  const rim = stops(ctx.createLinearGradient(x, y - half, x, y + half), {
    0: 'rgba(30,12,2,0.7)',
    1: 'rgba(255,220,165,0.6)',
  })
  outline(ctx, entry, 1)
  stroke(ctx, rim, 2.5)
}

/** Where the seed number `k` lies in its heap. */
function seedAt(entry: number, k: number): Point {
  const { x, y } = middle(entry)
  // The golden angle spreads them evenly.
  const angle = 2.399 * k
  const r = 4 + 4.1 * Math.sqrt(k)
  const [wide, high] = isStore(entry) ? [0.62, 2.1] : [1.05, 1.25]
  return { x: x + wide * r * Math.cos(angle), y: y + high * r * Math.sin(angle) }
}

function drawSeed(ui: Ui, entry: number, k: number, x: number, y: number) {
  const color = SEEDS[(3 * k + 5 * entry) % SEEDS.length]
  const half = SEED + 3
  ui.blit(color, x - half, y - half, 2 * half, 2 * half, c => {
    c.translate(half, half)
    const light = stops(c.createRadialGradient(-2.2, -2.6, 0.5, 0, 0, SEED), {
      0: shade(color, 70),
      0.4: color,
      1: shade(color, -85),
    })
    disc(c, 1, 2, SEED, 'rgba(0,0,0,0.35)')
    disc(c, 0, 0, SEED, light)
    disc(c, -2.3, -2.7, 1.4, 'rgba(255,255,255,0.85)')
  })
}

export function drawSeeds(env: Env, ui: Ui, board: Board) {
  board.forEach((seeds, entry) => {
    const store = isStore(entry)
    for (let k = 0; k < Math.min(seeds, store ? MOST.store : MOST.pit); k++) {
      const { x, y } = seedAt(entry, k)
      drawSeed(ui, entry, k, x, y)
    }
    const { x, y } = middle(entry)
    const below = store || sideOf(entry) !== TOP
    const at = y + (below ? 1 : -1) * (store ? POT.h + 15 : PIT.h + 14)
    const [w, h] = store ? [42, 24] : [34, 20]
    fillBox(env.ctx, x - w / 2, at - h / 2, w, h, h / 2, 'rgba(20,9,3,0.78)')
    env.text(seeds, x, at + 1, store ? 20 : 16, store ? GOLD : '#fff')
  })
}

/** Rings around the pits that may be sown. */
export function drawPlayable(ctx: Ctx, pits: readonly number[], hover: number) {
  for (const pit of pits) {
    outline(ctx, pit, 3)
    if (pit === hover) stroke(ctx, GOLD, 4)
    else stroke(ctx, 'rgba(255,213,79,0.45)', 2.5)
  }
}

/** Shows where the last seed would fall, and what comes of it. */
export function drawPreview(env: Env, { last, again, captured }: Sowing) {
  const { ctx } = env
  const [tint, ink, text] = again
    ? ['rgba(90,230,110,0.35)', '#9dffac', 'extra turn!']
    : captured
      ? ['rgba(255,150,40,0.4)', '#ffc078', `capture ${captured}`]
      : ['rgba(255,255,255,0.16)', '#f3ebdf', 'lands here']
  ctx.fillStyle = tint
  outline(ctx, last)
  ctx.fill()
  // Between the rows; above the stores, which have no room beside them.
  const x = middle(last).x
  const y = isStore(last) ? MIDDLE - POT.h - 15 : MIDDLE
  fillBox(ctx, x - 42, y - 10, 84, 20, 10, 'rgba(20,9,3,0.85)')
  env.text(text, x, y + 1, 13, ink)
}

/** A seed on its way from one entry to the next; `t` from 0 to 1, `left` more will follow it. */
type Flight = { from: number; to: number; t: number; left: number }

export function drawFlight(env: Env, ui: Ui, board: Board, { from, to, t, left }: Flight) {
  const a = middle(from)
  const z = seedAt(to, board[to])
  const k = ease(t)
  const x = lerp(a.x, z.x, k)
  const y = lerp(a.y, z.y, k) - 40 * Math.sin(Math.PI * k)
  drawSeed(ui, to, board[to], x, y)
  if (left) env.text(`×${left}`, x, y - 18, 15, '#fff')
}

export function drawSown(ctx: Ctx, pit: number) {
  ctx.fillStyle = 'rgba(255,213,79,0.2)'
  outline(ctx, pit)
  ctx.fill()
}

export function drawMessage(env: Env, text: string) {
  const { ctx, W } = env
  fillBox(ctx, W / 2 - 130, 84, 260, 42, 12, 'rgba(10,6,3,0.8)')
  stroke(ctx, 'rgba(124,255,154,0.6)', 2)
  env.text(text, W / 2, 106, 19, GREEN)
}
