import type { Env } from '../../contract'
import { type Ctx, disc, fillBox, line, oval, ring, stops, stroke, upright } from '../../kit/basics/draw'
import { apart, inside, type Point, type Rect } from '../../kit/basics/geometry'
import { TAU } from '../../kit/basics/number'
import { makeStarLevels } from '../../kit/levels/star-levels'
import type { ButtonColors } from '../../kit/menu/buttons'
import { rainbow } from '../../kit/paint/rainbow'
import { stamp } from '../../kit/paint/stamp'
import type { makeCounter } from '../../kit/play/counter'
import { fadingText } from '../../kit/play/hud'
import * as rules from './rules'

const { DEAD, LAUNCHER, LEFT, R, RAINBOW, RIGHT, ROW, TOP } = rules

export const CYAN = '#67e8f9'
export const PALE = '#a5f3fc'
const RED = '#ff5a5a'
const DIM = '#7fa6c4'

/** Each colour with its light and its dark shade. */
const COLORS = [
  ['#ff4f79', '#ffc0cf', '#8f0f32'],
  ['#ffc93c', '#fff0b8', '#94640a'],
  ['#3ee07f', '#c4fbd8', '#0c7237'],
  ['#36b5ff', '#c2e9ff', '#0a5488'],
  ['#b67cff', '#e8d5ff', '#51209a'],
  ['#ff8a3d', '#ffd9bd', '#8f3c05'],
]
export const SIX = COLORS.map(([color]) => color)

export const NEXT: Point = { x: 480, y: 560 }
export const MENU_BTN: Rect = { x: 14, y: 520, w: 120, h: 46 }
export const ENDLESS: Rect = { x: 95, y: 100, w: 610, h: 80 }
export const TILE = (i: number): Rect => ({ x: 95 + 126 * (i % 5), y: 220 + 100 * Math.floor(i / 5), w: 110, h: 86 })
export const RES = { levels: { x: 230, y: 360, w: 160, h: 52 }, on: { x: 410, y: 360, w: 160, h: 52 } }
const PANEL: Rect = { x: 200, y: 140, w: 400, h: 300 }
const HELP: Rect = { x: LEFT + 20, y: 400, w: RIGHT - LEFT - 40, h: 64 }

const BUTTONS: ButtonColors = {
  body: ['#1f3a57', '#14263b'],
  hot: ['#284a6e', '#14263b'],
  ink: '#e8f6ff',
  active: ['#67e8f9', '#0891b2'],
  activeInk: '#04202a',
  line: 0.16,
}

/** Seconds in which a bubble bursts. */
const POP = 0.25

/** Places behind a flying shot that still glow. */
const TRAIL = 10

/** What only the screen knows of a board. */
export type View = {
  /** The ceiling on its way to the next row. */
  drop: number
  /** Bursting bubbles. `t` counts seconds and starts below 0 for those that wait their turn. */
  pops: (Point & { color: number; t: number })[]
  falls: (Point & { vx: number; vy: number; color: number })[]
  /** Neighbours that a landing pushed, and which way. */
  wobbles: (rules.Cell & { t: number; dx: number; dy: number })[]
  trail: Point[]
  trailColor: number
  /** From 1 to 0 after a swap and after a shot. */
  swapT: number
  kick: number
  /** Seconds left of the help box and of the line that explains rainbows. */
  tipT: number
  rainbowT: number
}

export const makeView = (tipT: number): View => ({
  drop: 0,
  pops: [],
  falls: [],
  wobbles: [],
  trail: [],
  trailColor: 0,
  swapT: 0,
  kick: 0,
  tipT,
  rainbowT: 0,
})

export function advance(view: View, { drop }: rules.Board, { fx }: Env, dt: number) {
  view.tipT -= dt
  view.rainbowT -= dt
  view.swapT = Math.max(0, view.swapT - 5 * dt)
  view.kick = Math.max(0, view.kick - 6 * dt)
  view.drop += (drop - view.drop) * Math.min(1, 8 * dt)
  if (Math.abs(drop - view.drop) < 0.002) view.drop = drop

  for (const pop of view.pops) {
    const before = pop.t
    pop.t += dt
    if (before <= 0 && pop.t > 0) burst(pop)
  }
  view.pops = view.pops.filter(({ t }) => t < POP)
  for (const ball of view.falls) {
    ball.vy += 1100 * dt
    ball.x += ball.vx * dt
    ball.y += ball.vy * dt
    const splash = { gravity: 300, life: 0.45 }
    if (ball.y > DEAD + 40) fx.burst(ball.x, DEAD + 40, [SIX[ball.color], '#fff'], 6, 160, splash)
  }
  view.falls = view.falls.filter(({ y }) => y <= DEAD + 40)
  for (const wobble of view.wobbles) wobble.t -= 3 * dt
  view.wobbles = view.wobbles.filter(({ t }) => t > 0)

  function burst({ x, y, color }: Point & { color: number }) {
    fx.burst(x, y, COLORS[color].slice(0, 2), 8, 200, { gravity: 250, life: 0.5 })
  }
}

