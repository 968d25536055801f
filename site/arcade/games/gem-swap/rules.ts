/**
 * Gems on a square board, without time: a move and every step of the cascade after it are single calls, and the game
 * decides when the next one is due. Cells are numbered row by row from the top left.
 */
import type { Helpers } from '../../contract'

export const N = 8
const CELLS = N * N

/** Colour of a rainbow gem. */
export const ANY = -1

/** Clears its row, its column, the eight gems around it, or all gems of one colour. */
export type Special = 'row' | 'column' | 'bomb' | 'rainbow'
export type Gem = { color: number; special?: Special }
export type Board = { gems: Gem[]; colors: number }
/** Two neighbours to be swapped. */
export type Move = readonly [number, number]
type Run = { cells: number[]; way: 'row' | 'column'; color: number }
type Made = { cell: number; color: number; special: Special }

/** One step of clearing. `fired` are the specials that went off, with the cell of each. */
export type Blast = { cleared: number[]; made: Made[]; fired: { cell: number; special: Special }[]; points: number }

type RandInt = Helpers['randInt']

const row = (cell: number) => Math.floor(cell / N)
const column = (cell: number) => cell % N

export const adjacent = (a: number, b: number) => Math.abs(row(a) - row(b)) + Math.abs(column(a) - column(b)) === 1

// Lines and moves

/** Is the cell in a line of three or more of its colour? Only cells before `end` count. */
function matchesAt({ gems }: Board, cell: number, end = CELLS): boolean {
  const { color } = gems[cell]
  if (color === ANY) return false
  const reach = (step: number, room: number) => {
    let count = 0
    let at = cell + step
    while (count < room && at < end && gems[at].color === color) {
      count++
      at += step
    }
    return count
  }
  const [x, y] = [column(cell), row(cell)]
  return reach(-1, x) + reach(1, N - 1 - x) >= 2 || reach(-N, y) + reach(N, N - 1 - y) >= 2
}

function findRuns({ gems }: Board): Run[] {
  const runs: Run[] = []
  for (const way of ['row', 'column'] as const) {
    for (let line = 0; line < N; line++) {
      const cells = Array.from({ length: N }, (_, i) => (way === 'row' ? N * line + i : N * i + line))
      for (let from = 0, to = 0; from < N; from = to) {
        const { color } = gems[cells[from]]
        while (to < N && gems[cells[to]].color === color) to++
        if (color !== ANY && to - from >= 3) runs.push({ cells: cells.slice(from, to), way, color })
      }
    }
  }
  return runs
}

export function swap({ gems }: Board, [a, b]: Move) {
  ;[gems[a], gems[b]] = [gems[b], gems[a]]
}

/** A rainbow goes with every gem, and two specials with each other. */
function isSpecialPair({ gems }: Board, [a, b]: Move): boolean {
  const kinds = [gems[a].special, gems[b].special]
  return kinds.includes('rainbow') || kinds.every(Boolean)
}

export function findMoves(board: Board): Move[] {
  const moves: Move[] = []
  for (let cell = 0; cell < CELLS; cell++) {
    if (column(cell) < N - 1) moves.push([cell, cell + 1])
    if (row(cell) < N - 1) moves.push([cell, cell + N])
  }
  return moves.filter(move => {
    if (isSpecialPair(board, move)) return true
    swap(board, move)
    const found = matchesAt(board, move[0]) || matchesAt(board, move[1])
    swap(board, move)
    return found
  })
}

// New boards

/** A board without lines, and with a move unless fifty draws in a row had none. */
export function makeBoard(colors: number, randInt: RandInt): Board {
  const board: Board = { gems: [], colors }
  for (let attempt = 0; attempt < 50; attempt++) {
    board.gems = []
    for (let cell = 0; cell < CELLS; cell++) {
      do board.gems[cell] = { color: randInt(0, colors - 1) }
      while (matchesAt(board, cell, cell + 1))
    }
    if (findMoves(board).length) break
  }
  return board
}

/** Gives every gem a new colour where it lies, until there is a move; false when a hundred draws brought none. */
export function recolor(board: Board, randInt: RandInt): boolean {
  for (let attempt = 0; attempt < 100; attempt++) {
    for (const gem of board.gems) if (gem.color !== ANY) gem.color = randInt(0, board.colors - 1)
    if (!findRuns(board).length && findMoves(board).length) return true
  }
  return false
}

// Clearing

function mostCommon({ gems, colors }: Board): number {
  const counts = Array.from({ length: colors }, (_, color) => gems.filter(gem => gem.color === color).length)
  return counts.indexOf(Math.max(...counts))
}

/**
 * Clears the cells and all that the specials among them reach. What is made in this step survives it. A rainbow takes
 * `color`, or else the most common one; `spent` is the rainbow whose swap began all this.
 */
