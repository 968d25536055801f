import type { Env } from '../../contract'
import { boxPath, type Ctx, disc, line, ring, stops, stroke } from '../../kit/basics/draw'
import { ease, lerp } from '../../kit/basics/ease'
import { apart, nearest, type Point } from '../../kit/basics/geometry'
import { TAU } from '../../kit/basics/number'
import { softShadow } from '../../kit/paint/light'
import { stamp } from '../../kit/paint/stamp'
import { FINGERTIP } from '../../kit/play/touches'
import { CYAN, GOLD, SOFT } from '../../kit/table/colors'
import type { Ui } from '../../kit/table/panel'
import { NORMAL_NAMES } from '../../kit/table/strengths'
import { feltTexture, paintSlab, type Slab, woodGrain } from '../../kit/table/textures'
import { MEN, MILLS, type Move, type Player, type Position, PT, phase, total } from './rules'

const BOARD = { x: 160, y: 76, side: 500 }
const STEP = 70
const RADIUS = 22
const TRAY_RADIUS = 19
/** How near a point a press must be. */
const REACH = 26
const FRAME: Slab = { wood: '#6b3f20', seed: 23, r: 14, shadow: [24, 8, 0.6], rim: ['rgba(255,224,178,0.35)', 2] }
/** The middle of each player's tray; there is no player 0. */
const TRAYS = [0, 78, 722]

export const DIFF = { x: 230, y: 10, w: 270, h: 40 }
export const UNDO = { x: 598, y: 10, w: 92, h: 40 }
export const NEW = { x: 698, y: 10, w: 92, h: 40 }

/** Seconds that the line through a new mill and a removed man are seen. */
export const FLASH_TIME = 1.4
export const GHOST_TIME = 0.45

/** Rim, face from its light to its dark side, and the turned grooves, by player. */
const SHADES = {
  1: {
    rim: '#9c8a69',
    face: { 0: '#fffdf6', 0.5: '#f0e4cb', 1: '#c6b18b' },
    groove: 'rgba(110,84,44,0.5)',
    shine: '#ffffff',
  },
  2: {
    rim: '#0d0f13',
    face: { 0: '#6f7785', 0.5: '#353a45', 1: '#171a20' },
    groove: 'rgba(0,0,0,0.6)',
    shine: '#a8b3c6',
  },
}
/** The colours that a man bursts into. */
export const DUST = [[], ['#fffdf6', '#e2d2ae', '#c6b18b'], ['#6f7785', '#353a45', '#a8b3c6']]

/** A man on his way. He takes off at `from`, or from the tray when he is placed. */
export type Flight = { p: Player; move: Move; from: Point; t: number; time: number }

export type View = {
  /** As it is to be shown: with a man who has closed a mill already on the board. */
  position: Position
  last: Move | undefined
  anim: Flight | undefined
  millFx: { m: readonly number[]; t: number } | undefined
  ghosts: readonly (Point & { p: Player; t: number })[]
  sel: number
  /** Where the selected man, or the one to place, can go; and the men that may be picked. */
  goals: readonly number[]
  movable: readonly number[]
  /** The black men of which one is to be removed. */
  prey: readonly number[]
  /** The selected man hangs on the pointer. */
  dragged: boolean
  clock: number
}

export const place = (i: number): Point => ({
  x: BOARD.x + 40 + STEP * PT[i][0],
  y: BOARD.y + 40 + STEP * PT[i][1],
})

/** The k-th man in a tray. */
export const trayPlace = (p: Player, k: number): Point => ({ x: TRAYS[p], y: 128 + 47 * k })

/** The point of the board under the pointer, or −1. */
export const pointAt = (x: number, y: number) => PT.findIndex((_, i) => apart(place(i), { x, y }) < REACH)

/** The point that a finger means: the nearest of these, or else the one under it. */
export const pointMeant = (points: readonly number[], x: number, y: number) =>
  nearest(points, i => apart(place(i), { x, y }), FINGERTIP) ?? pointAt(x, y)

export function drawTable({ W, H }: Env, ui: Ui) {
  ui.blit('table', 0, 0, W, H, c => {
    feltTexture(c, 0, 0, W, H, '#2c5a4a', 9)
    for (const x of TRAYS.slice(1)) paintTray(c, x)
    c.translate(BOARD.x, BOARD.y)
    paintBoard(c, BOARD.side)
  })
}

