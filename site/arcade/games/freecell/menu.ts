/** The screen on which a deal number is typed. */
import type { Env } from '../../contract'
import { fillBox, stroke } from '../../kit/basics/draw'
import { inside, type Rect } from '../../kit/basics/geometry'
import { textWidth } from '../../kit/basics/text'
import { GOLD } from '../../kit/table/colors'
import type { Ui } from '../../kit/table/panel'
import { randomDeal } from './rules'

const KEYS = ['1', '2', '3', '4', '5', '6', '7', '8', '9', '⌫', '0', '🎲']
/**
 * Three keys to a row: "0", at index 10, lies in column 1 of row 3, at (370, 386).
 */
const keyAt = (i: number): Rect => ({ x: 300 + (i % 3) * 70, y: 236 + Math.floor(i / 3) * 50, w: 62, h: 42 })
const PLAY = { x: 300, y: 446, w: 200, h: 50 }
/**
 * Exported because the table, not this menu, shows the button and answers it; `draw` only leaves
 * room for it.
 */
export const RESUME = { x: 300, y: 504, w: 200, h: 40 }
const MAX_DIGITS = 7
const LAST_DEAL = 1_000_000

/** `start` deals the chosen number. */
export function makeMenu(env: Env, ui: Ui, start: (n: number) => void) {
  let entry = ''
  /** The next digit begins a new number. */
  let fresh = true
  /** The deal under way: Enter deals it anew only when its number is typed. */
  let open = 0

  // The first digit after `show` replaces the number on display. A lone 0 is replaced too, so no
  // number starts with a zero, and digits beyond the seventh are ignored.
  function type(digit: string) {
    if (fresh) entry = ''
    fresh = false
    if (entry.length < MAX_DIGITS) entry = entry === '0' ? digit : entry + digit
  }

  function erase() {
    entry = entry.slice(0, -1)
  }

  // Digits return early because `type` has to see `fresh` and clears it itself. After ⌫ or a
  // rolled number the next digit joins on: 42, ⌫, 7 gives 47.
  function press(name: string) {
    if (name === '⌫') erase()
    else if (name === '🎲') entry = String(randomDeal(env.randInt, LAST_DEAL))
    else return type(name)
    fresh = false
  }

  return {
    show(n: number, underWay = false) {
      entry = String(n)
      open = underWay ? n : 0
      fresh = true
    },

    tap(x: number, y: number) {
      const i = KEYS.findIndex((_, k) => inside(keyAt(k), x, y))
      if (i >= 0) {
        press(KEYS[i])
        env.sfx('blip')
      } else if (inside(PLAY, x, y)) {
        // An empty entry counts as 0, so neither deals. Unlike Enter, this button also deals the
        // untouched number under way.
        if (Number(entry)) start(Number(entry))
        else env.sfx('hit')
      }
    },

    key(code: string) {
      const digit = /^Digit(\d)$/.exec(code)
      if (digit) type(digit[1])
      else if (code === 'Backspace') erase()
      else if (code === 'Enter' && Number(entry) && !(fresh && Number(entry) === open)) start(Number(entry))
    },

    draw(clock: number, inGame: boolean, record: string) {
      const { ctx } = env
      // During a game the panel is 28 pixels taller, to hold the resume button and the record line
      // below it.
      ui.panel(170, 40, 460, inGame ? 540 : 512, 0.72)
      env.text('FreeCell', 400, 80, 36, '#ffe3b0')
      env.text('Choose a deal number (1 – 1,000,000)', 400, 118, 15, '#cfd8ea')
      fillBox(ctx, 270, 146, 260, 66, 12, 'rgba(0,0,0,0.45)')
      stroke(ctx, '#e0b04a', 2)
      const shown = `#${entry || '—'}`
      env.text(shown, 400, 180, 34)
      // The cursor shows for half of each second, just right of the centred number.
      if (Math.floor(2 * clock) % 2 === 0) {
        env.text('▏', 402 + textWidth(ctx, shown, 34) / 2, 179, 34, GOLD, 'left')
      }
      for (const [i, name] of KEYS.entries()) ui.button(keyAt(i), name, { size: 20 })
      ui.button(PLAY, inGame ? '▶ Deal this #' : '▶ Play', { on: true, size: 20 })
      env.text(record, 400, inGame ? 562 : 524, 14, '#cfd8ea')
    },
  }
}
