import type { Env } from '../../contract'
import {
  boxPath,
  type Ctx,
  disc,
  fillBox,
  makeCanvas,
  oval,
  paste,
  ring,
  star,
  stops,
  stroke,
} from '../../kit/basics/draw'
import { inside, type Point, type Rect } from '../../kit/basics/geometry'
import { centre, corner, type Grid } from '../../kit/basics/grid'
import { TAU } from '../../kit/basics/number'
import { textIn } from '../../kit/basics/text'
import { makeStarLevels } from '../../kit/levels/star-levels'
import type { ButtonColors } from '../../kit/menu/buttons'
import { rainbow } from '../../kit/paint/rainbow'
import { glowFill, stamp } from '../../kit/paint/stamp'
import type { makeCounter } from '../../kit/play/counter'
import type { Bodies } from './motion'
import { ANY, type Board, type Gem, GOALS, LEVELS, type Level, type Move, N } from './rules'

const PINK = '#ff8fb1'
export const GOLD = '#ffd84f'
export const GREEN = '#7dffb0'
export const RED = '#ff6b6b'
const DIM = '#b59cc9'

/** Each colour with its light and its dark shade. */
export const COLORS = [
  ['#ff4d6d', '#ffc2cd', '#8a0d27'],
  ['#ffb703', '#ffe6a3', '#8a5a00'],
  ['#3ddc84', '#b6f7d0', '#0d6b38'],
  ['#38bdf8', '#bfeaff', '#0b5d86'],
  ['#b388ff', '#e4d4ff', '#4b2a9a'],
  ['#ff8c42', '#ffd2b0', '#8a3d00'],
]
export const SIX = COLORS.map(([color]) => color)

const CS = 64
const SIDE = N * CS
export const GRID: Grid = { w: N, h: N, size: CS, left: 34, top: 44 }
/** The middle of the board, and of the panel beside it. */
export const MIDDLE: Point = { x: GRID.left + SIDE / 2, y: GRID.top + SIDE / 2 }
export const PANEL_X = 676
const RESULT: Rect = { x: 200, y: 150, w: 400, h: 300 }
/** Below the frame: every gem stays in sight. */
const HELP: Rect = { x: GRID.left + 20, y: 571, w: SIDE - 40, h: 27 }

export const BTN = { hint: { x: 572, y: 470, w: 98, h: 48 }, menu: { x: 682, y: 470, w: 98, h: 48 } }
export const RES = { levels: { x: 230, y: 380, w: 160, h: 52 }, on: { x: 410, y: 380, w: 160, h: 52 } }
export const CLASSIC_CARD: Rect = { x: 72, y: 84, w: 656, h: 74 }
export const TILE = (i: number): Rect => ({ x: 72 + 134 * (i % 5), y: 186 + 94 * Math.floor(i / 5), w: 120, h: 82 })

const BUTTONS: ButtonColors = {
  body: ['#3c2557', '#271839'],
  hot: ['#4d2f6d', '#271839'],
  ink: '#fff',
  active: ['#ff8fb1', '#d6336c'],
  activeInk: '#fff',
  line: 0.16,
}

// Gems

/** Radius at which a gem is painted. */
const R = 25

/** Corners at equal angles around the middle, the first straight up, at the given distances in turn. */
const spokes = (count: number, ...reach: number[]) =>
  Array.from({ length: count }, (_, i) => {
    const angle = (TAU * i) / count - Math.PI / 2
    return [reach[i % reach.length] * Math.cos(angle), reach[i % reach.length] * Math.sin(angle)]
  })

const SHIELD = [
  [0, 1],
  [-0.95, -0.3],
  [-0.5, -0.85],
  [0.5, -0.85],
  [0.95, -0.3],
]

/** Corners of each colour's shape, in radii. The first and the third are round. */
const SHAPES = [[], spokes(4, 1.02), [], SHIELD, spokes(6, 0.98), spokes(10, 1.02, 0.55)]

function shape(ctx: Ctx, color: number, r: number) {
  if (color === 2) return boxPath(ctx, -0.8 * r, -0.8 * r, 1.6 * r, 1.6 * r, 0.25 * r)
  ctx.beginPath()
  if (color === 0) ctx.arc(0, 0, 0.92 * r, 0, TAU)
  for (const [x, y] of SHAPES[color]) ctx.lineTo(r * x, r * y)
  ctx.closePath()
}

