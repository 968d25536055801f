/**
 * Cards whose suits are text, and the card drawer: `makeCards` once in `create`, then its `draw` and `slot` with the
 * top-left corner of the card. Every face and back is painted once at twice its size.
 */
import type { Env } from '../../contract'
import {
  boxPath,
  CRISP,
  type Ctx,
  centreText,
  fillBox,
  makeCanvas,
  oval,
  type Picture,
  paste,
  shade,
  stops,
  stroke,
  upright,
} from '../basics/draw'
import { lerp } from '../basics/ease'
import { TAU } from '../basics/number'
import { CYAN } from '../table/colors'
import { type Card, isRed, PIPS, RANKS, SUITS } from './deck'
import { crosshatch } from './vector'

export type CardLook = {
  /** Face up; the card's own `up` unless given, else true. */
  up?: boolean
  w?: number
  h?: number
  /** The turn from back (0) to face (1); goes before `up`. */
  flip?: number
  rot?: number
  /** Pixels above the table. */
  lift?: number
  alpha?: number
  /** false: none. */
  shadow?: boolean
  dim?: boolean
  /** Outlined, in gold or in this colour; `sel` in cyan instead. */
  lit?: boolean | string
  sel?: boolean
  backCol?: string
}

export type SlotLook = { w?: number; h?: number; lit?: boolean; size?: number }
export type CardDrawer = ReturnType<typeof makeCards>

/** Narrower cards show one symbol besides their corners. */
const SMALL = 52
const SERIF = 'Georgia, "Times New Roman", serif'
const SYMBOL = '"Segoe UI Symbol", "Apple Symbols", sans-serif'
/** Behind a suit sign it asks for plain text: phones would paint an emoji in colours of its own. */
export const AS_TEXT = '\ufe0e'

function glyph(ctx: Ctx, text: string, x: number, y: number, size: number, font = SYMBOL, turned = false, squeeze = 1) {
  ctx.save()
  ctx.translate(x, y)
  if (turned) ctx.rotate(Math.PI)
  ctx.scale(squeeze, 1)
  centreText(ctx, `${font === SERIF ? 'bold ' : ''}${size}px ${font}`)
  ctx.fillText(text, 0, 0)
  ctx.restore()
}

function paper(ctx: Ctx, w: number, h: number, fill: string | CanvasGradient) {
  fillBox(ctx, 0.5, 0.5, w - 1, h - 1, Math.max(4, 0.09 * w), fill)
  stroke(ctx, 'rgba(0,0,0,0.35)', 1)
}

function drawCardFace(ctx: Ctx, w: number, h: number, r: number, s: number) {
  const ink = isRed(s) ? '#c8102e' : '#16181d'
  const suit = SUITS[s] + AS_TEXT
  const small = w < SMALL
  const light = upright(ctx, 0, h, '#ffffff', '#f1ede2')
  paper(ctx, w, h, light)

  ctx.fillStyle = ink
  const ix = (small ? 0.2 : 0.14) * w
  const iy = 0.11 * h
  const size = Math.max(9, (r === 10 ? 0.15 : 0.17) * h)
  for (const turned of [false, true]) {
    ctx.save()
    if (turned) {
      ctx.translate(w, h)
      ctx.rotate(Math.PI)
    }
    glyph(ctx, RANKS[r], ix, iy, size, SERIF, false, r === 10 ? 0.8 : 1)
    glyph(ctx, suit, ix, iy + 0.92 * size, Math.max(8, 0.13 * h))
    ctx.restore()
  }

  const court = r > 10 && r < 14
  if (small) glyph(ctx, court ? RANKS[r] : suit, 0.58 * w, 0.55 * h, 0.36 * h)
  else if (court) drawCourt(ctx, w, h, r, suit, ink)
  else if (r === 1 || r === 14) {
    glyph(ctx, suit, w / 2, 0.51 * h, (s === 0 ? 0.46 : 0.36) * h)
    if (s === 0) {
      ctx.strokeStyle = 'rgba(200,160,40,0.7)'
      ctx.lineWidth = 1.5
      ctx.beginPath()
      ctx.ellipse(w / 2, h / 2, 0.3 * w, 0.27 * h, 0, 0, TAU)
      ctx.stroke()
    }
  } else {
    const size = (r > 8 ? 0.16 : 0.18) * h
    for (const [fx, fy] of PIPS[r]) {
      glyph(ctx, suit, lerp(0.3, 0.7, fx) * w, lerp(0.2, 0.8, fy) * h, size, SYMBOL, fy > 0.5)
    }
  }
}

