/** How a wave stands when it opens, and how the bunkers are built. */
import type { Point } from '../../kit/basics/geometry'

const COLUMNS = 10
const ROWS = 5
/** Pixels between the middles of neighbours. */
const GAP_X = 52
const GAP_Y = 40
/** The wave from which the commanders of the top row are armoured. */
const ARMOURED = 4

export type Alien = Point & {
  row: number
  /** 2: the commanders of the top row, 1: the two rows below, 0: the rest. */
  type: 0 | 1 | 2
  hp: number
  /** Seconds left of the white flash after a hit. */
  hit: number
}

/** `x` and `y` are the top left corner. */
export type Block = Point & { hp: number }

const TYPES = [2, 1, 1, 0, 0] as const

/** Which cells are manned; the waves go through the shapes in turn. */
const SHAPES: ((row: number, column: number) => boolean)[] = [
  () => true,
  (row, column) => row === 0 || (row + column) % 2 === 0,
  (row, column) => row < 2 || Math.abs(column - 4.5) <= 4.5 - 0.9 * row,
  (row, column) => row === 0 || column < 4 || column > 5,
]

export const hasBoss = (wave: number) => wave % 5 === 0

/** Row by row. A mothership brings a smaller escort, without the two upper rows. */
export function muster(wave: number): Alien[] {
  const manned = SHAPES[(wave - 1) % SHAPES.length]
  const top = 80 + 14 * Math.min(wave - 1, 5)
  const aliens: Alien[] = []
  for (let row = hasBoss(wave) ? 2 : 0; row < ROWS; row++) {
    for (let column = 0; column < COLUMNS; column++) {
      if (!manned(row, column)) continue
      const hp = wave >= ARMOURED && row === 0 ? 2 : 1
      aliens.push({ x: 120 + GAP_X * column, y: top + GAP_Y * row, row, type: TYPES[row], hp, hit: 0 })
    }
  }
  return aliens
}

/** Side of a block in pixels, and the height on the screen at which the bunkers begin. */
export const BLOCK = 7
export const BUNKER_TOP = 462
const BUNKER = ['..########..', '############', '############', '############', '####....####', '####....####']

export function buildShields(): Block[] {
  const blocks: Block[] = []
  for (const left of [110, 290, 470, 650]) {
    for (const [row, cells] of BUNKER.entries()) {
      for (const [column, cell] of [...cells].entries()) {
        if (cell === '#') blocks.push({ x: left + BLOCK * column, y: BUNKER_TOP + BLOCK * row, hp: 2 })
      }
    }
  }
  return blocks
}
