/** Points, rectangles and distances, in the game's own pixels. */

export type Point = { x: number; y: number }
export type Rect = { x: number; y: number; w: number; h: number }

/** How far two points are apart. */
export const apart = (a: Point, b: Point) => Math.hypot(a.x - b.x, a.y - b.y)

/** Edges belong to the rectangle; a missing one is never hit. */
export function inside(b: Rect | undefined, x: number, y: number): boolean {
  return !!b && x >= b.x && x <= b.x + b.w && y >= b.y && y <= b.y + b.h
}

/** The name of the rectangle under the point. */
export function under<Name extends string>(rects: Record<Name, Rect>, x: number, y: number): Name | undefined {
  return (Object.keys(rects) as Name[]).find(name => inside(rects[name], x, y))
}

/** The point of the segment from A to B that is nearest to P. */
export function closest(px: number, py: number, ax: number, ay: number, bx: number, by: number): Point {
  const dx = bx - ax
  const dy = by - ay
  const length2 = dx * dx + dy * dy
  const k = length2 && Math.max(0, Math.min(1, ((px - ax) * dx + (py - ay) * dy) / length2))
  return { x: ax + k * dx, y: ay + k * dy }
}

/** How far P is from the segment from A to B. */
export function segmentDistance(px: number, py: number, ax: number, ay: number, bx: number, by: number): number {
  const { x, y } = closest(px, py, ax, ay, bx, by)
  return Math.hypot(px - x, py - y)
}

/** How far P is from the rectangle; 0 inside. */
export function rectDistance(px: number, py: number, { x, y, w, h }: Rect): number {
  return Math.hypot(Math.max(x - px, 0, px - x - w), Math.max(y - py, 0, py - y - h))
}

/** The nearest of these things, as `far` measures them; none when all are farther than `reach`. */
export function nearest<T>(things: readonly T[], far: (thing: T) => number, reach: number): T | undefined {
  let found: T | undefined
  let least = reach
  for (const thing of things) {
    const away = far(thing)
    if (away > least || (found !== undefined && away === least)) continue
    found = thing
    least = away
  }
  return found
}
