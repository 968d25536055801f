/** What stands still for a whole level: floor and pillars. Crates stand on it; blasts leave their soot. */
import {
  type Ctx,
  disc,
  fillBox,
  line,
  makeCanvas,
  type Picture,
  stops,
  stroke,
  upright,
} from '../../../kit/basics/draw'
import { hash } from '../../../kit/basics/random'
import { type Cell, COLS, ROWS, WALL } from '../board'

/** Pixels a cell, and the height of the strip above the board. */
export const T = 40
export const TOP = 60
export const px = (x: number) => T * x + T / 2
export const py = (y: number) => TOP + T * y + T / 2
/** How much of a block's front shows below its top. */
const FRONT = 9

/** Two tones of floor, the top of a pillar with its light edge, and its front. The levels take turns. */
const THEMES = [
  { floor: ['#5c6a8a', '#556382'], top: '#aab8d4', edge: '#dbe5f7', front: '#65738f' },
  { floor: ['#76705a', '#6e6853'], top: '#cdbb92', edge: '#f2e5c4', front: '#87754f' },
  { floor: ['#46707a', '#406872'], top: '#93c4c2', edge: '#cdeeea', front: '#457a7c' },
  { floor: ['#65587f', '#5d5076'], top: '#b9a4d8', edge: '#e6d9fa', front: '#6d5892' },
]

export function paintGround(grid: number[][], level: number): Picture {
  const theme = THEMES[(level - 1) % THEMES.length]
  return makeCanvas(COLS * T, TOP + ROWS * T, ctx => {
    const each = (paint: (x: number, y: number, cell: Cell) => void, only?: number) => {
      grid.forEach((row, r) => {
        row.forEach((k, c) => {
          if (only === undefined || k === only) paint(T * c, TOP + T * r, { c, r })
        })
      })
    }
    each((x, y, { c, r }) => paintSlab(ctx, x, y, theme.floor[(c + r) % 2], 17 * r + c))
    ctx.fillStyle = 'rgba(10,12,30,0.3)'
    each((x, y) => ctx.fillRect(x, y + T - 2, T, 10), WALL)
    each((x, y) => paintPillar(ctx, x, y, theme), WALL)
  })
}

function paintSlab(ctx: Ctx, x: number, y: number, color: string, seed: number) {
  ctx.fillStyle = color
  ctx.fillRect(x, y, T, T)
  ctx.strokeStyle = 'rgba(15,18,40,0.16)'
  ctx.lineWidth = 1
  ctx.strokeRect(x + 0.5, y + 0.5, T, T)
  for (let i = 0; i < 4; i++) {
    ctx.fillStyle = i % 2 ? 'rgba(255,255,255,0.07)' : 'rgba(0,0,0,0.09)'
    disc(ctx, x + 4 + 32 * hash(9 * seed + i), y + 4 + 32 * hash(9 * seed + i + 4), 0.8 + 1.4 * hash(seed + i))
  }
}

function paintPillar(ctx: Ctx, x: number, y: number, { top, edge, front }: (typeof THEMES)[number]) {
  fillBox(ctx, x + 0.5, y + 4, T - 1, T - 4, 5, front)
  fillBox(ctx, x + 0.5, y, T - 1, T - FRONT, 6, edge)
  fillBox(ctx, x + 1.5, y + 2, T - 3, T - FRONT - 2, 5, top)
  ctx.fillStyle = upright(ctx, y, y + T, 'rgba(255,255,255,0.22)', 'rgba(0,0,0,0.12)')
  fillBox(ctx, x + 7, y + 7, T - 14, T - FRONT - 13, 4)
}

/** Soot stays where a bomb went off, and thinner where its flames went. */
export function paintSoot(ctx: Ctx, cell: Cell, alpha: number) {
  const x = px(cell.c)
  const y = py(cell.r)
  ctx.fillStyle = stops(ctx.createRadialGradient(x, y, 2, x, y, 19), {
    0: `rgba(16,12,16,${alpha})`,
    1: 'rgba(16,12,16,0)',
  })
  ctx.fillRect(x - T / 2, y - T / 2, T, T)
}

export function paintCrate(ctx: Ctx) {
  ctx.fillStyle = 'rgba(10,12,30,0.32)'
  ctx.fillRect(-17, 14, 34, 9)
  fillBox(ctx, -18, -15, 36, 34, 4, '#7a4320')
  fillBox(ctx, -18, -19, 36, 31, 4, '#f0b46a')
  fillBox(ctx, -17, -17.5, 34, 29, 3.5, upright(ctx, -17, 12, '#dc9448', '#c47a36'))
  fillBox(ctx, -12.5, -13, 25, 20, 2, '#9b5a28')
  for (let i = 0; i < 4; i++) {
    ctx.fillStyle = i % 2 ? '#c98240' : '#d08a46'
    ctx.fillRect(-11.5 + 5.9 * i, -12, 5.2, 18)
  }
  line(ctx, '#8a4d22', 6, -10, 4.5, 10, -10.5)
  stroke(ctx, '#e0a055', 4)
  ctx.fillStyle = '#5d3216'
  for (const x of [-14.8, 14.8]) for (const y of [-15, 9]) disc(ctx, x, y, 1.2)
}
