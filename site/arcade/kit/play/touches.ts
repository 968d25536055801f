/** How far beside its mark a finger may come down on a small phone, in the game's pixels. */
export const FINGERTIP = 40

/** What each finger on the canvas is doing, for games that two thumbs play at once. */
export function makeTouches<Act>() {
  const acts = new Map<number, Act>()
  return {
    press: (id: number, act: Act) => void acts.set(id, act),
    /** Changes what a finger that lies on the canvas is doing. */
    turn(id: number, act: Act) {
      if (acts.has(id)) acts.set(id, act)
    },
    /** Gives what the player lets go of: nothing when the finger was `lost`. */
    release(id: number, lost: true | undefined): Act | undefined {
      const act = acts.get(id)
      acts.delete(id)
      return lost ? undefined : act
    },
    of: (id: number) => acts.get(id),
    /** Is a finger doing this now? */
    holds: (act: Act) => [...acts.values()].includes(act),
  }
}
