import type { Env, GameInstance, PointerInfo } from '../../contract'
import { inside, type Point, under } from '../../kit/basics/geometry'
import { makeBestList } from '../../kit/levels/records'
import { RESULT_WAIT } from '../../kit/levels/star-levels'
import { liftFinger } from '../../kit/menu/buttons'
import { makeScreens } from '../../kit/menu/screens'
import { strays } from '../../kit/play/drag'
import { dirOf } from '../../kit/play/steer'
import { advance, BTN, type Hand, holeAt, makePainter, makeView, RED, RES, TILE } from './draw'
import * as rules from './rules'

const { LEVELS } = rules
const CHIPS = ['#f5924a', '#ffc48a', '#8a4a1c']
const SAND = '#ffd2a8'
const CLOSING = 'Every peg puzzle solved!'
const WORDS = { 'no way': 'No single-peg finish from here — try Undo', 'too far': 'Too tricky to see — try Undo' }

function create(env: Env): GameInstance {
  const { fx, sfx } = env
  const paint = makePainter(env)
  const screens = makeScreens<'menu' | 'play' | 'result', Hand>(env, 'menu')
  const best = makeBestList(env, 'stars', LEVELS.length, 3)
  const stars = best.values

  let level = 0
  let menuCur = 0
  let game = rules.newGame(LEVELS[0])
  let view = makeView(game, 0)
  /** No jump is left, and more than one peg. */
  let stuck = false
  status()

  function status() {
    if (screens.now === 'menu') env.setStatus('Choose a puzzle')
    else env.setStatus(`${game.name}   Pegs left: ${rules.count(game.pegs)}`)
  }

  function load(i: number) {
    level = i
    game = rules.newGame(LEVELS[i])
    view = makeView(game, i < 2 ? 6 : 3)
    stuck = false
    screens.go('play')
    fx.clear()
    status()
  }

  function toMenu() {
    screens.go('menu')
    status()
  }

  // Play

  /** `dropped` is where a dragged peg was let go. */
  function jump(move: rules.Jump, dropped?: Point) {
    const [from, over, to] = move
    rules.jump(game, move)
    view.flight = { from: dropped ?? view.pos[from], to, hop: dropped ? 0 : 34, t: 0 }
    view.popping.push({ hole: over, t: 0 })
    view.hint = undefined
    view.restT = 0
    view.tipT = Math.min(view.tipT, 0.5)
    view.sel = rules.movesFrom(game, to).length ? to : -1
    fx.burst(view.pos[over].x, view.pos[over].y, CHIPS, 12, 180, { gravity: 300 })
    sfx('jump')
    env.addScore(10)
    status()
    if (!rules.moves(game).length) finish(to)
  }

  function finish(last: number) {
    const earned = rules.starsOf(game)
    if (!earned) {
      stuck = true
      sfx('die')
      return fx.text(480, 60, `No moves left — ${rules.count(game.pegs)} pegs`, RED, 22)
    }
    best.beat(level, earned)
    env.addScore(150 * earned)
    screens.go('result')
    sfx('win')
    fx.flash('#fff3dc', 0.2)
    fx.shake(4, 0.3)
    const { x, y } = view.pos[last]
    fx.burst(x, y, ['#ffd84f', '#fff3dc', '#f5924a'], 40, 340, { gravity: 100, life: 1, shape: 'spark' })
    if (earned === 3 && level === LEVELS.length - 1) fx.text(480, 70, 'Perfect Cross!', '#ffd84f', 32)
  }

  /** The selected peg's jump into a hole, if it has one. */
  function tryTo(hole: number, dropped?: Point): boolean {
    const move = rules.movesFrom(game, view.sel).find(([, , to]) => to === hole)
    if (move) jump(move, dropped)
    return !!move
  }

  function press(hole: number, x: number, y: number) {
    if (hole >= 0 && view.flight) return
    if (hole >= 0 && !game.pegs[hole]) {
      if (tryTo(hole)) return
      const ways = rules.moves(game).filter(([, , to]) => to === hole)
      if (ways.length === 1) return jump(ways[0])
    }
    view.sel = -1
    if (!game.pegs[hole]) return
    if (rules.movesFrom(game, hole).length) {
      view.sel = hole
      screens.hand = { hole, from: { x, y }, at: { x, y }, moved: false }
      return sfx('blip')
    }
    sfx('hit')
    fx.text(view.pos[hole].x, view.pos[hole].y - 30, 'No jump', '#ffb3b3', 15)
  }

  function drag(x: number, y: number, e: PointerInfo) {
    const { hand } = screens
    if (!hand) return
    hand.at = { x, y }
    hand.moved ||= strays(x - hand.from.x, y - hand.from.y, e)
  }

  function release(x: number, y: number) {
    const { hand } = screens
    screens.hand = undefined
    if (hand?.moved && !tryTo(holeAt(view, game, x, y), { x, y })) sfx('hit')
  }

  function undo() {
    if (!rules.undo(game)) return
    screens.hand = undefined
    Object.assign(view, { sel: -1, hint: undefined, flight: undefined, popping: [] })
    stuck = false
    sfx('blip')
    status()
  }

  function hint() {
    if (stuck) return fx.text(480, 100, 'Undo a few moves first', SAND, 18)
    if (view.flight) return
    screens.hand = undefined
    const found = rules.hint(game)
    if (typeof found === 'string') {
      sfx('hit')
      return fx.text(480, 100, WORDS[found], SAND, 18)
    }
    view.hint = found
    view.sel = found[0]
    sfx('score')
  }

  const again = () => load(level)
  const isLast = () => level + 1 === LEVELS.length
  const next = () => (isLast() ? toMenu() : load(level + 1))
  const KEYS: Record<string, () => void> = {
    KeyZ: undo,
    Backspace: undo,
    KeyH: hint,
    KeyR: again,
    Escape: toMenu,
  }
  const BUTTONS = {
    list() {
      menuCur = level
      toMenu()
      sfx('blip')
    },
    undo,
    restart() {
      again()
      sfx('hit')
    },
    hint,
  }

  // Menu

  function menuKey(code: string) {
    const dir = dirOf(code)
    if (dir) menuCur = env.clamp(menuCur + dir.x + 5 * dir.y, 0, LEVELS.length - 1)
    else if ((code === 'Enter' || code === 'Space') && paint.open(menuCur, stars[menuCur - 1])) load(menuCur)
  }

  function menuPress(x: number, y: number) {
    const i = LEVELS.findIndex((_, tile) => inside(TILE(tile), x, y))
    if (i < 0) return
    if (!paint.open(i, stars[i - 1])) return paint.refuse(x, y, '🔒 Finish the previous puzzle', SAND)
    sfx('score')
    load(i)
  }

  function resultPress(x: number, y: number) {
    const choice = screens.t >= RESULT_WAIT && under(RES, x, y)
    if (!choice) return
    if (choice === 'list') return toMenu()
    const last = isLast()
    next()
    if (last) env.win(CLOSING)
  }

  return {
    update(dt) {
      screens.step(dt)
      if (screens.now === 'menu') return
      const landed = advance(view, dt)
      if (landed === undefined) return
      const { x, y } = view.pos[landed]
      fx.burst(x, y + 12, ['#d8b48c', '#a37b55'], 5, 60, { gravity: 40, life: 0.35, size: 2.5 })
    },

    draw() {
      if (screens.now === 'menu') return paint.menu(stars, menuCur)
      paint.play(game, view, stars[level], screens.now === 'play', stuck, screens.hand)
      if (screens.now === 'result') paint.result(game, screens.t)
    },

    key(code, down, e) {
      if (!screens.hears(code, down, e) || !down) return
      if (screens.now === 'menu') return menuKey(code)
      if (code === 'Escape') e.preventDefault?.()
      if (screens.now === 'play') {
        // A held key goes on taking back, but asks for one hint.
        if (Object.hasOwn(KEYS, code) && (!e.repeat || KEYS[code] === undo)) KEYS[code]()
      } else if (code === 'Escape') toMenu()
      else if (code === 'Enter' || code === 'Space') next()
    },

    pointer(type, x, y, e) {
      const { second, pointerType, lost } = e
      if (second) return
      liftFinger(env, type, e)
      if (screens.now === 'play') {
        const hole = holeAt(view, game, x, y)
        view.hover = pointerType === 'touch' ? -1 : hole
        if (type === 'move') return drag(x, y, e)
        if (type === 'up' && !lost) return release(x, y)
        screens.hand = undefined
        if (lost) return
        const button = under(BTN, x, y)
        if (button) BUTTONS[button]()
        else press(hole, x, y)
      } else if (type !== 'down') return
      else if (screens.now === 'menu') menuPress(x, y)
      else resultPress(x, y)
    },

    destroy() {
      // The last puzzle counts, also for a player who leaves without a press on "Finish".
      if (screens.now === 'result' && isLast()) env.win(CLOSING)
    },
  }
}

Arcade.register({
  id: 'peg-solitaire',
  title: 'Peg Solitaire',
  category: 'Puzzle',
  icon: '📍',
  color: '#a0522d',
  description:
    'Jump pegs over each other to remove them. Finish with a single peg — on the gold ring for three stars. 8 warm-up puzzles, the Triangle and the classic 33-hole Cross.',
  controls:
    'Drag a peg onto an empty hole two spaces away, or tap the peg then the hole. Z / Undo to take back, H for a hint, Esc for the level list.',
  startScreen: false,
  create,
})
