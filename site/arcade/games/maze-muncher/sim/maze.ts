/** The two mazes, the directions and what can be walked on. Cells count from the top left corner. */
import { type Dir, DOWN, LEFT, RIGHT, UP } from '../../../kit/play/steer'

export const COLS = 25
export const ROWS = 23

/** A cell, or a point between cells. */
export type Cell = { x: number; y: number }

/** In the order in which robots prefer equally good ways. */
export const DIRS = [UP, LEFT, DOWN, RIGHT]
export const opposite = (dir: Dir) => DIRS[(DIRS.indexOf(dir) + 2) % 4]

/** Columns go round: the side tunnel's ends meet. */
export const wrap = (x: number) => (x + COLS) % COLS
export const cellKey = (x: number, y: number) => y * COLS + x

export const START: Cell = { x: 12, y: 15 }
export const BONUS_SPOT: Cell = { x: 12, y: 11 }
/** Above the door, where robots come out and go back in; and the middle of their house. */
export const HOME_OUT: Cell = { x: 12, y: 7 }
export const HOME_IN: Cell = { x: 12, y: 9 }

export type Maze = {
  /** # wall, . pellet, o power core, blank floor, H house, - its door, P the muncher's start. */
  rows: string[]
  /** Steps from each cell to HOME_OUT, by `cellKey`. */
  homeSteps: number[]
}

const MAP_A = `
#########################
#.....#.....#.....#.....#
#o###.#.###.#.###.#.###o#
#.......................#
#.###.#.#########.#.###.#
#.....#.....#.....#.....#
#####.#####.#.#####.#####
#####.#...........#.#####
#####.#.####-####.#.#####
     ...#HHHHHHH#...     
#####.#.#########.#.#####
#####.#...........#.#####
#####.#.#########.#.#####
#...........#...........#
#o###.#####.#.#####.###o#
#...#.......P.......#...#
###.#.#.#########.#.#.###
#.....#.....#.....#.....#
#.#######.#.#.#.#######.#
#.........#...#.........#
#.###.###.#.#.#.###.###.#
#.......................#
#########################`

const MAP_B = `
#########################
#........#.....#........#
#o##.###.#.###.#.###.##o#
#.##.###.#.###.#.###.##.#
#.......................#
#####.#####.#.#####.#####
#####.#####.#.#####.#####
#####.#...........#.#####
#####.#.####-####.#.#####
     ...#HHHHHHH#...     
#####.#.#########.#.#####
#####.#...........#.#####
#####.#.#########.#.#####
#.......#.......#.......#
#.##.#.##.#####.##.#.##.#
#o..........P..........o#
###.#.#.##.#.#.##.#.#.###
#...#.#....#.#....#.#...#
#.###.####.#.#.####.###.#
#.....#...........#.....#
#.###.#.###.#.###.#.###.#
#.......................#
#########################`

export const MAZES = [MAP_A, MAP_B].map(readMaze)

/** The mazes take turns, two levels each. */
export const mazeOf = (level: number) => MAZES[Math.floor((level - 1) / 2) % 2]

export function isFloor(rows: string[], x: number, y: number): boolean {
  return y >= 0 && y < ROWS && !'#H-'.includes(rows[y][wrap(x)])
}

function readMaze(map: string): Maze {
  const rows = map.slice(1).split('\n')
  const homeSteps: number[] = Array(COLS * ROWS).fill(Infinity)
  homeSteps[cellKey(HOME_OUT.x, HOME_OUT.y)] = 0
  const reached = [HOME_OUT]
  for (const { x, y } of reached) {
    for (const dir of DIRS) {
      const next = { x: wrap(x + dir.x), y: y + dir.y }
      if (!isFloor(rows, next.x, next.y) || homeSteps[cellKey(next.x, next.y)] < Infinity) continue
      homeSteps[cellKey(next.x, next.y)] = homeSteps[cellKey(x, y)] + 1
      reached.push(next)
    }
  }
  return { rows, homeSteps }
}
