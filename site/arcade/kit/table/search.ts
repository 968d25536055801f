/**
 * Looks ahead within a time limit, one move deeper each time. The game writes the inner search (alpha-beta, which calls
 * `enter` first thing in every position); `pick` tries the root moves with it and gives the best move of the last depth
 * that was finished. Search on a copy of the board: running out of time leaves it in the middle of a line.
 */
import { now } from '../basics/time'

const TIMEOUT = Symbol('out of time')

export type Plan<Move> = {
  /** Deepest look-ahead, in moves, and milliseconds for all of it. */
  depth: number
  ms: number
  /** The move's worth to the one who makes it, with `depth` − 1 moves to look at after it. At or below `alpha` a bound will do. */
  value(move: Move, depth: number, alpha: number): number
  /** Is the game decided at this value, so that looking deeper changes nothing? */
  settled?(best: number): boolean
  /** Played when not even the first depth is finished; the first move unless given. */
  preset?: Move
  /** Try next time in the order of all values, not only the best move first. */
  sortAll?: true
}

export type Found<Move> = {
  move: Move
  /** The last finished depth, 0 when there is none, with the values of its moves. */
  depth: number
  values: Map<Move, number>
  nodes: number
}

/** `mask` + 1, a power of two, is how many positions pass between two looks at the clock. */
export function makeSearch(mask: number) {
  let deadline = Infinity
  let nodes = 0

  return {
    enter() {
      if ((++nodes & mask) === 0 && now() > deadline) throw TIMEOUT
    },

    pick<Move>(moves: readonly Move[], { depth, ms, value, settled, preset, sortAll }: Plan<Move>): Found<Move> {
      const found: Found<Move> = { move: preset ?? moves[0], depth: 0, values: new Map(), nodes: 0 }
      let order = [...moves]
      deadline = now() + ms
      nodes = 0
      try {
        for (let d = 1; d <= depth; d++) {
          const values = new Map<Move, number>()
          let best = -Infinity
          let choice = order[0]
          for (const move of order) {
            const v = value(move, d, best)
            values.set(move, v)
            if (v > best) {
              best = v
              choice = move
            }
          }
          Object.assign(found, { move: choice, depth: d, values })
          if (settled?.(best)) break
          order = sortAll
            ? order.sort((a, b) => values.get(b)! - values.get(a)!)
            : [choice, ...order.filter(move => move !== choice)]
        }
      } catch (error) {
        if (error !== TIMEOUT) throw error
      } finally {
        deadline = Infinity
        found.nodes = nodes
      }
      return found
    },
  }
}
