import type { Env, GameInstance } from '../../contract'
import { asTime, makeFinishes, tick } from '../../kit/levels/times'
import { liftFinger, makeFlatButtons } from '../../kit/menu/buttons'
import { choose, drawChoices } from '../../kit/menu/choices'
import { makeScreens } from '../../kit/menu/screens'
import * as draw from './draw'
import { paint, THEMES } from './pictures'
import * as rules from './rules'

const { BOARD, MODES } = rules
/** Seconds for which the finished picture shows. */
const END_PAUSE = 1.8
const SAND = '#ffeaa7'
const MENU = { picked: '#1f6a68', other: '#164543', ink: '#c8f7f5' }

/** A piece in the player's hand, where in its cell it is held, and by which finger. */
type Hand = { piece: rules.Piece; dx: number; dy: number; pointerId: number }

function create(env: Env): GameInstance {
  const { fx, sfx, text, W } = env
  const screens = makeScreens<'menu' | 'play' | 'done', Hand>(env, 'menu')
  const buttons = makeFlatButtons(env, { plain: '#164543', hot: '#1f5f5d', edge: 'rgba(0,206,201,0.5)' })
  const finishes = makeFinishes(env, MODES.length, 'solved')
  let mode = 0
  let guide = false
  let puzzle: rules.Puzzle
  let view: draw.View

  function status() {
    if (screens.now === 'menu') return env.setStatus('Choose a size')
    const { placed, pieces, time } = puzzle
    const counts = `Placed ${placed}/${pieces.length} · ${asTime(time)}`
    env.setStatus(`${MODES[mode].name} · ${THEMES[view.theme].name} · ${counts}`)
  }

  function start(size: number) {
    mode = size
    puzzle = rules.newPuzzle(size, env)
    const theme = env.randInt(0, THEMES.length - 1)
    view = draw.makeView(puzzle, theme, paint(theme, env.rand))
    screens.go('play')
    status()
  }

  function toMenu() {
    if (screens.finish() || screens.now === 'done') return
    screens.go('menu')
    status()
  }

  function toggleGuide() {
    guide = !guide
  }

  function letGo() {
    if (!screens.hand) return
    const { piece } = screens.hand
    screens.hand = undefined
    if (!rules.drop(puzzle, piece)) sfx('blip')
    else {
      const { x, y } = draw.middleOf(puzzle, piece)
      view.glow.set(piece, 1)
      sfx('score')
      env.addScore(rules.worthOf(mode))
      fx.burst(x, y, ['#00cec9', '#ffffff', SAND], 10, 140, { gravity: 0 })
      if (rules.isDone(puzzle)) finish()
    }
    status()
  }

  function finish() {
    const bonus = rules.bonus(puzzle)
    screens.go('done')
    env.addScore(bonus)
    finishes.add(mode, puzzle.time)
    fx.flash('#fff', 0.3)
    fx.text(W / 2, BOARD.y + BOARD.h / 2, `Complete! +${bonus}`, SAND, 36)
    for (let i = 0; i < 10; i++) {
      const x = env.rand(BOARD.x, BOARD.x + BOARD.w)
      const y = env.rand(BOARD.y, BOARD.y + BOARD.h)
      fx.burst(x, y, ['#00cec9', SAND, '#fd79a8', '#fff'], 18, 240, { up: 100 })
    }
  }

  function drawMenu() {
    text('JIGSAW', W / 2, 90, 50, draw.AQUA)
    text('A brand-new painted picture every time · drag pieces to snap them in', W / 2, 135, 16)
    const choices = MODES.map(({ name }, i) => ({
      name: `${name} · ${rules.piecesOf(i)} pieces`,
      record: `${finishes.best[i] ? `Best ${asTime(finishes.best[i])} · ` : ''}Solved ${finishes.times[i]}×`,
    }))
    drawChoices(env, buttons, choices, mode, start, MENU)
  }

  return {
    update(dt) {
      screens.step(dt)
      if (screens.now === 'menu') return
      draw.fade(view, dt)
      if (screens.now === 'play' && tick(puzzle, dt)) status()
      if (screens.now === 'done' && screens.t >= END_PAUSE) {
        env.win(`${THEMES[view.theme].name} finished in ${asTime(puzzle.time)}!`)
      }
    },

    draw(ctx) {
      buttons.clear()
      draw.drawTable(ctx)
      if (screens.now === 'menu') return drawMenu()
      const playing = screens.now === 'play'
      draw.drawBoard(ctx, puzzle, view, guide, !playing)
      if (playing) draw.drawPieces(ctx, puzzle, view, screens.hand?.piece)
      draw.drawBar(env, puzzle, view)
      if (!playing) return
      buttons.button(540, 15, 120, 34, guide ? '👁 Guide on' : '👁 Guide', toggleGuide, guide ? MENU.picked : undefined)
      buttons.button(670, 15, 110, 34, '☰ Menu', toMenu)
    },

    key(code, down, e) {
      if (!screens.hears(code, down, e) || !down || e.repeat) return
      if (screens.now === 'menu') return choose(code, mode, start)
      if (code === 'KeyG') toggleGuide()
      if (code !== 'Escape') return
      e.preventDefault?.()
      toMenu()
    },

    pointer(type, x, y, e) {
      liftFinger(env, type, e)
      const { pointerId = 0, lost } = e
      if (type === 'down') {
        if (screens.hand || screens.now === 'done' || buttons.press(x, y) || screens.now === 'menu') return
        const piece = rules.lift(puzzle, x, y)
        if (!piece) return
        screens.hand = { piece, dx: x - piece.x, dy: y - piece.y, pointerId }
        return sfx('blip')
      }
      const { hand } = screens
      if (hand?.pointerId !== pointerId) return
      if (type === 'move') rules.move(puzzle, hand.piece, x - hand.dx, y - hand.dy)
      else if (lost) screens.hand = undefined
      else letGo()
    },
    decided: () => screens.now === 'done',
  }
}

Arcade.register({
  id: 'jigsaw',
  title: 'Jigsaw',
  category: 'Puzzle',
  icon: '🧩',
  color: '#00cec9',
  description:
    'A freshly painted picture every time, cut into real knobbed jigsaw pieces. Drag each piece into place — it snaps when close. Three sizes: 12, 24 or 48 pieces.',
  controls: 'Drag pieces with mouse or finger. 👁 shows a faint guide picture. Esc menu.',
  create,
})
