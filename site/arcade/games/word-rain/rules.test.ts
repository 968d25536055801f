import { describe, expect, it } from 'vitest'
import { dice } from '../../kit/basics/random'
import { drop, type Kind, newStorm, pickKind, type Storm, spawn, step, type, type Word, wpm } from './rules'
import { WORDS } from './words'

const GROUND = 530

function stormWith(texts: string[], changes: Partial<Storm> = {}): Storm {
  const words = texts.map(text => ({
    text,
    typed: 0,
    x: 50,
    y: 200,
    w: 90,
    kind: 'normal',
    speed: 40,
    age: 1,
    clean: true,
  }))
  return { ...newStorm(0), started: true, spawnT: 99, words: words as Word[], ...changes }
}
const typeAll = (storm: Storm, letters: string) => [...letters].flatMap(letter => type(storm, letter))
const clearedBy = (storm: Storm, letters: string) => typeAll(storm, letters).find(event => event.kind === 'cleared')

describe('word rain', () => {
  it('has words for every level', () => {
    const lengths = [3, 4, 5, 6, 7, 8, 9, 10].map(n => WORDS.filter(word => word.length === n).length)
    expect(lengths).toEqual([21, 31, 29, 23, 22, 14, 19, 1])
    expect(new Set(WORDS).size).toBe(160)
    expect(WORDS.filter(word => !/^[a-z]+$/.test(word))).toEqual([])
    expect(new Set(WORDS.map(word => word[0])).size).toBe(25)
  })

  it('never lets two words with the same first letter fall', () => {
    const storm = newStorm(0)
    for (let i = 0; i < 80; i++) spawn(storm, dice(i))
    const initials = storm.words.map(({ text }) => text[0])
    expect(initials.length).toBeGreaterThan(20)
    expect(new Set(initials).size).toBe(initials.length)
  })

  it('keeps three words waiting in a staggered row until a letter is typed, be it a wrong one', () => {
    const storm = newStorm(1)
    const chance = dice(2)
    for (let i = 0; i < 1200; i++) step(storm, 1 / 60, GROUND, chance)
    expect(storm.words.map(({ y }) => y)).toEqual([90, 140, 190])
    expect(storm.playT).toBe(0)
    type(storm, 'x')
    step(storm, 1 / 60, GROUND, chance)
    expect(storm.words.length).toBe(4)
    expect(storm.words[0].y).toBeGreaterThan(90)
  })

  it.each([
    ['a clean word in a combo', 'planet', 'planet', 6, 150],
    ['a word with a mistake', 'planet', 'plxanet', 6, 60],
    ['a short word, which is never perfect', 'cat', 'cat', 0, 30],
  ])('pays for %s', (_, text, keys, combo, points) => {
    expect(clearedBy(stormWith([text], { combo }), keys)).toMatchObject({ points })
  })

  it('keeps the target at a mistake, and forgives it after a drop', () => {
    const storm = stormWith(['river', 'cloud'])
    typeAll(storm, 'rivc')
    expect(storm).toMatchObject({ target: { text: 'river', typed: 3 }, missChars: 1 })
    drop(storm)
    expect(clearedBy(storm, 'river')).toMatchObject({ perfect: true })
  })

  it('blasts every other word with a bomb, but counts only its own', () => {
    const storm = stormWith(['boom', 'cat', 'river'])
    storm.words[0].kind = 'bomb'
    expect(clearedBy(storm, 'boom')).toMatchObject({ points: 60, loot: 40 })
    expect(storm).toMatchObject({ words: [], cleared: 1, combo: 1 })
  })

  it('takes a life for a word that lands, none for a bomb or a heart', () => {
    const kinds: Kind[] = ['normal', 'gold', 'ice', 'bomb', 'heart']
    const storm = stormWith(['ant', 'bus', 'cat', 'dog', 'egg'], { combo: 4 })
    for (const [i, word] of storm.words.entries()) Object.assign(word, { kind: kinds[i], y: GROUND - 10 })
    type(storm, 'a')
    step(storm, 1 / 60, GROUND, dice(1))
    expect(storm).toMatchObject({ lives: 3, combo: 0, words: [], target: undefined })
  })

  it('stands still while frozen, and ends when the lives are gone', () => {
    const storm = stormWith(['ant'], { freezeT: 1, lives: 1 })
    expect(step(storm, 0.5, 215, dice(1))).toEqual([])
    expect(storm.words[0].y).toBe(200)
    expect(step(storm, 0.9, 215, dice(1)).map(({ kind }) => kind)).toEqual(['landed', 'flooded'])
  })

  it('sends special words by level and need', () => {
    const kinds = (changes: Partial<Storm>) =>
      [0.05, 0.09, 0.13, 0.16, 0.5].map(r => pickKind({ ...newStorm(0), ...changes }, r).slice(0, 2)).join(' ')
    expect(kinds({ level: 1 })).toBe('no no no no no')
    expect(kinds({ level: 4 })).toBe('go bo ic ic no')
    expect(kinds({ level: 4, lives: 5 })).toBe('go bo he ic no')
    expect(kinds({ level: 4, freezeT: 1 })).toBe('go bo no no no')
  })

  it('measures speed in words of five letters', () => {
    expect(wpm({ ...newStorm(0), playT: 30, typedChars: 100 })).toBe(40)
    expect(wpm({ ...newStorm(0), playT: 3, typedChars: 100 })).toBe(0)
  })
})
