import { expect, it } from 'vitest'
import { rng } from '../../kit/basics/random'
import {
  advance,
  answerOffer,
  done,
  gameValue,
  humanDoubles,
  isDecided,
  type Match,
  mayFinish,
  mayMove,
  mayRoll,
  movePath,
  newMatch,
  nextGame,
  roll,
  targetsFrom,
  undo,
} from './match'
import { initial, type Position } from './rules'

const chanceOf = (seed: number) => {
  const random = rng(seed)
  return {
    rand: (a: number, b: number) => a + random() * (b - a),
    randInt: (a: number, b: number) => Math.floor(a + random() * (b - a + 1)),
  }
}

/** The human is to move in a position with these dice. */
function toMove(points: Record<number, number>, dice: number[]): Match {
  const m = newMatch({ diff: 1, len: 3, cube: 1 })
  const chance = { rand: () => 0, randInt: () => dice[n++ % 2] }
  let n = 0
  m.phase = 'preroll'
  m.S = { pts: Array.from({ length: 24 }, (_, i) => points[i] ?? 0), bar: [0, 0], off: [0, 0] }
  roll(m, chance)
  advance(m, 1, chance)
  return m
}

const rest = (m: Match) => {
  for (let i = 0; i < 5; i++) advance(m, 0.4, chanceOf(1))
}

it('undo takes a hit back, with its points', () => {
  const m = toMove({ 20: 2, 18: -1, 0: -2 }, [2, 5])
  const before = structuredClone(m.S)
  for (let again = 0; again < 3; again++) {
    movePath(m, targetsFrom(m, 20).get(18)!)
    rest(m)
    expect(m.S.bar).toEqual([0, 1])
    expect(m.earned).toBe(5)
    undo(m)
    expect(m.S).toEqual(before)
    expect(m.earned).toBe(0)
  }
})

it('a way over several points is undone step by step', () => {
  const m = toMove({ 20: 4, 0: -2 }, [3, 3])
  const path = targetsFrom(m, 20).get(8)!
  expect(path).toHaveLength(4)
  movePath(m, path)
  rest(m)
  expect(mayFinish(m)).toBe(true)
  for (const point of [11, 14, 17]) {
    undo(m)
    expect(m.S.pts[point]).toBe(1)
  }
  done(m)
  expect(mayMove(m)).toBe(true)
})

it.each([
  [{ off: [15, 1] }, 1],
  [{ off: [15, 0] }, 2],
  [{ off: [15, 0], bar: [0, 1] }, 3],
  [{ off: [15, 0], pts: initial().pts }, 3],
  [{ off: [15, 0], pts: Array(24).fill(0).fill(-1, 6) }, 2],
])('%# is worth its points', (part, value) => {
  const S: Position = { pts: Array(24).fill(0), bar: [0, 0], off: [0, 0], ...(part as Partial<Position>) }
  expect(gameValue(S, 0)[0]).toBe(value)
})

it('matches with the cube come to their end', () => {
  const ends = new Set<string>()
  for (let seed = 1; seed <= 40; seed++) {
    const chance = chanceOf(seed)
    const m = newMatch({ diff: seed % 3, len: 5, cube: 1 })
    for (let n = 0; n < 20000 && !isDecided(m); n++) {
      advance(m, 0.4, chance)
      if (m.phase === 'offer') answerOffer(m, chance.rand(0, 1) < 0.7)
      else if (m.result) nextGame(m)
      else if (mayRoll(m)) {
        if (chance.rand(0, 1) < 0.05) humanDoubles(m, chance)
        if (mayRoll(m)) roll(m, chance)
      } else if (mayFinish(m)) done(m)
      else if (mayMove(m)) {
        const from = m.legal[chance.randInt(0, m.legal.length - 1)].from
        movePath(m, [...targetsFrom(m, from).values()][0])
      }
      if (m.result) ends.add(m.result.label)
      m.events.length = 0
    }
    expect(isDecided(m)).toBe(true)
  }
  expect(ends).toEqual(new Set(['Single game', 'Gammon!', 'Backgammon!', 'Double declined']))
})
