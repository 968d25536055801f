/** A full turn. */
export const TAU = 2 * Math.PI

export const clamp = (v: number, low: number, high: number) => Math.max(low, Math.min(high, v))

/** Goes from one number towards another, by at most `most`. */
export const approach = (from: number, to: number, most: number) =>
  Math.abs(to - from) <= most ? to : from + Math.sign(to - from) * most

/** Brings a place on a ring of that length into [0, size). */
export const wrap = (v: number, size: number) => ((v % size) + size) % size

/** The short way round from one heading to another, in radians from -π up to, not including, π. */
export const angleBetween = (from: number, to: number) => wrap(to - from + Math.PI, TAU) - Math.PI

/** Turns a heading towards another, the short way round, by at most `most`. */
export const turnTo = (from: number, to: number, most: number) => from + clamp(angleBetween(from, to), -most, most)

/** The number with its noun: "1 move", "2 moves". */
export const plural = (n: number, one: string, many = `${one}s`) => `${n} ${n === 1 ? one : many}`
