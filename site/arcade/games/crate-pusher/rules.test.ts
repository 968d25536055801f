import { expect, it } from 'vitest'
import { DOWN, LEFT, RIGHT, UP } from '../../kit/play/steer'
import { LEVELS } from './levels'
import { ahead, cornerStuck, type Game, move, newGame, pathBehind, pathTo, redo, starsFor, undo } from './rules'

const DIRS = [UP, DOWN, LEFT, RIGHT]

/** Cells from which a crate can be pushed to some target, as seen by pulling one away from each. */
function hopeful({ grid: { w, targets, floor } }: Game): Set<number> {
  const reached = new Set(targets)
  for (const cell of reached) {
    for (const dir of DIRS) {
      const next = ahead(w, cell, dir)
      if (floor.has(next) && floor.has(ahead(w, next, dir))) reached.add(next)
    }
  }
  return reached
}

/** The fewest moves that solve the level: tries everything, one move at a time. */
function fewest(game: Game): number {
  const { w, targets, floor } = game.grid
  const cells = [...floor]
  const size = cells.length
  const numberOf = new Map(cells.map((cell, i) => [cell, i]))
  const next = DIRS.map(dir => Int16Array.from(cells, cell => numberOf.get(ahead(w, cell, dir)) ?? -1))
  const good = hopeful(game)
  const alive = cells.map(cell => good.has(cell))
  const home = cells.map(cell => targets.has(cell))
  const code = (player: number, crates: number[]) => crates.reduce((sum, crate) => sum * size + crate, player)
  const first = game.crates.map(cell => numberOf.get(cell)!).sort((a, b) => a - b)
  let frontier = [[numberOf.get(game.player)!, ...first]]
  const seen = new Set([code(frontier[0][0], first)])
  for (let moves = 1; frontier.length; moves++) {
    const found: number[][] = []
    for (const [player, ...crates] of frontier) {
      for (const step of next) {
        const to = step[player]
        if (to < 0) continue
        const crate = crates.indexOf(to)
        let moved = crates
        if (crate >= 0) {
          const beyond = step[to]
          if (beyond < 0 || !alive[beyond] || crates.includes(beyond)) continue
          moved = crates.map((at, i) => (i === crate ? beyond : at)).sort((a, b) => a - b)
          if (moved.every(at => home[at])) return moves
        }
        const key = code(to, moved)
        if (seen.has(key)) continue
        seen.add(key)
        found.push([to, ...moved])
      }
    }
    frontier = found
  }
  return Infinity
}

it.each(LEVELS)('$name is solved in $par moves and no fewer', level => {
  const game = newGame(level)
  expect(game.crates.length).toBe(game.grid.targets.size)
  expect(fewest(game)).toBe(level.par)
})

const map = (...rows: string[]) => newGame({ name: '', par: 1, rows })
const steps = (game: Game, ...dirs: (typeof UP)[]) => dirs.map(dir => move(game, dir).kind)

it('pushes one crate at a time, and takes steps back and forth until the next new one', () => {
  const game = map('########', '#@$ $$.#', '#  $ ..#', '########')
  const start = { player: game.player, crates: game.crates, moves: 0, pushes: 0 }
  expect(steps(game, LEFT, RIGHT, RIGHT, DOWN)).toEqual(['wall', 'push', 'blocked', 'walk'])
  expect(game).toMatchObject({ moves: 2, pushes: 1 })
  undo(game)
  undo(game)
  expect(undo(game)).toBe(false)
  expect(game).toMatchObject(start)
  redo(game)
  expect(game).toMatchObject({ moves: 1, pushes: 1 })
  steps(game, LEFT)
  expect(redo(game)).toBe(false)
})

it('calls a crate stuck in a corner and along a wall without a target, nowhere else', () => {
  const { grid } = map('#######', '#@    #', '#  $  #', '#    .#', '#######')
  const stuck = [...grid.floor].filter(cell => cornerStuck(grid, cell)).map(cell => [cell % 7, Math.floor(cell / 7)])
  expect(stuck).toEqual(expect.arrayContaining([1, 2, 3, 4, 5].map(x => [x, 1])))
  expect(stuck).toEqual(expect.arrayContaining([1, 2, 3].map(y => [1, y])))
  expect(stuck.length).toBe(7)
})

it('walks round crates, and to the nearest side from which one can be pushed', () => {
  const game = newGame(LEVELS[0])
  steps(game, LEFT, UP)
  expect(pathBehind(game, game.crates[0])).toEqual([RIGHT, DOWN])
  expect(pathTo(game, game.crates[0])).toBeUndefined()
  expect(pathTo(game, game.player)).toEqual([])
})

it('rates a clear by its par', () => {
  expect([57, 58, 82, 83].map(moves => starsFor(moves, 51))).toEqual([3, 2, 2, 1])
  expect([3, 4, 5].map(moves => starsFor(moves, 2))).toEqual([3, 2, 1])
})
