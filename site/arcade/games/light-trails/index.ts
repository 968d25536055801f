import type { Env, GameInstance } from '../../contract'
import type { Point } from '../../kit/basics/geometry'
import { makeBest } from '../../kit/levels/records'
import { floatNear } from '../../kit/play/hud'
import { dirOf, mainAxis } from '../../kit/play/steer'
import { makeTouches } from '../../kit/play/touches'
import { drawGame } from './draw/frame'
import { COLORS, ITEMS, NAMES, px } from './draw/looks'
import type { View } from './draw/view'
import { advance, type Event, newGame, relTurn, tryBoost, turn } from './rules'

const GEM = ITEMS.gem.color
const AIR = { gravity: 0 }
/** Seconds between the two presses of a double tap, and of a press that becomes a boost. */
const DOUBLE = 0.28
const HOLD = 0.3
/** Pixels a finger may wander before it swipes. */
const SWIPE = 20

function create(env: Env): GameInstance {
  const { fx, sfx, keys, W } = env
  const game = newGame(env)
  const best = makeBest(env, 'bestRound')
  const view: View = { t: 0, hintT: 6, best }
  const touches = makeTouches<'steer' | 'boost'>()
  /** Where and when each finger came down; `still` until it swipes. */
  const swipes = new Map<number, Point & { t: number; still: boolean }>()
  /** The last tap, until it has become a double one. */
  let tap: { t: number; right: boolean } | undefined

  const showRound = () => env.setStatus(`Round ${game.round}  •  Lives ${game.lives}`)

  function tell(event: Event) {
    switch (event.kind) {
      case 'round':
        best.beat(game.round)
        return showRound()
      case 'count':
        return sfx('blip')
      case 'go':
        return sfx('score')
      case 'boost':
        return sfx('jump')
      case 'wrapped':
        return fx.burst(px(event.at.x), px(event.at.y), [ITEMS.phase.color, '#fff'], 10, 140, {
          ...AIR,
          life: 0.4,
          shape: 'spark',
        })
      case 'spark': {
        const x = (px(event.at.x) + px(event.wall.x)) / 2
        const y = (px(event.at.y) + px(event.wall.y)) / 2
        return fx.burst(x, y, ['#fff', COLORS[0]], 2, 120, { ...AIR, life: 0.25, size: 2, shape: 'spark' })
      }
      case 'grind':
        return floatNear(env, px(event.at.x), px(event.at.y) - 16, `GRIND +${event.points}`, '#fff', 15)
      case 'gem': {
        const { combo } = game
        const [x, y] = [px(event.at.x), px(event.at.y)]
        const words = `+${event.points}${combo > 1 ? `  x${combo}` : ''}`
        sfx('score')
        fx.burst(x, y, [GEM, '#fff'], 10 + 3 * combo, 160, AIR)
        return floatNear(env, x, y - 14, words, combo > 1 ? '#ffe66b' : GEM, 16 + 2 * combo)
      }
      case 'power': {
        const { color, label } = ITEMS[event.type]
        const [x, y] = [px(event.at.x), px(event.at.y)]
        sfx('jump')
        fx.flash(color, 0.12)
        fx.burst(x, y, [color, '#fff'], 30, 240, { ...AIR, shape: 'spark' })
        return floatNear(env, x, y - 16, `${label}!`, color, 20)
      }
      case 'stolen':
        return fx.burst(px(event.at.x), px(event.at.y), ITEMS[event.at.type].color, 6, 80, { ...AIR, life: 0.4 })
      case 'crash': {
        const { slot } = event.bike
        const [x, y, color] = [px(event.bike.x), px(event.bike.y), COLORS[slot]]
        fx.burst(x, y, [color, '#fff'], 40, 280, { ...AIR, life: 0.9, shape: 'spark' })
        fx.burst(x, y, color, 14, 120, { ...AIR, life: 1.2, shape: 'square' })
        sfx(slot ? 'boom' : 'die')
        if (slot) fx.shake(5, 0.2)
        else {
          fx.shake(14, 0.5)
          fx.flash(color, 0.25)
        }
        if (event.points) floatNear(env, x, y - 14, `${NAMES[slot]} WIPED OUT +${event.points}`, color, 16)
        return
      }
      case 'lost':
        return showRound()
      case 'won': {
        const [{ x, y }] = game.bikes
        sfx('win')
        fx.flash(COLORS[0], 0.15)
        return fx.burst(px(x), px(y), COLORS, 50, 320, { ...AIR, life: 1, shape: 'spark' })
      }
      case 'over':
        return env.gameOver(`Survived to round ${game.round}`)
    }
  }

  /** A boost lasts as long as what began it is held; a held key boosts again when the gauge has filled. */
  function boost() {
    for (const [id, swipe] of swipes) {
      if (!swipe.still || view.t - swipe.t <= HOLD || touches.of(id) !== 'steer') continue
      touches.turn(id, 'boost')
      tryBoost(game)
    }
    if (keys.Space || keys.ShiftLeft) tryBoost(game)
    else if (!touches.holds('boost')) game.boosting = false
  }

  const blipIf = (turned: boolean) => turned && sfx('blip')

  for (const event of advance(game, 0, env)) tell(event)
  return {
    update(dt) {
      view.t += dt
      view.hintT -= dt
      boost()
      const events = advance(game, dt, env)
      if (game.score !== env.getScore()) env.setScore(game.score)
      for (const event of events) tell(event)
    },
    draw: ctx => drawGame(ctx, env, game, view),
    key(code, down, { repeat }) {
      const dir = dirOf(code)
      if (dir && down && !repeat) blipIf(turn(game, dir))
    },
    pointer(type, x, y, { pointerId: id = 0, lost }) {
      if (type === 'down') {
        // Two thumbs that tap in turn, one on each side, are two turns.
        const right = x > W / 2
        const double = tap?.right === right && view.t - tap.t < DOUBLE
        tap = double ? undefined : { t: view.t, right }
        touches.press(id, double ? 'boost' : 'steer')
        swipes.set(id, { x, y, t: view.t, still: true })
        if (double) tryBoost(game)
        return
      }
      const from = swipes.get(id)
      if (!from) return
      const [dx, dy] = [x - from.x, y - from.y]
      if (Math.max(Math.abs(dx), Math.abs(dy)) > SWIPE) {
        from.still = false
        // A swipe is no tap: the next one may follow at once.
        tap = undefined
      }
      if (type === 'move') return
      swipes.delete(id)
      if (touches.release(id, lost) === 'steer')
        blipIf(from.still ? relTurn(game, x > W / 2) : turn(game, mainAxis(dx, dy)))
    },
    // The round is decided: after a pause the next one begins, or the game is over.
    decided: () => game.phase === 'end',
  }
}

Arcade.register({
  id: 'light-trails',
  title: 'Light Trails',
  category: 'Skill',
  icon: '🏍️',
  color: '#00e5ff',
  description:
    'Race your neon bike against AI riders. Every bike leaves a wall — grind close to walls for bonus points, grab power-ups, and be the last one moving.',
  controls:
    'Arrow keys / WASD to steer, Space to boost. Touch: swipe to turn, tap left/right half to turn, double-tap or press-and-hold to boost.',
  touchPad: true,
  create,
})
