import { boxPath, type Ctx, fillBox, stroke } from '../../../kit/basics/draw'
import type { Rect } from '../../../kit/basics/geometry'
import { fadingText, helpStrip } from '../../../kit/play/hud'
import { H, TOP, W, WW, wrap } from '../planet'
import type { Game } from '../rules'
import type { View } from './view'

const RADAR_H = 56
const RADAR: Rect = { x: 160, y: 6, w: W - 320, h: RADAR_H - 6 }
const SCALE = RADAR.w / WW
/** Where a tap drops a smart bomb: the counters' corner of the bar, from which no press steers. */
export const BOMB_AREA: Rect = { x: RADAR.x + RADAR.w + 4, y: 0, w: W, h: TOP }

export function drawHud(ctx: Ctx, game: Game, view: View) {
  const { env } = view
  const { wave, waveT, lives, bombs, colonists } = game
  ctx.fillStyle = '#0a0a1a'
  ctx.fillRect(0, 0, W, TOP)
  drawRadar(ctx, game)
  env.text('PLANET GUARD', 12, 16, 13, '#a99bff', 'left')
  env.text(`Wave ${wave}`, 12, 36, 15, '#fff', 'left')
  env.text('♥'.repeat(lives), 12, 56, 13, '#ff5d73', 'left')
  fillBox(ctx, W - 130, 8, 100, 27, 9, bombs ? 'rgba(122,107,255,0.3)' : 'rgba(255,255,255,0.06)')
  env.text(`💣×${bombs}`, W - 80, 22, 16)
  env.text(`👤×${colonists.length}`, W - 80, 46, 15, '#ffd84f')

  fadingText(env, waveT, `WAVE ${wave}`, W / 2, H / 2 - 40, 38, '#a99bff')
  fadingText(env, waveT, `Best wave: ${Math.max(view.best.value, wave)}`, W / 2, H / 2 - 6, 14, '#fff')
  const hint = 'Arrows fly · Space fire · X smart bomb · Shoot saucers carrying colonists, then catch them!'
  helpStrip(env, view.hintT, hint, H - 28, 14)
}

/** The whole ring, the ship in its middle. */
function drawRadar(ctx: Ctx, { ship, camX, colonists, enemies }: Game) {
  const rx = (x: number) => RADAR.x + wrap(x - ship.x + WW / 2) * SCALE
  const ry = (y: number) => 8 + ((y - TOP) / (H - TOP)) * 46
  boxPath(ctx, RADAR.x, RADAR.y, RADAR.w, RADAR.h, 6)
  ctx.fillStyle = '#121232'
  ctx.fill()
  stroke(ctx, '#4a4aa0', 1)
  ctx.strokeStyle = 'rgba(255,255,255,0.35)'
  ctx.strokeRect(rx(camX), 8, W * SCALE, 46)
  ctx.fillStyle = '#ffd84f'
  for (const { x, y } of colonists) ctx.fillRect(rx(x) - 1, ry(y) - 3, 2, 3)
  for (const { k, x, y, grab } of enemies) {
    ctx.fillStyle = k === 'mutant' ? '#ff5ad1' : grab ? '#ff4040' : '#7affb0'
    ctx.fillRect(rx(x) - 2, ry(y) - 2, 4, 4)
  }
  ctx.fillStyle = '#fff'
  ctx.fillRect(rx(ship.x) - 3, ry(ship.y) - 2, 6, 4)
}
