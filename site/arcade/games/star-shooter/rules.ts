import { apart, type Point } from '../../kit/basics/geometry'
import { clamp, TAU } from '../../kit/basics/number'
import { makeLifeMark } from '../../kit/play/lives'
import { closing } from '../../kit/play/pace'
import { type Arrival, type Chance, type Enemy, H, isBossWave, KINDS, makeEnemy, muster, W } from './waves'

const SPEED = 360
const MOST_LIVES = 6
const MOST_BOMBS = 5
const MOST_POWER = 5
export const RAPID_TIME = 8
export const CHAIN_TIME = 1.6
/** Seconds that the shock of a smart bomb spreads. */
export const BOMB_TIME = 0.6
/** Seconds between the last enemy of a wave and the next wave. */
const PAUSE = 1.5
/** A bullet that passes within this many pixels of the ship counts as grazed. */
const GRAZE = 20

export type Mover = Point & { vx: number; vy: number }
export type Ship = Mover & { inv: number; shield: boolean; power: number; cool: number }
export type Bullet = Mover & { r: number; grazed: boolean }

export type ItemKind = 'P' | 'S' | 'R' | 'B' | '+'
export const ITEMS: Record<ItemKind, { col: string; label: string }> = {
  P: { col: '#ff9f43', label: 'POWER UP' },
  S: { col: '#48dbfb', label: 'SHIELD' },
  R: { col: '#ffeaa7', label: 'RAPID FIRE' },
  B: { col: '#ff6b81', label: 'BOMB +1' },
  '+': { col: '#2ed573', label: '1-UP' },
}
export type Item = Point & { kind: ItemKind; t: number }

export type Boss = Point & {
  hp: number
  max: number
  t: number
  /** The last volley: 1 fan, 2 twin, 3 spray, 0 ring. */
  phase: number
  fireT: number
  /** 1 for the first mothership, 2 for the next … */
  tier: number
  raged: boolean
  flash: number
}

export type Game = {
  me: Ship
  lives: number
  bombs: number
  score: number
  /** How many lives the score has earned since the last award. */
  lifeMark: (score: number) => number
  wave: number
  pending: Arrival[]
  enemies: Enemy[]
  boss?: Boss
  shots: Mover[]
  ebullets: Bullet[]
  items: Item[]
  /** Seconds until the next wave, counted once nobody is left. */
  waveDelay: number
  /** Kills in a row, and the seconds they still count. */
  chain: number
  chainT: number
  /** Seconds left of rapid fire, and of the smart bomb's shock. */
  rapid: number
  bombFx: number
  hitThisWave: boolean
  grazes: number
  t: number
  over: boolean
  /** What happened since the caller last emptied the list. */
  events: Event[]
}

export type Event =
  | { kind: 'wave' | 'extra life' | 'shielded' | 'hurt' | 'volley' | 'gunship fired' | 'enraged' | 'over' }
  | { kind: 'spark' | 'boss spark'; at: Point }
  | { kind: 'kill'; enemy: Enemy; points: number; chain: number }
  | { kind: 'graze'; at: Point }
  | { kind: 'caught'; item: Item; points: number }
  | { kind: 'bomb'; bullets: Point[] }
  | { kind: 'cleared'; points: number; perfect: boolean }
  | { kind: 'boss down'; at: Point; points: number; noHit: number }

/** Each from -1 to 1. */
export type Hands = { dx: number; dy: number }

export const multiplier = (chain: number) => Math.min(8, 1 + Math.floor(chain / 5))
export const enraged = ({ hp, max }: Boss) => hp < 0.4 * max

const lucky = ({ rand }: Chance, odds: number) => rand(0, 1) < odds

