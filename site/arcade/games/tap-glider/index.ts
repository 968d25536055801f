import type { Env, GameInstance } from '../../contract'
import { plural } from '../../kit/basics/number'
import { makeBest } from '../../kit/levels/records'
import { inFrames } from '../../kit/play/pace'
import { FLY_KEYS } from '../../kit/play/steer'
import { makePainter } from './draw/frame'
import { addRing, advance, hover, makeView, nextZone } from './draw/view'
import { type Event, flap, MEDALS, medalsFor, newGame, PX, step } from './rules'

function create(env: Env): GameInstance {
  const { fx, sfx, W } = env
  const game = newGame()
  const medals = makeBest(env, 'medals')
  const view = makeView(env, medals)
  const draw = makePainter(env)
  env.setStatus('Tap or press Space to start')

  function press() {
    if (game.dead) return
    if (!game.started) {
      env.setStatus('Fly!')
      game.y += hover(view)
    }
    flap(game)
    view.squash = 0.12
    sfx('jump')
    fx.burst(PX - 14, game.y + 8, '#ffffff', 4, 90, { gravity: 120, life: 0.35, size: 3 })
  }

  function tell(event: Event) {
    const { y } = game
    switch (event.kind) {
      case 'passed': {
        const { close, points, pillar } = event
        addRing(view, pillar, close > 0)
        view.pop = 1
        sfx('score')
        if (!close) return
        if (close > 2) fx.shake(3, 0.12)
        return fx.text(PX, y - 34, `${close > 1 ? `CLOSE x${close}` : 'CLOSE!'} +${points}`, '#ff9ad6', 20)
      }
      case 'medal': {
        const { name, color } = MEDALS[event.count - 1]
        sfx('win')
        fx.flash(color, 0.2)
        fx.burst(W / 2, 230, [color, '#fff'], 40, 320)
        fx.text(W / 2, 230, `${name.toUpperCase()} MEDAL!`, color, 38)
        medals.beat(event.count)
        return
      }
      case 'zone':
        return nextZone(view)
      case 'star':
        sfx('blip')
        fx.burst(PX, y, ['#ffd84f', '#fff3b8'], 14, 200, { shape: 'spark', gravity: 100, life: 0.5 })
        return fx.text(PX, y - 34, 'STAR +3', '#ffd84f', 20)
      case 'shield':
        sfx('win')
        return fx.text(PX, y - 40, 'SHIELD!', '#a9dcff', 24)
      case 'double':
        sfx('win')
        return fx.text(PX, y - 40, 'DOUBLE POINTS!', '#ffd84f', 24)
      case 'single':
        return fx.text(PX, y - 58, 'x2 over', '#ffe9a8', 18)
      case 'saved':
        sfx('hit')
        fx.shake(6, 0.2)
        fx.burst(PX, y, ['#8fd4ff', '#fff'], 22, 260)
        return fx.text(PX + 20, y - 40, 'SHIELD SAVED YOU', '#a9dcff', 22)
      case 'crash':
        sfx('hit')
        fx.flash('#ffffff', 0.25)
        fx.shake(10, 0.4)
        return fx.burst(PX, y, ['#ffffff', '#dbe4f2', '#ff5a5f'], 26, 280, { shape: 'square' })
      case 'over': {
        const medal = MEDALS[medalsFor(game.passed) - 1]
        return env.gameOver(`Crashed after ${plural(game.passed, 'pillar')}${medal ? ` · ${medal.name} medal!` : ''}`)
      }
    }
  }

  return {
    update(dt) {
      inFrames(dt, frame => {
        for (const event of step(game, frame, env)) tell(event)
      })
      advance(view, game, dt, env)
      if (game.score !== env.getScore()) env.setScore(game.score)
    },
    draw: () => draw(game, view),
    key(code, down, { repeat }) {
      // A held key flaps on with each of its repeats, but never starts the flight.
      if (down && FLY_KEYS.includes(code) && (game.started || !repeat)) press()
    },
    pointer(type) {
      if (type === 'down') press()
    },
    decided: () => game.dead,
  }
}

Arcade.register({
  id: 'tap-glider',
  title: 'Tap Glider',
  category: 'Arcade',
  icon: '✈️',
  color: '#74b9ff',
  description:
    'Keep a little paper plane aloft and thread it through the gaps between towering pillars. Grab stars, skim close for bonus points, earn medals and fly through changing skies.',
  controls: 'Space / Up / click / tap to flap.',
  touchPad: true,
  create,
})
