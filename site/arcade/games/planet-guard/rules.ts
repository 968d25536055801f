import type { Helpers } from '../../contract'
import type { Point } from '../../kit/basics/geometry'
import { clamp } from '../../kit/basics/number'
import { closing } from '../../kit/play/pace'
import { ground, TOP, W, WW, wdx, wrap } from './planet'

const COLONY = 8
const MOST_BOMBS = 5
const DYING = 1.6
/** Seconds that a new wave's banner shows, and the least that a wave lasts. */
const BANNER = 2.2
/** The deepest fall that a colonist survives. */
const SAFE_FALL = 160
/** How far behind the ship the screen's edge is. */
const TRAIL = 260

/** `face`: 1 to the right. `cd`, `inv`: seconds to the next shot, and of invulnerability. */
export type Ship = Point & { vx: number; face: 1 | -1; cd: number; inv: number }

export type Colonist = Point & {
  vy: number
  dir: 1 | -1
  /** "held" by an abductor, "carried" by the ship. */
  state: 'walk' | 'held' | 'fall' | 'carried'
  ph: number
  fallFrom: number
}

export type Enemy = Point & {
  k: 'abductor' | 'mutant'
  vx: number
  /** The colonist that it hunts, and the one that it carries. */
  target?: Colonist
  grab?: Colonist
  /** Seconds to its next shot. */
  fireT: number
  ph: number
}

/** `x` is its root, which stays where it was fired. */
export type Laser = Point & { dir: 1 | -1; life: number; len: number }
export type Bullet = Point & { vx: number; vy: number; life: number }

export type Game = {
  ship: Ship
  /** The place in the world at the screen's left edge. */
  camX: number
  enemies: Enemy[]
  colonists: Colonist[]
  /** The colonist that hangs on the ship. */
  carrying?: Colonist
  lasers: Laser[]
  bullets: Bullet[]
  wave: number
  /** Abductors of this wave still to come, seconds to the next one, and left of the banner. */
  toSpawn: number
  spawnT: number
  waveT: number
  lives: number
  bombs: number
  /** Seconds left of the death; 0 while the ship flies. */
  dying: number
  over: boolean
  /** What happened since the caller last emptied the list. */
  events: Event[]
}

export type Event =
  | { kind: 'wave' | 'restored' | 'fired' | 'bomb' | 'grabbed' | 'crashed' }
  | { kind: 'kill'; enemy: Enemy; points: number }
  | { kind: 'caught' | 'landed' | 'saved'; at: Point; points: number }
  | { kind: 'taken' | 'perished'; at: Point }
  | { kind: 'cleared'; wave: number; points: number }
  | { kind: 'over'; text: string }

/** What the player asks for: thrust from 0 to 1, a way up or down from -1 to 1, the trigger, and which way to turn. */
export type Hands = { face?: 1 | -1; thrust: number; climb: number; fire: boolean }
export type Chance = Pick<Helpers, 'rand' | 'randInt'>

const lucky = ({ rand }: Chance, odds: number) => rand(0, 1) < odds
/** Is the thing within this distance of the ship, on each axis? */
const touches = ({ ship }: Game, { x, y }: Point, dx: number, dy: number) =>
  Math.abs(wdx(x, ship.x)) < dx && Math.abs(y - ship.y) < dy
export const onScreen = ({ camX }: Game, x: number, margin = 0) => {
  const sx = wdx(x, camX)
  return sx > -margin && sx < W + margin
}

export function newGame(chance: Chance): Game {
  const game: Game = {
    ship: { x: 400, y: 300, vx: 0, face: 1, cd: 0, inv: 2 },
    camX: 150,
    enemies: [],
    colonists: [],
    lasers: [],
    bullets: [],
    wave: 0,
    toSpawn: 0,
    spawnT: 0,
    waveT: 0,
    lives: 3,
    bombs: 3,
    dying: 0,
    over: false,
    events: [],
  }
  nextWave(game, chance)
  return game
}

