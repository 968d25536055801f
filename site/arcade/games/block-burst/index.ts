import type { Env, GameInstance } from '../../contract'
import { plural } from '../../kit/basics/number'
import { makeBestList } from '../../kit/levels/records'
import { liftFinger, makeFlatButtons } from '../../kit/menu/buttons'
import { choose } from '../../kit/menu/choices'
import { makeScreens } from '../../kit/menu/screens'
import * as draw from './draw'
import * as rules from './rules'

const { MODES } = rules
const { PAL, PINK, YELLOW } = draw
/** Seconds from the last pop to the end of the round. */
const PAUSE = 1.6

function create(env: Env): GameInstance {
  const { ctx, fx, sfx, text, W, H } = env
  const screens = makeScreens<'menu' | 'play' | 'end'>(env, 'menu')
  const buttons = makeFlatButtons(env, { plain: '#3d1f33', hot: '#5a2d48', edge: 'rgba(253,121,168,0.5)' })
  const { button } = buttons
  const best = makeBestList(env, 'best', MODES.length)
  const cleared = makeBestList(env, 'cleared', MODES.length)

  let mode = 1
  let game = rules.newGame(MODES[mode], env)
  let hovered: rules.Block[] = []
  let t = 0
  status()

  function status() {
    if (screens.now === 'menu') return env.setStatus('Choose a difficulty')
    env.setStatus(`${MODES[mode].name} · Blocks left ${rules.left(game)} · Popped ${game.popped}`)
  }

  function refresh() {
    hovered = []
    env.setScore(game.score)
    status()
  }

  function start(m: number) {
    mode = m
    game = rules.newGame(MODES[m], env)
    screens.go('play')
    refresh()
  }

  function menu() {
    if (screens.finish() || screens.now === 'end') return
    screens.go('menu')
    status()
  }

  function groupUnder(x: number, y: number) {
    const at = draw.cellAt(x, y)
    return rules.groupAt(game.board, at.x, at.y)
  }

  function pop(group: rules.Block[]) {
    const n = group.length
    if (!n) return sfx('hit')
    const [color] = PAL[group[0].color]
    const middle = { x: 0, y: 0 }
    game.board.forEach((column, x) => {
      column.forEach((block, y) => {
        if (!group.includes(block)) return
        const at = draw.centre({ x, y })
        fx.burst(at.x, at.y, [color, '#fff'], 5, 160, { shape: 'square', size: 5 })
        middle.x += at.x / n
        middle.y += at.y / n
      })
    })
    rules.pop(game, group)
    fx.text(middle.x, middle.y, `+${rules.worthOf(n)}`, n >= 8 ? YELLOW : '#fff', Math.min(40, 18 + 1.5 * n))
    if (n >= 10) {
      fx.shake(5, 0.25)
      fx.flash(color, 0.1)
    }
    sfx(n >= 6 ? 'score' : 'blip')
    if (rules.isOver(game)) finish()
    refresh()
  }

  function finish() {
    const bonus = rules.closeRound(game)
    screens.go('end')
    if (!rules.left(game)) {
      fx.flash('#fff', 0.3)
      fx.text(W / 2, H / 2, `BOARD CLEARED! +${bonus}`, YELLOW, 36)
      const colors = PAL.map(([main]) => main)
      for (let n = 0; n < 8; n++) fx.burst(env.rand(0, W), env.rand(0, 0.7 * H), colors, 16, 260)
      cleared.beat(mode, cleared.values[mode] + 1)
    } else if (bonus) fx.text(W / 2, H / 2, `Nearly! +${bonus}`, YELLOW, 30)
    best.beat(mode, game.score)
  }

  function undo() {
    if (!rules.undo(game)) return
    sfx('hit')
    refresh()
  }

  function drawMenu() {
    text('BLOCK BURST', W / 2, 90, 48, PINK)
    text('Pop groups of 2+ · big groups score (n−1)² × 5 · clear all for +1000', W / 2, 135, 16, '#e9c6d8')
    MODES.forEach(({ name, colors }, m) => {
      const y = 190 + 110 * m
      button(250, y, 300, 90, '', () => start(m), m === mode ? '#6a2a52' : undefined)
      text(`${name} · ${colors} colours`, W / 2, y + 28, 24)
      text(`Best ${best.values[m]}   ·   Clears ${cleared.values[m]}`, W / 2, y + 56, 15, '#e9c6d8')
      draw.drawSwatches(ctx, colors, W / 2, y + 76)
    })
  }

  return {
    update(dt) {
      screens.step(dt)
      t += dt
      if (screens.now === 'menu') return
      draw.settle(game.board, dt)
      if (screens.now !== 'end' || screens.t < PAUSE) return
      const rest = rules.left(game)
      if (rest) env.gameOver(`No more groups — ${plural(rest, 'block')} left.`)
      else env.win(`Board cleared on ${MODES[mode].name}!`)
    },

    draw() {
      buttons.clear()
      draw.drawBackground(ctx)
      if (screens.now === 'menu') return drawMenu()
      draw.drawBoard(ctx, game, hovered, t)
      draw.drawBar(env, MODES[mode].name, game.score, hovered.length)
      if (screens.now === 'end') return
      button(510, 26, 100, 34, '↶ Undo', undo)
      button(620, 26, 100, 34, '☰ Menu', menu)
    },

    key(code, down, e) {
      if (!screens.hears(code, down, e) || !down) return
      if (code === 'Escape' && screens.now !== 'menu') e.preventDefault?.()
      if (e.repeat) return
      if (screens.now === 'menu') choose(code, mode, start)
      else if (code === 'Escape') menu()
      else if (screens.now === 'play' && (code === 'KeyZ' || code === 'KeyU')) undo()
    },

    pointer(type, x, y, e) {
      liftFinger(env, type, e)
      if (screens.now === 'end' || (type === 'down' && buttons.press(x, y)) || screens.now === 'menu') return
      // A finger that was lifted is over nothing.
      hovered = type === 'up' && e.pointerType === 'touch' ? [] : groupUnder(x, y)
      if (type === 'down') pop(hovered)
    },

    decided: () => screens.now === 'end',
  }
}

Arcade.register({
  id: 'block-burst',
  title: 'Block Burst',
  category: 'Puzzle',
  icon: '🧱',
  color: '#fd79a8',
  description:
    'Pop groups of two or more same-coloured blocks. Blocks fall, empty columns slide together. Bigger groups score far more — clear the whole board for a huge bonus.',
  controls: 'Click/tap a group to pop it (hover shows its value). Z undo (costs the points back) · Esc menu.',
  create,
})
