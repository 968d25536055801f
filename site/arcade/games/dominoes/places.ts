/** Where everything lies on the table, for drawing and for taps. */
import type { Point, Rect } from '../../kit/basics/geometry'
import { inside } from '../../kit/basics/geometry'
import { type Chain, isDouble, type Match, oriented, type Side, type Tile } from './rules'

/** Short side of a tile in the chain. */
const U = 24
/** Middle line of the chain's first row. */
const Y0 = 300
/** Where the chain turns. */
const XMIN = 24
const XMAX = 776

export const BONE = { x: 664, y: 492, w: 124, h: 96 }
/** The middle of the boneyard, where tiles come from. */
export const STOCK = { x: 724, y: 532 }
export const TB_NEW = { x: 698, y: 8, w: 92, h: 38 }
export const TB_PASS = { x: 540, y: 448, w: 110, h: 36 }

/** A tile of the chain in its place; `first` is the number on its left or upper half. */
export type Placed = Rect & { tile: Tile; first: number; second: number }

/** The whole chain: the centre, the right arm, then the left one. */
export function layout({ center, L, R }: Chain): Placed[] {
  if (!center) return []
  const upright = isDouble(center)
  const w = upright ? U : 2 * U
  const h = upright ? 2 * U : U
  const x = 400 - w / 2
  const middle = { tile: center, x, y: Y0 - h / 2, w, h, first: center.a, second: center.b }
  return [middle, ...walk(R, x + w, 1), ...walk(L, x, -1)]
}

/** An arm runs outward along its rows; the right arm turns down at the edges, the left one up. */
function walk(arm: readonly Tile[], startX: number, side: 1 | -1): Placed[] {
  let x = startX
  let y = Y0
  /** 1 while the row runs to the right. */
  let dir = side
  let afterCorner = false
  return arm.map(tile => {
    const { a, b } = tile
    const across = isDouble(tile) && !afterCorner
    const length = across ? U : 2 * U
    const left = (width: number) => (dir > 0 ? x : x - width)
    const end = x + dir * length

    if (end > XMAX || end < XMIN) {
      const corner = { tile, x: left(U), y: side > 0 ? y - U / 2 : y - 1.5 * U, w: U, h: 2 * U }
      x = dir > 0 ? corner.x + U : corner.x
      y += 2 * U * side
      dir = dir > 0 ? -1 : 1
      afterCorner = true
      return { ...corner, first: side > 0 ? a : b, second: side > 0 ? b : a }
    }
    const at = across ? { x: left(U), y: y - U, w: U, h: 2 * U } : { x: left(2 * U), y: y - U / 2, w: 2 * U, h: U }
    x = end
    afterCorner = false
    return { tile, ...at, first: dir > 0 ? a : b, second: dir > 0 ? b : a }
  })
}

/** Where the tile would lie if it were played on that side. */
export function ghost(chain: Chain, tile: Tile, side: Side): Placed {
  const placed = oriented(chain, tile, side)
  const longer = side === 'C' ? { center: placed, L: [], R: [] } : { ...chain, [side]: [...chain[side], placed] }
  return layout(longer).find(place => place.tile === placed)!
}

/** The i-th of n tiles in the human's hand. */
export function handRect(i: number, n: number): Rect {
  const gap = Math.min(44, 600 / Math.max(1, n))
  return { x: 330 - (gap * (n - 1) + 34) / 2 + i * gap, y: 508, w: 34, h: 68 }
}

/** The tile of the human's hand under the point, or −1; later ones lie on top. */
export function tileAt(x: number, y: number, n: number): number {
  let i = n - 1
  while (i >= 0 && !inside(handRect(i, n), x, y)) i--
  return i
}

/** The panel of a computer player. */
export function seatPanel(seat: number, seats: number): Rect {
  const pitch = 670 / (seats - 1)
  return { x: 10 + (seat - 1) * pitch, y: 54, w: pitch - 8, h: 58 }
}

/** The middle of a tile in a hand. */
export function handPos({ hands }: Match, seat: number, i: number): Point {
  if (seat === 0) {
    const { x, y, w, h } = handRect(i, hands[0].length)
    return { x: x + w / 2, y: y + h / 2 }
  }
  const { x, y } = seatPanel(seat, hands.length)
  return { x: x + 70 + 11 * i, y: y + 36 }
}
