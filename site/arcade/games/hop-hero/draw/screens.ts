/** The menu, the cards and the heads-up display. */

import { boxPath, type Ctx, disc, fillBox, oval, stroke, upright, wash } from '../../../kit/basics/draw'
import { LEVELS } from '../levels'
import { THEMES } from '../levels/themes'
import { BOSS_HP } from '../sim/enemy'
import { cardAt, isUnlocked } from '../sim/flow'
import type { Game } from '../sim/game'
import { VH, VW } from '../sim/grid'
import { HURRY } from '../sim/play'
import { drawFox, foxHead } from './fox'
import type { View } from './view'

const CREAM = '#fff1d6'
const PEACH = '#ffd2b0'

export function drawMenu(ctx: Ctx, game: Game, { perks, text }: View) {
  wash(ctx, '#2b1650', '#ff7f6a')
  drawFox(ctx, 110, 120, 2.2, 1, { t: game.time, run: 0.6, air: false, vy: 0, power: 0 })
  text('ZOR EVUD', 420, 60, 48, CREAM)
  text('Pick a world · arrows + Space (or tap)', 420, 102, 16, PEACH)
  for (let i = 0; i < LEVELS.length; i++)
    drawWorldCard(ctx, i, isUnlocked(game, i, perks.unlockAll), game.sel === i, text)
  if (perks.unlockAll) text('All worlds unlocked (perk)', 400, 468, 13, CREAM)
}

function drawWorldCard(ctx: Ctx, i: number, open: boolean, selected: boolean, text: View['text']) {
  const { x, y, w, h } = cardAt(i)
  const theme = THEMES[LEVELS[i].theme]
  ctx.save()
  boxPath(ctx, x, y, w, h, 12)
  ctx.clip()
  ctx.fillStyle = upright(ctx, y, y + h, ...theme.sky)
  ctx.fillRect(x, y, w, h)
  oval(ctx, x + 60, y + 115, 90, 50, theme.far)
  oval(ctx, x + 160, y + 115, 70, 36, theme.mid)
  ctx.fillStyle = theme.dirt
  ctx.fillRect(x, y + h - 28, w, 28)
  ctx.fillStyle = theme.top
  ctx.fillRect(x, y + h - 28, w, 7)
  if (!open) {
    ctx.fillStyle = 'rgba(0,0,0,0.55)'
    ctx.fillRect(x, y, w, h)
  }
  ctx.restore()
  boxPath(ctx, x, y, w, h, 12)
  stroke(ctx, selected ? '#ffd23f' : 'rgba(255,255,255,0.5)', selected ? 4 : 2)
  const middle = x + w / 2
  const label = (words: string, top: number, size: number, color: string) => {
    text(words, middle + 1, top + 1.5, size, 'rgba(20,10,40,0.6)')
    text(words, middle, top, size, color)
  }
  label(`World ${i + 1}`, y + 26, 18, open ? '#fff' : '#b9b9c4')
  label(LEVELS[i].name, y + 52, 15, open ? CREAM : '#94949f')
  if (!open) text('🔒', middle, y + 86, 28)
}

export function drawCard(ctx: Ctx, { text }: View, title: string, sub: string, lives: number) {
  ctx.fillStyle = '#120b1c'
  ctx.fillRect(0, 0, VW, VH)
  text(title, 400, 190, 40, CREAM)
  text(sub, 400, 240, 22, PEACH)
  foxHead(ctx, 360, 276, 1.6)
  text(`× ${lives}`, 410, 300, 24, '#fff', 'left')
}

export function drawWorldClear(ctx: Ctx, game: Game, { text }: View) {
  fillBox(ctx, 230, 150, 340, 90, 14, 'rgba(0,0,0,0.45)')
  text('WORLD CLEAR!', 400, 180, 30, '#ffd84f')
  text(`Time bonus · ${Math.ceil(game.timeLeft)}`, 400, 215, 18)
}

export function drawHUD(ctx: Ctx, game: Game, { getScore, text }: View) {
  const { boss, coins, hero, levelIdx, lives, timeLeft, world } = game
  ctx.fillStyle = 'rgba(12,16,34,0.45)'
  ctx.fillRect(0, 0, VW, 30)
  text(`SCORE ${String(getScore()).padStart(7, '0')}`, 12, 15, 15, '#fff', 'left')
  oval(ctx, 210, 15, 6, 8, '#ffd23f')
  text(`× ${coins}`, 222, 15, 15, '#fff', 'left')
  foxHead(ctx, 300, 2, 1)
  text(`× ${lives}`, 314, 15, 15, '#fff', 'left')
  if (hero.power) disc(ctx, 380, 15, 6, hero.power === 2 ? '#ff8a2a' : '#8a4fd0')
  if (hero.power === 2) disc(ctx, 380, 15, 2.5, '#fff3c0')
  text(`${levelIdx + 1}-${world.def.name}`, 520, 15, 14, PEACH)
  text(`TIME ${Math.ceil(timeLeft)}`, 788, 15, 15, timeLeft < HURRY ? '#ff7a5a' : '#fff', 'right')
  if (boss?.awake && !boss.dying) drawBossBar(ctx, boss.hp, text)
}

function drawBossBar(ctx: Ctx, hp: number, text: View['text']) {
  fillBox(ctx, 250, 40, 300, 16, 6, 'rgba(0,0,0,0.5)')
  fillBox(ctx, 252, 42, (296 * Math.max(0, hp)) / BOSS_HP, 12, 5, '#e5383b')
  text('THORNBACK', 400, 66, 13, '#ffc4cf')
}
