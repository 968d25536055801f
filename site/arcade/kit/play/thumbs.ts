/** Thumbs that take turns at steering, maybe beside one that taps. */
import type { PointerInfo, PointerKind } from '../../contract'
import type { Point } from '../basics/geometry'

/** `wait`: seconds until it leads others. */
type Thumb = Point & { id: number; wait: number }

/**
 * The thumb that came down last leads; when it lifts, the one before it takes over. `lead` hears where to at every
 * change, and undefined when none is left.
 */
export function makeThumbs(lead: (to: Point | undefined) => void) {
  let thumbs: Thumb[] = []
  let leader: Thumb | undefined
  function choose() {
    const next = thumbs.filter(({ wait }) => wait <= 0).at(-1) ?? thumbs[0]
    if (next === leader) return
    leader = next
    lead(next)
  }
  return {
    /** A press that may be a mere tap gets a `wait`, Infinity if it surely is one: it leads at once only when alone. */
    pointer(type: PointerKind, x: number, y: number, { pointerId: id }: PointerInfo, wait = 0) {
      if (type === 'down') thumbs.push({ id, x, y, wait })
      else if (type === 'up') thumbs = thumbs.filter(thumb => thumb.id !== id)
      else thumbs = thumbs.map(thumb => (thumb.id === id ? { ...thumb, x, y } : thumb))
      choose()
    },
    /** Lets the waits run. */
    step(dt: number) {
      for (const thumb of thumbs) thumb.wait -= dt
      choose()
    },
  }
}
