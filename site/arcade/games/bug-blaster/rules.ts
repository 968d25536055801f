import type { Helpers } from '../../contract'
import type { Point } from '../../kit/basics/geometry'
import { clamp } from '../../kit/basics/number'
import { type Capsule, fall, type PowerUps } from '../../kit/play/capsule'
import { makeLifeMark } from '../../kit/play/lives'
import { closing } from '../../kit/play/pace'

/** Pixels a cell. */
export const S = 20
export const COLS = 40
export const ROWS = 30
export const W = COLS * S
export const H = ROWS * S
/** The first row of the garden, the only rows where the ship moves. */
export const ZONE = ROWS - 6
export const POWER_TIME = 10
export const MUZZLE = 0.06
/** Hits that a mushroom takes. */
const FRESH = 4
const MOST_LIVES = 6
/** Seconds between the last segment of a wave and the first of the next. */
const CLEAR_PAUSE = 1.2

export type Letter = 'R' | 'T' | 'S' | 'N'
export const PU: PowerUps<Letter> = {
  R: { col: '#ff9f43', label: 'RAPID' },
  T: { col: '#ff6b81', label: 'TRIPLE' },
  S: { col: '#48dbfb', label: 'SHIELD' },
  N: { col: '#ff9ff3', label: 'NOVA' },
}

export type Shroom = Point & {
  hp: number
  gold: boolean
  /** Seconds left of the wobble after a hit, and seconds since it came up. */
  hitT: number
  age: number
}

/** On a cell, coming from the cell (px, py). Every segment finds its way by itself. */
export type Segment = Point & { px: number; py: number; dx: 1 | -1; vy: 1 | -1 }
/** Head first. */
export type Chain = Segment[]

/** `dead`: seconds until the next ship; `inv`: seconds in which nothing harms it; `aim`: where the pointer sends it. */
export type Ship = Point & { dead: number; inv: number; shield: boolean; vx: number; vy: number; aim?: Point }
export type Bullet = Point & { vx: number }
export type Spider = Point & { vx: number; vy: number }
export type Flea = Point & { vy: number; hp: number; lastRow: number }

export type Game = {
  wave: number
  lives: number
  score: number
  /** By `key` of their cell. */
  shrooms: Map<number, Shroom>
  chains: Chain[]
  me: Ship
  bullets: Bullet[]
  spider?: Spider
  /** Seconds to the next spider. */
  spiderT: number
  flea?: Flea
  caps: Capsule<Letter>[]
  /** Seconds gathered towards the bug's next step, and seconds a step takes. */
  stepT: number
  stepDur: number
  power?: 'R' | 'T'
  powerT: number
  /** Segments hit in a row, the seconds they still count, and heads hit in a row. */
  combo: number
  comboT: number
  headStreak: number
  t: number
  muzzle: number
  /** Seconds that this wave's bug has lived. */
  waveT: number
  /** Seconds since the wave was cleared. */
  clearT?: number
  livesFor: (score: number) => number
  over: boolean
  /** What happened since the caller last emptied the list. */
  events: Event[]
}

export type Event =
  | { kind: 'wave' | 'fired' | 'life' | 'shielded' | 'died' }
  | { kind: 'segment'; at: Point; head: boolean; points: number; times: number; streak: number }
  | { kind: 'shroom hit' | 'flea hit' | 'weeded'; at: Point }
  | { kind: 'shroom gone'; at: Point; gold: boolean }
  | { kind: 'spider' | 'flea'; at: Point; points: number }
  | { kind: 'caught'; at: Point; type: Letter }
  | { kind: 'nova' | 'restored'; points: number }
  | { kind: 'cleared'; points: number; speed: number }
  | { kind: 'over'; text: string }

/** What the player holds: a way along both axes, and the trigger. */
export type Hands = Point & { fire: boolean }
export type Chance = Pick<Helpers, 'rand' | 'randInt'>

