import type { Env } from '../../contract'
import { boxPath, type Ctx, disc, ring, stroke } from '../../kit/basics/draw'
import { ease, lerp } from '../../kit/basics/ease'
import { plural } from '../../kit/basics/number'
import { CYAN, GOLD, GREEN, RED, SOFT } from '../../kit/table/colors'
import { drawDie } from '../../kit/table/die'
import type { Ui } from '../../kit/table/panel'
import { NORMAL_NAMES } from '../../kit/table/strengths'
import { canDouble, type Match, mayFinish, mayMove, mayRoll, mayUndo, usesCube } from './match'
import { drawBoard, drawChecker, drawCube, drawSlab, pointPath } from './pieces'
import {
  BARW,
  BARX,
  BOT,
  barXY,
  CR,
  colOf,
  colX,
  flightEnds,
  isBottom,
  MID,
  offXY,
  pointXY,
  type Spot,
  stackOf,
  TOP,
  TRAY,
} from './places'
import { BAR, initial, OFF, type Player, type Position, pipsMine, type Step, toView } from './rules'

export const B_ROLL = { x: 410, y: 302, w: 118, h: 46 }
export const B_DBL = { x: 542, y: 302, w: 118, h: 46 }
export const B_DONE = { x: 556, y: 302, w: 104, h: 46 }
export const B_ACC = { x: 250, y: 330, w: 130, h: 46 }
export const B_DEC = { x: 420, y: 330, w: 130, h: 46 }
export const TB_UNDO = { x: 598, y: 8, w: 92, h: 40 }
export const TB_NEW = { x: 698, y: 8, w: 92, h: 40 }

/** The checker that the human picked, and where it can go. */
export type Selection = { at: number; targets: ReadonlyMap<number, readonly Step[]> }

const PLAYERS = [0, 1] as const
const DICE = [{}, { col: '#3b1411', pip: '#f3e6d0' }]
const GO = '#7cdf8a'
const green = (a: number) => `rgba(124,255,154,${a})`

const pulse = (clock: number) => 0.5 + 0.5 * Math.sin(6 * clock)
/** A face of a die that tumbles. */
const face = (t: number) => 1 + (Math.floor(t) % 6)

/** The board as it lies before the first match. */
export function drawStart(env: Env, ui: Ui) {
  drawBoard(ui, env.W, env.H)
  drawStacks(env, ui, initial())
}

export function drawMatch(env: Env, ui: Ui, match: Match, sel: Selection | undefined, clock: number) {
  const beat = pulse(clock)
  drawBoard(ui, env.W, env.H)
  drawMarks(env.ctx, match)
  drawStacks(env, ui, match.position, match, sel, beat)
  if (sel && mayMove(match)) drawTargets(env, ui, match.position, sel, beat)
  drawFlights(ui, match)
  if (usesCube(match))
    drawCube(ui, { x: BARX + BARW / 2, y: { '-1': MID, 0: 548, 1: 102 }[match.cube.owner] }, match.cube.value)
  drawDice(env.ctx, match, clock)
  drawButtons(ui, match)
  drawBar(env, ui, match)
  drawToast(env, ui, match)
  if (match.phase === 'offer') drawOffer(env, ui, match)
}

/** Where the last steps came from. */
function drawMarks(ctx: Ctx, { moves, turn, phase }: Match) {
  ctx.fillStyle = 'rgba(255,224,102,0.35)'
  for (const { p, from } of moves) {
    if (from === BAR || (p === turn && phase !== 'move')) continue
    disc(ctx, colX(colOf(from)), isBottom(from) ? BOT - 6 : TOP + 6, 5)
  }
}

