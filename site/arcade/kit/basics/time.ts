/** Milliseconds of a clock that never runs backwards. */
export function now(): number {
  return performance.now()
}

export type Timers = {
  /** Runs `action` once, after `ms` of wall time, unless the timers have been stopped by then. */
  after(ms: number, action: () => void): void
  /** For the instance's `destroy`: nothing that was started runs any more. */
  stop(): void
}

/** One-shot timers that end with the game instance. */
export function makeTimers(): Timers {
  const running = new Set<ReturnType<typeof setTimeout>>()
  return {
    after(ms, action) {
      const timer = setTimeout(() => {
        running.delete(timer)
        action()
      }, ms)
      running.add(timer)
    },
    stop() {
      for (const timer of running) clearTimeout(timer)
      running.clear()
    },
  }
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
