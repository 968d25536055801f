import type { Env } from '../../contract'
import { boxPath, type Color, type Ctx, fillBox, painted, paste, stops, stroke } from '../../kit/basics/draw'
import { inside, type Point, type Rect } from '../../kit/basics/geometry'
import { textIn } from '../../kit/basics/text'
import { asTime } from '../../kit/levels/times'
import type { FlatLook } from '../../kit/menu/buttons'
import { emoji, stamp } from '../../kit/paint/stamp'
import { LAYOUTS } from './layouts'
import { type Game, isStuck, type Place, type Tile } from './rules'

export const SAND = '#ffe9b0'
export const CORAL = '#e17055'
export const BUTTONS: FlatLook = { plain: '#4a2419', hot: '#6b3626', edge: 'rgba(255,200,160,0.45)' }

/** Seconds in which a taken tile rises and fades. */
const GONE_TIME = 0.4
/** Height of a half tile for its width. */
const TALL = 1.3

/** Where a layout lies: the size of a half tile, how far each layer is shifted up and left, and the corner. */
export type Frame = { unit: number; depth: number; x: number; y: number }

export function frameOf(places: readonly Place[]): Frame {
  const maxX = Math.max(...places.map(({ x }) => x)) + 2
  const maxY = Math.max(...places.map(({ y }) => y)) + 2
  const unit = Math.min(740 / maxX, 440 / (TALL * maxY))
  return { unit, depth: 0.28 * unit, x: (800 - maxX * unit) / 2 + 10, y: 80 + (450 - TALL * maxY * unit) / 2 }
}

export const placeOf = ({ unit, depth, ...corner }: Frame, { x, y, z }: Place): Rect => ({
  x: corner.x + x * unit - z * depth,
  y: corner.y + TALL * y * unit - z * depth,
  w: 2 * unit,
  h: 2 * TALL * unit,
})

/** The uppermost tile under the point. */
export const tileAt = (frame: Frame, tiles: readonly Tile[], { x, y }: Point) =>
  tiles.filter(tile => inside(placeOf(frame, tile), x, y)).at(-1)

/** What only the screen knows. */
export type View = {
  t: number
  frame: Frame
  gone: { tile: Tile; age: number }[]
  /** Seconds for which tiles still shake. */
  shaking: Map<Tile, number>
}

export function advance(view: View, dt: number) {
  view.t += dt
  for (const gone of view.gone) gone.age += dt
  view.gone = view.gone.filter(({ age }) => age < GONE_TIME)
  for (const [tile, left] of view.shaking) {
    if (left > dt) view.shaking.set(tile, left - dt)
    else view.shaking.delete(tile)
  }
}

type Look = 'free' | 'blocked' | 'selected'
const FILLS: Record<Look, readonly [string, string]> = {
  free: ['#fffaf0', '#efe3cc'],
  blocked: ['#fffaf0', '#d9ccb4'],
  selected: ['#fff3c4', '#ffd877'],
}

/** A tile around (0, 0), with its thickness down and to the right. */
function paintTile(ctx: Ctx, { unit, depth }: Frame, face: string, look: Look) {
  const [w, h] = [2 * unit, 2 * TALL * unit]
  const plate = (shift: number, fill: Color) => fillBox(ctx, shift - w / 2, shift - h / 2, w - 1, h - 1, 7, fill)
  const thick = 0.9 * depth
  plate(thick + 3, 'rgba(10,20,12,0.28)')
  plate(thick, '#7a5a3a')
  plate(thick / 2, '#c9b48f')
  const [from, to] = FILLS[look]
  plate(0, stops(ctx.createLinearGradient(-w / 2, -h / 2, w / 2, h / 2), { 0: from, 1: to }))
  stroke(ctx, 'rgba(90,60,30,0.45)', 1)
  emoji(ctx, face, Math.floor(0.58 * w), 2)
  if (look === 'blocked') plate(0, 'rgba(40,20,10,0.22)')
}

const felt = painted(800, 600, c => {
  c.fillStyle = stops(c.createRadialGradient(400, 300, 60, 400, 300, 520), { 0: '#2c6149', 1: '#0f2a20' })
  c.fillRect(0, 0, 800, 600)
})

export function makePainter(env: Env) {
  const { ctx, text, pointer, W, H } = env
  function drawTile({ frame, shaking }: View, tile: Tile, look: Look) {
    const { x, y, w, h } = placeOf(frame, tile)
    const shift = 3 * Math.sin(60 * (shaking.get(tile) ?? 0))
    const room = 2 * frame.depth + 8
    const name = `tile ${tile.face} ${look} ${frame.unit}`
    stamp(ctx, name, w + room, h + room, c => paintTile(c, frame, tile.face, look), x + w / 2 + shift, y + h / 2)
    return { x: x + shift, y, w: w - 1, h: h - 1 }
  }

  function outline({ x, y, w, h }: Rect, color: string, wide: number) {
    boxPath(ctx, x, y, w, h, 7)
    stroke(ctx, color, wide)
  }

  function table(game: Game, view: View, playing: boolean) {
    const { tiles, free, selected, hint, layout, time } = game
    const touched = playing ? tileAt(view.frame, tiles, pointer) : undefined
    for (const tile of tiles) {
      const at = drawTile(view, tile, tile === selected ? 'selected' : free.has(tile) ? 'free' : 'blocked')
      if (tile === selected) outline(at, CORAL, 3)
      else if (hint?.includes(tile)) outline(at, `rgba(80,200,255,${0.6 + 0.4 * Math.sin(8 * view.t)})`, 3)
      else if (tile === touched && free.has(tile)) outline(at, 'rgba(225,112,85,0.55)', 2)
    }
    for (const { tile, age } of view.gone) {
      ctx.save()
      ctx.globalAlpha = 1 - age / GONE_TIME
      ctx.translate(0, -80 * age)
      drawTile(view, tile, 'free')
      ctx.restore()
    }
    fillBox(ctx, 20, 14, 760, 46, 12, 'rgba(0,0,0,0.4)')
    textIn(env, 250, `${LAYOUTS[layout].name} · ${tiles.length} left`, 36, 37, 18, SAND, 'left')
    text(`⏱ ${asTime(time)}`, 300, 37, 18, '#fff', 'left')
    if (!playing || !isStuck(game)) return
    fillBox(ctx, W / 2 - 170, H - 60, 340, 44, 12, 'rgba(25,10,6,0.9)')
    text('No matching free tiles — shuffle!', W / 2, H - 38, 18, '#ffb3a7')
  }

  return {
    table,
    background: () => paste(ctx, felt(), 0, 0),
    title() {
      text('TILE PAIRS', W / 2, 90, 48, SAND)
      text('Match free tiles in pairs until the table is clear', W / 2, 135, 17)
    },
  }
}
