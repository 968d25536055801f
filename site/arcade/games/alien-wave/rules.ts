import type { Helpers } from '../../contract'
import type { Point } from '../../kit/basics/geometry'
import { clamp } from '../../kit/basics/number'
import { type Capsule, fall, type PowerUps } from '../../kit/play/capsule'
import { closing } from '../../kit/play/pace'
import { type Alien, BLOCK, type Block, BUNKER_TOP, buildShields, hasBoss, muster } from './formation'

export const W = 800
export const H = 600
/** The ship's centre line, and the surface of the ground. */
export const PY = H - 46
export const GROUND = PY + 22
/** Seconds that the card of a new wave shows. */
export const CARD = 2.2
/** The mothership's centre line. */
export const BOSS_Y = 70
/** Seconds that the gun flashes after a shot. */
export const MUZZLE = 0.06
const POWER_TIME = 10
const COMBO_TIME = 4
/** A formation alien below this line has landed. */
const LANDED = PY - 20

export type Power = 'R' | 'T' | 'B' | 'L'
export const PU: PowerUps<Power> = {
  R: { col: '#ffd84f', label: 'RAPID FIRE' },
  T: { col: '#ff6bd6', label: 'TRIPLE SHOT' },
  B: { col: '#48dbfb', label: 'SHIELD' },
  L: { col: '#7cff6b', label: '+1 LIFE' },
}

/** `t`: seconds since it left the formation. */
export type Diver = Alien & { t: number }
export type Shot = Point & { vx: number }
/** `v`: falling speed. */
export type Bomb = Point & { v: number; vx: number }
/**
 * `shot`: seconds to the next volley. `enter`: seconds left of the slide into view. Only the picture slides: shots hit
 * the mothership in its place from the start.
 */
export type Boss = { x: number; hp: number; max: number; t: number; shot: number; hit: number; enter: number }
export type Saucer = { x: number; d: 1 | -1 }

export type Player = {
  x: number
  /** Seconds left until the next shot, of the pause after a death, and of invulnerability. */
  cool: number
  dead: number
  inv: number
  /** Where the pointer calls the ship. */
  tx?: number
  /** From -1 to 1. */
  tilt: number
}

export type Game = {
  wave: number
  lives: number
  player: Player
  aliens: Alien[]
  divers: Diver[]
  shots: Shot[]
  bombs: Bomb[]
  shields: Block[]
  drops: Capsule<Power>[]
  boss?: Boss
  ufo?: Saucer
  /** Seconds to the next saucer. */
  ufoT: number
  /** The march: its way, seconds to the next step, and which of two poses. */
  dir: 1 | -1
  stepT: number
  frame: 0 | 1
  time: number
  /** Seconds left of the wave's card. */
  banner: number
  /** Kills in a row, and the seconds they still count. */
  combo: number
  comboT: number
  rapidT: number
  tripleT: number
  /** Charges of the bubble around the ship. */
  bubble: number
  /** Seconds left of the gun's flash. */
  muzzle: number
  over: boolean
  /** What happened since the caller last emptied the list. */
  events: Event[]
}

export type Event =
  | { kind: 'wave' | 'step' | 'fired' | 'dive' | 'volley' | 'absorbed' | 'died' | 'landed' }
  | { kind: 'chipped' | 'splash' | 'boss hit'; at: Point }
  | { kind: 'dented' | 'rammed'; alien: Alien }
  | { kind: 'kill'; alien: Alien; points: number; combo: number }
  | { kind: 'boss down' | 'saucer'; at: Point; points: number }
  | { kind: 'caught'; type: Power }
  | { kind: 'cleared'; points: number }
  | { kind: 'over'; text: string }

/** What the player holds: a way from -1 to 1, and the trigger. */
export type Hands = { dir: number; fire: boolean }
export type Chance = Pick<Helpers, 'rand' | 'randInt'>

/** What the combo multiplies points with. */
export const multiplier = (game: Game) => 1 + Math.min(4, Math.floor(game.combo / 5))

const near = (a: Point, x: number, y: number, dx: number, dy: number) =>
  Math.abs(a.x - x) < dx && Math.abs(a.y - y) < dy

export function newGame(): Game {
  const game: Game = {
    wave: 0,
    lives: 3,
    player: { x: W / 2, cool: 0, dead: 0, inv: 0, tilt: 0 },
    aliens: [],
    divers: [],
    shots: [],
    bombs: [],
    shields: [],
    drops: [],
    ufoT: 12,
    dir: 1,
    stepT: 0,
    frame: 0,
    time: 0,
    banner: 0,
    combo: 0,
    comboT: 0,
    rapidT: 0,
    tripleT: 0,
    bubble: 0,
    muzzle: 0,
    over: false,
    events: [],
  }
  newWave(game)
  return game
}

