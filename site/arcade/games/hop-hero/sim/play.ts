/** One step of play, in the order that everything relies on: platforms, hero, tiles, creatures, contacts. */

import { clamp } from '../../../kit/basics/number'
import { LEVELS } from '../levels'
import { bumpWalkers, kick, stomp, updEnemy } from './enemies'
import type { Enemy, Entity } from './entities'
import { award, die, enter, type Game, hurt, tell } from './game'
import { type Box, overlap, TS, VH, VW } from './grid'
import { PHYS, playerPhysics, setPower } from './hero'
import { pickUp, updItem } from './items'
import { updPlats } from './platforms'
import { updEmber, updSeed } from './shots'
import { BUMP_TIME, bump, touchTiles } from './tiles'

/** Seconds left at which the player is warned. */
export const HURRY = 60
/** With the on-screen pad, a direction held this long sprints. */
const SPRINT_AFTER = 0.45
/** Seconds that a spring looks squashed. */
const SPRING_TIME = 0.3
/** For each fifth of the goal pole. */
const POLE_BONUS = [100, 400, 800, 2000, 5000]

export function updPlay(game: Game, dt: number) {
  // When time runs out `runClock` has already let the hero die, so nothing else moves in this
  // step.
  if (!runClock(game, dt)) return
  updPlats(game, dt)
  moveHero(game, dt)
  touchTiles(game)
  if (game.hero.y > VH + 40) {
    setPower(game.world, game.hero, 0)
    die(game)
  }
  // Spikes, lava or the fall may have ended play just now.
  if (game.state !== 'play') return
  // What is thrown or released during this pass moves in it too.
  for (const entity of game.entities) if (entity.alive) updEntity(game, entity, dt)
  bumpWalkers(game)
  // One contact can end play, so the state is asked again before each of the next ones.
  for (const entity of game.entities) if (entity.alive && game.state === 'play') meet(game, entity)
  // The dead are only marked during the passes above and dropped here, so no loop loses its place.
  game.entities = game.entities.filter(entity => entity.alive)
  lightLanterns(game)
  reachGoal(game)
  fadeMarks(game, dt)
}

/** Gives whether there is time left. */
function runClock(game: Game, dt: number): boolean {
  game.timeLeft -= dt
  if (game.timeLeft < HURRY && !game.warned) {
    game.warned = true
    game.tell({ kind: 'hurry', x: VW / 2, y: 120 })
  }
  if (game.timeLeft > 0) return true
  game.timeLeft = 0
  game.hero.inv = 0
  setPower(game.world, game.hero, 0)
  die(game)
  return false
}

function moveHero(game: Game, dt: number) {
  const { hero, pad, world } = game
  const { dir } = pad
  // The time grows only on the ground. In the air it keeps its value, and a new direction or none
  // sets it back to zero.
  if (!dir || dir !== game.lastDir) game.holdT = 0
  else if (hero.onGround) game.holdT += dt
  game.lastDir = dir
  // Being faster than a walk also counts, so a sprint lasts through a change of direction until
  // the speed drops to 150.
  const sprint = game.touch && (game.holdT > SPRINT_AFTER || Math.abs(hero.vx) > PHYS.walk)
  const input = { dir, run: pad.run || sprint, jumpHeld: pad.jump, jumpPressed: game.jumpQueued }
  // A press is handed on once; `playerPhysics` remembers it from there in `jumpBuf`.
  game.jumpQueued = false

  const step = playerPhysics(world, hero, input, dt, game.plats)
  if (step.jumped) tell(game, 'jump')
  if (step.spring) {
    game.springs.set(`${step.spring.tx},${step.spring.ty}`, SPRING_TIME)
    tell(game, 'spring', hero.x + hero.w / 2, hero.y + hero.h)
  }
  // A spring leaves `onGround` false, so bouncing off one doesn't end a row of stomps.
  if (hero.onGround) hero.combo = 0
  if (step.ceil) bump(game, step.ceil)
  // Tried again at every step until there is room; `setPower` clears the wait when it succeeds.
  if (hero.pendingGrow && !hero.power) setPower(world, hero, hero.pendingGrow)
  hero.inv = Math.max(0, hero.inv - dt)
  hero.throwCD = Math.max(0, hero.throwCD - dt)
  hero.growFx = Math.max(0, hero.growFx - dt)
  hero.anim += dt
}

function updEntity(game: Game, entity: Entity, dt: number) {
  if (entity.kind === 'enemy') updEnemy(game, entity, dt)
  else if (entity.kind === 'item') updItem(game, entity, dt)
  else if (entity.kind === 'seed') updSeed(game, entity, dt)
  else updEmber(game, entity, dt)
}

