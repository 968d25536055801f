import type { Dir } from '../../../kit/play/steer'
import { COLS, opposite, wrap } from './maze'

/** Whoever walks the grid. */
export type Mover = {
  /** The cell reached last. */
  tx: number
  ty: number
  /** Missing while it rests on its cell. */
  dir?: Dir
  /** The share of the way to the next cell, from 0 up to, not including, 1. */
  prog: number
  /** Where it is, in cells. */
  fx: number
  fy: number
}

/**
 * Moves along the grid. `choose` names the way on at every cell; `arrive` may end the move by answering false. What is
 * left of the distance at a cell carries on into the next one.
 */
export function advance(mover: Mover, distance: number, choose: () => Dir | undefined, arrive: () => boolean) {
  let left = distance
  mover.dir ??= choose()
  while (mover.dir && left > 0) {
    if (left < 1 - mover.prog) {
      mover.prog += left
      return
    }
    left -= 1 - mover.prog
    mover.prog = 0
    mover.tx = wrap(mover.tx + mover.dir.x)
    mover.ty += mover.dir.y
    if (!arrive()) return
    mover.dir = choose()
  }
}

export function syncPos(mover: Mover) {
  const { tx, ty, dir, prog } = mover
  const x = tx + (dir?.x ?? 0) * prog
  mover.fx = x < -0.5 ? x + COLS : x > COLS - 0.5 ? x - COLS : x
  mover.fy = ty + (dir?.y ?? 0) * prog
}

/** Turns round on the spot, between cells as well. */
export function reverse(mover: Mover) {
  if (!mover.dir) return
  if (mover.prog > 0) {
    mover.tx = wrap(mover.tx + mover.dir.x)
    mover.ty += mover.dir.y
    mover.prog = 1 - mover.prog
  }
  mover.dir = opposite(mover.dir)
}
