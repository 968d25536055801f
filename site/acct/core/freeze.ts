/** Pressed one after another, they freeze the signed-in account without a sign on the screen. */
const SEQUENCE = ['Alt', 'Meta', 'J']
const WITHIN = 3000

/** Gives the listener for the page's key presses. */
export function makeFreezeSwitch(now: () => number, freeze: () => void) {
  let pressed: { key: string; at: number }[] = []
  return ({ key: typed }: { key: string }) => {
    const key = typed?.length === 1 ? typed.toUpperCase() : typed
    pressed = SEQUENCE.includes(key) ? pressed.filter(({ at }) => now() - at <= WITHIN) : []
    if (!SEQUENCE.includes(key) || pressed.at(-1)?.key === key) return
    pressed = [...pressed, { key, at: now() }].slice(-SEQUENCE.length)
    if (pressed.map(press => press.key).join() !== SEQUENCE.join()) return
    pressed = []
    freeze()
  }
}
