/** What each finger on the canvas is doing, for games that two thumbs play at once. */
import type { Env } from '../../contract'

export function makeTouches<Act extends string>({ pointer }: Pick<Env, 'pointer'>) {
  const acts = new Map<number, Act>()
  /** The shared pointer as the last event left it. When it differs, a finger was lifted during a pause. */
  let down = false
  return {
    press(id: number, act: Act) {
      acts.set(id, act)
      down = true
    },
    release(id: number) {
      acts.delete(id)
      down = false
    },
    /** Is a finger doing this now? */
    holds(act: Act): boolean {
      if (pointer.down !== down) acts.clear()
      down = pointer.down
      for (const held of acts.values()) if (held === act) return true
      return false
    },
  }
}
