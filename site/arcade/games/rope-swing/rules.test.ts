import { expect, it } from 'vitest'
import { dice } from '../../kit/basics/random'
import { type Game, metres, newGame, step, target } from './rules'

const FRAME = 1 / 60

/** Holds until the upswing, then flies on for a moment before the next hook. */
function makeBot() {
  let flown = 0
  return (game: Game): boolean => {
    const { rope, vx, vy, px } = game
    flown = rope ? 0 : flown + FRAME
    if (rope) return !(px > rope.a.x && vx > 0 && Math.atan2(-vy, vx) > 0.3)
    const next = target(game)
    return flown > 0.2 && !!next && next.x > px + 20
  }
}

it.each([1, 2, 3, 4, 5, 6, 7, 8])('leaves a way through jungle %i, past where hooks are farthest apart', seed => {
  const chance = dice(seed)
  const game = newGame(chance)
  const held = makeBot()
  for (let t = 0; t < 80 && !game.dead; t += FRAME) step(game, FRAME, held(game), chance)
  expect(metres(game)).toBeGreaterThan(1500)
})

it('offers the hook nearest to a point a little ahead, overhead and in reach', () => {
  const game = newGame(dice(1))
  const hook = (x: number, y: number) => ({ x, y, bx: x, ph: 0, kind: 'fixed' as const })
  const offered = (...at: [number, number][]) => {
    game.anchors = at.map(([dx, dy]) => hook(game.px + dx, game.py + dy))
    const found = target(game)
    return found && game.anchors.indexOf(found)
  }
  expect(offered([110, -19], [-41, -100], [300, -300])).toBeUndefined()
  expect(offered([-40, -20])).toBe(0)
  expect(offered([0, -100], [60, -100], [160, -100])).toBe(1)
})

it('hangs on the first rope until the first hold; then letting go drops it', () => {
  const game = newGame(dice(1))
  const run = (frames: number, held: boolean) =>
    Array.from({ length: frames }, () => step(game, FRAME, held, dice(1)).map(({ kind }) => kind)).flat()
  expect(run(1200, false)).toEqual([])
  expect(game.rope?.L).toBeCloseTo(219.5, 1)
  expect(run(30, true)).toEqual([])
  expect(game.rope?.L).toBeCloseTo(144.5, 1)
  expect(run(1, false)).toEqual(['release'])
  expect(run(100, false)).toContain('fell')
})

it('swings as far at any frame rate', () => {
  const swung = [60, 144].map(rate => {
    const game = newGame(dice(1))
    for (let i = 0; i < 2 * rate; i++) step(game, 1 / rate, true, dice(1))
    return game.px
  })
  expect(Math.abs(swung[0] - swung[1])).toBeLessThan(4)
})