const SILKS: Record<number, readonly [string, string]> = {
  11: ['#cfe3fb', '#7fa8d8'],
  12: ['#fbd3dc', '#e28aa0'],
  13: ['#fde9a8', '#e9b949'],
}

function drawCourt(ctx: Ctx, w: number, h: number, r: number, suit: string, ink: string) {
  const [x, y, pw, ph] = [0.24 * w, 0.16 * h, 0.52 * w, 0.68 * h]
  fillBox(
    ctx,
    x,
    y,
    pw,
    ph,
    4,
    stops(ctx.createLinearGradient(x, y, x + pw, y + ph), { 0: SILKS[r][0], 1: SILKS[r][1] }),
  )
  stroke(ctx, ink, 1.4)
  boxPath(ctx, x + 3, y + 3, pw - 6, ph - 6, 3)
  stroke(ctx, 'rgba(0,0,0,0.25)', 0.8)

  ctx.save()
  ctx.translate(w / 2, y + 0.2 * ph)
  const cw = 0.42 * pw
  ctx.beginPath()
  if (r === 13) {
    for (const [px, py] of [
      [-0.5, 5],
      [-0.5, -4],
      [-0.25, 1],
      [0, -7],
      [0.25, 1],
      [0.5, -4],
      [0.5, 5],
    ])
      ctx.lineTo(px * cw, py)
  } else if (r === 12) {
    ctx.moveTo(-cw / 2, 4)
    ctx.quadraticCurveTo(0, -10, cw / 2, 4)
  } else {
    ctx.moveTo(-cw / 2, 4)
    ctx.quadraticCurveTo(-cw / 4, -6, cw / 3, -4)
    ctx.lineTo(cw / 2, 4)
  }
  ctx.closePath()
  ctx.fillStyle = r === 11 ? ink : '#d4a017'
  ctx.fill()
  ctx.strokeStyle = '#7a5a00'
  ctx.stroke()
  ctx.restore()

  ctx.fillStyle = ink
  glyph(ctx, RANKS[r], w / 2, y + 0.56 * ph, 0.3 * h, SERIF)
  glyph(ctx, suit, w / 2, y + 0.87 * ph, 0.11 * h)
}

function drawCardBack(ctx: Ctx, w: number, h: number, col: string) {
  const rad = Math.max(4, 0.09 * w)
  const m = Math.max(3, 0.07 * w)
  paper(ctx, w, h, '#fbfbf8')

  ctx.save()
  ctx.fillStyle = stops(ctx.createLinearGradient(0, 0, w, h), { 0: shade(col, 30), 1: shade(col, -30) })
  fillBox(ctx, m, m, w - 2 * m, h - 2 * m, 0.6 * rad)
  ctx.clip()
  crosshatch(ctx, w, h, Math.max(6, 0.13 * w))
  oval(ctx, w / 2, h / 2, 0.2 * w, 0.14 * h, 'rgba(255,255,255,0.9)')
  ctx.fillStyle = shade(col, -10)
  glyph(ctx, '✦', w / 2, h / 2 + 1, 0.16 * h)
  ctx.restore()

  boxPath(ctx, m + 2, m + 2, w - 2 * m - 4, h - 2 * m - 4, 0.5 * rad)
  stroke(ctx, 'rgba(255,255,255,0.5)', 1)
}

