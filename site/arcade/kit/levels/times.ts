/** For games against the clock: it runs in `update`, is shown in whole seconds, and the best time of each choice stays. */
import type { Env } from '../../contract'
import { makeRecord, readList } from './records'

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

const makeNumbers = (env: Env, key: string, count: number) =>
  makeRecord(env, key, stored => readList(stored, count, Number.MAX_SAFE_INTEGER))

/**
 * For each choice the fastest finish in whole seconds ("best", 0 for none), and under the game's own word for it how
 * often it was finished.
 */
export function makeFinishes(env: Env, count: number, counted: string) {
  const [best, times] = ['best', counted].map(key => makeNumbers(env, key, count))
  return {
    best: best.value,
    times: times.value,
    add(i: number, time: number) {
      times.change(() => times.value[i]++)
      best.change(() => {
        const old = best.value[i]
        if (!old || time < old) best.value[i] = Math.max(1, Math.round(time))
      })
    },
  }
}

/** The list "bestTimes": whole seconds for each choice, 0 for none. */
export function makeBestTimes(env: Env, count: number) {
  const { value: times, change } = makeNumbers(env, 'bestTimes', count)
  return {
    of: (i: number) => times[i],
    isPast: (i: number, time: number) => times[i] > 0 && Math.floor(time) > times[i],
    /** For the status line. */
    words: (i: number, time: number) => `Time: ${Math.floor(time)}s${times[i] ? `   Best: ${times[i]}s` : ''}`,
    /** Keeps the time if it is the best one. */
    beat: (i: number, time: number) =>
      change(() => {
        const seconds = Math.max(1, Math.floor(time))
        times[i] = Math.min(times[i] || seconds, seconds)
      }),
  }
}
