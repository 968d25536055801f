import type { Env } from '../../contract'
import { boxPath, type Ctx, disc, fillBox, paste, shadowed, stops, stroke } from '../../kit/basics/draw'
import { inside } from '../../kit/basics/geometry'
import { textIn } from '../../kit/basics/text'
import { FINGERTIP } from '../../kit/play/touches'
import { GOLD, GREEN } from '../../kit/table/colors'
import { PIPS } from '../../kit/table/die'
import type { Ui } from '../../kit/table/panel'
import { feltTexture, woodGrain } from '../../kit/table/textures'
import {
  CATS,
  type Game,
  grandTotal,
  hasRolled,
  isFinished,
  isJoker,
  ROLLS,
  ROUNDS,
  roundOf,
  UPPER,
  UPPER_GOAL,
  upperBonus,
  upperSum,
  values,
} from './rules'
import type { Motion } from './tumble'

export const ROLL = { x: 470, y: 330, w: 240, h: 60 }
export const UNDO_B = { x: 690, y: 12, w: 96, h: 40 }
/** A die's side, and the top of the row of dice. */
const DS = 62
const DY = 190
const dieX = (i: number) => 410 + 74 * i
export const rowY = (row: number) => 76 + 30 * row + (row < UPPER ? 0 : 34)
/** Under the upper rows. */
export const BONUS_Y = 256

const INK = '#3e2723'
const RULE = 'rgba(93,64,55,0.15)'
const EARNED = '#1b5e20'
const LEAF = '#2e7d32'
const leaf = (a: number) => `rgba(46,125,50,${a})`

/** The five best scores, and what was played so far. */
export type Rec = { best: number[]; games: number; yachts: number }

export type View = {
  game: Game
  dice: readonly Motion[]
  /** Seconds until the dice rest; 0 at rest. */
  rollT: number
  /** The row that a finger has picked and not yet filled; −1 for none. */
  picked: number
  /** The row filled last, while it glows. */
  glow: { row: number; t: number }
  rec: Rec
  /** The finished game's place among the best, from 1 on; 0 outside. */
  rank: number
}

export const canScore = ({ game, rollT }: View) => hasRolled(game) && !rollT && !isFinished(game)
export const canRoll = ({ game, rollT }: View) => game.rollsLeft > 0 && !rollT && !isFinished(game)

/** The row of the card under the point, or −1. */
export const rowAt = (x: number, y: number) =>
  x < 24 || x > 366 ? -1 : CATS.findIndex((_, row) => y >= rowY(row) - 15 && y < rowY(row) + 15)

/** The open rows that a fingertip may mean, the nearest first. */
export const rowsNear = ({ card }: Game, x: number, y: number) =>
  x < 24 || x > 366
    ? []
    : [...CATS.keys()]
        .filter(row => card[row] === undefined && Math.abs(y - rowY(row)) <= FINGERTIP)
        .sort((a, b) => Math.abs(y - rowY(a)) - Math.abs(y - rowY(b)))

/** The die under the point, with the word below it; −1 for none. */
export const dieAt = (x: number, y: number) =>
  [0, 1, 2, 3, 4].findIndex(i => inside({ x: dieX(i) - 6, y: DY - 16, w: DS + 12, h: 98 }, x, y))

export function drawGame(env: Env, ui: Ui, view: View) {
  ui.blit('table', 0, 0, env.W, env.H, c => paintTable(c, env.W, env.H))
  drawCard(env, ui, view)
  drawHead(env, ui, view)
  drawDice(env, ui, view)
  drawRoll(env, ui, view)
  drawRecord(env, ui, view)
}

