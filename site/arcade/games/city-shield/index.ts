import type { Env, GameInstance } from '../../contract'
import { makeBest } from '../../kit/levels/records'
import { floatNear } from '../../kit/play/hud'
import { inFrames } from '../../kit/play/pace'
import { CRATE_COLORS } from './draw/flying'
import { drawGame } from './draw/frame'
import { addRing, advanceView, makeView } from './draw/view'
import { type Blast, type Crate, type Event, fire, GY, MUZZLE, newGame, step } from './rules'

const BATTERY_KEYS = ['KeyA', 'KeyS', 'KeyD']

function create(env: Env): GameInstance {
  const { fx, keys, sfx, W, H } = env
  const game = newGame(env)
  const best = makeBest(env, 'bestWave')
  const view = makeView(env, best.value)
  env.onArrival?.(() => {
    view.bestWave = best.value
  })

  function tell(event: Event) {
    switch (event.kind) {
      case 'wave':
        view.bannerT = 1.8
        best.beat(game.wave)
        return env.setStatus(`Wave ${game.wave} · ×${game.multiplier} points`)
      case 'fired':
        sfx('shoot')
        fx.burst(event.base.x, MUZZLE, ['#74b9ff', '#fff'], 5, 90, { gravity: 0, life: 0.3, size: 2.5 })
        if (event.base.ammo === 3) floatNear(env, event.base.x, GY - 50, 'LOW', '#feca57', 14)
        return
      case 'empty':
        sfx('hit')
        return floatNear(env, event.at.x, event.at.y, 'EMPTY', '#ff6b6b', 16)
      case 'blast':
        return showBlast(event.blast)
      case 'intercepted':
        sfx('boom')
        return event.big ? fx.shake(4, 0.15) : undefined
      case 'kill': {
        const { at, count, points } = event
        if (count === 1) floatNear(env, at.x, at.y - 12, `+${points}`, '#fff', 15)
        else floatNear(env, at.x, at.y - 12, `CHAIN ×${count}`, '#feca57', 18 + 2 * Math.min(count, 6))
        return count >= 4 ? fx.shake(3, 0.15) : undefined
      }
      case 'split':
        return fx.burst(event.at.x, event.at.y, '#ff4757', 6, 80, { gravity: 0 })
      case 'bomber down':
        sfx('boom')
        return fx.burst(event.at.x, event.at.y, ['#a55eea', '#fff'], 24, 240)
      case 'struck':
        sfx('die')
        return fx.shake(6, 0.25)
      case 'city lost':
        fx.shake(14, 0.5)
        fx.flash('#ff4757', 0.25)
        return fx.burst(event.city.x, GY - 14, ['#6f7fb5', '#5d4f98', '#ffe08a', '#ff7a3c'], 40, 280, {
          shape: 'square',
          up: 120,
        })
      case 'battery lost':
        return floatNear(env, event.base.x, GY - 40, 'BATTERY LOST', '#ff6b6b', 16)
      case 'caught':
        return showCatch(event.crate)
      case 'crate lost':
        return fx.burst(event.crate.x, GY, ['#a8713e', '#6e431d'], 8, 90, { shape: 'square' })
      case 'cleared': {
        const { bonus, perfect } = event.summary
        sfx('win')
        if (perfect) {
          fx.flash('#48dbfb', 0.15)
          fx.text(W / 2, H / 2 - 130, `PERFECT +${perfect}`, '#55efc4', 26)
        }
        return env.setStatus(`Wave ${game.wave} cleared! +${bonus}`)
      }
      case 'over':
        return env.gameOver(event.text)
    }
  }

  function showBlast(blast: Blast) {
    const hostile = blast.chain === undefined
    const colors = hostile ? ['#ff4757', '#ff9f43'] : ['#feca57', '#fff', '#74b9ff']
    fx.burst(blast.x, blast.y, colors, hostile ? 16 : 10, 160, { gravity: 120, life: 0.6 })
    addRing(view, blast)
  }

  function showCatch({ x, y, kind }: Crate) {
    sfx('score')
    fx.burst(x, y, ['#55efc4', '#fff', '#feca57'], 26, 240)
    floatNear(env, x, y, kind === 'ammo' ? 'AMMO +4' : 'MEGA BLASTS ×3', CRATE_COLORS[kind], 22)
  }

  function show() {
    // Before the events: the last of them may end the round with this score.
    if (game.score !== env.getScore()) env.setScore(game.score)
    for (const event of game.events.splice(0)) tell(event)
  }
  show()

  return {
    update(dt) {
      advanceView(view, dt)
      // Without the letters that steer elsewhere: A, S and D fire.
      const held = (code: string) => (keys[code] ? 1 : 0)
      const arrows = {
        x: held('ArrowRight') - held('ArrowLeft'),
        y: held('ArrowDown') - held('ArrowUp'),
      }
      inFrames(dt, part => step(game, part, arrows, env))
      show()
    },
    draw: ctx => drawGame(ctx, game, view),
    key(code, down) {
      if (!down) return
      const { x, y } = game.cross
      const battery = BATTERY_KEYS.indexOf(code)
      if (code === 'Space' || code === 'Enter') fire(game, x, y)
      else if (battery >= 0) fire(game, x, y, battery)
    },
    pointer(type, x, y) {
      if (type === 'up') return
      Object.assign(game.cross, { x, y })
      if (type === 'down') fire(game, x, y)
    },
    // The next wave is about to open, and counts for the best wave.
    decided: () => game.between > 0,
  }
}

Arcade.register({
  id: 'city-shield',
  title: 'City Shield',
  category: 'Arcade',
  icon: '🎆',
  color: '#ff7f50',
  description: 'Missiles rain from the sky. Detonate interceptor blasts in their path to protect your six cities.',
  controls:
    'Click / tap to launch an interceptor. Keyboard: arrows move the crosshair, Space fires (A/S/D pick a battery).',
  create,
})
