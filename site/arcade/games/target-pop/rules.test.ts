import { expect, it } from 'vitest'
import { dice } from '../../kit/basics/random'
import { accuracy, type Event, type Game, type Kind, newGame, radius, shoot, step, type Target } from './rules'

const FRAME = 1 / 60

const target = (given: Partial<Target>): Target => ({
  kind: 'n',
  x: 400,
  y: 300,
  r0: 40,
  life: 2,
  t: 0.24,
  vx: 0,
  vy: 0,
  hue: 0,
  ...given,
})
const facing = (targets: Partial<Target>[], state: Partial<Game> = {}) =>
  Object.assign(newGame(), { targets: targets.map(target), spawnT: 1000 }, state)

it.each([
  ['the middle', {}, {}, 0, { score: 125, combo: 1 }],
  ['near the edge', {}, {}, 45, { score: 110 }],
  ['beside the edge', {}, { combo: 9 }, 46, { score: 90, combo: 0, hits: 0, shots: 1 }],
  ['a mover, the fourth in a row, in a frenzy', { vx: 60 }, { combo: 3, frenzy: 1 }, 20, { score: 180 }],
  ['a mini, the twentieth', { kind: 'mini' }, { combo: 19 }, 0, { score: 310, time: 45 }],
  ['the eighth', {}, { combo: 7 }, 20, { score: 130, time: 46 }],
  ['a clock, the eighth', { kind: 'clock' }, { combo: 7, time: 58 }, 0, { score: 100, combo: 8, time: 60 }],
  ['a star', { kind: 'star' }, { frenzy: 2 }, 0, { score: 100, frenzy: 5, spawnT: 0 }],
  ['a bomb', { kind: 'bomb' }, { score: 30, time: 4, combo: 9 }, 0, { score: 0, time: 0, combo: 0, hits: 0 }],
  ['beside a bomb', { kind: 'bomb' }, {}, 41, { score: 90, time: 45 }],
] as const)('shoots at %s', (_, given, state, off, after) => {
  const game = facing([given], { score: 100, ...state })
  shoot(game, { x: 400 + off, y: 300 }, dice(1))
  expect(game).toMatchObject(after)
})

it('lets a finger come down beside a target, but only on a bomb does it set one off', () => {
  const game = facing([
    { r0: 18, t: 1.9 },
    { kind: 'bomb', x: 500 },
  ])
  shoot(game, { x: 419, y: 300 }, dice(1), true)
  shoot(game, { x: 541, y: 300 }, dice(1), true)
  expect(game).toMatchObject({ hits: 1, shots: 2, time: 45 })
})

it('hits the nearer of two targets, and the older when both are as near', () => {
  const game = facing([{ x: 370 }, { x: 430 }, { x: 445 }])
  shoot(game, { x: 400, y: 300 }, dice(1))
  shoot(game, { x: 440, y: 300 }, dice(1))
  expect(game.targets.map(({ x }) => x)).toEqual([430])
})

it('splits a target into three that fly apart and may escape without harm', () => {
  const game = facing([{ kind: 'split', x: 60, y: 100 }])
  shoot(game, { x: 60, y: 100 }, dice(2))
  const { targets } = game
  expect(targets.map(({ kind }) => kind)).toEqual(['mini', 'mini', 'mini'])
  for (let i = 0; i < 80; i++) step(game, FRAME, dice(1))
  expect(targets.every(({ x, y }) => x > 15 && y > 56)).toBe(true)
  expect(game.targets.some(({ kind }) => kind === 'mini')).toBe(false)
  expect(game.combo).toBe(1)
})

it('springs up past its size and shrinks to a seventh; a bomb keeps its size', () => {
  const sizes = (kind: Kind) => [0, 0.13, 0.24, 1.12, 1.999].map(t => Math.round(radius(target({ kind, t }))))
  expect(sizes('n')).toEqual([0, 45, 40, 23, 6])
  expect(sizes('bomb')).toEqual([0, 45, 40, 40, 40])
})

it('gives a sure hand a full game: ever more targets, every kind of them, and seconds counted down', () => {
  const seen = new Set<Kind>()
  for (let seed = 1; seed <= 6; seed++) {
    const game = newGame()
    const chance = dice(seed)
    const told: Event[] = []
    for (let frame = 0; frame < 60 * 300 && !game.ended; frame++) {
      told.push(...step(game, FRAME, chance))
      for (const { kind } of game.targets) seen.add(kind)
      if (frame % 30) continue
      // Who takes every clock may go on for minutes.
      const late = game.elapsed > 45
      const aim = game.targets.find(({ kind, t }) => kind !== 'bomb' && !(late && kind === 'clock') && t > 0.2)
      if (aim) told.push(...shoot(game, aim, chance))
    }
    expect(accuracy(game)).toBeGreaterThan(90)
    expect(game.hits).toBeGreaterThan(60)
    expect(game.elapsed).toBeGreaterThan(45)
    expect(told.flatMap(event => (event.kind === 'second' ? event.left : [])).slice(-5)).toEqual([5, 4, 3, 2, 1])
  }
  expect([...seen].sort()).toEqual(['bomb', 'clock', 'mini', 'n', 'split', 'star'])
})