function nextWave(game: Game, chance: Chance) {
  const wave = ++game.wave
  game.toSpawn = 4 + 2 * wave
  game.spawnT = 1
  game.waveT = BANNER
  if (wave % 4 === 1) {
    addColonists(game, COLONY - game.colonists.length, chance)
    if (wave > 1) game.events.push({ kind: 'restored' })
  }
  game.events.push({ kind: 'wave' })
}

function addColonists({ colonists }: Game, count: number, chance: Chance) {
  for (let i = 0; i < count; i++) {
    const x = chance.rand(0, WW)
    const dir = lucky(chance, 0.5) ? -1 : 1
    colonists.push({ x, y: ground(x), vy: 0, dir, state: 'walk', ph: chance.rand(0, 6), fallFrom: 0 })
  }
}

/** Lets `dt` seconds pass, at most a sixtieth. */
export function step(game: Game, dt: number, hands: Hands, chance: Chance) {
  if (game.over) return
  game.waveT -= dt
  if (game.dying > 0) die(game, dt)
  else fly(game, dt, hands)
  if (game.over) return
  const { ship } = game
  const view = ship.x - (ship.face > 0 ? TRAIL : W - TRAIL)
  game.camX = wrap(game.camX + wdx(view, game.camX) * closing(2.5, dt))
  moveLasers(game, dt)
  spawnEnemy(game, dt, chance)
  for (let i = game.enemies.length - 1; i >= 0; i--) moveEnemy(game, game.enemies[i], dt, chance)
  moveBullets(game, dt)
  for (let i = game.colonists.length - 1; i >= 0; i--) moveColonist(game, game.colonists[i], dt, chance)
  if (!game.colonists.length) end(game, `Every colonist was taken. The planet has fallen at wave ${game.wave}.`)
  else if (!game.toSpawn && !game.enemies.length && game.waveT <= 0) {
    const { wave } = game
    if (wave % 3 === 0) game.bombs = Math.min(MOST_BOMBS, game.bombs + 1)
    game.events.push({ kind: 'cleared', wave, points: 100 * game.colonists.length * wave })
    nextWave(game, chance)
  }
}

function end(game: Game, text: string) {
  game.over = true
  game.events.push({ kind: 'over', text })
}

// The ship

function fly(game: Game, dt: number, hands: Hands) {
  const { ship } = game
  ship.inv = Math.max(0, ship.inv - dt)
  ship.face = hands.face ?? ship.face
  ship.vx += 900 * ship.face * hands.thrust * dt
  ship.vx = clamp(ship.vx * 0.35 ** dt, -520, 520)
  ship.x = wrap(ship.x + ship.vx * dt)
  ship.y = clamp(ship.y + 300 * hands.climb * dt, TOP + 14, ground(ship.x) - 16)
  ship.cd -= dt
  if (hands.fire && ship.cd <= 0) {
    ship.cd = 0.16
    game.lasers.push({ x: wrap(ship.x + 24 * ship.face), y: ship.y + 2, dir: ship.face, life: 0.55, len: 0 })
    game.events.push({ kind: 'fired' })
  }
  const { carrying } = game
  if (!carrying) return
  Object.assign(carrying, { x: ship.x, y: ship.y + 18 })
  if (ship.y <= ground(ship.x) - 50) return
  Object.assign(carrying, { state: 'walk', y: ground(ship.x) })
  game.carrying = undefined
  game.events.push({ kind: 'saved', at: { x: ship.x, y: ship.y }, points: 500 })
}

function hitShip(game: Game) {
  if (game.ship.inv > 0 || game.dying > 0) return
  game.dying = DYING
  if (game.carrying) drop(game.carrying)
  game.carrying = undefined
  game.events.push({ kind: 'crashed' })
}

