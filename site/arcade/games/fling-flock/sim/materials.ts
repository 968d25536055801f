/** `dens` density; `hp` hit points a square pixel; `fr` friction; `rest` restitution; `score` for breaking a piece. */
export const MAT = {
  wood: { dens: 1, hp: 4, fr: 0.6, rest: 0.08, score: 500 },
  glass: { dens: 0.7, hp: 1.4, fr: 0.35, rest: 0.12, score: 300 },
  stone: { dens: 2.6, hp: 10, fr: 0.75, rest: 0.04, score: 800 },
  tnt: { dens: 0.8, hp: 1, fr: 0.6, rest: 0.08, score: 300 },
  /** The ground and static rocks: they never move and never break. */
  rock: { dens: 0, hp: 0, fr: 0.85, rest: 0.1, score: 0 },
  boulder: { dens: 2.6, hp: 9, fr: 0.8, rest: 0.05, score: 1000 },
  /** Hit points by tier instead. */
  blob: { dens: 0.8, hp: 0, fr: 0.6, rest: 0.2, score: 5000 },
  /** Takes no damage. */
  puff: { dens: 3, hp: 0, fr: 0.55, rest: 0.25, score: 0 },
}

export type Mat = keyof typeof MAT
