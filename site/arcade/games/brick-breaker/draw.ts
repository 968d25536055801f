import type { Env } from '../../contract'
import {
  boxPath,
  type Ctx,
  centreText,
  disc,
  fillBox,
  kept,
  makeCanvas,
  type Picture,
  paste,
  setShadow,
  stops,
  upright,
  wash,
} from '../../kit/basics/draw'
import { ease } from '../../kit/basics/ease'
import type { Rect } from '../../kit/basics/geometry'
import { drawTrail, glow } from '../../kit/paint/light'
import { makeStars, type Star, sink } from '../../kit/paint/stars'
import { drawCapsule } from '../../kit/play/capsule'
import { fadingText } from '../../kit/play/hud'
import { LEVELS } from './levels'
import { BALL_R, BH, type Brick, BW, type Game, GUARD_Y, H, HIT_TIME, multiplier, PH, PU, PY, TOP, W } from './rules'

/** Top and bottom of a brick by its hit points. */
export const HP_COL: Record<number, [string, string]> = {
  1: ['#3ee8ff', '#1288a8'],
  2: ['#ff5bd1', '#a01a83'],
  3: ['#ffa03d', '#b0560c'],
}
const STEEL: [string, string] = ['#d8dde8', '#6c7386']
const POWER: [string, string] = ['#ffe27a', '#c48a00']
const AMBER = '#ffd38a'
const GOLD = '#ffd34d'
const CYAN = '#3ee8ff'
const GREEN = '#5dff8a'

/** Room around a brick's picture for its glow. */
const PAD = 7
/** Where the row of running power-ups begins, how far they are apart, and where the last life stands. */
const POWER_X = W / 2 - 60
const POWER_GAP = 80
const LIFE_X = W - 40

/** Where each wall stands on the screen that offers them. */
export const CARDS: Rect[] = LEVELS.map((_, i) => ({
  x: 70 + 170 * (i % 4),
  y: 190 + 150 * Math.floor(i / 4),
  w: 150,
  h: 120,
}))

/** What only the screen knows; times in seconds. */
export type View = {
  env: Env
  banner: number
  hintT: number
  /** The paddle's squash after a contact, from 1 to 0. */
  squash: number
  stars: Star[]
  ground: Picture
  advance(game: Game, dt: number): void
}

export function makeView(env: Env): View {
  const speeds = Array.from({ length: 70 }, () => env.rand(2, 10))
  const view: View = {
    env,
    banner: 0,
    hintT: 6,
    squash: 0,
    stars: makeStars(env, speeds, 1),
    ground: paintGround(),
    advance({ state, balls }, dt) {
      sink(view.stars, dt, env)
      view.banner = Math.max(0, view.banner - dt)
      if (state === 'select') return
      if (!balls.some(ball => ball.stuck)) view.hintT -= dt
      if (state === 'play') view.squash = Math.max(0, view.squash - 5 * dt)
    },
  }
  return view
}

export function drawGame(ctx: Ctx, game: Game, view: View, selIdx: number, open: () => number) {
  paste(ctx, view.ground, 0, 0)
  drawStars(ctx, view.stars)
  // Behind the choice of a wall another one would only blur the texts.
  if (game.state !== 'select') for (const brick of game.bricks) drawBrick(ctx, brick, view)
  for (const capsule of game.caps) drawCapsule(view.env, capsule, PU, { w: 36, r: 9, size: 13 })
  drawRails(ctx, game)
  drawPaddle(ctx, game, view.squash)
  drawBalls(ctx, game)
  drawBand(ctx, game, view)
  if (game.state === 'select') drawSelect(ctx, view, selIdx, open())
  if (game.state === 'play') drawHints(game, view)
  if (game.state === 'clear') drawCleared(ctx, game, view)
}

// Field

function paintGround(): Picture {
  return makeCanvas(W, H, ctx => {
    wash(ctx, '#0b0820', '#1a0d2e')
    ctx.fillStyle = 'rgba(120,90,255,0.07)'
    for (let x = 0; x < W; x += 40) ctx.fillRect(x, TOP, 1, H - TOP)
    for (let y = TOP; y < H; y += 40) ctx.fillRect(0, y, W, 1)
  })
}

/** The nearer a star the faster it falls, and the larger it is. */
function drawStars(ctx: Ctx, stars: Star[]) {
  for (const { x, y, depth } of stars) {
    const size = 0.3 + (1.5 * (depth - 2)) / 8
    ctx.fillStyle = `rgba(200,210,255,${size / 2})`
    ctx.fillRect(x, y, size, size)
  }
}

function drawBrick(ctx: Ctx, brick: Brick, view: View) {
  const { x, y, hit } = brick
  // A new wall drops in row by row while its banner shows.
  const shown = ease((2 - view.banner - (y - TOP) / 600) / 0.35)
  if (shown <= 0) return
  const left = x + Math.sin(90 * hit) * hit * 14
  const top = y - 40 * (1 - shown)
  ctx.globalAlpha = shown
  paste(ctx, brickPicture(brick), left - PAD, top - PAD)
  if (hit > 0) {
    ctx.globalAlpha = 4 * Math.min(HIT_TIME, hit)
    fillBox(ctx, left, top, BW, BH, 5, '#fff')
  }
  ctx.globalAlpha = 1
}

