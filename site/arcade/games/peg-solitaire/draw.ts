import type { Env } from '../../contract'
import {
  type Ctx,
  disc,
  fillBox,
  makeCanvas,
  oval,
  type Picture,
  paste,
  ring,
  shadowed,
  sizeOf,
  stops,
} from '../../kit/basics/draw'
import { lerp } from '../../kit/basics/ease'
import { apart, inside, nearest, type Point, type Rect } from '../../kit/basics/geometry'
import { seeded } from '../../kit/basics/random'
import { textIn } from '../../kit/basics/text'
import { makeStarLevels } from '../../kit/levels/star-levels'
import type { ButtonColors } from '../../kit/menu/buttons'
import { softShadow } from '../../kit/paint/light'
import { stamp } from '../../kit/paint/stamp'
import { type Board, count, type Game, type Jump, LEVELS, movesFrom, starsOf, TRI } from './rules'

const ACCENT = '#f0b27a'
export const RED = '#ff9f9f'
const GOLD = '#ffd84f'
const PALE = '#ffb3b3'

/** Pixels between two holes. */
const spacing = (board: Board) => (board === TRI ? 92 : 66)
/** Radius of a peg. */
const pegR = (board: Board) => 0.32 * spacing(board)
/** Shares of a flight, and of the fading of a removed peg, a second. */
const FLIGHT = 4.5
const FADE = 3

const left = (y: number): Rect => ({ x: 20, y, w: 130, h: 48 })
export const BTN = { list: left(120), undo: left(180), restart: left(240), hint: left(300) }
const onPanel = (x: number): Rect => ({ x, y: 372, w: 160, h: 50 })
export const RES = { list: onPanel(230), next: onPanel(410) }
export const TILE = (i: number): Rect => ({ x: 70 + 134 * (i % 5), y: 150 + 160 * Math.floor(i / 5), w: 122, h: 140 })

const COLORS: ButtonColors = {
  body: ['#4a3426', '#2e2018'],
  hot: ['#5a4030', '#2e2018'],
  ink: '#f3dcc0',
  active: ['#ffc78f', '#c76a1f'],
  activeInk: '#2a1505',
  line: 0.14,
  size: 16,
}

/** What only the screen knows of an attempt. Holes are −1 for none. */
export type View = {
  t: number
  /** The middle of every hole. */
  pos: Point[]
  sel: number
  hover: number
  hint?: Jump
  /** The peg on its way to a hole; `hop` is how high it rises in between, `t` goes from 0 to 1. */
  flight?: { from: Point; to: number; hop: number; t: number }
  /** Removed pegs that fade away, the same way. */
  popping: { hole: number; t: number }[]
  /** Seconds left of the help box. */
  tipT: number
  /** Seconds since the last jump. */
  restT: number
}

/** A peg in the player's hand; it has moved once it is more than a tap. */
export type Hand = { hole: number; from: Point; at: Point; moved: boolean }

/** The board in the middle of the room beside the buttons. */
function holePlaces(board: Board): Point[] {
  const S = spacing(board)
  const middle = (axis: 'x' | 'y') => {
    const all = board.holes.map(hole => hole[axis])
    return (Math.min(...all) + Math.max(...all)) / 2
  }
  return board.holes.map(({ x, y }) => ({ x: 477.5 + (x - middle('x')) * S, y: 320 + (y - middle('y')) * S }))
}

export const makeView = ({ board }: Game, tipT: number): View => ({
  t: 0,
  pos: holePlaces(board),
  sel: -1,
  hover: -1,
  popping: [],
  tipT,
  restT: 0,
})

/** The hole under a point, −1 when none is near. */
export function holeAt({ pos }: View, { board }: Game, x: number, y: number): number {
  return nearest([...pos.keys()], hole => apart(pos[hole], { x, y }), 0.48 * spacing(board)) ?? -1
}

/** Gives the hole that a peg lands in right now. */
export function advance(view: View, dt: number): number | undefined {
  view.t += dt
  view.tipT -= dt
  view.restT += dt
  for (const peg of view.popping) peg.t += FADE * dt
  view.popping = view.popping.filter(({ t }) => t < 1)
  const { flight } = view
  if (!flight || (flight.t += FLIGHT * dt) < 1) return undefined
  view.flight = undefined
  return flight.to
}

