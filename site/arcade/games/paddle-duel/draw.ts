import type { Env } from '../../contract'
import {
  type Ctx,
  disc,
  fillBox,
  makeCanvas,
  type Picture,
  paste,
  ring,
  setShadow,
  stops,
  stroke,
} from '../../kit/basics/draw'
import type { Rect } from '../../kit/basics/geometry'
import { textIn, textWidth } from '../../kit/basics/text'
import { drawTrail, glow } from '../../kit/paint/light'
import { RIVALS } from './rivals'
import {
  AX,
  BALL_R,
  BOT,
  diff,
  type Game,
  H,
  MIDDLE,
  ORBS,
  type Orb,
  type Paddle,
  PW,
  PX,
  playerServes,
  rivalOf,
  type Side,
  TOP,
  W,
  WIN,
} from './rules'

export const CYAN = '#4dd2ff'
export const GOLD = '#ffd84f'
const GREEN = '#7dff8a'
const GREY = '#aaaabb'
/** The band for names and points above the table. */
const BAND = 44

/** Where each rival stands on the screen that offers them. */
export const CARDS: Rect[] = RIVALS.map((_, i) => ({ x: 60 + 175 * i, y: 230, w: 155, h: 200 }))

/** What only the screen knows. `flash` and `scorePop` fade from 1 after a hit or a point. */
export type View = {
  text: Env['text']
  hintT: number
  flash: Record<Side, number>
  scorePop: Record<Side, number>
  table: Picture
  /** The colour that the rival's end of the table was painted in. */
  tableColor?: string
  advance(game: Game, dt: number): void
}

export function makeView({ text }: Env): View {
  const view: View = {
    text,
    hintT: 6,
    flash: { you: 0, ai: 0 },
    scorePop: { you: 0, ai: 0 },
    table: makeCanvas(W, H),
    advance({ state }, dt) {
      if (state === 'play') view.hintT -= dt
      for (const side of ['you', 'ai'] as const) {
        view.flash[side] = Math.max(0, view.flash[side] - 5 * dt)
        view.scorePop[side] = Math.max(0, view.scorePop[side] - 2 * dt)
      }
    },
  }
  return view
}

export function drawGame(ctx: Ctx, game: Game, view: View, selIdx: number, open: () => number) {
  const selecting = game.state === 'select'
  drawTable(ctx, selecting ? RIVALS[selIdx].col : rivalOf(game).col, view)
  if (selecting) {
    drawBand(ctx)
    return drawSelect(ctx, view, selIdx, open())
  }
  drawScores(ctx, game, view)
  if (game.orb) drawOrb(ctx, game.orb, game.time, view)
  drawPaddle(ctx, PX, game.you, game.you.grow > 0 ? GREEN : CYAN, view.flash.you)
  drawPaddle(ctx, AX, game.ai, rivalOf(game).col, view.flash.ai)
  if (game.state !== 'scored' && game.state !== 'over') drawBall(ctx, game)
  drawBand(ctx)
  drawStanding(ctx, game, view)
  drawCalls(game, view)
  if (game.state === 'intro') drawIntro(ctx, game, view)
}

// The table

/** Changes only with the rival: painted once, then copied. */
function drawTable(ctx: Ctx, color: string, view: View) {
  if (view.tableColor !== color) paintTable(view.table.ctx, color)
  view.tableColor = color
  paste(ctx, view.table, 0, 0)
}

function paintTable(ctx: Ctx, rivalColor: string) {
  ctx.fillStyle = stops(ctx.createRadialGradient(W / 2, H / 2, 50, W / 2, H / 2, 0.7 * W), {
    0: '#13183a',
    1: '#05060f',
  })
  ctx.fillRect(0, 0, W, H)
  ctx.fillStyle = 'rgba(90,120,255,0.06)'
  for (let x = 0; x < W; x += 40) ctx.fillRect(x, TOP, 1, BOT - TOP)
  for (let y = TOP; y < BOT; y += 40) ctx.fillRect(0, y, W, 1)
  for (const [from, to, color] of [
    [10, 130, 'rgba(77,210,255,0.14)'],
    [W - 10, W - 130, `${rivalColor}30`],
  ] as const) {
    ctx.fillStyle = stops(ctx.createLinearGradient(from, 0, to, 0), {
      0: color,
      1: from < to ? 'rgba(77,210,255,0)' : `${rivalColor}00`,
    })
    ctx.fillRect(Math.min(from, to), TOP, 120, BOT - TOP)
  }
  ctx.strokeStyle = 'rgba(120,160,255,0.35)'
  ctx.lineWidth = 2
  ctx.strokeRect(10, TOP, W - 20, BOT - TOP)
  ring(ctx, { x: W / 2, y: MIDDLE }, 60, 'rgba(120,160,255,0.25)', 2)
  ctx.setLineDash([12, 12])
  ctx.beginPath()
  ctx.moveTo(W / 2, TOP)
  ctx.lineTo(W / 2, BOT)
  ctx.stroke()
  ctx.setLineDash([])
}

