import { type Ctx, disc, fillBox } from '../../../kit/basics/draw'
import { fadingText, helpStrip, lifeRow } from '../../../kit/play/hud'
import { CHAIN_TIME, type Game, multiplier, RAPID_TIME } from '../rules'
import { H, W } from '../waves'
import { coreColor } from './cast'
import type { View } from './view'

const GOLD = '#feca57'
const GREY = '#a4b0be'
const HINT = ['Auto-fire is on · Space / double-tap = smart bomb', 'skim bullets to graze']

export function drawHud(ctx: Ctx, game: Game, view: View) {
  const { env, bestWave } = view
  const { wave, boss, lives, chain } = game
  box(ctx, 6, 200, 32)
  env.text('LIVES', 14, H - 31, 11, GREY, 'left')
  lifeRow(ctx, lives, 22, H - 17, 22, '#00d2d3')
  drawArms(ctx, game, view)
  if (game.rapid > 0) drawRapid(ctx, game.rapid, view)
  // The mothership's bar takes the top line.
  const y = boss ? 40 : 20
  if (boss) drawBossBar(ctx, boss, view)
  env.text(`WAVE ${wave}${bestWave ? ` · BEST ${Math.max(bestWave, wave)}` : ''}`, 12, y, 13, GREY, 'left')
  if (chain >= 5) {
    env.text(`CHAIN ${chain}  ×${multiplier(chain)}`, W - 12, y, 15 * (1 + 0.4 * view.chainPop), GOLD, 'right')
    const length = (100 * game.chainT) / CHAIN_TIME
    ctx.fillStyle = GOLD
    ctx.fillRect(W - 12 - length, y + 12, length, 2)
  }
  const { banner, sub, bannerT } = view
  fadingText(env, bannerT, banner, W / 2, H / 2 - 70, 42, banner === 'WARNING' ? '#ff4757' : '#48dbfb')
  fadingText(env, bannerT, sub, W / 2, H / 2 - 30, 18, '#dfe6e9')
  HINT.forEach((line, i) => void helpStrip(env, view.hint, line, H - 176 + 34 * i, 16))
}

function box(ctx: Ctx, x: number, w: number, h: number) {
  fillBox(ctx, x, H - 6 - h, w, h, 8, 'rgba(6,8,24,0.62)')
}

function drawArms(ctx: Ctx, { bombs, me }: Game, { env }: View) {
  box(ctx, W - 206, 200, 32)
  env.text('BOMBS · POWER', W - 14, H - 31, 11, GREY, 'right')
  ctx.fillStyle = '#ff9f43'
  for (let i = 0; i < me.power; i++) ctx.fillRect(W - 22 - 12 * i, H - 25, 8, 16)
  for (let i = 0; i < bombs; i++) {
    const x = W - 96 - 20 * i
    disc(ctx, x, H - 17, 7, '#ff6b81')
    env.text('B', x, H - 16.5, 10, '#2a0712')
  }
}

function drawRapid(ctx: Ctx, rapid: number, { env }: View) {
  box(ctx, W / 2 - 60, 120, 22)
  fillBox(ctx, W / 2 - 57, H - 25, (114 * rapid) / RAPID_TIME, 16, 5, '#ffeaa7')
  env.text('RAPID', W / 2, H - 16.5, 12, rapid / RAPID_TIME > 0.6 ? '#3b2f00' : '#fff')
}

function drawBossBar(ctx: Ctx, boss: NonNullable<Game['boss']>, { env }: View) {
  fillBox(ctx, 48, 12, W - 96, 14, 5, 'rgba(6,8,24,0.75)')
  fillBox(ctx, 50, 14, ((W - 100) * Math.max(0, boss.hp)) / boss.max, 10, 3, coreColor(boss))
  env.text(`MOTHERSHIP MK-${boss.tier}`, W / 2, 38, 12, '#ffd5da')
}
