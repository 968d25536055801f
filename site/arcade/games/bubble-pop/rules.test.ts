import { expect, it } from 'vitest'
import { dice } from '../../kit/basics/random'
import * as rules from './rules'

const { EMPTY, LEVELS, RAINBOW } = rules

/** A board with the given bubbles alone; `rows` hold one digit a bubble, and a dot for none. */
function boardOf(rows: string[], current = 0): rules.Board {
  const board = rules.makeBoard(0, () => 0)
  board.grid.forEach((row, r) => {
    row.forEach((_, c) => {
      const color = rows[r]?.[c] ?? '.'
      row[c] = color === '.' ? EMPTY : Number(color)
    })
  })
  return Object.assign(board, { current, next: 0 })
}

const landAt = (board: rules.Board, r: number, c: number) =>
  rules.land(board, rules.centre({ r, c }, board.drop), () => 0)!

it('hangs the same levels every time, without loose bubbles', () => {
  const first = rules.makeBoard(0, () => 0)
  expect(first.grid[0]).toEqual([2, 1, 2, 2, 1, 0, 1, 1, 2, 2, 0, 0])
  expect(first.startCount).toBe(58)
  expect(rules.makeBoard(3, () => 0).startCount).toBe(55)
})

it('pops three and more, drops what hung from them, and multiplies points in a row', () => {
  const board = boardOf(['001111', '.2222', '.333'])
  board.combo = 2
  const shot = landAt(board, 1, 0)
  expect(shot.group).toHaveLength(3)
  // The four 1s of the top row hold everything else.
  expect(shot).toMatchObject({ dropped: [], multiplier: 3, points: 90 })

  const hanging = boardOf(['00........33', '1', '11', '1', '11'])
  hanging.combo = 2
  expect(landAt(hanging, 0, 2)).toMatchObject({ multiplier: 3, points: 990, earned: true, end: undefined })
  expect(hanging.next).toBe(RAINBOW)
  expect(landAt(hanging, 0, 5)).toMatchObject({ group: [], points: 0 })
  expect(hanging.combo).toBe(0)
})

it('lets a rainbow join the largest group it touches', () => {
  const board = boardOf(['2.00'], RAINBOW)
  expect(landAt(board, 0, 1)).toMatchObject({ color: 0, rainbow: true, group: { length: 3 } })
})

it('ends a board when it is empty, whatever the ceiling does, or when a bubble crosses the line', () => {
  const last = boardOf(['00'])
  last.shots = last.dropEvery - 1
  expect(landAt(last, 0, 2)).toMatchObject({ end: 'clear', lowered: true })
  // Eleven drops leave room for rows 0 and 1; the twelfth pushes row 1 over the line.
  const full = boardOf(['12', '3'])
  full.drop = 11
  expect(landAt(full, 0, 5).end).toBeUndefined()
  full.shots = full.dropEvery - 1
  expect(landAt(full, 0, 7)).toMatchObject({ end: 'lost', lowered: true })
})

it('guides flat shots all the way, to the cell where they stick', () => {
  for (const angle of [-0.1, -0.7, -Math.PI / 2, -2.6, 0.1 - Math.PI]) {
    const board = boardOf(['11', '1'])
    const { path, cell } = rules.trace(board, angle)
    expect(path.at(-1)!.y).toBeLessThan(rules.TOP + 4 * rules.ROW)
    expect(rules.land(board, path.at(-1)!, () => 0)).toMatchObject(cell!)
  }
})

/** Tries many angles with both bubbles and takes the shot that leaves the fewest and highest bubbles. */
function playShot(board: rules.Board, randInt: (a: number, b: number) => number) {
  let best = { worth: -Infinity, angle: 0, swapped: false }
  for (const swapped of [false, true]) {
    const seen = new Set<string>()
    for (let angle = -3.04; angle < -0.1; angle += 0.05) {
      const { path, cell } = rules.trace(board, angle)
      const key = `${cell?.r},${cell?.c}`
      if (seen.has(key)) continue
      seen.add(key)
      const after = structuredClone(board)
      if (swapped) rules.swap(after)
      const shot = rules.land(after, path.at(-1)!, () => 0)
      if (!shot) continue
      const mates = shot.touched.filter(({ r, c }) => after.grid[r][c] === shot.color).length
      const worth = 10 * shot.group.length + 15 * shot.dropped.length + 4 * mates - 2 * shot.r
      if (worth > best.worth) best = { worth, angle, swapped }
    }
  }
  if (best.swapped) rules.swap(board)
  return rules.land(board, rules.trace(board, best.angle).path.at(-1)!, randInt)!
}

it('can be won, level by level', () => {
  for (let level = 0; level < LEVELS; level++) {
    const { randInt } = dice(1)
    const board = rules.makeBoard(level, randInt)
    let end: rules.Landing['end']
    while (!end) end = playShot(board, randInt).end
    expect(end, `level ${level + 1}`).toBe('clear')
  }
})
