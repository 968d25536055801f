import { expect, it } from 'vitest'
import { dice } from '../../kit/basics/random'
import { aiChoose } from './computer'
import { layout } from './places'
import {
  type Chain,
  deal,
  ends,
  fullSet,
  isDecided,
  isDouble,
  type Match,
  make,
  newMatch,
  place,
  playsFor,
  playsNow,
  stuckMove,
  type Tile,
} from './rules'

const SET = fullSet()
const tile = (a: number, b: number) => SET.find(t => t.id === 7 * Math.min(a, b) + Math.max(a, b))!
const chainOf = (center: Tile, L: Tile[], R: Tile[]): Chain => ({ center, L, R })

/** A match that deals the given tiles first, and doubles last. */
const dealt = (ais: number, ...tiles: Tile[]) => {
  const rest = SET.filter(t => !tiles.includes(t))
  const order = [...tiles, ...rest.filter(t => !isDouble(t)), ...rest.filter(isDouble)]
  return newMatch({ diff: 1, ais, target: 100 }, <T>() => order as T[])
}

/** The seats' hands, with the boneyard empty and 0-0 on the table. */
function endgame(...hands: Tile[][]): Match {
  const match = dealt(hands.length - 1)
  return Object.assign(match, { hands, bone: [], chain: chainOf(tile(0, 0), [], []), turn: 0, forced: undefined })
}

it('tiles are turned to fit, and fit equal ends once', () => {
  const chain = chainOf(tile(2, 4), [], [])
  expect(playsFor([tile(2, 4), tile(4, 6), tile(5, 5)], chain)).toEqual([
    { i: 0, side: 'L' },
    { i: 0, side: 'R' },
    { i: 1, side: 'R' },
  ])
  expect(place(chain, tile(4, 6), 'R')).toMatchObject({ a: 4, b: 6 })
  expect(place(chain, tile(1, 2), 'L')).toMatchObject({ a: 2, b: 1 })
  expect(place(chain, tile(1, 6), 'L')).toMatchObject({ a: 1, b: 6 })
  expect(playsFor([tile(3, 6)], chain)).toEqual([{ i: 0, side: 'L' }])
})

it.each([
  ['the highest double', [tile(5, 6), tile(1, 1), tile(2, 2)], tile(2, 2)],
  ['without a double the most pips, then the higher half,', [tile(4, 5), tile(3, 6)], tile(3, 6)],
])('%s leads a match', (_, tiles, lead) => {
  const match = dealt(1, ...tiles)
  expect(match.hands[match.turn]).toContain(lead)
  expect(playsNow(match)).toEqual([{ i: match.hands[match.turn].indexOf(lead), side: 'C' }])
})

it.each([
  ['the lowest count wins the others’ tiles', [tile(1, 2)], { winner: 1, points: 9 }, 1],
  ['a shared lowest count wins nothing, and the human leads', [tile(1, 3)], { winner: undefined, points: 0 }, 0],
])('blocked: %s', (_, second, result, leader) => {
  const match = endgame([tile(1, 3)], second, [tile(2, 3)])
  for (let n = 0; n < 3; n++) {
    expect(match.result).toBeUndefined()
    make(match, 'pass')
  }
  expect(match.result).toEqual({ ...result, blocked: true })
  expect(match.leader).toBe(leader)
})

it('computer players finish legal matches, and beat Easy', () => {
  let won = 0
  for (let seed = 0; seed < 120; seed++) {
    const chance = dice(seed)
    const match = newMatch({ diff: 0, ais: 1 + (seed % 3), target: 50 }, chance.shuffle)
    while (!isDecided(match)) {
      if (match.result) deal(match, chance.shuffle)
      const diff = match.turn ? 0 : 1 + (seed % 2)
      const plays = playsNow(match)
      make(match, plays.length ? aiChoose({ ...match, rules: { ...match.rules, diff } }, chance) : stuckMove(match))
    }
    const { center, L, R } = match.chain
    for (const arm of [L, R]) {
      const inner = [arm === L ? center!.a : center!.b, ...arm.map(({ b }) => b)]
      expect(arm.map(({ a }) => a)).toEqual(inner.slice(0, -1))
    }
    const ids = [center!, ...L, ...R, ...match.hands.flat(), ...match.bone].map(({ id }) => id)
    expect(ids.sort((a, b) => a - b)).toEqual(SET.map(({ id }) => id))
    if (match.scores[0] >= 50) won++
  }
  // Equal players would win 43.
  expect(won).toBeGreaterThan(52)
})

it('the longest chains stay on the felt without an overlap', () => {
  for (let seed = 1; seed <= 300; seed++) {
    const { shuffle, rand } = dice(seed)
    const chain: Chain = { L: [], R: [] }
    const left = shuffle(fullSet())
    const share = rand(0, 1)
    for (;;) {
      const plays = playsFor(left, chain)
      if (!plays.length) break
      const side = rand(0, 1) < share ? 'L' : 'R'
      const play = plays.find(one => one.side === side) ?? plays[0]
      place(chain, left.splice(play.i, 1)[0], play.side)
    }
    const places = layout(chain)
    places.forEach((p, i) => {
      expect(p.y >= 116 && p.y + p.h <= 478 && p.x >= 0 && p.x + p.w <= 800).toBe(true)
      const hit = places
        .slice(i + 1)
        .find(q => p.x < q.x + q.w && q.x < p.x + p.w && p.y < q.y + q.h && q.y < p.y + p.h)
      expect(hit).toBeUndefined()
    })
    expect(ends(chain)).toBeDefined()
  }
})
