import type { Env } from '../../contract'
import { boxPath, fillBox, starPath, stops, stroke, wash } from '../../kit/basics/draw'
import { ease, lerp } from '../../kit/basics/ease'
import type { Point, Rect } from '../../kit/basics/geometry'
import { plural } from '../../kit/basics/number'
import { textIn } from '../../kit/basics/text'
import { makeSubButton } from '../../kit/menu/buttons'
import { glowFill, stamp } from '../../kit/paint/stamp'
import type { makeCounter } from '../../kit/play/counter'
import type { Dir } from '../../kit/play/steer'
import { type Game, goalOf, maxTile, SIZES, streakBonus, type Tile } from './rules'

export const GOLD = '#ffd36b'
export const RAINBOW = ['#ff7ab6', GOLD, '#7dffb0', '#7ac8ff', '#fff']
const ORANGE = '#f39c12'
const GREEN = '#5be37d'
const GREY = '#9a95b0'

/** Seconds of the nudge after a refused move. */
export const NUDGE = 0.15
/** Seconds in which tiles slide, and in which a fresh or merged one takes its size. */
const SLIDE = 0.11
const GROW = 0.18

const BOARD = { x: 165, y: 108, w: 470, h: 470 }
export const MIDDLE = { x: BOARD.x + BOARD.w / 2, y: BOARD.y + BOARD.h / 2 }
/** The side that a tile is painted with; every board scales it to its own. */
const SIDE = 106

const sizeButton = (i: number): Rect => ({ x: 22, y: 150 + 62 * i, w: 110, h: 50 })
export const SIZE_BTN = SIZES.map((_, i) => sizeButton(i))
export const BTN = { undo: { x: 668, y: 150, w: 110, h: 50 }, fresh: { x: 668, y: 212, w: 110, h: 50 } }

/** What only the screen knows. */
export type View = {
  t: number
  /** How far the tiles of a move have come, 0 to 1. */
  slid: number
  /** New and merged tiles, and how far each has grown to its size: `k` from 0 to 1. */
  growth: WeakMap<Tile, { k: number; merged: boolean }>
  nudge?: { dir: Dir; left: number }
  /** Points of the last merging move. */
  gain: number
  /** Seconds for which these still show. */
  gainT: number
  wildT: number
  helpT: number
}

export const makeView = (): View => ({
  t: 0,
  slid: 1,
  growth: new WeakMap(),
  gain: 0,
  gainT: 0,
  wildT: 0,
  helpT: 5,
})

/** Moves all that moves; true when the tiles of a move have arrived. */
export function advance(view: View, { tiles, sliding }: Game, dt: number): boolean {
  view.t += dt
  view.helpT -= dt
  view.gainT = Math.max(0, view.gainT - dt)
  view.wildT = Math.max(0, view.wildT - dt)
  if (view.nudge && (view.nudge.left -= dt) <= 0) view.nudge = undefined
  if (sliding) view.slid = Math.min(1, view.slid + dt / SLIDE)
  for (const tile of tiles) {
    const growth = view.growth.get(tile)
    if (growth) growth.k = Math.min(1, growth.k + dt / GROW)
  }
  return sliding && view.slid === 1
}

const gap = (n: number) => (n < 5 ? 12 : 9)
export const tileSide = (n: number) => (BOARD.w - (n + 1) * gap(n)) / n

export function centre(n: number, cell: number): Point {
  const side = tileSide(n)
  const at = (i: number) => gap(n) + i * (side + gap(n)) + side / 2
  return { x: BOARD.x + at(cell % n), y: BOARD.y + at(Math.floor(cell / n)) }
}

/** For 8, 16, 32 … */
const HUES = [24, 14, 4, 354, 50, 48, 46, 44, 42, 280, 260, 220, 190, 160]

export function color(v: number): string {
  if (v <= 4) return v === 2 ? '#eee4da' : '#ede0c8'
  const l = Math.log2(v)
  return `hsl(${HUES[Math.min(l, 16) - 3]},${l < 12 ? 80 : 60}%,${Math.max(38, 62 - 2 * l)}%)`
}

function textSize(v: number): number {
  if (v < 100) return 46
  if (v < 1000) return 38
  return v < 10000 ? 30 : Math.min(24, 150 / String(v).length)
}

