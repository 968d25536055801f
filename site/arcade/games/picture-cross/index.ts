import type { Env, GameInstance } from '../../contract'
import { inside, under } from '../../kit/basics/geometry'
import { cellAt, centre, type Grid, moveCursor } from '../../kit/basics/grid'
import { clamp } from '../../kit/basics/number'
import { isRecord, whole } from '../../kit/basics/saved'
import { makeRecord } from '../../kit/levels/records'
import { liftFinger } from '../../kit/menu/buttons'
import { makeScreens } from '../../kit/menu/screens'
import { dirOf } from '../../kit/play/steer'
import { ACC, advance, BTN, CREAM, makePainter, makeView, RES, type Records, TABS, TILE } from './draw'
import { PACKS, PAL } from './pictures'
import * as rules from './rules'

const { FILLED, MARKED } = rules
/** Seconds before a press on the result counts. */
const RESULT_WAIT = 1

function readRecords(stored: unknown): Records {
  const records: Records = {}
  PACKS.forEach(({ list }, p) => {
    list.forEach((_, i) => {
      const entry = isRecord(stored) && stored[`${p}:${i}`]
      if (isRecord(entry)) records[`${p}:${i}`] = { stars: whole(entry.stars, 1, 1, 3), time: whole(entry.time, 999) }
    })
  })
  return records
}

function nearestCell(grid: Grid, x: number, y: number): number {
  const { left, top, size, w, h } = grid
  return cellAt(grid, clamp(x, left, left + w * size - 1), clamp(y, top, top + h * size - 1))
}

