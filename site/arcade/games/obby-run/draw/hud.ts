import { type Ctx, fillBox } from '../../../kit/basics/draw'
import { inside } from '../../../kit/basics/geometry'
import { clamp } from '../../../kit/basics/number'
import { textIn } from '../../../kit/basics/text'
import { type Run, timeText } from '../sim/run'
import { STAGES } from '../sim/stages'
import { type View, W } from './view'

const GOLD = '#ffd34d'
/** The skip button's band reaches to the view's right edge. */
export const isSkip = (x: number, y: number) => x > 690 && y > 48 && y < 76

/** Ends the run for a player without keys; a finger may miss it by a little. */
const QUIT = { x: 500, y: 8, w: 90, h: 34 }
export const isQuit = (x: number, y: number) => inside({ ...QUIT, y: 0, h: 48 }, x, y)

export function drawHud(ctx: Ctx, run: Run, view: View, canSkip: boolean) {
  const { text, banner, hintT } = view
  const { course, player, stage } = run
  const box = (alpha: number, x: number, y: number, w: number, h: number, r = 10) => {
    fillBox(ctx, x, y, w, h, r, `rgba(0,0,0,${alpha})`)
  }
  box(0.5, 8, 8, 330, 34)
  text(`Stage ${stage + 1}/${STAGES.length}`, 20, 25, 18, GOLD, 'left')
  text(course.name, 148, 25, 14, '#fff', 'left')
  box(0.5, 600, 8, 192, 34)
  text(`⏱ ${timeText(run.time)}`, 610, 25, 16, '#fff', 'left')
  text(`💀 ${run.deaths}`, 780, 25, 16, '#ffb3b3', 'right')

  box(0.5, QUIT.x, QUIT.y, QUIT.w, QUIT.h)
  text('Quit (Q)', QUIT.x + QUIT.w / 2, 25, 14, '#ffb3b3')

  const way = (player.x - course.spawn.x) / (course.fin.x - course.spawn.x)
  box(0.35, 8, 48, 330, 6, 0)
  ctx.fillStyle = '#7dffb0'
  ctx.fillRect(8, 48, (330 * (stage + clamp(way, 0, 1))) / STAGES.length, 6)

  if (canSkip) {
    box(0.5, 690, 48, 102, 28, 8)
    text('Skip ⏭ (N)', 741, 62, 13, GOLD)
  }
  if (banner > 0) {
    ctx.globalAlpha = Math.min(1, 2 * banner)
    box(0.45, 230, 110, 340, 76, 16)
    text(`STAGE ${stage + 1}`, W / 2, 136, 32, GOLD)
    text(course.name, W / 2, 166, 16)
  }
  if (hintT > 0) {
    ctx.globalAlpha = Math.min(1, hintT)
    box(0.55, 80, 554, 640, 32)
    const help = '←/→ run, Space/↑ jump. Red = lava! Reach the checkered pad. R respawns, Q quits.'
    textIn({ ctx, text }, 616, help, W / 2, 570, 14)
  }
  ctx.globalAlpha = 1
}
