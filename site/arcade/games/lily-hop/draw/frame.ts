import type { Env } from '../../../contract'
import { at, type Ctx, disc, fillBox, oval, paste, ring } from '../../../kit/basics/draw'
import { lerp } from '../../../kit/basics/ease'
import { apart, type Point, type Rect } from '../../../kit/basics/geometry'
import { TAU, wrap } from '../../../kit/basics/number'
import { hash } from '../../../kit/basics/random'
import { textIn } from '../../../kit/basics/text'
import { drawFly, drawFrog, drawLog } from '../../../kit/paint/river'
import { gauge } from '../../../kit/play/hud'
import { type Lane, type Log, MAXL, type Pad, W, wobble } from '../river'
import { DYING, type Game, target } from '../rules'
import { drawFlower, drawLeaf, field } from './figures'

const GOLD = '#ffd84f'
const H = 600
const BANNER = 1.8
/** Seconds of a death in which the frog can still be seen. */
const GOING = 0.3

/** The buttons of the rivers are round pads; all of their square answers. */
export const CARDS = Array.from(
  { length: MAXL },
  (_, i): Rect => ({ x: 140 + 110 * (i % 5), y: 210 + 110 * Math.floor(i / 5), w: 80, h: 80 }),
)

/** What only the screen knows; `hintT` and `banner` are seconds left. */
export type View = {
  env: Env
  t: number
  hintT: number
  banner: number
  /** From 1 to 0 after a landing. */
  squash: number
  ripples: (Point & { r: number; life: number })[]
}

export const makeView = (env: Env): View => ({ env, t: 0, hintT: 7, banner: 0, squash: 0, ripples: [] })

export function advance(view: View, dt: number, playing: boolean) {
  view.t += dt
  for (const ripple of view.ripples) {
    ripple.r += 40 * dt
    ripple.life -= dt
  }
  view.ripples = view.ripples.filter(({ life }) => life > 0)
  view.squash = Math.max(0, view.squash - 6 * dt)
  if (!playing) return
  view.hintT -= dt
  view.banner -= dt
}

export const showBanner = (view: View) => {
  view.banner = BANNER
}

// The choice of a river

export function drawSelect(ctx: Ctx, { env, t }: View, selected: number, open: number) {
  const { text } = env
  paste(ctx, field(), 0, 0)
  ctx.fillStyle = 'rgba(4,22,34,0.66)'
  ctx.fillRect(0, 0, W, H)
  text('LILY HOP', W / 2, 120, 52, '#9dff9a')
  text('Choose a river', W / 2, 172, 22, '#dff6ff')
  CARDS.forEach(({ x, y }, i) => {
    const lit = i === selected
    at(ctx, { x: x + 40, y: y + 40 }, () => {
      if (lit) {
        ring(ctx, { x: 0, y: 0 }, 44, '#fff', 3.5)
      }
      ctx.save()
      ctx.rotate(i + 0.1 * Math.sin(t + i))
      drawLeaf(ctx, i >= open ? 'locked' : lit ? 'bright' : 'steady', 40)
      ctx.restore()
      if (i < open) text(i + 1, 0, 2, 32, lit ? '#0d3b1c' : '#fff')
      else text('🔒', 0, 1, 26)
    })
  })
  text('Click a pad, or ←/→ and Space', W / 2, 462, 20, '#dff6ff')
}

// The river

export function drawGame(ctx: Ctx, game: Game, view: View) {
  paste(ctx, field(), 0, 0)
  drawWavelets(ctx, game)
  for (const lane of game.lanes) {
    for (const thing of lane.things) {
      if (thing.x < -110 || thing.x > W + 110) continue
      if (thing.log) drawTrunk(ctx, thing, lane, view.t)
      else drawPad(ctx, thing, lane, game.t)
    }
  }
  drawHint(ctx, view)
  drawRipples(ctx, view)
  if (game.dying <= 0 && !game.frog.air) drawAim(ctx, game)
  if (game.dying <= 0 || game.dying > DYING - GOING) drawHero(ctx, game, view)
  drawHud(ctx, game, view)
}

/** Six in each lane, slower than what drifts there. */
function drawWavelets(ctx: Ctx, { lanes, t }: Game) {
  ctx.strokeStyle = 'rgba(200,240,255,0.3)'
  ctx.lineWidth = 1.8
  ctx.beginPath()
  lanes.forEach(({ dir, speed, y }, lane) => {
    for (let i = 0; i < 6; i++) {
      const x = wrap((W + 60) * ((i + hash(lane + 9 * i)) / 6) + 0.6 * dir * speed * t, W + 60) - 40
      const top = y - 20 + 40 * hash(lane + 20 * i)
      ctx.moveTo(x, top)
      ctx.quadraticCurveTo(x + 7, top - 4, x + 14, top)
      ctx.quadraticCurveTo(x + 21, top + 4, x + 28, top)
    }
  })
  ctx.stroke()
}

function drawTrunk(ctx: Ctx, { x, len }: Log, { y, speed }: Lane, t: number) {
  // A few lengths are painted, and stretched a little.
  const length = 10 * Math.round(len / 10)
  at(ctx, { x, y: y + 1.2 * Math.sin(2 * t + speed) }, () => {
    ctx.scale(len / length, 36 / 29)
    drawLog(ctx, length)
  })
}