function create(env: Env): GameInstance {
  const { ctx, fx, sfx } = env
  const paint = makePainter(env)
  /** The hand is the pointer that draws. */
  const screens = makeScreens<'menu' | 'play' | 'solved', number>(env, 'menu')
  const { value: records, change } = makeRecord(env, 'progress', readRecords)

  let pack = whole(env.load('pack'), 0, 0, PACKS.length - 1)
  let picture = 0
  let mode: rules.Mode = FILLED
  let game = rules.newGame(PACKS[pack].list[picture])
  let view = makeView(ctx, game, 0)
  status()

  const isOpen = (i: number) => paint.open(i, records[`${pack}:${i - 1}`])

  function status() {
    if (screens.now === 'menu') return env.setStatus('Choose a picture')
    const { R, C, time, hints } = game
    const parts = [`${PACKS[pack].name} · Puzzle ${picture + 1}`, `${R}×${C}`, `Time: ${Math.floor(time)}s`]
    if (hints) parts.push(`Hints: ${hints}`)
    env.setStatus(parts.join('   '))
  }

  function start(i: number) {
    picture = i
    game = rules.newGame(PACKS[pack].list[i])
    view = makeView(ctx, game, pack === 0 && i === 0 ? 7 : 3.5)
    env.save('pack', pack)
    screens.go('play')
    fx.clear()
    status()
  }

  function toMenu() {
    screens.go('menu')
    status()
  }

  /** What a stroke has just done to some cells: all into the same state. */
  function changed(cells: number[]) {
    for (const cell of cells) view.pop[cell] = 1
    if (game.cells[cells[0]] !== FILLED) return
    sfx('blip')
    for (const cell of cells) {
      const { x, y } = centre(view.grid, cell)
      fx.burst(x, y, [ACC, '#b9fff0'], 4, 90, { gravity: 0, life: 0.3, size: 2 })
    }
  }

  function press(cell: number, tool: rules.Mode) {
    rules.startStroke(game, cell, tool)
    changed([cell])
    view.tipT = Math.min(view.tipT, 0.6)
  }

  /** Comes after each stroke and hint; true when that completed the picture. */
  function settle(): boolean {
    const before = [...game.cells]
    const solved = rules.settle(game)
    before.forEach((state, cell) => {
      if (state !== game.cells[cell]) view.pop[cell] = 1
    })
    if (solved) win()
    return solved
  }

  function win() {
    const { cells } = game
    cells.forEach((state, cell) => {
      if (state === MARKED) cells[cell] = rules.EMPTY
    })
    change(() => {
      const key = `${pack}:${picture}`
      const old = records[key]
      const time = Math.floor(game.time)
      records[key] = {
        stars: Math.max(rules.starsOf(game), old?.stars ?? 0),
        time: Math.min(time, old?.time ?? time),
      }
    })
    env.addScore(rules.pointsOf(game))
    screens.go('solved')
    sfx('win')
    fx.flash('#d6fff5', 0.2)
    const { w, h, size, left, top } = view.grid
    for (let n = 0; n < 6; n++) {
      const x = env.rand(left, left + w * size)
      fx.burst(x, env.rand(top, top + h * size), Object.values(PAL), 16, 260, { shape: 'square', life: 1 })
    }
  }

  function hint() {
    const { cell, fixed } = rules.hint(game, env)
    const { x, y } = centre(view.grid, cell)
    view.pop[cell] = 1
    fx.text(x, y - view.grid.size / 2, fixed ? 'Fixed!' : 'Hint', CREAM, 18)
    fx.burst(x, y, [CREAM, '#fff'], 12, 160, { gravity: 0 })
    sfx('score')
    status()
    settle()
  }

  function undo() {
    if (rules.undo(game)) sfx('hit')
  }

  /** On from a solved picture; the last one of a pack ends the round. */
  function nextPuzzle() {
    const { name, list } = PACKS[pack]
    if (picture + 1 < list.length) return start(picture + 1)
    const last = pack === PACKS.length - 1
    if (!last) pack++
    toMenu()
    env.win(last ? 'All pictures revealed!' : `${name} complete!`)
  }

  function switchMode() {
    mode = mode === FILLED ? MARKED : FILLED
    sfx('blip')
  }

  function leave() {
    sfx('blip')
    toMenu()
  }

  function menuKey(code: string) {
    const turn = code === 'ArrowRight' || code === 'Tab' ? 1 : code === 'ArrowLeft' ? -1 : 0
    pack = (pack + turn + PACKS.length) % PACKS.length
    if (code !== 'Enter' && code !== 'Space') return
    const { list } = PACKS[pack]
    const fresh = list.findIndex((_, i) => !records[`${pack}:${i}`])
    start(fresh < 0 ? list.length - 1 : fresh)
  }

  function menuPress(x: number, y: number) {
    const tab = TABS.findIndex(at => inside(at, x, y))
    if (tab >= 0) {
      pack = tab
      return sfx('blip')
    }
    const i = PACKS[pack].list.findIndex((_, tile) => inside(TILE(tile), x, y))
    if (i < 0) return
    if (!isOpen(i)) return paint.refuse(x, y, '🔒 Solve the previous picture', '#b9fff0')
    sfx('score')
    start(i)
  }

  /** A pause took the finger away: what it drew counts once the game goes on. */
  const strokeIsLost = () => !!game.stroke && screens.hand === undefined

  const dot = (tool: rules.Mode) => {
    press(view.cursor, tool)
    settle()
  }
  const enter = () => dot(mode)
  const PLAY: Record<string, () => void> = {
    Space: enter,
    Enter: enter,
    KeyX: () => dot(MARKED),
    KeyM: switchMode,
    KeyZ: undo,
    Backspace: undo,
    KeyH: hint,
    Escape: toMenu,
  }
  const SOLVED: Record<string, () => void> = { Enter: nextPuzzle, Space: nextPuzzle, Escape: toMenu }
  const BUTTONS = { mode: switchMode, undo, hint, menu: leave }

  return {
    update(dt) {
      screens.step(dt)
      if (screens.now === 'menu') return
      advance(view, dt)
      if (strokeIsLost()) settle()
      if (screens.now === 'solved') return
      const second = Math.floor(game.time)
      game.time += dt
      if (Math.floor(game.time) > second) status()
    },

    draw() {
      if (screens.now === 'menu') return paint.menu(pack, records)
      paint.play(game, view, { pack, i: picture, mode }, screens.now === 'solved' ? screens.t : undefined)
    },

    key(code, down, e) {
      if (!screens.hears(code, down, e) || !down) return
      if (code === 'Tab' || (code === 'Escape' && screens.now !== 'menu')) e.preventDefault?.()
      const dir = screens.now === 'play' && code.startsWith('Arrow') && dirOf(code)
      if (e.repeat && !dir) return
      if (screens.now === 'menu') return menuKey(code)
      if (game.stroke && settle()) return
      const keys = screens.now === 'play' ? PLAY : SOLVED
      view.hover = -1
      if (dir) view.cursor = moveCursor(view.grid, view.cursor, dir)
      else if (Object.hasOwn(keys, code)) keys[code]()
    },

    pointer(type, x, y, e) {
      liftFinger(env, type, e)
      if (screens.now === 'menu') {
        if (type === 'down') menuPress(x, y)
        return
      }
      if (screens.now === 'solved') {
        const choice = type === 'down' && screens.t >= RESULT_WAIT && under(RES, x, y)
        if (choice) (choice === 'menu' ? toMenu : nextPuzzle)()
        return
      }
      if (screens.hand !== undefined && screens.hand !== (e.pointerId ?? 0)) return
      if (type === 'up') {
        screens.hand = undefined
        if (game.stroke && !e.lost) settle()
        return
      }
      const cell = cellAt(view.grid, x, y)
      if (type === 'move') {
        view.hover = cell
        // A stroke that leaves the grid goes on to its edge.
        if (game.stroke && screens.hand !== undefined) changed(rules.extendStroke(game, nearestCell(view.grid, x, y)))
      }
      if (type !== 'down' || (game.stroke && settle())) return
      const name = under(BTN, x, y)
      if (name) return BUTTONS[name]()
      if (cell < 0) return
      view.cursor = cell
      screens.hand = e.pointerId ?? 0
      press(cell, e.button === 2 ? MARKED : mode)
    },

    decided: () => screens.now === 'play' && strokeIsLost(),

    destroy() {
      // A finished pack counts, also for a player who leaves without a press on "Next".
      if (screens.now === 'solved' && picture + 1 === PACKS[pack].list.length) nextPuzzle()
    },
  }
}

Arcade.register({
  id: 'picture-cross',
  title: 'Picture Cross',
  category: 'Puzzle',
  icon: '🖼️',
  color: '#16a085',
  description:
    'Use the row and column number clues to fill in the hidden picture. 16 hand-made pictures in three sizes, each with a single logical solution.',
  controls:
    'Click/drag to fill. Right-click/drag (or switch to ✕ mode) to mark empty. Arrows + Space/X on keyboard. M mode · Z undo · H hint · Esc menu.',
  create,
})
