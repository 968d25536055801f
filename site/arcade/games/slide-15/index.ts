import type { Env, GameInstance } from '../../contract'
import { inside, under } from '../../kit/basics/geometry'
import { cellAt } from '../../kit/basics/grid'
import { finite, isRecord, whole } from '../../kit/basics/saved'
import { makeKeptBoard } from '../../kit/levels/kept-board'
import { makeRecord } from '../../kit/levels/records'
import { liftFinger } from '../../kit/menu/buttons'
import { type Drag, makeDrag } from '../../kit/play/drag'
import { type Dir, dirOf, mainAxis } from '../../kit/play/steer'
import {
  advance,
  type Best,
  BTN,
  GOLD,
  MIDDLE,
  makePainter,
  makeView,
  rowY,
  SIZE_BTNS,
  SIZES,
  setOut,
  TEAL,
} from './draw'
import * as rules from './rules'

/** Seconds from the last slide to the end of the round. */
const PAUSE = 1.6
/** Pixels beyond which a press is a swipe. */
const SWIPE = 30

function create(env: Env): GameInstance {
  const { fx, sfx } = env
  const paint = makePainter(env)
  const { value: bests, change } = makeRecord(env, 'rec', readBests, bests =>
    Object.fromEntries(SIZES.flatMap((n, i) => (bests[i] ? [[n, bests[i]]] : []))),
  )

  let asPicture = env.load('pic') === true
  let game: rules.Game
  let view: ReturnType<typeof makeView>
  /** Complete rows at the top. */
  let rows = 0
  let endT = Infinity
  let words = ''
  /** A press on the board. */
  const hand = makeDrag()
  const kept = makeKeptBoard(env, () => game.done || setup(game.n))
  setup(whole(env.load('size'), 4, 3, 5))

  /** Goes on with the kept board of that size, or with a fresh one. */
  function setup(n: number) {
    const stored = kept.open(`game${n}`)
    const resumed = rules.resume(stored, n)
    const seed = resumed && isRecord(stored) ? finite(stored.seed, 0, 0, 1000) : 0
    game = resumed ?? rules.newGame(n, env.shuffle)
    view = makeView(n, seed || env.rand(0, 1000))
    rows = rules.rowsDone(game)
    endT = Infinity
    hand.drop()
    env.setScore(0)
    status()
  }

  function persist() {
    const { board, moves, time, done } = game
    kept.save(done ? null : { board, moves, time: Math.floor(time), seed: view.seed })
  }

  function status() {
    const { n, moves } = game
    const best = bests[SIZES.indexOf(n)]
    env.setStatus(`${n}×${n}  •  Moves: ${moves}${best ? `  •  Best: ${best.moves} moves / ${best.time}s` : ''}`)
  }

  /** Shows and keeps what a slide has done; there is none when the move was refused. */
  function tell(slides: rules.Slide[] | undefined) {
    if (!slides) return sfx('hit')
    setOut(view, slides)
    view.hint = undefined
    sfx('blip')
    checkRows()
    persist()
    if (game.done) solved()
    status()
  }

  function checkRows() {
    const before = rows
    rows = rules.rowsDone(game)
    if (rows <= before) return
    const y = rowY(view, rows - 1)
    fx.burst(400, y, [TEAL, '#fff'], 20, 260, { shape: 'spark', gravity: 0, life: 0.5 })
    fx.text(400, y, `Row ${rows} done!`, TEAL, 22)
    sfx('score')
  }

  function solved() {
    const { n, moves } = game
    const time = Math.floor(game.time)
    const i = SIZES.indexOf(n)
    const isRecordSet = change(() => {
      const best = bests[i]
      if (!best || moves < best.moves || (moves === best.moves && time < best.time)) bests[i] = { moves, time }
    })
    words = `Solved in ${moves} moves, ${time}s${isRecordSet ? ' — new record!' : ''}`
    endT = PAUSE
    env.setScore(rules.pointsOf(game))
    sfx('win')
    fx.flash(TEAL, 0.2)
    const confetti = { shape: 'square', up: 120, life: 1.3 } as const
    fx.burst(MIDDLE.x, MIDDLE.y, [TEAL, GOLD, '#fff', '#4dd2ff'], 80, 460, confetti)
  }

  function push(dir: Dir) {
    const cell = rules.behindGap(game, dir)
    if (cell >= 0 && !game.done) tell(rules.tryMove(game, cell))
  }

  /** What a press meant: a swipe, or a tap on the tile where it began. */
  function act({ x0, y0, x, y }: Drag) {
    if (Math.max(Math.abs(x - x0), Math.abs(y - y0)) > SWIPE) return push(mainAxis(x - x0, y - y0))
    const cell = cellAt(view.at, x0, y0)
    if (cell >= 0 && !game.done) tell(rules.tryMove(game, cell))
  }

  const undo = () => tell(rules.doUndo(game))

  function hint() {
    if (game.done) return
    view.hint = { ...rules.hint(game), left: 2.5 }
    sfx('jump')
  }

  function togglePicture() {
    asPicture = !asPicture
    env.save('pic', asPicture)
  }

  function choose(n: number) {
    if (n !== game.n) {
      if (env.finish?.()) return
      env.save('size', n)
      setup(n)
    }
    sfx('blip')
  }

  const KEYS: Record<string, () => void> = { KeyU: undo, Backspace: undo, KeyH: hint, KeyV: togglePicture }
  const BUTTONS: Record<keyof typeof BTN, () => void> = {
    undo,
    hint,
    picture() {
      togglePicture()
      sfx('blip')
    },
    shuffle() {
      if (env.finish?.()) return
      kept.save(null)
      setup(game.n)
      sfx('score')
    },
  }

  return {
    update(dt) {
      advance(view, dt)
      if (!game.done) {
        if (game.started) game.time += dt
        return
      }
      endT -= dt
      if (endT > 0) return
      endT = Infinity
      env.win(words)
    },

    draw: () => paint(game, view, asPicture, bests),

    key(code, down, { repeat }) {
      if (!down) return
      const dir = dirOf(code)
      if (dir) push(dir)
      else if (!repeat && Object.hasOwn(KEYS, code)) KEYS[code]()
    },

    pointer(type, x, y, e) {
      liftFinger(env, type, e)
      const { pointerId: id = 0, lost } = e
      if (type === 'move') return hand.move(x, y, id)
      if (type === 'up') {
        const done = hand.release(x, y, id, lost)
        if (done) act(done)
        return
      }
      // With two quick thumbs the first one's press counts as soon as the second comes down.
      const first = hand.now()
      hand.drop()
      if (first) act(first)
      const size = SIZES.find((_, i) => inside(SIZE_BTNS[i], x, y))
      const name = under(BTN, x, y)
      if (size) choose(size)
      else if (name) BUTTONS[name]()
      else hand.press(x, y, id)
    },

    decided: () => endT < Infinity,
  }
}

/** The best solve of every size in `SIZES`, if there is one. */
function readBests(stored: unknown): (Best | undefined)[] {
  return SIZES.map(n => {
    const best = isRecord(stored) && stored[n]
    const moves = isRecord(best) ? whole(best.moves, 0) : 0
    return moves ? { moves, time: whole((best as Best).time, 0) } : undefined
  })
}

Arcade.register({
  id: 'slide-15',
  title: 'Slide 15',
  category: 'Puzzle',
  icon: '🧩',
  color: '#1abc9c',
  description:
    'Slide the numbered tiles back into order. 3×3, 4×4 and 5×5 boards, picture mode, undo and a solver-powered hint.',
  controls:
    "Click / tap a tile in the gap's row or column to slide it (or swipe). Arrow keys move a tile into the gap. U undo, H hint, V picture mode.",
  touchPad: true,
  create,
})
