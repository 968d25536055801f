import type { Env } from '../../contract'
import { disc, fillBox, line, oval, ring, stops, stroke, wash } from '../../kit/basics/draw'
import type { Point, Rect } from '../../kit/basics/geometry'
import { wrap } from '../../kit/basics/number'
import { textIn } from '../../kit/basics/text'
import { stamp } from '../../kit/paint/stamp'
import { helpStrip } from '../../kit/play/hud'
import { CPU_LEVELS } from './computer'
import {
  blobsOf,
  COLS,
  ENTRY,
  GARBAGE,
  landing,
  level,
  type Pair,
  POP,
  pace,
  ROWS,
  type Round,
  SETTLE,
  shifted,
  type Well,
} from './rules'

export const CELL = 40
const WIDTH = COLS * CELL
const HEIGHT = ROWS * CELL
const TOP = 70
const PINK = '#ffb3d9'
const BLUE = '#9fd4ff'
const GREY = '#c9c4e0'
export const YELLOW = '#ffe14f'

/** The light, main and dark shade of every blob. */
export const COL: Record<number, readonly [string, string, string]> = {
  1: ['#ffc2cf', '#ff4d6d', '#9e1030'],
  2: ['#c9ffd4', '#45d36a', '#16702e'],
  3: ['#c8f2ff', '#3bb8e8', '#11608a'],
  4: ['#fff4bf', '#ffcf3a', '#9a6e00'],
  [GARBAGE]: ['#e4e6ee', '#9097a8', '#4a5060'],
}

export const MODE_BTN: Rect[] = [0, 1].map(i => ({ x: 250, y: 200 + 130 * i, w: 300, h: 100 }))
export const LEVEL_BTN = { lower: { x: 230, y: 445, w: 70, h: 60 }, higher: { x: 500, y: 445, w: 70, h: 60 } }
const MODES = ['Endless', 'Vs CPU']

const HELP = '←/→ move • ↑/X rotate • ↓ soft • Space drop  |  Tap sides / tap pair / swipe down'

export type View = {
  t: number
  helpT: number
  /** Seconds since a well was full. */
  overT: number
  /** For each well and cell the seconds left of the squash after a landing. */
  squash: number[][]
}

const SQUASH = 0.22
export const makeView = (): View => ({ t: 0, helpT: 7, overT: 0, squash: [0, 1].map(() => Array(COLS * ROWS).fill(0)) })

export function land({ squash }: View, well: number, cells: number[]) {
  for (const cell of cells) squash[well][cell] = SQUASH
}

export function advanceView(view: View, dt: number) {
  view.t += dt
  view.helpT -= dt
  view.squash = view.squash.map(cells => cells.map(left => Math.max(0, left - dt)))
}

/** The top left corner of a well. */
export function origin({ wells }: Pick<Round, 'wells'>, well: Well): Point {
  if (wells.length === 1) return { x: 220, y: TOP }
  return { x: well === wells[0] ? 50 : 510, y: TOP }
}

const middle = (i: number) => (i + 0.5) * CELL

