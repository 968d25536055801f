import type { Helpers } from '../../contract'
import { apart, type Point } from '../../kit/basics/geometry'
import { turnTo } from '../../kit/basics/number'
import { keepUp, think } from './computer'
import { bump, type Control, type Driver, drive, type Feat, type Item, type Kart, spinOut } from './karts'
import { beside, buildTrack, LAPS, nearest, sampleAt, TRACKS, type Track, TW } from './tracks'

/** Seconds until the karts may go, and of the pause after the finish. */
const COUNTDOWN = 3.5
const PAUSE = 3
const TIME_LIMIT = 400
export const PLACES = ['1st', '2nd', '3rd', '4th']

const ROSTER: (Driver & { skill: number })[] = [
  { name: 'You', ai: false, col: ['#ff3b5c', '#9a1028'], skill: 1 },
  { name: 'Blaze', ai: true, col: ['#3b8cff', '#123e8a'], skill: 0.93 },
  { name: 'Kiwi', ai: true, col: ['#ffd23b', '#9a7a10'], skill: 0.97 },
  { name: 'Dash', ai: true, col: ['#3bdc7a', '#127a3a'], skill: 1 },
]

/** What the boxes hold for each place in the race. */
const POOLS: Item[][] = [
  ['oil', 'oil', 'rocket'],
  ['boost', 'oil', 'rocket'],
  ['boost', 'oil', 'rocket'],
  ['boost', 'rocket', 'rocket'],
]

export type Rocket = Point & { a: number; target?: Kart; owner: Kart; life: number }

export type Race = {
  trackI: number
  track: Track
  /** The player's comes first. */
  karts: Kart[]
  /** Seconds until the start, and since. */
  count: number
  time: number
  /** `t`: seconds until the box is back. */
  boxes: (Point & { t: number })[]
  spills: (Point & { life: number })[]
  rockets: Rocket[]
  /** Seconds since the player's finish. */
  finishT: number
  over: boolean
  /** What happened since the caller last emptied the list. */
  events: Event[]
}

export type Event =
  /** 3, 2, 1, 0. */
  | { kind: 'count'; left: number }
  /** `lap` begins, counted from 1. */
  | { kind: 'lap'; lap: number }
  | { kind: 'feat'; feat: Feat }
  | { kind: 'bump' | 'spin' | 'finish' }
  | { kind: 'box'; at: Point }
  | { kind: 'used'; item: Item }
  | { kind: 'blast'; at: Point; own: boolean }
  | { kind: 'over'; won: boolean; text: string }

export type Chance = Pick<Helpers, 'rand'>

export function startRace(trackI: number, { rand }: Chance): Race {
  const track = buildTrack(TRACKS[trackI])
  const N = track.path.length
  const [line, before] = [sampleAt(track, 0), sampleAt(track, -4)]
  const a = Math.atan2(line.y - before.y, line.x - before.x)
  const karts = ROSTER.map(({ skill, ...driver }, i): Kart => {
    const idx = N - (i < 2 ? 3 : 5)
    const at = beside(track.path[idx], i % 2 ? 32 : -32)
    const { i: sample, s } = nearest(track, idx, at)
    return {
      ...driver,
      ...at,
      a,
      vx: 0,
      vy: 0,
      speed: 0,
      idx: sample,
      s,
      prog: s > track.L / 2 ? s - track.L : s,
      lap: 0,
      itemT: 0,
      spin: 0,
      boost: 0,
      drift: 0,
      charge: 0,
      lane: rand(-35, 35),
      skill: driver.ai ? skill + 0.025 * trackI : 1,
    }
  })
  const boxes = [0.22, 0.5, 0.78].flatMap(share => {
    const sample = track.path[Math.floor(share * N)]
    return [-45, 0, 45].map(offset => ({ ...beside(sample, offset), t: 0 }))
  })
  const things = { boxes, spills: [], rockets: [], events: [] }
  return { trackI, track, karts, count: COUNTDOWN, time: 0, finishT: 0, over: false, ...things }
}

/** What the countdown shows: 3, 2, 1, and 0 for half a second. */
export const countShown = (count: number) => Math.max(0, Math.ceil(count - 0.5))

/** By the way driven, the leader first. */
const order = ({ karts }: Race) => [...karts].sort((a, b) => b.prog - a.prog)

/** As it is shown: who has finished keeps the place. */
export function standing(race: Race): Kart[] {
  const place = (kart: Kart) => kart.done?.place ?? race.karts.length
  return order(race).sort((a, b) => place(a) - place(b))
}

export const points = ({ time, place }: NonNullable<Kart['done']>) =>
  [1000, 600, 400, 200][place] + Math.max(0, Math.round((200 - time) * 5))