function drawScores(ctx: Ctx, game: Game, { scorePop, text }: View) {
  for (const [side, x, color, dim] of [
    ['you', W / 2 - 70, CYAN, 'rgba(77,210,255,0.35)'],
    ['ai', W / 2 + 70, rivalOf(game).col, `${rivalOf(game).col}5a`],
  ] as const) {
    const pop = scorePop[side]
    ctx.save()
    ctx.translate(x, TOP + 60)
    ctx.scale(1 + 0.5 * pop, 1 + 0.5 * pop)
    text(game[side].score, 0, 0, 64, pop > 0 ? color : dim)
    ctx.restore()
  }
}

// What moves

function drawOrb(ctx: Ctx, { x, y, type, t, born }: Orb, time: number, { text }: View) {
  const { col } = ORBS[type]
  const r = Math.max(0, 14 * born + 1.5 * Math.sin(6 * time))
  ctx.save()
  if (t < 1.5 && Math.floor(8 * t) % 2) ctx.globalAlpha = 0.4
  glow(ctx, x, y, 2.4 * r, col)
  disc(ctx, x, y, r + 4, `${col}55`)
  disc(ctx, x, y, r, col)
  disc(ctx, x - 0.35 * r, y - 0.4 * r, 0.25 * r, 'rgba(255,255,255,0.45)')
  text(type, x, y + 1, 14, '#111')
  ctx.restore()
}

/** Stretched by its speed, washed white by a contact. */
function drawPaddle(ctx: Ctx, x: number, { y, vy, h }: Paddle, color: string, flash: number) {
  const tall = h + Math.min(10, Math.abs(vy) / 120)
  const top = y - tall / 2
  ctx.save()
  const body = stops(ctx.createLinearGradient(x, 0, x + PW, 0), { 0: '#fff', 1: color })
  setShadow(ctx, color, 12 + 14 * flash)
  fillBox(ctx, x, top, PW, tall, 7, body)
  ctx.shadowBlur = 0
  fillBox(ctx, x + 4, top + 8, 3, tall - 16, 1.5, 'rgba(255,255,255,0.5)')
  if (flash > 0) {
    ctx.globalAlpha = flash
    fillBox(ctx, x, top, PW, tall, 7, '#fff')
  }
  ctx.restore()
}

function drawBall(ctx: Ctx, { ball, blaze, state, time }: Game) {
  const { x, y, rot, spin, trail } = ball
  const light = blaze ? '#ff5a00' : Math.abs(spin) > 250 ? '#5ff0ff' : '#ffe7a0'
  drawTrail(ctx, trail, 2 * BALL_R, light)
  const pulse = state === 'serve' ? 4 * Math.sin(5 * time) : 0
  glow(ctx, x, y, (blaze ? 34 : 20) + pulse, light)
  ctx.save()
  ctx.translate(x, y)
  ctx.rotate(rot)
  ctx.fillStyle = stops(ctx.createRadialGradient(-2, -2, 1, 0, 0, BALL_R), {
    0: '#fff',
    1: blaze ? '#ffb060' : '#ffe7a0',
  })
  disc(ctx, 0, 0, BALL_R)
  ctx.strokeStyle = 'rgba(150,90,20,0.7)'
  ctx.lineWidth = 1.5
  ctx.beginPath()
  ctx.arc(-7, 0, 8, -0.85, 0.85)
  ctx.stroke()
  ctx.restore()
}

// Texts

function drawBand(ctx: Ctx) {
  ctx.fillStyle = 'rgba(0,0,0,0.35)'
  ctx.fillRect(0, 0, W, BAND)
}

