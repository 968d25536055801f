import { dice } from '../../kit/basics/random'
import { aiChoose, LEVELS, searchRoot } from './computer'
import {
  BLACK,
  exposed,
  inCheck,
  insufficient,
  legalMoves,
  make,
  newList,
  type Position,
  posKey,
  pseudo,
  read,
  unmake,
  WHITE,
} from './rules'

/** An opening, two middle games and an endgame. */
const POSITIONS = [
  'r1bqk2r/pp2bppp/2n1pn2/3p4/3P4/2N2N2/PP2BPPP/R1BQ1RK1 w kq - 0 9',
  'r3k2r/p1ppqpb1/bn2pnp1/3PN3/1p2P3/2N2Q1p/PPPBBPPP/R3K2R w KQkq - 0 1',
  'r4rk1/1pp1qppp/p1np1n2/2b1p1B1/2B1P1b1/P1NP1N2/1PP1QPPP/R4RK1 w - - 0 10',
  '8/2p5/3p4/KP5r/1R3p1k/8/4P1P1/8 w - - 0 1',
]
const LISTS = Array.from({ length: 8 }, newList)

/** All games of so many moves from the position. */
export function count(position: Position, depth: number): number {
  if (depth === 0) return 1
  const list = LISTS[depth]
  const n = pseudo(position, list)
  const checked = inCheck(position)
  let sum = 0
  for (let i = 0; i < n; i++) {
    make(position, list[i])
    if (!exposed(position, list[i], checked)) sum += count(position, depth - 1)
    unmake(position, list[i])
  }
  return sum
}

const think = (level: (typeof LEVELS)[number]) =>
  POSITIONS.map(fen => {
    const p = read(fen)
    const start = performance.now()
    const found = searchRoot(p, legalMoves(p), level)
    return { ...found, ms: performance.now() - start }
  })
const millions = (n: number, ms: number) => `${(n / ms / 1000).toFixed(1)} million a second`

/** Plays games between two strengths with the colours in turn, and counts wins, draws and losses of the first. */
function match(strong: number, weak: number, games: number): string {
  const chance = dice(1)
  const tally = { won: 0, drawn: 0, lost: 0 }
  for (let game = 0; game < games; game++) {
    const ours = game % 2 ? BLACK : WHITE
    const p = read()
    const seen = [posKey(p)]
    const over = () =>
      !legalMoves(p).length || p.half >= 100 || insufficient(p) || seen.filter(key => key === seen.at(-1)).length > 2
    while (!over()) {
      make(p, aiChoose(p, p.turn === ours ? strong : weak, seen, chance))
      seen.push(posKey(p))
    }
    const mate = inCheck(p) && !legalMoves(p).length
    tally[!mate ? 'drawn' : p.turn === ours ? 'lost' : 'won']++
  }
  return `${tally.won} won, ${tally.drawn} drawn, ${tally.lost} lost`
}

export const benches = {
  'moves made and unmade'() {
    count(read(), 4)
    const start = performance.now()
    const found = count(read(), 5)
    if (found !== 4865609) throw new Error(`the move generator finds ${found} games of five moves`)
    return millions(found, performance.now() - start)
  },

  'positions searched'() {
    think(LEVELS[2])
    const runs = think({ depth: 30, ms: 1000 })
    const sum = (part: 'nodes' | 'ms') => runs.reduce((total, run) => total + run[part], 0)
    return `${millions(sum('nodes'), sum('ms'))}; depths after a second: ${runs.map(run => run.depth).join(', ')}`
  },

  'depth reached at each strength'() {
    const levels = ['Easy', 'Medium', 'Hard'].map((name, i) => {
      const runs = think(LEVELS[i]).map(run => `${run.depth} in ${Math.round(run.ms)} ms`)
      return `\n  ${name} (at most ${LEVELS[i].depth} in ${LEVELS[i].ms} ms): ${runs.join(', ')}`
    })
    return levels.join('')
  },

  'Medium against Easy': () => match(1, 0, 40),
  'Hard against Medium': () => match(2, 1, 10),
}
