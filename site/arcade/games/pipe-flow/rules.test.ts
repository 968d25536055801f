import { expect, it } from 'vitest'
import { dice } from '../../kit/basics/random'
import { bfs, curMask, gen, hint, newGame, openValve, pointsFor, rotate, starsFor, step, won } from './rules'

const levels = Array.from({ length: 16 }, (_, lv) => gen(lv))

function flow(game: ReturnType<typeof newGame>) {
  const kinds: string[] = []
  while (!kinds.includes('end')) for (const { kind } of step(game, 1 / 60)) kinds.push(kind)
  return kinds
}

it('makes the same sixteen networks everywhere', () => {
  expect(levels[0]).toEqual({
    w: 4,
    h: 4,
    pump: 8,
    drains: [1, 2, 6],
    time: 47,
    masks: [6, 8, 2, 12, 3, 12, 2, 13, 4, 7, 12, 5, 3, 9, 3, 9],
    turns: [3, 2, 0, 3, 3, 1, 3, 3, 0, 3, 3, 2, 3, 2, 1, 3],
  })
  expect(levels[15].drains).toEqual([0, 2, 5, 15, 23, 26, 30, 32, 36, 37, 42, 54, 59])
  expect(levels.map(({ drains }) => drains.length)).toEqual([3, 4, 3, 6, 5, 7, 7, 11, 12, 12, 16, 14, 13, 9, 13, 13])
  expect(levels.map(({ time }) => time).slice(1)).toEqual([
    46, 45, 52, 61, 69, 67, 76, 84, 82, 102, 98, 105, 101, 98, 94,
  ])
})

it('begins every level unsolved, and the turns that are missing bring water to every tile', () => {
  for (const level of levels) {
    const game = newGame(level)
    expect(bfs(game)).toBe(false)
    level.turns.forEach((turns, cell) => void rotate(game, cell, turns))
    expect(bfs(game)).toBe(true)
    expect(game.leaks).toEqual([])
    expect(game.dist).not.toContain(-1)
    openValve(game)
    expect(flow(game).filter(kind => kind === 'drain').length).toBe(level.drains.length)
    expect([won(game), starsFor(game)]).toEqual([true, 3])
  }
})

it('opens the valve by itself, spills at open ends and turns nothing from then on', () => {
  const game = newGame(levels[0])
  const kinds = flow(game)
  expect(kinds[0]).toBe('open')
  expect(kinds.filter(kind => kind === 'spill').length).toBe(game.leaks.length)
  expect(game.leaks.length).toBeGreaterThan(0)
  expect([game.timeLeft, won(game), rotate(game, 0, 1), openValve(game)]).toEqual([0, false, false, false])
})

it('solves a level by hints alone, for one star and at least 20 points', () => {
  const game = newGame(levels[3])
  const chance = dice(1)
  while (!bfs(game)) {
    const cell = hint(game, chance)!
    expect(curMask(game, cell)).toBe(levels[3].masks[cell])
  }
  expect([game.timeLeft, starsFor(game), pointsFor(game, 3)]).toEqual([1, 1, 20])
})
