import type { Env } from '../../../contract'
import { at, type Ctx, fillBox, makeCanvas, type Picture, paste, stroke, upright } from '../../../kit/basics/draw'
import { textIn } from '../../../kit/basics/text'
import { stamp } from '../../../kit/paint/stamp'
import { type Best, helpStrip } from '../../../kit/play/hud'
import { CRATE, cellsOf, DIRS } from '../board'
import { type Flame, type Game, type ItemKind, living, uncovered } from '../rules'
import { drawBlob, drawBomb, drawExit, drawFlame, drawPlayer, paintTile } from './figures'
import { paintCrate, paintGround, paintSoot, px, py, TOP } from './ground'

const HINT = 'Move: arrows/WASD · Bomb: Space (or tap yourself) · then run around a corner!'
const SIGNS: Record<ItemKind, string> = { bomb: '💣', range: '🔥', speed: '👟' }

/** What only the screen knows; times in seconds. */
export type View = {
  env: Env
  t: number
  banner: number
  hintT: number
  best: Best
  ground: Picture
  /** How far the player had walked a frame ago. */
  walked: number
  walking: boolean
}

export function makeView(env: Env, best: Best): View {
  const ground = makeCanvas(env.W, env.H)
  return { env, t: 0, banner: 0, hintT: 6, best, ground, walked: 0, walking: false }
}

export function startLevel(view: View, { grid, level }: Game) {
  view.ground = paintGround(grid, level)
  view.banner = 2
}

export function advanceView(view: View, { player }: Game, dt: number) {
  view.t += dt
  view.banner -= dt
  view.hintT -= dt
  view.walking = player.walked !== view.walked
  view.walked = player.walked
}

export function blacken({ ground }: View, { c, r, arms }: Flame) {
  const ctx = ground.ctx
  paintSoot(ctx, { c, r }, 0.3)
  DIRS.forEach((dir, i) => {
    for (let n = 1; n <= arms[i]; n++) paintSoot(ctx, { c: c + n * dir.x, r: r + n * dir.y }, 0.11)
  })
}

export function drawGame(ctx: Ctx, game: Game, view: View) {
  const { t, env } = view
  const { exit, items, player } = game
  const atCell = (x: number, y: number, draw: () => void) => at(ctx, { x: px(x), y: py(y) }, draw)
  paste(ctx, view.ground, 0, 0)
  if (uncovered(game, exit)) {
    atCell(exit.c, exit.r, () => {
      drawExit(ctx, exit.open, t)
      env.text(exit.open ? '⬇' : '✖', 0, 1, 19, exit.open ? '#fff' : '#c6cad4')
    })
  }
  for (const { c, r, k, shown } of items) {
    if (!shown) continue
    atCell(c, r + 0.05 * Math.sin(4 * t + c), () => {
      stamp(ctx, 'item', 40, 40, paintTile)
      env.text(SIGNS[k], 0, 1, 17)
    })
  }
  for (const { c, r } of cellsOf(game.grid, CRATE)) stamp(ctx, 'crate', 48, 48, paintCrate, px(c), py(r))
  for (const bomb of game.bombs) atCell(bomb.c, bomb.r, () => drawBomb(ctx, bomb))
  for (const flame of game.flames) atCell(flame.c, flame.r, () => drawFlame(ctx, flame))
  const hidden = (game.deadT > 0 || player.inv > 0) && Math.floor(12 * t) % 2 === 1
  const actors = living(game).map(blob => ({ ...blob, draw: () => drawBlob(ctx, blob, t) }))
  const me = { x: player.x, y: player.y, draw: () => drawMe(ctx, game, view) }
  // Who stands lower stands in front.
  for (const { x, y, draw } of [...actors, ...(hidden ? [] : [me])].sort((a, b) => a.y - b.y)) atCell(x, y, draw)
  drawHud(ctx, game, view)
}

/** On his way down the exit he turns and shrinks. */
function drawMe(ctx: Ctx, { player, clearT }: Game, { walking, t }: View) {
  if (clearT > 0) {
    const size = Math.max(0, (clearT - 1) / 0.8)
    ctx.scale(size, size)
    ctx.rotate(5 * (1 - size))
  }
  drawPlayer(ctx, player, walking, t)
}

function drawHud(ctx: Ctx, game: Game, view: View) {
  const { env, banner, best, hintT } = view
  const { W, H, text } = env
  stamp(ctx, 'hud', W, TOP, own => paintStrip(own, W), W / 2, TOP / 2)
  textIn(env, 150, 'BLAST MAZE', 16, 31, 22, '#ff8a5d', 'left')
  text(`Level ${game.level}`, 178, 31, 17, '#fff', 'left')
  text(`💣 ${game.maxBombs}`, 299, 31, 17)
  text(`🔥 ${game.range}`, 364, 31, 17)
  text(`👟 ${game.speedLv}`, 429, 31, 17)
  text(`Blobs ${living(game).length}`, 518, 31, 17, '#a6f07e')
  text('♥'.repeat(game.lives), W - 16, 31, 25, '#ff5a6e', 'right')
  if (banner > 0) {
    ctx.globalAlpha = Math.min(1, 1.5 * banner)
    fillBox(ctx, W / 2 - 170, 260, 340, 100, 18, 'rgba(20,20,44,0.86)')
    stroke(ctx, '#ff8a5d', 3)
    text(`LEVEL ${game.level}`, W / 2, 299, 40)
    text(`Best: level ${Math.max(best.value, game.level)}`, W / 2, 336, 16, '#ffd84f')
    ctx.globalAlpha = 1
  }
  if (game.level === 1) helpStrip(env, hintT, HINT, H - 20, 15)
}

function paintStrip(ctx: Ctx, w: number) {
  ctx.translate(-w / 2, -TOP / 2)
  ctx.fillStyle = upright(ctx, 0, TOP, '#343a60', '#1b1e36')
  ctx.fillRect(0, 0, w, TOP)
  ctx.fillStyle = '#ff5d3d'
  ctx.fillRect(0, TOP - 3, w, 3)
  ctx.fillStyle = 'rgba(8,10,24,0.45)'
  for (const [x, width] of [
    [266, 194],
    [470, 96],
  ]) {
    fillBox(ctx, x, 14, width, 32, 16)
  }
}
