import type { Env } from '../../../contract'
import { type Ctx, disc, fillBox, ring } from '../../../kit/basics/draw'
import type { Rect } from '../../../kit/basics/geometry'
import { textIn } from '../../../kit/basics/text'
import type { Banner } from '../../../kit/play/banner'
import { bedAt, CENTRE, type Match, OPP, reticle, TIRED } from '../match'
import { drawBoard, drawDarts } from './board'
import { drawPanels, panelBox, YELLOW } from './panels'

/** One card for each opponent. */
export const CARDS: Rect[] = OPP.map((_, i) => ({ x: 200, y: 150 + 78 * i, w: 400, h: 66 }))
const READY = '#5dff8f'
const ORANGE = '#ff9a3d'

export function drawSelect(env: Env, sel: number, open: number) {
  const { ctx, text, W, H } = env
  drawBoard(ctx)
  ctx.fillStyle = 'rgba(10,5,3,0.72)'
  ctx.fillRect(0, 0, W, H)
  text('DARTS · 501', W / 2, 62, 44, YELLOW)
  text('Three darts a turn · bust below zero or on 1 · finish on a double', W / 2, 104, 15)
  OPP.forEach(({ name, icon, tag }, i) => {
    const { x, y, w, h } = CARDS[i]
    const locked = i >= open
    panelBox(ctx, x, y, w, h, i === sel ? 'rgba(158,38,34,0.92)' : 'rgba(42,28,22,0.92)')
    text(locked ? '🔒' : icon, 236, y + 33, 28)
    text(name, 270, y + 24, 20, locked ? '#a39a94' : '#ffffff', 'left')
    const note = locked ? 'Beat the previous opponent to unlock' : tag
    text(note, 270, y + 47, 13, locked ? '#a39a94' : '#e6d8cc', 'left')
    // Level with the name: the note below is long.
    text('●'.repeat(i + 1) + '○'.repeat(4 - i), 584, y + 22, 16, YELLOW, 'right')
  })
  text('Click an opponent — or ↑ ↓ and Enter', W / 2, 560, 15, '#e6d8cc')
}

export function drawLeg(env: Env, match: Match, banner: Banner, hintT: number) {
  const { ctx, text, H } = env
  const aiming = match.phase === 'aim'
  drawBoard(ctx, aiming ? bedAt(reticle(match)) : undefined)
  drawDarts(ctx, match)
  if (aiming) drawReticle(ctx, match)
  if (match.phase === 'ai') {
    const { aiAim, aiTarget } = match
    ring(ctx, aiAim, 10, '#ff4f45', 3)
    label(env, aiTarget.label, aiAim.x, aiAim.y - 22)
  }
  drawPanels(env, match)
  banner.paint(ctx, (words, color) => {
    fillBox(ctx, 90, 278, 400, 60, 14, 'rgba(0,0,0,0.62)')
    textIn(env, 376, words, CENTRE.x, CENTRE.y + 1, 26, color)
  })
  if (!aiming || hintT <= 0) return
  ctx.save()
  ctx.globalAlpha = Math.min(1, hintT)
  fillBox(ctx, 20, H - 48, 550, 44, 10, 'rgba(0,0,0,0.72)')
  textIn(env, 526, 'Aim, HOLD to steady your hand (green), release to throw.', 295, H - 36, 18)
  text("Don't hold too long!", 295, H - 16, 18)
  ctx.restore()
}

/** Readable on any bed. */
function label({ ctx, text }: Env, words: string, x: number, y: number) {
  fillBox(ctx, x - 22, y - 10, 44, 20, 10, 'rgba(0,0,0,0.65)')
  text(words, x, y + 1, 13)
}

function drawReticle(ctx: Ctx, match: Match) {
  const { aim, holdT } = match
  const { x, y } = reticle(match)
  const color = holdT === undefined || holdT < 0.5 ? '#ffffff' : holdT < TIRED ? READY : ORANGE
  disc(ctx, aim.x, aim.y, 2.5, 'rgba(255,255,255,0.5)')
  ctx.beginPath()
  ctx.arc(x, y, 9, 0, 2 * Math.PI)
  for (const [dx, dy] of [
    [1, 0],
    [0, 1],
    [-1, 0],
    [0, -1],
  ]) {
    ctx.moveTo(x + 5 * dx, y + 5 * dy)
    ctx.lineTo(x + 16 * dx, y + 16 * dy)
  }
  // A dark edge keeps it in sight on the light beds.
  ctx.strokeStyle = 'rgba(0,0,0,0.6)'
  ctx.lineWidth = 5
  ctx.stroke()
  ctx.strokeStyle = color
  ctx.lineWidth = 2.5
  ctx.stroke()
  if (holdT === undefined) return
  ctx.fillStyle = 'rgba(0,0,0,0.65)'
  ctx.fillRect(x - 23, y + 21, 46, 8)
  ctx.fillStyle = holdT < TIRED ? READY : ORANGE
  ctx.fillRect(x - 22, y + 22, 44 * Math.max(0, 1 - holdT / 3.2), 6)
}