/** Lets `dt` seconds pass, at most a sixtieth. */
export function step(race: Race, dt: number, control: Control, chance: Chance) {
  if (race.over) return
  const { karts, track, events } = race
  const player = karts[0]
  for (const box of race.boxes) box.t = Math.max(0, box.t - dt)
  if (race.count > 0) {
    const shown = countShown(race.count)
    race.count -= dt
    const left = countShown(race.count)
    if (left !== shown) events.push({ kind: 'count', left })
    return
  }
  race.time += dt
  for (const kart of karts) {
    if (kart.ai) {
      keepUp(kart, player, dt)
      kart.itemT -= dt
      if (kart.itemT <= 0) useItem(race, kart)
    }
    stepKart(race, kart, dt, kart.ai || kart.done ? think(kart, track, dt, chance) : control, chance)
  }
  karts.forEach((a, i) => {
    for (const b of karts.slice(i + 1)) if (bump(a, b) && a === player) events.push({ kind: 'bump' })
  })
  flyRockets(race, dt)
  for (const spill of race.spills) spill.life -= dt
  race.spills = race.spills.filter(({ life }) => life > 0)

  if (player.done) {
    race.finishT += dt
    if (race.finishT >= PAUSE) end(race, player.done.place === 0, summary(race, player.done))
  } else if (race.time > TIME_LIMIT) end(race, false, 'Time limit reached.')
}

function end(race: Race, won: boolean, text: string) {
  race.over = true
  race.events.push({ kind: 'over', won, text })
}

function summary({ trackI }: Race, { time, place }: NonNullable<Kart['done']>): string {
  const close = ['!', ' — podium!', ' — podium!', '.'][place]
  return `Finished ${PLACES[place]} on ${TRACKS[trackI].name} in ${time.toFixed(1)}s${close}`
}

function stepKart(race: Race, kart: Kart, dt: number, control: Control, chance: Chance) {
  const own = kart === race.karts[0]
  const offTrack = follow(race, kart)
  const feat = drive(kart, dt, control, offTrack)
  if (own && feat) race.events.push({ kind: 'feat', feat })
  for (const box of race.boxes) {
    if (box.t > 0 || apart(box, kart) >= 26) continue
    box.t = 3
    if (own) race.events.push({ kind: 'box', at: box })
    if (kart.item) continue
    const pool = POOLS[order(race).indexOf(kart)]
    kart.item = pool[Math.floor(chance.rand(0, pool.length))]
    kart.itemT = chance.rand(1, 3)
  }
  race.spills = race.spills.filter(spill => {
    if (apart(spill, kart) >= 24) return true
    spin(race, kart)
    return false
  })
}

/** Counts the way along the track, and laps. Tells whether the kart is beside the asphalt. */
function follow(race: Race, kart: Kart): boolean {
  const { L } = race.track
  const { i, s, d } = nearest(race.track, kart.idx, kart)
  const way = s - kart.s
  // Over the start line the way begins anew.
  kart.prog += way < -L / 2 ? way + L : way > L / 2 ? way - L : way
  kart.s = s
  kart.idx = i
  if (!kart.done && kart.prog >= (kart.lap + 1) * L) {
    kart.lap++
    const own = kart === race.karts[0]
    if (kart.lap === LAPS) {
      kart.done = { time: race.time, place: race.karts.filter(({ done }) => done).length }
      if (own) race.events.push({ kind: 'finish' })
    } else if (own) race.events.push({ kind: 'lap', lap: kart.lap + 1 })
  }
  return d > TW / 2
}

function spin(race: Race, kart: Kart) {
  if (spinOut(kart) && kart === race.karts[0]) race.events.push({ kind: 'spin' })
}

// Items

export function useItem(race: Race, kart: Kart) {
  const { item, x, y, a } = kart
  if (!item || race.count > 0 || race.over) return
  kart.item = undefined
  const ahead = (way: number) => ({ x: x + way * Math.cos(a), y: y + way * Math.sin(a) })
  if (item === 'boost') kart.boost = 1.4
  else if (item === 'oil') race.spills.push({ ...ahead(-30), life: 20 })
  else {
    const ranks = order(race)
    race.rockets.push({ ...ahead(20), a, target: ranks[ranks.indexOf(kart) - 1], owner: kart, life: 4 })
  }
  if (kart === race.karts[0]) race.events.push({ kind: 'used', item })
}

function flyRockets(race: Race, dt: number) {
  race.rockets = race.rockets.filter(rocket => {
    const { target, owner } = rocket
    rocket.life -= dt
    if (target) rocket.a = turnTo(rocket.a, Math.atan2(target.y - rocket.y, target.x - rocket.x), 4 * dt)
    rocket.x += 560 * Math.cos(rocket.a) * dt
    rocket.y += 560 * Math.sin(rocket.a) * dt
    const victim = race.karts.find(kart => kart !== owner && apart(kart, rocket) < 22)
    if (!victim) return rocket.life > 0
    spin(race, victim)
    race.events.push({ kind: 'blast', at: { x: rocket.x, y: rocket.y }, own: owner === race.karts[0] })
    return false
  })
}
