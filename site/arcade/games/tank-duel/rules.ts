import { apart, type Point } from '../../kit/basics/geometry'
import { plural, turnTo } from '../../kit/basics/number'
import { buildArena, centre, distancesTo, hitsWall, solid, T, tileAt } from './arena'
import { think } from './computer'
import type { Chance, Game, Hands, Shell } from './game'
import { crew, type Enemy, HALF, SHELL_SPEED, SPEED, type Tank } from './tanks'

export const HP = 3
const RELOAD = 0.45
/** Centres of tanks don't come closer. */
const APART = 30
/** How far the barrel reaches. */
const MUZZLE = 24
/** Seconds for which the player's own shell can't hit him. */
const SAFE = 0.15
/** Seconds after which the crews' ways to the player are measured again. */
const SCOUTING = 0.4
/** Seconds that a shot pushes the barrel back. */
export const RECOIL = 0.12

export const living = ({ enemies }: Game) => enemies.filter(({ hp }) => hp > 0)

export function newGame(chance: Chance): Game {
  const player = { x: 0, y: 0, a: 0, ta: 0, hp: HP, cd: 0, tread: 0, recoil: 0, inv: 0 }
  const counts = { score: 0, kills: 0, distT: 0, clearT: 0, deadT: 0, aimMouse: false, over: false }
  const game: Game = { round: 1, grid: [], player, enemies: [], shells: [], field: [], events: [], ...counts }
  buildRound(game, chance)
  return game
}

/** Everything is new but the player's hit points. */
export function buildRound(game: Game, chance: Chance) {
  const { round, player } = game
  const { grid, start, spawns } = buildArena(round)
  game.grid = grid
  Object.assign(player, start, { a: 0, ta: 0, cd: 0, tread: 0, recoil: 0, inv: 2 })
  game.enemies = crew(round).map((ty, i) => {
    const { x, y } = spawns[i % spawns.length]
    // A second tank from the same place starts on the next tile, away from the border.
    const shift = i < spawns.length ? 0 : x < start.x + T ? T : -T
    const at = { x: x + shift, y, a: Math.PI, ta: Math.PI, hp: ty.hp, cd: chance.rand(1.5, 2.5), tread: 0, recoil: 0 }
    return { ...at, ty, flash: 0, wander: 0, strafe: 1, skill: Math.min(1, 0.35 + 0.08 * round) }
  })
  game.shells = []
  game.clearT = 0
  scout(game)
  game.events.push({ kind: 'round' })
}

function scout(game: Game) {
  game.field = distancesTo(game.grid, tileAt(game.player))
  game.distT = SCOUTING
}

/** Lets `dt` seconds pass, at most a sixtieth. */
export function step(game: Game, dt: number, hands: Hands, chance: Chance) {
  if (game.over) return
  if (game.deadT > 0) {
    game.deadT -= dt
    if (game.deadT > 0) return
    game.over = true
    const text = `Tank destroyed! Reached round ${game.round} with ${plural(game.kills, 'kill')}.`
    game.events.push({ kind: 'over', text })
    return
  }
  if (game.clearT > 0) {
    game.clearT -= dt
    if (game.clearT > 0) return
    game.round++
    buildRound(game, chance)
    return
  }
  movePlayer(game, dt, hands)
  game.distT -= dt
  if (game.distT <= 0) scout(game)
  for (const enemy of living(game)) moveEnemy(game, enemy, dt, hands, chance)
  moveShells(game, dt)
  if (game.player.hp <= 0 || living(game).length) return
  const points = 200 * game.round
  game.score += points
  game.clearT = 1.8
  game.events.push({ kind: 'cleared', points })
}

// Tanks

/** Drives along the hull, one axis after the other, so that a tank slides along walls. True when it got anywhere. */
function drive(game: Game, tank: Tank, way: number): boolean {
  const { x, y } = tank
  const free = (to: Point) => !hitsWall(game.grid, to, HALF) && !blocked(game, tank, to)
  const aside = { x: x + way * Math.cos(tank.a), y }
  if (free(aside)) tank.x = aside.x
  const along = { x: tank.x, y: y + way * Math.sin(tank.a) }
  if (free(along)) tank.y = along.y
  tank.tread += way
  return tank.x !== x || tank.y !== y
}

/** Would the move bring the tank nearer to one that it touches? Wrecks are in nobody's way. */
function blocked({ player, enemies }: Game, tank: Tank, to: Point): boolean {
  return [player, ...enemies].some(other => {
    if (other === tank || other.hp <= 0) return false
    const gap = apart(to, other)
    return gap < APART && gap < apart(tank, other)
  })
}

function shoot(game: Game, tank: Tank, owner: Shell['owner']) {
  const dx = Math.cos(tank.ta)
  const dy = Math.sin(tank.ta)
  // Close to a wall the shell starts before it, not inside.
  let reach = MUZZLE
  while (reach > 0 && solid(game.grid, tileAt({ x: tank.x + reach * dx, y: tank.y + reach * dy }))) reach -= 2
  const at = { x: tank.x + reach * dx, y: tank.y + reach * dy, vx: SHELL_SPEED * dx, vy: SHELL_SPEED * dy }
  game.shells.push({ ...at, bounces: 1, owner, life: 4, safe: SAFE })
  tank.recoil = RECOIL
  game.events.push({ kind: 'fired', tank })
}

