import type { Point } from '../../kit/basics/geometry'
import { clamp } from '../../kit/basics/number'
import { closing } from '../../kit/play/pace'
import { build, COURSES, type Gate, RAMP, type Slope } from './courses'

/** Lengths in pixels, times in seconds. */
export const MAX_MISS = 5
const MISS_COST = 5
const STEEPEST = 1.4
/** The fences: the skier goes no farther to either side. */
const LEFT = 26
const RIGHT = 774
const DOWN_TIME = 1.1
const GLIDE_TIME = 2.4

export type Skier = Point & {
  /** Heading in radians from straight down the slope; above 0 it leads to the left of the screen. */
  a: number
  v: number
  /** What is left of a jump, and how long the whole jump is. */
  air: number
  airMax: number
  /** Time left on the ground after a crash. */
  fall: number
  /** Time left of the wobble after a touched pole. */
  wob: number
  /** Falls from 1 to 0 after a mogul. */
  bump: number
  tuck: boolean
  brake: boolean
}

export type Race = {
  ci: number
  slope: Slope
  sk: Skier
  state: 'countdown' | 'race' | 'glide' | 'over'
  /** What is left of the countdown, or of the glide after the finish. */
  wait: number
  time: number
  penalty: number
  passed: number
  missed: number
  nextGate: number
}

export type Event =
  | { kind: 'tick' | 'go' | 'mogul' | 'air' | 'crash' | 'finish' }
  | { kind: 'landed'; clean: boolean }
  | { kind: 'gate'; gate: Gate }
  /** `side` tells the left pole, -1, from the right one. */
  | { kind: 'clip'; gate: Gate; side: number }
  | { kind: 'over'; won: boolean; text: string }

/** `steer` is 1 to the left, -1 to the right; without it the skier turns towards `target`, a place across the slope. */
export type Hands = { steer: number; tuck: boolean; brake: boolean; target?: number }

export function newRace(ci: number): Race {
  const slope = build(ci)
  const sk = { x: slope.gates[0].x, y: 150, a: 0, v: 0, air: 0, airMax: 1, fall: 0, wob: 0, bump: 0 }
  return {
    ci,
    slope,
    sk: { ...sk, tuck: false, brake: false },
    state: 'countdown',
    wait: 2.4,
    time: 0,
    penalty: 0,
    passed: 0,
    missed: 0,
    nextGate: 0,
  }
}

export const total = ({ time, penalty }: Race) => time + penalty

/** What a finished run is worth: it takes the place of the points shown on the way. */
export const finalScore = (race: Race) =>
  Math.max(0, Math.round((1.6 * race.slope.par - total(race)) * 100)) + 50 * race.passed + 200 * (race.ci + 1)

/** Minutes, seconds and hundredths: "1:15.50". */
export function fmt(seconds: number): string {
  const hundredths = Math.round(100 * seconds)
  return `${Math.floor(hundredths / 6000)}:${((hundredths % 6000) / 100).toFixed(2).padStart(5, '0')}`
}

/** Lets `dt` seconds pass, at most a sixtieth. */
export function step(race: Race, dt: number, hands: Hands): Event[] {
  const { sk, slope } = race
  if (race.state === 'over') return []
  if (race.state === 'countdown') return countDown(race, dt)
  if (race.state === 'glide') return glide(race, dt)
  race.time += dt
  if (sk.fall > 0) {
    sk.fall -= dt
    sk.v = 0
    return []
  }
  const events: Event[] = []
  steer(sk, dt, hands)
  const from = sk.y
  move(race, dt)
  sk.wob = Math.max(0, sk.wob - dt)
  sk.bump = Math.max(0, sk.bump - 4 * dt)
  if (sk.air > 0) {
    sk.air -= dt
    if (sk.air <= 0) land(sk, events)
  } else meetGround(race, from, dt, events)
  judgeGates(race, events)
  if (race.state === 'race' && sk.y >= slope.length) {
    race.state = 'glide'
    race.wait = GLIDE_TIME
    events.push({ kind: 'finish' })
  }
  return events
}

function countDown(race: Race, dt: number): Event[] {
  const before = Math.ceil(race.wait)
  race.wait -= dt
  if (race.wait <= 0) {
    race.state = 'race'
    return [{ kind: 'go' }]
  }
  return Math.ceil(race.wait) < before ? [{ kind: 'tick' }] : []
}

