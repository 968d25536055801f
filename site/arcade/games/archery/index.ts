import type { Env, GameInstance } from '../../contract'
import { CARD_TIME, makeBestRound } from '../../kit/levels/rounds'
import { makeDrag } from '../../kit/play/drag'
import { floatNear } from '../../kit/play/hud'
import { inFrames } from '../../kit/play/pace'
import { arrows } from '../../kit/play/steer'
import { BALLOONS } from './draw/figures'
import { draw } from './draw/frame'
import { advance, makeView } from './draw/view'
import { canShoot, type Event, loose, need, newGame, PER, pullBow, ROUNDS, step, turnBow } from './rules'

const GOLD = '#ffd34d'
const WOOD = '#d9a05b'
/** How fast the keys turn the bow, in radians a second, and draw it, in full draws a second. */
const TURN = 0.6
const DRAW = 0.85

function create(env: Env): GameInstance {
  const { fx, keys, sfx } = env
  const game = newGame(env)
  const view = makeView(env)
  const best = makeBestRound(env, ROUNDS)
  const drag = makeDrag()
  /** Space draws the bow. */
  let keyed = false

  const announce = () => env.setStatus(`Round ${game.round}/${ROUNDS} — score ${need(game)} with ${PER} arrows`)
  announce()

  function tell(event: Event) {
    switch (event.kind) {
      case 'loosed':
        view.hint = Math.min(view.hint, 1)
        view.hum = 1
        return sfx('shoot')
      case 'popped': {
        const { x, y, color } = event.balloon
        const paint = BALLOONS[color % BALLOONS.length]
        env.addScore(5)
        sfx('hit')
        fx.burst(x, y, [paint, '#fff'], 18, 200, { gravity: 200 })
        return fx.text(x, y - 24, 'POP +5', paint, 20)
      }
      case 'hit': {
        const { ring, at } = event
        const bull = ring === 10
        const fine = ring >= 9
        env.addScore(ring)
        view.jolt = 1
        sfx(fine ? 'win' : 'score')
        floatNear(env, at.x, at.y - 30, bull ? 'BULLSEYE! 10' : `${ring}`, fine ? GOLD : '#fff', bull ? 28 : 22)
        fx.burst(at.x, at.y, [fine ? GOLD : WOOD, '#fff'], bull ? 26 : 10, 180, { gravity: 200, shape: 'spark' })
        if (bull) fx.shake(4, 0.15)
        return
      }
      case 'missed': {
        const { x, y } = event.at
        sfx('blip')
        if (event.inGround) fx.burst(x, y, '#7a5230', 6, 90, { life: 0.4 })
        return fx.text(env.clamp(x, 40, 760), env.clamp(y, 40, 500), 'Miss', '#ff9a8a', 20)
      }
      case 'cleared':
        env.addScore(event.bonus)
        sfx('win')
        view.card = CARD_TIME
        best.reach(game.round)
        announce()
        fx.burst(400, 300, [GOLD, '#6dff95', '#fff', '#4fa8ff'], 40, 320, { shape: 'square' })
        return fx.text(400, 300, `Round cleared! +${event.bonus}`, '#6dff95', 30)
      case 'out':
        return env.gameOver(event.text)
      case 'won':
        env.addScore(event.bonus)
        return env.win(`Champion archer! All ${ROUNDS} rounds cleared with ${env.getScore()} points.`)
    }
  }

  const tellAll = (events: Event[]) => {
    for (const event of events) tell(event)
  }

  function aim(dt: number) {
    const turn = arrows(keys).y
    if (turn) turnBow(game, game.aim.a + TURN * turn * dt)
    const pull = drag.now()
    if (pull) pullBow(game, pull)
    else game.aim.draw = keyed ? Math.min(1, game.aim.draw + DRAW * dt) : 0
  }

  return {
    update(dt) {
      aim(dt)
      inFrames(dt, part => tellAll(step(game, part, env)))
      advance(view, game, dt)
    },
    draw: () => draw(env, game, view, drag.now(), keyed || !!drag.now(), best.label),
    key(code, down, { repeat, lost }) {
      if (code !== 'Space' || repeat) return
      if (down) keyed ||= !game.flying && !drag.now()
      else if (keyed) {
        keyed = false
        if (!lost && !drag.now()) tellAll(loose(game))
      }
    },
    pointer(type, x, y, { pointerId = 0, lost }) {
      if (type === 'down') {
        if (canShoot(game)) drag.press(x, y, pointerId)
      } else if (type === 'move') drag.move(x, y, pointerId)
      else {
        const pull = drag.release(x, y, pointerId, lost)
        if (!pull) return
        keyed = false
        pullBow(game, pull)
        tellAll(loose(game))
      }
    },
    // The arrow may be the last one.
    decided: () => !!game.flying || game.pause > 0,
  }
}

Arcade.register({
  id: 'archery',
  title: 'Archery',
  category: 'Sports',
  icon: '🏹',
  color: '#c79a3a',
  description:
    'Draw, aim and loose arrows at the target while reading the wind. Six rounds of five arrows — targets get farther, smaller and start to move. Pop balloons for bonus points.',
  controls:
    'Mouse/touch: press, pull back away from the target and release. Keyboard: Up/Down aim, hold Space to draw, release to shoot.',
  create,
})
