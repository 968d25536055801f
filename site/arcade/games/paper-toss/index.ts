import type { Env, GameInstance } from '../../contract'
import { makeLadder } from '../../kit/levels/ladder'
import { makePicker } from '../../kit/levels/picker'
import { follow } from '../../kit/paint/light'
import { type Drag, makeDrag } from '../../kit/play/drag'
import { floatNear } from '../../kit/play/hud'
import { arrows } from '../../kit/play/steer'
import { project } from './draw/camera'
import { drawPlay, drawSelect, makeView, metres, moveView, TILES } from './draw/frame'
import { beginCharge, type Event, LEVELS, NEED, newGame, startLevel, toss, update } from './rules'

const YELLOW = '#ffe14d'
const GREEN = '#6ff09b'
/** Pixels that a finger must go up to throw, and that throw at full power. */
const MIN_PULL = 18
const FULL_PULL = 380

function create(env: Env): GameInstance {
  const { fx, sfx, keys, W, H } = env
  const game = newGame(env)
  const view = makeView(env)
  const ladder = makeLadder(env, LEVELS, { key: 'level', passStops: true })
  const drags = makeDrag()
  const picker = makePicker(
    env,
    TILES,
    ladder.open,
    5,
    i => tell([startLevel(game, i + 1, env)]),
    () => sfx('hit'),
    true,
  )
  env.setStatus('Pick a level')

  function tell(events: Event[]) {
    for (const event of events) tellOne(event)
  }

  function tellOne(event: Event) {
    const { level, ball } = game
    const { x, y } = project(ball)
    switch (event.kind) {
      case 'level':
        view.hintT = level === 1 ? 7 : 3
        view.banner.say(`Level ${level} — ${metres(level)}`, YELLOW)
        return env.setStatus(`Level ${level} · get ${NEED} in the bin`)
      case 'tossed':
        view.hintT = Math.min(view.hintT, 0.4)
        return sfx('jump')
      case 'clip': {
        const rim = project(event.at)
        fx.burst(rim.x, rim.y, '#b9c2ca', 6, 90, { gravity: 0, shape: 'spark' })
        return sfx('hit')
      }
      case 'side':
        return sfx('hit')
      case 'basket': {
        const { points, times, clean } = event
        env.addScore(points)
        sfx('score')
        fx.burst(x, y, ['#ffffff', YELLOW, GREEN], clean ? 26 : 14, 200, { gravity: 300, up: 120 })
        if (clean) fx.flash('#ffffff', 0.08)
        const text = `${clean ? 'SWISH!' : 'In!'} +${points}${times > 1 ? ` x${times}` : ''}`
        return floatNear(env, x, y - 40, text, clean ? YELLOW : '#ffffff', clean ? 28 : 22)
      }
      case 'missed':
        sfx('die')
        fx.shake(5, 0.2)
        return floatNear(env, x, y - 30, 'Miss!', '#ff6a5a', 24)
      case 'cleared':
        env.addScore(event.bonus)
        sfx('win')
        fx.flash('#3ddc6d', 0.2)
        fx.burst(W / 2, H / 2, [YELLOW, GREEN, '#ffffff'], 40, 300)
        view.banner.say(`Level clear! +${event.bonus}`, GREEN)
        return ladder.reach(level)
      case 'lost':
        return env.gameOver(`Out of paper! Reached level ${level}.`)
      case 'won':
        return env.win('All ten levels cleared — office legend!')
    }
  }

  /** The throw that a gesture stands for; undefined while it is too short. */
  function pullOf({ x0, y0, x, y }: Drag) {
    const up = y0 - y
    if (up <= MIN_PULL) return undefined
    return { up, power: Math.min(1, up / FULL_PULL), angle: 0.7 * Math.atan2(x - x0, up) }
  }

  return {
    update(dt) {
      moveView(view, game.wind, dt)
      tell(update(game, dt, arrows(keys).x, env))
      if (game.phase === 'fly') follow(view.trail, project(game.ball), view.t, 0.16)
      else view.trail = []
    },

    draw() {
      const drag = drags.now()
      view.pull = drag && pullOf(drag)
      if (game.phase === 'select') drawSelect(env, view, picker.selIdx, ladder.open())
      else drawPlay(env, game, view)
    },

    key(code, down, e) {
      if (game.phase === 'select') return picker.key(code, down, e)
      if (code !== 'Space' || e.repeat) return
      if (e.lost) game.charge = undefined
      else if (!down) {
        if (game.charge !== undefined) tell(toss(game, game.charge, game.aimA))
      } else if (game.charge === undefined && !drags.now()) beginCharge(game)
    },

    pointer(type, x, y, { pointerId: id = 0, lost }) {
      if (game.phase === 'select') return picker.pointer(type, x, y)
      if (type === 'move') drags.move(x, y, id)
      else if (type === 'up') {
        const drag = drags.release(x, y, id, lost)
        const pull = drag && pullOf(drag)
        if (pull) tell(toss(game, pull.power, pull.angle))
      } else if (game.phase === 'aim' && game.charge === undefined) drags.press(x, y, id)
    },

    // The ball may be the last one.
    decided: () => game.phase === 'fly' || game.phase === 'wait',
  }
}

Arcade.register({
  id: 'paper-toss',
  title: 'Paper Toss',
  category: 'Sports',
  icon: '🗑️',
  color: '#7fb3d5',
  description:
    'Flick crumpled paper into the office bin. Mind the desk fan — the wind changes every throw. Ten levels, streak bonuses, three misses.',
  controls:
    'Drag up from the paper ball and release to toss. Keys: Left/Right aim, hold Space to charge power, release to throw.',
  touchPad: true,
  create,
})
