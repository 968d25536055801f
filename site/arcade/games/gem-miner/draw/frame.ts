import type { Env } from '../../../contract'
import { at, type Ctx, type Picture, painted, paste, stops, upright } from '../../../kit/basics/draw'
import { stamp } from '../../../kit/paint/stamp'
import { helpStrip } from '../../../kit/play/hud'
import type { Dir } from '../../../kit/play/steer'
import { COLS, LEVELS, ROWS } from '../levels'
import type { Game } from '../rules'
import { drawBoulder, drawCrawler, drawExit, drawGem, drawMiner } from './figures'
import { paintBrick, px, py, TOP } from './ground'

const HINT = "Dig with arrows/WASD (or hold toward a spot). Don't stand under falling rocks! R = restart"

/** What only the screen knows: its clock, the seconds that the help still shows, and the cave as far as it is dug. */
export type View = { t: number; hintT: number; ground: Picture }

export function drawCave(ctx: Ctx, game: Game, { t, hintT, ground }: View, env: Env) {
  const { grid, slide, miner, crawlers, open } = game
  /** Everyone glides from the last cell to the next while the step lasts. */
  const gliding = (c: number, r: number, by: Dir | undefined, draw: (x: number) => void) => {
    const x = c - (by?.x ?? 0) * slide
    at(ctx, { x: px(x), y: py(r - (by?.y ?? 0) * slide) }, () => draw(x))
  }
  paste(ctx, ground, 0, 0)
  for (let r = 0; r < ROWS; r++) {
    for (let c = 0; c < COLS; c++) {
      const { k, by } = grid[r][c]
      if (k === 'w') stamp(ctx, 'brick', 40, 40, paintBrick, px(c), py(r))
      if (k === '*') gliding(c, r, by, () => drawGem(ctx, c, r, t))
      if (k === 'o') gliding(c, r, by, x => drawBoulder(ctx, x))
      if (k !== 'X') continue
      gliding(c, r, by, () => drawExit(ctx, open, t))
      env.text(open ? '⬆' : '🔒', px(c), py(r) + 2, open ? 20 + 2 * Math.sin(5 * t) : 16)
    }
  }
  for (const { c, r, by, alive } of crawlers) {
    if (alive) gliding(c, r, by, () => drawCrawler(ctx, by?.x ?? 0, by?.y ?? 0, t))
  }
  if (game.deadT <= 0 || Math.floor(10 * t) % 2 === 0) {
    gliding(miner.c, miner.r, miner.by, () => drawMiner(ctx, game.facing, miner.by ? slide : 0, t))
  }
  const by = { x: miner.by?.x ?? 0, y: miner.by?.y ?? 0 }
  drawDark(ctx, px(miner.c - by.x * slide), py(miner.r - by.y * slide), env)
  drawHud(ctx, game, env)
  helpStrip(env, hintT, HINT, env.H - 20, 14)
}

/** Painted small and stretched: it has no edge that could blur. */
const dark = painted(200, 150, ctx => {
  ctx.fillStyle = stops(ctx.createRadialGradient(100, 75, 14, 100, 75, 80), {
    0: 'rgba(8,6,20,0)',
    1: 'rgba(8,6,20,0.42)',
  })
  ctx.fillRect(0, 0, 200, 150)
})

/** The farther from the miner's lamp, the darker. */
function drawDark(ctx: Ctx, x: number, y: number, { W, H }: Env) {
  paste(ctx, dark(), x - W, y - H, 2 * W, 2 * H)
}

function drawHud(ctx: Ctx, { cave, gems, time, lives }: Game, { text, W }: Env) {
  const { name, need } = LEVELS[cave]
  const seconds = Math.ceil(time)
  stamp(
    ctx,
    'strip',
    W,
    TOP,
    own => {
      own.fillStyle = upright(own, -TOP / 2, TOP / 2, '#2c3354', '#171a30')
      own.fillRect(-W / 2, -TOP / 2, W, TOP)
      own.fillStyle = '#45c4ff'
      own.fillRect(-W / 2, TOP / 2 - 2, W, 2)
    },
    W / 2,
    TOP / 2,
  )
  text('GEM MINER', 14, 20, 19, '#7dd8ff', 'left')
  text(`L${cave + 1} ${name}`, 156, 20, 16, '#fff', 'left')
  text(`💎 ${gems} / ${need}`, 420, 20, 17, gems >= need ? '#7dff9b' : '#fff')
  text(`⏱ ${seconds}`, 560, 20, 17, seconds < 20 ? '#ff6a6a' : '#fff')
  text('♥'.repeat(lives), W - 14, 20, 22, '#ff5a6e', 'right')
}
