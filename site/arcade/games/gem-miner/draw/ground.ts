/** The cave itself: what is painted once for each, and the earth that the miner eats away. */
import {
  type Ctx,
  disc,
  fillBox,
  kept,
  makeCanvas,
  oval,
  type Picture,
  paste,
  patternOf,
  upright,
} from '../../../kit/basics/draw'
import { hash } from '../../../kit/basics/random'
import { COLS, LEVELS, ROWS } from '../levels'
import type { Cell, Game, Place } from '../rules'

/** Pixels a cell, and the height of the strip above the cave. */
const T = 40
export const TOP = 40
export const px = (c: number) => T * c + T / 2
export const py = (r: number) => TOP + T * r + T / 2
const W = COLS * T
const H = TOP + ROWS * T
/** How far a corner of earth is worn off. */
const WORN = 12
const SOLID = '.#w'

/** Earth and its lit edge, the hollows behind, the stone around: one set for each cave. */
export const SOILS = [
  { earth: '#8a5a35', edge: '#c98f56', hollow: '#24170f', stone: '#6d6a70' },
  { earth: '#9a6b2f', edge: '#dfa956', hollow: '#27190b', stone: '#75695a' },
  { earth: '#4f6b4a', edge: '#8cb072', hollow: '#121c15', stone: '#5f6d6a' },
  { earth: '#6a5a8c', edge: '#a693cf', hollow: '#181327', stone: '#66648a' },
  { earth: '#3f6a80', edge: '#77afc4', hollow: '#0d1a24', stone: '#5a6d7c' },
  { earth: '#8c4540', edge: '#d0806c', hollow: '#250f10', stone: '#75595e' },
]

/** What lies behind everything, the pattern that earth is filled with, and the colour of its lit edge. */
type Ground = { hollow: Picture; earth: CanvasPattern; edge: string }

export const groundOf = (cave: number) => kept(`cave ${cave}`, () => paintGround(cave))

function paintGround(cave: number): Ground {
  const { earth, edge, hollow, stone } = SOILS[cave]
  const back = makeCanvas(W, H)
  const ctx = back.ctx
  ctx.fillStyle = hollow
  ctx.fillRect(0, 0, W, H)
  pebbles(ctx, 260, 3, ['rgba(255,255,255,0.03)', 'rgba(0,0,0,0.22)'], 14)
  LEVELS[cave].map.forEach((row, r) => {
    for (let c = 0; c < COLS; c++) if (row[c] === '#') paintStone(ctx, c, r, stone)
  })
  const stuff = makeCanvas(W, H)
  const soil = stuff.ctx
  soil.fillStyle = earth
  soil.fillRect(0, 0, W, H)
  pebbles(soil, 900, 1, ['rgba(0,0,0,0.13)', 'rgba(255,255,255,0.08)', 'rgba(0,0,0,0.2)'], 4)
  pebbles(soil, 90, 2, ['rgba(0,0,0,0.07)', 'rgba(255,255,255,0.05)'], 26)
  return { hollow: back, earth: patternOf(ctx, stuff), edge }
}

function pebbles(ctx: Ctx, count: number, seed: number, colors: string[], size: number) {
  for (let i = 0; i < count; i++) {
    const n = 4 * i + 5000 * seed
    const r = size * (0.3 + 0.7 * hash(n))
    oval(ctx, W * hash(n + 1), H * hash(n + 2), r, 0.65 * r, colors[i % colors.length], Math.PI * hash(n + 3))
  }
}

function paintStone(ctx: Ctx, c: number, r: number, color: string) {
  const x = T * c
  const y = TOP + T * r
  ctx.fillStyle = '#17151a'
  ctx.fillRect(x, y, T, T)
  fillBox(ctx, x + 1, y + 1, T - 2, T - 2, 7, color)
  ctx.fillStyle = upright(ctx, y, y + T, 'rgba(255,255,255,0.2)', 'rgba(0,0,0,0.4)')
  ctx.fill()
  ctx.fillStyle = 'rgba(0,0,0,0.16)'
  for (let i = 0; i < 3; i++) {
    const n = 60 * r + 3 * c + i
    disc(ctx, x + 8 + 24 * hash(n), y + 8 + 24 * hash(n + 900), 1.5 + 3 * hash(n + 400))
  }
}

