import type { Env } from '../../../contract'
import { CARD_TIME } from '../../../kit/levels/rounds'
import { follow, type Trail } from '../../../kit/paint/light'
import type { Game } from '../rules'

/** What only the screen knows; times in seconds. */
export type View = {
  t: number
  card: number
  hint: number
  clouds: { x: number; y: number; s: number }[]
  /** How far the wind has blown so far; clouds and leaves drift by a share of it. */
  blown: number
  trail: Trail
  /** These fall from 1 to 0: the humming string, the jolted target. */
  hum: number
  jolt: number
}

export function makeView({ rand }: Env): View {
  const clouds = Array.from({ length: 6 }, () => ({ x: rand(0, 800), y: rand(40, 180), s: rand(0.6, 1.4) }))
  return { t: 0, card: CARD_TIME, hint: 7, clouds, blown: 0, trail: [], hum: 0, jolt: 0 }
}

export function advance(view: View, game: Game, dt: number) {
  view.t += dt
  view.card -= dt
  view.hint -= dt
  view.blown += game.wind * dt
  view.hum = Math.max(0, view.hum - dt / 0.4)
  view.jolt = Math.max(0, view.jolt - dt / 0.5)
  if (game.flying) follow(view.trail, game.flying, view.t, 14 / 60)
  else view.trail = []
}
