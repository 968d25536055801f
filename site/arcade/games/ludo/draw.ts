/*
 * Draws the whole Ludo screen from a View: the board, the tokens, the side panel with seats, die
 * and buttons, and the setup screen. Nothing here changes the game or keeps state between frames;
 * index.ts builds a new View for every frame and owns the timers in it. drawGame lays down the
 * target square, then the standing tokens, then those in the air, so later ones cover earlier
 * ones. Clicks are handled in index.ts, which tests presses against the rectangles exported here.
 */
import type { Env } from '../../contract'
import type { Ctx } from '../../kit/basics/draw'
import { ease, lerp } from '../../kit/basics/ease'
import type { Point } from '../../kit/basics/geometry'
import { CYAN, SOFT } from '../../kit/table/colors'
import type { Ui } from '../../kit/table/panel'
import { drawHalo, drawPawn, drawPawnShadow, drawRoll, drawSeat, drawTray } from '../../kit/table/race'
import { NORMAL_NAMES } from '../../kit/table/strengths'
import { paintBoard, SEAT_COL } from './board'
import { CELL, tokenAt } from './places'
import { type Game, HOME, HUMAN, type Move, YARD } from './rules'

export const SEAT_NAME = ['Green', 'Yellow', 'Blue', 'Red']
export const TRAY = { x: 640, y: 278, w: 100, h: 100 }
export const ROLL = { x: 606, y: 404, w: 168, h: 54 }
export const NEW = { x: 606, y: 530, w: 168, h: 40 }

/** Seconds of one hop, and of a captured token's flight to its yard. */
export const HOP_TIME = 0.14
export const FLY_TIME = 0.5

const CREAM = '#ffe9b0'
const DIM = '#b8c4d8'

/** What the seat to move is at. */
export type Step = 'roll' | 'rolling' | 'pick' | 'moving' | 'wait'
/** A token on its way from `path[k - 1]` to `path[k]`. */
export type Hop = { move: Move; path: readonly Point[]; k: number }
/**
 * A captured token in flight. Its `t` counts up from 0 to FLY_TIME, while the View's `t` counts
 * down.
 */
export type Flyer = { seat: number; i: number; from: Point; t: number }

export type View = {
  game: Game
  step: Step
  /** Seconds left of the step. */
  t: number
  moves: readonly Move[]
  /**
   * The selected token's number, not an index into `moves`; -1 when none is selected.
   */
  sel: number
  hop: Hop | undefined
  flyers: readonly Flyer[]
  note: { text: string; t: number } | undefined
  over: boolean
  clock: number
}

export const drawBoard = ({ W, H }: Env, ui: Ui) => ui.blit('board', 0, 0, W, H, c => paintBoard(c, W, H))

export function drawGame({ ctx }: Env, view: View) {
  const { game, t, moves, sel, hop, flyers, clock } = view
  const chosen = moves.find(({ i }) => i === sel)
  // Comes before the tokens, so that one standing on the target square stays visible.
  if (chosen && choosing(view)) drawTarget(ctx, tokenAt(HUMAN, chosen.to, sel))
  drawStanding(ctx, view)

  for (const { seat, i, from, t: flown } of flyers) {
    const to = tokenAt(seat, YARD, i)
    const k = ease(flown / FLY_TIME)
    const lift = 40 * Math.sin((Math.PI * flown) / FLY_TIME)
    drawToken(ctx, { x: lerp(from.x, to.x, k), y: lerp(from.y, to.y, k) }, seat, clock, { lift })
  }
  if (!hop) return
  const [from, to] = [hop.path[hop.k - 1], hop.path[hop.k]]
  // The step's `t` falls from HOP_TIME to 0, so 0.035 s left of 0.14 gives 0.75. After a long
  // frame `t` can still be below 0, and the minimum then keeps the token from shooting past the
  // square.
  const k = Math.min(1, 1 - t / HOP_TIME)
  const lift = 12 * Math.sin(Math.PI * k)
  drawToken(ctx, { x: lerp(from.x, to.x, k), y: lerp(from.y, to.y, k) }, game.turn, clock, { lift })
}

const choosing = ({ step, game }: View) => step === 'pick' && game.turn === HUMAN

function drawTarget(ctx: Ctx, { x, y }: Point) {
  const side = CELL - 4
  ctx.fillStyle = 'rgba(56,225,255,0.2)'
  ctx.fillRect(x - side / 2, y - side / 2, side, side)
  ctx.strokeStyle = CYAN
  ctx.lineWidth = 3
  ctx.strokeRect(x - side / 2, y - side / 2, side, side)
}

