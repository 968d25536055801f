import type { Env } from '../../../contract'
import { type Ctx, fillBox } from '../../../kit/basics/draw'
import { clamp } from '../../../kit/basics/number'
import { textIn } from '../../../kit/basics/text'
import { helpStrip } from '../../../kit/play/hud'
import { COMBO, type Game, km, kmh, MAGNET, NITRO, STAGE } from '../rules'
import { POP, type View } from './view'

const DIAL = { x: 702, y: 82, r: 54 }
/** The speed at which the dial is full. */
const FULL = 1100
const HINT = 'Steer ← →  ·  ↑ boost for bonus points  ·  pass cars closely for combos'

export function drawHud(env: Env, game: Game, view: View) {
  const { ctx, W, H } = env
  const panel = (x: number, y: number, w: number, h: number) => {
    fillBox(ctx, x, y, w, h, 12, 'rgba(8,11,20,0.66)')
  }
  const bar = (x: number, y: number, w: number, h: number, share: number, color: string) => {
    fillBox(ctx, x, y, w, h, h / 2, 'rgba(255,255,255,0.16)')
    fillBox(ctx, x, y, w * clamp(share, 0, 1), h, h / 2, color)
  }

  if (view.bannerT > 0) {
    ctx.globalAlpha = Math.min(1, view.bannerT)
    ctx.fillStyle = 'rgba(8,11,20,0.35)'
    ctx.fillRect(0, 150, W, 56)
    env.text(view.banner, W / 2, 179, 30, '#ffe48a')
    ctx.globalAlpha = 1
  }

  panel(W - 186, 10, 176, 116)
  drawDial(ctx, game.speed / FULL)
  textIn(env, 86, `${kmh(game)} km/h`, DIAL.x, DIAL.y - 8, 20)
  textIn(env, 164, `🪙 ${game.coins}   ${km(game).toFixed(1)} km`, DIAL.x, 108, 15, '#ffe48a')

  panel(10, 10, 166, view.best.value ? 68 : 48)
  env.text(`STAGE ${game.stage + 1}`, 22, 27, 17, '#fff', 'left')
  bar(22, 41, 142, 7, (game.dist % STAGE) / STAGE, '#7bed9f')
  if (view.best.value) env.text(`best ${view.best.value} km`, 22, 63, 13, '#b9c4d6', 'left')

  const running = [
    ['NITRO', game.nitro / NITRO, '#ff9f43'],
    ['MAGNET', game.magnet / MAGNET, '#e056fd'],
    ['SHIELD', Number(game.me.shield), '#48dbfb'],
  ] as const
  running
    .filter(([, share]) => share > 0)
    .forEach(([name, share, color], i) => {
      const y = 90 + 28 * i
      panel(10, y, 166, 24)
      env.text(name, 20, y + 13, 12, color, 'left')
      bar(80, y + 8, 86, 8, share, color)
    })

  if (game.combo > 1) {
    const size = 1 + (0.35 * view.comboPop) / POP
    ctx.save()
    ctx.translate(93, 226)
    ctx.scale(size, size)
    panel(-78, -24, 156, 52)
    env.text(`COMBO ×${game.combo}`, 0, -5, 22, game.combo >= 10 ? '#ffa502' : '#fff')
    bar(-60, 13, 120, 6, game.comboT / COMBO, '#ffa502')
    ctx.restore()
  }

  helpStrip(env, 4 - game.t, HINT, H - 24, 16)
}

function drawDial(ctx: Ctx, share: number) {
  ctx.lineCap = 'round'
  ctx.lineWidth = 10
  for (const [part, color] of [
    [1, 'rgba(255,255,255,0.14)'],
    [Math.min(1, share), share > 0.75 ? '#ff4757' : share > 0.5 ? '#ffa502' : '#2ed573'],
  ] as const) {
    ctx.strokeStyle = color
    ctx.beginPath()
    ctx.arc(DIAL.x, DIAL.y, DIAL.r, Math.PI, Math.PI * (1 + part))
    ctx.stroke()
  }
  ctx.lineCap = 'butt'
}