/** Capsules, the saucer and, but for every third wave, the bunkers carry over. */
export function newWave(game: Game) {
  const wave = ++game.wave
  const hp = 18 + 2 * wave
  game.aliens = muster(wave)
  game.divers = []
  game.shots = []
  game.bombs = []
  game.boss = hasBoss(wave) ? { x: W / 2, hp, max: hp, t: 0, shot: 2, hit: 0, enter: 1 } : undefined
  game.dir = 1
  game.stepT = 1.2
  game.banner = CARD
  if (wave % 3 === 1) game.shields = buildShields()
  game.events.push({ kind: 'wave' })
}

/** Lets `dt` seconds pass, at most a sixtieth. */
export function step(game: Game, dt: number, hands: Hands, chance: Chance) {
  if (game.over) return
  countDown(game, dt)
  moveShip(game, dt, hands)
  if (game.over) return
  march(game, dt)
  for (const alien of [...game.aliens, ...game.divers]) alien.hit = Math.max(0, alien.hit - dt)
  dive(game, dt, chance)
  bombard(game, dt, chance)
  if (game.boss) moveBoss(game, game.boss, dt)
  moveSaucer(game, dt, chance)
  moveShots(game, dt, chance)
  moveBombs(game, dt)
  catchDrops(game, dt)
  erode(game)
  if (game.aliens.some(alien => alien.y > LANDED)) {
    game.lives = 0
    game.events.push({ kind: 'landed' })
    end(game, `The aliens landed on wave ${game.wave}!`)
  } else if (!game.aliens.length && !game.divers.length && !game.boss) {
    game.events.push({ kind: 'cleared', points: 100 * game.wave })
    newWave(game)
  }
}

function end(game: Game, text: string) {
  game.over = true
  game.events.push({ kind: 'over', text })
}

function countDown(game: Game, dt: number) {
  game.time += dt
  for (const clock of ['banner', 'rapidT', 'tripleT', 'muzzle', 'comboT'] as const) {
    game[clock] = Math.max(0, game[clock] - dt)
  }
  if (game.comboT === 0) game.combo = 0
  game.player.inv = Math.max(0, game.player.inv - dt)
  game.player.cool -= dt
}

// The ship

function moveShip(game: Game, dt: number, hands: Hands) {
  const { player } = game
  let dir = 0
  if (player.dead > 0) {
    player.dead -= dt
    if (player.dead <= 0 && game.lives <= 0) end(game, `The invasion broke through — wave ${game.wave}`)
    else if (player.dead <= 0) Object.assign(player, { dead: 0, inv: 2, x: W / 2, tx: undefined })
  } else {
    dir = hands.dir
    if (dir) player.tx = undefined
    if (player.tx !== undefined) dir = clamp((player.tx - player.x) / 20, -1, 1)
    player.x = clamp(player.x + 340 * dir * dt, 24, W - 24)
    if (hands.fire) fire(game)
  }
  player.tilt += (dir - player.tilt) * closing(10, dt)
}

export function fire(game: Game) {
  const { player, shots } = game
  const rapid = game.rapidT > 0
  if (player.dead > 0 || player.cool > 0 || shots.length >= (rapid ? 6 : 2)) return
  shots.push({ x: player.x, y: PY - 16, vx: 0 })
  if (game.tripleT > 0) for (const vx of [-140, 140]) shots.push({ x: player.x, y: PY - 12, vx })
  player.cool = rapid ? 0.12 : 0.3
  game.muzzle = MUZZLE
  game.events.push({ kind: 'fired' })
}

function killPlayer(game: Game) {
  game.lives--
  game.player.dead = 1.6
  game.combo = game.rapidT = game.tripleT = 0
  game.bombs = []
  game.events.push({ kind: 'died' })
}

// The formation

/** Seconds a step: the fewer aliens are left and the later the wave, the faster they march. */
export function stepInterval({ aliens, wave }: Game): number {
  return Math.max(0.045, (0.05 + 0.012 * aliens.length) * 0.9 ** (wave - 1))
}

function march(game: Game, dt: number) {
  game.stepT -= dt
  if (game.stepT > 0 || !game.aliens.length) return
  // What a frame took too long is made up for by the next step: the march keeps its time at any frame rate.
  game.stepT += stepInterval(game)
  game.frame = game.frame ? 0 : 1
  const atEdge = game.aliens.some(({ x }) => (game.dir > 0 ? x > W - 40 : x < 40))
  if (atEdge) game.dir = game.dir > 0 ? -1 : 1
  for (const alien of game.aliens) {
    if (atEdge) alien.y += 18
    else alien.x += 10 * game.dir
  }
  game.events.push({ kind: 'step' })
}

