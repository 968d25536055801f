import type { Env } from '../../contract'
import { boxPath, type Ctx, centreText, fillBox, paste, setShadow, stroke } from '../../kit/basics/draw'
import type { Rect } from '../../kit/basics/geometry'
import { makeCardArt, suitPath } from '../../kit/cards/vector'
import { GOLD, SOFT } from '../../kit/table/colors'
import type { Ui } from '../../kit/table/panel'
import { feltTexture } from '../../kit/table/textures'
import type { Cascade } from './cascade'
import { CARD, inOrder, STEP, spot, type Table, type TableCard, topSpot } from './places'
import { cardsAt, FOUND, type Move, type Place, STOCK, TAB, WASTE } from './rules'

const bar = (x: number, w: number): Rect => ({ x, y: 8, w, h: 40 })
export const BAR = { draw: bar(10, 180), hint: bar(412, 86), undo: bar(506, 86), auto: bar(600, 92), neu: bar(700, 90) }
const stuckButton = (x: number): Rect => ({ x, y: 314, w: 90, h: 40 })
export const STUCK = { undo: stuckButton(250), neu: stuckButton(355), quit: stuckButton(460) }

const RADIUS = 7
/** The signs on the foundations, which take any suit. */
const SIGNS = [0, 1, 3, 2]
/** Seconds of the refusal's wiggle. */
export const WIGGLE = 0.35
/** Pixels from its place within which a card counts as lying there. */
const NEAR = 6

/** What is shown beside the cards. */
type Scene = {
  clock: number
  /** Minutes and seconds. */
  time: string
  record: string
  stuck: boolean
  hint?: Move
  /** The cards in the hand, and where they would land. */
  held: readonly TableCard[]
  landing?: Place
  /** The cards have left their places; `winT` seconds have passed since. */
  cascade?: Cascade
  winT: number
}

