/**
 * The card table of the games with several players: cards glide, turn and fade towards their targets, and timed
 * actions run one after the other. Positions are the cards' centres. In every update call `step` first, `tick` only when
 * nothing moved, and the rules only when both had nothing to do.
 */
import type { Env } from '../../contract'
import { boxPath, disc, fillBox, setShadow, stroke } from '../basics/draw'
import { textIn, textWidth } from '../basics/text'
import { type Queue, runQueue } from '../basics/time'
import type { Ui } from '../table/panel'
import { feltTexture, woodGrain } from '../table/textures'
import type { Card } from './deck'
import type { CardDrawer } from './glyph'

/** Current values, each followed by its target `t…`. */
export type Sprite = Card & {
  x: number
  tx: number
  y: number
  ty: number
  /** Scale. */
  scale: number
  tscale: number
  rot: number
  trot: number
  /** 0 back, 1 face. */
  face: number
  tface: number
  /** Opacity. */
  alpha: number
  talpha: number
  /** Seconds before the card sets off. */
  delay: number
  z: number
  hide?: boolean
  lit?: boolean | string
  sel?: boolean
  dim?: boolean
  lift?: number
  shadow?: boolean
}

export type MoveOptions = { scale?: number; rot?: number; face?: boolean; alpha?: number; delay?: number; z?: number }

/** After a second, e to the power of minus this is left of a card's way. */
const GLIDE = 13
const MARGIN = 20

