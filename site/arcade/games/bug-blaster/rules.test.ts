import { expect, it } from 'vitest'
import { dice } from '../../kit/basics/random'
import { inFrames } from '../../kit/play/pace'
import {
  addShroom,
  COLS,
  type Event,
  fire,
  type Game,
  H,
  key,
  mid,
  newBug,
  newGame,
  nextWave,
  ROWS,
  segPos,
  step,
  ZONE,
} from './rules'

const FRAME = 1 / 60
const STILL = { x: 0, y: 0, fire: false }
/** Nothing happens by chance. */
const calm = { rand: (_: number, b: number) => 0.999 * b, randInt: (a: number) => a }

function play(game: Game, seconds: number, hands = STILL, chance = calm): Event[] {
  for (let t = 0; t < seconds && !game.over; t += FRAME) step(game, FRAME, hands, chance)
  return game.events.splice(0)
}

const kinds = (events: Event[]) => events.map(event => event.kind)

/** The wave's bug on a bare field; it stands still and no spider comes. */
function quiet(wave = 1): Game {
  const game = newGame(calm)
  while (game.wave < wave) nextWave(game, calm)
  game.shrooms.clear()
  game.stepDur = game.spiderT = 1e9
  game.events.splice(0)
  return game
}

/** Shoots one segment from below. */
function shoot(game: Game, chain: number, segment: number): Event[] {
  const { x, y } = segPos(game, game.chains[chain][segment])
  game.bullets = [{ x, y: y + 14, vx: 0 }]
  return play(game, FRAME)
}

it('splits a bug where it is hit, and a mushroom grows there', () => {
  const game = quiet()
  for (const segment of game.chains[0]) segment.y = segment.py = 5
  const hit = game.chains[0][2]
  expect(shoot(game, 0, 2)).toMatchObject([{ kind: 'segment', head: false, points: 10 }])
  expect(game.chains.map(chain => chain.length)).toEqual([2, 9])
  expect(game.shrooms.has(key(hit.x, 5))).toBe(true)
  expect(shoot(game, 1, 0)).toMatchObject([{ head: true, points: 100, streak: 1 }])
  // Third hit of the combo, second head in a row.
  expect(shoot(game, 0, 0)).toMatchObject([{ head: true, points: 200, times: 2, streak: 2 }])
  expect(game.score).toBe(10 + 100 + 200 + 100)
})

it('brings the segments of a wave as one long chain and more and more single heads', () => {
  const sizes = [1, 2, 6, 9].map(wave => quiet(wave).chains.map(chain => chain.length))
  expect(sizes).toEqual([[12], [11, 1], [7, 1, 1, 1, 1, 1], [7, 1, 1, 1, 1, 1]])
})

it('winds down to the garden and never leaves the field or the garden again', () => {
  const chance = dice(4)
  const game = newGame(chance)
  newBug(game, 99, chance)
  const reached = new Set<object>()
  let astray = 0
  for (let i = 0; i < 6000; i++) {
    game.me.inv = 9
    step(game, FRAME, STILL, chance)
    for (const segment of game.chains.flat()) {
      const { x, y } = segment
      if (x < 0 || x >= COLS || y < 0 || y >= ROWS || (reached.has(segment) && y < ZONE)) astray++
      if (y >= ZONE) reached.add(segment)
    }
  }
  expect(astray).toBe(0)
  expect(reached.size).toBe(COLS - 1)
})

it('fires again when the last bullet is gone; rapid fire when it is far enough', () => {
  const game = quiet()
  addShroom(game, 20, 10, calm)
  fire(game)
  fire(game)
  expect(game.bullets).toHaveLength(1)
  game.power = 'R'
  game.powerT = 9
  fire(game)
  expect(game.bullets).toHaveLength(1)
  play(game, 0.1)
  fire(game)
  expect(game.bullets).toHaveLength(2)
  play(game, 0.5)
  expect(game.shrooms.get(key(20, 10))!.hp).toBe(2)
})

it('takes the shield before a life, and a life only after the moment of safety', () => {
  const game = quiet()
  game.me.shield = true
  const [segment] = game.chains[0]
  Object.assign(segment, { x: 20, px: 20, y: 28, py: 28 })
  game.me.x = mid(20)
  game.me.y = mid(28)
  expect(kinds(play(game, 1.1))).toEqual(['shielded'])
  expect(kinds(play(game, 0.2))).toEqual(['died'])
  game.chains = [game.chains[0].slice(0, 5)]
  play(game, 2.1)
  expect(game.chains.map(chain => chain.length)).toEqual([5])
  expect(game).toMatchObject({ lives: 2, me: { x: 400, y: H - 30 } })
})

it('pays a cleared wave once, with a bonus for speed, and goes on after the pause', () => {
  const game = quiet()
  game.chains = []
  game.waveT = 12.34
  expect(play(game, 1)).toEqual([{ kind: 'cleared', points: 250, speed: 885 }])
  expect(kinds(play(game, 0.3))).toEqual(['wave'])
  expect(game.score).toBe(1135)
})

it('is as fast at 30 frames a second as at 144', () => {
  const places = [30, 60, 144].map(rate => {
    const game = quiet()
    for (let i = 0; i < rate; i++) {
      inFrames(1 / rate, dt => step(game, dt, { x: 1, y: 0, fire: false }, calm))
    }
    return game.me.x
  })
  expect(Math.max(...places) - Math.min(...places)).toBeLessThan(2)
})