/** Remembers where a shot has been; without a place the trail only grows shorter. */
export function follow({ trail }: View, at?: Point) {
  if (at) trail.push({ x: at.x, y: at.y })
  if (!at || trail.length > TRAIL) trail.shift()
}

/** What the player sees of a run beside the board itself. */
export type Scene = {
  board: rules.Board
  view: View
  /** Seconds since the game began. */
  t: number
  angle: number
  shot?: Point
  /** Being played, not decided yet. */
  playing: boolean
  endless: boolean
  level: number
  /** Stars won on this level before. */
  best: number
}

export function makePainter(env: Env, counter: ReturnType<typeof makeCounter>) {
  const { ctx, text, W, H } = env
  const kit = makeStarLevels(env, BUTTONS)
  const { button } = kit
  const sea = upright(ctx, 0, H, '#0d2440', '#050d1a')
  const water = upright(ctx, 0, H, '#16406b', '#0a1e38')
  const steel = stops(ctx.createLinearGradient(LEFT, 0, RIGHT, 0), {
    0: '#3d5872',
    0.25: '#6d8ba6',
    0.5: '#4a6681',
    0.75: '#7996b0',
    1: '#3d5872',
  })

  function ball(x: number, y: number, color: number, t = 0, scale = 1) {
    ctx.save()
    ctx.translate(x, y)
    ctx.scale(scale, scale)
    if (color === RAINBOW) rainbow(ctx, R - 1, SIX, 2 * t)
    else stamp(ctx, `ball ${color}`, 2 * R + 4, 2 * R + 4, c => paintBall(c, R - 1, COLORS[color]))
    ctx.restore()
  }

  function background(t: number) {
    ctx.fillStyle = sea
    ctx.fillRect(0, 0, W, H)
    for (let i = 0; i < 22; i++) {
      const x = ((97 * i) % W) + 6 * Math.sin(t + i)
      const y = H - ((t * (12 + 6 * (i % 5)) + 53 * i) % (H + 40))
      ring(ctx, { x, y }, 2 + (i % 4), 'rgba(160,220,255,0.16)', 1.5)
    }
  }

  function menu(t: number, stars: readonly number[], endlessBest: number) {
    background(t)
    text('🫧 BUBBLE POP', W / 2, 52, 36, CYAN)
    const { x, y, w, h } = ENDLESS
    button(ENDLESS, '')
    text('Endless', x + 28, y + 28, 26, '#fff', 'left')
    text('Board after board until the ceiling gets you', x + 28, y + 56, 15, PALE, 'left')
    text(`BEST ${endlessBest}`, x + w - 28, y + h / 2, 22, '#ffd84f', 'right')
    text('LEVELS — fewer shots = more stars', W / 2, 204, 14, DIM)
    stars.forEach((earned, i) => {
      const at = TILE(i)
      const open = kit.open(i, stars[i - 1])
      const hot = inside(at, env.pointer.x, env.pointer.y)
      const look = !open
        ? (['#101c2b', '#0a121d'] as const)
        : earned
          ? ([hot ? '#17708a' : '#125a70', '#0b3646'] as const)
          : ([hot ? '#284a6e' : '#1f3a57', '#14263b'] as const)
      kit.tile(at, { fill: look, edge: earned ? 'rgba(103,232,249,0.6)' : 'rgba(255,255,255,0.1)', r: 16 })
      const middle = at.x + at.w / 2
      if (open) {
        ball(at.x + 22, at.y + 24, i % SIX.length, 0, 0.45)
        text(i + 1, middle, at.y + 30, 26)
        kit.stars(middle, at.y + 64, 9, 24, earned)
      } else text('🔒', middle, at.y + at.h / 2, 24, '#8895a5')
    })
  }

  function ceiling({ board, view, t, playing }: Scene) {
    const edge = TOP + view.drop * ROW
    const shaking = playing && board.shots % board.dropEvery === board.dropEvery - 1
    ctx.save()
    if (shaking) ctx.translate(1.5 * Math.sin(40 * t), 0)
    ctx.fillStyle = steel
    ctx.fillRect(LEFT, 0, RIGHT - LEFT, edge)
    ctx.fillStyle = 'rgba(10,25,40,0.3)'
    for (let seam = edge - ROW; seam > 0; seam -= ROW) ctx.fillRect(LEFT, seam, RIGHT - LEFT, 2)
    ctx.fillStyle = '#c3d9ea'
    ctx.fillRect(LEFT, edge - 4, RIGHT - LEFT, 4)
    for (let x = LEFT + 30; x < RIGHT; x += 60) {
      disc(ctx, x, edge - 11, 3, '#24384b')
      disc(ctx, x - 0.5, edge - 12.5, 2, '#b8cfe0')
    }
    ctx.restore()
  }

  function deadLine({ board, view, t }: Scene) {
    const near = 2.2 * ROW
    const danger = env.clamp((rules.lowest(board, view.drop) - (DEAD - near)) / near, 0, 1)
    const alpha = 0.35 + 0.5 * danger * (0.5 + 0.5 * Math.sin(10 * t))
    ctx.setLineDash([10, 8])
    line(ctx, `rgba(255,${90 - 50 * danger},90,${alpha})`, 2 + 2 * danger, LEFT, DEAD, RIGHT, DEAD)
    ctx.setLineDash([])
  }

  function balls({ board, view }: Scene) {
    for (const bubble of rules.bubbles(board)) {
      const at = rules.centre(bubble, view.drop)
      for (const { r, c, t, dx, dy } of view.wobbles) {
        if (r !== bubble.r || c !== bubble.c) continue
        const push = 3 * t * Math.sin(12 * t)
        at.x += push * dx
        at.y += push * dy
      }
      ball(at.x, at.y, bubble.color)
    }
    for (const { x, y, color, t } of view.pops) {
      const gone = Math.max(0, t / POP)
      ctx.globalAlpha = 1 - gone
      ball(x, y, color, 0, 1 + 0.5 * gone)
    }
    ctx.globalAlpha = 1
    for (const { x, y, color } of view.falls) ball(x, y, color)
  }

  function guide({ board, angle, t }: Scene) {
    const { path, cell } = rules.trace(board, angle)
    ctx.fillStyle = 'rgba(255,255,255,0.45)'
    // How far the next dot is from the corner before it.
    let ahead = 14
    for (let i = 1; i < path.length; i++) {
      const [a, b] = [path[i - 1], path[i]]
      const length = apart(b, a)
      for (; ahead < length; ahead += 14) {
        const k = ahead / length
        disc(ctx, a.x + k * (b.x - a.x), a.y + k * (b.y - a.y), 2.6)
      }
      ahead -= length
    }
    if (!cell) return
    const { x, y } = rules.centre(cell, board.drop)
    ctx.globalAlpha = 0.35 + 0.15 * Math.sin(6 * t)
    ball(x, y, board.current, t)
    ring(ctx, { x, y }, R - 1, '#fff', 2)
    ctx.globalAlpha = 1
  }

  function launcher({ board, view, angle, shot, t }: Scene) {
    const { x, y } = LAUNCHER
    ctx.save()
    ctx.translate(x, y)
    ctx.rotate(angle)
    ctx.translate(-7 * view.kick, 0)
    stamp(ctx, 'barrel', 120, 30, c => {
      const tube = upright(c, -9, 9, '#9fc4dd', '#35536d')
      fillBox(c, 10, -9, 46, 18, 5, tube)
      stroke(c, '#0a1a2b', 1.5)
      c.fillStyle = CYAN
      c.fillRect(46, -8, 4, 16)
    })
    ctx.restore()
    stamp(ctx, 'base', 90, 90, paintBase, x, y + 14)

    view.trail.forEach((at, i) => {
      const share = (i + 1) / view.trail.length
      const color = view.trailColor === RAINBOW ? Math.floor(10 * t + i) % SIX.length : view.trailColor
      ctx.globalAlpha = 0.35 * share
      disc(ctx, at.x, at.y, 0.6 * R * share, SIX[color])
    })
    ctx.globalAlpha = 1
    if (shot) ball(shot.x, shot.y, board.current, t)
    else ball(x, y, board.current, t, 1 - 0.4 * view.swapT)
    ball(NEXT.x, NEXT.y, board.next, t, 0.72)
    text('NEXT', NEXT.x, NEXT.y + 26, 11, DIM)
    text('⇄', 452, 562, 16, PALE)
  }

  function columns({ board, endless, level, best }: Scene) {
    const { dropEvery, shots, combo } = board
    text('BUBBLE', 80, 50, 24, CYAN)
    text('POP', 80, 78, 24, CYAN)
    text(endless ? 'ENDLESS' : 'LEVEL', 80, 130, 13, DIM)
    text(level + 1, 80, 156, 30)
    text('SCORE', 80, 210, 13, DIM)
    counter.draw(80, 236)
    if (combo > 1) text(`🔥 x${Math.min(5, combo)}`, 80, 290, 24, '#ff9f43')

    const left = dropEvery - (shots % dropEvery)
    text('CEILING', 720, 130, 13, DIM)
    for (let i = 0; i < dropEvery; i++) {
      const color = i >= left ? 'rgba(255,255,255,0.12)' : left <= 2 ? RED : CYAN
      disc(ctx, 720 + 14 * (i - (dropEvery - 1) / 2), 156, 5, color)
    }
    text(`drops in ${left}`, 720, 182, 14, left <= 2 ? '#ffb3b3' : '#e8f6ff')
    text('SHOTS', 720, 236, 13, DIM)
    text(shots, 720, 262, 26)
    if (endless || !best) return
    text('BEST', 720, 310, 13, DIM)
    kit.stars(720, 334, 9, 24, best)
  }

  function play(scene: Scene) {
    const { view, t, playing, shot } = scene
    background(t)
    ctx.fillStyle = 'rgba(3,10,20,0.6)'
    ctx.fillRect(LEFT - 10, 0, RIGHT - LEFT + 20, H)
    ctx.fillStyle = water
    ctx.fillRect(LEFT, 0, RIGHT - LEFT, H)
    ceiling(scene)
    deadLine(scene)
    balls(scene)
    if (playing && !shot) guide(scene)
    launcher(scene)
    columns(scene)
    button(MENU_BTN, '☰ Menu', { size: 15 })
    if (!playing) return
    fadingText(env, view.rainbowT, 'Rainbow joins the colour that makes the biggest group', W / 2, 518, 13, PALE)
    const help = 'Aim, then release to fire. Match 3 to pop!'
    kit.help(HELP, view.tipT, help, 'Tap the launcher to swap with the next bubble', PALE)
  }

  function result(t: number, { shots }: rules.Board, stars: number, next: boolean) {
    const won = stars > 0
    const content = () => {
      if (won) text('Board clear!', W / 2, 186, 34, CYAN)
      else text('The ceiling came down!', W / 2, 186, 26, '#ffb3b3')
      kit.popIn(t, 252, stars)
      text(`${shots} shots · ${env.getScore()} points`, W / 2, 314, 18)
    }
    kit.result(t, { at: PANEL, fill: '#10233a', edge: won ? CYAN : RED }, content, [
      [RES.levels, '☰ Levels'],
      [RES.on, next ? 'Next ▶' : '↺ Retry', { active: true }],
    ])
  }

  return { menu, play, result, open: kit.open, refuse: kit.refuse }
}

