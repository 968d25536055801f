import { afterEach, expect, it, vi } from 'vitest'
import { makeSearch } from './search'

afterEach(() => void vi.restoreAllMocks())

/** Each depth likes another move best; every look at a position takes a millisecond. */
function choose(ms: number) {
  let clock = 0
  vi.spyOn(performance, 'now').mockImplementation(() => clock++)
  const search = makeSearch(0)
  return search.pick(['a', 'b', 'c'], {
    depth: 9,
    ms,
    value(move, depth) {
      search.enter()
      return move === 'abc'[depth % 3] ? depth : 0
    },
  })
}

it('plays the choice of the last depth that was finished', () => {
  expect(choose(1)).toMatchObject({ move: 'a', depth: 0 })
  expect(choose(5)).toMatchObject({ move: 'b', depth: 1 })
  expect(choose(8)).toMatchObject({ move: 'c', depth: 2 })
})