function paintTray(ctx: Ctx, x: number) {
  const box = { x: x - 29, y: 100, w: 58, h: 446 }
  paintSlab(ctx, box, { wood: '#6b4124', seed: x, r: 29, shadow: [12, 4, 0.5] })
  // Nine hollows, lit on their lower edge.
  for (let k = 0; k < MEN; k++) {
    const { y } = trayPlace(1, k)
    disc(ctx, x, y + 1.5, TRAY_RADIUS + 1, 'rgba(255,225,180,0.2)')
    disc(ctx, x, y, TRAY_RADIUS + 1, '#3c2110')
  }
  boxPath(ctx, box.x, box.y, box.w, box.h, 29)
  stroke(ctx, 'rgba(255,220,170,0.25)', 1.5)
}

function paintBoard(ctx: Ctx, side: number) {
  paintSlab(ctx, { x: 0, y: 0, w: side, h: side }, FRAME)
  ctx.save()
  boxPath(ctx, 11, 11, side - 22, side - 22, 7)
  ctx.clip()
  woodGrain(ctx, 11, 11, side - 22, side - 22, '#c99a61', 41)
  ctx.restore()
  boxPath(ctx, 11, 11, side - 22, side - 22, 7)
  stroke(ctx, 'rgba(40,18,4,0.6)', 2)

  // Burnt into the wood: dark, with a lit lower edge.
  ctx.lineCap = 'round'
  ctx.translate(-BOARD.x, -BOARD.y)
  for (const [color, drop] of [
    ['rgba(255,236,200,0.55)', 1.5],
    ['#4a2710', 0],
  ] as const) {
    for (const [a, , z] of MILLS) {
      line(ctx, color, 4, place(a).x, place(a).y + drop, place(z).x, place(z).y + drop)
    }
    for (const i of PT.keys()) disc(ctx, place(i).x, place(i).y + drop, 9, color)
  }
  for (const i of PT.keys()) disc(ctx, place(i).x, place(i).y - 0.5, 6.5, '#2c1507')
}

/** A man of the given radius. The higher he is lifted, the further away is his shadow. */
function drawMan(ctx: Ctx, p: Player, { x, y }: Point, r = RADIUS, lift = 0) {
  ctx.save()
  ctx.translate(x, y)
  ctx.scale(r / RADIUS, r / RADIUS)
  stamp(
    ctx,
    'shadow',
    60,
    60,
    c => softShadow(c, 15, 27, 'rgba(0,0,0,0.55)', 'rgba(0,0,0,0)'),
    2 + 0.3 * lift,
    4 + 0.6 * lift,
  )
  stamp(ctx, `man ${p}`, 60, 60, c => paintMan(c, p), 0, -lift)
  ctx.restore()
}

function paintMan(ctx: Ctx, p: Player) {
  const { rim, face, groove, shine } = SHADES[p]
  const ring = (r: number, color: string, width: number, from = 0, to = TAU, y = 0) => {
    ctx.strokeStyle = color
    ctx.lineWidth = width
    ctx.beginPath()
    ctx.arc(0, y, r, from, to)
    ctx.stroke()
  }
  disc(ctx, 0, 1.5, RADIUS, rim)
  disc(ctx, 0, -0.5, RADIUS - 0.5, stops(ctx.createRadialGradient(-8, -10, 2, 0, 0, RADIUS * 1.15), face))
  for (const r of [15.5, 7]) {
    ring(r, groove, 1.8, 0, TAU, -0.5)
    ctx.globalAlpha = 0.4
    ring(r + 1.2, shine, 1, 0.05 * TAU, 0.45 * TAU, -0.2)
    ctx.globalAlpha = 1
  }
  ctx.globalAlpha = 0.7
  ring(RADIUS - 2, shine, 1.4, 0.55 * TAU, 0.85 * TAU)
}

