import { describe, expect, it } from 'vitest'
import { dice } from '../../kit/basics/random'
import { aiPick } from './computer'
import {
  ARM_CELLS,
  apply,
  CELLS,
  closest,
  distSum,
  filled,
  genMoves,
  hopsFrom,
  newRace,
  type Race,
  stepsFrom,
  TIPS,
  target,
} from './rules'

const hole = (x: number, z: number) => CELLS.findIndex(cell => cell.x === x && cell.z === z)

/** A race with these marbles only, as x, z and owner. */
function race(players: number, marbles: [x: number, z: number, p: number][], extra: Partial<Race> = {}): Race {
  const board = CELLS.map(() => -1)
  for (const [x, z, p] of marbles) board[hole(x, z)] = p
  return { ...newRace(players), board, ...extra }
}
const reached = (race: Race, from: number) =>
  genMoves(race, 0)
    .filter(move => move.from === from)
    .map(({ to }) => to)

describe('star checkers', () => {
  it('has 121 holes, ten in each point, and seats everyone opposite the goal', () => {
    expect(CELLS).toHaveLength(121)
    expect(ARM_CELLS.map(cells => cells.length)).toEqual(Array(6).fill(10))
    expect(TIPS[3]).toBe(hole(-4, 8))
    for (const players of [2, 3, 4, 5, 6]) {
      const start = newRace(players)
      expect(start.seats.map((_, p) => distSum(start, p))).toEqual(Array(players).fill(140))
    }
  })

  it('chains hops over any marble, crosses foreign points and rests in none', () => {
    const start = hole(-4, 4)
    const foreign = hole(-6, 4)
    const beyond = hole(-4, 2)
    const r = race(2, [
      [-4, 4, 0],
      [-5, 4, 1],
      [-5, 3, 1],
    ])
    expect(hopsFrom(r.board, start, [start])).toEqual([foreign])
    expect(reached(r, start)).not.toContain(foreign)
    expect(genMoves(r, 0).find(({ to }) => to === beyond)?.path).toEqual([start, foreign, beyond])
  })

  it('keeps a marble in the target point', () => {
    const edge = hole(2, -5)
    const r = race(2, [[2, -5, 0]])
    expect(CELLS[edge].arm).toBe(target(r, 0))
    expect(stepsFrom(r, 0, edge).every(to => CELLS[to].arm === 0)).toBe(true)
    expect(stepsFrom(r, 0, edge)).not.toHaveLength(0)
  })

  it("doesn't let marbles that never leave home spoil a late win", () => {
    const board = newRace(4).board.map((p, i) => (ARM_CELLS[0].indexOf(i) > 2 ? 0 : p))
    const late = { ...newRace(4), board, moveCount: 160 }
    expect(filled(late, 0)).toBe(true)
    expect(filled({ ...late, moveCount: 159 }, 0)).toBe(false)
    expect(filled({ ...late, board: board.map((p, i) => (i === ARM_CELLS[0][0] ? 3 : p)) }, 0)).toBe(false)
    expect(filled({ ...newRace(4), moveCount: 160 }, 0)).toBe(false)
  })

  it('gives a tie at the end of time to the rival', () => {
    const start = newRace(3)
    expect(closest(start)).toEqual({ how: 'tied', rival: 1 })
    const ahead = (p: number) => apply(start, p, genMoves(start, p).find(move => CELLS[move.to].arm < 0)!)
    expect(closest(ahead(0))).toEqual({ how: 'closest', winner: 0 })
    expect(closest(ahead(2))).toEqual({ how: 'closest', winner: 2 })
  })

  it('has computer players of rising strength', () => {
    const chance = dice(4)
    const wins = (strong: number, weak: number) => {
      let won = 0
      for (let game = 0; game < 6; game++) {
        let r = newRace(2)
        let turn = game % 2
        for (; ; turn = 1 - turn) {
          const move = aiPick(r, turn, turn ? weak : strong, chance)
          if (move) r = apply(r, turn, move)
          if (filled(r, turn)) break
          r.moveCount++
          expect(r.moveCount).toBeLessThan(600)
        }
        if (turn === 0) won++
      }
      return won
    }
    expect(wins(1, 0)).toBeGreaterThanOrEqual(5)
    expect(wins(2, 1)).toBeGreaterThanOrEqual(4)
  })
})
