/** Draw dominoes with the double-six set: a match of rounds until somebody's points reach the target. */
import type { Helpers } from '../../contract'

/**
 * In a hand `a` is the smaller number, on the upper half. In an arm of the chain `a` touches the tile before it and `b`
 * faces outward.
 */
export type Tile = { readonly a: number; readonly b: number; readonly id: number }
type Arm = 'L' | 'R'
export type Side = Arm | 'C'
/** The first tile of a round, whose `a` faces the left arm, and what was placed on each side of it. */
export type Chain = { center?: Tile; L: Tile[]; R: Tile[] }
/** A tile of the hand, by its place there, and where it goes; "C" leads. */
export type Play = { i: number; side: Side }
export type Move = Play | 'draw' | 'pass'

/** `ais` is the number of computer players. */
export type Settings = { diff: number; ais: number; target: number }

/** Without a winner the round was blocked with the lowest count shared. */
type Result = { winner?: number; blocked: boolean; points: number }

/** Seat 0 is the human; turns go round in seat order. */
export type Match = {
  rules: Readonly<Settings>
  scores: number[]
  /** Counted from 1. */
  round: number
  /** Who leads the next round; nobody yet in the first. */
  leader?: number
  hands: Tile[][]
  /** The last tile is drawn next. */
  bone: Tile[]
  chain: Chain
  last?: Tile
  turn: number
  /** The tile that has to be led. */
  forced?: number
  /** Passes since a tile was last placed. */
  passes: number
  /** The numbers that each seat has shown it didn't hold. */
  lacks: Set<number>[]
  /** Of the finished round; none while it runs. */
  result?: Result
}

export const isDouble = ({ a, b }: Tile) => a === b
export const carries = ({ a, b }: Tile, n: number) => a === n || b === n
/** The half that is not n. */
export const across = ({ a, b }: Tile, n: number) => (a === n ? b : a)
const pipSum = (tiles: readonly Tile[]) => tiles.reduce((sum, { a, b }) => sum + a + b, 0)

export function fullSet(): Tile[] {
  const set: Tile[] = []
  for (let a = 0; a <= 6; a++) for (let b = a; b <= 6; b++) set.push({ a, b, id: 7 * a + b })
  return set
}

/** The numbers at the open ends. */
export function ends({ center, L, R }: Chain): Record<Arm, number> | undefined {
  return center && { L: L.at(-1)?.b ?? center.a, R: R.at(-1)?.b ?? center.b }
}

/** With the same number at both ends a tile has one play, on the left. */
export function playsFor(hand: readonly Tile[], chain: Chain, forced?: number): Play[] {
  const open = ends(chain)
  return hand.flatMap((tile, i): Play[] => {
    if (!open) return forced === undefined || tile.id === forced ? [{ i, side: 'C' }] : []
    const sides: Arm[] = open.L === open.R ? ['L'] : ['L', 'R']
    return sides.filter(side => carries(tile, open[side])).map(side => ({ i, side }))
  })
}

/** The tile as it would lie on that side. */
export function oriented(chain: Chain, tile: Tile, side: Side): Tile {
  const open = ends(chain)
  if (side === 'C' || !open) return { ...tile }
  return { a: open[side], b: across(tile, open[side]), id: tile.id }
}

export function place(chain: Chain, tile: Tile, side: Side): Tile {
  const placed = oriented(chain, tile, side)
  if (side === 'C') chain.center = placed
  else chain[side].push(placed)
  return placed
}

export function newMatch(rules: Settings, shuffle: Helpers['shuffle']): Match {
  const match: Match = {
    rules: { ...rules },
    scores: Array(rules.ais + 1).fill(0),
    round: 0,
    hands: [],
    bone: [],
    chain: { L: [], R: [] },
    turn: 0,
    passes: 0,
    lacks: [],
  }
  deal(match, shuffle)
  return match
}

const byHalves = (s: Tile, t: Tile) => s.a - t.a || s.b - t.b
/** The heaviest tile dealt opens a match: doubles before all others, then pips, then the higher half. */
const weight = (tile: Tile) => (isDouble(tile) ? 100 : 0) + 2 * (tile.a + tile.b) + tile.b / 10

export function deal(match: Match, shuffle: Helpers['shuffle']) {
  const tiles = shuffle(fullSet())
  const size = match.scores.length === 2 ? 7 : 5
  match.hands = match.scores.map(() => tiles.splice(0, size).sort(byHalves))
  match.lacks = match.scores.map(() => new Set())
  match.bone = tiles
  match.chain = { L: [], R: [] }
  match.passes = 0
  match.round++
  match.last = match.forced = match.result = undefined
  if (match.leader !== undefined) match.turn = match.leader
  else {
    const lead = match.hands.flat().reduce((best, tile) => (weight(tile) > weight(best) ? tile : best))
    match.forced = lead.id
    match.turn = match.hands.findIndex(hand => hand.includes(lead))
  }
}

/** What the seat to move can place. */
export const playsNow = (match: Match) => playsFor(match.hands[match.turn], match.chain, match.forced)
/** All that is left to a seat without a play. */
export const stuckMove = ({ bone }: Match) => (bone.length ? 'draw' : 'pass')
export const isDecided = ({ scores, rules }: Match) => Math.max(...scores) >= rules.target

/** Makes a legal move of the seat whose turn it is. */
export function make(match: Match, move: Move) {
  const hand = match.hands[match.turn]
  if (typeof move === 'object') {
    const [tile] = hand.splice(move.i, 1)
    match.last = place(match.chain, tile, move.side)
    match.forced = undefined
    match.passes = 0
    if (hand.length) passTurn(match)
    else endRound(match, match.turn)
    return
  }
  for (const n of Object.values(ends(match.chain) ?? {})) match.lacks[match.turn].add(n)
  if (move === 'draw') {
    hand.push(match.bone.pop()!)
    if (match.turn === 0) hand.sort(byHalves)
  } else if (++match.passes < match.hands.length) passTurn(match)
  else endRound(match)
}

function passTurn(match: Match) {
  match.turn = (match.turn + 1) % match.hands.length
}

/** Somebody went out, or everybody passed: then the only lowest count wins. The winner gets what the others hold. */
function endRound(match: Match, out?: number) {
  const counts = match.hands.map(pipSum)
  const lowest = Math.min(...counts)
  const tied = counts.filter(count => count === lowest).length > 1
  const winner = out ?? (tied ? undefined : counts.indexOf(lowest))
  const points = winner === undefined ? 0 : pipSum(match.hands.flat()) - counts[winner]
  if (winner !== undefined) match.scores[winner] += points
  match.leader = winner ?? match.leader ?? 0
  match.result = { winner, blocked: out === undefined, points }
}
