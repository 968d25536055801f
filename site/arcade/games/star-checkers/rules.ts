/**
 * A race of marbles across a star of 121 holes. A hole has coordinates x, y and z that add up to 0; z is its row. The
 * star's six points, its arms, are numbered clockwise from the top.
 */

type Cell = {
  x: number
  y: number
  z: number
  /** −1 in the centre. */
  arm: number
  /** The neighbour in each direction, −1 outside the star. */
  nb: number[]
}

/** All holes that a marble touches, from the first to the last. */
export type Path = readonly number[]
export type Move = { from: number; to: number; path: Path }

export type Race = {
  /** The arm of every player, in turn order. Player 0 is the human. */
  seats: readonly number[]
  /** By hole, whose marble lies there; −1 for nobody's. */
  board: number[]
  /** Turns of all players so far, with those that were passed. */
  moveCount: number
  /** Every player's last move. */
  lastMove: readonly (Pick<Move, 'from' | 'to'> | undefined)[]
}

/** Nobody wins when the human is only as close as `rival`, or when no marble can move. */
export type Result = { how: 'filled' | 'closest' | 'tied' | 'stuck'; winner?: number; rival?: number }

const SIZE = 4
export const MARBLES = 10
/** Rounds after which the closest player wins. */
export const TURN_LIMIT = 300
/** Rounds after which marbles that never left home no longer keep their point from being filled. */
const PATIENCE = 40

/** Steps of x and z: right, left, down-right, up-left, up-right, down-left. */
const DIRS = [
  [1, 0],
  [-1, 0],
  [0, 1],
  [0, -1],
  [1, -1],
  [-1, 1],
]

/** By the number of players. */
export const SEATS: Readonly<Record<number, readonly number[]>> = {
  2: [3, 0],
  3: [3, 5, 1],
  4: [3, 4, 0, 1],
  5: [3, 4, 5, 1, 2],
  6: [3, 4, 5, 0, 1, 2],
}

function makeCells(): Cell[] {
  const cells: Cell[] = []
  const reach = Array.from({ length: 4 * SIZE + 1 }, (_, i) => i - 2 * SIZE)
  for (const z of reach) {
    for (const x of reach) {
      const y = 0 - x - z
      if (Math.min(x, y, z) < -SIZE && Math.max(x, y, z) > SIZE) continue
      const arm = [z < -SIZE, x > SIZE, y < -SIZE, z > SIZE, x < -SIZE, y > SIZE].indexOf(true)
      cells.push({ x, y, z, arm, nb: [] })
    }
  }
  for (const cell of cells) {
    cell.nb = DIRS.map(([dx, dz]) => cells.findIndex(({ x, z }) => x === cell.x + dx && z === cell.z + dz))
  }
  return cells
}

export const CELLS = makeCells()
export const ARM_CELLS = [0, 1, 2, 3, 4, 5].map(arm => [...CELLS.keys()].filter(i => CELLS[i].arm === arm))

const hexDist = (a: Cell, b: Cell) => (Math.abs(a.x - b.x) + Math.abs(a.y - b.y) + Math.abs(a.z - b.z)) / 2

/** The outermost hole of each arm. */
export const TIPS = [
  [4, -8],
  [8, -4],
  [4, 4],
  [-4, 8],
  [-8, 4],
  [-4, -4],
].map(([x, z]) => CELLS.findIndex(cell => cell.x === x && cell.z === z))
/** By arm, how far every hole is from its tip. */
export const DIST = TIPS.map(tip => CELLS.map(cell => hexDist(cell, CELLS[tip])))

const opposite = (arm: number) => (arm + 3) % 6
export const target = ({ seats }: Race, p: number) => opposite(seats[p])

export function newRace(players: number): Race {
  const seats = SEATS[players]
  return {
    seats,
    board: CELLS.map(({ arm }) => seats.indexOf(arm)),
    moveCount: 0,
    lastMove: seats.map(() => undefined),
  }
}

/** Other players' points may be crossed, but a marble can't rest there. */
function canStop(race: Race, p: number, hole: number): boolean {
  const { arm } = CELLS[hole]
  return arm < 0 || arm === race.seats[p] || arm === target(race, p)
}

/** Once in the target point, a marble stays in it. */
export function stopOK(race: Race, p: number, from: number, to: number): boolean {
  const goal = target(race, p)
  return canStop(race, p, to) && !(CELLS[from].arm === goal && CELLS[to].arm !== goal)
}

/** Where a marble can land with one hop over another. */
export function hopsFrom(board: readonly number[], hole: number, visited: Path): number[] {
  const landings: number[] = []
  CELLS[hole].nb.forEach((over, way) => {
    const beyond = over < 0 || board[over] < 0 ? -1 : CELLS[over].nb[way]
    if (beyond >= 0 && board[beyond] < 0 && !visited.includes(beyond)) landings.push(beyond)
  })
  return landings
}

export const stepsFrom = (race: Race, p: number, from: number) =>
  CELLS[from].nb.filter(to => to >= 0 && race.board[to] < 0 && stopOK(race, p, from, to))

/** Did the marble hop rather than step? */
export const isHop = ([from, to]: Path) => !CELLS[from].nb.includes(to)
export const hopsOf = (path: Path) => (isHop(path) ? path.length - 1 : 0)

/** Every move of the player; each marble reaches each hole in one way only. */
export function genMoves(race: Race, p: number): Move[] {
  const { board } = race
  const moves: Move[] = []
  for (const [from, owner] of board.entries()) {
    if (owner !== p) continue
    const found = new Set(stepsFrom(race, p, from))
    for (const to of found) moves.push({ from, to, path: [from, to] })
    board[from] = -1
    const visited = [from]
    const open: Path[] = [[from]]
    for (let path = open.pop(); path; path = open.pop()) {
      for (const to of hopsFrom(board, path.at(-1)!, visited)) {
        const longer = [...path, to]
        visited.push(to)
        open.push(longer)
        if (found.has(to) || !stopOK(race, p, from, to)) continue
        found.add(to)
        moves.push({ from, to, path: longer })
      }
    }
    board[from] = p
  }
  return moves
}

/** The race after the move; the turn isn't counted yet. */
export function apply(race: Race, p: number, { from, to }: Pick<Move, 'from' | 'to'>): Race {
  const board = [...race.board]
  board[from] = -1
  board[to] = p
  return { ...race, board, lastMove: race.lastMove.map((last, i) => (i === p ? { from, to } : last)) }
}

/** How many of the player's marbles have arrived. */
export const home = (race: Race, p: number) => ARM_CELLS[target(race, p)].filter(i => race.board[i] === p).length

/** Has the player won? */
export function filled(race: Race, p: number): boolean {
  const { board, seats, moveCount } = race
  const arrived = home(race, p)
  if (!arrived || arrived === MARBLES) return arrived === MARBLES
  const owner = seats.indexOf(target(race, p))
  const late = moveCount >= PATIENCE * seats.length
  return late && owner >= 0 && ARM_CELLS[target(race, p)].every(i => board[i] === p || board[i] === owner)
}

/** How far the player's marbles still have to go, all together. */
export const distSum = (race: Race, p: number) =>
  race.board.reduce((sum, owner, i) => sum + (owner === p ? DIST[target(race, p)][i] : 0), 0)

/** Who wins when time is up. */
export function closest(race: Race): Result {
  const sums = race.seats.map((_, p) => distSum(race, p))
  const winner = sums.indexOf(Math.min(...sums))
  const rival = sums.indexOf(sums[0], 1)
  return winner === 0 && rival > 0 ? { how: 'tied', rival } : { how: 'closest', winner }
}
