/** The creatures of the six worlds: how they move, and what a stomp or a kick does to them. */

import { bossUpd, hitBoss } from './boss'
import { drop, ESIZE, flipKill, SNAIL_SPEED } from './enemy'
import type { Enemy } from './entities'
import { award, comboAward, type Game, near, tell } from './game'
import { col, groundLike, overlap, overlapsSolid, tileAt, VH } from './grid'
import { PHYS } from './hero'

const SHELL_H = 20
/** Pixels beside the view at which an enemy wakes, and at which it stops again. */
const WAKE = 48
const FREEZE = 600
const SQUASH_TIME = 0.4
const SHELL_SPEED = 430
/** A still shell walks off again after this time. */
const SHELL_REST = 7

export function updEnemy(game: Game, enemy: Enemy, dt: number) {
  if (!enemy.active) {
    if (!near(game, enemy, WAKE)) return
    enemy.active = true
  }
  if (enemy.type !== 'K' && !near(game, enemy, FREEZE)) return
  enemy.t += dt
  if (enemy.flip) {
    enemy.vy += PHYS.grav * dt
    enemy.x += enemy.vx * dt
    enemy.y += enemy.vy * dt
    if (enemy.y > VH + 100) enemy.alive = false
    return
  }
  if (enemy.squash > 0) {
    enemy.squash -= dt
    if (enemy.squash <= 0) enemy.alive = false
    return
  }
  if (enemy.type === 'K') bossUpd(game, enemy, dt)
  else if (enemy.type === 'f') frogUpd(game, enemy, dt)
  else if (enemy.type === 'a') flutter(enemy)
  else if (enemy.type === 'p') plantUpd(game, enemy, dt)
  else if (enemy.state === 'shell') shellUpd(game, enemy, dt)
  else walker(game, enemy, dt)
  if (enemy.y > VH + 64) enemy.alive = false
}

/** A beetle or a walking snail; never walks off a ledge. */
function walker(game: Game, enemy: Enemy, dt: number) {
  const { world } = game
  const step = drop(game, enemy, dt)
  if (step.ground && enemy.vx) {
    const ahead = enemy.vx > 0 ? enemy.x + enemy.w + 2 : enemy.x - 2
    if (!groundLike(world, tileAt(world, col(ahead), col(enemy.y + enemy.h + 2)))) enemy.vx = -enemy.vx
  }
  if (enemy.vx) enemy.face = enemy.vx > 0 ? 1 : -1
}

function shellUpd(game: Game, shell: Enemy, dt: number) {
  const step = drop(game, shell, dt)
  if (step.wall && near(game, shell, 0)) tell(game, 'shellWall')
  shell.kickGrace = Math.max(0, shell.kickGrace - dt)
  if (!shell.vx) {
    shell.idleT += dt
    if (shell.idleT > SHELL_REST) comeOut(game, shell)
    return
  }
  for (const other of game.entities) {
    if (other === shell || other.kind !== 'enemy' || other.type === 'K') continue
    if (!other.alive || other.flip || other.squash > 0 || !overlap(shell, other)) continue
    flipKill(game, other, Math.sign(shell.vx))
    comboAward(game, ++shell.combo, other.x + other.w / 2, other.y)
  }
}

function comeOut({ world, hero }: Game, snail: Enemy) {
  const grow = ESIZE.s.h - SHELL_H
  snail.state = 'walk'
  snail.h = ESIZE.s.h
  snail.y -= grow
  if (overlapsSolid(world, snail)) snail.y += grow
  snail.vx = hero.x < snail.x ? -SNAIL_SPEED : SNAIL_SPEED
}

/** Hops towards the hero, but straight up where there is nothing to land on. */
function frogUpd(game: Game, frog: Enemy, dt: number) {
  const { world, hero } = game
  const step = drop(game, frog, dt, 0.5)
  frog.air = !step.ground
  if (frog.air) return
  frog.vx = 0
  frog.hopT += dt
  frog.face = hero.x < frog.x ? -1 : 1
  if (frog.hopT <= 1.4) return
  frog.hopT = 0
  frog.vy = -520
  const landing = tileAt(world, col(frog.x + frog.w / 2) + 2 * frog.face, col(frog.y + frog.h + 2))
  if (groundLike(world, landing)) frog.vx = 110 * frog.face
}

function flutter(bat: Enemy) {
  bat.x = bat.ax + 70 * Math.sin(0.9 * bat.t)
  bat.y = bat.ay + 26 * Math.sin(2.4 * bat.t)
  bat.face = Math.cos(0.9 * bat.t) > 0 ? 1 : -1
}

/** Hidden, rising, out, sinking. It stays down while the hero stands beside it. */
function plantUpd({ hero }: Game, plant: Enemy, dt: number) {
  const beside = Math.abs(hero.x + hero.w / 2 - (plant.x + plant.w / 2)) < 46
  let phase = (plant.pt + dt) % 3.6
  if (phase > 1.3 && phase < 1.4 && beside) phase = plant.pt
  plant.pt = phase
  if (phase < 1.4) plant.k = 0
  else if (phase < 1.8) plant.k = (phase - 1.4) / 0.4
  else if (phase < 3.2) plant.k = 1
  else plant.k = 1 - (phase - 3.2) / 0.4
  plant.h = Math.max(2, ESIZE.p.h * plant.k)
  plant.y = plant.baseY - plant.h
}

/** The hero comes down on an enemy. */
export function stomp(game: Game, enemy: Enemy) {
  const { hero } = game
  hero.jumping = game.pad.jump
  hero.vy = -(game.pad.jump ? PHYS.stompHoldV : PHYS.stompV)
  hero.onGround = false
  if (enemy.type === 'K') {
    if (hitBoss(game, enemy, 2)) {
      hero.vy = -680
      hero.combo++
    }
    return
  }
  const x = enemy.x + enemy.w / 2
  comboAward(game, ++hero.combo, x, enemy.y)
  tell(game, 'stomp', x, enemy.y)
  if (enemy.type === 'a') flipKill(game, enemy, hero.face)
  else if (enemy.state === 'shell') {
    if (enemy.vx) Object.assign(enemy, { vx: 0, idleT: 0 })
    else kick(game, enemy)
  } else if (enemy.type === 's') {
    enemy.y += enemy.h - SHELL_H
    Object.assign(enemy, { state: 'shell', h: SHELL_H, vx: 0, idleT: 0, combo: 0 })
  } else Object.assign(enemy, { squash: SQUASH_TIME, vx: 0 })
}

/** Sends a still shell away from the hero. */
export function kick(game: Game, shell: Enemy) {
  const { hero } = game
  const x = shell.x + shell.w / 2
  const away = hero.x + hero.w / 2 < x ? 1 : -1
  Object.assign(shell, { vx: SHELL_SPEED * away, kickGrace: 0.25, combo: 0, idleT: 0 })
  award(game, 400, x, shell.y)
  tell(game, 'kick')
}

/** Beetles and walking snails that meet turn round. */
export function bumpWalkers(game: Game) {
  const walkers = game.entities.filter(
    (entity): entity is Enemy =>
      entity.kind === 'enemy' &&
      (entity.type === 'b' || entity.type === 's') &&
      entity.alive &&
      entity.state === 'walk' &&
      entity.squash <= 0,
  )
  walkers.forEach((a, i) => {
    for (const b of walkers.slice(i + 1)) {
      if (!overlap(a, b)) continue
      const [left, right] = a.x < b.x ? [a, b] : [b, a]
      if (left.vx > 0) left.vx = -left.vx
      if (right.vx < 0) right.vx = -right.vx
    }
  })
}
