/** What only the screen knows of the climb; times in seconds. */
import type { Env } from '../../../contract'
import type { Point } from '../../../kit/basics/geometry'
import { closing } from '../../../kit/play/pace'
import type { Game } from '../rules'

/** Seconds between two puffs of the jetpack. */
const PUFF_BEAT = 1 / 60

export type View = {
  t: number
  /** The best height when the run began, or when another device last brought news, in metres; 0 when there is none. */
  record: number
  /** The new record has been told. */
  beaten: boolean
  hint: number
  banner: string
  bannerT: number
  /** 1 on landing, down to 0; and the stretch of a fast rise, up to 1. */
  squash: number
  stretch: number
  puffT: number
  /** `depth` is the share of the climb by which they sink. */
  stars: (Point & { depth: number })[]
  clouds: (Point & { depth: number; size: number })[]
}

export function makeView({ W, H, rand }: Env, record: number): View {
  const place = (near: number, far: number) => ({ x: rand(0, W), y: rand(0, H), depth: rand(near, far) })
  return {
    t: 0,
    record,
    beaten: false,
    hint: 5,
    banner: '',
    bannerT: 0,
    squash: 0,
    stretch: 0,
    puffT: 0,
    stars: Array.from({ length: 90 }, () => place(0.05, 0.3)),
    clouds: Array.from({ length: 8 }, () => ({ ...place(0.2, 0.5), size: rand(0.6, 1.4) })),
  }
}

export function advance(view: View, game: Game, dt: number, { fx }: Env) {
  const { frog, camY } = game
  view.t += dt
  view.hint -= dt
  view.bannerT -= dt
  const stretch = frog.vy < -300 ? Math.min(1, -frog.vy / 1200) : 0
  view.stretch += (stretch - view.stretch) * closing(12, dt)
  view.squash = Math.max(0, view.squash - 4 * dt)
  if (game.falling || game.jet <= 0) return
  const fire = { gravity: 500, life: 0.4, size: 4 }
  for (view.puffT += dt; view.puffT >= PUFF_BEAT; view.puffT -= PUFF_BEAT) {
    fx.burst(frog.x - 13 * frog.face, frog.y - camY, ['#ff9f43', '#fff0a8'], 2, 90, fire)
  }
}