/** Table, felt and the empty score card. */
function paintTable(ctx: Ctx, W: number, H: number) {
  fillBox(ctx, 0, 0, W, H, 0, '#1a120b')
  woodGrain(ctx, 384, 110, 410, 330, '#6b3f1e', 5)
  feltTexture(ctx, 398, 124, 382, 302, '#1e6b45', 9)
  ctx.strokeStyle = 'rgba(0,0,0,0.5)'
  ctx.lineWidth = 3
  ctx.strokeRect(398, 124, 382, 302)

  shadowed(ctx, 18, 6, 0.6, () => {
    fillBox(ctx, 16, 16, 358, 568, 12, '#f7f1e3')
  })
  fillBox(ctx, 16, 16, 358, 40, 12, '#e67e22')
  fillBox(ctx, 16, 40, 358, 16, 0, '#e67e22')
  for (const row of CATS.keys()) fillBox(ctx, 26, rowY(row) + 14.5, 338, 1, 0, RULE)
  fillBox(ctx, 190, BONUS_Y - 5, 110, 10, 5, RULE)
  fillBox(ctx, 26, 534, 338, 2, 1, '#5d4037')
}

function drawCard(env: Env, ui: Ui, view: View) {
  const { ctx, text } = env
  const { game, glow, picked } = view
  const { card, yachtBonus } = game
  const scoring = canScore(view)
  const hovered = scoring && picked < 0 ? rowAt(ui.pointerX, ui.pointerY) : picked
  const worth = values(game)
  const best = Math.max(...worth.filter((_, row) => card[row] === undefined))
  const pick = worth.findIndex((points, row) => card[row] === undefined && points === best)

  text('SCORE CARD', 195, 37, 17)
  CATS.forEach(({ name }, row) => {
    const y = rowY(row)
    const points = card[row]
    const open = points === undefined
    const band = row === glow.row && glow.t > 0 ? `rgba(255,213,79,${glow.t})` : open && row === hovered && leaf(0.2)
    if (band) {
      ctx.fillStyle = band
      ctx.fillRect(24, y - 14, 342, 28)
    }
    if (row === picked) {
      boxPath(ctx, 24, y - 14, 342, 28, 6)
      stroke(ctx, LEAF, 2.5)
    }
    text(name, 36, y, 15, open ? INK : '#8d7b70', 'left')
    if (!open) text(points, 350, y, 17, points ? EARNED : '#a1887f', 'right')
    if (!open || !scoring) return
    if (row === pick && best > 0) fillBox(ctx, 300, y - 12, 58, 24, 8, leaf(0.15))
    const color = !worth[row] ? 'rgba(120,120,120,0.5)' : row === pick ? LEAF : leaf(0.65)
    text(worth[row], 350, y, 15, color, 'right')
  })

  const upper = upperSum(game)
  const bonus = upperBonus(game)
  textIn(env, 146, `Upper bonus (${upper}/${UPPER_GOAL})`, 36, BONUS_Y, 13, '#6d4c41', 'left')
  fillBox(ctx, 190, BONUS_Y - 5, 110 * Math.min(1, upper / UPPER_GOAL), 10, 5, bonus ? LEAF : '#e67e22')
  text(bonus ? `+${bonus}` : '—', 350, BONUS_Y, 15, bonus ? EARNED : '#999', 'right')
  if (yachtBonus) text(`Yacht bonus +${yachtBonus}`, 36, 520, 13, '#e65100', 'left')
  text('TOTAL', 36, 558, 18, INK, 'left')
  text(grandTotal(game), 350, 558, 24, INK, 'right')
}

function drawHead({ text }: Env, ui: Ui, { game }: View) {
  const { rollsLeft, before } = game
  const rolls = `Rolls left: ${'●'.repeat(rollsLeft)}${'○'.repeat(ROLLS - rollsLeft)}`
  text(`Round ${roundOf(game)} / ${ROUNDS}`, 520, 36, 22)
  text(isFinished(game) ? 'Game complete!' : rolls, 520, 66, 16, GOLD)
  ui.button(UNDO_B, '↶ Undo', { disabled: !before })
}

