/** The course. Lengths in pixels; a rectangle is [x, y, width, height]. */

export type Spot = readonly [x: number, y: number]
export type Box = readonly [x: number, y: number, w: number, h: number]
/** Closed from the last corner to the first. */
export type Polygon = readonly Spot[]
export type Slope = { r: Box; f: Spot }
export type Bumper = { x: number; y: number; r: number }
/** A bar that turns about its hub: half its length, and radians a second, clockwise on the screen. */
export type Mill = { x: number; y: number; len: number; w: number }

export type Hole = {
  par: number
  tee: Spot
  cup: Spot
  /** The edge of the green. */
  bound: Polygon
  blocks?: Polygon[]
  /** Ground that pulls with `f` pixels a second, squared; where slopes overlap they add up. */
  slopes?: Slope[]
  water?: Box[]
  sand?: Box[]
  ice?: Box[]
  bumpers?: Bumper[]
  mills?: Mill[]
  /** Pairs of mouths: what enters one comes out of the other. */
  portals?: { a: Spot; b: Spot }[]
}

const box = (x: number, y: number, w: number, h: number): Polygon => [
  [x, y],
  [x + w, y],
  [x + w, y + h],
  [x, y + h],
]

export const HOLES: readonly Hole[] = [
  {
    par: 2,
    tee: [160, 300],
    cup: [640, 300],
    bound: box(100, 200, 600, 200),
    blocks: [box(390, 260, 20, 80)],
  },
  {
    par: 3,
    tee: [210, 150],
    cup: [650, 480],
    bound: [
      [80, 80],
      [340, 80],
      [340, 400],
      [720, 400],
      [720, 560],
      [80, 560],
    ],
    blocks: [
      [
        [420, 440],
        [460, 480],
        [420, 520],
        [380, 480],
      ],
    ],
  },
  {
    par: 3,
    tee: [130, 300],
    cup: [670, 300],
    bound: box(80, 120, 640, 360),
    slopes: [
      { r: [260, 120, 120, 360], f: [0, -170] },
      { r: [420, 120, 120, 360], f: [0, 170] },
    ],
  },
  {
    par: 3,
    tee: [140, 200],
    cup: [660, 200],
    bound: box(80, 100, 640, 400),
    water: [[300, 100, 200, 300]],
  },
  {
    par: 3,
    tee: [400, 500],
    cup: [400, 130],
    bound: box(100, 80, 600, 460),
    blocks: [
      [
        [400, 270],
        [450, 320],
        [400, 370],
        [350, 320],
      ],
      box(230, 200, 40, 40),
      box(530, 200, 40, 40),
    ],
    bumpers: [
      { x: 300, y: 380, r: 16 },
      { x: 500, y: 380, r: 16 },
    ],
  },
  {
    par: 4,
    tee: [130, 120],
    cup: [670, 120],
    bound: box(60, 60, 680, 500),
    blocks: [box(200, 60, 20, 360), box(400, 200, 20, 360), box(580, 60, 20, 360)],
  },
  {
    par: 3,
    tee: [130, 300],
    cup: [640, 300],
    bound: box(80, 140, 640, 320),
    slopes: [{ r: [80, 140, 280, 320], f: [95, 0] }],
    water: [
      [380, 140, 40, 100],
      [380, 360, 40, 100],
    ],
    sand: [[540, 240, 60, 120]],
  },
  {
    par: 4,
    tee: [130, 300],
    cup: [650, 300],
    bound: box(60, 60, 680, 480),
    water: [
      [380, 60, 180, 210],
      [380, 330, 180, 210],
    ],
    blocks: [box(590, 240, 120, 10), box(590, 350, 120, 10), box(590, 240, 10, 120)],
  },
  {
    par: 4,
    tee: [110, 500],
    cup: [400, 300],
    bound: box(60, 60, 680, 480),
    water: [[580, 70, 150, 140]],
    slopes: [{ r: [510, 230, 230, 160], f: [0, -110] }],
    blocks: [box(300, 200, 200, 10), box(300, 390, 200, 10), box(300, 200, 10, 200), box(490, 200, 10, 120)],
  },
  {
    par: 3,
    tee: [140, 300],
    cup: [660, 300],
    bound: box(80, 200, 640, 200),
    mills: [{ x: 400, y: 300, len: 94, w: 1.5 }],
  },
  {
    par: 3,
    tee: [130, 300],
    cup: [670, 300],
    bound: box(80, 80, 640, 440),
    bumpers: [
      { x: 300, y: 200, r: 22 },
      { x: 300, y: 400, r: 22 },
      { x: 420, y: 300, r: 26 },
      { x: 540, y: 190, r: 22 },
      { x: 540, y: 410, r: 22 },
      { x: 610, y: 300, r: 14 },
    ],
    sand: [[180, 260, 50, 80]],
  },
  {
    par: 4,
    tee: [130, 490],
    cup: [640, 140],
    bound: [
      [80, 420],
      [80, 560],
      [720, 560],
      [720, 80],
      [560, 80],
      [560, 420],
    ],
    mills: [{ x: 640, y: 300, len: 74, w: -1.2 }],
    bumpers: [{ x: 420, y: 490, r: 16 }],
    slopes: [{ r: [560, 380, 160, 180], f: [-60, 0] }],
  },
  {
    par: 3,
    tee: [150, 300],
    cup: [650, 300],
    bound: box(80, 100, 640, 400),
    blocks: [box(380, 100, 40, 400)],
    portals: [{ a: [290, 180], b: [500, 420] }],
    water: [[560, 130, 90, 90]],
    bumpers: [{ x: 600, y: 380, r: 14 }],
  },
  {
    par: 4,
    tee: [120, 470],
    cup: [150, 150],
    bound: box(60, 60, 680, 480),
    blocks: [box(60, 240, 460, 20)],
    ice: [[200, 290, 300, 220]],
    mills: [{ x: 630, y: 250, len: 80, w: 1.3 }],
    bumpers: [{ x: 390, y: 150, r: 18 }],
    sand: [[230, 90, 60, 70]],
  },
]
