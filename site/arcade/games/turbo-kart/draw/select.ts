/** The choice of a circuit. */
import type { Env } from '../../../contract'
import { type Ctx, fillBox, painted, paste, stroke, wash } from '../../../kit/basics/draw'
import type { Rect } from '../../../kit/basics/geometry'
import { textIn } from '../../../kit/basics/text'
import { TRACKS } from '../tracks'

export const CARDS: Rect[] = TRACKS.map((_, i) => ({ x: 70 + 230 * i, y: 220, w: 200, h: 230 }))

const backdrop = painted(800, 600, ctx => {
  wash(ctx, '#1a1030', '#3a1040')
  ctx.fillStyle = 'rgba(255,255,255,0.07)'
  for (let i = 0; i < 16; i++) ctx.fillRect(50 * i, 50 * (i % 2), 50, 50)
})

/** `bests` holds the best time of each circuit in seconds, 0 for none. */
export function drawSelect(env: Env, open: number, bests: { value: number }[]) {
  const { ctx, W, text } = env
  paste(ctx, backdrop(), 0, 0)
  text('🏎️ TURBO KART', W / 2, 110, 48, '#ff3b5c')
  text('Choose a circuit — finish on the podium to unlock the next', W / 2, 168, 17, '#e6d9f5')
  TRACKS.forEach(({ name, grass }, i) => {
    const { x, y, w, h } = CARDS[i]
    const free = i < open
    const middle = x + w / 2
    fillBox(ctx, x, y, w, h, 16, free ? grass[0] : '#333')
    if (free) {
      stroke(ctx, '#fff', 3)
    }
    drawOutline(ctx, i, free)
    fillBox(ctx, x + 8, y + 152, w - 16, 68, 10, 'rgba(0,0,0,0.4)')
    text(free ? name : '🔒 Locked', middle, y + 170, 19)
    const { value } = bests[i]
    const own = value ? `Best ${value.toFixed(1)}s` : `Press ${i + 1}`
    const note = free ? own : `Podium on ${TRACKS[i - 1].name}`
    textIn(env, w - 32, note, middle, y + 200, 14, free ? '#ffe48a' : '#c4c4c4')
  })
}

function drawOutline(ctx: Ctx, i: number, free: boolean) {
  const { pts } = TRACKS[i]
  const [left, top, right, bottom] = [
    Math.min(...pts.map(([x]) => x)),
    Math.min(...pts.map(([, y]) => y)),
    Math.max(...pts.map(([x]) => x)),
    Math.max(...pts.map(([, y]) => y)),
  ]
  const scale = Math.min(160 / (right - left), 110 / (bottom - top))
  ctx.lineJoin = 'round'
  ctx.beginPath()
  for (const [x, y] of pts) ctx.lineTo(CARDS[i].x + 20 + scale * (x - left), CARDS[i].y + 25 + scale * (y - top))
  ctx.closePath()
  for (const [width, color] of [
    [11, free ? '#3a3a46' : '#222'],
    [2, free ? '#fff' : '#555'],
  ] as const) {
    stroke(ctx, color, width)
  }
}