export function newGame(chance: Chance): Game {
  const game: Game = {
    me: { x: W / 2, y: H - 100, vx: 0, vy: 0, inv: 2, shield: false, power: 1, cool: 0 },
    lives: 3,
    bombs: 2,
    score: 0,
    lifeMark: makeLifeMark(30000),
    wave: 0,
    pending: [],
    enemies: [],
    shots: [],
    ebullets: [],
    items: [],
    waveDelay: PAUSE,
    chain: 0,
    chainT: 0,
    rapid: 0,
    bombFx: 0,
    hitThisWave: false,
    grazes: 0,
    t: 0,
    over: false,
    events: [],
  }
  nextWave(game, chance)
  return game
}

export function nextWave(game: Game, chance: Chance) {
  const wave = ++game.wave
  game.hitThisWave = false
  if (isBossWave(wave)) {
    const hp = 160 + 32 * wave
    const start = { x: W / 2, y: -140, hp, max: hp, t: 0, phase: 0, fireT: 1.5, tier: wave / 5 }
    game.boss = { ...start, raged: false, flash: 0 }
  } else game.pending = muster(wave, chance)
  game.events.push({ kind: 'wave' })
}

/** Lets `dt` seconds pass, at most a sixtieth. */
export function step(game: Game, dt: number, hands: Hands, chance: Chance) {
  if (game.over) return
  countDown(game, dt)
  fly(game.me, dt, hands)
  fire(game)
  for (const arrival of game.pending) arrival.delay -= dt
  game.enemies.push(...game.pending.filter(({ delay }) => delay <= 0).map(({ enemy }) => enemy))
  game.pending = game.pending.filter(({ delay }) => delay > 0)
  paceWaves(game, dt, chance)
  for (const shot of game.shots) drift(shot, dt)
  game.shots = game.shots.filter(({ x, y }) => y > -20 && x > -20 && x < W + 20)
  for (const enemy of [...game.enemies]) {
    moveEnemy(game, enemy, dt, chance)
    meetEnemy(game, enemy, dt, chance)
  }
  if (game.boss) moveBoss(game, game.boss, dt)
  if (game.boss) meetBoss(game, game.boss, chance)
  moveBullets(game, dt)
  moveItems(game, dt)
}

function drift(o: Mover, dt: number) {
  o.x += o.vx * dt
  o.y += o.vy * dt
}

function countDown(game: Game, dt: number) {
  const { me } = game
  game.t += dt
  for (const clock of ['chainT', 'rapid', 'bombFx'] as const) game[clock] = Math.max(0, game[clock] - dt)
  if (game.chainT === 0) game.chain = 0
  me.inv = Math.max(0, me.inv - dt)
  // What a frame was late for the last volley shortens the next wait: the same rate of fire at any frame rate.
  me.cool = Math.max(0, me.cool) - dt
}

function paceWaves(game: Game, dt: number, chance: Chance) {
  if (game.pending.length || game.enemies.length || game.boss) return
  if (game.waveDelay === PAUSE && !isBossWave(game.wave)) {
    const points = 100 * game.wave * (game.hitThisWave ? 1 : 3)
    game.events.push({ kind: 'cleared', points, perfect: !game.hitThisWave })
    award(game, points)
  }
  game.waveDelay -= dt
  if (game.waveDelay > 0) return
  game.waveDelay = PAUSE
  nextWave(game, chance)
}

/** Points that may earn a life. Those for grazing and catching only count towards it at the next award. */
function award(game: Game, points: number) {
  game.score += points
  const earned = game.lifeMark(game.score)
  if (!earned) return
  game.lives = Math.min(MOST_LIVES, game.lives + earned)
  game.events.push({ kind: 'extra life' })
}

// The ship

export function moveTo(me: Ship, x: number, y: number) {
  me.x = clamp(x, 16, W - 16)
  me.y = clamp(y, 40, H - 24)
}

function fly(me: Ship, dt: number, { dx, dy }: Hands) {
  const share = closing(14, dt)
  me.vx += (SPEED * dx - me.vx) * share
  me.vy += (SPEED * dy - me.vy) * share
  if (dx || dy || Math.max(Math.abs(me.vx), Math.abs(me.vy)) > 1) moveTo(me, me.x + me.vx * dt, me.y + me.vy * dt)
}