/** The lowest alien of one column lets a bomb fall. */
function bombard(game: Game, dt: number, { rand, randInt }: Chance) {
  const rate = (0.8 + 0.3 * Math.min(game.wave, 12)) * (game.boss ? 0.6 : 1)
  if (!game.aliens.length || game.banner > 0.5 || rand(0, 1) >= rate * dt) return
  const lowest = new Map<number, Alien>()
  for (const alien of game.aliens) {
    const column = Math.round(alien.x / 10)
    if (alien.y > (lowest.get(column)?.y ?? 0)) lowest.set(column, alien)
  }
  const from = [...lowest.values()][randInt(0, lowest.size - 1)]
  drop(game, from.x, from.y + 12, 170 + 15 * Math.min(game.wave, 10))
}

function drop(game: Game, x: number, y: number, v: number, vx = 0) {
  game.bombs.push({ x, y, v, vx })
}

/** The formation crushes the bunkers that it reaches. */
function erode(game: Game) {
  const low = game.aliens.filter(({ y }) => y > BUNKER_TOP - 14)
  if (!low.length) return
  game.shields = game.shields.filter(({ x, y }) => !low.some(alien => near(alien, x + 3, y + 3, 20, 14)))
}

// Divers

function dive(game: Game, dt: number, chance: Chance) {
  const { wave, aliens, divers, player } = game
  const room = aliens.length > 3 && divers.length < 1 + Math.floor(wave / 4)
  if (wave >= 3 && room && game.banner === 0 && chance.rand(0, 1) < 0.25 * dt) {
    const [alien] = aliens.splice(chance.randInt(0, aliens.length - 1), 1)
    divers.push({ ...alien, t: 0 })
    game.events.push({ kind: 'dive' })
  }
  for (let i = divers.length - 1; i >= 0; i--) {
    const diver = divers[i]
    diver.t += dt
    diver.y += (120 + 8 * wave) * dt
    diver.x += (160 * Math.sin(3 * diver.t) + clamp(player.x - diver.x, -60, 60)) * dt
    if (chance.rand(0, 1) < 0.9 * dt) drop(game, diver.x, diver.y + 12, 230 + 12 * wave)
    const rams = player.dead <= 0 && player.inv <= 0 && near(diver, player.x, PY, 24, 16)
    if (rams || diver.y > H + 20) divers.splice(i, 1)
    if (!rams) continue
    if (game.bubble > 0) {
      game.bubble = 0
      game.events.push({ kind: 'rammed', alien: diver })
    } else killPlayer(game)
  }
}

// Visitors

function moveBoss(game: Game, boss: Boss, dt: number) {
  boss.t += dt
  boss.hit = Math.max(0, boss.hit - dt)
  boss.enter = Math.max(0, boss.enter - dt)
  boss.x = W / 2 + Math.sin(boss.t * (0.6 + 0.02 * game.wave)) * (W / 2 - 90)
  boss.shot -= dt
  if (boss.shot > 0 || game.banner > 0 || game.player.dead > 0) return
  for (const vx of raging(boss) ? [-160, -80, 0, 80, 160] : [-110, 0, 110]) {
    drop(game, boss.x, 88, 200 + 6 * Math.min(game.wave, 15), vx)
  }
  boss.shot = raging(boss) ? 1.1 : 1.7
  game.events.push({ kind: 'volley' })
}

export const raging = ({ hp, max }: Boss) => hp < max / 2

function moveSaucer(game: Game, dt: number, { rand }: Chance) {
  game.ufoT -= dt
  if (!game.ufo && !game.boss && game.ufoT <= 0) {
    game.ufo = rand(0, 1) < 0.5 ? { x: -40, d: 1 } : { x: W + 40, d: -1 }
    game.ufoT = rand(14, 24)
  }
  if (!game.ufo) return
  game.ufo.x += 130 * game.ufo.d * dt
  if (game.ufo.x < -60 || game.ufo.x > W + 60) game.ufo = undefined
}

// What flies

function moveShots(game: Game, dt: number, chance: Chance) {
  for (let i = game.shots.length - 1; i >= 0; i--) {
    const shot = game.shots[i]
    shot.x += shot.vx * dt
    shot.y -= 580 * dt
    if (strike(game, shot, chance)) game.shots.splice(i, 1)
  }
}

