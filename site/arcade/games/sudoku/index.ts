import type { Env, GameInstance } from '../../contract'
import { cellAt, centre } from '../../kit/basics/grid'
import { plural, wrap } from '../../kit/basics/number'
import { whole } from '../../kit/basics/saved'
import { makeKeptBoard } from '../../kit/levels/kept-board'
import { makeBestTimes, tick } from '../../kit/levels/times'
import { liftFinger, makeFlatButtons } from '../../kit/menu/buttons'
import { dirOf } from '../../kit/play/steer'
import {
  type Actions,
  advance,
  BLUE,
  BOARD,
  drawBoard,
  drawHelp,
  drawPanel,
  GOLD,
  MIDDLE,
  makeView,
  markClash,
  PANEL_X,
} from './draw'
import * as rules from './rules'

const { DIFFS, HINT_TIME } = rules
/** Seconds from the last digit to the end of the round. */
const PAUSE = 2

function create(env: Env): GameInstance {
  const { fx, sfx, shuffle } = env
  const buttons = makeFlatButtons(env, {
    plain: '#26324a',
    hot: '#34507a',
    edge: 'rgba(141,164,201,0.35)',
    ink: '#e8edf5',
  })
  const times = makeBestTimes(env, DIFFS.length)
  const kept = makeKeptBoard(env, () => game.done || open())

  let game: rules.Game
  let view: ReturnType<typeof makeView>
  let noteMode = false
  /** Seconds for which the help still shows. */
  let helpT = 5
  let endT = Infinity
  open()

  /** Goes on with the kept puzzle, or with a new one of the difficulty chosen last. */
  function open() {
    const stored = rules.resume(kept.open('game'))
    game = stored ?? rules.newGame(whole(env.load('diff'), 1, 0, DIFFS.length - 1), shuffle)
    view = makeView()
    endT = Infinity
    env.setScore(0)
    status()
  }

  function newGame(diff: number) {
    if (env.finish?.()) return
    env.save('diff', diff)
    kept.save(null)
    open()
    sfx('score')
  }

  function persist() {
    kept.save(game.done ? null : rules.pack(game))
  }

  function status() {
    const empty = game.grid.filter(v => !v).length
    env.setStatus(`${DIFFS[game.diff].name}  •  Empty: ${empty}   ${times.words(game.diff, game.time)}`)
  }

  /** Shows and keeps what an action has done to the board. */
  function tell(events: rules.Event[]) {
    for (const event of events) show(event)
    if (!events.length) return
    persist()
    status()
  }

  function show(event: rules.Event) {
    const { sel } = game
    const { x, y } = centre(BOARD, Math.max(0, sel))
    switch (event.kind) {
      case 'noted':
        return sfx('blip')
      case 'emptied':
      case 'refused':
        return sfx('hit')
      case 'placed':
        view.pops[sel] = 1
        sfx('blip')
        return fx.burst(x, y, BLUE, 6, 90, { size: 2.5, life: 0.4 })
      case 'clash':
        view.pops[sel] = 1
        markClash(view, sel)
        sfx('hit')
        fx.shake(3, 0.12)
        if (event.lost >= 5) fx.text(x, y - 22, 'Streak ended', '#ff9aa2', 15)
        return
      case 'unit': {
        view.pulses.push({ cells: event.cells, age: 0 })
        const middle = centre(BOARD, event.cells[4])
        fx.burst(middle.x, middle.y, [BLUE, '#fff'], 14, 200, { gravity: 0, shape: 'spark' })
        env.addScore(50)
        return sfx('score')
      }
      case 'streak':
        env.addScore(5 * event.length)
        return fx.text(x, y - 24, `🔥 ${event.length} in a row!`, '#ffb36b', 18)
      case 'digit':
        game.grid.forEach((v, i) => {
          if (v === event.digit) view.pops[i] = 0.7
        })
        // Below the panel, where it covers neither clock nor keys.
        return fx.text(PANEL_X, 592, `All ${event.digit}s placed!`, '#8fe0b0', 18)
      case 'allNoted':
        sfx(event.any ? 'jump' : 'hit')
        if (event.any) fx.text(MIDDLE.x, MIDDLE.y, '✎ Notes filled', GOLD, 22)
        return
      case 'undone':
        if (sel >= 0 && game.grid[sel]) view.pops[sel] = 0.6
        return sfx('jump')
      case 'hinted':
        view.pops[sel] = 1
        sfx('score')
        return fx.text(x, y - 20, `Hint +${HINT_TIME}s`, GOLD, 18)
      case 'solved':
        return solved()
    }
  }

  function solved() {
    endT = PAUSE
    env.setScore(rules.pointsOf(game))
    if (!game.hints && times.beat(game.diff, game.time)) {
      fx.text(MIDDLE.x, MIDDLE.y + 40, '🏆 New best time!', GOLD, 30)
    }
    fx.text(MIDDLE.x, MIDDLE.y, 'Solved!', '#fff', 46)
    sfx('win')
    fx.flash(BLUE, 0.2)
    const side = BOARD.size * 9
    for (let i = 0; i < 8; i++) {
      const x = BOARD.left + env.rand(0, side)
      const y = BOARD.top + env.rand(0, side)
      fx.burst(x, y, [BLUE, GOLD, '#8fe0b0', '#fff'], 18, 260, { shape: 'square' })
    }
  }

  const act: Actions = {
    choose: newGame,
    notes() {
      noteMode = !noteMode
      sfx('blip')
    },
    enter(digit) {
      const events = rules.put(game, digit, noteMode)
      if (events.length) helpT = 0
      tell(events)
    },
    fill() {
      helpT = 0
      tell(rules.autoNotes(game))
    },
    erase: () => tell(rules.erase(game)),
    undo: () => tell(rules.doUndo(game)),
    hint: () => tell(rules.hint(game)),
  }
  const KEYS: Record<string, () => void> = {
    Backspace: act.erase,
    Delete: act.erase,
    KeyF: act.fill,
    KeyN: act.notes,
    KeyU: act.undo,
    KeyH: act.hint,
  }

  return {
    update(dt) {
      advance(view, game, dt)
      helpT -= dt
      if (!game.done) {
        if (tick(game, dt)) status()
        return
      }
      endT -= dt
      if (endT > 0) return
      endT = Infinity
      const { diff, time, hints } = game
      const help = hints ? ` (${plural(hints, 'hint')})` : ''
      env.win(`${DIFFS[diff].name} solved in ${Math.floor(time)}s!${help}`)
    },

    draw() {
      buttons.clear()
      drawBoard(env, game, view, noteMode)
      drawPanel(env, buttons, game, times, noteMode, act)
      if (helpT > 0 && game.grid.every((v, i) => !v || game.given[i])) drawHelp(env, helpT)
    },

    key(code, down, { repeat }) {
      if (!down) return
      const digit = /^(?:Digit|Numpad)(\d)$/.exec(code)
      const dir = dirOf(code)
      if (dir) {
        const from = Math.max(0, game.sel)
        game.sel = wrap((from % 9) + dir.x, 9) + 9 * wrap(Math.floor(from / 9) + dir.y, 9)
      } else if (repeat) return
      else if (digit) act.enter(Number(digit[1]))
      else if (Object.hasOwn(KEYS, code)) KEYS[code]()
    },

    pointer(type, x, y, e) {
      liftFinger(env, type, e)
      if (type !== 'down' || buttons.press(x, y)) return
      const cell = cellAt(BOARD, x, y)
      if (cell < 0) return
      game.sel = cell
      sfx('blip')
    },

    decided: () => endT < Infinity,
  }
}

Arcade.register({
  id: 'sudoku',
  title: 'Sudoku',
  category: 'Puzzle',
  icon: '🔢',
  color: '#3498db',
  description:
    'Fill the grid so every row, column and 3×3 box holds 1 to 9 exactly once. Four difficulties (now with Expert), pencil notes with auto-fill, undo, hints, streaks — and your puzzle is saved.',
  controls:
    'Click a cell, then a number on the pad or type 1–9. Arrows move, Backspace erases, N toggles notes, U undoes, H gives a hint, F fills notes. On touch, use the Notes button for pencil marks.',
  create,
})
