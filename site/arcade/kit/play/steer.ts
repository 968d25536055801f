/** What the player's hands ask for: a held engine, a direction, the way of a swipe. */
import type { Env } from '../../contract'
import type { Point } from '../basics/geometry'

/** One step on a grid. There are these four alone, so they may be compared with ===. */
export type Dir = Readonly<Point>

export const UP: Dir = { x: 0, y: -1 }
export const DOWN: Dir = { x: 0, y: 1 }
export const LEFT: Dir = { x: -1, y: 0 }
export const RIGHT: Dir = { x: 1, y: 0 }

const KEYS = new Map([
  ['ArrowUp', UP],
  ['KeyW', UP],
  ['ArrowDown', DOWN],
  ['KeyS', DOWN],
  ['ArrowLeft', LEFT],
  ['KeyA', LEFT],
  ['ArrowRight', RIGHT],
  ['KeyD', RIGHT],
])

/** The direction of an arrow key or of W, A, S and D. */
export const dirOf = (code: string): Dir | undefined => KEYS.get(code)

/** The direction along the longer side of a way; up or down when both are equal. */
export function mainAxis(dx: number, dy: number): Dir {
  if (Math.abs(dx) > Math.abs(dy)) return dx > 0 ? RIGHT : LEFT
  return dy > 0 ? DOWN : UP
}

/** Also the pad's up arrow and action button. */
export const FLY_KEYS = ['Space', 'ArrowUp', 'KeyW']

type Way = -1 | 0 | 1

/** Where the held arrow keys, or W, A, S and D, lead: `x` to the right, `y` down. Opposite ones cancel out. */
export function arrows(keys: Env['keys']): { x: Way; y: Way } {
  const held = (arrow: string, letter: string) => Number(keys[arrow] || keys[letter] || false)
  return {
    x: (held('ArrowRight', 'KeyD') - held('ArrowLeft', 'KeyA')) as Way,
    y: (held('ArrowDown', 'KeyS') - held('ArrowUp', 'KeyW')) as Way,
  }
}

/** Is a fly key, the mouse or any finger held? */
export function holding({ keys, pointer }: Pick<Env, 'keys' | 'pointer'>): boolean {
  return FLY_KEYS.some(code => keys[code]) || pointer.down || pointer.fingers > 0
}
