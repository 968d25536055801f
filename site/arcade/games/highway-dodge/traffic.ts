/** What comes down the road, and how the other drivers behave. */
import type { Helpers } from '../../contract'
import type { Point } from '../../kit/basics/geometry'

export const H = 600
/** The road's left edge, and the width of a lane. */
export const RL = 200
export const LANE = 100
export const LANES = 4
export const RW = LANES * LANE
export const laneX = (lane: number) => RL + LANE * (lane + 0.5)

const COLS = ['#ff4757', '#1e90ff', '#2ed573', '#eccc68', '#a29bfe', '#ff6b81', '#7bed9f', '#dfe4ea']
/** Within this many pixels of road, one lane stays free. */
const WALL = 280
/** Pixels a second, sideways. */
const CHANGING = 90

export type Car = Point & {
  /** While changing lanes the one it moves to. */
  lane: number
  w: number
  h: number
  /** Its own speed on the road. */
  v: number
  col: string
  truck: boolean
  /** The height, as a share of the canvas, at which it will change lanes. */
  shift?: number
  /** The side it is moving to now. */
  shiftDir: -1 | 0 | 1
  /** Judged for a close call. */
  passed: boolean
}
export type Coin = Point & { spin: number }
export type Slick = Point & { r: number; hit: boolean }
export type PowerKind = 'shield' | 'magnet' | 'nitro'
export type PowerUp = Point & { kind: PowerKind; t: number }

export type Chance = Pick<Helpers, 'rand' | 'randInt' | 'shuffle'>

export const overlap = (a: Point & { w: number; h: number }, b: Point & { w: number; h: number }, margin: number) =>
  Math.abs(a.x - b.x) < (a.w + b.w) / 2 - margin && Math.abs(a.y - b.y) < (a.h + b.h) / 2 - margin

/** From 1 to 4. */
const levelAt = (dist: number) => Math.min(1 + dist / 6000, 4)

/**
 * New cars above the canvas; gives the way to the next ones. Two lanes stay free where cars arrive, one lane later on.
 */
export function spawnCars(cars: Car[], dist: number, { rand, shuffle }: Chance): number {
  const level = levelAt(dist)
  const wanted = rand(0, 1) < 0.25 * level ? 2 : 1
  const busy = new Set(cars.filter(({ y }) => y < 160).map(({ lane }) => lane))
  const room = (level <= 2.5 ? 2 : 3) - busy.size
  const free = shuffle([0, 1, 2, 3].filter(lane => !busy.has(lane)))
  for (const lane of free.slice(0, Math.max(0, Math.min(wanted, room)))) {
    const truck = rand(0, 1) < 0.2
    cars.push({
      lane,
      x: laneX(lane),
      y: -120,
      w: truck ? 54 : 46,
      h: truck ? 120 : 70,
      v: rand(110, 190),
      col: COLS[Math.floor(rand(0, COLS.length))],
      truck,
      shift: rand(0, 1) < 0.12 * level ? rand(-0.2, 0.6) : undefined,
      shiftDir: 0,
      passed: false,
    })
  }
  return rand(170, 300) / Math.sqrt(level) + 90
}

/** Six coins in a line or a wave. */
export function spawnCoins({ rand, randInt }: Chance): Coin[] {
  const lane = randInt(0, LANES - 1)
  const wave = rand(0, 1) < 0.4
  return Array.from({ length: 6 }, (_, i) => {
    const aside = wave ? Math.round(1.2 * Math.sin(0.8 * i)) : 0
    return { x: laneX(Math.max(0, Math.min(LANES - 1, lane + aside))), y: -40 - 50 * i, spin: 0.4 * i }
  })
}

export function spawnPowerUp({ rand, randInt }: Chance): PowerUp {
  const luck = rand(0, 1)
  return {
    x: laneX(randInt(0, LANES - 1)),
    y: -40,
    t: 0,
    kind: luck < 0.38 ? 'shield' : luck < 0.76 ? 'magnet' : 'nitro',
  }
}

/** None where a car has just come in: the slick would lie under it. */
export function spawnSlick(cars: Car[], { rand, randInt }: Chance): Slick | undefined {
  const lane = randInt(0, LANES - 1)
  if (cars.some(car => car.lane === lane && car.y < 200)) return undefined
  return { x: laneX(lane) + rand(-12, 12), y: -40, r: rand(26, 34), hit: false }
}

/** Nobody drives into the car ahead: whoever comes near takes over its speed, for good. */
export function follow(car: Car, cars: Car[]) {
  for (const other of cars) {
    const gap = car.y - other.y
    if (other !== car && other.lane === car.lane && gap > 0 && gap < (car.h + other.h) / 2 + 30) {
      car.v = Math.min(car.v, other.v)
    }
  }
}

/** Would cars so near each other that nobody gets between them take all lanes, if this one held `lane` as well? */
function closes(car: Car, lane: number, cars: Car[]): boolean {
  const busy = new Set([car.lane, lane])
  for (const other of cars) if (other !== car && Math.abs(other.y - car.y) < WALL) busy.add(other.lane)
  return busy.size === LANES
}

/** Four cars never draw level: the last to come keeps the distance to those nearer to the player. */
export function leaveGap(car: Car, cars: Car[]) {
  const below = cars.filter(other => other.lane !== car.lane && other.y >= car.y && other.y - car.y < WALL)
  if (new Set(below.map(({ lane }) => lane)).size < LANES - 1) return
  car.v = Math.max(car.v, ...below.map(({ v }) => v))
}

export function changeLane(car: Car, cars: Car[], dt: number, { randInt }: Chance) {
  if (car.shift !== undefined && !car.shiftDir && car.y > H * car.shift) {
    const free = [car.lane - 1, car.lane + 1].filter(
      lane =>
        lane >= 0 &&
        lane < LANES &&
        !cars.some(other => other.lane === lane && Math.abs(other.y - car.y) < 160) &&
        !closes(car, lane, cars),
    )
    car.shift = undefined
    if (free.length) {
      const lane = free[randInt(0, free.length - 1)]
      car.shiftDir = lane > car.lane ? 1 : -1
      car.lane = lane
    }
  }
  if (!car.shiftDir) return
  car.x += car.shiftDir * CHANGING * dt
  if ((laneX(car.lane) - car.x) * car.shiftDir > 0) return
  car.x = laneX(car.lane)
  car.shiftDir = 0
}
