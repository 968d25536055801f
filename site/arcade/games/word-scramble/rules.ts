import type { Helpers } from '../../contract'
import { WORDS } from './words'

export const MODES = [
  { name: 'Easy', min: 4, max: 5, time: 150 },
  { name: 'Medium', min: 5, max: 6, time: 150 },
  { name: 'Hard', min: 7, max: 8, time: 180 },
]
/** Words to solve in a run. */
export const ROUND = 10
/** Seconds that a solved word adds and a skipped one takes. */
const GAIN = 6
const SKIP = 10

export type Run = {
  mode: number
  /** The words still to come, the next one last. It never runs empty: time is up before all are skipped. */
  queue: string[]
  word: string
  /** One letter on each tile. */
  tiles: string[]
  /** The tiles in the answer, from its first letter on. */
  answer: number[]
  /** So many letters at the start of the answer are given, and stay. */
  hints: number
  solved: number
  /** Seconds. */
  timeLeft: number
}

type Chance = Pick<Helpers, 'shuffle'>

export function newRun(mode: number, chance: Chance): Run {
  const { min, max, time } = MODES[mode]
  const queue = chance.shuffle(WORDS.filter(({ length }) => length >= min && length <= max))
  const run: Run = { mode, queue, word: '', tiles: [], answer: [], hints: 0, solved: 0, timeLeft: time }
  nextWord(run, chance)
  return run
}

export function nextWord(run: Run, { shuffle }: Chance) {
  run.word = run.queue.pop()!
  do run.tiles = shuffle([...run.word])
  while (run.tiles.join('') === run.word)
  run.answer = []
  run.hints = 0
}

/** A full answer is judged: a right one gives its points, a wrong one goes back to the tiles. */
export type Placed = { kind: 'placed' | 'wrong' } | { kind: 'right'; points: number }

export function place(run: Run, tile: number): Placed {
  const { word, tiles, answer, hints, timeLeft } = run
  answer.push(tile)
  if (answer.length < word.length) return { kind: 'placed' }
  if (answer.map(i => tiles[i]).join('') !== word) {
    answer.length = hints
    return { kind: 'wrong' }
  }
  run.solved++
  run.timeLeft += GAIN
  return { kind: 'right', points: 15 * word.length + Math.max(0, 20 - 10 * hints) + Math.round(timeLeft / 10) }
}

/** The first tile with that letter that isn't in the answer; −1 when there is none. */
export const freeTile = ({ tiles, answer }: Run, letter: string) =>
  tiles.findIndex((ch, i) => ch === letter && !answer.includes(i))

/** Takes a letter out of the answer; those after it move up. Given letters stay. */
export function unplace({ answer, hints }: Run, slot: number): boolean {
  return slot >= hints && answer.splice(slot, 1).length > 0
}

/** Gives one letter more, from the start of the word. The last one is left to the player. */
export function hint(run: Run): boolean {
  if (run.hints >= run.word.length - 1) return false
  run.hints++
  run.answer = []
  for (const letter of run.word.slice(0, run.hints)) run.answer.push(freeTile(run, letter))
  return true
}

/** Mixes the letters that aren't in the answer. Gives, for each tile, the one that its letter comes from. */
export function mix(run: Run, { shuffle }: Chance): number[] {
  const { tiles, answer } = run
  const free = tiles.flatMap((_, i) => (answer.includes(i) ? [] : [i]))
  const mixed = shuffle([...free])
  const from = tiles.map((_, i) => mixed[free.indexOf(i)] ?? i)
  run.tiles = from.map(i => tiles[i])
  return from
}

export function skip(run: Run, chance: Chance) {
  run.timeLeft = Math.max(0, run.timeLeft - SKIP)
  nextWord(run, chance)
}

/** For the time that is left when all words are solved. */
export const bonus = ({ timeLeft }: Run) => Math.round(5 * timeLeft)
