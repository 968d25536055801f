import { apart, type Point } from '../../kit/basics/geometry'

/** Pixels a tile. */
export const T = 40
export const COLS = 20
export const ROWS = 15

export type Wall = { k: 'steel' | 'brick'; hp: number }
/** Row by row; open ground holds nothing. */
export type Grid = (Wall | undefined)[][]
export type Tile = { c: number; r: number }

/** "#" is steel, "b" brick; the player starts on "P", enemies on "E". */
const LAYOUTS = [
  [
    '####################',
    '#P.......b........E#',
    '#..bb....b....bb...#',
    '#..b..........b....#',
    '#......###.........#',
    '#.bbb..........bbb.#',
    '#........bb........#',
    '#..##....bb....##..#',
    '#........bb........#',
    '#.bbb..........bbb.#',
    '#.........###......#',
    '#....b..........b..#',
    '#...bb....b....bb..#',
    '#E........b.......E#',
    '####################',
  ],
  [
    '####################',
    '#P..b.........b...E#',
    '#...b...####..b....#',
    '#bb.b..........b.bb#',
    '#......bbbbbb......#',
    '#..#............#..#',
    '#..#..bb....bb..#..#',
    '#.....b..##..b.....#',
    '#..#..bb....bb..#..#',
    '#..#............#..#',
    '#......bbbbbb......#',
    '#bb.b..........b.bb#',
    '#...b...####..b....#',
    '#E..b.........b...E#',
    '####################',
  ],
  [
    '####################',
    '#P.....b....b.....E#',
    '#.###..b....b..###.#',
    '#.#....bbbbbb....#.#',
    '#.#..............#.#',
    '#....bb..##..bb....#',
    '#bbb.b........b.bbb#',
    '#......b.##.b......#',
    '#bbb.b........b.bbb#',
    '#....bb..##..bb....#',
    '#.#..............#.#',
    '#.#....bbbbbb....#.#',
    '#.###..b....b..###.#',
    '#E.....b....b.....E#',
    '####################',
  ],
]

export const centre = ({ c, r }: Tile): Point => ({ x: T * c + T / 2, y: T * r + T / 2 })
export const tileAt = ({ x, y }: Point): Tile => ({ c: Math.floor(x / T), r: Math.floor(y / T) })

/** A round's arena, every brick whole, with its starting places in reading order. */
export function buildArena(round: number): { grid: Grid; start: Point; spawns: Point[] } {
  const layout = LAYOUTS[(round - 1) % LAYOUTS.length]
  const places = (sign: string) =>
    layout.flatMap((row, r) => [...row].flatMap((cell, c) => (cell === sign ? [centre({ c, r })] : [])))
  const wall = (cell: string): Wall | undefined =>
    cell === '#' ? { k: 'steel', hp: 1 } : cell === 'b' ? { k: 'brick', hp: 2 } : undefined
  return { grid: layout.map(row => [...row].map(wall)), start: places('P')[0], spawns: places('E') }
}

/** Outside the arena everything is solid. */
export const solid = (grid: Grid, { c, r }: Tile) => r < 0 || r >= ROWS || c < 0 || c >= COLS || !!grid[r][c]

/** Does the square of that half-side around the point touch a wall? */
export function hitsWall(grid: Grid, { x, y }: Point, half: number): boolean {
  const from = tileAt({ x: x - half, y: y - half })
  const to = tileAt({ x: x + half, y: y + half })
  for (let r = from.r; r <= to.r; r++) for (let c = from.c; c <= to.c; c++) if (solid(grid, { c, r })) return true
  return false
}

export function lineOfSight(grid: Grid, a: Point, b: Point): boolean {
  const steps = Math.ceil(apart(b, a) / 10)
  for (let i = 1; i < steps; i++) {
    const k = i / steps
    if (solid(grid, tileAt({ x: a.x + k * (b.x - a.x), y: a.y + k * (b.y - a.y) }))) return false
  }
  return true
}

/** The four ways from a tile, in the order in which equal ones are preferred. */
export const neighbours = ({ c, r }: Tile): Tile[] => [
  { c: c + 1, r },
  { c: c - 1, r },
  { c, r: r + 1 },
  { c, r: r - 1 },
]

/** For every tile how many steps it is from the goal; infinitely many where no way leads. */
export function distancesTo(grid: Grid, goal: Tile): number[][] {
  const field = grid.map(row => row.map(() => Infinity))
  field[goal.r][goal.c] = 0
  const queue = [goal]
  for (const tile of queue) {
    for (const next of neighbours(tile)) {
      if (solid(grid, next) || field[next.r][next.c] < Infinity) continue
      field[next.r][next.c] = field[tile.r][tile.c] + 1
      queue.push(next)
    }
  }
  return field
}
