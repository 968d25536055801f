import type { Helpers } from '../../contract'
import type { Point } from '../../kit/basics/geometry'
import { clamp, TAU } from '../../kit/basics/number'
import { follow, type Trail } from '../../kit/paint/light'
import { makeLifeMark } from '../../kit/play/lives'
import { closing } from '../../kit/play/pace'

export const W = 800
export const H = 600
/** The ground line, the lowest point to aim at, and where interceptors leave their battery. */
export const GY = H - 40
const AIM_FLOOR = GY - 34
export const MUZZLE = GY - 22
/** Seconds of the pause after a wave, and of a blast. */
export const BREAK = 3
const BLAST_TIME = 1.6
const FULL = 10
const MOST = 14
const CITY_STEP = 10000
/** Pixels a second of the crosshair under a held arrow key. */
const CROSS_SPEED = 520
/** How far from its middle a bomber or a crate is still touched by a blast. */
const BODY = 14

export type City = {
  x: number
  alive: boolean
  /** For each window, whether it is lit. */
  win: boolean[]
}
export type Base = { x: number; alive: boolean; ammo: number }

export type Missile = Point & {
  /** Where it was launched. */
  sx: number
  sy: number
  /** The x of its straight course, round which a weaving missile sways. */
  bx: number
  vx: number
  vy: number
  /** Will still split. */
  split: boolean
  weave: boolean
  /** The phase of its sway, in radians. */
  ph: number
  trail: Trail
}

export type Interceptor = Point & {
  sx: number
  sy: number
  tx: number
  ty: number
  vx: number
  vy: number
  big: boolean
}

/** `t`: its age. `chain`: what the kills of a friendly blast count for; a hostile one harms nothing in the air. */
export type Blast = Point & { t: number; max: number; chain?: number }
/** `drop`: seconds to its next missile. */
export type Bomber = Point & { vx: number; drop: number }
/** `ph`: its age in seconds, by which it sways. */
export type Crate = Point & { ph: number; kind: 'ammo' | 'mega' }

export type Summary = {
  ammo: number
  alive: number
  bonus: number
  /** The part of the bonus that was paid for six standing cities. */
  perfect: number
  rebuilt: boolean
  chain: number
}

export type Game = {
  score: number
  wave: number
  multiplier: number
  /** Missiles of this wave still to come, and seconds to the next salvo. */
  toLaunch: number
  launchT: number
  /** Seconds left of the pause after a wave; 0 while a wave runs. */
  between: number
  summary?: Summary
  cities: City[]
  bases: Base[]
  /** Spare cities. `earned` tells how many a new score brings. */
  spare: number
  earned: (score: number) => number
  cross: Point
  /** The crosshair's speed under the arrow keys. */
  cv: Point
  missiles: Missile[]
  interceptors: Interceptor[]
  blasts: Blast[]
  bombers: Bomber[]
  bomberT: number
  crates: Crate[]
  /** The wave's one chance of a crate has been taken. */
  crateDone: boolean
  /** Mega shots left. */
  mega: number
  /** The last chain's number, the kills of each chain, and the longest one of this wave. */
  chainId: number
  chains: Map<number, number>
  bestChain: number
  time: number
  over: boolean
  /** What happened since the caller last emptied the list. */
  events: Event[]
}

export type Event =
  | { kind: 'wave' }
  | { kind: 'fired'; base: Base }
  | { kind: 'empty'; at: Point }
  | { kind: 'blast'; blast: Blast }
  | { kind: 'intercepted'; big: boolean }
  | { kind: 'kill'; at: Point; points: number; count: number }
  | { kind: 'split' | 'bomber down' | 'struck'; at: Point }
  | { kind: 'city lost'; city: City }
  | { kind: 'battery lost'; base: Base }
  | { kind: 'caught' | 'crate lost'; crate: Crate }
  | { kind: 'cleared'; summary: Summary }
  | { kind: 'over'; text: string }

export type Chance = Pick<Helpers, 'rand' | 'randInt'>

const lucky = ({ rand }: Chance, odds: number) => rand(0, 1) < odds
/** Missiles that a wave adds to the first eight. */
const growth = (wave: number) => Math.min(3 * wave, 36)

