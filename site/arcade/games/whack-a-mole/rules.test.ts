/*
 * Checks the rules without any screen, by stepping a game at 60 frames a second. Most cases start
 * from facing, which puts a chosen item in the middle hole, and compare the game's fields after a
 * blow or some time. Chance comes from seeded dice, so each run sees the same rounds.
 */
import { expect, it } from 'vitest'
import { dice } from '../../kit/basics/random'
import { type Event, type Game, holeAt, type Item, newGame, popOf, step, whack } from './rules'

const FRAME = 1 / 60

/** A round whose hole 4 holds one item, fully up; nothing else comes. */
function facing(item: Partial<Item>, game: Partial<Game> = {}) {
  // A spawnT of 1000 seconds keeps new items away, unless the blow itself starts a frenzy and sets
  // it to 0.
  const round = { ...newGame(), spawnT: 1000, ...game }
  // At 0.5 seconds the item has finished rising, which takes 0.15, and with a stay of 1 it begins
  // to sink at 1.15.
  round.holes[4].item = { type: 'mole', t: 0.5, stay: 1, hit: false, hitT: 0, hp: 1, wobble: 0, ...item }
  return round
}

function play(game: Game, seconds: number, seed = 1): Event[] {
  const chance = dice(seed)
  return Array.from({ length: Math.round(seconds / FRAME) }, () => step(game, FRAME, chance)).flat()
}

// Each row gives the item, the game before and the fields expected after, starting from 100 points
// unless it says otherwise. Gold in a frenzy: the combo becomes 11, so (30 + 2 * 10) * 2 = 100
// points are added. An item at 0.04 seconds stands out by 0.27, below the 0.3 that a blow needs.
it.each([
  ['a mole', {}, {}, { score: 110, combo: 1, hits: 1 }],
  ['a long row', {}, { combo: 14 }, { score: 130, combo: 15 }],
  ['gold in a frenzy', { type: 'gold' }, { combo: 10, frenzy: 3 }, { score: 200, frenzy: 3 }],
  ['the tenth in a row', {}, { combo: 9 }, { score: 128, frenzy: 5, spawnT: 0 }],
  ['a clock as the tenth', { type: 'clock' }, { combo: 9, time: 58 }, { score: 100, combo: 10, frenzy: 0, time: 60 }],
  ['a bomb', { type: 'bomb' }, { combo: 7, time: 2, score: 20 }, { score: 0, combo: 0, time: 0, hits: 0, misses: 0 }],
  ['one that just comes up', { t: 0.04 }, { combo: 7 }, { score: 100, combo: 0, misses: 1 }],
  ['one already struck', { hit: true, hitT: 0.3 }, { combo: 7 }, { score: 100, combo: 0, misses: 1 }],
] as const)('whacks %s', (_, item, before, after) => {
  const game = facing(item, { score: 100, ...before })
  whack(game, 4)
  expect(game).toMatchObject(after)
})

it('needs two blows for a helmet, which stays up long enough for the second', () => {
  // Just before sinking, at 1.14, the clank sets t back to 0.15 + 0.5 = 0.65. After 0.45 seconds
  // more it is 1.10, still fully up; without that step the item would be gone.
  const game = facing({ type: 'helmet', hp: 2, t: 1.14 }, { combo: 3 })
  expect(whack(game, 4)).toMatchObject([{ kind: 'clank' }])
  expect(game).toMatchObject({ score: 0, combo: 3, misses: 0 })
  play(game, 0.45)
  expect(popOf(game.holes[4].item!)).toBe(1)
  whack(game, 4)
  // 25 for the helmet plus 2 for each of the three hits before it.
  expect(game).toMatchObject({ score: 31, combo: 4 })
})

it.each([
  ['mole', 1],
  ['helmet', 1],
  ['clock', 0],
  ['bomb', 0],
] as const)('lets a %s go', (type, escaped) => {
  const game = facing({ type }, { combo: 4 })
  // The item leaves once t passes 1.3, which is 0.8 seconds from the start, so one second is
  // enough.
  play(game, 1)
  expect(game).toMatchObject({ escaped, combo: escaped ? 0 : 4 })
  expect(game.holes[4].item).toBeUndefined()
})

it('plays a round of a minute, with clocks after eight seconds and helmets later still', () => {
  const first: Record<string, number> = {}
  const counts = { mole: 0, gold: 0, helmet: 0, clock: 0, bomb: 0 }
  for (let seed = 1; seed <= 20; seed++) {
    const game = newGame()
    const chance = dice(seed)
    const seen = new Set<Item>()
    // Nobody strikes in these rounds, so neither clocks nor bombs change the time and each lasts
    // its 60 seconds. The holes are looked at before each step, until the last event is 'over'.
    for (let told: Event[] = []; told.at(-1)?.kind !== 'over'; told = step(game, FRAME, chance)) {
      for (const { item } of game.holes) {
        // Items are told apart by identity: each spawn makes a new object, so one that stays for
        // many frames counts once.
        if (!item || seen.has(item)) continue
        seen.add(item)
        counts[item.type]++
        first[item.type] = Math.min(first[item.type] ?? 60, game.elapsed)
      }
    }
    expect(game.elapsed).toBeCloseTo(60, 1)
    expect(seen.size).toBeGreaterThan(75)
  }
  // Clocks need less than 52 seconds left, helmets more than a quarter of the round played, which
  // is 15 seconds.
  expect(first.clock).toBeGreaterThan(8)
  expect(first.helmet).toBeGreaterThan(15)
  expect(Object.values(counts).every(count => count > 20)).toBe(true)
})

it('takes a press for the nearest hole, and between two for the first', () => {
  const game = newGame()
  const presses = [
    [200, 150],
    [300, 260],
    [284, 400],
    [400, 330],
    [100, 260],
    [400, 590],
  ]
  // The press at (284, 400) is 84 from the column's middle, just within the limit of 85. Holes 3
  // and 6 both accept it, and 3 wins with a distance of 139 against 154.
  expect(presses.map(([x, y]) => holeAt(game, x, y))).toEqual([0, undefined, 3, 4, undefined, undefined])
})
