import type { Helpers } from '../../contract'
import { makeSearch } from '../../kit/table/search'
import { ADJ, apply, genMoves, lost, MILLS, type Move, other, type Player, type Position, phase, total } from './rules'

type Chance = Pick<Helpers, 'rand' | 'randInt'>

/** By strength: moves to look ahead, milliseconds for it, and how far each move's value may stray upwards. */
const LEVELS = [
  { depth: 1, ms: 60, noise: 30 },
  { depth: 3, ms: 140, noise: 6 },
  { depth: 12, ms: 200, noise: 0 },
]
/** How often Easy removes a man when it can, and plays anything when it doesn't. */
const GRAB = 0.7
const STRAY = 0.45

/** A lost game; the sooner, the worse. */
const LOST = -100000
const MAN = 120
const BLOCKED = 6
const FREEDOM = 5
/** What a line is worth by the men on it, while the other side has none there. */
const OWN_LINE = [0, 0, 22, 18]
const ENEMY_LINE = [0, 0, 26, 18]

/** What the position is worth to the player. */
function evaluate(position: Position, p: Player): number {
  const { b } = position
  const o = other(p)
  let value = MAN * (total(position, p) - total(position, o))
  let freedom = 0
  for (let i = 0; i < b.length; i++) {
    if (!b[i]) continue
    const side = b[i] === p ? 1 : -1
    let free = 0
    for (const j of ADJ[i]) if (!b[j]) free++
    freedom += side * free
    if (!free) value -= side * BLOCKED
  }
  if (phase(position, p) === 'move') value += FREEDOM * freedom
  for (const [x, y, z] of MILLS) {
    const own = +(b[x] === p) + +(b[y] === p) + +(b[z] === p)
    const enemy = +(b[x] === o) + +(b[y] === o) + +(b[z] === o)
    if (!enemy) value += OWN_LINE[own]
    else if (!own) value -= ENEMY_LINE[enemy]
  }
  return value
}

const clock = makeSearch(255)

/** What the position is worth to the player to move; outside the window, a bound. */
function negamax(position: Position, depth: number, alpha: number, beta: number): number {
  clock.enter()
  if (lost(position, position.turn)) return LOST - depth
  if (depth === 0) return evaluate(position, position.turn)
  const moves = genMoves(position, position.turn)
  let best = -Infinity
  for (const removing of [true, false]) {
    for (const move of moves) {
      if (move.r >= 0 !== removing) continue
      best = Math.max(best, -negamax(apply(position, move), depth - 1, -beta, -alpha))
      alpha = Math.max(alpha, best)
      if (alpha >= beta) return best
    }
  }
  return best
}

function search(position: Position, maxDepth: number, ms: number, noise: number, { rand, randInt }: Chance): Move {
  const moves = genMoves(position, position.turn)
  if (moves.length === 1) return moves[0]
  return clock.pick(moves, {
    depth: maxDepth,
    ms,
    preset: moves[randInt(0, moves.length - 1)],
    sortAll: true,
    settled: best => Math.abs(best) > 50000,
    value: (move, depth, alpha) => -negamax(apply(position, move), depth - 1, -Infinity, -alpha) + rand(0, noise),
  }).move
}

/** The move of the player to move, who has one. */
export function aiMove(position: Position, diff: number, chance: Chance): Move {
  const { rand, randInt } = chance
  if (diff === 0) {
    const moves = genMoves(position, position.turn)
    const removing = moves.filter(({ r }) => r >= 0)
    const anyOf = (list: Move[]) => list[randInt(0, list.length - 1)]
    if (removing.length && rand(0, 1) < GRAB) return anyOf(removing)
    if (rand(0, 1) < STRAY) return anyOf(moves)
  }
  const { depth, ms, noise } = LEVELS[diff]
  return search(position, depth, ms, noise, chance)
}
