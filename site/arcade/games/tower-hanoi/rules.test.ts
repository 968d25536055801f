import { expect, it } from 'vitest'
import {
  drop,
  FEWEST,
  type Game,
  GOAL,
  lift,
  MOST,
  minimum,
  newGame,
  nextOptimal,
  pointsOf,
  remainingOptimal,
  solved,
  starsOf,
  undo,
} from './rules'

function move(game: Game, from: number, to: number) {
  lift(game, from)
  return drop(game, to)
}

/** For every position of n disks the fewest moves to the goal, found by walking backwards from it. */
function distances(n: number): Map<string, number> {
  const key = (pegs: number[][]) => pegs.join('|')
  const end = [[], [], newGame(n).pegs[0]]
  const far = new Map([[key(end), 0]])
  const queue: number[][][] = [end]
  for (const pegs of queue) {
    for (const from of [0, 1, 2]) {
      for (const to of [0, 1, 2]) {
        const game: Game = { ...newGame(n), pegs: pegs.map(peg => [...peg]) }
        if (from === to || !lift(game, from) || !drop(game, to) || far.has(key(game.pegs))) continue
        far.set(key(game.pegs), far.get(key(pegs))! + 1)
        queue.push(game.pegs)
      }
    }
  }
  return far
}

it('knows the shortest way from every position', () => {
  for (const n of [3, 4, 5]) {
    const far = distances(n)
    expect(far.size).toBe(3 ** n)
    for (const [key, distance] of far) {
      const pegs = key.split('|').map(peg => (peg ? peg.split(',').map(Number) : []))
      const game: Game = { ...newGame(n), pegs }
      expect(remainingOptimal(game)).toBe(distance)
      const next = nextOptimal(game)
      expect(!next).toBe(distance === 0)
      if (!next) continue
      expect(move(game, next.from, next.to)).toBe(true)
      expect(far.get(game.pegs.join('|'))).toBe(distance - 1)
    }
  }
})

it('moves every tower in its minimum, for three stars', () => {
  for (let n = FEWEST; n <= MOST; n++) {
    const game = newGame(n)
    for (let next = nextOptimal(game); next; next = nextOptimal(game)) move(game, next.from, next.to)
    expect(solved(game)).toBe(true)
    expect([game.history.length, starsOf(game), pointsOf(game)]).toEqual([minimum(n), 3, 100 * n])
  }
})

it('counts only what is a move', () => {
  const game = newGame(3)
  expect(move(game, 0, 0)).toBe(true)
  expect(game.history).toEqual([])
  move(game, 0, GOAL)
  lift(game, 0)
  expect(drop(game, GOAL)).toBe(false)
  expect(game.held).toEqual({ disk: 2, from: 0 })
  undo(game)
  expect([game.pegs, game.history.length]).toEqual([[[3, 2], [], [1]], 1])
  undo(game)
  expect(game).toEqual(newGame(3))
  expect(undo(game)).toBe(false)
})

it('rates by the minimum, with two stars at most after a hint', () => {
  const rated = (moves: number, usedHint = false) => {
    const game: Game = { ...newGame(3), history: new Array(moves).fill({ from: 0, to: 1 }), usedHint }
    return [starsOf(game), pointsOf(game)]
  }
  expect([rated(7), rated(11), rated(12)[0], rated(7, true)]).toEqual([[3, 300], [2, 127], 1, [2, 200]])
})
