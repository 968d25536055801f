/** For games that are typed into: the letter of a key press, and a keyboard on the canvas for those who have none. */
import type { Env, KeyInfo } from '../../contract'
import { shade, upright } from '../basics/draw'
import type { Rect } from '../basics/geometry'
import { raised } from '../paint/raised'

const ROWS = ['QWERTYUIOP', 'ASDFGHJKL', 'ZXCVBNM']

export type LetterKey = Rect & { letter: string }
/** `left`: where each of the three rows begins. */
export type KeyPlan = { left: readonly [number, number, number]; top: number; w: number; h: number; gap: number }

export function letterKeys({ left, top, w, h, gap }: KeyPlan): LetterKey[] {
  return ROWS.flatMap((row, r) =>
    [...row].map((letter, i) => ({ letter, x: left[r] + i * (w + gap), y: top + r * (h + gap), w, h })),
  )
}

/**
 * The letter A to Z that a press types. The player's layout decides; where it types another script, the key's place does.
 */
export function letterOf({ code, key }: Pick<KeyInfo, 'code' | 'key'>): string | undefined {
  if (key && /^[a-z]$/i.test(key)) return key.toUpperCase()
  return !key || /^\p{L}$/u.test(key) ? /^Key([A-Z])$/.exec(code)?.[1] : undefined
}

/** One key; `base` is its colour in six hex digits. */
export function drawKey(
  { ctx, text }: Pick<Env, 'ctx' | 'text'>,
  key: Rect,
  label: string,
  base: string,
  { ink = '#fff', size = 22 } = {},
) {
  const { x, y, w, h } = key
  raised(ctx, key, upright(ctx, y, y + h, shade(base, 20), shade(base, -10)), { r: 8, drop: 3 })
  text(label, x + w / 2, y + h / 2 + 1, size, ink)
}