export function makePainter(env: Env) {
  const { ctx, text, W, H } = env
  const kit = makeStarLevels(env, COLORS)
  const { button, stars } = kit
  const room = makeCanvas(W, H, c => paintRoom(c, W, H))
  const tables = new Map<Board, Picture>()

  /** The room with the empty board in it. */
  function table(board: Board, pos: Point[]): Picture {
    let canvas = tables.get(board)
    if (!canvas) {
      canvas = makeCanvas(W, H)
      const c = canvas.ctx
      paste(c, room, 0, 0)
      paintBoard(c, board, pos)
      tables.set(board, canvas)
    }
    return canvas
  }

  function menu(best: readonly number[], cursor: number) {
    paste(ctx, room, 0, 0)
    text('📍 PEG SOLITAIRE', W / 2, 50, 34, ACCENT)
    const sum = best.reduce((a, b) => a + b, 0)
    text(`★ ${sum} / ${3 * LEVELS.length}   ·   end on the gold ring for ★★★`, W / 2, 90, 16, '#f3dcc0')
    LEVELS.forEach(({ name, board, start }, i) => {
      const at = TILE(i)
      const x = at.x + at.w / 2
      const open = kit.open(i, best[i - 1])
      const lit = i === cursor || inside(at, env.pointer.x, env.pointer.y)
      kit.tile(at, {
        fill: open ? [lit ? '#7a5539' : '#5c3f2a', '#38261a'] : ['#1c1512', '#15100d'],
        edge: i === cursor ? ACCENT : best[i] ? 'rgba(255,216,79,0.5)' : 'rgba(255,255,255,0.1)',
        wide: i === cursor ? 3 : 1.5,
      })
      if (!open) {
        text('🔒', x, at.y + at.h / 2, 26)
        return
      }
      stamp(ctx, name, 90, 90, c => paintSmall(c, board, start), x, at.y + 50)
      text(name, x, at.y + 100, 13)
      stars(x, at.y + 122, 8, 22, best[i])
    })
  }

  type Paint = keyof typeof PEGS
  function peg(board: Board, paint: Paint, { x, y }: Point, lift = 0, scale = 1) {
    const r = pegR(board)
    stamp(
      ctx,
      `shade ${r}`,
      4 * r,
      4 * r,
      c => softShadow(c, 0.5 * r, 1.35 * r, 'rgba(0,0,0,0.55)', 'rgba(0,0,0,0)'),
      x + 0.4 * lift,
      y + 0.25 * r + 0.3 * lift,
    )
    ctx.save()
    ctx.translate(x, y - lift)
    ctx.scale(scale, scale)
    stamp(ctx, `${paint} ${r}`, 3 * r, 3 * r, c => paintPeg(c, r, PEGS[paint]))
    ctx.restore()
  }

  function landings(game: Game, { sel, pos, hint, t }: View) {
    const r = pegR(game.board)
    for (const [, , to] of movesFrom(game, sel)) {
      const hinted = to === hint?.[2]
      ring(ctx, pos[to], r + 2 + 2 * Math.sin(7 * t), hinted ? '#5dff9b' : 'rgba(190,255,205,0.6)', hinted ? 5 : 3)
    }
  }

  function hintArc({ pos, t }: View, [from, , to]: Jump) {
    const a = pos[from]
    const b = pos[to]
    ctx.save()
    ctx.strokeStyle = '#5dff9b'
    ctx.lineWidth = 4
    ctx.lineCap = 'round'
    ctx.setLineDash([10, 9])
    ctx.lineDashOffset = -30 * t
    ctx.beginPath()
    ctx.moveTo(a.x, a.y)
    // A curve reaches half as far as the point that pulls it.
    ctx.quadraticCurveTo((a.x + b.x) / 2, (a.y + b.y) / 2 - 80, b.x, b.y)
    ctx.stroke()
    ctx.restore()
  }

  function pegs(game: Game, view: View, hand: Hand | undefined) {
    const { board } = game
    const { pos, flight, popping, sel, hover } = view
    const dragged = hand?.moved ? hand.hole : -1
    game.pegs.forEach((there, hole) => {
      if (!there || hole === flight?.to || hole === dragged) return
      if (hole === sel) peg(board, 'gold', pos[hole], 4)
      else peg(board, hole === hover ? 'light' : 'orange', pos[hole])
    })
    for (const { hole, t } of popping) {
      const { x, y } = pos[hole]
      ctx.globalAlpha = 1 - t
      peg(board, 'orange', { x, y: y - 20 * t }, 0, 1 + 0.4 * t)
      ctx.globalAlpha = 1
    }
    if (flight) {
      const { from, to, hop, t } = flight
      const at = { x: lerp(from.x, pos[to].x, t), y: lerp(from.y, pos[to].y, t) }
      peg(board, to === sel ? 'gold' : 'orange', at, hop * Math.sin(Math.PI * t))
    }
    if (hand && dragged >= 0) peg(board, 'gold', hand.at, 10, 1.08)
  }

  function headsUp(game: Game, best: number) {
    text('PEG SOLITAIRE', 20, 36, 22, ACCENT, 'left')
    text(game.name, 20, 64, 15, '#f3dcc0', 'left')
    text(`Pegs left: ${count(game.pegs)}`, 20, 92, 17, '#fff', 'left')
    button(BTN.list, '☰ Puzzles')
    button(BTN.undo, '↶ Undo', { disabled: !game.history.length })
    button(BTN.restart, '↺ Restart')
    button(BTN.hint, '💡 Hint')
    if (!best) return
    text('BEST', 85, 384, 12, '#c9ad90')
    stars(85, 406, 8, 22, best)
  }

  function play(game: Game, view: View, best: number, playing: boolean, stuck: boolean, hand?: Hand) {
    paste(ctx, table(game.board, view.pos), 0, 0)
    headsUp(game, best)
    if (playing) landings(game, view)
    pegs(game, view, hand)
    if (!playing) return
    if (view.hint) hintArc(view, view.hint)
    if (stuck) {
      // Comes as the floating words fade that rise through its place.
      ctx.globalAlpha = env.clamp(4 * (view.restT - 0.65), 0, 1)
      fillBox(ctx, 330, 14, 400, 40, 12, 'rgba(40,10,8,0.85)')
      textIn(env, 380, `Stuck with ${count(game.pegs)} pegs — Undo or Restart`, 530, 35, 17, PALE)
      ctx.globalAlpha = 1
    }
    const rule = 'Jump a peg over a neighbour into an empty hole.'
    const help = { x: 250, y: H - 62, w: 500, h: 50 }
    kit.help(help, view.tipT, rule, 'Leave one peg — on the gold ring for ★★★', ACCENT, 15)
  }

  function result(game: Game, t: number) {
    const earned = starsOf(game)
    const perfect = earned === 3
    const content = () => {
      text(perfect ? 'Perfect finish!' : 'One peg left!', W / 2, 196, 32, ACCENT)
      kit.popIn(t, 262, earned)
      text(perfect ? 'Right on the gold ring.' : 'Finish on the gold ring for ★★★', W / 2, 322, 16)
    }
    const look = { at: { x: 200, y: 150, w: 400, h: 290 }, fill: '#2b1d14', edge: ACCENT, dim: 0.55 }
    kit.result(t, look, content, [
      [RES.list, '☰ Puzzles'],
      [RES.next, game.name === LEVELS.at(-1)!.name ? 'Finish ★' : 'Next ▶', { active: true }],
    ])
  }

  return { menu, play, result, open: kit.open, refuse: kit.refuse }
}