/** The hero touches a creature or a thing. */
function meet(game: Game, entity: Entity) {
  // Seeds look for their own targets in `updSeed`.
  if (entity.kind === 'seed' || !overlap(game.hero, entity)) return
  if (entity.kind === 'item') pickUp(game, entity)
  else if (entity.kind === 'ember') hurt(game)
  else if (entity.active && !entity.flip && entity.squash <= 0) meetEnemy(game, entity)
}

function meetEnemy(game: Game, enemy: Enemy) {
  const { hero } = game
  if (enemy.type === 'p') {
    if (enemy.k > 0.3) hurt(game)
    return
  }
  // The creature has moved since the hero did, so his feet before the step count too, with 12
  // pixels to spare: for a top at 400, feet that were at 412 still stomp. Where this fails, feet
  // now at most 14 below the top will do, except on a resting shell, which is kicked instead.
  const fromAbove = hero.vy > 0 && hero.prevBottom <= enemy.y + 12
  if (enemy.state === 'shell' && !enemy.vx) {
    if (fromAbove) stomp(game, enemy)
    else kick(game, enemy)
  } else if (fromAbove || (hero.vy > 0 && hero.y + hero.h <= enemy.y + 14)) stomp(game, enemy)
  else if (!(enemy.state === 'shell' && enemy.kickGrace > 0)) hurt(game)
}

function lightLanterns(game: Game) {
  game.world.checkpoints.forEach((lantern, i) => {
    const strip: Box = { x: lantern.x, y: lantern.y - 2 * TS, w: 16, h: 2 * TS }
    if (lantern.lit || !overlap(game.hero, strip)) return
    lantern.lit = true
    // Touching an earlier lantern later on doesn't move the checkpoint back.
    game.checkpoint = Math.max(game.checkpoint, i)
    tell(game, 'checkpoint', lantern.x + 8, lantern.y - 52)
  })
}

function reachGoal(game: Game) {
  const { hero } = game
  const { goal } = game.world
  if (!goal || game.state !== 'play' || hero.x + hero.w < goal.x - 2) return
  // 0 with the feet at the foot of the pole, 1 at its top.
  const height = (goal.base - hero.y - hero.h) / (goal.base - goal.top)
  // The limit of 0.99 keeps the index at 4 or less, even above the top. Halfway up, 5 * 0.5 is
  // 2.5, which gives index 2 and 800 points.
  award(game, POLE_BONUS[Math.floor(5 * clamp(height, 0, 0.99))], goal.x, hero.y, '#ffd84f')
  enter(game, 'goal')
  Object.assign(hero, { x: goal.x - hero.w + 3, vx: 0, vy: 0 })
  game.goalSeq = { phase: 'slide', flagY: goal.top + 6, blipT: 0 }
  tell(game, 'goal', goal.x, hero.y)
  const next = game.levelIdx + 1
  // The last level has nothing after it to open, and a level that is open already isn't announced
  // again.
  if (next <= game.unlocked || next === LEVELS.length) return
  game.unlocked = next
  game.tell({ kind: 'opened' })
}

function fadeMarks(game: Game, dt: number) {
  for (const mark of game.bumps) mark.t += dt
  game.bumps = game.bumps.filter(mark => mark.t < BUMP_TIME)
  for (const [key, left] of game.springs) {
    if (left > dt) game.springs.set(key, left - dt)
    else game.springs.delete(key)
  }
}

/** The view looks ahead of the hero and follows him softly. */
export function updCam(game: Game, dt: number) {
  const { boss, cam, hero, world } = game
  // Standing and facing right gives 70. At 245 pixels a second the second part would be 61.25 and
  // is held at 60, so 130 in all.
  const ahead = 70 * hero.face + clamp(0.25 * hero.vx, -60, 60)
  cam.look += (ahead - cam.look) * Math.min(1, 2.2 * dt)
  // The share is capped at 1, so a step longer than a sixth of a second lands on the target and
  // not beyond it.
  cam.x += (hero.x + hero.w / 2 - 0.42 * VW + cam.look - cam.x) * Math.min(1, 6 * dt)
  // However far the soft motion lags, the hero stays 60 pixels inside both edges.
  cam.x = clamp(cam.x, hero.x + hero.w + 60 - VW, hero.x - 60)
  const wall = boss?.awake && !boss.dying ? world.arenaCol * TS : 0
  // Applied last, so the ends of the level and the arena's wall win over the hero's margin.
  cam.x = Math.min(world.w * TS - VW, Math.max(0, wall, cam.x))
}
