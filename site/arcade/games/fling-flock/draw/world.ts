import { type Ctx, disc, fillBox, line } from '../../../kit/basics/draw'
import { curPull, MAX_PULL, preview, SLING } from '../sim/aim'
import type { Body, Point } from '../sim/body'
import { ZOOM } from '../sim/camera'
import type { Game } from '../sim/game'
import { PUFFS, type PuffType } from '../sim/puffs'
import { waitingX } from '../sim/rules'
import { drawGround, enterWorld, type Scenery } from './backdrop'
import { drawBlob, drawBlock, drawBoulder, drawStatic } from './bodies'
import { drawParts, drawPops } from './particles'
import { drawPuff } from './puff'
import { curve, ovals } from './tools'

const WOOD = { dark: '#6b4021', light: '#a06a3a' }
const BAND = '#4a2415'
const BACK = { x: SLING.x + 16, y: SLING.y - 4 }
const FRONT = { x: SLING.x - 16, y: SLING.y - 4 }

export function drawWorld(ctx: Ctx, game: Game, scenery: Scenery) {
  const { bodies } = game.world
  ctx.save()
  enterWorld(ctx, game.cam)
  drawGround(ctx, scenery, game.cam)
  drawTrails(ctx, game)
  drawSling(ctx, false)
  drawWaiting(ctx, game)
  if (game.loaded) drawLoaded(ctx, game, game.loaded)
  else {
    line(ctx, BAND, 5, BACK.x, BACK.y, FRONT.x, FRONT.y)
    drawSling(ctx, true)
  }
  for (const b of bodies) if (b.static && !b.ground) drawStatic(ctx, b)
  for (const b of bodies) {
    if (b.kind === 'boulder') drawBoulder(ctx, b)
    else if (b.kind === 'block' || b.kind === 'tnt') drawBlock(ctx, b, game.time)
  }
  const puffs = bodies.filter(b => b.puff)
  for (const b of bodies)
    if (b.blob)
      drawBlob(
        ctx,
        b,
        puffs.some(puff => threatens(puff, b)),
        game.time,
      )
  for (const { puff, x, y, a, vx, vy } of puffs) {
    const { type, hit } = puff!
    const pose = { mood: hit ? 'hurt' : 'fly', angle: hit ? a : 0, look: Math.atan2(vy, vx), time: game.time } as const
    drawPuff(ctx, x, y, type, pose)
  }
  drawParts(ctx, game.parts)
  drawPops(ctx, game.pops, ZOOM)
  ctx.restore()
}

const threatens = ({ x, y, puff }: Body, blob: Body) =>
  !puff!.hit && Math.abs(x - blob.x) < 320 && Math.abs(y - blob.y) < 260

/** The last flight stays faintly in the air, to aim by. */
function drawTrails(ctx: Ctx, { trail, oldTrail }: Game) {
  ovals(ctx, oldTrail, ({ x, y }) => [x, y, 2, 2], 'rgba(255,255,255,0.35)')
  const size = (i: number) => (i % 3 ? 2 : 3.5)
  ovals(ctx, trail, ({ x, y }, i) => [x, y, size(i), size(i)], 'rgba(255,255,255,0.8)')
}

function drawWaiting(ctx: Ctx, { queue, mode, time }: Game) {
  queue.forEach((type, i) => {
    const eager = i === 0 && (mode === 'aim' || mode === 'fly')
    const hop = eager ? 6 * Math.abs(Math.sin(5 * time)) : 2 * Math.abs(Math.sin(2 * time + i))
    drawPuff(ctx, waitingX(i), -PUFFS[type].r - hop, type, { mood: 'idle', time })
  })
}

function drawLoaded(ctx: Ctx, { aim, mode, time }: Game, type: PuffType) {
  const { r } = PUFFS[type]
  const pull = curPull(aim)
  const stretch = Math.hypot(pull.x, pull.y) / MAX_PULL
  const x = SLING.x + pull.x
  const y = SLING.y + pull.y + (stretch ? 0 : 1.5 * Math.sin(3 * time))
  if (mode === 'aim' && (aim.aiming || aim.kbAim)) drawTrajectory(ctx, pull, stretch)
  band(ctx, BACK, x - 6, y, stretch)
  drawPuff(ctx, x, y, type, { mood: stretch > 0.05 ? 'aim' : 'idle', look: Math.atan2(-pull.y, -pull.x), time })
  fillBox(ctx, x - r - 6, y - 7, 10, 14, 3, '#3b1e12')
  drawSling(ctx, true)
  band(ctx, FRONT, x - r - 2, y, stretch)
}

/** Thinner the further it is pulled. */
function band(ctx: Ctx, from: Point, x: number, y: number, stretch: number) {
  ctx.lineCap = 'round'
  line(ctx, BAND, Math.max(3, 8 - 4.5 * stretch), from.x, from.y, x, y)
}

function drawTrajectory(ctx: Ctx, pull: Point, stretch: number) {
  for (const { x, y, fade } of preview(pull)) {
    ctx.globalAlpha = 0.25 + 0.7 * fade * stretch
    disc(ctx, x, y, 2 + 3.5 * fade, '#fff')
  }
  ctx.globalAlpha = 1
}

/** The puff sits between the back arm and the front arm. */
function drawSling(ctx: Ctx, front: boolean) {
  const { x, y } = SLING
  ctx.lineCap = 'round'
  if (front) {
    curve(ctx, [x, y + 46, x - 18, y + 28, x - 16, y - 6], 10, WOOD.dark)
    line(ctx, '#3b1e12', 5, x - 5, y + 50, x + 5, y + 50)
  } else {
    line(ctx, WOOD.dark, 13, x, 0, x, y + 44)
    curve(ctx, [x, y + 46, x + 18, y + 28, x + 16, y - 6], 10, WOOD.dark)
    line(ctx, WOOD.light, 4, x - 3, -4, x - 3, y + 46)
  }
}