const brickPicture = (brick: Brick) =>
  kept(`brick ${brick.hp}/${brick.max}${brick.pu}`, () =>
    makeCanvas(BW + 2 * PAD, BH + 2 * PAD, ctx => paintBrick(ctx, brick)),
  )

function paintBrick(ctx: Ctx, { hp, max, steel, pu }: Brick) {
  const colors = steel ? STEEL : pu ? POWER : HP_COL[hp]
  ctx.translate(PAD, PAD)
  ctx.fillStyle = upright(ctx, 0, BH, ...colors)
  setShadow(ctx, `${colors[0]}88`, steel ? 2 : PAD)
  fillBox(ctx, 0, 0, BW, BH, 5)
  ctx.shadowBlur = 0
  fillBox(ctx, 3, 2, BW - 6, 4, 2, 'rgba(255,255,255,0.35)')
  fillBox(ctx, 3, BH - 4, BW - 6, 3, 1.5, 'rgba(0,0,0,0.18)')
  if (steel) {
    for (const x of [8, BW - 8]) {
      disc(ctx, x, BH / 2, 2.5, '#3d4354')
      ctx.fillStyle = 'rgba(255,255,255,0.5)'
      ctx.fillRect(x - 1, BH / 2 + 1, 2, 1)
    }
  }
  if (pu) {
    ctx.fillStyle = '#7a4d00'
    centreText(ctx, 'bold 15px system-ui, sans-serif')
    ctx.fillText('★', BW / 2, BH / 2 + 1)
  }
  if (!steel) for (let blow = 0; blow < max - hp; blow++) drawCrack(ctx, blow ? 40 : 20)
}

function drawCrack(ctx: Ctx, x: number) {
  ctx.strokeStyle = 'rgba(20,5,30,0.7)'
  ctx.lineWidth = 1.5
  ctx.lineJoin = 'round'
  ctx.beginPath()
  ctx.moveTo(x, 0)
  ctx.lineTo(x + 5, 7)
  ctx.lineTo(x - 1, 12)
  ctx.lineTo(x + 4, BH)
  ctx.moveTo(x + 5, 7)
  ctx.lineTo(x + 12, 10)
  ctx.stroke()
}

function drawRails(ctx: Ctx, { guard, time }: Game) {
  const pulse = 0.7 + 0.3 * Math.sin(6 * time)
  for (let i = 0; i < guard; i++) {
    const y = GUARD_Y + 4 * i
    ctx.fillStyle = `rgba(255,224,102,${0.2 * pulse})`
    ctx.fillRect(0, y - 2, W, 6)
    ctx.fillStyle = `rgba(255,224,102,${pulse})`
    ctx.fillRect(0, y, W, 2)
  }
}

// Paddle and balls

function drawPaddle(ctx: Ctx, { paddle, wideT }: Game, squash: number) {
  const w = paddle.w * (1 + 0.08 * squash ** 2)
  const h = PH * (1 - 0.3 * squash ** 2)
  const wide = wideT > 0
  ctx.save()
  ctx.translate(paddle.x - w / 2, PY + PH / 2 - h / 2)
  setShadow(ctx, wide ? GREEN : CYAN, wide ? 18 : 9)
  fillBox(ctx, 0, 0, w, h, 7, upright(ctx, 0, h, '#e8fbff', wide ? '#2fbf5a' : '#1aa3c8'))
  ctx.shadowBlur = 0
  ctx.clip()
  ctx.fillStyle = '#ff5bd1'
  ctx.fillRect(0, 0, 10, h)
  ctx.fillRect(w - 10, 0, 10, h)
  ctx.fillStyle = 'rgba(255,255,255,0.5)'
  ctx.fillRect(5, 2, w - 10, 2)
  ctx.restore()
}

function drawBalls(ctx: Ctx, { balls, fireT, slowT }: Game) {
  const light = fireT > 0 ? '#ff7a1a' : slowT > 0 ? '#5aa8ff' : '#ffe0a0'
  const rim = fireT > 0 ? '#ff7a1a' : slowT > 0 ? '#a8d0ff' : '#ffe9c4'
  for (const { x, y, trail } of balls) {
    drawTrail(ctx, trail, 2 * BALL_R, light)
    glow(ctx, x, y, fireT > 0 ? 26 : 18, light)
    ctx.fillStyle = stops(ctx.createRadialGradient(x - 2, y - 2, 1, x, y, BALL_R), { 0: '#fff', 0.4: '#fff', 1: rim })
    disc(ctx, x, y, BALL_R)
  }
}

// Texts

