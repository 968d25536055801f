import { expect, it } from 'vitest'
import { dice } from '../../kit/basics/random'
import { muster } from './formation'
import { type Event, fire, type Game, multiplier, newGame, newWave, PY, step, stepInterval } from './rules'

const FRAME = 1 / 60
const STILL = { dir: 0, fire: false }
/** Nothing happens by chance. */
const calm = { rand: () => 0.999, randInt: (a: number) => a }

function play(game: Game, seconds: number, hands = STILL, chance = calm): Event[] {
  for (let t = 0; t < seconds && !game.over; t += FRAME) step(game, FRAME, hands, chance)
  return game.events.splice(0)
}

const kinds = (events: Event[]) => events.map(event => event.kind)

/** A game on the wave, with one alien far up so that the wave goes on. */
function quiet(wave = 1): Game {
  const game = newGame()
  while (game.wave < wave) newWave(game)
  game.aliens = [{ x: 60, y: 90, row: 4, type: 0, hp: 1, hit: 0 }]
  game.shields = []
  game.boss = undefined
  game.stepT = game.ufoT = 1e9
  game.events.splice(0)
  return game
}

it('musters every wave in its shape, with armour from the fourth on and no commanders beside a mothership', () => {
  const sizes = [1, 2, 3, 4, 5, 10, 15, 20].map(wave => muster(wave).length)
  expect(sizes).toEqual([50, 30, 32, 42, 30, 15, 12, 24])
  expect(muster(3).filter(({ hp }) => hp === 2)).toHaveLength(0)
  expect(muster(4).filter(({ hp }) => hp === 2)).toHaveLength(10)
  expect(muster(5).some(({ type }) => type === 2)).toBe(false)
})

it('marches in time at any frame rate, and turns with a step down', () => {
  const game = newGame()
  expect(stepInterval(game)).toBeCloseTo(0.65)
  const steps = [30, 60, 144].map(rate => {
    const game = quiet(12)
    game.stepT = 0
    for (let i = 0; i < 2 * rate; i++) step(game, 1 / rate, STILL, calm)
    return game.events.splice(0).filter(({ kind }) => kind === 'step').length
  })
  expect(Math.max(...steps) - Math.min(...steps)).toBeLessThan(2)
  game.stepT = 0
  game.aliens[0].x = 761
  const before = game.aliens[20].x
  step(game, FRAME, STILL, calm)
  expect(game).toMatchObject({ dir: -1 })
  expect([game.aliens[20].x, game.aliens[0].y]).toEqual([before, 98])
})

it('counts a run of kills until a shot leaves through the top', () => {
  const game = quiet()
  game.combo = 4
  game.comboT = 9
  const target = { x: 400, y: 300, row: 2, type: 1 as const, hp: 1, hit: 0 }
  game.aliens.push(target)
  fire(game)
  expect(play(game, 0.5)).toContainEqual({ kind: 'kill', alien: target, points: 40, combo: 5 })
  expect(multiplier(game)).toBe(2)
  fire(game)
  play(game, 0.5)
  expect(game.combo).toBe(5)
  play(game, 0.6)
  expect(game.combo).toBe(0)
})

it('lets a triple volley pass the cap and then waits until fewer than two shots fly', () => {
  const game = quiet()
  game.tripleT = 9
  fire(game)
  expect(game.shots).toHaveLength(3)
  play(game, 0.4)
  fire(game)
  expect(game.shots).toHaveLength(3)
})

it('spends a bubble on one bomb a charge, but wholly on a diver', () => {
  const game = quiet(3)
  game.bubble = 3
  game.bombs.push({ x: 400, y: PY - 14, v: 200, vx: 0 })
  expect(kinds(play(game, 0.1))).toContain('absorbed')
  expect(game.bubble).toBe(2)
  game.divers.push({ x: 400, y: PY - 18, row: 0, type: 2, hp: 2, hit: 0, t: 0 })
  expect(kinds(play(game, 0.1))).toEqual(['rammed'])
  expect(game).toMatchObject({ bubble: 0, lives: 3, divers: [] })
  game.player.inv = 1
  game.bombs.push({ x: 400, y: PY - 14, v: 200, vx: 0 })
  play(game, 0.1)
  expect(game).toMatchObject({ lives: 3, bombs: [] })
})

it('ends with the last ship after its dying pause, and at once when the formation lands', () => {
  const game = quiet()
  game.lives = 1
  game.bombs.push({ x: 400, y: PY - 14, v: 200, vx: 0 })
  expect(kinds(play(game, 1.5))).toEqual(['died'])
  expect(play(game, 1)).toEqual([{ kind: 'over', text: 'The invasion broke through — wave 1' }])
  const landing = quiet(2)
  landing.aliens[0].y = 535
  expect(play(landing, 1).at(-1)).toEqual({ kind: 'over', text: 'The aliens landed on wave 2!' })
})

it('lets a plain player bring the first mothership down', () => {
  const game = newGame()
  while (game.wave < 5) newWave(game)
  const chance = dice(5)
  for (let t = 0; t < 300 && game.wave < 6 && !game.over; t += FRAME) {
    game.lives = 3
    const low = game.aliens.reduce((a, b) => (b.y > a.y ? b : a), game.aliens[0] ?? { x: game.boss?.x ?? 400, y: 0 })
    const dir = Math.sign(Math.round((low.x - game.player.x) / 8))
    step(game, FRAME, { dir, fire: true }, chance)
  }
  expect(game.wave).toBe(6)
  expect(kinds(game.events.splice(0))).toContain('boss down')
})
