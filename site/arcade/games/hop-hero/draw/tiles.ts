/** The tile grid. Ground, blocks, ledges and spikes are painted once, in strips; what moves is painted every frame. */
import {
  type Ctx,
  disc,
  fillBox,
  line,
  makeCanvas,
  oval,
  type Picture,
  paste,
  polygon,
  shade,
} from '../../../kit/basics/draw'
import { hash } from '../../../kit/basics/random'
import type { Game } from '../sim/game'
import { ROWS, SOLID, TS, tileAt, VH, VW } from '../sim/grid'
import { BUMP_TIME } from '../sim/tiles'
import type { World } from '../sim/world'

const STILL = new Set('#=-^')
/** Columns of one painted strip, and the pixels beside it into which its tiles may reach. */
const STRIP = 8
const EDGE = 4

/** The painted strips of one world, until a tile in it changes. */
export type Strips = { world?: World; edits: number; painted: Map<number, Picture> }

export function drawTiles(ctx: Ctx, game: Game, strips: Strips) {
  const { cam, world } = game
  const first = Math.max(0, Math.floor(cam.x / TS))
  const last = Math.min(world.w - 1, first + 26)
  if (strips.world !== world || strips.edits !== world.edits) {
    Object.assign(strips, { world, edits: world.edits, painted: new Map() })
  }
  for (let strip = Math.floor(first / STRIP); strip * STRIP <= last; strip++) {
    const x = Math.round(strip * STRIP * TS - cam.x)
    if (x >= VW) break
    if (!strips.painted.has(strip)) strips.painted.set(strip, paintStrip(world, strip * STRIP))
    paste(ctx, strips.painted.get(strip)!, x - EDGE, 0)
  }
  for (let r = 0; r < ROWS; r++) {
    const row = world.t[r]
    for (let c = first; c <= last; c++) {
      if (row[c] === '.' || STILL.has(row[c])) continue
      const bump = game.bumps.find(({ tx, ty }) => tx === c && ty === r)
      const hop = bump ? 8 * Math.sin((Math.PI * bump.t) / BUMP_TIME) : 0
      drawLive(ctx, game, row[c], c, r, Math.round(c * TS - cam.x), r * TS - hop)
    }
  }
}

function paintStrip(world: World, from: number): Picture {
  return makeCanvas(STRIP * TS + 2 * EDGE, VH, ctx => {
    for (let r = 0; r < ROWS; r++) {
      for (let c = from; c < Math.min(world.w, from + STRIP); c++) {
        drawStill(ctx, world, world.t[r][c], c, r, (c - from) * TS + EDGE, r * TS)
      }
    }
  })
}

function drawStill(ctx: Ctx, world: World, tile: string, c: number, r: number, x: number, y: number) {
  if (tile === '#') drawGround(ctx, world, c, r, x, y)
  else if (tile === '=') {
    const { block } = world.theme
    fillBox(ctx, x + 1, y + 1, 30, 30, 4, block)
    ctx.fillStyle = shade(block, 36)
    ctx.fillRect(x + 3, y + 3, 26, 4)
    ctx.fillStyle = shade(block, -36)
    ctx.fillRect(x + 3, y + 25, 26, 4)
  } else if (tile === '-') drawLedge(ctx, world, x, y)
  else if (tile === '^') {
    for (let k = 0; k < 4; k++) {
      polygon(ctx, '#c3c9d6', x + 8 * k, y + 32, x + 8 * k + 4, y + 14, x + 8 * k + 8, y + 32)
      polygon(ctx, '#fff', x + 8 * k + 3, y + 22, x + 8 * k + 4, y + 15, x + 8 * k + 5, y + 22)
    }
  }
}

function drawGround(ctx: Ctx, world: World, c: number, r: number, x: number, y: number) {
  const { theme } = world
  const open = r === 0 || !SOLID.has(tileAt(world, c, r - 1))
  ctx.fillStyle = theme.dirt
  if (theme.cloud) {
    ctx.fillRect(x, open ? y + 8 : y, 32, open ? 24 : 32)
    if (open) {
      disc(ctx, x + 8, y + 12, 9, theme.top)
      disc(ctx, x + 22, y + 10, 11)
    }
    disc(ctx, x + 10 + 12 * hash(c), y + 24, 3, theme.dirt2)
    return
  }
  ctx.fillRect(x, y, 32, 32)
  ctx.fillStyle = theme.dirt2
  if (theme.deco === 'castle') {
    ctx.fillRect(x, y + 15, 32, 2)
    ctx.fillRect(x + (r % 2 ? 8 : 24), y, 2, 15)
    ctx.fillRect(x + (r % 2 ? 24 : 8), y + 17, 2, 15)
  } else {
    const h = hash(7 * c + 13 * r)
    ctx.fillRect(x + 3 + 18 * h, y + 10 + 14 * ((97 * h) % 1), 6, 4)
    ctx.fillRect(x + 20 - 10 * h, y + 22, 4, 3)
  }
  if (!open) return
  ctx.fillStyle = theme.top
  ctx.fillRect(x, y, 32, 9)
  ctx.fillStyle = theme.top2
  ctx.fillRect(x, y + 8, 32, 3)
  if (theme.deco === 'hills') {
    ctx.fillStyle = theme.top
    for (let k = 0; k < 4; k++) {
      polygon(ctx, x + 8 * k, y, x + 8 * k + 4, y - 4 - 3 * hash(c + k), x + 8 * k + 8, y)
    }
  } else if (theme.ice) {
    ctx.fillStyle = '#fff'
    for (let k = 0; k < 3; k++) {
      const left = x + 4 + 10 * k + 4 * hash(3 * c + k)
      polygon(ctx, left, y + 10, left + 4, y + 10, left + 2, y + 15 + 5 * hash(c + k))
    }
  }
}