/**
 * The shots of a volley: how many pixels beside the ship's middle each one starts, its angle from straight up, and the
 * power level from which it is fired.
 */
const VOLLEY = [
  { power: 2, dx: -7, a: 0 },
  { power: 2, dx: 7, a: 0 },
  { power: 3, dx: -12, a: -0.15 },
  { power: 3, dx: 12, a: 0.15 },
  { power: 4, dx: 0, a: 0 },
  { power: 5, dx: -16, a: -0.32 },
  { power: 5, dx: 16, a: 0.32 },
]
const SINGLE = [{ power: 1, dx: 0, a: 0 }]

function fire({ me, shots, rapid }: Game) {
  if (me.cool > 0) return
  me.cool += rapid > 0 ? 0.065 : 0.12
  for (const { power, dx, a } of me.power === 1 ? SINGLE : VOLLEY) {
    if (power > me.power) continue
    shots.push({ x: me.x + dx, y: me.y - 18, vx: 820 * Math.sin(a), vy: -820 * Math.cos(a) })
  }
}

function hurt(game: Game) {
  const { me } = game
  if (me.inv > 0 || game.over) return
  if (me.shield) {
    me.shield = false
    me.inv = 1
    game.events.push({ kind: 'shielded' })
    return
  }
  game.lives--
  me.inv = 2.5
  me.power = Math.max(1, me.power - 1)
  game.ebullets = []
  game.chain = game.chainT = game.rapid = 0
  game.hitThisWave = true
  game.bombs = Math.max(2, game.bombs)
  game.events.push({ kind: 'hurt' })
  if (game.lives > 0) return
  game.over = true
  game.events.push({ kind: 'over' })
}

export function useBomb(game: Game, chance: Chance) {
  const { me, boss } = game
  if (!game.bombs || game.over) return
  game.bombs--
  game.bombFx = BOMB_TIME
  me.inv = Math.max(me.inv, 0.8)
  game.events.push({ kind: 'bomb', bullets: game.ebullets })
  game.ebullets = []
  for (const enemy of [...game.enemies]) {
    enemy.hp -= 8
    if (isDead(enemy)) killEnemy(game, enemy, chance)
  }
  if (!boss || boss.y <= 0) return
  boss.hp -= Math.round(0.08 * boss.max)
  boss.flash = 0.2
}

// Enemies

/** Ramming takes fractions of a hit point: with less than half of one an enemy is dead. */
const isDead = ({ hp }: Enemy) => hp < 0.5

function aimed({ me, ebullets }: Game, x: number, y: number, speed: number, off = 0) {
  const a = Math.atan2(me.y - y, me.x - x) + off
  ebullets.push({ x, y, vx: speed * Math.cos(a), vy: speed * Math.sin(a), r: 5, grazed: false })
}

/**
 * Enemies that shoot now and then: the chance a second, the share of the screen's height below which they stop, and the
 * bullet's speed.
 */
const SNIPERS = {
  swoop: { rate: 0.25, until: 0.6, speed: 220 },
  weave: { rate: 0.2, until: 0.6, speed: 240 },
  split: { rate: 0.35, until: 0.55, speed: 210 },
}