export function newGame(chance: Chance): Game {
  const game: Game = {
    score: 0,
    wave: 0,
    multiplier: 1,
    toLaunch: 0,
    launchT: 0,
    between: 0,
    cities: [130, 200, 270, 530, 600, 670].map(x => ({
      x,
      alive: true,
      win: Array.from({ length: 30 }, () => lucky(chance, 0.6)),
    })),
    bases: [40, 400, 760].map(x => ({ x, alive: true, ammo: FULL })),
    spare: 0,
    earned: makeLifeMark(CITY_STEP),
    cross: { x: W / 2, y: H / 2 },
    cv: { x: 0, y: 0 },
    missiles: [],
    interceptors: [],
    blasts: [],
    bombers: [],
    bomberT: 0,
    crates: [],
    crateDone: false,
    mega: 0,
    chainId: 0,
    chains: new Map(),
    bestChain: 0,
    time: 0,
    over: false,
    events: [],
  }
  startWave(game, chance)
  return game
}

function startWave(game: Game, { rand }: Chance) {
  const wave = ++game.wave
  game.toLaunch = 8 + growth(wave)
  game.launchT = 1.2
  game.multiplier = Math.min(1 + Math.floor((wave - 1) / 2), 6)
  for (const base of game.bases) Object.assign(base, { alive: true, ammo: FULL })
  game.bomberT = rand(5, 9)
  game.summary = undefined
  game.crateDone = false
  game.bestChain = 0
  game.events.push({ kind: 'wave' })
}

/** Lets `dt` seconds pass, at most a sixtieth. `arrows` is the way of the held arrow keys, -1 to 1 each. */
export function step(game: Game, dt: number, arrows: Point, chance: Chance) {
  if (game.over) return
  game.time += dt
  moveCross(game, dt, arrows)
  if (game.between > 0) {
    game.between = Math.max(0, game.between - dt)
    if (game.between === 0) startWave(game, chance)
    return
  }
  launchSalvo(game, dt, chance)
  sendBomber(game, dt, chance)
  sendCrate(game, chance)
  moveCrates(game, dt)
  moveBombers(game, dt, chance)
  moveInterceptors(game, dt)
  for (const blast of game.blasts) blast.t += dt
  game.blasts = game.blasts.filter(({ t }) => t < BLAST_TIME)
  moveMissiles(game, dt, chance)
  const { missiles, blasts, interceptors, bombers } = game
  if (!game.cities.some(({ alive }) => alive)) {
    game.over = true
    game.events.push({ kind: 'over', text: `All cities have fallen on wave ${game.wave}` })
  } else if (game.toLaunch <= 0 && ![missiles, blasts, interceptors, bombers].some(list => list.length)) endWave(game)
}

function endWave(game: Game) {
  const { bases, cities, multiplier } = game
  const ammo = bases.reduce((sum, base) => sum + base.ammo, 0)
  const alive = cities.filter(city => city.alive).length
  const perfect = alive === cities.length ? 250 * multiplier : 0
  const bonus = (5 * ammo + 100 * alive) * multiplier + perfect
  game.score += bonus
  game.spare += game.earned(game.score)
  const fallen = cities.find(city => !city.alive)
  const rebuilt = game.spare > 0 && !!fallen
  if (rebuilt) {
    fallen.alive = true
    game.spare--
  }
  game.summary = { ammo, alive, bonus, perfect, rebuilt, chain: game.bestChain }
  game.crates = []
  game.mega = 0
  game.chains.clear()
  game.between = BREAK
  game.events.push({ kind: 'cleared', summary: game.summary })
}

// The player

function moveCross({ cross, cv }: Game, dt: number, arrows: Point) {
  const gain = closing(arrows.x || arrows.y ? 8 : 14, dt)
  cv.x += (CROSS_SPEED * arrows.x - cv.x) * gain
  cv.y += (CROSS_SPEED * arrows.y - cv.y) * gain
  cross.x = clamp(cross.x + cv.x * dt, 0, W)
  cross.y = clamp(cross.y + cv.y * dt, 0, AIM_FLOOR)
}

const usable = (base: Base) => base.alive && base.ammo > 0
export const isArmed = (game: Game) => game.bases.some(usable)

