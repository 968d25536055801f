/** What only the screen knows. */
import type { Env } from '../../../contract'
import type { Point } from '../../../kit/basics/geometry'
import { type Game, PY } from '../rules'
import { makeScenery, type Scenery, STAGES } from './road'

export const PUFF = 0.3
/** Seconds that the combo takes to shrink back after a close call. */
export const POP = 0.25

export type View = {
  scenery: Scenery[]
  exhaust: (Point & { vx: number; life: number; hot: boolean })[]
  banner: string
  /** These count down, in seconds. */
  bannerT: number
  comboPop: number
  best: { readonly value: number }
}

export function makeView(env: Env, best: View['best']): View {
  const view = { scenery: makeScenery(env), exhaust: [], banner: '', bannerT: 0, comboPop: 0, best }
  announce(view, 0)
  return view
}

export const stageOf = (stage: number) => STAGES[stage % STAGES.length]

export function announce(view: View, stage: number) {
  view.banner = `STAGE ${stage + 1} · ${stageOf(stage).name}`
  view.bannerT = 2.2
}

export function advance(view: View, { me, nitro, boosting, crashT }: Game, dt: number, { rand }: Env) {
  view.bannerT -= dt
  view.comboPop = Math.max(0, view.comboPop - dt)
  for (const puff of view.exhaust) {
    puff.life -= dt
    puff.x += puff.vx * dt
    puff.y += 160 * dt
  }
  view.exhaust = view.exhaust.filter(({ life }) => life > 0)
  if (crashT !== undefined || rand(0, 1) > dt * (nitro > 0 ? 90 : boosting ? 50 : 20)) return
  const hot = nitro > 0 || boosting
  view.exhaust.push({ x: me.x + rand(-9, 9), y: PY + 38, vx: rand(-20, 20), life: PUFF, hot })
}