function moveEnemy(game: Game, enemy: Enemy, dt: number, chance: Chance) {
  const { me, wave } = game
  enemy.t += dt
  enemy.flash -= dt
  const { type, t } = enemy
  switch (type) {
    case 'swoop':
      enemy.y = -30 + 140 * t
      enemy.x = W / 2 + enemy.side * Math.sin(1.6 * t) * (W / 2 - 50)
      break
    case 'weave':
      enemy.y += 120 * dt
      enemy.x = enemy.x0 + 90 * Math.sin(3 * t)
      break
    case 'split':
      enemy.y += 70 * dt
      enemy.x += 60 * Math.sin(1.5 * t) * dt
      break
    case 'dive':
      if (t < 1.2) enemy.y += 160 * dt
      else if (!enemy.locked) {
        const k = 320 / (apart(me, enemy) || 1)
        Object.assign(enemy, { locked: true, vx: k * (me.x - enemy.x), vy: k * (me.y - enemy.y) })
        aimed(game, enemy.x, enemy.y, 260)
      }
      drift(enemy, dt)
      break
    case 'shard':
      drift(enemy, dt)
      if (enemy.x < 14 || enemy.x > W - 14) {
        enemy.vx *= -1
        enemy.x = clamp(enemy.x, 14, W - 14)
      }
      break
    case 'tank':
      enemy.y += (enemy.y < 160 ? 90 : 25) * dt
      enemy.x += 40 * Math.sin(t) * dt
      enemy.fireT -= dt
      if (enemy.fireT > 0 || enemy.y >= 0.65 * H) break
      enemy.fireT = Math.max(0.8, 1.8 - 0.05 * wave)
      for (const off of [-0.25, 0, 0.25]) aimed(game, enemy.x, enemy.y + 10, 230, off)
      game.events.push({ kind: 'gunship fired' })
  }
  if (type !== 'swoop' && type !== 'weave' && type !== 'split') return
  const { rate, until, speed } = SNIPERS[type]
  if (enemy.y <= 40 || enemy.y >= until * H) return
  if (lucky(chance, dt * rate * Math.min(2.5, 1 + 0.08 * wave))) aimed(game, enemy.x, enemy.y, speed)
}

function meetEnemy(game: Game, enemy: Enemy, dt: number, chance: Chance) {
  const { x, y } = enemy
  const { r } = KINDS[enemy.type]
  game.shots = game.shots.filter(shot => {
    if (isDead(enemy) || Math.abs(shot.x - x) >= r || Math.abs(shot.y - y) >= r + 6) return true
    enemy.hp--
    enemy.flash = 0.06
    if (lucky(chance, 0.4)) game.events.push({ kind: 'spark', at: shot })
    return false
  })
  if (!isDead(enemy) && apart(enemy, game.me) < r + 8) {
    hurt(game)
    // Three hit points in a sixtieth of a second.
    enemy.hp -= 180 * dt
  }
  if (isDead(enemy)) killEnemy(game, enemy, chance)
  // A diver that locked on to a ship above it leaves through the top.
  else if (y > H + 50 || y < -80 || x < -80 || x > W + 80) game.enemies.splice(game.enemies.indexOf(enemy), 1)
}

function killEnemy(game: Game, enemy: Enemy, chance: Chance) {
  const { type, x, y } = enemy
  game.enemies.splice(game.enemies.indexOf(enemy), 1)
  game.chain++
  game.chainT = CHAIN_TIME
  const points = KINDS[type].pts * multiplier(game.chain)
  game.events.push({ kind: 'kill', enemy, points, chain: game.chain })
  award(game, points)
  if (type === 'split') {
    for (const side of [-1, 1]) game.enemies.push(makeEnemy('shard', x + 10 * side, y, 1, { vx: 170 * side, vy: 150 }))
  }
  if (!lucky(chance, type === 'tank' ? 0.35 : 0.06)) return
  const u = chance.rand(0, 1)
  const kind = u < 0.42 ? 'P' : u < 0.62 ? 'S' : u < 0.78 ? 'R' : u < 0.91 ? 'B' : '+'
  game.items.push({ x: clamp(x, 20, W - 20), y, kind, t: 0 })
}

// The mothership

function moveBoss(game: Game, boss: Boss, dt: number) {
  boss.t += dt
  boss.flash -= dt
  if (boss.y < 130) {
    boss.y += 60 * dt
    return
  }
  boss.x = W / 2 + Math.sin(0.7 * boss.t) * (W / 2 - 110)
  if (enraged(boss) && !boss.raged) {
    boss.raged = true
    game.events.push({ kind: 'enraged' })
  }
  boss.fireT -= dt
  if (boss.fireT > 0) return
  boss.phase = (boss.phase + 1) % 4
  boss.fireT += enraged(boss) ? 0.55 : 0.85
  shootVolley(game, boss)
  game.events.push({ kind: 'volley' })
}

