import type { Env } from '../../contract'
import {
  type Ctx,
  disc,
  fillBox,
  line,
  makeCanvas,
  oval,
  type Picture,
  paste,
  setShadow,
  starPath,
  stops,
  upright,
  wash,
} from '../../kit/basics/draw'
import { lerp } from '../../kit/basics/ease'
import { textIn } from '../../kit/basics/text'
import { type Bonus, type Cell, COLS, COMBO_TIME, type Game, multiplier, PER_STAGE, ROWS } from './rules'

/** Pixels a cell. */
const CELL = 25
const W = COLS * CELL
const H = ROWS * CELL
/** The middle of a cell, in pixels; for columns and rows alike. */
export const px = (c: number) => c * CELL + CELL / 2

const BONUS_COLORS = {
  gold: { light: '#fff6c0', middle: '#ffd84f', dark: '#b8860b' },
  shrink: { light: '#ffe0f6', middle: '#ff8fd8', dark: '#a02c7c' },
  slow: { light: '#d8f4ff', middle: '#6fd3ff', dark: '#1f6fa8' },
}

/** What only the screen knows: clocks in seconds, and the apples that still travel down the body. */
export type View = {
  text: Env['text']
  t: number
  hintT: number
  banner: number
  stageFlash: number
  headPop: number
  /** For each swallowed apple, the snake's step count when it was eaten. */
  gulps: number[]
  best: { readonly value: number }
  ground: Picture
  groundStage: number
  advance(dt: number): void
  startStage(): void
  swallow(game: Game): void
}

export function makeView(env: Env, best: View['best']): View {
  const view: View = {
    text: env.text,
    t: 0,
    hintT: 5,
    banner: 0,
    stageFlash: 0,
    headPop: 0,
    gulps: [],
    best,
    ground: makeCanvas(W, H),
    groundStage: 0,
    advance(dt) {
      view.t += dt
      view.hintT -= dt
      view.banner -= dt
      view.stageFlash -= dt
      view.headPop -= dt
    },
    startStage() {
      view.banner = 1.6
      view.stageFlash = 0.6
      view.gulps = []
    },
    swallow(game) {
      view.headPop = 0.18
      view.gulps = [...view.gulps.filter(eaten => game.steps - eaten < game.snake.length), game.steps]
    },
  }
  view.startStage()
  return view
}

export function drawGame(ctx: Ctx, game: Game, view: View) {
  drawGround(ctx, game, view)
  if (game.food) drawApple(ctx, game.food, view.t)
  if (game.bonus) drawBonus(ctx, game.bonus, view.t)
  drawSnake(ctx, game, view)
  drawStageBox(ctx, game, view)
  if (game.combo > 0) drawCombo(ctx, game, view)
  if (view.stageFlash > 0) {
    ctx.strokeStyle = `rgba(125,255,176,${view.stageFlash})`
    ctx.lineWidth = 8
    ctx.strokeRect(4, 4, W - 8, H - 8)
  }
  if (game.slowT > 0) view.text(`Slow-mo ${game.slowT.toFixed(1)}s`, W - 16, 48, 14, '#6fd3ff', 'right')
  if (view.banner > 0) drawBanner(ctx, game, view)
  if (game.stage === 1 && view.hintT > 0) {
    ctx.globalAlpha = Math.min(1, view.hintT)
    view.text('Steer with arrows / WASD or swipe. Quick bites = combo!', W / 2, H - 45, 15, '#e8fff0')
    view.text('Stars, blue & pink berries are bonuses.', W / 2, H - 24, 15, '#e8fff0')
    ctx.globalAlpha = 1
  }
}

/** Field and rocks change only with the stage: painted once, then copied. */
function drawGround(ctx: Ctx, game: Game, view: View) {
  if (view.groundStage !== game.stage) {
    paintGround(view.ground.ctx, game.walls)
    view.groundStage = game.stage
  }
  paste(ctx, view.ground, 0, 0)
  if (game.slowT > 0) {
    ctx.fillStyle = 'rgba(80,170,255,0.08)'
    ctx.fillRect(0, 0, W, H)
  }
}

