import { expect, it } from 'vitest'
import type { Env, KeyInfo } from '../../contract'
import { makeLadder } from './ladder'
import { makePack } from './pack'
import { makePicker } from './picker'
import { makeProg, readList } from './records'

function setUp(stored?: unknown) {
  const calls: string[] = []
  const saved: Record<string, unknown> = { prog: stored }
  const env = {
    keys: {},
    pointer: { x: 0, y: 0, down: false },
    perks: { unlockAll: false },
    load: (key: string) => saved[key],
    save: (key: string, value: unknown) => {
      saved[key] = structuredClone(value)
    },
    setStatus() {},
    fx: { clear() {} },
    win: (text: string) => void calls.push(text),
  } as unknown as Env
  return { env, calls, saved }
}
const press = { repeat: false, preventDefault() {} } as KeyInfo

it('reads star lists with holes, and only ever improves them', () => {
  expect(readList([3, null, 'x', 2.7, -2, 9], 7)).toEqual([3, 0, 0, 2, 0, 3, 0])
  const { env, saved } = setUp({ done: 2, stars: [null, 2] })
  const prog = makeProg(env, 5)
  prog.win(0, 1)
  prog.win(1, 1)
  expect(saved.prog).toEqual({ done: 2, stars: [1, 2, 0, 0, 0] })
  env.perks = { ...env.perks, unlockAll: true }
  expect(prog.open(4)).toBe(true)
  prog.win(3, 3)
  env.perks = { ...env.perks, unlockAll: false }
  expect([2, 3, 4].map(prog.open)).toEqual([true, true, true])

  const packed = setUp({ done: 1, best: [7] })
  const moves = makeProg(packed.env, 3, 'best')
  for (const count of [9, 6, 8]) moves.win(0, count)
  expect(moves.of(0)).toBe(6)
  expect(packed.saved.prog).toEqual({ done: 1, best: [6, null, null] })
})

it('keeps the levels that another device has brought while the game was open', () => {
  const { env, saved } = setUp()
  const prog = makeProg(env, 5)
  saved.prog = { done: 3, stars: [1, 2, 3] }
  prog.win(0, 2)
  expect(saved.prog).toEqual({ done: 3, stars: [2, 2, 3, 0, 0] })
  expect(prog.of(2)).toBe(3)
})

it('keeps a record where nothing can be stored any more', () => {
  const { env, saved } = setUp({ done: 1, stars: [2] })
  const prog = makeProg({ ...env, save() {} }, 5)
  prog.win(1, 3)
  prog.win(2, 1)
  expect([0, 1, 2].map(prog.of)).toEqual([2, 3, 1])
  saved.prog = { done: 4, stars: [3, 3, 3, 3] }
  prog.win(0, 1)
  expect([0, 1, 2, 3].map(prog.of)).toEqual([3, 3, 3, 3])
})

it('leads from level to level and ends the round once, some time after the last one', () => {
  const { env, calls } = setUp()
  const started: number[] = []
  const start = (i: number) => {
    started.push(i)
    levels.begin(i)
  }
  const levels = makePack(env, { count: 2, start, closing: 'All done', plain: '', hot: '', edge: '' })
  const enter = () => {
    levels.key('Enter', true, press)
    levels.key('Enter', false, press)
  }
  enter()
  levels.finish(false)
  enter()
  levels.finish(true, 3)
  enter()
  levels.finish(true, 3)
  levels.step(1)
  enter()
  expect(started).toEqual([0, 0, 1, 1])
  expect(calls).toEqual([])
  levels.step(0.5)
  levels.step(5)
  expect(calls).toEqual(['All done'])
})

it('shows the result of what is decided before anything else begins', () => {
  const { env, calls } = setUp()
  const started: number[] = []
  const start = (i: number) => {
    started.push(i)
    levels.begin(i)
  }
  const levels = makePack<'shine'>(env, { count: 2, start, closing: 'All done', plain: '', hot: '', edge: '' })
  env.finish = () => {
    if (levels.screens.now === 'shine') levels.finish(true, 3)
    while (levels.decided()) levels.step(0.05)
    return calls.length > 0
  }
  levels.again()
  levels.screens.go('shine')
  levels.menu()
  expect(levels.screens.now).toBe('result')
  levels.key('Enter', true, press)
  expect(started).toEqual([0, 1])
  levels.finish(true, 3)
  levels.again()
  expect(started).toEqual([0, 1])
  expect(calls).toEqual(['All done'])
})

it('never lowers a ladder and goes by the earned number when the pass is gone', () => {
  for (const passStops of [undefined, true] as const) {
    let stored: unknown = 'junk'
    const perks = { unlockAll: false }
    const env = { perks, load: () => stored, save: (_: string, value: unknown) => (stored = value) } as unknown as Env
    const ladder = makeLadder(env, 8, { passStops })
    expect(ladder.open()).toBe(1)
    ladder.reach(3)
    ladder.reach(2)
    expect(ladder.open()).toBe(3)
    perks.unlockAll = true
    expect(ladder.open()).toBe(8)
    ladder.reach(6)
    perks.unlockAll = false
    expect(ladder.open()).toBe(passStops ? 3 : 6)
    ladder.reach(99)
    expect(ladder.open()).toBe(8)
  }
})

it('highlights a locked card but picks open ones only, and never with a held key', () => {
  const cards = Array.from({ length: 8 }, (_, i) => ({ x: 100 * (i % 4), y: i < 4 ? 0 : 100, w: 90, h: 90 }))
  const picks: number[] = []
  const picker = makePicker(
    { pointer: { x: 0, y: 0, down: true, fingers: 1 } },
    cards,
    () => 6,
    4,
    i => picks.push(i),
  )
  const press = (code: string, repeat = false) => picker.key(code, true, { repeat })
  expect(picker.selIdx).toBe(5)
  press('ArrowUp')
  press('Space')
  press('Space', true)
  press('ArrowDown')
  press('ArrowRight')
  press('Enter')
  picker.pointer('down', 390, 190)
  expect(picker.selIdx).toBe(7)
  press('Enter')
  press('ArrowRight')
  expect(picker.selIdx).toBe(5)
  picker.pointer('up', 0, 0)
  picker.pointer('down', 0, 0)
  expect(picks).toEqual([1, 5, 0])
})

it.each([
  [false, [2]],
  [true, []],
])('keeps the open card at hand when a locked one is refused; round: %s', (round, expected) => {
  const cards = Array.from({ length: 4 }, (_, i) => ({ x: 100 * i, y: 0, w: 90, h: 90 }))
  const picks: number[] = []
  const refused: number[] = []
  const picker = makePicker(
    { pointer: { x: 0, y: 0, down: true, fingers: 1 } },
    cards,
    () => 3,
    1,
    i => picks.push(i),
    i => refused.push(i),
    round,
  )
  picker.pointer('down', 350, 50)
  picker.key('Space', true, press)
  expect(picks).toEqual(expected)
  expect(refused).toHaveLength(round ? 2 : 1)
})
