import { expect, it } from 'vitest'
import { dice } from '../../kit/basics/random'
import { type Dir, DOWN, LEFT, RIGHT, UP } from '../../kit/play/steer'
import { ways } from '../../kit/play/ways.testing'
import { type Event, type Game, hop, newGame, ROW_MEDIAN, SLOTS, startLevel, step } from './rules'

const FRAME = 1 / 60
const chance = dice(1)

/** On open ground wherever no test puts anything: lanes without traffic, logs from bank to bank. */
function calm(changes: Partial<Game> = {}): Game {
  const game = newGame(chance)
  for (const lane of game.lanes) {
    lane.speed = 0
    lane.things = lane.kind === 'car' ? [] : [{ x: -100, w: 1000, phase: 4 }]
  }
  return Object.assign(game, changes)
}

function put(game: Game, x: number, row: number) {
  game.critter = { x, row, hop: 0, face: UP, from: { x, row } }
  game.top = row
}

function play(game: Game, seconds: number, rate = 60): Event[] {
  for (let i = 0; i < Math.round(seconds * rate) && !game.over; i++) step(game, 1 / rate, chance)
  return game.events.splice(0)
}

const causes = (events: Event[]) => events.flatMap(event => (event.kind === 'died' ? [event.why] : []))

it.each([1, 9, 99])('leaves a way into every burrow of level %i', level => {
  const start = newGame(dice(level))
  start.level = level
  startLevel(start, dice(level))
  start.timer = 18
  const layers = ways<Game, Dir | undefined>(
    start,
    {
      copy: game => ({
        ...game,
        critter: { ...game.critter },
        snake: game.snake && { ...game.snake },
        lanes: game.lanes.map(lane => ({ ...lane, things: lane.things.map(thing => ({ ...thing })) })),
        homes: [],
        events: [],
      }),
      play(game, dir) {
        if (dir) hop(game, dir, chance)
        // Ten hops in two seconds: a quick hand, not a machine.
        for (let i = 0; i < 12; i++) step(game, FRAME, chance)
        for (const event of game.events) if (event.kind === 'home') reached.add(event.slot)
        return game.dying <= 0 && !game.homes.length
      },
      like: ({ critter }) => `${critter.row} ${Math.round(critter.x / 40)}`,
    },
    [undefined, UP, DOWN, LEFT, RIGHT],
  )
  const reached = new Set<number>()
  for (let t = 0; t < 17.5 && reached.size < SLOTS.length; t += 12 * FRAME) layers.next()
  expect([...reached].sort()).toEqual([0, 1, 2, 3, 4])
})

it('keeps an early press until the hop ends, and the later one of two', () => {
  const game = calm()
  hop(game, UP, chance)
  hop(game, UP, chance)
  hop(game, LEFT, chance)
  expect(game.critter).toMatchObject({ x: 400, row: 12 })
  play(game, 0.14)
  expect(game.critter).toMatchObject({ x: 360, row: 12 })
  play(game, 0.08)
  hop(game, UP, chance)
  expect(game.critter).toMatchObject({ x: 360, row: 11 })
})

it.each([0.02, 0.1])('drowns who hops into open water, also when the next press comes after %f s', after => {
  const game = calm()
  for (const lane of game.lanes) lane.things = []
  put(game, 400, ROW_MEDIAN)
  hop(game, UP, chance)
  play(game, after)
  hop(game, UP, chance)
  expect(causes(play(game, 0.2))).toEqual(['Splash! Into the river'])
  expect(game.critter.row).toBe(6)
})

it.each([
  ['log', 2, []],
  ['raft', 3, ['Splash! Into the river']],
])('rides a %s for as long as it floats', (_, row, deaths) => {
  const game = calm()
  put(game, 400, row)
  expect(causes(play(game, 7))).toEqual(deaths)
})

it('tells what each mistake was', () => {
  const after = (x: number, row: number, dir: Dir | undefined, change: (game: Game) => void = () => {}) => {
    const game = calm()
    put(game, x, row)
    change(game)
    if (dir) hop(game, dir, chance)
    return causes(play(game, 0.2)).join()
  }
  const lane = (game: Game, row: number) => game.lanes.find(lane => lane.row === row)!
  expect(after(160, 2, UP)).toBe('Bonk! Missed the burrow')
  expect(after(80, 2, UP, game => game.homes.push(0))).toBe('That burrow is taken')
  expect(after(400, 13, UP, game => lane(game, 12).things.push({ x: 412, w: 60, phase: 0 }))).toMatch('Splat!')
  expect(after(400, 13, UP, game => lane(game, 12).things.push({ x: 413, w: 60, phase: 0 }))).toBe('')
  expect(after(10, 4, undefined, game => (lane(game, 4).speed = 95))).toBe('')
  expect(after(10, 3, undefined, game => (lane(game, 3).speed = 75))).toBe('Swept away')
  expect(after(400, 3, undefined, game => (lane(game, 3).things[0].phase = 1.7))).toMatch('Splash!')
  expect(after(400, 8, UP, game => (game.snake = { x: 420, dir: 1, speed: 0 }))).toMatch('Hiss!')
  expect(after(400, 13, undefined, game => (game.timer = 0.1))).toBe('Time ran out')
})

it('pays for time, fly and streak, and a bonus for the fifth burrow', () => {
  const game = calm({ streak: 1, homes: [0, 1, 3, 4], fly: { slot: 2, t: 5 }, timer: 3.9 })
  put(game, 400, 2)
  hop(game, UP, chance)
  expect(game.events.splice(0)).toEqual([
    { kind: 'hop', points: 10 },
    { kind: 'home', slot: 2, points: 420, fly: true, times: 1.5 },
    { kind: 'level', bonus: 1000 },
  ])
  expect(game).toMatchObject({ level: 2, homes: [], streak: 2, timer: 28 })
})

it('ends after the fourth death, while the world moves on', () => {
  const game = calm({ lives: 1, timer: 0.01, streak: 2 })
  const phase = game.lanes[0].things[0].phase
  expect(play(game, 1.1).map(({ kind }) => kind)).toEqual(['tick', 'died'])
  expect(game.lanes[0].things[0].phase - phase).toBeCloseTo(1.1)
  expect(play(game, 0.2)).toEqual([{ kind: 'over', text: 'Out of hops on level 1' }])
})
