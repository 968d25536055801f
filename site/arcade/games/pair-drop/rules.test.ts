/*
 * Plays the rules of a falling-pair game, and its computer player, on small wells drawn as text.
 * The helpers set up a duel with one well ready to settle, so a test can skip the falling pair and
 * run the heap until the next pair is due. Events gathered on the way give the points, the wells
 * the rest. Seeded dice make the outcomes repeatable.
 */
import { expect, it } from 'vitest'
import { dice } from '../../kit/basics/random'
import { makeComputer, plan } from './computer'
import * as rules from './rules'

const { COLS, ROWS } = rules

/** The lowest rows of a well; digits are blobs. */
function lay(...rows: string[]): number[] {
  const cells = rows.flatMap(row => Array.from(row, blob => (blob === '.' ? 0 : Number(blob))))
  // Padding goes in front, since a grid runs from the top: one row of six leaves 66 zeros before
  // it. More than twelve rows would ask for a negative length and throw.
  return [...Array(COLS * ROWS - cells.length).fill(0), ...cells]
}
const column = (grid: number[], x: number) => grid.filter((_, cell) => cell % COLS === x)

function duel(...rows: string[]) {
  const events: rules.Event[] = []
  const round = rules.newRound(2, dice(1), event => events.push(event))
  const [own, foe] = round.wells
  own.grid = lay(...rows)
  own.phase = 'settle'
  foe.phase = 'fall'
  const settle = () => {
    // The timer starts at 0, so the first step already acts. Stopping at 'spawn' leaves the heap
    // as it came to rest, before a new pair comes in or `served` is reset.
    while (own.phase === 'settle' || own.phase === 'pop') rules.step(round, own, 0.01)
  }
  return { round, own, foe, events, settle }
}

// Points are 10 × blobs × (power of the link + 2 for each further group). Two groups of four in
// one pop give 10 × 8 × (1 + 2) = 240; a second link of four has power 3 and gives 120.
it.each([
  ['three never pop', ['111...'], [], 0],
  ['an L of four', ['1.....', '111...'], [40], 4],
  ['two groups at once', ['1111..', '2222..'], [240], 8],
  ['the second link of a chain', ['2.....', '2.....', '1111..', '2233..'], [40, 120], 8],
  ['nothing floats: the blobs above fall first', ['....1.', '......', '111...'], [], 0],
])('scores %s', (_, rows, expected, popped) => {
  const { own, events, settle } = duel(...rows)
  settle()
  expect(events.flatMap(event => (event.kind === 'chain' ? [event.points] : []))).toEqual(expected)
  expect(own).toMatchObject({ popped, chain: 0, maxChain: expected.length, phase: 'spawn' })
})

it('takes along the garbage that it touches, and no other', () => {
  const { own, settle } = duel('9.....', '9999..', '1111.9')
  settle()
  expect(own.grid).toEqual(lay('9....9'))
})

it('cancels its own garbage first and sends the rest, keeping fractions', () => {
  // 50 points at 40 a blob are 1.25: one goes out, a quarter stays in `carry`.
  const { own, foe, settle } = duel('11111.')
  settle()
  expect([foe.pending, own.carry]).toEqual([1, 0.25])
  own.grid = lay('222...', '2222..', '333333')
  Object.assign(own, { phase: 'settle', pending: 3 })
  settle()
  // 13 blobs in two groups are worth 390 points: 9.75 blobs and the quarter kept.
  expect([own.pending, foe.pending, own.carry]).toEqual([0, 1 + 10 - 3, 0])
})

it('drops thirty blobs at once and the rest with the next pair', () => {
  const { own, settle } = duel()
  own.pending = 31
  // Five full rows drop, then `served` bars a second load until a pair has spawned.
  settle()
  expect(own.grid.filter(Boolean)).toHaveLength(30)
  expect(own).toMatchObject({ pending: 1, phase: 'spawn' })
})

