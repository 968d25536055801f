import { expect, it } from 'vitest'
import { drop, type Floor, type Game, height, newGame, nextBlock, step, W } from './rules'

/** A tower whose next floor is number `n`. */
function tower(n: number, top: Partial<Floor> = {}, state: Partial<Game> = {}): Game {
  const game = newGame()
  for (let i = 1; i < n; i++) game.stack.push({ x: 250, w: 300, hue: 0, gold: false })
  Object.assign(game.stack[n - 1], { x: 250, w: 300 }, top)
  game.current = nextBlock(game)
  return Object.assign(game, state)
}

/** Drops the block so many pixels to the right of the floor below. */
function dropAt(game: Game, off: number) {
  game.current!.x = game.stack.at(-1)!.x + off
  return drop(game)
}

it.each([
  [5, { x: 250, w: 300 }, 15, 1],
  [-5, { x: 250, w: 300 }, 15, 1],
  [6, { x: 256, w: 294 }, 15, 0],
  [-14, { x: 250, w: 286 }, 10, 0],
])('places a block that is off by %i pixels', (off, floor, score, streak) => {
  const game = tower(3)
  const [{ kind, ...placed }] = dropAt(game, off)
  expect(game.stack[3]).toMatchObject(floor)
  expect(game).toMatchObject({ score, streak })
  if (kind === 'cut') expect(placed).toMatchObject({ rest: { w: Math.abs(off) }, dir: Math.sign(off) })
})

it('grows back from the third perfect drop on, up to the width of the base', () => {
  const game = tower(1)
  for (let i = 0; i < 6; i++) dropAt(game, 3)
  expect(game.stack.map(({ w }) => w)).toEqual([300, 300, 300, 312, 320, 320, 320])
  expect(game.stack.at(-1)!.x).toBe(240)
})

it('pays five times for a perfect golden block and gives one net, but nothing extra for a cut one', () => {
  const perfect = tower(15, {}, { streak: 9 })
  expect(dropAt(perfect, 0)).toMatchObject([{ points: 300, net: true }])
  const held = tower(15, {}, { shield: 1 })
  expect(dropAt(held, 0)).toMatchObject([{ points: 75, net: false }])
  const cut = tower(15)
  dropAt(cut, 20)
  expect(cut).toMatchObject({ score: 10, shield: 0 })
  expect(cut.stack[15].gold).toBe(false)
})

it('replays the floor when a net catches a miss, and ends at the next one', () => {
  const game = tower(28, {}, { shield: 1, streak: 4 })
  const before = { ...game.current }
  step(game, 0.1)
  expect(dropAt(game, 300)).toMatchObject([{ kind: 'net' }])
  expect(game).toMatchObject({ current: before, shield: 0, streak: 0 })
  expect(game.current!.wavy).toBe(true)
  expect(dropAt(game, -300)).toMatchObject([{ kind: 'miss' }])
  expect(drop(game)).toEqual([])
  const told = Array.from({ length: 90 }, () => step(game, 1 / 60))
  expect(told.findIndex(events => events.length)).toBeGreaterThan(80)
  expect(height(game)).toBe(27)
})

it('pays for every tenth floor, cut or not', () => {
  for (const off of [0, 20]) {
    expect(dropAt(tower(20), off)).toContainEqual({ kind: 'milestone', height: 20, points: 200 })
  }
})

it('slides from side to side, three tenths of the block out of view at most', () => {
  for (const n of [1, 28, 40]) {
    const game = tower(n)
    const places = Array.from({ length: 60 * 7 }, () => {
      step(game, 1 / 60)
      return game.current!.x
    })
    expect([Math.min(...places), Math.max(...places)]).toEqual([-90, W - 210])
  }
})
