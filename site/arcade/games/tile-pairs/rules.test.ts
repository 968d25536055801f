/*
 * Checks the rules on two kinds of table: whole layouts dealt by newGame with seeded chance, and
 * small ones placed by hand, where positions and faces can be worked out on paper. The seeds make
 * a failing deal repeatable. Hand-made tables go through undo, so their free tiles and pairs come
 * from the same code as in play.
 */
import { expect, it } from 'vitest'
import { dice } from '../../kit/basics/random'
import { LAYOUTS } from './layouts'
import { bonus, build, deal, type Game, isFree, isStuck, newGame, press, shuffle, type Tile, undo } from './rules'

const at = (x: number, y: number, z: number, face = 'a'): Tile => ({ x, y, z, face })

/** A game with these tiles. The first two are put back by an undo, which also finds the free ones among all. */
function table(...tiles: Tile[]): Game {
  // Only supplies the other fields: the tiles dealt here are replaced on the next line.
  const game = newGame(0, dice(1))
  Object.assign(game, { tiles: tiles.slice(2), history: [tiles.slice(0, 2)] })
  undo(game)
  return game
}

it('lays out the tiles of every layer', () => {
  // Garden's lowest layer has 4 + 6 + 8 + 6 + 4 = 28 tiles. Each row of numbers must add up to an
  // even total, as faces are dealt in pairs.
  const layers = LAYOUTS.map((_, i) => [0, 1, 2, 3].map(z => build(i).filter(tile => tile.z === z).length))
  expect(layers).toEqual([
    [28, 12, 4, 2],
    [50, 24, 8, 2],
    [62, 30, 10, 2],
  ])
})

it('frees a tile with one open side and nothing directly on it', () => {
  // The neighbours are half a tile lower and higher than the middle one, which is enough to close
  // both its sides.
  const [left, middle, right] = [at(0, 1, 0), at(2, 0, 0), at(4, -1, 0)]
  expect([left, middle, right].map(tile => isFree(tile, [left, middle, right]))).toEqual([true, false, true])
  // Overlaps by one unit each way, so a covered corner is enough to block.
  expect(isFree(left, [left, at(1, 2, 1)])).toBe(false)
  // One lies a full tile to the right, the other two layers up: neither counts as lying on it.
  expect(isFree(left, [left, at(2, 1, 1), at(0, 1, 2)])).toBe(true)
})

it('deals tables that can be cleared', () => {
  LAYOUTS.forEach((_, layout) => {
    for (let seed = 1; seed <= 20; seed++) {
      const game = newGame(layout, dice(seed))
      // With a face of its own for each pair there is nothing to choose: what can be taken may be taken.
      const faces = game.tiles.slice(game.tiles.length / 2).map((_, i) => `${i}`)
      expect(deal(game.tiles, faces, dice(seed))).toBe(true)
      for (let left = game.tiles; left.length; ) {
        const free = left.filter(tile => isFree(tile, left))
        const twins = free.filter(tile => free.some(other => other !== tile && other.face === tile.face))
        expect(twins.length).toBeGreaterThan(0)
        // All twins can go at once, since taking a tile never blocks another.
        left = left.filter(tile => !twins.includes(tile))
      }
    }
  })
})

it('keeps the faces that are left when it shuffles', () => {
  const game = newGame(1, dice(4))
  // The loop holds on to the old pair while press puts a new list in game.pairs.
  for (let i = 0; i < 8 && game.pairs.length; i++) for (const tile of game.pairs[0]) press(game, tile)
  const faces = () => game.tiles.map(({ face }) => face).sort()
  const before = faces()
  expect(before.length).toBeLessThan(84)
  expect(shuffle(game, dice(1))).toBe(true)
  expect(faces()).toEqual(before)
})

it('leaves the faces of tiles that have no way out', () => {
  // Only the upper tile is free, so no attempt finds a second one to go with it.
  const tower = [at(0, 0, 0, 'a'), at(0, 0, 1, 'b')]
  expect(deal(tower, ['c'], dice(1))).toBe(false)
  expect(tower.map(({ face }) => face)).toEqual(['a', 'b'])
})

it('selects, matches in chains and takes back', () => {
  // Tiles stand 4 apart, so no sides touch; only the two marked d block anything, the first and
  // third tile.
  const tiles = ['a', 'b', 'a', 'b', 'c', 'c'].map((face, i) => at(4 * i, 0, 0, face))
  const game = table(...tiles, at(0, 0, 1, 'd'), at(8, 0, 1, 'd'))
  const kinds = [0, 1, 1, 1, 0].map(i => press(game, tiles[i]).kind)
  expect(kinds).toEqual(['blocked', 'selected', 'deselected', 'selected', 'blocked'])
  game.time = 10
  expect(press(game, tiles[3])).toMatchObject({ kind: 'match', points: 20 })
  // 3.9 seconds after the last match is still within the chain of 4, so the second match counts
  // double.
  game.time = 13.9
  press(game, tiles[4])
  expect(press(game, tiles[5])).toMatchObject({ points: 40 })
  expect(undo(game)).toEqual([tiles[4], tiles[5]])
  // undo leaves the time of the last match at 13.9; 4.1 seconds later the chain starts again at
  // 20.
  game.time = 18
  press(game, tiles[4])
  expect(press(game, tiles[5])).toMatchObject({ points: 20 })
  expect(isStuck(game)).toBe(false)
  expect(isStuck(table(at(0, 0, 0), at(0, 0, 1)))).toBe(true)
})

it('adds for a fast clear and for one without a shuffle', () => {
  const game = newGame(0, dice(1))
  const points = (time: number, shuffles: number) => bonus(Object.assign(game, { time, shuffles }))
  // 600 - 2 * 100 + 200 = 600; at 400 seconds the part for time stops at 0 and only the 200 are
  // left.
  expect([points(100, 0), points(400, 0), points(400, 1)]).toEqual([600, 200, 0])
})
