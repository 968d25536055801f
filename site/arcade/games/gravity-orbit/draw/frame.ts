/*
 * Paints a running game and keeps the `View`, the timers and the trail that the rules know nothing
 * of. `showLevel` resets the view for a level, `advance` ages it, and the painter only reads it.
 * Each frame goes from the sky through the world and the fade to the heads-up display, so the
 * texts stay readable while the picture is dark. The world is drawn in its own coordinates, moved
 * by the camera; fade and texts use those of the screen.
 */
import type { Env } from '../../../contract'
import { at, type Ctx, fillBox, line, polygon, stroke, upright } from '../../../kit/basics/draw'
import { plural } from '../../../kit/basics/number'
import { drawTrail, follow, glow, type Trail } from '../../../kit/paint/light'
import { stamp } from '../../../kit/paint/stamp'
import { helpStrip } from '../../../kit/play/hud'
import { FLIGHT, type Game, LIVES, tangent } from '../rules'
import { PARKING } from '../system'
import { makeSpace } from './space'
import { drawDust, drawPlanet, drawRock } from './worlds'

const HINT = 'Tap / Space to break orbit along the dotted line — pass near the next planet to be captured!'

const BANNER = 1.8
const FADE = 0.35

/** What only the screen knows; times in seconds. */
export type View = {
  banner: number
  hintT: number
  /** Where the ship has been in the world. */
  trail: Trail
}

export const makeView = (): View => ({ banner: 0, hintT: 0, trail: [] })

/** The banner, and on the first level the help. */
export function showLevel(view: View, level: number) {
  // The old trail is dropped because its points belong to the system just left.
  Object.assign(view, { banner: BANNER, hintT: level === 1 ? 7 : 0, trail: [] })
}

export function advance(view: View, { ship, t }: Game, dt: number) {
  // Both timers run on below zero; the code that reads them treats that as finished.
  view.banner -= dt
  view.hintT -= dt
  if (!ship.dead) follow(view.trail, ship, t, 0.43)
}

/** Pixels of the dotted line: the farther the journey, the less help. */
const aim = (level: number) => (level <= 3 ? 260 : level <= 7 ? 150 : 80)

/**
 * The nose points along positive x, so turning by the heading is enough to aim the ship.
 */
function paintShip(own: Ctx) {
  polygon(own, '#ff5d73', -3, -5, -13, -12, -10, -3)
  polygon(own, '#c93a55', -3, 5, -13, 12, -10, 3)
  polygon(own, upright(own, -8, 8, '#ffffff', '#9fb0e6'), 17, 0, -2, -7, -11, -5, -8, 0, -11, 5, -2, 7)
  polygon(own, '#2a3a7c', 9, 0, 2, -3.2, -2, 0, 2, 3.2)
  polygon(own, '#8fe6ff', 7.5, -0.6, 2, -2.6, -0.5, -0.6)
}

