/** The menu of games that begin with one of three choices: sizes, layouts, modes. */
import type { Env } from '../../contract'
import type { Rect } from '../basics/geometry'
import { textIn } from '../basics/text'
import type { makeFlatButtons } from './buttons'

export type Choice = { name: string; record: string }
export type ChoiceLook = {
  picked: string
  other: string
  /** Of the record line. */
  ink: string
  size?: number
  at?: (i: number) => Rect
}

const CARD = (i: number): Rect => ({ x: 230, y: 180 + 115 * i, w: 340, h: 95 })

export function drawChoices(
  env: Env,
  { button }: Pick<ReturnType<typeof makeFlatButtons>, 'button'>,
  choices: readonly Choice[],
  picked: number,
  start: (i: number) => void,
  { picked: lit, other, ink, size = 24, at = CARD }: ChoiceLook,
) {
  choices.forEach(({ name, record }, i) => {
    const { x, y, w, h } = at(i)
    button(x, y, w, h, '', () => start(i), i === picked ? lit : other)
    textIn(env, w - 20, name, x + w / 2, y + 0.35 * h, size)
    textIn(env, w - 20, record, x + w / 2, y + 0.69 * h, 15, ink)
  })
}

/** Starts the choice that a key means on this menu: its digit, or Enter and Space for the one picked last. */
export function choose(code: string, picked: number, start: (i: number) => void) {
  if (code === 'Enter' || code === 'Space') start(picked)
  else if (/^Digit[123]$/.test(code)) start(Number(code.slice(5)) - 1)
}
