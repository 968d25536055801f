import type { Env } from '../../contract'
import {
  boxPath,
  type Ctx,
  fillBox,
  makeCanvas,
  paste,
  ring,
  starPath,
  stops,
  stroke,
  upright,
  wash,
} from '../../kit/basics/draw'
import { lerp } from '../../kit/basics/ease'
import { inside, type Rect } from '../../kit/basics/geometry'
import { plural } from '../../kit/basics/number'
import { textIn } from '../../kit/basics/text'
import { makeStarLevels } from '../../kit/levels/star-levels'
import type { ButtonColors } from '../../kit/menu/buttons'
import { raised } from '../../kit/paint/raised'
import { flippedBy, type Game, isPerfect, litCount, PACKS, starsOf } from './rules'

export const ACC = '#ffd34d'
export const GREEN = '#7dffb0'
const CYAN = '#9fe8ff'
const GREY = '#a9aec8'

/** The board's square. */
const SIDE = 430
const BX = 185
const BY = 92
const PANEL: Rect = { x: 200, y: 150, w: 400, h: 300 }
/** Above the board: a hint that hides the lights is none. */
const HELP: Rect = { x: 150, y: 4, w: 500, h: 46 }

const lower = (x: number): Rect => ({ x, y: 538, w: 150, h: 50 })
export const BTN = { menu: lower(76), undo: lower(242), reset: lower(408), hint: lower(574) }
const onPanel = (x: number): Rect => ({ x, y: 380, w: 110, h: 50 })
export const CLR = { menu: onPanel(220), retry: onPanel(345), next: onPanel(470) }
export const TABS = PACKS.map((_, p): Rect => ({ x: 24 + 190 * p, y: 96, w: 182, h: 46 }))
export const TILE = (i: number): Rect => ({ x: 114 + 118 * (i % 5), y: 168 + 102 * Math.floor(i / 5), w: 100, h: 86 })

const COLORS: ButtonColors = {
  body: ['#2d3150', '#1d2036'],
  hot: ['#3a3f62', '#262a45'],
  ink: '#eef',
  active: ['#ffe07a', '#e0a10e'],
  activeInk: '#2a1d00',
  line: 0.12,
  activeLine: 0.5,
  r: 13,
  size: 18,
  faded: 0.4,
}

/** What only the screen knows of a level. */
export type View = {
  t: number
  /** Pixels of a cell's side and between two cells. */
  cell: number
  gap: number
  /** For each cell how bright it is by now, and the pulse of a flip, 1 to 0. */
  glow: number[]
  pop: number[]
  /** Rings around pressed cells; `t` from 0 to 1. */
  ripples: { cell: number; t: number }[]
  /** Chosen with the keys, under the pointer (−1 for none), and where the frame is on its way between them. */
  cursor: number
  hover: number
  frame: { x: number; y: number }
  /** The cell of the last hint; −1 for none. */
  hint: number
  /** Seconds left of the help box. */
  tipT: number
}

export function makeView({ level: { n }, lights }: Game, tipT: number): View {
  const gap = n === 3 ? 16 : 10
  const view: View = {
    t: 0,
    cell: (SIDE - gap * (n - 1)) / n,
    gap,
    glow: [...lights],
    pop: lights.map(() => 0),
    ripples: [],
    cursor: Math.floor((n * n) / 2),
    hover: -1,
    frame: { x: 0, y: 0 },
    hint: -1,
    tipT,
  }
  view.frame = cellXY(view, n, view.cursor)
  return view
}

/** The corner of a cell. */
function cellXY({ cell, gap }: View, n: number, i: number) {
  return { x: BX + (i % n) * (cell + gap), y: BY + Math.floor(i / n) * (cell + gap) }
}

export function centre(view: View, n: number, i: number) {
  const { x, y } = cellXY(view, n, i)
  return { x: x + view.cell / 2, y: y + view.cell / 2 }
}

/** The cell under a point; −1 between and beside the cells. */
export function cellAt({ cell, gap }: View, n: number, x: number, y: number): number {
  const pitch = cell + gap
  const column = Math.floor((x - BX) / pitch)
  const row = Math.floor((y - BY) / pitch)
  const onBoard = column >= 0 && column < n && row >= 0 && row < n
  return onBoard && x - BX - column * pitch <= cell && y - BY - row * pitch <= cell ? row * n + column : -1
}

