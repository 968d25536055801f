import { expect, it } from 'vitest'
import { dice } from '../../kit/basics/random'
import { type Event, expected, type Game, MODES, newGame, press, step } from './rules'

const [CLASSIC, RELAXED, REVERSE, TURBO, DOUBLE] = MODES

/** Lets time pass until the player is asked or the game is over. */
function watch(game: Game, random = dice(5), dt = 1 / 60): Event[] {
  const events: Event[] = []
  do events.push(...step(game, dt, random))
  while (game.phase !== 'input' && game.phase !== 'over')
  return events
}
const answer = (game: Game) => Array.from(game.sequence, () => press(game, expected(game))).flat()

/** Plays without a mistake, each pad after `pause` seconds. Gives the length and the points of every round. */
function master(game: Game, pause: number) {
  const rounds: number[][] = []
  const random = dice(5)
  while (watch(game, random).every(({ kind }) => kind !== 'won')) {
    step(game, pause * game.sequence.length, random)
    for (const event of answer(game)) {
      if (event.kind === 'round') rounds.push([event.length, event.points, event.quickPoints, event.lengthPoints])
    }
  }
  return rounds
}

it('grows to thirty, or by twos to thirty-one, and pays for length and speed', () => {
  const slow = master(newGame(CLASSIC), 1)
  expect(slow.map(([length]) => length)).toEqual(Array.from({ length: 30 }, (_, i) => i + 1))
  expect(slow[29]).toEqual([30, 300, 0, 600])
  const quick = master(newGame(DOUBLE), 0.1)
  expect(quick.filter(([, , , bonus]) => bonus).map(([length]) => length)).toEqual([5, 15, 25])
  expect(quick.slice(0, 3)).toEqual([
    [1, 20, 0, 0],
    [3, 60, 9, 0],
    [5, 100, 30, 100],
  ])
  expect(quick.at(-1)).toEqual([31, 620, 465, 0])
})

it('plays the sequence in the same rhythm at any frame rate', () => {
  const lengths = [1 / 30, 1 / 60, 1 / 144].map(dt => {
    const game = newGame(CLASSIC)
    game.sequence = Array.from({ length: 19 }, (_, i) => i % 4)
    let frames = 0
    do step(game, dt, dice(1))
    while (++frames && game.phase !== 'input')
    return frames * dt
  })
  expect(Math.max(...lengths) - Math.min(...lengths)).toBeLessThan(0.1)
})

it('replays the same round while hearts are left', () => {
  const game = newGame(RELAXED)
  for (const hearts of [2, 1, 0]) {
    watch(game)
    expect(press(game, (expected(game) + 1) % 4)).toMatchObject([{ kind: 'wrong' }])
    expect(press(game, expected(game))).toEqual([])
    expect([game.lives, game.sequence.length]).toEqual([hearts, 1])
  }
  expect(watch(game).at(-1)).toEqual({ kind: 'lost' })
})

it('wants the answer backwards in Reverse, and in time in Turbo', () => {
  const game = newGame(REVERSE)
  watch(game)
  game.sequence = [0, 1, 2]
  expect([2, 1].map(pad => press(game, pad)[0].kind)).toEqual(['right', 'right'])
  expect(press(game, 2)[0].kind).toBe('wrong')

  const turbo = newGame(TURBO)
  watch(turbo)
  turbo.sequence = [0, 1]
  step(turbo, 2.4, dice(1))
  press(turbo, 0)
  expect(step(turbo, 2.4, dice(1))).toEqual([])
  expect(step(turbo, 0.2, dice(1))).toEqual([{ kind: 'late' }])
  expect(turbo).toMatchObject({ phase: 'dead', rightPad: -1 })
})
