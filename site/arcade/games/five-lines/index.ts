import type { Env, GameInstance } from '../../contract'
import { cellAt, centre, moveCursor } from '../../kit/basics/grid'
import { plural } from '../../kit/basics/number'
import { makeBestList } from '../../kit/levels/records'
import { liftFinger, makeFlatButtons } from '../../kit/menu/buttons'
import { choose, drawChoices } from '../../kit/menu/choices'
import { makeScreens } from '../../kit/menu/screens'
import { dirOf } from '../../kit/play/steer'
import { advance, drawBackground, drawBoard, drawPanel, GOLD, GRID, makeView, PAL, VIOLET } from './draw'
import * as rules from './rules'

const { MODES, EMPTY } = rules
/** Seconds between the last ball and the end of the round. */
const END_PAUSE = 0.9

function create(env: Env): GameInstance {
  const { fx, sfx, text, W } = env
  const screens = makeScreens<'menu' | 'play' | 'over'>(env, 'menu')
  const buttons = makeFlatButtons(env, { plain: '#2a2450', hot: '#3d3570', edge: 'rgba(162,155,254,0.5)' })
  const best = makeBestList(env, 'best', MODES.length)
  const view = makeView()
  let mode = 1
  let game = rules.newGame(MODES[mode].colors, env)

  function start(m: number) {
    mode = m
    game = rules.newGame(MODES[m].colors, env)
    Object.assign(view, { ...makeView(), cursor: view.cursor })
    view.growth = game.board.map(() => 0)
    screens.go('play')
    status()
  }

  function toMenu() {
    if (screens.finish() || screens.now === 'over') return
    view.moving = undefined
    screens.go('menu')
    env.setStatus('Choose a mode')
  }

  function status() {
    env.setScore(game.score)
    env.setStatus(`${MODES[mode].name} · Lines ${game.lines} · Free squares ${rules.room(game.board)}`)
  }

  function click(cell: number) {
    const { selected } = view
    if (screens.now !== 'play' || view.moving) return
    if (game.board[cell] !== EMPTY) {
      view.selected = cell === selected ? -1 : cell
      return sfx('blip')
    }
    if (selected < 0) return
    const color = game.board[selected]
    const path = rules.depart(game, selected, cell)
    if (!path) {
      view.stuck = { cell: selected, left: 0.3 }
      return sfx('hit')
    }
    view.moving = { path, color, at: 0 }
    view.selected = -1
    sfx('jump')
  }

  function land() {
    const { path, color } = view.moving!
    const { cleared, points, fresh } = rules.land(game, path.at(-1)!, color, env)
    view.moving = undefined
    for (const cell of fresh) view.growth[cell] = 0
    if (points) praise(cleared, points)
    status()
    if (!rules.room(game.board)) end()
  }

  function praise(cleared: rules.Landing['cleared'], points: number) {
    const n = cleared.length
    const at = cleared.map(({ cell }) => centre(GRID, cell))
    cleared.forEach(({ color }, i) => {
      fx.burst(at[i].x, at[i].y, [PAL[color][0], '#fff'], 12, 200, { gravity: 120 })
    })
    const mean = (axis: 'x' | 'y') => at.reduce((sum, point) => sum + point[axis], 0) / n
    fx.text(mean('x'), mean('y'), `+${points}`, GOLD, 22 + Math.min(14, 2 * n))
    sfx('score')
    if (n < 7) return
    fx.shake(6, 0.3)
    fx.flash('#fff', 0.1)
  }

  function end() {
    best.beat(mode, game.score)
    fx.shake(8, 0.4)
    screens.go('over')
  }

  function undo() {
    if (screens.now !== 'play' || view.moving || !rules.undo(game)) return
    view.selected = -1
    sfx('hit')
    status()
  }

  function drawMenu() {
    text('FIVE LINES', W / 2, 90, 48, VIOLET)
    text('Line up 5+ balls of one colour · each wasted move adds 3 balls', W / 2, 135, 16, '#cfcaf0')
    const choices = MODES.map(({ name, colors }, i) => ({
      name: `${name} · ${colors} colours`,
      record: `Best ${best.values[i]}`,
    }))
    const at = (i: number) => ({ x: 250, y: 190 + 110 * i, w: 300, h: 90 })
    drawChoices(env, buttons, choices, mode, start, { picked: '#4a3f8f', other: '#2a2450', ink: GOLD, at })
  }

  return {
    update(dt) {
      screens.step(dt)
      if (screens.now !== 'menu' && advance(view, dt)) land()
      if (screens.now === 'over' && screens.t >= END_PAUSE)
        env.gameOver(`Board full! ${plural(game.lines, 'line')} cleared.`)
    },

    draw(ctx) {
      buttons.clear()
      drawBackground(env)
      if (screens.now === 'menu') return drawMenu()
      drawBoard(ctx, game, view, screens.now === 'play')
      drawPanel(env, game, MODES[mode].name, best.values[mode])
      if (screens.now === 'over') return
      buttons.button(590, 400, 170, 46, '↶ Undo', undo, game.before ? undefined : '#1a1733')
      buttons.button(590, 460, 170, 46, '☰ Menu', toMenu)
    },

    key(code, down, e) {
      if (!screens.hears(code, down, e) || !down) return
      const dir = code.startsWith('Arrow') && dirOf(code)
      if (screens.now === 'menu') {
        if (!e.repeat) choose(code, mode, start)
      } else if (dir) view.cursor = moveCursor(GRID, view.cursor, dir)
      else if (e.repeat) return
      else if (code === 'Enter' || code === 'Space') click(view.cursor)
      else if (code === 'KeyZ' || code === 'KeyU') undo()
      else if (code === 'Escape') {
        e.preventDefault?.()
        toMenu()
      }
    },

    pointer(type, x, y, e) {
      liftFinger(env, type, e)
      if (type !== 'down' || buttons.press(x, y) || screens.now === 'menu') return
      const cell = cellAt(GRID, x, y)
      if (cell < 0) return
      view.cursor = cell
      click(cell)
    },

    // The ball on its way may fill the board.
    decided: () => !!view.moving || screens.now === 'over',
  }
}

Arcade.register({
  id: 'five-lines',
  title: 'Five Lines',
  category: 'Puzzle',
  icon: '🔮',
  color: '#6c5ce7',
  description:
    'Move a ball to any square it can reach along an open path. Line up five or more of one colour to clear them. Every move that scores nothing brings three new balls — keep the board from filling up!',
  controls: 'Tap a ball, then tap an empty square it can reach. Arrows + Space work too. Z undo (one move) · Esc menu.',
  create,
})