function movePlayer(game: Game, dt: number, hands: Hands) {
  const { player } = game
  // What a frame was late for the last shot shortens the next wait: the same rate of fire at any frame rate.
  player.cd = Math.max(0, player.cd) - dt
  player.inv = Math.max(0, player.inv - dt)
  player.recoil -= dt
  player.a += 3.2 * hands.turn * dt
  if (hands.drive) drive(game, player, SPEED * hands.drive * dt)
  if (!game.aimMouse) player.ta = turnTo(player.ta, player.a, 8 * dt)
  if (hands.fire) fire(game)
}

export function fire(game: Game) {
  const { player } = game
  if (player.cd > 0 || player.hp <= 0) return
  player.cd += RELOAD
  shoot(game, player, 'p')
}

/** The pointer takes the turret over. */
export function aimAt(game: Game, x: number, y: number) {
  game.aimMouse = true
  game.player.ta = Math.atan2(y - game.player.y, x - game.player.x)
}

function moveEnemy(game: Game, enemy: Enemy, dt: number, hands: Hands, chance: Chance) {
  enemy.flash -= dt
  enemy.recoil -= dt
  enemy.cd -= dt
  const { a, ta, way, fire } = think(game, enemy, dt, hands, chance)
  Object.assign(enemy, { a, ta })
  // Stuck: try another heading.
  if (way && !drive(game, enemy, way)) enemy.a += chance.rand(-1, 1)
  if (!fire) return
  shoot(game, enemy, 'e')
  enemy.cd = enemy.ty.cd * (1.25 - 0.35 * enemy.skill) + chance.rand(0, 0.6)
}

function hitPlayer(game: Game) {
  const { player } = game
  if (player.inv > 0) return
  player.hp--
  player.inv = 2
  game.events.push({ kind: 'hurt' })
  if (player.hp <= 0) game.deadT = 1.2
}

function hitEnemy(game: Game, enemy: Enemy) {
  enemy.hp--
  enemy.flash = 0.15
  game.events.push({ kind: 'dented' })
  if (enemy.hp > 0) return
  const points = enemy.ty.pts * game.round
  game.kills++
  game.score += points
  game.events.push({ kind: 'kill', enemy, points })
}

// Shells

function moveShells(game: Game, dt: number) {
  for (const shell of [...game.shells].reverse()) {
    // One that met another has gone with it.
    if (game.shells.includes(shell) && fly(game, shell, dt)) game.shells.splice(game.shells.indexOf(shell), 1)
  }
}

/** Moves a shell; true when it is used up. */
function fly(game: Game, shell: Shell, dt: number): boolean {
  shell.life -= dt
  shell.safe -= dt
  if (shell.life <= 0) return true
  const next = { x: shell.x + shell.vx * dt, y: shell.y + shell.vy * dt }
  if (solid(game.grid, tileAt(next))) return strikeWall(game, shell, next)
  Object.assign(shell, next)
  if (hitsTank(game, shell)) return true
  const other = game.shells.findIndex(other => other.owner !== shell.owner && apart(other, shell) < 8)
  if (other < 0) return false
  game.shells.splice(other, 1)
  game.events.push({ kind: 'clashed', at: shell })
  return true
}

/** A shell meets a wall; true when it is used up. */
function strikeWall(game: Game, shell: Shell, next: Point): boolean {
  const { grid } = game
  const tile = tileAt(next)
  const wall = grid[tile.r]?.[tile.c]
  if (wall?.k === 'brick') {
    game.events.push({ kind: 'chipped', at: next })
    if (--wall.hp > 0) return true
    grid[tile.r][tile.c] = undefined
    if (shell.owner === 'p') game.score += 5
    game.distT = 0
    game.events.push({ kind: 'crumbled', at: centre(tile) })
    return true
  }
  if (!shell.bounces) {
    game.events.push({ kind: 'fizzled', at: next })
    return true
  }
  shell.bounces--
  const here = tileAt(shell)
  const side = solid(grid, { c: tile.c, r: here.r })
  const front = solid(grid, { c: here.c, r: tile.r })
  if (side || !front) shell.vx *= -1
  if (front || !side) shell.vy *= -1
  game.events.push({ kind: 'bounced', at: { x: shell.x, y: shell.y } })
  return false
}

/** The player's own shells can hit him; an enemy's fly through other enemies. */
function hitsTank(game: Game, shell: Shell): boolean {
  const { player } = game
  if ((shell.owner === 'e' || shell.safe <= 0) && apart(player, shell) < 17) {
    hitPlayer(game)
    return true
  }
  const enemy = shell.owner === 'p' ? living(game).find(enemy => apart(enemy, shell) < 17) : undefined
  if (enemy) hitEnemy(game, enemy)
  return !!enemy
}
