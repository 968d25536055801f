import type { Env } from '../../../contract'
import { at, type Ctx, disc, fillBox, ring } from '../../../kit/basics/draw'
import { TAU } from '../../../kit/basics/number'
import { hash } from '../../../kit/basics/random'
import { glow } from '../../../kit/paint/light'
import { stamp } from '../../../kit/paint/stamp'
import type { Game } from '../rules'
import { type Car, type Coin, H, type PowerKind, type PowerUp, type Slick } from '../traffic'
import { drawBeams, drawCar, drawRacer } from './cars'
import { drawHud } from './hud'
import { drawLamps, drawLand, drawNight } from './road'
import { PUFF, stageOf, type View } from './view'

/** A car's lights come on when the night is deeper than this. */
const DUSK = 0.4
/** How far before its lane change a car begins to indicate. */
const NOTICE = 120
const INK = '#10131c'

/** The shield has no letter: it is drawn, for few fonts have that sign. */
export const POWERS: Record<PowerKind, { sign?: string; col: string }> = {
  shield: { col: '#48dbfb' },
  nitro: { sign: 'N', col: '#ff9f43' },
  magnet: { sign: 'U', col: '#e056fd' },
}

export function drawGame(ctx: Ctx, game: Game, view: View, env: Env) {
  const stage = stageOf(game.stage)
  const dark = stage.night > DUSK
  drawLand(ctx, stage, game.dist, view.scenery)
  drawLamps(ctx, game.dist, dark)
  for (const slick of game.slicks) drawSlick(ctx, slick)
  for (const coin of game.coinList) drawCoin(ctx, coin)
  for (const power of game.powerUps) drawPowerUp(env, power)
  for (const car of game.cars) drawTraffic(ctx, car, game.t, dark)
  drawExhaust(ctx, view)
  if (game.crashT === undefined) drawPlayer(ctx, game, dark)
  drawNight(ctx, stage.night, game.me.x)
  if (game.crashT === undefined && (game.boosting || game.nitro > 0)) drawStreaks(ctx, game)
  drawHud(env, game, view)
}

// On the road

function drawSlick(ctx: Ctx, { x, y, r }: Slick) {
  ctx.fillStyle = 'rgba(8,8,16,0.82)'
  ctx.beginPath()
  ctx.ellipse(x, y, r, 0.72 * r, 0, 0, TAU)
  ctx.ellipse(x + 0.7 * r, y + 0.5 * r, 0.3 * r, 0.2 * r, 0, 0, TAU)
  ctx.fill()
  ctx.lineWidth = 3
  for (const [color, k] of [
    ['rgba(170,110,255,0.4)', 0.66],
    ['rgba(90,220,255,0.4)', 0.5],
    ['rgba(255,220,120,0.3)', 0.34],
  ] as const) {
    ctx.strokeStyle = color
    ctx.beginPath()
    ctx.ellipse(x - 0.1 * r, y - 0.08 * r, k * r, 0.6 * k * r, -0.3, 2.6, 5.6)
    ctx.stroke()
  }
}

function drawCoin(ctx: Ctx, { x, y, spin }: Coin) {
  if (y < -20) return
  const width = Math.max(0.15, Math.abs(Math.cos(spin)))
  ctx.save()
  ctx.translate(x, y)
  ctx.scale(width, 1)
  stamp(ctx, 'coin', 36, 36, own => {
    disc(own, 1, 4, 12, 'rgba(0,0,0,0.25)')
    disc(own, 0, 0, 12, '#b97a00')
    disc(own, 0, -1, 11, '#ffd32a')
    ring(own, { x: 0, y: -1 }, 7.5, '#d99a00', 2)
    fillBox(own, -1.6, -5.5, 3.2, 9, 1.5, '#fff6bf')
  })
  ctx.restore()
}

function drawPowerUp({ ctx, text }: Env, { x, y, kind, t }: PowerUp) {
  const { sign, col } = POWERS[kind]
  glow(ctx, x, y, 34 + 5 * Math.sin(6 * t), col)
  fillBox(ctx, x - 15, y - 15, 30, 30, 8, col)
  fillBox(ctx, x - 12, y - 12, 24, 9, 4, 'rgba(255,255,255,0.35)')
  if (sign) text(sign, x, y + 1, 19, INK)
  else stamp(ctx, 'shield', 20, 22, paintShield, x, y)
}

