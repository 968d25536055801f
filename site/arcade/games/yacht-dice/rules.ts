/** Five dice, thirteen rounds: up to three rolls, then one open row of the card is filled. */
import type { Helpers } from '../../contract'

export const ROUNDS = 13
export const ROLLS = 3
/** The rows of one face each, which earn the upper bonus together. */
export const UPPER = 6
export const UPPER_GOAL = 63
const UPPER_BONUS = 35
const YACHT_BONUS = 100
export const YACHT = 11

/** All that a scoring choice changes. */
type Turn = {
  dice: readonly number[]
  held: readonly boolean[]
  rollsLeft: number
  /** Points by row; undefined while open. */
  card: readonly (number | undefined)[]
  /** Earned by further Yachts, 100 each. */
  yachtBonus: number
}

export type Game = Turn & {
  /** Before the last scoring choice; forgotten with the next roll. */
  before?: Turn
}

type Hand = {
  /** How many dice show each face, from 1 on. */
  counts: readonly number[]
  total: number
  /** The longest run of neighbouring faces. */
  run: number
  /** A Yacht once its row is filled: it counts as any straight and as a full house. */
  joker: boolean
}

const face = (name: string, n: number) => ({ name, score: ({ counts }: Hand) => n * counts[n - 1] })
const ofAKind = (name: string, n: number) => ({
  name,
  score: ({ counts, total }: Hand) => (Math.max(...counts) >= n ? total : 0),
})
const straight = (name: string, length: number, points: number) => ({
  name,
  score: ({ run, joker }: Hand) => (joker || run >= length ? points : 0),
})

export const CATS = [
  ...['Ones', 'Twos', 'Threes', 'Fours', 'Fives', 'Sixes'].map((name, i) => face(name, i + 1)),
  ofAKind('Three of a kind', 3),
  ofAKind('Four of a kind', 4),
  {
    name: 'Full house',
    score: ({ counts, joker }: Hand) => (joker || (counts.includes(2) && counts.includes(3)) ? 25 : 0),
  },
  straight('Small straight', 4, 30),
  straight('Large straight', 5, 40),
  { name: 'Yacht', score: ({ counts }: Hand) => (counts.includes(5) ? 50 : 0) },
  { name: 'Chance', score: ({ total }: Hand) => total },
]

export const newGame = (): Game => ({
  dice: [1, 2, 3, 4, 5],
  held: Array(5).fill(false),
  rollsLeft: ROLLS,
  card: Array(ROUNDS).fill(undefined),
  yachtBonus: 0,
})

const sum = (values: readonly (number | undefined)[]) => values.reduce<number>((total, v) => total + (v ?? 0), 0)
export const isYacht = ({ dice }: Game) => dice.every(v => v === dice[0])
export const isJoker = (game: Game) => isYacht(game) && game.card[YACHT] !== undefined
export const upperSum = ({ card }: Game) => sum(card.slice(0, UPPER))
export const upperBonus = (game: Game) => (upperSum(game) >= UPPER_GOAL ? UPPER_BONUS : 0)
export const grandTotal = (game: Game) => sum(game.card) + upperBonus(game) + game.yachtBonus
const filled = ({ card }: Game) => card.filter(points => points !== undefined).length
export const isFinished = (game: Game) => filled(game) === ROUNDS
/** Counted from 1. */
export const roundOf = (game: Game) => Math.min(ROUNDS, filled(game) + 1)
export const hasRolled = ({ rollsLeft }: Game) => rollsLeft < ROLLS
export const mayHold = (game: Game) => hasRolled(game) && game.rollsLeft > 0

/** What the dice are worth in each row. */
export function values(game: Game): number[] {
  const counts = [1, 2, 3, 4, 5, 6].map(n => game.dice.filter(v => v === n).length)
  let run = 0
  let longest = 0
  for (const count of counts) {
    run = count ? run + 1 : 0
    longest = Math.max(longest, run)
  }
  const hand = { counts, total: sum(game.dice), run: longest, joker: isJoker(game) }
  return CATS.map(({ score }) => score(hand))
}

/** Throws the dice that aren't held. */
export function roll(game: Game, randInt: Helpers['randInt']) {
  game.dice = game.dice.map((v, i) => (game.held[i] ? v : randInt(1, 6)))
  game.rollsLeft--
  game.before = undefined
}

export function hold(game: Game, i: number) {
  game.held = game.held.map((held, k) => (k === i ? !held : held))
}

/** Fills an open row and starts the next round, if there is one. */
export function fill(game: Game, row: number) {
  const { before: _, ...turn } = game
  const points = values(game)[row]
  if (isYacht(game) && game.card[YACHT] === 50) game.yachtBonus += YACHT_BONUS
  game.card = game.card.map((old, i) => (i === row ? points : old))
  if (isFinished(game)) return
  game.held = game.held.map(() => false)
  game.rollsLeft = ROLLS
  game.before = turn
}

/** Takes the last scoring choice back. */
export function undo(game: Game) {
  Object.assign(game, game.before, { before: undefined })
}
