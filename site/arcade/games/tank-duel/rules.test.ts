import { expect, it } from 'vitest'
import { dice } from '../../kit/basics/random'
import { buildArena, distancesTo, hitsWall, lineOfSight } from './arena'
import type { Event, Game, Hands } from './game'
import { aimAt, buildRound, fire, living, newGame, step } from './rules'
import { crew } from './tanks'

const FRAME = 1 / 60
const STILL: Hands = { turn: 0, drive: 0, fire: false }

function play(game: Game, seconds: number, hands = STILL): Event[] {
  for (let t = 0; t < seconds - FRAME / 2 && !game.over; t += FRAME) step(game, FRAME, hands, dice(1))
  return game.events.splice(0)
}

function inRound(round: number): Game {
  const game = newGame(dice(1))
  game.round = round
  buildRound(game, dice(1))
  game.events.splice(0)
  return game
}

/** The player stands where he is put; the crews have no shells. */
function quiet(round = 1, x = 60, y = 60): Game {
  const game = inRound(round)
  for (const enemy of game.enemies) enemy.cd = 1e9
  Object.assign(game.player, { x, y, inv: 0 })
  return game
}

const kinds = (events: Event[]) => events.map(({ kind }) => kind)

it('builds its three arenas, with a way from every spawn to the player', () => {
  const bricks = [1, 2, 3, 4].map(round => {
    const { grid, start, spawns } = buildArena(round)
    expect([start, ...spawns]).toEqual([
      { x: 60, y: 60 },
      { x: 740, y: 60 },
      { x: 60, y: 540 },
      { x: 740, y: 540 },
    ])
    const field = distancesTo(grid, { c: 1, r: 1 })
    expect([field[1][18], field[13][1], field[13][18]].every(Number.isFinite)).toBe(true)
    return grid.flat().filter(wall => wall?.k === 'brick').length
  })
  expect(bricks).toEqual([34, 42, 46, 34])
})

it('sends the right crews, each on open ground and apart from the others', () => {
  const names = [1, 2, 3, 4, 5, 7, 9].map(round =>
    crew(round)
      .map(({ name }) => name[0])
      .join(''),
  )
  expect(names).toEqual(['SS', 'SR', 'SRS', 'SRB', 'SRSB', 'BRSRB', 'BRSRB'])
  for (const round of [7, 8, 9]) {
    const { grid, enemies } = inRound(round)
    expect(enemies.some(enemy => hitsWall(grid, enemy, 14))).toBe(false)
    for (const a of enemies)
      for (const b of enemies) if (a !== b) expect(Math.hypot(a.x - b.x, a.y - b.y)).toBeGreaterThan(30)
  }
})

it('sees over open ground only', () => {
  const { grid } = buildArena(1)
  expect(lineOfSight(grid, { x: 60, y: 60 }, { x: 340, y: 60 })).toBe(true)
  expect(lineOfSight(grid, { x: 60, y: 60 }, { x: 740, y: 60 })).toBe(false)
})

it('breaks a brick with the second shell, for five points', () => {
  const game = quiet(1, 300, 60)
  fire(game)
  expect(kinds(play(game, 0.5))).toEqual(['fired', 'chipped'])
  expect(game.score).toBe(0)
  fire(game)
  expect(kinds(play(game, 0.5))).toEqual(['fired', 'chipped', 'crumbled'])
  expect(game.score).toBe(5)
  expect(game.grid[1][9]).toBeUndefined()
})

it('bounces a shell off steel once, back to who fired it, but not from inside a wall', () => {
  const game = quiet()
  aimAt(game, 0, 60)
  fire(game)
  // Right at the wall it is past its own tank before it can hit it.
  expect(kinds(play(game, 0.5))).toEqual(['fired', 'bounced'])
  expect(game.player.hp).toBe(3)
  game.shells = []
  game.player.x = 250
  aimAt(game, 0, 60)
  fire(game)
  expect(kinds(play(game, 2))).toEqual(['fired', 'bounced', 'hurt'])
  expect(game).toMatchObject({ player: { hp: 2 }, shells: [] })
})

it('holds its rate of fire at every frame rate', () => {
  const shots = [30, 60, 144].map(rate => {
    const game = quiet()
    for (let i = 0; i < 9 * rate; i++) {
      game.shells = []
      game.player.hp = 3
      step(game, 1 / rate, { ...STILL, fire: true }, dice(i))
    }
    return kinds(game.events.splice(0)).filter(kind => kind === 'fired').length
  })
  expect(shots.every(count => Math.abs(count - 20) <= 1)).toBe(true)
})

it('lets shells of both sides destroy each other', () => {
  const game = quiet()
  const shell = { x: 150, y: 60, vx: 330, vy: 0, bounces: 1, owner: 'p', life: 4, safe: 0 } as const
  game.shells = [shell, { ...shell, x: 250, vx: -330, owner: 'e' }]
  expect(kinds(play(game, 0.3))).toEqual(['clashed'])
  expect(game.shells).toEqual([])
})

it('goes on to the next round with the same hit points, and ends after the third hit', () => {
  const game = quiet(2)
  game.player.hp = 1
  for (const enemy of game.enemies) enemy.hp = 0
  expect(play(game, 1.9)).toEqual([{ kind: 'cleared', points: 400 }, { kind: 'round' }])
  expect(game).toMatchObject({ round: 3, player: { hp: 1, x: 60, y: 60 } })
  game.player.inv = 0
  game.shells = [{ x: 60, y: 60, vx: 0, vy: 0, bounces: 1, owner: 'e', life: 4, safe: 0 }]
  const text = 'Tank destroyed! Reached round 3 with 0 kills.'
  expect(play(game, 2)).toEqual([{ kind: 'hurt' }, { kind: 'over', text }])
})

it('brings every crew to a player who waits', () => {
  for (let round = 1; round <= 12; round++) {
    const game = inRound(round)
    const chance = dice(round)
    const arrived = new Set()
    for (let t = 0; t < 60 && arrived.size < game.enemies.length; t += FRAME) {
      game.player.hp = 3
      step(game, FRAME, STILL, chance)
      for (const enemy of game.enemies) {
        if (Math.hypot(enemy.x - game.player.x, enemy.y - game.player.y) > 220) continue
        arrived.add(enemy)
        // Out of the way of those behind.
        enemy.hp = 0
      }
    }
    expect(arrived.size, `round ${round}`).toBe(game.enemies.length)
  }
})

it('can be won by a plain player, and lost', () => {
  const chance = dice(3)
  const game = newGame(chance)
  let hits = 0
  for (let t = 0; t < 400 && game.round < 5; t += FRAME) {
    hits += 3 - game.player.hp
    game.player.hp = 3
    const [near] = living(game).sort((a, b) => Math.hypot(a.x - 60, a.y - 60) - Math.hypot(b.x - 60, b.y - 60))
    if (near && lineOfSight(game.grid, game.player, near)) aimAt(game, near.x, near.y)
    step(game, FRAME, { ...STILL, fire: !!near && lineOfSight(game.grid, game.player, near) }, chance)
  }
  expect(game.round).toBe(5)
  expect(hits).toBeGreaterThan(0)
})