function drawStanding(ctx: Ctx, game: Game, { text }: View) {
  const { you, ai, rival } = game
  const { name, col } = rivalOf(game)
  text('YOU', 24, 22, 16, CYAN, 'left')
  text(name.toUpperCase(), W - 24, 22, 16, col, 'right')
  const heat = Math.round(10 * diff(game)) / 10
  const label = `Match ${rival + 1}/${RIVALS.length} · heat`
  const bar = textWidth(ctx, label, 14) + 8
  const left = (W - bar - 80) / 2
  text(label, left, 22, 14, GREY, 'left')
  fillBox(ctx, left + bar, 19, 80, 6, 3, 'rgba(170,170,187,0.25)')
  if (heat) fillBox(ctx, left + bar, 19, 80 * heat, 6, 3, GREY)
  for (let i = 0; i < WIN; i++) {
    disc(ctx, 28 + 14 * i, 38, 4, i < you.score ? CYAN : 'rgba(255,255,255,0.15)')
    disc(ctx, W - 28 - 14 * i, 38, 4, i < ai.score ? col : 'rgba(255,255,255,0.15)')
  }
  if (you.grow > 0) text(`GROW ${Math.ceil(you.grow)}`, 110, 22, 12, GREEN)
}

/** What is called out over the table. */
function drawCalls(game: Game, { text, hintT }: View) {
  const { state, you, ai, ball, rally, bestRally, lastWinner, time } = game
  const { name, col } = rivalOf(game)
  if (state === 'scored') {
    const mine = lastWinner === 'you'
    return text(mine ? 'Point to you!' : `Point to ${name}`, W / 2, MIDDLE, 34, mine ? CYAN : col)
  }
  if (state !== 'serve' && state !== 'play') return
  if (Math.max(you.score, ai.score) === WIN - 1) {
    text('MATCH POINT', W / 2, TOP + 110, 16, `rgba(255,216,79,${0.6 + 0.4 * Math.sin(6 * time)})`)
  }
  if (state === 'play' && rally >= 3) {
    const best = bestRally > rally ? ` · best ${bestRally}` : ''
    text(`Rally ${rally}${best}`, W / 2, BOT - 20, 16, rally >= 10 ? '#fff3b0' : 'rgba(255,255,255,0.6)')
  }
  // In the half of the table where no ball waits.
  const free = ball.y < MIDDLE ? 415 : 215
  if (playerServes(game)) text('Space / tap to serve', W / 2, free, 20, 'rgba(255,255,255,0.85)')
  if (game.rival === 0 && hintT > 0) {
    const tip = 'Tip: move your paddle as you hit to curve the ball · fast swipes SMASH'
    text(tip, W / 2, BOT - 42, 14, 'rgba(200,230,255,0.7)')
  }
}

function drawIntro(ctx: Ctx, game: Game, { text }: View) {
  const { name, col } = rivalOf(game)
  fillBox(ctx, W / 2 - 200, H / 2 - 70, 400, 120, 18, 'rgba(0,0,0,0.55)')
  text(`MATCH ${game.rival + 1}`, W / 2, H / 2 - 40, 18, GREY)
  textIn({ ctx, text }, 370, `VS ${name.toUpperCase()}`, W / 2, H / 2, 34, col)
  text(`First to ${WIN} points`, W / 2, H / 2 + 32, 15, '#ddddee')
}

// The screen that offers the rivals

function drawSelect(ctx: Ctx, { text }: View, selIdx: number, open: number) {
  text('PADDLE DUEL — CHOOSE YOUR RIVAL', W / 2, 22, 18, CYAN)
  text('Beat a rival to unlock the next. Click / tap, or ←→ + Space.', W / 2, 180, 16, '#bcc4e8')
  CARDS.forEach(({ x, y, w, h }, i) => {
    const { name, line, col } = RIVALS[i]
    const locked = i >= open
    const chosen = i === selIdx
    const middle = x + w / 2
    fillBox(ctx, x, y, w, h, 16, locked ? '#0e1026' : chosen ? '#252c5e' : '#171c40')
    stroke(ctx, chosen ? col : 'rgba(255,255,255,0.15)', chosen ? 3 : 1.5)
    if (!locked) glow(ctx, middle, y + 65, 60, col)
    fillBox(ctx, middle - 7, y + 30, 14, 70, 7, locked ? '#2a2d48' : col)
    text(locked ? '🔒 Locked' : name, middle, y + 130, 16, locked ? '#666677' : '#fff')
    text(line, middle, y + 158, 12, locked ? '#444455' : GREY)
  })
}