/** Shine, body and shade. */
const PEGS = {
  orange: ['#ffc48a', '#e67a2a', '#7f3408'],
  light: ['#ffdcb5', '#f79548', '#94430f'],
  gold: ['#fff6c4', '#ffcf3a', '#a06a00'],
} as const

/** A turned peg from above: a rim, a groove and a polished knob. */
function paintPeg(ctx: Ctx, r: number, [shine, body, shade]: readonly [string, string, string]) {
  disc(ctx, 0, 0.12 * r, r, shade)
  disc(ctx, 0, 0, r, stops(ctx.createLinearGradient(0, -r, 0, r), { 0: shine, 0.35: body, 1: shade }))
  disc(ctx, 0, 0.02 * r, 0.77 * r, shade)
  ctx.fillStyle = stops(ctx.createRadialGradient(-0.26 * r, -0.34 * r, 0.04 * r, 0, 0, 0.78 * r), {
    0: shine,
    0.55: body,
    1: shade,
  })
  disc(ctx, 0, -0.03 * r, 0.72 * r)
  oval(ctx, -0.26 * r, -0.36 * r, 0.2 * r, 0.11 * r, 'rgba(255,255,255,0.7)', -0.6)
}

/** A puzzle's start for its tile, around (0, 0). */
function paintSmall(ctx: Ctx, board: Board, start: readonly number[]) {
  const pos = holePlaces(board)
  const xs = pos.map(({ x }) => x)
  const scale = 64 / (Math.max(...xs) - Math.min(...xs))
  pos.forEach(({ x, y }, hole) => {
    disc(ctx, (x - 477.5) * scale, (y - 320) * scale, pegR(board) * scale, start[hole] ? '#f5924a' : '#1f140d')
  })
}

