/*
 * Puts each frame together from the backdrop, the figures and the panels on top, and keeps the
 * little state that only the picture needs. advanceView moves that state on by dt, and drawGame
 * then reads it along with the game. Painting runs from back to front, so the order of calls
 * decides what hides what. The select screen shares the backdrop and splats but skips all the
 * rest.
 */
import type { Env } from '../../../contract'
import { type Ctx, disc, fillBox, ring, roundLine, stroke } from '../../../kit/basics/draw'
import type { Rect } from '../../../kit/basics/geometry'
import { drawSnow, type Flake, makeSnow } from '../../../kit/paint/snow'
import { helpStrip } from '../../../kit/play/hud'
import { closing } from '../../../kit/play/pace'
import { G, type Game, GY, HAND, HEARTS, launch, MAXW, W } from '../rules'
import { drawBall, drawCocoa, drawKid, drawPlayer } from './cast'
import { drawBackdrop, drawForts, drawSplat, drawWall, fall } from './scenery'

const H = 600
const GOLD = '#ffd84a'
const BUTTON: Rect = { x: 12, y: 526, w: 100, h: 62 }
const HELP = [
  'Hold & release to throw (aim with pointer or ←/→ + Space).',
  'Hold DUCK / ↓ to hide. Hit the cocoa for +1 ❤',
]
/** The snowballs of the select screen. */
export const WAVES: Rect[] = Array.from({ length: MAXW }, (_, i) => {
  // Four to a row: index 5 is the second in the second row, at (280, 345), and bears the number 6.
  return { x: 130 + 150 * (i % 4), y: 225 + 120 * Math.floor(i / 4), w: 90, h: 90 }
})

/** What only the screen knows. */
export type View = {
  t: number
  /**
   * Runs down in play only, so time on the select screen doesn't use up the help.
   */
  hintT: number
  snow: Flake[]
  /** How far the player has ducked, from 0 to 1. */
  low: number
}

export const makeView = (env: Env): View => ({ t: 0, hintT: 7, snow: makeSnow(env, 90, 3.5), low: 0 })

/** The button's corner of the screen: a thumb needs more room than the button takes. */
export const inDuck = (x: number, y: number) => x < 120 && y > 515

export function advanceView(view: View, env: Env, { ducking, mode }: Game, dt: number) {
  view.t += dt
  if (mode === 'play') view.hintT -= dt
  // Covers a share of the gap that is left, so the player sinks and rises smoothly instead of
  // jumping between 0 and 1.
  view.low += (Number(ducking) - view.low) * closing(20, dt)
  fall(view.snow, view.t, dt, env)
}

export function drawGame(ctx: Ctx, env: Env, game: Game, view: View, picker: { sel: number; open: () => number }) {
  drawBackdrop(ctx)
  for (const splat of game.splats) drawSplat(ctx, splat)
  if (game.mode === 'select') return drawSelect(ctx, env, picker)
  // Throwers come before the mounds and the player before the wall, so that each is hidden by its
  // own cover.
  drawThrowers(ctx, game)
  drawForts(ctx)
  if (game.cocoa) drawCocoa(ctx, game.cocoa, view.t)
  drawPlayer(ctx, game, view.low, view.t)
  drawWall(ctx)
  for (const ball of game.balls) {
    // A smear of snow behind what flies fast.
    ctx.fillStyle = 'rgba(255,255,255,0.5)'
    // Each disc lies where the ball was 0.011 seconds earlier than the one before, and is smaller:
    // the fourth has a fifth of the radius.
    for (let i = 1; i < 5; i++)
      disc(ctx, ball.x - 0.011 * i * ball.vx, ball.y - 0.011 * i * ball.vy, ball.r * (1 - i / 5))
    drawBall(ctx, ball.x, ball.y, ball.r)
  }
  if (game.charging) drawPreview(ctx, game)
  drawSnow(ctx, view.snow)
  drawDuck(ctx, env, game.ducking)
  drawHud(ctx, env, game)
  drawCard(ctx, env, game)
  for (const [i, line] of HELP.entries()) helpStrip(env, view.hintT, line, H - 62 + 32 * i, 14)
}

function drawThrowers(ctx: Ctx, { enemies }: Game) {
  ctx.save()
  ctx.beginPath()
  // Nothing of a thrower may show below the mound's foot.
  ctx.rect(0, 0, W, GY - 4)
  ctx.clip()
  for (const enemy of enemies) {
    // `vis` lifts the hat from 434 at 0 to 349 at 1.
    if (enemy.state !== 'hidden') drawKid(ctx, enemy.x, 434 - 85 * enemy.vis, enemy, enemy.flinch)
  }
  ctx.restore()
}

