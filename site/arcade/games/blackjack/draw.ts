import type { Env } from '../../contract'
import { boxPath, type Ctx, centreText, disc, fillBox, paste, ring, shade, stops, stroke } from '../../kit/basics/draw'
import { ease, lerp } from '../../kit/basics/ease'
import type { Rect } from '../../kit/basics/geometry'
import { TAU } from '../../kit/basics/number'
import { textWidth } from '../../kit/basics/text'
import { makeCardArt } from '../../kit/cards/vector'
import { GOLD, GREEN, GREY, RED } from '../../kit/table/colors'
import type { Ui } from '../../kit/table/panel'
import { feltTexture, woodGrain } from '../../kit/table/textures'
import { type Action, CHIPS, type Game, insuranceStake, nextStake, offers, SHOE, type TableCard } from './game'
import { CARD, CHIP_R, CHIP_Y, CIRCLE, chipX, DEALER_Y, dealerLeft, HAND_Y, handBox, handX } from './places'
import { total } from './rules'

/** What is counted over all rounds. */
type Stats = { hands: number; wins: number; bj: number; peak: number; sessions: number }
/** A chip on its way to the bet circle; `t` from 0 to 1. */
export type FlyingChip = { value: number; t: number }

const button = (x: number, w: number): Rect => ({ x, y: 520, w, h: 50 })
const GO = ['Space', 'Enter']
/** Every action with its button and its keys. */
export const BUTTONS: Record<Action, { at: Rect; label: string; keys?: readonly string[]; on?: boolean }> = {
  deal: { at: button(470, 110), label: 'Deal', keys: GO, on: true },
  clear: { at: button(590, 90), label: 'Clear' },
  cash: { at: button(690, 100), label: 'Cash out' },
  insure: { at: button(260, 130), label: 'Insure', keys: ['KeyY'], on: true },
  decline: { at: button(410, 130), label: 'No thanks', keys: ['KeyN'] },
  hit: { at: button(130, 120), label: 'Hit', keys: ['KeyH'] },
  stand: { at: button(265, 120), label: 'Stand', keys: ['KeyS'] },
  double: { at: button(400, 130), label: 'Double', keys: ['KeyD'] },
  split: { at: button(545, 120), label: 'Split', keys: ['KeyX'] },
  next: { at: button(330, 140), label: 'Next hand', keys: GO, on: true },
}

const RAIL = 500
const BRASS = '#d8b45a'
const CHIP_COLORS: Record<number, string> = { 5: '#c0392b', 25: '#1e8449', 100: '#2b2d33', 500: '#7d3c98' }
/** Radius of a chip on the table, and how far each stands over the one below. */
const STACK_R = 19
const STACK_STEP = 5
const MOST_CHIPS = 10

