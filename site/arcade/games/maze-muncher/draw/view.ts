import type { Env } from '../../../contract'
import type { Picture } from '../../../kit/basics/draw'
import type { Game } from '../sim/state'
import { buildMaze } from './maze'

/** What only the screen knows; times in seconds. */
export type View = {
  text: Env['text']
  time: number
  hintT: number
  /** "GO!" swells and fades. */
  goT: number
  /** The muncher's swell after a bite, from 1 to 0. */
  eatPulse: number
  best: { readonly value: number }
  maze: Picture
}

export function makeView(env: Env, best: View['best']): View {
  return { text: env.text, time: 0, hintT: 7, goT: 0, eatPulse: 0, best, maze: buildMaze(1) }
}

export function advanceView(view: View, { phase }: Game, dt: number) {
  view.time += dt
  if (phase === 'play') view.hintT -= dt
  view.goT -= dt
  view.eatPulse = Math.max(0, view.eatPulse - 8 * dt)
}