function drawDice({ ctx, text }: Env, ui: Ui, { game, dice, rollT }: View) {
  const waiting = !hasRolled(game) && !rollT
  if (waiting) {
    ctx.strokeStyle = 'rgba(255,255,255,0.25)'
    ctx.lineWidth = 2
    ctx.setLineDash([6, 6])
  }
  game.dice.forEach((v, i) => {
    const held = game.held[i]
    if (waiting) {
      boxPath(ctx, dieX(i), DY, DS, DS, 13)
      ctx.stroke()
    } else {
      drawDie(ctx, ui, dieX(i), dice[i].face ?? v, held, dice[i])
      if (held) text('HELD', dieX(i) + DS / 2, 272, 12, GOLD)
    }
  })
  ctx.setLineDash([])
}

function drawDie(ctx: Ctx, ui: Ui, x: number, v: number, held: boolean, { ox, oy, rot }: Motion) {
  const half = DS / 2
  const lift = held ? 8 : 0
  // Room for the outline.
  const m = 3
  const body = ui.cached(`die ${v} ${held}`, DS + 2 * m, DS + 2 * m, c => {
    c.translate(m, m)
    paintDie(c, v, held)
  })
  const turned = (dx: number, dy: number, paint: () => void) => {
    ctx.save()
    ctx.translate(x + half + ox + dx, DY + half + oy + dy)
    ctx.rotate(rot)
    paint()
    ctx.restore()
  }
  turned(4, 7, () => {
    fillBox(ctx, -half, -half, DS, DS, 13, 'rgba(0,0,0,0.35)')
  })
  turned(0, -lift, () => paste(ctx, body, -half - m, -half - m))
}

function paintDie(ctx: Ctx, v: number, held: boolean) {
  ctx.fillStyle = stops(ctx.createLinearGradient(0, 0, DS, DS), {
    0: held ? '#fff4cc' : '#ffffff',
    1: held ? '#f0cf6a' : '#d9d9d9',
  })
  fillBox(ctx, 0, 0, DS, DS, 13)
  stroke(ctx, held ? '#e6a700' : 'rgba(0,0,0,0.25)', held ? 4 : 1.5)
  for (const [a, b] of PIPS[v]) {
    const px = DS / 2 + 17 * a
    const py = DS / 2 + 17 * b
    ctx.fillStyle = stops(ctx.createRadialGradient(px - 1.5, py - 1.5, 0.5, px, py, 6), {
      0: v === 1 ? '#ff6b6b' : '#555',
      1: v === 1 ? '#a01818' : '#111',
    })
    disc(ctx, px, py, v === 1 ? 7.5 : 6)
  }
}

function drawRoll({ text }: Env, ui: Ui, view: View) {
  const { game } = view
  const rolled = hasRolled(game)
  const possible = canRoll(view)
  const label = isFinished(game)
    ? 'Game complete'
    : !rolled
      ? '🎲 Roll dice'
      : game.rollsLeft
        ? `🎲 Roll again (${game.rollsLeft})`
        : 'Pick a category'
  ui.button(ROLL, label, { on: possible, disabled: !possible, col: '#e67e22', size: 20 })
  if (isFinished(game)) return
  const tip = !rolled
    ? 'Roll to start your turn'
    : isJoker(game) && !view.rollT
      ? 'Joker! Straights & full house score in full'
      : view.picked >= 0
        ? 'Tap the category again to score'
        : 'Tap dice to hold · tap a category to score'
  text(tip, 590, 412, 13, '#bfe5cf')
}

function drawRecord({ text }: Env, ui: Ui, { rec, rank }: View) {
  ui.panel(398, 452, 382, 132, 0.45)
  text('High scores', 470, 472, 14, GOLD)
  if (!rec.best.length) text('No games yet', 470, 500, 12, '#9fb')
  rec.best.forEach((score, i) => {
    text(`${i + 1}.  ${score}`, 440, 496 + 18 * i, 13, i + 1 === rank ? GREEN : '#e8f5e9', 'left')
  })
  text(`Games ${rec.games}`, 680, 480, 12, '#cfe')
  text(`Yachts rolled ${rec.yachts}`, 680, 500, 12, '#cfe')
  text('Full house 25 · Sm 30 · Lg 40', 680, 530, 11, 'rgba(255,255,255,0.5)')
  text('Yacht 50 · extra Yacht +100', 680, 548, 11, 'rgba(255,255,255,0.5)')
}