export function makePainter(env: Env) {
  const { ctx, text, W, H } = env
  const drawSpace = makeSpace(env)

  function ship({ ship: s, level, invT, t }: Game) {
    const way = tangent(s)
    // In orbit the nose follows the same tangent that `launch` uses, so it doesn't jump when the
    // ship leaves.
    const heading = s.fly ? Math.atan2(s.vy, s.vx) : Math.atan2(way.y, way.x)
    if (!s.fly) {
      const far = aim(level)
      ctx.setLineDash([4, 9])
      // A falling offset makes the dashes run away from the ship, 40 pixels a second.
      ctx.lineDashOffset = -40 * t
      const color = 'rgba(200,225,255,0.75)'
      line(ctx, color, 2.5, s.x + 20 * way.x, s.y + 20 * way.y, s.x + far * way.x, s.y + far * way.y)
      // The dash pattern stays with the context and would break up later strokes.
      ctx.setLineDash([])
    }
    // While safe, the ship is left out in every other twelfth of a second. The dotted line is
    // already drawn by then and doesn't blink.
    if (invT > 0 && Math.floor(12 * t) % 2) return
    at(ctx, s, () => {
      ctx.rotate(heading)
      ctx.scale(1.15, 1.15)
      // Two sines of different speed make an uneven flicker: 11 to 23 long in flight, 2 to 14 in
      // orbit.
      const flame = (s.fly ? 17 : 8) + 4 * Math.sin(60 * t) + 2 * Math.sin(97 * t)
      glow(ctx, -12, 0, s.fly ? 20 : 13, '#ffa040')
      for (const [color, half, length] of [
        ['#ff8a3a', 4, flame],
        ['#fff2b8', 2.2, 0.6 * flame],
      ] as const) {
        polygon(ctx, color, -9, -half, -9 - length, 0, -9, half)
      }
      stamp(ctx, 'ship', 40, 30, paintShip)
    })
  }

  function world(game: Game, { trail }: View) {
    const { planets, rocks, dust, camY, t } = game
    // `reach` widens the screen by what a thing may paint around its middle, so nothing pops in or
    // out at the edge.
    const seen = (y: number, reach: number) => y > camY - reach && y < camY + H + reach
    at(ctx, { x: 0, y: -camY }, () => {
      for (const planet of planets) {
        if (!seen(planet.y, 150)) continue
        at(ctx, planet, () => drawPlanet(ctx, planet, t))
        // Stands outside the planet's own `at`, so it needs world coordinates.
        if (planet.goal) text('GOAL', planet.x, planet.y - planet.r - PARKING / 2 - 8, 18, '#ffe9a0')
      }
      // Adding `x` to the time keeps the grains from pulsing in step.
      for (const grain of dust) if (!grain.got && seen(grain.y, 20)) at(ctx, grain, () => drawDust(ctx, t + grain.x))
      for (const rock of rocks) if (seen(rock.y, 40)) at(ctx, rock, () => drawRock(ctx, rock))
      drawTrail(ctx, trail, 9, '#8fc7ff')
      if (!game.ship.dead) ship(game)
    })
  }

  /** Out of one system and into the next. */
  function fade({ state, clearT }: Game, { banner }: View) {
    // At the end of a level only the last 0.35 seconds darken: with `clearT` at 0.7 this gives −1,
    // at 0.175 it gives 0.5. The next level starts with a full `banner`, so at 1, and is clear
    // again 0.35 seconds later.
    const dark = state === 'clear' ? 1 - clearT / FADE : 1 - (BANNER - banner) / FADE
    if (dark <= 0) return
    // After the last system `clearT` stays at or below zero, so the value can pass 1 and the
    // screen stays dark.
    ctx.fillStyle = `rgba(5,3,15,${Math.min(1, dark)})`
    ctx.fillRect(0, 0, W, H)
  }

  function headsUp({ level, lives, planets, rocks, ship: s }: Game, { banner, hintT }: View) {
    fillBox(ctx, 10, 10, 330, 36, 12, 'rgba(6,5,20,0.7)')
    text(`Level ${level}`, 24, 29, 17, '#c9d0ff', 'left')
    text(`Planet ${s.home + 1}/${planets.length}`, 112, 29, 17, '#fff', 'left')
    for (let i = 0; i < LIVES; i++) text(i < lives ? '🚀' : '·', 256 + 30 * i, 29, 18, '#8f98c8')
    // The countdown starts at 1.6 seconds. A lost ship keeps `fly` and `flyT` until it is parked
    // again, so the text stands still during that pause.
    if (s.fly && s.flyT > 1.8) {
      text(`Drifting… ${Math.max(0, FLIGHT - s.flyT).toFixed(1)}s`, W / 2, H - 30, 22, '#ff9db0')
    }
    if (banner > 0) {
      // Opaque until half a second is left, then fading out.
      ctx.globalAlpha = Math.min(1, 2 * banner)
      fillBox(ctx, W / 2 - 190, 446, 380, 92, 18, 'rgba(10,8,34,0.82)')
      stroke(ctx, '#7b8cff', 2)
      text(`LEVEL ${level}`, W / 2, 479, 36, '#fff')
      text(`${planets.length} planets • ${plural(rocks.length, 'asteroid')}`, W / 2, 515, 18, '#c9d0ff')
      ctx.globalAlpha = 1
    }
    helpStrip(env, hintT, HINT, H - 32, 16)
  }

  return {
    space: drawSpace,
    game(game: Game, view: View) {
      drawSpace(game.camY, game.t)
      world(game, view)
      fade(game, view)
      headsUp(game, view)
    },
  }
}