it('turns next to a wall, on the floor and in a shaft', () => {
  const { own } = duel()
  const at = (x: number, y: number, r: number) => Object.assign(own, { piece: { pivot: 1, other: 2, x, y, r } })
  // The order counts: `rotate` runs first, and the fields are read from the piece it leaves.
  const turned = () => [rules.rotate(own, 1), own.piece!.x, own.piece!.y, own.piece!.r]
  at(5, 11, 0)
  expect(turned()).toEqual([true, 4, 11, 1])
  expect(turned()).toEqual([true, 4, 10, 2])
  own.grid = lay(...Array(11).fill('11111.'))
  at(5, 8, 0)
  expect(turned()).toEqual([true, 5, 8, 2])
  at(5, 11, 0)
  expect(turned()).toEqual([true, 5, 10, 2])
})

it('splits a pair over a step, and dies when the entry is filled', () => {
  const { round, own, settle } = duel('3.....', '3.....')
  own.phase = 'fall'
  own.piece = { pivot: 1, other: 2, x: 0, y: 3, r: 1 }
  rules.hardDrop(round, own)
  settle()
  // The pivot lands on row 9 after six rows, worth 2 points each; the other blob falls on alone to
  // the floor.
  expect([own.score, column(own.grid, 0).at(-3), column(own.grid, 1).at(-1)]).toEqual([12, 1, 2])
  own.grid = lay(...Array(11).fill('..9...'))
  rules.step(round, own, 0.01)
  expect(own.dead).toBe(true)
})

it('plays alike at any frame rate', () => {
  const play = (fps: number) => {
    const round = rules.newRound(1, dice(4), () => {})
    for (let i = 0; i < 20 * fps; i++) rules.advance(round, 1 / fps)
    return round.wells[0].grid
  }
  expect(play(30)).toEqual(play(144))
  // Guards against two empty grids passing as equal.
  expect(play(60).some(Boolean)).toBe(true)
})

it('gives the computer a plan that pops, and never one behind a wall', () => {
  const still = () => 0
  expect(plan({ grid: lay('.....1', '3322.1') }, { pivot: 1, other: 1 }, 6, still).x).toBe(4)
  const walled = lay(...Array(11).fill('...9..'))
  for (let seed = 0; seed < 20; seed++) {
    expect(plan({ grid: walled }, { pivot: 1, other: 2 }, 1, dice(seed).rand).x).toBeLessThan(3)
  }
})

it('lets the computer give up a turn that a shaft forbids', () => {
  const { round, foe } = duel()
  // The pair belongs flat on the two at the right, but at this pace it's in the shaft before the computer has thought.
  foe.grid = lay('.9.911', ...Array(9).fill('99.999'))
  foe.piece = { pivot: 1, other: 1, ...rules.ENTRY, r: 0 }
  // Gives level 31, at which a row takes the least time, 0.07 seconds.
  round.elapsed = 900
  const think = makeComputer(foe, 6, dice(1).rand)
  for (let i = 0; i < 120 * 5 && foe.phase === 'fall'; i++) {
    think(1 / 120)
    rules.step(round, foe, 1 / 120)
  }
  expect(foe.phase).toBe('settle')
})

it('plays better at higher levels', () => {
  const popped = (lv: number) => {
    let sum = 0
    for (let seed = 0; seed < 6; seed++) {
      const { rand, randInt, shuffle } = dice(seed)
      const round = rules.newRound(1, { randInt, shuffle }, () => {})
      const [well] = round.wells
      const think = makeComputer(well, lv, rand)
      // `step` leaves `elapsed` at 0, but a lone well's level goes by blobs popped, so play still
      // speeds up, from the 32nd blob on.
      for (let i = 0; i < 120 * 90 && !well.dead; i++) {
        think(1 / 120)
        rules.step(round, well, 1 / 120)
      }
      sum += well.popped
    }
    return sum
  }
  const [weak, strong] = [popped(1), popped(6)]
  expect(weak).toBeGreaterThan(60)
  expect(strong).toBeGreaterThan(1.5 * weak)
})
