import { expect, it } from 'vitest'
import { dice } from '../../kit/basics/random'
import { bonus, freeTile, hint, MODES, mix, newRun, nextWord, place, type Run, skip, unplace } from './rules'
import { WORDS } from './words'

const game = (word: string, tiles: string): Run => ({ ...newRun(0, dice(1)), word, tiles: [...tiles] })
const type = (run: Run, letters: string) => [...letters].map(letter => place(run, freeTile(run, letter))).at(-1)
const answer = ({ tiles, answer }: Run) => answer.map(i => tiles[i]).join('')

it('has a word list without anagrams', () => {
  const sorted = WORDS.map(word => [...word].sort().join(''))
  expect(new Set(sorted).size).toBe(222)
  expect(WORDS.every(word => /^[A-Z]+$/.test(word) && new Set(word).size > 1)).toBe(true)
  expect([4, 5, 6, 7, 8].map(n => WORDS.filter(({ length }) => length === n).length)).toEqual([66, 66, 46, 36, 8])
})

it('deals words of the right length, never in order', () => {
  MODES.forEach(({ min, max }, mode) => {
    const run = newRun(mode, dice(mode + 1))
    for (let i = 0; i < 30; i++) {
      expect(run.word.length).toBeGreaterThanOrEqual(min)
      expect(run.word.length).toBeLessThanOrEqual(max)
      expect(run.tiles.join('')).not.toBe(run.word)
      expect([...run.tiles].sort()).toEqual([...run.word].sort())
      nextWord(run, dice(i + 1))
    }
  })
})

it('pays for letters, time and solving without help', () => {
  const run = { ...game('HAPPY', 'PYHPA'), timeLeft: 120.4 }
  expect(type(run, 'HAPPY')).toEqual({ kind: 'right', points: 107 })
  expect([run.solved, run.timeLeft, bonus(run)]).toEqual([1, 126.4, 632])
})

it('gives letters that stay, whatever the player does', () => {
  const run = game('FISH', 'HSIF')
  type(run, 'SH')
  expect(hint(run) && answer(run)).toBe('F')
  expect(type(run, 'HIS')).toEqual({ kind: 'wrong' })
  expect([answer(run), unplace(run, 0), answer(run)]).toEqual(['F', false, 'F'])
  expect([hint(run), hint(run), hint(run), answer(run)]).toEqual([true, true, false, 'FIS'])
  expect(type(run, 'H')).toMatchObject({ points: 60 + 15 })
})

it('closes the gap behind a removed letter', () => {
  const run = game('BANANA', 'NABANA')
  type(run, 'BNA')
  expect([unplace(run, 1), answer(run), unplace(run, 2)]).toEqual([true, 'BA', false])
})

it('mixes only the letters that are free', () => {
  const run = game('DRAGON', 'NOGARD')
  type(run, 'DR')
  const before = [...run.tiles]
  const from = mix(run, dice(3))
  expect(run.tiles).not.toEqual(before)
  expect(run.tiles).toEqual(from.map(i => before[i]))
  expect(answer(run)).toBe('DR')
})

it('takes ten seconds for a skipped word', () => {
  const run = newRun(2, dice(1))
  const { word } = run
  skip(run, dice(2))
  expect(run).toMatchObject({ timeLeft: 170, solved: 0 })
  expect(run.word).not.toBe(word)
})
