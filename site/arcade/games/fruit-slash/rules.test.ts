import { describe, expect, it } from 'vitest'
import { dice } from '../../kit/basics/random'
import { type Game, type Item, KINDS, newGame, slice, step, toss } from './rules'

const chance = dice(3)
const [APPLE] = KINDS

/** Something that hangs in the air, in a game whose next volley is far off. */
const hang = (x: number, more: Partial<Item> = {}): Item => {
  return { x, y: 300, vx: 0, vy: 0, rot: 0, vr: 0, bomb: false, gold: false, k: APPLE, delay: 0, ...more }
}
const withItems = (...items: Item[]): Game => ({ ...newGame(), spawnT: 99, items })
const across = (game: Game, from = 0, to = 800) => slice(game, { x: from, y: 300 }, { x: to, y: 300 })

describe('a stroke', () => {
  it('cuts the newest first and ends at a bomb', () => {
    const game = withItems(hang(100), hang(200, { bomb: true }), hang(300), hang(400, { gold: true }))
    expect(across(game).map(event => ('points' in event ? event.points : event.kind))).toEqual([100, 10, 'bomb'])
    expect(game).toMatchObject({ sliced: 2, deadMsg: 'Kaboom! You sliced a bomb.' })
    expect(across(game)).toEqual([])
    expect(step(game, 1.5, chance)).toEqual([{ kind: 'over', text: 'Kaboom! You sliced a bomb. 2 fruits sliced.' }])
  })

  it.each([
    ['too short', 98, 101, {}],
    ['beside the fruit', 0, 71, {}],
    ['before the fruit is tossed', 0, 800, { delay: 0.1 }],
  ])('cuts nothing when it is %s', (_, from, to, more) => {
    expect(across(withItems(hang(100, more)), from, to)).toEqual([])
  })
})

it.each([
  [2, []],
  [3, [{ count: 3, bonus: 30 }]],
])('pays a row of %i cuts once it has ended, in slow motion too', (count, paid) => {
  const game = withItems(...Array.from({ length: count }, (_, i) => hang(100 + 100 * i, { gold: i === 0 })))
  for (let i = 0; i < count; i++) {
    expect(step(game, 0.24, chance)).toEqual([])
    const { x, y } = game.items[0]
    expect(slice(game, { x: x - 9, y }, { x: x + 9, y })).toHaveLength(1)
  }
  expect(step(game, 0.26, chance)).toMatchObject(paid)
})

it('ends with the third fruit that falls; a bomb may', () => {
  const low = (more: Partial<Item>) => hang(400, { y: 700, vy: 5, ...more })
  const game = withItems(low({ bomb: true }), low({}), low({ gold: true }))
  expect(step(game, 0.01, chance).map(({ kind }) => kind)).toEqual(['miss', 'miss'])
  game.items.push(low({}))
  step(game, 0.01, chance)
  expect(step(game, 1.3, chance)).toEqual([{ kind: 'over', text: 'Three fruits dropped! 0 fruits sliced.' }])
})

it('tosses one fruit at a time at first, up to five later, and three more in every seventh volley', () => {
  const most = (t: number, wave: number) =>
    Math.max(
      ...Array.from({ length: 200 }, () => {
        const game = { ...newGame(), t, wave }
        toss(game, chance)
        return game.items.length
      }),
    )
  expect([most(0, 0), most(0, 6), most(150, 0), most(900, 6)]).toEqual([1, 4, 5, 8])
})
