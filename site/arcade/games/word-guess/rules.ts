import type { Helpers } from '../../contract'
import { WORDS } from './words'

/** The words of each difficulty and the melts that its snowman stands. */
export const LEVELS = [
  { pool: WORDS.filter(word => word.length <= 6), melts: 8 },
  { pool: WORDS.filter(word => word.length <= 8), melts: 6 },
  { pool: WORDS.filter(word => word.length >= 7), melts: 5 },
]

/** One chain of words, until a snowman has melted. */
export type Run = {
  diff: number
  /** Capital letters, like all letters here. */
  word: string
  /** In the order tried. */
  guessed: string[]
  /** Melts used and allowed for this word. */
  wrong: number
  max: number
  hintUsed: boolean
  state: 'play' | 'won' | 'lost'
  streak: number
  solved: number
  /** Every word that has come, of any difficulty. */
  used: Set<string>
}

type Chance = Pick<Helpers, 'randInt'>

export function newRun(diff: number, chance: Chance): Run {
  const run: Run = {
    diff,
    word: '',
    guessed: [],
    wrong: 0,
    max: 0,
    hintUsed: false,
    state: 'play',
    streak: 0,
    solved: 0,
    used: new Set(),
  }
  nextWord(run, chance)
  return run
}

/** Words come back only when there are hardly any new ones. */
export function nextWord(run: Run, { randInt }: Chance) {
  const { pool, melts } = LEVELS[run.diff]
  const words = run.used.size < pool.length - 1 ? pool.filter(word => !run.used.has(word)) : pool
  const word = words[randInt(0, words.length - 1)]
  run.used.add(word)
  Object.assign(run, { word: word.toUpperCase(), guessed: [], wrong: 0, max: melts, hintUsed: false, state: 'play' })
}

/** Skipping an unsolved word ends the streak. */
export function skip(run: Run, chance: Chance) {
  if (run.state === 'lost') return
  if (run.state === 'play') run.streak = 0
  nextWord(run, chance)
}

export function setDiff(run: Run, diff: number, chance: Chance): boolean {
  if (diff === run.diff || run.state === 'lost') return false
  run.diff = diff
  run.streak = 0
  nextWord(run, chance)
  return true
}

/** Gives undefined for a letter that was tried before. The last letter or the last melt changes `state`. */
export function guess(run: Run, letter: string): 'hit' | 'miss' | undefined {
  if (run.state !== 'play' || run.guessed.includes(letter)) return undefined
  run.guessed.push(letter)
  if (!run.word.includes(letter)) {
    if (++run.wrong === run.max) run.state = 'lost'
    return 'miss'
  }
  if (hidden(run).length === 0) {
    run.state = 'won'
    run.streak++
    run.solved++
  }
  return 'hit'
}

/** Each letter that is still to be found, once. */
const hidden = ({ word, guessed }: Run) => [...new Set(word)].filter(letter => !guessed.includes(letter))

export const misses = ({ word, guessed }: Run) => guessed.filter(letter => !word.includes(letter))

/** A hint never melts the snowman itself. */
export const canHint = ({ state, hintUsed, wrong, max }: Run) => state === 'play' && !hintUsed && wrong < max - 1

/** Costs a melt and names a letter of the word, which is still to be tried. */
export function hint(run: Run, { randInt }: Chance): string | undefined {
  if (!canHint(run)) return undefined
  const letters = hidden(run)
  run.hintUsed = true
  run.wrong++
  return letters[randInt(0, letters.length - 1)]
}

/** What a solved word is worth. */
export function points({ word, max, wrong, diff, hintUsed }: Run): number {
  return (5 * word.length + 10 * (max - wrong)) * (diff + 1) + (hintUsed ? 0 : 20)
}