export function makePainter(env: Env) {
  const { ctx, text, rand, W } = env
  const bubbles = Array.from({ length: 24 }, () => ({
    x: rand(0, W),
    y: rand(0, 680),
    r: rand(6, 30),
    up: rand(8, 30),
  }))

  function background(t: number) {
    wash(ctx, '#341a52', '#0d1230')
    ctx.fillStyle = 'rgba(255,255,255,0.035)'
    for (const { x, y, r, up } of bubbles) disc(ctx, x, wrap(y - up * t, 680) - 40, r)
  }

  /** `look` is how far the pupils are lowered; `squash`, from 0 to 1, presses the blob flat onto what is below it. */
  function blob(color: number, x: number, y: number, scale = 1, look = 0, squash = 0) {
    const r = 0.44 * CELL
    ctx.save()
    ctx.translate(x, y + r * scale * squash)
    ctx.scale(scale * (1 + squash), scale * (1 - squash))
    stamp(ctx, `blob ${color} ${look}`, CELL, CELL, c => {
      const [light, main, dark] = COL[color]
      c.fillStyle = stops(c.createRadialGradient(-0.35 * r, -0.4 * r, 0.1 * r, 0, 0, r), {
        0: light,
        0.5: main,
        1: dark,
      })
      disc(c, 0, 0, r)
      if (color === GARBAGE) {
        line(c, '#3a3f4e', 2.5, -5, -3, 0, 4, 5, -3)
        return
      }
      for (const side of [-1, 1]) {
        disc(c, 6 * side, -1, 4.6, '#fff')
        disc(c, 6 * side, look, 2.4, '#1a1230')
      }
      oval(c, -7, -11, 4.5, 2.4, 'rgba(255,255,255,0.75)', -0.6)
    })
    ctx.restore()
  }

  function frame(edge: string) {
    fillBox(ctx, -8, -8, WIDTH + 16, HEIGHT + 16, 14, 'rgba(10,8,28,0.82)')
    stroke(ctx, edge, 2)
    ctx.fillStyle = 'rgba(255,255,255,0.05)'
    for (let x = 1; x < COLS; x++) ctx.fillRect(x * CELL - 0.5, 0, 1, HEIGHT)
    const x = middle(ENTRY.x)
    const y = middle(ENTRY.y)
    ctx.strokeStyle = 'rgba(255,80,80,0.45)'
    ctx.lineWidth = 3
    ctx.beginPath()
    ctx.moveTo(x - 9, y - 9)
    ctx.lineTo(x + 9, y + 9)
    ctx.moveTo(x + 9, y - 9)
    ctx.lineTo(x - 9, y + 9)
    ctx.stroke()
  }

  /** Joins neighbours of one colour. */
  function links({ grid }: Well, heights: number[]) {
    grid.forEach((color, cell) => {
      if (!color || color === GARBAGE) return
      const x = cell % COLS
      for (const next of [x < COLS - 1 ? cell + 1 : -1, cell + COLS]) {
        if (grid[next] !== color) continue
        line(ctx, COL[color][1], 0.56 * CELL, middle(x), heights[cell], middle(next % COLS), heights[next])
      }
    })
  }

  function heap(well: Well, squash: number[]) {
    const { grid, phase, timer, popping, fell } = well
    // Between two settling steps the blobs glide.
    const above = phase === 'settle' ? (CELL * timer) / SETTLE : 0
    const heights = grid.map((_, cell) => middle(Math.floor(cell / COLS)) - (fell.includes(cell) ? above : 0))
    links(well, heights)
    const grown = 1 + 1.2 * (POP - timer)
    const white = Math.floor(timer / 0.05) % 2 === 0
    grid.forEach((color, cell) => {
      if (!color) return
      const x = middle(cell % COLS)
      const y = heights[cell]
      const pops = popping.includes(cell)
      if (pops && white) {
        disc(ctx, x, y, 0.44 * CELL * grown, '#fff')
      } else blob(color, x, y, pops ? grown : 1, 0, 0.2 * Math.sin((Math.PI * squash[cell]) / SQUASH))
    })
  }

  /** Everything turns to garbage and drops out at three speeds. */
  function ruins({ grid }: Well, overT: number) {
    grid.forEach((color, cell) => {
      const x = cell % COLS
      const y = Math.floor(cell / COLS)
      if (color) blob(GARBAGE, middle(x), middle(y) + overT ** 2 * 100 * (((x + y) % 3) + 1))
    })
  }

  function pair(round: Round, well: Well, ghost: boolean) {
    const { piece } = well
    const target = landing(well)
    if (!piece || !target) return
    if (ghost) {
      for (const { x, y, color } of blobsOf(target)) {
        ring(ctx, { x: middle(x), y: middle(y) }, 0.4 * CELL, `${COL[color][1]}99`, 3)
      }
    }
    const glide = shifted(well, 0, 1) ? 0.9 * CELL * Math.min(1, well.fallT / pace(round, well)) : 0
    for (const { x, y, color } of blobsOf(piece)) blob(color, middle(x), middle(y) + glide, 1, 2)
    ring(ctx, { x: middle(piece.x), y: middle(piece.y) + glide }, 0.48 * CELL, '#fff', 3)
  }

  /** A row above the well: a large blob for every six, then a small one for each. */
  function incoming(pending: number) {
    let left = pending
    for (let x = 15; left > 0 && x < WIDTH - 10; ) {
      const six = left >= 6
      blob(GARBAGE, x, -24, six ? 0.7 : 0.45)
      left -= six ? 6 : 1
      x += six ? 30 : 20
    }
  }

  function drawWell(round: Round, well: Well, view: View, label: string) {
    const own = well === round.wells[0]
    const { x, y } = origin(round, well)
    ctx.save()
    ctx.translate(x, y)
    frame(own ? '#ff6fb1' : '#5aa9ff')
    if (well.dead) ruins(well, view.overT)
    else {
      heap(well, view.squash[own ? 0 : 1])
      pair(round, well, own)
    }
    incoming(well.pending)
    if (well.chain > 1 && well.phase !== 'spawn') text(`${well.chain} chain`, WIDTH / 2, 20, 20, YELLOW)
    text(label, WIDTH / 2, HEIGHT + 26, 16, own ? PINK : BLUE)
    ctx.restore()
  }

  function panel(x: number, y: number, w: number, h: number) {
    fillBox(ctx, x, y, w, h, 12, 'rgba(10,8,28,0.82)')
  }

  function nextBox(pairs: Pair[], x: number, y: number) {
    panel(x, y, 70, 130)
    text('NEXT', x + 35, y + 11, 12, GREY)
    pairs.forEach(({ pivot, other }, i) => {
      const scale = i ? 0.7 : 1
      const at = i ? { x: x + 52, y: y + 98 } : { x: x + 24, y: y + 76 }
      blob(other, at.x, at.y - scale * CELL, scale)
      blob(pivot, at.x, at.y, scale)
    })
  }

  return {
    menu(t: number, mode: number, cpuLv: number, open: number, bestChain: number) {
      background(t)
      text('PAIR DROP', 400, 100, 56, PINK)
      text('Connect 4 of a colour — chains multiply your score!', 400, 150, 17, GREY)
      MODE_BTN.forEach(({ x, y, w, h }, i) => {
        fillBox(ctx, x, y, w, h, 18, i === mode ? 'rgba(255,111,177,0.4)' : 'rgba(255,255,255,0.07)')
        stroke(ctx, i === mode ? '#fff' : 'rgba(255,255,255,0.3)', i === mode ? 3 : 1)
        text(MODES[i], 400, y + 34, 30)
      })
      text(`Best chain: ${bestChain}`, 400, 272, 14, YELLOW)
      text(`CPU level ${cpuLv} / ${CPU_LEVELS}`, 400, 402, 16, BLUE)
      text('◀', 265, 475, 26, cpuLv > 1 ? '#fff' : '#667')
      text('▶', 535, 475, 26, cpuLv < open ? '#fff' : '#667')
      textIn(env, 236, open < CPU_LEVELS ? 'Beat a level to unlock the next' : 'Choose CPU level', 400, 476, 14, GREY)
      text('↑/↓ choose, ←/→ CPU level, Space to start — or click', 400, 560, 15, GREY)
    },

    play(round: Round, view: View, cpuLv: number, bestChain: number) {
      const [own, foe] = round.wells
      const pairs = round.queue.slice(own.next, own.next + 2)
      background(view.t)
      drawWell(round, own, view, foe ? `YOU — ${own.score}` : 'YOU')
      if (foe) {
        drawWell(round, foe, view, `CPU Lv ${cpuLv} — ${foe.score}`)
        nextBox(pairs, 365, 70)
        text(`Speed ${level(round)}`, 400, 240, 15, GREY)
        text('VS', 400, 300, 34, PINK)
      } else {
        nextBox(pairs, 520, 70)
        panel(520, 230, 200, 150)
        text(`Score ${own.score}`, 535, 255, 18, '#fff', 'left')
        text(`Speed ${level(round)}`, 535, 285, 16, GREY, 'left')
        text(`Popped ${own.popped}`, 535, 312, 15, GREY, 'left')
        text(`Best chain ${Math.max(bestChain, own.maxChain)}`, 535, 340, 15, YELLOW, 'left')
      }
      helpStrip(env, view.helpT, HELP, 19, 14)
    },
  }
}
