import type { Helpers } from '../../contract'
import { afloat, HIT, SIZE, type Side, span, UNKNOWN } from './rules'

type Shots = readonly number[]

/** How often Easy follows up a hit. */
const FOLLOW = 0.55
/** How much likelier a place for a ship becomes with every hit that it explains. */
const COVER = 30

/** Right, down, left, up; negative beyond the edge. */
const neighbours = (cell: number) => [
  cell % SIZE < SIZE - 1 ? cell + 1 : -1,
  cell + SIZE < SIZE * SIZE ? cell + SIZE : -1,
  cell % SIZE ? cell - 1 : -1,
  cell - SIZE,
]

const cellsWith = (shots: Shots, code: number) => [...shots.keys()].filter(cell => shots[cell] === code)
const around = (shots: Shots, hits: readonly number[]) =>
  hits.flatMap(cell => neighbours(cell).filter(next => shots[next] === UNKNOWN))

/** The open cells at both ends of every row of hits. */
function rowEnds(shots: Shots, hits: readonly number[]): number[] {
  const end = (cell: number, way: number): number => {
    const next = neighbours(cell)[way]
    return shots[next] === HIT ? end(next, way) : next
  }
  return hits.flatMap(cell =>
    [0, 1]
      .filter(way => shots[neighbours(cell)[way]] === HIT)
      .flatMap(way => [end(cell, way), end(cell, way + 2)])
      .filter(next => shots[next] === UNKNOWN),
  )
}

/** For each open cell, in how many ways a ship that is still afloat could lie over it. */
export function density(shots: Shots, lengths: readonly number[]): number[] {
  const map: number[] = Array(shots.length).fill(0)
  const hunting = !shots.includes(HIT)
  for (const length of lengths) {
    for (const hz of [true, false]) {
      for (const start of shots.keys()) {
        const cells = span(start, length, hz)
        if (cells.some(cell => shots[cell] !== UNKNOWN && shots[cell] !== HIT)) continue
        const cover = cells.filter(cell => shots[cell] === HIT).length
        if (!cover && !hunting) continue
        for (const cell of cells) if (shots[cell] === UNKNOWN) map[cell] += COVER ** cover
      }
    }
  }
  return map
}

/** Where the computer fires. Of the other side it knows the marks on the grid and the lengths of the ships afloat. */
export function aim(side: Side, diff: number, { rand, randInt }: Pick<Helpers, 'rand' | 'randInt'>): number {
  const { shots } = side
  const free = cellsWith(shots, UNKNOWN)
  const hits = cellsWith(shots, HIT)
  const anyOf = (...lists: number[][]) => {
    const list = lists.find(({ length }) => length) ?? free
    return list[randInt(0, list.length - 1)]
  }

  if (diff === 0) return hits.length && rand(0, 1) < FOLLOW ? anyOf(around(shots, hits)) : anyOf(free)
  if (diff === 1) {
    const chequered = free.filter(cell => (Math.floor(cell / SIZE) + cell) % 2 === 0)
    return anyOf(rowEnds(shots, hits), around(shots, hits), chequered)
  }
  const map = density(
    shots,
    afloat(side).map(({ cells }) => cells.length),
  )
  // Equal chances are decided by a draw.
  const value = free.map(cell => map[cell] + rand(0, 0.01))
  return free[value.indexOf(Math.max(...value))]
}
