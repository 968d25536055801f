import { type Ctx, fillBox } from '../../../kit/basics/draw'
import { fadingText, lifeRow } from '../../../kit/play/hud'
import { hasBoss } from '../formation'
import { type Game, multiplier, PU, W } from '../rules'
import type { View } from './view'

const GOLD = '#ffd84f'

/** What is new on a wave. */
const NEWS: Record<number, string> = { 3: 'Watch out — divers incoming!', 4: 'Armored commanders take 2 hits' }

export function drawHud(ctx: Ctx, game: Game, view: View) {
  const { env } = view
  fillBox(ctx, 8, 6, W - 16, 30, 8, 'rgba(8,8,26,0.72)')
  lifeRow(ctx, Math.min(8, game.lives), 26, 21, 26, '#00d2d3')
  env.text(`WAVE ${game.wave}  ·  BEST ${view.best.value}`, W - 20, 21, 15, '#bcd', 'right')
  if (game.combo > 0) drawCombo(ctx, game, view)
  let x = 330
  for (const [name, left, color] of [
    ['RAPID', game.rapidT, PU.R.col],
    ['TRIPLE', game.tripleT, PU.T.col],
  ] as const) {
    if (left <= 0) continue
    env.text(`${name} ${Math.ceil(left)}`, x, 21, 13, color, 'left')
    x += 90
  }
  drawCard(game, view)
}

function drawCombo(ctx: Ctx, game: Game, { env }: View) {
  const times = multiplier(game)
  if (times > 1) env.text(`x${times}`, 270, 21, 18, GOLD)
  fadingText(env, game.comboT, String(game.combo), 230, 21, 12, GOLD)
  ctx.fillStyle = 'rgba(255,255,255,0.15)'
  ctx.fillRect(248, 31, 44, 3)
  ctx.fillStyle = GOLD
  ctx.fillRect(248, 31, 44 * (times === 5 ? 1 : (game.combo % 5) / 5), 3)
}

/** Announces the wave, below the formation's lowest row and above the bunkers. */
function drawCard({ wave, banner }: Game, { env }: View) {
  fadingText(env, banner, `WAVE ${wave}`, W / 2, 378, 52, '#7cff6b')
  const news = hasBoss(wave) ? 'MOTHERSHIP APPROACHING — shoot it down!' : NEWS[wave]
  if (news) fadingText(env, banner, news, W / 2, 424, 18, hasBoss(wave) ? '#ff6bd6' : GOLD)
}
