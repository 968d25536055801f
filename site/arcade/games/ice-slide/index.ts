import type { Env, GameInstance } from '../../contract'
import { apart, type Point } from '../../kit/basics/geometry'
import { makePack } from '../../kit/levels/pack'
import { liftFinger } from '../../kit/menu/buttons'
import { type Dir, dirOf, mainAxis } from '../../kit/play/steer'
import { makeTouches } from '../../kit/play/touches'
import { advance, drawBackground, drawBar, drawPond, makeView, stand } from './draw'
import { LEVELS } from './levels'
import * as rules from './rules'

/** A finger that moves by less, in pixels, taps. */
const SWIPE = 20
const SNOW = '#fff'
const ROCK = ['#dfe6e9', '#b2bec3']
const GOLD = '#ffeaa7'

/** Where each finger went down on the board. */
type Hand = ReturnType<typeof makeTouches<Point>>

function create(env: Env): GameInstance {
  const { fx, sfx, text, W } = env
  const levels = makePack<never, Hand>(env, {
    count: LEVELS.length,
    start,
    closing: 'You crossed every pond!',
    plain: '#1e3f60',
    hot: '#2c5a85',
    edge: 'rgba(116,185,255,0.5)',
  })
  const { button, screens } = levels
  let game = rules.newGame(rules.makePond(LEVELS[0]))
  let view = makeView(game)

  function start(i: number) {
    game = rules.newGame(rules.makePond(LEVELS[i]))
    view = makeView(game)
    levels.begin(i)
    status()
  }

  const where = () => `Level ${levels.level + 1}/${LEVELS.length}`
  function status() {
    env.setStatus(`${where()} · Slides ${game.history.length} · Best possible ${game.pond.par}`)
  }

  const ready = () => screens.now === 'play' && !view.sliding
  const atFlag = () => game.pond.cells[game.at] === 'G'

  function go(dir: Dir) {
    if (!ready()) return
    if (dir.x) view.face = dir.x
    if (!rules.slide(game, dir)) return sfx('hit')
    view.sliding = dir
    view.hint = undefined
    sfx('jump')
    status()
  }

  function arrive(dir: Dir) {
    const { x, y } = view.penguin
    if (atFlag()) return win()
    const snow = game.pond.cells[game.at] === '*'
    sfx(snow ? 'blip' : 'hit')
    const reach = 0.4 * view.grid.size
    fx.burst(x + dir.x * reach, y + dir.y * reach, snow ? SNOW : ROCK, 8, 120, { gravity: 0, size: 3 })
    if (!snow) fx.shake(2, 0.1)
  }

  function win() {
    const { x, y } = view.penguin
    const points = rules.pointsFor(game, levels.level)
    env.addScore(points)
    sfx('win')
    fx.flash('#dff6ff', 0.2)
    fx.burst(x, y, [GOLD, '#74b9ff', '#ffffff'], 30, 260, { up: 120 })
    fx.text(W / 2, 178, `+${points}`, GOLD, 28)
    levels.finish(true, rules.starsFor(game))
  }

  function undo() {
    if (!ready() || !rules.undo(game)) return
    stand(view, game.at)
    view.hint = undefined
    sfx('hit')
    status()
  }

  function hint() {
    if (!ready()) return
    view.hint = rules.route(game.pond, game.at)?.[0]
    game.hints++
    sfx('jump')
    if (!view.hint) fx.text(view.penguin.x, view.penguin.y - 30, 'No way from here: undo!', GOLD, 18)
  }

  const KEYS: Record<string, () => void> = { KeyZ: undo, KeyU: undo, KeyH: hint, KeyR: levels.again }

  /** A swipe, or a tap on the side of the penguin that it shall go to. */
  function release(from: Point, to: Point) {
    const isTap = apart(to, from) < SWIPE
    const { x, y } = isTap ? view.penguin : from
    if (isTap && Math.hypot(to.x - x, to.y - y) < view.grid.size / 2) return
    go(mainAxis(to.x - x, to.y - y))
  }

  function drawMenu() {
    text('ICE SLIDE', W / 2, 60, 44, '#74b9ff')
    text('Slide until something stops you · reach the flag in few slides', W / 2, 98, 17, '#cfe6f7')
    LEVELS.forEach(({ par }, i) => {
      const at = { x: 70 + 112 * (i % 6), y: 135 + 120 * Math.floor(i / 6), w: 100, h: 100 }
      const look = { open: '#1e4a70', shut: '#121f2b', number: [36, 28], stars: [66, 15], gold: GOLD } as const
      if (levels.tile(i, at, look)) text(`par ${par}`, at.x + 50, at.y + 86, 12, '#a9cbe3')
    })
  }

  return {
    update(dt) {
      levels.step(dt)
      if (screens.now === 'menu') return
      const dir = view.sliding
      if (advance(view, game, dt)) arrive(dir!)
      else if (dir && env.rand(0, 1) < 30 * dt) {
        const { x, y } = view.penguin
        fx.burst(x, y + view.grid.size / 4, '#e8f8ff', 1, 40, { gravity: 0, size: 2, life: 0.4 })
      }
    },

    draw() {
      levels.clear()
      drawBackground(env)
      if (screens.now === 'menu') return drawMenu()
      drawPond(env, game, view)
      drawBar(env, game, where())
      if (screens.now === 'result') {
        const slides = `${game.history.length} slides (par ${game.pond.par})`
        return levels.panel('Goal reached!', '#74b9ff', rules.starsFor(game), 345, slides)
      }
      button(130, 538, 130, 46, '☰ Levels', levels.menu)
      button(275, 538, 130, 46, '↶ Undo', undo)
      button(420, 538, 130, 46, '💡 Hint', hint)
      button(565, 538, 130, 46, '↺ Restart', levels.again)
    },

    key(code, down, e) {
      if (levels.key(code, down, e) || e.repeat) return
      const dir = dirOf(code)
      if (dir) go(dir)
      else if (Object.hasOwn(KEYS, code)) KEYS[code]()
    },

    pointer(type, x, y, e) {
      liftFinger(env, type, e)
      if (type === 'down' && !levels.press(x, y) && screens.now === 'play') {
        screens.hand ??= makeTouches()
        screens.hand.press(e.pointerId ?? 0, { x, y })
      }
      const from = type === 'up' && screens.hand?.release(e.pointerId ?? 0, e.lost)
      if (from) release(from, { x, y })
    },

    decided: () => (screens.now === 'play' && atFlag()) || levels.decided(),
  }
}

Arcade.register({
  id: 'ice-slide',
  title: 'Ice Slide',
  category: 'Puzzle',
  icon: '🐧',
  color: '#74b9ff',
  description:
    "The pond is frozen solid: once you start sliding you won't stop until you hit a rock, a patch of snow or the goal. Reach the flag in as few slides as possible. 18 levels.",
  controls:
    'Arrows / WASD, swipe, or tap the side of the penguin you want to go. Z undo · H hint · R restart · Esc levels.',
  touchPad: true,
  create,
})