function paintShield(ctx: Ctx) {
  ctx.fillStyle = INK
  ctx.beginPath()
  ctx.moveTo(-8, -8)
  ctx.quadraticCurveTo(0, -8, 0, -10)
  ctx.quadraticCurveTo(0, -8, 8, -8)
  ctx.quadraticCurveTo(9, 5, 0, 10)
  ctx.quadraticCurveTo(-9, 5, -8, -8)
  ctx.fill()
  ctx.fillStyle = '#bff2ff'
  ctx.fillRect(-1.3, -6, 2.6, 12)
  ctx.fillRect(-5, -2.3, 10, 2.6)
}

/** A waiting lane change is announced on the right, whichever way it goes; a running one on its own side. */
function indicating({ shift, shiftDir, y }: Car): -1 | 0 | 1 {
  if (shiftDir) return shiftDir
  return shift !== undefined && y > H * shift - NOTICE ? 1 : 0
}

function drawTraffic(ctx: Ctx, car: Car, t: number, dark: boolean) {
  const { x, y, w, h, col, truck, shiftDir } = car
  if (y < -h - 70) return
  ctx.save()
  ctx.translate(x, y)
  ctx.rotate(0.1 * shiftDir)
  if (dark) drawBeams(ctx, w, -h / 2)
  drawCar(ctx, col, truck)
  const side = indicating(car)
  if (side && (3 * t) % 1 < 0.5) {
    for (const end of [-1, 1]) {
      glow(ctx, side * (w / 2 - 3), end * (h / 2 - 7), 13, '#ffb020')
      disc(ctx, side * (w / 2 - 3), end * (h / 2 - 7), 3.5, '#ffd27a')
    }
  }
  ctx.restore()
}

// The player

function drawExhaust(ctx: Ctx, { exhaust }: View) {
  for (const { x, y, life, hot } of exhaust) {
    const age = 1 - life / PUFF
    ctx.fillStyle = hot
      ? `rgba(255,${200 - 130 * age},60,${0.7 - 0.7 * age})`
      : `rgba(200,205,215,${0.35 - 0.35 * age})`
    disc(ctx, x, y, 3 + 6 * age)
  }
}

function drawPlayer(ctx: Ctx, game: Game, dark: boolean) {
  const { me, nitro, magnet, boosting, t } = game
  if (me.inv > 0 && Math.floor(12 * me.inv) % 2 === 0) return
  ctx.save()
  ctx.translate(me.x, me.y)
  if (nitro > 0) glow(ctx, 0, 4, 74, '#3b9dff')
  ctx.rotate(me.tilt + (me.slip > 0 ? 0.25 * Math.sin(30 * t) : 0))
  if (dark) drawBeams(ctx, 44, -37)
  if (boosting || nitro > 0) drawFlames(ctx, nitro > 0, t)
  drawRacer(ctx)
  ctx.restore()
  if (me.shield) {
    ring(ctx, me, 48 + 2 * Math.sin(5 * t), `rgba(72,219,251,${0.6 + 0.3 * Math.sin(5 * t)})`, 3)
  }
  if (magnet > 0) {
    at(ctx, me, () => {
      ctx.rotate(2 * t)
      ctx.setLineDash([12, 10])
      ring(ctx, { x: 0, y: 0 }, 57, 'rgba(224,86,253,0.8)', 3)
    })
  }
}

function drawFlames(ctx: Ctx, nitro: boolean, t: number) {
  const length = (nitro ? 44 : 24) + 12 * hash(Math.floor(40 * t))
  for (const side of [-1, 1]) {
    for (const [width, reach, color] of [
      [7, 1, nitro ? '#2f7bff' : '#ff6b1a'],
      [4, 0.6, nitro ? '#c8ecff' : '#ffe27a'],
    ] as const) {
      ctx.fillStyle = color
      ctx.beginPath()
      ctx.moveTo(10 * side - width, 35)
      ctx.quadraticCurveTo(10 * side, 35 + 2 * reach * length, 10 * side + width, 35)
      ctx.fill()
    }
  }
}

/** Lines of wind, new ones every twentieth of a second. */
function drawStreaks(ctx: Ctx, { t, nitro }: Game) {
  ctx.strokeStyle = nitro > 0 ? 'rgba(160,215,255,0.4)' : 'rgba(255,255,255,0.24)'
  ctx.lineWidth = 2
  ctx.beginPath()
  for (let i = 0; i < 14; i++) {
    const n = 31 * Math.floor(20 * t) + i
    const x = 800 * hash(n)
    const y = H * hash(n + 0.5)
    ctx.moveTo(x, y)
    ctx.lineTo(x, y + 50 + 70 * hash(n + 0.7))
  }
  ctx.stroke()
}
