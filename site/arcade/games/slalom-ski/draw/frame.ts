import type { Env } from '../../../contract'
import { type Ctx, disc, fillBox } from '../../../kit/basics/draw'
import type { Point } from '../../../kit/basics/geometry'
import { wrap } from '../../../kit/basics/number'
import { drawSnow, type Flake, makeSnow } from '../../../kit/paint/snow'
import { gauge, helpStrip } from '../../../kit/play/hud'
import { COURSES, type Gate } from '../courses'
import { MAX_MISS, type Race, type Skier, timeText, total } from '../rules'
import { drawSkier } from './skier'
import {
  drawFences,
  drawFinishBanner,
  drawFinishLine,
  drawGate,
  drawJump,
  drawMogul,
  drawSnowfield,
  drawTree,
  H,
  inView,
  W,
} from './slope'

/** The skier stays this far below the top of the canvas. */
export const SKY = 140
const TRACK_TIME = 1.5
const PUFF_TIME = 0.55
/** How long a touched pole swings. */
const SWING_TIME = 0.9
const HELP = ['←/→ carve, ↓ tuck, ↑ brake (or hold the pointer).', 'Pass between the flags — misses cost 5s!']

/** What only the screen knows. */
export type View = {
  t: number
  hintT: number
  snow: Flake[]
  /** Where the skis have been; `cut`: the skier was in the air. */
  tracks: (Point & { a: number; t: number; cut: boolean })[]
  /** Snow that the edges throw up, on the slope. */
  powder: (Point & { vx: number; vy: number; r: number; left: number })[]
  swing?: { gate: Gate; side: number; left: number }
}

export const makeView = (env: Env): View => ({
  t: 0,
  hintT: 0,
  snow: makeSnow(env, 70, 3.2),
  tracks: [],
  powder: [],
})

export function resetView(view: View) {
  view.hintT = 6
  view.tracks = []
  view.powder = []
  view.swing = undefined
}

export function advanceView(view: View, race: Race | undefined, dt: number) {
  view.t += dt
  const up = race ? 0.15 * race.skier.speed : 0
  for (const flake of view.snow) {
    flake.x += 10 * Math.sin(view.t + flake.size) * dt
    flake.y = wrap(flake.y + (flake.speed - up) * dt, H)
  }
  if (!race) return
  view.hintT -= dt
  if (view.swing) view.swing.left -= dt
  for (const puff of view.powder) {
    puff.left -= dt
    puff.x += puff.vx * dt
    puff.y += puff.vy * dt
  }
  view.powder = view.powder.filter(({ left }) => left > 0)
}

/** Leaves tracks in the snow, and throws up powder where the edges grip: in a turn, and more when braking. */
export function carve(view: View, { rand }: Env, skier: Skier, turned: number, dt: number) {
  const { x, y, angle, speed, air, fall, brake } = skier
  view.tracks.push({ x, y, a: angle, t: view.t, cut: air > 0 || fall > 0 })
  while (view.tracks[0].t < view.t - TRACK_TIME) view.tracks.shift()
  if (air > 0 || fall > 0) return
  const grip = Math.min(1, Math.abs(turned) / (2.8 * dt) + 0.5 * Math.abs(angle)) + (brake ? 1 : 0)
  if (rand(0, 1) > 0.2 * grip * speed * dt) return
  // Away from the inside of the turn.
  const side = Math.sign(turned || angle) || 1
  view.powder.push({
    x: x + 8 * side * Math.cos(angle) + rand(-5, 5),
    y: y + rand(-6, 14),
    vx: side * rand(0.05, 0.3) * speed,
    vy: rand(0.2, 0.6) * speed,
    r: rand(2.5, 6),
    left: PUFF_TIME,
  })
}

export function drawRace(env: Env, race: Race, view: View, best: number) {
  const { ctx } = env
  const { skier, slope } = race
  const top = skier.y - SKY
  drawSnowfield(ctx, top)
  ctx.save()
  ctx.translate(0, -top)
  drawFences(ctx, top)
  const nearFinish = slope.length < top + H + 120
  if (nearFinish) drawFinishLine(ctx, slope)
  drawTracks(ctx, view)
  for (const mogul of inView(slope.moguls, top)) drawMogul(ctx, mogul)
  for (const jump of inView(slope.jumps, top)) drawJump(ctx, jump)
  // What stands farther down the slope hides what is behind it; a flying skier is above everything.
  const gates = inView(slope.gates, top)
  const trees = inView(slope.trees, top)
  const standing = (below: boolean) => {
    for (const gate of gates) if (gate.y > skier.y === below) drawOneGate(ctx, gate, view)
    for (const { x, y, s } of trees) if (y > skier.y === below) drawTree(ctx, x, y, s)
  }
  const flying = skier.air > 0
  standing(false)
  if (flying) standing(true)
  drawSkier(ctx, race)
  drawPowder(ctx, view)
  if (!flying) standing(true)
  if (nearFinish) drawFinishBanner(env, slope)
  ctx.restore()
  drawSnow(ctx, view.snow)
  drawHud(env, race, best)
  drawCountdown(env, race)
  for (const [i, line] of HELP.entries()) helpStrip(env, view.hintT, line, H - 74 + 40 * i)
}