function drawLedge(ctx: Ctx, { theme }: World, x: number, y: number) {
  ctx.fillStyle = theme.plank
  if (theme.cloud) {
    disc(ctx, x + 8, y + 7, 8)
    disc(ctx, x + 22, y + 6, 9)
    ctx.fillStyle = theme.top2
    ctx.fillRect(x, y + 6, 32, 7)
    return
  }
  ctx.fillRect(x, y, 32, 9)
  ctx.fillStyle = shade(theme.plank, -50)
  ctx.fillRect(x, y + 7, 32, 2)
  ctx.fillRect(x + 15, y, 2, 7)
}

function drawLive(ctx: Ctx, game: Game, tile: string, c: number, r: number, x: number, y: number) {
  const { springs, time, world } = game
  if (tile === 'o') drawCoin(ctx, x + 16, y + 16, Math.abs(Math.cos(3 * time + 0.6 * c)))
  else if (tile === 'B') drawBrick(ctx, x, y)
  else if (tile === 'S') drawSpring(ctx, x, y, springs.has(`${c},${r}`) ? 6 : 0)
  else if (tile === 'x') drawLava(ctx, x, y, c, r > 0 && world.t[r - 1][c] !== 'x', time)
  else if (tile === 'U') drawUsed(ctx, x, y)
  else if (tile === 'X') {
    if (!world.gateOpen) drawGate(ctx, x, y)
  } else if ('GPL'.includes(tile)) drawCrate(ctx, x, y, time)
}

function drawCoin(ctx: Ctx, x: number, y: number, k: number) {
  oval(ctx, x, y, 9 * k + 1.5, 11, '#b8860b')
  oval(ctx, x, y, 7 * k + 1, 9, '#ffd23f')
  ctx.fillStyle = '#fff6c0'
  ctx.fillRect(x - 1 - 2 * k, y - 6, Math.max(1, 2 * k), 8)
}

function drawBrick(ctx: Ctx, x: number, y: number) {
  ctx.fillStyle = '#8c3a26'
  ctx.fillRect(x, y, 32, 32)
  ctx.fillStyle = '#c8603c'
  for (const top of [1, 17]) {
    ctx.fillRect(x + 1, y + top, 14, 6)
    ctx.fillRect(x + 17, y + top, 14, 6)
    ctx.fillRect(x + 1, y + top + 8, 6, 6)
    ctx.fillRect(x + 9, y + top + 8, 14, 6)
    ctx.fillRect(x + 25, y + top + 8, 6, 6)
  }
}

function drawSpring(ctx: Ctx, x: number, y: number, k: number) {
  const top = y + 10 + k
  const turn = (y + 30 - top) / 4
  line(ctx, '#c9cfdb', 3, x + 8, top, x + 24, top + turn, x + 8, top + 2 * turn, x + 24, top + 3 * turn, x + 8, y + 30)
  fillBox(ctx, x + 3, y + 4 + k, 26, 7, 3, '#e5383b')
  ctx.fillStyle = '#3a3f4d'
  ctx.fillRect(x + 4, y + 28, 24, 4)
}

function drawLava(ctx: Ctx, x: number, y: number, c: number, surface: boolean, time: number) {
  ctx.fillStyle = '#e5431f'
  ctx.fillRect(x, surface ? y + 6 : y, 32, 32)
  if (!surface) return
  ctx.fillStyle = '#ff9d2e'
  ctx.beginPath()
  ctx.moveTo(x, y + 10)
  for (let k = 0; k <= 8; k++) ctx.lineTo(x + 4 * k, y + 6 + 3 * Math.sin(4 * time + 0.8 * (8 * c + k)))
  ctx.lineTo(x + 32, y + 14)
  ctx.lineTo(x, y + 14)
  ctx.fill()
}

function drawUsed(ctx: Ctx, x: number, y: number) {
  fillBox(ctx, x + 1, y + 1, 30, 30, 5, '#7a6e64')
  ctx.fillStyle = '#4f473f'
  ctx.fillRect(x + 4, y + 13, 24, 6)
}

function drawGate(ctx: Ctx, x: number, y: number) {
  ctx.fillStyle = 'rgba(12,8,16,0.55)'
  ctx.fillRect(x + 2, y, 28, 32)
  ctx.fillStyle = '#9aa0ad'
  for (const bar of [5, 15, 25]) ctx.fillRect(x + bar, y, 4, 32)
  ctx.fillRect(x + 2, y + 13, 28, 4)
}

function drawCrate(ctx: Ctx, x: number, y: number, time: number) {
  fillBox(ctx, x + 1, y + 1, 30, 30, 6, '#3d2168')
  fillBox(ctx, x + 3, y + 3, 26, 26, 5, '#7b4fc0')
  ctx.fillStyle = '#56318f'
  ctx.fillRect(x + 3, y + 8, 26, 3)
  ctx.fillRect(x + 3, y + 21, 26, 3)
  ctx.fillStyle = '#fff2a0'
  ctx.globalAlpha = 0.25 + 0.35 * (0.5 + 0.5 * Math.sin(4 * time + 0.05 * x))
  disc(ctx, x + 16, y + 16, 11)
  ctx.globalAlpha = 1
  ctx.fillStyle = '#ffd84f'
  ctx.beginPath()
  for (let k = 0; k < 10; k++) {
    const angle = (k * Math.PI) / 5 - Math.PI / 2
    const radius = k % 2 ? 3.6 : 8.5
    ctx.lineTo(x + 16 + radius * Math.cos(angle), y + 16 + radius * Math.sin(angle))
  }
  ctx.fill()
}
