import type { Env, GameInstance, PointerInfo } from '../../contract'
import { inside, type Point, under } from '../../kit/basics/geometry'
import { plural } from '../../kit/basics/number'
import { makeBests } from '../../kit/levels/records'
import { RESULT_WAIT } from '../../kit/levels/star-levels'
import { liftFinger } from '../../kit/menu/buttons'
import { makeScreens } from '../../kit/menu/screens'
import { strays } from '../../kit/play/drag'
import {
  advance,
  BTN,
  carry,
  diskH,
  GREEN,
  HEIGHTS,
  hue,
  land,
  makePainter,
  makeView,
  PX,
  pegAt,
  RES,
  rise,
  SHAKE,
  slot,
  TILE,
} from './draw'
import * as rules from './rules'

const { FEWEST, MOST, GOAL } = rules
/** A press that moves farther than this, in pixels, is a drag. */
const DRAG = 12
const CLOSING = `You moved the ${MOST}-disk tower!`
const PEG_KEYS: Record<string, number> = {
  Digit1: 0,
  Digit2: 1,
  Digit3: 2,
  Numpad1: 0,
  Numpad2: 1,
  Numpad3: 2,
  ArrowLeft: 0,
  ArrowDown: 1,
  ArrowRight: 2,
}

/** The press that lifted the held disk. */
type Hand = { from: Point; moved: boolean }

