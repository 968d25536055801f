/** Thornback, who keeps the last gate. The less health he has left, the faster he is. */

import { clamp } from '../../../kit/basics/number'
import { BOSS_HP, drop } from './enemy'
import type { Enemy } from './entities'
import { award, type Game, tell } from './game'
import { setTile } from './world'

/** He wakes when the hero is nearer than this. */
const WAKE_DISTANCE = 384
const ATTACK_PAUSE = 2.2
/** Rows that the arena's wall fills. */
const WALL_TOP = 3
const WALL_BOTTOM = 11

export function bossUpd(game: Game, boss: Enemy, dt: number) {
  const { hero } = game
  if (!boss.awake) {
    if (hero.x > boss.x - WAKE_DISTANCE) wake(game, boss)
    return
  }
  boss.inv = Math.max(0, boss.inv - dt)
  const wasInAir = !boss.onGround
  boss.onGround = drop(game, boss, dt).ground
  if (wasInAir && boss.onGround && boss.state === 'jump') landHard(game, boss)

  const rage = 1 + 0.15 * (BOSS_HP - boss.hp)
  const middle = boss.x + boss.w / 2
  boss.face = hero.x + hero.w / 2 < middle ? -1 : 1
  boss.cool -= dt * rage
  if (boss.state !== 'walk' || !boss.onGround) return
  boss.vx = boss.inv > 0.4 ? 0 : 70 * rage * boss.face
  if (boss.cool > 0 || boss.inv > 0) return
  boss.cool = ATTACK_PAUSE
  if (game.random() < 0.5) {
    Object.assign(boss, { state: 'jump', vy: -760, vx: 160 * boss.face, onGround: false })
    tell(game, 'bossJumps')
  } else throwEmbers(game, boss)
}

function wake(game: Game, boss: Enemy) {
  const { world } = game
  boss.awake = true
  tell(game, 'bossWakes')
  if (world.arenaCol < 0) return
  for (let r = WALL_TOP; r <= WALL_BOTTOM; r++) {
    if (world.t[r][world.arenaCol] === '.') setTile(world, world.arenaCol, r, 'X')
  }
}

/** The ground shakes; a hero on the same floor is thrown up, unhurt. */
function landHard(game: Game, boss: Enemy) {
  const { hero } = game
  const feet = boss.y + boss.h
  boss.state = 'walk'
  tell(game, 'bossLands', boss.x + boss.w / 2, feet)
  if (hero.onGround && hero.inv <= 0 && Math.abs(hero.y + hero.h - feet) <= 4) {
    hero.vy = -300
    hero.onGround = false
  }
}

function throwEmbers(game: Game, boss: Enemy) {
  const away = game.hero.x - boss.x
  const count = boss.hp <= 3 ? 3 : 2
  for (let k = 0; k < count; k++) {
    game.entities.push({
      kind: 'ember',
      x: boss.x + boss.w / 2 - 7,
      y: boss.y + 8,
      w: 14,
      h: 14,
      vx: clamp((away * (0.8 + 0.25 * k)) / 1.1, -320, 320),
      vy: -480 - 60 * k,
      alive: true,
      t: 0,
    })
  }
  tell(game, 'bossThrows')
}

/** 2 for a stomp, 1 for a seed; gives whether the hit counted. */
export function hitBoss(game: Game, boss: Enemy, hits: 1 | 2): boolean {
  if (boss.inv > 0 || boss.dying) return false
  const x = boss.x + boss.w / 2
  const y = boss.y + boss.h / 2
  boss.hp -= hits
  boss.inv = hits === 2 ? 1 : 0.3
  tell(game, hits === 2 ? 'bossStomped' : 'bossBurnt', x, y)
  if (boss.hp > 0) return true
  Object.assign(boss, { dying: true, flip: true, vx: 0, vy: -500 })
  game.world.gateOpen = true
  tell(game, 'bossDies', x, y)
  award(game, 5000, x, boss.y)
  for (const entity of game.entities) if (entity.kind === 'ember') entity.alive = false
  return true
}
