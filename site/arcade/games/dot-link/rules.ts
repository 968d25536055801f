import { rng } from '../../kit/basics/random'

/** Squares in the order of the way, numbered row by row from the top left. */
export type Path = readonly number[]

export type Level = {
  /** Squares a side. */
  n: number
  /** For each pair a way between its dots; together these fill the board. */
  sol: Path[]
  /** For each square the pair whose dot lies there, else −1. */
  dotAt: number[]
}

export type Game = {
  level: Level
  /** For each pair its pipe, beginning at the dot it was drawn from. */
  paths: readonly Path[]
  /** The pipes before each change, for undo. */
  history: (readonly Path[])[]
  moves: number
  hints: number
}

const MAX_PAIRS = 14
/** Rounds of shuffling for each square. */
const SHUFFLES = 60

export const sizeOf = (lv: number) => Math.min(9, 5 + Math.floor(lv / 4))

/** Do two squares share a side? */
export function adjacent(n: number, a: number, b: number): boolean {
  const apart = Math.abs(a - b)
  return apart === n || (apart === 1 && Math.floor(a / n) === Math.floor(b / n))
}

/** A way through all squares, the same for everyone: from row to row, then bent at its head again and again. */
function wander(n: number, random: () => number): number[] {
  const all = Array.from({ length: n * n }, (_, i) => i)
  let way = all.map(i => (Math.floor(i / n) % 2 ? i + n - 1 - 2 * (i % n) : i))
  for (let i = 0; i < SHUFFLES * all.length; i++) {
    if (random() < 0.5) way.reverse()
    const [head] = way
    const beside = [head - 1, head + 1, head - n, head + n].filter(k => k >= 0 && k < n * n && adjacent(n, head, k))
    const at = way.indexOf(beside[Math.floor(random() * beside.length)])
    // What lay before the neighbour turns round: the old head now leads on to it.
    way = [...way.slice(0, at).reverse(), ...way.slice(at)]
  }
  return way
}

export function gen(lv: number): Level {
  const random = rng(777 + 1013 * lv)
  const n = sizeOf(lv)
  const way = wander(n, random)
  const longest = Math.max(4, Math.round(1.6 * n))
  const sol: number[][] = []
  while (way.length) {
    const length = 3 + Math.floor(random() * (longest - 2))
    sol.push(way.splice(0, way.length - length < 3 ? way.length : length))
  }
  while (sol.length > MAX_PAIRS) {
    const last = sol.pop()!
    sol.at(-1)!.push(...last)
  }
  const dotAt = Array<number>(n * n).fill(-1)
  sol.forEach((path, pair) => {
    dotAt[path[0]] = dotAt[path.at(-1)!] = pair
  })
  return { n, sol, dotAt }
}

export const newGame = (level: Level): Game => ({
  level,
  paths: level.sol.map(() => []),
  history: [],
  moves: 0,
  hints: 0,
})

/** Does the pipe link the two dots of its pair? */
export function complete({ level: { dotAt }, paths }: Game, pair: number): boolean {
  const path = paths[pair]
  return path.length > 1 && dotAt[path[0]] === pair && dotAt[path.at(-1)!] === pair
}

/** For each square the pair whose pipe covers it, else −1. */
export function owner({ level: { dotAt }, paths }: Game): number[] {
  const owners = dotAt.map(() => -1)
  paths.forEach((path, pair) => {
    for (const k of path) owners[k] = pair
  })
  return owners
}

export const linked = (game: Game) => game.paths.filter((_, pair) => complete(game, pair)).length
export const covered = ({ paths }: Game) => paths.reduce((sum, path) => sum + path.length, 0)
export const solved = (game: Game) => linked(game) === game.paths.length && covered(game) === game.level.dotAt.length

function lay(game: Game, pair: number, path: Path) {
  game.paths = game.paths.map((old, i) => (i === pair ? path : old))
}

/** The pipe up to the first square that is `taken`, without that square. */
function before(path: Path, taken: (k: number) => boolean): Path {
  const end = path.findIndex(taken)
  return end < 0 ? path : path.slice(0, end)
}

/** Takes hold of the pipe at a square: a dot begins it anew. Gives its pair; −1 on an empty square. */
export function grab(game: Game, k: number): number {
  const dot = game.level.dotAt[k]
  const pair = dot >= 0 ? dot : owner(game)[k]
  if (dot >= 0) lay(game, dot, [k])
  else if (pair >= 0) stepTo(game, pair, k)
  return pair
}

/** One step of a pipe, ahead or back onto itself; false when the way is barred. */
function stepTo(game: Game, pair: number, k: number): boolean {
  const { n, dotAt } = game.level
  const path = game.paths[pair]
  const at = path.indexOf(k)
  if (at >= 0) {
    lay(game, pair, path.slice(0, at + 1))
    return true
  }
  const foreignDot = dotAt[k] >= 0 && dotAt[k] !== pair
  if (foreignDot || !adjacent(n, path.at(-1)!, k) || complete(game, pair)) return false
  game.paths = game.paths.map((other, i) => (i === pair ? [...path, k] : before(other, square => square === k)))
  return true
}

/** Draws a pipe towards a square, which may be some squares away, as far as nothing bars the way. */
export function drawTo(game: Game, pair: number, k: number) {
  const { n } = game.level
  while (!game.paths[pair].includes(k)) {
    const last = game.paths[pair].at(-1)!
    const dx = (k % n) - (last % n)
    const dy = Math.floor(k / n) - Math.floor(last / n)
    const next = last + (Math.abs(dx) >= Math.abs(dy) ? Math.sign(dx) : n * Math.sign(dy))
    if (!stepTo(game, pair, next)) return
  }
  stepTo(game, pair, k)
}

/** Ends a drag: it was a move when it left the pipes other than they were. */
export function release(game: Game, old: readonly Path[]) {
  if (old.every((path, pair) => String(path) === String(game.paths[pair]))) return
  game.history.push(old)
  game.moves++
}

export function undo(game: Game): boolean {
  const old = game.history.pop()
  if (!old) return false
  game.paths = old
  game.moves++
  return true
}

export function clear(game: Game) {
  game.history.push(game.paths)
  game.paths = game.paths.map(() => [])
}

/** Lays the first pipe that isn't as in the solution, over all others. Gives its pair; −1 when none is left. */
export function hint(game: Game): number {
  const { sol } = game.level
  const pair = sol.findIndex((path, i) => {
    const own = String(game.paths[i])
    return own !== String(path) && own !== String([...path].reverse())
  })
  if (pair < 0) return -1
  const squares = new Set(sol[pair])
  game.history.push(game.paths)
  game.paths = game.paths.map((path, i) => (i === pair ? sol[pair] : before(path, k => squares.has(k))))
  game.hints++
  return pair
}

/** The par is one move for each pair. */
export function pointsFor({ level: { sol }, moves, hints }: Game, lv: number): number {
  return Math.max(30, 150 + 30 * lv - 5 * Math.max(0, moves - sol.length) - 50 * hints)
}