/** The four corners of a cell, clockwise. */
const CORNERS = [
  [0, 0],
  [1, 0],
  [1, 1],
  [0, 1],
]

/** Paints what is left of a cave; with a place, only the cells around it, which is all that one bite changes. */
export function paintCave(ctx: Ctx, { cave, grid }: Game, place?: Place) {
  const ground = groundOf(cave)
  const { c, r } = place ?? { c: 0, r: 0 }
  ctx.save()
  ctx.beginPath()
  if (place) ctx.rect(T * (c - 1), TOP + T * (r - 1), 3 * T, 3 * T)
  else ctx.rect(0, 0, W, H)
  ctx.clip()
  paste(ctx, ground.hollow, 0, 0)
  if (place) paintEarth(ctx, grid, ground, { c: c - 2, r: r - 2 }, { c: c + 2, r: r + 2 })
  else paintEarth(ctx, grid, ground, { c: 1, r: 1 }, { c: COLS - 2, r: ROWS - 2 })
  ctx.restore()
}

/** Earth that still stands, lit from above. Its corners are worn off, and it fills those of the hollows. */
function paintEarth(ctx: Ctx, grid: Cell[][], { earth, edge }: Ground, from: Place, to: Place) {
  const fill = (paint: string | CanvasPattern, rise: number) => {
    ctx.fillStyle = paint
    ctx.beginPath()
    for (let r = Math.max(1, from.r); r <= Math.min(ROWS - 2, to.r); r++) {
      for (let c = Math.max(1, from.c); c <= Math.min(COLS - 2, to.c); c++) {
        const x = T * c
        const y = TOP + T * r - rise
        const { k } = grid[r][c]
        const beside = CORNERS.map(([dx, dy]) => {
          const column = c + 2 * dx - 1
          const row = r + 2 * dy - 1
          return [grid[r][column].k, grid[row][c].k, grid[row][column].k]
        })
        if (k === '.') {
          const worn = beside.map(([a, b, across]) =>
            SOLID.includes(a) || SOLID.includes(b) || across === '.' ? 0 : WORN,
          )
          ctx.roundRect(x, y, T, T, worn)
        } else if (k !== 'w') {
          CORNERS.forEach(([dx, dy], i) => {
            if (beside[i][0] === '.' && beside[i][1] === '.')
              fillet(ctx, x + T * dx, y + T * dy, 1 - 2 * dx, 1 - 2 * dy)
          })
        }
      }
    }
    ctx.fill()
  }
  fill('rgba(0,0,0,0.4)', -5)
  fill(edge, 2)
  fill(earth, 0)
}

function fillet(ctx: Ctx, x: number, y: number, dx: number, dy: number) {
  ctx.moveTo(x, y)
  ctx.lineTo(x + WORN * dx, y)
  ctx.quadraticCurveTo(x, y, x, y + WORN * dy)
}

export function paintBrick(ctx: Ctx) {
  fillBox(ctx, -20, -20, 40, 40, 4, '#3a1c17')
  for (let row = 0; row < 3; row++) {
    for (const [x, w] of row % 2
      ? [
          [-19.5, 9],
          [-9.5, 19],
          [10.5, 9],
        ]
      : [
          [-19.5, 19],
          [0.5, 19],
        ]) {
      const y = -19.2 + 13.2 * row
      fillBox(ctx, x, y, w, 12, 2.5, upright(ctx, y, y + 12, '#d4694a', '#9c3f2d'))
      ctx.fillStyle = 'rgba(255,225,200,0.3)'
      ctx.fillRect(x + 2, y + 1, w - 4, 1.4)
    }
  }
}