export function makePainter(env: Env, counter: ReturnType<typeof makeCounter>) {
  const { ctx, text, W } = env
  const button = makeSubButton(env, { fill: ORANGE, edge: '#ffd38a', ink: '#1a1206', subInk: '#3a2a0a', size: 18 })

  function card(label: string, value: number, x: number, bump = 0) {
    fillBox(ctx, x, 64, 130, 34, 8, '#2a2738')
    if (bump) fillBox(ctx, x, 64, 130, 34, 8, `rgba(255,180,80,${(0.35 * bump).toFixed(2)})`)
    text(label, x + 10, 81, 12, GREY, 'left')
    text(value, x + 120, 81, 17 + 4 * bump, '#fff', 'right')
  }

  function drawCards({ score, moves }: Game, { gain, gainT }: View) {
    textIn(env, 216, 'TILE MERGE', W / 2, 40, 34, '#f5c26b')
    card('SCORE', counter.shown, 165, counter.bump)
    card('BEST', Math.max(env.best(), score), 305)
    card('MOVES', moves, 505)
    if (!gainT) return
    ctx.globalAlpha = gainT
    text(`+${gain}`, 285, 56 - 26 * (1 - gainT), 18, GOLD, 'right')
    ctx.globalAlpha = 1
  }

  function drawSide(game: Game, bests: number[], t: number) {
    const { n, history, reached, streak } = game
    text('Board', 77, 128, 14, GREY)
    SIZES.forEach((size, i) => {
      button(SIZE_BTN[i], `${size}×${size}`, bests[i] ? `best ${bests[i]}` : '', size === n)
    })
    const steps = history.length
    button(BTN.undo, '↶ Undo', steps ? plural(steps, 'step') : 'U key', false, steps > 0)
    button(BTN.fresh, 'New game', 'N key')

    const goal = goalOf(n)
    text(`Goal: ${goal}`, 723, 300, 14, reached ? GREEN : GREY)
    fillBox(ctx, 673, 314, 100, 8, 4, 'rgba(255,255,255,0.12)')
    const way = Math.min(1, Math.log2(Math.max(2, maxTile(game))) / Math.log2(goal))
    fillBox(ctx, 673, 314, Math.max(8, 100 * way), 8, 4, reached ? GREEN : ORANGE)

    text('Streak', 723, 352, 14, GREY)
    for (let i = 0; i < 5; i++) {
      const lit = `hsl(${30 - 6 * i},95%,${57 + 7 * Math.sin(6 * t + i)}%)`
      fillBox(ctx, 673 + 21 * i, 366, 16, 16, 4, streak - 2 > i ? lit : 'rgba(255,255,255,0.1)')
    }
    if (streak >= 3) text(`+${streakBonus(streak)}% pts`, 723, 396, 12, '#ff9f5a')
    else text(`${streak} in a row`, 723, 396, 12, GREY)
    text('★ = wild tile', 723, 430, 12, '#ffe8a3')
    text('merges with any', 723, 446, 11, GREY)
  }

  function drawWild(t: number) {
    const half = SIDE / 2
    stamp(ctx, 'wild glow', SIDE + 48, SIDE + 48, c => {
      boxPath(c, -half, -half, SIDE, SIDE, 8)
      glowFill(c, '#fff', '#fff', 18)
    })
    const rainbow = ctx.createLinearGradient(-half, -half, half, half)
    for (let i = 0; i < 5; i++) rainbow.addColorStop(i / 4, `hsl(${Math.round(60 * t + 70 * i) % 360},85%,62%)`)
    fillBox(ctx, -half, -half, SIDE, SIDE, 8, rainbow)
    stroke(ctx, '#fff', 3)
    ctx.rotate(0.25 * Math.sin(3 * t))
    ctx.fillStyle = '#fff'
    starPath(ctx, 0, 2, 27)
    ctx.fill()
  }

  function drawNumber(v: number, t: number) {
    const half = SIDE / 2
    const fill = color(v)
    if (v >= 128) {
      const level = Math.min(10, Math.log2(v) - 6)
      ctx.globalAlpha = 0.7 + 0.3 * Math.sin(3 * t + level)
      stamp(ctx, `glow ${v}`, SIDE + 80, SIDE + 80, c => {
        boxPath(c, -half, -half, SIDE, SIDE, 8)
        glowFill(c, fill, fill, 12 + 2.5 * level)
      })
      ctx.globalAlpha = 1
    }
    stamp(ctx, `tile ${v}`, SIDE, SIDE, c => {
      boxPath(c, -half, -half, SIDE, SIDE, 8)
      c.fillStyle = fill
      c.fill()
      c.fillStyle = stops(c.createLinearGradient(0, -half, 0, half), {
        0: 'rgba(255,255,255,0.28)',
        0.45: 'rgba(255,255,255,0)',
        1: 'rgba(0,0,0,0.14)',
      })
      c.fill()
    })
    text(v, 0, 2, textSize(v), v <= 4 ? '#5c5348' : '#fff')
  }

  function drawTile(n: number, tile: Tile, { slid, growth, t }: View) {
    const grown = growth.get(tile)
    const k = grown?.k ?? 1
    // A tile that comes with this move waits until the others have made room.
    if (k < 0.05 && slid < 1) return
    const from = centre(n, tile.from)
    const to = centre(n, tile.cell)
    const size = grown?.merged ? 1 + 0.15 * Math.sin(Math.PI * k) : 0.3 + 0.7 * k
    const scale = (tileSide(n) / SIDE) * size
    ctx.save()
    ctx.translate(lerp(from.x, to.x, ease(slid)), lerp(from.y, to.y, ease(slid)))
    ctx.scale(scale, scale)
    if (tile.v) drawNumber(tile.v, t)
    else drawWild(t)
    ctx.restore()
  }

  function drawBoard({ n, tiles, over, sliding }: Game, view: View) {
    const { x, y, w, h } = BOARD
    ctx.save()
    if (view.nudge) {
      const { dir, left } = view.nudge
      const way = 6 * Math.sin((Math.PI * left) / NUDGE)
      ctx.translate(way * dir.x, way * dir.y)
    }
    fillBox(ctx, x + 4, y + 8, w, h, 14, 'rgba(0,0,0,0.35)')
    fillBox(ctx, x, y, w, h, 14, '#2a2738')
    if (!over && !sliding && tiles.length >= n * n - 1) {
      boxPath(ctx, x - 2, y - 2, w + 4, h + 4, 16)
      stroke(ctx, `rgba(255,80,80,${0.35 + 0.3 * Math.sin(7 * view.t)})`, 4)
    }
    const side = tileSide(n)
    for (let cell = 0; cell < n * n; cell++) {
      const at = centre(n, cell)
      fillBox(ctx, at.x - side / 2, at.y - side / 2, side, side, 8, '#363248')
    }
    // Those that merge pass under the tiles they merge into.
    for (const gone of [true, false]) for (const tile of tiles) if (tile.gone === gone) drawTile(n, tile, view)
    if (over) {
      fillBox(ctx, x, y, w, h, 14, 'rgba(20,17,32,0.72)')
      text('No more moves', MIDDLE.x, MIDDLE.y, 34)
    }
    ctx.restore()
  }

  /** A line on a dark box that fades with its last second. */
  function note(left: number, words: string, y: number, [w, h]: [number, number], size: number, ink: string) {
    if (left <= 0) return
    ctx.globalAlpha = Math.min(1, left)
    fillBox(ctx, (W - w) / 2, y - h / 2, w, h, 12, 'rgba(16,13,28,0.88)')
    textIn(env, w - 20, words, W / 2, y, size, ink)
    ctx.globalAlpha = 1
  }

  return (game: Game, view: View, bests: number[]) => {
    wash(ctx, '#251f38', '#120f1e')
    drawCards(game, view)
    drawSide(game, bests, view.t)
    drawBoard(game, view)
    if (!game.over)
      note(view.wildT, '★ Wild tile: slide it into any number to double it', 550, [400, 36], 15, '#ffe8a3')
    if (!game.moves) note(view.helpT, 'Swipe or use arrows — equal tiles merge', MIDDLE.y, [440, 48], 20, '#fff')
  }
}
