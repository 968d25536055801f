import { describe, expect, it } from 'vitest'
import { dice } from '../../kit/basics/random'
import { guess, hint, LEVELS, misses, newRun, nextWord, points, type Run, setDiff, skip } from './rules'
import { WORDS } from './words'

const chance = dice(4)
const runWith = (word: string, changes: Partial<Run> = {}): Run => ({ ...newRun(1, chance), word, ...changes })
const tryAll = (run: Run, letters: string) => [...letters].map(letter => guess(run, letter))

describe('word guess', () => {
  it('has the words that its difficulties need', () => {
    const lengths = [5, 6, 7, 8, 9, 10].map(n => WORDS.filter(word => word.length === n).length)
    expect(lengths).toEqual([19, 53, 75, 46, 10, 6])
    expect(LEVELS.map(({ pool }) => pool.length)).toEqual([72, 193, 137])
    expect(new Set(WORDS).size).toBe(WORDS.length)
    expect(WORDS.filter(word => !/^[a-z]+$/.test(word))).toEqual([])
  })

  it('solves a word, and pays for what is left of the snowman', () => {
    const run = runWith('BALLOON')
    expect(tryAll(run, 'BXBLOZAN')).toEqual(['hit', 'miss', undefined, 'hit', 'hit', 'miss', 'hit', 'hit'])
    expect(run).toMatchObject({ state: 'won', wrong: 2, streak: 1, solved: 1 })
    expect(misses(run)).toEqual(['X', 'Z'])
    expect(points(run)).toBe(170)
    expect(guess(run, 'Q')).toBeUndefined()
  })

  it('melts at the last miss, and then neither skips nor changes the difficulty', () => {
    const run = runWith('PIANO', { streak: 5 })
    tryAll(run, 'QWRTYUE')
    expect(run).toMatchObject({ state: 'lost', wrong: 6, streak: 5 })
    skip(run, chance)
    expect(setDiff(run, 0, chance)).toBe(false)
    expect(run).toMatchObject({ state: 'lost', word: 'PIANO', diff: 1 })
  })

  it('gives one hint a word, for a melt and the bonus, and never the last melt', () => {
    const run = runWith('PIANO', { guessed: [...'PIAN'] })
    expect(hint(run, chance)).toBe('O')
    expect(hint(run, chance)).toBeUndefined()
    guess(run, 'O')
    expect(run).toMatchObject({ state: 'won', wrong: 1 })
    expect(points(run)).toBe(150)
    expect(hint(runWith('PIANO', { wrong: 5 }), chance)).toBeUndefined()
  })

  it('keeps the streak over a solved word, not over a skipped one', () => {
    const run = runWith('PIANO', { streak: 3, state: 'won' })
    skip(run, chance)
    expect(run).toMatchObject({ streak: 3, state: 'play', wrong: 0, guessed: [] })
    skip(run, chance)
    expect(run.streak).toBe(0)
  })

  it('repeats no word until hardly any is left', () => {
    const run = newRun(0, chance)
    const seen = [run.word]
    while (seen.length < 71) {
      nextWord(run, chance)
      seen.push(run.word)
    }
    expect(new Set(seen).size).toBe(71)
  })
})