export const key = (x: number, y: number) => x + COLS * y
/** The middle of a cell, in pixels; for columns and rows alike. */
export const mid = (cell: number) => S * cell + S / 2
/** What the combo multiplies the points of a segment with. */
export const multiplier = (combo: number) => Math.min(5, 1 + Math.floor(combo / 3))

const near = (a: Point, b: Point, dx: number, dy: number) => Math.abs(a.x - b.x) < dx && Math.abs(a.y - b.y) < dy
const shroomAt = ({ shrooms }: Game, x: number, y: number) => shrooms.get(key(Math.floor(x / S), Math.floor(y / S)))

export function newGame(chance: Chance): Game {
  const game: Game = {
    wave: 0,
    lives: 3,
    score: 0,
    shrooms: new Map(),
    chains: [],
    me: { x: W / 2, y: H - 30, dead: 0, inv: 0, shield: false, vx: 0, vy: 0 },
    bullets: [],
    spiderT: 6,
    caps: [],
    stepT: 0,
    stepDur: 0,
    powerT: 0,
    combo: 0,
    comboT: 0,
    headStreak: 0,
    t: 0,
    muzzle: 0,
    waveT: 0,
    livesFor: makeLifeMark(12000),
    over: false,
    events: [],
  }
  for (let i = 0; i < 50; i++) addShroom(game, chance.randInt(0, COLS - 1), chance.randInt(3, 23), chance)
  nextWave(game, chance)
  return game
}

/** The first two rows and the last stay free. */
export function addShroom({ shrooms }: Game, x: number, y: number, { rand }: Chance) {
  if (y < 2 || y > ROWS - 2 || x < 0 || x >= COLS) return
  shrooms.set(key(x, y), { x, y, hp: FRESH, gold: rand(0, 1) < 0.06, hitT: 0, age: 0 })
}

/** The mushrooms carry over. */
export function nextWave(game: Game, chance: Chance) {
  const wave = ++game.wave
  game.stepDur = Math.max(0.032, 0.085 - 0.0045 * Math.min(wave, 12))
  game.waveT = 0
  newBug(game, 12 - Math.min(wave - 1, 5), chance)
  game.events.push({ kind: 'wave' })
}

/** One chain enters along the top row; later waves send single heads with it. */
export function newBug(game: Game, length: number, { rand, randInt }: Chance) {
  // The top row holds no more than this.
  const len = Math.min(length, COLS - 1)
  const segment = (x: number, dx: 1 | -1): Segment => ({ x, y: 0, px: x, py: 0, dx, vy: 1 })
  const head = randInt(len, COLS - 1)
  game.chains = [Array.from({ length: len }, (_, i) => segment(head - i, 1))]
  for (let i = 0; i < Math.min(game.wave - 1, 5); i++) {
    game.chains.push([segment(randInt(0, COLS - 1), rand(0, 1) < 0.5 ? 1 : -1)])
  }
}

function gain(game: Game, points: number) {
  game.score += points
  for (let earned = game.livesFor(game.score); earned > 0; earned--) {
    game.lives = Math.min(game.lives + 1, MOST_LIVES)
    game.events.push({ kind: 'life' })
  }
}

/** Lets `dt` seconds pass, at most a sixtieth. */
export function step(game: Game, dt: number, hands: Hands, chance: Chance) {
  if (game.over) return
  const { me } = game
  countDown(game, dt)
  if (me.dead > 0) {
    me.dead -= dt
    if (me.dead > 0) return
    if (game.lives > 0) return respawn(game, chance)
    game.over = true
    game.events.push({ kind: 'over', text: `The bugs overran you on wave ${game.wave}` })
    return
  }
  me.inv = Math.max(0, me.inv - dt)
  game.powerT = Math.max(0, game.powerT - dt)
  if (game.powerT === 0) game.power = undefined
  moveShip(me, dt, hands)
  if (hands.fire) fire(game)
  crawl(game, dt, chance)
  moveBullets(game, dt, chance)
  if (moveSpider(game, dt, chance) || moveFlea(game, dt, chance)) return loseLife(game)
  catchCapsules(game, dt)
  if (me.inv <= 0 && game.chains.some(chain => chain.some(s => near(segPos(game, s), me, 15, 15)))) {
    return loseLife(game)
  }
  if (!game.chains.length) finishWave(game, dt, chance)
}

