/*
 * Draws a frame of the lunar lander and keeps the effects that the game itself doesn't need:
 * twinkling stars, exhaust sparks and dust. `makeView` creates that state, `advance` moves it on
 * by dt, and `draw` paints it with the game on top of the sky and ground. Movement belongs in
 * `advance`; `draw` changes nothing in the View but the stored picture of the ground. Flicker and
 * twinkling are worked out from `t`, so they freeze when `advance` isn't called.
 */
import type { Env } from '../../../contract'
import { type Ctx, line, type Picture, paste } from '../../../kit/basics/draw'
import type { Point } from '../../../kit/basics/geometry'
import { TAU } from '../../../kit/basics/number'
import { glow } from '../../../kit/paint/light'
import { helpStrip } from '../../../kit/play/hud'
import { groundAt, H, type Moon, W } from '../moon'
import { FOOT, type Game, podY, toWorld } from '../rules'
import { drawPanels, drawWarning } from './hud'
import { drawFlame, drawLander } from './lander'
import { drawPad, drawPlanet, drawPod, drawSky, PAD_COLORS, paintMoon } from './scene'

type Part = Point & { vx: number; vy: number; life: number; color: string }

/** What only the screen knows; times in seconds. */
export type View = {
  t: number
  /**
   * Counts down and goes on below 0; `helpStrip` gets it as it is.
   */
  hintT: number
  /** Exhaust and the dust it raises. */
  parts: Part[]
  stars: (Point & { size: number; ph: number })[]
  /** The painted ground of the moon it was painted for. */
  ground?: { moon: Moon; picture: Picture }
}

export function makeView({ rand }: Env): View {
  // Stars keep to the upper 70% of the screen, and `ph` sets each one's twinkle off from the
  // others.
  const star = () => ({ x: rand(0, W), y: rand(0, 0.7 * H), size: rand(0.4, 2), ph: rand(0, TAU) })
  return { t: 0, hintT: 0, parts: [], stars: Array.from({ length: 110 }, star) }
}

export function advance(view: View, game: Game, dt: number, env: Env) {
  view.t += dt
  view.hintT -= dt
  for (const part of view.parts) {
    part.x += part.vx * dt
    part.y += part.vy * dt
    // Pulls sparks and dust down, gaining 60 pixels a second every second.
    part.vy += 60 * dt
    part.life -= dt
  }
  view.parts = view.parts.filter(({ life }) => life > 0)
  // Comes after the ageing, so new sparks are drawn once where they arose before they move.
  if (game.phase === 'fly' && game.lander.thrusting) exhaust(view, game, dt, env)
}

/** Sixty sparks a second at any frame rate, and dust when the ground is near. */
function exhaust({ parts }: View, { lander, moon }: Game, dt: number, { rand }: Env) {
  const { a, x, y } = lander
  const ground = groundAt(moon, x)
  // The random part makes up for fractions: a frame of 1/120 s is due half a spark, so about every
  // other frame emits one.
  for (let due = 60 * dt + rand(0, 1); due >= 1; due--) {
    parts.push({
      ...toWorld(lander, rand(-3, 3), 16),
      vx: -140 * Math.sin(a) + rand(-20, 20),
      vy: 140 * Math.cos(a),
      life: 0.3,
      color: rand(0, 1) < 0.5 ? '#ffd36b' : '#ff7a3c',
    })
    // Dust needs the lander less than 120 above the ground, and then comes with about six sparks
    // in ten.
    if (ground - y >= 120 || rand(0, 1) >= 0.6) continue
    const dust = { x: x + rand(-10, 10), y: ground - 2, vx: rand(-160, 160), vy: rand(-60, -10) }
    parts.push({ ...dust, life: 0.6, color: '#9aa3b2' })
  }
}

export function draw(ctx: Ctx, env: Env, game: Game, view: View, choosing: boolean) {
  const { moon, lander, phase, level } = game
  const { t } = view
  drawSky(ctx)
  ctx.fillStyle = '#fff'
  for (const { x, y, size, ph } of view.stars) {
    ctx.globalAlpha = 0.5 + 0.5 * Math.sin(1.5 * t + ph)
    ctx.fillRect(x, y, size, size)
  }
  // Without this the ground and all that follows would take on the last star's transparency.
  ctx.globalAlpha = 1
  drawPlanet(ctx)
  // Painted again only when the game has another moon object; changes made inside the same moon
  // wouldn't show.
  if (view.ground?.moon !== moon) view.ground = { moon, picture: paintMoon(moon, level) }
  paste(ctx, view.ground.picture, 0, 0)
  for (const pad of moon.pads) {
    drawPad(ctx, pad, t, (label, y) => env.text(label, (pad.x1 + pad.x2) / 2, y, 15, PAD_COLORS[pad.mult]))
  }
  for (const { x, y, life, color } of view.parts) {
    // Fades over the last half second: dust starts solid, while a spark with its 0.3 s starts at
    // 0.6.
    ctx.globalAlpha = Math.min(1, 2 * life)
    ctx.fillStyle = color
    ctx.fillRect(x - 2, y - 2, 4, 4)
  }
  ctx.globalAlpha = 1
  // While choosing, the landscape alone is shown, without pods, lander or panels.
  if (choosing) return

  for (const pod of game.pods) drawPod(ctx, pod.x, podY(pod, game.t), t)
  if (phase === 'fly') guide(env, game)
  if (phase === 'fly' || phase === 'landed') {
    const { x, y, a, throttle, thrusting } = lander
    ctx.save()
    // From here to `restore`, flame and lander are drawn around the lander's own centre and
    // upright, whatever its tilt.
    ctx.translate(x, y)
    ctx.rotate(a)
    if (thrusting) {
      glow(ctx, 0, 20, 34 * throttle, '#ff9a3c')
      // Several sines flicker like chance, and stand still in a pause.
      drawFlame(ctx, 12 + (16 + 4 * Math.sin(67 * t) + 2 * Math.sin(131 * t)) * throttle)
    }
    drawLander(ctx)
    ctx.restore()
  }
  drawPanels(env, game, t)
  if (phase === 'fly') {
    drawWarning(env, game, t)
    helpStrip(env, view.hintT, 'Land upright & slow on a glowing pad — keep all three readouts green', 152, 16)
  } else env.text(game.msg, W / 2, 160, 30, phase === 'landed' ? '#5be37d' : '#ff6464')
}

/** Where the lander would fall, and how far. */
function guide({ ctx, text }: Env, { lander: { x, y }, moon }: Game) {
  const ground = groundAt(moon, x)
  ctx.setLineDash([4, 6])
  line(ctx, 'rgba(255,255,255,0.22)', 1, x, y + FOOT, x, ground)
  // The dashes would otherwise carry over to lines drawn later.
  ctx.setLineDash([])
  const height = `${Math.max(0, Math.round(ground - y - FOOT))} m`
  // Near the right edge the number moves to the left of the lander, where it still fits.
  if (x < W - 70) text(height, x + 22, y, 13, '#b8c4d6', 'left')
  else text(height, x - 22, y, 13, '#b8c4d6', 'right')
}
