/*
 * Measures the checkers search at its strongest level: how many positions it visits a second and
 * how deep it gets from an opening, a middle game and an ending.
 */
import { LEVELS, searchRoot } from './computer'
import { BLACK, type Board, count, genMoves, RED, startBoard } from './rules'

/** The start, a middle game and kings against kings. */
const POSITIONS: Board[] = [
  startBoard(),
  startBoard().map((piece, sq) => ([17, 19, 23, 42, 44, 46].includes(sq) ? 0 : piece)),
  startBoard().map((_, sq) => ([1, 12, 26].includes(sq) ? 2 * BLACK : [37, 51, 62].includes(sq) ? 2 * RED : 0)),
]

export const benches = {
  'positions searched, and the depth that Hard reaches'() {
    const runs = POSITIONS.map(b => searchRoot(b, RED, genMoves(b, RED), LEVELS[2]))
    if (runs.some(run => !run.depth)) throw new Error('no depth was finished')
    const nodes = runs.reduce((sum, run) => sum + run.nodes, 0)
    // The time allowed, 3 × 380 ms = 1.14 s, not a time measured.
    const seconds = (POSITIONS.length * LEVELS[2].ms) / 1000
    const depths = runs.map((run, i) => `${run.depth} with ${count(POSITIONS[i], RED)} pieces a side`)
    return `${(nodes / seconds / 1e6).toFixed(1)} million a second; ${depths.join(', ')}`
  },
}
