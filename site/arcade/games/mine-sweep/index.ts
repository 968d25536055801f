import type { Env, GameInstance } from '../../contract'
import { cellAt, centre, corner, moveCursor } from '../../kit/basics/grid'
import { plural } from '../../kit/basics/number'
import { whole } from '../../kit/basics/saved'
import { now } from '../../kit/basics/time'
import { makeBestTimes, tick } from '../../kit/levels/times'
import { liftFinger, makeFlatButtons } from '../../kit/menu/buttons'
import { dirOf } from '../../kit/play/steer'
import {
  type Actions,
  advance,
  drawBar,
  drawField,
  drawHelp,
  drawPresses,
  GOLD,
  GREEN,
  LONG,
  makeView,
  type Press,
  RED,
} from './draw'
import * as rules from './rules'

const { LEVELS } = rules
/** Seconds from the end of a field to the end of the round. */
const PAUSE = { won: 1.4, lost: 1.8 }
/** Milliseconds that the search for a field without guesses may take. */
const LAY_TIME = 300
/**
 * A press that wanders farther, in pixels, is no tap any more. One of the mouse is dropped; one of a finger goes on to
 * the square that is now under it.
 */
const SLIP = 12

function create(env: Env): GameInstance {
  const { fx, sfx } = env
  const buttons = makeFlatButtons(env, {
    plain: '#3a4654',
    hot: '#4d5d70',
    edge: 'rgba(255,255,255,0.14)',
    ink: '#e4ebf2',
  })
  const times = makeBestTimes(env, LEVELS.length)

  let game = rules.newGame(whole(env.load('level'), 1, 0, LEVELS.length - 1))
  let view = makeView(game)
  let flagMode = false
  let newBest = false
  /** Seconds for which the help still shows. */
  let hintT = 6
  let endT = Infinity
  /** The mines that are still to go off, and the seconds until the next one does. */
  let chain: number[] = []
  let chainT = 0
  setup(game.level)

  function setup(level: number) {
    game = rules.newGame(level)
    view = makeView(game)
    newBest = false
    endT = Infinity
    chain = []
    env.setScore(0)
    status()
  }

  function status() {
    const { level, mines, time } = game
    env.setStatus(`${LEVELS[level].name}  •  Mines left: ${mines - rules.flags(game)}   ${times.words(level, time)}`)
  }

  function lay(safe: number) {
    const end = now() + LAY_TIME
    rules.place(game, safe, env.shuffle, () => now() < end)
  }

  function actOn(cell: number, asFlag = flagMode) {
    if (cell < 0 || game.state !== 'play') return
    hintT = 0
    tell(rules.act(game, cell, asFlag, lay))
  }

  function tell(events: rules.Event[]) {
    for (const event of events) show(event)
    status()
  }

  function show(event: rules.Event) {
    switch (event.kind) {
      case 'opened':
        return opened(event)
      case 'refused':
        return sfx('hit')
      case 'flagged': {
        const { x, y } = centre(view.grid, event.cell)
        view.flags[event.cell] = 0
        sfx('hit')
        if (!event.on) return fx.burst(x, y, RED, 4, 80, { shape: 'square', size: 3 })
        fx.burst(x, y, [RED, '#fff'], 5, 90, { size: 2.5, life: 0.4 })
        globalThis.navigator?.vibrate?.(15)
        return
      }
      case 'hinted':
        if (!event.cost) return
        // It rises up to the clock, not over it.
        fx.text(400, 112, `Hint +${event.cost}s`, GOLD, 18)
        return sfx('blip')
      case 'won':
        return won(event.flagged)
      case 'lost':
        return lost(event.cell, event.chain)
    }
  }

  function opened({ from, cells, bonus }: Extract<rules.Event, { kind: 'opened' }>) {
    for (const cell of cells) view.delay[cell] = 0.025 * rules.distance(game, from, cell)
    env.addScore(cells.length + bonus)
    const { x } = centre(view.grid, from)
    const { y } = corner(view.grid, from)
    if (bonus && (game.rush === 4 || game.rush % 10 === 0)) fx.text(x, y - 14, `⚡ Quick sweep x${game.rush}`, GOLD, 16)
    if (cells.length > 15) fx.text(x, y, `+${cells.length}`, '#fff', 20)
    sfx(cells.length > 1 ? 'score' : 'blip')
  }

  function won(flagged: number[]) {
    for (const cell of flagged) view.flags[cell] = 0
    view.wave = { from: game.lastCell, r: 0 }
    endT = PAUSE.won
    env.addScore(rules.bonusOf(game))
    newBest = !game.hints && times.beat(game.level, game.time)
    const { left, top, size, w, h } = view.grid
    fx.text(400, top + (size * h) / 2, newBest ? `🏆 New best: ${times.of(game.level)}s` : 'Cleared!', GREEN, 40)
    sfx('win')
    fx.flash(GREEN, 0.15)
    for (let i = 0; i < 6; i++) {
      const x = left + env.rand(0, size * w)
      const y = top + env.rand(0, size * h)
      fx.burst(x, y, [GREEN, GOLD, '#5dade2', '#fff'], 20, 260, { shape: 'square' })
    }
  }

  function lost(cell: number, others: number[]) {
    const { x, y } = centre(view.grid, cell)
    view.boom = cell
    view.presses.clear()
    chain = others
    chainT = 0.15
    endT = PAUSE.lost
    sfx('boom')
    fx.shake(12, 0.45)
    fx.flash('#ff5a3a', 0.2)
    fx.burst(x, y, ['#ff5a3a', '#ffb347', '#fff2b0', '#555'], 40, 340)
  }

  /** Sets the waiting mines off, ever more slowly. */
  function explode(dt: number) {
    chainT -= dt
    while (chain.length && chainT <= 0) {
      const cell = chain.shift()!
      game.open[cell] = true
      chainT += Math.max(0.03, 0.9 / (chain.length + 8))
      if (game.flag[cell]) continue
      const { x, y } = centre(view.grid, cell)
      fx.burst(x, y, ['#ff5a3a', '#ffb347'], 8, 160)
      fx.shake(3, 0.1)
    }
    if (chain.length) endT = Math.max(endT, 0.6)
  }

  function endRound() {
    const { level, time, hints, state, opened } = game
    if (state === 'lost') return env.gameOver(`Boom! ${Math.round((100 * opened) / rules.safeCells(game))}% cleared`)
    const help = hints ? ` (${plural(hints, 'hint')})` : ''
    env.win(`${LEVELS[level].name} cleared in ${Math.floor(time)}s!${newBest ? ' New best!' : ''}${help}`)
  }

  /** A press that is held acts as the other mode would. */
  function holdPresses(dt: number) {
    for (const [id, press] of view.presses) {
      press.age += dt
      if (press.slid || press.age <= LONG) continue
      if (press.byFinger && (flagMode || game.open[press.cell])) {
        // What opens can't be closed again: it waits until the finger lifts.
        press.turned = true
        continue
      }
      view.presses.delete(id)
      actOn(press.cell, !flagMode)
    }
  }

  function slide(id: number, press: Press, x: number, y: number) {
    if (!press.slid && env.dist(press.x, press.y, x, y) <= SLIP) return
    // Two fingers that wander mean no square at all.
    if (!press.byFinger || env.pointer.fingers > 1) view.presses.delete(id)
    else Object.assign(press, { x, y, cell: cellAt(view.grid, x, y), slid: true })
  }

  const act: Actions = {
    choose(level) {
      if (level !== game.level || game.placed) renew(level)
      else sfx('blip')
    },
    hint: () => tell(rules.hint(game, env.randInt)),
    flagMode() {
      flagMode = !flagMode
      sfx('blip')
    },
  }

  function renew(level = game.level) {
    if (env.finish?.()) return
    sfx('blip')
    env.save('level', level)
    setup(level)
  }
  const KEYS: Record<string, () => void> = {
    KeyR: () => renew(),
    KeyN: () => renew(),
    KeyH: act.hint,
    Enter: () => actOn(view.cursor),
    KeyE: () => actOn(view.cursor),
    KeyF: () => actOn(view.cursor, true),
    Space() {
      flagMode = !flagMode
    },
  }

  return {
    update(dt) {
      advance(view, game, dt)
      hintT -= dt
      if (game.state === 'play') {
        if (game.placed && tick(game, dt)) status()
        return holdPresses(dt)
      }
      explode(dt)
      endT -= dt
      if (endT > 0) return
      endT = Infinity
      endRound()
    },

    draw() {
      buttons.clear()
      drawField(env, game, view)
      drawBar(env, buttons, game, times, flagMode, act)
      if (hintT > 0 && !game.placed) drawHelp(env, hintT)
      drawPresses(env, game, view)
    },

    key(code, down, { repeat }) {
      if (!down) return
      const dir = dirOf(code)
      const size = /^Digit([1-4])$/.exec(code)
      if (dir) {
        const { columns, rows } = game
        const middle = Math.floor(rows / 2) * columns + Math.floor(columns / 2)
        view.cursor = view.cursor < 0 ? middle : moveCursor(view.grid, view.cursor, dir)
      } else if (repeat) return
      else if (size) renew(Number(size[1]) - 1)
      else if (Object.hasOwn(KEYS, code)) KEYS[code]()
    },

    pointer(type, x, y, e) {
      liftFinger(env, type, e)
      const { pointerId: id = 0 } = e
      const press = view.presses.get(id)
      if (type === 'move') {
        if (press) slide(id, press, x, y)
        return
      }
      view.presses.delete(id)
      if (type === 'up') {
        if (press && !e.lost) actOn(press.cell, flagMode !== press.turned)
        return
      }
      view.cursor = -1
      if (buttons.press(x, y)) return
      const cell = cellAt(view.grid, x, y)
      if (e.button === 2) actOn(cell, true)
      else if (e.button === 1) actOn(cell, false)
      else if (cell >= 0 && game.state === 'play') {
        const byFinger = e.pointerType === 'touch'
        view.presses.set(id, { x, y, cell, age: 0, byFinger, slid: false, turned: false })
      }
    },

    decided: () => endT < Infinity,
  }
}

Arcade.register({
  id: 'mine-sweep',
  title: 'Mine Sweep',
  category: 'Puzzle',
  icon: '💣',
  color: '#95a5a6',
  description:
    'Clear the field without touching a mine. Numbers count the mines next door. Four sizes (now with Expert), and every board can be solved by logic — no guessing.',
  controls:
    'Click to reveal. Right-click or long-press to flag (or use the Flag mode button). Click a number to chord. Keys: arrows move, Enter reveals, F flags, Space toggles flag mode, H hint, 1-4 pick size.',
  create,
})
