/** What only the screen knows. */
import type { Env } from '../../../contract'
import type { Point } from '../../../kit/basics/geometry'
import { closing } from '../../../kit/play/pace'
import type { Game } from '../rules'

/** Seconds of a blow. */
const SWING = 0.15
/** The hammer's tilt at rest, in radians. */
const REST = -0.5

export type Cloud = Point & { size: number; speed: number }
/** A helmet that has been knocked off. */
type Helmet = Point & { vx: number; vy: number; angle: number }

export type View = {
  env: Env
  /** The longest combo ever. */
  best: { readonly value: number }
  /**
   * Seconds since the view was made, the clock for sway, blinking and flicker.
   */
  t: number
  clouds: Cloud[]
  /** `swing`: seconds left of the blow. */
  hammer: Point & { swing: number; angle: number }
  helmets: Helmet[]
  /** How golden the sky is, from 0 to 1. */
  golden: number
}

export function makeView(env: Env, best: View['best']): View {
  const { rand, W, H } = env
  return {
    env,
    best,
    t: 0,
    clouds: Array.from({ length: 5 }, (_, i) => ({
      x: 190 * i + rand(0, 80),
      y: rand(30, 110),
      size: rand(0.6, 1.2),
      speed: rand(8, 20),
    })),
    hammer: { x: W / 2, y: H / 2, swing: 0, angle: REST },
    helmets: [],
    golden: 0,
  }
}

export function swing({ hammer }: View, x: number, y: number) {
  // Changes the hammer in place; a new blow during an old one starts the full swing again.
  Object.assign(hammer, { x, y, swing: SWING })
}

export function loseHelmet({ helmets, env }: View, { x, y }: Point) {
  // The speed is drawn apart from the side, so a helmet flies off at 120 or more and never
  // straight up.
  const vx = env.rand(120, 220) * (env.rand(0, 1) < 0.5 ? -1 : 1)
  // Against the pull of 1300 in advance, the helmet climbs about 68 for a third of a second before
  // it falls.
  helmets.push({ x, y: y - 78, vx, vy: -420, angle: 0 })
}

export function advance(view: View, { frenzy }: Game, dt: number) {
  const { hammer, env } = view
  view.t += dt
  view.golden += (Number(frenzy > 0) - view.golden) * closing(6, dt)
  for (const cloud of view.clouds) {
    cloud.x += cloud.speed * dt
    // The largest cloud reaches less than 70 from its middle, so it jumps back unseen.
    if (cloud.x > env.W + 100) cloud.x = -120
  }
  hammer.swing = Math.max(0, hammer.swing - dt)
  // Runs from -0.6 to about 0.6 within the 0.15 seconds, passing 0 halfway; afterwards the tilt
  // eases back to REST.
  if (hammer.swing > 0) hammer.angle = -0.6 + 8 * (SWING - hammer.swing)
  else hammer.angle += (REST - hammer.angle) * closing(18, dt)
  for (const helmet of view.helmets) {
    helmet.x += helmet.vx * dt
    helmet.y += helmet.vy * dt
    helmet.vy += 1300 * dt
    helmet.angle += (helmet.vx / 25) * dt
  }
  // This puts a new array in place of the old one, so read helmets from the view each time.
  view.helmets = view.helmets.filter(({ y }) => y < env.H + 40)
}
