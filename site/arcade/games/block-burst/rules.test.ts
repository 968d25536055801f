import { expect, it } from 'vitest'
import { dice } from '../../kit/basics/random'
import * as rules from './rules'

/** Rows from the top down, one digit a colour. */
function lay(...rows: string[]): rules.Game {
  const columns = Array.from(rows[0], (_, x) => rows.map(row => row[x]).reverse())
  const board = columns.map((column, x) =>
    column.flatMap((c, y) => (c === '.' ? [] : [{ color: Number(c), x, y, size: 1 }])),
  )
  return { board, score: 0, popped: 0, history: [] }
}
const colors = ({ board }: rules.Game) => board.map(column => column.map(({ color }) => color).join(''))

it('pops a group, drops what stood on it, closes empty columns and takes it all back', () => {
  const game = lay('.0..', '10.2', '1112')
  expect(rules.groupAt(game.board, 0, 0)).toHaveLength(4)
  for (const [x, y] of [
    [2, 1],
    [9, 0],
    [0, -1],
  ])
    expect(rules.groupAt(game.board, x, y)).toEqual([])
  rules.pop(game, rules.groupAt(game.board, 0, 0))
  expect([colors(game), game.score, game.popped]).toEqual([['00', '22'], 45, 4])
  rules.pop(game, rules.groupAt(game.board, 1, 0))
  expect([colors(game), game.score]).toEqual([['00'], 50])
  while (rules.undo(game));
  expect([colors(game), game.score, game.popped]).toEqual([['11', '100', '1', '22'], 0, 0])
})

it('ends when no two neighbours match, and pays for a board that is nearly empty', () => {
  const ends = [
    [['01', '10'], true, 120],
    [['0', '0'], false, 240],
    [['0120120'], true, 0],
    [['01221'], false, 60],
  ] as const
  for (const [rows, over, bonus] of ends) {
    const game = lay(...rows)
    expect([rules.isOver(game), rules.closeRound(game)]).toEqual([over, bonus])
  }
  const pair = lay('00')
  rules.pop(pair, rules.groupAt(pair.board, 0, 0))
  expect([rules.isOver(pair), rules.closeRound(pair), pair.score]).toEqual([true, 1000, 1005])
})

it('comes to an end with every block accounted for', () => {
  const chance = dice(5)
  for (const mode of rules.MODES) {
    const game = rules.newGame(mode, chance)
    while (!rules.isOver(game)) {
      const x = chance.randInt(0, game.board.length - 1)
      const group = rules.groupAt(game.board, x, chance.randInt(0, game.board[x].length - 1))
      if (group.length) rules.pop(game, group)
    }
    expect(rules.left(game) + game.popped).toBe(rules.COLS * rules.ROWS)
  }
})
