/** Cubic ease-out: 0 below 0, 1 above 1. */
export function ease(t: number): number {
  return t <= 0 ? 0 : t >= 1 ? 1 : 1 - (1 - t) ** 3
}

/** Ease-out that overshoots to 1.1 before it settles at 1: scales what pops in. */
export function back(k: number): number {
  const s = 1.70158
  return 1 + (s + 1) * (k - 1) ** 3 + s * (k - 1) ** 2
}

export function lerp(a: number, b: number, t: number): number {
  return a + (b - a) * t
}