/** Sends an interceptor to the point from the battery `which`, else from the nearest one that has any left. */
export function fire(game: Game, tx: number, ty: number, which?: number) {
  if (game.between > 0 || game.over) return
  ty = Math.min(ty, AIM_FLOOR)
  const candidates = game.bases.filter((base, i) => usable(base) && (which ?? i) === i)
  if (!candidates.length) {
    game.events.push({ kind: 'empty', at: { x: tx, y: ty } })
    return
  }
  const base = candidates.reduce((a, b) => (Math.abs(b.x - tx) < Math.abs(a.x - tx) ? b : a))
  base.ammo--
  const dx = tx - base.x
  const dy = ty - MUZZLE
  const speed = (base === game.bases[1] ? 950 : 680) / Math.max(1, Math.hypot(dx, dy))
  const start = { sx: base.x, sy: MUZZLE, x: base.x, y: MUZZLE }
  game.interceptors.push({ ...start, tx, ty, vx: dx * speed, vy: dy * speed, big: game.mega > 0 })
  game.mega = Math.max(0, game.mega - 1)
  game.events.push({ kind: 'fired', base })
}

function moveInterceptors(game: Game, dt: number) {
  for (let i = game.interceptors.length - 1; i >= 0; i--) {
    const shot = game.interceptors[i]
    shot.x += shot.vx * dt
    shot.y += shot.vy * dt
    if ((shot.tx - shot.x) * shot.vx + (shot.ty - shot.y) * shot.vy > 0) continue
    game.interceptors.splice(i, 1)
    explode(game, shot.tx, shot.ty, shot.big ? 85 : 50, ++game.chainId)
    game.events.push({ kind: 'intercepted', big: shot.big })
  }
}

// Blasts

function explode(game: Game, x: number, y: number, max: number, chain?: number) {
  const blast = { x, y, t: 0, max, chain }
  game.blasts.push(blast)
  game.events.push({ kind: 'blast', blast })
}

/** The radius now: it grows, holds and shrinks. */
export function blastR({ t, max }: Blast): number {
  const p = t / BLAST_TIME
  return max * (p < 0.35 ? p / 0.35 : p < 0.7 ? 1 : Math.max(0, 1 - (p - 0.7) / 0.3))
}

/** The first friendly blast that touches a body of this radius. */
function touching({ blasts }: Game, { x, y }: Point, body: number): Blast | undefined {
  return blasts.find(blast => blast.chain !== undefined && Math.hypot(blast.x - x, blast.y - y) < blastR(blast) + body)
}

/** What a blast destroys bursts in turn, and counts for the same chain. */
function kill(game: Game, { x, y }: Point, points: number, chain: number) {
  const count = (game.chains.get(chain) ?? 0) + 1
  game.chains.set(chain, count)
  game.bestChain = Math.max(game.bestChain, count)
  game.score += points + 10 * (count - 1) * game.multiplier
  game.events.push({ kind: 'kill', at: { x, y }, points, count })
  explode(game, x, y, 34, chain)
}

// Missiles

function launchSalvo(game: Game, dt: number, chance: Chance) {
  game.launchT -= dt
  if (game.toLaunch <= 0 || game.launchT > 0) return
  const count = Math.min(game.toLaunch, chance.randInt(1, 2 + Math.floor(game.wave / 3)))
  for (let i = 0; i < count; i++) launchMissile(game, chance.rand(20, W - 20), 0, chance)
  game.toLaunch -= count
  game.launchT = Math.max(0.7, 2.6 - 0.15 * game.wave) * chance.rand(0.7, 1.3)
}

/** Only those from the top edge ever split or weave. */
function launchMissile(game: Game, sx: number, sy: number, chance: Chance) {
  const targets = [...game.cities, ...game.bases].filter(({ alive }) => alive)
  if (!targets.length) return
  const { wave } = game
  const { rand, randInt } = chance
  const dx = targets[randInt(0, targets.length - 1)].x + rand(-10, 10) - sx
  const dy = GY - sy
  const speed = (Math.min(200, 34 + 7 * wave) + rand(0, 15)) / Math.hypot(dx, dy)
  const split = wave >= 3 && sy < 50 && lucky(chance, 0.15 + 0.02 * wave)
  const weave = !split && wave >= 4 && sy < 50 && lucky(chance, Math.min(0.3, 0.08 + 0.02 * wave))
  const course = { sx, sy, bx: sx, x: sx, y: sy, vx: dx * speed, vy: dy * speed }
  game.missiles.push({ ...course, split, weave, ph: rand(0, TAU), trail: [] })
}