function paintBall(ctx: Ctx, r: number, [color, light, dark]: readonly string[]) {
  ctx.fillStyle = stops(ctx.createRadialGradient(-0.35 * r, -0.4 * r, 0.1 * r, 0, 0, r), {
    0: light,
    0.45: color,
    1: dark,
  })
  disc(ctx, 0, 0, r)
  stroke(ctx, 'rgba(0,0,0,0.35)', 1)
  oval(ctx, -0.35 * r, -0.42 * r, 0.28 * r, 0.16 * r, 'rgba(255,255,255,0.75)', -0.6)
  ctx.strokeStyle = 'rgba(255,255,255,0.25)'
  ctx.lineWidth = 1.5
  ctx.beginPath()
  ctx.arc(0, 0, 0.78 * r, 0.3, 1.3)
  ctx.stroke()
}

/** The upper half of a disc, with a bright rim and bolts along it. */
function paintBase(ctx: Ctx) {
  ctx.fillStyle = upright(ctx, -40, 0, '#5f829d', '#1d3348')
  ctx.beginPath()
  ctx.arc(0, 0, 40, Math.PI, TAU)
  ctx.closePath()
  ctx.fill()
  stroke(ctx, '#a9cbe0', 2)
  ctx.fillStyle = '#16293b'
  for (let i = 0; i < 5; i++) {
    const angle = Math.PI * (1.1 + 0.2 * i)
    disc(ctx, 32 * Math.cos(angle), 32 * Math.sin(angle), 2.2)
  }
}
