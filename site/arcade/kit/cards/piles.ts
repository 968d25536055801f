/**
 * The cards of a solitaire: the layout of the game sets `tx`, `ty` and `z`, `stepCards` lets the cards glide there and
 * turn over, `drawCardList` draws them. Positions are the cards' top-left corners.
 */
import type { Env } from '../../contract'
import { inside, type Rect } from '../basics/geometry'
import { GOLD, SOFT } from '../table/colors'
import type { Ui } from '../table/panel'
import type { Card } from './deck'
import type { CardDrawer, CardLook } from './glyph'

export type PileCard = Card & {
  x: number
  y: number
  tx: number
  ty: number
  z: number
  up: boolean
  /** The turn from back (0) to face (1); a card without one lies as `up` says. */
  fl?: number
  /** Seconds before the card sets off. */
  delay?: number
  /** Held by the pointer, which moves it. */
  drag?: boolean
  /** Not drawn. */
  gone?: boolean
}

export type DialogButton = { id: string; label: string; r: Rect }

/** A card turns over in under a quarter of a second. */
const TURNS = 4.5
const GLIDE = 14

export const isMoving = (c: PileCard) => (c.delay ?? 0) > 0 || c.x !== c.tx || c.y !== c.ty

/** True while a card waits or is on its way; one that only turns over is at rest. */
export function stepCards(list: readonly PileCard[], dt: number): boolean {
  const k = Math.min(1, GLIDE * dt)
  let moving = false
  for (const card of list) {
    const tf = card.up ? 1 : 0
    card.fl ??= tf
    if (card.delay && card.delay > 0 && !card.drag) {
      card.delay -= dt
      moving = true
      continue
    }
    const gap = tf - card.fl
    card.fl = Math.abs(gap) <= TURNS * dt ? tf : card.fl + Math.sign(gap) * TURNS * dt
    if (card.drag) continue
    card.x += (card.tx - card.x) * k
    card.y += (card.ty - card.y) * k
    if (Math.abs(card.tx - card.x) < 0.6 && Math.abs(card.ty - card.y) < 0.6) {
      card.x = card.tx
      card.y = card.ty
    } else moving = true
  }
  return moving
}

/** Does the next card hide this one? Shadows that lie on each other would add up to a black edge. */
const hidden = ({ x, y }: PileCard, next?: PileCard) => next?.x === x && next.y === y && next.fl === (next.up ? 1 : 0)

/** Resting cards first, then the gliding ones, then those in the hand. */
export function drawCardList(
  art: CardDrawer,
  list: readonly PileCard[],
  deco?: (card: PileCard) => CardLook | undefined,
) {
  const layerOf = (card: PileCard) => (card.drag ? 2 : isMoving(card) ? 1 : 0)
  const layers: PileCard[][] = [[], [], []]
  for (const card of list) if (!card.gone) layers[layerOf(card)].push(card)
  for (const [i, lift] of [0, 2, 5].entries()) {
    const layer = layers[i].sort((a, b) => a.z - b.z)
    for (const [k, card] of layer.entries()) {
      if (hidden(card, layer[k + 1])) continue
      art.draw(card.x, card.y, card, { flip: card.fl, lift, ...deco?.(card) })
    }
  }
}

/** One centred row of buttons for `drawModal`. */
export function modalBtns({ W, H }: Env, list: readonly (readonly [id: string, label: string])[]): DialogButton[] {
  const w = list.length > 3 ? 128 : 150
  const left = (W - (list.length * (w + 12) - 12)) / 2
  return list.map(([id, label], i) => ({ id, label, r: { x: left + i * (w + 12), y: H / 2 + 22, w, h: 44 } }))
}

export function drawModal(env: Env, ui: Ui, title: string, sub: string, buttons: readonly DialogButton[], col = GOLD) {
  const { ctx, W, H } = env
  const w = Math.max(440, 162 * buttons.length + 40)
  ctx.fillStyle = 'rgba(0,0,0,0.45)'
  ctx.fillRect(0, 0, W, H)
  ui.panel((W - w) / 2, H / 2 - 92, w, 184, 0.9)
  env.text(title, W / 2, H / 2 - 54, 30, col)
  if (sub) env.text(sub, W / 2, H / 2 - 18, 16, SOFT)
  for (const [i, { r, label }] of buttons.entries()) ui.button(r, label, { on: i === 0, size: 16 })
}

export function modalHit(buttons: readonly DialogButton[], x: number, y: number): string | undefined {
  return buttons.find(({ r }) => inside(r, x, y))?.id
}