export function drawPosition(env: Env, ui: Ui, view: View) {
  const { ctx } = env
  const { position, last, anim, millFx, ghosts, sel, goals, movable, prey, dragged, clock } = view
  const beat = 0.5 + 0.5 * Math.sin(5 * clock)
  const green = (a: number) => `rgba(60,230,120,${a})`
  drawTrays(env, position, anim)

  if (last) {
    ring(ctx, place(last.t), RADIUS + 4, 'rgba(255,213,79,0.75)', 3)
    ctx.fillStyle = 'rgba(255,213,79,0.85)'
    if (last.f >= 0) disc(ctx, place(last.f).x, place(last.f).y, 5)
  }
  if (millFx) drawMill(ctx, millFx.m, 1 - millFx.t / FLASH_TIME)

  for (const [i, man] of position.b.entries()) {
    if (man && i !== anim?.move.f && !(dragged && i === sel)) drawMan(ctx, man as Player, place(i))
  }
  for (const i of prey) ring(ctx, place(i), RADIUS + 3 + 2 * beat, `rgba(255,70,60,${0.55 + 0.45 * beat})`, 4)
  for (const i of movable) ring(ctx, place(i), RADIUS + 3, green(0.3 + 0.4 * beat), 3)
  if (sel >= 0) ring(ctx, place(sel), RADIUS + 3, CYAN, 3.5)

  const placing = phase(position, 1) === 'place'
  for (const i of goals) {
    const { x, y } = place(i)
    disc(ctx, x, y, placing ? 5 + beat : 8 + 2 * beat, green(placing ? 0.55 + 0.35 * beat : 0.65 + 0.3 * beat))
  }
  const hovered = pointAt(ui.pointerX, ui.pointerY)
  if (goals.includes(hovered)) {
    ctx.globalAlpha = 0.5
    drawMan(ctx, 1, place(hovered))
    ctx.globalAlpha = 1
  }

  for (const { x, y, p, t } of ghosts) {
    const k = t / GHOST_TIME
    ctx.globalAlpha = 1 - k
    drawMan(ctx, p, { x, y: y - 20 * k }, RADIUS * (1 + 0.4 * k))
    ctx.globalAlpha = 1
  }
  if (dragged) drawMan(ctx, 1, { x: ui.pointerX, y: ui.pointerY }, RADIUS + 1, 6)
  if (anim) drawFlight(ctx, anim)
}

function drawFlight(ctx: Ctx, { p, move, from, t, time }: Flight) {
  const k = ease(t / time)
  const to = place(move.t)
  const lift = (move.f < 0 ? 26 : 10) * Math.sin(Math.PI * k)
  drawMan(ctx, p, { x: lerp(from.x, to.x, k), y: lerp(from.y, to.y, k) }, RADIUS + 0.12 * lift, lift)
}

/** Brightest at the start; `light` goes from 1 to 0. */
function drawMill(ctx: Ctx, mill: readonly number[], light: number) {
  const from = place(mill[0])
  const to = place(mill[2])
  ctx.save()
  ctx.lineCap = 'round'
  ctx.beginPath()
  ctx.moveTo(from.x, from.y)
  ctx.lineTo(to.x, to.y)
  for (const [width, color, a] of [
    [30, GOLD, 0.25],
    [18, GOLD, 0.6],
    [7, '#fffbe0', 1],
  ] as const) {
    ctx.globalAlpha = a * light
    stroke(ctx, color, width)
  }
  ctx.restore()
}

function drawTrays({ ctx, text }: Env, position: Position, anim: Flight | undefined) {
  for (const p of [1, 2] as const) {
    const leaving = anim?.p === p && anim.move.f < 0 ? 1 : 0
    for (let k = 0; k < position.hand[p] - leaving; k++) drawMan(ctx, p, trayPlace(p, k), TRAY_RADIUS)
    text(p === 1 ? 'YOU' : 'CPU', TRAYS[p], 84, 15, SOFT)
    text(`captured ${MEN - total(position, p === 1 ? 2 : 1)}`, TRAYS[p], 566, 14, SOFT)
  }
}

export function drawBar({ text }: Env, ui: Ui, position: Position, diff: number, canUndo: boolean) {
  ui.panel(8, 8, 214, 44)
  text(`⚪ ${total(position, 1)}   vs   ⚫ ${total(position, 2)}`, 115, 31, 18)
  ui.seg(DIFF, NORMAL_NAMES, diff)
  ui.button(UNDO, '↶ Undo', { disabled: !canUndo })
  ui.button(NEW, '⟳ New')
}

const DOING = { place: 'placing', fly: 'flying', move: 'moving' }

/** `rated`: the strength that the game counts under, where it isn't the one picked. */
export function drawTurn({ text }: Env, position: Position, mill: boolean, rated: number | undefined) {
  const counts = rated === undefined ? '' : ` · counts as ${NORMAL_NAMES[rated]}`
  const turn = `${position.turn === 1 ? 'Your move' : 'CPU'} · ${DOING[phase(position, position.turn)]}${counts}`
  text(mill ? 'MILL! remove a black man' : turn, 400, 588, 15, mill ? '#ff8a80' : SOFT)
}

/** The setup screen's panel and head; the choices follow from the kit. */
export function drawSetup({ ctx, W, H, text }: Env, ui: Ui) {
  ctx.fillStyle = 'rgba(5,10,8,0.55)'
  ctx.fillRect(0, 0, W, H)
  ui.panel(190, 120, 420, 370, 0.9)
  text("Nine Men's Morris", 400, 162, 36, '#ffd9a0', 'center', 'Georgia, serif')
  for (const p of [1, 2] as const) drawMan(ctx, p, { x: 382 + 36 * (p - 1), y: 204 }, 12)
}
