import type { Helpers } from '../../contract'
import { across, carries, ends, isDouble, type Match, type Play, playsNow, type Tile } from './rules'

/** Tiles of the set that carry a number. */
const EACH = 7

/** A play for the seat to move, which has one. Easy plays anything, Normal sheds heavy tiles, Hard also looks ahead. */
export function aiChoose(match: Match, { rand, randInt }: Pick<Helpers, 'rand' | 'randInt'>): Play {
  const { diff } = match.rules
  const plays = playsNow(match)
  if (diff === 0) return plays[randInt(0, plays.length - 1)]
  const hand = match.hands[match.turn]
  let best = plays[0]
  let most = -Infinity
  for (const play of plays) {
    const tile = hand[play.i]
    const shed = tile.a + tile.b + (isDouble(tile) ? 3 : 0) + rand(0, 0.5)
    const value = diff === 2 ? shed + outlook(match, tile, play) : shed
    if (value <= most) continue
    best = play
    most = value
  }
  return best
}

/** The worth of the open ends that a play leaves: numbers that we hold and the others lack. */
function outlook({ chain, hands, lacks, turn }: Match, tile: Tile, { side }: Play): number {
  const open = ends(chain) ?? { L: tile.a, R: tile.b }
  const after = side === 'C' ? open : { ...open, [side]: across(tile, open[side]) }
  const numbers = [after.L, after.R]
  const rest = hands[turn].filter(other => other !== tile)
  const seen = [tile, ...rest, ...chain.L, ...chain.R, ...(chain.center ? [chain.center] : [])]
  const next = (turn + 1) % hands.length

  let value = 2.5 * rest.filter(other => numbers.some(n => carries(other, n))).length
  for (const n of numbers) {
    value -= 0.6 * (EACH - seen.filter(other => carries(other, n)).length)
    value += 3 * lacks.filter((lack, seat) => seat !== turn && lack.has(n)).length
    if (hands[next].length <= 2 && lacks[next].has(n)) value += 2
  }
  return value
}