function create(env: Env): GameInstance {
  const { fx, sfx } = env
  const paint = makePainter(env)
  const screens = makeScreens<'menu' | 'play' | 'result', Hand>(env, 'menu')
  const { bests, win } = makeBests(env, MOST + 1)

  let game = rules.newGame(FEWEST)
  let view = makeView(FEWEST)
  /** The tower moves by itself, and the seconds until its next step. It stays on while the result of that shows. */
  let auto = false
  let autoT = 0
  status()

  function status() {
    if (screens.now === 'menu') return env.setStatus('Choose a tower height')
    const { n, history } = game
    env.setStatus(`Disks: ${n}   Moves: ${history.length}   Minimum: ${rules.minimum(n)}`)
  }

  function load(n: number) {
    game = rules.newGame(n)
    view = makeView(n)
    auto = false
    screens.go('play')
    fx.clear()
    status()
  }

  function toMenu() {
    if (screens.finish()) return
    auto = false
    screens.go('menu')
    status()
  }

  // Play

  function lift(peg: number): boolean {
    if (view.flight) return false
    const disk = rules.lift(game, peg)
    if (!disk) {
      sfx('hit')
      return false
    }
    rise(view, game, disk, peg)
    view.tipT = Math.min(view.tipT, 0.5)
    sfx('blip')
    return true
  }

  function drop(peg: number) {
    screens.hand = undefined
    if (rules.drop(game, peg)) {
      land(view, game, peg)
      view.hint = undefined
      return status()
    }
    view.shakeT = SHAKE
    sfx('hit')
    const { x, y } = slot(game.n, peg, game.pegs[peg].length)
    fx.text(x, y - 30, 'Too big!', '#ff9b9b', 18)
  }

  const choose = (peg: number) => (game.held ? drop(peg) : lift(peg))

  function landed(peg: number) {
    const { x, y } = slot(game.n, peg, game.pegs[peg].length - 1)
    const dust = { gravity: 200, life: 0.35, size: 2 }
    fx.burst(x, y + diskH(game.n) / 2, ['#e8d5f5', '#fff'], 6, 120, dust)
    if (rules.solved(game)) finish()
  }

  function finish() {
    if (!auto) {
      win(game.n, rules.starsOf(game), game.history.length)
      env.addScore(rules.pointsOf(game))
    }
    screens.go('result')
    sfx('win')
    fx.flash('#f3e5ff', 0.2)
    fx.shake(4, 0.3)
    game.pegs[GOAL].forEach((disk, k) => {
      const { x, y } = slot(game.n, GOAL, k)
      fx.burst(x, y, [`hsl(${hue(disk)} 85% 65%)`, '#fff'], 10, 260, { life: 1, shape: 'square' })
    })
  }

  function undo() {
    if (view.flight || auto || !rules.undo(game)) return
    screens.hand = undefined
    view.hint = undefined
    sfx('blip')
    status()
  }

  function hint() {
    if (auto) return
    view.hint = rules.nextOptimal(game)
    game.usedHint = true
    if (!view.hint) return
    // The words stand where the help box would be.
    view.tipT = 0
    sfx('score')
    const { from, to } = view.hint
    fx.text((PX[from] + PX[to]) / 2, 110, `${plural(rules.remainingOptimal(game), 'move')} to go`, GREEN, 18)
  }

  function toggleAuto() {
    auto = !auto
    autoT = 0.2
    view.hint = undefined
    screens.hand = undefined
    sfx('blip')
  }

  /** Half a move: lifts a disk or puts the held one down. */
  function autoStep(dt: number) {
    autoT -= dt
    const next = autoT <= 0 && rules.nextOptimal(game)
    if (!next) return
    autoT = game.n >= 7 ? 0.08 : 0.18
    const { held } = game
    if (!held) lift(next.from)
    else drop(next.from === held.from ? next.to : held.from)
  }

  function again() {
    if (!screens.finish()) load(game.n)
  }
  const next = () => (game.n < MOST ? load(game.n + 1) : toMenu())
  const KEYS: Record<string, () => void> = {
    KeyZ: undo,
    Backspace: undo,
    KeyH: hint,
    KeyR: again,
    KeyA: toggleAuto,
    Escape: toMenu,
  }
  const BUTTONS = {
    list() {
      toMenu()
      sfx('blip')
    },
    undo,
    restart() {
      again()
      sfx('hit')
    },
    hint,
    auto: toggleAuto,
  }

  function press(x: number, y: number) {
    screens.hand = undefined
    const button = under(BTN, x, y)
    if (button) return BUTTONS[button]()
    if (auto || y < 80 || y > 510 || view.flight) return
    if (game.held) drop(pegAt(x))
    else if (lift(pegAt(x))) screens.hand = { from: { x, y }, moved: false }
  }

  function move(x: number, y: number, e: PointerInfo) {
    const { hand } = screens
    view.hover = y > 100 && y < 510 ? pegAt(x) : -1
    if (!hand) return
    hand.moved ||= strays(x - hand.from.x, y - hand.from.y, e, DRAG)
    if (hand.moved) carry(view, game, x, y)
  }

  function release(x: number) {
    const { hand } = screens
    screens.hand = undefined
    if (hand?.moved) drop(pegAt(x))
  }

  // Menu

  const isOpen = (n: number) => paint.open(n - FEWEST, bests[n - 1])

  function menuKey(code: string) {
    if (code === 'Enter' || code === 'Space') return load(HEIGHTS.find(n => !bests[n]) ?? MOST)
    const n = HEIGHTS.find(n => code === `Digit${n}`)
    if (n && isOpen(n)) load(n)
  }

  function menuPress(x: number, y: number) {
    const n = HEIGHTS.find(n => inside(TILE(n), x, y))
    if (!n) return
    if (!isOpen(n)) return paint.refuse(x, y, `🔒 Finish ${n - 1} disks first`, '#e0c4f5')
    sfx('score')
    load(n)
  }

  function resultPress(x: number, y: number) {
    const choice = screens.t >= RESULT_WAIT && under(RES, x, y)
    if (!choice) return
    if (choice === 'list') return toMenu()
    next()
    if (screens.now === 'menu') env.win(CLOSING)
  }

  return {
    update(dt) {
      screens.step(dt)
      if (screens.now === 'menu') return
      const arrived = advance(view, game, !!screens.hand?.moved, dt)
      if (arrived?.to !== undefined) landed(arrived.to)
      if (auto && !view.flight && screens.now === 'play') autoStep(dt)
    },

    draw() {
      if (screens.now === 'menu') return paint.menu(bests, screens.t)
      const playing = screens.now === 'play'
      paint.play(game, view, { playing, auto: auto && playing, dragged: !!screens.hand?.moved })
      if (!playing) paint.result(game, screens.t, !auto)
    },

    key(code, down, e) {
      if (!screens.hears(code, down, e) || !down) return
      if (screens.now === 'menu') return menuKey(code)
      if (code === 'Escape') e.preventDefault?.()
      if (screens.now === 'result') {
        if (code === 'Escape') toMenu()
        else if (code === 'Enter' || code === 'Space') next()
      } else if (Object.hasOwn(KEYS, code)) {
        // A held key goes on taking back and does everything else once.
        if (!e.repeat || KEYS[code] === undo) KEYS[code]()
      } else if (Object.hasOwn(PEG_KEYS, code) && !e.repeat && !auto) choose(PEG_KEYS[code])
    },

    pointer(type, x, y, e) {
      if (e.second) return
      liftFinger(env, type, e)
      if (screens.now === 'play') {
        if (e.lost) screens.hand = undefined
        else if (type === 'move') move(x, y, e)
        else if (type === 'down') press(x, y)
        else release(x)
      } else if (type !== 'down') return
      else if (screens.now === 'menu') menuPress(x, y)
      else resultPress(x, y)
    },

    decided: () => screens.now === 'play' && rules.solved(game),

    destroy() {
      // The highest tower counts, also for a player who leaves without a press on "Finish".
      if (screens.now === 'result' && game.n === MOST) env.win(CLOSING)
    },
  }
}

Arcade.register({
  id: 'tower-hanoi',
  title: 'Tower of Hanoi',
  category: 'Puzzle',
  icon: '🗼',
  color: '#8e44ad',
  description:
    'Move the whole tower to the right-hand peg — one disk at a time, never a big one on a small one. 3 to 8 disks; match the minimum for three stars.',
  controls:
    'Drag a disk to another peg, or tap a peg then another. Keys 1/2/3. Z undo · H hint · R restart · Esc menu.',
  startScreen: false,
  create,
})
