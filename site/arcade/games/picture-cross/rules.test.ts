import { expect, it } from 'vitest'
import { PACKS, PAL } from './pictures'
import * as rules from './rules'

const { EMPTY, FILLED, MARKED } = rules
const heart = () => rules.newGame(PACKS[0].list[0])

/** All ways to lay the runs into a line of that length. */
function layouts([run, ...rest]: number[], length: number): number[][] {
  if (!run) return [new Array(length).fill(0)]
  const ways: number[][] = []
  for (let lead = 0; lead + run <= length; lead++) {
    const head = [...new Array(lead).fill(0), ...new Array(run).fill(1)]
    if (!rest.length) ways.push([...head, ...new Array(length - head.length).fill(0)])
    else if (head.length < length)
      for (const tail of layouts(rest, length - head.length - 1)) ways.push([...head, 0, ...tail])
  }
  return ways
}

/** Looks at one line at a time and writes down only what must be so; null where the clues leave a doubt. */
function reason({ rows, columns, cells }: rules.Game): (number | null)[] {
  const known: (number | null)[] = cells.map(() => null)
  const lines = [...rows, ...columns].map(line => ({ ...line, ways: layouts(line.clues, line.cells.length) }))
  for (let before = -1, now = 0; now > before; ) {
    before = now
    for (const { cells, ways } of lines) {
      const left = ways.filter(way => way.every((state, i) => (known[cells[i]] ?? state) === state))
      cells.forEach((cell, i) => {
        if (left.every(way => way[i] === left[0][i])) known[cell] = left[0][i]
      })
    }
    now = known.filter(state => state !== null).length
  }
  return known
}

it('has pictures that follow from their clues by logic alone', () => {
  expect(PACKS.map(({ list }) => list.length)).toEqual([5, 5, 6])
  for (const { name, rows } of PACKS.flatMap(({ list }) => list)) {
    const game = rules.newGame({ name, rows })
    expect(reason(game), name).toEqual(game.solution)
    expect(
      rows.every(row => row.length === game.C && [...row].every(c => c === '.' || PAL[c])),
      name,
    ).toBe(true)
  }
})

it('paints over cells of one kind, in the row or column that the stroke took first', () => {
  const game = heart()
  game.cells[1] = MARKED
  rules.startStroke(game, 0, FILLED)
  for (const cell of [1, 24]) rules.extendStroke(game, cell)
  expect(game.cells.slice(0, 10)).toEqual([FILLED, MARKED, FILLED, FILLED, FILLED, ...new Array(5).fill(EMPTY)])

  const table = [
    [EMPTY, FILLED, FILLED],
    [MARKED, FILLED, FILLED],
    [FILLED, FILLED, EMPTY],
    [FILLED, MARKED, MARKED],
    [MARKED, MARKED, EMPTY],
  ] as const
  for (const [before, mode, after] of table) {
    const game = heart()
    game.cells[12] = before
    rules.startStroke(game, 12, mode)
    expect(game.cells[12]).toBe(after)
  }
  const diagonal = heart()
  rules.startStroke(diagonal, 0, FILLED)
  rules.extendStroke(diagonal, 6)
  expect(diagonal.cells[5]).toBe(FILLED)
})

it('trusts the player when it marks finished lines, and a hint puts the first mistake right', () => {
  const game = rules.newGame({ name: '', rows: ['.r', 'rr'] })
  rules.startStroke(game, 0, FILLED)
  expect(rules.settle(game)).toBe(false)
  expect(game.cells).toEqual([FILLED, MARKED, MARKED, EMPTY])
  const dice = { randInt: () => 0 }
  expect(rules.hint(game, dice)).toEqual({ cell: 0, fixed: true })
  for (const cell of [1, 2]) expect(rules.hint(game, dice)).toEqual({ cell, fixed: true })
  expect(rules.settle(game)).toBe(false)
  expect(rules.hint(game, dice)).toEqual({ cell: 3, fixed: false })
  expect(rules.settle(game)).toBe(true)
  expect(rules.starsOf(game)).toBe(1)
})

it('takes back the last 200 strokes', () => {
  const game = heart()
  for (let n = 0; n < 201; n++) rules.startStroke(game, 0, FILLED)
  let steps = 0
  while (rules.undo(game)) steps++
  expect([steps, game.cells[0]]).toEqual([200, FILLED])
})

it('pays for size, speed and doing without hints', () => {
  const game = heart()
  game.time = 30.9
  expect(rules.pointsOf(game)).toBe(370)
  Object.assign(game, { time: 40, hints: 2 })
  expect(rules.pointsOf(game)).toBe(310)
  Object.assign(game, { time: 900, hints: 3 })
  expect(rules.pointsOf(game)).toBe(100)
})
