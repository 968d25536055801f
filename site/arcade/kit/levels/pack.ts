/**
 * Level packs: a menu of tiles with text stars, the progress record, the keys and buttons that lead from level to level,
 * and the end of the round some time after the last level. The game builds its levels and draws them:
 *
 *   start(i)  builds level i and calls `begin(i)`          draw     `clear()`, then menu, board, buttons or result
 *   key       `if (levels.key(code, down, e)) return`      pointer  on "down" first `levels.press(x, y)`
 *   the end   `finish(won, stars)`                         update   `levels.step(dt)`
 *
 * Buttons of the game's own that leave the level are `menu` and `again`: they show the result first when it is decided.
 */
import type { Env, KeyInfo } from '../../contract'
import { fillBox, STAR_GOLD, stroke } from '../basics/draw'
import type { Point, Rect } from '../basics/geometry'
import { type FlatLook, makeFlatButtons } from '../menu/buttons'
import { makeScreens } from '../menu/screens'
import { makeProg } from './records'

export type Pack = FlatLook & {
  count: number
  start(i: number): void
  /** The text that the round ends with after the last level, and the seconds until then. */
  closing: string
  pause?: number
  /** The status line of the menu. */
  pick?: string
  /** What is kept of every level: the most stars, or the fewest moves. */
  keeps?: 'stars' | 'best'
}

export type TileLook = {
  open: string
  shut: string
  /** Height within the tile and size of the number and of the stars; without the latter none are shown. */
  number?: readonly [dy: number, size: number]
  stars?: readonly [dy: number, size: number]
  gold?: string
}

export const starText = (stars: number) => '★'.repeat(stars) + '☆'.repeat(3 - stars)

/** `Extra` names the game's own screens besides the menu, play and result. */
export function makePack<Extra extends string = never, Hand = Point>(env: Env, pack: Pack) {
  const { count, start, closing, pause = 1.4, pick = 'Pick a level' } = pack
  const screens = makeScreens<'menu' | 'play' | 'result' | Extra, Hand>(env, 'menu')
  const { button, clear, press } = makeFlatButtons(env, pack)
  const prog = makeProg(env, count, pack.keeps)
  let level = 0
  let won = false
  /** Seconds until the round ends; it does so even when a level is being played again. */
  let closingT = Infinity

  const hasNext = () => won && level < count - 1
  function toMenu() {
    screens.go('menu')
    env.setStatus(pick)
  }
  toMenu()

  function menu() {
    if (!screens.finish()) toMenu()
  }
  function play(i: number) {
    if (!screens.finish()) start(i)
  }
  const again = () => play(level)
  const next = () => play(level + 1)

  return {
    screens,
    prog,
    button,
    clear,
    press,
    menu,
    again,
    /** The level that is on or was last on, and whether it was won. */
    get level() {
      return level
    },
    get won() {
      return won
    },

    begin(i: number) {
      level = i
      won = false
      screens.go('play')
    },

    /** `value` is what `keeps` says: the stars or the moves of a won level. */
    finish(ok: boolean, value = 0) {
      won = ok
      screens.go('result')
      if (!ok) return
      prog.win(level, value)
      if (level === count - 1) closingT = pause
    },

    /** For the instance: the last level is won, and the round is about to end. */
    decided: () => closingT < Infinity,

    step(dt: number) {
      screens.step(dt)
      closingT -= dt
      if (closingT > 0) return
      closingT = Infinity
      env.win(closing)
    },

    /** Takes the keys that mean the same in every pack; false leaves a press to the level that is on. */
    key(code: string, down: boolean, e: KeyInfo): boolean {
      if (!screens.hears(code, down, e) || !down) return true
      const enter = code === 'Enter' || code === 'Space'
      if (screens.now === 'menu') {
        if (enter) play(prog.next())
        return true
      }
      if (code === 'Escape') {
        e.preventDefault?.()
        menu()
        return true
      }
      if (screens.now !== 'result') return false
      if (enter) play(hasNext() ? level + 1 : level)
      return true
    },

    /** Level i on the menu. true when it is open, and so has room for a word of the game's own. */
    tile(i: number, { x, y, w, h }: Rect, look: TileLook): boolean {
      const { number = [30, 26], stars, gold = STAR_GOLD } = look
      const open = prog.open(i)
      env.ctx.globalAlpha = open ? 1 : 0.55
      button(x, y, w, h, '', () => open && play(i), open ? look.open : look.shut)
      env.text(open ? i + 1 : '🔒', x + w / 2, y + number[0], number[1])
      env.ctx.globalAlpha = 1
      if (open && stars) env.text(starText(prog.of(i)), x + w / 2, y + stars[0], stars[1], gold)
      return open
    },

    /**
     * The buttons of a result in one row: the menu, the level again unless its label is empty, and after a win the next
     * one. `x` is where the full row begins; a shorter one has the same middle.
     */
    onward({ x, y, w, h }: Rect, pitch: number, labels = ['Levels', 'Retry', 'Next ▶']) {
      const row = [menu, again, next].map((fn, i) => ({ label: labels[i], fn })).filter(({ label }) => label)
      const shown = row.filter(({ fn }) => fn !== next || hasNext())
      const left = x + ((row.length - shown.length) * pitch) / 2
      shown.forEach(({ label, fn }, i) => {
        button(left + i * pitch, y, w, h, label, fn, fn === next ? '#2a7a4a' : undefined)
      })
    },

    /** A sheet that fades in over the board together with its content. */
    sheet({ x, y, w, h }: Rect, content: () => void, { edge = pack.edge, r = 16, rate = 2 } = {}) {
      const { ctx } = env
      ctx.globalAlpha = Math.min(1, rate * screens.t)
      fillBox(ctx, x, y, w, h, r, 'rgba(0,0,0,0.88)')
      stroke(ctx, edge, 2)
      content()
      ctx.globalAlpha = 1
    },

    /** The usual result of a win; `y` is the height of its buttons. */
    panel(title: string, ink: string, stars: number, y: number, line = '') {
      const { text, W } = env
      this.sheet({ x: 220, y: 200, w: 360, h: 200 }, () => {
        text(title, W / 2, 234, 28, ink)
        text(starText(stars), W / 2, 280, 38, STAR_GOLD)
        if (line) text(line, W / 2, 319, 16, '#dfe6e9')
        this.onward({ x: 240, y, w: 100, h: 42 }, 110)
      })
    },
  }
}
