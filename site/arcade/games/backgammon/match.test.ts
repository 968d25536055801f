/*
 * Plays backgammon turns and matches by calling `advance` with fixed time steps, on scripted or
 * seeded chance so that runs repeat. Single turns start from a hand-set position with known dice,
 * then check undo, finishing and bearing off. A last test plays seeded matches with the cube until
 * a side has the points. Moves, undo and done are refused while a checker is in the air, so
 * flights are run out first.
 */
import { expect, it } from 'vitest'
import { rng } from '../../kit/basics/random'
import {
  advance,
  answerOffer,
  done,
  gameValue,
  humanDoubles,
  isDecided,
  isRunning,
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
import { initial, OFF, type Position } from './rules'

const chanceOf = (seed: number) => {
  const random = rng(seed)
  return {
    rand: (a: number, b: number) => a + random() * (b - a),
    randInt: (a: number, b: number) => Math.floor(a + random() * (b - a + 1)),
  }
}

/** The human is to move in a position with these dice. */
function toMove(points: Record<number, number>, dice: number[]): Match {
  const match = newMatch({ diff: 1, len: 3, cube: 1 })
  // `roll` draws twice, so the two dice come out in the order given; equal dice such as [3, 3]
  // give four steps.
  const chance = { rand: () => 0, randInt: () => dice[n++ % 2] }
  let n = 0
  match.phase = 'preroll'
  match.position = { pts: Array.from({ length: 24 }, (_, i) => points[i] ?? 0), bar: [0, 0], off: [0, 0] }
  roll(match, chance)
  // One second outlasts the 0.6 s tumble, which brings the match to 'move' with its legal steps
  // found.
  advance(match, 1, chance)
  return match
}

const rest = (match: Match) => {
  // Each call lands at most one checker in a chain, as the next takes off at 0 s. Five calls cover
  // four steps, or a step and the flight of the checker it hit.
  for (let i = 0; i < 5; i++) advance(match, 0.4, chanceOf(1))
}

it('undo takes a hit back, with its points', () => {
  const match = toMove({ 20: 2, 18: -1, 0: -2 }, [2, 5])
  const before = structuredClone(match.position)
  for (let again = 0; again < 3; again++) {
    movePath(match, targetsFrom(match, 20).get(18)!)
    rest(match)
    expect(match.position.bar).toEqual([0, 1])
    expect(match.earned).toBe(5)
    undo(match)
    expect(match.position).toEqual(before)
    expect(match.earned).toBe(0)
  }
})

it('a way over several points is undone step by step', () => {
  const match = toMove({ 20: 4, 0: -2 }, [3, 3])
  const path = targetsFrom(match, 20).get(8)!
  expect(path).toHaveLength(4)
  movePath(match, path)
  rest(match)
  expect(mayFinish(match)).toBe(true)
  // The way was 20, 17, 14, 11, 8, so the first undo puts the checker back on 11.
  for (const point of [11, 14, 17]) {
    undo(match)
    expect(match.position.pts[point]).toBe(1)
  }
  // Steps are owed again after the undos, so this must change nothing.
  done(match)
  expect(mayMove(match)).toBe(true)
})

it('runs on until the human is asked, or the last checker is off', () => {
  const match = toMove({ 2: 1, 1: 1, 23: -15 }, [3, 2])
  match.position.off[0] = 13
  const bearOff = (from: number) => movePath(match, targetsFrom(match, from).get(OFF)!)
  const playOut = () => {
    while (isRunning(match)) advance(match, 0.05, chanceOf(1))
  }
  bearOff(2)
  playOut()
  expect(mayMove(match)).toBe(true)
  bearOff(1)
  playOut()
  expect(match.result).toMatchObject({ w: 0 })
})

it.each([
  [{ off: [15, 1] }, 1],
  [{ off: [15, 0] }, 2],
  [{ off: [15, 0], bar: [0, 1] }, 3],
  [{ off: [15, 0], pts: initial().pts }, 3],
  [{ off: [15, 0], pts: Array(24).fill(0).fill(-1, 6) }, 2],
])('%# is worth its points', (part, value) => {
  const position: Position = { pts: Array(24).fill(0), bar: [0, 0], off: [0, 0], ...(part as Partial<Position>) }
  expect(gameValue(position, 0)[0]).toBe(value)
})

it('matches with the cube come to their end', () => {
  const ends = new Set<string>()
  for (let seed = 1; seed <= 40; seed++) {
    const chance = chanceOf(seed)
    const match = newMatch({ diff: seed % 3, len: 5, cube: 1 })
    // The cap turns a match that gets stuck into a failed check instead of an endless loop.
    for (let n = 0; n < 20000 && !isDecided(match); n++) {
      advance(match, 0.4, chance)
      if (match.phase === 'offer') answerOffer(match, chance.rand(0, 1) < 0.7)
      else if (match.result) nextGame(match)
      else if (mayRoll(match)) {
        if (chance.rand(0, 1) < 0.05) humanDoubles(match, chance)
        // Asked again because a declined double has just ended the game.
        if (mayRoll(match)) roll(match, chance)
      } else if (mayFinish(match)) done(match)
      else if (mayMove(match)) {
        const from = match.legal[chance.randInt(0, match.legal.length - 1)].from
        movePath(match, [...targetsFrom(match, from).values()][0])
      }
      if (match.result) ends.add(match.result.label)
      match.events.length = 0
    }
    expect(isDecided(match)).toBe(true)
  }
  expect(ends).toEqual(new Set(['Single game', 'Gammon!', 'Backgammon!', 'Double declined']))
})
