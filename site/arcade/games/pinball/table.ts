/** What stands on the table. Pixels, seconds, and angles in radians with y pointing down. */
import type { Point } from '../../kit/basics/geometry'

export const W = 500
export const H = 800

/** The arch over the table, and the line that the two slingshots mirror each other about. */
export const ARCH = { x: 245, y: 245, r: 225 }
export const MIDDLE = 220
const CHORDS = 28
/** Where the ball waits on the plunger. */
export const PLUNGER: Point = { x: 445, y: 749 }
/** The ball has left the shooter lane once it is left of this. */
export const LANE_EXIT = 410

export type Wall = {
  ax: number
  ay: number
  bx: number
  by: number
  /** What a bounce keeps of the speed. */
  e: number
  /** A gate lets the ball out of the shooter lane only, a sling kicks, a target drops. */
  kind?: 'gate' | 'sling' | 'target'
  /** Seconds that a sling still flashes. */
  glow: number
  /** Has this target dropped? */
  down: boolean
}

export type Bumper = Point & { r: number; glow: number }
export type Lane = Point & { on: boolean; inside: boolean; glow: number }
export type Flipper = Point & { rest: number; raised: number; angle: number; speed: number; held: boolean }

const wall = (ax: number, ay: number, bx: number, by: number, e = 0.45, kind?: Wall['kind']): Wall => ({
  ax,
  ay,
  bx,
  by,
  e,
  kind,
  glow: 0,
  down: false,
})

function archWalls(): Wall[] {
  const at = (i: number) => {
    const angle = Math.PI * (1 + i / CHORDS)
    return [ARCH.x + ARCH.r * Math.cos(angle), ARCH.y + ARCH.r * Math.sin(angle)] as const
  }
  return Array.from({ length: CHORDS }, (_, i) => wall(...at(i), ...at(i + 1), 0.6))
}

export const makeWalls = (): Wall[] => [
  wall(20, 245, 20, 600),
  ...archWalls(),
  wall(470, 245, 470, 790),
  wall(420, 300, 420, 790),
  wall(420, 760, 470, 760, 0.1),
  wall(420, 300, 470, 255, 0.45, 'gate'),
  wall(20, 600, 135, 700),
  wall(420, 600, 305, 700),
  wall(60, 520, 60, 600),
  wall(60, 600, 115, 645),
  wall(60, 520, 115, 645, 0.6, 'sling'),
  wall(380, 520, 380, 600),
  wall(380, 600, 325, 645),
  wall(380, 520, 325, 645, 0.6, 'sling'),
  ...[150, 205, 260].map(x => wall(x, 150, x + 30, 150, 0.5, 'target')),
]

export const makeBumpers = (): Bumper[] => [
  { x: 165, y: 260, r: 24, glow: 0 },
  { x: 275, y: 260, r: 24, glow: 0 },
  { x: 220, y: 350, r: 24, glow: 0 },
  { x: 345, y: 165, r: 18, glow: 0 },
]

export const makeLanes = (): Lane[] => [180, 245, 310].map(x => ({ x, y: 72, on: false, inside: false, glow: 0 }))

const flipper = (x: number, rest: number, raised: number): Flipper => ({
  x,
  y: 705,
  rest,
  raised,
  angle: rest,
  speed: 0,
  held: false,
})

/** The left one, then the right one. */
export const makeFlippers = (): Flipper[] => [flipper(140, 0.52, -0.5), flipper(300, Math.PI - 0.52, Math.PI + 0.5)]
