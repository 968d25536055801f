import type { Env, GameInstance } from '../../contract'
import { plural } from '../../kit/basics/number'
import { makeBest } from '../../kit/levels/records'
import { inFrames } from '../../kit/play/pace'
import { holding } from '../../kit/play/steer'
import { makePainter } from './draw/frame'
import { advance, makeView } from './draw/view'
import { type Event, metres, newGame, PX, score, step } from './rules'

/** Seconds between two sounds of the jet. */
const THRUST_BEAT = 0.18

function create(env: Env): GameInstance {
  const { fx, sfx, W } = env
  const best = makeBest(env, 'bestDist')
  const game = newGame()
  const view = makeView(best)
  const draw = makePainter(env)
  /** Seconds to the jet's next sound; they pass only while it is on. */
  let thrustSnd = 0

  function tell(event: Event) {
    const { y, coins } = game
    switch (event.kind) {
      case 'milestone':
        sfx('score')
        return fx.text(W / 2, 110, `${event.metres} m!`, '#fff', 34)
      case 'coin':
        sfx('blip')
        fx.burst(event.at.x, event.at.y, ['#ffd84f', '#fff3b8'], 6, 130, { gravity: 0, life: 0.3, size: 2.5 })
        if (coins % 25) return
        sfx('score')
        return fx.text(PX, y - 40, `${coins} coins!`, '#ffd84f', 22)
      case 'shield':
        sfx('win')
        fx.burst(PX, y, ['#8fd4ff', '#fff'], 16, 200, { gravity: 0, life: 0.4 })
        return fx.text(PX, y - 44, 'SHIELD!', '#8fd4ff', 24)
      case 'saved':
        sfx('hit')
        fx.flash('#4aa8ff', 0.2)
        fx.shake(8, 0.3)
        fx.burst(PX, y, ['#8fd4ff', '#fff'], 24, 280, { gravity: 100 })
        return fx.text(PX, y - 44, 'Shield lost!', '#8fd4ff', 22)
      case 'launch':
        return sfx('shoot')
      case 'blast':
        sfx('boom')
        return fx.burst(event.at.x, event.at.y, ['#ff7a1f', '#fff2b0', '#e0403c'], 30, 320)
      case 'died':
        sfx('die')
        fx.shake(14, 0.5)
        fx.flash('#ffffff', 0.2)
        return fx.burst(PX, y, ['#ff9df0', '#fff', '#ffd84f'], 30, 320, { shape: 'spark' })
      case 'over':
        best.beat(metres(game))
        return env.gameOver(`${game.cause} ${metres(game)} m, ${plural(coins, 'coin')}.`)
    }
  }

  function hum(dt: number) {
    thrustSnd -= dt
    if (thrustSnd > 0) return
    thrustSnd = THRUST_BEAT
    sfx('blip')
  }

  return {
    update(dt) {
      const alive = !game.dead
      const held = holding(env)
      inFrames(dt, frame => {
        for (const event of step(game, frame, held, env)) tell(event)
      })
      advance(view, game, dt, held, env)
      if (!alive) return
      if (held) hum(dt)
      if (score(game) !== env.getScore()) env.setScore(score(game))
    },
    draw: () => draw(game, view),
    decided: () => game.dead,
  }
}

Arcade.register({
  id: 'jetpack-dash',
  title: 'Jetpack Dash',
  category: 'Arcade',
  icon: '🚀',
  color: '#ff8a3d',
  description:
    'Strap on an experimental jetpack and blast through a runaway lab. Hold to fly, dodge zappers and homing missiles, grab coins and shields.',
  controls: 'Hold Space / Up / mouse / touch to fly up, release to fall.',
  touchPad: true,
  create,
})
