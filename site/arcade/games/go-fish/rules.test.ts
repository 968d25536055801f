/*
 * Tries go fish without a screen: first on small hand-made deals with known answers, then in 300
 * whole games between computer players. The small deals are built from lists of ranks and use a
 * stub in place of chance. In the whole games one chance source shuffles, draws and feeds the
 * choices, and the helper throws when a player asks what the rules forbid.
 */
import { describe, expect, it } from 'vitest'
import { dice } from '../../kit/basics/random'
import { newDeck } from '../../kit/cards/deck'
import { aiChoose, forget, type Memory, remember } from './computer'
import { ask, fish, type Game, give, isOver, makeBooks, newGame, targets, totalBooks } from './rules'

/** Hands of these ranks, suits in turn. */
const situation = (...hands: number[][]): Game =>
  newGame(
    hands.map(ranks => ranks.map((r, i) => ({ r, s: i % 4 }))),
    [],
  )
const ranks = (game: Game) => game.hands.map(hand => hand.map(({ r }) => r))
const noChance = { rand: () => 0, randInt: () => 0 }

it('a question takes every card of the rank, and four make a book', () => {
  const game = situation([7, 7, 2], [7, 3, 7])
  give(game, 0, 1, ask(game, 0, 1, 7))
  expect(ranks(game)).toEqual([[7, 7, 2, 7, 7], [3]])
  expect(makeBooks(game, 0)).toHaveLength(1)
  expect(ranks(game)).toEqual([[2], [3]])
  expect(game.books).toEqual([[7], []])
})

describe('a hard computer player', () => {
  it('asks back what it has heard, until the cards have moved', () => {
    const game = situation([5, 9, 9], [5, 4], [2, 2, 2, 3])
    const mem: Memory = [[], [], []]
    ask(game, 1, 2, 5)
    remember(mem, game, 2, noChance)
    expect(aiChoose(game, mem, 0, 2, noChance)).toEqual({ q: 1, r: 5 })
    forget(mem, 5, 1)
    expect(aiChoose(game, mem, 0, 2, noChance)).toEqual({ q: 2, r: 9 })
  })

  it('does not ask the same twice in a row', () => {
    const game = situation([9, 9], [5, 4], [2, 2, 2, 3])
    // This fills `game.last`, and the next choice keeps rank 9 but turns to player 1, though
    // player 2 holds more cards.
    ask(game, 0, 2, 9)
    expect(aiChoose(game, [[], [], []], 0, 2, noChance)).toEqual({ q: 1, r: 9 })
  })
})

/** Plays a whole game; every player remembers and asks at its own strength. */
function playGame(levels: readonly number[], chance: ReturnType<typeof dice>): Game {
  const deck = chance.shuffle(newDeck())
  // Dealing shortens `deck`, so the same array passed as the pond holds what is left: of 52 cards,
  // four players leave 32.
  const game = newGame(
    levels.map(() => deck.splice(0, levels.length === 2 ? 7 : 5)),
    deck,
  )
  // One memory for each strength, not for each player: players of equal strength share theirs.
  const minds = [0, 1, 2].map((): Memory => levels.map(() => []))
  const lay = (p: number) => {
    for (const [{ r }] of makeBooks(game, p)) for (const mem of minds) forget(mem, r)
  }
  for (const p of levels.keys()) lay(p)
  for (let p = 0, steps = 0; !isOver(game); steps++) {
    if (steps > 5000) throw new Error('a game without end')
    if (!game.hands[p].length && fish(game, p, chance.randInt)) lay(p)
    let again = false
    if (game.hands[p].length && targets(game, p).length) {
      const { q, r } = aiChoose(game, minds[levels[p]], p, levels[p], chance)
      if (q === p || !game.hands[p].some(card => card.r === r)) throw new Error(`player ${p} may not ask ${q} for ${r}`)
      const cards = ask(game, p, q, r)
      // Remembering comes after `ask`, which records the question, and before `give` moves the
      // cards; q's rank is forgotten last, as he is about to lose it.
      for (const [level, mem] of minds.entries()) {
        remember(mem, game, level, chance)
        if (cards.length) forget(mem, r, q)
      }
      give(game, p, q, cards)
      // Fishing happens here only when q had nothing, and drawing the asked rank also earns
      // another turn.
      again = cards.length > 0 || fish(game, p, chance.randInt)?.r === r
    } else fish(game, p, chance.randInt)
    lay(p)
    if (!again) p = (p + 1) % levels.length
  }
  return game
}

it('the computer players finish their games by the rules, the stronger ones with more books', () => {
  const chance = dice(11)
  const books = [0, 0, 0]
  for (let n = 0; n < 300; n++) {
    const levels = [
      [0, 1, 2],
      [2, 0, 1],
      [1, 2, 0],
      [2, 2, 2, 2],
      [2, 2],
      [0, 0, 0, 0],
    ][n % 6]
    const game = playGame(levels, chance)
    expect(totalBooks(game)).toBe(13)
    // Only the three mixed tables count; there each strength sits once in each seat, so the order
    // of play favours none.
    if (n % 6 < 3) for (const [p, level] of levels.entries()) books[level] += game.books[p].length
  }
  expect(books[1]).toBeGreaterThan(books[0])
  expect(books[2]).toBeGreaterThan(books[0])
})
