import { describe, expect, it } from 'vitest'
import { dice } from '../../kit/basics/random'
import { type Event, type Game, newGame, R, ROUND_TIME, type Speed, shoot, step } from './rules'

const chance = dice(3)

/** Plays on and gives everything that happened. */
function run(game: Game, seconds: number, fps = 60): Event[] {
  return Array.from({ length: Math.round(seconds * fps) }, () => step(game, 1 / fps, chance)).flat()
}

/** Throws so that, with nothing in the way, the ball drops through the point after `t` seconds. */
function lob({ ready }: Game, x: number, y: number, t = 1): Speed {
  return { vx: (x - ready!.x) / t, vy: (y - ready!.y) / t - 650 * t }
}

function play(x: number, streak = 0, target = 640) {
  const game = newGame(chance)
  game.ready = { x, y: 430 }
  game.streak = streak
  shoot(game, lob(game, target, 240))
  return { game, events: run(game, 4.1) }
}

describe('a shot', () => {
  it.each([
    ['short swish', 300, 0, 15],
    ['long swish', 200, 0, 20],
    ['third in a row', 300, 2, 30],
    ['long swish, fifth in a row', 200, 4, 60],
  ])('%s', (_, x, streak, points) => {
    const { game, events } = play(x, streak)
    expect(events.find(event => event.kind === 'basket')).toMatchObject({ points, swish: true })
    expect(game).toMatchObject({ roundScore: points, made: 1, shots: 1, streak: streak + 1 })
  })

  it('off the board counts without the bonus for a swish', () => {
    const baskets = Array.from({ length: 30 }, (_, i) => play(300, 0, 690 + i))
      .filter(({ events }) => events.some(event => event.kind === 'board'))
      .flatMap(({ events }) => events.filter(event => event.kind === 'basket'))
    expect(baskets.length).toBeGreaterThan(0)
    for (const basket of baskets) expect(basket).toMatchObject({ points: 10, swish: false })
  })

  it('that misses ends the streak', () => {
    const { game, events } = play(300, 4, 480)
    expect(events).toContainEqual({ kind: 'missed', streak: 4 })
    expect(game.streak).toBe(0)
  })

  it('flies alike at any frame rate', () => {
    const ends = [30, 60, 144].map(fps => {
      const game = newGame(dice(1))
      shoot(game, { vx: 120, vy: -700 })
      run(game, 0.5, fps)
      return game.balls[0]
    })
    for (const { x, y } of ends) {
      expect(x).toBeCloseTo(ends[0].x)
      expect(y).toBeCloseTo(ends[0].y)
    }
  })
})

describe('the buzzer', () => {
  /** A ball that is about to drop through the hoop. */
  const falling = { x: 640, y: 240 - R, vx: 0, vy: 100, spin: 0, rot: 0, life: 4, fromX: 300 }

  it('ends the game, or lets a last ball in the air save it, without a bonus', () => {
    for (const saved of [false, true]) {
      const game = newGame(chance)
      game.roundScore = game.goal - 15
      const first = run(game, ROUND_TIME + 0.1)
      expect(first).toEqual([{ kind: 'buzzer', bonus: 0 }])
      expect(shoot(game, { vx: 0, vy: 0 })).toEqual([])
      if (saved) game.balls.push({ ...falling, scored: false, touched: false, above: true })
      const then = run(game, 2.21).map(({ kind }) => kind)
      expect(then).toContain(saved ? 'round' : 'over')
      expect(game.round).toBe(saved ? 2 : 1)
    }
  })
})
