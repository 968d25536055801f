import type { Env, GameInstance } from '../../contract'
import { makeBest } from '../../kit/levels/records'
import { inFrames } from '../../kit/play/pace'
import { arrows, dirOf } from '../../kit/play/steer'
import { makeRelay } from '../../kit/play/thumbs'
import { drawGame } from './draw/frame'
import { COLORS } from './draw/sprites'
import { advanceView, makeView } from './draw/view'
import { type Event, fire, GROUND, H, multiplier, newGame, PU, PY, step, W } from './rules'

function create(env: Env): GameInstance {
  const { fx, keys, sfx } = env
  const game = newGame()
  const best = makeBest(env, 'bestWave')
  const view = makeView(env, best)
  const { player } = game
  const relay = makeRelay(to => {
    if (to) player.tx = to.x
  })

  function showStatus() {
    const combo = game.combo > 2 ? ` · Combo x${multiplier(game)}` : ''
    env.setStatus(`Wave ${game.wave} · Lives ${game.lives}${combo}${game.boss ? ' · Mothership!' : ''}`)
  }

  function tell(event: Event) {
    switch (event.kind) {
      case 'wave':
        best.beat(game.wave)
        return
      case 'step':
        return sfx(game.frame ? 'blip' : 'hit')
      case 'fired':
      case 'volley':
        return sfx('shoot')
      case 'dive':
        return sfx('jump')
      case 'chipped':
        return fx.burst(event.at.x, event.at.y, '#4cd137', 4, 90, { size: 2.5, life: 0.35, shape: 'square' })
      case 'splash':
        return fx.burst(event.at.x, event.at.y, ['#ffdd59', '#4cd137'], 4, 70, { size: 2, life: 0.35, up: 90 })
      case 'dented':
        sfx('hit')
        return fx.burst(event.alien.x, event.alien.y, '#fff', 5, 140, { size: 2.5, life: 0.3 })
      case 'kill':
        return showKill(event)
      case 'rammed':
        sfx('boom')
        return fx.burst(event.alien.x, event.alien.y, COLORS[event.alien.row], 20, 240)
      case 'absorbed':
        sfx('hit')
        return fx.burst(player.x, PY - 14, '#48dbfb', 14, 200, { gravity: 0, life: 0.4, shape: 'spark' })
      case 'boss hit':
        sfx('hit')
        return fx.burst(event.at.x, event.at.y, '#ff6bd6', 6, 200, { life: 0.3, shape: 'spark' })
      case 'boss down':
        env.addScore(event.points)
        sfx('boom')
        fx.burst(event.at.x, event.at.y, ['#ff6bd6', '#ffd84f', '#fff', '#48dbfb'], 80, 420, {
          gravity: 100,
          life: 1.1,
        })
        fx.text(env.clamp(event.at.x, 180, W - 180), event.at.y + 40, `MOTHERSHIP +${event.points}`, '#ff6bd6', 30)
        fx.shake(16, 0.7)
        return fx.flash('#ff6bd6', 0.25)
      case 'saucer':
        env.addScore(event.points)
        sfx('score')
        fx.burst(event.at.x, 52, ['#ff4757', '#fff'], 36, 280)
        fx.text(env.clamp(event.at.x, 100, W - 100), 70, `SAUCER +${event.points}`, '#ff6b81', 24)
        return fx.shake(5, 0.2)
      case 'caught': {
        const { col, label } = PU[event.type]
        sfx('win')
        fx.text(player.x, PY - 40, label, col, 22)
        return fx.burst(player.x, PY, [col, '#fff'], 18, 220)
      }
      case 'died':
        sfx('die')
        fx.burst(player.x, PY, ['#00d2d3', '#fff', '#ff9f43'], 46, 320)
        fx.shake(12, 0.5)
        return fx.flash('#ff3030', 0.25)
      case 'cleared':
        env.addScore(event.points)
        sfx('win')
        fx.text(W / 2, H / 2 + 50, `WAVE CLEAR +${event.points}`, '#7cff6b', 30)
        return fx.flash('#7cff6b', 0.12)
      case 'landed':
        fx.burst(player.x, GROUND, '#00d2d3', 40, 320)
        return fx.shake(14, 0.6)
      case 'over':
        showStatus()
        return env.gameOver(event.text)
    }
  }

  function showKill({ alien, points, combo }: Extract<Event, { kind: 'kill' }>) {
    env.addScore(points)
    sfx('boom')
    fx.burst(alien.x, alien.y, [COLORS[alien.row], '#fff'], 16, 230, { gravity: 120 })
    if (combo < 5) fx.text(alien.x, alien.y, `+${points}`, '#fff', 16)
    else fx.text(alien.x, alien.y, `+${points}`, '#ffd84f', 20)
    if (combo % 5 === 0 && combo <= 20) fx.text(W / 2, H / 2 + 60, `COMBO x${1 + combo / 5}`, '#ffd84f', 26)
    if (alien.type === 2) fx.shake(3, 0.12)
  }

  function show() {
    for (const event of game.events.splice(0)) tell(event)
    showStatus()
  }
  show()

  return {
    update(dt) {
      advanceView(view, dt)
      const hands = { dir: arrows(keys).x, fire: keys.Space || !!relay.at() }
      inFrames(dt, part => step(game, part, hands, env))
      show()
    },
    draw: ctx => drawGame(ctx, game, view),
    key(code, down) {
      // A tap shorter than a frame fires too.
      if (down && (code === 'Space' || dirOf(code)?.y === -1)) fire(game)
    },
    pointer(type, x, y, e) {
      if (type === 'down') fire(game)
      relay.pointer(type, x, y, e)
    },
    decided: () => !game.lives,
  }
}

Arcade.register({
  id: 'alien-wave',
  title: 'Alien Wave',
  category: 'Arcade',
  icon: '👾',
  color: '#7cff6b',
  description:
    'Hold the line against marching rows of aliens. Hide behind shields, chain hits for combos, grab power-ups, snipe the bonus saucer and topple the mothership every fifth wave.',
  controls: 'Left/Right or A/D to move, Space to fire. Touch: drag to move, hold to auto-fire (or use the pad).',
  touchPad: true,
  create,
})
