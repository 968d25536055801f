import { expect, it } from 'vitest'
import {
  CROSS,
  count,
  type Game,
  hint,
  type Jump,
  jump,
  LEVELS,
  moves,
  newGame,
  solve,
  starsOf,
  TRI,
  undo,
} from './rules'

/** The map of a position on the cross, short rows without their missing corners. */
const map = ({ start }: Game) =>
  [0, 3, 6, 13, 20, 27, 30, 33]
    .map((from, row, ends) =>
      start
        .slice(from, ends[row + 1])
        .map(peg => (peg ? 'o' : '.'))
        .join(''),
    )
    .slice(0, 7)
    .join(' ')

/** Holes as row and column. */
const cells = (jump: Jump) => jump.map(hole => `${CROSS.holes[hole].y}${CROSS.holes[hole].x}`).join(' ')

const STARTS = [
  ['... oo. ....o.. .....o. ....... ... ...', '12 13 14'],
  ['... ... ....o.. ....oo. ....... oo. ...', '24 34 44'],
  ['... .o. .o..... .o..oo. ..o.... ... ...', '21 31 41'],
  ['... ..o ....o.. .oo..o. ..o.o.. .o. ...', '14 24 34'],
  ['... .oo .o..... o.o.... .o.o... oo. o..', '14 13 12'],
  ['..o .oo ......o oo.oooo ...o.o. ... ...', '04 14 24'],
  ['... o.. ..o.... oooooo. oooo... .o. .oo', '32 42 52'],
  ['ooo ooo .oo..o. o..o.o. .oooo.. ooo ...', '03 13 23'],
]

it('makes the same warm-ups everywhere', () => {
  expect([CROSS.jumps.length, TRI.jumps.length]).toEqual([76, 36])
  STARTS.forEach(([start, first], i) => {
    const game = newGame(LEVELS[i])
    expect(map(game)).toBe(start)
    expect(cells(hint(game) as Jump)).toBe(first)
  })
})

it('leads from every start to the last peg on the goal', () => {
  for (const level of LEVELS) {
    const game = newGame(level)
    while (count(game.pegs) > 1) {
      const next = hint(game) as Jump
      expect(moves(game)).toContainEqual(next)
      jump(game, next)
    }
    expect(starsOf(game)).toBe(3)
  }
})

it('looks for a new way once the old one is left, and says when there is none', () => {
  const game = newGame(LEVELS[9])
  const first = hint(game) as Jump
  const other = moves(game).find(([from]) => from !== first[0])!
  jump(game, other)
  expect(game.line).toEqual([])
  expect(moves(game)).toContainEqual(hint(game))
  undo(game)
  expect(game.pegs).toEqual(LEVELS[9].start)

  const apart = CROSS.holes.map((_, hole) => (hole === 0 || hole === 32 ? 1 : 0))
  expect(solve(CROSS, apart, undefined, 100)).toBe('no way')
  expect(solve(CROSS, LEVELS[9].start, CROSS.goal, 100)).toBe('too far')
})