/** The next ship comes where the last one was lost, and pushes what is near out of its way. */
function die(game: Game, dt: number) {
  const { ship } = game
  game.dying -= dt
  if (game.dying > 0) return
  game.dying = 0
  if (--game.lives <= 0) return end(game, `Ship lost! You defended the colony to wave ${game.wave}.`)
  Object.assign(ship, { inv: 2.5, vx: 0, y: 250 })
  for (const enemy of game.enemies) if (Math.abs(wdx(enemy.x, ship.x)) < 300) enemy.x = wrap(enemy.x + 600)
}

export function smartBomb(game: Game) {
  if (!game.bombs || game.dying > 0 || game.over) return
  game.bombs--
  game.bullets = []
  game.events.push({ kind: 'bomb' })
  for (const enemy of game.enemies.filter(({ x }) => onScreen(game, x, 20))) killEnemy(game, enemy)
}

function moveLasers(game: Game, dt: number) {
  for (let i = game.lasers.length - 1; i >= 0; i--) {
    const laser = game.lasers[i]
    laser.life -= dt
    laser.len = Math.min(320, laser.len + 2200 * dt)
    const hit = game.enemies.filter(({ x, y }) => {
      const d = wdx(x, laser.x) * laser.dir
      return d > -10 && d < laser.len && Math.abs(y - laser.y) < 16
    })
    const target = hit.at(-1)
    if (laser.life <= 0 || target) game.lasers.splice(i, 1)
    if (laser.life > 0 && target) killEnemy(game, target)
  }
}

// Enemies

function spawnEnemy(game: Game, dt: number, { rand }: Chance) {
  if (!game.toSpawn) return
  game.spawnT -= dt
  if (game.spawnT > 0) return
  game.toSpawn--
  game.spawnT = Math.max(0.6, 2.4 - 0.15 * game.wave)
  // Anywhere on the ring but within 450 pixels of the ship.
  const x = wrap(game.ship.x + rand(450, WW - 450))
  game.enemies.push({ k: 'abductor', x, y: rand(90, 170), vx: rand(-30, 30), fireT: rand(2, 5), ph: rand(0, 6) })
}

function killEnemy(game: Game, enemy: Enemy) {
  game.enemies.splice(game.enemies.indexOf(enemy), 1)
  if (enemy.grab) drop(enemy.grab)
  game.events.push({ kind: 'kill', enemy, points: enemy.k === 'mutant' ? 150 : 100 })
}

function moveEnemy(game: Game, enemy: Enemy, dt: number, chance: Chance) {
  enemy.ph += dt
  if (enemy.k === 'mutant') chase(game, enemy, dt)
  else {
    if (enemy.grab) carryOff(game, enemy, enemy.grab, dt)
    else if (enemy.target) hunt(game, enemy, enemy.target, dt)
    else patrol(game, enemy, dt, chance)
    enemy.y = clamp(enemy.y, TOP + 4, ground(enemy.x) - 20)
  }
  shoot(game, enemy, dt, chance)
  if (game.dying > 0 || game.ship.inv > 0 || !touches(game, enemy, 26, 18)) return
  killEnemy(game, enemy)
  hitShip(game)
}

/** Moves towards the place by at most `way`. */
function approach(enemy: Enemy, x: number, way: number) {
  enemy.x = wrap(enemy.x + clamp(wdx(x, enemy.x), -way, way))
}

function patrol(game: Game, enemy: Enemy, dt: number, chance: Chance) {
  enemy.x = wrap(enemy.x + enemy.vx * dt)
  enemy.y += 30 * Math.sin(1.5 * enemy.ph) * dt
  if (!lucky(chance, 0.5 * dt)) return
  const hunted = new Set(game.enemies.map(({ target }) => target))
  const free = game.colonists.filter(colonist => colonist.state === 'walk' && !hunted.has(colonist))
  if (free.length) enemy.target = free[chance.randInt(0, free.length - 1)]
}

function hunt(game: Game, enemy: Enemy, target: Colonist, dt: number) {
  approach(enemy, target.x, (70 + 6 * game.wave) * dt)
  const away = Math.abs(wdx(target.x, enemy.x))
  if (away < 30) enemy.y += (55 + 4 * game.wave) * dt
  if (away >= 6 || enemy.y < target.y - 26) return
  target.state = 'held'
  enemy.grab = target
  enemy.target = undefined
  game.events.push({ kind: 'grabbed' })
}