export function makePainter(env: Env, ui: Ui) {
  const { ctx, W, H, text } = env
  const art = makeCardArt(ui, CARD.w, CARD.h, '#8e1f2f')

  function drawGame(game: Game, stats: Stats, flying: readonly FlyingChip[], clock: number) {
    ui.blit('table', 0, 0, W, H, c => paintTable(c, W, H))
    drawShoe(game)
    drawStakes(game)
    drawDealer(game)
    for (const i of game.hands.keys()) drawHand(game, i, clock)
    drawPanels(game, stats)
    drawControls(game)
    for (const { value, t } of flying) {
      const k = ease(t)
      const x = lerp(chipX(CHIPS.indexOf(value)), CIRCLE.x, k)
      drawChip(value, x, lerp(CHIP_Y, CIRCLE.y, k) - 50 * Math.sin(Math.PI * k), STACK_R)
    }
    if (game.message) drawMessage(game.message.text, game.message.col)
  }

  function drawShoe({ shoe, shuffledT }: Game) {
    paste(ctx, art.back(), SHOE.x, SHOE.y)
    const x = SHOE.x + CARD.w / 2
    text(`${shoe.length} cards`, x, 195, 13, '#d7e6da')
    if (shuffledT > 0) text('Shuffling new shoe…', x - 18, 213, 13, GOLD)
  }

  function drawCard(card: TableCard) {
    const { x, y, up, flipT } = card
    const squeeze = up ? Math.max(0.02, Math.abs(Math.cos(Math.PI * flipT))) : 1
    ctx.save()
    ctx.translate(x + CARD.w / 2, y)
    ctx.scale(squeeze, 1)
    fillBox(ctx, -CARD.w / 2 + 2, 4, CARD.w, CARD.h, 7, 'rgba(0,0,0,0.3)')
    paste(ctx, up && flipT >= 0.5 ? art.face(card) : art.back(), -CARD.w / 2, 0)
    ctx.restore()
  }

  /** A word on a dark pill around (x, y). */
  function label(words: string, x: number, y: number, color: string, size = 15) {
    const w = textWidth(ctx, words, size) + 20
    fillBox(ctx, x - w / 2, y - 12, w, 24, 12, 'rgba(4,16,10,0.72)')
    text(words, x, y + 1, size, color)
  }

  function drawDealer(game: Game) {
    if (!game.dealer.length) return
    text('Dealer', 400, 54, 14, '#cfe3d4')
    for (const card of game.dealer) drawCard(card)
    const { n } = total(game.dealer.filter(card => card.up))
    label(String(n), dealerLeft(game) - 30, DEALER_Y + CARD.h / 2, n > 21 ? RED : '#fff', 17)
  }

  function drawHand(game: Game, i: number, clock: number) {
    const hand = game.hands[i]
    const x = handX(i, game.hands.length)
    const box = handBox(game, i)
    if (i === game.active && game.phase === 'play') {
      boxPath(ctx, box.x - 7, box.y - 7, box.w + 14, box.h + 14, 12)
      stroke(ctx, `rgba(255,213,79,${0.55 + 0.35 * Math.sin(5 * clock)})`, 3)
    }
    for (const card of hand.cards) drawCard(card)
    if (!hand.cards.length) return
    const { n, soft } = total(hand.cards)
    const under = HAND_Y + CARD.h + 21
    if (hand.result) label(hand.result, x, under, hand.pay > 0 ? GREEN : hand.pay < 0 ? RED : GREY)
    else label((soft && n < 21 ? 'soft ' : '') + n, x, under, n > 21 ? RED : '#fff')
    if (game.hands.length > 1 && hand.bet) label(`bet ${hand.bet}${hand.doubled ? ' ×2' : ''}`, x, under + 26, GOLD, 13)
  }

  function drawChip(value: number, x: number, y: number, r: number) {
    const m = r + 3
    ui.blit(`chip ${value} ${r}`, x - m, y - m, 2 * m, 2 * m + 2, c => paintChip(c, value, m, r))
  }

  function drawStack(amount: number, x: number, y: number, r: number) {
    let left = amount
    for (let n = 0; n < MOST_CHIPS; n++) {
      const value = CHIPS.filter(chip => chip <= left).at(-1)
      if (!value) return
      left -= value
      drawChip(value, x, y - n * STACK_STEP, r)
    }
  }

  function drawStakes(game: Game) {
    const { x, y, r } = CIRCLE
    const stake = game.bet + (game.hands.length === 1 ? game.hands[0].bet : 0)
    if (stake) {
      drawStack(stake, x, y, STACK_R)
      text(stake, x + r + 12, y, 18, GOLD, 'left')
    } else if (game.phase === 'bet') text('BET', x, y, 16, 'rgba(255,240,200,0.55)')
    if (!game.insurance) return
    drawStack(game.insurance, 270, y, 14)
    text('insurance', 270, y + 28, 12, '#ffe066')
  }

  function drawPanels({ chips }: Game, { hands, wins, bj, peak }: Stats) {
    ui.panel(14, 14, 160, 58)
    text('Chips', 28, 30, 12, '#a9c4b2', 'left')
    text(chips, 28, 53, 24, GOLD, 'left')
    ui.panel(14, 80, 160, 72, 0.4)
    const lines = [`Hands ${hands} · won ${wins}`, `Blackjacks ${bj}`, `Peak ${Math.max(peak, chips)}`]
    for (const [i, line] of lines.entries()) text(line, 28, 97 + 19 * i, 13, '#cfe3d4', 'left')
  }

  function drawControls(game: Game) {
    const actions = offers(game)
    for (const action of actions) {
      const { at, label, on } = BUTTONS[action]
      ui.button(at, action === 'insure' ? `${label} (${insuranceStake(game)})` : label, { on })
    }
    const keys = actions.includes('hit') ? 'H / S / D / X' : actions.includes('insure') ? 'Y / N' : ''
    if (keys) text(keys, 786, 584, 12, 'rgba(255,235,205,0.6)', 'right')
    if (!actions.includes('deal')) return
    for (const [i, value] of CHIPS.entries()) {
      ctx.globalAlpha = value <= game.chips ? 1 : 0.35
      drawChip(value, chipX(i), CHIP_Y, CHIP_R - 2)
    }
    ctx.globalAlpha = 1
    if (!game.bet) text(`Tap chips to bet, or Deal to repeat ${nextStake(game)}`, 400, 376, 16, '#e4f2e7')
  }

  function drawMessage(words: string, color: string) {
    const w = Math.max(180, textWidth(ctx, words, 20) + 40)
    fillBox(ctx, 400 - w / 2, 6, w, 38, 12, 'rgba(4,10,8,0.85)')
    stroke(ctx, color, 1.5)
    text(words, 400, 26, 20, color)
  }

  return drawGame
}