function paintRoom(ctx: Ctx, W: number, H: number) {
  ctx.fillStyle = stops(ctx.createRadialGradient(477, 280, 80, 477, 300, 620), { 0: '#3d2a20', 1: '#120b08' })
  ctx.fillRect(0, 0, W, H)
}

/** The outline of the wood, `grow` pixels wider than the board. */
function fillBoard(ctx: Ctx, board: Board, pos: Point[], color: string, grow = 0) {
  const S = spacing(board)
  ctx.fillStyle = ctx.strokeStyle = color
  if (board === TRI) {
    ctx.lineJoin = 'round'
    ctx.lineWidth = 2 * (0.62 * S + grow)
    ctx.beginPath()
    for (const corner of [0, 10, 14]) ctx.lineTo(pos[corner].x, pos[corner].y)
    ctx.closePath()
    ctx.fill()
    ctx.stroke()
    return
  }
  const { x, y } = pos[board.goal]
  const long = 3.5 * S + 12 + grow
  const short = 1.5 * S + 12 + grow
  ctx.beginPath()
  ctx.roundRect(x - long, y - short, 2 * long, 2 * short, 26)
  ctx.roundRect(x - short, y - long, 2 * short, 2 * long, 26)
  ctx.fill()
}

function paintBoard(ctx: Ctx, board: Board, pos: Point[]) {
  const { w: width, h: height } = sizeOf(ctx)
  shadowed(ctx, 30, 18, 0.7, () => {
    ctx.translate(0, 9)
    fillBoard(ctx, board, pos, '#4d2912')
  })
  fillBoard(ctx, board, pos, '#d99a5b')

  const top = makeCanvas(width, height)
  const c = top.ctx
  fillBoard(c, board, pos, '#000', -2)
  c.globalCompositeOperation = 'source-in'
  paste(c, paintGrain(width, height), 0, 0)
  paste(ctx, top, 0, 0)

  const r = pegR(board)
  for (const { x, y } of pos) {
    disc(ctx, x, y + 1.5, r + 1, 'rgba(255,214,160,0.35)')
    ctx.fillStyle = stops(ctx.createRadialGradient(x, y + 0.3 * r, 0.1 * r, x, y, r), { 0: '#4a2a16', 1: '#1a0d06' })
    disc(ctx, x, y, r)
  }
  ring(ctx, pos[board.goal], r + 6, '#6b4300', 6)
  ring(ctx, pos[board.goal], r + 6, GOLD, 3.5)
}

/** Planed wood: fine wavering lines over a warm ground. */
function paintGrain(W: number, H: number): Picture {
  return makeCanvas(W, H, ctx => {
    const random = seeded(11)
    ctx.fillStyle = stops(ctx.createLinearGradient(0, 60, W, H), { 0: '#bd7a40', 1: '#8f5427' })
    ctx.fillRect(0, 0, W, H)
    for (let y = 0; y < H; y += 3 + 5 * random()) {
      ctx.strokeStyle =
        random() < 0.5 ? `rgba(70,32,8,${0.08 + 0.2 * random()})` : `rgba(255,205,150,${0.12 * random()})`
      ctx.lineWidth = 0.8 + 1.8 * random()
      const phase = 6 * random()
      ctx.beginPath()
      for (let x = 0; x <= W; x += 20)
        ctx.lineTo(x, y + 5 * Math.sin(x / 130 + y / 90) + 1.5 * Math.sin(x / 37 + phase))
      ctx.stroke()
    }
  })
}