const selected = ({ hover, cursor }: View) => (hover < 0 ? cursor : hover)

export function advance(view: View, { level: { n }, lights }: Game, dt: number) {
  view.t += dt
  view.tipT -= dt
  const aim = cellXY(view, n, selected(view))
  const glide = Math.min(1, 18 * dt)
  view.frame = { x: lerp(view.frame.x, aim.x, glide), y: lerp(view.frame.y, aim.y, glide) }
  lights.forEach((light, i) => {
    view.glow[i] = lerp(view.glow[i], light, Math.min(1, 12 * dt))
    view.pop[i] = Math.max(0, view.pop[i] - 5 * dt)
  })
  for (const ripple of view.ripples) ripple.t += 2.2 * dt
  view.ripples = view.ripples.filter(({ t }) => t < 1)
}

/** What a press on the cell shows. */
export function flip(view: View, { level: { n, wrap } }: Game, cell: number) {
  for (const k of flippedBy(n, cell, wrap)) view.pop[k] = 1
  view.ripples.push({ cell, t: 0 })
  view.hint = -1
  view.tipT = Math.min(view.tipT, 0.4)
}

function lamp(ctx: Ctx, x: number, y: number, r: number, on: boolean) {
  starPath(ctx, x, y, r)
  ctx.fillStyle = on ? upright(ctx, y - r, y + r, '#fff2a8', '#f5a623') : 'rgba(255,255,255,0.08)'
  ctx.fill()
  stroke(ctx, on ? '#8a5a00' : 'rgba(255,255,255,0.25)', 1.5)
}

export type Menu = { pack: number; cursor: number; stars: readonly (readonly number[])[]; shakeT: number }