function countDown(game: Game, dt: number) {
  game.t += dt
  game.muzzle = Math.max(0, game.muzzle - dt)
  game.comboT = Math.max(0, game.comboT - dt)
  if (game.comboT === 0) game.combo = 0
  if (game.chains.length) game.waveT += dt
  for (const shroom of game.shrooms.values()) {
    shroom.hitT = Math.max(0, shroom.hitT - dt)
    shroom.age += dt
  }
}

function finishWave(game: Game, dt: number, chance: Chance) {
  if (game.clearT === undefined) {
    const points = 250 * game.wave
    const speed = 5 * Math.max(0, Math.round(10 * (30 - game.waveT)))
    game.clearT = 0
    game.events.push({ kind: 'cleared', points, speed })
    gain(game, points + speed)
  }
  game.clearT += dt
  if (game.clearT <= CLEAR_PAUSE) return
  game.clearT = undefined
  nextWave(game, chance)
}

// The ship

function moveShip(me: Ship, dt: number, hands: Hands) {
  const e = closing(18, dt)
  if (hands.x || hands.y) {
    me.aim = undefined
    me.vx += (300 * hands.x - me.vx) * e
    me.vy += (300 * hands.y - me.vy) * e
  } else {
    me.vx *= 1 - e
    me.vy *= 1 - e
  }
  if (me.aim) {
    const dx = me.aim.x - me.x
    const dy = me.aim.y - me.y
    const far = Math.hypot(dx, dy)
    const way = far > 2 ? Math.min(far, 460 * dt) / far : 0
    me.x += dx * way
    me.y += dy * way
  } else if (hands.x || hands.y || Math.max(Math.abs(me.vx), Math.abs(me.vy)) > 5) {
    me.x += me.vx * dt
    me.y += me.vy * dt
  }
  me.x = clamp(me.x, 10, W - 10)
  me.y = clamp(me.y, ZONE * S + 10, H - 12)
}

/** Shoots, unless too many bullets are in flight or one is still close to the ship. */
export function fire(game: Game) {
  const { me, bullets, power } = game
  if (me.dead > 0 || bullets.length >= (power === 'R' ? 3 : 1)) return
  if (bullets.some(({ y }) => y > me.y - 70)) return
  for (const vx of power === 'T' ? [0, -260, 260] : [0]) bullets.push({ x: me.x, y: me.y - 14, vx })
  game.muzzle = MUZZLE
  game.events.push({ kind: 'fired' })
}

/** Every fatal contact comes here; a held shield takes one. */
function loseLife(game: Game) {
  const { me } = game
  if (me.inv > 0) return
  if (me.shield) {
    me.shield = false
    me.inv = 1.2
    game.events.push({ kind: 'shielded' })
    return
  }
  game.lives--
  Object.assign(me, { dead: 2, vx: 0, vy: 0 })
  game.bullets = []
  game.spider = game.flea = game.power = undefined
  game.spiderT = 5
  game.powerT = game.combo = game.headStreak = 0
  game.events.push({ kind: 'died' })
}

/** Damaged mushrooms heal, and what was left of the bug comes from the top as one. */
function respawn(game: Game, chance: Chance) {
  const damaged = [...game.shrooms.values()].filter(({ hp }) => hp < FRESH)
  for (const shroom of damaged) shroom.hp = FRESH
  if (damaged.length) {
    game.events.push({ kind: 'restored', points: 5 * damaged.length })
    gain(game, 5 * damaged.length)
  }
  newBug(game, Math.max(1, game.chains.flat().length), chance)
  Object.assign(game.me, { x: W / 2, y: H - 30, dead: 0, inv: 1.5 })
}

