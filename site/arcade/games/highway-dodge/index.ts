import type { Env, GameInstance } from '../../contract'
import type { Point } from '../../kit/basics/geometry'
import { plural } from '../../kit/basics/number'
import { makeBest } from '../../kit/levels/records'
import { floatNear } from '../../kit/play/hud'
import { inFrames } from '../../kit/play/pace'
import { arrows } from '../../kit/play/steer'
import { makeThumbs } from '../../kit/play/thumbs'
import { drawGame, POWERS } from './draw/frame'
import { advance, announce, makeView, POP } from './draw/view'
import { type Event, km, kmh, newGame, score, step } from './rules'

const POWER_TEXTS = { shield: 'SHIELD!', nitro: 'NITRO! SMASH THROUGH!', magnet: 'COIN MAGNET!' }

function create(env: Env): GameInstance {
  const { fx, sfx, keys, W, H } = env
  const game = newGame()
  const best = makeBest(env, 'bestKm')
  const view = makeView(env, best)
  const { me } = game
  let target: Point | undefined
  const thumbs = makeThumbs(to => {
    target = to
  })

  function showStatus() {
    env.setStatus(`${kmh(game)} km/h · ${plural(game.coins, 'coin')} · Stage ${game.stage + 1}`)
  }

  const float = (text: string, color: string, size: number, up = 54) =>
    floatNear(env, me.x, me.y - up, text, color, size)

  function tell(event: Event) {
    switch (event.kind) {
      case 'stage':
        announce(view, game.stage)
        sfx('win')
        fx.flash('#ffffff', 0.12)
        return fx.text(W / 2, 262, '+500 stage bonus', '#7bed9f', 24)
      case 'slick':
        sfx('hit')
        fx.shake(4, 0.2)
        return float('OIL SLICK!', '#c9a6ff', 22)
      case 'close': {
        const { combo } = game
        const more = combo > 1 ? ` ×${combo}` : ''
        view.comboPop = POP
        sfx('blip')
        fx.burst((event.at.x + me.x) / 2, me.y + 10, ['#fff', '#ffe48a'], 6, 160, {
          gravity: 0,
          life: 0.3,
          shape: 'spark',
        })
        return float(`CLOSE CALL${more}`, combo >= 10 ? '#ffa502' : '#fff', 16 + 2 * Math.min(combo, 6))
      }
      case 'milestone':
        fx.text(W / 2, H / 2, `DAREDEVIL ×${event.points / 50}! +${event.points}`, '#ffa502', 34)
        fx.shake(4, 0.2)
        return fx.flash('#ffe9b8', 0.1)
      case 'smash':
      case 'shoved': {
        const { x, y, col } = event.car
        fx.burst(x, y, [col, '#fff', '#ffa502', '#2b2e36'], 28, 320, { gravity: 0, shape: 'square', size: 5 })
        if (event.kind === 'shoved') return
        sfx('boom')
        fx.shake(5, 0.2)
        return floatNear(env, x, y, 'SMASH +100', '#ff9f43', 22)
      }
      case 'saved':
        sfx('hit')
        fx.flash('#48dbfb', 0.2)
        fx.shake(8, 0.3)
        return float('SHIELD SAVED YOU', '#48dbfb', 24)
      case 'coin':
        sfx('score')
        fx.burst(event.at.x, event.at.y, ['#ffd32a', '#fff6bf'], 6, 130, { gravity: 0, life: 0.3, size: 3 })
        return fx.text(event.at.x, event.at.y - 20, '+50', '#ffd32a', 16)
      case 'power':
        sfx('score')
        float(POWER_TEXTS[event.type], POWERS[event.type].col, 24)
        fx.burst(me.x, me.y, [POWERS[event.type].col, '#fff'], 18, 220, { gravity: 0, life: 0.4 })
        if (event.type !== 'nitro') return
        fx.flash('#ff9f43', 0.2)
        return fx.shake(6, 0.3)
      case 'crash':
        sfx('boom')
        fx.burst(me.x, me.y, ['#ffa502', '#ff4757', '#fff', '#2b2e36'], 50, 380, { size: 6, shape: 'square', life: 1 })
        fx.burst(me.x, me.y, ['#ffd32a', '#ff6b1a'], 30, 220, { gravity: -60, size: 7 })
        fx.shake(10 + Math.min(10, game.speed / 80), 0.6)
        fx.flash('#ff3030', 0.2)
        best.beat(km(game))
        return
      case 'over':
        return env.gameOver(event.text)
    }
  }

  return {
    update(dt) {
      const steer = arrows(keys).x
      // The keys take over from the thumbs.
      if (steer) target = undefined
      const boost = keys.ArrowUp || keys.KeyW
      const hands = { steer, boost, brake: keys.ArrowDown || keys.KeyS, target }
      inFrames(dt, part => {
        for (const event of step(game, part, hands, env)) tell(event)
      })
      if (game.over) return
      advance(view, game, dt, env)
      env.setScore(score(game))
      showStatus()
    },
    draw: ctx => drawGame(ctx, game, view, env),
    pointer: thumbs.pointer,
    decided: () => game.crashT !== undefined,
  }
}

Arcade.register({
  id: 'highway-dodge',
  title: 'Highway Dodge',
  category: 'Arcade',
  icon: '🏎️',
  color: '#ffa502',
  description:
    'Weave through highway traffic at ever-increasing speed, scoop up coins, dodge oil slicks and grab nitro to plough through anything.',
  controls:
    'Left/Right (A/D) to steer, Up to boost, Down to brake. Mouse/touch: drag to steer, drag high up the road to boost.',
  touchPad: true,
  create,
})
