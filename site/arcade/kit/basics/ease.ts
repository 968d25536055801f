/** Cubic ease-out: 0 below 0, 1 above 1. */
export function ease(t: number): number {
  return t <= 0 ? 0 : t >= 1 ? 1 : 1 - (1 - t) ** 3
}

export function lerp(a: number, b: number, t: number): number {
  return a + (b - a) * t
}