function drawPad(ctx: Ctx, pad: Pad, { y, dir }: Lane, t: number) {
  const { x, r, sinks, ph, sub, fly } = pad
  const shake = wobble(pad, t) ? 2 * Math.sin(55 * t) : 0
  at(ctx, { x: x + shake, y }, () => {
    if (sub >= 0.98) return ring(ctx, { x: 0, y: 0 }, 0.7 * r, 'rgba(200,240,255,0.3)', 2)
    ctx.rotate(6 * ph + 0.3 * dir * t)
    ctx.globalAlpha = 1 - 0.85 * sub
    drawLeaf(ctx, sinks ? 'sinking' : 'steady', r * (1 - 0.4 * sub))
    if (sinks && !sub) drawFlower(ctx, -0.5 * r, 0.3 * r)
  })
  if (fly && sub < 0.5) drawFly(ctx, x + 5 * Math.sin(3 * t + 9 * ph), y - 6 + 4 * Math.sin(5 * t + 9 * ph), t)
}

function drawRipples(ctx: Ctx, { ripples }: View) {
  ctx.strokeStyle = '#dff7ff'
  ctx.lineWidth = 2
  for (const { x, y, r, life } of ripples) {
    ctx.globalAlpha = Math.min(0.8, life)
    for (const k of [1, 0.6]) {
      ctx.beginPath()
      ctx.ellipse(x, y, k * r, 0.85 * k * r, 0, 0, TAU)
      ctx.stroke()
    }
  }
  ctx.globalAlpha = 1
}

// The frog

const DOTS = 8

/** A few pale dots show the way; while the hop is charged they lead to its end. */
function drawAim(ctx: Ctx, { frog, charging }: Game) {
  const end = target(frog)
  const ahead = { x: frog.x + 80 * Math.cos(frog.ang), y: frog.y + 80 * Math.sin(frog.ang) }
  const to = charging ? end : ahead
  const from = 22 / (apart(to, frog) || 1)
  ctx.fillStyle = charging ? GOLD : 'rgba(255,255,255,0.55)'
  for (let i = 0; i < (charging ? DOTS : 3); i++) {
    const way = lerp(from, 1, i / (DOTS - 1))
    disc(ctx, lerp(frog.x, to.x, way), lerp(frog.y, to.y, way), charging ? 3 : 2.5)
  }
  if (!charging) return
  ring(ctx, end, 10, GOLD, 3)
}

const SIZE = 1.3

function drawHero(ctx: Ctx, { frog, dying }: Game, { squash, t }: View) {
  const { air, airT, charge, ang } = frog
  const up = air > 0 ? Math.sin(Math.PI * (air / airT)) : 0
  at(ctx, frog, () => {
    // What the water swallows grows small.
    const going = dying > 0 ? Math.max(0, 1 - (DYING - dying) / GOING) : 1
    ctx.globalAlpha = going
    oval(ctx, 2, 5 + 26 * up, 17 - 4 * up, 14 - 4 * up, 'rgba(2,20,30,0.32)')
    ctx.rotate(ang + Math.PI / 2)
    const size = SIZE * (1 + 0.4 * up) * (0.5 + 0.5 * going)
    const flat = 0.12 * charge + 0.14 * squash
    const tremble = charge === 1 ? 0.7 * Math.sin(70 * t) : 0
    ctx.translate(tremble, 0)
    ctx.scale(size * (1 + 0.6 * flat), size * (1 - flat))
    drawFrog(ctx, up > 0.1)
  })
}

function drawHud(ctx: Ctx, game: Game, { env, banner }: View) {
  const { text } = env
  const { level, lives, charging, frog, dying, why } = game
  fillBox(ctx, 10, 10, 306, 36, 12, 'rgba(4,26,20,0.72)')
  text('LILY HOP', 24, 29, 18, '#9dff9a', 'left')
  text(`Level ${level}`, 126, 29, 18, '#fff', 'left')
  text('🐸'.repeat(lives), 214, 29, 20, '#fff', 'left')
  if (charging) gauge(ctx, { x: W - 190, y: 18, w: 176, h: 20 }, frog.charge, GOLD)

  // Above the middle, where the last crossing and a death are told.
  if (banner > 0) {
    ctx.globalAlpha = Math.min(1, 2 * banner)
    band(ctx, 116, 116)
    text(`RIVER ${level}`, W / 2, 158, 46)
    text('Reach the far bank', W / 2, 202, 22, '#c8f5ff')
    ctx.globalAlpha = 1
  }
  if (dying > 0) {
    ctx.globalAlpha = Math.min(1, 8 * (DYING - dying))
    band(ctx, 262, 72)
    text(why, W / 2, 299, 38, '#ffd9d0')
    ctx.globalAlpha = 1
  }
}

/** In two halves on the near bank: the frog waits between them. */
const HINT = ['Hold to charge, aim at the pointer (or ←/→),', 'release to hop. Pink-flowered pads sink!']

function drawHint(ctx: Ctx, { env, hintT }: View) {
  if (hintT <= 0) return
  ctx.globalAlpha = Math.min(1, hintT)
  fillBox(ctx, 8, 562, W - 16, 32, 12, 'rgba(4,26,20,0.72)')
  textIn(env, 350, HINT[0], W / 2 - 28, 579, 14, '#fff', 'right')
  textIn(env, 350, HINT[1], W / 2 + 28, 579, 14, '#fff', 'left')
  ctx.globalAlpha = 1
}

function band(ctx: Ctx, y: number, h: number) {
  ctx.fillStyle = 'rgba(3,24,38,0.62)'
  ctx.fillRect(0, y, W, h)
}
