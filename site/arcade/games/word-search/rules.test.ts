import { expect, it } from 'vitest'
import { dice } from '../../kit/basics/random'
import { bonus, find, type Game, isDone, line, MODES, newGame } from './rules'
import { THEMES } from './themes'

it('has lists of different words that cannot be mistaken for each other', () => {
  const all = THEMES.flatMap(({ words }) => words)
  expect(THEMES.map(({ words }) => words.length)).toEqual([17, 16, 16, 16, 16, 16, 15, 16, 16])
  expect(new Set(all).size).toBe(144)
  for (const { words } of THEMES) {
    for (const word of words) {
      expect(word).toMatch(/^[A-Z]{3,8}$/)
      const back = [...word].reverse().join('')
      expect(words.filter(other => other.includes(word) || other.includes(back))).toEqual([word])
    }
  }
})

it('hides every word where it says, in the directions of the size', () => {
  MODES.forEach(({ n, words: count }, mode) => {
    const steps = new Set<number>()
    for (let seed = 1; seed <= 60; seed++) {
      const { words, letters } = newGame(mode, dice(seed))
      expect(words).toHaveLength(count)
      expect(letters.every(letter => /^[A-Z]$/.test(letter))).toBe(true)
      for (const { text, cells } of words) {
        expect(cells.map(cell => letters[cell]).join('')).toBe(text)
        expect(line(n, cells[0], cells[text.length - 1])).toEqual(cells)
        steps.add(cells[1] - cells[0])
      }
    }
    const ways = [1, n, n + 1, 1 - n, -1, -n, -1 - n, n - 1].slice(0, [3, 5, 8][mode])
    expect([...steps].sort()).toEqual(ways.sort())
  })
})

it.each([
  ['to the nearest direction', [2, 2], [5, 3], [22, 23, 24, 25]],
  ['diagonally', [2, 2], [4, 3], [22, 33, 44]],
  ['backwards', [2, 2], [0, 0], [22, 11, 0]],
  ['up to the edge', [8, 0], [9, 2], [8, 19]],
  ['on the spot', [4, 4], [4, 4], [44]],
])('selects %s', (_, [x0, y0], [x1, y1], cells) => {
  expect(line(10, 10 * y0 + x0, 10 * y1 + x1)).toEqual(cells)
})

it('finds a word once, in either direction and wherever it can be read', () => {
  const word = (text: string, cells: number[]) => ({ text, cells, found: false })
  const game: Game = {
    mode: 0,
    theme: '',
    n: 4,
    letters: [...'FIGAGXXXIXXXFXXX'],
    found: [],
    time: 0,
    words: [word('FIG', [0, 1, 2]), word('GAP', [2, 3, 7])],
  }
  expect(find(game, [0, 1])).toBeUndefined()
  expect(find(game, [4, 8, 12])).toMatchObject({ text: 'FIG', cells: [12, 8, 4] })
  expect(find(game, [0, 1, 2])).toBeUndefined()
  expect([game.found.length, isDone(game)]).toEqual([1, false])
})

it('pays for speed, and more for larger grids', () => {
  const at = (mode: number, time: number) => bonus({ ...newGame(mode, dice(1)), time })
  expect([at(0, 0), at(1, 0), at(2, 100), at(0, 180)]).toEqual([410, 700, 790, 50])
})