/** Over the stacks, or a full point would hide that a checker can go there. */
function drawTargets({ ctx, text }: Env, ui: Ui, position: Position, { targets }: Selection, beat: number) {
  for (const [to, { length }] of targets) {
    if (to === OFF) {
      boxPath(ctx, TRAY.x, MID, TRAY.w, BOT - MID, 8)
      stroke(ctx, green(0.5 + 0.5 * beat), 4)
      continue
    }
    ctx.fillStyle = green(0.18 + 0.18 * beat)
    pointPath(ctx, colX(colOf(to)), isBottom(to))
    ctx.fill()
    const n = stackOf(position, 0, to)
    const ghost = pointXY(to, n, n + 1)
    ctx.globalAlpha = 0.35
    drawChecker(ui, ghost, 0)
    ctx.globalAlpha = 1
    ring(ctx, ghost, CR, green(0.6 + 0.4 * beat), 3)
    if (length > 1) text(length, ghost.x, ghost.y, 14, '#1d4')
  }
}

/** All resting checkers. With a match, those in the air are missing and those that may move are ringed. */
function drawStacks(env: Env, ui: Ui, position: Position, match?: Match, sel?: Selection, beat = 0) {
  const { ctx, text } = env
  const flights = match?.flights ?? []
  /**
   * How many checkers there are drawn in the air instead: until it lands, a moving one counts where it took off, and one
   * that was hit counts on the bar at once.
   */
  const inAir = (p: Player, at: number) =>
    flights.filter(flight => flight.p === p && (flight.step ? flight.from : flight.to) === at).length
  /** The ring around the topmost checker there. */
  const colorAt = (at: number) => {
    if (!match || !mayMove(match)) return
    if (sel) return sel.at === at ? CYAN : undefined
    return match.legal.some(step => step.from === at) ? green(0.35 + 0.4 * beat) : undefined
  }
  const stack = (p: Player, at: number, n: number, spot: (k: number) => Spot) => {
    for (let k = 0; k < n; k++) drawChecker(ui, spot(k), p)
    const color = n && p === 0 && colorAt(at)
    if (color) ring(ctx, spot(n - 1), CR + 3, color, 3.5)
  }

  for (let i = 0; i < 24; i++) {
    const p = position.pts[i] < 0 ? 1 : 0
    const n = stackOf(position, p, i) - inAir(p, i)
    stack(p, i, n, k => pointXY(i, k, n))
    if (n <= 6) continue
    const top = pointXY(i, n - 1, n)
    text(n, top.x, top.y, 15, p ? '#f3e6d0' : '#333')
  }
  for (const p of PLAYERS) {
    stack(p, BAR, position.bar[p] - inAir(p, BAR), k => barXY(p, k))
    for (let k = 0; k < position.off[p]; k++) drawSlab(ui, offXY(p, k), p)
  }
}

function drawFlights(ui: Ui, { flights, position }: Match) {
  for (const flight of flights) {
    const [from, to] = flightEnds(position, flight)
    const k = ease(flight.t / flight.time)
    const y = lerp(from.y, to.y, k) - 30 * Math.sin(k * Math.PI)
    drawChecker(ui, { x: lerp(from.x, to.x, k), y }, flight.p)
  }
}

function drawDice(ctx: Ctx, { phase, dice, rem, turn }: Match, clock: number) {
  if (phase === 'opening' || phase === 'thrown') {
    const tumbling = phase === 'opening'
    const [a, b] = tumbling ? [face(23 * clock + 2), face(20 * clock)] : dice
    const rot = tumbling ? 9 * clock : 0
    drawDie(ctx, 150, 305, 40, b, { ...DICE[1], rot })
    drawDie(ctx, 500, 305, 40, a, { ...DICE[0], rot: -rot })
    return
  }
  if (!dice.length || phase === 'preroll' || phase === 'offer') return
  const double = dice[0] === dice[1]
  const size = double ? 32 : 42
  const shown = double ? [...dice, ...dice] : dice
  for (const [i, v] of shown.entries()) {
    const x = (turn ? 120 : 420) + i * (size + 8)
    const look =
      phase === 'rolling' ? { rot: (i ? -10 : 10) * clock } : { used: double ? i < 4 - rem.length : !rem.includes(v) }
    drawDie(ctx, x, MID - size / 2, size, phase === 'rolling' ? face(20 * clock + 3 * i) : v, {
      ...DICE[turn],
      ...look,
    })
  }
}