function paintGround(ctx: Ctx, walls: Cell[]) {
  wash(ctx, '#13261b', '#0b1610')
  ctx.fillStyle = 'rgba(255,255,255,0.025)'
  for (let y = 0; y < ROWS; y++) {
    for (let x = (y + 1) % 2; x < COLS; x += 2) ctx.fillRect(x * CELL, y * CELL, CELL, CELL)
  }
  ctx.strokeStyle = 'rgba(125,255,176,0.35)'
  ctx.lineWidth = 3
  ctx.strokeRect(1.5, 1.5, W - 3, H - 3)
  for (const wall of walls) {
    const x = wall.x * CELL + 1
    const y = wall.y * CELL + 1
    fillBox(ctx, x, y, CELL - 2, CELL - 2, 5, upright(ctx, y, y + CELL - 2, '#8a8f9c', '#4a4e5a'))
    fillBox(ctx, x + 4, y + 3, CELL - 10, 3, 1.5, 'rgba(255,255,255,0.18)')
  }
}

function drawApple(ctx: Ctx, cell: Cell, t: number) {
  const x = px(cell.x)
  const y = px(cell.y)
  oval(ctx, x, y + 11, 8, 3, 'rgba(0,0,0,0.3)')

  ctx.save()
  ctx.translate(x, y + 1.5 * Math.sin(4 * t))
  ctx.fillStyle = stops(ctx.createRadialGradient(-3, -3, 1, 0, 0, 10), { 0: '#ff9a8a', 0.45: '#e74c3c', 1: '#9e1f14' })
  disc(ctx, 0, 0, 9)
  ctx.strokeStyle = '#6b4423'
  ctx.lineWidth = 2
  ctx.lineCap = 'round'
  ctx.beginPath()
  ctx.moveTo(0, -7)
  ctx.quadraticCurveTo(0, -11, 2, -12)
  ctx.stroke()
  oval(ctx, 5, -10, 4.5, 2, '#58c05a', -0.5)
  ctx.restore()
}

function drawBonus(ctx: Ctx, bonus: Bonus, t: number) {
  if (bonus.life < 2 && Math.floor(8 * t) % 2 === 0) return
  const { light, middle, dark } = BONUS_COLORS[bonus.kind]
  const size = 1 + 0.12 * Math.sin(8 * t)
  ctx.save()
  ctx.translate(px(bonus.x), px(bonus.y))
  ctx.scale(size, size)
  setShadow(ctx, middle, 14)
  ctx.fillStyle = stops(ctx.createRadialGradient(-2, -3, 1, 0, 0, 11), { 0: light, 0.5: middle, 1: dark })
  if (bonus.kind === 'gold') {
    starPath(ctx, 0, 0, 10)
    ctx.fill()
  } else if (bonus.kind === 'slow') disc(ctx, 0, 0, 8)
  else
    for (const [x, y] of [
      [-4.5, 3],
      [4.5, 3],
      [0, -4.5],
    ])
      disc(ctx, x, y, 5)
  ctx.restore()
}

/** Every cell on its way from where it was before the last step. */
function bodyPoints(game: Game): Cell[] {
  const still = game.dead || game.pause > 0
  const f = still ? 1 : Math.min(1, game.timer / game.step)
  return game.snake.map((cell, i) => ({
    x: px(lerp(game.prev[i].x, cell.x, f)),
    y: px(lerp(game.prev[i].y, cell.y, f)),
  }))
}

function drawSnake(ctx: Ctx, game: Game, view: View) {
  const points = bodyPoints(game)
  const length = points.length
  /** One pass over the body from the tail to the head, thinner towards the tail. */
  const pass = (width: number, color: (i: number) => string, dx = 0, dy = 0) => {
    for (let i = length - 1; i > 0; i--) {
      const [to, from] = [points[i - 1], points[i]]
      line(ctx, color(i), width * (1 - (0.35 * i) / length), from.x + dx, from.y + dy, to.x + dx, to.y + dy)
    }
  }
  ctx.save()
  ctx.lineCap = 'round'
  ctx.lineJoin = 'round'
  pass(23, () => 'rgba(0,0,0,0.3)', 2, 3)
  pass(22, () => '#14703c')
  pass(18, i => (i % 4 < 2 ? '#2ecc71' : '#27b863'))
  pass(5, () => 'rgba(255,255,255,0.18)')
  for (const eaten of view.gulps) {
    const at = game.steps - eaten
    if (at >= length) continue
    const { x, y } = points[at]
    disc(ctx, x, y, 13.5, '#27b863')
    disc(ctx, x - 3, y - 4, 4, 'rgba(255,255,255,0.2)')
  }
  drawHead(ctx, points[0], game, view)
  ctx.restore()
}

