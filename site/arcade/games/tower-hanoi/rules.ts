/** Disks on three pegs: 1 is the smallest, a disk may only lie on a larger one, and all are to reach the goal. */

export const GOAL = 2
export const FEWEST = 3
export const MOST = 8

export type Move = { from: number; to: number }

/** One attempt. A held disk lies on no peg until it is put down. */
export type Game = {
  /** Number of disks. */
  n: number
  /** The disks of each peg, from the bottom up. */
  pegs: number[][]
  held?: { disk: number; from: number }
  history: Move[]
  usedHint: boolean
}

export const newGame = (n: number): Game => ({
  n,
  pegs: [Array.from({ length: n }, (_, i) => n - i), [], []],
  history: [],
  usedHint: false,
})

export const minimum = (n: number) => 2 ** n - 1

export const solved = ({ pegs, n }: Game) => pegs[GOAL].length === n

/** Takes the top disk in hand; nothing on an empty peg. */
export function lift(game: Game, from: number): number | undefined {
  const disk = game.pegs[from].pop()
  if (disk) game.held = { disk, from }
  return disk
}

/** Puts the held disk down; false when a smaller one lies there. Back on its own peg it doesn't count as a move. */
export function drop(game: Game, to: number): boolean {
  const { disk, from } = game.held!
  const peg = game.pegs[to]
  if (peg.length && peg[peg.length - 1] < disk) return false
  peg.push(disk)
  game.held = undefined
  if (to !== from) game.history.push({ from, to })
  return true
}

/** Puts a held disk back, else takes back the last move; false when there is neither. */
export function undo(game: Game): boolean {
  const { pegs, held, history } = game
  if (held) return drop(game, held.from)
  const move = history.pop()
  if (move) pegs[move.from].push(pegs[move.to].pop()!)
  return !!move
}

/** For each disk its peg; a held one counts on the peg that it came from. */
function positions({ pegs, held }: Game): number[] {
  const pos: number[] = []
  pegs.forEach((disks, peg) => {
    for (const disk of disks) pos[disk] = peg
  })
  if (held) pos[held.disk] = held.from
  return pos
}

const third = (a: number, b: number) => 3 - a - b

/** The next move of a shortest way from here; nothing when all disks are home. */
export function nextOptimal(game: Game): Move | undefined {
  const pos = positions(game)
  const solve = (k: number, target: number): Move | undefined => {
    if (!k) return undefined
    if (pos[k] === target) return solve(k - 1, target)
    // Disk k can go as soon as all smaller ones are out of its way.
    return solve(k - 1, third(pos[k], target)) ?? { from: pos[k], to: target }
  }
  return solve(game.n, GOAL)
}

/** How many moves a shortest way takes from here. */
export function remainingOptimal(game: Game): number {
  const pos = positions(game)
  let target = GOAL
  let moves = 0
  for (let k = game.n; k > 0; k--) {
    if (pos[k] === target) continue
    moves += 2 ** (k - 1)
    target = third(pos[k], target)
  }
  return moves
}

export function starsOf({ n, history, usedHint }: Game): number {
  const least = minimum(n)
  const stars = history.length <= least ? 3 : history.length <= Math.ceil(1.5 * least) ? 2 : 1
  return usedHint ? Math.min(2, stars) : stars
}

export const pointsOf = (game: Game) =>
  Math.round((100 * game.n * starsOf(game) * minimum(game.n)) / game.history.length / 3)