function paintGem(ctx: Ctx, color: number) {
  const [plain, light, dark] = COLORS[color]
  const body = stops(ctx.createLinearGradient(-0.7 * R, -0.8 * R, 0.7 * R, 0.8 * R), { 0: light, 0.45: plain, 1: dark })
  shape(ctx, color, R)
  glowFill(ctx, body, 'rgba(0,0,0,0.5)', 4, 3)
  stroke(ctx, dark, 2)
  // The facet catches the light from the other side.
  const facet = stops(ctx.createLinearGradient(-0.5 * R, -0.5 * R, 0.5 * R, 0.5 * R), { 0: plain, 1: light })
  shape(ctx, color, 0.58 * R)
  ctx.globalAlpha = 0.6
  ctx.fillStyle = facet
  ctx.fill()
  ctx.globalAlpha = 0.8
  oval(ctx, -0.3 * R, -0.42 * R, 0.2 * R, 0.1 * R, '#fff', -0.6)
}

/** Two bars with an arrowhead at each end, along a row. */
function paintArrows(ctx: Ctx) {
  ctx.beginPath()
  for (const side of [-1, 1]) {
    ctx.moveTo(-15, 4.5 * side)
    ctx.lineTo(15, 4.5 * side)
    ctx.moveTo(side * 16, -9)
    ctx.lineTo(side * 24, 0)
    ctx.lineTo(side * 16, 9)
  }
  stroke(ctx, 'rgba(0,0,0,0.45)', 6.5)
  stroke(ctx, '#fff', 3.5)
}

function paintCore(ctx: Ctx) {
  disc(ctx, 0, 1, 9, '#1b1026')
  disc(ctx, -3, -2, 2.5, 'rgba(255,255,255,0.35)')
  ctx.strokeStyle = '#e8d9c0'
  ctx.lineWidth = 2
  ctx.beginPath()
  ctx.moveTo(4, -7)
  ctx.quadraticCurveTo(6, -12, 10, -12)
  ctx.stroke()
}

export type Scene = {
  board: Board
  bodies: Bodies
  level: number
  rules: Level
  movesLeft: number
  /** Waiting for the player. */
  idle: boolean
  /** The step of the cascade. */
  combo: number
  /** Cells; −1 for none. */
  selected: number
  cursor: number
  hint?: Move
  /** How far the selected gem is dragged. */
  shift?: Point
  /** From 1 to 0 after the warning that moves run out. */
  pulse: number
  tipT: number
  classicBest: number
}

