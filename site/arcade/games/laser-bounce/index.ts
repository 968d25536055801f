import type { Env, GameInstance } from '../../contract'
import { cellAt, centre, corner, moveCursor } from '../../kit/basics/grid'
import { plural } from '../../kit/basics/number'
import { makePack } from '../../kit/levels/pack'
import { liftFinger } from '../../kit/menu/buttons'
import { dirOf } from '../../kit/play/steer'
import { drawBackground, drawBoard, drawSide, GREEN, makeView, PINK, RED } from './draw'
import { LEVELS } from './levels'
import * as rules from './rules'

/** Seconds to see the lit board before the result. */
const SHINE = 0.5
const GOLD = '#ffeaa7'

function create(env: Env): GameInstance {
  const { fx, sfx, text, W } = env
  const levels = makePack<'won'>(env, {
    count: LEVELS.length,
    start,
    closing: `Every crystal shines — all ${LEVELS.length} levels!`,
    plain: '#2a1d25',
    hot: '#3d2a35',
    edge: 'rgba(255,71,87,0.5)',
  })
  const { button, screens } = levels
  let game = rules.newGame(rules.makeBoard(LEVELS[0]))
  let view = makeView(game.board)
  /** The crystals that have chimed. */
  let lit = new Set<number>()

  function start(i: number) {
    game = rules.newGame(rules.makeBoard(LEVELS[i]))
    view = makeView(game.board)
    lit = new Set()
    levels.begin(i)
    changed()
  }

  /** After every change of the beam. */
  function changed() {
    const { beam, board, place } = game
    for (const k of beam.hit) {
      if (lit.has(k)) continue
      const { x, y } = centre(view.grid, k)
      sfx('score')
      fx.burst(x, y, [GREEN, '#fff'], 12, 140, { gravity: 0 })
    }
    lit = beam.hit
    const mirrors = `Mirrors ${place.size}/${board.mirrors}`
    const crystals = `Crystals lit ${lit.size}/${board.crystals.length}`
    env.setStatus(`Level ${levels.level + 1}/${LEVELS.length} · ${mirrors} · ${crystals}`)
    if (rules.solved(game)) screens.go('won')
  }

  function cycle(k: number, removal = false) {
    const result = rules.cycle(game, k, removal)
    if (result === 'changed') {
      sfx('blip')
      return changed()
    }
    sfx('hit')
    if (result === 'taken') return
    const { x, y } = corner(view.grid, k)
    fx.text(x + view.grid.size / 2, y, 'No mirrors left', PINK, 16)
  }

  function finish() {
    const points = rules.pointsFor(game, levels.level)
    env.addScore(points)
    sfx('win')
    fx.flash(RED, 0.15)
    for (const k of lit) {
      const { x, y } = centre(view.grid, k)
      fx.burst(x, y, [GREEN, '#ffffff', RED], 20, 220, { up: 80 })
    }
    fx.text(W / 2, 70, `All crystals lit! +${points}`, GREEN, 28)
    levels.finish(true, rules.starsFor(game))
  }

  /** The board stands still while it shines. */
  const inPlay = (action: () => void) => () => {
    if (screens.now === 'play') action()
  }
  const undo = inPlay(() => {
    if (!rules.undo(game)) return
    sfx('hit')
    changed()
  })
  const hint = inPlay(() => {
    const step = rules.hint(game)
    if (!step) return
    const { x, y } = centre(view.grid, step.k)
    if (step.added) fx.burst(x, y, GOLD, 12, 120, { gravity: 0 })
    sfx('jump')
    changed()
  })
  const clear = inPlay(() => {
    rules.clear(game)
    changed()
  })
  const enter = () => cycle(view.cursor)
  const remove = () => cycle(view.cursor, true)
  const KEYS: Record<string, () => void> = {
    Space: enter,
    Enter: enter,
    Backspace: remove,
    Delete: remove,
    KeyZ: undo,
    KeyU: undo,
    KeyH: hint,
    KeyR: clear,
  }

  function drawMenu() {
    text('LASER BOUNCE', W / 2, 60, 44, PINK)
    text('Steer the beam with mirrors to light every crystal', W / 2, 98, 17, '#e5cfd6')
    LEVELS.forEach(({ mirrors }, i) => {
      const at = { x: 130 + 140 * (i % 4), y: 135 + 100 * Math.floor(i / 4), w: 120, h: 82 }
      const look = { open: '#41202c', shut: '#151015', number: [28, 26], stars: [54, 14], gold: GOLD } as const
      if (!levels.tile(i, at, look)) return
      text(plural(mirrors, 'mirror'), at.x + 60, at.y + 70, 11, '#d8b4bf')
    })
  }

  return {
    update(dt) {
      levels.step(dt)
      view.t += dt
      if (screens.now === 'won' && screens.t > SHINE) finish()
    },

    draw(ctx) {
      levels.clear()
      drawBackground(env)
      if (screens.now === 'menu') return drawMenu()
      drawBoard(ctx, game, view, screens.now === 'play')
      drawSide(env, game, levels.level)
      if (screens.now === 'result') return levels.panel('Beam complete!', GREEN, rules.starsFor(game), 340)
      button(660, 320, 120, 40, '↶ Undo', undo)
      button(660, 368, 120, 40, '💡 Hint', hint)
      button(660, 416, 120, 40, '↺ Reset', clear)
      button(660, 464, 120, 40, '☰ Levels', levels.menu)
    },

    key(code, down, e) {
      if (levels.key(code, down, e) || screens.now !== 'play') return
      const dir = code.startsWith('Arrow') && dirOf(code)
      if (dir) view.cursor = moveCursor(view.grid, view.cursor, dir)
      else if (!e.repeat && Object.hasOwn(KEYS, code)) KEYS[code]()
    },

    pointer(type, x, y, e) {
      liftFinger(env, type, e)
      if (type !== 'down' || levels.press(x, y) || screens.now !== 'play') return
      const k = cellAt(view.grid, x, y)
      if (k < 0) return
      view.cursor = k
      cycle(k, e.button === 2)
    },

    decided: () => screens.now === 'won' || levels.decided(),
  }
}

Arcade.register({
  id: 'laser-bounce',
  title: 'Laser Bounce',
  category: 'Puzzle',
  icon: '🔦',
  color: '#ff4757',
  description:
    'Place mirrors to bend the laser beam so it lights every crystal. You only get a few mirrors per level — fixed mirrors, walls and glass tiles get in the way. 16 levels.',
  controls:
    'Tap an empty square to place a / mirror, tap again to flip it, again to remove (right-click removes). Arrows + Space work too. Z undo · H hint · R reset · Esc levels.',
  create,
})
