/*
 * Connects the rock game's rules to keyboard, pointer, sound, effects and screen. On each update
 * the held keys and pointer become one set of hands, the rules advance with it, and the events
 * they queued are then played back as sounds, bursts and labels. Key presses and taps also act on
 * the game directly, between updates. The game object is shared by all of this, while the view
 * keeps what only the picture needs, such as recoil and rings. Drawing reads both.
 */
import type { Env, GameInstance } from '../../contract'
import type { Point } from '../../kit/basics/geometry'
import { makeBest } from '../../kit/levels/records'
import { floatNear } from '../../kit/play/hud'
import { inFrames } from '../../kit/play/pace'
import { arrows } from '../../kit/play/steer'
import { makeRelay } from '../../kit/play/thumbs'
import { drawGame } from './draw/frame'
import { COLORS } from './draw/rocks'
import { advanceView, makeView } from './draw/view'
import { type Event, fire, type Hands, hyperspace, multiplier, newGame, PU, step } from './rules'

const JUMP_KEYS = ['KeyX', 'ShiftLeft', 'ArrowDown', 'KeyS']
/** Seconds between the two presses of a double tap. */
const DOUBLE_TAP = 0.3
const GOLD = '#ffd84f'
const GREEN = '#7cff6b'
const PINK = '#ff6b81'

