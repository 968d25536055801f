/*
 * Draws the race, the side panel and the setup panel from the state it is handed, without changing
 * any of it. The board goes down first and the rest is painted over it. `View` carries what
 * changes during play, `Settings` what was chosen beforehand. The exported rectangles also serve
 * the game as tap areas, so a shape that moves here takes its touch target along.
 */
import type { Env } from '../../contract'
import type { Ctx } from '../../kit/basics/draw'
import type { Point } from '../../kit/basics/geometry'
import { SOFT } from '../../kit/table/colors'
import type { Ui } from '../../kit/table/panel'
import { type Colours, drawHalo, drawPawn, drawPawnShadow, drawRoll, drawSeat, drawTray } from '../../kit/table/race'
import { paintBoard } from './board'
import { CELL, cellXY } from './places'
import { BOARDS, FINISH, GOAL, type Race, type Settings } from './rules'

/**
 * Names and colours are both indexed by seat, and seat 0 is the human.
 */
export const NAMES = ['You', 'Blue', 'Green', 'Gold']
export const COLORS: readonly Colours[] = [
  ['#e53935', '#ff8a80', '#7f1010'],
  ['#1e88e5', '#90caf9', '#0b3c75'],
  ['#43a047', '#b9f6ca', '#165c1a'],
  ['#fbc02d', '#fff59d', '#8a6100'],
]
export const TRAY = { x: 644, y: 296, w: 100, h: 100 }
export const ROLL = { x: 614, y: 420, w: 160, h: 54 }
export const NEW = { x: 614, y: 530, w: 160, h: 40 }
/** The middle of the side panel. */
export const PANEL_X = 694

const CREAM = '#ffe9b0'
const DIM = '#b8c4d8'
/**
 * Indexed by the `finish` setting, so the order must match `FINISH`.
 */
const HINTS = ['Land exactly on 100', 'Overshoot bounces back', 'Any roll past 100 wins']

/** A token as it is shown; `lift` raises it while it moves. */
export type Token = Point & { lift: number }

export type View = {
  race: Race
  /**
   * One for each seat, in the order of `race.players`.
   */
  tokens: readonly Token[]
  /** The player to move can roll now. */
  ready: boolean
  moving: boolean
  /** Seconds that the die still tumbles; 0 when it lies still. */
  tumble: number
  over: boolean
  /** The square that a token just reached, and how bright it still is. */
  flash: { square: number; t: number }
  /**
   * Seconds that only drive the pulsing of halo and preview.
   */
  clock: number
}

export const drawBoard = ({ W, H }: Env, ui: Ui, board: number) =>
  ui.blit(`board${board}`, 0, 0, W, H, c => paintBoard(c, W, H, board))

export function drawRace({ ctx }: Env, view: View) {
  const { race, tokens, ready, moving, over, flash, clock } = view
  const { turn, players } = race
  // The remaining time doubles as opacity. It keeps falling below zero after the flash, hence the
  // test.
  if (flash.t > 0) {
    const { x, y } = cellXY(flash.square)
    ctx.fillStyle = `rgba(255,255,160,${flash.t})`
    ctx.fillRect(x - CELL / 2, y - CELL / 2, CELL, CELL)
  }
  if (ready && turn === 0) drawPreview(ctx, players[0].pos, clock)
  // The player to move is drawn last, on top; the others go from the top of the screen down. With
  // seat 1 to move and heights 300, 100 and 200, the order is 2, 0, 1.
  const seats = [...tokens.keys()].sort((a, b) => Number(a === turn) - Number(b === turn) || tokens[a].y - tokens[b].y)
  const glow = `rgba(255,255,255,${0.5 + 0.4 * Math.sin(6 * clock)})`
  for (const seat of seats) {
    const { x, y, lift } = tokens[seat]
    // The shadow stays on the ground while the pawn alone rises by `lift`.
    drawPawnShadow(ctx, x, y, 13, lift)
    if (seat === turn && !over && !moving) drawHalo(ctx, x, y - 4, 18, glow)
    drawPawn(ctx, x, y - lift, 13, COLORS[seat])
  }
}

/** The squares that the next roll can reach. */
function drawPreview(ctx: Ctx, pos: number, clock: number) {
  // Stops at the goal: from 97 only 98, 99 and 100 are framed.
  for (let v = 1; v <= 6 && pos + v <= GOAL; v++) {
    const { x, y } = cellXY(pos + v)
    const frame = (color: string, width: number) => {
      ctx.strokeStyle = color
      ctx.lineWidth = width
      ctx.strokeRect(x - CELL / 2 + 3, y - CELL / 2 + 3, CELL - 6, CELL - 6)
    }
    // Adding `v` delays the pulse from square to square, so it ripples along the path. The value
    // swings between 0.1 and 0.6.
    const alpha = 0.35 + 0.25 * Math.sin(4 * clock + v)
    // The pale squares would swallow the light line alone.
    frame(`rgba(120,70,0,${alpha})`, 5)
    frame(`rgba(255,224,102,${0.4 + alpha})`, 3)
  }
}

export function drawSide({ ctx, text }: Env, ui: Ui, view: View, { board, finish }: Settings) {
  const { race, ready, tumble, over, clock } = view
  const { players, turn, die, turns } = race
  ui.panel(598, 18, 192, 564, 0.5)
  text('Snakes & Ladders', PANEL_X, 42, 17, CREAM)
  text(`${BOARDS[board].name} board · ${FINISH[finish]} finish`, PANEL_X, 64, 11, DIM)
  for (const [seat, { pos, ladders, snakes }] of players.entries()) {
    // Rows are 52 apart, so the fourth seat's box ends at 276, above the tray at 296.
    const y = 96 + 52 * seat
    drawSeat(ctx, { x: 608, y: y - 20, w: 172, h: 44 }, 10, !over && seat === turn)
    drawPawnShadow(ctx, 632, y + 4, 11)
    drawPawn(ctx, 632, y + 4, 11, COLORS[seat])
    text(seat ? `${NAMES[seat]} (CPU)` : NAMES[seat], 654, y - 4, 13, '#fff', 'left')
    text(pos ? `Square ${pos}` : 'At start', 654, y + 13, 11, DIM, 'left')
    text(`▲${ladders}  ▼${snakes}`, 772, y + 13, 11, SOFT, 'right')
  }
  drawTray(ctx, TRAY, die, COLORS[turn][1], tumble, clock)
  // During a rival's turn its name stands here. Otherwise the label is omitted while a roll is
  // possible, and reads 'Roll' while it isn't.
  drawRoll(ui, ROLL, turn && !over ? `${NAMES[turn]}…` : ready ? undefined : 'Roll', 20, clock)
  text(`Turn ${Math.max(1, turns)}`, PANEL_X, 500, 12, DIM)
  ui.button(NEW, '⟳ New game', { size: 14 })
}

/** The setup screen's panel and words; the choices follow from the kit. */
export function drawSetup({ ctx, W, H, text }: Env, ui: Ui, { players, finish }: Settings) {
  ctx.fillStyle = 'rgba(0,0,0,0.35)'
  ctx.fillRect(0, 0, W, H)
  ui.panel(170, 100, 460, 400, 0.85)
  text('🐍 Snakes & Ladders 🪜', 400, 140, 28, CREAM)
  text('Players', 200, 206, 16, SOFT, 'left')
  text('Board', 200, 260, 16, SOFT, 'left')
  text('Finish', 200, 314, 16, SOFT, 'left')
  // One of the players is the human, so the rest are computers.
  text(`${HINTS[finish]} · you vs ${players - 1} CPU`, 400, 352, 13, DIM)
}
