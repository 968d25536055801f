import type { Env } from '../../../contract'
import { clamp } from '../../../kit/basics/number'
import { closing } from '../../../kit/play/pace'
import type { Game, Mover } from '../rules'
import { advanceSpace, makeSpace, type Space } from './space'

const SPARK_LIFE = 0.25
/** The speed at which the ship leans over fully. */
const FULL_BANK = 360

/** What only the screen knows. */
export type View = {
  env: Env
  space: Space
  /** Sparks of the thruster. */
  parts: (Mover & { life: number; col: string })[]
  /** Seconds to the next spark. */
  sparkT: number
  /** How far the ship leans over, from -1 to 1, and where it was in the last frame. */
  bank: number
  lastX: number
  banner: string
  sub: string
  /** Seconds left of the banner, and of the help strip. */
  bannerT: number
  hint: number
  /** From 1, when the multiplier has risen, to 0. */
  chainPop: number
  /** The record when the round began, or when another device last brought news. */
  bestWave: number
}

export function makeView(env: Env, bestWave: number): View {
  const clocks = { sparkT: 0, bannerT: 0, hint: 5, chainPop: 0 }
  return { env, space: makeSpace(env), parts: [], bank: 0, lastX: env.W / 2, banner: '', sub: '', ...clocks, bestWave }
}

export function announce(view: View, banner: string, sub: string, seconds: number) {
  Object.assign(view, { banner, sub, bannerT: seconds })
}

export function advanceView(view: View, { me }: Game, dt: number) {
  const { env, parts } = view
  view.hint -= dt
  view.bannerT -= dt
  view.chainPop = Math.max(0, view.chainPop - 3 * dt)
  advanceSpace(view.space, dt, env)
  for (const part of parts) {
    part.x += part.vx * dt
    part.y += part.vy * dt
    part.life -= dt
  }
  view.parts = parts.filter(({ life }) => life > 0)
  for (view.sparkT -= dt; view.sparkT < 0; view.sparkT += 1 / 60) {
    const col = env.rand(0, 1) < 0.5 ? '#ff9f43' : '#feca57'
    const [x, vx, vy] = [me.x + env.rand(-3, 3), env.rand(-20, 20), env.rand(140, 220)]
    view.parts.push({ x, y: me.y + 18, vx, vy, life: SPARK_LIFE, col })
  }
  if (!dt) return
  const lean = clamp((me.x - view.lastX) / (FULL_BANK * dt), -1, 1)
  view.bank += (lean - view.bank) * closing(10, dt)
  view.lastX = me.x
}