export function makePainter(env: Env, counter: ReturnType<typeof makeCounter>) {
  const { ctx, text, W, H } = env
  const kit = makeStarLevels(env, BUTTONS)
  const { button } = kit
  const night = stops(ctx.createLinearGradient(0, 0, W, H), { 0: '#2a1240', 1: '#0c0716' })
  const frame = makeCanvas(SIDE + 40, SIDE + 40, paintFrame)

  function background(t: number) {
    ctx.fillStyle = night
    ctx.fillRect(0, 0, W, H)
    ctx.fillStyle = 'rgba(255,143,177,0.1)'
    for (let i = 0; i < 18; i++) {
      const x = ((137 * i + t * (8 + 4 * (i % 4))) % (W + 20)) - 10
      disc(ctx, x, (83 * i + 40) % H, 2 + (i % 3))
    }
  }

  function menu(t: number, stars: readonly number[], classicBest: number) {
    background(t)
    text('💎 GEM SWAP', W / 2, 44, 34, PINK)
    const { x, y, w, h } = CLASSIC_CARD
    button(CLASSIC_CARD, '')
    text('Classic', x + 28, y + 26, 26, '#fff', 'left')
    text('30 moves · score as much as you can', x + 28, y + 53, 15, '#ffc9da', 'left')
    text(`BEST ${classicBest}`, x + w - 28, y + h / 2, 22, GOLD, 'right')
    text('LEVELS — reach the target score before moves run out', W / 2, 172, 14, DIM)
    LEVELS.forEach(({ target }, i) => {
      const at = TILE(i)
      const earned = stars[i]
      const open = kit.open(i, stars[i - 1])
      const hot = inside(at, env.pointer.x, env.pointer.y)
      kit.tile(at, {
        fill: !open
          ? ['#221630', '#170f21']
          : earned
            ? [hot ? '#8f3566' : '#7a2a55', '#4a1636']
            : [hot ? '#4d2f6d' : '#3c2557', '#271839'],
        edge: earned ? 'rgba(255,143,177,0.6)' : 'rgba(255,255,255,0.1)',
      })
      const middle = at.x + at.w / 2
      if (open) {
        text(i + 1, middle, at.y + 21, 24)
        text(`🎯 ${target}`, middle, at.y + 43, 12, '#ffc9da')
        kit.stars(middle, at.y + 64, 8, 22, earned)
      } else text('🔒', middle, at.y + at.h / 2, 24, '#8a8096')
    })
  }

  function outline(cell: number, color: string, wide: number, inset: number) {
    const { x, y } = corner(GRID, cell)
    boxPath(ctx, x + inset, y + inset, CS - 2 * inset, CS - 2 * inset, 10)
    stroke(ctx, color, wide)
  }

  function marks({ selected, cursor, hint, idle }: Scene, t: number, playing: boolean) {
    if (selected >= 0) {
      const { x, y } = corner(GRID, selected)
      fillBox(ctx, x + 2, y + 2, CS - 4, CS - 4, 10, 'rgba(255,255,255,0.2)')
      outline(selected, '#fff', 3, 2)
    }
    if (idle && hint) {
      for (const cell of hint) outline(cell, `rgba(125,255,176,${0.65 + 0.35 * Math.sin(7 * t)})`, 3, 3)
    }
    if (cursor < 0 || !playing) return
    ctx.setLineDash([9, 6])
    outline(cursor, GOLD, 3, 4 + 1.5 * Math.sin(5 * t))
    ctx.setLineDash([])
  }

  function gems({ board, bodies, selected, hint, idle, shift }: Scene, t: number) {
    ctx.save()
    ctx.beginPath()
    ctx.rect(GRID.left - 4, GRID.top - 4, SIDE + 8, SIDE + 8)
    ctx.clip()
    board.gems.forEach((gem, cell) => {
      const { x, y, gone, land, wiggle } = bodies.get(gem)!
      let scale = gone < 0.3 ? 1 + gone : Math.max(0, 1.3 - 1.9 * (gone - 0.3))
      if (cell === selected) scale *= 1 + 0.06 * Math.sin(9 * t)
      if (idle && hint?.includes(cell)) scale *= 1 + 0.05 * Math.sin(7 * t)
      if (scale <= 0.03 || y <= -1.2) return
      const dragged = idle && cell === selected ? shift : undefined
      const squash = 0.12 * Math.sin(Math.PI * land)
      ctx.save()
      ctx.translate(
        GRID.left + CS * (x + 0.5) + (dragged?.x ?? 0) + 16 * wiggle * Math.sin(45 * wiggle),
        GRID.top + CS * (y + 0.5) + (dragged?.y ?? 0),
      )
      ctx.scale(scale * (1 + squash), scale * (1 - squash))
      drawGem(gem, t)
      ctx.restore()
    })
    ctx.restore()
  }

  function drawGem({ color, special }: Gem, t: number) {
    if (color === ANY) return rainbow(ctx, 0.9 * R, SIX, 2 * t)
    stamp(ctx, `gem ${color}`, 70, 76, c => paintGem(c, color))
    if (special === 'bomb') {
      ring(ctx, { x: 0, y: 1 }, 14 + 1.5 * Math.sin(6 * t), '#fff', 2.5)
      stamp(ctx, 'core', 32, 32, paintCore)
      disc(ctx, 10, -12, 3 + Math.sin(17 * t), GOLD)
    } else if (special) {
      if (special === 'column') ctx.rotate(Math.PI / 2)
      stamp(ctx, 'arrows', 60, 30, paintArrows)
    }
  }

  function progress({ target }: Level) {
    const most = GOALS[2] * target
    const score = env.getScore()
    const [x, y, w] = [PANEL_X - 88, 186, 176]
    fillBox(ctx, x, y, w, 12, 6, 'rgba(255,255,255,0.12)')
    if (score) fillBox(ctx, x, y, Math.max(12, w * Math.min(1, score / most)), 12, 6, PINK)
    GOALS.forEach((goal, i) => {
      star(ctx, x + (w * goal) / GOALS[2] - (i === 2 ? 8 : 0), y + 6, 9, score >= Math.round(goal * target))
    })
    text(`Target ${target}`, PANEL_X, 216, 15, '#ffc9da')
  }

  function panel(scene: Scene, t: number) {
    const { level, rules, movesLeft, pulse, combo, idle, classicBest } = scene
    text('GEM SWAP', PANEL_X, 62, 25, PINK)
    text(level < 0 ? 'CLASSIC' : `LEVEL ${level + 1}`, PANEL_X, 90, 16, '#e6d6f2')
    text('SCORE', PANEL_X, 122, 13, DIM)
    counter.draw(PANEL_X, 152, 36, '#ffe7f0')
    if (level < 0) text(`BEST ${Math.max(classicBest, env.getScore())}`, PANEL_X, 200, 18, GOLD)
    else progress(rules)

    text('MOVES', PANEL_X, 256, 13, DIM)
    const wobble = movesLeft > 0 && movesLeft <= 3 ? 3 * Math.sin(8 * t) : 0
    text(movesLeft, PANEL_X, 292, 42 + 14 * pulse + wobble, movesLeft <= 5 ? RED : '#fff')

    if (combo >= 2 && !idle) text(`Combo x${combo}`, PANEL_X, 396, 28, '#ffd166')
    else {
      const hints = ['4 in a row → line gem', 'L / T shape → bomb', '5 in a row → rainbow']
      hints.forEach((line, i) => {
        text(line, PANEL_X, 372 + 24 * i, 14, '#cdb9dd')
      })
    }
    button(BTN.hint, '💡 Hint', { size: 15 })
    button(BTN.menu, '☰ Menu', { size: 15 })
  }

  function play(scene: Scene, t: number, playing: boolean) {
    background(t)
    paste(ctx, frame, GRID.left - 20, GRID.top - 20)
    marks(scene, t, playing)
    gems(scene, t)
    panel(scene, t)
    if (!scene.idle || scene.tipT <= 0) return
    ctx.globalAlpha = Math.min(1, scene.tipT)
    fillBox(ctx, HELP.x, HELP.y, HELP.w, HELP.h, 12, 'rgba(10,5,18,0.85)')
    textIn(env, HELP.w - 20, 'Drag a gem onto a neighbour to make a line of 3+', MIDDLE.x, HELP.y + HELP.h / 2, 17)
    ctx.globalAlpha = 1
  }

  function result(t: number, { target }: Level, stars: number, next: boolean) {
    const content = () => {
      if (stars) text('Level clear!', W / 2, 196, 34, PINK)
      else text('So close!', W / 2, 196, 34, '#d5cfdb')
      kit.popIn(t, 268, stars)
      text(`${env.getScore()} / ${target} points`, W / 2, 334, 18)
    }
    kit.result(t, { at: RESULT, fill: '#2c1a40', edge: stars ? PINK : '#8a8096' }, content, [
      [RES.levels, '☰ Levels'],
      [RES.on, next ? 'Next ▶' : '↺ Retry', { active: true }],
    ])
  }

  return { menu, play, result, open: kit.open, refuse: kit.refuse }
}

/** The middle of a cell on the canvas. */
export const middle = (cell: number) => centre(GRID, cell)

/** The board's frame and the faint tints of its cells, 20 pixels around the board. */
function paintFrame(ctx: Ctx) {
  const rim = stops(ctx.createLinearGradient(0, 0, SIDE + 40, SIDE + 40), {
    0: '#8b4a86',
    0.5: '#4b2a66',
    1: '#7a3a70',
  })
  boxPath(ctx, 8, 8, SIDE + 24, SIDE + 24, 18)
  glowFill(ctx, rim, 'rgba(0,0,0,0.5)', 8)
  boxPath(ctx, 15, 15, SIDE + 10, SIDE + 10, 12)
  ctx.fillStyle = '#180d26'
  ctx.fill()
  for (let cell = 0; cell < N * N; cell++) {
    const [x, y] = [cell % N, Math.floor(cell / N)]
    ctx.fillStyle = (x + y) % 2 ? 'rgba(255,255,255,0.035)' : 'rgba(255,255,255,0.08)'
    fillBox(ctx, 20 + CS * x + 1, 20 + CS * y + 1, CS - 2, CS - 2, 9)
  }
}
