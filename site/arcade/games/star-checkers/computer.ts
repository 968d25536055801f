import type { Helpers } from '../../contract'
import { now } from '../../kit/basics/time'
import { ARM_CELLS, apply, CELLS, DIST, genMoves, type Move, type Race, target } from './rules'

/** By strength, how much each move's value may stray upwards. */
const NOISE = [2.5, 0.15, 0.15]
/** How often Easy plays anything that brings it forward. */
const STRAY = 0.3
/** Hard also weighs what could follow its best moves: how many, for how many milliseconds, and by what share. */
const CANDIDATES = 14
const BUDGET = 220
const FOLLOW_UP = 0.7

/** What the move is worth by itself. `rear` is the distance of the player's last marbles. */
function moveGain(race: Race, p: number, { from, to }: Move, rear = rearmost(race, p)): number {
  const goal = target(race, p)
  const dist = DIST[goal]
  const last = race.lastMove[p]
  let gain = dist[from] - dist[to]
  if (dist[from] >= rear - 1) gain += 0.6
  if (CELLS[from].arm === race.seats[p]) gain += 0.4
  if (CELLS[to].arm === goal) gain += 0.3
  if (last?.from === to && last.to === from) gain -= 3
  return gain
}

function rearmost(race: Race, p: number): number {
  const dist = DIST[target(race, p)]
  return race.board.reduce((most, owner, i) => (owner === p ? Math.max(most, dist[i]) : most), 0)
}

/** The player's move; none when no marble can move. */
export function aiPick(
  race: Race,
  p: number,
  level: number,
  { rand, randInt }: Pick<Helpers, 'rand' | 'randInt'>,
): Move | undefined {
  const start = now()
  const rear = rearmost(race, p)
  const ranked = genMoves(race, p)
    .map(move => ({ move, value: moveGain(race, p, move, rear) + rand(0, NOISE[level]) }))
    .sort((a, b) => b.value - a.value)
  if (level === 0 && rand(0, 1) < STRAY) {
    const forward = ranked.filter(({ value }) => value > 0)
    if (forward.length) return forward[randInt(0, forward.length - 1)].move
  }
  if (level < 2) return ranked[0]?.move

  let choice = ranked[0]?.move
  let best = -Infinity
  for (const { move, value } of ranked.slice(0, CANDIDATES)) {
    if (now() - start > BUDGET) break
    const after = apply(race, p, move)
    const held = ARM_CELLS[target(race, p)].map(i => after.board[i])
    if (held.includes(p) && !held.includes(-1)) return move
    const later = rearmost(after, p)
    const next = genMoves(after, p).reduce((most, follow) => Math.max(most, moveGain(after, p, follow, later)), 0)
    const score = value + FOLLOW_UP * next
    if (score > best) {
      best = score
      choice = move
    }
  }
  return choice
}
