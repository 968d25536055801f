/** The cave, made column by column as the flight goes on. Positions are pixels along the cave; ten make a metre. */
import type { Helpers } from '../../contract'
import type { Point, Rect } from '../../kit/basics/geometry'
import { clamp, TAU } from '../../kit/basics/number'

export const H = 600
/** Pixels from one column to the next. */
export const STEP = 20
/** The least way from crystal to crystal: at full speed a ship still gets from the floor to the ceiling between them. */
const SPACING = 330

/** The open height at x. Spikes only decorate the outline. */
export type Column = { x: number; top: number; bot: number; spike: number }
/** Bobs by `amp` around its resting place; a fixed one has 0. `oy` is how far it is from there now. */
export type Crystal = Rect & { amp: number; ph: number; oy: number; passed: boolean }
export type Orb = Point & { kind: 'shield' | 'slow' }
export type Chance = Pick<Helpers, 'rand'>

export type Cave = {
  cols: Column[]
  obs: Crystal[]
  gems: Point[]
  orbs: Orb[]
  /** Middle and height of the passage where it was last built, and how much the middle wanders a column. */
  center: number
  gap: number
  drift: number
  /** Where the last crystal stands. */
  lastObs: number
}

export function newCave(): Cave {
  return { cols: [], obs: [], gems: [], orbs: [], center: H / 2, gap: 400, drift: 0, lastObs: 600 }
}

/** Builds on until the cave reaches x. */
export function grow(cave: Cave, x: number, chance: Chance) {
  while (!cave.cols.length || cave.cols[cave.cols.length - 1].x < x) addCol(cave, chance)
}

function addCol(cave: Cave, { rand }: Chance) {
  const x = cave.cols.length ? cave.cols[cave.cols.length - 1].x + STEP : -STEP
  const gap = Math.max(150, 400 - 0.012 * x)
  const limit = gap / 2 + 20
  cave.gap = gap
  cave.drift += rand(-1.2, 1.2) * Math.min(3, 1 + x / 8000)
  cave.drift = clamp(cave.drift, -8, 8)
  cave.center += cave.drift
  if (cave.center < limit) {
    cave.center = limit
    cave.drift = 0.5 * Math.abs(cave.drift)
  } else if (cave.center > H - limit) {
    cave.center = H - limit
    cave.drift = -0.5 * Math.abs(cave.drift)
  }
  const { center } = cave
  const wobble = 6 * Math.sin(0.03 * x)
  const spike = rand(0, 1) < 0.3 ? rand(3, 6) : 0
  cave.cols.push({ x, top: center - gap / 2 + wobble, bot: center + gap / 2 - wobble, spike })

  if (x > cave.lastObs + Math.max(SPACING, 700 - 0.02 * x) && x > 900) addCrystal(cave, x, rand)
  else if (rand(0, 1) < 0.03 && x > 600) cave.gems.push({ x, y: center + rand(-gap / 4, gap / 4) })
  else if (rand(0, 1) < 0.0025 && x > 2000) {
    cave.orbs.push({ x, y: center, kind: rand(0, 1) < 0.5 ? 'shield' : 'slow' })
  }
}

/** A crystal at the ceiling, at the floor or between them, with a gem in a free lane. */
function addCrystal(cave: Cave, x: number, rand: Chance['rand']) {
  const { center, gap } = cave
  cave.lastObs = x
  const h = Math.min(0.45 * gap, rand(50, 70 + 0.004 * x))
  const where = rand(0, 1)
  const [top, bottom] = [center - gap / 2, center + gap / 2]
  const y = where < 0.33 ? top : where < 0.66 ? bottom - h : center - h / 2
  const between = where >= 0.66
  /** How far it may bob and still leave lanes of 85 pixels. */
  const room = (gap - h) / 2 - 85
  const bobs = between && x > 6000 && rand(0, 1) < Math.min(0.7, 0.3 + x / 60000) && room > 8
  const amp = bobs ? Math.min(40, room) : 0
  cave.obs.push({ x, y, w: 26, h, amp, ph: rand(0, TAU), oy: 0, passed: false })

  const lane = bobs ? 30 : (gap - h) / 4
  const inLane = rand(0, 1) < 0.5 ? top + lane : bottom - lane
  const gem = between ? inLane : where < 0.33 ? center + h / 2 : center - h / 2
  cave.gems.push({ x: x + 13, y: gem })
}

/** Ceiling and floor at x, straight between the columns. */
export function walls({ cols }: Pick<Cave, 'cols'>, x: number): { top: number; bot: number } {
  const at = (x - cols[0].x) / STEP
  const i = Math.floor(at)
  if (i < 0 || i + 1 >= cols.length) return { top: 0, bot: H }
  const k = at - i
  const { top, bot } = cols[i]
  return { top: top + (cols[i + 1].top - top) * k, bot: bot + (cols[i + 1].bot - bot) * k }
}
