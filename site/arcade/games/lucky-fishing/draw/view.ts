import { clamp } from '../../../kit/basics/number'
import { closing } from '../../../kit/play/pace'
import { CASTS, type Game } from '../rules'

/** What only the screen knows; times in seconds. */
export type View = {
  t: number
  hintT: number
  /** How long the bobber still dips. */
  dipT: number
  /** Since the strike. */
  hookT: number
  dexOpen: boolean
  ripples: { x: number; y: number; r: number; life: number }[]
  /** 0 by day, 1 at dusk. */
  dusk: number
  /** The sun's way across the sky, 0 to 1. */
  sun: number
  /** Seconds since the catch card came up. */
  cardT: number
}

export function makeView(): View {
  return { t: 0, hintT: 7, dipT: 0, hookT: 0, dexOpen: false, ripples: [], dusk: 0, sun: 0, cardT: 0 }
}

export function ripple(view: View, x: number, y: number, r: number, life: number) {
  view.ripples.push({ x, y, r, life })
}

export function advance(view: View, game: Game, dt: number) {
  view.t += dt
  for (const ring of view.ripples) {
    ring.r += 30 * dt
    ring.life -= dt
  }
  view.ripples = view.ripples.filter(({ life }) => life > 0)
  if (view.dexOpen) return
  view.hintT -= dt
  view.dipT -= dt
  view.hookT += dt
  view.cardT = game.card ? view.cardT + dt : 0
  const day = (CASTS - game.castsLeft) / CASTS
  view.sun += (day - view.sun) * closing(2, dt)
  view.dusk = clamp(view.dusk + (day >= 0.7 ? dt : -dt) / 2, 0, 1)
}
