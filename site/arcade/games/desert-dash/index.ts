import type { Env, GameInstance } from '../../contract'
import { makeBest } from '../../kit/levels/records'
import { floatNear } from '../../kit/play/hud'
import { inFrames } from '../../kit/play/pace'
import { FLY_KEYS as JUMP_KEYS } from '../../kit/play/steer'
import { makeTouches } from '../../kit/play/touches'
import { makePainter } from './draw/frame'
import { GEM, POWERS, SPLINTERS } from './draw/things'
import { advance, makeView, SQUASH, STRETCH } from './draw/view'
import { type Event, GROUND, gemRate, metres, newGame, type Power, PX, press, step } from './rules'

const WORDS: Record<Power, string> = { shield: 'SHIELD!', magnet: 'GEM MAGNET!', wings: 'WINGS! double jump' }

function create(env: Env): GameInstance {
  const { fx, sfx, keys, W, H } = env
  const game = newGame()
  const best = makeBest(env, 'bestRun')
  const view = makeView(env, best)
  const draw = makePainter(env)
  const touches = makeTouches<'jump' | 'duck'>()

  function tell(event: Event) {
    const { y } = game
    switch (event.kind) {
      case 'jump':
        view.squash = STRETCH
        return sfx('jump')
      case 'flap':
        sfx('jump')
        return fx.burst(PX, y - 20, ['#ffffff', '#a9dcff'], 10, 160, { gravity: 300, size: 3 })
      case 'land':
        view.squash = SQUASH
        return fx.burst(PX, GROUND, '#d6a46b', 7, 120, { up: 80, size: 3, life: 0.4 })
      case 'milestone':
        sfx('score')
        fx.text(W / 2, 150, `${event.metres} m!`, '#fff3b8', 28)
        if (event.metres % 500) return
        fx.flash('#ffeaa7', 0.12)
        return fx.text(W / 2, 185, 'Milestone +100', '#fff3b8', 22)
      case 'gem': {
        const { at, points } = event
        const { gemStreak } = game
        sfx('blip')
        fx.text(at.x, at.y - 14, `+${points}`, GEM, 18)
        fx.burst(at.x, at.y, [GEM, '#fff'], 8, 160, { gravity: 0, life: 0.35, size: 3, shape: 'spark' })
        if (gemStreak % 3 || gemStreak > 15) return
        return fx.text(PX + 40, y - 80, `GEMS x${gemRate(gemStreak + 1)}`, GEM, 22)
      }
      case 'power': {
        const { color } = POWERS[event.power]
        sfx('win')
        fx.burst(PX, y - 26, [color, '#fff'], 16, 200, { gravity: 0, life: 0.4 })
        return floatNear(env, PX + 50, y - 74, WORDS[event.power], color, 22)
      }
      case 'passed':
        return fx.text(PX, y - 66, `${event.by.kind === 'bird' ? 'DODGE' : 'HOP'} +${event.points}`, '#fff', 18)
      case 'blocked': {
        const { x, w, y: top, h, kind } = event.by
        sfx('hit')
        fx.shake(6, 0.2)
        fx.burst(x + w / 2, top + h / 2, ['#74b9ff', '#fff', SPLINTERS[kind]], 22, 260)
        return fx.text(PX + 30, y - 70, 'BLOCKED!', '#a9dcff', 22)
      }
      case 'crash':
        return crash()
    }
  }

  function crash() {
    const m = metres(game)
    sfx('hit')
    fx.burst(PX, game.y - 24, ['#e2703a', '#fff0d8', '#d6a46b'], 30, 280)
    fx.shake(10, 0.4)
    fx.flash('#ff3030', 0.2)
    env.gameOver(`Ran ${m} m${best.beat(m) ? ' — new distance record!' : ''}`)
  }

  const held = () => ({
    jump: JUMP_KEYS.some(code => keys[code]) || touches.holds('jump'),
    duck: keys.ArrowDown || keys.KeyS || touches.holds('duck'),
  })

  return {
    update(dt) {
      inFrames(dt, frame => {
        const events = step(game, frame, held(), env)
        if (game.score !== env.getScore()) env.setScore(game.score)
        for (const event of events) tell(event)
      })
      advance(view, game, dt, env)
    },
    draw: () => draw(game, view),
    key(code, down, { repeat }) {
      if (down && JUMP_KEYS.includes(code)) press(game, repeat).forEach(tell)
    },
    pointer(type, _x, y, { pointerId = 0, lost }) {
      if (type === 'up') touches.release(pointerId, lost)
      if (type !== 'down') return
      const jumps = y < H / 2
      touches.press(pointerId, jumps ? 'jump' : 'duck')
      if (jumps) press(game).forEach(tell)
    },
  }
}

Arcade.register({
  id: 'desert-dash',
  title: 'Desert Dash',
  category: 'Arcade',
  icon: '🌵',
  color: '#fdcb6e',
  description:
    'Sprint across an endless desert. Leap the cacti, duck the swooping birds, grab gems, wings and shields, and survive as the pace climbs.',
  controls:
    'Space / Up to jump (hold for higher), Down to duck. Touch: tap top half to jump, hold bottom half to duck.',
  touchPad: true,
  create,
})