/** The first part of the way that the ball would take. */
function drawPreview(ctx: Ctx, game: Game) {
  const { vx, vy } = launch(game)
  for (let k = 1; k <= 9; k++) {
    const t = 0.048 * k
    const x = HAND.x + vx * t
    // Start speed plus half of gravity's pull, the usual path of a throw. It has to match how
    // balls really fly, or the dots mislead the player.
    const y = HAND.y + (vy + (G * t) / 2) * t
    disc(ctx, x, y, 4.2 - 0.2 * k, 'rgba(25,60,115,0.55)')
    disc(ctx, x, y, 3 - 0.2 * k, '#ffffff')
  }
}

function drawDuck(ctx: Ctx, { text }: Env, lit: boolean) {
  const { x, y, w, h } = BUTTON
  fillBox(ctx, x, y, w, h, 16, lit ? GOLD : 'rgba(30,60,110,0.72)')
  stroke(ctx, lit ? '#ffffff' : 'rgba(255,255,255,0.6)', 2.5)
  const ink = lit ? '#4a3200' : '#ffffff'
  text('DUCK', x + w / 2, y + 24, 20, ink)
  roundLine(ctx, ink, 3.5, x + w / 2 - 9, y + 42, x + w / 2, y + 50, x + w / 2 + 9, y + 42)
}

function drawHud(ctx: Ctx, { text }: Env, { wave, hp, kills, need, power }: Game) {
  ctx.fillStyle = 'rgba(18,42,84,0.82)'
  ctx.fillRect(0, 0, W, 44)
  text('SNOW TOSS', 16, 23, 18, '#bfe3ff', 'left')
  text(`Wave ${wave}/${MAXW}`, 150, 23, 17, '#fff', 'left')
  for (let i = 0; i < HEARTS; i++) {
    const left = i < hp
    text(left ? '❤' : '♡', 272 + 27 * i, 23, 22, left ? '#ff5f6d' : 'rgba(255,255,255,0.45)')
  }
  text(`Hits ${kills}/${need}`, 420, 23, 17, '#fff', 'left')
  text('Power', 590, 23, 14, '#bfe3ff', 'right')
  fillBox(ctx, 600, 14, 184, 17, 8, 'rgba(0,0,0,0.4)')
  // An empty bar would still paint its rounded ends.
  if (power <= 0) return
  // Leaves a rim of 2 pixels: power 0.9 fills 162 of 180 and is red.
  fillBox(ctx, 602, 16, 180 * power, 13, 6, power > 0.8 ? '#ff5a4a' : GOLD)
}

function drawCard(ctx: Ctx, { text }: Env, { banner, wave, need }: Game) {
  if (banner <= 0) return
  const advice =
    wave >= 5
      ? 'Helmets take two hits — aim for the head!'
      : wave >= 3
        ? 'Snowmen take two hits'
        : `Hit ${need} throwers`
  // The card is solid until `banner` falls below 0.5, then fades: 0.25 gives half.
  ctx.globalAlpha = Math.min(1, 2 * banner)
  fillBox(ctx, W / 2 - 215, 130, 430, 104, 20, 'rgba(18,42,84,0.8)')
  stroke(ctx, 'rgba(255,255,255,0.55)', 2)
  text(`WAVE ${wave}`, W / 2, 168, 42)
  text(advice, W / 2, 208, 18, GOLD)
  // Without this, all that is drawn later would be faded too.
  ctx.globalAlpha = 1
}

function drawSelect(ctx: Ctx, { text }: Env, { sel, open }: { sel: number; open: () => number }) {
  ctx.fillStyle = 'rgba(14,32,68,0.62)'
  ctx.fillRect(0, 0, W, H)
  text('SNOW TOSS', W / 2, 100, 56)
  text('Pick a wave', W / 2, 160, 22, '#cfe8ff')
  // Waves open from the first on: a count of 3 locks index 3 and above.
  const count = open()
  WAVES.forEach(({ x, y, w, h }, i) => {
    const mid = { x: x + w / 2, y: y + h / 2 }
    const locked = i >= count
    if (locked) ctx.globalAlpha = 0.5
    drawBall(ctx, mid.x, mid.y, 40)
    // Only the ball is dimmed; the lock on it stays clear.
    ctx.globalAlpha = 1
    text(locked ? '🔒' : i + 1, mid.x, mid.y + 1, locked ? 24 : 34, '#24508c')
    // Leaves this snowball only; the loop goes on to the next.
    if (i !== sel) return
    ring(ctx, mid, 46, GOLD, 5)
  })
  text('Click a snowball, or ←/→ and Space', W / 2, 500, 18, '#cfe8ff')
}
