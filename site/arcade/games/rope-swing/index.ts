import type { Env, GameInstance } from '../../contract'
import { plural } from '../../kit/basics/number'
import { makeBest } from '../../kit/levels/records'
import { inFrames } from '../../kit/play/pace'
import { FLY_KEYS, holding } from '../../kit/play/steer'
import { makePainter } from './draw/frame'
import { advance, makeView } from './draw/view'
import { type Event, metres, newGame, RIVER, score, step } from './rules'

function create(env: Env): GameInstance {
  const { fx, sfx } = env
  const best = makeBest(env, 'best')
  const game = newGame(env)
  const view = makeView(best)
  const draw = makePainter(env)
  /** Is the button held? After a pause, which takes key and finger away, a rope is held until the next release. */
  let held = false

  function tell(event: Event) {
    const { camX, px, py } = game
    switch (event.kind) {
      case 'grab': {
        const { x, y } = event.hook
        view.hintT = Math.min(1.5, view.hintT)
        view.shot = 0
        sfx('shoot')
        return fx.burst(x - camX, y, ['#fff', '#3ec7a0'], 8, 120, { gravity: 0, life: 0.3 })
      }
      case 'missed':
        return sfx('hit')
      case 'release':
        return sfx('jump')
      case 'milestone':
        sfx('score')
        return fx.text(px - camX, Math.max(120, py - 40), `${event.metres} m!`, '#ffd84f', 26)
      case 'star': {
        const x = event.at.x - camX
        sfx('score')
        fx.burst(x, event.at.y, ['#ffd84f', '#fff'], 14, 180, { gravity: 0, shape: 'spark' })
        return fx.text(x, event.at.y - 20, '+25', '#ffd84f')
      }
      case 'fell':
        sfx('die')
        fx.shake(10, 0.4)
        fx.burst(px - camX, RIVER, ['#59d4ff', '#bff0ff', '#fff'], 30, 260)
        best.beat(metres(game))
        return
      case 'over':
        return env.gameOver(`Into the canyon! ${metres(game)} m, ${plural(game.starsGot, 'star')}.`)
    }
  }

  return {
    update(dt) {
      held = holding(env) || (held && !!game.rope)
      inFrames(dt, frame => {
        for (const event of step(game, frame, held, env)) tell(event)
      })
      advance(view, game, dt)
      if (score(game) !== env.getScore()) env.setScore(score(game))
    },
    draw: () => draw(game, view),
    key(code, _down, { lost }) {
      if (!lost && FLY_KEYS.includes(code)) held = holding(env)
    },
    pointer(type, _x, _y, { lost }) {
      if (type === 'up' && !lost) held = holding(env)
    },
    decided: () => game.dead,
  }
}

Arcade.register({
  id: 'rope-swing',
  title: 'Rope Swing',
  category: 'Arcade',
  icon: '🪢',
  color: '#3ec7a0',
  description:
    'Fire a grappling rope at the hooks overhead and swing over the jungle canyon. Let go at the top of the arc to fly — how far can you go?',
  controls: 'Hold Space / mouse / touch to grab the highlighted hook (it reels in), release to let go.',
  create,
})
