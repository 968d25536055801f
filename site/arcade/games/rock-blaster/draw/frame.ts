import type { Env } from '../../../contract'
import { at, type Ctx, disc, paste, ring } from '../../../kit/basics/draw'
import type { Point } from '../../../kit/basics/geometry'
import { glow } from '../../../kit/paint/light'
import type { Star } from '../../../kit/paint/stars'
import { H, W } from '../field'
import { type Bullet, type Drop, type Game, PU } from '../rules'
import { drawMine, drawSaucer, drawShip } from './cast'
import { drawHud } from './hud'
import { drawRock } from './rocks'
import { RING, type View } from './view'

export function drawGame(ctx: Ctx, game: Game, view: View) {
  const { ship, time, saucer } = game
  paste(ctx, view.sky, 0, 0)
  drawStars(ctx, view.stars)
  for (const rock of game.rocks) {
    everywhere(rock, 1.1 * rock.r, (x, y) => {
      if (rock.gold) glow(ctx, x, y, rock.r + 12 + 6 * Math.sin(6 * time), '#ffd84f')
      drawRock(ctx, rock, x, y)
    })
  }
  drawRings(ctx, view.rings)
  for (const mine of game.mines) everywhere(mine, 18, (x, y) => at(ctx, { x, y }, () => drawMine(ctx, mine)))
  for (const drop of game.drops) if (drop.life > 2 || Math.floor(8 * time) % 2 === 0) drawDrop(view.env, drop, time)
  if (saucer) at(ctx, saucer, () => drawSaucer(ctx, saucer.t))
  drawBullets(ctx, game.bullets)
  for (const { x, y } of game.ebullets) {
    glow(ctx, x, y, 11, '#ff6b81')
    disc(ctx, x, y, 3.5, '#ff6b81')
  }
  if (ship.dead <= 0 && (ship.inv <= 0 || Math.floor(8 * ship.inv) % 2)) {
    everywhere(ship, 24, (x, y) => at(ctx, { x, y }, () => drawShip(ctx, game, view.recoil)))
  }
  drawHud(ctx, game, view)
}

/** Draws what crosses an edge on the other side too, up to four times in a corner. */
function everywhere({ x, y }: Point, r: number, draw: (x: number, y: number) => void) {
  const places = (v: number, size: number) => [v, ...(v < r ? [v + size] : v > size - r ? [v - size] : [])]
  for (const px of places(x, W)) for (const py of places(y, H)) draw(px, py)
}

function drawStars(ctx: Ctx, stars: Star[]) {
  ctx.fillStyle = '#fff'
  for (const { x, y, depth } of stars) {
    const size = 0.8 + 1.5 * depth
    ctx.globalAlpha = 0.3 + 0.7 * depth
    ctx.fillRect(x, y, size, size)
  }
  ctx.globalAlpha = 1
}

function drawRings(ctx: Ctx, rings: View['rings']) {
  for (const { x, y, r, t } of rings) {
    const left = 1 - t / RING
    ctx.globalAlpha = 0.5 * left
    ring(ctx, { x, y }, r * (1.7 - 0.9 * left), '#fff', 1 + 3 * left)
  }
  ctx.globalAlpha = 1
}

function drawDrop({ ctx, text }: Env, { x, y, type }: Drop, time: number) {
  const { col } = PU[type]
  glow(ctx, x, y, 24, col)
  at(ctx, { x, y }, () => {
    ctx.rotate(2 * time)
    ctx.strokeStyle = col
    ctx.lineWidth = 2.5
    ctx.strokeRect(-9, -9, 18, 18)
  })
  text(type, x, y + 1, 12, '#fff')
}

function drawBullets(ctx: Ctx, bullets: Bullet[]) {
  ctx.strokeStyle = 'rgba(120,240,255,0.6)'
  ctx.lineWidth = 2.4
  ctx.lineCap = 'round'
  ctx.beginPath()
  for (const { x, y, vx, vy } of bullets) {
    ctx.moveTo(x, y)
    ctx.lineTo(x - 0.025 * vx, y - 0.025 * vy)
  }
  ctx.stroke()
  ctx.lineCap = 'butt'
  for (const { x, y } of bullets) {
    glow(ctx, x, y, 10, '#48dbfb')
    disc(ctx, x, y, 2.4, '#fff')
  }
}