// The bug

function crawl(game: Game, dt: number, chance: Chance) {
  game.stepT += dt
  while (game.stepT >= game.stepDur) {
    game.stepT -= game.stepDur
    for (const segment of game.chains.flat()) stepSeg(game, segment, chance)
  }
}

/** Straight on; where it can't go on, and now and then in the garden, a row further and back the other way. */
function stepSeg({ shrooms }: Game, s: Segment, { rand }: Chance) {
  s.px = s.x
  s.py = s.y
  const next = s.x + s.dx
  const blocked = next < 0 || next >= COLS || shrooms.has(key(next, s.y))
  if (!blocked && !(s.y >= ZONE && rand(0, 1) < 0.02)) {
    s.x = next
    return
  }
  if (s.y === ROWS - 1) s.vy = -1
  else if (s.y <= ZONE) s.vy = 1
  s.y += s.vy
  s.dx = s.dx > 0 ? -1 : 1
}

/** Where a segment is between its cells, in pixels. */
export function segPos({ stepT, stepDur }: Game, s: Segment): Point {
  const f = stepT / stepDur
  return { x: mid(s.px + (s.x - s.px) * f), y: mid(s.py + (s.y - s.py) * f) }
}

// Bullets

function moveBullets(game: Game, dt: number, chance: Chance) {
  // In three short steps, so that a bullet stops at the edge of what it hits.
  for (let part = 0; part < 3; part++) {
    game.bullets = game.bullets.filter(bullet => {
      bullet.x += (bullet.vx * dt) / 3
      bullet.y -= (1000 * dt) / 3
      const outside = bullet.y < 0 || bullet.x < 0 || bullet.x > W
      return !(
        outside ||
        hitShroom(game, bullet, chance) ||
        hitBug(game, bullet, chance) ||
        hitVisitor(game, bullet, chance)
      )
    })
  }
}

function hitShroom(game: Game, bullet: Bullet, chance: Chance): boolean {
  const shroom = shroomAt(game, bullet.x, bullet.y)
  if (!shroom) return false
  const at = { x: mid(shroom.x), y: mid(shroom.y) }
  shroom.hp--
  shroom.hitT = 0.15
  game.events.push({ kind: 'shroom hit', at })
  if (shroom.hp > 0) return true
  game.shrooms.delete(key(shroom.x, shroom.y))
  game.events.push({ kind: 'shroom gone', at, gold: shroom.gold })
  if (shroom.gold) game.caps.push({ ...at, type: (['R', 'T', 'S', 'N'] as const)[chance.randInt(0, 3)] })
  gain(game, 1)
  return true
}

/** The segment that is hit becomes a mushroom; what was behind it is a bug of its own. */
function hitBug(game: Game, bullet: Bullet, chance: Chance): boolean {
  for (const chain of game.chains) {
    const i = chain.findIndex(s => near(segPos(game, s), bullet, 11, 12))
    if (i < 0) continue
    const at = segPos(game, chain[i])
    const head = i === 0
    game.combo++
    game.comboT = 0.8
    game.headStreak = head ? game.headStreak + 1 : 0
    const times = multiplier(game.combo)
    const points = (head ? 100 : 10) * times
    const streak = game.headStreak
    game.events.push({ kind: 'segment', at, head, points, times, streak })
    gain(game, points + (streak > 1 ? 50 * streak : 0))
    addShroom(game, clamp(Math.round((at.x - S / 2) / S), 0, COLS - 1), Math.round((at.y - S / 2) / S), chance)
    const parts = [chain.slice(0, i), chain.slice(i + 1)].filter(part => part.length)
    game.chains = [...game.chains.filter(other => other !== chain), ...parts]
    return true
  }
  return false
}