/** All tokens but those in the air, the lower ones in front. */
function drawStanding(ctx: Ctx, view: View) {
  const { game, moves, sel, hop, flyers, clock } = view
  const standing = game.tokens.flatMap((places, seat) =>
    places
      .map((place, i) => ({ seat, i, place, ...tokenAt(seat, place, i) }))
      .filter(({ i }) => !(hop && seat === game.turn && i === hop.move.i))
      .filter(({ i }) => !flyers.some(flyer => flyer.seat === seat && flyer.i === i)),
  )
  // Tokens on one square are fanned out so that each can be seen. Yard and home places already
  // differ by token. Two on a square move to x - 4.5, y - 3 and x + 4.5, y + 3. Comparing
  // coordinates exactly works because tokens on the same square get their point from the same
  // calculation.
  const spread = standing.map(token => {
    const { x, y, place } = token
    if (place === YARD || place === HOME) return token
    const group = standing.filter(other => other.x === x && other.y === y)
    if (group.length === 1) return token
    const k = group.indexOf(token)
    return { ...token, x: x + 9 * (k - (group.length - 1) / 2), y: y + (k % 2 ? 3 : -3) }
  })
  const gold = `rgba(255,240,120,${0.55 + 0.4 * Math.sin(6 * clock)})`
  // `spread` is a fresh array, so sorting it in place disturbs nothing else.
  for (const token of spread.sort((a, b) => a.y - b.y)) {
    const { seat, i, place } = token
    const movable = seat === HUMAN && choosing(view) && moves.some(move => move.i === i)
    const glow = movable ? (i === sel ? CYAN : gold) : undefined
    drawToken(ctx, token, seat, clock, { r: place === HOME ? 9 : 12, glow })
  }
}

type Look = { r?: number; lift?: number; glow?: string }

function drawToken(ctx: Ctx, { x, y }: Point, seat: number, clock: number, { r = 12, lift = 0, glow }: Look = {}) {
  drawPawnShadow(ctx, x, y, r, lift)
  if (glow) drawHalo(ctx, x, y - lift - 2, r + 5 + 1.5 * Math.sin(7 * clock), glow)
  drawPawn(ctx, x, y - lift, r, SEAT_COL[seat])
}

export function drawSide({ ctx, text }: Env, ui: Ui, view: View, diff: number) {
  const { game, step, t, note, over, clock } = view
  const { tokens, turn, die } = game
  ui.panel(590, 18, 200, 564, 0.5)
  text('LUDO', 690, 42, 22, CREAM)
  text(`${NORMAL_NAMES[diff]} CPUs`, 690, 64, 12, DIM)
  for (const [k, seat] of [HUMAN, 0, 1, 2].entries()) {
    const y = 98 + 42 * k
    const home = tokens[seat].filter(place => place === HOME).length
    // Counts the track and the home column: places -1, 10, 53 and 56 give one home and two out.
    const out = tokens[seat].filter(place => place !== YARD).length - home
    drawSeat(ctx, { x: 600, y: y - 17, w: 180, h: 36 }, 9, !over && seat === turn)
    drawToken(ctx, { x: 620, y: y + 2 }, seat, clock, { r: 9 })
    text(seat === HUMAN ? 'You' : SEAT_NAME[seat], 638, y + 1, 14, '#fff', 'left')
    text(`⌂${home}  ▶${out}`, 772, y + 1, 12, SOFT, 'right')
  }
  drawTray(ctx, TRAY, die, SEAT_COL[turn][1], step === 'rolling' ? t : 0, clock)
  drawRoll(ui, ROLL, waitingFor(view), 18, clock)
  // The note fades over its last half second: with 0.25 s left it is at half strength.
  if (note) text(note.text, 690, 484, 12, `rgba(255,220,140,${Math.min(1, 2 * note.t)})`)
  ui.button(NEW, '⟳ New game', { size: 14 })
}

/** Why the player can't roll now. */
function waitingFor({ game, step, over }: View): string | undefined {
  // Asked first, because after a win the turn stays with the winner, who may be the player.
  if (over) return '…'
  if (game.turn !== HUMAN) return `${SEAT_NAME[game.turn]}…`
  // Undefined means that there is nothing to wait for and the player may roll.
  if (step === 'roll') return undefined
  return step === 'pick' ? 'Pick a token' : '…'
}

/** The setup screen's panel and words; the choices follow from the kit. */
export function drawSetup({ ctx, W, H, text }: Env, ui: Ui) {
  ctx.fillStyle = 'rgba(0,0,0,0.4)'
  ctx.fillRect(0, 0, W, H)
  ui.panel(170, 120, 460, 360, 0.88)
  text('🎲 Ludo', 400, 165, 30, CREAM)
  text('You play red against three computer players', 400, 194, 13, DIM)
  text('CPU', 196, 240, 16, SOFT, 'left')
  text('Sixes', 196, 294, 16, SOFT, 'left')
}
