import type { Helpers } from '../../contract'

export const SIZE = 10
const CELLS = SIZE * SIZE

/** The fleet, in the order in which it is placed. */
export const SIZES = [5, 4, 3, 3, 2]
export const NAMES = ['Carrier', 'Battleship', 'Cruiser', 'Submarine', 'Destroyer']

/** What a cell shows to the enemy. */
export const UNKNOWN = 0
export const MISS = 1
export const HIT = 2
export const SUNK = 3

/** Cells are numbered row after row. */
export type Ship = { cells: number[]; hits: number; hz: boolean }
export type Side = {
  /** By cell, the number of the ship there, −1 for open water. */
  occ: number[]
  /** By cell, one of the codes above. */
  shots: number[]
  /** By number; a ship that isn't placed is missing. */
  ships: (Ship | undefined)[]
}
export type Shot = 'miss' | 'hit' | 'sunk'

export const newSide = (): Side => ({
  occ: Array(CELLS).fill(-1),
  shots: Array(CELLS).fill(UNKNOWN),
  ships: SIZES.map(() => undefined),
})

/** `length` cells from this one to the right or down; none when they leave the grid. */
export function span(start: number, length: number, hz: boolean): number[] {
  const first = hz ? start % SIZE : Math.floor(start / SIZE)
  if (first + length > SIZE) return []
  return Array.from({ length }, (_, i) => start + i * (hz ? 1 : SIZE))
}

/** Ships may touch. */
export function fits(side: Side, ship: number, start: number, hz: boolean): boolean {
  const cells = span(start, SIZES[ship], hz)
  return cells.length > 0 && cells.every(cell => side.occ[cell] < 0)
}

export function put(side: Side, ship: number, start: number, hz: boolean) {
  const cells = span(start, SIZES[ship], hz)
  for (const cell of cells) side.occ[cell] = ship
  side.ships[ship] = { cells, hits: 0, hz }
}

/** Takes the ship off the grid. */
export function pickUp(side: Side, ship: number) {
  side.occ = side.occ.map(held => (held === ship ? -1 : held))
  side.ships[ship] = undefined
}

/** The next ship to place, −1 when the fleet is complete. */
export const nextShip = ({ ships }: Side) => ships.findIndex(ship => !ship)

export function randomFleet({ rand, randInt }: Pick<Helpers, 'rand' | 'randInt'>): Side {
  const side = newSide()
  for (const ship of SIZES.keys()) {
    while (!side.ships[ship]) {
      const hz = rand(0, 1) < 0.5
      const start = randInt(0, CELLS - 1)
      if (fits(side, ship, start, hz)) put(side, ship, start, hz)
    }
  }
  return side
}

export const isSunk = ({ hits, cells }: Ship) => hits === cells.length
export const afloat = ({ ships }: Side) => ships.filter((ship): ship is Ship => !!ship && !isSunk(ship))

/** A shot at a cell that was not fired at before. */
export function fire(side: Side, cell: number): Shot {
  const ship = side.ships[side.occ[cell]]
  side.shots[cell] = ship ? HIT : MISS
  if (!ship) return 'miss'
  ship.hits++
  if (!isSunk(ship)) return 'hit'
  for (const at of ship.cells) side.shots[at] = SUNK
  return 'sunk'
}