function shootVolley(game: Game, boss: Boss) {
  const { x, y, t, tier, phase } = boss
  const rage = enraged(boss)
  const shoot = (from: number, a: number, speed: number, r: number) =>
    game.ebullets.push({ x, y: from, vx: speed * Math.cos(a), vy: speed * Math.sin(a), r, grazed: false })
  if (phase === 1) for (const off of [-0.36, -0.18, 0, 0.18, 0.36]) aimed(game, x, y + 40, 260, off)
  if (phase === 2) for (const side of [-70, 70]) aimed(game, x + side, y + 20, 300)
  if (phase === 3 && (tier > 1 || rage)) {
    for (let j = 0; j < 8; j++) shoot(y + 30, Math.PI / 2 + 0.9 * Math.sin(3 * t + j), 200, 4)
  }
  if (phase > 0) return
  const n = rage ? 20 : 14
  for (let i = 0; i < n; i++) shoot(y, (TAU * i) / n + t, 160 + 15 * tier, 6)
}

function meetBoss(game: Game, boss: Boss, chance: Chance) {
  const { x, y, tier } = boss
  const within = (o: Point, dx: number, dy: number) => Math.abs(o.x - x) < dx && Math.abs(o.y - y) < dy
  game.shots = game.shots.filter(shot => {
    if (y <= 0 || boss.hp <= 0 || !within(shot, 95, 45)) return true
    boss.hp--
    boss.flash = 0.05
    if (lucky(chance, 0.3)) game.events.push({ kind: 'boss spark', at: shot })
    return false
  })
  if (within(game.me, 90, 40)) hurt(game)
  if (boss.hp > 0) return
  const noHit = game.hitThisWave ? 0 : 2000 * tier
  game.events.push({ kind: 'boss down', at: { x, y }, points: 5000 * tier, noHit })
  award(game, 5000 * tier + noHit)
  for (const [i, kind] of (['P', 'B', '+'] as const).entries()) game.items.push({ x: x + 40 * (i - 1), y, kind, t: 0 })
  game.boss = undefined
  game.ebullets = []
}

// What flies

function moveBullets(game: Game, dt: number) {
  const { me } = game
  let hit = false
  game.ebullets = game.ebullets.filter(bullet => {
    drift(bullet, dt)
    const { x, y, r } = bullet
    const d = apart(bullet, me)
    if (d < r + 3) {
      hit = true
      return false
    }
    if (!bullet.grazed && d < r + GRAZE && me.inv <= 0 && !game.over) {
      bullet.grazed = true
      game.grazes++
      game.score += 25
      game.events.push({ kind: 'graze', at: { x: me.x + 0.6 * (x - me.x), y: me.y + 0.6 * (y - me.y) } })
    }
    return x > -10 && x < W + 10 && y > -10 && y < H + 10
  })
  if (hit) hurt(game)
}

function moveItems(game: Game, dt: number) {
  const { me } = game
  game.items = game.items.filter(item => {
    item.t += dt
    item.y += 100 * dt
    item.x += 40 * Math.sin(3 * item.t) * dt
    if (apart(item, me) < 90) {
      const share = closing(4, dt)
      item.x += (me.x - item.x) * share
      item.y += (me.y - item.y) * share
    }
    if (apart(item, me) >= 28 || game.over) return item.y < H + 20
    take(game, item)
    return false
  })
}

function take(game: Game, item: Item) {
  const { me } = game
  const points = item.kind === 'P' && me.power === MOST_POWER ? 1000 : 0
  game.events.push({ kind: 'caught', item, points })
  if (points) award(game, points)
  else if (item.kind === 'P') me.power++
  if (item.kind === 'S') me.shield = true
  if (item.kind === 'R') game.rapid = RAPID_TIME
  if (item.kind === 'B') game.bombs = Math.min(MOST_BOMBS, game.bombs + 1)
  if (item.kind === '+') game.lives = Math.min(MOST_LIVES, game.lives + 1)
  game.score += 50
}
