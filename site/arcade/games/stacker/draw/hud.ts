import { type Ctx, centreText, fillBox, upright } from '../../../kit/basics/draw'
import { stamp } from '../../../kit/paint/stamp'
import { fadingText, helpStrip } from '../../../kit/play/hud'
import { type Game, GROWING, height } from '../rules'
import type { View } from './view'

const GOLD = '#ffd54a'
const SOFT = 'rgba(255,255,255,0.8)'

export function drawHud(ctx: Ctx, game: Game, { env, savedBest, banner, bannerT }: View) {
  const middle = env.W / 2
  const floors = height(game)
  const { perfects, streak, shield } = game
  env.text(floors, middle + 2, 45, 54, 'rgba(0,0,0,0.35)')
  env.text(floors, middle, 42, 54)
  const best = savedBest ? `   ·   best ${Math.max(savedBest, floors)}` : ''
  env.text(`perfect drops ${perfects}${best}`, middle, 80, 15, SOFT)

  fillBox(ctx, middle - 90, 94, 180, 6, 3, 'rgba(0,0,0,0.35)')
  if (floors % 10) fillBox(ctx, middle - 90, 94, 18 * (floors % 10), 6, 3, GOLD)
  if (streak > 1) {
    env.text(`PERFECT ×${streak}${streak >= GROWING ? '  (block grows!)' : ''}`, middle, 120, 18, GOLD)
  }
  if (shield) drawNet(ctx)
  fadingText(env, bannerT, banner, middle, 170, 44, GOLD)
  helpStrip(env, floors < 2 ? 1 : 0, 'Tap / Space to drop — line it up exactly for a PERFECT', 170)
}

function drawNet(ctx: Ctx) {
  stamp(
    ctx,
    'net',
    60,
    70,
    own => {
      own.fillStyle = upright(own, -28, 28, '#9fe0ff', '#2a7fd0')
      own.strokeStyle = '#e8f8ff'
      own.lineWidth = 3
      own.beginPath()
      own.moveTo(0, -29)
      own.quadraticCurveTo(12, -20, 24, -20)
      own.quadraticCurveTo(27, 16, 0, 30)
      own.quadraticCurveTo(-27, 16, -24, -20)
      own.quadraticCurveTo(-12, -20, 0, -29)
      own.fill()
      own.stroke()
      own.fillStyle = '#fff'
      centreText(own, 'bold 17px system-ui, sans-serif')
      own.fillText('net', 0, -2)
    },
    44,
    48,
  )
}
