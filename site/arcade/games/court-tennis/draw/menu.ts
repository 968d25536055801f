import type { Env } from '../../../contract'
import { boxPath, stroke } from '../../../kit/basics/draw'
import { inside, type Rect } from '../../../kit/basics/geometry'
import { textIn } from '../../../kit/basics/text'
import { DIFF } from '../sim/computer'
import type { Game } from '../sim/game'
import type { Format } from '../sim/score'
import { H, W } from './camera'

export const ACCENT = '#c6e03a'

export const FMTS: readonly { id: Format; label: string }[] = [
  { id: 'short', label: 'Quick: first to 3 games' },
  { id: 'set', label: 'Full set: 6 games + tie-break' },
]
const FORMAT_BTNS: Rect[] = FMTS.map((_, i) => ({ x: 120 + 290 * i, y: 210, w: 270, h: 46 }))
const RIVAL_BTNS: Rect[] = DIFF.map((_, i) => ({ x: 110 + 150 * i, y: 320, w: 140, h: 46 }))
const PLAY: Rect = { x: 300, y: 420, w: 200, h: 56 }

/** What a press on the menu means: a row, and which of its buttons. */
export function menuHit(x: number, y: number): { row: number; i: number } | undefined {
  const rows = [FORMAT_BTNS, RIVAL_BTNS, [PLAY]]
  for (const [row, buttons] of rows.entries()) {
    const i = buttons.findIndex(b => inside(b, x, y))
    if (i >= 0) return { row, i }
  }
  return undefined
}

/** `on`: chosen; `hl`: where the keys are. */
function button({ ctx, text }: Env, { x, y, w, h }: Rect, label: string, on: boolean, lock: boolean, hl: boolean) {
  boxPath(ctx, x, y, w, h, 10)
  ctx.fillStyle = on ? ACCENT : lock ? '#3a3f4d' : '#1d2b55'
  ctx.fill()
  stroke(ctx, hl ? '#fff' : 'rgba(255,255,255,0.25)', hl ? 2 : 1)
  const ink = lock ? '#99a0b0' : on ? '#172008' : '#fff'
  textIn({ ctx, text }, w - 20, lock ? `🔒 ${label}` : label, x + w / 2, y + h / 2 + 1, 16, ink)
}

export function drawMenu(env: Env, { fmt, diff }: Game, row: number, unlocked: number) {
  const { ctx, text } = env
  const ink = (own: number) => (row === own ? '#fff' : '#9fb0d0')
  ctx.fillStyle = 'rgba(6,10,26,0.74)'
  ctx.fillRect(0, 0, W, H)
  text('COURT TENNIS', W / 2, 90, 46, ACCENT)
  text('Real scoring: 15 · 30 · 40 · deuce · advantage', W / 2, 136, 16, '#dbe6ff')
  text('Match format', W / 2, 190, 16, ink(0))
  FMTS.forEach(({ id, label }, i) => {
    button(env, FORMAT_BTNS[i], label, fmt === id, false, row === 0 && fmt === id)
  })
  text('Opponent', W / 2, 300, 16, ink(1))
  DIFF.forEach(({ name }, i) => {
    button(env, RIVAL_BTNS[i], name, diff === i, i >= unlocked, row === 1 && diff === i)
  })
  button(env, PLAY, '▶  Play match', false, false, row === 2)
  const help = 'Click, or ↑↓ to pick a row, ←→ to change, Enter to play · beat a CPU to unlock the next'
  text(help, W / 2, 520, 13, '#9fb0d0')
}
