import type { Env, GameInstance } from '../../contract'
import { STAR_GOLD } from '../../kit/basics/draw'
import { cellAt, centre, moveCursor } from '../../kit/basics/grid'
import { makePack, starText } from '../../kit/levels/pack'
import { liftFinger } from '../../kit/menu/buttons'
import { dirOf } from '../../kit/play/steer'
import { advance, BLUE, drawBackground, drawBar, drawBoard, GOLD, makeView, WATER } from './draw'
import * as rules from './rules'

const LEVELS = 16

function create(env: Env): GameInstance {
  const { fx, sfx, text, W } = env
  const levels = makePack(env, {
    count: LEVELS,
    start,
    closing: `Every pipe flows! All ${LEVELS} levels done.`,
    plain: '#1d3b5a',
    hot: '#2d5a85',
    edge: 'rgba(116,199,255,0.5)',
    ink: '#e8f6ff',
  })
  const { button, screens } = levels
  let game = rules.newGame(rules.gen(0))
  let view = makeView(game)

  function start(i: number) {
    game = rules.newGame(rules.gen(i))
    view = makeView(game)
    levels.begin(i)
    status()
  }

  function status() {
    const { level, timeLeft } = game
    const drains = `Drains: ${level.drains.length}`
    env.setStatus(`Level ${levels.level + 1}/${LEVELS} · ${drains} · Valve opens in ${Math.ceil(timeLeft)}s`)
  }

  const inPlay = () => screens.now === 'play' && !game.flowing

  function rotate(cell: number, quarters: number) {
    if (!inPlay()) return
    rules.rotate(game, cell, quarters)
    view.pop[cell] = 1
    sfx('blip')
    openIfComplete()
  }

  function hint() {
    const cell = inPlay() ? rules.hint(game, env) : undefined
    if (cell === undefined) return
    const { x, y } = centre(view.grid, cell)
    view.pop[cell] = 1.5
    sfx('score')
    fx.burst(x, y, GOLD, 12, 120, { gravity: 0 })
    status()
    openIfComplete()
  }

  /** A complete network need not wait for the valve. */
  function openIfComplete() {
    if (!rules.bfs(game)) return
    openValve()
    fx.text(W / 2, 168, 'All connected!', '#fff', 32)
  }

  function openValve() {
    if (inPlay() && rules.openValve(game)) sfx('jump')
  }

  function tell(event: rules.Event) {
    if (event.kind === 'open') sfx('jump')
    if (event.kind === 'end') finish()
    if (event.kind === 'drain') {
      const { x, y } = centre(view.grid, event.cell)
      sfx('score')
      fx.burst(x, y, WATER, 10, 120, { gravity: 0 })
    }
    if (event.kind === 'spill') {
      const { x, y } = centre(view.grid, event.at.cell)
      const side = rules.SIDES[event.at.side]
      const reach = view.grid.size / 2
      fx.burst(x + side.x * reach, y + side.y * reach, [WATER, '#b3e5ff'], 10, 160)
    }
  }

  function finish() {
    const won = rules.won(game)
    levels.finish(won, rules.starsFor(game))
    if (!won) {
      sfx('die')
      return fx.shake(6, 0.3)
    }
    const points = rules.pointsFor(game, levels.level)
    env.addScore(points)
    sfx('win')
    fx.flash(BLUE, 0.2)
    for (const cell of game.level.drains) {
      const { x, y } = centre(view.grid, cell)
      fx.burst(x, y, [WATER, '#fff', '#3498db'], 18, 200, { up: 120 })
    }
    fx.text(W / 2, 168, `+${points}`, '#ffd84f', 32)
  }

  const turn = () => rotate(view.cursor, 1)
  const KEYS: Record<string, () => void> = { Space: turn, Enter: turn, KeyH: hint, KeyF: openValve, KeyR: levels.again }

  function drawMenu() {
    text('PIPE FLOW', W / 2, 60, 44, BLUE)
    text('Connect the pump to every drain before the valve opens', W / 2, 100, 17, '#cfe6f7')
    for (let i = 0; i < LEVELS; i++) {
      const at = { x: 130 + 140 * (i % 4), y: 140 + 100 * Math.floor(i / 4), w: 120, h: 80 }
      const isNext = i === levels.prog.next() && !levels.prog.cleared(i)
      levels.tile(i, at, { open: isNext ? '#24557d' : '#1a3650', shut: '#141f2a', number: [32, 26], stars: [60, 16] })
    }
  }

  function drawResult() {
    const { won } = levels
    const look = { edge: won ? '#3498db' : '#e74c3c', r: 20, rate: 3 }
    levels.sheet(
      { x: 210, y: 190, w: 380, h: 220 },
      () => {
        text(won ? 'All drains flowing!' : 'Some drains stayed dry', W / 2, 235, 26)
        if (won) text(starText(rules.starsFor(game)), W / 2, 285, 40, STAR_GOLD)
        else {
          text('Rotate faster — or press', W / 2, 275, 15, '#cfe6f7')
          text('"Open now" when ready.', W / 2, 298, 15, '#cfe6f7')
        }
        levels.onward({ x: 240, y: 340, w: 100, h: 46 }, 110)
      },
      look,
    )
  }

  return {
    update(dt) {
      levels.step(dt)
      if (screens.now === 'menu') return
      advance(view, game, dt)
      if (screens.now !== 'play') return
      const second = Math.ceil(game.timeLeft)
      rules.step(game, dt).forEach(tell)
      if (Math.ceil(game.timeLeft) !== second) status()
    },

    draw() {
      levels.clear()
      drawBackground(env)
      if (screens.now === 'menu') return drawMenu()
      drawBoard(env, game, view, screens.now === 'play')
      drawBar(env, game, levels.level, view.t)
      if (screens.now === 'result') return drawResult()
      button(130, 538, 130, 46, '☰ Levels', levels.menu)
      button(275, 538, 130, 46, '↺ Restart', levels.again)
      button(420, 538, 130, 46, '💡 Hint', hint)
      button(565, 538, 130, 46, '🚿 Open now', openValve)
    },

    key(code, down, e) {
      if (levels.key(code, down, e)) return
      const dir = code.startsWith('Arrow') && dirOf(code)
      if (dir) view.cursor = moveCursor(view.grid, view.cursor, dir)
      else if (!e.repeat && Object.hasOwn(KEYS, code)) KEYS[code]()
    },

    pointer(type, x, y, e) {
      liftFinger(env, type, e)
      if (type !== 'down' || levels.press(x, y) || screens.now !== 'play') return
      const cell = cellAt(view.grid, x, y)
      if (cell < 0) return
      view.cursor = cell
      rotate(cell, e.button === 2 ? -1 : 1)
    },

    decided: () => (screens.now === 'play' && game.flowing) || levels.decided(),
  }
}

Arcade.register({
  id: 'pipe-flow',
  title: 'Pipe Flow',
  category: 'Puzzle',
  icon: '🚰',
  color: '#3498db',
  description:
    'Rotate the pipe tiles so water from the pump reaches every drain — before the valve opens on its own. 16 generated levels.',
  controls:
    'Click/tap a tile to rotate (right-click = back). Arrows + Space also work. F = open valve now · H hint · R restart · Esc levels.',
  create,
})