function paintTable(ctx: Ctx, w: number, h: number) {
  feltTexture(ctx, 0, 0, w, RAIL, '#17653f')
  ctx.strokeStyle = BRASS
  ctx.lineWidth = 2
  for (const y of [192, 252]) {
    ctx.beginPath()
    ctx.arc(w / 2, y - ARC_R, ARC_R, Math.PI / 2 - 0.24, Math.PI / 2 + 0.24)
    ctx.stroke()
  }
  ctx.fillStyle = BRASS
  curvedText(ctx, 'BLACKJACK PAYS 3 TO 2', w / 2, 214, 'bold 23px Georgia, serif', 2)
  ctx.fillStyle = 'rgba(240,232,205,0.75)'
  curvedText(ctx, 'Dealer stands on all 17s  ·  Insurance pays 2 to 1', w / 2, 238, 'italic 14px Georgia, serif', 0.5)

  paintShoe(ctx)
  const { x, y, r } = CIRCLE
  disc(ctx, x, y, r, 'rgba(0,0,0,0.14)')
  ring(ctx, CIRCLE, r, 'rgba(255,240,200,0.6)', 2.5)
  ring(ctx, CIRCLE, r - 6, 'rgba(255,240,200,0.6)', 1)

  woodGrain(ctx, 0, RAIL, w, h - RAIL, '#6b3d1f', 12)
  ctx.fillStyle = stops(ctx.createLinearGradient(0, RAIL - 6, 0, RAIL + 12), {
    0: 'rgba(0,0,0,0.45)',
    0.35: 'rgba(255,215,150,0.5)',
    1: 'rgba(0,0,0,0)',
  })
  ctx.fillRect(0, RAIL - 6, w, 18)
}

/** The box that the cards come out of: its lid over the top card, its sides around it. */
function paintShoe(ctx: Ctx) {
  const [x, y, w, h] = [SHOE.x - 9, SHOE.y - 26, CARD.w + 18, CARD.h + 36]
  fillBox(ctx, x + 3, y + 6, w, h, 10, 'rgba(0,0,0,0.35)')
  ctx.fillStyle = stops(ctx.createLinearGradient(x, y, x + w, y + h), { 0: '#4a4d57', 0.5: '#24262d', 1: '#15161a' })
  fillBox(ctx, x, y, w, h, 10)
  stroke(ctx, 'rgba(255,255,255,0.18)', 1.5)
  fillBox(ctx, x + w / 2 - 18, y + 9, 36, 4, 2, BRASS)
}

/** Radius of the arcs on the felt. */
const ARC_R = 1150

/** Text along an arc whose lowest point is (x, y). */
function curvedText(ctx: Ctx, words: string, x: number, y: number, font: string, gap: number) {
  centreText(ctx, font)
  const widths = [...words].map(letter => ctx.measureText(letter).width + gap)
  let along = -widths.reduce((sum, w) => sum + w, 0) / 2
  for (const [i, letter] of [...words].entries()) {
    ctx.save()
    ctx.translate(x, y - ARC_R)
    ctx.rotate(-(along + widths[i] / 2) / ARC_R)
    ctx.fillText(letter, 0, ARC_R)
    ctx.restore()
    along += widths[i]
  }
}

function paintChip(ctx: Ctx, value: number, m: number, r: number) {
  const color = CHIP_COLORS[value]
  disc(ctx, m, m + 3, r, 'rgba(0,0,0,0.4)')
  ctx.fillStyle = stops(ctx.createRadialGradient(m - r / 3, m - r / 2, r / 6, m, m, r), {
    0: shade(color, 45),
    1: shade(color, -12),
  })
  disc(ctx, m, m, r)
  ctx.strokeStyle = '#f6efdc'
  ctx.lineWidth = 0.2 * r
  for (let i = 0; i < 8; i++) {
    ctx.beginPath()
    ctx.arc(m, m, 0.89 * r, (i / 8) * TAU - 0.16, (i / 8) * TAU + 0.16)
    ctx.stroke()
  }
  ring(ctx, { x: m, y: m }, r - 0.5, 'rgba(0,0,0,0.45)', 1)
  disc(ctx, m, m, 0.62 * r, shade(color, -26))
  stroke(ctx, 'rgba(246,239,220,0.8)', Math.max(1, 0.05 * r))
  ctx.fillStyle = '#fff'
  centreText(ctx, `bold ${Math.round(0.5 * r)}px system-ui, sans-serif`)
  ctx.fillText(String(value), m, m + 1)
}
