/** For games against the clock: it runs in `update`, is shown in whole seconds, and the best time of each choice stays. */
import type { Env } from '../../contract'
import { readList } from './records'

/** Moves the clock on. Gives the whole second that has just begun, or 0. */
export function tick(clock: { time: number }, dt: number): number {
  const before = Math.floor(clock.time)
  clock.time += dt
  const second = Math.floor(clock.time)
  return second > before ? second : 0
}

/** Minutes and seconds: "2:07". */
export const asTime = (seconds: number) =>
  `${Math.floor(seconds / 60)}:${`${Math.floor(seconds % 60)}`.padStart(2, '0')}`

/**
 * For each choice the fastest finish in whole seconds ("best", 0 for none), and under the game's own word for it how
 * often it was finished.
 */
export function makeFinishes(env: Env, count: number, counted: string) {
  const [best, times] = ['best', counted].map(key => readList(env.load(key), count, Number.MAX_SAFE_INTEGER))
  return {
    best,
    times,
    add(i: number, time: number) {
      times[i]++
      env.save(counted, times)
      if (best[i] && time >= best[i]) return
      best[i] = Math.max(1, Math.round(time))
      env.save('best', best)
    },
  }
}

/** The list "bestTimes": whole seconds for each choice, 0 for none. */
export function makeBestTimes(env: Env, count: number) {
  const times = readList(env.load('bestTimes'), count, Number.MAX_SAFE_INTEGER)
  return {
    of: (i: number) => times[i],
    isPast: (i: number, time: number) => times[i] > 0 && Math.floor(time) > times[i],
    /** For the status line. */
    words: (i: number, time: number) => `Time: ${Math.floor(time)}s${times[i] ? `   Best: ${times[i]}s` : ''}`,
    /** Keeps the time if it is the best one. */
    beat(i: number, time: number): boolean {
      const seconds = Math.max(1, Math.floor(time))
      if (times[i] && seconds >= times[i]) return false
      times[i] = seconds
      env.save('bestTimes', times)
      return true
    },
  }
}
