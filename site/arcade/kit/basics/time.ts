/** Milliseconds of a clock that never runs backwards. */
export function now(): number {
  return performance.now()
}

/** Actions that follow each other; each waits `t` seconds after the one before it. */
export type Queue = { t: number; fn: () => void }[]

/** False when there was nothing to wait for. */
export function runQueue(queue: Queue, dt: number): boolean {
  const [head] = queue
  if (!head) return false
  head.t -= dt
  if (head.t <= 0) {
    queue.shift()
    head.fn()
  }
  return true
}