export function makeCards(env: Env, { w, h, back = '#1e4fa8' }: { w: number; h: number; back?: string }) {
  const { ctx } = env
  const pictures = new Map<string, Picture>()

  function stored(key: string, pw: number, ph: number, paint: (ctx: Ctx) => void): Picture {
    let picture = pictures.get(key)
    if (!picture) {
      picture = makeCanvas(pw, ph, paint, CRISP)
      pictures.set(key, picture)
    }
    return picture
  }

  const shadowImg = (sw: number, sh: number) =>
    stored(`S|${sw}x${sh}`, sw, sh, c => {
      fillBox(c, 0, 0, sw, sh, 0.09 * sw, 'rgba(0,0,0,0.28)')
    })

  const art = {
    w,
    h,
    backCol: back,

    faceImg: (r: number, s: number, fw: number, fh: number) =>
      stored(`${r}|${s}|${fw}x${fh}`, fw, fh, c => drawCardFace(c, fw, fh, r, s)),
    backImg: (bw: number, bh: number, col: string) =>
      stored(`B|${col}|${bw}x${bh}`, bw, bh, c => drawCardBack(c, bw, bh, col)),

    /** The empty place of a pile; `lit` shows that a card may go there. */
    slot(x: number, y: number, label = '', look: SlotLook = {}) {
      const { w: sw = art.w, h: sh = art.h, lit } = look
      ctx.save()
      fillBox(ctx, x, y, sw, sh, 0.09 * sw, 'rgba(0,0,0,0.18)')
      ctx.strokeStyle = lit ? 'rgba(255,230,120,0.95)' : 'rgba(255,255,255,0.28)'
      ctx.lineWidth = lit ? 3 : 1.5
      if (!lit) ctx.setLineDash([5, 4])
      ctx.stroke()
      ctx.restore()
      if (label) env.text(label, x + sw / 2, y + sh / 2, look.size ?? Math.round(0.28 * sh), 'rgba(255,255,255,0.3)')
    },

    /** (x, y) is the corner of the card as it would lie flat and unturned. Without a card, a back. */
    draw(x: number, y: number, card?: Card & { up?: boolean }, look: CardLook = {}) {
      const { w: cw = art.w, h: ch = art.h, flip, rot = 0, lift = 0, alpha, shadow, dim, lit, sel, backCol } = look
      let up = look.up ?? card?.up ?? true
      let sx = 1
      if (flip !== undefined) {
        const f = Math.max(0, Math.min(1, flip))
        sx = Math.abs(Math.cos(f * Math.PI))
        up = f >= 0.5
      }
      ctx.save()
      if (alpha !== undefined) ctx.globalAlpha = alpha
      ctx.translate(x + cw / 2, y + ch / 2 - lift)
      if (rot) ctx.rotate(rot)
      if (shadow !== false) {
        paste(ctx, shadowImg(cw, ch), (-sx * cw) / 2 + 1.5, -ch / 2 + 2.5 + lift / 2, sx * cw, ch)
      }
      ctx.scale(Math.max(0.02, sx), 1)
      const picture = up && card ? art.faceImg(card.r, card.s, cw, ch) : art.backImg(cw, ch, backCol ?? art.backCol)
      paste(ctx, picture, -cw / 2, -ch / 2, cw, ch)
      if (dim) fillBox(ctx, -cw / 2, -ch / 2, cw, ch, 0.09 * cw, 'rgba(0,0,0,0.38)')
      if (sel || lit) {
        boxPath(ctx, -cw / 2 - 1.5, -ch / 2 - 1.5, cw + 3, ch + 3, 0.1 * cw)
        stroke(ctx, sel ? CYAN : typeof lit === 'string' ? lit : '#ffe066', 3)
      }
      ctx.restore()
    },
  }
  return art
}