function carryOff(game: Game, enemy: Enemy, colonist: Colonist, dt: number) {
  enemy.y -= (40 + 3 * game.wave) * dt
  Object.assign(colonist, { x: enemy.x, y: enemy.y + 22 })
  if (enemy.y >= TOP + 6) return
  game.colonists.splice(game.colonists.indexOf(colonist), 1)
  enemy.grab = undefined
  enemy.k = 'mutant'
  game.events.push({ kind: 'taken', at: { x: enemy.x, y: enemy.y } })
}

function chase({ ship, wave }: Game, enemy: Enemy, dt: number) {
  approach(enemy, ship.x, (150 + 8 * wave) * dt)
  enemy.x = wrap(enemy.x + 60 * Math.sin(9 * enemy.ph) * dt)
  enemy.y += clamp(ship.y - enemy.y, -110 * dt, 110 * dt) + 80 * Math.cos(7 * enemy.ph) * dt
  enemy.y = clamp(enemy.y, TOP + 10, ground(enemy.x) - 20)
}

/** Off screen an enemy keeps its shot for the moment it comes into view. */
function shoot(game: Game, enemy: Enemy, dt: number, { rand }: Chance) {
  enemy.fireT -= dt
  if (enemy.fireT > 0 || game.dying > 0 || !onScreen(game, enemy.x)) return
  enemy.fireT = Math.max(1, 3.5 - 0.2 * game.wave) + rand(0, 2)
  const dx = wdx(game.ship.x, enemy.x)
  const dy = game.ship.y - enemy.y
  const speed = (170 + 8 * game.wave) / (Math.hypot(dx, dy) || 1)
  game.bullets.push({ x: enemy.x, y: enemy.y, vx: dx * speed, vy: dy * speed, life: 3 })
}

function moveBullets(game: Game, dt: number) {
  for (let i = game.bullets.length - 1; i >= 0; i--) {
    const bullet = game.bullets[i]
    bullet.life -= dt
    bullet.x = wrap(bullet.x + bullet.vx * dt)
    bullet.y += bullet.vy * dt
    const hits = bullet.life > 0 && game.dying <= 0 && touches(game, bullet, 18, 10)
    if (hits || bullet.life <= 0) game.bullets.splice(i, 1)
    if (hits) hitShip(game)
  }
}

// Colonists

function drop(colonist: Colonist) {
  Object.assign(colonist, { state: 'fall', vy: 0, fallFrom: colonist.y })
}

function moveColonist(game: Game, colonist: Colonist, dt: number, chance: Chance) {
  if (colonist.state === 'walk') {
    colonist.ph += dt
    if (lucky(chance, 0.2 * dt)) colonist.dir = colonist.dir > 0 ? -1 : 1
    colonist.x = wrap(colonist.x + 12 * colonist.dir * dt)
    colonist.y = ground(colonist.x)
  } else if (colonist.state === 'fall') {
    colonist.vy += 300 * dt
    colonist.y += colonist.vy * dt
    if (game.dying <= 0 && !game.carrying && touches(game, colonist, 26, 26)) {
      colonist.state = 'carried'
      game.carrying = colonist
      game.events.push({ kind: 'caught', at: { x: colonist.x, y: colonist.y }, points: 250 })
    } else if (colonist.y >= ground(colonist.x)) land(game, colonist)
  }
}

function land(game: Game, colonist: Colonist) {
  const deep = colonist.y - colonist.fallFrom > SAFE_FALL
  colonist.y = ground(colonist.x)
  const at = { x: colonist.x, y: colonist.y }
  if (deep) {
    game.colonists.splice(game.colonists.indexOf(colonist), 1)
    game.events.push({ kind: 'perished', at })
  } else {
    colonist.state = 'walk'
    game.events.push({ kind: 'landed', at, points: 250 })
  }
}
