/** The rivals: they like open space, straight lines and the player's way. */
import type { Point } from '../../kit/basics/geometry'
import type { Dir } from '../../kit/play/steer'
import { ahead, type Chance, flood, free, type Grid, turned } from './arena'

export type Rider = Point & {
  dir: Dir
  /** How often it chooses well, 0 to 1. */
  skill: number
  /** How keenly it cuts the player off. */
  aggr: number
}

/** Farther regions than this all count as open. */
const REGION = 300
const VIEW = 20

const steps = (a: Point, b: Point) => Math.abs(a.x - b.x) + Math.abs(a.y - b.y)

/** The heading for this tick; `prey` is the player while it can be caught. Without a free cell it rides on. */
export function think(grid: Grid, rider: Rider, prey: (Point & { dir: Dir }) | undefined, { rand }: Chance): Dir {
  const aim = prey && { x: prey.x + 6 * prey.dir.x, y: prey.y + 6 * prey.dir.y }
  let choice = rider.dir
  let most = -Infinity
  for (const quarters of [0, 1, -1]) {
    const dir = turned(rider.dir, quarters)
    const next = ahead(rider, dir)
    if (!free(grid, next.x, next.y)) continue
    let run = 0
    while (run < VIEW && free(grid, next.x + (run + 1) * dir.x, next.y + (run + 1) * dir.y)) run++
    let score = 2 * flood(grid, next, REGION) + run + (quarters ? 0 : 4) + rand(0, 6)
    if (aim && steps(next, aim) < steps(rider, aim)) score += 5 * rider.skill * rider.aggr
    if (rand(0, 1) > rider.skill) score = rand(0, 50)
    if (score <= most) continue
    most = score
    choice = dir
  }
  return choice
}
