/**
 * Ball and pins on the lane, in metres and seconds: x to the right of the lane's middle, y from the foul line towards
 * the pins.
 */
import type { Env } from '../../contract'
import type { Point } from '../../kit/basics/geometry'
import { knock, type Mover } from '../../kit/play/contact'

/** Half the lane's width. */
export const LANE = 0.533
/** Where the head pin stands, and where the deck ends. */
export const HEAD = 18.29
export const PIT = 19.3
/** Radii of the ball and of a standing pin; one that lies takes more room. */
export const BR = 0.109
const PR = 0.06
const LYING = 0.1
const BALL_MASS = 7
const PIN_MASS = 1.5
/** The oiled part of the lane ends here; only beyond it does spin turn the ball. */
const DRY = 11
/** Metres a second that a ball with full spin gains sideways each second, and that a sliding pin loses. */
const HOOK = 1.25
const FRICTION = 1.3
/** Where the ball is laid down. */
export const LAID = 0.3
/** Seconds that a pin takes to topple. */
const TOPPLE = 0.22

/** `spin` goes from −1 to 1 in halves; below 0 the ball hooks to the left. */
export type Ball = Mover & { spin: number; gutter: boolean; done: boolean; roll: number }

export type Pin = Mover & {
  spot: Point
  /** Knocked over. */
  down: boolean
  /** Off the deck. */
  gone: boolean
  /** For the eye: the way it falls, how far it has toppled (0 to 1), how it turns as it slides. */
  dir: number
  toppled: number
  turn: number
  /** The ball has hit it hard before. */
  struck: boolean
}

export type Contact =
  | { kind: 'gutter'; at: Point }
  | { kind: 'pit' }
  /** `hard`: the ball met the pin with force, `first` for the first time. */
  | { kind: 'pin'; at: Point; hard: boolean; first: boolean }

export function fullRack(): Pin[] {
  const pins: Pin[] = []
  for (let row = 0; row < 4; row++) {
    for (let i = 0; i <= row; i++) pins.push(spotted({ x: (i - row / 2) * 0.3048, y: HEAD + 0.2638 * row }))
  }
  return pins
}

const spotted = (spot: Point): Pin => ({
  ...spot,
  spot,
  vx: 0,
  vy: 0,
  down: false,
  gone: false,
  dir: 0,
  toppled: 0,
  turn: 0,
  struck: false,
})

/** The pins for the next ball: a full rack, or those still standing, back on their spots. */
export function rackPins(pins: Pin[], keepStanding: boolean): Pin[] {
  return keepStanding ? pins.filter(pin => !pin.down).map(pin => spotted(pin.spot)) : fullRack()
}

export const standing = (pins: Pin[]) => pins.filter(pin => !pin.down).length

/** Is the ball still on its way, or a pin still sliding? */
export function moving(ball: Ball, pins: Pin[]): boolean {
  return !ball.done || pins.some(pin => !pin.gone && Math.hypot(pin.vx, pin.vy) > 0.05)
}

export function physics(ball: Ball, pins: Pin[], dt: number, { rand }: Pick<Env, 'rand'>): Contact[] {
  const contacts: Contact[] = []
  if (!ball.done) rollBall(ball, dt, contacts)
  for (const pin of pins) if (!pin.gone) slide(pin, dt)

  const hit = (a: Mover, b: Mover, reach: number, e: number, mass: number) => {
    const speed = knock(a, b, reach, e, mass, PIN_MASS)
    if (speed) b.vx += rand(-0.125, 0.125) * speed
    return speed
  }
  const free = !ball.gutter && !ball.done
  for (const pin of pins) {
    const speed = free && !pin.gone ? hit(ball, pin, BR + PR, 0.85, BALL_MASS) : 0
    if (!speed) continue
    const hard = speed > 3
    contacts.push({ kind: 'pin', at: { x: pin.x, y: pin.y }, hard, first: hard && !pin.struck })
    pin.struck ||= hard
  }
  const room = (pin: Pin) => (pin.down ? LYING : PR)
  for (let i = 0; i < pins.length; i++) {
    const a = pins[i]
    for (let j = i + 1; j < pins.length; j++) {
      const b = pins[j]
      if (a.gone || b.gone || !hit(a, b, room(a) + room(b), 0.8, PIN_MASS)) continue
      if (!a.down && Math.hypot(a.vx, a.vy) > 0.2) fell(a)
    }
  }
  return contacts
}

function rollBall(ball: Ball, dt: number, contacts: Contact[]) {
  if (!ball.gutter) {
    if (ball.y > DRY) ball.vx += HOOK * ball.spin * dt
    if (Math.abs(ball.x) > LANE - 0.3 * BR) {
      ball.gutter = true
      ball.x = Math.sign(ball.x) * (LANE + 0.09)
      ball.vx = 0
      contacts.push({ kind: 'gutter', at: { x: ball.x, y: ball.y } })
    }
  }
  ball.x += ball.vx * dt
  ball.y += ball.vy * dt
  ball.roll += 3 * ball.vy * dt
  if (ball.y <= PIT) return
  ball.done = true
  contacts.push({ kind: 'pit' })
}

function slide(pin: Pin, dt: number) {
  pin.x += pin.vx * dt
  pin.y += pin.vy * dt
  const speed = Math.hypot(pin.vx, pin.vy)
  const kept = speed && Math.max(0, speed - FRICTION * dt) / speed
  pin.vx *= kept
  pin.vy *= kept
  const { x, y, spot } = pin
  const off = Math.hypot(x - spot.x, y - spot.y) > 0.035
  const side = Math.abs(x)
  if (!pin.down && (off || speed > 0.35 || side > LANE + 0.05 || y > PIT + 0.4 || y < HEAD - 1.5)) fell(pin)
  if (pin.down) {
    pin.turn += 4 * speed * dt
    pin.toppled = Math.min(1, pin.toppled + dt / TOPPLE)
  }
  pin.gone = side > LANE + 0.12 || y > PIT + 0.4
}

function fell(pin: Pin) {
  pin.down = true
  pin.dir = Math.atan2(pin.vy, pin.vx)
}

/** Where a ball of middling speed would be, every tenth of a second, as long as it stays on the lane. */
export function trace(x: number, angle: number, spin: number): Point[] {
  const dots: Point[] = []
  const dt = 0.01
  const vy = 8 * Math.cos(angle)
  let vx = 8 * Math.sin(angle)
  let y = LAID
  for (let n = 1; n <= 230; n++) {
    if (y > DRY) vx += HOOK * spin * dt
    x += vx * dt
    y += vy * dt
    if (Math.abs(x) > LANE || y > HEAD) break
    if (n % 10 === 5) dots.push({ x, y })
  }
  return dots
}