export function makeTable(env: Env, ui: Ui, feltCol: string) {
  const { ctx, W, H } = env

  const table = {
    list: [] as Sprite[],
    z: 0,
    /** Was a card still waiting or moving at the last `step`? */
    busy: false,
    queue: [] as Queue,
    lastStatus: undefined as string | undefined,

    bg() {
      ui.blit('table', 0, 0, W, H, c => {
        woodGrain(c, 0, 0, W, H, '#6e4020', 9)
        c.save()
        boxPath(c, 14, 14, W - 28, H - 28, 34)
        c.clip()
        feltTexture(c, 0, 0, W, H, feltCol, 4)
        boxPath(c, 34, 34, W - 68, H - 68, 24)
        stroke(c, 'rgba(255,255,255,0.06)', 2)
        c.restore()
        boxPath(c, 14, 14, W - 28, H - 28, 34)
        stroke(c, 'rgba(0,0,0,0.55)', 4)
        boxPath(c, 9, 9, W - 18, H - 18, 38)
        stroke(c, 'rgba(255,220,150,0.25)', 1.5)
      })
    },

    /** Puts a card that isn't on the table down at (x, y). */
    add<C extends Card>(
      card: C,
      x: number,
      y: number,
      {
        scale = 1,
        rot = 0,
        face = 0,
        alpha = 1,
        delay = 0,
      }: { scale?: number; rot?: number; face?: number; alpha?: number; delay?: number } = {},
    ): C & Sprite {
      const place = {
        x,
        tx: x,
        y,
        ty: y,
        scale,
        tscale: scale,
        rot,
        trot: rot,
        face,
        tface: face,
        alpha,
        talpha: alpha,
        delay,
        z: ++table.z,
        hide: false,
      }
      const sprite = Object.assign(card, place)
      table.list.push(sprite)
      return sprite
    },

    clear() {
      table.list = []
      table.queue = []
    },

    /** Sends a card to (x, y), on top of everything unless told its `z`. */
    move(card: Sprite, x: number, y: number, options: MoveOptions = {}) {
      card.tx = x
      card.ty = y
      card.tscale = options.scale ?? card.tscale
      card.trot = options.rot ?? card.trot
      if (options.face !== undefined) card.tface = options.face ? 1 : 0
      card.talpha = options.alpha ?? card.talpha
      card.delay = options.delay ?? card.delay
      card.z = options.z ?? ++table.z
    },

    step(dt: number): boolean {
      const k = 1 - Math.exp(-GLIDE * dt)
      table.busy = false
      for (const card of table.list) {
        if (card.delay > 0) {
          card.delay -= dt
          table.busy = true
          continue
        }
        const turn =
          Math.abs(card.tscale - card.scale) + Math.abs(card.tface - card.face) + Math.abs(card.talpha - card.alpha)
        const way = Math.abs(card.tx - card.x) + Math.abs(card.ty - card.y)
        if (way + 60 * turn + 30 * Math.abs(card.trot - card.rot) < 0.8) {
          Object.assign(card, {
            x: card.tx,
            y: card.ty,
            scale: card.tscale,
            rot: card.trot,
            alpha: card.talpha,
            face: card.tface,
          })
          continue
        }
        table.busy = true
        card.x += (card.tx - card.x) * k
        card.y += (card.ty - card.y) * k
        card.scale += (card.tscale - card.scale) * k
        card.rot += (card.trot - card.rot) * k
        card.alpha += (card.talpha - card.alpha) * k
        card.face += (card.tface - card.face) * Math.min(1, 1.3 * k)
      }
      return table.busy
    },

    draw(art: CardDrawer) {
      const shown = table.list.filter(card => !card.hide && card.alpha > 0.02).sort((a, b) => a.z - b.z)
      for (const card of shown) {
        const { x, y, scale, face, rot, alpha, lift, shadow, lit, sel, dim } = card
        ctx.save()
        ctx.translate(x, y)
        ctx.scale(scale, scale)
        art.draw(-art.w / 2, -art.h / 2, card, { flip: face, rot, alpha, lift, shadow, lit, sel, dim })
        ctx.restore()
      }
    },

    /** The topmost of these cards under the point, by where they are going. */
    hit<S extends Sprite>(cards: readonly S[], art: CardDrawer, x: number, y: number): S | undefined {
      let found: S | undefined
      for (const card of cards) {
        const inside =
          Math.abs(x - card.tx) <= (art.w * card.tscale) / 2 &&
          Math.abs(y - card.ty + (card.lift ?? 0)) <= (art.h * card.tscale) / 2
        if (inside && (!found || card.z > found.z)) found = card
      }
      return found
    },

    /** Runs `action` when `t` seconds have passed since the action before it, with the cards at rest. */
    after(t: number, action: () => void) {
      table.queue.push({ t, fn: action })
    },

    /** False when there was nothing to wait for. */
    tick: (dt: number): boolean => runQueue(table.queue, dt),

    status(text: string) {
      if (text === table.lastStatus) return
      table.lastStatus = text
      env.setStatus(text)
    },

    /** A player's name plate, around (x, y). */
    plate(x: number, y: number, name: string, sub: string, active: boolean, col = '#7fb3ff', clock = 0) {
      const left = x - 72
      ctx.save()
      if (active) setShadow(ctx, '#ffe066', 12 + 5 * Math.sin(6 * clock))
      fillBox(ctx, left, y - 20, 144, 40, 10, active ? 'rgba(60,46,10,0.88)' : 'rgba(8,12,20,0.72)')
      ctx.shadowBlur = 0
      stroke(ctx, active ? '#ffe066' : 'rgba(255,255,255,0.18)', active ? 2 : 1)
      disc(ctx, left + 14, y, 7, col)
      ctx.restore()
      env.text(name, left + 26, y - 8, 14, '#fff', 'left')
      textIn(env, 113, sub, left + 26, y + 9, 12, '#cfd8ea', 'left')
    },

    /** Words on the table, kept inside its sides. */
    bubble(x: number, y: number, words: string, alpha = 1) {
      ctx.save()
      ctx.globalAlpha = alpha
      const w = textWidth(ctx, words, 14) + 22
      const left = Math.max(MARGIN, Math.min(W - MARGIN - w, x - w / 2))
      fillBox(ctx, left, y - 15, w, 30, 12, 'rgba(255,253,240,0.96)')
      stroke(ctx, 'rgba(0,0,0,0.3)', 1)
      env.text(words, left + w / 2, y + 1, 14, '#2a2218')
      ctx.restore()
    },
  }
  return table
}