function drawBand(ctx: Ctx, game: Game, { env }: View) {
  const { level, lives, combo, state } = game
  ctx.fillStyle = '#0a0718'
  ctx.fillRect(0, 0, W, TOP)
  ctx.fillStyle = 'rgba(120,90,255,0.35)'
  ctx.fillRect(0, TOP - 1, W, 1)
  env.text(`LEVEL ${level + 1} · ${LEVELS[level].name.toUpperCase()}`, 16, TOP / 2, 16, AMBER, 'left')

  const running = [
    game.wideT > 0 && ([`WIDE ${Math.ceil(game.wideT)}`, PU.W.col] as const),
    game.slowT > 0 && ([`SLOW ${Math.ceil(game.slowT)}`, PU.S.col] as const),
    game.fireT > 0 && ([`FIRE ${Math.ceil(game.fireT)}`, PU.F.col] as const),
    game.guard > 0 && ([`GUARD ×${game.guard}`, PU.G.col] as const),
  ].filter(entry => entry !== false)
  running.forEach(([label, color], i) => {
    env.text(label, POWER_X + POWER_GAP * i, TOP / 2, 13, color, 'left')
  })

  // Many lives close up before they cover the power-ups; a combo without room hangs below the band.
  const end = POWER_X + POWER_GAP * running.length
  const pills = Math.min(8, lives)
  const gap = Math.min(34, (LIFE_X - end) / Math.max(1, pills - 1))
  ctx.strokeStyle = '#0a0718'
  ctx.lineWidth = 2
  ctx.fillStyle = CYAN
  for (let i = 0; i < pills; i++) {
    boxPath(ctx, LIFE_X - gap * i, TOP / 2 - 4, 26, 8, 4)
    ctx.stroke()
    ctx.fill()
  }
  if (combo < 2 || state !== 'play') return
  const right = LIFE_X - gap * (pills - 1) - 12
  const label = `COMBO x${multiplier(combo)}${combo > 5 ? ` (${combo})` : ''}`
  if (right - 130 < end) env.text(label, W - 14, TOP + 16, 16, GOLD, 'right')
  else env.text(label, right, TOP / 2, 16, GOLD, 'right')
}

function drawHints({ level, balls }: Game, { env, banner, hintT }: View) {
  if (balls.some(ball => ball.stuck)) {
    env.text('Click, tap or press Space to launch', W / 2, PY - 60, 18, 'rgba(255,255,255,0.8)')
  }
  if (level === 0 && hintT > 0) {
    const help = 'Steer with mouse / drag / ←→ · catch capsules (G = guard rail saves one ball)'
    env.text(help, W / 2, PY - 34, 13, 'rgba(255,255,255,0.6)')
  }
  fadingText(env, banner, `Level ${level + 1}`, W / 2, H / 2 + 40, 44, AMBER)
  fadingText(env, banner, LEVELS[level].name, W / 2, H / 2 + 84, 22, '#fff')
}

function drawCleared(ctx: Ctx, { stateT, bestCombo }: Game, { env }: View) {
  const grown = ease(3 * stateT)
  ctx.save()
  ctx.globalAlpha = grown
  ctx.translate(W / 2, H / 2 - 20)
  ctx.scale(0.6 + 0.4 * grown, 0.6 + 0.4 * grown)
  env.text('WALL CLEARED!', 0, 0, 46, GREEN)
  ctx.restore()
  if (bestCombo > 2) env.text(`Best combo this wall: ${bestCombo}`, W / 2, H / 2 + 110, 16, GOLD)
}

// The screen that offers the walls

function drawSelect(ctx: Ctx, { env }: View, selIdx: number, open: number) {
  ctx.fillStyle = 'rgba(5,3,20,0.82)'
  ctx.fillRect(0, TOP, W, H - TOP)
  env.text('CHOOSE A WALL', W / 2, 120, 36, AMBER)
  env.text('Click / tap a level, or ←→ and Space', W / 2, 155, 15, '#bcb4e0')
  CARDS.forEach((card, i) => {
    const { x, y, w, h } = card
    const locked = i >= open
    const chosen = i === selIdx
    ctx.fillStyle = locked ? '#141022' : chosen ? '#3a2a6e' : '#221a44'
    ctx.strokeStyle = chosen ? AMBER : `rgba(255,255,255,${locked ? 0.08 : 0.2})`
    ctx.lineWidth = chosen ? 3 : 1.5
    fillBox(ctx, x, y, w, h, 14)
    ctx.stroke()
    drawPreview(ctx, LEVELS[i].rows, x + w / 2, y + 14, locked)
    const name = locked ? `${i + 1}. 🔒` : `${i + 1}. ${LEVELS[i].name}`
    env.text(name, x + w / 2, y + h - 18, 14, locked ? '#665f80' : '#fff')
  })
}

function drawPreview(ctx: Ctx, rows: string[], middle: number, top: number, locked: boolean) {
  const colors: Record<string, string> = { S: '#9aa1b3', P: GOLD }
  rows.forEach((row, r) => {
    ;[...row].forEach((sign, c) => {
      if (sign === '.') return
      ctx.fillStyle = locked ? '#2a2540' : (colors[sign] ?? HP_COL[Number(sign)][0])
      ctx.fillRect(middle + 7 * (c - row.length / 2) + 0.5, top + 5 * r, 6, 4)
    })
  })
}
