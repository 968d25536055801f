import { isRecord, list, whole } from '../../../kit/basics/saved'
import { LEVELS } from './levels'

const COUNT = LEVELS.length

/** Over all attempts; `stars` and `best` by level, 0 where it was never cleared. */
export type Progress = { unlocked: number; stars: number[]; best: number[] }

export function readProgress(stored: unknown): Progress {
  const { unlocked, stars, best } = isRecord(stored) ? stored : {}
  return {
    unlocked: whole(unlocked, 1, 1, COUNT),
    stars: list(stars, COUNT, value => whole(value, 0, 0, 3)),
    best: list(best, COUNT, value => whole(value, 0)),
  }
}

/** As it is stored: the lists end at the highest level ever cleared, and null stands for the gaps. */
export function storedProgress({ unlocked, stars, best }: Progress) {
  const cleared = Math.max(...stars.map((count, i) => (count ? i + 1 : 0)))
  const entries = (values: number[]) => values.slice(0, cleared).map(value => value || null)
  return { unlocked, stars: entries(stars), best: entries(best) }
}

export function record(prog: Progress, level: number, score: number, stars: number) {
  prog.best[level] = Math.max(prog.best[level], score)
  prog.stars[level] = Math.max(prog.stars[level], stars)
  prog.unlocked = Math.max(prog.unlocked, Math.min(COUNT, level + 2))
}

export const sum = (values: number[]) => values.reduce((total, value) => total + value, 0)
