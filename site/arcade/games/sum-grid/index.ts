import type { Env, GameInstance } from '../../contract'
import { fillBox, paste } from '../../kit/basics/draw'
import { cellAt, centre } from '../../kit/basics/grid'
import { record } from '../../kit/basics/saved'
import { starText } from '../../kit/levels/pack'
import { makeRecord, readList } from '../../kit/levels/records'
import { asTime } from '../../kit/levels/times'
import { liftFinger, makeFlatButtons } from '../../kit/menu/buttons'
import { makeScreens } from '../../kit/menu/screens'
import { dirOf } from '../../kit/play/steer'
import { advance, BLUE, drawBoard, drawCombos, GOLD, makeBackground, makeView } from './draw'
import { PACKS } from './levels'
import * as rules from './rules'

const { COUNT, PACK } = rules
/** Seconds from the last puzzle's answer to the end of the round. */
const PAUSE = 1.4

function create(env: Env): GameInstance {
  const { ctx, fx, sfx, text, W, H } = env
  const screens = makeScreens<'menu' | 'play' | 'done'>(env, 'menu')
  const { button, clear, press } = makeFlatButtons(env, {
    plain: '#163a49',
    hot: '#1f4f63',
    edge: 'rgba(72,219,251,0.45)',
  })
  const background = makeBackground(W, H)
  /** The most stars of every puzzle; 0 for one that was never solved. */
  const { value: prog, change } = makeRecord(env, 'prog', stored => {
    const kept = record(stored, {} as Record<string, unknown>)
    return { ...kept, solved: readList(kept.solved, COUNT) }
  })

  let puzzle = 0
  let game = rules.newGame(0)
  let view = makeView(game)
  let time = 0
  /** Seconds until the round ends, whatever is on the screen by then. */
  let closingT = Infinity
  status()

  function status() {
    if (screens.now === 'menu') return env.setStatus('Pick a puzzle')
    const { values, grid } = game
    const filled = `Filled ${values.filter(Boolean).length}/${grid.solution.filter(Boolean).length}`
    env.setStatus(`${packOf(puzzle)} · Puzzle ${(puzzle % PACK) + 1} · ${filled} · ${asTime(time)}`)
  }
  const packOf = (i: number) => PACKS[Math.floor(i / PACK)].name

  function start(i: number) {
    if (screens.finish()) return
    puzzle = i
    game = rules.newGame(i)
    view = makeView(game)
    time = 0
    screens.go('play')
    status()
  }

  function toMenu() {
    if (screens.finish()) return
    screens.go('menu')
    status()
  }

  /** The lowest puzzle that was never solved. */
  const startFresh = () => start(Math.max(0, prog.solved.indexOf(0)))

  // Play

  /** After every change of a square, those by hint and undo included. */
  function changed(cell: number) {
    const digit = game.values[cell]
    view.pops[cell] = 1
    sfx(digit ? 'blip' : 'hit')
    for (const run of digit ? game.grid.runsOf[cell] : []) {
      if (rules.runState(game, run) !== 'right') continue
      sfx('score')
      for (const one of run.cells) {
        const { x, y } = centre(view.at, one)
        fx.burst(x, y, BLUE, 3, 70, { gravity: 0, size: 3 })
      }
    }
    status()
    if (rules.solved(game)) finish()
  }

  function finish() {
    const points = rules.pointsOf(game, puzzle, time)
    env.addScore(points)
    screens.go('done')
    sfx('win')
    fx.flash(BLUE, 0.2)
    const { left, top, size, w } = view.at
    const side = size * w
    for (let i = 0; i < 8; i++) {
      fx.burst(env.rand(left, left + side), env.rand(top, top + side), [BLUE, GOLD, '#fff'], 14, 220)
    }
    fx.text(left + side / 2, top + side / 2, `Solved! +${points}`, GOLD, 32)
    change(() => {
      prog.solved[puzzle] = Math.max(prog.solved[puzzle], rules.starsOf(game))
    })
    if (puzzle === COUNT - 1) closingT = PAUSE
  }

  function enter(digit: number) {
    if (screens.now === 'play' && rules.setValue(game, game.sel, digit)) changed(game.sel)
  }

  function undo() {
    if (rules.undo(game)) changed(game.sel)
  }

  function hint() {
    rules.hint(game)
    changed(game.sel)
    sfx('jump')
  }

  const erase = () => enter(0)
  const KEYS: Record<string, () => void> = {
    KeyZ: undo,
    KeyU: undo,
    KeyH: hint,
    Backspace: erase,
    Delete: erase,
  }

  function playKey(code: string, repeat: boolean) {
    const digit = /^(?:Digit|Numpad)(\d)$/.exec(code)
    const dir = code.startsWith('Arrow') && dirOf(code)
    if (digit) enter(Number(digit[1]))
    else if (dir) rules.move(game, dir)
    // Every hint costs: a held key takes one.
    else if (Object.hasOwn(KEYS, code) && !(repeat && code === 'KeyH')) KEYS[code]()
  }

  // Drawing

  function drawMenu() {
    text('SUM GRID', W / 2, 55, 44, BLUE)
    text('Runs add up to their clues · no repeats in a run · one solution each', W / 2, 92, 16, '#bfe3ee')
    for (const [p, { name }] of PACKS.entries()) text(name, 70, 140 + 140 * p, 18, GOLD, 'left')
    prog.solved.forEach((earned, i) => {
      const open = i % PACK === 0 || !!prog.solved[i - 1] || !!earned || env.perks.unlockAll
      const x = 70 + 85 * (i % PACK)
      const y = 130 + 140 * Math.floor(i / PACK)
      button(x, y + 30, 75, 80, '', () => open && start(i), earned ? '#1d5468' : open ? '#173f50' : '#0c1b22')
      text(open ? (i % PACK) + 1 : '🔒', x + 37, y + 58, 22, open ? '#fff' : '#456')
      if (open) text(starText(earned), x + 37, y + 88, 13, GOLD)
    })
  }

  function drawKeypad() {
    for (let d = 1; d <= 9; d++) {
      button(535 + 80 * ((d - 1) % 3), 80 + 62 * Math.floor((d - 1) / 3), 70, 54, `${d}`, () => enter(d), undefined, 24)
    }
    button(535, 270, 230, 44, '⌫ Clear', erase)
  }

  function drawDone() {
    ctx.globalAlpha = Math.min(1, 2 * screens.t)
    fillBox(ctx, 525, 330, 250, 200, 16, '#06141b')
    text('Solved!', 650, 365, 28, BLUE)
    text(starText(rules.starsOf(game)), 650, 410, 32, GOLD)
    const isLast = puzzle === COUNT - 1
    button(isLast ? 595 : 535, 460, 110, 44, '☰ Puzzles', toMenu)
    if (!isLast) button(655, 460, 110, 44, 'Next ▶', () => start(puzzle + 1), '#2a7a4a')
    ctx.globalAlpha = 1
  }

  return {
    update(dt) {
      screens.step(dt)
      closingT -= dt
      if (closingT <= 0) {
        closingT = Infinity
        return env.win('The final grid is solved!')
      }
      if (screens.now === 'menu') return
      advance(view, dt)
      if (screens.now !== 'play') return
      const second = Math.floor(time)
      time += dt
      if (Math.floor(time) > second) status()
    },

    draw() {
      clear()
      paste(ctx, background, 0, 0)
      if (screens.now === 'menu') return drawMenu()
      drawBoard(env, game, view)
      drawKeypad()
      drawCombos(env, game)
      if (screens.now === 'done') return drawDone()
      button(535, 440, 110, 40, '↶ Undo', undo)
      button(655, 440, 110, 40, '💡 Hint', hint)
      button(535, 488, 230, 40, '☰ Puzzles', toMenu)
    },

    key(code, down, e) {
      if (!screens.hears(code, down, e) || !down) return
      const go = code === 'Enter' || code === 'Space'
      if (screens.now === 'menu') {
        if (go) startFresh()
      } else if (code === 'Escape') {
        e.preventDefault?.()
        toMenu()
      } else if (screens.now === 'play') playKey(code, e.repeat)
      else if (go && puzzle < COUNT - 1) start(puzzle + 1)
    },

    pointer(type, x, y, e) {
      liftFinger(env, type, e)
      if (type !== 'down' || press(x, y) || screens.now !== 'play') return
      const cell = cellAt(view.at, x, y)
      if (!game.grid.solution[cell]) return
      game.sel = cell
      sfx('blip')
    },

    decided: () => closingT < Infinity,
  }
}

Arcade.register({
  id: 'sum-grid',
  title: 'Sum Grid',
  category: 'Puzzle',
  icon: '➕',
  color: '#0abde3',
  description:
    'A cross-sum number puzzle: fill each white square with 1–9 so every across and down run adds up to its clue, with no digit repeated inside a run. 24 puzzles, each with exactly one solution.',
  controls:
    'Tap a square, then a number (or type 1–9). Arrows move · Backspace clears · Z undo · H hint · Esc puzzles.',
  create,
})
