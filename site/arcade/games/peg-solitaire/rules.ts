/** Pegs on a board: a jump takes a peg over its neighbour into the hole behind, and the neighbour off the board. */
import type { Point } from '../../kit/basics/geometry'
import { rng } from '../../kit/basics/random'

/** Three holes in a line, by their numbers. */
export type Jump = readonly [from: number, over: number, to: number]

export type Board = {
  /** In units of the distance between two holes. */
  holes: readonly Point[]
  jumps: readonly Jump[]
  /** The same jumps in the orders in which the search tries them: where one is lost for long, another is quick. */
  orders: readonly (readonly Jump[])[]
  /** The hole for the last peg. */
  goal: number
}

/** For each hole 1 when a peg is in it, else 0. */
export type Pegs = number[]

export type Level = { name: string; board: Board; start: Pegs }

/** Every jump between cells that exist, by the steps that a jump may go along. */
function jumpsOf(cells: readonly Point[], steps: readonly (readonly [dx: number, dy: number])[]): Jump[] {
  const find = (x: number, y: number) => cells.findIndex(cell => cell.x === x && cell.y === y)
  const all = cells.flatMap(({ x, y }, from) =>
    steps.map(([dx, dy]): Jump => [from, find(x + dx, y + dy), find(x + 2 * dx, y + 2 * dy)]),
  )
  return all.filter(([, over, to]) => over >= 0 && to >= 0)
}

function crossBoard(): Board {
  const inArm = (v: number) => v >= 2 && v <= 4
  const cells = Array.from({ length: 49 }, (_, i) => ({ x: i % 7, y: Math.floor(i / 7) }))
  const holes = cells.filter(({ x, y }) => inArm(x) || inArm(y))
  const steps = [
    [1, 0],
    [-1, 0],
    [0, 1],
    [0, -1],
  ] as const
  const jumps = jumpsOf(holes, steps)
  // As seen from each of the four sides, and in the mirror.
  const orders = [0, 1, 2, 3, 4, 5, 6, 7].map(side => {
    const seen = holes.map(hole => {
      const x = side & 1 ? 6 - hole.x : hole.x
      const y = side & 2 ? 6 - hole.y : hole.y
      return holes.findIndex(to => (side & 4 ? to.x === y && to.y === x : to.x === x && to.y === y))
    })
    return jumps.map(([from, over, to]): Jump => [seen[from], seen[over], seen[to]])
  })
  return { holes, jumps, orders, goal: 16 }
}

function triBoard(): Board {
  const cells = [0, 1, 2, 3, 4].flatMap(y => Array.from({ length: y + 1 }, (_, x) => ({ x, y })))
  const steps = [
    [1, 0],
    [-1, 0],
    [0, 1],
    [0, -1],
    [1, 1],
    [-1, -1],
  ] as const
  const jumps = jumpsOf(cells, steps)
  return { holes: cells.map(({ x, y }) => ({ x: x - y / 2 + 2, y: 0.866 * y })), jumps, orders: [jumps], goal: 0 }
}

export const CROSS = crossBoard()
export const TRI = triBoard()

/** The start of warm-up i: from one peg on the goal, `k` random jumps played backwards. So there is always a way. */
function practice(i: number, k: number): Pegs {
  const random = rng(777 + 9973 * i)
  const pegs: Pegs = CROSS.holes.map((_, hole) => (hole === CROSS.goal ? 1 : 0))
  for (let step = 0; step < k; step++) {
    const back = CROSS.jumps.filter(([from, over, to]) => pegs[to] && !pegs[over] && !pegs[from])
    const [from, over, to] = back[Math.floor(random() * back.length)]
    pegs[to] = 0
    pegs[over] = pegs[from] = 1
  }
  return pegs
}

const full = (board: Board): Pegs => board.holes.map((_, hole) => (hole === board.goal ? 0 : 1))

export const LEVELS: readonly Level[] = [
  ...[3, 4, 5, 7, 9, 11, 14, 18].map((k, i) => ({ name: `Warm-up ${i + 1}`, board: CROSS, start: practice(i, k) })),
  { name: 'Triangle', board: TRI, start: full(TRI) },
  { name: 'The Cross', board: CROSS, start: full(CROSS) },
]

/** One attempt at a puzzle. `line` is the way to the end that the last hint found, as far as it was followed. */
export type Game = Level & { pegs: Pegs; history: Pegs[]; line: Jump[] }

export const newGame = (level: Level): Game => ({ ...level, pegs: [...level.start], history: [], line: [] })

export const count = (pegs: Pegs) => pegs.reduce((sum, peg) => sum + peg, 0)

const isLegal = (pegs: Pegs, [from, over, to]: Jump) => !!pegs[from] && !!pegs[over] && !pegs[to]

export const moves = ({ board, pegs }: Game) => board.jumps.filter(jump => isLegal(pegs, jump))
export const movesFrom = (game: Game, hole: number) => moves(game).filter(([from]) => from === hole)

export function jump(game: Game, [from, over, to]: Jump) {
  game.history.push([...game.pegs])
  game.pegs[from] = game.pegs[over] = 0
  game.pegs[to] = 1
  const next = game.line.shift()
  if (next?.[0] !== from || next[2] !== to) game.line = []
}

/** false when there is nothing to take back. */
export function undo(game: Game): boolean {
  const before = game.history.pop()
  if (!before) return false
  game.pegs = before
  game.line = []
  return true
}

/** 3 for the last peg on the goal, 2 for one elsewhere, 0 while there are more. */
export function starsOf({ board, pegs }: Game): number {
  return count(pegs) > 1 ? 0 : pegs[board.goal] ? 3 : 2
}

export type Answer = Jump[] | 'no way' | 'too far'

/** Looks for the jumps that leave one peg, on the goal if one is given, within a number of positions. */
export function solve({ orders }: Board, start: Pegs, goal: number | undefined, budget: number): Answer {
  const pegs = [...start]
  const path: Jump[] = []
  /** Positions without a way, as the sum of 2 to the power of each peg's hole: too many holes for a 32-bit mask. */
  const failed = new Set<number>()
  const share = budget / orders.length
  let visited = 0

  function search(jumps: readonly Jump[], left: number, key: number): boolean {
    if (left === 1) return goal === undefined || !!pegs[goal]
    if (++visited > share || failed.has(key)) return false
    for (const jump of jumps) {
      if (!isLegal(pegs, jump)) continue
      const [from, over, to] = jump
      pegs[from] = pegs[over] = 0
      pegs[to] = 1
      path.push(jump)
      if (search(jumps, left - 1, key - 2 ** from - 2 ** over + 2 ** to)) return true
      path.pop()
      pegs[from] = pegs[over] = 1
      pegs[to] = 0
      if (visited > share) return false
    }
    failed.add(key)
    return false
  }

  const key = pegs.reduce((sum, peg, hole) => sum + peg * 2 ** hole, 0)
  for (const jumps of orders) {
    visited = 0
    if (search(jumps, count(pegs), key)) return path
    if (visited <= share) return 'no way'
  }
  return 'too far'
}

/** The next jump of a way that ends on the goal, else of one that leaves a single peg anywhere; else why there is none. */
export function hint(game: Game): Jump | Exclude<Answer, Jump[]> {
  const { board, pegs } = game
  if (!game.line.length) {
    let answer = solve(board, pegs, board.goal, 150_000)
    if (typeof answer === 'string') answer = solve(board, pegs, undefined, 80_000)
    if (typeof answer === 'string') return answer
    game.line = answer
  }
  return game.line[0]
}
