import type { Env } from '../../../contract'
import { type Ctx, disc, fillBox, line, makeCanvas, type Picture, paste, stops } from '../../../kit/basics/draw'
import { back } from '../../../kit/basics/ease'
import { textIn } from '../../../kit/basics/text'
import type { Capsule } from '../../../kit/play/capsule'
import { fadingText, helpStrip, lifeRow } from '../../../kit/play/hud'
import {
  type Game,
  H,
  type Letter,
  MUZZLE,
  mid,
  multiplier,
  POWER_TIME,
  PU,
  S,
  type Shroom,
  segPos,
  W,
  ZONE,
} from '../rules'
import { drawCap, drawChain, drawFlea, drawGnome, drawSpider } from './figures'

type Blade = { x: number; y: number; height: number }

/** Where the garden begins, in pixels. */
const GARDEN = ZONE * S
const GARDEN_GREENS = ['#2f7d3b', '#3f9e4a', '#256b3c']
const WILD_VIOLETS = ['rgba(150,110,220,0.28)', 'rgba(120,90,200,0.22)', 'rgba(170,120,230,0.18)']

/** What only the screen knows. */
export type View = {
  env: Env
  field: Picture
  /** For each colour its blades. */
  grass: Map<string, Blade[]>
  /** The best wave when the round began, or when another device last brought news. */
  bestWave: number
  banner: string
  /** Seconds left of the banner and of the help strip. */
  bannerT: number
  hint: number
}

export function makeView(env: Env, bestWave: number): View {
  const { rand, randInt } = env
  const grass = new Map<string, Blade[]>()
  for (let i = 0; i < 160; i++) {
    const blade = { x: rand(0, W), y: rand(0, H), height: rand(3, 8) }
    const color = (blade.y > GARDEN ? GARDEN_GREENS : WILD_VIOLETS)[randInt(0, 2)]
    grass.set(color, [...(grass.get(color) ?? []), blade])
  }
  return { env, field: paintField(), grass, bestWave, banner: '', bannerT: 0, hint: 5 }
}

export function drawGame(ctx: Ctx, game: Game, view: View) {
  const { me, t } = game
  paste(ctx, view.field, 0, 0)
  drawGrass(ctx, view.grass, t)
  const hue = (47 * game.wave + 280) % 360
  for (const shroom of game.shrooms.values()) drawShroom(ctx, shroom, hue, t)
  for (const capsule of game.caps) drawCapsule(ctx, capsule, view, t)
  for (const chain of game.chains) {
    const spots = chain.map(segment => segPos(game, segment))
    drawChain(ctx, chain, spots, t)
  }
  if (game.spider) drawSpider(ctx, game.spider, t)
  if (game.flea) drawFlea(ctx, game.flea, t)
  drawBullets(ctx, game)
  const hidden = me.dead > 0 || (me.inv > 0 && Math.floor(12 * me.inv) % 2 === 0)
  if (!hidden) drawGnome(ctx, me, !!game.power, game.muzzle / MUZZLE, t)
  drawHud(ctx, game, view)
}

// Scenery

function paintField(): Picture {
  return makeCanvas(W, H, ctx => {
    ctx.fillStyle = stops(ctx.createLinearGradient(0, 0, 0, H), { 0: '#120a1f', 0.75: '#1a1030', 1: '#0f2a1a' })
    ctx.fillRect(0, 0, W, H)
    ctx.fillStyle = 'rgba(46,204,113,0.15)'
    ctx.fillRect(0, GARDEN, W, H - GARDEN)
    ctx.setLineDash([6, 6])
    line(ctx, 'rgba(123,237,159,0.45)', 1, 0, GARDEN, W, GARDEN)
  })
}

function drawGrass(ctx: Ctx, grass: Map<string, Blade[]>, t: number) {
  ctx.lineWidth = 1.5
  ctx.lineCap = 'round'
  for (const [color, blades] of grass) {
    ctx.strokeStyle = color
    ctx.beginPath()
    for (const { x, y, height } of blades) {
      ctx.moveTo(x, y)
      ctx.lineTo(x + 2 * Math.sin(1.6 * t + 0.05 * x), y - height)
    }
    ctx.stroke()
  }
}

function drawShroom(ctx: Ctx, { x, y, hp, gold, hitT, age }: Shroom, hue: number, t: number) {
  ctx.save()
  ctx.translate(mid(x) + 2 * Math.sin(80 * hitT), mid(y))
  if (age < 0.25) {
    const size = back(age / 0.25)
    ctx.scale(size, size)
  }
  if (gold) disc(ctx, 0, 0, 13, `rgba(255,211,42,${0.22 + 0.12 * Math.sin(5 * t)})`)
  drawCap(ctx, hp, gold, hue)
  ctx.restore()
}

function drawCapsule(ctx: Ctx, { x, y, type }: Capsule<Letter>, { env }: View, t: number) {
  ctx.fillStyle = PU[type].col
  ctx.globalAlpha = 0.35
  disc(ctx, x, y, 15 + 2 * Math.sin(8 * t))
  ctx.globalAlpha = 1
  fillBox(ctx, x - 10, y - 10, 20, 20, 6)
  env.text(type, x, y + 1, 13, '#111')
}

function drawBullets(ctx: Ctx, { bullets }: Game) {
  for (const { x, y } of bullets) {
    fillBox(ctx, x - 4, y - 9, 8, 20, 4, 'rgba(255,250,101,0.25)')
    ctx.fillStyle = '#fffa65'
    ctx.fillRect(x - 1.5, y - 6, 3, 12)
  }
}

// Writing

function box(ctx: Ctx, x: number, w: number) {
  fillBox(ctx, x, H - 30, w, 26, 8, 'rgba(10,8,20,0.7)')
}

function drawHud(ctx: Ctx, game: Game, view: View) {
  const { text } = view.env
  const { wave, combo, power } = game
  box(ctx, 6, 150)
  lifeRow(ctx, game.lives, 24, H - 17, 22, '#e74c3c')
  box(ctx, W - 156, 150)
  const best = view.bestWave > 0 ? `  (best ${Math.max(view.bestWave, wave)})` : ''
  textIn(view.env, 134, `WAVE ${wave}${best}`, W - 14, H - 17, 13, '#dcdde1', 'right')
  if (power) {
    text(PU[power].label, W / 2, H - 31, 12, '#fff')
    fillBox(ctx, W / 2 - 60, H - 22, 120, 8, 4, 'rgba(0,0,0,0.5)')
    fillBox(ctx, W / 2 - 60, H - 22, (120 * game.powerT) / POWER_TIME, 8, 4, PU[power].col)
  }
  const segments = game.chains.reduce((sum, chain) => sum + chain.length, 0)
  if (segments) text(`SEGMENTS ${segments}  ·  ${Math.floor(game.waveT)}s`, W / 2, 18, 12, 'rgba(220,221,225,0.55)')
  if (combo >= 3) text(`COMBO x${multiplier(combo)}`, W / 2, 46, 18 + Math.min(6, combo), '#ffd32a')
  fadingText(view.env, 2 * view.bannerT, view.banner, W / 2, H / 2 - 60, 44, '#e056fd')
  const hint = 'Move in the green garden · Space / hold to fire · golden mushrooms drop R/T/S/N power-ups'
  helpStrip(view.env, view.hint, hint, GARDEN - 18, 14)
}
