import type { Env, GameInstance } from '../../contract'
import { makeBest } from '../../kit/levels/records'
import { dirOf, mainAxis } from '../../kit/play/steer'
import { makeTouches } from '../../kit/play/touches'
import { drawGame, makeView, px } from './draw'
import { advance, type Cell, type Event, multiplier, newGame, PER_STAGE, turn } from './rules'

/** Pixels that a finger travels before the snake turns: on the way, and when it is lifted. */
const DRAG = 28
const FLICK = 18

function create(env: Env): GameInstance {
  const { fx, sfx, W, H } = env
  const game = newGame(env)
  const best = makeBest(env, 'bestStage')
  const view = makeView(env, best)
  /** Where the swipe of each finger began. */
  const swipes = makeTouches<Cell>()

  const announce = () => env.setStatus(`Stage ${game.stage} — eat ${PER_STAGE} apples`)
  announce()

  function steer(dir: Cell) {
    if (turn(game, dir)) view.hintT = Math.min(view.hintT, 1)
  }

  function tell(event: Event) {
    if (event.kind === 'over') return env.gameOver(event.text)
    if (event.kind === 'cleared') {
      env.addScore(100 * event.stage)
      sfx('win')
      fx.text(W / 2, H / 2 + 40, `Stage clear! +${100 * event.stage}`, '#7dffb0', 30)
      fx.flash('#7dffb0', 0.2)
      fx.shake(6, 0.3)
      fx.burst(W / 2, H / 2, ['#7dffb0', '#ffd84f', '#fff'], 40, 340, { gravity: 120, shape: 'spark' })
      best.beat(game.stage)
      view.startStage()
      return announce()
    }
    const x = px(event.at.x)
    const y = px(event.at.y)
    if (event.kind === 'faded') return fx.burst(x, y, '#ffd84f', 8, 80)
    if (event.kind === 'died') {
      sfx('boom')
      fx.shake(10, 0.4)
      fx.flash('#ff3030', 0.2)
      return fx.burst(x, y, ['#7dffb0', '#2ecc71', '#fff'], 30, 260)
    }
    env.addScore(event.points)
    if (event.kind === 'apple') {
      const times = multiplier(game)
      sfx('score')
      fx.burst(x, y, ['#ff5d5d', '#ffd84f', '#7dffb0'], 14, 180, { gravity: 0 })
      if (times > 1) fx.text(x, y - 14, `+${event.points} x${times}`, '#ffd84f', 24)
      else fx.text(x, y - 14, `+${event.points}`, '#fff', 20)
      if (times > 2) fx.shake(2 + times, 0.12)
      return view.swallow(game)
    }
    if (event.bonus === 'gold') {
      sfx('win')
      fx.text(x, y - 14, `GOLD +${event.points}`, '#ffd84f', 26)
      fx.burst(x, y, ['#ffd84f', '#fff3b0'], 24, 240, { gravity: 0, shape: 'spark' })
    } else if (event.bonus === 'shrink') {
      sfx('blip')
      fx.text(x, y - 14, `SHRINK +${event.points}`, '#ff8fd8', 24)
      for (const cell of event.shed) fx.burst(px(cell.x), px(cell.y), ['#ff8fd8', '#2ecc71'], 6, 120, { gravity: 0 })
    } else {
      sfx('jump')
      fx.text(x, y - 14, 'SLOW-MO', '#6fd3ff', 24)
      fx.burst(x, y, ['#6fd3ff', '#fff'], 20, 200, { gravity: 0 })
    }
  }

  return {
    update(dt) {
      view.advance(dt)
      for (const event of advance(game, dt, env)) tell(event)
    },
    draw: ctx => drawGame(ctx, game, view),
    key(code, down) {
      const dir = dirOf(code)
      if (down && dir) steer(dir)
    },
    pointer(type, x, y, { pointerId: id = 0, lost }) {
      if (type === 'down') return swipes.press(id, { x, y })
      const from = type === 'up' ? swipes.release(id, lost) : swipes.of(id)
      if (!from) return
      const dx = x - from.x
      const dy = y - from.y
      if (Math.max(Math.abs(dx), Math.abs(dy)) <= (type === 'up' ? FLICK : DRAG)) return
      steer(mainAxis(dx, dy))
      // A long drag turns several times.
      swipes.turn(id, { x, y })
    },
    decided: () => game.dead,
  }
}

Arcade.register({
  id: 'snake',
  title: 'Snake',
  category: 'Arcade',
  icon: '🐍',
  color: '#2ecc71',
  description:
    'Eat the apples, grow longer, and never bite your own tail. Clear stages, chase golden apples and build combos.',
  controls: 'Arrow keys / WASD to steer. Swipe (or use the pad) on touch screens.',
  touchPad: true,
  create,
})
