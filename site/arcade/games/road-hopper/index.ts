import type { Env, GameInstance } from '../../contract'
import { apart, type Point } from '../../kit/basics/geometry'
import { makeBest } from '../../kit/levels/records'
import { floatNear } from '../../kit/play/hud'
import { inFrames } from '../../kit/play/pace'
import { type Dir, dirOf, mainAxis, UP } from '../../kit/play/steer'
import { makeTouches } from '../../kit/play/touches'
import { advanceView, drawGame, makeView, rowY, say } from './draw/frame'
import { type Event, hop, multiplier, newGame, SLOTS, step } from './rules'

/** A finger that moves fewer pixels than this taps; any other swipes. */
const TAP = 20

function create(env: Env): GameInstance {
  const { fx, sfx } = env
  const game = newGame(env)
  const best = makeBest(env, 'bestLevel')
  const view = makeView(env, best)
  /** Where each finger came down. */
  const touches = makeTouches<Point>()

  function showStatus() {
    const streak = game.streak > 0 ? ` · Streak x${multiplier(game.streak)}` : ''
    env.setStatus(`Level ${game.level} · Lives ${game.lives} · Homes ${game.homes.length}/5${streak}`)
  }
  showStatus()

  function jump(dir: Dir) {
    hop(game, dir, env)
    show()
  }

  function show() {
    for (const event of game.events.splice(0)) tell(event)
  }

  function tell(event: Event) {
    const { x, row } = game.critter
    const y = rowY(row)
    switch (event.kind) {
      case 'hop':
        view.hintT = Math.min(view.hintT, 1.5)
        if (event.points) env.addScore(event.points)
        return sfx('jump')
      case 'tick':
        return sfx('blip')
      case 'slow':
        sfx('score')
        floatNear(env, x, y - 20, 'SLOW-MO!', '#6fd3ff', 24)
        fx.burst(x, y, ['#6fd3ff', '#fff'], 18, 200, { gravity: 0, shape: 'spark' })
        return fx.flash('#4a9dff', 0.15)
      case 'home': {
        const at = SLOTS[event.slot]
        env.addScore(event.points)
        sfx('score')
        fx.burst(at, 60, ['#a8ffc2', '#ffd84f', '#fff'], 20, 200, { gravity: 150 })
        floatNear(env, at, 96, `+${event.points}`, '#fff', 24)
        if (event.fly) floatNear(env, at, 122, 'FLY +200', '#ffd84f', 20)
        if (event.times > 1) floatNear(env, at, 146, `STREAK x${event.times}`, '#ff9ff3', 20)
        return showStatus()
      }
      case 'level': {
        const { level } = game
        env.addScore(event.bonus)
        sfx('win')
        fx.flash('#2ed573', 0.2)
        fx.shake(5, 0.25)
        best.beat(level)
        if (level === 3) say(view, 'Level 3 — beware the median snake!', 2.8)
        else say(view, `Level ${level}!  +${event.bonus}`, 2.2)
        return showStatus()
      }
      case 'died':
        sfx('die')
        say(view, event.why, 1.6)
        fx.flash('#ff3030', 0.15)
        if (event.streak > 0) floatNear(env, x, y - 24, 'streak lost', '#c9d2e0', 18)
        if (game.death === 'water') {
          fx.burst(x, y, ['#8fd8ff', '#d8f3ff', '#3aa0e8'], 30, 150, { up: 180, gravity: 500 })
        } else {
          fx.burst(x, y, ['#2ed573', '#a8ffc2', '#128244'], 26, 240)
          fx.shake(8, 0.3)
        }
        return showStatus()
      case 'over':
        return env.gameOver(event.text)
    }
  }

  return {
    update(dt) {
      advanceView(view, dt)
      inFrames(dt, part => {
        step(game, part, env)
        show()
      })
    },
    draw: ctx => drawGame(ctx, game, view),
    key(code, down) {
      const dir = dirOf(code)
      if (down && dir) jump(dir)
    },
    pointer(type, x, y, { pointerId: id = 0, pointerType, lost }) {
      if (type === 'down') touches.press(id, { x, y })
      const start = type === 'up' && touches.release(id, lost)
      if (!start) return
      const end = { x, y }
      const critter = { x: game.critter.x, y: rowY(game.critter.row) }
      const from = apart(start, end) < TAP ? critter : start
      // A tap on the critter sends it ahead; a fingertip never meets its very middle.
      if (pointerType === 'touch' && from === critter && apart(critter, end) < TAP) jump(UP)
      else jump(mainAxis(x - from.x, y - from.y))
    },
    decided: () => !game.lives,
  }
}

Arcade.register({
  id: 'road-hopper',
  title: 'Road Hopper',
  category: 'Arcade',
  icon: '🐸',
  color: '#2ed573',
  description:
    'Hop a brave little critter across busy traffic and a rushing river of logs to fill every burrow. Snap up bonus flies, beat the clock, and survive ever-faster levels.',
  controls: 'Arrow keys / WASD to hop. Touch: swipe, tap around the critter, or use the pad.',
  touchPad: true,
  create,
})
