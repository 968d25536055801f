import type { Env, GameInstance } from '../../contract'
import { makeLadder } from '../../kit/levels/ladder'
import { makePicker } from '../../kit/levels/picker'
import { makeScreens } from '../../kit/menu/screens'
import { floatNear } from '../../kit/play/hud'
import { inFrames } from '../../kit/play/pace'
import { arrows, FLY_KEYS } from '../../kit/play/steer'
import { makeTouches } from '../../kit/play/touches'
import { advance, draw, makeView } from './draw/frame'
import { drawSelect, levelButtons } from './draw/select'
import { type Event, type Hands, newGame, step } from './rules'

/** The highest level that a round can start on. */
const MAXSEL = 30
const GREEN = '#5be37d'

/** The first level, every fifth one and the highest that is open. */
const checkpoints = (open: number) =>
  Array.from({ length: open }, (_, i) => i + 1).filter(level => level === 1 || level % 5 === 0 || level === open)

function create(env: Env): GameInstance {
  const { fx, sfx, keys, W } = env
  const ladder = makeLadder(env, MAXSEL, { key: 'maxLevel' })
  const screens = makeScreens(env, ladder.open() > 1 ? 'select' : 'fly')
  const touches = makeTouches<'left' | 'burn' | 'right'>()
  const view = makeView(env)
  let game = newGame(1, env)

  function offer() {
    const levels = checkpoints(ladder.open())
    const buttons = levelButtons(levels.length)
    const start = (i: number) => {
      screens.go('fly')
      game = newGame(levels[i], env)
      spawned()
    }
    return { levels, buttons, picker: makePicker(env, buttons, () => levels.length, 0, start) }
  }
  let menu = offer()
  env.onArrival?.(() => {
    menu = offer()
  })

  if (screens.now === 'select') env.setStatus('Choose a starting level')
  else spawned()

  function spawned() {
    view.hintT = game.level === 1 ? 5 : 0
    env.setStatus(`Level ${game.level}  •  Lives ${game.lives}${game.wind ? '  •  Wind' : ''}`)
  }

  function tell(event: Event) {
    const { x, y } = game.lander
    switch (event.kind) {
      case 'spawn':
        return spawned()
      case 'extra':
        return fx.text(W / 2, 200, 'EXTRA LANDER', GREEN, 28)
      case 'dry':
        sfx('hit')
        return floatNear(env, x, y - 40, 'OUT OF FUEL', '#ff5252', 18)
      case 'pod':
        env.addScore(50)
        sfx('score')
        fx.burst(event.at.x, event.at.y, ['#7df0ff', '#fff'], 18, 160, { gravity: 0, life: 0.5 })
        return floatNear(env, event.at.x, event.at.y - 24, '+FUEL +50', '#7df0ff', 18)
      case 'landed': {
        const { points, pad, perfect, bonus } = event.landing
        const run = game.landedPerfect
        env.addScore(points)
        ladder.reach(game.level + 1)
        sfx('win')
        // On a high pad they would rise into the message.
        if (run > 1) floatNear(env, x, y - 70, `${run} perfect in a row  ×${bonus.toFixed(2)}`, '#ffd36b', 18, 220)
        floatNear(env, x, y - 40, `+${points}`, GREEN, 28, 250)
        fx.shake(2, 0.15)
        fx.flash(GREEN, 0.12)
        const colors = [GREEN, '#ffd36b', '#fff']
        fx.burst((pad.x1 + pad.x2) / 2, pad.y, colors, perfect ? 40 : 20, 200, { gravity: 200, up: 120 })
        return fx.burst(x, pad.y, '#9aa3b2', 16, 120, { gravity: 50, life: 0.8 })
      }
      case 'crash':
        sfx('boom')
        fx.shake(16, 0.6)
        fx.flash('#ff5a3c', 0.3)
        fx.burst(x, y, ['#ff4d3c', '#ff9a3c', '#fff0a8'], 60, 260, { gravity: 80, life: 1.2 })
        return fx.burst(x, y, ['#9aa3b2', '#d8a93c'], 18, 200, { gravity: 120, life: 1.5, shape: 'square' })
      case 'over':
        return env.gameOver(event.text)
    }
  }

  /** Keys and fingers add up: both at once turn twice as fast. */
  function input(): Hands {
    const byTouch = Number(touches.holds('right')) - Number(touches.holds('left'))
    return { rot: arrows(keys).x + byTouch, thr: FLY_KEYS.some(code => keys[code]) || touches.holds('burn') }
  }

  const thirdOf = (x: number) => (x < W / 3 ? 'left' : x > (2 * W) / 3 ? 'right' : 'burn')

  return {
    update(dt) {
      if (screens.now === 'fly') {
        const hands = input()
        inFrames(dt, part => {
          for (const event of step(game, part, hands, env)) tell(event)
        })
      }
      advance(view, game, dt, env)
    },
    draw(ctx) {
      const choosing = screens.now === 'select'
      draw(ctx, env, game, view, choosing)
      if (choosing) drawSelect(env, menu.levels, menu.buttons, menu.picker.selIdx)
    },
    key(code, down, e) {
      if (screens.hears(code, down, e) && screens.now === 'select') menu.picker.key(code, down, e)
    },
    pointer(type, x, y, { pointerId = 0, lost }) {
      if (screens.now === 'select') menu.picker.pointer(type, x, y)
      else if (type === 'down') touches.press(pointerId, thirdOf(x))
      else if (type === 'move') touches.turn(pointerId, thirdOf(x))
      else touches.release(pointerId, lost)
    },
    decided: () => !game.lives,
  }
}

Arcade.register({
  id: 'lunar-lander',
  title: 'Lunar Lander',
  category: 'Skill',
  icon: '🌙',
  color: '#b8c4d6',
  description:
    'Rotate, burn, and set down softly and upright on a landing pad. Smaller pads pay more; grab floating fuel pods and chain perfect landings.',
  controls: 'Left/Right (A/D) rotate, Up / W / Space thrust. Touch: hold left/right third to rotate, middle to thrust.',
  touchPad: true,
  create,
})
