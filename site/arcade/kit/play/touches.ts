/** What each finger on the canvas is doing, for games that two thumbs play at once. */
import type { Env } from '../../contract'

export function makeTouches<Act>({ pointer }: Pick<Env, 'pointer'>) {
  const acts = new Map<number, Act>()
  /** The shared pointer as the last event left it. When it differs, a finger was lifted during a pause. */
  let down = false
  function current() {
    if (pointer.down !== down) acts.clear()
    down = pointer.down
    return acts
  }
  return {
    press(id: number, act: Act) {
      acts.set(id, act)
      down = true
    },
    /** Changes what a finger that lies on the canvas is doing. */
    turn(id: number, act: Act) {
      if (current().has(id)) acts.set(id, act)
    },
    /** Gives what the finger has done until now. */
    release(id: number): Act | undefined {
      const act = acts.get(id)
      acts.delete(id)
      down = false
      return act
    },
    of: (id: number) => current().get(id),
    /** Is a finger doing this now? */
    holds: (act: Act) => [...current().values()].includes(act),
  }
}
