import type { Env, GameInstance } from '../../contract'
import { makeBest } from '../../kit/levels/records'
import { floatNear } from '../../kit/play/hud'
import { inFrames } from '../../kit/play/pace'
import { arrows, dirOf } from '../../kit/play/steer'
import { advanceView, drawGame, makeView, startRound } from './draw/frame'
import type { Event } from './game'
import { aimAt, fire, newGame, step } from './rules'

const GREEN = '#a8ff7a'
const GOLD = '#ffd84f'
const CHIPS = ['#a4482f', '#7d3524', '#d98a6a']
const FIRE = ['#ffd27a', '#ff8a3c', '#fff']

function create(env: Env): GameInstance {
  const { fx, sfx, keys, W, H } = env
  const game = newGame(env)
  const best = makeBest(env, 'bestRound')
  const view = makeView(env, best)
  const { player } = game
  const shortenHint = () => {
    view.hintT = Math.min(view.hintT, 1.5)
  }

  function tell(event: Event) {
    switch (event.kind) {
      case 'round':
        startRound(view)
        if (game.round > 1) best.beat(game.round)
        return env.setStatus(`Round ${game.round} — ${game.enemies.length} enemy tanks`)
      case 'fired': {
        const { x, y, ta } = event.tank
        sfx('shoot')
        const options = { gravity: 0, life: 0.2, size: 3 }
        return fx.burst(x + 26 * Math.cos(ta), y + 26 * Math.sin(ta), ['#ffd27a', '#fff'], 6, 120, options)
      }
      case 'chipped':
        sfx('hit')
        return fx.burst(event.at.x, event.at.y, CHIPS, 10, 140, { gravity: 0, life: 0.4, size: 3, shape: 'square' })
      case 'crumbled':
        return fx.burst(event.at.x, event.at.y, CHIPS, 16, 170, { gravity: 0, life: 0.6, size: 5, shape: 'square' })
      case 'bounced':
        sfx('blip')
        return fx.burst(event.at.x, event.at.y, '#fff3b0', 5, 160, { gravity: 0, life: 0.25, size: 3, shape: 'spark' })
      case 'fizzled':
        return fx.burst(event.at.x, event.at.y, '#8b919c', 6, 60, { gravity: 0, life: 0.4 })
      case 'clashed':
        sfx('hit')
        return fx.burst(event.at.x, event.at.y, '#fff', 10, 180, { gravity: 0, life: 0.4 })
      case 'dented':
        return sfx('hit')
      case 'kill': {
        const { x, y, ty } = event.enemy
        sfx('boom')
        fx.shake(7, 0.25)
        fx.burst(x, y, [ty.col, ...FIRE, '#2b2b2b'], 34, 260, { gravity: 0, size: 5, shape: 'square' })
        return floatNear(env, x, y - 20, `+${event.points}`, GOLD, 22)
      }
      case 'hurt':
        sfx('boom')
        fx.shake(12, 0.4)
        fx.flash('#ff3030', 0.2)
        return fx.burst(player.x, player.y, ['#6dbb3c', ...FIRE], 30, 240, { gravity: 0 })
      case 'cleared':
        sfx('win')
        fx.text(W / 2, H / 2, `Round clear! +${event.points}`, GREEN, 32)
        return fx.flash(GREEN, 0.15)
      case 'over':
        return env.gameOver(event.text)
    }
  }

  function show() {
    env.setScore(game.score)
    for (const event of game.events.splice(0)) tell(event)
  }
  show()

  return {
    update(dt) {
      const { x: turn, y: back } = arrows(keys)
      const hands = { turn, drive: -back, fire: !!keys.Space }
      inFrames(dt, part => step(game, part, hands, env))
      advanceView(view, game, dt)
      show()
    },
    draw: ctx => drawGame(ctx, game, view),
    key(code, down, { repeat }) {
      if (!down || repeat) return
      // A tap shorter than a frame fires too.
      if (code === 'Space') fire(game)
      if (!dirOf(code)) return
      game.aimMouse = false
      shortenHint()
    },
    pointer(type, x, y, { second }) {
      // Every finger's tap fires at its spot; only the first one drags the aim along.
      if (type === 'up' || (type === 'move' && second)) return
      view.cross = { x, y }
      aimAt(game, x, y)
      if (type === 'move') return
      fire(game)
      shortenHint()
    },
    // A cleared round opens the next one: that counts for the best round.
    decided: () => game.deadT > 0 || game.clearT > 0,
  }
}

Arcade.register({
  id: 'tank-duel',
  title: 'Tank Duel',
  category: 'Arcade',
  icon: '🪖',
  color: '#7fae4a',
  description:
    'Top-down tank battles against AI crews in arenas of crumbling brick. Shells ricochet off steel — line up bank shots and survive each round.',
  controls:
    'Arrows/WASD drive (Left/Right turn), Space fires. Mouse aims the turret, click fires. Touch: pad drives, tap to fire toward a spot.',
  touchPad: true,
  create,
})