function detonate(
  board: Board,
  cells: number[],
  combo: number,
  { made = [], color = mostCommon(board), spent }: { made?: Made[]; color?: number; spent?: number } = {},
): Blast {
  const { gems } = board
  const safe = new Set(made.map(({ cell }) => cell))
  const cleared = new Set(cells.filter(cell => !safe.has(cell)))
  const fired: Blast['fired'] = []
  const reaches: Record<Special, (cell: number, from: number) => boolean> = {
    row: (cell, from) => row(cell) === row(from),
    column: (cell, from) => column(cell) === column(from),
    bomb: (cell, from) => Math.max(Math.abs(row(cell) - row(from)), Math.abs(column(cell) - column(from))) <= 1,
    rainbow: cell => gems[cell].color === color,
  }
  // The set grows while it is walked through: every special in it fires once.
  for (const from of cleared) {
    const { special } = gems[from]
    if (!special || from === spent) continue
    fired.push({ cell: from, special })
    for (let cell = 0; cell < CELLS; cell++) {
      if (!safe.has(cell) && reaches[special](cell, from)) cleared.add(cell)
    }
  }
  for (const { cell, color, special } of made) Object.assign(gems[cell], { color, special })
  const points = 20 * combo * cleared.size + 100 * made.length
  return { cleared: [...cleared], made, fired, points }
}

/** What a swap that was just made sets off by itself; nothing for two gems that need a line. */
export function fireSwap(board: Board, [a, b]: Move, randInt: RandInt): Blast | undefined {
  const { gems } = board
  if (!isSpecialPair(board, [a, b])) return
  const spent = [a, b].find(cell => gems[cell].special === 'rainbow')
  if (spent === undefined) return detonate(board, [a, b], 1)

  const { color, special } = gems[spent === a ? b : a]
  const same = gems.flatMap((gem, cell) => (color === ANY || gem.color === color ? [cell] : []))
  if (special && special !== 'rainbow') {
    for (const cell of same) gems[cell].special ??= special === 'bomb' ? 'bomb' : randInt(0, 1) ? 'row' : 'column'
  }
  return detonate(board, [spent, ...same], 1, { color, spent })
}

/** One step of the cascade: clears every line. The swapped cells come first as places for what is made. */
export function clearRuns(board: Board, combo: number, swapped: readonly number[] = []): Blast | undefined {
  const runs = findRuns(board)
  if (!runs.length) return
  const made: Made[] = []
  const crossed = new Set<Run>()
  const taken = (cell: number) => made.some(other => other.cell === cell)
  for (const across of runs.filter(({ way }) => way === 'row')) {
    for (const down of runs.filter(({ way }) => way === 'column')) {
      const cell = across.cells.find(cell => down.cells.includes(cell))
      if (cell === undefined) continue
      made.push({ cell, color: across.color, special: 'bomb' })
      crossed.add(across).add(down)
    }
  }
  for (const run of runs) {
    const { cells, way, color } = run
    if (cells.length < 4 || crossed.has(run)) continue
    const wanted = cells.find(cell => swapped.includes(cell)) ?? cells[Math.floor(cells.length / 2)]
    const cell = [wanted, ...cells].find(cell => !taken(cell) && !board.gems[cell].special)
    if (cell === undefined) continue
    made.push(cells.length >= 5 ? { cell, color: ANY, special: 'rainbow' } : { cell, color, special: way })
  }
  const cells = runs.flatMap(run => run.cells)
  return detonate(board, cells, combo, { made })
}

/** Lets the gems fall into the cleared cells and gives back the new ones, column by column from the lowest up. */
export function fall({ gems, colors }: Board, cleared: readonly number[], randInt: RandInt): Gem[][] {
  const gone = new Set(cleared)
  return Array.from({ length: N }, (_, c) => {
    const upwards = Array.from({ length: N }, (_, i) => N * (N - 1 - i) + c)
    const left = upwards.filter(cell => !gone.has(cell)).map(cell => gems[cell])
    const fresh = Array.from({ length: N - left.length }, (): Gem => ({ color: randInt(0, colors - 1) }))
    const stack = [...left, ...fresh]
    upwards.forEach((cell, i) => {
      gems[cell] = stack[i]
    })
    return fresh
  })
}

// Levels

export type Level = { colors: number; moves: number; target: number }

export const CLASSIC: Level = { colors: 6, moves: 30, target: 0 }

export const LEVELS = Array.from({ length: 20 }, (_, i): Level => {
  const easy = i < 6
  const moves = easy ? 20 : 24 - Math.floor((i - 6) / 4)
  const target = 50 * Math.round((moves * (easy ? 230 : 135) * (0.55 + 0.03 * i)) / 50)
  return { colors: easy ? 5 : 6, moves, target }
})

/** What the target is multiplied with for one, two and three stars. */
export const GOALS = [1, 1.3, 1.6]

// The goals are whole numbers, but their products may come out a hair above.
export const starsFor = (score: number, target: number) =>
  GOALS.filter(goal => score >= Math.round(goal * target)).length
