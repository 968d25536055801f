import type { Env } from '../../contract'
import { type Ctx, fillBox, painted, paste, stroke, upright, wash } from '../../kit/basics/draw'
import { inside, type Rect } from '../../kit/basics/geometry'
import { centre, corner, type Grid } from '../../kit/basics/grid'
import { hash } from '../../kit/basics/random'
import { makeStarLevels } from '../../kit/levels/star-levels'
import type { ButtonColors } from '../../kit/menu/buttons'
import { PACKS, PAL, type Picture } from './pictures'
import { FILLED, type Game, isDone, isOverfull, type Line, MARKED, type Mode, pointsOf, starsOf } from './rules'

export const ACC = '#48c9b0'
export const CREAM = '#f9e79f'
const INK = '#e0f2ef'

export const TABS = PACKS.map((_, p): Rect => ({ x: 106 + 200 * p, y: 90, w: 188, h: 46 }))
export const TILE = (i: number): Rect => ({ x: 70 + 226 * (i % 3), y: 160 + 212 * Math.floor(i / 3), w: 208, h: 196 })
export const BTN = {
  mode: { x: 18, y: 330, w: 154, h: 50 },
  undo: { x: 18, y: 392, w: 74, h: 46 },
  hint: { x: 98, y: 392, w: 74, h: 46 },
  menu: { x: 18, y: 540, w: 154, h: 44 },
}
export const RES = {
  menu: { x: 230, y: 470, w: 160, h: 50 },
  next: { x: 410, y: 470, w: 160, h: 50 },
}
/** Seconds from the solution to the result panel. */
const PANEL_WAIT = 0.9
/** The share of the picture that turns to colour each second, from its upper left corner on. */
const REVEAL = 1.2

const COLORS: ButtonColors = {
  body: ['#253f3b', '#172a27'],
  hot: ['#2f4f4a', '#172a27'],
  ink: INK,
  active: ['#6ee7cf', '#159a80'],
  activeInk: '#04241e',
  line: 0.14,
  size: 16,
  clearLabel: true,
}

/** What only the screen knows of the picture being played. */
export type View = {
  grid: Grid
  /** Room for the numbers left of and above the grid. */
  clueW: number
  clueH: number
  /** For each cell the pulse of its last change, 1 to 0. */
  pop: number[]
  /** Chosen with the keys, and under the pointer (−1 for none). */
  cursor: number
  hover: number
  /** Seconds left of the help strip. */
  tipT: number
  fill: CanvasGradient
}

export function makeView(ctx: Ctx, { R, C, rows, columns, cells }: Game, tipT: number): View {
  const most = (lines: Line[]) => Math.max(...lines.map(({ clues }) => clues.length))
  const wide = 0.6 * most(rows)
  const high = 0.6 * most(columns)
  const size = Math.floor(Math.min(56, (800 - 210) / (C + wide), (600 - 30) / (R + high)))
  const clueW = wide * size + 10
  const clueH = high * size + 10
  const left = Math.floor(190 + (800 - 200 - C * size - clueW) / 2 + clueW)
  const top = Math.floor(15 + (600 - 30 - R * size - clueH) / 2 + clueH)
  const fill = upright(ctx, 1 - size / 2, size / 2 - 1, ACC, '#2e9e88')
  return {
    grid: { w: C, h: R, size, left, top },
    clueW,
    clueH,
    pop: cells.map(() => 0),
    cursor: 0,
    hover: -1,
    tipT,
    fill,
  }
}

export function advance(view: View, dt: number) {
  view.tipT -= dt
  view.pop = view.pop.map(pop => Math.max(0, pop - 7 * dt))
}

/** A picture in its colours within a square; with `reveal` only the corner of it that has come into view. */
function drawPicture(ctx: Ctx, { rows }: Picture, x: number, y: number, size: number, reveal = 1) {
  const R = rows.length
  const C = rows[0].length
  const s = size / Math.max(R, C)
  const side = Math.ceil(s)
  rows.forEach((row, r) => {
    for (let c = 0; c < C; c++) {
      if (row[c] === '.' || (r + c) / (R + C) > reveal) continue
      ctx.fillStyle = PAL[row[c]]
      ctx.fillRect(x + (size - C * s) / 2 + c * s, y + (size - R * s) / 2 + r * s, side, side)
    }
  })
}

export type Records = Record<string, { stars: number; time: number } | undefined>

