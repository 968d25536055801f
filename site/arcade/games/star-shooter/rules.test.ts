import { expect, it } from 'vitest'
import { dice } from '../../kit/basics/random'
import { type Event, type Game, type Hands, newGame, nextWave, step, useBomb } from './rules'
import { type Enemy, makeEnemy, muster } from './waves'

const FRAME = 1 / 60
const STILL: Hands = { dx: 0, dy: 0 }
/** Nobody drops or fires by luck. */
const calm = { rand: (a: number, b: number) => a + 0.999 * (b - a) }

function play(game: Game, seconds: number, chance = calm): Event[] {
  for (let t = 0; t < seconds - FRAME / 2 && !game.over; t += FRAME) step(game, FRAME, STILL, chance)
  return game.events.splice(0)
}

const kinds = (events: Event[]) => events.map(({ kind }) => kind)

/** The first wave, with nobody there and nobody to come for a while. */
function quiet(): Game {
  const game = newGame(calm)
  game.me.inv = 0
  game.pending = [{ delay: 1e9, enemy: makeEnemy('shard', 0, 0, 1) }]
  game.events.splice(0)
  return game
}

/** An enemy that a shot meets in the next frames. */
function target(game: Game, type: Enemy['type'], hp = 1): Enemy {
  const enemy = makeEnemy(type, game.me.x, game.me.y - 60, hp, { t: 0.5 })
  game.enemies.push(enemy)
  return enemy
}

it('musters each wave in its numbers and toughness', () => {
  const waves = [1, 2, 3, 4, 6, 7, 8, 9, 11, 12].map(wave => {
    const enemies = muster(wave, calm).map(({ enemy }) => enemy)
    const splitters = enemies.filter(({ type }) => type === 'split')
    return [enemies.length - splitters.length, enemies[0].hp, splitters.length, splitters[0]?.hp ?? 0]
  })
  expect(waves).toEqual([
    [7, 1, 0, 0],
    [8, 2, 0, 0],
    [5, 8, 0, 0],
    [10, 2, 0, 0],
    [12, 2, 1, 5],
    [13, 4, 1, 6],
    [7, 12, 1, 6],
    [15, 3, 1, 6],
    [16, 2, 2, 7],
    [16, 5, 2, 7],
  ])
})

it('pays the fifth kill of a chain double, and starts again after a pause', () => {
  const game = quiet()
  Object.assign(game, { chain: 4, chainT: 1 })
  target(game, 'shard')
  expect(play(game, 0.2)).toContainEqual(expect.objectContaining({ kind: 'kill', points: 120, chain: 5 }))
  play(game, 1.6)
  expect(game.chain).toBe(0)
})

it('fires as fast at every frame rate', () => {
  const volleys = [30, 60, 144].map(rate => {
    const game = quiet()
    let count = 0
    for (let i = 0; i < 6 * rate; i++) {
      step(game, 1 / rate, STILL, calm)
      count += game.shots.length
      game.shots = []
    }
    return count
  })
  expect(volleys.every(count => Math.abs(count - 50) <= 1)).toBe(true)
})

it('takes a shield for a hit; a lost life costs power and the chain but fills the bombs up', () => {
  const game = quiet()
  const { me } = game
  const hit = () => game.ebullets.push({ x: me.x, y: me.y, vx: 0, vy: 0, r: 5, grazed: false })
  Object.assign(me, { shield: true, power: 3 })
  Object.assign(game, { chain: 7, chainT: 9, bombs: 0 })
  hit()
  play(game, FRAME)
  expect(game).toMatchObject({ lives: 3, chain: 7, hitThisWave: false, me: { shield: false, power: 3 } })
  hit()
  play(game, FRAME)
  expect(game).toMatchObject({ lives: 3, ebullets: [] })
  me.inv = 0
  hit()
  play(game, FRAME)
  expect(game).toMatchObject({ lives: 2, chain: 0, bombs: 2, hitThisWave: true, me: { power: 2 } })
})

it('earns a life only with an award, not with grazes, and none above six', () => {
  const game = quiet()
  game.score = 29980
  game.ebullets.push({ x: game.me.x + 20, y: game.me.y, vx: 0, vy: 0, r: 5, grazed: false })
  expect(kinds(play(game, 0.1))).toEqual(['graze'])
  expect(game).toMatchObject({ score: 30005, lives: 3 })
  target(game, 'shard')
  expect(kinds(play(game, 0.2))).toContain('extra life')
  game.lives = 6
  game.score = 59990
  target(game, 'shard')
  play(game, 0.2)
  expect(game.lives).toBe(6)
  game.lives = 5
  target(game, 'shard')
  play(game, 0.2)
  expect(game.lives).toBe(5)
})

it('spares shards that its smart bomb sets free, and a mothership still above the field', () => {
  const game = quiet()
  while (game.wave < 10) nextWave(game, calm)
  game.enemies = [makeEnemy('split', 300, 200, 8)]
  useBomb(game, calm)
  expect(game.enemies.map(({ type, vx }) => [type, vx])).toEqual([
    ['shard', -170],
    ['shard', 170],
  ])
  expect(game.boss?.hp).toBe(480)
  game.boss!.y = 10
  useBomb(game, calm)
  expect(game.boss?.hp).toBe(442)
})

it('lets a diver go that locked on to a ship above it', () => {
  const game = quiet()
  Object.assign(game.me, { x: 300, y: 40, inv: 99 })
  game.enemies.push(makeEnemy('dive', 300, 160, 99, { t: 1.19 }))
  game.me.x = 330
  play(game, 2)
  expect(game.enemies).toEqual([])
})

it('sends the first mothership through its volleys, faster and fuller once enraged', () => {
  const game = newGame(calm)
  while (game.wave < 5) nextWave(game, calm)
  game.pending = []
  const counts = () => {
    const seen: number[] = []
    for (let i = 0; seen.length < 4; i++) {
      expect(i).toBeLessThan(999)
      game.me.inv = 9
      game.me.cool = 9
      game.ebullets = []
      step(game, FRAME, STILL, calm)
      if (kinds(game.events.splice(0)).includes('volley')) seen.push(game.ebullets.length)
    }
    return seen
  }
  expect(counts()).toEqual([5, 2, 0, 14])
  game.boss!.hp = 127
  expect(counts()).toEqual([5, 2, 8, 20])
  game.boss!.hp = 0
  expect(play(game, FRAME)).toContainEqual(expect.objectContaining({ points: 5000, noHit: 2000 }))
  expect(kinds(play(game, 1.6))).toEqual(expect.arrayContaining(['wave']))
  expect(game.wave).toBe(6)
})

it('lets a plain player come past the second mothership', () => {
  const chance = dice(2)
  const game = newGame(chance)
  for (let t = 0; t < 600 && game.wave < 11; t += FRAME) {
    game.lives = 3
    const [low] = [...game.enemies, ...(game.boss ? [game.boss] : [])].sort((a, b) => b.y - a.y)
    const dx = low ? Math.sign(Math.round((low.x - game.me.x) / 9)) : 0
    step(game, FRAME, { dx, dy: 0 }, chance)
  }
  expect(game.wave).toBe(11)
})
