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
  angle: number
  speed: number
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
  course: number
  slope: Slope
  skier: Skier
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

export function newRace(course: number): Race {
  const slope = build(course)
  const skier = { x: slope.gates[0].x, y: 150, angle: 0, speed: 0, air: 0, airMax: 1, fall: 0, wob: 0, bump: 0 }
  return {
    course,
    slope,
    skier: { ...skier, tuck: false, brake: false },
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
  Math.max(0, Math.round((1.6 * race.slope.par - total(race)) * 100)) + 50 * race.passed + 200 * (race.course + 1)

/** Minutes, seconds and hundredths: "1:15.50". */
export function timeText(seconds: number): string {
  const hundredths = Math.round(100 * seconds)
  return `${Math.floor(hundredths / 6000)}:${((hundredths % 6000) / 100).toFixed(2).padStart(5, '0')}`
}

/** Lets `dt` seconds pass, at most a sixtieth. */
export function step(race: Race, dt: number, hands: Hands): Event[] {
  const { skier, slope } = race
  if (race.state === 'over') return []
  if (race.state === 'countdown') return countDown(race, dt)
  if (race.state === 'glide') return glide(race, dt)
  race.time += dt
  if (skier.fall > 0) {
    skier.fall -= dt
    skier.speed = 0
    return []
  }
  const events: Event[] = []
  steer(skier, dt, hands)
  const from = skier.y
  move(race, dt)
  skier.wob = Math.max(0, skier.wob - dt)
  skier.bump = Math.max(0, skier.bump - 4 * dt)
  if (skier.air > 0) {
    skier.air -= dt
    if (skier.air <= 0) land(skier, events)
  } else meetGround(race, from, dt, events)
  judgeGates(race, events)
  if (race.state === 'race' && skier.y >= slope.length) {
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
  const { skier, penalty, passed, slope } = race
  skier.tuck = skier.brake = false
  skier.air -= dt
  skier.angle -= skier.angle * closing(5, dt)
  skier.speed *= 0.25 ** dt
  skier.y += skier.speed * dt
  race.wait -= dt
  if (race.wait > 0) return []
  race.state = 'over'
  const incl = penalty ? ` (incl. +${penalty}s)` : ''
  const text = `${COURSES[race.course].name} in ${timeText(total(race))}${incl} — ${passed}/${slope.gates.length} gates`
  return [{ kind: 'over', won: true, text }]
}

function steer(skier: Skier, dt: number, { steer, tuck, brake, target }: Hands) {
  if (steer) skier.angle += 2.8 * steer * dt
  else if (target !== undefined) skier.angle += clamp(Math.atan2(skier.x - target, 220) - skier.angle, -3 * dt, 3 * dt)
  skier.angle = clamp(skier.angle, -STEEPEST, STEEPEST)
  skier.tuck = tuck
  skier.brake = brake
}

function move({ skier, course }: Race, dt: number) {
  if (skier.air <= 0) {
    const pull = skier.tuck ? 250 + 12 * course : 210 + 10 * course
    const drag = (skier.tuck ? 0.4 : 0.48) + (skier.brake ? 2.2 : 0) + (Math.abs(skier.angle) > 1.2 ? 1.5 : 0)
    skier.speed += (pull * Math.cos(skier.angle) - drag * skier.speed) * dt
  }
  skier.speed = clamp(skier.speed, 0, 640 + 20 * course)
  skier.x -= Math.sin(skier.angle) * skier.speed * dt
  skier.y += (Math.cos(skier.angle) * skier.speed + 6) * dt
  if (skier.x > LEFT && skier.x < RIGHT) return
  skier.x = clamp(skier.x, LEFT, RIGHT)
  skier.speed *= 0.2 ** dt
}

export const atFence = ({ x }: Skier) => x === LEFT || x === RIGHT

function land(skier: Skier, events: Event[]) {
  const clean = Math.abs(skier.angle) < 0.45
  skier.air = 0
  if (!clean) skier.speed /= 2
  events.push({ kind: 'landed', clean })
}

function meetGround({ skier, slope }: Race, from: number, dt: number, events: Event[]) {
  const tree = slope.trees.find(
    ({ x, y, s, hit }) => !hit && Math.abs(y - skier.y) < 16 && Math.abs(x - skier.x) < 14 * s,
  )
  if (tree) {
    tree.hit = true
    skier.x = clamp(skier.x + (skier.x < tree.x ? -26 : 26), LEFT, RIGHT)
    skier.speed *= 0.1
    skier.fall = DOWN_TIME
    events.push({ kind: 'crash' })
    return
  }
  if (slope.moguls.some(({ x, y, rx, ry }) => ((skier.x - x) / rx) ** 2 + ((skier.y - y) / ry) ** 2 < 1)) {
    skier.speed -= (skier.tuck ? 0.6 : 1.3) * skier.speed * dt
    if (skier.bump === 0) {
      skier.bump = 1
      events.push({ kind: 'mogul' })
    }
  }
  const jumps = slope.jumps.some(({ x, y }) => from < y && skier.y >= y && Math.abs(skier.x - x) <= RAMP.w / 2)
  if (!jumps || skier.speed <= 120) return
  skier.air = skier.airMax = 0.35 + skier.speed / 600
  events.push({ kind: 'air' })
}

/** A gate counts when the skier is level with it, also in the air. */
function judgeGates(race: Race, events: Event[]) {
  const { skier, slope, course } = race
  for (let gate = slope.gates[race.nextGate]; gate && skier.y >= gate.y; gate = slope.gates[race.nextGate]) {
    race.nextGate++
    const aside = skier.x - gate.x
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
      skier.wob = 0.4
      skier.speed *= 0.85
      events.push({ kind: 'clip', gate, side: Math.sign(aside) })
    }
    if (race.missed <= MAX_MISS) continue
    race.state = 'over'
    const text = `Disqualified — missed ${race.missed} gates on ${COURSES[course].name}`
    events.push({ kind: 'over', won: false, text })
    return
  }
}
