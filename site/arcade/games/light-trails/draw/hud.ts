import type { Env } from '../../../contract'
import { disc, fillBox, line, stops } from '../../../kit/basics/draw'
import { helpStrip } from '../../../kit/play/hud'
import { BOOST_MIN, type Game, POWER_TIME } from '../rules'
import { COLORS, ITEMS } from './looks'
import type { View } from './view'

const HELP = 'Steer with arrows / swipe · Space, double-tap or hold to boost · ride close to walls to GRIND'

function box({ ctx }: Env, x: number, w: number, h: number) {
  fillBox(ctx, x, 8, w, h, 10, 'rgba(4,8,22,0.72)')
}

function bar({ ctx }: Env, x: number, y: number, share: number, color: string) {
  ctx.fillStyle = 'rgba(255,255,255,0.15)'
  ctx.fillRect(x, y, 80, 8)
  ctx.fillStyle = color
  ctx.fillRect(x, y, 80 * share, 8)
}

export function drawHud(env: Env, game: Game, { best, hintT }: View) {
  const { ctx, text, W, H } = env
  const { bikes, round, lives, boost, boosting, phaseLeft, warpLeft } = game
  // The player sees through the boxes while riding below them.
  const opacity = bikes[0].y < 8 ? 0.4 : 1
  ctx.globalAlpha = opacity
  box(env, 8, 176, 32)
  text(`ROUND ${round}  ·  best ${Math.max(best.value, round)}`, 20, 25, 14, '#fff', 'left')

  const rivals = bikes.slice(1)
  box(env, W / 2 - 25 * rivals.length - 8, 50 * rivals.length + 16, 32)
  rivals.forEach(({ alive, slot }, i) => {
    const x = W / 2 + 50 * (i - (rivals.length - 1) / 2)
    ctx.globalAlpha = opacity * (alive ? 1 : 0.35)
    disc(ctx, x, 24, 7, COLORS[slot])
    ctx.globalAlpha = opacity
    if (alive) return
    line(ctx, '#fff', 2, x - 10, 24, x + 10, 24)
  })

  box(env, W - 168, 160, 52)
  text('♥'.repeat(Math.max(0, lives)), W - 20, 23, 18, '#ff5d7e', 'right')
  text('BOOST', W - 110, 45, 13, '#cfe0f5', 'right')
  bar(env, W - 100, 41, boost, boosting ? '#fff' : boost > BOOST_MIN ? COLORS[0] : '#7c8799')
  ctx.fillStyle = '#fff'
  ctx.fillRect(W - 100 + 80 * BOOST_MIN, 39, 1.5, 12)
  ctx.globalAlpha = 1

  const running = [
    { ...ITEMS.phase, share: phaseLeft / POWER_TIME.phase },
    { ...ITEMS.warp, share: warpLeft / POWER_TIME.warp },
  ].filter(({ share }) => share > 0)
  running.forEach(({ label, color, share }, i) => {
    text(label, W - 110, 76 + 22 * i, 13, color, 'right')
    bar(env, W - 100, 72 + 22 * i, share, color)
  })

  const combo = game.combo > 1 && game.comboT > 0
  if (combo) {
    ctx.globalAlpha = Math.min(1, 2 * game.comboT)
    text(`GEM COMBO x${game.combo}`, 16, 60, 14 + game.combo, '#ffe66b', 'left')
    ctx.globalAlpha = 1
  }
  if (game.phase === 'play' && game.grind >= 3) text(`GRIND ${game.grindPts}`, 16, combo ? 84 : 60, 16, '#fff', 'left')
  if (game.phase === 'play') helpStrip(env, hintT, HELP, H - 22, 14)
}

export function drawBanner({ ctx, text, W, H }: Env, { phase, phaseT, msg, sub }: Game) {
  if (!msg) return
  const middle = H / 2
  // Clear towards the sides, where bikes wait for the start.
  const across = (color: string, side: string) =>
    stops(ctx.createLinearGradient(0, 0, W, 0), { 0.12: side, 0.32: color, 0.68: color, 0.88: side })
  ctx.fillStyle = across('rgba(4,8,22,0.86)', 'rgba(4,8,22,0.25)')
  ctx.fillRect(0, middle - 62, W, 124)
  const edge = msg === 'WIPED OUT' ? COLORS[1] : COLORS[0]
  ctx.fillStyle = across(edge, `${edge}22`)
  ctx.fillRect(0, middle - 62, W, 2)
  ctx.fillRect(0, middle + 60, W, 2)
  const pop = phase === 'end' ? 1 + 1.2 * Math.max(0, phaseT - 1.8) : 1
  text(msg, W / 2, middle - 16, 40 * pop, msg === 'WIPED OUT' ? COLORS[1] : '#fff')
  const count = phaseT > 0.4 ? `${sub}   —   ${Math.ceil(phaseT - 0.2)}` : 'GO!'
  text(phase === 'ready' ? count : sub, W / 2, middle + 28, 20, '#cfe0f5')
}
