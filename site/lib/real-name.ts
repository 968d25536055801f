import { FAMOUS, NOT_NAMES } from './real-name-words'

const ROWS = ['qwertyuiop', 'asdfghjkl', 'zxcvbnm', 'abcdefghijklmnopqrstuvwxyz']
const RUNS = [...ROWS, ...ROWS.map(row => [...row].reverse().join(''))]

const UNREAL = 'That does not look like a real name. Please type your own real name.'

/** Letters that don't come apart into a plain letter and its accent. */
const LETTERS = new Map(
  "ßss æae ÆAe œoe ŒOe øo ØO łl ŁL đd ĐD ðd ÐD þth ÞTh ıi ’'"
    .split(' ')
    .map(([letter, ...plain]) => [letter, plain.join('')]),
)

/** The name as it is kept: plain letters (Åström becomes Astrom), spaces, dots, apostrophes, hyphens; 40 at most. */
export function cleanReal(typed: string): string {
  return typed
    .replace(/[^\0-\x7f]/g, letter => LETTERS.get(letter) ?? letter)
    .normalize('NFD')
    .replace(/[^A-Za-z\s.'-]/g, '')
    .replace(/\s+/g, ' ')
    .trim()
    .slice(0, 40)
}

const isUnreal = (word: string) =>
  NOT_NAMES.has(word) || (word.length > 3 && !/[aeiouy]/.test(word)) || /(.)\1\1/.test(word) || word.length > 14

/** Why the name can't be the player's real name, in words for the player; empty when nothing speaks against it. */
export function realProblem(real: string, player = ''): string {
  const words = real
    .toLowerCase()
    .split(/[\s.'-]+/)
    .filter(Boolean)
  if (!words.length) return 'Type your real first and last name.'
  if (words.length < 2) return 'Type your first AND last name.'
  if (words.length > 5) return 'That is too many names. Just your first and last name.'
  for (const word of words) {
    if (isUnreal(word)) return UNREAL
    if (word.length >= 4 && RUNS.some(run => run.includes(word)))
      return 'That looks like keyboard mashing. Please type your real name.'
  }
  const [first, last] = [words[0], words.at(-1)]
  if (first.length < 2) return 'Type your whole first name, not just a letter.'
  if (first === last) return UNREAL
  if (FAMOUS.has(`${first} ${last}`) || FAMOUS.has(words.join(' ')))
    return 'That is a famous person or character. Please type YOUR real name.'
  const letters = player.toLowerCase().replace(/[^a-z]/g, '')
  if (letters.length >= 4 && letters.includes(words.join('')))
    return 'Your player name is your real name, and everyone can see player names. Pick a made-up player name.'
  return ''
}
