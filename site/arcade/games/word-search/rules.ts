import type { Helpers } from '../../contract'
import { THEMES } from './themes'

/** Steps in columns and rows; easier grids use only the first ones. */
const WAYS = [
  [1, 0],
  [0, 1],
  [1, 1],
  [1, -1],
  [-1, 0],
  [0, -1],
  [-1, -1],
  [-1, 1],
] as const

export const MODES = [
  { name: 'Easy', n: 10, words: 7, ways: 3 },
  { name: 'Medium', n: 12, words: 10, ways: 5 },
  { name: 'Hard', n: 14, words: 13, ways: 8 },
]

/** Without the rare letters, which would give words away. */
const ALPHABET = 'ABCDEFGHIJKLMNOPRSTUWY'
const TRIES = 300

/** Cells are numbered row by row from the top left; `cells` run from the first letter to the last. */
export type Word = { text: string; cells: number[]; found: boolean }

export type Game = {
  mode: number
  theme: string
  /** Side of the grid. */
  n: number
  letters: string[]
  /** In alphabetical order. */
  words: Word[]
  /** In the order in which they were found. */
  found: Word[]
  time: number
}

type Chance = Pick<Helpers, 'randInt' | 'shuffle'>

export function newGame(mode: number, chance: Chance): Game {
  const { n } = MODES[mode]
  while (true) {
    const { name: theme, words } = THEMES[chance.randInt(0, THEMES.length - 1)]
    const letters: string[] = Array(n * n).fill('')
    const placed = hide(words, letters, mode, chance)
    if (!placed) continue
    const random = () => ALPHABET[chance.randInt(0, ALPHABET.length - 1)]
    return {
      mode,
      theme,
      n,
      letters: letters.map(letter => letter || random()),
      words: placed.sort((a, b) => (a.text < b.text ? -1 : 1)),
      found: [],
      time: 0,
    }
  }
}

/** Writes some of the words into the grid, the longest first; nothing when one finds no place. */
function hide(words: readonly string[], letters: string[], mode: number, chance: Chance): Word[] | undefined {
  const { n, words: count, ways } = MODES[mode]
  const pool = chance.shuffle([...words]).slice(0, count)
  const placed: Word[] = []
  for (const text of pool.sort((a, b) => b.length - a.length)) {
    const fits = (cells: number[]) =>
      cells.length === text.length && cells.every((cell, i) => !letters[cell] || letters[cell] === text[i])
    let cells: number[] = []
    for (let left = TRIES; left && !fits(cells); left--) {
      const way = WAYS[chance.randInt(0, ways - 1)]
      cells = walk(n, chance.randInt(0, n * n - 1), way, text.length)
    }
    if (!fits(cells)) return undefined
    cells.forEach((cell, i) => {
      letters[cell] = text[i]
    })
    placed.push({ text, cells, found: false })
  }
  return placed
}

/** Up to `length` cells in a straight line, fewer when it leaves the grid. */
function walk(n: number, from: number, [dx, dy]: readonly [number, number], length: number): number[] {
  const cells: number[] = []
  let x = from % n
  let y = Math.floor(from / n)
  for (; cells.length < length && x >= 0 && x < n && y >= 0 && y < n; x += dx, y += dy) cells.push(y * n + x)
  return cells
}

/** The cells of a drag: straight from its first one, in the direction that is nearest to its end. */
export function line(n: number, from: number, to: number): number[] {
  const dx = (to % n) - (from % n)
  const dy = Math.floor(to / n) - Math.floor(from / n)
  const angle = (Math.round(Math.atan2(dy, dx) / (Math.PI / 4)) * Math.PI) / 4
  const way = [Math.round(Math.cos(angle)), Math.round(Math.sin(angle))] as const
  return walk(n, from, way, Math.max(Math.abs(dx), Math.abs(dy)) + 1)
}

/** Marks the word that can be read along the cells, in either direction, as found there. */
export function find({ letters, words, found }: Game, cells: readonly number[]): Word | undefined {
  const there = cells.map(cell => letters[cell]).join('')
  const back = [...there].reverse().join('')
  const word = words.find(({ text, found }) => !found && (text === there || text === back))
  if (!word) return undefined
  word.cells = word.text === there ? [...cells] : [...cells].reverse()
  word.found = true
  found.push(word)
  return word
}

export const isDone = ({ words, found }: Game) => found.length === words.length

export const worthOf = ({ text }: Word) => 10 * text.length

export const bonus = ({ mode, words, time }: Game) =>
  Math.max(50, Math.round(200 + 200 * mode + 30 * words.length - 2 * time))