export function makePainter(env: Env, ui: Ui) {
  const { ctx, W, H, text } = env
  const art = makeCardArt(ui, CARD.w, CARD.h, '#1f4e9c')

  function outline({ x, y }: { x: number; y: number }, color = GOLD) {
    boxPath(ctx, x - 1.5, y - 1.5, CARD.w + 3, CARD.h + 3, RADIUS + 1)
    stroke(ctx, color, 3)
  }

  function drawCard(card: TableCard, lit: boolean, held = false) {
    const { x, y, up, flipT, wig } = card
    const shift = wig > 0 ? (Math.sin(40 * wig) * 4 * wig) / WIGGLE : 0
    const turn = Math.max(0, Math.min(1, flipT))
    ctx.save()
    ctx.translate(x + CARD.w / 2 + shift, y)
    if (up) ctx.scale(Math.max(0.02, Math.abs(Math.cos(Math.PI * turn))), 1)
    if (held) paste(ctx, ui.cached('shadow', CARD.w + 32, CARD.h + 32, paintShadow), -CARD.w / 2 - 12, -8)
    else {
      fillBox(ctx, 1 - CARD.w / 2, 2, CARD.w, CARD.h, RADIUS, 'rgba(0,0,0,0.25)')
    }
    paste(ctx, up && turn >= 0.5 ? art.face(card) : art.back(), -CARD.w / 2, 0)
    if (lit) outline({ x: -CARD.w / 2, y: 0 })
    ctx.restore()
  }

  function drawBar(game: Table, { time, record, stuck, cascade }: Scene) {
    const won = !!cascade
    ui.seg(BAR.draw, ['Draw 1', 'Draw 3'], game.draws === 3 ? 1 : 0)
    ui.button(BAR.hint, '💡 Hint', { disabled: won || stuck })
    ui.button(BAR.undo, '↶ Undo', { disabled: won || !game.history.length })
    ui.button(BAR.auto, 'Auto ▶▶', { disabled: won })
    ui.button(BAR.neu, '⟳ New')
    text(`⏱ ${time}   Moves ${game.moves}`, 300, 20, 13)
    text(record, 300, 38, 11, '#cfe3d4')
  }

  function drawCards(game: Table, { hint, held }: Scene) {
    const lit = hint ? cardsAt(game, hint.from) : []
    const layers: TableCard[][] = [[], []]
    for (const card of inOrder(game)) {
      const resting = card.delay <= 0 && Math.abs(card.tx - card.x) + Math.abs(card.ty - card.y) <= NEAR
      if (!held.includes(card)) layers[resting ? 0 : 1].push(card)
    }
    for (const card of [...uncovered(layers[0]), ...layers[1]]) drawCard(card, lit.includes(card))
  }

  function drawHint(game: Table, { from, to }: Move, clock: number) {
    if (from === STOCK) outline(spot(STOCK))
    else outline(topSpot(game, to), `rgba(255,213,79,${0.5 + 0.5 * Math.sin(10 * clock)})`)
  }

  function drawHeld(game: Table, { held, landing }: Scene) {
    if (landing) {
      const { x, y } = topSpot(game, landing)
      ctx.save()
      ctx.setLineDash([7, 5])
      outline({ x, y: landing.type === 'tab' && game.tab[landing.i].length ? y + STEP : y }, '#fff')
      ctx.restore()
    }
    for (const card of held) drawCard(card, false, true)
  }

  function drawCascade({ jumpers }: Cascade, game: Table) {
    const gone = new Set(jumpers.map(({ card }) => card))
    for (const card of uncovered(inOrder(game).filter(card => !gone.has(card)))) drawCard(card, false)
    for (const { card, x, y, trail } of jumpers) {
      for (const [i, at] of trail.entries()) {
        ctx.globalAlpha = (0.12 * (i + 1)) / trail.length
        paste(ctx, art.face(card), at.x, at.y)
      }
      ctx.globalAlpha = 1
      paste(ctx, art.face(card), x, y)
    }
  }

  function drawStuck(canUndo: boolean) {
    ctx.fillStyle = 'rgba(0,0,0,0.55)'
    ctx.fillRect(0, 0, W, H)
    ui.panel(W / 2 - 170, H / 2 - 70, 340, 140, 0.9)
    text('No moves left', W / 2, H / 2 - 38, 26, GOLD)
    text('Undo to try another line, or deal again.', W / 2, H / 2 - 8, 13, SOFT)
    ui.button(STUCK.undo, '↶ Undo', { disabled: !canUndo })
    ui.button(STUCK.neu, 'New deal', { on: true })
    ui.button(STUCK.quit, 'Give up', { base: '#6b2626' })
  }

  return (game: Table, scene: Scene) => {
    const { cascade, hint, winT } = scene
    ui.blit('felt', 0, 0, W, H, c => paintFelt(c, W, H))
    drawBar(game, scene)
    if (game.stock.length) text(game.stock.length, spot(STOCK).x + CARD.w / 2, 189, 11, '#cfe3d4')
    else if (game.waste.length) text('↻', spot(STOCK).x + CARD.w / 2, 121, 40, 'rgba(255,255,255,0.5)')
    if (cascade) {
      drawCascade(cascade, game)
      const { time } = scene
      if (winT > 0.5)
        ui.banner('You solved it!', `${time} · ${game.moves} moves · score ${game.score}`, GOLD, winT - 0.5)
      return
    }
    drawCards(game, scene)
    if (hint) drawHint(game, hint, scene.clock)
    drawHeld(game, scene)
    if (scene.stuck) drawStuck(game.history.length > 0)
  }
}

/** Leaves out the cards right under another one: their shadows would add up to a black edge. */
const uncovered = (cards: readonly TableCard[]) =>
  cards.filter(({ x, y }, i) => {
    const next = cards[i + 1]
    return next?.x !== x || next.y !== y || next.flipT < 1
  })

/** The cloth with the places of all piles. */
function paintFelt(ctx: Ctx, w: number, h: number) {
  feltTexture(ctx, 0, 0, w, h, '#17703f', 3)
  for (const place of [STOCK, WASTE, ...FOUND, ...TAB]) {
    const { x, y } = spot(place)
    fillBox(ctx, x, y, CARD.w, CARD.h, RADIUS, 'rgba(0,0,0,0.16)')
    stroke(ctx, 'rgba(255,255,255,0.25)', 1.5)
    ctx.fillStyle = 'rgba(255,255,255,0.16)'
    if (place.type === 'found') suitPath(ctx, SIGNS[place.i], x + CARD.w / 2, y + CARD.h / 2, 44)
    if (place.type !== 'tab') continue
    centreText(ctx, 'bold 34px Georgia, serif')
    ctx.fillText('K', x + CARD.w / 2, y + CARD.h / 2)
  }
}

/** The soft shadow under a card in the hand. */
function paintShadow(ctx: Ctx) {
  setShadow(ctx, 'rgba(0,0,0,0.5)', 12)
  fillBox(ctx, 14, 16, CARD.w, CARD.h, RADIUS, 'rgba(0,0,0,0.3)')
}
