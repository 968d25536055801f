/**
 * A star system: planets that climb from the start to the golden world, and what lies between them. Positions are
 * pixels of the world; y grows downward, so the way leads to negative y.
 */
import type { Helpers } from '../../contract'
import type { Point } from '../../kit/basics/geometry'
import { clamp, TAU } from '../../kit/basics/number'

export const W = 800
/** How far around a planet ships are caught, and where they then circle. */
export const CAPTURE = 75
export const PARKING = 44
const PALETTES = 6

/** Swings by `amp` around `bx`, `fr` radians a second from `ph` on. Its surface moves by `spin` pixels a second. */
export type Planet = Point & {
  bx: number
  r: number
  goal: boolean
  pal: number
  amp: number
  fr: number
  ph: number
  spin: number
  bands: boolean
}

/** Circles the planet `ring` at the distance `rr`, `w` radians a second, or drifts sideways by `vx`. */
export type Rock = Point & {
  ring?: Planet
  rr: number
  ang: number
  w: number
  vx: number
  size: number
  rot: number
  vr: number
  /** How far each of the nine corners stands out. */
  shape: number[]
}

export type Dust = Point & { got: boolean }
export type System = { planets: Planet[]; rocks: Rock[]; dust: Dust[] }
export type Chance = Pick<Helpers, 'rand' | 'randInt'>

/** The golden world's place in the chain. */
export const lastPlanet = (level: number) => Math.min(12, 4 + level)

export function build(level: number, chance: Chance): System {
  const planets = placePlanets(level, chance)
  const system: System = { planets, rocks: [], dust: [] }
  for (let i = 0; i + 1 < planets.length; i++) {
    const [a, b] = [planets[i], planets[i + 1]]
    for (const k of [1 / 3, 2 / 3]) system.dust.push({ x: a.x + (b.x - a.x) * k, y: a.y + (b.y - a.y) * k, got: false })
    if (i > 0 || level > 2) addRocks(system, a, b, level, chance)
  }
  return system
}

function placePlanets(level: number, { rand, randInt }: Chance): Planet[] {
  const planets: Planet[] = []
  const last = lastPlanet(level)
  for (let i = 0; i <= last; i++) {
    let [x, y] = [W / 2, 0]
    const before = planets.at(-1)
    if (before) {
      const way = -Math.PI / 2 + rand(-0.95, 0.95)
      const d = rand(210, 270) + 4 * level
      x = clamp(before.x + d * Math.cos(way), 120, W - 120)
      const dx = x - before.x
      y = before.y - Math.max(150, -d * Math.sin(way), Math.sqrt(Math.max(0, 215 ** 2 - dx ** 2)))
    }
    const goal = i === last
    const r = goal ? 40 : rand(26, 40)
    const swings = i > 0 && !goal && level >= 5 && rand(0, 1) < 0.25 + 0.03 * level
    planets.push({
      x,
      y,
      bx: x,
      r,
      goal,
      pal: randInt(0, PALETTES - 1),
      amp: swings ? Math.min(70, x - r - 20, W - x - r - 20) : 0,
      fr: rand(0.5, 0.9),
      ph: rand(0, TAU),
      spin: rand(6, 16),
      bands: rand(0, 1) < 0.5,
    })
  }
  return planets
}

/** Rocks around the lower planet of a gap, or drifting through the gap. */
function addRocks({ planets, rocks }: System, a: Planet, b: Planet, level: number, { rand }: Chance) {
  const count = Math.min(4, Math.floor((level + 2 + 2 * rand(0, 1)) / 3))
  const sign = () => (rand(0, 1) < 0.5 ? 1 : -1)
  const looks = () => ({
    rot: rand(0, TAU),
    vr: rand(-1.5, 1.5),
    shape: Array.from({ length: 9 }, () => rand(0.75, 1.15)),
  })
  for (let k = 0; k < count; k++) {
    const rr = a.r + 95 + 22 * k
    /** No swing brings the ring into another planet's orbit. */
    const fits = planets.every(q => {
      return q === a || Math.hypot(q.bx - a.bx, q.y - a.y) - q.amp - a.amp - q.r - PARKING > rr + 26
    })
    if (rand(0, 1) < 0.5 && level >= 3 && fits) {
      const ang = rand(0, TAU)
      const w = rand(0.5, 0.9 + 0.04 * level) * sign()
      rocks.push({ x: 0, y: 0, ring: a, rr, ang, w, vx: 0, size: rand(10, 16), ...looks() })
      continue
    }
    const heights = Array.from({ length: 4 }, () => a.y + (b.y - a.y) * rand(0.3, 0.7))
    const y = heights.find(y => planets.every(p => Math.abs(y - p.y) >= p.r + 74))
    if (y === undefined) continue
    const vx = rand(50, 80 + 8 * level) * sign()
    rocks.push({ x: rand(0, W), y, rr: 0, ang: 0, w: 0, vx, size: rand(11, 18), ...looks() })
  }
}

/** Moves planets and rocks to where they are at `t`, `dt` seconds later. */
export function turn({ planets, rocks }: System, t: number, dt: number) {
  for (const planet of planets) planet.x = planet.bx + planet.amp * Math.sin(t * planet.fr + planet.ph)
  for (const rock of rocks) {
    rock.rot += rock.vr * dt
    if (rock.ring) {
      rock.ang += rock.w * dt
      rock.x = rock.ring.x + rock.rr * Math.cos(rock.ang)
      rock.y = rock.ring.y + rock.rr * Math.sin(rock.ang)
    } else {
      rock.x += rock.vx * dt
      if (rock.x < -30) rock.x += W + 60
      else if (rock.x > W + 30) rock.x -= W + 60
    }
  }
}
