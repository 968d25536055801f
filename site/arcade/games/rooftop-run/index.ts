import type { Env, GameInstance } from '../../contract'
import { plural } from '../../kit/basics/number'
import { makeBest } from '../../kit/levels/records'
import { inFrames } from '../../kit/play/pace'
import { FLY_KEYS as JUMP_KEYS } from '../../kit/play/steer'
import { makeTouches } from '../../kit/play/touches'
import { makePainter } from './draw/frame'
import { advance, makeView, SQUASH } from './draw/view'
import { type Event, metres, newGame, PX, pressJump, pressSlide, step } from './rules'

const SLIDE_KEYS = ['ArrowDown', 'KeyS']
/** A finger that moves so far down wants to slide. */
const SWIPE = 45
const DUST = ['#c9a6d8', '#8d6aa5']

function create(env: Env): GameInstance {
  const { fx, sfx, keys, W, H } = env
  const game = newGame()
  const best = makeBest(env, 'best')
  const view = makeView(best)
  const draw = makePainter(env)
  const touches = makeTouches<'jump' | 'slide'>()
  /** The height at which each finger came down. */
  const starts = new Map<number, number>()
  /** The finger that began this jump: only holding this one makes the jump higher. */
  let jumper: number | undefined

  function jump() {
    pressJump(game)
    view.hintT = Math.min(view.hintT, 1.5)
  }

  function tell(event: Event) {
    const { y } = game
    switch (event.kind) {
      case 'jump':
        sfx('jump')
        return fx.burst(PX, y, DUST, 6, 110, { up: 40, size: 3, life: 0.35 })
      case 'land':
        view.squash = SQUASH
        sfx('blip')
        return fx.burst(PX, y, DUST, event.speed > 900 ? 14 : 6, 130, { up: 50, size: 3, life: 0.4 })
      case 'coin': {
        const x = event.at.x - game.camX
        sfx('score')
        fx.burst(x, event.at.y, ['#ffd84f', '#fff3b8'], 8, 170, { gravity: 0, life: 0.35, size: 3, shape: 'spark' })
        return fx.text(x, event.at.y - 14, '+10', '#ffd84f', 18)
      }
      case 'milestone':
        sfx('win')
        fx.flash('#ffb36b', 0.12)
        return fx.text(W / 2, 110, `${event.metres} m!`, '#ffb36b', 32)
      case 'died':
        best.beat(metres(game))
        sfx(event.fell ? 'die' : 'hit')
        fx.burst(PX, y - 25, ['#4cc9f0', '#ff4d6d', '#fff'], 26, 280)
        if (event.fell) return
        fx.shake(12, 0.4)
        return fx.flash('#ff3060', 0.2)
      case 'over':
        return env.gameOver(`${game.cause} ${metres(game)} m, ${plural(game.taken, 'coin')}`)
    }
  }

  const held = () => ({
    jump: JUMP_KEYS.some(code => keys[code]) || (jumper !== undefined && touches.of(jumper) === 'jump'),
    slide: SLIDE_KEYS.some(code => keys[code]) || touches.holds('slide'),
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
      if (!down || repeat) return
      if (JUMP_KEYS.includes(code)) jump()
      if (SLIDE_KEYS.includes(code)) pressSlide(game)
    },
    pointer(type, _x, y, { pointerId: id = 0, lost }) {
      if (type === 'up') touches.release(id, lost)
      else if (type === 'down') {
        const slides = y > 0.62 * H
        starts.set(id, y)
        touches.press(id, slides ? 'slide' : 'jump')
        if (slides) pressSlide(game)
        else {
          // A new press, though another finger may still lie there. On the way up the old jump goes on.
          if (game.vy >= 0) {
            jumper = id
            game.jumpHeld = false
          }
          jump()
        }
      } else if (touches.of(id) === 'jump' && y > starts.get(id)! + SWIPE) {
        touches.turn(id, 'slide')
        pressSlide(game)
      }
    },
    decided: () => game.dead,
  }
}

Arcade.register({
  id: 'rooftop-run',
  title: 'Rooftop Run',
  category: 'Arcade',
  icon: '🏙️',
  color: '#ff8a4b',
  description:
    'Sprint across the dusk skyline: leap the gaps, slide under neon signs and grab coins while the city speeds up.',
  controls: 'Space / ↑ / W or tap the upper screen to jump (hold = higher). ↓ / S or tap the lower screen to slide.',
  width: 800,
  height: 450,
  touchPad: true,
  create,
})
