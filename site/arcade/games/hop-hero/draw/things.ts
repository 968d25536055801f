/** Platforms, lanterns, the goal, items, and what is thrown. */

import { type Ctx, disc, fillBox, oval, polygon } from '../../../kit/basics/draw'
import type { Ember, Item, Seed } from '../sim/entities'
import type { Game } from '../sim/game'
import { VW } from '../sim/grid'
import { WOBBLE } from '../sim/platforms'

export function drawPlats(ctx: Ctx, { cam, plats, time, world }: Game) {
  const { cloud } = world.theme
  for (const plat of plats) {
    const { y, w, fallT } = plat
    let x = plat.x - cam.x
    if (plat.hidden || x > VW || x + w < 0) continue
    if (plat.kind === 'fall') {
      if (fallT > 0 && fallT < WOBBLE) x += 1.5 * Math.sin(60 * time)
      fillBox(ctx, x, y, w, 14, 4, '#9a6738')
      ctx.fillStyle = '#6b4322'
      for (let slat = 8; slat < w; slat += 16) ctx.fillRect(x + slat, y + 2, 2, 10)
      ctx.fillStyle = '#c99359'
      ctx.fillRect(x + 3, y + 2, w - 6, 2)
      continue
    }
    fillBox(ctx, x, y, w, 14, 5, cloud ? '#f5a8cc' : '#5f6b80')
    ctx.fillStyle = cloud ? '#fff' : '#96a3ba'
    ctx.fillRect(x + 4, y + 2, w - 8, 3)
    disc(ctx, x + 8, y + 9, 2.2, '#ffd23f')
    disc(ctx, x + w - 8, y + 9, 2.2)
  }
}

export function drawCheckpoints(ctx: Ctx, { cam, time, world }: Game) {
  for (const { x: left, y, lit } of world.checkpoints) {
    const x = left - cam.x
    if (x < -40 || x > VW + 40) continue
    ctx.fillStyle = '#7a5232'
    ctx.fillRect(x + 6, y - 56, 4, 56)
    ctx.fillStyle = '#4a3320'
    ctx.fillRect(x + 2, y - 6, 12, 6)
    if (lit) disc(ctx, x + 8, y - 52, 18 + 2 * Math.sin(6 * time), 'rgba(255,190,80,0.35)')
    fillBox(ctx, x - 1, y - 64, 18, 18, 4, '#33303c')
    fillBox(ctx, x + 2, y - 61, 12, 12, 3, lit ? '#ffd27a' : '#8a8d98')
    if (!lit) continue
    polygon(ctx, '#ff8a2a', x + 5, y - 51, x + 8, y - 60 + 1.5 * Math.sin(12 * time), x + 11, y - 51)
  }
}

export function drawGoal(ctx: Ctx, { cam, goalSeq, time, world }: Game) {
  if (!world.goal) return
  const { top, base } = world.goal
  const x = world.goal.x - cam.x
  if (x < -80 || x > VW + 80) return
  ctx.fillStyle = '#f1ead8'
  ctx.fillRect(x - 2, top, 4, base - top)
  disc(ctx, x, top - 4, 6, '#ffd23f')
  const flag = goalSeq?.flagY ?? top + 6
  polygon(ctx, '#ff7a2e', x + 2, flag, x + 40, flag + 10 + 3 * Math.sin(6 * time), x + 2, flag + 24)
  disc(ctx, x + 14, flag + 12, 4, '#fff4dc')
  disc(ctx, x + 11, flag + 7, 1.8)
  disc(ctx, x + 17, flag + 7, 1.8)
  ctx.fillStyle = '#7a5232'
  ctx.fillRect(x - 8, base - 8, 16, 8)
}

export function drawItem(ctx: Ctx, item: Item, cam: number) {
  const x = item.x - cam
  if (x > VW + 30 || x < -40) return
  ITEMS[item.type](ctx, x, item.y, item.t)
}

const ITEMS: Record<Item['type'], (ctx: Ctx, x: number, y: number, t: number) => void> = {
  coinpop(ctx, x, y, t) {
    oval(ctx, x + 8, y + 8, 6 * Math.abs(Math.cos(20 * t)) + 1, 9, '#ffd23f')
  },
  berry(ctx, x, y) {
    disc(ctx, x + 11, y + 13, 9, '#7a3fc0')
    disc(ctx, x + 8, y + 10, 4, '#a671e6')
    disc(ctx, x + 7, y + 9, 1.6, '#fff')
    oval(ctx, x + 14, y + 3, 6, 3, '#4fbf55', -0.5)
  },
  bloom(ctx, left, top, t) {
    const x = left + 11
    const y = top + 9
    ctx.fillStyle = '#3f9f48'
    ctx.fillRect(x - 1.5, y, 3, 13)
    oval(ctx, x - 5, y + 10, 5, 2.5, '#3f9f48', 0.4)
    for (let k = 0; k < 6; k++) {
      const angle = (k * Math.PI) / 3 + 0.2 * Math.sin(6 * t)
      oval(ctx, x + 6 * Math.cos(angle), y + 6 * Math.sin(angle), 5, 3, k % 2 ? '#ff5a2a' : '#ff9a2e', angle)
    }
    disc(ctx, x, y, 3.5, '#fff3a8')
  },
  gem(ctx, left, top, t) {
    const x = left + 10
    const y = top + 10
    polygon(ctx, '#25b765', x, y - 10, x + 9, y - 2, x, y + 10, x - 9, y - 2)
    polygon(ctx, '#8dffba', x, y - 10, x + 9, y - 2, x, y - 2)
    ctx.fillStyle = '#fff'
    ctx.globalAlpha = 0.5 + 0.5 * Math.sin(8 * t)
    disc(ctx, x - 3, y - 4, 1.8)
    ctx.globalAlpha = 1
  },
}

export function drawSeedEmber(ctx: Ctx, shot: Seed | Ember, cam: number) {
  const ember = shot.kind === 'ember'
  const x = shot.x - cam + shot.w / 2
  const y = shot.y + shot.h / 2
  disc(ctx, x, y, ember ? 11 : 8, ember ? 'rgba(255,50,40,0.35)' : 'rgba(255,150,50,0.35)')
  disc(ctx, x, y, ember ? 7 : 5, ember ? '#ff4a26' : '#ff9430')
  disc(ctx, x - 1, y - 1, ember ? 3 : 2, ember ? '#ffd84f' : '#fff0c0')
}