/** Straight on behind the finish, ever more slowly. */
function glide(race: Race, dt: number): Event[] {
  const { sk, penalty, passed, slope } = race
  sk.tuck = sk.brake = false
  sk.air -= dt
  sk.a -= sk.a * closing(5, dt)
  sk.v *= 0.25 ** dt
  sk.y += sk.v * dt
  race.wait -= dt
  if (race.wait > 0) return []
  race.state = 'over'
  const incl = penalty ? ` (incl. +${penalty}s)` : ''
  const text = `${COURSES[race.ci].name} in ${fmt(total(race))}${incl} — ${passed}/${slope.gates.length} gates`
  return [{ kind: 'over', won: true, text }]
}

function steer(sk: Skier, dt: number, { steer, tuck, brake, target }: Hands) {
  if (steer) sk.a += 2.8 * steer * dt
  else if (target !== undefined) sk.a += clamp(Math.atan2(sk.x - target, 220) - sk.a, -3 * dt, 3 * dt)
  sk.a = clamp(sk.a, -STEEPEST, STEEPEST)
  sk.tuck = tuck
  sk.brake = brake
}

function move({ sk, ci }: Race, dt: number) {
  if (sk.air <= 0) {
    const pull = sk.tuck ? 250 + 12 * ci : 210 + 10 * ci
    const drag = (sk.tuck ? 0.4 : 0.48) + (sk.brake ? 2.2 : 0) + (Math.abs(sk.a) > 1.2 ? 1.5 : 0)
    sk.v += (pull * Math.cos(sk.a) - drag * sk.v) * dt
  }
  sk.v = clamp(sk.v, 0, 640 + 20 * ci)
  sk.x -= Math.sin(sk.a) * sk.v * dt
  sk.y += (Math.cos(sk.a) * sk.v + 6) * dt
  if (sk.x > LEFT && sk.x < RIGHT) return
  sk.x = clamp(sk.x, LEFT, RIGHT)
  sk.v *= 0.2 ** dt
}

export const atFence = ({ x }: Skier) => x === LEFT || x === RIGHT

function land(sk: Skier, events: Event[]) {
  const clean = Math.abs(sk.a) < 0.45
  sk.air = 0
  if (!clean) sk.v /= 2
  events.push({ kind: 'landed', clean })
}

function meetGround({ sk, slope }: Race, from: number, dt: number, events: Event[]) {
  const tree = slope.trees.find(({ x, y, s, hit }) => !hit && Math.abs(y - sk.y) < 16 && Math.abs(x - sk.x) < 14 * s)
  if (tree) {
    tree.hit = true
    sk.x = clamp(sk.x + (sk.x < tree.x ? -26 : 26), LEFT, RIGHT)
    sk.v *= 0.1
    sk.fall = DOWN_TIME
    events.push({ kind: 'crash' })
    return
  }
  if (slope.moguls.some(({ x, y, rx, ry }) => ((sk.x - x) / rx) ** 2 + ((sk.y - y) / ry) ** 2 < 1)) {
    sk.v -= (sk.tuck ? 0.6 : 1.3) * sk.v * dt
    if (sk.bump === 0) {
      sk.bump = 1
      events.push({ kind: 'mogul' })
    }
  }
  const jumps = slope.jumps.some(({ x, y }) => from < y && sk.y >= y && Math.abs(sk.x - x) <= RAMP.w / 2)
  if (!jumps || sk.v <= 120) return
  sk.air = sk.airMax = 0.35 + sk.v / 600
  events.push({ kind: 'air' })
}

/** A gate counts when the skier is level with it, also in the air. */
function judgeGates(race: Race, events: Event[]) {
  const { sk, slope, ci } = race
  for (let gate = slope.gates[race.nextGate]; gate && sk.y >= gate.y; gate = slope.gates[race.nextGate]) {
    race.nextGate++
    const aside = sk.x - gate.x
    if (Math.abs(aside) <= gate.w / 2) {
      gate.state = 'passed'
      race.passed++
    } else {
      gate.state = 'missed'
      race.missed++
      race.penalty += MISS_COST
    }
    events.push({ kind: 'gate', gate })
    if (Math.abs(Math.abs(aside) - gate.w / 2) < 10) {
      sk.wob = 0.4
      sk.v *= 0.85
      events.push({ kind: 'clip', gate, side: Math.sign(aside) })
    }
    if (race.missed <= MAX_MISS) continue
    race.state = 'over'
    const text = `Disqualified — missed ${race.missed} gates on ${COURSES[ci].name}`
    events.push({ kind: 'over', won: false, text })
    return
  }
}