export function makePainter(env: Env) {
  const { ctx, text, W, H } = env
  const kit = makeStarLevels(env, COLORS, lamp)
  const { button, stars } = kit
  const night = makeCanvas(W, H, c => paintNight(c, W, H))
  const halo = makeCanvas(128, 128, paintHalo)

  function menu({ pack, cursor, stars: won, shakeT }: Menu) {
    paste(ctx, night, 0, 0)
    text('💡 LIGHTS OUT', W / 2, 44, 34, ACC)
    text(`★ ${won.flat().reduce((sum, n) => sum + n, 0)} / ${3 * won.flat().length}`, W / 2, 76, 17, '#ffe9a0')
    PACKS.forEach(({ name, count }, p) => {
      button(TABS[p], `${name}  ${won[p].filter(Boolean).length}/${count}`, { active: p === pack, size: 16 })
    })
    won[pack].forEach((earned, i) => {
      const on = i === cursor
      const at = TILE(i)
      if (on) at.x += 4 * Math.sin(60 * shakeT)
      const open = kit.open(i, won[pack][i - 1])
      const hot = on || inside(at, env.pointer.x, env.pointer.y)
      kit.tile(at, {
        fill: !open
          ? ['#1c1e2c', '#14151f']
          : earned
            ? ['#5a4a1a', '#3a2f0e']
            : [hot ? '#3e4470' : '#2f3456', '#1f2238'],
        edge: on ? ACC : earned ? 'rgba(255,211,77,0.35)' : 'rgba(255,255,255,0.1)',
        wide: on ? 3 : 1.5,
      })
      const middle = at.x + at.w / 2
      if (open) {
        text(i + 1, middle, at.y + 32, 28, earned ? '#ffe9a0' : '#e8e8ff')
        stars(middle, at.y + 64, 9, 24, earned)
      } else text('🔒', middle, at.y + at.h / 2, 26)
    })
    if (PACKS[pack].wrap)
      text('Wrap boards: the edges join up — a press on the edge flips the far side too.', W / 2, 566, 15, CYAN)
    else text('Fewer presses = more stars. Hit par for ★★★.', W / 2, 566, 15, GREY)
  }

  function box(y: number, label: string, value: number, color: string) {
    fillBox(ctx, 32, y, 120, 74, 14, 'rgba(255,255,255,0.05)')
    text(label, 92, y + 20, 12, GREY)
    text(value, 92, y + 48, 30, color)
  }

  function sides(game: Game, name: string, level: number, best: number) {
    const { level: made, lights, history } = game
    const lit = litCount(lights)
    textIn(env, 144, 'LIGHTS OUT', 92, 112, 23, ACC)
    text(name, 92, 142, 14, '#cfd3ee')
    text(`Level ${level + 1}`, 92, 162, 14, '#cfd3ee')
    box(190, 'MOVES', history.length, history.length > made.par ? '#ffb35c' : '#fff')
    box(276, 'PAR', made.par, '#fff')
    box(362, 'LIT', lit, lit ? ACC : GREEN)

    text('ON TRACK FOR', 708, 124, 12, GREY)
    stars(708, 152, 11, 30, starsOf(game))
    if (best) {
      text('BEST', 708, 202, 12, GREY)
      stars(708, 228, 11, 30, best)
    }
    text('LIGHTS OFF', 708, 284, 12, GREY)
    fillBox(ctx, 653, 300, 110, 10, 5, 'rgba(255,255,255,0.1)')
    const off = Math.max(0, 1 - lit / litCount(made.lights))
    if (off) fillBox(ctx, 653, 300, Math.max(10, 110 * off), 10, 5, off === 1 ? GREEN : ACC)
    if (made.wrap) text('↔ ↕ edges wrap', 708, 348, 14, CYAN)
  }

  const cornerRadius = (side: number) => Math.max(8, 0.18 * side)

  function cell(view: View, n: number, i: number) {
    const { x, y } = centre(view, n, i)
    const g = view.glow[i]
    const half = view.cell / 2
    const scale = 1 + 0.07 * view.pop[i]
    ctx.save()
    ctx.translate(x, y)
    ctx.scale(scale, scale)
    const top = `rgb(${46 + 209 * g},${50 + 170 * g},${78 - 10 * g})`
    const foot = `rgb(${28 + 200 * g},${30 + 120 * g},${48 - 20 * g})`
    const rim = g > 0.5 ? 'rgba(255,246,196,0.85)' : 'rgba(255,255,255,0.12)'
    const at = { x: -half, y: -half, w: view.cell, h: view.cell }
    raised(ctx, at, upright(ctx, -half, half, top, foot), { r: cornerRadius(view.cell), rim, line: 2 })
    if (g > 0.02) {
      ctx.globalAlpha = 0.9 * g
      paste(ctx, halo, -0.9 * half, -0.9 * half, 1.8 * half, 1.8 * half)
      ctx.globalAlpha = 1
    }
    ctx.fillStyle = `rgba(255,255,255,${0.07 + 0.15 * g})`
    fillBox(ctx, -0.82 * half, -0.84 * half, 1.64 * half, 0.7 * half, 0.28 * half)
    ctx.restore()
  }

  function wrapMarks(t: number) {
    ctx.save()
    ctx.strokeStyle = 'rgba(127,230,255,0.6)'
    ctx.lineWidth = 2
    ctx.setLineDash([10, 8])
    boxPath(ctx, BX - 13, BY - 13, SIDE + 26, SIDE + 26, 20)
    ctx.stroke()
    ctx.globalAlpha = 0.6 + 0.3 * Math.sin(3 * t)
    text('⇕', BX + SIDE / 2, BY - 30, 22, CYAN)
    text('⇔', BX - 24, BY + SIDE / 2, 20, CYAN)
    text('⇔', BX + SIDE + 24, BY + SIDE / 2, 20, CYAN)
    ctx.restore()
  }

  function board({ level: { n, wrap }, lights }: Game, view: View, playing: boolean) {
    fillBox(ctx, BX - 14, BY - 14, SIDE + 28, SIDE + 28, 22, 'rgba(0,0,0,0.35)')
    view.glow.forEach((g, i) => {
      if (g < 0.05) return
      const { x, y } = centre(view, n, i)
      ctx.globalAlpha = 0.4 * g
      paste(ctx, halo, x - view.cell, y - view.cell, 2 * view.cell, 2 * view.cell)
    })
    ctx.globalAlpha = 1
    if (wrap) wrapMarks(view.t)
    lights.forEach((_, i) => {
      cell(view, n, i)
    })
    for (const ripple of view.ripples) {
      const r = 0.3 * view.cell + 1.3 * (view.cell + view.gap) * ripple.t
      ring(ctx, centre(view, n, ripple.cell), r, `rgba(255,240,180,${0.6 * (1 - ripple.t)})`, 3)
    }
    if (playing) marks(view, n, wrap)
  }

  /** The chosen cell, those that flip with it, and the hint. */
  function marks(view: View, n: number, wrap: boolean) {
    const outline = ({ x, y }: { x: number; y: number }, color: string, wide: number, out: number) => {
      const side = view.cell + 2 * out
      boxPath(ctx, x - out, y - out, side, side, cornerRadius(side))
      stroke(ctx, color, wide)
    }
    const chosen = selected(view)
    for (const k of flippedBy(n, chosen, wrap)) {
      if (k !== chosen) outline(cellXY(view, n, k), 'rgba(255,255,255,0.35)', 2, 2)
    }
    outline(view.frame, '#fff', 3, 4)
    if (view.hint >= 0) outline(cellXY(view, n, view.hint), GREEN, 4, 5 + 2 * Math.sin(8 * view.t))
  }

  function play(game: Game, view: View, where: { name: string; level: number; best: number }, playing: boolean) {
    paste(ctx, night, 0, 0)
    sides(game, where.name, where.level, where.best)
    board(game, view, playing)
    button(BTN.menu, '☰ Levels')
    button(BTN.undo, '↶ Undo', { disabled: !game.history.length })
    button(BTN.reset, '↺ Reset')
    button(BTN.hint, '💡 Hint')
    if (!playing) return
    const rule = game.level.wrap
      ? 'Edges wrap: neighbours continue on the other side!'
      : 'Tap a light — it flips along with its 4 neighbours.'
    kit.help(HELP, view.tipT, rule, 'Turn every light off!', ACC)
  }

  function result(game: Game, t: number, last: boolean) {
    const content = () => {
      text('Lights out!', W / 2, PANEL.y + 46, 34, ACC)
      for (let s = 0; s < 3; s++) {
        const a = env.clamp((t - 0.3 - 0.25 * s) * 4, 0, 1)
        lamp(ctx, W / 2 + 70 * (s - 1), PANEL.y + 118, 28 * (a < 1 ? 0.3 + 0.9 * a : 1), s < starsOf(game))
      }
      const hinted = game.usedHint ? '  ·  hint used' : ''
      const presses = plural(game.history.length, 'press', 'presses')
      textIn(env, PANEL.w - 20, `${presses}  ·  par ${game.level.par}${hinted}`, W / 2, PANEL.y + 174, 17)
      if (isPerfect(game)) text('PERFECT — matched par!', W / 2, PANEL.y + 202, 15, GREEN)
    }
    kit.result(t, { at: PANEL, fill: '#1d2036', edge: ACC, from: 0.8 }, content, [
      [CLR.menu, '☰ Levels', { size: 16 }],
      [CLR.retry, '↺ Retry', { size: 16 }],
      [CLR.next, last ? 'Finish ★' : 'Next ▶', { size: 16, active: true }],
    ])
  }

  return { menu, play, result, open: kit.open, refuse: kit.refuse }
}

function paintNight(ctx: Ctx, W: number, H: number) {
  wash(ctx, '#171a2e', '#090a12')
  ctx.fillStyle = stops(ctx.createRadialGradient(W / 2, H / 2, 60, W / 2, H / 2, 480), {
    0: 'rgba(255,200,90,0.05)',
    1: 'rgba(0,0,0,0.3)',
  })
  ctx.fillRect(0, 0, W, H)
}

function paintHalo(ctx: Ctx) {
  ctx.fillStyle = stops(ctx.createRadialGradient(64, 64, 4, 64, 64, 64), {
    0: 'rgba(255,244,190,0.95)',
    0.4: 'rgba(255,205,90,0.45)',
    1: 'rgba(255,170,40,0)',
  })
  ctx.fillRect(0, 0, 128, 128)
}
