/** Thumbs that take turns at steering, maybe beside one that taps. */
import type { PointerInfo, PointerKind } from '../../contract'
import type { Point } from '../basics/geometry'

export type Thumb = Point & { id: number }
/** Hears of a thumb wherever it leads to, and undefined when none is left. */
type Lead = (to: Thumb | undefined) => void

/** The thumb that came down last leads; when it lifts, the one before it takes over. */
export function makeThumbs(lead: Lead) {
  /** `wait`: seconds until it leads others. */
  let thumbs: (Thumb & { wait: number })[] = []
  let leader: Thumb | undefined
  function choose(among = thumbs) {
    const next = among.filter(({ wait }) => wait <= 0).at(-1) ?? among[0]
    if (next === leader) return
    leader = next
    lead(next)
  }
  return {
    /** A press that may be a mere tap gets a `wait`, Infinity if it surely is one: it leads at once only when alone. */
    pointer(type: PointerKind, x: number, y: number, { pointerId: id = 0, lost }: PointerInfo, wait = 0) {
      if (type === 'down') thumbs.push({ id, x, y, wait })
      else if (type === 'up') thumbs = thumbs.filter(thumb => thumb.id !== id)
      else thumbs = thumbs.map(thumb => (thumb.id === id ? { ...thumb, x, y } : thumb))
      // A pause takes one after the other away: none of them takes over meanwhile.
      choose(lost ? thumbs.filter(thumb => thumb === leader) : thumbs)
    },
    /** Lets the waits run. */
    step(dt: number) {
      for (const thumb of thumbs) thumb.wait -= dt
      choose()
    },
  }
}

/**
 * One thumb leads, whatever another does beside it; when it lifts, the one that still lies takes over. With `hovers` a
 * mouse leads also while no button is held.
 */
export function makeRelay(lead: Lead = () => {}, hovers = false) {
  let leader: Thumb | undefined
  const thumbs = makeThumbs(to => {
    leader = to
    lead(to)
  })
  return {
    /** Where the leading thumb, or the pressed mouse, is. */
    at: (): Point | undefined => leader,
    pointer(type: PointerKind, x: number, y: number, e: PointerInfo) {
      thumbs.pointer(type, x, y, e, Infinity)
      if (hovers && !leader && !e.lost) lead({ id: e.pointerId ?? 0, x, y })
    },
  }
}
