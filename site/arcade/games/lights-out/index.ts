import type { Env, GameInstance } from '../../contract'
import { inside, under } from '../../kit/basics/geometry'
import { record, whole } from '../../kit/basics/saved'
import { makeRecord, readList } from '../../kit/levels/records'
import { liftFinger } from '../../kit/menu/buttons'
import { makeScreens } from '../../kit/menu/screens'
import { dirOf } from '../../kit/play/steer'
import { ACC, advance, BTN, CLR, cellAt, centre, flip, GREEN, makePainter, makeView, TABS, TILE } from './draw'
import * as rules from './rules'

const { PACKS } = rules
/** Seconds before a press on the result counts. */
const RESULT_WAIT = 0.4

function create(env: Env): GameInstance {
  const { fx, sfx } = env
  const paint = makePainter(env)
  const screens = makeScreens<'menu' | 'play' | 'result'>(env, 'menu')
  const packsIn = (stored: unknown) => record(stored, {} as Record<string, unknown>)
  /** By pack and level. */
  const { value: stars, change } = makeRecord(
    env,
    'stars',
    stored => PACKS.map(({ count }, p) => readList(packsIn(stored)[`p${p}`], count)),
    lists => ({ ...packsIn(env.load('stars')), ...Object.fromEntries(lists.map((list, p) => [`p${p}`, list])) }),
  )
  const made = new Map<string, rules.Level>()

  let pack = whole(env.load('pack'), 0, 0, PACKS.length - 1)
  let level = 0
  let menuCur = firstOpen()
  let menuShake = 0
  let game = rules.newGame(levelOf(pack, level))
  let view = makeView(game, 0)
  status()

  function levelOf(p: number, i: number): rules.Level {
    const key = `${p}:${i}`
    if (!made.has(key)) made.set(key, rules.makeLevel(p, i))
    return made.get(key)!
  }

  /** The first level of the pack without stars. */
  function firstOpen() {
    return Math.max(0, stars[pack].indexOf(0))
  }

  function status() {
    const total = stars.flat()
    const sum = total.reduce((a, b) => a + b, 0)
    if (screens.now === 'menu') return env.setStatus(`★ ${sum} / ${3 * total.length}   Pick a level`)
    const where = `${PACKS[pack].name} · Level ${level + 1}`
    env.setStatus(`${where}   Moves: ${game.history.length}   Par: ${game.level.par}`)
  }

  function startLevel(i: number) {
    level = i
    game = rules.newGame(levelOf(pack, i))
    const isNew = (pack === 0 && i < 2) || (PACKS[pack].wrap && i === 0)
    view = makeView(game, isNew ? 6 : 3.5)
    env.save('pack', pack)
    screens.go('play')
    fx.clear()
    status()
  }

  function toMenu() {
    screens.go('menu')
    menuCur = firstOpen()
    sfx('blip')
    status()
  }

  function switchPack(p: number) {
    pack = (p + PACKS.length) % PACKS.length
    menuCur = firstOpen()
    sfx('blip')
  }

  function press(cell: number) {
    const { n } = game.level
    const lit = rules.litCount(game.lights)
    const dark = rules.press(game, cell)
    flip(view, game, cell)
    sfx('blip')
    for (const k of dark) {
      const { x, y } = centre(view, n, k)
      fx.burst(x, y, [ACC, '#fff6c4'], 4, 90, { gravity: 0, life: 0.35, size: 2.5 })
    }
    if (rules.litCount(game.lights) === 0) return win()
    const off = lit - rules.litCount(game.lights)
    const { x, y } = centre(view, n, cell)
    const top = y - view.cell / 2 - 4
    if (off >= 5) fx.text(x, top, `WOW! -${off}`, '#fff', 20)
    else if (off >= 3) fx.text(x, top, `Nice! -${off}`, '#ffe9a0', 16)
    status()
  }

  function undo() {
    const cell = rules.undo(game)
    if (cell === undefined) return
    flip(view, game, cell)
    sfx('hit')
    status()
  }

  function reset() {
    rules.reset(game)
    view.pop.fill(1)
    view.hint = -1
    sfx('hit')
    status()
  }

  function hint() {
    view.hint = rules.hint(game, view.cursor)
    sfx('score')
    const { x, y } = centre(view, game.level.n, view.hint)
    fx.text(x, y - view.cell / 2 - 6, 'Try here!', GREEN, 18)
  }

  function win() {
    const earned = rules.starsOf(game)
    const perfect = rules.isPerfect(game)
    change(() => {
      stars[pack][level] = Math.max(stars[pack][level], earned)
    })
    const points = 50 * earned + 10 * game.level.par + (perfect ? 50 : 0)
    env.addScore(points)
    screens.go('result')
    sfx('win')
    fx.flash('#fff3b0', 0.25)
    fx.shake(5, 0.3)
    game.lights.forEach((_, cell) => {
      const { x, y } = centre(view, game.level.n, cell)
      fx.burst(x, y, [ACC, '#fff6c4', '#ff9f43'], 6, 260, { gravity: 300, life: 0.9 })
    })
    // Above the result.
    fx.text(400, 126, `+${points}`, ACC, 34)
    if (perfect) fx.text(400, 88, 'PERFECT!', GREEN, 26)
    status()
  }

  /** On from a clear; the last level of a pack ends the round. */
  function next() {
    if (level + 1 < PACKS[pack].count) return startLevel(level + 1)
    if (stars.every(list => list.every(Boolean))) return env.win('Every light in every level is out!')
    screens.go('menu')
    menuCur = 0
    status()
    env.win(`${PACKS[pack].name} pack complete!`)
  }

  function refuse() {
    menuShake = 0.3
    sfx('hit')
  }

  function menuKey(code: string) {
    const dir = code.startsWith('Arrow') && dirOf(code)
    if (dir) menuCur = env.clamp(menuCur + dir.x + 5 * dir.y, 0, PACKS[pack].count - 1)
    else if (code === 'Tab' || code === 'KeyE') switchPack(pack + 1)
    else if (code === 'KeyQ') switchPack(pack - 1)
    else if (code === 'Enter' || code === 'Space') {
      if (paint.open(menuCur, stars[pack][menuCur - 1])) startLevel(menuCur)
      else refuse()
    }
  }

  function moveCursor(dx: number, dy: number) {
    const cell = rules.neighbour(game.level.n, view.cursor, dx, dy, game.level.wrap)
    if (cell >= 0) view.cursor = cell
  }

  const again = () => startLevel(level)
  const enter = () => press(view.cursor)
  const PLAY: Record<string, () => void> = {
    Space: enter,
    Enter: enter,
    KeyZ: undo,
    Backspace: undo,
    KeyR: reset,
    KeyH: hint,
    Escape: toMenu,
    KeyM: toMenu,
  }
  const RESULT: Record<string, () => void> = {
    Enter: next,
    Space: next,
    KeyN: next,
    KeyR: again,
    Escape: toMenu,
    KeyM: toMenu,
  }
  const BUTTONS = { menu: toMenu, undo, reset, hint }
  const CHOICES = { menu: toMenu, retry: again, next }

  function menuPress(x: number, y: number) {
    const tab = TABS.findIndex(at => inside(at, x, y))
    if (tab >= 0) return switchPack(tab)
    const i = stars[pack].findIndex((_, tile) => inside(TILE(tile), x, y))
    if (i < 0) return
    if (!paint.open(i, stars[pack][i - 1])) return paint.refuse(x, y, '🔒 Clear the previous level', '#ff9f9f')
    sfx('score')
    startLevel(i)
  }

  return {
    update(dt) {
      screens.step(dt)
      menuShake = Math.max(0, menuShake - dt)
      if (screens.now !== 'menu') advance(view, game, dt)
    },

    draw() {
      if (screens.now === 'menu') return paint.menu({ pack, cursor: menuCur, stars, shakeT: menuShake })
      const where = { name: PACKS[pack].name, level, best: stars[pack][level] }
      paint.play(game, view, where, screens.now === 'play')
      if (screens.now === 'result') paint.result(game, screens.t, level + 1 === PACKS[pack].count)
    },

    key(code, down, e) {
      if (!screens.hears(code, down, e) || !down) return
      if (screens.now === 'menu') {
        if (code === 'Tab') e.preventDefault?.()
        return menuKey(code)
      }
      if (code === 'Escape') e.preventDefault?.()
      const keys = screens.now === 'play' ? PLAY : RESULT
      const dir = screens.now === 'play' && dirOf(code)
      if (dir) moveCursor(dir.x, dir.y)
      else if (Object.hasOwn(keys, code) && (!e.repeat || keys[code] === undo)) keys[code]()
      view.hover = -1
    },

    pointer(type, x, y, e) {
      liftFinger(env, type, e)
      if (screens.now === 'menu') {
        if (type === 'down') menuPress(x, y)
        return
      }
      if (screens.now === 'result') {
        const choice = type === 'down' && screens.t >= RESULT_WAIT && under(CLR, x, y)
        if (choice) CHOICES[choice]()
        return
      }
      const cell = cellAt(view, game.level.n, x, y)
      if (type === 'move') view.hover = cell
      if (type !== 'down') return
      const button = under(BTN, x, y)
      if (button) return BUTTONS[button]()
      if (cell < 0) return
      view.cursor = cell
      press(cell)
    },

    destroy() {
      // A finished pack counts, also for a player who leaves without a press on "Finish".
      if (screens.now === 'result' && level + 1 === PACKS[pack].count) next()
    },
  }
}

Arcade.register({
  id: 'lights-out',
  title: 'Lights Out',
  category: 'Puzzle',
  icon: '💡',
  color: '#f1c40f',
  description:
    'Each press flips a light and its neighbours. Switch every light off in as few presses as you can — 45 levels in four packs, including a wrap-around board where the edges join up.',
  controls: 'Tap a light (or arrows + Space). Z undo · R reset · H hint · Esc level menu.',
  create,
})