function hitVisitor(game: Game, bullet: Bullet, { rand }: Chance): boolean {
  const { spider, flea, me } = game
  if (spider && near(spider, bullet, 18, 14)) {
    const apart = Math.abs(spider.y - me.y)
    const points = apart < 60 ? 900 : apart < 120 ? 600 : 300
    game.spider = undefined
    game.spiderT = rand(4, 9)
    game.events.push({ kind: 'spider', at: spider, points })
    gain(game, points)
    return true
  }
  if (!flea || !near(flea, bullet, 12, 14)) return false
  if (--flea.hp > 0) {
    flea.vy *= 2
    game.events.push({ kind: 'flea hit', at: flea })
    return true
  }
  game.flea = undefined
  game.events.push({ kind: 'flea', at: flea, points: 200 })
  gain(game, 200)
  return true
}

// Visitors. Each function is true when its visitor touches the ship.

function moveSpider(game: Game, dt: number, { rand }: Chance): boolean {
  game.spiderT -= dt
  if (!game.spider && game.spiderT <= 0) {
    const side = rand(0, 1) < 0.5 ? 1 : -1
    game.spider = { x: side > 0 ? -20 : W + 20, y: H - 80, vx: side * (110 + 10 * game.wave), vy: 160 }
  }
  const { spider } = game
  if (!spider) return false
  spider.x += spider.vx * dt
  spider.y += spider.vy * dt
  const top = ZONE * S - 40
  if (spider.y > H - 12 || spider.y < top) {
    spider.vy *= -rand(0.8, 1.2)
    spider.y = clamp(spider.y, top, H - 12)
  }
  if (rand(0, 1) < 1.5 * dt) spider.vy *= -1
  const eaten = shroomAt(game, spider.x, spider.y)
  if (eaten) game.shrooms.delete(key(eaten.x, eaten.y))
  if (spider.x < -40 || spider.x > W + 40) {
    game.spider = undefined
    game.spiderT = rand(4, 9)
  }
  return near(spider, game.me, 18, 14)
}

/** Falls when the garden is nearly bare, and plants as it goes. */
function moveFlea(game: Game, dt: number, chance: Chance): boolean {
  if (!game.flea && game.wave > 1 && chance.rand(0, 1) < 0.4 * dt) {
    const inGarden = [...game.shrooms.values()].filter(({ y }) => y >= ZONE)
    const x = mid(chance.randInt(0, COLS - 1))
    if (inGarden.length < 4) game.flea = { x, y: -10, vy: 260 + 10 * game.wave, hp: 2, lastRow: -1 }
  }
  const { flea } = game
  if (!flea) return false
  flea.y += flea.vy * dt
  const row = Math.floor(flea.y / S)
  if (row !== flea.lastRow && chance.rand(0, 1) < 0.25) addShroom(game, Math.floor(flea.x / S), row, chance)
  flea.lastRow = row
  if (flea.y > H + 20) game.flea = undefined
  return near(flea, game.me, 14, 16)
}

// Capsules

function catchCapsules(game: Game, dt: number) {
  const { me } = game
  for (const { x, y, type } of fall(game.caps, 90 * dt, H + 20, capsule => near(capsule, me, 20, 20))) {
    if (type === 'S') me.shield = true
    else if (type === 'N') nova(game)
    else Object.assign(game, { power: type, powerT: POWER_TIME })
    game.events.push({ kind: 'caught', at: { x, y }, type })
  }
}

/** Clears the garden and the row above it. */
function nova(game: Game) {
  const weeds = [...game.shrooms.values()].filter(({ y }) => y >= ZONE - 1)
  for (const { x, y } of weeds) {
    game.shrooms.delete(key(x, y))
    game.events.push({ kind: 'weeded', at: { x: mid(x), y: mid(y) } })
  }
  game.events.push({ kind: 'nova', points: 10 * weeds.length })
  gain(game, 10 * weeds.length)
}