function moveMissiles(game: Game, dt: number, chance: Chance) {
  for (let i = game.missiles.length - 1; i >= 0; i--) {
    const missile = game.missiles[i]
    missile.bx += missile.vx * dt
    missile.y += missile.vy * dt
    missile.x = missile.bx
    if (missile.weave) {
      missile.ph += 2.6 * dt
      missile.x += 36 * Math.sin(missile.ph) * Math.min(1, missile.y / 120)
      follow(missile.trail, missile, game.time, 0.5)
    }
    const blast = touching(game, missile, 0)
    if (blast || missile.y >= GY) game.missiles.splice(i, 1)
    if (blast) kill(game, missile, (missile.weave ? 50 : 25) * game.multiplier, blast.chain!)
    else if (missile.y >= GY) strike(game, missile.x)
    else if (missile.split) splitUp(game, missile, dt, chance)
  }
}

/** Two more missiles come out of this one: never above y = 140, ever more likely below it, surely from y = 260 on. */
function splitUp(game: Game, missile: Missile, dt: number, chance: Chance) {
  const odds = clamp((missile.y - 140) / 120, 0, 1)
  if (!lucky(chance, closing(60 * odds, dt))) return
  missile.split = false
  for (let i = 0; i < 2; i++) launchMissile(game, missile.x, missile.y, chance)
  game.events.push({ kind: 'split', at: { x: missile.x, y: missile.y } })
}

function strike(game: Game, x: number) {
  explode(game, x, GY, 40)
  game.events.push({ kind: 'struck', at: { x, y: GY } })
  const hit = (place: City | Base) => place.alive && Math.abs(place.x - x) < 30
  for (const city of game.cities.filter(hit)) {
    city.alive = false
    game.events.push({ kind: 'city lost', city })
  }
  for (const base of game.bases.filter(hit)) {
    Object.assign(base, { alive: false, ammo: 0 })
    game.events.push({ kind: 'battery lost', base })
  }
}

// Bombers and supply crates, from the second wave on

function sendBomber(game: Game, dt: number, chance: Chance) {
  if (game.wave < 2 || game.toLaunch <= 0) return
  game.bomberT -= dt
  if (game.bomberT > 0) return
  const { rand } = chance
  const speed = 70 + 4 * game.wave
  const side = lucky(chance, 0.5) ? { x: -40, vx: speed } : { x: W + 40, vx: -speed }
  game.bombers.push({ ...side, y: rand(90, 170), drop: rand(1, 2) })
  game.bomberT = rand(9, 14)
}

function moveBombers(game: Game, dt: number, chance: Chance) {
  for (let i = game.bombers.length - 1; i >= 0; i--) {
    const bomber = game.bombers[i]
    bomber.x += bomber.vx * dt
    bomber.drop -= dt
    if (bomber.drop <= 0 && bomber.x > 40 && bomber.x < W - 40) {
      launchMissile(game, bomber.x, bomber.y + 8, chance)
      bomber.drop = chance.rand(1.6, 2.6)
    }
    const blast = touching(game, bomber, BODY)
    if (blast || bomber.x < -60 || bomber.x > W + 60) game.bombers.splice(i, 1)
    if (!blast) continue
    kill(game, bomber, 100 * game.multiplier, blast.chain!)
    game.events.push({ kind: 'bomber down', at: bomber })
  }
}

function sendCrate(game: Game, chance: Chance) {
  const { wave, toLaunch } = game
  if (wave < 2 || game.crateDone || toLaunch <= 0 || toLaunch >= 8 + 0.6 * growth(wave)) return
  game.crateDone = true
  if (!lucky(chance, 0.75)) return
  const kind = lucky(chance, 0.5) ? 'ammo' : 'mega'
  game.crates.push({ x: chance.rand(120, W - 120), y: -30, ph: 0, kind })
}

function moveCrates(game: Game, dt: number) {
  for (let i = game.crates.length - 1; i >= 0; i--) {
    const crate = game.crates[i]
    crate.ph += dt
    crate.y += 38 * dt
    crate.x += 20 * Math.sin(1.3 * crate.ph) * dt
    const caught = touching(game, crate, BODY)
    const lost = !caught && crate.y > GY - 10
    if (caught || lost) game.crates.splice(i, 1)
    if (lost) game.events.push({ kind: 'crate lost', crate })
    if (!caught) continue
    if (crate.kind === 'mega') game.mega = 3
    else for (const base of game.bases) if (base.alive) base.ammo = Math.min(MOST, base.ammo + 4)
    game.score += 50 * game.multiplier
    game.events.push({ kind: 'caught', crate })
  }
}