function create(env: Env): GameInstance {
  const { fx, sfx, W, H } = env
  const game = newGame(env)
  const best = makeBest(env, 'bestLevel')
  const view = makeView(env, best)
  const { ship } = game
  const relay = makeRelay()
  let lastTap = -1

  function tell(event: Event) {
    switch (event.kind) {
      case 'level':
        best.beat(game.level)
        return
      case 'fired':
        view.recoil = 1
        return sfx('shoot')
      case 'enemy fired':
        return sfx('shoot')
      case 'jumped':
        sfx('jump')
        // The event carries only the place of departure: the jump has already moved the shared
        // ship object, so its position is the landing spot.
        for (const { x, y } of [event.from, ship]) {
          fx.burst(x, y, ['#48dbfb', '#fff'], 20, 200, { gravity: 0, shape: 'spark' })
        }
        return
      case 'spark':
        return fx.burst(event.at.x, event.at.y, '#fff', 3, 120, { gravity: 0, life: 0.25, shape: 'spark' })
      case 'broken':
        return showBreak(event)
      case 'mine': {
        const { x, y } = event.at
        sfx('boom')
        fx.burst(x, y, ['#ff4757', GOLD, '#fff'], 22, 240, { gravity: 0, shape: 'spark' })
        // A mine that was rammed or swept away with a cleared field brings no points, and then
        // shows no label.
        if (event.points) floatNear(env, x, y - 10, `MINE +${event.points}`, PINK, 18)
        return fx.shake(4, 0.15)
      }
      case 'saucer': {
        const { x, y } = event.at
        sfx('boom')
        fx.burst(x, y, ['#ff4757', GOLD, '#fff'], 40, 300, { gravity: 0 })
        floatNear(env, x, y, `RAIDER +${event.points}`, PINK, 24)
        return fx.shake(7, 0.3)
      }
      case 'caught': {
        const { col, label } = PU[event.type]
        sfx('win')
        floatNear(env, ship.x, ship.y - 30, label, col, 22)
        return fx.burst(ship.x, ship.y, col, 16, 180, { gravity: 0 })
      }
      case 'absorbed':
        sfx('hit')
        fx.burst(ship.x, ship.y, PU.S.col, 30, 260, { gravity: 0, shape: 'spark' })
        return fx.shake(5, 0.2)
      case 'died':
        sfx('die')
        fx.burst(ship.x, ship.y, ['#48dbfb', '#fff', '#ff9f43'], 50, 260, { gravity: 0 })
        fx.shake(12, 0.5)
        return fx.flash('#ff3030', 0.22)
      case 'respawned':
        return fx.burst(ship.x, ship.y, ['#48dbfb', '#fff'], 16, 160, { gravity: 0, life: 0.5, shape: 'spark' })
      case 'extra ship':
        sfx('score')
        return floatNear(env, ship.x, ship.y - 30, '1UP!', GREEN, 24)
      case 'cleared':
        sfx('win')
        fx.text(W / 2, H / 2 + 50, `FIELD CLEARED +${event.points}`, GREEN, 28)
        return fx.flash('#a29bfe', 0.15)
      case 'over':
        return env.gameOver(event.text)
    }
  }

  // The rock has already left the game's list when this runs, so its last position and radius stay
  // put for the burst and the ring.
  function showBreak({ rock, points, chain }: Extract<Event, { kind: 'broken' }>) {
    const { x, y, size, gold, hue } = rock
    const options = { gravity: 0, size: 2 + size, shape: 'square' } as const
    sfx(size === 3 ? 'boom' : 'hit')
    fx.burst(x, y, [...COLORS[hue], '#fff'], 8 + 6 * size, 80 + 50 * size, options)
    if (size > 1) fx.shake(size === 3 ? 4 : 2, size === 3 ? 0.15 : 0.08)
    view.rings.push({ x, y, r: rock.r, t: 0 })
    // A rammed rock has no points and ends here, after the burst but before any label.
    if (!points) return
    const color = gold || multiplier(game) > 1 ? GOLD : '#fff'
    floatNear(env, x, y, gold ? `GOLD +${points}` : `+${points}`, color, 14 + 3 * size + (gold ? 6 : 0))
    // The chain field is set only by a kill that raises the multiplier: the sixth rock in a row
    // gives 2 and shows "CHAIN x2".
    if (chain) fx.text(W / 2, 80, `CHAIN x${chain}`, GOLD, 26)
    if (!gold) return
    sfx('score')
    fx.burst(x, y, GOLD, 24, 260, { gravity: 0, shape: 'spark' })
  }

  function show() {
    // The score goes out before the events, so it is up to date when an 'over' event ends the
    // game.
    env.setScore(game.score)
    env.setStatus(`Level ${game.level} · Ships ${Math.max(0, game.lives)}`)
    for (const event of game.events.splice(0)) tell(event)
  }
  show()

  return {
    // All parts of a long frame see the same hands. The view advances before the events are told,
    // so a new ring or recoil is not aged in the frame that creates it.
    update(dt) {
      const hands = ask(env, relay.at())
      inFrames(dt, part => step(game, part, hands, env))
      advanceView(view, game, dt)
      show()
    },
    draw: ctx => drawGame(ctx, game, view),
    key(code, down, { repeat }) {
      // Holding Space is left to the hands read in each update; the cooldown set by this first
      // shot keeps the two from firing twice.
      if (!down || repeat) return
      // A tap shorter than a frame fires too.
      if (code === 'Space') fire(game)
      else if (JUMP_KEYS.includes(code)) hyperspace(game, env)
    },
    pointer(type, x, y, e) {
      // The relay needs moves and releases too, so it comes before the return that lets only
      // presses through.
      relay.pointer(type, x, y, e)
      if (type !== 'down') return
      // With taps at 5.0, 5.2 and 5.35 seconds the second makes a pair and resets the mark to -1,
      // so the third starts a new pair instead of jumping again.
      const double = game.time - lastTap < DOUBLE_TAP
      if (double) hyperspace(game, env)
      lastTap = double ? -1 : game.time
    },
    // True from the loss of the last ship, about two seconds before the 'over' event.
    decided: () => !game.lives,
  }
}

function ask({ keys }: Env, aim: Point | undefined): Hands {
  return {
    turn: arrows(keys).x,
    thrust: !!(keys.ArrowUp || keys.KeyW),
    fire: !!keys.Space,
    aim,
  }
}

Arcade.register({
  id: 'rock-blaster',
  title: 'Rock Blaster',
  category: 'Arcade',
  icon: '☄️',
  color: '#a29bfe',
  description:
    'Pilot a nimble ship through a field of tumbling rocks. Big rocks split, small ones shatter. Chain kills for multipliers, grab power-ups and watch out for raider saucers.',
  controls:
    'Left/Right rotate, Up thrust, Space fire, X hyperspace. Touch: hold to steer toward your finger (auto-fire), double-tap for hyperspace.',
  touchPad: true,
  create,
})