function drawHead(ctx: Ctx, at: Cell, { dir, dead }: Game, view: View) {
  const pop = 1 + 1.4 * Math.max(0, view.headPop)
  ctx.translate(at.x, at.y)
  ctx.rotate(Math.atan2(dir.y, dir.x))
  ctx.scale(pop, 1 / Math.sqrt(pop))
  if (!dead && Math.sin(5 * view.t) > 0.6) {
    ctx.strokeStyle = '#ff4d6d'
    ctx.lineWidth = 2
    ctx.beginPath()
    ctx.moveTo(12, 0)
    ctx.lineTo(19, 0)
    ctx.lineTo(23, -3)
    ctx.moveTo(19, 0)
    ctx.lineTo(23, 3)
    ctx.stroke()
  }
  ctx.fillStyle = dead ? '#7a8f80' : '#3ee083'
  ctx.strokeStyle = '#14703c'
  ctx.lineWidth = 2
  oval(ctx, 0, 0, 13.5, 11.5)
  ctx.stroke()
  for (const side of [-1, 1]) {
    const y = 5.5 * side
    disc(ctx, 4.5, y, 3.8, '#fff')
    if (dead) {
      ctx.strokeStyle = '#1c2a20'
      ctx.lineWidth = 1.6
      ctx.beginPath()
      ctx.moveTo(2.7, y - 1.8)
      ctx.lineTo(6.3, y + 1.8)
      ctx.moveTo(6.3, y - 1.8)
      ctx.lineTo(2.7, y + 1.8)
      ctx.stroke()
    } else {
      disc(ctx, 5.8, y, 1.9, '#10241a')
    }
  }
}

function box(ctx: Ctx, x: number, y: number, w: number, h: number, r = 8) {
  fillBox(ctx, x, y, w, h, r, 'rgba(6,14,10,0.72)')
}

function drawStageBox(ctx: Ctx, game: Game, view: View) {
  box(ctx, 8, 8, 300, 30)
  view.text(`Stage ${game.stage}`, 20, 23, 16, '#7dffb0', 'left')
  for (let i = 0; i < PER_STAGE; i++) {
    disc(ctx, 110 + 18 * i, 23, 6, i < game.eaten ? '#e74c3c' : 'rgba(255,255,255,0.16)')
  }
}

function drawCombo(ctx: Ctx, game: Game, view: View) {
  const times = multiplier(game)
  const left = W - 168
  box(ctx, left, 8, 160, 30)
  textIn({ ctx, text: view.text }, 74, times > 1 ? `Combo x${times}` : 'Combo', left + 10, 23, 15, '#ffd84f', 'left')
  fillBox(ctx, W - 78, 19, 60, 8, 4, 'rgba(255,255,255,0.14)')
  fillBox(ctx, W - 78, 19, 60 * Math.min(1, game.comboT / COMBO_TIME), 8, 4, game.comboT < 1 ? '#ff8a5d' : '#ffd84f')
}

function drawBanner(ctx: Ctx, game: Game, view: View) {
  const top = H / 2 - 120
  ctx.globalAlpha = Math.min(1, 2 * view.banner)
  box(ctx, W / 2 - 150, top, 300, 70, 14)
  view.text(`STAGE ${game.stage}`, W / 2, top + 28, 34, '#7dffb0')
  view.text(`Best stage reached: ${Math.max(view.best.value, game.stage)}`, W / 2, top + 55, 13, '#cfe')
  ctx.globalAlpha = 1
}