/** Hits the first thing in the shot's way. True when the shot is used up or has left the screen. */
function strike(game: Game, shot: Shot, chance: Chance): boolean {
  if (shot.y < 0) game.combo = 0
  if (shot.y < 0 || shot.x < 0 || shot.x > W || hitShield(game, shot)) return true
  const target = game.aliens.findIndex(alien => near(alien, shot.x, shot.y, 17, 13))
  if (target >= 0) {
    const alien = game.aliens[target]
    if (--alien.hp > 0) {
      alien.hit = 0.15
      game.events.push({ kind: 'dented', alien })
      return true
    }
    game.aliens.splice(target, 1)
    killAlien(game, alien, false, chance)
    return true
  }
  const diver = game.divers.findIndex(diver => near(diver, shot.x, shot.y, 18, 14))
  if (diver >= 0) {
    killAlien(game, game.divers.splice(diver, 1)[0], true, chance)
    return true
  }
  if (game.boss && near(shot, game.boss.x, BOSS_Y, 58, 22)) {
    hitBoss(game, game.boss, shot, chance)
    return true
  }
  if (!game.ufo || !near(shot, game.ufo.x, 50, 26, 12)) return false
  const at = { x: game.ufo.x, y: 60 }
  game.events.push({ kind: 'saucer', at, points: [50, 100, 150, 300][chance.randInt(0, 3)] })
  game.drops.push({ ...at, type: chance.rand(0, 1) < 0.5 ? 'T' : 'R' })
  game.ufo = undefined
  return true
}

/** A bunker stops shots and bombs alike, and wears. */
function hitShield(game: Game, { x, y }: Point): boolean {
  const reach = BLOCK + 2
  const hit = game.shields.findIndex(b => x > b.x - 2 && x < b.x + reach && y > b.y - 2 && y < b.y + reach)
  if (hit < 0) return false
  if (--game.shields[hit].hp === 0) game.shields.splice(hit, 1)
  game.events.push({ kind: 'chipped', at: { x, y } })
  return true
}

function killAlien(game: Game, alien: Alien, viaDive: boolean, { rand }: Chance) {
  game.combo++
  game.comboT = COMBO_TIME
  const points = [10, 20, 30][alien.type] * Math.min(game.wave, 5) * multiplier(game) * (viaDive ? 2 : 1)
  game.events.push({ kind: 'kill', alien, points, combo: game.combo })
  if (rand(0, 1) >= (alien.type === 2 ? 0.12 : 0.07)) return
  const roll = rand(0, 1)
  const type = roll < 0.35 ? 'R' : roll < 0.7 ? 'T' : roll < 0.92 ? 'B' : 'L'
  game.drops.push({ x: alien.x, y: alien.y, type })
}

function hitBoss(game: Game, boss: Boss, { x, y }: Point, { rand }: Chance) {
  boss.hp--
  boss.hit = 0.08
  game.events.push({ kind: 'boss hit', at: { x, y } })
  if (boss.hp > 0) return
  const points = 1000 * Math.ceil(game.wave / 5) * multiplier(game)
  game.events.push({ kind: 'boss down', at: { x: boss.x, y: BOSS_Y }, points })
  game.drops.push({ x: boss.x - 30, y: BOSS_Y, type: 'T' })
  game.drops.push({ x: boss.x + 30, y: BOSS_Y, type: rand(0, 1) < 0.5 ? 'L' : 'B' })
  game.boss = undefined
}

function moveBombs(game: Game, dt: number) {
  const { player, bombs } = game
  for (let i = bombs.length - 1; i >= 0; i--) {
    const bomb = bombs[i]
    bomb.x += bomb.vx * dt
    bomb.y += bomb.v * dt
    const lands = bomb.y > GROUND
    if (lands) game.events.push({ kind: 'splash', at: { x: bomb.x, y: GROUND } })
    const gone = lands || bomb.x < -10 || bomb.x > W + 10 || hitShield(game, bomb)
    const meets = !gone && player.dead <= 0 && near(bomb, player.x, PY, 20, 12)
    if (gone || meets) bombs.splice(i, 1)
    if (!meets) continue
    if (game.bubble > 0) {
      game.bubble--
      game.events.push({ kind: 'absorbed' })
    } else if (player.inv <= 0) return killPlayer(game)
  }
}

function catchDrops(game: Game, dt: number) {
  const { player } = game
  const catches = (drop: Point) => player.dead <= 0 && near(drop, player.x, PY, 28, 18)
  for (const { type } of fall(game.drops, 120 * dt, H, catches)) {
    if (type === 'R') game.rapidT = POWER_TIME
    if (type === 'T') game.tripleT = POWER_TIME
    if (type === 'B') game.bubble = 3
    if (type === 'L') game.lives++
    game.events.push({ kind: 'caught', type })
  }
}
