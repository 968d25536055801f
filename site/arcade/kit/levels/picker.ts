/** The screen on which the player picks an open level or rival of a ladder. */
import type { Env, KeyInfo, PointerKind } from '../../contract'
import { inside, type Rect } from '../basics/geometry'
import { clamp, wrap } from '../basics/number'
import { dirOf } from '../play/steer'

/**
 * `open` tells how many of the cards may be picked; `row` is how far the up and down keys go. The highlight starts on
 * the last open card. A press on a locked one only highlights it; where `refuse` says why, the highlight stays. With
 * `round` it goes everywhere: the keys lead through all cards, locked ones too, and from the last on to the first.
 */
export function makePicker(
  env: Pick<Env, 'pointer'>,
  cards: readonly Rect[],
  open: () => number,
  row: number,
  pick: (i: number) => void,
  refuse?: (i: number) => void,
  round = false,
) {
  const picker = {
    selIdx: open() - 1,

    choose(i: number) {
      if (i < open() || round || !refuse) picker.selIdx = i
      if (i >= open()) return refuse?.(i)
      // The press ends here: what opens has no part in it.
      env.pointer.down = false
      pick(i)
    },

    /** The arrows lead from card to card; a digit chooses its card at once. */
    key(code: string, down: boolean, { repeat }: Pick<KeyInfo, 'repeat'>) {
      const dir = dirOf(code)
      const digit = Number(/^Digit([1-9])$/.exec(code)?.[1])
      if (down && !repeat && digit <= cards.length) picker.choose(digit - 1)
      else if (down && dir) {
        const next = picker.selIdx + dir.x + row * dir.y
        picker.selIdx = round ? wrap(next, cards.length) : clamp(next, 0, open() - 1)
      } else if (down && !repeat && (code === 'Space' || code === 'Enter')) picker.choose(picker.selIdx)
    },

    pointer(type: PointerKind, x: number, y: number) {
      const i = type === 'down' ? cards.findIndex(card => inside(card, x, y)) : -1
      if (i >= 0) picker.choose(i)
    },
  }
  return picker
}