export function makePainter(env: Env) {
  const { ctx, text } = env
  const kit = makeStarLevels(env, COLORS)
  const { button } = kit

  function menu(pack: number, records: Records) {
    const { pointer } = env
    paste(ctx, backdrop(), 0, 0)
    text('🖼️ PICTURE CROSS', 400, 46, 34, ACC)
    PACKS.forEach(({ name, list }, p) => {
      const solved = list.filter((_, i) => records[`${p}:${i}`]).length
      button(TABS[p], `${name}  ${solved}/${list.length}`, { active: p === pack, size: 15 })
    })
    PACKS[pack].list.forEach((picture, i) => {
      const at = TILE(i)
      const { x, y } = at
      const won = records[`${pack}:${i}`]
      const open = kit.open(i, records[`${pack}:${i - 1}`])
      const hot = open && inside(at, pointer.x, pointer.y)
      kit.tile(at, {
        fill: hot ? ['#2f524c', '#1d3833'] : open ? ['#234039', '#162a26'] : ['#182b28', '#11201d'],
        edge: won ? ACC : 'rgba(255,255,255,0.09)',
        wide: won ? 2 : 1.5,
        r: 16,
      })
      fillBox(ctx, x + 40, y + 10, 128, 128, 8, '#0a1614')
      if (won) drawPicture(ctx, picture, x + 44, y + 14, 120)
      else if (open) text('?', x + 104, y + 74, 54, 'rgba(224,242,239,0.28)')
      else text('🔒', x + 104, y + 74, 34, '#8a9c99')
      text(won ? picture.name : `#${i + 1}`, x + 104, y + 152, 16, open ? INK : '#6f8782')
      if (!won) return
      kit.stars(x + 74, y + 178, 8, 22, won.stars)
      text(`${won.time}s`, x + 154, y + 178, 13, '#a9cdc6')
    })
  }

  /** `solvedT`: seconds since the picture was completed, while it is. */
  function play(game: Game, view: View, where: { pack: number; i: number; mode: Mode }, solvedT?: number) {
    paste(ctx, backdrop(), 0, 0)
    side(game, where, solvedT)
    clues(game, view)
    board(game, view, solvedT)
    if (solvedT === undefined) {
      highlight(view)
      const { size, left } = view.grid
      const help: Rect = { x: left + (game.C * size) / 2 - 240, y: 536, w: 480, h: 54 }
      const rule = 'Numbers = runs of filled cells in that row/column, in order.'
      kit.help(help, view.tipT, rule, 'Fill the runs; ✕-mark cells you know are empty.', ACC, 14)
    } else if (solvedT >= PANEL_WAIT) result(game, solvedT - PANEL_WAIT)
  }

  function side(game: Game, { pack, i, mode }: { pack: number; i: number; mode: Mode }, solvedT?: number) {
    const { R, C, picture, cells, hints } = game
    text('PICTURE', 95, 36, 24, ACC)
    text('CROSS', 95, 62, 24, ACC)
    text(`${PACKS[pack].name.split(' ')[0]} · #${i + 1}`, 95, 96, 15, '#a9cdc6')
    text(`⏱ ${Math.floor(game.time)}s`, 95, 126, 20)

    fillBox(ctx, 29, 144, 132, 132, 8, '#0a1614')
    stroke(ctx, 'rgba(255,255,255,0.1)', 1.5)
    if (solvedT === undefined) {
      const s = 120 / Math.max(R, C)
      ctx.fillStyle = ACC
      cells.forEach((state, cell) => {
        if (state !== FILLED) return
        const x = 35 + (120 - C * s) / 2 + (cell % C) * s
        ctx.fillRect(x, 150 + (120 - R * s) / 2 + Math.floor(cell / C) * s, Math.ceil(s), Math.ceil(s))
      })
      text(`${R} × ${C}`, 95, 296, 17, INK)
    } else {
      drawPicture(ctx, picture, 35, 150, 120, Math.min(1.01, REVEAL * solvedT))
      text(`"${picture.name}"`, 95, 296, 17, CREAM)
    }

    const filling = mode === FILLED
    button(BTN.mode, '')
    fillBox(ctx, BTN.mode.x + (filling ? 4 : 77), BTN.mode.y + 4, 73, 42, 9, ACC)
    text('■ Fill', BTN.mode.x + 40.5, BTN.mode.y + 26, 15, filling ? '#04241e' : '#8fa9a4')
    text('✕ Mark', BTN.mode.x + 113.5, BTN.mode.y + 26, 15, filling ? '#8fa9a4' : '#04241e')
    button(BTN.undo, '↶', { size: 20, disabled: !game.history.length })
    button(BTN.hint, '💡', { size: 18 })
    text(hints ? `Hints used: ${hints}` : 'No hints = ★★★', 95, 462, 13, '#a9cdc6')
    button(BTN.menu, '☰ Pictures')
  }

  function highlight({ grid, clueW, clueH, hover, cursor }: View) {
    const { w, h, size, left, top } = grid
    const { x, y } = corner(grid, hover < 0 ? cursor : hover)
    ctx.fillStyle = 'rgba(72,201,176,0.13)'
    ctx.fillRect(left - clueW, y, clueW + w * size, size)
    ctx.fillRect(x, top - clueH, size, clueH + h * size)
    ctx.strokeStyle = '#fff'
    ctx.lineWidth = 2.5
    ctx.strokeRect(x + 2, y + 2, size - 4, size - 4)
  }

  function clues(game: Game, { grid, clueW, clueH }: View) {
    const { w, h, size, left, top } = grid
    fillBox(ctx, left - clueW, top, clueW - 4, h * size, 8, 'rgba(255,255,255,0.035)')
    fillBox(ctx, left, top - clueH, w * size, clueH - 4, 8)

    const high = Math.max(12, Math.floor(0.44 * size))
    const numbers = (line: Line, x: number, y: number, dx: number, dy: number) => {
      const color = isOverfull(game, line) ? '#ff7b7b' : isDone(game, line) ? '#3f5c57' : INK
      line.clues.forEach((clue, i) => {
        const k = line.clues.length - 1 - i
        text(clue, x - k * dx, y - k * dy, high, color)
      })
    }
    const near = 12 + 0.2 * size
    game.rows.forEach((line, r) => {
      numbers(line, left - near, top + (r + 0.5) * size + 1, 0.6 * size, 0)
    })
    game.columns.forEach((line, c) => {
      numbers(line, left + (c + 0.5) * size, top - near, 0, 0.6 * size)
    })
  }

  function board(game: Game, view: View, solvedT?: number) {
    const { w, h, size, left, top } = view.grid
    fillBox(ctx, left - 3, top - 3, w * size + 6, h * size + 6, 4, '#071210')
    game.cells.forEach((state, cell) => {
      const { x, y } = corner(view.grid, cell)
      const block = Math.floor((cell % w) / 5) + Math.floor(cell / w / 5)
      ctx.fillStyle = block % 2 ? '#1f3531' : '#182b28'
      ctx.fillRect(x + 1, y + 1, size - 2, size - 2)
      if (state === FILLED) filled(game, view, cell, solvedT)
      else if (state === MARKED) cross(x, y, size, view.pop[cell])
    })

    ctx.strokeStyle = 'rgba(120,190,176,0.5)'
    ctx.lineWidth = 2
    ctx.beginPath()
    for (let c = 5; c < w; c += 5) {
      ctx.moveTo(left + c * size, top)
      ctx.lineTo(left + c * size, top + h * size)
    }
    for (let r = 5; r < h; r += 5) {
      ctx.moveTo(left, top + r * size)
      ctx.lineTo(left + w * size, top + r * size)
    }
    ctx.rect(left, top, w * size, h * size)
    ctx.stroke()
  }

  function filled({ C, R, picture }: Game, { grid, pop, fill }: View, cell: number, solvedT = -1) {
    const { size } = grid
    const { x, y } = centre(grid, cell)
    const c = cell % C
    const r = Math.floor(cell / C)
    /** How far the sweep of colour has gone beyond this cell. */
    const beyond = REVEAL * solvedT - (r + c) / (R + C)
    const wave = beyond > 0 && beyond < 0.25 ? 0.16 * Math.sin((Math.PI * beyond) / 0.25) : 0
    const scale = 1 - 0.45 * pop[cell] + wave
    const half = size / 2 - 1
    ctx.save()
    ctx.translate(x, y)
    ctx.scale(scale, scale)
    ctx.fillStyle = beyond > 0 ? PAL[picture.rows[r][c]] : fill
    ctx.fillRect(-half, -half, 2 * half, 2 * half)
    ctx.fillStyle = `rgba(255,255,255,${0.22 + 2 * wave})`
    ctx.fillRect(-half, -half, 2 * half, Math.max(2, 0.12 * size))
    ctx.restore()
  }

  function cross(x: number, y: number, size: number, pop: number) {
    const near = (0.3 + 0.2 * pop) * size
    const far = size - near
    ctx.strokeStyle = '#6f8a85'
    ctx.lineWidth = 2
    ctx.beginPath()
    ctx.moveTo(x + near, y + near)
    ctx.lineTo(x + far, y + far)
    ctx.moveTo(x + far, y + near)
    ctx.lineTo(x + near, y + far)
    ctx.stroke()
  }

  function result(game: Game, t: number) {
    const k = Math.min(1, 3 * t)
    ctx.save()
    ctx.globalAlpha = k
    fillBox(ctx, 210, 380, 380, 156, 20, 'rgba(9,22,19,0.95)')
    stroke(ctx, ACC, 2)
    text(`"${game.picture.name}" revealed!`, 400, 408, 22, CREAM)
    kit.stars(340, 444, 13, 40, starsOf(game))
    text(`${Math.floor(game.time)}s · +${pointsOf(game)}`, 470, 444, 16)
    ctx.restore()
    if (k < 1) return
    button(RES.menu, '☰ Pictures')
    button(RES.next, 'Next ▶', { active: true })
  }

  return { menu, play, open: kit.open, refuse: kit.refuse }
}

/** A dark green wall with a faint mosaic of squares. */
const backdrop = painted(800, 600, ctx => {
  wash(ctx, '#14302b', '#0a1917')
  for (let n = 0; n < 300; n++) {
    ctx.fillStyle = `rgba(110,231,207,${0.025 * hash(n)})`
    ctx.fillRect(40 * (n % 20) + 1, 40 * Math.floor(n / 20) + 1, 38, 38)
  }
})