function drawButtons(ui: Ui, match: Match) {
  if (mayRoll(match)) {
    ui.button(B_ROLL, '🎲 Roll', { on: true, size: 17 })
    if (usesCube(match)) ui.button(B_DBL, `Double ×${2 * match.cube.value}`, { disabled: !canDouble(match, 0) })
  }
  if (mayFinish(match)) ui.button(B_DONE, '✓ Done', { on: true, col: GO, size: 17 })
}

function drawBar({ text }: Env, ui: Ui, match: Match) {
  const { scores, rules, position } = match
  const target = rules.len > 1 ? `   (to ${rules.len})` : ''
  ui.panel(10, 8, 330, 40, 0.5)
  text(`You ${scores[0]}  ·  CPU ${scores[1]}${target}   ·   ${NORMAL_NAMES[rules.diff]}`, 175, 28, 15)
  ui.panel(350, 8, 236, 40, 0.35)
  const [mine, theirs] = PLAYERS.map(p => pipsMine(toView(position, p)))
  text(`Pips  ⚪ ${mine}   ⚫ ${theirs}`, 468, 28, 14, '#e7dcc8')
  ui.button(TB_UNDO, '↶ Undo', { disabled: !mayUndo(match) })
  ui.button(TB_NEW, '⟳ New')
}

function drawToast({ ctx, text }: Env, ui: Ui, { toast }: Match) {
  if (!toast) return
  ctx.globalAlpha = Math.min(1, 3 * toast.t)
  ui.panel(220, 243, 300, 44, 0.85)
  text(toast.text, 370, 265, 17, GOLD)
  ctx.globalAlpha = 1
}

function drawOffer({ text }: Env, ui: Ui, { cube }: Match) {
  ui.panel(210, 230, 380, 170, 0.9)
  text('The CPU offers a double', 400, 262, 20, GOLD)
  text(`Accept to play for ${2 * cube.value}, or decline and lose ${cube.value}`, 400, 296, 14, SOFT)
  ui.button(B_ACC, 'Accept', { on: true, col: GO })
  ui.button(B_DEC, 'Decline')
}

/** Between two games of a match. */
export function drawResult({ ctx, text }: Env, ui: Ui, { result, scores, rules }: Match, clock: number) {
  if (!result) return
  const { w, points, label, t } = result
  const shown = Math.min(1, 4 * t)
  ctx.globalAlpha = shown
  ui.panel(200, 220, 400, 150, 0.9)
  text(w ? 'CPU wins the game' : 'You win the game!', 400, 252, 22, w ? RED : GREEN)
  text(`${label}  ·  ${plural(points, 'point')}`, 400, 286, 15, GOLD)
  text(`Match: You ${scores[0]} – ${scores[1]} CPU  (to ${rules.len})`, 400, 314, 14, SOFT)
  ctx.globalAlpha = shown * (0.5 + 0.4 * pulse(clock))
  text('Tap to play the next game', 400, 346, 13)
  ctx.globalAlpha = 1
}

/** The setup screen's panel and heads; the choices follow from the kit. */
export function drawSetup({ ctx, W, H, text }: Env, ui: Ui) {
  ctx.fillStyle = 'rgba(5,8,12,0.5)'
  ctx.fillRect(0, 0, W, H)
  ui.panel(180, 80, 440, 450, 0.9)
  text('Backgammon', 400, 122, 38, '#ffd9a0', 'center', 'Georgia, serif')
  drawDie(ctx, 360, 146, 28, 6, DICE[0])
  drawDie(ctx, 412, 146, 28, 5, DICE[1])
}