function drawOneGate(ctx: Ctx, gate: Gate, { t, swing }: View) {
  if (!swing || swing.gate !== gate || swing.left <= 0) return drawGate(ctx, gate, t)
  const bend = 0.9 * (swing.left / SWING_TIME) ** 2 * Math.cos(16 * (SWING_TIME - swing.left))
  drawGate(ctx, gate, t, bend, swing.side)
}

export function swingPole(view: View, gate: Gate, side: number) {
  view.swing = { gate, side, left: SWING_TIME }
}

function drawTracks(ctx: Ctx, { tracks }: View) {
  ctx.lineCap = ctx.lineJoin = 'round'
  ctx.strokeStyle = 'rgba(98,142,192,0.5)'
  ctx.lineWidth = 3
  ctx.beginPath()
  for (const side of [-5, 5]) {
    let cut = true
    for (const place of tracks) {
      const x = place.x + side * Math.cos(place.a)
      const y = place.y + side * Math.sin(place.a)
      if (cut || place.cut) ctx.moveTo(x, y)
      else ctx.lineTo(x, y)
      cut = place.cut
    }
  }
  ctx.stroke()
}

function drawPowder(ctx: Ctx, { powder }: View) {
  for (const [color, shift] of [
    ['rgba(130,170,214,', 2],
    ['rgba(255,255,255,', 0],
  ] as const) {
    for (const { x, y, r, left } of powder) {
      const age = 1 - left / PUFF_TIME
      disc(ctx, x, y + shift, r * (1 + 1.4 * age), `${color}${0.85 * (1 - age)})`)
    }
  }
}

function drawHud(env: Env, race: Race, best: number) {
  const { ctx, text } = env
  const { skier, slope, penalty, passed, missed, course } = race
  fillBox(ctx, 26, 12, 236, penalty ? 106 : 84, 14, 'rgba(16,38,74,0.78)')
  text(timeText(total(race)), 40, 35, 30, '#ffffff', 'left')
  text(COURSES[course].name, 40, 60, 15, '#bfe0ff', 'left')
  const counts = `Gates ${passed}/${slope.gates.length}   Missed ${missed}/${MAX_MISS + 1}`
  text(counts, 40, 81, 15, missed ? '#ff9d9d' : '#ffffff', 'left')
  if (penalty) text(`+${penalty}s`, 40, 103, 17, '#ff9d9d', 'left')

  fillBox(ctx, 626, 12, 148, best ? 66 : 44, 14, 'rgba(16,38,74,0.78)')
  text(`${Math.round(0.15 * skier.speed)} km/h`, 760, 35, 24, skier.tuck ? '#ffd84a' : '#ffffff', 'right')
  if (best) text(`Best ${timeText(best)}`, 760, 61, 15, '#bfe0ff', 'right')
  drawProgress(ctx, Math.min(1, skier.y / slope.length))
  text('🏁', 764, 522, 20)
}

function drawProgress(ctx: Ctx, share: number) {
  ctx.save()
  ctx.translate(769, 100)
  ctx.rotate(Math.PI / 2)
  gauge(ctx, { x: 0, y: 0, w: 400, h: 10 }, share, '#ff8a1f')
  ctx.restore()
}

function drawCountdown({ ctx, text }: Env, { state, wait }: Race) {
  if (state !== 'countdown') return
  const words = wait > 1.6 ? '2' : wait > 0.6 ? '1' : 'GO!'
  // Each word lands large and settles.
  const age = (wait > 1.6 ? 2.4 : wait > 0.6 ? 1.6 : 0.6) - wait
  const size = 1 + 0.8 * Math.max(0, 1 - 6 * age) ** 2
  ctx.save()
  ctx.translate(W / 2, H / 2)
  ctx.scale(size, size)
  text(words, 3, 4, 120, 'rgba(20,40,80,0.35)')
  text(words, 0, 0, 120, '#e8394a')
  ctx.restore()
}
