import type { Env, GameInstance } from '../../contract'
import { cellAt, centre } from '../../kit/basics/grid'
import { makePack } from '../../kit/levels/pack'
import { liftFinger } from '../../kit/menu/buttons'
import { advance, COLORS, drawBackground, drawBoard, GOLD, makeView, PINK } from './draw'
import * as rules from './rules'

const LEVELS = 20

/** The pair being drawn, by which finger, and the pipes as they were before. */
type Hand = { pair: number; finger: number; old: rules.Game['paths'] }

function create(env: Env): GameInstance {
  const { ctx, fx, sfx, text, W } = env
  const levels = makePack<never, Hand>(env, {
    count: LEVELS,
    start,
    closing: `Every board linked — all ${LEVELS} levels!`,
    pause: 1.5,
    keeps: 'best',
    plain: '#43203a',
    hot: '#5e2f52',
    edge: 'rgba(253,121,168,0.5)',
  })
  const { button, prog, screens } = levels
  let game = rules.newGame(rules.gen(0))
  let view = makeView(game)

  function start(i: number) {
    game = rules.newGame(rules.gen(i))
    view = makeView(game)
    levels.begin(i)
    status()
  }

  function status() {
    const pairs = `Linked ${rules.linked(game)}/${game.paths.length}`
    const filled = Math.round((100 * rules.covered(game)) / game.level.n ** 2)
    env.setStatus(`Level ${levels.level + 1}/${LEVELS} · ${pairs} · Filled ${filled}% · Moves ${game.moves}`)
  }

  function press(k: number, finger: number) {
    const old = game.paths
    const pair = k < 0 ? -1 : rules.grab(game, k)
    if (pair < 0) return
    screens.hand = { pair, finger, old }
    sfx('blip')
    status()
  }

  function draw({ pair }: Hand, k: number) {
    const was = rules.complete(game, pair)
    rules.drawTo(game, pair, k)
    if (!was && rules.complete(game, pair)) {
      const { x, y } = centre(view.grid, game.paths[pair].at(-1)!)
      view.glow[pair] = 1
      sfx('score')
      fx.burst(x, y, COLORS[pair], 10, 120, { gravity: 0 })
    }
    status()
  }

  function release() {
    const { hand } = screens
    if (!hand) return
    screens.hand = undefined
    rules.release(game, hand.old)
    status()
  }

  function win() {
    const points = rules.pointsFor(game, levels.level)
    env.addScore(points)
    sfx('win')
    fx.flash('#fff', 0.15)
    game.level.dotAt.forEach((pair, k) => {
      const { x, y } = centre(view.grid, k)
      if (pair >= 0) fx.burst(x, y, COLORS[pair], 8, 160)
    })
    fx.text(400, 300, `Perfect fill! +${points}`, GOLD, 30)
    levels.finish(true, game.moves)
  }

  /** Buttons and keys end an open drag first, which may already have solved the level. */
  const inPlay = (action: () => void) => () => {
    release()
    if (!rules.solved(game)) action()
  }
  const undo = inPlay(() => {
    if (!rules.undo(game)) return
    sfx('hit')
    status()
  })
  const hint = inPlay(() => {
    const pair = rules.hint(game)
    if (pair < 0) return
    view.glow[pair] = 1
    sfx('score')
    status()
  })
  const clear = inPlay(() => {
    rules.clear(game)
    status()
  })
  const KEYS: Record<string, () => void> = { KeyZ: undo, KeyU: undo, KeyH: hint, KeyR: clear }

  function drawMenu() {
    text('DOT LINK', W / 2, 60, 44, PINK)
    text('Connect matching dots · fill every square · no crossings', W / 2, 98, 17, '#f3cfe0')
    for (let i = 0; i < LEVELS; i++) {
      const at = { x: 115 + 118 * (i % 5), y: 135 + 100 * Math.floor(i / 5), w: 100, h: 82 }
      const won = prog.cleared(i)
      levels.tile(i, at, { open: won ? '#7a2f5e' : '#54264a', shut: '#1f1220' })
      const n = rules.sizeOf(i)
      text(`${n}×${n}${won ? ' ✔' : ''}`, at.x + 50, at.y + 60, 14, won ? '#7bed9f' : '#d9b3c8')
    }
  }

  function drawResult() {
    ctx.globalAlpha = Math.min(1, 2 * screens.t)
    levels.onward({ x: 250, y: 540, w: 140, h: 46 }, 160, ['☰ Levels', '', 'Next ▶'])
    ctx.globalAlpha = 1
  }

  const isWon = () => screens.now === 'play' && !screens.hand && rules.solved(game)

  return {
    update(dt) {
      levels.step(dt)
      advance(view, dt)
      if (isWon()) win()
    },

    draw() {
      levels.clear()
      drawBackground(env)
      if (screens.now === 'menu') return drawMenu()
      const { n } = game.level
      text(`Level ${levels.level + 1} · ${n}×${n}`, W / 2, 40, 20)
      drawBoard(env, game, view, screens.hand?.pair ?? -1)
      if (screens.now === 'result') return drawResult()
      button(130, 540, 130, 46, '☰ Levels', levels.menu)
      button(275, 540, 130, 46, '↶ Undo', undo)
      button(420, 540, 130, 46, '💡 Hint', hint)
      button(565, 540, 130, 46, '↺ Clear', clear)
    },

    key(code, down, e) {
      if (levels.key(code, down, e) || e.repeat) return
      if (Object.hasOwn(KEYS, code)) KEYS[code]()
    },

    pointer(type, x, y, e) {
      liftFinger(env, type, e)
      const { hand } = screens
      const k = cellAt(view.grid, x, y)
      if (!hand) {
        if (type === 'down' && !levels.press(x, y) && screens.now === 'play') press(k, e.pointerId ?? 0)
      } else if (hand.finger === (e.pointerId ?? 0)) {
        if (k >= 0 && !e.lost) draw(hand, k)
        if (type === 'up') release()
      }
    },

    decided: () => isWon() || levels.decided(),
  }
}

Arcade.register({
  id: 'dot-link',
  title: 'Dot Link',
  category: 'Puzzle',
  icon: '🔗',
  color: '#e84393',
  description:
    'Link each pair of matching dots with a pipe. Pipes may not cross, and together they must fill every square of the grid. 20 levels from 5×5 to 9×9.',
  controls: 'Drag from a dot to draw; drag over a path to trim it. Z undo · H hint · R reset · Esc levels.',
  create,
})
