import { expect, it } from 'vitest'
import { dice } from '../../kit/basics/random'
import { bonus, type Card, type Event, flip, improve, MODES, newGame, pairsOf, peek, starsFor, step } from './rules'

/** An Easy board whose cards have landed, with the places of each face. */
function open() {
  const game = newGame(0, dice(3))
  for (let i = 0; i < 50; i++) step(game, 0.02)
  const faces = new Map<number, Card[]>()
  for (const card of game.cards) faces.set(card.face, [...(faces.get(card.face) ?? []), card])
  return { game, pairs: [...faces.values()] }
}
const kinds = (events: Event[]) => events.map(({ kind }) => kind)

it('deals every face twice and starts the clock with the last card', () => {
  MODES.forEach((_, mode) => {
    const game = newGame(mode, dice(mode + 1))
    const total = pairsOf(mode)
    expect(new Set(game.cards.map(({ face }) => face)).size).toBe(total)
    expect(game.cards).toHaveLength(2 * total)
    expect(flip(game, game.cards[0])).toEqual([])
    for (let i = 0; i < 100; i++) step(game, 0.01)
    expect(game.time).toBeCloseTo([0.57, 0.48, 0.37, 0.39][mode], 1)
  })
})

it('lets a third card turn a mismatch back, and counts moves by pairs of cards', () => {
  const { game, pairs } = open()
  const [[a, a2], [b], [c, c2]] = pairs
  expect(kinds([...flip(game, a), ...flip(game, b)])).toEqual(['turn', 'turn', 'miss'])
  expect(flip(game, b)).toEqual([])
  expect(kinds(flip(game, c))).toEqual(['back', 'turn'])
  expect([a.up, b.up, c.up, game.moves]).toEqual([false, false, true, 1])
  expect(flip(game, c2).at(-1)).toMatchObject({ kind: 'match', points: 150, lucky: true })
  flip(game, a2)
  // The second card is known: skill, not luck.
  expect(flip(game, a).at(-1)).toMatchObject({ kind: 'match', points: 200, lucky: false })
  flip(game, pairs[3][0])
  flip(game, b)
  expect(kinds(step(game, 0.84))).toEqual([])
  expect(step(game, 0.02)).toEqual([{ kind: 'back', streakLost: 2 }])
})

it('peeks once: two moves, the streak and the half move are gone, and nothing seen counts as known', () => {
  const { game, pairs } = open()
  const [[a, a2], [b, b2]] = pairs
  flip(game, a)
  flip(game, a2)
  flip(game, b)
  expect(peek(game)).toEqual([])
  expect(game).toMatchObject({ moves: 3, streak: 0, open: [] })
  expect(peek(game)).toBeUndefined()
  expect(flip(game, b)).toEqual([])
  step(game, 1.31)
  flip(game, b2)
  expect(flip(game, b).at(-1)).toMatchObject({ lucky: true })
})

it('rates by moves, never subtracts for time, and keeps the best of each', () => {
  const limits = MODES.map((_, mode) => {
    const stars = Array.from({ length: 60 }, (_, moves) => starsFor(moves, pairsOf(mode)))
    return [stars.lastIndexOf(3), stars.lastIndexOf(2)]
  })
  expect(limits).toEqual([
    [9, 12],
    [15, 20],
    [22, 30],
    [29, 40],
  ])
  const { game } = open()
  Object.assign(game, { moves: 10, time: 500 })
  expect(bonus(game)).toBe(400)
  game.time = 42.7
  expect(improve(undefined, game)).toEqual({ moves: 10, time: 42, stars: 2 })
  expect(improve({ moves: 8, time: 50, stars: 3 }, game)).toEqual({ moves: 8, time: 42, stars: 3 })
  expect(improve({ moves: 8, time: 42, stars: 3 }, game)).toEqual({ moves: 8, time: 42, stars: 3 })
})
