/** The crews of the enemy tanks. */
import { apart, type Point } from '../../kit/basics/geometry'
import { angleBetween, turnTo } from '../../kit/basics/number'
import { centre, lineOfSight, neighbours, solid, T, tileAt } from './arena'
import type { Chance, Game, Hands } from './game'
import { type Enemy, HALF, SHELL_SPEED, SPEED } from './tanks'

/** Within this distance a crew that sees the player circles instead of closing in. */
const CLOSE = 220
/**
 * Off a corridor's middle by more than this, a tank lines up before it turns into the next one. That is all the room it
 * has there: with less slack, one that is pushed aside by another waits for the middle for ever.
 */
const SLACK = T / 2 - HALF

/** New headings of hull and turret, pixels to drive, and whether to fire. */
export type Orders = { a: number; ta: number; way: number; fire: boolean }

export function think(game: Game, enemy: Enemy, dt: number, hands: Hands, chance: Chance): Orders {
  const { player, round } = game
  const { ty, skill } = enemy
  const sees = lineOfSight(game.grid, enemy, player)
  const far = apart(player, enemy)
  const target = sees && far < CLOSE ? sidestep(enemy, player, dt, chance) : nextStop(game, enemy)

  let { a } = enemy
  let way = 0
  const left = apart(target, enemy)
  if (left > 2) {
    const heading = Math.atan2(target.y - enemy.y, target.x - enemy.x)
    a = turnTo(a, heading, 5 * dt)
    if (Math.abs(angleBetween(a, heading)) < 0.6) way = Math.min(left, ty.speed * (0.85 + 0.03 * round) * dt)
  }

  // Where the player will be when the shell arrives; the better the crew, the nearer to the truth.
  const lead = (hands.drive * SPEED * skill * far) / SHELL_SPEED
  const x = player.x + lead * Math.cos(player.a) - enemy.x
  const y = player.y + lead * Math.sin(player.a) - enemy.y
  const ahead = Math.atan2(y, x)
  const direct = Math.atan2(player.y - enemy.y, player.x - enemy.x) + chance.rand(-0.01, 0.01)
  const ta = turnTo(enemy.ta, sees ? ahead : direct, 2.6 * (0.7 + skill) * dt)
  return { a, ta, way, fire: sees && enemy.cd <= 0 && Math.abs(angleBetween(ta, ahead)) < 0.12 }
}

/** A place beside the crew as it faces the player; now and then it changes sides. */
function sidestep(enemy: Enemy, player: Point, dt: number, chance: Chance): Point {
  enemy.wander -= dt
  if (enemy.wander <= 0) {
    enemy.wander = chance.rand(1, 2)
    enemy.strafe = chance.rand(0, 1) < 0.5 ? -1 : 1
  }
  const side = Math.atan2(player.y - enemy.y, player.x - enemy.x) + (enemy.strafe * Math.PI) / 2
  return { x: enemy.x + 30 * Math.cos(side), y: enemy.y + 30 * Math.sin(side) }
}

/** The middle of the next tile on the shortest way to the player. */
function nextStop({ grid, field }: Game, enemy: Enemy): Point {
  const own = tileAt(enemy)
  let next = own
  for (const tile of neighbours(own)) {
    if (!solid(grid, tile) && field[tile.r][tile.c] < field[next.r][next.c]) next = tile
  }
  const here = centre(own)
  const askew = next.r === own.r ? enemy.y - here.y : enemy.x - here.x
  return next === own || Math.abs(askew) > SLACK ? here : centre(next)
}
